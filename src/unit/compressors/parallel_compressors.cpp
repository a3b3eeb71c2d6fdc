#include "unit/compressors/parallel_compressors.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "models/type_codes.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/stored_compressors.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/compressors/compressor_store.h"

namespace unit {

namespace {

namespace message = records::message;
using records::Messages;
using records::Stage;

constexpr int most_compressors = 9;
constexpr Real full_load = 99.9f;     // %, loads above count as full
constexpr Real off_load = 1.0f;       // %, loads below count as off
constexpr Real capacity_step = 0.1f;  // kW, differences below are none

/// Results of the compressors that have been rated: sums, and means by their mass flow.
struct Totals {
  Real cooling = 0, heating = 0, power = 0, side_load = 0;
  Real mass_flow = 0, minimum_flow = 0, interstage_flow = 0, total_flow = 0, swept_flow = 0;
  Real subcooling = 0, economizer_liquid = 0;  // of the liquid for the evaporator
  Real port_flow = 0;
  std::optional<Int> economizer_mode;  // `economizer::none` where they differ
  records::StageCycleRecord mean;
  records::StagePlantResult plant;
  int screws = 0, economizers = 0;
};

/// States that a stage of several compressors shows as the mean of their gas.
constexpr Real records::StageCycleRecord::*mixed_states[] = {
    &records::StageCycleRecord::suction_temperature,   &records::StageCycleRecord::suction_enthalpy,
    &records::StageCycleRecord::suction_volume,        &records::StageCycleRecord::discharge_temperature,
    &records::StageCycleRecord::discharge_enthalpy,    &records::StageCycleRecord::discharge_volume,
    &records::StageCycleRecord::isentropic_enthalpy,   &records::StageCycleRecord::adiabatic_enthalpy,
    &records::StageCycleRecord::volumetric_efficiency, &records::StageCycleRecord::isentropic_efficiency,
    &records::StageCycleRecord::refrigerating_effect,
};

class StageRating {
 public:
  StageRating(StageRole role, Real line_drop)
      : which_(role == StageRole::low_of_two ? Stage::low : Stage::high),
        line_drop_(line_drop),
        number_(count_compressors()) {}

  Status run() {
    const bool stored = definitions_.repeat_switch[which_];
    if (!stored) {
      if (rate_together() != 0) return 1;
      if (is_settled_together()) return keep_as_equal();
      store_equal_compressors();
    }
    const Status status = rate_one_by_one();
    stage_.number_of_compressors = entry_.number_of_compressors;
    return status;
  }

 private:
  int count_compressors() const {
    const Real number =
        definitions_.repeat_switch[which_] ? definitions_.repeat_count[which_] : stage_.number_of_compressors;
    return int(std::clamp(number, 1.0f, Real(most_compressors)));
  }

  Status rate_current() {
    const Real condensing = stage_.condensing_temperature;
    // The rating before has left the liquid as cold as its economizer made it.
    stage_.liquid_subcooling = entry_.liquid_subcooling;
    Status status = 0;
    rate_compressor(definitions_.compressor[which_], stage_, cycle_, records::stage_aux_records[which_], which_,
                    line_drop_, block_.fixed_load, status);
    if (which_ == Stage::low) stage_.condensing_temperature = condensing;
    return status;
  }

  /// The whole stage at once, at full output where its load is to be shared.
  Status rate_together() {
    if (block_.load < off_load) block_.load = stage_.load;
    if (run_alike()) {
      if (balances_by_load()) stage_.load = block_.load;
      return rate_current();
    }
    if (block_.load <= full_load && (number_ > 1 || balances_by_load())) stage_.load = 100;
    const Real wanted = stage_.load;
    if (rate_current() != 0) return 1;
    // A high stage that the balance has lowered must take no more than comes, however little that is.
    if (which_ == Stage::high && number_ == 1 && records::unit_results.part_load_split.high && wanted <= full_load)
      run_intermittently(wanted);
    if (balances_by_load()) {
      const Real rejected = records::stage_data.stage.low.condenser_duty;
      if (std::fabs(stage_.cooling_capacity - rejected) > 0.5f) {
        block_.load =
            rejected < 1 ? 100.0f : std::min(100.0f, 100 * rejected / std::max(stage_.cooling_capacity, 1.0f));
      }
    }
    return 0;
  }

