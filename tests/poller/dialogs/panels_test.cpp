/*
 * Runs the panels for efficiency, unit, compressors, messages, combinations and refrigerants
 * against the global records. A test registers the dialog descriptions it needs, sets the records,
 * queues the input where a panel waits for some, and calls the panel. It then compares the return
 * value, the records and the texts or states of the fields. Callbacks such as unit_panels and
 * write_project are global too, so the tests that set them clear them at the end.
 */
#include <gtest/gtest.h>

#include "platform/kit_state.h"
#include "poller/dialogs/combination_grid.h"
#include "poller/dialogs/compressor_fields.h"
#include "poller/dialogs/efficiency_panel.h"
#include "poller/dialogs/help_window.h"
#include "poller/dialogs/message_dialog.h"
#include "poller/dialogs/unit_panel.h"
#include "records/medium_codes.h"
#include "tests/poller/window_test.h"
#include "unit/compressors/definition_check.h"

// The panels of an interactive program. The server does not have their dialogs, so the tests bring their own.

using namespace poller;
using platform::FieldKind;

namespace {

using records::CompressorKind;
using records::Construction;
using records::Stage;

// What matters here is the number and the kind of each field, by which the panels reach it. Place
// and size are the same for all.
constexpr platform::FieldDescription efficiency_fields[] = {
    {1003, FieldKind::menu, 0, 0, 10, 8},  {1005, FieldKind::menu, 0, 0, 10, 8},  {1006, FieldKind::menu, 0, 0, 10, 8},
    {1007, FieldKind::menu, 0, 0, 10, 8},  {1008, FieldKind::label, 0, 0, 10, 8}, {1009, FieldKind::real, 0, 0, 10, 8},
    {1012, FieldKind::real, 0, 0, 10, 8},  {1013, FieldKind::real, 0, 0, 10, 8},  {1014, FieldKind::real, 0, 0, 10, 8},
    {1015, FieldKind::real, 0, 0, 10, 8},  {1016, FieldKind::real, 0, 0, 10, 8},  {1017, FieldKind::real, 0, 0, 10, 8},
    {1018, FieldKind::label, 0, 0, 10, 8},
};
constexpr platform::DialogDescription efficiency = {efficiency_dialog, 100, 100, "Efficiency", efficiency_fields};
constexpr platform::FieldDescription unit_fields[] = {
    {1752, FieldKind::button, 0, 0, 10, 8}, {1753, FieldKind::button, 0, 0, 10, 8},
    {1754, FieldKind::button, 0, 0, 10, 8}, {1755, FieldKind::button, 0, 0, 10, 8},
    {1756, FieldKind::button, 0, 0, 10, 8}, {1757, FieldKind::button, 0, 0, 10, 8},
    {1758, FieldKind::button, 0, 0, 10, 8},
};

constexpr platform::DialogDescription unit_dialog = {unit_panel, 100, 80, "Unit", unit_fields};

constexpr platform::FieldDescription compressor_fields[] = {
    {1975, FieldKind::label, 0, 0, 10, 8}, {1875, FieldKind::label, 0, 0, 10, 8}, {1764, FieldKind::text, 0, 0, 10, 8}};
constexpr platform::DialogDescription compressors = {compressor_panel, 100, 80, "Compressors", compressor_fields};

class Panels : public WindowTest {
 protected:
  void SetUp() override {
    WindowTest::SetUp();
    platform::initialise_windows(true);
  }
};

}  // namespace

TEST_F(Panels, without_their_dialogs_change_nothing) {
  records::component_definitions.compressor.high.family_code = "KRD";
  // Compared byte for byte below, so that a change to any member of the record would be noticed.
  const auto before = records::stage_aux_records.high;
  EXPECT_EQ(open_efficiency_panel(Stage::high), 1);
  EXPECT_EQ(std::memcmp(&before, &records::stage_aux_records.high, sizeof before), 0);
  show_combinations(Stage::low);
  show_unit_messages();
  CompressorChoice choice{"VLN", "26", "", ""};
  choose_old_model(Stage::high, choice);
  EXPECT_EQ(choice.family_code, "VLN");
}

