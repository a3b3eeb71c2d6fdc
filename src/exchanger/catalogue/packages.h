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
void QH0881(Status& status);
constexpr auto identify_package = QH0881;

/// Measures, weight, dampers and charge of the unit's package into `unit_results.plant`. Status 1: none fits, all are
/// 0.
void QH0658(Status& status);
constexpr auto find_package_data = QH0658;

/// Appends name and measures of the package, then its exchangers, to the document in memory.
void QH0301();
constexpr auto write_package_details = QH0301;

/// Appends one section per exchanger with its type and model.
void QH0766();
constexpr auto write_package_exchangers = QH0766;

}  // namespace exchanger
