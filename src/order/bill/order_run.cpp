/*
 * Takes a computed unit through ordering, with `records::order_input` as the state that the steps
 * share. The set-up clears the last result, fixes the currency and looks for reasons to refuse. If
 * none turns up, open choices get defaults, each stage with a unit type gets its lines, and the
 * lines are priced and written out. Steps report trouble through `refuse` and not by a return
 * value, so `is_refused` is asked between them. The order of the steps matters: each one reads
 * what those before it left in the records.
 */
#include "order/bill/order_run.h"

#include <algorithm>
#include <array>

#include "order/bill/price_file.h"
#include "order/bill/unit_bill.h"
#include "order/input/header_items.h"
#include "order/items/option_lines.h"
#include "order/items/prices.h"
#include "order/items/unit_types.h"
#include "records/messages.h"
#include "records/stage_view.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"

namespace order {

namespace {

using records::order_input;

auto& options = order_input.options;

constexpr Int first_choice = 1, usual_vi_choice = 2;

/// Amounts at a rate that can't be meant are those of the price list, and are called so.
void settle_economy() {
  auto& saved = order_input.saved_prices;
  // The range test is negated so that NaN fails it too. A rate of 0.13 with the code "EUR" becomes
  // 100 and "DKK", while 745 stays with its own code.
  if (!(saved.currency_exchange_rate >= 7 && saved.currency_exchange_rate <= 10000)) {
    saved.currency_exchange_rate = 100;
    saved.currency_code = "DKK";
  }
  // The saved copies win: whatever the live fields held before is overwritten here.
  order_input.motor_discount = saved.motor_discount;
  order_input.general_discount = saved.general_discount;
  order_input.currency_exchange_rate = saved.currency_exchange_rate;
  options.currency = saved.currency_code.view();
}

void check_computation() {
  constexpr Int slots_of_the_unit = -2, any_message = 0;
  Logical errors, warnings, notes;
  records::find_messages(slots_of_the_unit, any_message, errors, warnings, notes);
  // No return between the two tests: a computation with both errors and warnings reports both
  // reasons. Notes refuse nothing.
  if (errors) refuse(109, {Reason::computation_error});
  if (warnings) refuse(109, {Reason::computation_warning});
}

/// Compressor units are sold without exchangers of the plant. The vessel between two compressors is none of theirs.
bool has_plant_exchanger() {
  // A structured binding has to name every member, so `ice_machine` appears here although it isn't
  // tested.
  const auto& [evaporator, ice_machine, condenser, subcooler, desuperheater, superheater] =
      records::component_definitions.exchanger;
  const auto& cascade = records::component_definitions.interstage_cooler;
  const auto is_defined = [](const records::ExchangerEntry* entry) { return !entry->type_code.blank(); };
  return std::ranges::any_of(
             std::array{&evaporator, &condenser, &subcooler, &desuperheater, &superheater.high, &superheater.low},
             is_defined) ||
         (records::unit_definition.head.is_cascade() && is_defined(&cascade));
}

void check_unit() {
  const auto& types = options.unit_type_code;
  if (unit_type::is_piston(types.high) && records::unit_results.plant.unit_kind < 0) {
    return refuse(109, {Reason::parts_not_supported});  // the data of its package failed
  }
  if (types.high < unit_type::glc && has_plant_exchanger()) return refuse(109, {Reason::not_supported});
  for (const Stage stage : records::both_stages) {
    if (!records::has_compressor(stage) && has_choices(stage)) refuse(109, {Reason::parts_not_supported});
    // With no compressor in either stage the high one is still checked, so that such a unit gets
    // its reason too. With a compressor in the low stage only, the high stage is skipped.
    const bool is_ordered =
        records::has_compressor(stage) || (stage == Stage::high && !records::has_compressor(Stage::low));
    if (const Reason reason = is_ordered ? check_orderable(stage) : Reason::none; reason != Reason::none) {
      refuse(109, {reason});
    }
  }
}

/// The set-up. What the intake could not read has refused the order already.
void prepare_order() {
  order_input.units = {};
  order_input.total = {};
  options.price_list_version = "";
  for (const Stage stage : records::both_stages) {
    // At least 1, as a count of 0 would make an order of no units.
    options.unit_number[stage] = std::max(records::unit_order_link.compressors_per_unit[stage], 1);
  }
  settle_economy();
  check_computation();
  classify_unit();
  check_unit();
}
constexpr auto QH0109 = prepare_order;

/// Choices that the job left open get their defaults. Only reciprocating compressors of the families KRD and VLN are
/// sold as bare blocks.
void select_unit_options() {
  const Stage stage = records::highest_stage();
  if (options.vi_choice[stage] <= 0) options.vi_choice[stage] = usual_vi_choice;
  if (options.selected_option_line[stage] <= 0) options.selected_option_line[stage] = first_choice;
  const auto family = OrderedUnit(stage).family;
  // A bare block asked of another family becomes a complete unit here, without a refusal.
  if (!is_one_of(family, {"KRD", "VLN", "TKRD", "TVLN"})) options.block_only = records::order_scope::complete_unit;
  if (is_block_order() && records::has_compressor(Stage::low)) refuse(1863, {Reason::low_stage_not_supported});
}
constexpr auto QH1863 = select_unit_options;

void make_bill_of_material() {
  ItemDatabase items;
  if (is_refused()) return;
  for (const Stage stage : records::both_stages) {
    const OrderedUnit unit(stage);
    if (unit.type == unit_type::none) continue;
    if (!unit_type::has_bill(unit.type)) {
      const bool is_glc = is_one_of(unit.type, {unit_type::glc, unit_type::large_glc});
      return refuse(1894, {is_glc ? Reason::glc_not_supported : Reason::unit_not_supported});
    }
    make_unit_lines(unit, items);
    // This has to come before `complete_bill_of_material`, which looks up and sorts the lines
    // present at that time. A line added later would have no price or text.
    if (stage == Stage::high) add_option_codes(unit);
    complete_bill_of_material(unit, items);
  }
}
constexpr auto QH1894 = make_bill_of_material;

/// The choices that hold for one order only.
void close_order() {
  // `start_order_intake` doesn't reset these options. A `block_only` left standing would make the
  // next order a bare block too if its job doesn't send the element.
  options.block_only = records::order_scope::complete_unit;
  options.load_level[records::highest_stage()] = first_choice;
  options.selected_option_line.high = first_choice;
  options.manual_binding_choice.high = first_choice;
  options.vi_choice.high = usual_vi_choice;
  manual_copies(Stage::high) = 1;
}
constexpr auto QH1904 = close_order;

}  // namespace

void run_order() {
  prepare_order();
  if (is_refused()) return;
  select_unit_options();
  make_bill_of_material();
  price_order();
  // Asked again here because the steps since the last test can refuse as well.
  if (!is_refused()) write_price_file();
  close_order();
}

}  // namespace order
