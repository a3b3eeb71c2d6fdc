/*
 * Runs the dialog in which a reference compressor, its refrigerant, its speed and the correction
 * factors of a stage are edited. A Panel works directly on the global stage records and borrows
 * the global refrigerant selection, because the compressor lists are made for whatever is selected
 * there. Opening prepares the reference and fills the fields, a message loop passes each change to
 * the records, and OK is accepted only after a check. The Panel's destructor gives back what was
 * borrowed, and it must run before the project is saved.
 */
#include "poller/dialogs/efficiency_panel.h"

#include <algorithm>
#include <cctype>

#include "base/quantity_label.h"
#include "models/decoder.h"
#include "models/model_code.h"
#include "platform/dialogs.h"
#include "poller/dialogs/compressor_fields.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/message_register.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_store.h"

namespace poller {

// Null until the program sets it; save_panel_project then answers 1 without writing.
Status (*write_project)() = nullptr;

namespace {

using platform::WDialogPutString;
using records::component_definitions;
using records::refrigerant_selection;
using records::Stage;
using records::stage_data;

using records::medium::lpg_mixture, records::medium::reference_mixture, records::medium::r22, records::medium::r717;

// The numbers 1005 to 1007 between these belong to the compressor menus and are in
// compressor_field. The order matters: take_factor and fill_factors compare field numbers and
// count through them.
enum PanelField : Int {
  ok_button = 1,
  cancel_button = 2,
  refrigerant_menu = 1003,
  speed_label = 1008,
  speed = 1009,
  first_factor = 1012,  // volumetric, isentropic; the same of the low stage of a two-stage compressor from 1016 on
  first_compound_field = 1014,
  first_low_factor = 1016,
  last_compound_field = 1017,
  message_line = 1018,
};

/// "717" of " R 717", "LPG" of "LPG mixture".
std::string designation_of(Int code) {
  const auto name = records::medium_name(code).str();
  if (name.starts_with(" R ")) return name.substr(3);
  // A name without a blank is taken whole, as the search then gives the largest position.
  return name.substr(0, name.find(' '));
}

/// As the menus show it: "R-717", but "LPG".
std::string menu_entry(std::string_view designation) {
  // The cast is needed because isdigit is undefined for a negative char.
  const bool number = !designation.empty() && std::isdigit(static_cast<unsigned char>(designation[0]));
  return (number ? "R-" : "") + std::string(designation);
}

/// Fills a menu with all refrigerants but the user's own mixtures; `chosen` is shown when it is among them.
std::vector<std::string> put_refrigerant_menu(Int field, std::string_view chosen) {
  auto entries = list_refrigerants();
  std::erase_if(entries, [](const auto& name) { return name.starts_with("LPG") || name.starts_with("REFM"); });
  const auto own = std::find(entries.begin(), entries.end(), menu_entry(chosen));
  // Position 0 leaves the menu without a choice. The entries are returned because the menu later
  // answers with a position in just this shortened list.
  platform::WDialogPutMenu(field, entries, own == entries.end() ? 0 : Int(own - entries.begin()) + 1);
  return entries;
}

// Accepts 0.1 to 10, both included, and makes anything else 1: 0 from an empty record becomes 1,
// and so does a NaN, which fails both comparisons.
Real plausible_factor(Real factor) {
  return factor >= 0.1f && factor <= 10.0f ? factor : 1.0f;
}

/// The reference compressor's text: family (4), model (3), size, drive, model code (20).
CompressorChoice choice_of(const Text<29>& reference) {
  // Character positions count from 1 and include the last one. The model code from 10 on is not
  // part of the choice.
  return {reference.characters(1, 4), reference.characters(5, 7), reference.characters(8, 8),
          reference.characters(9, 9)};
}

// The padded text covers the full width of each part, so a shorter value leaves no letters of the
// former one behind. Characters 10 to 29 are not touched; accept writes those.
void store_choice(const CompressorChoice& choice, Text<29>& reference) {
  reference.put_characters(1, 4, choice.family_code.padded());
  reference.put_characters(5, 7, choice.model_number.padded());
  reference.put_characters(8, 8, choice.size_letter.padded());
  reference.put_characters(9, 9, choice.drive_letter.padded());
}

/// The panel while it is open. What it borrows from the unit is put back when it goes.
class Panel {
 public:
  // Copies what the destructor will put back. The references are bound before the copies are read
  // through them, which rests on the order in which the members are declared.
  explicit Panel(Stage stage)
      : which_(stage),
        definition_(component_definitions.compressor[which_]),
        stage_(stage_data.stage[which_]),
        reference_(records::stage_aux_records[which_]),
        model_code_(models::stored_model_code(definition_)),
        option_code_(component_definitions.option_code_store[which_]),
        drive_letter_(definition_.drive_letter),
        moment_of_inertia_(stage_.moment_of_inertia),
        plant_refrigerant_(refrigerant_selection) {}

