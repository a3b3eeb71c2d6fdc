/*
 * Builds solved duties in memory, then checks the cards written from them against stored files,
 * and the channel model's results against known figures. A duty method of the fixture states both
 * streams and ends in the step that solves the duty, creates the runner and lays out the channels.
 * Only after that may a test write cards, tabulate properties or run the model, because the runner
 * is empty until then. The runner writes into the fixture's own result, where the tests read
 * plates and wall temperatures. Some tests also use files in the current folder and remove them
 * again.
 */
#include "hxplate/design/channel_model.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "hxplate/design/card_files.h"
#include "hxplate/design/plate_rules.h"
#include "hxplate/design/property_cards.h"
#include "hxplate/plates/plate_limits.h"
#include "hxplate/types/quiet_sink.h"
#include "platform/paths.h"
#include "tests/file_texts.h"
#include "tests/hxplate/fluids/catalogue_fluids.h"

namespace hxplate::test {
namespace {

namespace fs = std::filesystem;

// Texts are joined without a separator, so comparing the string with one message also shows that
// no other error was reported.
struct ErrorSink : QuietSink {
  void Error(std::int16_t, const char* text, const char*) override { errors += text; }
  std::string errors;
};

/// A solved duty on a given pack.
struct Pack {
  Pack() {
    // Both fields are set together. A test that wants another kind of calculation must change both
    // before it calls a duty method, since that method already solves the duty.
    context.calcTypeInput = context.calcType = calc_type::rating;
    // The streams are stated one value at a time, so solving waits for the explicit run in build.
    duty.SetAutoCalculate(false);
    duty.item = &item;
    item.fouling = 0.0001f;
    item.optionC = application::refrigeration;
  }

  void liquid(DutySide& side, int fluid_id, float in, float out, float percent = not_given) {
    side.SetPhaseCode(phase_code::all_liquid);
    bind(side, {{catalogue_fluid(fluid_id, percent, phase_code::all_liquid)}});
    side.SetInletTemperature(in);
    side.SetOutletTemperature(out);
  }

  // Here `in` and `out` are vapour qualities, not temperatures: 0 to 1, or a constant for an end
  // beyond saturation. The caller must still state a temperature or pressure that fixes the
  // saturation level.
  void refrigerant(DutySide& side, std::vector<ComponentEntry> components, float in, float out) {
    side.SetPhaseCode(phase_code::free);
    bind(side, std::move(components));
    side.SetInletQuality(in);
    side.SetOutletQuality(out);
  }

  // Call this last: it solves the duty from what has been stated so far. A failed solution is
  // reported with the sink's texts but does not stop the method, so later failures in the same
  // test may only be consequences.
  void build(const char* model, const char* hot_type, int hot_channels, const char* cold_type, int cold_channels) {
    EXPECT_EQ(duty.RunWithMessages(), 0) << sink.errors;
    ThLimitsFile plates;
    plates.Open(DATA_FOLDER "\\");
    item.selected.resize(1);
    item.selected[0].code = 1;
    item.selected[0].value = 0.0005f;
    runner.emplace(duty, item, 0, result, plates.FindName(model).value(), corrections);
    use_channel_types(*runner, {*runner->plate.ResolveSet(hot_type), *runner->plate.ResolveSet(cold_type)});
    // Each side gets one section with a single group, which is why tests can change the pack
    // through sections[0].groups[0].
    result.sides[hot].passes.sections[0] = {1, {{{hot_channels, hot_type}}}};
    result.sides[cold].passes.sections[0] = {1, {{{cold_channels, cold_type}}}};
  }

  // Only the glycol's flow is stated; the ammonia's follows from the heat. At 14.061 kg/s and 4 K,
  // 200 kW corresponds to a heat capacity of about 3556 J/(kg K).
  void flooded_evaporator() {
    duty.SetEvaporatorMode(EvaporatorMode::thermosiphon, false);
    liquid(hot_side, id::ethylene_glycol, -2, -6, 34);
    hot_side.SetMassFlow(14.061f);
    refrigerant(cold_side, {{catalogue_fluid(id::r717)}}, subcooled_quality, 0.5f);
    cold_side.SetInletStateTemperature(-10.1f);
    cold_side.SetOutletTemperature(-10);
    build("SW315", "HG", 41, "HW", 40);
  }

