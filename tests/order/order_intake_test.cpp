/*
 * Tests how the elements of an order arrive one at a time and find their place in the shared
 * records. Where a value goes depends on the sections open at that moment, which the tests set
 * through open, and on the row or item number sent along with it. Header items are collected first
 * and reach the order's options through copy_header_items or the export through
 * export_header_items. Values that cannot be used leave a message in order_messages.
 */
#include "order/input/order_intake.h"

#include <gtest/gtest.h>

#include "elements/tag_dictionary.h"
#include "order/input/header_items.h"
#include "order/input/message_collector.h"
#include "records/instances.h"

using elements::operator""_tag;
using records::order_input;

namespace {

class OrderIntake : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    order::start_order_intake();
  }
  // Closes whatever was open before, so a call has to name the complete set of sections. The flags
  // are indexed from first_section.
  static void open(std::initializer_list<Int> sections) {
    for (auto& flag : records::job_request.open_section) flag = false;
    for (const Int section : sections) records::job_request.open_section[section - elements::first_section] = true;
  }
};

}  // namespace

TEST_F(OrderIntake, stores_by_open_section) {
  // With two address sections open, one company name goes to both of them.
  open({"order_data"_tag, "purchaser"_tag, "delivery"_tag});
  order::take_order_element("company"_tag, "Polar Foods Ltd");
  EXPECT_EQ(order_input.addresses.purchaser[0], "Polar Foods Ltd");
  EXPECT_EQ(order_input.addresses.delivery[0], "Polar Foods Ltd");
  EXPECT_TRUE(order_input.addresses.end_user[0].blank());

  open({"order_data"_tag, "order"_tag});
  struct Case {
    const char* value;
    Int block_only;
  };
  // The word false counts in either case of letters and gives 2, while an empty value gives 1.
  for (const Case& c : {Case{"FALSE", 2}, {"false", 2}, {"", 1}}) {
    order::take_order_element("block_only"_tag, c.value);
    EXPECT_EQ(order_input.options.block_only, c.block_only) << c.value;
  }

  open({"order_data"_tag, "marketing"_tag});
  order::take_order_element("market_segment"_tag, "3");
  EXPECT_EQ(records::unit_order_link.marketing[0], 3) << "an exported job has it outside economy";
  open({"order_data"_tag, "economy"_tag, "marketing"_tag});
  order::take_order_element("market_segment"_tag, "12345");
  EXPECT_EQ(records::unit_order_link.marketing[0], 12345);
}

TEST_F(OrderIntake, keeps_prices_that_can_be_read) {
  open({"order_data"_tag, "economy"_tag});
  EXPECT_EQ(order::take_order_element("currency_exchange_rate"_tag, "745.5"), 0);
  EXPECT_EQ(order::take_order_element("currency"_tag, "EUR"), 0);
  // An unreadable rate is refused with 1 and one message, and both the order and its saved copy
  // keep the 745.5 sent before.
  EXPECT_EQ(order::take_order_element("currency_exchange_rate"_tag, "much"), 1);
  EXPECT_EQ(order_input.currency_exchange_rate, 745.5f);
  EXPECT_EQ(order_input.saved_prices.currency_exchange_rate, 745.5f) << "the order is priced with the copy";
  EXPECT_EQ(order_input.saved_prices.currency_code, "EUR");
  ASSERT_EQ(records::order_messages.count, 1);
  EXPECT_EQ(records::order_messages.entry[0].routine, 1789);
}

TEST_F(OrderIntake, fills_grids_and_header_items_of_the_open_unit) {
  open({"order_data"_tag, "low_stage"_tag, "accessories"_tag});
  order::take_order_element("grid-select"_tag, "7");
  // Row 5 takes the 9. NA and −1 pass without a message and do not fall back on row 1, which keeps
  // its 7; row 30 alone is reported. No row section is open here, so the values are stored without
  // waiting for finish_order_row.
  for (const char* row : {"NA", "5", "30", "-1"}) {
    order::take_order_element("grid-No"_tag, row);
    order::take_order_element("grid-select"_tag, "9");
  }
  EXPECT_EQ(records::unit_order_link.selections.low.accessories[0], 7) << "row 1 until a row is named";
  EXPECT_EQ(records::unit_order_link.selections.low.accessories[4], 9);

  EXPECT_EQ(records::order_messages.count, 1) << "there is no row 30";

  open({"order_data"_tag, "high_stage"_tag, "tec-selection"_tag, "tec-item"_tag});
  // The number names the item that the next selection belongs to. The 3 sent for 18 is found as
  // the unit type below.
  for (const char* item : {"18", "51", "-3"}) {
    order::take_order_element("unit_number"_tag, item);
    order::take_order_element("tec-selection-point"_tag, "3");
  }
  order::take_order_element("unit_number"_tag, "20");
  order::take_order_element("tec-selection-data"_tag, "2009-02 of the whole price list");
  // Noted before the items are copied, to show that the copy leaves an option alone if its item
  // was not sent.
  const Int separator = order_input.options.oil_separator_choice.high;
  order::finish_order_row();
  order::copy_header_items();
  EXPECT_EQ(order_input.options.unit_type_code.high, 3);
  EXPECT_EQ(order_input.options.unit_number.high, 1) << "no job sends a number of units";
  // The text is cut after 20 characters.
  EXPECT_EQ(order_input.options.price_list_version, "2009-02 of the whole");
  EXPECT_EQ(order_input.options.oil_separator_choice.high, separator) << "an item that was not sent changes nothing";

  open({"order_data"_tag, "high_stage"_tag, "low_stage"_tag});
  EXPECT_EQ(order::take_order_element("unit_number"_tag, "1"), 1) << "two units at once";
}