  ~Panel() {
    refrigerant_selection = plant_refrigerant_;
    // While the panel is open a new refrigerant changes only the designation in the reference
    // record, so its code is looked up here from the final designation.
    reference_.refrigerant_code =
        records::medium_code(reference_.refrigerant_designation, records::MediumClass::refrigerants);
    models::put_model_code(definition_, model_code_);
    component_definitions.option_code_store[which_] = option_code_;
    stage_.moment_of_inertia = moment_of_inertia_;
    definition_.drive_letter = drive_letter_;
  }
  // A copy would put the borrowed values back a second time.
  Panel(const Panel&) = delete;
  Panel& operator=(const Panel&) = delete;

  void open();
  /// Lets the person edit; false when it was cancelled.
  bool edit();

 private:
  void prepare_reference();
  void fill_compressor_menus();
  void fill_factors();
  void take_change(Int field);
  void take_speed();
  void take_factor(Int field);
  bool accept();

  Stage which_;
  // These three are the global records themselves: edits of factors, speed and reference take
  // effect at once and are not undone by the destructor.
  records::CompressorDefinition& definition_;
  records::StageRecord& stage_;
  records::StageAuxRecord& reference_;
  Text<20> model_code_, option_code_;
  Text<1> drive_letter_;
  Real moment_of_inertia_;
  records::RefrigerantSelection plant_refrigerant_;
  std::vector<std::string> refrigerants_, families_;
  // Counts from 1. With 0, fill_compressor_fields searches for the model that the reference holds
  // and sets the position found.
  Int model_position_ = 0;
};

// Gives the reference a refrigerant and a compressor to start from. The two user mixtures are not
// in the panel's menu, so 717 replaces them; a code above 900 or a blank designation takes the
// plant's refrigerant instead.
void Panel::prepare_reference() {
  auto& code = reference_.refrigerant_code;
  if (code == lpg_mixture || code == reference_mixture) {
    code = r717;
    reference_.refrigerant_designation = "717";
  } else if (code > 900 || reference_.refrigerant_designation.blank()) {
    code = plant_refrigerant_.code;
    reference_.refrigerant_designation = plant_refrigerant_.designation;
  }
  // Must come before the menus are filled, because list_compressors and list_drives read this
  // selection.
  refrigerant_selection = {code, reference_.refrigerant_designation};
  auto& compressor = reference_.reference_compressor;
  // A reference without a family starts with the family of the stage's own compressor, and
  // position 1 makes the menu take the first model of that family.
  if (compressor.characters(1, 4) == "    ") {
    compressor.put_characters(1, 4, definition_.family_code.padded());
    compressor.put_characters(5, 7, definition_.model_number.padded());
    model_position_ = 1;
  }
  reference_.reserved_12[0] = reference_.reserved_12[1] = 0;
  // Oil and economizer data are not edited here; the reference takes over those of the stage each
  // time the panel opens.
  reference_.oil_cooling_mode = stage_.oil_cooling_mode;
  reference_.oil_flow = stage_.oil_flow;
  reference_.oil_inlet_temperature = stage_.oil_inlet_temperature;
  reference_.oil_number = stage_.oil_number;
  reference_.economizer_mode = stage_.economizer_mode;
  reference_.economizer_approach = stage_.economizer_approach;
}

void Panel::fill_compressor_menus() {
  auto choice = choice_of(reference_.reference_compressor);
  const auto family = std::find(families_.begin(), families_.end(), choice.family_code.str());
  platform::WDialogPutMenu(compressor_field::family, families_,
                           family == families_.end() ? 0 : Int(family - families_.begin()) + 1);
  fill_compressor_fields(which_, choice, model_position_);
  // Filling the menus may have corrected model, size and drive, so the choice goes back to the
  // reference. With an empty model list it is stored as it was.
  store_choice(choice, reference_.reference_compressor);
}

void Panel::fill_factors() {
  // The factor is a reference into the stage record, so an implausible value is corrected there as
  // well as on the screen.
  const auto show = [](Int field, Real& factor) {
    factor = plausible_factor(factor);
    platform::put_real_field(field, factor, "(f6.2)");
  };
  show(first_factor, stage_.volumetric_correction);
  show(first_factor + 1, stage_.isentropic_correction);
  // The low-stage factors belong to a two-stage compressor, which is edited through its high
  // stage. Otherwise fields 1014 to 1017 are emptied and disabled.
  const bool compound = which_ == Stage::high && definition_.is_compound();
  for (Int field = first_compound_field; field <= last_compound_field; ++field) {
    platform::WDialogClearField(field);
    platform::WDialogFieldState(field, compound ? 1 : 0);
  }
  if (!compound) return;
  show(first_low_factor, stage_data.stage.low.volumetric_correction);
  show(first_low_factor + 1, stage_data.stage.low.isentropic_correction);
}

void Panel::open() {
  const Int slot = records::stage_slot(which_);
  records::clear_message(slot, records::MessageKind::error, 39);
  platform::WDialogTitle(which_ == Stage::low ? "Low stage efficiency reference input"
                                              : "High stage efficiency reference input");
  WDialogPutString(message_line, "");
  prepare_reference();

  refrigerants_ = put_refrigerant_menu(refrigerant_menu, reference_.refrigerant_designation);
  families_ = list_compressors("", "", which_);
  // This entry is taken out of the list itself, not just out of the menu, so that positions in
  // both still agree.
  std::erase(families_, "MULT");
  fill_compressor_menus();

  auto& shaft_speed = reference_.reference_speed;
  // Outside 10 to 300 the recorded speed is replaced by the shaft speed of the stage; a reference
  // speed of 0 thus becomes that of the compressor.
  if (shaft_speed < 10 || shaft_speed > 300) shaft_speed = stage_.shaft_speed;
  Text<60> label;
  Real shown = shaft_speed;
  // The record and the screen may use different units: operation 3 here goes from the record to
  // the screen, and operation 2 in take_speed goes back.
  base::convert_labelled_value(3, "('reference speed (.s-1): ',f7.1)", shaft_speed, label, shown);
  WDialogPutString(speed_label, label);
  platform::put_real_field(speed, shown, "(f7.1)");
  fill_factors();
  show_centred(platform::ShowKind::own_loop);
}

// The limits apply to the number as it is shown. An entry outside 600 to 15000, such as 0, becomes
// 2960, which is written back to the field so that screen and record agree.
void Panel::take_speed() {
  Real shown = platform::get_real_field(speed);
  if (shown < 600 || shown > 15000) shown = 2960;
  platform::put_real_field(speed, shown, "(f7.1)");
  Text<60> label;
  base::convert_labelled_value(2, "('reference speed (.s-1): ',f7.1)", shown, label, reference_.reference_speed);
}

// The field number alone decides which factor is meant: 1013 is the isentropic one of the panel's
// stage, 1017 the isentropic one of the low stage. The value is written back because
// plausible_factor may have changed it.
void Panel::take_factor(Int field) {
  const bool low_factor = field >= first_low_factor;
  auto& stage = low_factor ? stage_data.stage.low : stage_;
  const bool volumetric = field == first_factor || field == first_low_factor;
  Real& factor = volumetric ? stage.volumetric_correction : stage.isentropic_correction;
  factor = plausible_factor(platform::get_real_field(field));
  platform::put_real_field(field, factor, "(f6.2)");
}

void Panel::take_change(Int field) {
  const Int chosen = platform::get_menu_choice(field);
  // A working copy; it reaches the reference only in the cases that break out of the switch, so an
  // early return leaves the reference unchanged.
  auto choice = choice_of(reference_.reference_compressor);
  switch (field) {
    case refrigerant_menu: {
      if (chosen < 1) return;
      const auto& entry = refrigerants_[std::size_t(chosen - 1)];
      // The prefix that menu_entry put on is removed again: "R-717" becomes "717", while "LPG"
      // would stay whole.
      reference_.refrigerant_designation = entry.substr(entry.starts_with("R-") ? 2 : 0);
      refrigerant_selection = {records::medium_code(reference_.refrigerant_designation),
                               reference_.refrigerant_designation};
      break;
    }
    case compressor_field::family:
      if (chosen < 1) return;
      choice.family_code = families_[std::size_t(chosen - 1)];
      if (choice.family_code == "OLD") choose_old_model(which_, choice);
      // The dialog for old models selected itself, so the fields that follow need this one
      // selected again.
      platform::WDialogSelect(efficiency_dialog);
      model_position_ = 1;
      break;
    case compressor_field::model:
      // When nothing is chosen this is 0, and the refill then searches for the model already held.
      model_position_ = chosen;
      break;
    case compressor_field::drive: {
      const auto letters = list_drives(choice);
      // A model without drives still shows one blank entry. Choosing it gives 1, which is beyond
      // the empty list and is ignored.
      if (chosen < 1 || chosen > Int(letters.size())) return;
      choice.drive_letter = letters[std::size_t(chosen - 1)];
      break;
    }
    case speed:
      return take_speed();
    case first_factor:
    case first_factor + 1:
    case first_low_factor:
    case last_compound_field:
      return take_factor(field);
    default:
      return;
  }
  // An earlier refusal no longer applies once the choice has changed.
  WDialogPutString(message_line, "");
  store_choice(choice, reference_.reference_compressor);
  // Models depend on the family and drives on the model, so those menus are filled again; a new
  // drive or refrigerant leaves them as they are.
  if (field == compressor_field::family || field == compressor_field::model) fill_compressor_menus();
}

/// Whether the reference compressor suits the stage; the message line says why not.
bool Panel::accept() {
  const auto choice = choice_of(reference_.reference_compressor);
  models::CompressorQuery query;
  query.family_code = choice.family_code;
  query.model_number = choice.model_number;
  query.size_letter = choice.size_letter;
  query.refrigerant = reference_.refrigerant_designation;
  query.stage = which_;
  const Status status = models::decode_compressor(query);
  // Two answers pass, valid and no_port; any other keeps the panel open with the message.
  if (status != models::decoded::valid && status != models::decoded::no_port) {
    WDialogPutString(message_line, "compressor/refrigerant combination invalid !");
    return false;
  }
  const auto code = models::stored_model_code(definition_);
  reference_.reference_compressor.put_characters(10, 29, code.padded());
  // The kind now in the definition is compared with that of the model code kept when the panel was
  // opened, which is the stage's own compressor.
  if (definition_.compressor_kind != models::model_marks(model_code_).compressor_kind) {
    WDialogPutString(message_line, "recip and screw cannot reference each other !");
    return false;
  }
  return true;
}

bool Panel::edit() {
  for (;;) {
    const auto message = wait_in_dialog();
    // A close ends the panel as finished, without the check that OK makes.
    if (message.kind == platform::MessageKind::close) return true;
    // Leaving a field is what brings its value into the records; fields are not read again at OK.
    if (message.kind == platform::MessageKind::field_left) take_change(message.value);
    if (message.kind != platform::MessageKind::button) continue;
    if (message.value == cancel_button) return false;
    if (message.value == ok_button && accept()) return true;
  }
}

}  // namespace

Status open_efficiency_panel(Stage stage) {
  if (platform::WDialogLoad(efficiency_dialog) != 0) return 1;
  bool done;
  {
    // The inner block ends the panel's life before the project is saved, so that the plant's
    // refrigerant and the stage's own model code are back in the records by then.
    Panel panel(stage);
    panel.open();
    done = panel.edit();
  }
  save_panel_project();
  platform::WDialogSelect(efficiency_dialog);
  platform::WDialogUnload();
  return done ? 0 : 1;
}

std::vector<std::string> list_refrigerants() {
  // Puts the two refrigerants 717 and 22 first and the mixtures last; the loop skips all four so
  // that none is listed twice.
  std::vector<Int> codes = {r717, r22};
  for (Int code = 1; code <= records::medium::last_refrigerant; ++code) {
    if (code != r717 && code != r22 && code != lpg_mixture && code != reference_mixture) codes.push_back(code);
  }
  codes.push_back(lpg_mixture);
  codes.push_back(reference_mixture);

  std::vector<std::string> entries;
  for (const Int code : codes) {
    // The check changes its argument when a refrigerant is not offered, so it gets a copy, and a
    // difference means refusal.
    Int offered = code;
    records::refuse_unoffered_refrigerant(offered);
    const auto designation = designation_of(code);
    if (offered == code && !designation.starts_with("**NO")) entries.push_back(menu_entry(designation));
  }
  return entries;
}

void fill_refrigerant_menu(Int dialog, Int field) {
  if (platform::WDialogLoad(dialog) != 0) return;
  put_refrigerant_menu(field, refrigerant_selection.designation);
  const bool listed = platform::get_menu_choice(field) != 0;
  platform::WDialogPutString(field, listed ? menu_entry(refrigerant_selection.designation) : "");
  // What the menu can't show is not kept as the selection either; code and designation are both
  // emptied, along with the text of the field.
  if (!listed) refrigerant_selection = {0, ""};
}

Status save_panel_project() {
  auto& stages = stage_data.stage;
  records::project_data.message = "";
  // The load of a single compressor is that of its stage.
  for (const Stage stage : {Stage::low, Stage::high}) {
    // The low stage is tried first and the loop stops at the first stage that fits, so at most one
    // stage gets its load from the results.
    if (stages[stage].number_of_compressors != 1 || component_definitions.compressor[stage].family_code.blank())
      continue;
    stages[stage].load = records::unit_results.part_load[stage].load;
    break;
  }
  // A missing or failed write ends here, before any oil value is cleared.
  if (!write_project || write_project() != 0) return 1;

  for (const Stage stage : records::both_stages) {
    // Oil values that the user has not given are found anew by the next computation.
    auto& s = stages[stage];
    if (!s.special_oil_data) {
      s.oil_flow = s.oil_inlet_temperature = s.oil_density = s.oil_heat_capacity = s.oil_viscosity =
          s.oil_conductivity = 0;
    }
    // Tested on its own: a stage with special oil data but no oil flow from the user loses just
    // the flow and keeps the other values.
    if (!s.user_oil_flow) s.oil_flow = 0;
    if (!component_definitions.repeat_switch[stage]) continue;
    if (unit::use_compressor_store(unit::StoreOperation::save, records::project_data.project_title, stage) != 0) {
      // A failure here leaves a message but not a bad status, as the project itself has been
      // written; if both stages fail, the later message replaces the earlier.
      records::project_data.message = records::letter_of(stage) + std::string("_MULT project write error");
    }
  }
  return 0;
}

}  // namespace poller
