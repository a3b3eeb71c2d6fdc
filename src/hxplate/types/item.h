#pragma once
#include <array>
#include <string>
#include <vector>

#include "hxplate/types/pass_config.h"
#include "hxplate/types/values.h"

// What the user fixes about the exchanger to be found: plates, margin, fouling, connections, passes.

namespace hxplate {

/// One side of a stored arrangement.
struct ChannelSetSide {
  PassConfig passes;
};

/// A pass arrangement in which a plate is kept in stock.
struct ChannelSetEntry {
  std::string name;
  std::array<ChannelSetSide, 2> sides;
};

/// A candidate plate.
struct PlateEntry {
  int index = 0;                 ///< its place in the list as offered
  std::string name, altName;     ///< model and channel code
  int code = 0;                  ///< material, see records/plate_materials.h
  FloatValue value = not_given;  ///< thickness, m
  std::vector<ChannelSetEntry> channelSets;
  ShortValue state = no_count;  ///< which of `channelSets` was chosen

  /// The key of the plate in the data files.
  std::string full_name() const { return name + altName; }
};
using PlateList = std::vector<PlateEntry>;

struct ItemSide {
  QualifiedValue designTemperature;
  std::array<FloatValue, 2> extraHeads{not_given, not_given};   ///< velocity heads lost in the connections, by end
  std::array<FloatValue, 2> extraLength{not_given, not_given};  ///< m of pipe at the connections, by end
  std::array<FloatValue, 2> portArea{not_given, not_given};     ///< m², by end
  FloatValue maxPortVelocity = not_given;                       ///< m/s
  ShortValue inletConnections = 1, outletConnections = 1;
  bool welded = false, biggestConnections = false, biggestGap = false;  ///< each holds for exactly one side
  ShortValue pressureProfileInput = no_count;                           ///< 0 or 1 replaces the duty side's `gasLike`
  ShortValue flowDirectionInput = no_count;                             ///< 0 down, 1 up
  PassConfig passes;

  /// Sets the port area of one end; `not_given` clears it.
  void SetPortDiameter(int end, FloatValue diameter);
};

/// The values of `Item::optionC`.
namespace application {
inline constexpr int general = 0;
inline constexpr int refrigeration = 1;     ///< also switches the refrigerant correction on
inline constexpr int saturated_outlet = 2;  ///< a condenser's outlet is not subcooled
}  // namespace application

/// Whoever writes a member of a rated item directly clears `resultValid`; the setters do it themselves.
struct Item {
  QualifiedValue margin;                      ///< required area margin, a fraction
  bool marginMode = false;                    ///< the margin is a result of the rating, not a demand
  FloatValue fouling = 0;                     ///< m² K/W
  FloatValue wallConductivity = not_given;    ///< W/(m K), for a material without data
  FloatValue nucleateMultiplier = not_given;  ///< 0 to 1; when given it replaces the nucleate boiling coefficient
  FloatValue pressureDropCorrection = not_given, convectiveCorrection = not_given;  ///< replace the two-phase factors

  ShortValue optionC = no_count;          ///< application mode, see `application`
  ShortValue optionD = 0;                 ///< arrangement mode, 0 to 3
  ShortValue optionE = no_count;          ///< condensation: 1 the fitted form, else the film form
  ShortValue reducedSide = 0;             ///< 0 none, 1 hot, 2 cold
  ShortValue minUnits = 1, maxUnits = 5;  ///< in parallel
  ShortValue defaultChannels = no_count;  ///< replaces the plate record's
  ShortValue twoPhaseModel = no_count;    ///< 2 homogeneous flow
  bool blindOuterWelded = false;
  bool resistanceProration = false;  ///< also selects the film model for mixtures
  bool noOutletPorts = false;
  bool mixedAllowed = false;  ///< two channel types may share a pass

  PlateList available;           ///< offered
  PlateList selected;            ///< to be designed, one result block each
  bool selectionDone = false;    ///< `selected` is up to date with `available`
  bool reliable = false;         ///< no plate was dropped on an estimate
  bool manualSelection = false;  ///< the user made `selected`

  std::array<ItemSide, 2> sides;
  Grouping groupingMode = Grouping::not_valid;
  bool resultValid = false;  ///< the results belong to these inputs

  /// A list of one plate is selected at once. The same list again changes nothing.
  void SetAvailablePlates(const PlateList& plates);
  /// True when the selection changed.
  bool SetSelectedPlates(const PlateList& plates);
  /// Takes the arrangement of both sides and finds its grouping mode.
  void SetPasses(const PassConfig& hot_passes, const PassConfig& cold_passes);
  void SetUnits(ShortValue least, ShortValue most);
  /// Brings both sides into this form.
  void ResetGrouping(Grouping form);
  /// Finds and stores the form that the two sides have together.
  Grouping GroupingMode();

  /// W/(m K) of the plate `selected[candidate]` at this temperature.
  float PlateConductivity(int candidate, float celsius) const;
  /// Whether the side flows upward: the user's word, else true for the cold side.
  bool flows_upward(int side) const;
  /// The required margin, 0 when none is given.
  float margin_or_zero() const { return margin.known() ? margin.value : 0; }
};

}  // namespace hxplate
