/*
 * Writes the order held in the global order_input as nested sections of named fields. write()
 * fixes the sequence: header, payment, documents, then one section for each stage that has a unit.
 * section() pairs each opening with its closing, and text() keeps a value from passing for a
 * section mark. Prices are copied, apart from one sum, so they must be in order_input before the
 * call.
 */
#include "order/bill/order_block.h"

#include <string>

#include "base/date_time.h"
#include "base/grouped_number.h"
#include "base/trim.h"
#include "order/items/order_lines.h"
#include "order/items/ordered_unit.h"

namespace order {

namespace {

using records::order_input;

// References into the global record, so each call writes the order as it stands at that moment.
const auto& options = order_input.options;
const auto& addresses = order_input.addresses;

class BlockWriter {
 public:
  explicit BlockWriter(elements::ElementTarget target) : target_(target) {}

  void write() const {
    section("VURORUVI", [&] {
      write_header();
      section("payment", [&] { write_payment(); });
      write_documents();
      for (const Stage stage : records::both_stages) {
        // A stage whose code is zero or less has no unit and gets no section at all.
        if (options.unit_type_code[stage] <= 0) continue;
        section(label(stage) + "-Unit", [&] { write_unit(stage); });
      }
    });
  }

 private:
  static std::string label(Stage stage) { return stage == Stage::high ? "HP" : "LP"; }

  // The content runs between opening and closing, so a call of section() inside it gives a nested
  // section.
  template <class Content>
  void section(std::string_view name, Content write_content) const {
    elements::open_section(target_, name);
    write_content();
    elements::close_section(target_, name);
  }
  void text(std::string_view name, std::string_view value) const {
    // These two words mark the ends of a section. A reference entered as "*end*", padded or not,
    // is therefore written as an empty value.
    const bool marks_section = is_one_of(without_padding(value), {"*start*", "*end*"});
    elements::write_text(target_, name, marks_section ? "" : value);
  }
  void number(std::string_view name, Int value) const { text(name, std::to_string(value)); }
  void grouped(std::string_view name, Int value) const {
    text(name, base::without_leading(base::grouped_number(value, 50)));
  }

  // The parameter takes only arrays of exactly four lines, which must be in the order of the names
  // below; the loop has no other check.
  void write_address(const Text<60> (&lines)[4]) const {
    const Text<60>* line = lines;
    for (const char* name : {"company", "address", "city", "country"}) text(name, *line++);
  }

  /// QH1798
  void write_header() const {
    Text<10> date;
    Text<8> time;
    // One call fills both, so the date and the time belong to the same moment.
    base::write_date_and_time(date, time);
    section("order", [&] {
      text("number", options.order_number);
      text("preferred_delivery_date", options.preferred_delivery_date);
      text("pricelist_version", options.price_list_version);
      text("order_time", time);
      text("order_date", date);
      text("reference", options.reference);
      text("responsible", order_input.saved_prices.responsible);
      // The delivery address is written twice, here and in a section of its own.
      write_address(addresses.delivery);
    });
    section("purchaser", [&] {
      write_address(addresses.purchaser);
      text("telephone", addresses.purchaser_phone);
      text("fax", addresses.purchaser_fax);
      text("email", addresses.purchaser_email);
    });
    section("delivery", [&] { write_address(addresses.delivery); });
    section("enduser", [&] { write_address(addresses.end_user); });
  }

  void write_payment() const {
    text("pricelist_version", options.price_list_version);
    text("currency", options.currency);
    elements::write_real(target_, "currency_exchange_rate", order_input.currency_exchange_rate);
    elements::write_real(target_, "all_discount", order_input.general_discount);
    elements::write_integer(target_, "total_sales_price", order_input.total.sales);
    // A net total of 900 and a cost of 100 are written as 1000.
    elements::write_integer(target_, "total_cost", order_input.total.net + order_input.total.cost);
    elements::write_real(target_, "motor_discount", order_input.motor_discount);
    for (const Stage stage : records::both_stages) {
      const Int sales = order_input.units[stage].one_unit.sales;
      // A stage without a positive sales price is left out. For the others "unit_cost" carries
      // that sales price, not the cost.
      if (sales <= 0) continue;
      section(label(stage) + "_Cust", [&] {
        number("unit_number", options.unit_number[stage]);
        elements::write_integer(target_, "unit_cost", sales);
      });
    }
  }

