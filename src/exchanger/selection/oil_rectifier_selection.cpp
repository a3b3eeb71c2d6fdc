/*
 * Chooses an oil rectifier from the catalogue's list for one place of the unit. place_of gathers
 * load, liquid and temperature limit, RectifierFluids puts the refrigerant into the medium slots,
 * and take_next loads, rates and judges one model after another until one fits or the list ends.
 * The global choice carries the list and the progress between calls, so that a resumable run tries
 * one model a call, while log and fluids are set up anew each time. Outcomes go to the log, the
 * place's message slot, its designation and the status.
 */
#include "exchanger/vessels/oil_rectifier.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "base/formatter.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "platform/channels.h"
#include "records/exchanger_data.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "records/unit_run_flags.h"
#include "refrig/common/fluid_slots.h"

namespace exchanger {
namespace {

namespace message = records::message;
using records::Messages;
using records::Stage;

// slow_gas differs from the other nonzero codes: a model has been chosen and its designation
// written, only its tube speed needs checking.
enum : Status { chosen = 0, no_refrigerant = 1, no_geometry = 2, none_fits = 4, no_properties = 5, slow_gas = 6 };

constexpr Real highest_loss = 0.25f;  // m of liquid, the refrigerant's in the tubes

/// A place of the unit that may need an oil rectifier.
struct RectifierPlace {
  Position position;
  Int message_slot;
  bool needed;
  Int refrigerant;
  Real load;                // kW
  Real liquid_flow;         // kg/s of the warm liquid
  Real liquid_temperature;  // °C
  Real lowest_temperature;  // °C that the oil may boil at
  Text<10>& designation;
};

// The designation is a reference into the block, so writing it through the place names the
// rectifier in the unit's own data. A block that boils at -10 °C lets the rectifier boil down to
// -8 °C.
RectifierPlace cascade_place(Position position, Int message_slot, records::CascadeDuty& block, Int refrigerant) {
  return {position,
          message_slot,
          block.rectifier_present != 0,
          refrigerant,
          block.oil_rectifier_capacity,
          block.cold_flow,
          block.liquid_temperature,
          block.evaporating_temperature + 2,
          block.rectifier_designation};
}

RectifierPlace evaporator_place(Int refrigerant) {
  auto& record = records::exchanger_data.rectifier;
  const Real evaporating = records::unit_equipment.evaporator.saturation_temperature;
  // The liquid is first taken as 40 K warmer than the evaporating refrigerant; place_of replaces
  // this when a compressor stage gives a liquid temperature.
  return {Position::evaporator_rectifier,
          records::message_slot::evaporator_oil_rectifier,
          record.present != 0,
          refrigerant,
          record.heat_load,
          record.refrigerant_flow,
          evaporating + 40,
          evaporating + 2,
          record.designation};
}

RectifierPlace place_of(RectifierCase which) {
  auto& cascade = records::unit_definition.cascade;
  const Int plant = records::refrigerant_selection.code;
  const auto& high = records::stage_data.stage.high;
  const Real from_condenser = high.condensing_temperature - high.liquid_subcooling;
  if (which == RectifierCase::condenser)
    return cascade_place(Position::condenser_rectifier, records::message_slot::condenser_oil_rectifier,
                         cascade.condenser, cascade.condenser.cold_medium);
  if (which == RectifierCase::interstage_cooler) {
    auto place = cascade_place(Position::interstage_rectifier, records::message_slot::interstage_oil_rectifier,
                               cascade.interstage, cascade.interstage.cold_medium);
    place.liquid_temperature = from_condenser;
    place.lowest_temperature = high.evaporating_temperature + 2;
    return place;
  }

  auto place = which == RectifierCase::cascade_evaporator
                   ? cascade_place(Position::evaporator_rectifier, records::message_slot::evaporator_oil_rectifier,
                                   cascade.evaporator, plant)
                   : evaporator_place(plant);
  // The unit's own side of an exchanger shows the flow of one.
  if (which == RectifierCase::cascade_evaporator) place.liquid_flow *= units_of(cascade.evaporator.number);
  // The order matters: in a cascade with a low stage, the liquid of that stage replaces that of
  // the high stage.
  if (has_compressor(Stage::high)) place.liquid_temperature = from_condenser;
  if (has_compressor(Stage::low) && records::unit_definition.head.is_cascade()) {
    const auto& low = records::stage_data.stage.low;  // its subcooling has the other sign
    // Condensing at -5 °C with a stored subcooling of -3 gives -8 °C.
    place.liquid_temperature = low.condensing_temperature + low.liquid_subcooling;
  }
  place.lowest_temperature = records::unit_equipment.evaporator.saturation_temperature + 2;
  return place;
}

/// The refrigerant boils in the rectifier, and warm liquid of its own flows around the tubes: it takes two slots.
class RectifierFluids {
 public:
  // The code is compared with the one saved before, so a fluid already in use is not set up again.
  // Slot number 1 is slot[0]; its content goes to slot[2] for the warm liquid only after the
  // set-up, or the copy would hold the old fluid.
  explicit RectifierFluids(Int refrigerant) {
    auto& slots = records::medium_slots;
    if (refrigerant != code_ && records::medium::uses_slot(refrigerant)) {
      slots.current_slot = 1;
      refrig::set_up_fluid(refrigerant, status);
    }
    records::refrigerant_selection.code = refrigerant;
    slots.slot[2] = slots.slot[0];
  }
  // Gives the rest of the program its own refrigerant back. The slots have changed under
  // loaded_slot, which is therefore set to -1 rather than to an earlier value.
  ~RectifierFluids() {
    auto& slots = records::medium_slots;
    slots.slot[0] = first_;
    slots.slot[2] = third_;
    slots.current_slot = current_;
    slots.loaded_slot = -1;
    records::refrigerant_selection.code = code_;
    std::ranges::copy(member_status_, &records::cycle_state.member_status[0][0]);
  }
  RectifierFluids(const RectifierFluids&) = delete;
  RectifierFluids& operator=(const RectifierFluids&) = delete;

