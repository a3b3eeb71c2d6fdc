/*
 * Sends orders through a real server and checks the code numbers, motors, prices and refusals that
 * come back. The helpers at the top build jobs from nested elements and pick values out of answers
 * by tag name, without a real XML parser. A test starts a server first and then calls order(),
 * which hands over one job and waits for its results. Jobs are either sample files with pieces of
 * text replaced or are put together from element() and section(). Since one server mostly serves a
 * whole table of cases, the tests also show that nothing of one order stays behind for the next.
 */
#include <cmath>
#include <tuple>

#include "models/type_codes.h"
#include "order/items/item_files.h"
#include "tests/file_texts.h"
#include "tests/poller/server_process.h"

// Orders from the job to the answer, through a real server.

namespace {

/// The texts between all `<name>` and `</name>`.
std::vector<std::string> all(const std::string& text, const std::string& name) {
  // The search goes on right behind an opening tag, not behind the closing one, so elements of the
  // same name inside each other are all found. From "<a>1</a><a>2</a>" the name a gives 1 and 2. A
  // missing closing tag makes the value run to the end of the text.
  std::vector<std::string> found;
  const std::string opening = "<" + name + ">";
  for (auto at = text.find(opening); at != text.npos; at = text.find(opening, at)) {
    at += opening.size();
    found.emplace_back(without_padding(text.substr(at, text.find("</" + name + ">", at) - at)));
  }
  return found;
}

// Puts the values in one line with a blank between them, in the order of the text. A missing
// element gives an empty string, which is how the tests ask whether there was a compute_error.
std::string joined(const std::string& text, const std::string& name) {
  std::string line;
  for (const auto& value : all(text, name)) line += (line.empty() ? "" : " ") + value;
  return line;
}

// Reads "133,572" as 133572. A missing element counts as 0, decimals are cut off, and of several
// values only the first is read, because stol stops at the blank between them. Text that does not
// start with a number makes stol throw.
long number(const std::string& text, const std::string& name) {
  std::string digits = joined(text, name);
  std::erase(digits, ',');
  return digits.empty() ? 0 : std::stol(digits);
}

std::string element(const std::string& name, const std::string& value) {
  return "<" + name + ">" + value + "</" + name + ">\n";
}
// The opening tag gets a line of its own, so section("a", element("b", "1")) gives <a>, <b>1</b>
// and </a> on three lines.
std::string section(const std::string& name, const std::string& lines) {
  return element(name, "\n" + lines);
}
// Makes a tec-selection with a single item: its number in unit_number and the chosen text in
// tec-selection-data.
std::string header_item(int item, const std::string& text) {
  return section("tec-selection", section("tec-item", element("unit_number", std::to_string(item)) +
                                                          element("tec-selection-data", text)));
}

// Holds two sample orders that the tests vary, one for a screw and one for a piston compressor. It
// starts no server, because the tests need different ones; order() times out unless a test has
// called start().
class Orders : public ServerTest {
 protected:
  const std::string screw = example("screw_unit_order"), piston = example("reciprocating_unit_order");
  const fs::path price_file = root / "C/NRVPrices/Price.txt";

  /// The results of the answer, or the whole answer to a job that was refused.
  std::string order(const std::string& job) {
    // Every order uses the name JOB, so the answer to the one before must go first, or is_answered
    // would be true at once.
    fs::remove(work / "JOB_OUT.XML");
    add_job("JOB", job);
    // Waiting for the work file to disappear as well means that the server is through with this
    // job before the next one takes the same name. A timeout is reported, and the test goes on
    // with whatever answer there is.
    EXPECT_TRUE(wait_until([&] { return is_answered("JOB") && !fs::exists(work / "JOB_WRK.XML"); })) << logs();
    // Only the part in DRAV1_OUTPUT is returned, since the answer repeats the job, whose own
    // elements would be counted along with the results.
    const std::string results = joined(answer("JOB"), "DRAV1_OUTPUT");
    return results.empty() ? answer("JOB") : results;
  }

