/*
 * Judges an oil by number ranges, by a table of refrigerants and, for a stage's own oil, by its
 * operating point as well. Each call builds a new `ValidityCheck`, which reads the global stage
 * records and raises or clears messages in that stage's slot. The refrigerant test must run before
 * the operating point is judged, because it leaves behind whether the pairing holds for warm
 * evaporation only.
 */
#include "screw/oil/oil_validity.h"

#include <algorithm>

#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"

namespace screw {
namespace {

namespace type = models::type;
namespace message = records::message;
using records::Message;
using records::Messages;
using records::Stage;
namespace medium = records::medium;

constexpr Status suitable = -1, not_suitable = 0;

/// Refrigerants for which an oil was tested.
struct OilUse {
  // Shorter refrigerant lists are filled up with 0. Only codes in `tested_refrigerants` get as far
  // as a comparison with them.
  Int oil;
  Int refrigerants[5];
  Int warm_refrigerant;  // at evaporating temperatures of 0 °C and above only
};
// The numbers 360, 361 and 363 pass `is_own_oil` but have no row, so they end as `wrong_oil`.
constexpr OilUse oil_uses[] = {
    {351, {medium::r717}, 0},
    {352, {medium::r22}, 0},
    {353, {medium::r717}, 0},
    {354, {medium::r717}, 0},
    {355, {medium::r717}, medium::r22},
    {356, {medium::r717}, 0},
    {357, {medium::r717}, 0},
    {358, {medium::r404n, medium::r507n, medium::r410n, medium::r407n}, 0},
    {359, {medium::r134a, medium::r404n, medium::r507n, medium::r410n, medium::r407n}, 0},
    {362, {medium::r134a, medium::r404n, medium::r507n, medium::r410n, medium::r407n}, 0},
    {364, {medium::r23}, 0},
    {365, {medium::r744}, 0},
    {366, {medium::r1270}, 0},
    {367, {medium::r290, medium::r600, medium::r600a}, 0},
    {368, {medium::r290, medium::r600, medium::r600a}, 0},
};
// Asked before `oil_uses`: a refrigerant added there must be added here too, or it is still
// refused as not tested.
constexpr Int tested_refrigerants[] = {medium::r22,   medium::r23,   medium::r134a, medium::r717, medium::r404n,
                                       medium::r507n, medium::r410n, medium::r407n, medium::r290, medium::r600,
                                       medium::r600a, medium::r744,  medium::r1270};

constexpr bool is_own_oil(Int oil) {
  return oil >= 351 && oil <= 368;
}
constexpr bool is_second_brand_oil(Int oil) {
  return oil >= 371 && oil <= 391;
}

class ValidityCheck {
 public:
  explicit ValidityCheck(Stage stage)
      : which_(stage), stage_(records::stage_data.stage[which_]), cycle_(records::stage_data.cycle[which_]) {
    const auto& compressor = records::component_definitions.compressor[which_];
    // The blank family code is ruled out before the compressor is asked for its kind. Without a
    // screw the check raises no messages.
    is_screw_ =
        (which_ == Stage::low || stage == Stage::high) && !compressor.family_code.blank() && compressor.is_screw();
  }

  // Oils of the second brand are judged by the compressor type alone, without a look at the
  // refrigerant and without a message. A number in neither range, such as 370, is refused silently
  // too, since the range test comes before the one that raises messages.
  Status check_given(Int oil) {
    if (is_second_brand_oil(oil)) {
      const Int type = stage_.compressor_type_code;
      return type == type::klr_24 || type == type::klm_100 ? suitable : not_suitable;
    }
    if (!is_own_oil(oil) || !suits_refrigerant(oil)) return not_suitable;
    messages().clear(message::stage::oil_not_tested);
    return suitable;
  }

  Status check_stage() {
    // Both slots are cleared whichever stage is asked, and before the early return, so that no
    // such message outlives a change of oil or compressor.
    for (const Int slot : {records::message_slot::high_stage, records::message_slot::low_stage}) {
      Messages{slot}.clear(message::stage::outdated_oil);
      Messages{slot}.clear(message::stage::outdated_oil_approximate);
    }
    // Nothing is judged here, so the status 0 does not mean that the oil was found wrong.
    if (stage_.load < 1 || !is_screw_ || stage_.oil_number == 350) return not_suitable;
    const Int oil = stage_.oil_number;
    const bool second_brand = is_second_brand_oil(oil);
    // Unlike in `check_given`, the compressor type does not count here: the oil passes, with the
    // note that it is not tested.
    show_if(second_brand, message::stage::oil_not_tested);
    if (second_brand) return suitable;
    if (!is_own_oil(oil)) {
      const Int medium = records::refrigerant_selection.code;
      const bool own_mixture =
          medium == medium::lpg_mixture || medium == medium::reference_mixture || records::unit_results.user_mixture;
      show(own_mixture ? message::stage::outdated_oil_approximate : message::stage::outdated_oil);
      return not_suitable;
    }
    return suits_refrigerant(oil) ? check_operating_point(oil) : not_suitable;
  }

