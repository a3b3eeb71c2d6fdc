/*
 * Puts a chosen oil cooler into the global records and checks the order line that
 * add_oil_cooling_120_to_355() makes of it. Each case fills in the compressor, the cooler type,
 * the coolant and the model text, loads the item database and then adds the cooling for one stage.
 * The outcome is either a line with the expected code number or a refusal.
 */
#include <gtest/gtest.h>

#include "exchanger/common/positions.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "order/screw/screw_oil_coolers.h"
#include "records/data_folder.h"
#include "records/instances.h"

// No job gets here without the maker's program, so the cooler is put into the records as that program would choose it.

TEST(PlateAndShellCoolers, are_ordered_for_the_sizes_and_stages_that_are_built_with_them) {
  using enum records::Stage;
  using records::oil_cooling::refrigerant;
  using records::oil_cooling::water;
  struct Case {
    const char *about, *size;
    records::Stage stage;
    Int coolant;
    const char *type, *model, *code;
  };
  // An empty code stands for a refusal. The third case differs from the first in its type alone:
  // with water, XWKE gives NRV193X-K011 and EWKE gives nothing.
  const Case cases[] = {
      {"a code for the high stage", "193", high, water, "XWKE", "3034", "NRV193X-K011"},
      {"and one for the low stage", "193", low, water, "XWKE", "3034", "NRV193X-K012"},
      {"the type of the other coolant", "193", high, water, "EWKE", "3034", ""},
      {"too small for a high stage", "233", high, refrigerant, "EWKE", "3034", ""},
      {"but right for a low one", "233", low, refrigerant, "EWKE", "3034", "NRV233X-K012"},
      {"one model has a code for water", "283", high, water, "XWKE", "3146", "NRV283X-K061"},
      {"and another for refrigerant", "283", high, refrigerant, "EWKE", "3146", "NRV283X-K101"},
      {"not built for a low stage", "283", low, water, "XWKE", "3146", ""},
      {"one code for both stages", "355", low, water, "XWKE", "4222", "NRV355X-K111"},
  };
  for (const auto& c : cases) {
    records::reset_records();
    records::settle_data_folder();
    auto& definitions = records::component_definitions;
    definitions.compressor[c.stage].family_code = "NRV";
    definitions.compressor[c.stage].model_number = c.size;
    definitions.oil_cooler[c.stage].type_code = c.type;
    records::stage_data.stage[c.stage].oil_cooling_mode = c.coolant;
    exchanger::result_of(exchanger::oil_cooler_position(c.stage)).model_text = c.model;
    const order::ItemDatabase items;
    // Asked before the cooling is added, so that a refusal found further down comes from the
    // choice of cooler and not from loading the catalogue.
    ASSERT_FALSE(order::is_refused()) << "the catalogue is there";

    order::add_oil_cooling_120_to_355(order::OrderedUnit(c.stage), items);
    const auto lines = order::lines_of(c.stage, order::LineKind::unit);
    EXPECT_EQ(lines.empty() ? "" : lines[0].code_number.view(), c.code) << c.about;
    // An order without a line must say so, and one with a line must not be refused.
    EXPECT_EQ(order::is_refused(), lines.empty()) << c.about;
  }
}