  /// Whether all compressors run at the load of the stage.
  bool run_alike() const { return block_.fixed_load || !can_run_one_by_one(stage_.number_of_compressors); }

  bool is_settled_together() const {
    return run_alike() || block_.load > full_load || (number_ == 1 && !balances_by_load());
  }

  /// All compressors run alike: each is stored with the results of the stage, and one stands for all.
  Status keep_as_equal() {
    // The equipment of a stage that the balance has lowered is chosen for the stored copy, and its messages count.
    if (records::unit_results.part_load_split[which_]) check_limits();
    definitions_.repeat_count[which_] = Real(number_);
    for (int number = 1; number <= number_; ++number) {
      capture(number);
      stored(number).stage.load = 100;
    }
    definitions_.repeat_count[which_] = 1;
    Totals totals;
    add(totals);
    store(totals);
    return 0;
  }

  /// Turns a stage of equal compressors into stored ones, each rated for itself from now on.
  void store_equal_compressors() {
    definitions_.repeat_count[which_] = Real(number_);
    stage_.number_of_compressors = 1;
    for (int number = 1; number <= number_; ++number) capture(number);
  }

  Status rate_one_by_one() {
    for (int i = 0; i < number_; ++i) {
      if (block_.start_order[i] < 1 || block_.start_order[i] > number_) return 1;
    }
    const bool defined_one_by_one = definitions_.repeat_switch[which_];
    for (int number = 1; number <= number_; ++number) {
      auto& inputs = inputs_[number - 1];
      inputs.take_from(defined_one_by_one ? stored(number).stage : entry_);
      if (!defined_one_by_one) inputs.side_load_capacity /= Real(number_);
    }
    load_.fill(100);
    Totals totals;
    if (rate_all(totals) != 0) return 1;
    if (!block_.fixed_load && block_.load <= full_load) {
      share_load(totals.cooling, totals.cooling * block_.load / 100);
      totals = {};
      if (rate_all(totals) != 0) return 1;
    }
    if (!defined_one_by_one) let_busiest_stand_for_all();
    finish(totals);
    return 0;
  }

  /// Equal compressors have one entry in the answer: that of the first started one, with the messages of all that run.
  void let_busiest_stand_for_all() {
    const int busiest = block_.start_order[0];
    records::unit_order_link.compressor_number = busiest;
    use_compressor_store(StoreOperation::restore, "", which_);
    for (int number = 1; number <= number_; ++number) {
      if (load_[number - 1] >= off_load) Messages{message_slot()}.take_over(stored(number).compressor_messages);
    }
    capture(busiest);
  }

  /// Only the check behind the last pass of the cycle leaves its outcome to the stage.
  void check_limits() const {
    auto& outcome = records::unit_results.limit_outcome[which_];
    const Int before[2] = {outcome[0], outcome[1]};
    check_compressor_limits(which_);
    std::ranges::copy(before, outcome);
  }

  /// One rating of every compressor at its own load.
  Status rate_all(Totals& totals) {
    bool first_running = true;
    for (int i = 0; i < number_; ++i) {
      const int number = block_.start_order[i];
      records::unit_order_link.compressor_number = number;
      if (use_compressor_store(StoreOperation::restore, "", which_) != 0) return 1;
      Messages{message_slot()}.clear_all();
      const Real wanted = load_[number - 1];
      stage_.load = wanted;
      inputs_[number - 1].put_into(stage_);
      const bool runs = wanted >= off_load;
      if (!runs) {
        stop();
      } else if (rate_current() != 0) {
        keep_failure(number);
        return 1;
      } else {
        check_limits();
        run_intermittently(wanted);
      }
      if (full_capacity_[number - 1] == 0) full_capacity_[number - 1] = stage_.cooling_capacity;
      stage_.cop = coefficient_of_performance(stage_);
      if (runs) add(totals);
      choose_common_equipment(runs && first_running);
      first_running = first_running && !runs;
      capture(number);
      stored(number).stage.load = wanted;
    }
    return 0;
  }

