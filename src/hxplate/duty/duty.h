// The duty of one rating: a hot and a cold stream and the heat between them. Of the seven quantities (mass flow,
// inlet and outlet of each side, and the heat load) five are given; the duty finds the other two.
#pragma once

#include <array>
#include <string>

#include "hxplate/duty/duty_side.h"
#include "hxplate/types/calc_context.h"
#include "hxplate/types/item.h"
#include "hxplate/types/item_result.h"

namespace hxplate {

/// How the cold side of an evaporator is fed.
enum class EvaporatorMode {
  thermosiphon = 0,  ///< subcooled liquid in, wet vapour out; the outlet's pressure holds
  flashing = 1,      ///< two phases in; the inlet's pressure holds
  expansion = 2,     ///< two phases in, superheated vapour out; the outlet's pressure holds
};

/// Results of `Duty::Solve` beside the small codes of its single checks.
namespace duty_result {
constexpr int solved = 0, switched_off = 1, no_fluid = 98, numeric_failure = 99;
}

class Duty {
 public:
  explicit Duty(CalcContext& calculation);
  Duty(const Duty&) = delete;
  Duty& operator=(const Duty&) = delete;

  DutySide& Side(int index) { return sides[index]; }
  const DutySide& Side(int index) const { return sides[index]; }

  void SetHeatLoad(float watts);
  void SetCoCurrent(bool on);
  void SetEvaporatorMode(EvaporatorMode mode, bool solve_now);
  /// The liquid in front of the expansion valve; the two together stand for the cold side's inlet quality.
  void SetLiquidLineTemperature(float celsius);
  void SetLiquidSubcooling(float kelvin);
  /// The hot side flows down and the cold side up.
  void SetArrangement(int code);
  /// Answers the setting before; switching it on solves and answers the result of that.
  int SetAutoCalculate(bool on);

  /// Checks the inputs, closes the heat balance and builds both profiles. 0 = solved; after a failure the computed
  /// values are cleared. Findings go to the sink while `reportMessages` is on. Does nothing while `autoCalculate` is
  /// off.
  int Solve(DutySide* changed_side = nullptr, Change change = Change::structure);
  /// The same with messages on, whatever `autoCalculate` says.
  int RunWithMessages();

  /// Finds the two missing quantities. With `reset` the profiles start anew from the ends' values and are completed
  /// (`SolveOutlets`); without it they keep the pressures and zones that the design has given them. 0 = solved.
  /// `calcError` tells of a failed step or crossing temperatures.
  int SolveDuty(bool reset = false);
  /// Spaces the points of both profiles by equal heat and fills in their properties. `from_linear` drops the
  /// design's pressures for ones that run straight from inlet to outlet. Sets `calcError` as above.
  void SolveOutlets(bool reset = false, bool from_linear = false);

  /// Takes flows, temperatures, heat load and mean difference from a rating, wherever they are not the user's.
  void TakeItemResults(const ItemResult& result);
  float MaxTemperature() const;
  /// The point of the cold side that faces the hot side's `point`.
  int FacingPoint(int point) const { return coCurrent ? point : last_point - point; }
  /// Sends a finding to the sink while `reportMessages` is on.
  void Report(const std::string& text, const char* module = "2-phase duty") const;

  CalcContext* context;
  const Item* item = nullptr;
  std::array<DutySide, 2> sides;

  QualifiedValue heatLoad;   ///< W, of all units together
  QualifiedValue itemValue;  ///< the rating's mean temperature difference, K
  QualifiedValue liquidLineTemperature, liquidSubcooling;
  EvaporatorMode evaporatorMode = EvaporatorMode::thermosiphon;
  int arrangement = 0;
  bool coCurrent = false;
  bool crossingCheck = false;  ///< the outlets may not cross in counter-current flow either
  bool keepHeatLoad = false;   ///< `TakeItemResults` leaves the heat load alone

  bool autoCalculate = true;
  bool reportMessages = false;
  bool inputChanged = false;  ///< a setter has moved a value by more than 8 %
  bool solvedOk = false;      ///< the last solve ran with messages on and passed
  bool resultValid = false;   ///< the last solve passed
  bool calcError = false;
  std::string notice;  ///< why a setter last dropped its value, for a host with a screen

 private:
  friend class DutySide;
  void Store(QualifiedValue& holder, float value, DutySide* side, Change change);
};

}  // namespace hxplate
