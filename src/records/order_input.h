#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Everything that an order is made of.

namespace records {

/// order_input.options
struct OrderOptionBlock {
  Int unit_type_code[2] = {};  // unit 1, unit 2
  Int vi_choice[2] = {};
  Int price_mode = 0;
  Int order_stage = 0;  // 1 high, 2 low stage is being ordered
  Int item_status = 0;
  Int reserved_28[3] = {};
  Int oil_separator_choice[2] = {1, 1};  // 1–3
  Int oil_cooling_choice[2] = {1, 1};    // 1–3
  Int top_cooling_choice[2] = {1, 1};    // 1–3
  Int oil_cooler_order_word = 1;
  Int block_only = 2;  // 1 bare block, 2 complete unit
  Int load_level[2] = {1, 1};
  Int selected_option_line[2] = {1, 1};  // from 1
  Int manual_binding_choice[2] = {1, 1};
  Int unit_number[2] = {1, 1};  // identical units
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

/// order_input.header_items[50][2] (item, unit); not stored
struct HeaderItem {
  Int selection = 0;
  Int extra_value = 0;
  Text<20> name;
  Text<40> text;
};
static_assert(std::is_trivially_copyable_v<HeaderItem>);

/// order_input.belt_drive[2]
struct BeltDrive {
  Int compressor_rpm = 0;
  Int reserved_2 = 0;
  Int compressor_pulley = 0;
  Int motor_pulley = 0;
  Int belt_length = 0;
  Int belt_count = 0;
  Int reserved_7[4] = {};
};
static_assert(std::is_trivially_copyable_v<BeltDrive>);
static_assert(sizeof(BeltDrive) == 40);
static_assert(offsetof(BeltDrive, motor_pulley) == 12);
static_assert(offsetof(BeltDrive, reserved_7) == 24);

/// order_input.lines and order_input.priced_lines
struct OrderLine {
  Int cost_price = 0;  // priced layer: cost amount
  Int net_price = 0;   // net amount
  Int quantity = 0;
  Int list_price = 0;     // sales amount
  Int item_word_6 = 0;    // sixth integer of the item
  Int sort_position = 0;  // fifth integer of the item
  Text<20> code_number;
  Text<84> reserved_44;
  Text<120> text;
};
static_assert(std::is_trivially_copyable_v<OrderLine>);
static_assert(sizeof(OrderLine) == 248);
static_assert(offsetof(OrderLine, item_word_6) == 16);
static_assert(offsetof(OrderLine, text) == 128);

/// order_input.option_list_a[…], option_list_b[…]
struct OptionList {
  Int count[3] = {};      // entry count, …, code-line count
  Text<15> entry[36][3];  // row × (stage 1, stage 2, third place); list B uses 35 rows
};
static_assert(std::is_trivially_copyable_v<OptionList>);

/// order_input.item_buffer and the item stores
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

/// order_input.price_totals[3][4] (owner, grouping)
struct PriceTotal {
  Real motor_margin_percent = 0;  // motor GM %
  Real margin_percent = 0;        // GM %
  Int sales = 0;
  Int list = 0;
  Int total_cost = 0;
  Int net = 0;
  Int cost = 0;
  Int margin = 0;
};
static_assert(std::is_trivially_copyable_v<PriceTotal>);
static_assert(sizeof(PriceTotal) == 32);
static_assert(offsetof(PriceTotal, total_cost) == 16);
static_assert(offsetof(PriceTotal, margin) == 28);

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
  HeaderItem header_items[50][2];
  Int current_header_item = 0;      // kept between jobs
  Int grid_row = 1;                 // kept between jobs
  Text<15> document_texts[100][3];  // row × (unit 1, unit 2, block)
  BeltDrive belt_drive[2];
  OrderLine lines[3][4][25];         // group × kind × row, catalogue layer
  OrderLine priced_lines[3][4][25];  // priced layer
  Int line_counts[3][5] = {};        // unit, part, accessory, not used, document lines; may exceed 25, readers clamp
  OptionList option_list_a;
  OptionList option_list_b;
  OrderItem item_buffer;            // last item read
  PerStage<OrderItem> motor_items;  // `list_price` ≤ 0 = look up
  OrderItem g_options[2][22];       // with `g_option_count[2]`
  Int g_option_count[2] = {};
  OrderItem accessory_items[3][25];
  Int accessory_item_count[3] = {};
  OrderItem part_items[2][15];  // nobody fills it
  Int part_item_count[2] = {};
  OrderItem document_items[3][100];
  Int document_item_count[3] = {};
  Int price_sums[2][5][4] = {};  // unit × class × (list, sales, net, cost)
  PriceTotal price_totals[3][4];
  Text<4> option_code_item;  // "0405"
};
static_assert(std::is_trivially_copyable_v<OrderInput>);

extern OrderInput order_input;

}  // namespace records
