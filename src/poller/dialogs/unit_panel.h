#pragma once
#include "base/types.h"

namespace poller {

constexpr int unit_panel = 12010;

/// Where the unit panel stands, and where the panel below it goes. Pixels of the screen.
struct PanelPlace {
  Int x = 0, y = 0;
};
extern PanelPlace unit_panel_place, lower_panel_place;

enum class UnitPanelOperation : Int { measure = 0, show = 1, refresh = 2 };

/// Shows the panel of an interactive program that leads to the components of the unit; what the unit lacks is disabled.
/// A program that has not registered the panel shows nothing.
void update_unit_panel(UnitPanelOperation operation);
constexpr auto QH1202 = update_unit_panel;

}  // namespace poller