  /// Without discounts and in DKK the list prices of the lines and the motors are the totals.
  static void expect_sums(const std::string& answer) {
    // Adds up the order a second time from its lines and compares the sum with the unit costs and
    // the total in the answer. Callers must have made sure that the order was priced, as the total
    // has to be above 0.
    long total = 0;
    for (const std::string unit : {"HP", "LP"}) {
      const std::string lines = joined(answer, unit + "-Unit"), customer = joined(answer, unit + "_Cust");
      if (lines.empty()) continue;
      long sum = 0;
      for (const auto& line : all(lines, "line")) {
        const std::string code = joined(line, "code_number");
        // Exactly the codes with these endings have no price. A line without a price under another
        // code points to a gap in the catalogue.
        const bool is_free = code.ends_with("G001") || code.ends_with("E902") || code.ends_with("F900");
        EXPECT_EQ(number(line, "list-price") == 0, is_free) << code;
        sum += number(line, "list-price");
      }
      // number() cuts decimals off, so the motors of 5.5, 7.5 and 18.5 kW arrive as 5, 7 and 18
      // and get their half back here.
      const double power =
          number(lines, "power-kW") + (std::set{5L, 7L, 18L}.contains(number(lines, "power-kW")) ? 0.5 : 0);
      // Both sides must agree: a unit without motor power has a line for a drive, such as
      // KRD108XR-B090/AC, or one with X-O10, and a unit with a motor has neither.
      EXPECT_EQ(power == 0, lines.find("XR-") != lines.npos || lines.find("X-O10") != lines.npos)
          << "a motor or a drive";
      // The motor's price follows from its power and is rounded to hundreds. For 55 kW, 2.5 *
      // 55^0.9 is about 92.1, which gives 9200. Without a motor the power is 0 and adds nothing.
      EXPECT_EQ(number(customer, "unit_cost"), sum + 100 * std::lround(2.5 * std::pow(power, 0.9)));
      total += number(customer, "unit_number") * number(customer, "unit_cost");
    }
    // Documents belong to the high stage if there is one, otherwise to the low stage, and are
    // charged once for each unit of that stage.
    const std::string highest = answer.find("<HP_Cust>") != answer.npos ? "HP_Cust" : "LP_Cust";
    for (const auto& line : all(answer, "document-line")) {
      total += number(joined(answer, highest), "unit_number") * number(line, "net-price");
    }
    EXPECT_GT(total, 0);
    EXPECT_EQ(number(answer, "total_sales_price"), total);
  }
};

}  // namespace

TEST_F(Orders, have_their_lines_and_amounts) {
  // Both texts repeat lines of the piston sample with their blanks and line ends, so a change to
  // the sample's layout has to be made here too.
  const std::string belt = "<drive_mode>B</drive_mode>\n    <speed>1000</speed>\n    <motor_capacity>0";
  const std::string head = "<order_number>B-1002</order_number>\n";
  // The codes are compared as one line, so their order counts as well. In the three piston cases
  // the total is the unit cost and 800 for documents: 133572 + 800 = 134372.
  const struct {
    const char* about;
    std::string job, codes, motor;
    long unit_cost, total, total_cost;
    std::size_t price_records;
  } cases[] = {
      {"screw, EUR with discounts", screw,
       "NRVXX-G201 NRVXX-G200 NRV163X-U111 NRV163X-U115 NRV163X-S105 NRV163X-E108 NRV163X-F105 NRV163X-C101 "
       "NRV163X-M102 NRV163X-G003 NRV163X-L102",
       "MOT1-0110-2P23", 23121, 23217, 16456, 12},
      {"belt drive", piston,
       "KRDXX-G201 KRDXX-G200 KRD108S-A121 KRD108S-B210 KRD108X-D101 KRD108X-B101 KRD108X-B102 KRD108X-C102 "
       "KRD108X-B103 KRD108X-B104 KRD108X-B105 KRD108X-G001",
       "MOT3-0055-4P55", 133572, 134372, 86422, 13},
      {"converter", replaced(piston, belt, "<drive>R</drive>\n<motor_capacity>90"),
       "KRDXX-G201 KRDXX-G200 KRD108S-A121 KRD108SR-B210 KRD108XR-B090/AC KRD108X-G001", "", 142432, 143232, 93101, 6},
      {"bare block", replaced(piston, head, head + element("block_only", "TRUE")), "KRDXX-G201 KRDXX-G200 KRD108S-A121",
       "", 105400, 106200, 68510, 1},
  };
  start();
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    const std::string answer = order(c.job);
    EXPECT_EQ(joined(answer, "compute_error"), "");
    EXPECT_EQ(joined(answer, "code_number"), c.codes);
    EXPECT_EQ(joined(answer, "motor-id"), c.motor);
    EXPECT_EQ(number(answer, "unit_cost"), c.unit_cost);
    EXPECT_EQ(number(answer, "total_sales_price"), c.total);
    EXPECT_EQ(number(answer, "total_cost"), c.total_cost);
    // A record in the price file is 28 bytes long, line end included, so its size gives the number
    // of records.
    EXPECT_EQ(text_of(price_file).size(), 28 * c.price_records);
  }
  // The last case, the bare block, has left its one record and nothing else: the file is written
  // anew for each order, not added to.
  EXPECT_EQ(text_of(price_file), " 1  KRD108S-A121          \r\n");

  const std::string belt_driven = order(piston);
  EXPECT_EQ(number(belt_driven, "compressor-rpm"), 1000);
  EXPECT_EQ(number(belt_driven, "number-of-belts"), 6);
  // The two values are put together, so DKK alone also says that the company is empty. The screw's
  // order has other values there.
  EXPECT_EQ(joined(belt_driven, "currency") + joined(joined(belt_driven, "purchaser"), "company"), "DKK")
      << "nothing of the screw's order is left";
  const std::string two = order(replaced(piston, "<length>S</length>\n", "<length>S</length>\n<number>2</number>\n"));
  // The documents are doubled too: 2 * (133572 + 800).
  EXPECT_EQ(number(two, "total_sales_price"), 2 * 134372);
  // Model 163 of the sample is refused when two are ordered, as the next test shows, so a smaller
  // one at -10 degrees serves here.
  const std::string small_screw = replaced(replaced(screw, ">163<", ">128<"), ">-30<", ">-10<");
  const long one = number(order(small_screw), "total_sales_price");
  const std::string two_screws = replaced(small_screw, "<drive>M", element("number", "2") + "<drive>M");
  // Without this check two refused orders would pass the next one, as 2 * 0 is 0.
  EXPECT_GT(one, 0);
  EXPECT_EQ(number(order(two_screws), "total_sales_price"), 2 * one) << "each has its own separator";
  // With 0 in place of the rate of 745 the order is priced in DKK and not refused.
  const std::string no_rate = order(replaced(screw, ">745<", ">0<"));
  EXPECT_EQ(joined(no_rate, "currency"), "DKK");
  // The end tag of the order data may be missing; the total stays the same as in the first case.
  EXPECT_EQ(joined(order(replaced(screw, "</order_data>\n", "")), "total_sales_price"), "23217");
}