TEST_F(Panels, tell_why_compressors_are_refused_and_offer_a_way_out) {
  platform::register_dialog(compressors);
  platform::WDialogLoad(compressor_panel);
  // The callbacks capture nothing, so what they share with the test has to be static.
  static Status answer;
  static std::string opened;
  // The first callback notes the letter of the stage and then returns the answer set by the test.
  // The second leaves a question mark, which the text expected at the end rules out. The third is
  // the real one and fills the fields.
  unit::unit_panels = {[](Stage stage) { return opened += records::letter_of(stage), answer; },
                       [](Stage) { opened += '?'; }, show_refusals};
  for (auto* compressor :
       {&records::component_definitions.compressor.high, &records::component_definitions.compressor.low}) {
    compressor->family_code = "KRD";
    compressor->model_number = "108";
    compressor->length_letter = "E";  // for ammonia only
  }
  // This leaves only the high stage with a machine that R-22 rules out, so field 1975 gets a
  // reason and 1875, for the low stage, stays empty.
  records::component_definitions.compressor.low.length_letter = "S";
  records::refrigerant_selection.designation = "22";
  records::refrigerant_selection.code = records::medium::r22;
  answer = 1;
  EXPECT_NE(unit::check_unit_definitions(unit::DefinitionCheck::both_stages), 0) << "the low stage does not clear it";
  EXPECT_EQ(without_padding(platform::WDialogGetString(1975)), "HP - Compressor/refrigerant combination invalid !");
  EXPECT_EQ(without_padding(platform::WDialogGetString(1875)), "");
  answer = 0;
  EXPECT_EQ(unit::check_unit_definitions(unit::DefinitionCheck::both_stages), 0) << "a reference compressor was named";
  // Three checks open the panel twice, which gives "HH": the first is answered 1 and refused, the
  // second is answered 0 and passes, and the third is refused without asking again.
  EXPECT_NE(unit::check_unit_definitions(unit::DefinitionCheck::both_stages), 0) << "the panel opens only once";
  EXPECT_EQ(opened, "HH");
  unit::unit_panels = {};
  platform::WDialogUnload();
}

TEST_F(Panels, messages_are_shown_once) {
  auto& slots = records::message_register.slot;
  for (int i = 0; i < 6; ++i) slots[0].free_text[i] = "ERROR - unit " + std::to_string(i);
  slots[1].free_text[3] = "ERROR - unit 2";
  slots[3].free_text[0] = "WARNING - small flow";
  slots[14].free_text[0] = "ERROR - intercooler 1";
  slots[14].free_text[1] = "ERROR - intercooler 2";
  const auto lines = list_unit_messages();
  // Ten texts give nine lines. The six of slot 0 come first, then an empty line for the repeated
  // "unit 2" and another for the warning. The two intercooler messages share the last line, where
  // the second replaces the first.
  ASSERT_EQ(lines.size(), 9u);
  EXPECT_EQ(lines[5], "ERROR - unit 5");
  EXPECT_EQ(lines[6], "") << "stands there already";
  EXPECT_EQ(lines[7], "") << "a warning";
  EXPECT_EQ(lines[8], "ERROR - intercooler 2") << "the last line shows the last message";
  records::unit_results.second_brand_warnings.low = true;
  // With this flag set, the line that was empty shows the warning.
  EXPECT_EQ(list_unit_messages()[7], "WARNING - small flow");
}

TEST_F(Panels, combinations_show_what_the_models_allow) {
  // Looks up one cell: the first row names the refrigerants and the first column the families.
  // "missing" tells a family without a row from a combination that is there but unmarked, which
  // gives an empty text.
  const auto mark = [](Stage stage, std::string_view family, std::string_view refrigerant) -> std::string {
    const auto table = list_combinations(stage);
    for (const auto& row : table) {
      for (std::size_t column = 1; column < row.size(); ++column) {
        if (row[0] == family && table[0][column] == refrigerant) return row[column];
      }
    }
    return "missing";
  };
  EXPECT_EQ(mark(Stage::high, " VLN-2x", " 717"), "X");
  // The letter E stands for ammonia only, so the same row is empty under 22 and marked under 717.
  EXPECT_EQ(mark(Stage::high, " KRD -100E", " 22"), "");
  EXPECT_EQ(mark(Stage::high, " KRD -100E", " 717"), "X");
  EXPECT_EQ(mark(Stage::low, " NRV-120,151", " 134A"), "X");
  EXPECT_EQ(mark(Stage::low, " NRV-109", " 717"), "missing") << "no low-stage machine";
}

TEST_F(Panels, unit_panel_offers_what_the_unit_has) {
  platform::register_dialog(unit_dialog);
  // One character for each field from 1752 to 1758, x where it can be used: "x--xx--" means 1752,
  // 1755 and 1756.
  const auto offered = [] {
    std::string fields;
    for (Int field = 1752; field <= 1758; ++field) fields += platform::get_field_state(field) ? 'x' : '-';
    return fields;
  };
  auto& components = records::component_definitions;
  components.exchanger.evaporator.type_code = "EVA";
  components.exchanger.evaporator.construction = Construction::shell_and_tube;
  update_unit_panel(UnitPanelOperation::show);
  EXPECT_EQ(offered(), "---x---") << "nothing is left to compute";
  components.exchanger.condenser.type_code = "CON";
  components.exchanger.condenser.condensing_form = records::Service::condensing;
  components.exchanger.condenser.construction = Construction::plate;
  components.exchanger.condenser.route = records::Route::plate;
  update_unit_panel(UnitPanelOperation::refresh);
  EXPECT_EQ(offered(), "x--xx--");
  records::exchanger_data.position.condenser.selection_letter = records::PlateTask::rating;
  update_unit_panel(UnitPanelOperation::refresh);
  // A plate condenser that is only rated takes 1752 away again; the low-stage compressor below
  // brings it back together with 1754.
  EXPECT_EQ(offered(), "---xx--");
  components.compressor.low.family_code = "KRD";
  update_unit_panel(UnitPanelOperation::refresh);
  EXPECT_EQ(offered(), "x-xxx--");
  unit_panel_place = {10, 20};
  update_unit_panel(UnitPanelOperation::measure);
  // The panel is 80 high and begins at 20, so what comes below it has to start beyond 100.
  EXPECT_GT(lower_panel_place.y, 20 + 80);
}

