/*
 * Recognises packaged units from their compressor and exchangers, looks up their data and writes
 * them into the XML document; a second group covers the choice of plate models. Everything passes
 * through global records: define_unit() fills the component definitions, identify_package()
 * derives kind and name, find_package_data() adds the weight and write_package_details() queues
 * the lines. The calls are made in this order, as the later ones build on what the earlier ones
 * left.
 */
#include "exchanger/catalogue/packages.h"

#include <gtest/gtest.h>

#include "exchanger/catalogue/plate_models.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "records/xml_queue_state.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

// Splits the compressor name by position: "KRD108S" gives "KRD", "108" and "S". "GZA110" gives an
// empty length letter, since substr may start right at the end; a name shorter than six characters
// would throw. The reset has to come first, because the fields filled here are records too.
void define_unit(std::string_view compressor, std::string_view evaporator, std::string_view model,
                 std::string_view condenser) {
  records::reset_records();
  forget_run_state();
  records::poller_state.data_path = DATA_FOLDER "/";
  auto& definitions = records::component_definitions;
  definitions.compressor.high.family_code = compressor.substr(0, 3);
  definitions.compressor.high.model_number = compressor.substr(3, 3);
  definitions.compressor.high.length_letter = compressor.substr(6);
  definitions.exchanger.evaporator.type_code = evaporator;
  definitions.exchanger.evaporator.model = model;
  definitions.exchanger.condenser.type_code = condenser;
}

TEST(Packages, UnitsAreRecognised) {
  struct Case {
    const char* about;
    std::string_view compressor, evaporator, model, condenser;
    Int kind;
    std::string_view name;
    bool standard;
    Real weight;
  };
  // A weight of 0 stands for no package data, and find_package_data() must then return 1. A unit
  // can be recognised and still have none: with plates other than the usual ones KRD116S keeps
  // kind 5 and its name but is not standard.
  constexpr Case cases[] = {
      {"plates given", "KRD108S", "EGLP", "SW315", "CGLP", 4, "GLC_100 KRD108S", true, 3200},
      {"other plates than usual", "KRD116S", "EGLP", "SW480", "CGLP", 5, "GLC_150 KRD116S", false, 0},
      {"plates to be chosen", "NRV233L", "EGLP", "SW####", "CGLP", 5, "GLC_150 NRV233L", true, 8800},
      {"shell-and-tube package", "KRD110E", "EGC2", "412440", "CGC2", 8, "Glacorin KRD110E", true, 3800},
      {"its low-pressure form", "NRV151S", "EGC1", "412440", "CL", 13, "LP-Glacorin NRV151S", true, 4100},
      {"small plate chiller", "GZA110", "EMQP", "GX####", "CMQP", 9, "MEQT GZA110", true, 1100},
      {"exchangers of two packages", "KRD108S", "EGC1", "412440", "CGC2", 0, "", false, 0},
      {"no package", "KRD108S", "EFLA", "413040", "CSHA", 0, "", false, 0},
  };
  for (const Case& c : cases) {
    define_unit(c.compressor, c.evaporator, c.model, c.condenser);
    Status status = -1;
    identify_package(status);
    // A reference, so the weight written by find_package_data() further down is seen through it.
    const auto& plant = records::unit_results.plant;
    EXPECT_EQ(status, 0) << c.about;
    EXPECT_EQ(plant.unit_kind, c.kind) << c.about;
    EXPECT_EQ(plant.unit_name, c.name) << c.about;
    EXPECT_EQ(bool(records::exchanger_results.package_standard), c.standard) << c.about;
    find_package_data(status);
    EXPECT_EQ(status, c.weight > 0 ? 0 : 1) << c.about;
    EXPECT_EQ(plant.weight, c.weight) << c.about;
  }
}

TEST(Packages, MissingDataFileIsSaid) {
  define_unit("KRD108S", "EGLP", "SW315", "CGLP");
  // Must follow define_unit(), which sets the path to the real data folder.
  records::poller_state.data_path = "/nowhere/";
  Status status = -1;
  identify_package(status);
  EXPECT_EQ(status, 1);
  // The negative kind tells a failed search from a unit that is simply no package, which has kind
  // 0 and status 0.
  EXPECT_EQ(records::unit_results.plant.unit_kind, -4);
  EXPECT_TRUE(records::exchanger_results.package_failed);
}

TEST(Packages, DetailsGoIntoTheDocument) {
  define_unit("KRD108S", "EGLP", "SW315", "CGLP");
  Status status;
  identify_package(status);
  find_package_data(status);
  write_package_details();
  const auto& document = records::xml_queue_state;
  EXPECT_EQ(document.lines[0], "<package_details>");
  EXPECT_EQ(document.lines[1], "  <name>GLC_100 KRD108S</name>");
  EXPECT_EQ(document.lines[6], "  <evaporator>");
  // The type in the document is the plate model, not the type code "EGLP" from the definition.
  EXPECT_EQ(document.lines[8], "    <type>SW315</type>");
  EXPECT_EQ(document.lines[document.line_count - 1], "</package_details>");
}

TEST(PlateModels, DesignIsTakenOnce) {
  records::reset_records();
  forget_run_state();
  Text<6> model;
  choose_plate_family("EPHE", model);
  EXPECT_EQ(model, "SW####");
  // The family depends on the refrigerant: the same open model now turns from SW to GX. A complete
  // name such as "GX89" is left as it is.
  records::refrigerant_selection.code = 6;
  model = "SW???";
  choose_plate_family("EPHE", model);
  EXPECT_EQ(model, "GX####");
  model = "GX89";
  choose_plate_family("EPHE", model);
  EXPECT_EQ(model, "GX89");

  Status status = -1;
  // Nothing has been kept since the run state was cleared, so there is no design to take.
  choose_plate_model(PlateDesign::take, 1, model, status);
  EXPECT_EQ(status, 1);
  keep_plate_design(Position::evaporator, {true, "GX155", 80, {1, 2}, {40, 20}, {"H", "L"}});
  // Asking for the condenser (2) must fail without using up the design of the evaporator (1),
  // which is taken next.
  choose_plate_model(PlateDesign::take, 2, model, status);
  EXPECT_EQ(status, 1) << "the condenser has no design";
  choose_plate_model(PlateDesign::take, 1, model, status);
  EXPECT_EQ(status, 0);
  const auto& record = records::exchanger_data.position.evaporator;
  EXPECT_EQ(model, "GX155");
  // The second of the two channel numbers, {40, 20}, handed over with the design.
  EXPECT_EQ(record.channel_number[1], 20);
  EXPECT_EQ(record.selection_letter, records::PlateTask::rating);
  // After forgetting, the same request that just succeeded is refused.
  choose_plate_model(PlateDesign::forget, 1, model, status);
  choose_plate_model(PlateDesign::take, 1, model, status);
  EXPECT_EQ(status, 1);
}

}  // namespace