  // The state temperature of 90 is that of the entering gas, while the inlet temperature of 35 is
  // the one at which it condenses. The water's flow is left to follow from the heat.
  void condenser(int fluid_id = id::r717, float flow = 0.385f) {
    refrigerant(hot_side, {{catalogue_fluid(fluid_id)}}, superheated_quality, 0);
    hot_side.SetMassFlow(flow);
    hot_side.SetInletStateTemperature(90);
    hot_side.SetInletTemperature(35);
    liquid(cold_side, id::water, 25, 31);
    build("SW480", "HW", 25, "HG", 26);
  }

  // The outlet temperature is that of saturation, so with the default superheat the vapour leaves
  // at 2 + 5 = 7 °C.
  void dry_evaporator(int fluid_id = id::r134a, float superheat = 5) {
    duty.SetEvaporatorMode(EvaporatorMode::expansion, false);
    liquid(hot_side, id::water, 12, 7);
    hot_side.SetMassFlow(2.857f);
    refrigerant(cold_side, {{catalogue_fluid(fluid_id)}}, 0.25f, superheated_quality);
    cold_side.SetOutletTemperature(2);
    cold_side.SetOutletSuperheat(superheat);
    for (ItemSide& side : item.sides) side.biggestConnections = true;
    build("GX89", "H", 41, "H", 40);
  }

  // The ranges of one side are worked out from both streams, so the duty must have been solved
  // before the side's own are picked.
  PhysTable table(int side) {
    return FillPhysTable(*duty.sides[side].fluid, PropertyRanges(hot_side, cold_side, nullptr)[side]).value();
  }

  static void bind(DutySide& side, std::vector<ComponentEntry> components) {
    side.SetFluid(std::make_shared<SideFluid>(std::move(components)));
  }

