// make_order_data ORDER_CODES FOLDER: writes the item file, its index and the motor file.

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "base/formatter.h"
#include "base/table_file.h"
#include "drives/motor_frames.h"
#include "drives/motors.h"
#include "models/type_codes.h"
#include "order/items/item_database.h"
#include "order/items/option_codes.h"
#include "order/piston/piston_equipment.h"
#include "order/screw/screw_drives.h"
#include "piston/rating/machines.h"
#include "screw/common/model_volumes.h"

namespace {

using order::option_code;
using records::OrderItem;

[[noreturn]] void fail(const std::string& why) {
  std::fprintf(stderr, "order_codes.txt: %s\n", why.c_str());
  std::exit(1);
}

struct Model {
  std::string family, size, variant;
};

/// The variants of the model's size, or the one that it names.
std::vector<Model> variants_of(const Model& model) {
  // A model that names its variant is returned as it stands, without a look at the rows.
  if (!model.variant.empty()) return {model};
  std::vector<Model> variants;
  for (const models::ModelRow& row : models::model_rows()) {
    if (row.family_code != model.family) continue;
    models::for_each_word(row.models, [&](std::string_view name) {
      // "355E" splits into size 355 and variant E. The min covers names of digits alone, where the
      // search gives npos and the variant has to be empty.
      const auto digits = std::min(name.find_first_not_of("0123456789"), name.size());
      if (name.substr(0, digits) == model.size)
        variants.push_back({model.family, model.size, std::string(name.substr(digits))});
    });
  }
  if (variants.empty()) fail("no such compressor: " + model.family + model.size);
  return variants;
}

/// dm³ a revolution
double swept_volume(const Model& model) {
  if (model.family != "NRV") return 1000 * piston::find_machine(model.size, model.variant).value().swept_volume(1);
  if (model.size + model.variant == "355X") return 1.25 * screw::swept_volume("355E");  // it has no rating
  // For converter sizes the volume is looked up by size alone, so their variants share one.
  return screw::swept_volume(order::is_converter_size(model.size) ? model.size : model.size + model.variant);
}

/// One item of a set.
struct Code {
  Model model;
  std::string option;
  // Stays 0 for codes without a motor.
  Int power = 0;  // kW of the motor in its price
};

std::vector<Code> list_codes(const Model& model, const std::string& codes) {
  std::vector<Code> list;
  if (codes == "drives") {
    for (const Int power : order::drive_powers(model.size)) list.push_back({model, option_code('R', power), power});
  } else if (codes == "converters") {
    for (const Int power : order::converter_powers) list.push_back({model, option_code('B', power) + "/AC", power});
  } else if (codes == "units") {
    Int place = 0;
    // `place` also counts the motors of other sizes, so a code number stays tied to the motor's
    // row in the table: the first row gives 101 and 201. A row inserted there renumbers all that
    // follow.
    for (const auto& motor : drives::small_screw_motors) {
      const Model built{model.family, model.size, std::string(motor.variant)};
      if (motor.size == model.size) list.push_back({built, option_code('U', 101 + place), motor.power});
      if (motor.size == model.size && !motor.odd_ports_only)
        list.push_back({built, option_code('U', 201 + place), motor.power});
      ++place;
    }
  } else if (codes == "plate_coolers") {
    for (Int cooler = 1; cooler <= 11; ++cooler) {
      // Cooler 1 gives 11 and 12, cooler 11 gives 111 and 112.
      for (const Int stage : {1, 2}) list.push_back({model, option_code('K', 10 * cooler + stage)});
    }
  } else if (codes.starts_with("variants:")) {
    for (const Model& variant : variants_of({model.family, model.size, ""})) {
      // S, L, E, M and X become 1 to 5. An empty variant is found at position 0 and so shares the
      // 1 with S.
      const auto digit = std::string_view("SLEMX").find(variant.variant) + 1;
      list.push_back({variant, codes.substr(codes.find(':') + 1) + std::to_string(digit)});
    }
  } else {
    // Takes the three digits after the letter and the last three characters, so a range such as
    // K001-K012 gives twelve codes and a lone K005 gives one.
    const Int first = std::stoi(codes.substr(1, 3)), last = std::stoi(codes.substr(codes.size() - 3));
    for (Int number = first; number <= last; ++number) list.push_back({model, option_code(codes[0], number)});
  }
  return list;
}

std::string key_of(std::string form, const Code& code) {
  const Model& model = code.model;
  // The L has to go first, because the next step replaces the P by which the form is recognised.
  // For NRV, 355 and E, "PL-" becomes "PE-" and then "NRV355E-"; an empty variant simply removes
  // the L.
  if (form.starts_with("PL")) form.replace(1, 1, model.variant);
  if (form.starts_with('P')) form.replace(0, 1, model.family + model.size);
  return form + code.option;
}

class Catalogue {
 public:
  explicit Catalogue(const base::Table& table) {
    // Rows take effect in the order of the table, so prices, shares and groups must stand above
    // the sets and documents that use them.
    for (const base::TableRow& row : table.rows) {
      const std::string name(row.text(1));
      if (row.kind() == "price") laws_[name] = {row.real(2), row.real(3)};
      if (row.kind() == "share") shares_[name] = row.real(2);
      if (row.kind() == "group") add_group(name, row);
      if (row.kind() == "set") add_set(row);
      if (row.kind() == "document") add_documents(row);
    }
    // Comes after the rows, because motors need the law "motor" and the shares.
    add_motors();
    if (!table.error().empty()) fail(table.error());
  }