  /// Clients rely on it: each kind of line has its own prices in the three places.
  void write_prices(const records::OrderLine& line, Stage stage, LineKind kind) const {
    // The unit line of the high stage is written without grouping, and its list price fills two
    // places. That of the low stage takes the common way below.
    if (kind == LineKind::unit && stage == Stage::high) {
      number("cost-price", line.cost_price);
      number("net-price", line.list_price);
      return number("list-price", line.list_price);
    }
    // With amounts.sales of 80 and a list_price of 100, an accessory gets a net price of 100 and a
    // list price of 80; a document or a low-stage unit line gets 80 and 100.
    const bool swapped = kind == LineKind::accessory;
    grouped("cost-price", line.amounts.cost);
    grouped("net-price", swapped ? line.list_price : line.amounts.sales);
    grouped("list-price", swapped ? line.amounts.sales : line.list_price);
  }

  void write_lines(std::string_view name, Stage stage, LineKind kind) const {
    section(name, [&] {
      // Numbering starts at 1 in each section. An empty list would still leave an empty section,
      // so the callers for documents and accessories ask first.
      Int row = 0;
      for (const auto& line : lines_of(stage, kind)) {
        section(kind == LineKind::document ? "document-line" : "line", [&] {
          number("line-no", ++row);
          text("code_number", line.code_number);
          number("quantity", line.quantity);
          write_prices(line, stage, kind);
          // Only the first 50 characters are written; a shorter text stays whole.
          text("Destination", line.text.view().substr(0, 50));
        });
      }
    });
  }

  /// QH1792
  void write_documents() const {
    // Documents are taken from the highest stage alone, and their section stands beside those of
    // the units, not inside one.
    const Stage stage = records::highest_stage();
    if (!lines_of(stage, LineKind::document).empty()) write_lines("Documents", stage, LineKind::document);
  }

  /// QH1795
  void write_unit(Stage stage) const {
    // Written even when there are no lines, unlike the accessories.
    write_lines("Unit-Line", stage, LineKind::unit);
    if (!lines_of(stage, LineKind::accessory).empty()) write_lines("Accs-Line", stage, LineKind::accessory);
    section("Motor", [&] { write_motor(stage); });
  }

  /// QH1793
  void write_motor(Stage stage) const {
    const records::OrderItem& motor = order_input.units[stage].motor;
    text("maker", motor.maker);
    text("motor-id", motor.code_number);
    number("power-kW", motor.power_kw);
    text("isolating-clas", motor.isolation_class);
    number("number-poles", motor.poles);
    number("shaft-length", motor.shaft_length);
    number("shaft-diameter", motor.shaft_diameter);
    text("voltage-Hz", motor.voltage);
    text("construction", motor.construction);
    text("iec", motor.iec);
    number("rpm", motor.rpm);
    // The drive letter comes from the exchanger data, not from the order. With any other drive the
    // section ends here, so a reader finds belt fields for belt drives only.
    if (records::exchanger_data.motor[stage].drive_letter != records::transmission::belt) return;
    const records::BeltDrive& belt = order_input.units[stage].belt_drive;
    number("compressor-rpm", belt.compressor_rpm);
    number("compressor-pulley-size", belt.compressor_pulley);
    number("motor-pully-size", belt.motor_pulley);
    number("belt-lenght", belt.belt_length);
    number("number-of-belts", belt.belt_count);
  }

  elements::ElementTarget target_;
};

}  // namespace

void write_order_block(elements::ElementTarget target) {
  BlockWriter(target).write();
}

}  // namespace order
