/*
 * Picks the smallest listed injection valve that carries a stage's oil cooling load, and enters it
 * as that stage's oil cooler. The dispatcher sorts by compressor type and refrigerant, then hands
 * over to the second brand, to a fixed level valve or to one shared search. That search first
 * derives the pressure difference and temperature at the valve from the stage record, then rates
 * the candidates in list order. In a resumable run it keeps its place between calls, one candidate
 * each, and the stage's done flag tells the caller when to stop. Results go to the global records,
 * the log and the candidate file.
 */
#include "screw/equipment/injection_valves.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "exchanger/selection/selection_files.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_run_flags.h"
#include "refrig/properties/saturation.h"
#include "screw/common/oil_cooler_sides.h"
#include "screw/equipment/kesto_injection_valve.h"
#include "screw/equipment/valve_capacities.h"
#include "screw/rating/second_brand.h"

namespace screw {
namespace {

namespace type = models::type;
namespace message = records::message;
using exchanger::log_candidate;
using exchanger::write_candidate;
using exchanger::write_last_record;
using records::Messages;

using records::Stage;
using records::medium::r22, records::medium::r717;
constexpr Int large_kra = type::kra_347;

// Groups 1 and 2 lead to the small list, higher ones to the large list. Type 12 thus gets the
// small list and type 7 the large one.
constexpr ValveGroups::Row type_groups[] = {{12, 1}, {5, 2},  {10, 2}, {16, 2}, {34, 2}, {42, 2},
                                            {7, 3},  {11, 3}, {17, 3}, {35, 3}, {43, 3}};
// Types 10 and 11 have no row here, so on the low stage both fall into the group for other types,
// 4, and get the large list.
constexpr ValveGroups::Row low_stage_groups[] = {{12, 1}, {5, 2},  {16, 2}, {34, 2}, {42, 2},
                                                 {7, 3},  {17, 3}, {35, 3}, {43, 3}};

/// Candidates in the order in which they are tried, for R22 and for ammonia; blank = end. The name holds the size:
/// characters 7 to 10 of a modulating valve, the orifice behind the dash of a thermostatic one.
using Candidates = std::string_view[9];
// A list may hold at most eight names: the search stops at the first blank, so the ninth place has
// to stay empty.
struct ValveList {
  Candidates r22, r717;
};
// Each name must fill ten characters, with the blanks in the middle, because the size is read by
// position: "TEAT  20-8" has its dash at index 8, "TEAT 85-33" at index 7.
constexpr ValveList high_small = {{"TEAT 85-33", "TEAT 85-55", "TEAT 85-85"},
                                  {"TEAT  20-8", "TEAT 20-12", "TEAT 20-20", "TEAT 85-33"}};
constexpr ValveList high_large = {{"TEAT 85-33", "TEAT 85-55", "TEAT 85-85", "PMFL  80-4"},
                                  {"TEAT  20-8", "TEAT 20-12", "TEAT 20-20", "TEAT 85-33", "TEAT 85-55"}};
constexpr ValveList low_small = {{"TEAT 20-20", "TEAT 85-33", "TEAT 85-55"},
                                 {"TEAT  20-8", "TEAT 20-12", "TEAT 20-20"}};
constexpr ValveList low_large = {{"TEAT 20-20", "TEAT 85-33", "TEAT 85-55", "TEAT 85-85"},
                                 {"TEAT  20-8", "TEAT 20-12", "TEAT 20-20", "TEAT 85-33"}};
constexpr ValveList high_kra = {
    {"PMFL  80-3", "PMFL  80-4", "PMFL  80-5", "PMFL  80-6", "PMFL  80-7", "PMFL   125", "PMFL   200"},
    {"TEAT 85-33", "TEAT 85-55", "TEAT 85-85", "PMFL  80-3", "PMFL  80-4", "PMFL  80-5", "PMFL  80-6", "PMFL  80-7"}};
constexpr ValveList low_kra = {
    {"TEAT 85-33", "TEAT 85-55", "TEAT 85-85", "PMFL  80-3", "PMFL  80-4", "PMFL  80-5", "PMFL  80-6", "PMFL  80-7"},
    {"TEAT 20-12", "TEAT 20-20", "TEAT 85-33", "TEAT 85-55", "TEAT 85-85", "PMFL  80-3", "PMFL  80-4"}};

/// What the log says when there is no valve.
constexpr std::string_view outside_limits = "none defined - TC outside limits";
constexpr std::string_view pressure_failed = "none defined - pressure in error";
constexpr std::string_view capacity_failed = "none defined - selection error";
constexpr std::string_view wrong_refrigerant = "none defined - refrigerant invalid";
constexpr std::string_view wrong_compressor = "none defined for this compressor";
constexpr std::string_view none_found = "none selected - none found";

/// The selections differ in these points. Pairs are for R22 and for ammonia.
struct Variant {
  Stage stage;
  bool large_kra;
  // Indexed by `ammonia()`, so R22 comes first. The low stage rows leave it empty, since
  // `start_low` works with the intermediate pressure itself.
  double injection_pressure[2];  // pressure at the injection port over the suction pressure; high stage
  Real highest_difference;       // Pa across the valve
  double capacity_share[2];      // that counts of what the valve's maker states
};
// The address of a variant also identifies it when a search resumes, so the variants must stay
// single static objects. The limit of 1e9 Pa is far above real pressures and in effect switches
// the check off.
constexpr Variant high_general = {Stage::high, false, {2.5679, 2.9055}, 1e9f, {0.95, 0.95}};
constexpr Variant high_large_kra = {Stage::high, true, {1.78937805, 1.97812295}, 2.0e6f, {0.95, 0.95}};
constexpr Variant low_general = {Stage::low, false, {}, 2.1e6f, {1.2, 1.1}};
constexpr Variant low_large_kra = {Stage::low, true, {}, 2.0e6f, {1.2, 1.1}};

/// A line of the log about `valve`.
void log_valve(const Text<10>& valve, std::string_view verdict, double actual, double wanted) {
  log_candidate(std::string(valve.padded()) + "  : ",
                base::format_line("(A,'capacity: act./wanted = ',F6.1,'/',F6.1,' kW')", {verdict, actual, wanted}));
}

/// The valve stands in the entry of the stage's oil cooler.
void set_designation(records::ExchangerEntry& entry, const Text<10>& name) {
  entry.type_code = name.characters(1, 4);
  entry.model = name.characters(5, 10);
}

/// A stage and its records.
struct InjectedStage : records::StageView {
  records::SinglePhaseDuty& duty = records::stage_data.duty.oil_cooler[which];  // side 1 oil, side 2 liquid refrigerant
  records::ExchangerEntry& oil_cooler = records::component_definitions.oil_cooler[which];
  Logical& done = records::unit_run_flags.oil_cooler_done[which];

