/*
 * Tests the check of one named exchanger, the lists of plate models and the set-up that loads a
 * unit's exchangers, on the fixture's own copy of the data base. A test writes a type and model
 * into the entry of a position in the shared records and then calls the library, which finds the
 * refrigerant there too. The answers come back the same way: loaded geometry, the check's message
 * line and the message slots of the set-up.
 */
#include "olderdata/exchanger_check.h"

#include "exchanger/catalogue/type_tables.h"
#include "olderdata/plate_model_lists.h"
#include "records/message_register.h"
#include "tests/olderdata/data_base_fixture.h"

using namespace olderdata;
using exchanger::Position;
using records::exchanger_results;
namespace medium = records::medium;

namespace {

class LibraryExchangerCheck : public DataBaseTest {
 protected:
  // The entry is emptied first, so that nothing an earlier check filled in, such as the
  // construction, can pass for a result of the next one. The return value is the shared entry
  // itself, because set_up_exchangers takes no argument and finds its exchangers there.
  static records::ExchangerEntry& name(Position position, std::string_view type, std::string_view model) {
    auto& entry = exchanger::entry_of(position) = {};
    entry.type_code = type;
    entry.model = model;
    return entry;
  }
};

TEST_F(LibraryExchangerCheck, AcceptsOrSaysWhyNot) {
  using enum Position;
  using namespace check_status;
  // The refrigerant can decide alone: GX65 passes with R22 and is refused with R717. The open
  // model SW#### passes as EGLP, with a note in the message line, but is unknown as EPHE. An empty
  // type is accepted without a message.
  const struct {
    Position position;
    const char *type, *model;
    Int refrigerant;
    Status status;
    const char* reason;
  } cases[] = {
      {evaporator, "EFLA", "513040", medium::r717, 0, ""},
      {interstage_cooler, "ECAS", "513020", medium::r717, 0, ""},
      {low_oil_cooler, "", "", medium::r717, 0, ""},
      {evaporator, "EPHE", "SW315", medium::r717, 0, ""},
      {subcooler, "PHE", "GX65", medium::r22, 0, ""},
      {condenser, "CWKE", "5", medium::r717, 0, ""},
      {evaporator, "EGLP", "SW####", medium::r717, 0, "will be selected"},
      {evaporator, "EPHE", "SW####", medium::r717, unknown_type, "unknown"},
      {evaporator, "EFLA", "999999", medium::r717, unknown_type, "unknown"},
      {condenser, "CDXE", "SW315", medium::r717, unknown_type, "unknown"},
      {evaporator, "CSHA", "513640", medium::r717, wrong_kind, "purpose"},
      {evaporator, "EFLH", "513040", medium::r717, wrong_refrigerant, "refrigerant"},
      {evaporator, "EPHE", "GX65", medium::r717, wrong_refrigerant, "refrigerant"},
      {evaporator, "EDRH", "413040", medium::r744, wrong_refrigerant, "refrigerant"},
      {low_oil_cooler, "XOCS", "212440", medium::r717, not_defined, "not fully defined"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.type) + c.model);
    records::refrigerant_selection.code = c.refrigerant;
    auto& entry = name(c.position, c.type, c.model);
    EXPECT_EQ(check_exchanger(c.position, entry), c.status);
    const std::string line = exchanger_results.message_line.str();
    EXPECT_TRUE(*c.reason ? line.find(c.reason) != std::string::npos : line.empty()) << line;
    if (c.status == 0 && *c.type) {
      EXPECT_NE(entry.construction, records::Construction::none);
    }
  }

  // The first case accepted this same exchanger; with the index gone the answer is not_defined
  // instead. The files must be forgotten as well, or the check could still answer from what was
  // read before.
  std::filesystem::remove("EXCHDATA.II0");
  exchanger::forget_geometry_files();
  EXPECT_EQ(check_exchanger(evaporator, name(evaporator, "EFLA", "513040")), not_defined);
}

TEST_F(LibraryExchangerCheck, PlateListsCompleteNamesOrOfferTheirOwn) {
  Text<4> type = "PHE";
  Text<6> model = "NONE";
  // NONE names no model, so the list holds the whole plate catalogue, and the type passed in is
  // completed from PHE to CPHE for the condenser.
  EXPECT_EQ(list_plate_models(type, model, Kind::condenser, Position::condenser).candidates.size(),
            exchanger::plate_models.size());
  EXPECT_EQ(type, "CPHE");
  const auto types = list_plate_models(type, model, Kind::evaporator, Position::evaporator);
  ASSERT_EQ(types.candidates.size(), 2u);
  EXPECT_EQ(types.candidates[1].name, "EDXE");
  EXPECT_TRUE(records::class_marks(types.candidates[1].class_code).is_dry_expansion());

  type = "EWKE", model = first_model;
  EXPECT_EQ(list_plate_and_shell_models(type, model, Kind::evaporator, Position::evaporator).found, Found::definition);
  EXPECT_EQ(model, "2");
  model = "4";
  EXPECT_EQ(list_plate_and_shell_models(type, model, Kind::evaporator, Position::evaporator).candidates.size(), 5u);
  EXPECT_EQ(list_plate_models(type, model, Kind::any, Position::low_economizer).status, lookup_status::no_position);
}

TEST_F(LibraryExchangerCheck, TheSetUpLoadsAUnitsExchangersAndTakesOutTheUnusable) {
  records::poller_state.data_path = DATA_FOLDER "/";  // with the refrigerants' files
  records::refrigerant_selection.code = medium::r717;
  name(Position::evaporator, "EFLA", "513040");
  name(Position::condenser, "CSHA", "513640");
  name(Position::subcooler, "XSUB", "999999");
  name(Position::high_superheater, "SIMU", "");
  // Any value but zero will do: the zero expected below must then come from the set-up, which
  // clears the superheat of a flooded evaporator.
  records::unit_equipment.evaporator.superheat = 5;
  set_up_exchangers();

  EXPECT_NEAR(exchanger_results.geometry[0].transfer_area, 50.25, 0.01);
  EXPECT_NEAR(exchanger_results.geometry[1].transfer_area, 81.63, 0.01);
  EXPECT_EQ(records::unit_equipment.evaporator.superheat, 0) << "flooded";
  EXPECT_TRUE(exchanger::has_exchanger(Position::high_superheater));
  EXPECT_FALSE(exchanger::has_exchanger(Position::subcooler));
  EXPECT_EQ(records::slot_record(records::message_slot::subcooler).free_text[0],
            "ERROR - Invalid or unknown exchanger type !");
}

TEST_F(LibraryExchangerCheck, TheSetUpKeepsABlendWithGlideOutOfAFloodedEvaporator) {
  records::poller_state.data_path = DATA_FOLDER "/";
  records::refrigerant_selection.code = medium::r407n;
  name(Position::evaporator, "EFLH", "513040");
  set_up_exchangers();
  EXPECT_FALSE(exchanger::has_exchanger(Position::evaporator));
  EXPECT_EQ(records::slot_record(records::message_slot::evaporator).free_text[0],
            "ERROR - chosen exchanger cannot be used for this refrigerant !");
}

}  // namespace
