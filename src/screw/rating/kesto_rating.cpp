/*
 * Rates a compressor stage by writing a question to the outside program and reading its answer
 * into the caller's records. One KestoRun object serves one rating: it prepares a private copy of
 * the stage, then asks either directly or with a substitute refrigerant whose efficiencies are
 * carried over to the plant's. Both ways meet in rate_at_load, which asks once and, for a
 * converter at part load, repeats the question at other speeds. The cycle states must be computed
 * beforehand, and the global refrigerant data is exchanged during a substitute run, so ratings
 * must not overlap.
 */
#include "screw/rating/kesto_rating.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/root_finder.h"
#include "base/text.h"
#include "exchanger/outside/outside_program.h"
#include "models/stage_states.h"
#include "platform/files.h"
#include "records/cycle_state.h"
#include "records/kesto_selections.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/plant_pressures.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/common/model_volumes.h"
#include "screw/rating/kesto_answer.h"
#include "screw/rating/kesto_input.h"
#include "screw/rating/kesto_link.h"

namespace screw {
namespace {

namespace message = records::message;
namespace oil_cooling = records::oil_cooling;
using records::Stage;
using records::StageRecord;

constexpr Real lowest_speed = 10;  // 1/s

/// "193S"; "24" for a size of the families KLR and KLM.
std::string key_of(const records::CompressorDefinition& compressor) {
  return base::upper_case(records::size_and_length(compressor));
}

// The member pointer picks the column to search, so one lookup serves both the NRV names and the
// sizes of the other families.
const KestoModel* find_model(std::string_view KestoModel::*name, const std::string& key) {
  const auto found = std::ranges::find(kesto_models, key, name);
  return found == kesto_models.end() ? nullptr : &*found;
}

// Ammonia condensing at 45 °C without water cooling gets 45 + 10 = 55 °C; at 35 °C the sum of 45
// is below 50, so 60 is taken. Another refrigerant with injection at 35 °C gets 35 + 30 = 65 °C.
Real usual_oil_temperature(const StageRecord& stage) {
  constexpr Real usual = 60, lowest = 50;  // °C
  const Int mode = stage.oil_cooling_mode;
  const bool ammonia = records::refrigerant_selection.code == records::medium::r717;
  if (mode == oil_cooling::water || (!ammonia && mode < oil_cooling::injection)) return usual;
  const Real oil = stage.condensing_temperature + (!ammonia && mode == oil_cooling::injection ? 30 : 10);
  return oil < lowest ? usual : oil;
}

/// The records get results only. What the program is asked stands in a copy, which may speak of other temperatures, in
/// other units and of another refrigerant.
class KestoRun {
 public:
  KestoRun(Stage which, const records::CompressorDefinition& compressor, StageRecord& stage,
           records::StageCycleRecord& cycle, std::span<const std::string> models)
      : which_(which), compressor_(compressor), stage_(stage), cycle_(cycle), models_(models) {}

  Status rate(const records::StageAuxRecord& reference);

 private:
  void turn_transfer_into_temperatures();
  Status rate_at_load();
  Status rate_through_substitute(const records::StageAuxRecord& reference);
  Status find_converter_speed();
  Status ask_program();
  Status take_answer();