  /// The answer shows which compressor could not be rated, and why.
  void keep_failure(int number) {
    stage_.cooling_capacity = stage_.condenser_duty = stage_.shaft_power = 0;
    records::report_messages(message_slot(), records::ReportOption::clear_texts);
    records::report_messages(message_slot(), records::ReportOption::all_messages);
    capture(number);
  }

  void stop() {
    stage_.cooling_capacity = stage_.condenser_duty = stage_.shaft_power = 0;
    stage_.oil_cooler_capacity = stage_.economizer_capacity = stage_.side_load_capacity = 0;
    cycle_.mass_flow = cycle_.total_flow = cycle_.interstage_flow = 0;
    Messages{message_slot()}.raise(message::stage::compressor_stopped);
  }

  /// A screw that can't go down to its load runs at its lowest one for a part of the time.
  void run_intermittently(Real wanted) {
    if (!definitions_.compressor[which_].is_screw()) return;
    Messages{message_slot()}.clear(message::stage::runs_intermittently);
    if (stage_.load <= wanted + 0.01f) return;
    const Real share = wanted / stage_.load;
    for (Real* value :
         {&stage_.cooling_capacity, &stage_.condenser_duty, &stage_.shaft_power, &cycle_.mass_flow, &cycle_.total_flow,
          &stage_.oil_cooler_capacity, &stage_.economizer_capacity, &stage_.economizer_port_flow}) {
      *value *= share;
    }
    Messages{message_slot()}.clear(message::stage::load_raised);
    Messages{message_slot()}.raise(message::stage::runs_intermittently, stage_.minimum_load);
    stage_.load = wanted;
  }

  /// Equipment that the stage has once belongs to the first compressor that runs.
  void choose_common_equipment(bool first_running) {
    const auto choose = [first_running](bool common, Int& selection, Int at_entry) {
      if (common) selection = first_running ? at_entry : records::selection::none;
    };
    choose(stage_.common_economizer, stage_.economizer_selection, entry_.economizer_selection);
    choose(stage_.common_oil_cooler, stage_.oil_cooler_selection, entry_.oil_cooler_selection);
    choose(stage_.common_oil_separator, stage_.oil_separator_selection, entry_.oil_separator_selection);
  }

  /// Distributes `wanted` kW among the compressors, which give `total` kW at full load.
  void share_load(Real total, Real wanted) {
    Real excess = total - wanted;
    const auto capacity = [this](int position) { return full_capacity_[block_.start_order[position] - 1]; };
    const auto load = [this](int position) -> Real& { return load_[block_.start_order[position] - 1]; };

    int running = number_;
    while (running > 1 && excess > capacity_step && capacity(running - 1) - capacity_step < excess) {
      --running;
      excess -= capacity(running);
      load(running) = 0;
    }

    Real regulated = 0;
    for (int i = 0; i < running; ++i) {
      if (block_.capacity_regulated[i]) regulated += capacity(i);
    }
    if (excess > capacity_step && regulated > 0) {
      const Real common = std::max(100 - 100 * excess / regulated, block_.stage_minimum_load);
      for (int i = 0; i < running; ++i) {
        if (block_.capacity_regulated[i]) load(i) = common;
      }
      excess -= regulated * (100 - common) / 100;
    }

    // What is left is taken off one compressor after the other, from the last started one.
    for (int i = running - 1; i >= 0 && excess > capacity_step; --i) {
      const Real least = running > 1 ? block_.minimum_load[block_.start_order[i] - 1] : 0.0f;
      const Real reduced = std::min(load(i), std::max(load(i) - 100 * excess / std::max(capacity(i), 0.01f), least));
      excess -= (load(i) - reduced) / 100 * capacity(i);
      load(i) = reduced;
    }
  }