  /// The index comes last: the build takes it for the sign that all is there.
  void write(const std::filesystem::path& folder) const {
    std::filesystem::create_directories(folder);
    // The first record is a head: it holds the number of the last record and the version in place
    // of a code. The first item therefore has number 2.
    std::vector<order::IndexRecord> index = {{Int(items_.size()) + 1, 0, version(), {}}};
    std::ofstream items(folder / order::item_file, std::ios::binary);
    for (const OrderItem& item : items_) {
      // The index already holds the head here, so the first item lands one record length into the
      // file and the place before it stays empty.
      items.seekp(std::streamoff(index.size()) * order::item_record_length);
      // Only the fields before reserved_238 are written; the seek to the next record leaves the
      // gap filled with zeros.
      items.write(reinterpret_cast<const char*>(&item), offsetof(OrderItem, reserved_238));
      index.push_back({Int(index.size()) + 1, 0, item.code_number, {}});
    }
    if (!items.flush()) fail("the item file is not written");
    // No seek follows the last item, so its record is brought to full length here.
    std::filesystem::resize_file(folder / order::item_file, index.size() * order::item_record_length);
    write_records(folder / order::motor_file, motors_);
    write_records(folder / order::index_file, index);
  }

 private:
  struct Law {
    double factor, exponent;
  };

  template <class Record>
  static void write_records(const std::filesystem::path& path, const std::vector<Record>& records) {
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(records.data()), std::streamsize(records.size() * sizeof(Record)));
    if (!file.flush()) fail(path.string() + " is not written");
  }

  /// Changes with every item, so that indexes of documents are made anew.
  std::string version() const {
    // An FNV-1a hash over the same bytes of each item that go into the file, so a changed price or
    // text is enough for another version.
    std::uint32_t sum = 2166136261u;
    for (const OrderItem& item : items_) {
      const std::span bytes(reinterpret_cast<const unsigned char*>(&item), offsetof(OrderItem, reserved_238));
      for (const unsigned char byte : bytes) sum = (sum ^ byte) * 16777619u;
    }
    char text[21];
    std::snprintf(text, sizeof text, "1.40-%08X", sum);
    return text;
  }

  Int price(const std::string& of, double size) const {
    const Law& law = laws_.at(of);
    // Rounds to whole hundreds: 1234 becomes 1200, and anything below 50 becomes 0. With a
    // positive exponent a size of 0 costs nothing, which suits codes without a motor.
    return 100 * Int(std::lround(law.factor * std::pow(size, law.exponent) / 100));
  }
  // Halves go up: 3 percent of 1250 is 37.5 and gives 38.
  static Int share(Int price, double percent) { return Int(std::floor(price * percent / 100 + 0.5)); }
  Int base_price(const Model& model) const {
    const std::string of = model.family != "NRV"                  ? "piston"
                           : order::is_converter_size(model.size) ? "small_screw"
                                                                  : "screw";
    const Int base = price(of, swept_volume(model));
    // Catches a law whose result rounds to 0, before shares of it turn into free items.
    if (base <= 0) fail("no price for " + model.family + model.size + model.variant);
    return base;
  }

