#include "records/message_register.h"

#include <gtest/gtest.h>

#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/instances.h"
#include "records/message_report.h"
#include "records/message_texts.h"
#include "records/stage_data.h"

using namespace records;

namespace {

class Messages : public testing::Test {
 protected:
  void SetUp() override { reset_records(); }

  static std::string full_text(Int slot, MessageKind kind, Int number) {
    Text<128> text;
    EXPECT_EQ(find_message_text(slot, Int(kind), number, text), 0);
    return text.str();
  }
  /// The slot's free texts that are not blank.
  static std::vector<std::string> texts(Int slot) {
    std::vector<std::string> found;
    for (const auto& text : message_register.slot[slot - 1].free_text) {
      if (!text.blank()) found.push_back(text.str());
    }
    return found;
  }
};

}  // namespace

TEST_F(Messages, put_their_values_into_the_text) {
  struct Case {
    const char* about;
    MessageKind kind;
    Int number;
    std::vector<Real> values;
    const char* text;
  };
  const Case cases[] = {
      {"whole number", MessageKind::warning, 24, {3600}, "WARNING - RPM is too high ! (max= 3600 rpm)"},
      {"two values",
       MessageKind::note,
       71,
       {1.24f, 0.9f},
       "NB: liq. separator inlet speed too high ( 1.2 m/s) - max= 0.9 m/s"},
      {"no value", MessageKind::error, 3, {}, "ERROR - compressor unknown !"},
      {"lowest value counts as none",
       MessageKind::error,
       6,
       {-9000},
       "ERROR - refrigerant validity limits violated (xxxx.x deg.C) !"},
  };
  for (const auto& c : cases) {
    if (c.values.empty()) set_message(message_slot::high_stage, c.kind, c.number);
    for (const Real value : c.values) set_message(message_slot::high_stage, c.kind, c.number, value);
    EXPECT_EQ(full_text(message_slot::high_stage, c.kind, c.number), c.text) << c.about;
  }
}

TEST_F(Messages, give_up_what_follows_a_value_that_needs_more_room) {
  Text<128> text = "condensing temperature too high !  (max=xxxx.x deg.C)";
  Logical unused;
  set_message(2, MessageKind::warning, 1, 12345.6f);
  EXPECT_EQ(handle_message(MessageOperation::fill_values, 2, 2, 1, 0, text, unused), 0);
  EXPECT_EQ(text, "condensing temperature too high ! (max= 12345.6)");
}

TEST_F(Messages, forget_all_values_when_cleared) {
  set_message(2, MessageKind::note, 71, 5.0f);
  set_message(2, MessageKind::note, 71, 4.0f);
  clear_message(2, MessageKind::note, 71);
  set_message(2, MessageKind::note, 71, 3.0f);
  set_message(2, MessageKind::note, 71, 2.0f);
  EXPECT_EQ(full_text(2, MessageKind::note, 71), "NB: liq. separator inlet speed too high ( 3.0 m/s) - max= 2.0 m/s");
}

TEST_F(Messages, refuse_what_the_register_does_not_have) {
  Logical errors, warnings, notes;
  set_message(message_slot::current, MessageKind::error, 1);
  EXPECT_EQ(find_messages(0, 0, errors, warnings, notes), 0);
  EXPECT_FALSE(errors) << "no slot is current after a reset";
  EXPECT_EQ(clear_messages(ClearOperation::message, 0, 1, 1), 1);
  EXPECT_EQ(clear_messages(ClearOperation::message, 2, 4, 1), 1);
  EXPECT_EQ(clear_messages(ClearOperation::message, 2, 1, 1025), 1);

  message_register.current_message_slot = message_slot::condenser;
  set_message(message_slot::current, MessageKind::warning, 1024);
  EXPECT_TRUE(message_is_set(message_slot::condenser, MessageKind::warning, 1024));
  find_messages(-2, 0, errors, warnings, notes);
  EXPECT_EQ(warnings.word, -1);
  find_messages(message_slot::condenser, 1, errors, warnings, notes);
  EXPECT_FALSE(warnings);
}

TEST_F(Messages, keep_a_list_of_free_texts) {
  EXPECT_EQ(edit_free_texts(FreeTextOperation::add, 5, "ice is thin"), 0);
  EXPECT_EQ(edit_free_texts(FreeTextOperation::add, 5, "ice is thin"), 0);
  EXPECT_EQ(texts(5).size(), 1u);
  for (int i = 0; i < 31; ++i) EXPECT_EQ(edit_free_texts(FreeTextOperation::add, 5, "text " + std::to_string(i)), 0);
  static std::string logged;
  lost_text_log = [](std::string_view line) { logged = line; };
  EXPECT_EQ(edit_free_texts(FreeTextOperation::add, 5, "one more"), 2);
  lost_text_log = nullptr;
  EXPECT_TRUE(logged.ends_with("one more")) << logged;
  EXPECT_EQ(edit_free_texts(FreeTextOperation::remove, 5, "text 1   "), 0);
  EXPECT_EQ(texts(5).size(), 21u) << "text 1 and text 10 to 19 are gone";
}

