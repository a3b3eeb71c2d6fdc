/*
 * Writes the section of one heat exchanger. A table row and the position's records are first
 * gathered into one subject, and its layout then decides which duty record is read and how the two
 * sides are shown. The section goes on with the plates, the built-on separator and rectifier, and
 * the messages. Oil coolers in series repeat the section for each shell, with the shell's values
 * laid over the subject's own copy of the duty. The numbers in the identifications come from lists
 * and a counter in `xml_queue_state`, so they depend on the order of the calls.
 */
#include "xmlio/answer/exchanger_block.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/common/positions.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "records/exchanger_results.h"
#include "records/medium_names.h"
#include "records/unit_results.h"
#include "records/xml_queue_state.h"
#include "xmlio/answer/answer_section.h"
#include "xmlio/answer/component_messages.h"
#include "xmlio/answer/exchanger_sides.h"

namespace xmlio {
namespace {

// These index the pairs of values in a single-phase duty. Oil shares index 0 with the plant's own
// side below, so names and values can be walked with one index.
constexpr int oil_side = 0, coolant_side = 1;
constexpr int own_side = 0, other_side = 1;  // of the names: the plant's refrigerant or oil, and what it meets

namespace oil_cooling = records::oil_cooling;
using elements::write_integer;
using elements::write_real;
using elements::write_text;
using exchanger::Position;
using records::PhaseSide;
using records::Stage;

// What is fixed for a kind of exchanger. A kind that the unit has only once names the same
// position for both stages.
struct Kind {
  std::string_view section;
  records::PerStage<Position> position;
  int id_list;  // of `xml_queue_state.exchanger_ids`; -1 = none
  std::string_view side[2];
};
// The rows must stand in the order of `ExchangerKind`, because a row is found by the kind's value
// less one.
constexpr Kind kinds[] = {
    {"computed_evaporator", {Position::evaporator, Position::evaporator}, 0, {"evap_side", "drop_side"}},
    {"computed_condenser", {Position::condenser, Position::condenser}, 1, {"cond_side", "rise_side"}},
    {"computed_subcooler", {Position::subcooler, Position::subcooler}, 2, {"drop_side", "rise_side"}},
    {"computed_desuperheater", {Position::desuperheater, Position::desuperheater}, 3, {"drop_side", "rise_side"}},
    {"computed_superheater", {Position::high_superheater, Position::low_superheater}, 4, {"drop_side", "rise_side"}},
    {"computed_economizer", {Position::high_economizer, Position::low_economizer}, -1, {"evap_side", "drop_side"}},
    {"computed_oil_cooler", {Position::high_oil_cooler, Position::low_oil_cooler}, -1, {"evap_side", "drop_side"}},
    {"computed_interstage_exchanger",
     {Position::interstage_cooler, Position::interstage_cooler},
     -1,
     {"evap_side", "cond_side"}},
};

/// What flows on the two sides decides which record holds the results.
enum class Layout { cascade, two_phase, single_phase, injection_valve };

/// One exchanger as its section shows it.
struct Subject {
  ExchangerKind kind;
  Stage stage;
  const Kind& row;
  const exchanger::PositionRow& place;
  const records::ExchangerEntry& entry;
  Layout layout;
  std::string_view side[2];
  // A copy, not a reference: the shells of a train overwrite it, and the record has to keep the
  // values of the whole train.
  records::SinglePhaseDuty duty;  // of layout single_phase
  // Both pairs stay zero unless a shell of a train fills them.
  Real head[2] = {};              // m, of oil coolers in series
  Real pressure_drop[2] = {};     // kPa, the same
  bool counted = false;           // its number is the component counter