// Each job here must be refused for the reason given beside it. The reason has to follow "order: "
// directly, but it may be only the beginning of the message. The number of units matters as well:
// two screws of model 163 fail at first in the selection, and with a common oil cooler on the
// number of coolers.
TEST_F(Orders, that_cannot_be_priced_say_why_and_have_no_amounts) {
  const std::string package = text_of(SOURCE_FOLDER "/tests/order/jobs/chiller_package.xml");
  // Two compound compressors on one interstage cooler, for which there is no code number.
  const std::string shared_cooler = replaced(replaced(replaced(piston, ">KRD<", ">TKRD<"), ">-10<", ">-40<"),
                                             "<drive_mode>B</drive_mode>\n    <speed>1000</speed>\n",
                                             element("interstage_cooling_system", "C") + element("number", "2"));
  const std::string subcooler =
      section("liquid_subcooler",
              element("name", "XSUB") + element("type", "161260") +
                  section("cold_side", element("inlet_temperature", "15") + element("outlet_temperature", "20")));
  const std::string separator = "<oil_separator_control>3<", head = "<high_stage>\n";
  // Model 109 M with a converter, needed for the case in which the economizer is there but none is
  // selected.
  const std::string small_screw =
      replaced(replaced(replaced(screw, ">163<", ">109<"), "length>H<", "length>M<"), "<drive>M<", "<drive>R<");
  const std::string two_screws = replaced(screw, "<drive>M</drive>\n", "<drive>M</drive>\n" + element("number", "2"));
  const struct {
    std::string job;
    const char* reason;
  } cases[] = {
      {replaced(piston, "<order_data>\n", subcooler + "<order_data>\n"), "Not supported by VurorUvi"},
      {replaced(piston, "<motor_capacity>", element("load", "50") + "<motor_capacity>"),
       "High stage unit below 100% load"},
      {replaced(piston, separator, "<oil_separator_control>4<"), "Cooling selection error"},
      {replaced(piston, "<name>", element("stage", "L") + "<name>"), "Some parts are not supported by VurorUvi"},
      {replaced(replaced(screw, "Approval class 3", "Standard"), head,
                "<low_stage>\n" + header_item(13, "Approval class 2") + "</low_stage>\n" + head),
       "Some parts are not supported by VurorUvi"},
      {replaced(screw, "<drive>M<", element("motor_defined", "0") + "<drive>R<"), "No motor selected"},
      {two_screws, "Selection error - please return to DRAV1"},
      {replaced(two_screws, "<drive>M<", element("common_oilcooler", "TRUE") + "<drive>M<"),
       "Number of Oil coolers not equal to number of compressors"},
      {package, "Unit not supported by VurorUvi"},
      {replaced(screw, ">745<", ">745,38<"), "Error in data import"},
      {replaced(screw, ">10</general", ">150</general"), "Error in data import"},
      {replaced(screw, ">10</general", ">-1e9</general"), "Data error"},
      {replaced(screw, "Approval class 3", "Approval class 15"), "Data error, No approval"},
      {replaced(screw, "<high_stage>\n", "<high_stage>\n" + header_item(7, "Gauge")), "Selection error"},
      {replaced(screw, "<grid-No>2<", "<grid-No>25<"), "Some parts are not supported by VurorUvi"},
      {replaced(screw, "<drive>", element("oil_cooler_select", "0") + "<drive>"), "Error - No Oil Cooler selected"},
      {replaced(small_screw, "economizer_select>1<", "economizer_select>0<"), "No economizer selected"},
      {replaced(screw, ">35<", ">60<"), "DRAV1 Warning"},
      {replaced(screw, "<motor_cap", element("motor_voltage", "690") + "<motor_cap"), "Selected motor not found"},
      {replaced(piston, "selection>3<", "selection>4<"), "Cooling selection error"},
      {replaced(piston, "selection>3<", "selection>3.0<"), "Cooling selection error"},
      {shared_cooler,
       "Number of int. coolers not equal to number of compressors order: Please return to Drav1 order: Data error"},
  };
  start();
  for (const auto& c : cases) {
    const std::string answer = order(c.job);
    EXPECT_NE(joined(answer, "compute_error").find(std::string("order: ") + c.reason), std::string::npos)
        << c.reason << ": " << joined(answer, "compute_error");
    // The joined text is "0" only if the total is there as 0 and the unit cost is missing, or the
    // other way round.
    EXPECT_EQ(joined(answer, "total_sales_price") + joined(answer, "unit_cost"), "0") << c.reason;
    // The file is checked after each case. As no order in this test is priced, it must not appear
    // at all.
    EXPECT_FALSE(fs::exists(price_file));
  }
}