  const Stage which_;
  // A copy, because find_kesto_swept_volume may rename the model, and the caller's definition must
  // keep its own name.
  records::CompressorDefinition compressor_;
  StageRecord& stage_;
  records::StageCycleRecord& cycle_;
  const std::span<const std::string> models_;
  const records::Messages messages_{records::stage_slot(which_)};
  // Copied once at construction, so it must stand after stage_. A later change of stage_ does not
  // reach it; a value that both need has to be set in both.
  StageRecord question_ = stage_;
};

/// A transfer computation names the temperature of the gas, and for most refrigerants pressures.
void KestoRun::turn_transfer_into_temperatures() {
  const Int medium = records::refrigerant_selection.code;
  // For these refrigerants the two temperature fields hold pressures. Where no saturation
  // temperature is found the pressure itself stays, and a value above 1000 then fails the range
  // check in rate.
  if (records::medium::uses_slot(medium)) {
    const auto saturation = [&](refrig::Side side, Real pressure) {
      return refrig::temperature_at(side, medium, pressure).value_or(pressure);
    };
    const Real suction = stage_.evaporating_temperature, discharge = stage_.condensing_temperature;
    const Real te = saturation(refrig::Side::dew, suction), tc = saturation(refrig::Side::bubble, discharge);
    question_.evaporating_temperature = question_.evaporating_bubble = te;
    question_.condensing_temperature = question_.condensing_bubble = tc;
    // A loss in pressure becomes a difference in temperature: the suction loss lowers the pressure
    // at the compressor and the discharge loss raises it, so both differences come out positive.
    question_.suction_line_loss = te - saturation(refrig::Side::dew, suction - stage_.suction_line_loss);
    question_.discharge_line_loss = saturation(refrig::Side::bubble, discharge + stage_.discharge_line_loss) - tc;
  }
  question_.suction_line_superheat = 0;
  // Here the superheat field holds the gas temperature. Gas at 5 °C over evaporation at -10 °C
  // gives 15 K; gas at or below the evaporating temperature still gets 1 K.
  question_.suction_superheat = std::max(stage_.suction_superheat - question_.evaporating_temperature, 1.0f);
}

Status KestoRun::take_answer() {
  const Int link_mode = records::poller_state.options.kesto_link_mode;
  // By now the input file has been written, and with the link off it stays there unanswered.
  if (link_mode == kesto_link_mode::off) return second_brand::no_answer;
  // Each call reads the answer straight into the caller's stage and cycle. With a program kept
  // running, the wait itself calls it until it succeeds, which is why the last line of this method
  // does not read again.
  const auto is_rated = [&] { return read_kesto_answer(which_, compressor_, stage_, cycle_) == KestoAnswer::rated; };
  const bool kept_running = link_mode == kesto_link_mode::kept_running;
  const bool reached = kept_running ? wait_for_kesto_program([&] { return is_rated() || read_kesto_error(which_); })
                                    : run_kesto_program();
  if (!reached) return second_brand::program_missing;
  // An error file outranks an answer, even one that was already read.
  if (platform::file_exists(kesto_file::error))
    return read_kesto_error(which_) ? second_brand::no_answer : second_brand::program_missing;
  platform::delete_file(kesto_file::input);
  return kept_running || is_rated() ? 0 : second_brand::no_answer;
}

Status KestoRun::ask_program() {
  // Must come before the input is written, since it may give compressor_ its NRV name. Speed and
  // load are those of the question, not of the stage.
  cycle_.swept_volume_flow = find_kesto_swept_volume(compressor_, question_);
  // The remains of the last question have to go before the new input appears: a program kept
  // running may answer at once, and its answer would then be deleted or an old one taken for it.
  reset_kesto_error_file();
  platform::delete_file(kesto_file::answer);
  if (write_kesto_input(which_, compressor_, question_, models_) != 0) return second_brand::input_not_written;
  return take_answer();
}

Status KestoRun::find_converter_speed() {
  constexpr int most_passes = 50;
  // Needs the full-load answer still in stage_, because each further question overwrites the
  // capacity. That first run also serves as the search's earlier point, with an error of share -
  // 1.
  const Real share = stage_.load / 100, full_capacity = stage_.cooling_capacity;
  base::SecantSearch search{.started = 1,
                            .f_prev = share - 1,
                            .x_prev = stage_.shaft_speed,
                            .x_curr = std::max(share * stage_.maximum_speed, lowest_speed),
                            .x_high = stage_.maximum_speed,
                            .x_low = lowest_speed,
                            .x_tol = 0.01f,
                            .f_tol = 0.01f};
  for (int pass = 0; !search.converged(); ++pass) {
    if (pass == most_passes) return second_brand::speed_not_found;
    question_.shaft_speed = search.x_curr;
    if (const Status status = ask_program()) return status;
    // Negative means too much capacity. For a load of 50 %, a speed that yields 48 % of the full
    // capacity gives 0.50 - 0.48 = 0.02, and the speed has to rise.
    search.f_curr = share - stage_.cooling_capacity / full_capacity;
    // At its bound the search would go on for ever.
    if (search.x_curr <= lowest_speed && search.f_curr < 0) break;
    base::take_secant_step(search);
  }
  // The load is corrected when it misses by more than 0.2 points. If 10 % is wanted and the lowest
  // speed still yields 15 %, the search breaks off there and the load becomes 15.
  const Real reached = 100 * stage_.cooling_capacity / full_capacity;
  if (std::abs(reached - stage_.load) > 0.2f) stage_.load = reached;
  if (stage_.shaft_speed <= lowest_speed + 0.1f) {
    stage_.cooling_capacity *= lowest_speed / stage_.shaft_speed;
    stage_.shaft_speed = lowest_speed;
    messages_.raise(message::stage::lowest_converter_load);
  }
  return 0;
}

Status KestoRun::rate_at_load() {
  Status status = 0;
  control_kesto_program(KestoControl::start, status);
  if (status != 0) return second_brand::program_missing;
  const bool converter = compressor_.has_converter();
  // A converter is first asked at full load and highest speed, whatever the load: that capacity is
  // the base for the share sought in find_converter_speed.
  if (converter) {
    question_.shaft_speed = stage_.maximum_speed;
    question_.load = 100;
  }
  status = ask_program();
  if (status != 0) return status;
  if (converter) return stage_.load < 99.99f ? find_converter_speed() : 0;
  if (stage_.load > question_.load) {  // raised to the smallest that the slide can do
    // The flow was computed for the load asked, so it is renewed for the load reached, and the
    // efficiency with it. The mass flow is that of one compressor and the swept flow that of all:
    // 0.2 m³/kg · 1.5 kg/s · 2 / 0.75 m³/s = 0.8.
    cycle_.swept_volume_flow = find_kesto_swept_volume(compressor_, stage_);
    cycle_.volumetric_efficiency = cycle_.suction_volume * cycle_.mass_flow * stage_.number_of_compressors /
                                   std::max(cycle_.swept_volume_flow, 1e-6f);
  }
  return 0;
}

/// The compressor has the efficiencies that it has with the substitute between the same pressures. Its side port is
/// left to the caller.
Status KestoRun::rate_through_substitute(const records::StageAuxRecord& reference) {
  // These three globals are overwritten for the substitute below. They must be put back on every
  // path that follows the exchange, also when the rating fails; the first return comes before it.
  const auto plant = records::refrigerant_selection;
  const auto plant_states = records::cycle_state;
  const auto plant_slots = records::medium_slots;
  constexpr Int with_temperatures = 2;
  Int codes[3];
  Real te[3], tc[3], suction_pressure = 0, discharge_pressure = 0, ratio = 0;
  Status status = 0;
  refrig::find_compressor_pressures(with_temperatures, plant.code, reference.refrigerant_code,
                                    stage_.evaporating_temperature, stage_.condensing_temperature,
                                    stage_.suction_line_loss, stage_.discharge_line_loss, codes, te, tc,
                                    suction_pressure, discharge_pressure, ratio, status);
  if (status != 0) return second_brand::out_of_range;
  question_.evaporating_temperature = te[0];
  question_.condensing_temperature = tc[0];
  // The line losses have already gone into find_compressor_pressures. The side port is left out of
  // the question altogether, so the side load is kept and put back after the answer.
  question_.suction_line_loss = question_.discharge_line_loss = question_.side_load_capacity = 0;
  question_.economizer_mode = records::economizer::none;
  records::refrigerant_selection = {codes[0], reference.refrigerant_designation};
  const models::CycleTemperatures at = {.te = te[0],
                                        .tc = tc[0],
                                        .liquid = tc[0] - question_.liquid_subcooling,
                                        .suction = te[0] + question_.suction_superheat};
  const Real side_load = stage_.side_load_capacity;
  status = models::find_cycle_states(at, question_) ? rate_at_load() : second_brand::out_of_range;
  stage_.side_load_capacity = side_load;
  records::refrigerant_selection = plant;
  records::cycle_state = plant_states;
  records::medium_slots = plant_slots;
  if (status != 0) return status;

  const auto& state = plant_states.value;
  // The plant's own states are combined with the substitute's efficiencies, for one compressor:
  // 0.75 m³/s / 2 · 0.8 / 0.2 m³/kg = 1.5 kg/s. The lower limits guard the divisions against zero.
  cycle_.mass_flow = cycle_.swept_volume_flow / std::max(stage_.number_of_compressors, 1.0f) *
                     cycle_.volumetric_efficiency / std::max(state.suction_volume, 1e-5f);
  stage_.cooling_capacity = state.refrigerating_effect * cycle_.mass_flow;
  // An isentropic rise of 40 kJ/kg at 1.5 kg/s and an efficiency of 0.75 takes 80 kW.
  stage_.shaft_power = (state.isentropic_enthalpy - state.suction_enthalpy) * cycle_.mass_flow /
                       std::max(cycle_.isentropic_efficiency, 0.1f);
  cycle_.suction_volume = state.suction_volume;
  cycle_.suction_pressure = state.suction_pressure;
  cycle_.discharge_pressure = state.discharge_pressure;
  cycle_.refrigerating_effect = state.refrigerating_effect;
  return 0;
}

Status KestoRun::rate(const records::StageAuxRecord& reference) {
  if (exchanger::base_folder().empty()) return second_brand::program_missing;
  if (records::unit_results.switches.cycle_transfer) turn_transfer_into_temperatures();
  // Written as a negated range so that a value that is not a number is refused too.
  for (const Real celsius : {question_.evaporating_temperature, question_.evaporating_bubble,
                             question_.condensing_temperature, question_.condensing_bubble})
    if (!(celsius >= -300 && celsius <= 1000)) return second_brand::out_of_range;

  messages_.clear(message::stage::lowest_converter_load);
  // A KLR or KLM compressor does not have its NRV name yet and gets 0 from the call. The general
  // maximum replaces that, since the converter search needs a real upper bound.
  if (!set_kesto_maximum_speed(compressor_, stage_)) stage_.maximum_speed = kesto_maximum_speed;
  question_.fixed_volume_ratio = stage_.fixed_volume_ratio = 0;
  // Worked out from the question, whose condensing temperature is in °C even when the stage holds
  // a pressure there. Both records get the result.
  if (stage_.oil_inlet_temperature < 0.001f || !stage_.special_oil_data)
    question_.oil_inlet_temperature = stage_.oil_inlet_temperature = usual_oil_temperature(question_);
  // K divided by K/Pa gives Pa: a loss of 0.5 K at 0.00025 K/Pa becomes 2000 Pa. Only the question
  // is changed.
  const Real slope = std::max(records::cycle_state.value.saturation_slope, 1e-6f);  // K/Pa
  question_.economizer_port_loss /= slope;
  question_.side_load_line_loss /= slope;

  const Real side_load = stage_.side_load_capacity, side_load_loss = stage_.side_load_line_loss;
  const Status status = stage_.efficiency_reference_level > 0 ? rate_through_substitute(reference) : rate_at_load();
  stage_.side_load_line_loss = side_load_loss;
  // After a success the side load from the rating stands, to be compared with the wanted one
  // below. After a failure both are equal, so no side load message is raised.
  if (status != 0) stage_.side_load_capacity = side_load;
  // The program answers with the oil of this load. A booster's may be cooler than what the oil cooler, which is chosen
  // for the lowest load, can reach.
  if (status == 0 && which_ == Stage::low && stage_.oil_cooling_mode != oil_cooling::injection &&
      stage_.oil_cooler_capacity_min_load > stage_.oil_cooler_capacity)
    stage_.oil_inlet_temperature = question_.oil_inlet_temperature;
  report_kesto_side_load(messages_, side_load, stage_.side_load_capacity);
  return status;
}

}  // namespace

Status rate_kesto_stage(Stage which, const records::CompressorDefinition& compressor, StageRecord& stage,
                        records::StageCycleRecord& cycle, const records::StageAuxRecord& reference,
                        std::span<const std::string> models) {
  return KestoRun(which, compressor, stage, cycle, models).rate(reference);
}

Int rate_kesto_models(Stage which, const records::CompressorDefinition& compressor, StageRecord& stage,
                      const records::StageAuxRecord& reference, std::span<const std::string> models) {
  if (!compressor.is_screw()) return 0;
  std::vector<std::string> known;
  records::CompressorDefinition last;
  for (const std::string& entry : models) {
    // In "193 S" the number is at 0 to 2 and the letter at 4. The padding keeps both cuts within
    // the text when an entry is shorter.
    const Text<5> name(entry);
    auto model = compressor;
    model.model_number = name.padded().substr(0, 3);
    model.length_letter = name.padded().substr(4);
    const bool room = known.size() < std::size(records::kesto_selections.entry);
    // Stops instead of skipping, so that the count returned covers an unbroken run from the start
    // of the list. A stage with speed or load 0 also ends it at the first entry.
    if (!room || find_kesto_swept_volume(model, stage) < 0.01f) break;
    known.push_back(model.model_number.str() + " " + model.length_letter.str());
    // The last model accepted, already under its NRV name, stands for the whole list as the
    // compressor of the run.
    last = model;
  }
  records::StageCycleRecord cycle;
  return !known.empty() && rate_kesto_stage(which, last, stage, cycle, reference, known) == 0 ? Int(known.size()) : 0;
}

void report_kesto_side_load(records::Messages messages, Real wanted, Real got) {
  constexpr Real least = 1;  // kW
  if (wanted <= least) return;
  // With 100 kW wanted, 0.5 kW raises the first message and 90 kW the second; 99 kW raises
  // neither.
  messages.raise_if(got <= least, message::stage::side_load_too_cold);
  messages.raise_if(got > least && got < 0.98f * wanted, message::stage::side_load_adjusted);
}

Real find_kesto_swept_volume(records::CompressorDefinition& compressor, const StageRecord& stage) {
  const bool own_name = compressor.family_code == "KLR" || compressor.family_code == "KLM";
  const KestoModel* model = find_model(own_name ? &KestoModel::size : &KestoModel::model, key_of(compressor));
  if (!model) return 0;
  // A match by size renames the caller's object: a row "193S" sets "193" and "S" in the family
  // NRV. The next call then finds it by model.
  if (own_name) {
    compressor.family_code = "NRV";
    compressor.model_number = model->model.substr(0, 3);
    compressor.length_letter = model->model.substr(3);
  }
  // From litres to m³ per turn: 10 l at 50 turns per second with 2 compressors at 75 % load gives
  // 0.01 · 50 · 2 · 0.75 = 0.75 m³/s.
  const Real per_turn = swept_volume(model->model) / 1000;
  return per_turn * stage.shaft_speed * stage.number_of_compressors * stage.load / 100;
}

bool set_kesto_maximum_speed(const records::CompressorDefinition& compressor, StageRecord& stage) {
  // A model of KLR or KLM counts as unknown here until find_kesto_swept_volume has renamed it.
  const bool known = compressor.family_code == "NRV" && find_model(&KestoModel::model, key_of(compressor));
  stage.maximum_speed = known ? kesto_maximum_speed : 0;
  return known;
}

}  // namespace screw