  // The order of these members matters: the context takes the sink, the duty takes the context,
  // and the two references bind to sides inside the duty. The runner comes last, so it is
  // destroyed before the things it works on. A copied Pack would still refer to the first one's
  // sides, so pass it by reference.
  ErrorSink sink;
  CalcContext context{sink};
  Duty duty{context};
  DutySide &hot_side = duty.sides[hot], &cold_side = duty.sides[cold];
  Item item;
  ItemResult result;
  RefCorrFile corrections;
  std::optional<V7Runner> runner;
};

/// The same words, and numbers within `share` or their last digit.
void expect_same_card(const std::string& card, const std::string& wanted, double share) {
  // Words are split at white space, so column widths don't matter, and the line count at the end
  // catches added or lost lines. With a share of 1e-4, 0.25002 passes for 0.25, as the tolerance
  // is 0.000025. A wanted zero has no tolerance.
  std::istringstream got(card), expected(wanted);
  for (std::string a, b; expected >> b;) {
    ASSERT_TRUE(got >> a) << card;
    if (a == b) continue;
    ASSERT_NEAR(std::stod(a), std::stod(b), std::abs(std::stod(b)) * share) << card;
  }
  EXPECT_EQ(std::ranges::count(card, '\n'), std::ranges::count(wanted, '\n'));
}

/// The values of one record of a card.
std::vector<double> record(const std::string& card, int number) {
  // The search needs a line end before the number, so the card's first line can't be found, and a
  // missing record makes substr throw. Reading goes on until a word that is not a number. The
  // record number itself is values[0], so the first field is values[1].
  std::istringstream line(card.substr(card.find("\n" + std::to_string(number) + " ")));
  std::vector<double> values;
  for (double value; line >> value;) values.push_back(value);
  return values;
}

TEST(Cards, AreThoseThatTheChannelModelIsTestedWith) {
  struct Case {
    const char* folder;
    void (*make)(Pack&);
    bool hot_rows_are_ours;
  };
  // The glycol's card holds handbook values in place of those of our correlations.
  const Case cases[] = {{"flooded-ammonia-evaporator", [](Pack& pack) { pack.flooded_evaporator(); }, false},
                        {"ammonia-condenser-with-desuperheating", [](Pack& pack) { pack.condenser(); }, true},
                        {"dry-expansion-r134a-evaporator", [](Pack& pack) { pack.dry_evaporator(); }, true}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.folder);
    Pack pack;
    c.make(pack);
    const std::string folder = SOURCE_FOLDER "/tests/hxcore/cards/" + std::string(c.folder);
    // A rating passes neither a side nor a plate limit. This card and GEO.DAT must match to the
    // character, whereas the cards compared below hold computed figures and get a tolerance.
    EXPECT_EQ(GlobalCard(*pack.runner, no_count, no_count), text_of(folder + "/GLOBAL.DAT"));
    expect_same_card(LocalCard(*pack.runner), text_of(folder + "/LOCAL.DAT"),
                     1e-4);  // five digits of the friction factor
    EXPECT_EQ(GeoCard(*pack.runner), text_of(folder + "/GEO.DAT"));
    if (c.hot_rows_are_ours) expect_same_card(FysCard(pack.table(hot)), text_of(folder + "/FYS1.DAT"), 5e-4);
    expect_same_card(FysCard(pack.table(cold)), text_of(folder + "/FYS2.DAT"), 5e-4);
  }
}

TEST(Cards, ASizingCarriesFrameLimitMarginAndTheFlowOfOneUnit) {
  Pack pack;
  // The pressure limit and the kind of calculation go in before the duty is solved; the margin and
  // the number of units are read when the card is written, so they can follow.
  pack.hot_side.SetAllowedPressureDrop(20e3);
  pack.context.calcTypeInput = pack.context.calcType = calc_type::design;
  pack.flooded_evaporator();
  pack.item.margin.Fix(0.01f);
  pack.runner->units = 2;
  const std::string card = GlobalCard(*pack.runner, hot, 398);
  // The 397 channels split into 199 here and 198 in record 4. The limit of 20e3 Pa appears as 20.
  EXPECT_EQ(record(card, 2), (std::vector<double>{2, 199, 20, -1, 0, 0})) << "398 plates have 397 channels";
  EXPECT_NEAR(record(card, 3)[1], 14.061 / 2, 0.001);
  EXPECT_EQ(record(card, 4)[1], 198);
  EXPECT_EQ(record(card, 5)[1], 0) << "the refrigerant's flow follows from the heat";
  // The fixed margin of 0.01 is 1 %, which would be written as a plain 1, so the card holds 1.001
  // instead.
  EXPECT_EQ(record(card, 6), (std::vector<double>{6, -1, 0.0001, 1, 1.001, 1, 1, 0})) << "a margin of 1 is a switch";
}

TEST(Cards, SaturationRowsStayApartAndBelowTheCriticalPoint) {
  Pack evaporator;
  // With 0.02 K of superheat, rows set by the duty's own temperatures would almost coincide and
  // give no usable slope; the table has to spread them.
  evaporator.dry_evaporator(id::r134a, 0.02f);
  const PhysTable barely_superheated = evaporator.table(cold);
  EXPECT_GT(barely_superheated.vapour[2].T - barely_superheated.vapour[0].T, 6);
  EXPECT_GT(barely_superheated.gas[2].T - barely_superheated.gas[0].T, 6);

  for (const int fluid_id : {id::r410a, id::r22}) {
    Pack condenser;
    condenser.condenser(fluid_id, 1.5f);
    const PhysTable table = condenser.table(hot);
    // Latent heat falls to zero at the critical point, so this bound shows that the top row stays
    // clear of it. R410A is the hard case, being critical at roughly 71 °C.
    EXPECT_GT(table.vapour[2].latentHeat, 50e3) << table.name;
    EXPECT_GT(table.vapour[2].T, 60) << table.name;
  }
}

TEST(Cards, AMixtureIsTabulatedFromItsDewPointDown) {
  const ComponentEntry r22{catalogue_fluid(id::r22), 1}, r134a{catalogue_fluid(id::r134a), 1};
  const ComponentEntry air{catalogue_fluid(id::air), 0.05f}, ammonia{catalogue_fluid(id::r717), 0.02f, Group::second};
  const std::vector<ComponentEntry> mixtures[] = {{r22, r134a}, {r134a, air}, {r22, r134a, ammonia}};
  const SideRanges ranges{
      .liquid{}, .saturation{10, 40, 70}, .gas{40, 55, 70}, .gasPressure = 10e5, .mixturePressure = 12e5};
  for (const auto& mixture : mixtures) {
    const SideFluid fluid(mixture);
    const PhysTable table = FillPhysTable(fluid, ranges).value();
    SCOPED_TRACE(FysCard(table));
    ASSERT_EQ(table.vapour.size(), 11);
    EXPECT_EQ(table.secondLiquid.size(), fluid.linkFlag ? 11 : 0);
    EXPECT_EQ(table.vapour[0].x, 1);
    EXPECT_NEAR(table.vapour[10].T, 10, 1e-3);
    // Without inert gas everything condenses, so row 9 is the bubble point with x = 0 and row 10
    // the subcooled end at 10 °C. With air some vapour remains to the end, and x stays above 0.
    EXPECT_EQ(table.vapour[9].x == 0, fluid.inertCount == 0) << "the bubble point stands before a subcooled end";
    EXPECT_EQ(given(table.boilingRange[0]), fluid.inertCount == 0);
    for (int i = 0; i < 11; ++i) {
      const PhysTable::VapourRow& row = table.vapour[i];
      EXPECT_TRUE(i == 0 || (row.T < table.vapour[i - 1].T && row.x <= table.vapour[i - 1].x));
      EXPECT_GT(row.latentHeat, 160e3);
      EXPECT_LT(row.latentHeat, fluid.linkFlag ? 1200e3 : 200e3) << "between those of the components";
      // The slope is in K/Pa, so the factor turns it into about 3 K per bar.
      EXPECT_NEAR(row.boilingSlope * 1e5, 3, 0.7);
      EXPECT_GE(row.heatRatio, 1);
      EXPECT_NEAR(table.liquid[i].density, 1200, 100);
    }
  }
}

TEST(ChannelModel, TheKeptRunIsReplayedWithItsOwnNodes) {
  Pack pack;
  pack.flooded_evaporator();
  V7Runner& runner = *pack.runner;
  ASSERT_EQ(hxplate::Run(runner), hxcore::status::ok);
  // This keeps the first run. It must come before the second one, which would otherwise leave
  // nothing to replay.
  CopyExternalData(runner);
  const float margin = runner.areaMargin, coldest_wall = pack.result.sides[hot].minWallTemperature;
  EXPECT_FALSE(fs::exists("GLOBAL.DAT"));

  // The larger pack makes the second run's margin clearly different, so the equalities after the
  // replay can't hold by accident.
  pack.result.sides[hot].passes.sections[0].groups[0].channels = 61;
  pack.result.sides[cold].passes.sections[0].groups[0].channels = 60;
  ASSERT_EQ(hxplate::Run(runner), hxcore::status::ok);
  EXPECT_GT(runner.areaMargin, margin + 0.1);

  ASSERT_EQ(ReplayStoredResults(runner), 0);
  EXPECT_EQ(runner.areaMargin, margin);
  EXPECT_EQ(pack.result.sides[hot].minWallTemperature, coldest_wall);
  // 41 + 40 channels need 82 plates, although the pack's groups now say 61 and 60.
  EXPECT_EQ(pack.result.plates, 82);
  EXPECT_NEAR(runner.totalArea, 25.27, 0.01);
  EXPECT_NEAR(margin, 0.45, 0.08);
  EXPECT_NEAR(runner.side[hot].pressureDrop, 32.9e3, 2e3);
  EXPECT_NEAR(runner.side[cold].pressureDrop, 3.33e3, 0.2e3);

  // The ammonia leaves where the glycol enters: there the wall is warmest, the flux and its coefficient highest.
  EXPECT_NEAR(runner.side[hot].wallTemperature[0], -5.85, 0.3);
  EXPECT_NEAR(runner.side[cold].wallTemperature[last_point], -8.21, 0.2);
  // Resistance and zone value are stored as reciprocals. The figures agree with each other: 17.8e3
  // / 10100 is 1.76 K, and a wall at -8.21 °C less that gives the ammonia's -10 °C.
  EXPECT_NEAR(1 / runner.side[cold].resistance[0], 10100, 400);
  EXPECT_NEAR(1 / runner.zoneValue[0], 17.8e3, 1e3);
}

TEST(ChannelModel, AMixtureCondensesALittleWorseThanItsComponents) {
  const auto margin = [](std::vector<ComponentEntry> components) {
    Pack pack;
    // Must be read before the components are moved away. The mixture's entries carry amounts of 1
    // and 1, so the pure fluid is given a flow of 2 to match.
    const bool pure = components.size() == 1;
    pack.refrigerant(pack.hot_side, std::move(components), 1, 0);
    if (pure) pack.hot_side.SetMassFlow(2);
    if (pure) pack.hot_side.SetInletTemperature(40);
    if (!pure) pack.hot_side.SetSaturationPressure(12.2e5f);  // its dew point is 40 °C too
    pack.liquid(pack.cold_side, id::water, 25, 31);
    pack.build("SW480", "HW", 25, "HG", 26);
    EXPECT_EQ(hxplate::Run(*pack.runner), hxcore::status::ok);
    EXPECT_NEAR(ResultsW4K()->heat_load * 1000, pack.duty.heatLoad.value, 0.02 * pack.duty.heatLoad.value);
    return pack.runner->areaMargin;
  };
  const float of_r134a = margin({{catalogue_fluid(id::r134a)}});
  const float of_mixture = margin({{catalogue_fluid(id::r134a), 1}, {catalogue_fluid(id::r22), 1}});
  EXPECT_LT(of_mixture, of_r134a);
  // Margins are compared as area ratios, since a margin itself may be near zero or negative. If
  // the pure fluid had 0.5, the mixture would need more than 0.6 * 1.5 - 1 = -0.1.
  EXPECT_GT(1 + of_mixture, 0.6 * (1 + of_r134a));
}

TEST(ChannelModel, ABlendWithAGlideEvaporates) {
  Pack pack;
  pack.dry_evaporator(id::r407c);
  ASSERT_EQ(hxplate::Run(*pack.runner), hxcore::status::ok);
  EXPECT_NEAR(ResultsW4K()->mass_flow[cold], pack.cold_side.massFlow.value, 0.03 * pack.cold_side.massFlow.value);
}

/// While it lives, the cards of every run are kept in the current folder.
class VerboseSwitch {
 public:
  VerboseSwitch() {
    fs::create_directories(settings_.parent_path());
    // The same key stands in two sections with opposite values, and with spaces round one equals
    // sign, so the runs keep cards only if the right section is read and the spaces are accepted.
    std::ofstream(settings_) << "[Other]\r\nVerboseV7=0\r\n[Calculation]\r\nVerboseV7 = 1\r\n";
  }
  ~VerboseSwitch() { fs::remove(settings_); }

