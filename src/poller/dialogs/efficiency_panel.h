#pragma once
#include <string>
#include <vector>

#include "base/types.h"
#include "records/stage.h"

// The reference compressor from which a stage takes its efficiencies, chosen by a person.

namespace poller {

/// Lets the user name the reference compressor of a stage and scale its efficiencies.
/// 0: closed, the project is saved; 1: cancelled. A program that has not registered the dialog answers 1 and changes
/// nothing.
Status open_efficiency_panel(records::Stage stage);
constexpr auto QH0274 = open_efficiency_panel;

/// Designations of all refrigerants that are offered: "R-717", "R-22", then by code.
std::vector<std::string> list_refrigerants();
constexpr auto QH1484 = list_refrigerants;

/// Puts the refrigerants into a menu field of the dialog, the unit's own chosen; mixtures of the user's own are left
/// out. A unit refrigerant that is not among them is cleared.
void fill_refrigerant_menu(Int dialog, Int field);
constexpr auto QH1554 = fill_refrigerant_menu;

/// Saves the project with the stored compressors of its stages. 1: the project file was not written.
Status save_panel_project();
constexpr auto QH1560 = save_panel_project;

/// Writes the project file; 0 written. The program sets it to the project service. Without it nothing is saved.
extern Status (*write_project)();

}  // namespace poller
