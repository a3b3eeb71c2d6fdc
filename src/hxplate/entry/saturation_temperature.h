#pragma once
#include <string>

#include "hxplate/plates/calculation_object.h"

// The evaporating or condensing temperature (TE/TC) at which a given pack does its duty with a required margin, in %.

namespace hxplate {

/// What the input lacks for that search; empty when nothing.
std::string CheckTeTcInput(const Duty& duty, FloatValue required_margin);

/// Rates the pack again and again, and leaves the temperature found in the duty. False when no temperature can be
/// rated: the duty then holds the most likely one, so that a rating tells why. The sink hears every trial.
bool find_saturation_temperature(CalculationObject& calculation, float required_margin);

}  // namespace hxplate