TEST_F(Panels, efficiency_panel_names_a_reference_compressor) {
  platform::register_dialog(efficiency);
  static int written;
  // A static keeps its value when the test is repeated in the same process.
  written = 0;
  write_project = [] { return Status(++written > 0 ? 0 : 1); };
  auto& compressor = records::component_definitions.compressor.high;
  compressor.family_code = "KRD";
  compressor.model_number = "104";
  compressor.length_letter = "S";
  compressor.compressor_kind = CompressorKind::piston;
  auto& reference = records::stage_aux_records.high;
  reference.refrigerant_code = 60;
  records::stage_data.stage.high.isentropic_correction = 12;
  records::stage_data.stage.high.oil_density = 870;

  const auto families = list_compressors("", "", Stage::high);
  const auto family = [&](std::string_view name) {
    // The menus count from 1, hence one more than the index in the list.
    return std::to_string(std::find(families.begin(), families.end(), name) - families.begin() + 1);
  };
  platform::fill_field(compressor_field::family, family("NRV"));
  // The dialog must stay open after this OK, since the rest of the input is already queued behind
  // it and would otherwise never reach it.
  platform::press_button(1);  // refused: a screw cannot stand for a piston machine
  platform::fill_field(compressor_field::family, family("VLN"));
  // The second entry of the model menu, which the reference compressor shows below as "VLN 16 ".
  platform::fill_field(compressor_field::model, "2");
  platform::fill_field(1009, "20000");
  platform::fill_field(1012, "0.95");
  platform::press_button(1);
  EXPECT_EQ(open_efficiency_panel(Stage::high), 0);
  EXPECT_EQ(reference.refrigerant_code, 21) << "a mixture of the user's own cannot be a reference";
  EXPECT_EQ(reference.reference_compressor.characters(1, 7), "VLN 16 ");
  // The speed is stored divided by 60: 2960 becomes about 49.33.
  EXPECT_NEAR(reference.reference_speed, 2960 / 60.0, 0.01);
  EXPECT_EQ(records::stage_data.stage.high.volumetric_correction, 0.95f);
  EXPECT_EQ(records::stage_data.stage.high.isentropic_correction, 1.0f);
  EXPECT_EQ(compressor.model_number, "104") << "the stage keeps its own compressor";
  EXPECT_EQ(compressor.compressor_kind, CompressorKind::piston);
  // Two presses of OK, but only the accepted one writes the project.
  EXPECT_EQ(written, 1);
  EXPECT_EQ(records::stage_data.stage.high.oil_density, 0) << "it was a result, not the user's";

  platform::press_button(2);
  EXPECT_EQ(open_efficiency_panel(Stage::high), 1);
  EXPECT_EQ(reference.reference_compressor.characters(1, 7), "VLN 16 ") << "looking at it changes nothing";
  write_project = nullptr;
}

TEST_F(Panels, the_refrigerant_menu_shows_the_units_own_and_drops_a_mixture_of_the_user) {
  constexpr Int menu = 1003;
  platform::register_dialog(efficiency);
  auto& refrigerant = records::refrigerant_selection;
  refrigerant = {records::medium::r22, "22"};
  fill_refrigerant_menu(efficiency_dialog, menu);
  EXPECT_EQ(without_padding(platform::WDialogGetString(menu)), "R-22");
  EXPECT_EQ(refrigerant.code, records::medium::r22);
  refrigerant = {60, "REFM"};
  fill_refrigerant_menu(efficiency_dialog, menu);
  EXPECT_EQ(platform::get_menu_choice(menu), 0);
  // Filling the menu also changes the unit's own selection: a mixture, which has no entry to point
  // to, is set back to 0, whereas R-22 above was left as it was.
  EXPECT_EQ(refrigerant.code, 0);
  platform::WDialogUnload();
}

TEST_F(Panels, refrigerants_begin_with_the_common_ones) {
  const auto refrigerants = list_refrigerants();
  EXPECT_EQ(refrigerants[0], "R-717");
  EXPECT_EQ(refrigerants[1], "R-22");
  EXPECT_EQ(refrigerants.back(), "REFM");
  // Neither the order given nor that of the numbers: the M model comes first, and 355 S before 133
  // S.
  EXPECT_EQ(arrange_screw_models({"133 S", "355 S", "109 M"}), (std::vector<std::string>{"109 M", "355 S", "133 S"}));
}
