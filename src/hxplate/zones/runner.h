#pragma once
#include <array>

#include "hxcore/common/hxcore.h"
#include "hxplate/duty/duty.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/plates/plate.h"
#include "hxplate/plates/refrigerant_corrections.h"
#include "hxplate/types/item.h"
#include "hxplate/types/item_result.h"

// The working values of the design of one candidate plate. Every candidate gets a fresh runner; the steps of the design
// are functions over it.
//
// A side has eleven points, 0 at its own inlet. The *plate position* of a point is the hot side's point that faces it.
// Arrays of two are by end, `inlet` and `outlet`, unless they are called `side`.

namespace hxplate {

inline constexpr double gravity = 9.80665;  // m/s²

/// How the cold side flows at a point.
enum class Regime { liquid = 0, subcooled_boiling = 1, boiling = 2, mist = 3 };

/// The two-phase friction of a boiling side.
enum class TwoPhaseModel { separated = 1, homogeneous = 5 };

/// m/s
struct Velocities {
  float channel = 0, neck = 0, connection = 0, port = 0;
};

struct V7SideData {
  /// The side as it stands before a design. Sets the stream's flow direction and whether its pressure is followed.
  V7SideData(DutySide& duty_side, const Item& item, ItemResult& item_result);

  const int index;  ///< `hot` or `cold`
  DutySide& stream;
  SideFluid& fluid;
  const ItemSide& input;
  ItemResultSide& result;

  bool two_phase() const { return fluid.flowType >= FlowType::condensable; }
  int connections(int end) const { return end == inlet ? input.inletConnections : input.outletConnections; }

  // The pack.
  ChannelData channel;
  int passes = 1;
  float channels = 0;        ///< per pass
  float flowPerChannel = 0;  ///< kg/s

  // Ports and connections.
  EndValues portDiameter{}, connectionDiameter{};  ///< m
  EndValues portLoss{};                            ///< velocity heads
  EndValues extraHeads{}, extraLength{};           ///< of the connections: velocity heads, m of pipe
  float restrictionFactor = 1;                     ///< gain in heat transfer by a distributor that throttles enough
  FloatValue restrictionArea = not_given;          ///< m² per channel
  float resistanceDivisor = 1;                     ///< of the zone resistances
  float pressureDropFactor = 1;

  // Pressure drops, Pa.
  float pressureDrop = 0;  ///< all of it, but for the restriction
  FloatValue allowedPressureDrop = not_given;
  float channelPressureDrop = 0;
  EndValues portPressureDrop{}, portLossDrop{}, connectionPressureDrop{};
  float restrictionPressureDrop = 0;  ///< from the zone model alone
  std::array<Velocities, 2> velocity;

  FloatValue superheatShare = not_given;         ///< cold side with a superheated outlet
  float temperatureGlide = 0;                    ///< cold side, K
  FloatValue condensateTemperature = not_given;  ///< hot side that condenses, °C

  Points resistance = filled_points(0.0002f);  ///< 1/α in m² K/W, by plate position

  // By the side's own points.
  Points wallTemperature = no_points;
  Points frictionValue = no_points;     ///< liquid: the channel's loss in Pa at this point's state; gas: a factor
  Points frictionGradient = no_points;  ///< Pa/m of a condensing side
  Points interfaceTemperature = no_points, vapourPartialPressure = no_points;  ///< of a condensing mixture
  std::array<Regime, point_count> regime{};
  Points regimeValue{};  ///< weight of nucleate boiling; in the mist region the vapour's resistance
  Points liquidReynolds = no_points, twoPhaseReynolds = no_points;
  Points martinelli = no_points;
  Points holdup = no_points;              ///< the liquid's share of the volume
  Points convectiveFactor = no_points;    ///< two-phase over liquid heat transfer
  Points frictionMultiplier = no_points;  ///< two-phase over liquid friction
};

/// What is kept of the channel model's nodes. Arrays of two are by side, points by plate position.
struct ChannelNodes {
  std::array<Points, 2> coefficient{}, wallTemperature{};  ///< W/(m² K), °C
  Points heatFlux{};                                       ///< kW/m²
  std::array<float, 2> coldestWall{}, warmestWall{};       ///< of all nodes
};

struct V7Runner {
  /// For the plate `item.selected[candidate_index]`, which is `plate_data`. Both sides of the duty have their fluid.
  V7Runner(Duty& rated_duty, Item& rated_item, int candidate_index, ItemResult& item_result, Plate plate_data,
           const RefCorrFile& refrigerant_corrections);

  CalcContext& context;
  Duty& duty;
  Item& item;
  const int candidate;
  PlateEntry& entry;  ///< its `value` is the plate's thickness in m
  ItemResult& result;
  const Plate plate;
  const RefCorrFile& corrections;
  std::array<V7SideData, 2> side;

  /// The plate position of a side's point, and the other way round.
  int position(int side_index, int point) const { return side_index == hot ? point : duty.FacingPoint(point); }
  /// W/(m K) of the plate.
  float wall_conductivity(float celsius) const { return item.PlateConductivity(candidate, celsius); }

  // Settings.
  bool channelModelOn = false;  ///< the channel model rates the packs, not the zone model
  int applicationMode = application::general;
  TwoPhaseModel twoPhaseModel = TwoPhaseModel::separated;
  ShortValue defaultChannels = no_count;
  bool outerWeldedBlinded = false;

  // The pack that was rated last.
  int units = 1;                      ///< in parallel
  float totalArea = 0;                ///< m² of one unit that transfer heat
  FloatValue areaMargin = not_given;  ///< fraction; in a design what exceeds the required margin
  FloatValue meanTemperatureDifference = not_given, overallK = not_given;
  float wallResistance = 0;            ///< m² K/W, with the fouling
  Points zoneValue{};                  ///< m² per W, by plate position
  FloatValue areaPerWatt = not_given;  ///< their mean

  // The channel model.
  bool verbose = false;  ///< keep its card files
  int runCounter = 0;
  ExternalData storedResult{};
  ChannelNodes storedNodes;
};

}  // namespace hxplate