  explicit InjectedStage(Stage stage) : StageView{stage} {}
};

/// One selection. A resumable run takes a candidate a call, so the search outlives the calls.
class ValveSearch {
 public:
  // Starts or resumes, rates candidates, then closes the books. A failure text ends the search
  // without a valve; an empty one means that it may go on.
  void run(const Variant& variant, Int medium) {
    auto& flags = records::unit_run_flags;
    const bool by_steps = flags.resumable_run;
    // All of these must hold to go on from the last place. A call with another variant or
    // refrigerant starts again at the first candidate.
    const bool resumes = by_steps && flags.pending && unfinished_ && variant_ == &variant && medium_ == medium;
    std::string_view failure;
    if (!resumes) {
      // Marks the run as begun, so that the next call finds it pending and resumes.
      if (by_steps) flags.pending = true;
      *this = ValveSearch();
      variant_ = &variant;
      medium_ = medium;
      failure = start();
    }
    // A resumable run leaves after one candidate. Otherwise the loop runs until a valve fits or a
    // failure comes back, at the latest from the blank at the end of the list.
    if (failure.empty()) {
      do {
        failure = try_next();
      } while (failure.empty() && !chosen_ && !by_steps);
    }
    InjectedStage stage(variant_->stage);
    if (!failure.empty()) {
      log_candidate("", failure);
      // Wipes the entry only when the list is used up. After a refused compressor the entry shows
      // "(not def.)", which has to stay.
      if (failure == none_found) forget(stage);
    }
    // Still unfinished only if a resumable run has just rejected a candidate; a choice or a
    // failure sets the done flag.
    unfinished_ = !chosen_ && failure.empty();
    stage.done = !unfinished_;
    write_last_record(last_record_);
  }