// Front ends fill in every field.
TEST_F(Orders, are_not_refused_for_a_choice_that_none_of_their_lines_depends_on) {
  const auto model = [](const char* name, const char* type, const char* length) {
    return element("name", name) + element("type", type) + element("length", length);
  };
  // One header item for a stage, the high stage unless another is named.
  const auto chosen = [](int item, const char* text, const char* stage = "high_stage") {
    return section(stage, header_item(item, text));
  };
  const std::string converter = element("drive", "R"),
                    no_separator =
                        section("high_stage", section("unit-specification", element("oil_separator_control", "0")));
  // The compressor and the order go into both jobs of a case, the choice into the second only. Two
  // cases need something in the order: the bare block, and the item chosen for both stages, where
  // the low stage has it first.
  const struct {
    const char* about;
    std::string compressor, choice;
    std::string order = "";
  } cases[] = {
      {"a converter has a panel", model("KRD", "108", "S") + converter, chosen(7, "No control")},
      {"also that of a screw", model("NRV", "163", "H") + converter, chosen(7, "Sensors")},
      {"so has a heat pump", model("GZE", "104", "S"), chosen(7, "No control")},
      {"one volume ratio", model("NRV", "128", "H") + element("drive", "M"), chosen(14, "Manuel Vi")},
      {"one oil separator", model("KRD", "104", "S"), no_separator},
      {"a bare block has none", model("KRD", "108", "S"), no_separator,
       section("order", element("block_only", "TRUE"))},
      {"nothing chosen for no unit", model("KRD", "108", "S"),
       section("low_stage", section("unit-specification",
                                    element("oil_separator_control", "0") + element("top_cooling_selection", "0"))) +
           chosen(7, "NA", "low_stage") + chosen(13, "0", "low_stage")},
      {"a word for no number", model("KRD", "108", "S"),
       section("high_stage", section("unit-specification", element("top_cooling_selection", "NA")) +
                                 section("documents", section("doc-grid", element("grid-select", "NA"))))},
      {"a screw has no such variant", model("NRV", "128", "H") + element("drive", "M"),
       section("high_stage", section("unit-specification", element("top_cooling_selection", "3.0")))},
      {"an item with its name alone", model("KRD", "108", "S"),
       section("high_stage", section("tec-selection", section("tec-item", element("unit_number", "13") +
                                                                              element("unit-name", "Approval"))))},
      {"the same chosen twice", model("KRD", "108", "S"), chosen(13, "Approval class 3", "low_stage"),
       chosen(13, "Approval class 3")},
  };
  start();
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    // Wraps order data into a complete job with the compressor of the case. A motor capacity of 0
    // leaves the choice of the motor to the server.
    const auto job = [&](const std::string& data) {
      return section("DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") +
                                        element("refrigerant_designation", "R717") +
                                        section("compressor", c.compressor + element("motor_capacity", "0")) +
                                        section("order_data", data));
    };
    // Both orders go out under the same file name, which works because the first is finished
    // before the second is made. The codes without the choice are the measure for those with it.
    const std::string usual = order(job(c.order)), answer = order(job(c.order + c.choice));
    EXPECT_EQ(joined(answer, "compute_error"), "");
    EXPECT_EQ(joined(answer, "code_number"), joined(usual, "code_number"));
    // Two refused orders would have the same codes, namely none, so the price has to be checked
    // too.
    EXPECT_GT(number(answer, "total_sales_price"), 0);
  }
}

