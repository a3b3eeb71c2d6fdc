#include "unit/compressors/parallel_compressors.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>
#include <optional>
#include <span>
#include <tuple>

#include "models/type_codes.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/stage_view.h"
#include "records/stored_compressors.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/compressors/compressor_store.h"
#include "unit/compressors/load_sharing.h"
#include "unit/compressors/stage_quantities.h"

namespace unit {

namespace {

namespace message = records::message;
using records::Messages;
using records::Stage;

constexpr int most_compressors = 9;

/// A reciprocating compressor without capacity steps.
bool runs_fully_or_not(const records::CompressorDefinition& compressor) {
  return !compressor.is_screw() &&
         (compressor.family_code == "DWU" || compressor.load_form == records::LoadForm::full_only);
}

/// What the rated compressors do together, and what an economizer or oil cooler must take that all of them share.
struct Totals {
  Total<records::StageRecord> stage;
  Total<records::StageCycleRecord> cycle, low_half;
  records::StagePlantResult plant;
  Real economizers = 0;
  std::optional<Int> economizer_mode;  // `economizer::none` where they differ
};

class StageRating {
 public:
  StageRating(StageRole role, Real line_drop)
      : which_(role == StageRole::low_of_two ? Stage::low : Stage::high),
        line_drop_(line_drop),
        number_(count_compressors()) {}

  Status run() {
    const Status status = definitions_.repeat_switch[which_] ? rate_different() : rate_equal();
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
    records::unit_results.outside_text_switch = false;  // an outside program's reason belongs to one rating
    Status status = 0;
    rate_compressor(definitions_.compressor[which_], stage_, cycle_, records::stage_aux_records[which_], which_,
                    line_drop_, block_.fixed_load, status);
    if (which_ == Stage::low) stage_.condensing_temperature = condensing;
    return status;
  }

  // --- Equal compressors ---

  Status rate_equal() {
    if (rate_together() != 0) return 1;
    if (!is_settled_together()) return rate_shares();
    if (shares_load(which_)) {  // the balance has lowered it
      check_limits();
      keep_each(stage_.number_of_compressors, std::vector(number_, 100.0f), 100);
    }
    definitions_.repeat_count[which_] = 1;
    Totals totals;
    add(totals);
    store(totals);
    return 0;
  }