  void add(Totals& totals) const {
    totals.cooling += stage_.cooling_capacity;
    totals.heating += stage_.condenser_duty;
    totals.power += stage_.shaft_power;
    for (auto state : mixed_states) totals.mean.*state += cycle_.*state * cycle_.mass_flow;
    totals.subcooling += stage_.liquid_subcooling * cycle_.mass_flow;
    totals.economizer_liquid += stage_.economizer_liquid_temperature * cycle_.mass_flow;
    const Int mode = definitions_.compressor[which_].is_screw() ? stage_.economizer_mode : records::economizer::none;
    totals.economizer_mode = totals.economizer_mode.value_or(mode) == mode ? mode : records::economizer::none;
    totals.side_load += stage_.side_load_capacity;
    totals.mass_flow += cycle_.mass_flow;
    totals.minimum_flow += cycle_.mass_flow_min_load;
    totals.interstage_flow += cycle_.interstage_flow;
    totals.total_flow += cycle_.total_flow;
    totals.swept_flow += cycle_.swept_volume_flow;
    if (!definitions_.compressor[which_].is_screw()) return;
    ++totals.screws;
    auto& plant = totals.plant;
    plant.oil_cooler_capacity += stage_.oil_cooler_capacity;
    plant.oil_flow += stage_.oil_flow * stage_.number_of_compressors;  // the record has that of one
    plant.discharge_temperature = std::max(plant.discharge_temperature, cycle_.discharge_temperature);
    if (stage_.economizer_mode == records::economizer::none) return;
    ++totals.economizers;
    totals.port_flow += stage_.economizer_port_flow;
    plant.economizer_flow += cycle_.mass_flow;  // the liquid that it cools
    plant.economizer_value += stage_.economizer_temperature;
    plant.economizer_capacity += stage_.economizer_capacity;
  }

  void store(const Totals& totals) const {
    auto& plant = records::unit_results.plant.stage[which_];
    plant = totals.plant;
    plant.economizer_value /= Real(std::max(totals.economizers, 1));
    plant.cooling_capacity = totals.cooling;
    plant.heating_capacity = totals.heating;
    plant.shaft_power = totals.power;
  }

  /// The stage as a whole again.
  void finish(const Totals& totals) {
    definitions_.compressor[which_] = compressor_;
    stage_.economizer_selection = entry_.economizer_selection;
    stage_.oil_cooler_selection = entry_.oil_cooler_selection;
    stage_.oil_separator_selection = entry_.oil_separator_selection;
    if (compressor_.family_code == "MULT") stage_.compressor_type_code = models::multiple_compressors;
    stage_.load = block_.load;
    stage_.cooling_capacity = totals.cooling;
    stage_.condenser_duty = totals.heating;
    stage_.shaft_power = totals.power;
    stage_.side_load_capacity = totals.side_load;
    stage_.cop = totals.cooling / std::max(totals.power, 1.0f);
    if (totals.screws > 0) {
      stage_.economizer_capacity = totals.plant.economizer_capacity;
      stage_.economizer_port_flow = totals.port_flow;
      stage_.oil_cooler_capacity = totals.plant.oil_cooler_capacity;
    }
    if (totals.mass_flow > 0) {
      for (auto state : mixed_states) cycle_.*state = totals.mean.*state / totals.mass_flow;
      stage_.liquid_subcooling = totals.subcooling / totals.mass_flow;
      stage_.economizer_liquid_temperature = totals.economizer_liquid / totals.mass_flow;
      // The exchangers go by this, not by the compressor that was rated last.
      if (definitions_.repeat_switch[which_]) stage_.economizer_mode = *totals.economizer_mode;
    }
    cycle_.mass_flow = totals.mass_flow;
    cycle_.mass_flow_min_load = totals.minimum_flow;
    cycle_.interstage_flow = totals.interstage_flow;
    cycle_.total_flow = totals.total_flow;
    cycle_.swept_volume_flow = totals.swept_flow;
    store(totals);
  }