TEST_F(Orders, at_part_load_have_a_motor_for_full_load) {
  const std::string block = section("order", element("block_only", "TRUE"));
  // An empty capacity leaves the element out and brings in the default motor, while 0 has one
  // chosen. Model 116 shows the difference that the load makes: with 0 it is refused at 50 percent
  // but gets a motor of 200 kW at 90 percent. An empty motor means a refusal unless the case
  // brings an order of its own.
  const struct {
    const char *about, *size, *capacity, *load, *stage, *motor;
    std::string order = "";
  } cases[] = {
      {"the default does", "104", "", "33", "H", "MOT1-0090-4P23"},
      {"the default is too small", "116", "", "33", "H", ""},
      {"chosen for the load", "116", "0", "50", "H", ""},
      {"chosen for the load, and does", "116", "0", "90", "H", "MOT1-0200-4P23"},
      {"the job knows better", "116", "90", "33", "L", "MOT1-0090-4P23"},
      {"a bare block has none", "116", "", "33", "H", "", block},
  };
  start();
  for (const auto& c : cases) {
    const std::string motor = *c.capacity ? element("motor_capacity", c.capacity) : "";
    const std::string compressor = motor + element("load", c.load) + element("stage", c.stage) +
                                   element("name", "KRD") + element("type", c.size) + element("length", "S") +
                                   element("evaporating_temperature", "0") + element("condensing_temperature", "35");
    const std::string answer = order(section(
        "DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") + element("refrigerant_designation", "R717") +
                           section("compressor", compressor) + section("order_data", c.order)));
    // A bare block is priced though it has no motor, so an empty motor alone does not mean that
    // the order was refused.
    const bool is_priced = *c.motor || !c.order.empty();
    EXPECT_EQ(joined(answer, "motor-id"), c.motor) << c.about;
    EXPECT_EQ(joined(answer, "compute_error"), is_priced ? "" : "order: High stage unit below 100% load") << c.about;
  }
}

// With more gas from the low stage the temperature between the stages rises, and with it the power of both.
TEST_F(Orders, of_two_stages_at_part_load_have_motors_for_full_load) {
  const auto model = [](const char* name, const char* type, const char* length) {
    return element("name", name) + element("type", type) + element("length", length);
  };
  // Goes with the high stage of the last case only, where the stages have different model
  // families.
  const std::string cascade = element("interstage_cooling_system", "A") + element("interstage_cooler_approach", "5") +
                              element("cascade-comp-model", "2") + element("cascade-condside-refrig", "71");
  // Either motors or reason is filled, never both. The load applies to the low stage, but the
  // refusal may name the high stage, as in the second case: there the low stage has a given motor
  // of 45 kW, and the high stage is the one that falls short.
  const struct {
    std::string high, low;
    const char *evaporating, *load, *low_capacity, *motors, *reason;
  } cases[] = {
      {model("KRD", "104", "S"), model("KRD", "116", "S"), "-40", "90", "0", "MOT1-0045-4P23 MOT1-0045-4P23", ""},
      {model("KRD", "104", "S"), model("KRD", "116", "S"), "-40", "80", "45", "", "High stage unit below 100% load"},
      {model("KRD", "106", "L"), model("KRD", "112", "L"), "-35", "97", "0", "", "Low stage unit below 100% load"},
      {model("KRD", "108", "S") + cascade, model("GZA", "28", ""), "-45", "90", "0", "",
       "Low stage unit below 100% load"},
  };
  // Every case gets the same cooling choices for its low stage.
  const std::string cooling = section(
      "low_stage",
      section("unit-specification", element("top_cooling_selection", "3") + element("oil_cooling_selection", "3")));
  start();
  for (const auto& c : cases) {
    SCOPED_TRACE(c.high + c.low);
    const std::string high = element("stage", "H") + c.high + element("condensing_temperature", "30") +
                             element("motor_capacity", "0"),
                      low = element("stage", "L") + c.low + element("evaporating_temperature", c.evaporating) +
                            element("load", c.load) + element("motor_capacity", c.low_capacity);
    const std::string answer = order(section(
        "DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") + element("refrigerant_designation", "R717") +
                           section("compressor", high) + section("compressor", low) + section("order_data", cooling)));
    EXPECT_EQ(joined(answer, "compute_error"), *c.reason ? std::string("order: ") + c.reason : "");
    EXPECT_EQ(number(answer, "total_sales_price") > 0, *c.motors != '\0');
    // For a refused order motors is empty and would be found in any text, so those cases rest on
    // the two checks above.
    EXPECT_NE(joined(answer, "motor-id").find(c.motors), std::string::npos) << joined(answer, "motor-id");
  }
}

TEST_F(Orders, are_refused_when_the_catalogue_is_missing_or_cut_off) {
  const fs::path data = fs::current_path() / "data", catalogue = data / "orderdata";
  fs::remove_all(data);
  // Without the recursive option only the files directly in the folder are copied. The subfolder
  // orderdata is put together below, anew for each damaged file.
  fs::copy(DATA_FOLDER, data);
  // DPATH points the server at the copy, so the real data stay whole. The same server meets all
  // six states of the catalogue.
  start({"DPATH=" + data.string()});
  for (const auto damaged : {order::item_file, order::index_file, order::motor_file}) {
    fs::remove_all(catalogue);
    fs::create_directory(catalogue);
    for (const auto& file : fs::directory_iterator(DATA_FOLDER "/orderdata")) {
      // The other files are only linked. The damaged one must not be, because the shortened text
      // written below would go through the link into the real catalogue.
      if (file.path().filename() != damaged) fs::create_symlink(file, catalogue / file.path().filename());
    }
    // The missing file comes first, as the second round puts a shortened one of at most 20,000
    // bytes in its place.
    for (const bool missing : {true, false}) {
      if (!missing)
        write_file(catalogue / damaged, text_of(fs::path(DATA_FOLDER "/orderdata") / damaged).substr(0, 20000));
      const std::string answer = order(screw);
      EXPECT_NE(joined(answer, "compute_error"), "") << damaged << missing;
      EXPECT_EQ(number(answer, "total_sales_price"), 0) << damaged << missing;
    }
  }
}

