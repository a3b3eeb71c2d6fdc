#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Everything that an order is made of.

namespace records {

/// `OrderOptionBlock::block_only`
namespace order_scope {
constexpr Int bare_block = 1, complete_unit = 2;
}

/// order_input.options
struct OrderOptionBlock {
  PerStage<Int> unit_type_code = {};  // see order/items/unit_types.h
  PerStage<Int> vi_choice = {};
  Int price_mode = 0;
  Int order_stage = 0;  // 1 high, 2 low stage is being ordered
  Int item_status = 0;
  Int reserved_28[3] = {};
  PerStage<Int> oil_separator_choice = {1, 1};  // 1–3
  PerStage<Int> oil_cooling_choice = {1, 1};    // 1–3
  PerStage<Int> top_cooling_choice = {1, 1};    // 1–3
  Int oil_cooler_order_word = 1;
  Int block_only = order_scope::complete_unit;
  PerStage<Int> load_level = {1, 1};
  PerStage<Int> selected_option_line = {1, 1};  // from 1
  PerStage<Int> manual_binding_choice = {1, 1};
  PerStage<Int> unit_number = {1, 1};  // identical units
  Text<10> currency;
  Text<20> price_list_version;
  Text<20> reserved_134;
  Text<50> order_number;
  Text<50> reference;
  Text<50> reserved_254;
  Text<250> reserved_304[2];
  Text<8> reserved_804;
  Text<11> preferred_delivery_date;
  Text<201> reserved_823;
};
static_assert(std::is_trivially_copyable_v<OrderOptionBlock>);
static_assert(sizeof(OrderOptionBlock) == 1024);
static_assert(offsetof(OrderOptionBlock, selected_option_line) == 80);
static_assert(offsetof(OrderOptionBlock, reserved_823) == 823);

/// order_input.addresses
struct OrderAddresses {
  Text<60> purchaser[4];
  Text<15> purchaser_phone;
  Text<15> purchaser_fax;
  Text<40> purchaser_email;
  Text<50> reserved_310;
  Text<60> delivery[4];
  Text<60> end_user[4];
  Text<50> reserved_840;
};
static_assert(std::is_trivially_copyable_v<OrderAddresses>);
static_assert(sizeof(OrderAddresses) == 890);
static_assert(offsetof(OrderAddresses, reserved_310) == 310);
static_assert(offsetof(OrderAddresses, reserved_840) == 840);

/// order_input.saved_prices
struct PriceBlock {
  Real motor_discount = 0;               // %
  Real general_discount = 0;             // %
  Real currency_exchange_rate = 100.0f;  // base units per 100
  Text<4> currency_code = "DKK ";        // first 4 characters of `currency`
  Text<10> reserved_16;
  Text<20> reserved_26;
  Text<50> reserved_46;
  Text<50> responsible;
  Text<50> reserved_146;
  Text<104> reserved_196;
};
static_assert(std::is_trivially_copyable_v<PriceBlock>);
static_assert(sizeof(PriceBlock) == 300);
static_assert(offsetof(PriceBlock, reserved_26) == 26);
static_assert(offsetof(PriceBlock, reserved_196) == 196);

/// order_input.header_items; not stored
struct HeaderItem {
  Int selection = 0;
  Int extra_value = 0;
  Text<20> name;
  Text<40> text;
};
static_assert(std::is_trivially_copyable_v<HeaderItem>);

/// A record of the item file.
struct OrderItem {
  Int list_price = 0;  // ≤ 0 = no item
  Int cost_price = 0;
  Int net_price = 0;
  Int reserved_12 = 0;
  Int sort_key = 0;
  Int kind = 0;  // 10 = document to list
  Int reserved_24[3] = {};
  Int power_kw = 0;  // motor items
  Int poles = 0;
  Int rpm = 0;
  Int shaft_diameter = 0;
  Int shaft_length = 0;
  Text<4> isolation_class;
  Text<3> construction;
  Text<5> iec;
  Text<10> voltage;
  Text<20> maker;
  Text<20> code_number;  // key; motor-id
  Text<120> description;
  Text<6262> reserved_238;
};
static_assert(std::is_trivially_copyable_v<OrderItem>);
static_assert(sizeof(OrderItem) == 6500);
static_assert(offsetof(OrderItem, shaft_diameter) == 48);
static_assert(offsetof(OrderItem, reserved_238) == 238);

/// Whole numbers in the order's currency.
struct Amounts {
  Int list = 0;   // before discounts
  Int sales = 0;  // after them
  Int net = 0, cost = 0;
};

struct OrderLine {
  Int cost_price = 0, net_price = 0, list_price = 0;  // of the catalogue
  Int quantity = 0;
  Int sort_position = 0;
  Text<20> code_number;
  Text<120> text;
  Amounts amounts;
};

struct OrderLines {
  Int count = 0;
  OrderLine line[25];
};

struct BeltDrive {
  Int compressor_rpm = 0;
  Int compressor_pulley = 0, motor_pulley = 0, belt_length = 0;  // no catalogue gives them
  Int belt_count = 0;
};

/// The bill of material of one compressor unit.
struct OrderUnit {
  OrderLines unit_lines, accessories, documents;
  OrderItem motor;
  BeltDrive belt_drive;
  Amounts one_unit;  // with accessories and motor, without documents
};

struct OptionList {
  Int count = 0;
  Text<15> code_numbers[36];
};

/// order_input
struct OrderInput {
  OrderOptionBlock options;              // stored
  OrderAddresses addresses;              // stored
  PriceBlock saved_prices;               // stored
  Text<20> order_texts[3];               // stored
  Text<100> text_lines[28];              // stored
  Int header_selections[50] = {};        // stored; 25 and 26 = Language Manual extra value
  Real motor_discount = 0;               // %, live value
  Real general_discount = 0;             // %, live value
  Real currency_exchange_rate = 100.0f;  // live value
  PerStage<HeaderItem> header_items[50];
  Int current_header_item = 0;            // of the job that is being read
  Int grid_row = 1;                       // likewise
  PerStage<Text<15>> document_texts[25];  // as the job's grid has them
  PerStage<OrderUnit> units;
  OptionList option_list_a, option_list_b;
  Amounts total;  // of all units and their documents
};
static_assert(std::is_trivially_copyable_v<OrderInput>);

extern OrderInput order_input;

}  // namespace records