  // Every item goes through here, so lengths and duplicates are checked for all of them. The
  // reference returned holds only until the next call, since the vector may then move its items.
  OrderItem& add(const std::string& key, Int list_price, Int sort_key, const std::string& text) {
    const std::size_t longest = key.ends_with("/AC") || key.starts_with("MOT") ? 20 : 15;
    if (key.size() > longest) fail("key too long: " + key);
    if (!keys_.insert(key).second) fail("key stands twice: " + key);
    OrderItem& item = items_.emplace_back();
    item.list_price = list_price;
    item.cost_price = share(list_price, shares_.at("cost"));
    item.net_price = share(list_price, shares_.at("net"));
    item.sort_key = sort_key;
    item.kind = order::item_kind::goods;
    item.code_number = key;
    item.description = text;
    return item;
  }

  std::vector<Model> models_of(std::string_view word) const {
    if (const auto group = groups_.find(std::string(word)); group != groups_.end()) return group->second;
    // "NRV/355/E" names one variant. "NRV/355" leaves the variant empty, which variants_of later
    // takes as all variants of the size.
    const auto slash = word.find('/'), second = std::min(word.find('/', slash + 1), word.size());
    if (slash == word.npos) fail("no such group: " + std::string(word));
    return {{std::string(word.substr(0, slash)), std::string(word.substr(slash + 1, second - slash - 1)),
             std::string(word.substr(std::min(second + 1, word.size())))}};
  }

  void add_group(const std::string& name, const base::TableRow& row) {
    std::vector<Model> all;
    for (int column = 2; column <= row.columns(); ++column) {
      // A column may name an earlier group, whose models are then copied in.
      for (const Model& model : models_of(row.text(column))) all.push_back(model);
    }
    groups_[name] = all;
  }

  void add_set(const base::TableRow& row) {
    const std::string form(row.text(3));
    for (const Model& model : models_of(row.text(2))) {
      auto variants = variants_of(model);
      // Without the variant in the key, all variants of a size would give the same key and add()
      // would refuse the second. The first one then also sets the price.
      if (!form.starts_with("PL")) variants.resize(1);
      for (const Model& variant : variants) add_codes(variant, form, row);
    }
  }

  void add_codes(const Model& model, const std::string& form, const base::TableRow& row) {
    const Int sort_key = row.integer(1);
    const std::string codes(row.text(4)), name(row.text(7)), text = model.family + " " + model.size + " " + name;
    const auto price_of = [&](const Code& code) {
      // A percentage of the compressor's price plus a number of motors: 5 percent of 20000 and one
      // motor at 3000 give 4000.
      return share(base_price(code.model), row.real(5)) + row.integer(6) * price("motor", code.power);
    };
    if (codes == "approvals") {
      const auto approvals = order::list_approval_codes();
      for (std::size_t i = 0; i < approvals.size(); ++i) {
        const Code code{model, approvals[i]};
        const bool costs = i != 0 && i + 1 != approvals.size();  // the last one is reserved, and so never offered
        add(key_of(form, code), costs ? price_of(code) : 0, sort_key,
            i == 0 ? "Standard" : name + " " + std::to_string(i + 1));
      }
    } else if (codes == "options") {
      // Some sizes share their options, with and without converter too.
      for (const auto& option : order::all_option_codes(model.family, model.size).b) {
        for (const bool converter : {false, true}) {
          const auto key = order::accessory_key(model.family, model.size, converter, option);
          // The first size to reach a shared key settles its price and text. Without this look,
          // add() would end the run at the next one.
          if (!keys_.contains(key)) add(key, price_of({model, option}), sort_key, text);
        }
      }
    } else {
      for (const Code& code : list_codes(model, codes)) add(key_of(form, code), price_of(code), sort_key, text);
    }
  }

  void add_documents(const base::TableRow& row) {
    for (const Model& model : groups_.at("all")) {
      const std::string key = model.family + "XX-" + std::string(row.text(1));
      // The key holds just the family, so the first model of each family makes the item and the
      // others are passed over.
      if (keys_.contains(key)) continue;
      const Int sort_key = row.integer(2);
      // A size of 1 makes the exponent irrelevant, so the price is the factor of the law, rounded
      // to hundreds.
      add(key, price("document", 1), sort_key, model.family + " " + std::string(row.text(3))).kind =
          sort_key == 0 ? order::item_kind::unlisted_document : order::item_kind::document;
    }
  }