  /// The whole stage at once, at full output where its load is to be shared.
  Status rate_together() {
    if (block_.load < off_load) block_.load = stage_.load;
    const bool alike = run_alike();
    if (alike && balances_by_load()) stage_.load = block_.load;
    if (!alike && records::is_part_load(block_.load) && (number_ > 1 || balances_by_load())) stage_.load = 100;
    const Real wanted = stage_.load;
    if (rate_current() != 0) return 1;
    // A high stage that the balance has lowered must take no more than comes, however little that is.
    if (which_ == Stage::high && records::unit_results.part_load_split.high && records::is_part_load(wanted))
      run_intermittently(wanted);
    if (!alike && balances_by_load()) {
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
    return run_alike() || !records::is_part_load(block_.load) || (number_ == 1 && !balances_by_load());
  }

  /// In kW; where gas is moved and cools nothing, its flow in g/s.
  Real capacity_to_share() const {
    return stage_.cooling_capacity > 0 ? stage_.cooling_capacity : 1000 * cycle_.mass_flow;
  }

  /// One rating for all that have the same load. The busiest come last: the stage shows their ports, limits and torque.
  Status rate_shares() {
    if (!has_start_order()) return 1;
    const std::vector<Real> full_capacity(number_, capacity_to_share() / Real(number_));
    auto loads = share_load(block_, full_capacity, capacity_to_share() * block_.load / 100);
    if (runs_fully_or_not(compressor_)) {
      for (Real& load : loads) load = load < off_load ? 0.0f : 100.0f;
      block_.load = std::reduce(loads.begin(), loads.end()) / Real(number_);
    }
    std::map<Real, int> alike;
    for (const Real load : loads) ++alike[load];
    Totals totals;
    Messages{message_slot()}.clear_all();
    for (const auto& [load, count] : alike) {
      if (load < off_load) {
        change_records([&](auto& record) {  // which all of them have just been rated for
          multiply(record, Real(count) / Real(number_));
          run_for(record, 0);
        });
      } else if (rate_alike(load, count) != 0) {
        stage_.cooling_capacity = stage_.condenser_duty = stage_.shaft_power = 0;
        return 1;
      }
      keep_each(Real(count), loads, load);
      add(totals);
    }
    finish(totals);
    return 0;
  }

  Status rate_alike(Real load, int count) {
    const auto messages_of_others = records::slot_record(message_slot());
    Messages{message_slot()}.clear_all();
    stage_ = entry_;
    stage_.number_of_compressors = Real(count);
    stage_.side_load_capacity *= Real(count) / Real(number_);
    stage_.load = load;
    if (rate_current() != 0) return 1;
    check_limits();
    run_intermittently(load);
    Messages{message_slot()}.take_over(messages_of_others);
    return 0;
  }

  /// The store takes what each of the `count` compressors does that have just been rated: those that have this load.
  void keep_each(Real count, const std::vector<Real>& loads, Real load) {
    for (int i = 0; i < number_; ++i) {
      if (loads[i] != load) continue;
      auto& one = stored(i + 1);
      one.stage = stage_;
      one.cycle = cycle_;
      multiply(one.stage, 1 / count);
      multiply(one.cycle, 1 / count);
      one.stage.number_of_compressors = 1;
      one.stage.load = load;
    }
  }

  // --- Compressors that were defined one by one ---

  Status rate_different() {
    if (!has_start_order()) return 1;
    for (int i = 0; i < number_; ++i) inputs_[i].take_from(stored(i + 1).stage);
    std::vector<Real> loads(number_, 100.0f), capacities(number_);
    std::optional<Totals> totals = rate_each(loads, capacities);
    if (totals && !block_.fixed_load && records::is_part_load(block_.load)) {
      const Real full_capacity = std::reduce(capacities.begin(), capacities.end());
      loads = share_load(block_, capacities, full_capacity * block_.load / 100);
      totals = rate_each(loads, capacities);
    }
    if (!totals) return 1;
    definitions_.compressor[which_] = compressor_;
    stage_.economizer_selection = entry_.economizer_selection;
    stage_.oil_cooler_selection = entry_.oil_cooler_selection;
    stage_.oil_separator_selection = entry_.oil_separator_selection;
    if (compressor_.is_multiple()) stage_.compressor_type_code = models::multiple_compressors;
    finish(*totals);
    // The exchangers go by this, not by the compressor that was rated last.
    if (totals->economizer_mode) stage_.economizer_mode = *totals->economizer_mode;
    return 0;
  }

  /// Rates every compressor at its own load; `capacities` takes what each gives. Nothing when one can't be rated.
  std::optional<Totals> rate_each(const std::vector<Real>& loads, std::vector<Real>& capacities) {
    Totals totals;
    for (int i = 0; i < number_; ++i) {
      const int number = block_.start_order[i];
      records::unit_order_link.compressor_number = number;
      if (use_compressor_store(StoreOperation::restore, "", which_) != 0) return std::nullopt;
      Messages{message_slot()}.clear_all();
      const Real wanted = loads[number - 1];
      stage_.load = wanted;
      inputs_[number - 1].put_into(stage_);
      const bool runs = wanted >= off_load;
      if (!runs) {
        change_records([](auto& record) { run_for(record, 0); });
        Messages{message_slot()}.raise(message::stage::compressor_stopped);
      } else if (rate_current() != 0) {
        keep_failure(number);
        return std::nullopt;
      } else {
        check_limits();
        run_intermittently(wanted);
      }
      capacities[number - 1] = capacity_to_share();
      stage_.cop = coefficient_of_performance(stage_);
      add(totals);
      capture(number);
      stored(number).stage.load = runs && runs_fully_or_not(definitions_.compressor[which_]) ? 100.0f : wanted;
    }
    assign_common_equipment();
    return totals;
  }

  /// The answer shows which compressor could not be rated, and why.
  void keep_failure(int number) {
    stage_.cooling_capacity = stage_.condenser_duty = stage_.shaft_power = 0;
    records::report_messages(message_slot(), records::ReportOption::clear_texts);
    records::report_messages(message_slot(), records::ReportOption::all_messages);
    if (records::unit_results.outside_text_switch) {
      for (const auto& text : records::unit_results.outside_texts)
        if (!text.blank()) records::edit_free_texts(records::FreeTextOperation::add, message_slot(), text);
    }
    capture(number);
  }

  /// Equipment that the stage has once is chosen with the compressor that needs most of it, among those that run most:
  /// the models that suit a small one are too small for all.
  void assign_common_equipment() {
    using records::StageRecord;
    constexpr struct {
      Logical StageRecord::*common;
      Int StageRecord::*selection;
      Real StageRecord::*need;
    } equipment[] = {
        {&StageRecord::common_economizer, &StageRecord::economizer_selection, &StageRecord::economizer_capacity},
        {&StageRecord::common_oil_cooler, &StageRecord::oil_cooler_selection, &StageRecord::oil_cooler_capacity},
        {&StageRecord::common_oil_separator, &StageRecord::oil_separator_selection, &StageRecord::condenser_duty}};
    for (const auto& [common, selection, need] : equipment) {
      const auto before = [need](const StageRecord& a, const StageRecord& b) {
        return std::tuple(a.*need > 0, a.load, a.*need) < std::tuple(b.*need > 0, b.load, b.*need);
      };
      int owner = block_.start_order[0];
      for (int i = 1; i < number_; ++i) {
        const int number = block_.start_order[i];
        if (before(stored(owner).stage, stored(number).stage)) owner = number;
      }
      for (int number = 1; number <= number_; ++number) {
        auto& stage = stored(number).stage;
        if (stage.*common) stage.*selection = number == owner ? entry_.*selection : records::selection::none;
      }
    }
  }

  void capture(int number) {
    records::unit_order_link.compressor_number = number;
    use_compressor_store(StoreOperation::capture, "", which_);
  }

  // --- Both ---

  /// A project may name compressors that the stage doesn't have.
  bool has_start_order() const {
    const auto order = std::span(block_.start_order).first(number_);
    return std::ranges::all_of(order, [this](Int number) { return number >= 1 && number <= number_; });
  }

  /// Only the check behind the last pass of the cycle leaves its outcome to the stage.
  void check_limits() {
    auto& outcome = records::unit_results.limit_outcome[which_];
    const Int before[2] = {outcome[0], outcome[1]};
    check_compressor_limits(which_);
    std::ranges::copy(before, outcome);
  }

  /// Hands `change` the records of the rated compressors.
  void change_records(auto change) {
    change(stage_);
    change(cycle_);
    if (definitions_.compressor[which_].is_compound()) change(low_half_);
  }

  /// A screw that can't go down to its load runs at its lowest one for a part of the time.
  void run_intermittently(Real wanted) {
    if (!definitions_.compressor[which_].is_screw()) return;
    Messages{message_slot()}.clear(message::stage::runs_intermittently);
    if (stage_.load <= wanted + 0.01f) return;
    change_records([share = wanted / stage_.load](auto& record) { run_for(record, share); });
    Messages{message_slot()}.clear(message::stage::load_raised);
    Messages{message_slot()}.raise(message::stage::runs_intermittently, stage_.minimum_load);
    stage_.load = wanted;
  }

  void add(Totals& totals) const {
    totals.stage.add(stage_, cycle_.mass_flow);
    totals.cycle.add(cycle_, cycle_.mass_flow);
    totals.low_half.add(low_half_, low_half_.mass_flow);
    if (!(cycle_.mass_flow > 0)) return;
    const bool screw = definitions_.compressor[which_].is_screw();
    const Int mode = screw ? stage_.economizer_mode : records::economizer::none;
    totals.economizer_mode = totals.economizer_mode.value_or(mode) == mode ? mode : records::economizer::none;
    if (!screw) return;
    auto& plant = totals.plant;
    plant.oil_flow += stage_.oil_flow * stage_.number_of_compressors;  // the record has that of one
    plant.discharge_temperature = std::max(plant.discharge_temperature, cycle_.discharge_temperature);
    if (mode == records::economizer::none) return;
    totals.economizers += stage_.number_of_compressors;
    plant.economizer_flow += cycle_.mass_flow;  // the liquid that it cools
    plant.economizer_value += stage_.economizer_temperature * stage_.number_of_compressors;
  }

  /// The stage as a whole again.
  void finish(const Totals& totals) {
    totals.stage.put_into(stage_);
    totals.cycle.put_into(cycle_);
    if (compressor_.is_compound()) totals.low_half.put_into(low_half_);
    stage_.load = block_.load;
    stage_.cop = coefficient_of_performance(stage_);
    store(totals);
  }

  void store(const Totals& totals) {
    auto& plant = records::unit_results.plant.stage[which_];
    plant = totals.plant;
    if (totals.economizers > 0) plant.economizer_value /= totals.economizers;
    plant.economizer_capacity = stage_.economizer_capacity;
    plant.oil_cooler_capacity = stage_.oil_cooler_capacity;
    plant.cooling_capacity = stage_.cooling_capacity;
    plant.heating_capacity = stage_.condenser_duty;
    plant.shaft_power = stage_.shaft_power;
  }

  records::StoredCompressor& stored(int number) const { return records::stored_compressors[which_][number - 1]; }
  bool balances_by_load() const { return which_ == Stage::high && stage_.balance_by_load; }
  Int message_slot() const { return records::stage_slot(which_); }

  const Stage which_;
  const Real line_drop_;
  records::ComponentDefinitions& definitions_ = records::component_definitions;
  records::StageRecord& stage_ = records::stage_data.stage[which_];
  records::StageCycleRecord& cycle_ = records::stage_data.cycle[which_];
  records::StageCycleRecord& low_half_ = records::stage_data.cycle.low;  // of a machine with both stages
  records::PartLoadBlock& block_ = records::unit_results.part_load[which_];
  const records::StageRecord entry_ = stage_;
  const records::CompressorDefinition compressor_ = definitions_.compressor[which_];
  const int number_;
  std::array<RatingInputs, most_compressors> inputs_{};  // of those that were defined one by one, by their number
};

}  // namespace

bool can_run_one_by_one(Real number) {
  return number <= most_compressors && number == std::floor(number);
}

bool shares_load(Stage stage) {
  return records::unit_results.part_load_split[stage] && !records::component_definitions.repeat_switch[stage] &&
         can_run_one_by_one(records::stage_data.stage[stage].number_of_compressors);
}

void run_stage_for(Stage which, Real share) {
  auto& stage = records::stage_data.stage[which];
  Messages{records::stage_slot(which)}.raise(message::stage::runs_intermittently, stage.load);
  run_for(stage, share);
  run_for(records::stage_data.cycle[which], share);
  stage.load *= share;
  for (auto& one : records::stored_compressors[which]) {
    run_for(one.stage, share);
    run_for(one.cycle, share);
    one.stage.load *= share;
  }
  auto& plant = records::unit_results.plant.stage[which];
  for (Real* sum : {&plant.cooling_capacity, &plant.heating_capacity, &plant.shaft_power, &plant.economizer_flow,
                    &plant.economizer_capacity, &plant.oil_cooler_capacity})
    *sum *= share;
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

void rate_parallel_compressors(StageRole role, Real line_drop, Real& subcooling, Status& status) {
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