TEST_F(Orders, have_their_documents_though_the_full_disk_took_some_of_the_list) {
  start();
  const std::string codes = joined(order(screw), "code_number");
  // The first order has left this list in the server's own folder, and the second one finds it
  // there.
  const fs::path list = root / "C/WORK/POLLER_001/indoc.dat";
  std::string records = text_of(list);
  // The file keeps its full length, so its size does not tell that the records are gone. It has to
  // be longer than 100 bytes for this to work.
  std::fill(records.begin() + 100, records.end(), '\0');  // all but the header
  write_file(list, records);
  EXPECT_EQ(joined(order(screw), "code_number"), codes);
}

TEST_F(Orders, of_servers_side_by_side_do_not_mix) {
  const std::string jobs[] = {screw, piston};
  std::string codes[2], prices[2];
  // A single server first gives the codes and price files to compare with. It is stopped so that
  // the two below start on equal terms.
  const pid_t alone = start();
  for (const int kind : {0, 1}) {
    codes[kind] = joined(order(jobs[kind]), "code_number");
    prices[kind] = text_of(price_file);
  }
  stop(alone);

  // A server takes its jobs one after the other, so there are enough of them to keep both busy.
  constexpr int count = 120;
  const auto name = [](int i) { return "ORDER" + std::to_string(i); };
  start();
  start();
  // With only one server ready it could take many of the jobs before the other is there, and
  // little would run side by side.
  ASSERT_TRUE(wait_until([&] { return numbers_in_use().starts_with("01_02"); })) << numbers_in_use();
  // Even numbers are orders for the screw, odd ones for the piston compressor, so different orders
  // are likely to run at the same time.
  for (int i = 0; i < count; ++i) add_job(name(i), jobs[i % 2]);
  std::set<std::string> seen;
  ASSERT_TRUE(wait_until([&] {
    // Each round of waiting also takes a look at the price file that both servers write. A mixed
    // or half-written file is caught if it is there at that moment.
    seen.insert(text_of(price_file));
    // More than 120 answers are needed because JOB_OUT.XML from the reference orders is still in
    // the folder: 120 + 1 = 121.
    return files(work, "_OUT.XML").size() > count && files(work, "_WRK.XML").empty();
  })) << logs();
  for (const auto& text : seen) EXPECT_TRUE(text == prices[0] || text == prices[1]) << "no whole order: " << text;
  for (int i = 0; i < count; ++i) {
    const std::string results = joined(answer(name(i)), "DRAV1_OUTPUT");
    EXPECT_EQ(joined(results, "code_number"), codes[i % 2]) << i;
    // These are the totals that the two samples have when a server works alone.
    EXPECT_EQ(number(results, "total_sales_price"), i % 2 == 0 ? 23217 : 134372) << i;
  }
  // Nothing but the finished file may be left, so a helper file beside it would show here.
  EXPECT_EQ(files(price_file.parent_path(), ""), std::set<std::string>{"Price.txt"});
}