  static std::set<Real> powers_of(std::initializer_list<drives::MotorTable> tables) {
    // A set, because a power listed in both tables would otherwise make the same motor twice.
    std::set<Real> all;
    for (const auto table : tables) {
      Real powers[50];
      drives::list_motor_powers(table, 23, std::span(powers));
      // The first 0 marks the end of the powers in the buffer.
      all.insert(std::begin(powers), std::ranges::find(powers, 0.0f));
    }
    return all;
  }

  void add_motors() {
    using enum drives::MotorTable;
    for (const Int maker : {1, 2, 3, order::high_voltage_maker}) {
      for (const Real power :
           maker == order::high_voltage_maker ? powers_of({high_voltage}) : powers_of({reciprocating, screw})) {
        for (const Int poles : {2, 4, 6, 8}) {
          for (const Int enclosure : {23, 55}) add_motor(maker, power, poles, enclosure);
        }
      }
    }
  }

  /// One item, and a motor record for each supply and mounting that it comes with.
  void add_motor(Int maker, Real power, Int poles, Int enclosure) {
    constexpr Int speeds[] = {2960, 1460, 970, 730};  // rpm at 50 Hz
    const bool high_voltage = maker == order::high_voltage_maker;
    const std::string name(order::motor_makers[high_voltage ? 0 : maker - 1]);
    // Maker 1 with 75 kW, 4 poles and enclosure 55 gives MOT1-0075-4P55. The fraction of the power
    // is dropped, so two powers with the same whole number would collide in add().
    const auto key = base::format_line("('MOT',I1,'-',I4.4,'-',I1,'P',I2)", {maker, Int(power), poles, enclosure});
    OrderItem& item = add(key, price("motor", power), 0, name + " motor");
    item.power_kw = Int(power);
    item.poles = poles;
    // 2, 4, 6 and 8 poles pick the places 0 to 3.
    item.rpm = speeds[poles / 2 - 1];
    // Grows with the cube root of the torque, in steps of 5: 75 kW at 1460 rpm give 3.6 · 4.22 =
    // 15.2, rounded to 15, and so 75.
    item.shaft_diameter = 5 * Int(std::lround(3.6 * std::cbrt(power * 1460.0 / item.rpm)));
    item.shaft_length = 2 * item.shaft_diameter;
    item.isolation_class = "F";
    item.iec = drives::motor_frame_size(' ', name, 50, poles, enclosure, power).view();
    item.maker = name;

    order::MotorRecord motor;
    // The number that write() gives this item in the index: the head takes 1, and the item just
    // added is the last one. It must be read before another item is added.
    motor.item = Int(items_.size()) + 1;
    motor.power = Int(power);
    motor.poles = poles;
    motor.code_number = key;
    motor.enclosure = "IP" + std::to_string(enclosure);
    motor.maker = name;
    // One record is refilled for each combination. A motor of 4 poles for the usual supplies makes
    // 4 · 3 = 12 records, one of 6 poles only 4, because the flange mountings end at 4 poles.
    models::for_each_word(high_voltage ? "6kV/50" : "380/50 400/50 380/60 440/60", [&](std::string_view supply) {
      motor.supply = supply;
      for (const std::string_view mounting : {"", "B5", "B35"}) {
        motor.mounting = mounting;
        if (mounting.empty() || poles <= 4) motors_.push_back(motor);
      }
    });
  }

  std::map<std::string, Law> laws_;
  std::map<std::string, double> shares_;
  std::map<std::string, std::vector<Model>> groups_;
  std::set<std::string> keys_;
  // The order fixes the record numbers that motors_ refers to, so items may be appended but not
  // sorted or removed.
  std::vector<OrderItem> items_;
  std::vector<order::MotorRecord> motors_;
};

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) fail("usage: make_order_data ORDER_CODES FOLDER");
  // The catalogue is complete before the first file is opened, so an error in the table leaves the
  // files of an earlier run as they were.
  Catalogue(base::read_table(arguments[1])).write(arguments[2]);
}
