#pragma once
#include "base/types.h"

namespace unit {

enum class SetupStep : Int {
  begin = 1,   // before the cycle: checks and completes the input
  finish = 2,  // after the computation: turns what was corrected into messages, completes the texts
};

/// Prepares the unit of the project records for a computation, and finishes it afterwards. Input that is not valid is
/// replaced, and a note tells the user. Status 1: the compressor definitions are refused, 2: errors in the input; the
/// components are then marked as not available.
Status set_up_unit(SetupStep step);
constexpr auto QH0879 = set_up_unit;

/// Names the oils of the unit and loads its refrigerants. False, with an error of the unit, when that fails.
bool set_up_media();

/// Writes "none" in place of the names of compressors and exchangers, so that no answer shows them as rated.
void mark_components_failed();
constexpr auto QH0356 = mark_components_failed;

}  // namespace unit
