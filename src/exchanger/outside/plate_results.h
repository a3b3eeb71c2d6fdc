#pragma once
#include "exchanger/outside/plate_question.h"
#include "exchanger/outside/plate_report.h"

namespace exchanger {

/// Writes a solved plate exchanger into the records of its position: duty, pack, pressure drops and remarks, and the
/// error of a wall that freezes. Channel numbers and types stay the job's; a design is kept for `choose_plate_model`.
void store_plate_results(const PlateQuestion& question, const PlateReport& report);

}  // namespace exchanger
