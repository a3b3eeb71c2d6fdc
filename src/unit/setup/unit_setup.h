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
Status QH0879(SetupStep step);
constexpr auto set_up_unit = QH0879;

/// Names the oils of the unit and loads its refrigerants. False, with an error of the unit, when that fails.
bool set_up_media();

/// Writes "none" in place of the names of compressors and exchangers, so that no answer shows them as rated.
void QH0356();
constexpr auto mark_components_failed = QH0356;

}  // namespace unit