// Goes through every model of the program's table with its usual conditions and then with each
// variation. An order must either be priced with sums that add up, or be refused for a reason that
// lies in the job and not in a gap between code and catalogue.
TEST_F(Orders, of_every_model_are_priced_whole_or_refused_for_a_reason_of_the_job) {
  struct Variation {
    std::string compressor = "", unit = "", refrigerant = "R717", stage = "H";
  };
  // Each entry changes the usual job in one respect or a few that belong together. All of them
  // make 28 variations, so a model takes up to 29 orders.
  std::vector<Variation> variations = {{.refrigerant = "R22"}, {.stage = "L"}, {element("motor_defined", "0")}};
  // Adds one variation for each value; the elements in with go along with every one of them.
  const auto vary = [&](const char* name, std::initializer_list<const char*> values, const std::string& with = "") {
    for (const char* value : values) variations.push_back({element(name, value) + with});
  };
  vary("evaporating_temperature", {"-20", "3"});
  vary("condensing_temperature", {"24"}, element("evaporating_temperature", "-25"));
  vary("drive", {"F", "R"});
  vary("drive_mode", {"B"});
  vary("line_cycle", {"60"});
  vary("motor_pole_number", {"2", "6"});
  vary("motor_voltage", {"380", "6000"});
  vary("oil_cooling_mode", {"1", "3"});
  vary("economizer_mode", {"1", "2"}, element("economizer_select", "1") + element("economizer_approach", "5"));
  // Takes up the entry added last, economizer mode 2, and repeats it with R22. It has to stay
  // directly behind the economizer line.
  variations.push_back({variations.back().compressor, "", "R22"});
  vary("interstage_cooling_system", {"C", "I"}, element("interstage_cooler_number", "1"));
  for (const char* control : {"Sensors", "Gauge", "Tellix II-R", "No control"})
    variations.push_back({"", header_item(7, control)});
  variations.push_back({"", header_item(14, "Manuel Vi")});
  for (const char* choice : {"2", "3"}) {
    variations.push_back({"", section("unit-specification", element("oil_separator_control", choice) +
                                                                element("oil_cooling_selection", choice) +
                                                                element("top_cooling_selection", choice))});
  }
  const auto job_of = [](std::string_view family, std::string_view model, const Variation& v) {
    // Splits a model behind its digits: 108S becomes type 108 and length S. For 24 nothing is
    // found, and min turns npos into the full size, so the length is empty.
    const auto digits = std::min(model.find_first_not_of("0123456789"), model.size());
    // Low stages and compound compressors evaporate at -35 degrees, the others at -10. Low stages
    // condense at -10 degrees, the others at 35.
    const bool low = v.stage == "L", compound = family.starts_with('T');
    const bool converter = model.starts_with("109") || model.starts_with("133") || model.starts_with("159");
    // The elements of the variation come last in the compressor, behind the usual value of the
    // same element where there is one.
    return section("DRAV1_INPUT",
                   element("computation_mode", "DRAV1_COMPUTATION") +
                       element("refrigerant_designation", v.refrigerant) +
                       section("compressor", element("stage", v.stage) + element("name", std::string(family)) +
                                                 element("type", std::string(model.substr(0, digits))) +
                                                 element("length", std::string(model.substr(digits))) +
                                                 element("drive", converter         ? "R"
                                                                  : family == "NRV" ? "M"
                                                                                    : "") +
                                                 element("evaporating_temperature", low || compound ? "-35" : "-10") +
                                                 element("condensing_temperature", low ? "-10" : "35") +
                                                 element("motor_capacity", "0") + element("oil_cooling_mode", "2") +
                                                 v.compressor) +
                       section("order_data", section(low ? "low_stage" : "high_stage", v.unit)));
  };

  start();
  std::set<std::string> priced_models;
  // Returns an empty string for a priced order, otherwise the reasons for the refusal. A job
  // refused as input has no order results, so it leaves before the checks on amounts.
  const auto try_order = [&](const std::string& job) {
    SCOPED_TRACE(job);
    const std::string answer = order(job), reasons = joined(answer, "compute_error");
    if (answer.find("input_error") != answer.npos) return std::string("input refused");
    if (reasons.empty()) expect_sums(answer);
    // Either there are reasons or there is a total; an order with both or with neither is wrong.
    EXPECT_EQ(reasons.empty(), number(answer, "total_sales_price") != 0);
    // These say that code and catalogue have drifted apart.
    for (const char* drift : {"Lines error", "Not defined error", "Version not included", "Selected motor not",
                              "Error - Selected Oil Cooler NOT"}) {
      EXPECT_EQ(reasons.find(drift), reasons.npos) << reasons;
    }
    return reasons;
  };
  for (const models::ModelRow& row : models::model_rows()) {
    models::for_each_word(row.models, [&](std::string_view model) {
      const std::string usual = try_order(job_of(row.family_code, model, {}));
      // Leaves only the function for this model, so the loop goes on with the next one. Variations
      // of an unsupported model would cost time and tell nothing.
      if (usual.find("Not supported by") != usual.npos) return;
      for (const Variation& variation : variations) {
        // Only priced variations are noted, not the usual job. A single one is enough for a model.
        if (!try_order(job_of(row.family_code, model, variation)).empty()) continue;
        priced_models.insert(std::string(row.family_code) + " " + std::string(model));
      }
    });
  }
  // If every order were refused for some good reason, the checks above would still pass. These
  // models must therefore be priced at least once.
  for (const char* model :
       {"NRV 110L", "NRV 128H", "NRV 163H",  "NRV 109M",  "NRV 109L", "NRV 133T", "NRV 133M", "NRV 133N",
        "NRV 133L", "NRV 159M", "NRV 159L",  "KRD 104S",  "KRD 112L", "KRD 116E", "VLN 24",   "VLN 38",
        "TVLN 28",  "TVLN 38",  "TKRD 108S", "TKRD 116E", "GZA 26",   "GZE 106S", "NRV 120S", "NRV 120M",
        "NRV 151L", "NRV 193S", "NRV 233E",  "NRV 283L",  "NRV 283X", "NRV 355S"}) {
    EXPECT_TRUE(priced_models.contains(model)) << model;
  }
}

TEST_F(Orders, of_screws_with_a_converter_are_priced_at_every_volume_ratio) {
  start();
  // Only the evaporating temperature changes, and with it the pressure ratio. The codes do not
  // follow it in a simple row: 5 and -10 degrees both lead to U102, with U202 at -5 between them.
  for (const auto& [evaporating, condensing, code] :
       {std::tuple{"5", "35", "U102"}, {"-5", "35", "U202"}, {"-10", "35", "U102"}, {"-30", "35", "U201"}}) {
    const std::string compressor = element("name", "NRV") + element("type", "109") + element("length", "M") +
                                   element("drive", "R") + element("evaporating_temperature", evaporating) +
                                   element("condensing_temperature", condensing) + element("oil_cooling_mode", "2") +
                                   element("motor_capacity", "0");
    const std::string answer = order(section(
        "DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") + element("refrigerant_designation", "R717") +
                           section("compressor", compressor) + section("order_data", "")));
    EXPECT_EQ(joined(answer, "compute_error"), "");
    EXPECT_NE(joined(answer, "code_number").find(std::string("NRV109X-") + code), std::string::npos)
        << evaporating << joined(answer, "code_number") << joined(answer, "vol_ratio");
  }
}