 private:
  bool ammonia() const { return medium_ == r717; }

  // Checks compressor and refrigerant, picks the list and works out the conditions at the valve.
  // An empty answer means that candidates can be rated.
  std::string_view start() {
    InjectedStage stage(variant_->stage);
    if (variant_->large_kra && stage.record.compressor_type_code != large_kra) return refuse_compressor(stage);
    // The general high stage selection takes other refrigerants too. They are handled with the
    // lists and limits of R22, because `ammonia()` is false for them.
    const bool any_refrigerant = variant_->stage == Stage::high && !variant_->large_kra;
    if (!any_refrigerant && medium_ != r22 && medium_ != r717) return wrong_refrigerant;
    if (!choose_list(stage)) return refuse_compressor(stage);
    stage.duty.number = count_injection_valves(stage.record);
    return variant_->stage == Stage::low ? start_low(stage) : start_high(stage);
  }

  static std::string_view refuse_compressor(InjectedStage& stage) {
    set_designation(stage.oil_cooler, "(not def.)");
    return wrong_compressor;
  }

  // Answers false if the type belongs to group 0, which stands for no valve.
  bool choose_list(const InjectedStage& stage) {
    const ValveList* lists[] = {&high_small, &high_large, &low_small, &low_large};
    const ValveList* list = variant_->stage == Stage::low ? &low_kra : &high_kra;
    if (!variant_->large_kra) {
      const ValveGroups groups =
          variant_->stage == Stage::low ? ValveGroups{low_stage_groups, 4} : injection_valve_groups;
      const auto row = std::ranges::find(groups.rows, stage.record.compressor_type_code, &ValveGroups::Row::type_code);
      const Int group = row == groups.rows.end() ? groups.other_types : row->group;
      if (group < 1) return false;
      // The low stage adds 2 and the large list 1: a low stage type of group 3 gets index 3,
      // `low_large`.
      list = lists[(variant_->stage == Stage::low ? 2 : 0) + (group > 2 ? 1 : 0)];
    }
    candidates_ = ammonia() ? list->r717 : list->r22;
    return true;
  }

  bool find_pressure(double celsius, double& pressure) const {
    Status status = 0, member_status = 0;
    pressure = refrig::saturation_pressure(medium_, Real(celsius), status, member_status);
    return status == 0;
  }

  // Sets the thermostat temperatures and the injection port, then finds the pressure difference
  // and the temperature behind the valve, each at full and at minimum load.
  std::string_view start_high(InjectedStage& stage) {
    const double te = stage.record.evaporating_temperature, tc = stage.record.condensing_temperature;
    const double suction = te - stage.record.suction_line_loss;
    const Real highest = ammonia() ? 53 : 55;
    // Written as negations so that a temperature that is not a number is refused as well.
    if (!(stage.record.condensing_temperature <= highest) || !(tc >= 15)) return outside_limits;
    // The lowest condensing temperature rises with the evaporating one. R22 at `te` = 0 needs 34
    // °C and at -10 needs 20 °C; at -20 the line gives 6 °C, so the fixed 15 °C decides.
    if (!variant_->large_kra && tc < (ammonia() ? 1.3333 * te + 33.333 : 1.4 * te + 34)) return outside_limits;

    const bool hot = !ammonia() && tc >= 35;
    stage.duty.inlet_temperature[setting_side] = hot ? 55 : 35;
    stage.duty.outlet_temperature[setting_side] = hot ? 95 : 65;
    if (!variant_->large_kra) {
      // Port 95 is for cold suction with a high condensing temperature. With R22 at -20 °C suction
      // the line gives 1.6 · -20 + 70 = 38, so `tc` must be above 38 °C.
      const bool cold = suction <= (ammonia() ? -15 : -9) && stage.record.compressor_type_code != type::nrv_110 &&
                        (ammonia() ? 1.25 * suction + 58.75 : 1.6 * suction + 70) < tc;
      stage.duty.injection_port() = cold ? 95 : 96;
    }

    double suction_pressure, condensing_pressure;
    if (!find_pressure(suction, suction_pressure) || !find_pressure(tc, condensing_pressure)) return pressure_failed;
    // With R22 and 200000 Pa suction the general variant puts the port at 2.5679 · 200000 = 513580
    // Pa. If the condensing pressure is 1200000 Pa, 686420 Pa are left for the valve.
    const double port_pressure = variant_->injection_pressure[ammonia()] * suction_pressure;
    difference_ = Real(condensing_pressure - port_pressure);
    if (difference_ > variant_->highest_difference) return pressure_failed;
    // At minimum load the port counts as being at suction pressure, so this difference is the
    // larger one.
    difference_min_load_ = Real(condensing_pressure - suction_pressure);
    // A difference of 400000 Pa or less is only flagged in the record; the search still goes on.
    stage.record.injection_pressure_low = difference_ <= lowest_injection_difference;
    Status status = 0, member_status = 0;
    temperature_ = refrig::saturation_temperature(medium_, Real(port_pressure), status, member_status);
    temperature_min_load_ = Real(te);
    // Without a saturation temperature for the port the evaporating temperature stands in, so this
    // failure does not end the search.
    if (status != 0) temperature_ = Real(te);
    return {};
  }

