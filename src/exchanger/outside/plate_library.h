#pragma once
#include <string>

#include "exchanger/outside/plate_question.h"
#include "exchanger/outside/plate_report.h"

// One question to the plate library and its answer. They travel as files in the current folder.

namespace exchanger {

/// Has the library answer the input file. False when it has not come to its end.
/// The server starts the program `qh0980` for that; a program that contains the library hands in its entry.
extern bool (*run_plate_program)(const std::string& data_folder);

/// No file of an earlier question can pass for the answer, nor a report of another heat load.
PlateAnswer ask_plate_library(const PlateQuestion& question);

}  // namespace exchanger