TEST_F(Messages, deferred_ones_stop_at_100) {
  for (int i = 1; i <= 102; ++i) defer_message(1, 2, i, -9999);
  EXPECT_EQ(message_register.deferred_count, 100);
  EXPECT_EQ(message_register.deferred[99].number, 102);
  EXPECT_EQ(message_register.deferred[98].number, 99);
}

TEST_F(Messages, are_reported_with_the_last_error_first) {
  component_definitions.compressor.high.family_code = "KRA";
  for (const Int number : {12, 5, 12}) set_message(message_slot::high_stage, MessageKind::error, number);
  set_message(message_slot::high_stage, MessageKind::note, 110);
  set_message(message_slot::unit, MessageKind::warning, 1);
  set_message(message_slot::unit, MessageKind::warning, 3);

  EXPECT_EQ(report_messages(0, ReportOption::errors_only), 1);
  const auto errors = texts(message_slot::high_stage);
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_EQ(errors[0].substr(0, 15), "ERROR - TC < TE");
  EXPECT_EQ(errors[1].substr(0, 20), "ERROR - superheated ");

  report_messages(0, ReportOption::clear_texts);
  EXPECT_EQ(report_messages(0, ReportOption::all_messages), 1);
  const auto all = texts(message_slot::high_stage);
  ASSERT_EQ(all.size(), 4u);
  EXPECT_EQ(all[0].substr(0, 10), "WARNING - ") << "the unit's warning stands on top of the first component";
  EXPECT_EQ(all[3], "NB:");
  EXPECT_TRUE(texts(message_slot::low_stage).empty());
}

TEST_F(Messages, of_the_unit_go_to_every_exchanger_without_a_compressor) {
  set_message(message_slot::unit, MessageKind::warning, 1);
  set_message(message_slot::unit, MessageKind::note, 1);
  set_message(message_slot::evaporator, MessageKind::warning, 1);
  EXPECT_EQ(report_messages(0, ReportOption::all_messages), 2);
  const auto evaporator = texts(message_slot::evaporator);
  ASSERT_EQ(evaporator.size(), 3u);
  EXPECT_EQ(evaporator[2].substr(0, 4), "NB: ") << "notes of the unit follow the last warning";
  EXPECT_EQ(texts(message_slot::desuperheater).size(), 2u);
}

TEST_F(Messages, of_auxiliary_slots_are_filed_where_they_are_shown) {
  stage_data.stage.high.oil_cooling_mode = records::oil_cooling::refrigerant;
  set_message(16, MessageKind::error, 1);
  set_message(18, MessageKind::error, 1);
  component_definitions.exchanger.evaporator.type_code = "FLSH";
  component_definitions.exchanger.evaporator.evaporator_form = records::EvaporatorForm::flooded;
  set_message(message_slot::evaporator_oil_rectifier, MessageKind::error, 1);
  report_messages(0, ReportOption::errors_only);
  EXPECT_EQ(texts(message_slot::high_stage_oil_cooler).size(), 1u);
  EXPECT_EQ(texts(message_slot::evaporator),
            (std::vector<std::string>{"Oil rectifier:", "ERROR - Evaporator definition error !"}));
}

TEST_F(Messages, name_the_state_points_that_failed) {
  cycle_state.member_status[1][2] = 1;
  cycle_state.member_status[6][7] = 4;
  set_message(message_slot::high_stage, MessageKind::error, 8, -40);
  report_messages(message_slot::high_stage, ReportOption::errors_only);
  EXPECT_EQ(
      texts(message_slot::high_stage),
      (std::vector<std::string>{"ERROR - refrigerant computation error ( -40.0 deg.C) !",
                                "ERROR - discharge point computation (2)", "ERROR - computing enthalpy",
                                "ERROR - pressure computation (at TE+0.5) (7)", "ERROR - computing latent heat (RF)"}));
  Text<60> text = "ERROR - computing latent heat (RF)";
  EXPECT_EQ(report_failed_states(StatePointOperation::recognise, 2, text), -1);
  EXPECT_EQ(text, "refrigerant detailed error (8) - see QH1249");
}

TEST_F(Messages, without_a_text_are_refused) {
  Text<80> text;
  EXPECT_EQ(find_error_text(message_slot::unit, 31, text), 1);
  EXPECT_EQ(find_error_text(message_slot::unit, 30, text), 0);
  EXPECT_EQ(text, "ERROR -");
  EXPECT_EQ(find_warning_text(message_slot::unit, 2, text), 0);
  EXPECT_TRUE(text.blank());
  EXPECT_EQ(find_note_text(35, 900, text), 0);
  EXPECT_TRUE(text.blank());
  EXPECT_EQ(find_note_text(35, 0, text), 1);
}