TEST_F(OrderIntake, keeps_the_numbers_that_mean_nothing_here_for_the_export) {
  open({"order_data"_tag, "high_stage"_tag, "tec-selection"_tag, "tec-item"_tag});
  for (const char* item : {"12", "21", "50"}) {
    order::take_order_element("unit_number"_tag, item);
    order::take_order_element("tec-selection-point"_tag, "7");
  }
  // This text belongs to item 50, the last one named, and comes out with it in the export. Item 12
  // is given the text "unit number" although none was sent for it, and item 21 loses its 7.
  order::take_order_element("tec-selection-data"_tag, "front end 4.2");
  order::finish_order_row();
  order::export_header_items(records::Stage::high);
  // Items are numbered from 1 and stored from 0.
  const auto item = [](int number) -> const records::HeaderItem& { return order_input.header_items[number - 1].high; };
  EXPECT_EQ(item(12).selection, 7);
  EXPECT_EQ(item(12).text, "unit number");
  EXPECT_EQ(item(21).selection, 0);
  EXPECT_EQ(item(50).selection, 7);
  EXPECT_EQ(item(50).text, "front end 4.2");
  EXPECT_EQ(item(50).name, "NA");
}

TEST_F(OrderIntake, takes_a_number_that_is_none_for_no_variant) {
  const auto& options = order_input.options;
  // A whole number is taken as the variant, an empty value or NA as variant 1. Text that is no
  // whole number, and that includes 2.0, becomes −1 and not a variant that might exist.
  const struct {
    const char* number;
    Int variant;
  } cases[] = {{"2", 2}, {"2.0", -1}, {"second", -1}, {"", 1}, {"NA", 1}};
  for (const auto& c : cases) {
    // The cases share one test, so the records and the intake have to be started afresh by hand;
    // otherwise values of the case before would remain.
    SetUp();
    open({"order_data"_tag, "high_stage"_tag, "tec-selection"_tag, "tec-item"_tag});
    for (const char* item : {"1", "13", "15", "16", "17", "18"}) {
      order::take_order_element("unit_number"_tag, item);
      order::take_order_element("tec-selection-point"_tag, c.number);
      order::finish_order_row();
    }
    order::copy_header_items();
    for (const auto& choice : {options.oil_separator_choice, options.top_cooling_choice, options.oil_cooling_choice}) {
      EXPECT_EQ(choice.high, c.variant) << c.number;
    }
    EXPECT_EQ(records::order_messages.count, 0) << "the unit may have no variants";
  }
}

TEST_F(OrderIntake, takes_a_choice_as_it_is_meant_or_refuses_the_order) {
  constexpr Int accessories = "accessories"_tag, documents = "documents"_tag, accessory_row = "acc-grid"_tag,
                document_row = "doc-grid"_tag;
  // Accessories take 1, TRUE or false and refuse yes and 1.0, whereas a document is chosen by its
  // designation and not chosen by ? or FALSE. Row 26 is refused when something is chosen in it but
  // passes with 0, where nothing would be lost.
  const struct {
    Int grid, row_section;
    const char *row, *select;
    Int chosen;
    bool refused;
  } cases[] = {
      {accessories, accessory_row, "4", "1", 1, false},       {accessories, accessory_row, "4", "TRUE", 1, false},
      {accessories, accessory_row, "4", "false", 0, false},   {accessories, accessory_row, "4", "yes", 0, true},
      {accessories, accessory_row, "4", "1.0", 0, true},      {accessories, accessory_row, "4.0", "1", 0, true},
      {accessories, accessory_row, "26", "1", 0, true},       {accessories, accessory_row, "26", "0", 0, false},
      {documents, document_row, "4", "KRDXX-G201", 1, false}, {documents, document_row, "4", "?", 0, false},
      {documents, document_row, "4", "FALSE", 0, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.row) + " " + c.select);
    SetUp();
    open({"order_data"_tag, "high_stage"_tag, c.grid, c.row_section});
    // The choice is sent before its row number on purpose. With the row section open it must wait
    // for finish_order_row, or it would land in the wrong row.
    order::take_order_element("grid-select"_tag, c.select);
    order::take_order_element("grid-No"_tag, c.row);
    order::finish_order_row();
    const auto& link = records::unit_order_link;
    // Index 3 is row 4. For the refused rows 4.0 and 26 this shows that nothing has slipped into
    // it.
    EXPECT_EQ(c.grid == documents ? link.document_selection.high[3] : link.selections.high.accessories[3], c.chosen);
    EXPECT_EQ(records::order_messages.count > 0, c.refused);
  }
}

TEST(OrderMessages, keep_the_first_five_that_differ) {
  records::reset_records();
  Text<40> text;
  // Seven reports with six different numbers: the second 10 is not counted, 14 takes the fifth
  // entry, and 15 still raises the count to 6.
  for (const Int number : {10, 10, 11, 12, 13, 14, 15}) order::report_order_message(1, 109, number, text);
  EXPECT_EQ(records::order_messages.count, 6);
  EXPECT_EQ(records::order_messages.entry[4].number, 14);
  EXPECT_TRUE(text.blank());
  // Setting the count back to zero starts the list anew, so number 28 is reported and gets its
  // text.
  records::order_messages.count = 0;
  order::report_order_message(1, 109, 28, text);
  EXPECT_EQ(text, "Data error");
}
