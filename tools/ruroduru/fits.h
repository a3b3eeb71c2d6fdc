#pragma once
#include "kestofluids/ruroduru_coefficients.h"
#include "ruroduru/source_fluid.h"

/// The contents of a refrigerant's data file, but for its polarity. It becomes the loaded refrigerant.
kestofluids::RurodUruCoefficients fit_coefficients(const SourceFluid& fluid, kestofluids::Group group);

/// Fills in the polynomial of a correlation whose form is set.
void fit_transport(const SourceFluid& fluid, kestofluids::transport::Property property, int degree,
                   kestofluids::TransportCorrelation& correlation);