 private:
  const fs::path settings_ = platform::host_path("C:\\WINDOWS\\V7.INI");
};

TEST(ChannelModel, ACardThatCannotBeKeptGivesNoResult) {
  const VerboseSwitch verbose;
  Pack pack;
  pack.dry_evaporator();
  fs::remove("FYS2.DAT");
  // A folder that isn't empty can be neither opened as a file nor deleted by a plain remove. Any
  // file of that name has to go first, or the folder could not be created.
  fs::create_directories("FYS2.DAT/in the way");
  EXPECT_EQ(hxplate::Run(*pack.runner), hxcore::status::unreadable_card);
  fs::remove_all("FYS2.DAT");
  EXPECT_EQ(pack.sink.errors, "Could not open FYS2.DAT");
  EXPECT_FALSE(given(pack.runner->areaMargin) || given(pack.result.plates));
}

TEST(ChannelModel, TheVerboseSwitchKeepsTheCardsOfEveryRun) {
  const VerboseSwitch verbose;
  Pack pack;
  pack.condenser();
  for (int run = 0; run < 3; ++run) EXPECT_EQ(hxplate::Run(*pack.runner), hxcore::status::ok);
  // remove returns true only if the file was there, so this checks and tidies up at once. Three
  // runs leave two numbered sets and the latest under its plain name, hence no .003.
  for (const char* name : {"GLOBAL.001", "GEO.002", "LOCAL.DAT"}) EXPECT_TRUE(fs::remove(name)) << name;
  EXPECT_FALSE(fs::exists("GLOBAL.003"));
}

}  // namespace
}  // namespace hxplate::test