  // The valve expands from the feed pressure to the intermediate pressure. One operating point
  // serves both loads, so the values for minimum load stay at 0.
  std::string_view start_low(InjectedStage& stage) {
    // Without a high stage the feed temperature is not set here; the one already in the duty
    // record is used.
    const bool with_high_stage = !records::component_definitions.compressor.high.family_code.blank();
    Real& feed = stage.duty.inlet_temperature[feed_side];
    const Real intermediate = stage.record.condensing_temperature;
    // A cascade's low circuit has no liquid at a higher pressure.
    if (with_high_stage) {
      // With its own circuit the stage is fed at the intermediate temperature, so the difference
      // below becomes 0 and the pressure is flagged as low. Otherwise the liquid comes at the
      // condensing temperature of the high stage.
      feed =
          records::has_own_circuit(Stage::low) ? intermediate : records::stage_data.stage.high.condensing_temperature;
    }
    if (!(intermediate <= 15)) return outside_limits;
    stage.duty.inlet_temperature[setting_side] = 35;
    stage.duty.outlet_temperature[setting_side] = 65;
    double feed_pressure, intermediate_pressure;
    if (!find_pressure(feed, feed_pressure) || !find_pressure(intermediate, intermediate_pressure))
      return pressure_failed;
    difference_ = Real(feed_pressure - intermediate_pressure);
    if (difference_ > variant_->highest_difference) return pressure_failed;
    stage.record.injection_pressure_low = difference_ <= lowest_injection_difference;
    temperature_ = intermediate;
    return {};
  }

  /// Capacity that counts, in kW.
  double capacity(const Text<10>& valve, Real difference, Real celsius, Status& status) const {
    Real stated;
    // The first letter tells the kinds apart: names with P are modulating valves, the rest of the
    // candidates thermostatic ones.
    if (valve[0] == 'P') {
      const auto modulating = ammonia() ? modulating_valve_capacity_r717 : modulating_valve_capacity_r22;
      stated = modulating(celsius, difference, valve.characters(7, 10), status);
    } else {
      // Reads one or two digits behind the dash: "TEAT  20-8" gives 8, "TEAT 85-33" gives 10 · 3 +
      // 3 = 33.
      const Int orifice = valve[8] == '-' ? valve[9] - '0' : 10 * (valve[8] - '0') + valve[9] - '0';
      // Orifices 8, 12 and 20 go to the small formula; 33, 55 and 85 to the large one.
      const auto thermostatic = orifice < 21 ? small_orifice_capacity : large_orifice_capacity;
      stated = thermostatic(difference, medium_, orifice, status);
    }
    // A stated 100 kW counts as 95 kW on the high stage, but as 120 kW with R22 and 110 kW with
    // ammonia on the low stage.
    return stated * variant_->capacity_share[ammonia()];
  }

