#pragma once
#include <array>
#include <string>
#include <vector>

#include "hxplate/types/pass_config.h"
#include "hxplate/types/values.h"

// What the thermal design found for one candidate plate. Flows and heat loads are those of one unit.
// Arrays of two are by end (`inlet`, `outlet`), unless they are called `sides`.

namespace hxplate {

using EndValues = std::array<FloatValue, 2>;
inline constexpr EndValues no_end_values{not_given, not_given};

struct EndState {
  FloatValue temperature = not_given, pressure = not_given, quality = not_given;
};

struct ComponentFlows {
  std::string name;
  EndValues vapour = no_end_values, liquid = no_end_values;
  FloatValue total = not_given;
};

struct EndFluid {
  FloatValue molecularWeight = not_given, criticalPressure = not_given, criticalTemperature = not_given;
  FloatValue latentHeat = not_given;
};

struct PhaseProperties {
  FloatValue temperature = not_given;
  FloatValue density = not_given, specificHeat = not_given, conductivity = not_given, viscosity = not_given;
  FloatValue consistencyIndex = not_given, flowIndex = not_given;  ///< of a non-Newtonian liquid
};

struct EndVelocities {
  FloatValue channel = not_given, neck = not_given, connection = not_given;
};

/// By the side's own points.
struct ResultProfile {
  Points heatLoad = no_points;  ///< share of the whole, counted from the hot inlet or the cold outlet
  Points temperature = no_points, quality = no_points;
  Points alpha = no_points;     ///< W/(m² K)
  Points heatFlux = no_points;  ///< W/m²
  Points temperatureDifference = no_points;
};

struct ItemResultSide {
  PassConfig passes;

  FloatValue totalPressureDrop = not_given, channelPressureDrop = not_given;
  FloatValue frictionDrop = not_given, gravityDrop = not_given, accelerationDrop = not_given;  ///< in the channels
  FloatValue portDropSum = not_given;
  EndValues portPressureDrop = no_end_values, connectionPressureDrop = no_end_values;
  EndValues portDiameter = no_end_values;
  FloatValue connectionVelocity = not_given;  ///< the larger of the two ends'
  std::array<EndVelocities, 2> endVelocity;

  FloatValue massFlow = not_given, inletTemperature = not_given, outletTemperature = not_given;
  std::array<EndState, 2> end;
  std::array<ComponentFlows, 10> component;
  FloatValue minWallTemperature = not_given, maxWallTemperature = not_given;
  FloatValue wallShear = not_given;  ///< Pa
  FloatValue finValue = not_given;   ///< m

  FloatValue bubbleTemperature = not_given, dewPoint = not_given, transitionTemperature = not_given;
  std::array<EndFluid, 2> endFluid;
  std::array<PhaseProperties, 2> liquid;        ///< also a single-phase gas
  std::array<PhaseProperties, 2> secondLiquid;  ///< of two condensables that do not mix
  std::array<PhaseProperties, 2> vapour;

  ResultProfile profile;
  std::string profileTable;  ///< the profile and its properties, as text with tabs
  FloatValue meanAlpha = not_given, meanDensity = not_given;
};

struct ItemResult {
  bool resultValid = false;
  std::string errorText;  ///< why there is no result
  std::string notes;      ///< each begins with "Note:" or "Note :"
  std::string designation;

  ShortValue units = no_count, plates = no_count, effectivePlates = no_count;
  FloatValue plateArea = not_given, effectivePlateArea = not_given;
  FloatValue serviceK = not_given, cleanK = not_given;  ///< W/(m² K)
  FloatValue margin = not_given;                        ///< spare area, a fraction
  FloatValue effectiveMargin = not_given;               ///< what of it exceeds the item's required margin
  FloatValue effectiveFouling = not_given, wallResistance = not_given;  ///< m² K/W
  FloatValue heatLoad = not_given, meanTemperatureDifference = not_given;
  FloatValue condensateTemperature = not_given, superheatedOutletTemperature = not_given;
  FloatValue refrigerantCorrection = not_given;
  bool outerWeldedBlinded = false;

  FloatValue rankValue = not_given;  ///< the valid candidate with the smallest is shown
  std::string rankLabel;

  std::array<ItemResultSide, 2> sides;
};

using ItemResults = std::vector<ItemResult>;

}  // namespace hxplate