  void capture(int number) const {
    records::unit_order_link.compressor_number = number;
    use_compressor_store(StoreOperation::capture, "", which_);
  }

  records::StoredCompressor& stored(int number) const { return records::stored_compressors[which_][number - 1]; }
  bool balances_by_load() const { return which_ == Stage::high && stage_.balance_by_load; }
  Int message_slot() const { return records::stage_slot(which_); }

  const Stage which_;
  const Real line_drop_;
  records::ComponentDefinitions& definitions_ = records::component_definitions;
  records::StageRecord& stage_ = records::stage_data.stage[which_];
  records::StageCycleRecord& cycle_ = records::stage_data.cycle[which_];
  records::PartLoadBlock& block_ = records::unit_results.part_load[which_];
  const records::StageRecord entry_ = stage_;
  const records::CompressorDefinition compressor_ = definitions_.compressor[which_];
  const int number_;
  std::array<RatingInputs, most_compressors> inputs_{};  // by compressor number
  std::array<Real, most_compressors> load_{};            // %, by compressor number
  std::array<Real, most_compressors> full_capacity_{};   // kW, by compressor number
};

}  // namespace

bool can_run_one_by_one(Real number) {
  return number <= most_compressors && number == std::floor(number);
}

Real coefficient_of_performance(const records::StageRecord& stage) {
  return (stage.cooling_capacity + stage.side_load_capacity) / std::max(stage.shaft_power, 0.001f);
}

void RatingInputs::take_from(const records::StageRecord& stage) {
  port_number = stage.port_number;
  fixed_volume_ratio = stage.fixed_volume_ratio;
  port_fixed = stage.port_fixed;
  oil_flow = stage.oil_flow;
  oil_inlet_temperature = stage.oil_inlet_temperature;
  oil_density = stage.oil_density;
  oil_heat_capacity = stage.oil_heat_capacity;
  side_load_capacity = stage.side_load_capacity;
}

void RatingInputs::put_into(records::StageRecord& stage) const {
  stage.port_number = port_number;
  stage.fixed_volume_ratio = fixed_volume_ratio;
  stage.port_fixed = port_fixed;
  stage.oil_flow = oil_flow;
  stage.oil_inlet_temperature = oil_inlet_temperature;
  stage.oil_density = oil_density;
  stage.oil_heat_capacity = oil_heat_capacity;
  stage.side_load_capacity = side_load_capacity;
}

void QH0930(StageRole role, Real line_drop, Real& subcooling, Status& status) {
  auto& stages = records::stage_data.stage;
  const auto& loads = records::unit_results.part_load;
  if (loads.high.fixed_load || loads.low.fixed_load) stages.high.balance_by_load = false;
  const records::PerStage<Real> subcooling_before = {stages.high.liquid_subcooling, stages.low.liquid_subcooling};
  const Int number_before = records::unit_order_link.compressor_number;
  stages[role == StageRole::low_of_two ? Stage::low : Stage::high].liquid_subcooling = subcooling;
  use_compressor_store(StoreOperation::share_conditions, "", Stage::high);
  use_compressor_store(StoreOperation::share_conditions, "", Stage::low);

  status = StageRating(role, line_drop).run();

  subcooling = stages[role == StageRole::low_of_two ? Stage::low : Stage::high].liquid_subcooling;
  for (const Stage stage : records::both_stages) stages[stage].liquid_subcooling = subcooling_before[stage];
  records::unit_order_link.compressor_number = number_before;
}

}  // namespace unit