  /// Rates the next candidate. Answers why the search is over, if it is without a valve.
  std::string_view try_next() {
    if (candidates_[place_].empty()) return none_found;
    // The place moves on before the rating, so the next call of a resumable run takes the next
    // name.
    const Text<10> valve = candidates_[place_++];
    InjectedStage stage(variant_->stage);
    const double count = count_injection_valves(stage.record);
    // The load is shared equally: 300 kW on two valves asks 150 kW of each.
    double wanted = stage.record.oil_cooler_capacity / count;
    const double wanted_min_load = stage.record.oil_cooler_capacity_min_load / count;

    Status status = 0, status_min_load = 0;
    double actual = capacity(valve, difference_, temperature_, status), actual_min_load = 0;
    bool fits;
    if (variant_->stage == Stage::low) {
      if (status != 0) return capacity_failed;
      // With a single operating point the larger of the two loads decides.
      wanted = std::max(wanted, wanted_min_load);
      fits = variant_->large_kra ? actual >= wanted : actual > wanted;
    } else {
      actual_min_load = capacity(valve, difference_min_load_, temperature_min_load_, status_min_load);
      // A bad status at minimum load does not end the search by itself. For the large KRA even
      // full load may fail: only a modulating valve without an answer at both loads ends it.
      const bool failed = variant_->large_kra ? valve[0] == 'P' && status != 0 && status_min_load != 0 : status != 0;
      if (failed) return capacity_failed;
      fits = actual >= wanted && actual_min_load >= wanted_min_load;
    }
    const auto& duty = stage.duty;
    // Rejected candidates are written too. The count starts at 1, so the first candidate becomes
    // record 2.
    write_candidate(++last_record_, valve, duty.inlet_temperature[setting_side], duty.outlet_temperature[setting_side],
                    duty.injection_port(), duty.inlet_temperature[feed_side], stage.record.injection_pressure_low,
                    status, status_min_load);

    // If full load fits but minimum load does not, the log shows the pair that failed: with
    // 120/100 kW at full load and 40/60 kW at minimum load it prints 40/60.
    const bool short_at_min_load = variant_->stage == Stage::high && !fits && actual >= wanted;
    log_valve(valve, fits ? "chosen ! - " : "too small- ", short_at_min_load ? actual_min_load : actual,
              short_at_min_load ? wanted_min_load : wanted);
    if (!records::unit_run_flags.resumable_run) records::show_progress(fits ? "+" : "-");
    if (fits) {
      set_designation(stage.oil_cooler, valve);
      chosen_ = true;
    }
    return {};
  }

  // Takes back what the start of the search entered. The port is cleared for the high stage only,
  // as `start_low` does not set it.
  void forget(InjectedStage& stage) const {
    set_designation(stage.oil_cooler, "");
    stage.duty.inlet_temperature[setting_side] = stage.duty.outlet_temperature[setting_side] = 0;
    if (variant_->stage == Stage::high) stage.duty.injection_port() = 0;
  }

  static constexpr Real lowest_injection_difference = 400000;  // Pa, below the valve works badly