TEST_F(Orders, of_two_stages_price_both_units) {
  start();
  const std::string low = section(
      "compressor", element("stage", "L") + element("name", "KRD") + element("type", "116") + element("length", "S") +
                        element("evaporating_temperature", "-35") + element("condensing_temperature", "-10"));
  const std::string accessory =
      section("accessories", section("acc-grid", element("grid-No", "1") + element("grid-select", "1")));
  // An accessory for the low stage, which must turn up as KRD116X-L101 among the lines of that
  // unit and not only somewhere in the answer.
  const std::string job = replaced(replaced(piston, "<order_data>\n", low + "<order_data>\n"), "</order_data>",
                                   section("low_stage", accessory) + "</order_data>");
  // Taking out the belt drive and its speed leaves the high stage with its usual drive.
  const std::string answer = order(replaced(job, "<drive_mode>B</drive_mode>\n    <speed>1000</speed>\n", ""));
  ASSERT_EQ(joined(answer, "compute_error"), "") << answer;
  EXPECT_NE(joined(answer, "LP-Unit").find("KRD116X-L101"), std::string::npos);
  expect_sums(answer);
}

TEST_F(Orders, of_the_second_brand_have_their_oil_cooling_from_the_least_to_the_greatest_duty) {
  // Several rows differ in one respect only. Model 151 S at the same temperatures changes from
  // E153 to E116 when the oil cooling mode goes from 2 to 3, and 355 S leads to E123 in mode 3 but
  // to J101 in mode 1 with oil 354.
  const struct {
    const char *stage, *size, *length, *evaporating, *condensing, *mode, *oil, *code;
  } cases[] = {
      {"L", "120", "M", "-35", "-10", "2", "351", "NRV120X-E153"},
      {"L", "151", "S", "-35", "-10", "2", "351", "NRV151X-E153"},
      {"L", "151", "S", "-35", "-10", "3", "351", "NRV151X-E116"},
      {"H", "283", "L", "-30", "40", "3", "351", "NRV283X-E125"},
      {"H", "355", "S", "-10", "35", "3", "351", "NRV355X-E123"},
      {"H", "355", "S", "-10", "35", "1", "354", "NRV355X-J101"},
  };
  start();
  for (const auto& c : cases) {
    const std::string compressor =
        element("stage", c.stage) + element("name", "NRV") + element("type", c.size) + element("length", c.length) +
        element("drive", "M") + element("evaporating_temperature", c.evaporating) +
        element("condensing_temperature", c.condensing) + element("oil_cooling_mode", c.mode) +
        element("oil_number", c.oil) + element("motor_capacity", "90");
    const std::string answer = order(section(
        "DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") + element("refrigerant_designation", "R717") +
                           section("compressor", compressor) + section("order_data", "")));
    EXPECT_NE(joined(answer, "code_number").find(c.code), std::string::npos)
        << c.code << ": " << joined(answer, "code_number") << joined(answer, "COMPUTATION_COMMENT");
  }
}

TEST_F(Orders, of_the_second_brand_have_an_oil_pump_only_where_the_answer_asks_for_one) {
  // Both stages get the same model, 193 L, so that a difference between their lines comes from the
  // temperatures and not from the size.
  const auto compressor = [](const char* stage, const char* evaporating, const char* condensing, const char* number) {
    return section("compressor", element("stage", stage) + element("name", "NRV") + element("type", "193") +
                                     element("length", "L") + element("drive", "M") + element("number", number) +
                                     element("evaporating_temperature", evaporating) +
                                     element("condensing_temperature", condensing) + element("oil_cooling_mode", "2") +
                                     element("motor_capacity", "160"));
  };
  start();
  // One high stage works from -10 to 35 degrees and two low stages from -35 to -10.
  const std::string answer =
      order(section("DRAV1_INPUT", element("computation_mode", "DRAV1_COMPUTATION") +
                                       element("refrigerant_designation", "R717") + compressor("H", "-10", "35", "1") +
                                       compressor("L", "-35", "-10", "2") + section("order_data", "")));
  ASSERT_EQ(joined(answer, "compute_error"), "") << answer;
  EXPECT_NE(answer.find("the oil pump must run continuously"), answer.npos);
  EXPECT_NE(joined(answer, "LP-Unit").find("NRV193X-P102"), answer.npos) << "a booster has little pressure to feed oil";
  EXPECT_EQ(joined(answer, "HP-Unit").find("NRV193X-P102"), answer.npos);
  // With two low stages the sum also shows that their cost, the pump included, counts twice, while
  // the documents are charged for the one high stage.
  expect_sums(answer);
}