  bool is_evaporator() const { return kind == ExchangerKind::evaporator; }
  bool is_condenser() const { return kind == ExchangerKind::condenser; }
  /// A receiver in the condenser's place has no duty.
  bool is_receiver() const { return is_condenser() && entry.condensing_form == records::Service::receiver; }
  // Holds for boiling and condensing alike, so one test serves evaporators, condensers and the
  // rest.
  bool refrigerant_in_tubes() const {
    return entry.phase_side == PhaseSide::boils_in_tubes || entry.phase_side == PhaseSide::condenses_in_tubes;
  }
};

// The oil cooling mode matters to oil coolers only. Subcoolers, desuperheaters and superheaters
// fall to the default, with no phase change on either side.
Layout layout_of(ExchangerKind kind, const records::ExchangerEntry& entry, Int oil_cooling_mode) {
  switch (kind) {
    case ExchangerKind::evaporator:
    case ExchangerKind::condenser:
      return entry.is_cascade() ? Layout::cascade : Layout::two_phase;
    case ExchangerKind::economizer:
      return Layout::two_phase;
    case ExchangerKind::interstage_exchanger:
      return Layout::cascade;
    case ExchangerKind::oil_cooler:
      if (oil_cooling_mode == oil_cooling::injection) return Layout::injection_valve;
      return oil_cooling_mode == oil_cooling::refrigerant ? Layout::two_phase : Layout::single_phase;
    default:
      return Layout::single_phase;
  }
}

// Starts from the side names of the table and replaces them step by step where the layout or the
// mode asks for others. The later steps win, so the order counts.
Subject subject_of(ExchangerKind kind, Stage stage) {
  const Kind& row = kinds[Int(kind) - 1];
  // The result is used at once, so each position in the table above must be known to
  // `find_position`.
  const exchanger::PositionRow& place = *exchanger::find_position(row.position[stage]);
  const Int oil_cooling_mode = records::stage_data.stage[stage].oil_cooling_mode;
  Subject subject{kind, stage, row, place, *place.entry, layout_of(kind, *place.entry, oil_cooling_mode), {}, {}};
  subject.side[own_side] = row.side[own_side];
  subject.side[other_side] = row.side[other_side];
  // In a cascade one refrigerant boils while the other condenses, so the table's "drop_side" or
  // "rise_side" would not fit.
  if (subject.layout == Layout::cascade) subject.side[own_side] = "evap_side", subject.side[other_side] = "cond_side";
  if (subject.is_receiver()) subject.side[own_side] = "inlet", subject.side[other_side] = "outlet";
  // Water does not boil here: the oil's temperature drops and the water's rises.
  if (kind == ExchangerKind::oil_cooler && oil_cooling_mode == oil_cooling::water) {
    subject.side[own_side] = "drop_side";
    subject.side[other_side] = "rise_side";
  }
  // A position without such a record keeps an empty duty; the other layouts do not need it, except
  // that an injection valve takes its number from here.
  if (place.single_phase_duty) subject.duty = *place.single_phase_duty;
  const bool of_stage = kind == ExchangerKind::economizer || kind == ExchangerKind::oil_cooler;
  // Where the compressors of a stage differ, its economizer and oil cooler carry the compressor's
  // number instead of one of their own.
  subject.counted = of_stage && records::component_definitions.repeat_switch[stage];
  return subject;
}

/// "EFLA513040#001": the first evaporator of the answer, the second one 002.
std::string identification(const Subject& subject) {
  auto& answer = records::xml_queue_state;
  Text<20>* const ids = subject.row.id_list >= 0 ? answer.exchanger_ids[subject.row.id_list] : nullptr;
  // A cascade empties the list first, so its exchanger is number 001 again.
  if (ids && subject.layout == Layout::cascade) std::fill_n(ids, 10, Text<20>());
  // The first blank entry gives the number: with two names stored, the third place is free and the
  // number is 3. A full list gives the end, `ids + 10`, which must not be written to.
  Text<20>* const place = ids ? std::find_if(ids, ids + 10, [](const auto& id) { return id.blank(); }) : nullptr;

  Int number = place ? Int(place - ids) + 1 : 1;
  answer.component_counter = std::clamp<Int>(answer.component_counter, 1, 999);
  // Past ten names the counter takes over. If it stands at 4 it moves to 5, and 5 is the number.
  if (place && place == ids + 10) {
    answer.component_counter = std::min<Int>(answer.component_counter + 1, 999);
    number = answer.component_counter;
  }
  // This comes last because it overrides the number found above. The counter itself is left as it
  // is.
  if (subject.counted) number = answer.component_counter;
  const std::string text = std::string(subject.entry.type_code.padded()).append(subject.entry.model.padded()) + "#" +
                           base::format_value(number, "I3.3");
  // Storing the name is what moves the next call on to the next place.
  if (place && place != ids + 10) *place = text;
  return text;
}

// A template because the duty records of the layouts are different types that share these field
// names. A receiver shows its number and nothing more.
template <class Duty>
void write_duty(ElementTarget target, const Subject& subject, const Duty& duty) {
  write_real(target, "number", duty.number);
  if (subject.is_receiver()) return;
  write_reals(target, {{"capacity", duty.capacity},
                       {"mean_temperature_difference", duty.mean_temperature_difference},
                       {"coefficient_of_transfer_total", duty.overall_k}});
}

// The result is a view into `name`, so the text has to live as long as the view is used.
std::string_view left_justified(const Text<16>& name) {
  return name.view().substr(std::size_t(base::leading_blanks(name.view())));
}

/// A job need not name a medium that the unit has by default.
Text<16> name_or_default(const Text<16>& name, Int medium) {
  // A name given by the job wins. With no medium code either, the blank name is passed on.
  return name.blank() && medium > 0 ? records::medium_name(medium) : name;
}

void write_duty_and_sides(ElementTarget target, const Subject& subject) {
  const auto& entry = subject.entry;
  switch (subject.layout) {
    case Layout::cascade: {
      // The layout tells which of the position's records exists, so each one is read only in its
      // own branch.
      const auto& duty = *subject.place.cascade_duty;
      write_duty(target, subject, duty);
      // The unit knows its refrigerants; a job need not name them once more.
      const auto refrigerant = [](Int medium, const Text<16>& name) {
        // Here the code goes ahead of the name, the other way round than for the secondary media
        // below.
        return medium > 0 ? refrigerant_text(medium) : std::string(left_justified(name));
      };
      // The cold medium takes up the heat and evaporates on the own side; the hot one gives it off
      // and condenses on the other.
      write_cascade_side(target, subject.side[own_side], duty, PhaseChange::evaporating,
                         refrigerant(duty.cold_medium, entry.medium_name_1));
      write_cascade_side(target, subject.side[other_side], duty, PhaseChange::condensing,
                         refrigerant(duty.hot_medium, entry.medium_name_2));
      return;
    }
    case Layout::two_phase: {
      const auto& duty = *subject.place.two_phase_duty;
      const bool in_tubes = subject.refrigerant_in_tubes();
      write_duty(target, subject, duty);
      // The evaporator has the refrigerant of the lowest stage; oil is cooled by liquid from the condenser.
      const Stage stage = subject.is_evaporator()                     ? Stage::low
                          : subject.kind == ExchangerKind::oil_cooler ? Stage::high
                                                                      : subject.stage;
      write_refrigerant_side(target, subject.side[own_side], duty, stage_refrigerant(stage), in_tubes,
                             subject.is_evaporator(), subject.is_condenser());
      // Held in a variable because the side is built from a view into it; a temporary would be
      // gone before the side is written.
      const Text<16> name = name_or_default(entry.medium_name_2, duty.medium);
      FluidSide secondary = secondary_side(duty, in_tubes, left_justified(name));
      // The wall temperature is shown only for evaporators with dry expansion.
      secondary.shows_wall_temperature = subject.is_evaporator() && entry.is_dry_expansion();
      write_fluid_side(target, subject.side[other_side], secondary);
      return;
    }
    case Layout::single_phase:
      write_duty(target, subject, subject.duty);
      for (const int i : {0, 1}) {
        const Text<16> name =
            name_or_default(i == 0 ? entry.medium_name_1 : entry.medium_name_2, subject.duty.medium[i]);
        // The index is the same for medium, values and side name, with the plant's own fluid
        // first.
        FluidSide side = fluid_side(subject.duty, i, name);
        side.head = subject.head[i];
        side.pressure_drop = subject.pressure_drop[i];
        write_fluid_side(target, subject.side[i], side);
      }
      return;
    case Layout::injection_valve:
      // It feeds liquid into the compressor and has no sides; its duty record holds marks of the selection.
      write_reals(target, {{"number", subject.duty.number},
                           {"capacity", records::stage_data.stage[subject.stage].oil_cooler_capacity}});
  }
}

// --- Plates ---

void write_plate_side(ElementTarget target, std::string_view name, const records::ExchangerRecord& plates) {
  // The record counts the hot side first.
  const int side = name == "evap_side" || name == "rise_side" ? 1 : 0;
  const AnswerSection section(target, name);
  // Index 1 is the side that evaporates or warms up. For "evap_side" with "drop_side" the record
  // is therefore read at 1 and then at 0.
  write_integer(target, "pass_number", plates.pass_number[side]);
  write_integer(target, "cassette_number", plates.cassette_number[side]);
  write_integer(target, "inlet_number", plates.inlet_connections[side]);
  write_integer(target, "outlet_number", plates.outlet_connections[side]);
  write_text(target, "grouping", plates.grouping[side]);
  write_text(target, "channel_type", plates.channel_type[side]);
  write_reals(target, {{"channel_pressure_loss", plates.channel_pressure_loss[side]},
                       {"port_pressure_loss", plates.port_pressure_loss[side]}});
}

void write_plates(ElementTarget target, const Subject& subject) {
  const bool plate_pack = subject.entry.is_plate_kind();
  // Both are needed: an exchanger of plate kind and a record that holds its plates.
  if (!plate_pack || !subject.place.record) return;
  const records::ExchangerRecord& plates = *subject.place.record;
  const auto& materials = records::unit_results.plate_material_names;
  // Tested before the name is looked up, as the number may lie outside the list. The designation
  // is then written empty, and the number still shows what was stored.
  const bool known_material = plates.plate_material >= 0 && plates.plate_material < Int(std::size(materials));

  const AnswerSection section(target, "PHE_data");
  write_integer(target, "number_of_plates", plates.number_of_plates);
  write_integer(target, "effective_number_of_plates", plates.effective_number_of_plates);
  write_reals(target, {{"plate_area", plates.plate_area},
                       {"effective_plate_area", plates.effective_plate_area},
                       {"service_transfer_coeff.", plates.service_k},
                       {"clean_transfer_coeff.", plates.clean_k},
                       {"margin", plates.margin},
                       {"excessive_area", plates.excessive_area}});
  write_integer(target, "material_number", plates.plate_material);
  write_text(target, "material_designation", known_material ? materials[plates.plate_material].view() : "");
  write_real(target, "plate_thickness", plates.plate_thickness);
  if (subject.is_evaporator() || subject.is_condenser()) {
    // The condition serves as index: 0 for the evaporator, 1 for the condenser.
    const int measure = subject.is_condenser();
    write_reals(target, {{"LC_measure", records::exchanger_results.lc_measure[measure]},
                         {"A_measure", records::exchanger_results.a_measure[measure]}});
  }
  if (subject.is_evaporator()) {
    write_real(target, std::string(subject.side[own_side]) + "outlet_vapour_quality", plates.outlet_vapour_quality);
  }
  write_plate_side(target, subject.side[own_side], plates);
  write_plate_side(target, subject.side[other_side], plates);
}

// --- What an evaporator has built on ---

void write_separator_and_rectifier(ElementTarget target, const Subject& subject) {
  // Of the two-phase layouts only flooded exchangers go on. A cascade goes on in any case, and its
  // own switches decide below.
  const bool flooded = subject.entry.is_flooded() && subject.layout == Layout::two_phase;
  if (!flooded && subject.layout != Layout::cascade) return;
  // The fields that both duty records share are read through `duty`; those that differ in name or
  // place come in as arguments.
  const auto write = [&](const auto& duty, bool separator, Real velocity, Real ratio, bool rectifier,
                         const Text<10>& designation) {
    if (separator) {
      write_reals(target, "liquid_separator",
                  {{"pressure_loss", duty.separator_loss}, {"speed", velocity}, {"speed_ratio", ratio}});
    }
    // Separator and rectifier are independent, so either can appear without the other.
    if (!rectifier) return;
    const AnswerSection section(target, "oil_rectifier");
    write_reals(target, {{"oil_content_after_separator", duty.oil_content_after_separator},
                         {"oil_content_in_evaporator", duty.oil_content_in_evaporator},
                         {"capacity", duty.oil_rectifier_capacity}});
    write_text(target, "designation", designation);
  };
  if (flooded) {
    const auto& duty = *subject.place.two_phase_duty;
    const auto& rectifier = records::exchanger_data.rectifier;
    // A flooded exchanger of another kind may show a separator, but the rectifier belongs to the
    // evaporator.
    write(duty, duty.liquid_separator_count > 0, duty.separator_velocity, duty.separator_ratio,
          subject.is_evaporator() && rectifier.present > 0, rectifier.designation);
  } else {
    const auto& duty = *subject.place.cascade_duty;
    write(duty, duty.separator_switch > 0, duty.separator_result[0], duty.separator_result[1],
          duty.rectifier_present > 0, duty.rectifier_designation);
  }
}

// Runs once for an ordinary exchanger and once for each shell of a train. The identification is
// made exactly once in it, since each call may use up a number.
void write_section(ElementTarget target, const Subject& subject) {
  const AnswerSection section(target, subject.row.section);
  write_text(target, "ID_no", identification(subject));
  // List 4 is that of the superheaters. Like economizers and oil coolers they exist for each
  // stage, so the letter tells them apart.
  if (subject.row.id_list == 4 || subject.kind == ExchangerKind::economizer ||
      subject.kind == ExchangerKind::oil_cooler) {
    write_stage_letter(target, subject.stage);
  }
  write_text(target, "name", subject.entry.type_code);
  write_text(target, "type", subject.entry.model);
  write_duty_and_sides(target, subject);
  write_plates(target, subject);
  write_separator_and_rectifier(target, subject);
  write_component_messages(target, subject.place.message_slot);
}

// --- Oil coolers in series ---

/// The shell's own values in the place of the whole train's.
void use_shell(Subject& subject, const exchanger::TrainShell& shell) {
  // Shell and duty are arranged differently: the shell names its values by oil and coolant or by
  // tube and shell, the duty by index. Any field not set here keeps the train's value.
  records::SinglePhaseDuty& duty = subject.duty;
  duty.number = 1;
  duty.tube_side = shell.tube_side;
  duty.capacity = shell.capacity;
  duty.overall_k = shell.overall_k;
  duty.mean_temperature_difference = shell.mean_temperature_difference;
  std::copy_n(shell.nozzle_velocity, 4, duty.nozzle_velocity);
  // A tube side of 1 puts the oil into the tubes, any other value the coolant. With 1 the tube
  // coefficient goes to index 0, the oil, and the shell coefficient to index 1.
  const int in_tubes = shell.tube_side == 1 ? 0 : 1;
  duty.film_coefficient[in_tubes] = shell.tube_coefficient;
  duty.film_coefficient[1 - in_tubes] = shell.shell_coefficient;
  duty.flow_kind[oil_side] = shell.oil_flow_kind;
  duty.flow_kind[coolant_side] = shell.coolant_flow_kind;
  duty.flow[oil_side] = shell.oil_flow;
  duty.flow[coolant_side] = shell.coolant_flow;
  duty.inlet_temperature[oil_side] = shell.oil_inlet;
  duty.inlet_temperature[coolant_side] = shell.coolant_inlet;
  duty.outlet_temperature[oil_side] = shell.oil_outlet;
  duty.outlet_temperature[coolant_side] = shell.coolant_outlet;
  duty.velocity[oil_side] = shell.oil_velocity;
  duty.velocity[coolant_side] = shell.coolant_velocity;
  duty.reynolds[oil_side] = shell.oil_reynolds;
  duty.reynolds[coolant_side] = shell.coolant_reynolds;
  for (const int i : {0, 1}) {
    duty.fouling[i] = shell.fouling[i];
    duty.heat_capacity[i] = shell.fluid[i].heat_capacity;
    duty.density[i] = shell.fluid[i].density;
    duty.conductivity[i] = shell.fluid[i].conductivity;
    duty.viscosity[i] = shell.fluid[i].viscosity;
    // The duty's pressure drop takes the head in metres here, while the drop in kPa is kept only
    // in the subject.
    duty.pressure_drop[i] = subject.head[i] = shell.head[i];
    subject.pressure_drop[i] = shell.pressure_drop[i];
  }
}

void write_train(ElementTarget target, Subject& subject) {
  exchanger::TrainHeader header;
  if (exchanger::read_train_header(subject.place.position, header) != 0) return;
  // Shells are read from record 2 at the earliest, even if the header gives a lower start.
  const Int first = std::max<Int>(header.first_of_group, 2);
  // Taken before the loop, because the first shell sets the duty's number to 1. The clamp precedes
  // the conversion, so a negative number means no shells.
  const Int shells = Int(std::clamp(subject.duty.number, 0.0f, 99.0f));
  Int& counter = records::xml_queue_state.component_counter;
  // The loop raises the counter ahead of each shell, so the first one gets the number that the
  // counter had on entry. From 5, three shells become 5, 6 and 7, and the counter stays at 7.
  --counter;
  // Makes the identification take the counter, so the shells get consecutive numbers.
  subject.counted = true;
  // The train ends at the last record or at the number of shells, whichever comes first. Records 2
  // to 6 with three shells give 2, 3 and 4.
  for (Int record = first; record <= header.last_record && record - first < shells; ++record) {
    exchanger::TrainShell shell;
    // A record that cannot be read ends the train; the sections already written stay in the
    // answer.
    if (exchanger::read_train_shell(subject.place.position, record, shell) != 0) return;
    use_shell(subject, shell);
    ++counter;
    write_section(target, subject);
  }
}

}  // namespace

void write_exchanger_block(ElementTarget target, ExchangerKind kind, Stage which) {
  // A kind outside the range writes nothing. The table is indexed by the kind, so this has to come
  // before the subject is built.
  if (kind < ExchangerKind::evaporator || kind > ExchangerKind::interstage_exchanger) return;
  Subject subject = subject_of(kind, which);
  const records::StageRecord& stage = records::stage_data.stage[subject.stage];
  // Only water-cooled oil coolers marked as in series are written shell by shell; everything else
  // is a single section.
  if (kind == ExchangerKind::oil_cooler && stage.oil_cooling_mode == oil_cooling::water &&
      stage.oil_coolers_in_series) {
    write_train(target, subject);
  } else {
    write_section(target, subject);
  }
}

}  // namespace xmlio
