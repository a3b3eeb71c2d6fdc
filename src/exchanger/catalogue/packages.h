#pragma once
#include <string_view>

#include "base/types.h"
#include "records/component_definitions.h"

// Factory-built packages: which one a unit is, and its measures.

namespace exchanger {

/// The plate model that a package with this compressor is built with; blank when there is none.
Text<6> standard_plate(const records::CompressorDefinition& compressor);

/// Recognises the package from compressor, evaporator and condenser and writes its kind and name into
/// `unit_results.plant`. A unit that is none stays as it is. Status 1: the package data cannot be read, the kind is
/// negative then.
void identify_package(Status& status);
constexpr auto QH0881 = identify_package;

/// Measures, weight, dampers and charge of the unit's package into `unit_results.plant`. Status 1: none fits, all are
/// 0.
void find_package_data(Status& status);
constexpr auto QH0658 = find_package_data;

/// Appends name and measures of the package, then its exchangers, to the document in memory.
void write_package_details();
constexpr auto QH0301 = write_package_details;

/// Appends one section per exchanger with its type and model.
void write_package_exchangers();
constexpr auto QH0766 = write_package_exchangers;

}  // namespace exchanger
