/*
 * Prices the order from the catalogue prices in its lines and motors. Each line gets its amounts
 * by discount and exchange rate; these are summed for one unit, then multiplied by the number of
 * units into the total. The sums are added to, not set, so `price_order` clears them first. A
 * refusal before or during pricing leaves all amounts at zero.
 */
#include "order/items/prices.h"

#include <cmath>
#include <limits>

#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "order/items/ordered_unit.h"

namespace order {

namespace {

using records::Amounts;
using records::order_input;

/// Amounts are whole numbers of 32 bits.
Int checked(double amount) {
  // An exchange rate of 0 makes an amount infinite, or NaN for a price of 0. Both fail this
  // comparison and so never reach the cast.
  if (std::abs(amount) <= std::numeric_limits<Int>::max()) return Int(amount);
  refuse(508, {Reason::data_error});
  return 0;
}

void add(Amounts& sum, const Amounts& part, double times = 1) {
  for (const auto amount : {&Amounts::list, &Amounts::sales, &Amounts::net, &Amounts::cost}) {
    sum.*amount = checked(sum.*amount + times * part.*amount);
  }
}

/// The factors are 32-bit reals by definition: 10 % off 1000 gives 899.
Amounts amounts_of(Int list, Int net, Int cost, Real discount) {
  const Real rate = order_input.currency_exchange_rate;
  // At a rate of 100, 90 / 100 as a 32-bit real lies just below 0.9, so 1000 times it is cut to
  // 899. Dividing in double would give 900.
  const double exchange = 100 / rate, sales = (100 - discount) / rate;
  return {.list = checked(std::round(exchange * Real(list))),
          .sales = checked(std::trunc(sales * Real(list))),
          .net = checked(std::round(exchange * Real(net))),
          .cost = checked(std::round(exchange * Real(cost)))};
}

void price_unit(Stage stage) {
  records::OrderUnit& unit = order_input.units[stage];
  Amounts documents;
  for (const LineKind kind : line_kinds) {
    for (records::OrderLine& line : lines_of(stage, kind)) {
      line.amounts = amounts_of(line.list_price, line.net_price, line.cost_price, order_input.general_discount);
      add(kind == LineKind::document ? documents : unit.one_unit, line.amounts);
    }
  }
  // The motor has a discount of its own and counts with a net price of 0.
  add(unit.one_unit, amounts_of(unit.motor.list_price, 0, unit.motor.cost_price, order_input.motor_discount));
  // The documents of a bare block are sold with it, but are no part of its cost.
  if (is_block_order()) documents.net = documents.cost = 0;
  // `one_unit` doesn't contain the documents, so they enter the total as a second part, also once
  // for each unit ordered.
  for (const Amounts& part : {unit.one_unit, documents}) {
    add(order_input.total, part, order_input.options.unit_number[stage]);
  }
}

}  // namespace

void price_order() {
  withdraw_prices();
  if (is_refused()) return;
  for (const Stage stage : records::both_stages) price_unit(stage);
  // Called only for its check: net and cost can each fit 32 bits while their sum doesn't, and that
  // refuses the order too.
  checked(double(order_input.total.net) + order_input.total.cost);
  if (order_input.total.list <= 0) refuse(1894, {Reason::undefined_error});
  if (is_refused()) withdraw_prices();
}

void withdraw_prices() {
  order_input.total = {};
  for (const Stage stage : records::both_stages) {
    order_input.units[stage].one_unit = {};
    for (const LineKind kind : line_kinds) {
      for (records::OrderLine& line : lines_of(stage, kind)) line.amounts = {};
    }
  }
}

}  // namespace order