  Status status = 0;

 private:
  // These members are initialised before the constructor body runs, and so hold the state from
  // before the set-up.
  const Int code_ = records::refrigerant_selection.code, current_ = records::medium_slots.current_slot;
  const records::MediumSlot first_ = records::medium_slots.slot[0], third_ = records::medium_slots.slot[2];
  // 56 are the 7 rows of 8 cells that write_failed_properties reads.
  const std::array<Int, 56> member_status_ = [] {
    std::array<Int, 56> copy;
    std::copy_n(&records::cycle_state.member_status[0][0], copy.size(), copy.begin());
    return copy;
  }();
};

/// A file that shows why which model was taken. It is closed between the calls of a resumable run.
class RectifierLog {
 public:
  explicit RectifierLog(bool first) {
    platform::open_channel(channel, "OIL-R.log", first ? platform::Opening::any : platform::Opening::append);
    if (!first) return;
    platform::write_line(channel, "Oil rectifier selection log");
    platform::write_line(channel, "      Q         Tinlet    Toutlet   Tevap     dPm");
  }
  ~RectifierLog() { platform::close_channel(channel); }
  RectifierLog(const RectifierLog&) = delete;
  RectifierLog& operator=(const RectifierLog&) = delete;

  void write(const Text<6>& model, std::string_view verdict, const records::TwoPhaseDuty& duty, Real last) const {
    std::string line = std::string(types::oil_rectifier) + " " + std::string(model.padded()) + std::string(verdict);
    for (const Real value :
         {duty.capacity, duty.inlet_temperature, duty.outlet_temperature, duty.saturation_temperature, last})
      line += base::format_value(value, "F10.2");
    platform::write_line(channel, line);
  }
  void write_failed_properties() const {
    for (int row = 0; row < 7; ++row)
      for (int cell = 0; cell < 8; ++cell)
        if (const Int status = records::cycle_state.member_status[row][cell])
          platform::write_line(channel, " : Refrigerant error - cv_sub(" + std::to_string(row + 1) + "," +
                                            std::to_string(cell + 1) + ")= " + std::to_string(status));
  }

