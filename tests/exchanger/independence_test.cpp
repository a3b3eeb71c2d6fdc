/*
 * Rates a list of exchangers in every ordered pair and demands that the second answer equals, byte
 * for byte, the answer the same rating gave at first. Each rating loads its exchanger into the
 * shared records, fills a duty, runs the routine for its route and returns duty, status and
 * messages as one string of bytes. State that leaks from one rating into the next shows as a
 * differing byte.
 */
#include <algorithm>
#include <vector>

#include "exchanger/single_phase/single_phase_engine.h"
#include "exchanger/two_phase/cascade_exchanger.h"
#include "exchanger/two_phase/finned_evaporator.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "tests/exchanger/refrigerant_routes.h"

// A selection rates one candidate after the other in the same records. What was rated before must not show.

using namespace exchanger;

namespace {

constexpr int cooled_side = 0, heated_side = 1;

namespace flow_kind = records::flow_kind;

// One candidate and its duty. The single-phase branch uses only the inlet of the cooled side, the
// cascade branch only medium and capacity, so the other numbers are 0 there.
struct Rating {
  Int refrigerant;
  Position position;
  const char *type, *model;
  Int medium;
  Real capacity, inlet, outlet;
  Real concentration = 0;
};

constexpr Int glycol = 202, salt_brine = 201, oil = 351;

// Ratings that fail belong in the list as well: they leave a calculation early and could leave
// half-finished state behind for the next one.
constexpr Rating ratings[] = {
    {r717, Position::evaporator, "EFLA", "412440", water, 200, 12, 7},
    {r717, Position::evaporator, "EFLA", "212040", glycol, 900, -2, -6, 34},  // too small
    {r404a, Position::evaporator, "EFLH", "513040", salt_brine, 200, -14, -18, 26},
    {r717, Position::evaporator, "EDRA", "614240", water, 100, 12, 7},
    {r134a, Position::evaporator, "EDRH", "413040", glycol, 150, -2, -6, 34},
    {r404a, Position::evaporator, "EDRH", "212440", water, 500, 12, 7},  // too small
    {r404a, Position::evaporator, "ESPF", "413040", water, 150, 12, 7},
    {r717, Position::evaporator, "ECAS", "412420", r744, 150, 0, 0},
    {r717, Position::condenser, "CSHA", "413040", water, 300, 25, 30},
    {r134a, Position::condenser, "CSHH", "413040", water, 300, 25, 30},
    {r717, Position::high_oil_cooler, "XOCS", "212440", oil, 0, 70, 0},
    {r404a, Position::subcooler, "XSUB", "211840", 100 + r404a, 0, 33, 0},
};

class Independence : public RefrigerantRoutes {
 protected:
  /// All that one rating answers, byte by byte.
  static std::vector<char> rate(const Rating& r) {
    records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
    records::refrigerant_selection.code = r.refrigerant;
    records::medium_slots.current_slot = 1;
    // Starts at a value other than 0, so a routine that forgets to set the status cannot pass for
    // a success.
    Status status = -1;
    refrig::set_up_fluid(r.refrigerant, status);
    EXPECT_EQ(status, 0);
    load(r.position, r.type, r.model);
    const PositionRow& row = *find_position(r.position);
    // Single-phase positions get their message slot from rating_slot, the others from their row;
    // reading the wrong one would compare messages that the rating never touched.
    const Int slot = row.single_phase_duty ? rating_slot(r.position) : row.message_slot;

    std::vector<char> answer;
    // Appends the raw bytes of a value, so even a difference in the last bit of a float counts.
    const auto add = [&answer](const auto& value) {
      const auto* bytes = reinterpret_cast<const char*>(&value);
      answer.insert(answer.end(), bytes, bytes + sizeof value);
    };
    if (row.single_phase_duty) {
      records::SinglePhaseDuty duty;
      duty.number = 1;
      duty.tube_side = 2;
      duty.medium[cooled_side] = r.medium;
      duty.medium[heated_side] = water;
      duty.reference_temperature[cooled_side] = 35;
      duty.companion_value[cooled_side] = r.medium == oil ? 100 : 1.65e6f;
      duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::mass;
      duty.flow[cooled_side] = 1.5f;
      duty.inlet_temperature[cooled_side] = r.inlet;
      duty.inlet_temperature[heated_side] = 15;
      duty.outlet_temperature[heated_side] = 20;
      SideVerdict verdict[2];
      rate_single_phase_exchanger(r.position, duty, verdict, status);
      // A duty counts only after success. A failed rating answers with status and messages alone,
      // which makes its string shorter.
      if (status == 0) add(duty);
    } else if (r.medium == r744) {
      // This duty lives in the global records, unlike the local ones of the other branches, and
      // has to be emptied first or results of an earlier cascade rating would come in as input.
      auto& duty = records::unit_definition.cascade.evaporator;
      duty = {};
      duty.number = 1;
      duty.hot_medium = r.medium;
      duty.capacity = r.capacity;
      duty.condensing_temperature = -5;
      duty.liquid_temperature = 25;
      duty.hot_gas_temperature = 40;
      rate_cascade_exchanger(CascadePlace::evaporator, status);
      if (status == 0) add(duty);
    } else {
      records::TwoPhaseDuty duty;
      duty.number = 1;
      duty.medium = r.medium;
      duty.companion_value = r.concentration;
      duty.fouling = 0.0001f;
      duty.capacity = r.capacity;
      duty.flow_kind = flow_kind::volume;
      duty.inlet_temperature = r.inlet;
      duty.outlet_temperature = r.outlet;
      duty.liquid_temperature = 33;
      duty.superheat = 5;
      MediumLimits limits;
      if (row.entry->route == records::Route::special) {
        rate_finned_evaporator(duty, status);
      } else {
        rate_two_phase_exchanger(r.position, duty, 0, limits, status);
      }
      if (status == 0) add(duty);
    }
    add(status);
    for (const auto kind : {records::MessageKind::error, records::MessageKind::warning, records::MessageKind::note})
      for (Int number = 1; number <= 70; ++number) add(is_set(slot, kind, number));
    return answer;
  }
};

TEST_F(Independence, NoRatingChangesTheNext) {
  for (const Rating& rated : ratings) {
    use_refrigerant(r717);
    const auto alone = rate(rated);
    // The list includes the rating itself, so repeating it directly is tested too. Twelve ratings
    // give 144 pairs.
    for (const Rating& before : ratings) {
      rate(before);
      const auto again = rate(rated);
      // Both iterators have to reach their ends: if only one does, one answer is merely the
      // beginning of the other.
      const auto [a, b] = std::ranges::mismatch(again, alone);
      EXPECT_TRUE(a == again.end() && b == alone.end()) << rated.type << " " << rated.model << " behind " << before.type
                                                        << " " << before.model << ", byte " << a - again.begin();
    }
  }
}

}  // namespace
