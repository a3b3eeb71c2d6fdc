#pragma once
#include "exchanger/outside/plate_question.h"
#include "exchanger/outside/plate_report.h"

// Designs and ratings that take more than one question to the plate library.

namespace exchanger {

/// What the library says when no pack of the offered plates does the duty.
constexpr std::string_view no_plate_solution = "No solution found!";

/// Designs a pack that keeps the stated pressure limits, ports included, or rates the given one. Afterwards
/// `question.duty` is what the pack does: with the refrigerant's temperature or, of two liquids, the capacity found.
PlateAnswer solve_plate_pack(PlateQuestion& question);

/// The same for an evaporator of two sections, each with half the channels: the secondary medium flows through one
/// after the other, the refrigerant through both at one temperature. The report is that of both together.
/// `settled` is false when no temperature between the sections gives them the same.
PlateAnswer solve_two_sections(PlateQuestion& question, bool& settled);

}  // namespace exchanger