 private:
  static constexpr Int channel = 42;
};

/// The choice that is going on. In a resumable run it lives from call to call.
struct Choice {
  std::vector<Text<6>> models;
  std::size_t next = 0;
  bool open = false;
  bool last_lost_pressure = false;
};
// There is one for all places: while open is true, a call goes on with these models, so a choice
// must end or be forgotten before another place is begun.
Choice choice;

/// A rated model.
struct Candidate {
  Text<6> model;
  records::TwoPhaseDuty duty;
  records::CycleValues states;
  Real pressure_loss = 0;  // m of liquid
};

std::string_view judge(const RectifierPlace& place, Status rating, Candidate& candidate) {
  if (rating != 0) return " : Evaporator too small     ";
  const Messages messages{place.message_slot};
  // Clearing comes before find_messages, where these notes could otherwise count against the
  // model.
  messages.clear({message::evaporator::no_nozzle_velocities, message::evaporator::vibration_not_analysed});
  // A surface that could boil the oil at a higher temperature is no problem here: the rectifier boils at the suction
  // pressure, and the difference is there.
  messages.clear({message::evaporator::valve_difference_below_10, message::evaporator::valve_difference_below_6});
  if (Messages{place.message_slot}.has(message::evaporator::too_fast_in_shell)) return " : shell side speed too high";
  Logical errors, warnings, notes;
  records::find_messages(place.message_slot, 0, errors, warnings, notes);
  if (errors) return " : other computation error";
  if (warnings) return " : other computation warning";
  if (candidate.duty.saturation_temperature < place.lowest_temperature) return " : Too low evap temperature  ";
  if (candidate.pressure_loss > highest_loss) return " : Pressure loss > 0.25 mbg ";
  return {};
}

/// Rates a model. The answer says why it does not do; empty when it does.
std::string_view rate(const RectifierPlace& place, Candidate& candidate) {
  auto& duty = candidate.duty;
  duty.number = 1;
  duty.medium = place.refrigerant + records::medium::secondary_offset;
  duty.superheat = 8;
  duty.fouling = 0.0001f;
  duty.flow_kind = records::flow_kind::mass;
  // Flow, load and inlet are given; the boiling temperature is read back from the duty afterwards
  // and must reach lowest_temperature in judge.
  duty.flow = place.liquid_flow;
  duty.capacity = place.load;
  duty.inlet_temperature = place.liquid_temperature;
  duty.reference_temperature = place.liquid_temperature + 2;  // the liquid is subcooled a little
  duty.liquid_temperature = place.liquid_temperature;
  MediumLimits limits;
  Status status;
  rate_two_phase_exchanger(place.position, duty, 0, limits, status);
  if (status == 0) {
    // The states are needed at boiling, for the liquid and at the end of superheating: boiling at
    // -10 °C with 8 K gives -2 °C. After a failed rating they are skipped and the loss stays 0.
    const Real t = duty.saturation_temperature;
    status = copy_cycle_values(place.refrigerant, {t, place.liquid_temperature, t + duty.superheat}, candidate.states);
    constexpr double gravity = 9.82;  // m/s²
    // The change in boiling temperature divided by the slope in K/Pa is a pressure, and that times
    // volume over gravity a height. A change of 0.2 K at 0.0001 K/Pa is 2000 Pa; with 0.001 m³/kg
    // that makes 0.20 m, which is within highest_loss, while 0.3 K makes 0.31 m.
    candidate.pressure_loss =
        Real(duty.refrigerant_temperature_change * double(candidate.states.evaporating_liquid_volume) /
             candidate.states.saturation_slope / gravity);
  }
  return judge(place, status, candidate);
}

/// The gas must be fast enough to carry the oil out of the tubes.
Status check_gas_speed(const RectifierPlace& place, const Candidate& candidate) {
  const auto& states = candidate.states;
  const int index = result_index(place.position);
  const Stage stage = records::highest_stage();
  const double vapour = states.evaporating_vapour_volume;
  // Mass flow times vapour volume over tube section: 20 kW at 200 kJ/kg is 0.1 kg/s, which with
  // 0.2 m³/kg and 0.004 m² makes 5 m/s.
  const double speed = candidate.duty.capacity / double(states.latent_heat) * vapour /
                       records::exchanger_results.geometry[index].tube_section;
  const bool screw = records::component_definitions.compressor[stage].is_screw();
  constexpr Real usual_oil = 900;  // kg/m³
  const Real oil = records::stage_data.stage[stage].oil_density;
  const double heavier = 1 / vapour + (screw && oil > 0 ? oil : usual_oil);
  const double diameter = records::exchanger_results.tube[index].inner_diameter;
  // The speed is set against one formed from the tube diameter and the densities of gas and oil.
  // With 0.015 m, 0.2 m³/kg and a sum of 905 kg/m³ the root is about 5.16, so 5 m/s gives 0.97 and
  // is slow, while 7 m/s gives 1.36 and is not.
  const bool slow = speed / std::sqrt(9.82 * diameter * vapour * heavier) <= 1.2;
  const Messages messages{place.message_slot};
  const Real shown = Real(std::max(speed, 0.1));
  messages.raise_if(slow, message::evaporator::rectifier_gas_slow, shown);
  messages.raise_if(slow, message::evaporator::check_rectifier_speed, shown);
  return slow ? slow_gas : chosen;
}

Status fail(const RectifierPlace& place, Status status, records::Message note, Real value = records::no_message_value) {
  Messages{place.message_slot}.raise(note, value);
  return status;
}

/// Fetches the models. False when there are none.
bool open_choice() {
  const auto type = find_type(types::oil_rectifier);
  // The whole choice is renewed, also next and last_lost_pressure; open stays false until
  // select_oil_rectifier has seen that nothing failed.
  choice = {};
  if (type) choice.models = type->models;
  return !choice.models.empty();
}

void clear_slot(Int slot) {
  Messages{slot}.clear_all();
}

/// Rates the next model. True when the choice has ended, with its status.
bool take_next(const RectifierPlace& place, const RectifierLog& log, Status& status) {
  // Each model starts with an empty slot, else the messages of a refused one would be judged with
  // it.
  clear_slot(place.message_slot);
  if (choice.next == choice.models.size()) {
    place.designation = "Nonechosen";
    // The message follows from the last model rated alone, not from all that were tried.
    status = fail(place, none_fits,
                  choice.last_lost_pressure ? message::evaporator::no_rectifier_for_loss
                                            : message::evaporator::no_rectifier_for_capacity);
    return true;
  }
  Candidate candidate;
  candidate.model = choice.models[choice.next++];
  Text<20> class_code;
  LoadFailure detail;
  load_model(place.position, types::oil_rectifier, candidate.model, class_code, detail, status);
  if (status != 0) {
    // A model whose data cannot be loaded ends the choice; the following ones are not tried.
    status = fail(place, no_geometry, message::evaporator::rectifier_geometry, Real(Int(detail)));
    return true;
  }
  const std::string_view refusal = rate(place, candidate);
  choice.last_lost_pressure = candidate.pressure_loss > highest_loss;
  if (!refusal.empty()) {
    log.write(candidate.model, refusal, candidate.duty, candidate.pressure_loss);
    // This must happen while RectifierFluids lives, since its destructor writes the former member
    // status back.
    log.write_failed_properties();
    return false;
  }
  status = check_gas_speed(place, candidate);
  place.designation = std::string(types::oil_rectifier) + candidate.model.str();
  log.write(candidate.model, status == chosen ? " : Selected                 " : " : Selected,check tube speed",
            candidate.duty, candidate.duty.refrigerant_temperature_change);
  return true;
}

}  // namespace

void select_oil_rectifier(RectifierCase which, Status& status) {
  auto& flags = records::unit_run_flags;
  const RectifierPlace place = place_of(which);
  status = chosen;
  if (!place.needed) {
    choice = {};
    flags.exchanger_route_done = true;
    return;
  }
  const bool first = !choice.open;
  const RectifierLog log(first);
  const RectifierFluids fluids(place.refrigerant);
  bool ended = false;
  if (first) {
    place.designation = "";
    clear_slot(place.message_slot);
    if (!flags.resumable_run) records::show_progress("Oil rectifier selection");
    if (place.refrigerant < 1) {
      status = fail(place, no_refrigerant, message::evaporator::rectifier_refrigerant, 0);
    } else if (fluids.status != 0) {
      status = fail(place, no_properties, message::evaporator::rectifier_properties);
    } else if (!open_choice()) {
      status = fail(place, no_geometry, message::evaporator::rectifier_geometry);
    }
    ended = status != chosen;
    choice.open = !ended;
  }
  while (!ended) {
    ended = take_next(place, log, status);
    // A refused model leaves a resumable run here with status 0 and exchanger_route_done
    // untouched; the next call takes the following model.
    if (flags.resumable_run) break;
    records::show_progress(ended ? "+" : "-");
  }
  if (!ended) return;
  choice.open = false;
  flags.exchanger_route_done = true;
}

void forget_rectifier_selection() {
  // This also sets open to false, so the next call fetches the models again and begins with the
  // first.
  choice = {};
}

}  // namespace exchanger
