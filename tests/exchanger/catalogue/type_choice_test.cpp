/*
 * Checks into which selection list an exchanger type is sorted, and how long such lists live. The
 * tests write types straight into the global type index, then call list_replacement_types(), whose
 * first argument decides between building the lists from the index and reading those built before.
 * Built lists belong to the run state, not to the records, so the two resets have different
 * effects.
 */
#include "exchanger/catalogue/type_choice.h"

#include <gtest/gtest.h>

#include <vector>

#include "exchanger/run_state.h"
#include "records/exchanger_type_lists.h"
#include "records/instances.h"

using namespace exchanger;

namespace {

/// An index of one type of this class, asked for by its own name: the list tells where the type was put.
struct Case {
  const char* about;
  Int kind;
  const char *type, *class_code;
  Int list, count;
};
// Name, class code and requested kind decide together. Class 01111020 goes to list 2 as EFLA but
// to list 8 as EGC1, and XDSH stands in list 2 for subcoolers (kind 3) but in list 1 for
// desuperheaters (kind 4). A type that is not offered still gives list 1, so only the count of 0
// shows it.
constexpr Case cases[] = {
    {"plain dry evaporator", 1, "EDRH", "01122012", 1, 1},
    {"dry evaporator of the first set", 1, "EORF", "01121010", 8, 1},
    {"special evaporator", 1, "ESPF", "01122013", 8, 1},
    {"flooded evaporator", 1, "EFLA", "01111020", 2, 1},
    {"packaged flooded evaporator", 1, "EGC1", "01111020", 8, 1},
    {"cascade counts as evaporator", 1, "ECAS", "01351024", 5, 1},
    {"plate, flooded", 1, "EPHE", "02111015", 4, 1},
    {"plate-and-shell", 1, "EWKE", "04111026", 3, 1},
    {"vessel", 1, "ESEP", "08111000", 7, 1},
    {"marked type", 1, "EXX@", "11111020", 10, 1},
    {"character 12 sends it to the packages", 1, "EFLA", "011110200001", 8, 1},
    {"not offered", 1, "EISV", "28111000", 1, 0},
    {"a condenser is no evaporator", 1, "CSHA", "01231040", 1, 0},
    {"condenser", 2, "CSHA", "01231040", 1, 1},
    {"LP-Glacorin condenser", 2, "CL", "01231040", 8, 1},
    {"evaporative condenser", 2, "CEVA", "06231030", 6, 1},
    {"receiver vessel", 2, "CXXX", "08431040", 7, 1},
    {"cascade vessel counts as condenser", 2, "CXXX", "08451040", 1, 1},
    {"marked condenser", 2, "CXX@", "11231040", 9, 1},
    {"subcooler", 3, "XSUB", "01341000", 1, 1},
    {"another exchanger as subcooler", 3, "XDSH", "01341000", 2, 1},
    {"desuperheater", 4, "XDSH", "01341000", 1, 1},
    {"superheater", 6, "XSUP", "01341000", 1, 1},
    {"simple model only for superheaters", 4, "SIMU", "S", 1, 0},
    {"simple superheater", 5, "SIMU", "S", 2, 1},
    {"plates for two liquids", 3, "XPHE", "02301005", 2, 1},
    {"plate condenser is no subcooler", 3, "CPHE", "02231035", 1, 0},
};

TEST(TypeChoice, EachTypeStandsInItsList) {
  std::vector<Text<40>> names(3);
  for (const Case& c : cases) {
    records::reset_records();
    forget_run_state();
    records::exchanger_type_lists.type[0].name = c.type;
    records::exchanger_type_lists.type[0].class_code = c.class_code;
    // Neither start value is an expected result, so an output left unset fails the check.
    Int list = 0, count = -1;
    Status status = -1;
    list_replacement_types(true, c.kind, c.type, names, list, count, status);
    EXPECT_EQ(status, 0) << c.about;
    EXPECT_EQ(list, c.list) << c.about;
    EXPECT_EQ(count, c.count) << c.about;
    EXPECT_EQ(names[0], c.count ? c.type : "") << c.about;
  }
}

TEST(TypeChoice, ListsOutliveTheIndexUntilTheNextBuild) {
  records::reset_records();
  forget_run_state();
  auto& type = records::exchanger_type_lists.type;
  for (int i = 0; i < 3; ++i) {
    type[i].name = std::string_view(i == 0 ? "EFL1" : i == 1 ? "EFL2" : "EFL3");
    type[i].class_code = "01111020";
  }
  // Room for two names though three types match: the count reports the full list and must not be
  // cut to the space available.
  std::vector<Text<40>> names(2);
  Int list = 0, count = 0;
  Status status = -1;
  list_replacement_types(true, 1, "EFL2", names, list, count, status);
  EXPECT_EQ(count, 3);  // the whole list, though only two names fit
  EXPECT_EQ(names[1], "EFL2");

  // Empties the index only. Reading without a build still finds the three types, until
  // forget_run_state() drops the lists.
  records::reset_records();
  list_replacement_types(false, 1, "", names, list, count, status);
  EXPECT_EQ(count, 3);
  forget_run_state();
  list_replacement_types(false, 1, "", names, list, count, status);
  EXPECT_EQ(count, 0);
  // When nothing is built, the list number is an input; 11 lies beyond the lists and is refused.
  list = 11;
  list_replacement_types(false, 1, "", names, list, count, status);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(count, 0);

  // A marker: kind 7 is refused before the outputs are written, so this value must survive.
  count = 7;
  list_replacement_types(true, 7, "", names, list, count, status);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(count, 7);  // nothing is touched
}

}  // namespace