  const Variant* variant_ = &high_general;
  Int medium_ = 0;
  const std::string_view* candidates_ = high_small.r22;
  int place_ = 0;
  Int last_record_ = 1;
  bool chosen_ = false;
  bool unfinished_ = false;
  Real difference_ = 0, difference_min_load_ = 0;    // Pa across the valve
  Real temperature_ = 0, temperature_min_load_ = 0;  // °C behind it
};

// Shared by all four searching selections, so there is room for one unfinished search. Starting
// another variant drops it, and going back begins at the first candidate.
ValveSearch search;

constexpr bool has_level_valve(Int type) {
  return type::is_brenna(type);
}

}  // namespace

// Read whenever a general high stage search starts. The rows are a view, so an array handed in
// instead must outlive the searches.
ValveGroups injection_valve_groups = {type_groups, 4};

// A count of compressors below 1 is taken as 1, which keeps the divisions by this number from
// dividing by zero.
Real count_injection_valves(const records::StageRecord& stage) {
  return stage.common_oil_cooler ? 1 : std::max(stage.number_of_compressors, 1.0f);
}

void select_injection_cooling(Int medium, Stage which) {
  InjectedStage stage(which);
  const Int slot = records::message_slot::oil_cooler[stage.which];
  // Cleared before the cooling mode is checked, so the message also goes away when the stage no
  // longer uses injection.
  Messages{slot}.clear(message::oil_cooler::no_valve_for_refrigerant);
  if (stage.record.oil_cooling_mode != records::oil_cooling::injection) return;
  const bool preselected = stage.record.oil_cooler_selection == records::selection::keep;
  // Blanked so that an empty model at the end means that nothing was found.
  if (!preselected) set_designation(stage.oil_cooler, "");

  const Int type = stage.record.compressor_type_code;
  const bool high = stage.which == Stage::high;
  // Comes before the refrigerant check because the second brand has its own refrigerant table,
  // which goes beyond R22 and R717.
  if (is_second_brand(type)) {
    select_kesto_valve(which);
  } else if (medium != r22 && medium != r717) {
    Messages{slot}.raise(message::oil_cooler::no_valve_for_refrigerant);
    stage.oil_cooler.type_code = "TEAT";
    stage.done = true;
    return;
  } else if (type == large_kra) {
    high ? select_large_kra_high_stage_valve(medium) : select_large_kra_low_stage_valve(medium);
  } else if (has_level_valve(type)) {
    select_level_valve(medium, stage.which);
  } else {
    high ? select_high_stage_valve(medium) : select_low_stage_valve(medium);
  }

  if (!stage.oil_cooler.type_code.blank())
    stage.oil_cooler.medium_name_2 = records::medium_name(stage.record.oil_number);
  // While a resumable search is still under way the model may be blank as well, so the message
  // waits for the done flag.
  if (stage.done && stage.oil_cooler.model.blank()) {
    Messages{slot}.raise(preselected ? message::oil_cooler::none_preselected : message::oil_cooler::none_selected);
    return;
  }
  Messages{slot}.clear(message::oil_cooler::none_selected);
  Messages{slot}.clear(message::oil_cooler::none_preselected);
}

void select_high_stage_valve(Int medium) {
  search.run(high_general, medium);
}
void select_large_kra_high_stage_valve(Int medium) {
  search.run(high_large_kra, medium);
}
void select_low_stage_valve(Int medium) {
  search.run(low_general, medium);
}
void select_large_kra_low_stage_valve(Int medium) {
  search.run(low_large_kra, medium);
}

// No candidates are rated here: the model number and the refrigerant settle the valve in one call,
// so the stage is done at once even in a resumable run.
void select_level_valve(Int medium, Stage which) {
  InjectedStage stage(which);
  stage.done = true;
  if (medium != r22 && medium != r717) {
    log_candidate("", wrong_refrigerant);
    write_last_record(1);
    return;
  }
  constexpr std::string_view small_sizes[] = {"81", "83"}, large_sizes[] = {"85", "87", "89"};
  const auto number = records::component_definitions.compressor[stage.which].model_number.view();
  const bool small = std::ranges::find(small_sizes, number) != std::end(small_sizes);
  const bool large = std::ranges::find(large_sizes, number) != std::end(large_sizes);
  if (!small && !large) {
    set_designation(stage.oil_cooler, "(not def.)");
    log_candidate("", wrong_compressor);
    write_last_record(1);
    return;
  }
  // Only a large model with R22 gets the second size; ammonia and the small models get the first.
  const Text<10> valve = large && medium == r22 ? "AKVA 20_2" : "AKVA 20_1";
  set_designation(stage.oil_cooler, valve);
  auto& duty = stage.duty;
  duty.injection_port() = 1;
  duty.inlet_temperature[setting_side] = 35;
  duty.outlet_temperature[setting_side] = 65;
  // Fills the low pressure flag and both statuses of the candidate record, as nothing is
  // calculated that could fail.
  constexpr Int good = 0;
  write_candidate(2, valve, duty.inlet_temperature[setting_side], duty.outlet_temperature[setting_side],
                  duty.injection_port(), duty.inlet_temperature[feed_side], good, good, good);
  write_last_record(2);
  const double wanted = std::max(stage.record.oil_cooler_capacity, stage.record.oil_cooler_capacity_min_load) /
                        count_injection_valves(stage.record);
  // There is no rated capacity, so the wanted one is printed on both sides.
  log_valve(valve, "chosen ! - ", wanted, wanted);
}

// A fresh object is not unfinished, so the next run starts from the first candidate even if the
// pending flag is still set.
void forget_valve_selection() {
  search = {};
}

}  // namespace screw
