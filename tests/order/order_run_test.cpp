/*
 * Runs order::run_order() on the global records and checks what it leaves in the option block: the
 * open choices it has filled in, and the choices it has set back so that the next order starts
 * afresh. Each test names a compressor for one stage with define(), writes the options, runs the
 * order and reads the same block again.
 */
#include "order/bill/order_run.h"

#include <gtest/gtest.h>

#include "order/input/header_items.h"
#include "records/component_definitions.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/order_input.h"
#include "records/refrigerant_selection.h"

using records::Stage;

namespace {

class OrderRun : public testing::Test {
 protected:
  records::OrderOptionBlock& options = records::order_input.options;

  void SetUp() override { records::reset_records(); }

  static void define(Stage stage, const char* family, records::CompressorKind kind) {
    auto& compressor = records::component_definitions.compressor[stage];
    compressor.family_code = family;
    compressor.model_number = "108";
    compressor.length_letter = "S";
    compressor.compressor_kind = kind;
    records::refrigerant_selection.code = records::medium::r717;
  }
};

}  // namespace

// A booster's choices show it: those of the high stage are set back when the order is closed.
TEST_F(OrderRun, fills_in_the_choices_that_the_job_left_open) {
  const struct { Int vi_given, line_given, vi, line; } cases[] = {{0, 0, 2, 1}, {-1, -1, 2, 1}, {1, 3, 1, 3}};
  for (const auto& c : cases) {
    // The fixture's own reset covers the first case only; this one clears what the previous order
    // left.
    SetUp();
    define(Stage::low, "KRD", records::CompressorKind::piston);
    options.vi_choice.low = c.vi_given;
    options.selected_option_line.low = c.line_given;
    order::run_order();
    EXPECT_EQ(options.vi_choice.low, c.vi) << c.vi_given;
    EXPECT_EQ(options.selected_option_line.low, c.line) << c.line_given;
  }
}

TEST_F(OrderRun, leaves_no_choice_to_the_next_order) {
  define(Stage::high, "KRD", records::CompressorKind::piston);
  options.block_only = records::order_scope::bare_block;
  options.vi_choice.high = 1;
  // All three start at 3, so the 1 expected below can only come from the order itself.
  options.load_level.high = options.selected_option_line.high = options.manual_binding_choice.high = 3;
  order::manual_copies(Stage::high) = 4;
  order::run_order();
  EXPECT_EQ(options.block_only, records::order_scope::complete_unit);
  EXPECT_EQ(options.vi_choice.high, 2);
  EXPECT_EQ(options.load_level.high, 1);
  EXPECT_EQ(options.selected_option_line.high, 1);
  EXPECT_EQ(options.manual_binding_choice.high, 1);
  EXPECT_EQ(order::manual_copies(Stage::high), 1);
}