 private:
  Messages messages() const { return {slot()}; }
  void show(Message finding, Real value = records::no_message_value) const {
    if (is_screw_) messages().raise(finding, value);
  }
  // Clearing when the condition is false removes the message of an earlier run. It also works for
  // a stage without a screw, where raising does nothing.
  void show_if(bool condition, Message finding) const { condition ? show(finding) : messages().clear(finding); }
  Int slot() const { return records::stage_slot(which_); }

  bool suits_refrigerant(Int oil) {
    const Int refrigerant = medium::filed_refrigerant(records::refrigerant_selection.code);
    if (std::ranges::find(tested_refrigerants, refrigerant) == std::end(tested_refrigerants)) {
      show(message::stage::refrigerant_not_tested);
      return false;
    }
    const auto use = std::ranges::find(oil_uses, oil, &OilUse::oil);
    if (use != std::end(oil_uses)) {
      // Oil 355 with R22 matches `warm_refrigerant` and passes with the flag set; with R717 it
      // passes by its list and the flag stays false.
      warm_only_ = use->warm_refrigerant == refrigerant;
      if (warm_only_ || std::ranges::find(use->refrigerants, refrigerant) != std::end(use->refrigerants)) return true;
    }
    show(message::stage::wrong_oil);
    return false;
  }

  Status check_operating_point(Int oil) const {
    constexpr Real most_refrigerant = 25, hottest = 105;  // %, °C
    constexpr Int pao_100 = 355;
    messages().clear(message::stage::oil_not_tested);
    // The oil has passed the refrigerant test by now, so an earlier `wrong_oil` no longer holds.
    messages().clear(
        {message::stage::te_too_low_for_oil, message::stage::too_much_refrigerant_in_oil, message::stage::wrong_oil});
    Status status = not_suitable;
    if (warm_only_) {
      if (stage_.evaporating_temperature < 0) show(message::stage::te_too_low_for_oil, 0);
    } else if (100 - stage_.oil_concentration > most_refrigerant) {
      // An oil share of 70 % means 30 % refrigerant and is refused; 75 % just passes, because 25
      // is not above the limit.
      show(message::stage::too_much_refrigerant_in_oil, most_refrigerant);
    } else {
      status = suitable;
    }
    // From here on the messages are hints only: they leave the status as it is.
    if (records::refrigerant_selection.code == medium::r717) show_if(oil == pao_100, message::stage::better_oil);
    const Real inlet = stage_.oil_inlet_temperature;
    // Injected liquid holds the discharge gas at the temperature of the oil: then only the heat that it takes tells.
    const bool not_needed = stage_.oil_cooling_mode == records::oil_cooling::injection
                                ? stage_.oil_cooler_capacity <= 0 && stage_.oil_cooler_capacity_min_load <= 0
                                : cycle_.discharge_temperature < inlet && cycle_.discharge_temperature_min_load < inlet;
    // Full and minimum load must both do without cooling. With oil entering at 50 °C and discharge
    // at 45 °C and 55 °C, the note is cleared.
    show_if(not_needed, message::stage::oil_cooling_not_needed);
    show_if(cycle_.discharge_temperature > hottest, message::stage::discharge_too_hot);
    return status;
  }

  // Must stay the first member: the two references below are initialised by indexing with it.
  const Stage which_;
  const records::StageRecord& stage_;
  const records::StageCycleRecord& cycle_;
  bool is_screw_ = false;
  bool warm_only_ = false;
};

}  // namespace

// `oil` counts for `given_oil` only; the other mode reads the number from the stage record. The
// flag is set even if the check ended early.
void check_oil_validity(OilValidity mode, Int oil, Stage stage, Status& status) {
  ValidityCheck check(stage);
  status = mode == OilValidity::given_oil ? check.check_given(oil) : check.check_stage();
  records::unit_run_flags.oil_check_done = true;
}

}  // namespace screw
