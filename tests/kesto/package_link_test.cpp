/*
 * Rates sample packages with rate_package() and holds the results against fixed figures, against
 * one another and against a heat balance. A test takes an input from the samples, changes a field
 * or two and sends it through rated(); what the output does not carry it reads from last_rating().
 * That record belongs to the latest rating, so heat_in() and imbalance() must be called before the
 * next one starts. Boxes collects the messages meanwhile, which lets a test demand silence or a
 * certain text.
 */
#include "kesto/package_link.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "kesto/rating_progress.h"
#include "kesto/thread_states.h"
#include "tests/kesto/sample_ratings.h"

namespace kesto::test {
namespace {

namespace refrigerant = kestofluids::refrigerant;
using Input = PackageRatingInput;

// Goes on after a failure, because the ASSERT macros of GoogleTest cannot be used in a function
// that returns a value.
PackageRatingOutput rated(const Input& input) {
  PackageRatingOutput output;
  EXPECT_EQ(rate_package(input, output), 0);
  return output;
}

// Compares bytes and not values, so results must agree to the last bit. Padding, if there is any,
// counts too, and 0 differs from -0.
bool same(const PackageRatingOutput& a, const PackageRatingOutput& b) {
  return std::memcmp(&a, &b, sizeof a) == 0;
}

/// kBtu/h of the last rating, with what the suction lines pick up.
double heat_in(const PackageRatingOutput& output) {
  const SystemRatingRecord& system = last_rating();
  const auto line_gain = [](const Evaporator& e) { return e.flow * (e.line_end.h - e.outlet.h); };
  const Economizer& economizer = system.economizer;
  const double lines = line_gain(system.evaporator) + line_gain(system.side_load) +
                       economizer.flash_gas * (economizer.line_end.h - economizer.vapour.h);
  // Tons become kBtu/h with 12, horsepower with 2.5444, and lb/min times Btu/lb with 60 / 1000 =
  // 0.06. For the chiller that is 206.4 * 12 + 255.3 * 2.5444 = 3126, against 3127 at the
  // condenser.
  return (output.capacity + output.side_capacity) * 12 + output.power * 2.5444 + lines * 0.06;
}

/// Heat out over heat in, less 1.
double imbalance(const Input& input, const PackageRatingOutput& output) {
  // Water carries the oil's heat out of the plant, so it is added to the condenser's. With other
  // cooling it must not be: the chiller's oil load of 335 is already part of its 3127.
  const double out = output.condenser_heat + (input.oil_cooling == OilCooling::water ? output.oil_cooling_load : 0);
  return out / heat_in(output) - 1;
}

TEST(PackageLink, MeetsAnIndependentCalculation) {
  // The flows add up: 225.7 of suction and 38.0 of injected liquid make the total of 263.7, and
  // 43.80 of suction with 8.92 of flash gas make 52.72. The gain in percent fits the plain cycle:
  // 122.5 is about 20.4 % more than 101.7.
  const struct {
    const char* about;
    Input input;
    double capacity, side, power, heat, suction, total, injection, discharge, oil, oil_load, liquid, flash, gain, share;
  } cases[] = {
      // clang-format off
      {"chiller",    chiller(),                                206.4,  0, 255.3, 3127, 86.68, 86.68,    0, 166.6, 34.9, 335,  91.4,    0,    0,    0},
      {"half load",  changed(chiller(), [](Input& i) { i.load = 50; }),
                                                               103.2,  0, 158.9, 1643, 43.34, 43.34,    0, 157.2, 34.9, 263,  91.4,    0,    0,    0},
      {"cold store", cold_store(),                             101.7,  0, 242.4, 1399, 43.80, 43.80,    0, 159.7, 55.0, 444,  91.4,    0,    0,    0},
      {"economized", with_economizer(cold_store()),            122.5,  0, 265.0, 1687, 43.80, 52.72,    0, 161.3, 55.0, 464,   6.6, 8.92, 20.4, 13.8},
      {"side load",  with_side_load(with_economizer(cold_store())),
                                                               121.8, 10, 273.6, 1813, 43.80, 56.63,    0, 161.8, 55.0, 470,   9.4, 8.61, 19.8, 13.0},
      {"injected",   injected(),                                71.4,  0, 166.9, 1281, 225.7, 263.7, 38.0, 160.0, 23.6, 185, 109.4,    0,    0,    0},
      {"both",       with_economizer(injected()),               96.7,  0, 189.3, 1643, 226.3, 338.2, 34.5, 160.0, 23.6, 168,  34.6, 77.5, 35.0, 18.5},
      // clang-format on
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    const Boxes boxes;
    const PackageRatingOutput found = rated(c.input);
    EXPECT_NEAR(found.capacity, c.capacity, 0.01 * c.capacity);
    // A tolerance in proportion to the expected value shrinks to nothing where 0 is expected:
    // without a side load, injection or economizer the result must be exactly 0.
    EXPECT_NEAR(found.side_capacity, c.side, 0.01 * c.side);
    EXPECT_NEAR(found.power, c.power, 0.01 * c.power);
    EXPECT_NEAR(found.condenser_heat, c.heat, 0.01 * c.heat);
    EXPECT_NEAR(found.suction_flow, c.suction, 0.01 * c.suction);
    EXPECT_NEAR(found.total_flow, c.total, 0.01 * c.total);
    EXPECT_NEAR(found.injection_flow, c.injection, 0.03 * c.injection);
    EXPECT_NEAR(found.discharge_temperature, c.discharge, 1.5);
    EXPECT_NEAR(found.oil_flow, c.oil, 0.02 * c.oil);
    EXPECT_NEAR(found.oil_cooling_load, c.oil_load, 0.02 * c.oil_load);
    EXPECT_NEAR(found.liquid_temperature, c.liquid, 1.5);
    EXPECT_NEAR(found.flash_gas, c.flash, 0.03 * c.flash);
    EXPECT_NEAR(found.economizer_capacity_gain, c.gain, 1);
    EXPECT_NEAR(found.economizer_power_share, c.share, 1);
    EXPECT_NEAR(imbalance(c.input, found), 0, 0.003);
    EXPECT_EQ(boxes.all(), "");
  }
}

TEST(PackageLink, ReportsTheStateOfTheMachine) {
  const PackageRatingOutput found = rated(chiller());
  const CompressorRatingRecord& compressor = last_rating().package.compressor;
  EXPECT_NEAR(found.suction_pressure, 42.17, 0.13);
  EXPECT_NEAR(found.discharge_pressure, 195.9, 0.6);
  EXPECT_NEAR(found.discharge_saturation_temperature, 95, 0.05);
  EXPECT_NEAR(found.oil_density, 52.75, 0.05);
  EXPECT_NEAR(compressor.volume_ratio, 3.04, 0.02);
  EXPECT_NEAR(compressor.bearing_oil.volume_flow, 16.2, 0.3);
  // Torque follows from power and speed: 5252 * 255.3 hp / 2950 rpm = 454.5 lb ft.
  EXPECT_NEAR(compressor.torque, 454.5, 4.5);

  const PackageRatingOutput with_liquid = rated(injected());
  EXPECT_EQ(with_liquid.injection_port, InjectionPort::port_8);
  EXPECT_NEAR(with_liquid.injection_port_pressure, 84.5, 0.5);
}

TEST(PackageLink, ShowsNothingOfTheCallBeforeButThePumpOption) {
  const PackageRatingOutput first = rated(chiller());
  // This rating uses an economizer, a side load and liquid injection, so anything it leaves behind
  // would show when the chiller is rated again.
  rated(with_side_load(with_economizer(injected()), 10, 50));
  EXPECT_TRUE(same(rated(chiller()), first));

  const PackageRatingOutput pumped = rated(changed(chiller(), [](Input& i) { i.pump_option = PumpOption::full_time; }));
  EXPECT_GT(pumped.oil_flow, 1.1 * first.oil_flow);
  // An option of 7 leaves the one of the call before in force, so this rating must come straight
  // after the one with full_time.
  EXPECT_TRUE(same(rated(changed(chiller(), [](Input& i) { i.pump_option = PumpOption(7); })), pumped));
}

// Each change spoils the sample chiller in one way and must bring its own status and a single box.
// Evaporating at 100 °F, for one, lies above the chiller's condensing temperature of 95 °F.
TEST(PackageLink, RefusesWithOneBoxAndLeavesTheOutput) {
  const struct {
    const char* says;
    Status status;
    void (*change)(Input&);
  } cases[] = {
      {"Unknown refrigerant index 36", 3002, [](Input& i) { i.refrigerant = 36; }},
      {"oil #10 is not available", 1, [](Input& i) { i.oil = 10; }},
      {"Unknown compresor index", 8200, [](Input& i) { i.model = 14; }},
      {"condensing liquid cannot be computed: it lies above the critical", 1,
       [](Input& i) { i.refrigerant = refrigerant::r744; }},
      {"evaporator outlet cannot be computed: it is not superheated", 3003, [](Input& i) { i.superheat = -40; }},
      {"evaporator vapour", 8, [](Input& i) { i.evaporating_temperature = NAN; }},
      {"not a number", 1, [](Input& i) { i.load = NAN; }},
      {"drive speed", 1, [](Input& i) { i.drive_speed = 0; }},
      {"not above the suction pressure", 1, [](Input& i) { i.evaporating_temperature = 100; }},
      {"not enough pressure differential", 1,
       [](Input& i) { i.oil_cooling = OilCooling::liquid_injection, i.condensing_temperature = 50; }},
  };
  const PackageRatingOutput before = rated(chiller());
  for (const auto& c : cases) {
    SCOPED_TRACE(c.says);
    const Boxes boxes;
    // The output starts as a good rating and not as an empty one, so a refused call that writes
    // even part of its result is found out.
    PackageRatingOutput output = before;
    EXPECT_EQ(rate_package(changed(chiller(), c.change), output), c.status);
    EXPECT_TRUE(same(output, before));
    EXPECT_TRUE(boxes.titles.size() == 1 && boxes.say(c.says)) << boxes.all();
  }
}

TEST(PackageLink, AnEconomizerHeldTooLowLeavesThePlainCycle) {
  Input input = with_economizer(cold_store());
  input.economizer_pressure_fixed = true;
  input.economizer_pressure = 27;  // the port takes some of the flash gas, but not all
  const Boxes boxes;
  // When the port cannot draw off all the flash gas, the economizer is left out altogether: the
  // result equals that of the cold store without one, byte for byte, and a box tells of it.
  EXPECT_TRUE(same(rated(input), rated(cold_store())));
  EXPECT_TRUE(boxes.say("Fixed economizer condition is too low!"));

  input.economizer_pressure = 50;
  EXPECT_NEAR(rated(input).economizer_temperature, 21.7, 0.2);
}

TEST(PackageLink, AnEconomizerStaysWhileInjectedLiquidTakesItsPart) {
  Input input = with_economizer(injected());
  input.refrigerant = refrigerant::r134a;
  input.evaporating_temperature = -40;
  input.condensing_temperature = 95;
  input.injection_target = 180;
  Real last = 0;
  // The load takes 11 values from 35 to 60 %; steps of 2.5 have no rounding error, so 60 is
  // reached. If the economizer dropped out at one of them, the capacity would fall behind that of
  // the load before.
  for (input.load = 35; input.load <= 60; input.load += 2.5f) {
    const Real capacity = rated(input).capacity;
    EXPECT_GT(capacity, last) << input.load;
    last = capacity;
  }
}

TEST(PackageLink, TheSideLoadGivesWay) {
  const Boxes boxes;
  for (const Input& plant : {cold_store(), with_economizer(cold_store())}) {
    // 500 tons are more than the port can take, with or without an economizer. The side load is
    // cut to what fills the port to 100 %, without a box, and the cut figures must still balance.
    const Input input = with_side_load(plant, 500);
    const PackageRatingOutput cut = rated(input);
    EXPECT_GT(cut.side_capacity, 10);
    EXPECT_LT(cut.side_capacity, 500);
    EXPECT_NEAR(last_rating().side_port_use, 100, 1e-6);
    EXPECT_NEAR(imbalance(input, cut), 0, 0.005);
  }
  EXPECT_EQ(boxes.all(), "");

  // At -8 °F the side load is too low to go in beside the economizer. It is dropped with a
  // message, and what stays is the economized cycle.
  const PackageRatingOutput dropped = rated(with_side_load(with_economizer(cold_store()), 10, -8));
  EXPECT_TRUE(boxes.say("Side Load is too low"));
  EXPECT_EQ(dropped.side_capacity, 0);
  EXPECT_NEAR(dropped.capacity, rated(with_economizer(cold_store())).capacity, 0.1);
}

// The liquid must have more pressure than the port, so a lower condensing temperature moves the
// choice down: injected() as it stands gets port 8 at 113 °F, the automatic choice port 4 at 70 °F
// and port 2 at 60 °F.
TEST(PackageLink, ChoosesTheHighestPortThatTheLiquidCanEnter) {
  const struct {
    Real condensing;
    PortChoice choice;
    InjectionDifferential differential;
    InjectionPort port;
  } cases[] = {
      {113, PortChoice::lower_ports, InjectionDifferential::psi_60, InjectionPort::port_4},
      {113, PortChoice::given, InjectionDifferential::psi_60, InjectionPort::port_1},
      {70, PortChoice::automatic, InjectionDifferential::psi_60, InjectionPort::port_4},
      {70, PortChoice::port_8_only, InjectionDifferential::psi_25, InjectionPort::port_8},
      {60, PortChoice::automatic, InjectionDifferential::psi_60, InjectionPort::port_2},
  };
  for (const auto& c : cases) {
    Input input = injected();
    input.condensing_temperature = c.condensing;
    input.port_choice = c.choice;
    input.injection_differential = c.differential;
    // Set in each case, though only the choice of a given port may follow it; the others must come
    // to a port of their own.
    input.injection_port = InjectionPort::port_1;
    EXPECT_EQ(rated(input).injection_port, c.port) << c.condensing;
  }
}

TEST(PackageLink, InjectedLiquidSettlesWhereWholeStepsGoBackAndForth) {
  Input input = with_economizer(chiller());
  input.family = 4;
  input.oil_cooling = OilCooling::liquid_injection;
  input.injection_differential = InjectionDifferential::none;
  input.condensing_temperature = 12;
  const struct {
    Int model;
    Real evaporating, line_superheat;
  } cases[] = {{6, -40, 3.3f}, {7, -40, 11.5f}, {8, -42, 2.8f}};
  // The target of 180 °F comes from chiller(). An iteration that swung between two injection flows
  // would stop away from it, hence the narrow tolerance of 0.1.
  for (const auto& c : cases) {
    input.model = c.model;
    input.evaporating_temperature = c.evaporating;
    input.suction_line_superheat = c.line_superheat;
    EXPECT_NEAR(rated(input).discharge_temperature, 180, 0.1);
  }
}

TEST(PackageLink, AnOpenInjectionPortCostsCapacityHoweverLittleItLetsIn) {
  Input input = chiller();
  input.oil_cooling = OilCooling::liquid_injection;
  input.port_choice = PortChoice::given;
  input.injection_port = InjectionPort::port_1;
  // A target above the discharge temperature keeps the injection at exactly 0, which gives the
  // capacity to compare with.
  input.injection_target = 400;
  const PackageRatingOutput uncooled = rated(input);
  EXPECT_EQ(uncooled.injection_flow, 0);
  // The loss comes with the opening of the port and hardly grows with the flow: a target 8 degrees
  // lower costs nothing, 11 degrees already 6.5 %, and 40 degrees only half a percent more.
  const struct { Real cooling, capacity; } cases[] = {{8, 1}, {11, 0.935f}, {40, 0.93f}};
  for (const auto& c : cases) {
    input.injection_target = uncooled.discharge_temperature - c.cooling;
    EXPECT_NEAR(rated(input).capacity / uncooled.capacity, c.capacity, 0.002) << c.cooling;
  }
}

TEST(PackageLink, OilNeverWarmsTheGas) {
  const PackageRatingOutput uncooled = rated(changed(chiller(), [](Input& i) { i.oil_cooling = OilCooling::none; }));
  EXPECT_NEAR(uncooled.discharge_temperature, 270, 3);  // all the power stays in the gas
  for (const OilCooling cooling : {OilCooling::water, OilCooling::liquid_injection}) {
    Input input = chiller();
    input.oil_cooling = cooling;
    // 350 °F is above the 270 °F that the gas reaches without cooling, so there is no heat for the
    // oil to take up. Both kinds of cooling must then give the uncooled temperature and no load.
    input.main_oil_temperature = input.bearing_oil_temperature = input.injection_target = 350;
    const PackageRatingOutput found = rated(input);
    EXPECT_NEAR(found.discharge_temperature, uncooled.discharge_temperature, 0.2);
    EXPECT_NEAR(found.oil_cooling_load, 0, 1);
  }
}

TEST(PackageLink, RatesSaturatedSuctionGasOfEveryKindOfRefrigerant) {
  for (const Int index : {refrigerant::r717, refrigerant::r404a, refrigerant::r290}) {
    const Boxes boxes;
    Input input = with_economizer(cold_store());
    input.refrigerant = index;
    // Without superheat or pressure drop the gas sits right on the saturation line, where a small
    // rounding error could make it pass for wet gas.
    input.superheat = input.suction_line_superheat = input.suction_line_drop = 0;
    input.economizer_superheat = input.economizer_line_superheat = input.economizer_line_drop = 0;
    EXPECT_NEAR(imbalance(input, rated(input)), 0, 0.005);
    EXPECT_EQ(boxes.all(), "");
  }
}

TEST(PackageLink, AnnouncesBorrowedEfficienciesOnceForEachRating) {
  const Boxes boxes;
  const Input input = changed(with_economizer(chiller()), [](Input& i) { i.refrigerant = refrigerant::r500; });
  rated(input);
  rated(input);
  // One box per rating: not several within one, and not silence the second time because the first
  // has told it.
  EXPECT_EQ(boxes.titles.size(), 2u) << boxes.all();
  EXPECT_TRUE(boxes.say("using R22 data"));
}

TEST(PackageLink, TellsAWindowItsProgressAndLetsItCancel) {
  static std::vector<Int> percents;
  static Int key, cancel_at;
  constexpr ProgressWindow window{[](Int percent, Int package) { percents.push_back(percent), key = package; },
                                  [] { return !percents.empty() && percents.back() >= cancel_at; }};
  const Boxes boxes;
  const Input input = with_economizer(injected());
  const PackageRatingOutput unwatched = rated(input);
  progress_window = &window;
  // The percentages end at 100 at most, so 101 lets the rating run to its end; being watched must
  // not change the result.
  cancel_at = 101;
  EXPECT_TRUE(same(rated(input), unwatched));
  EXPECT_TRUE(percents.size() > 3 && std::ranges::is_sorted(percents) && percents.back() <= 100);
  // The key joins family and model of injected(): 4 in the upper half, 8 in the lower.
  EXPECT_EQ(key, 0x4'0008);

  // Old percentages must go first: the window cancels once the last entry reaches the limit, and
  // one left from the full run would stop this rating before it reports 0.
  percents.clear();
  cancel_at = 40;
  PackageRatingOutput output;
  EXPECT_EQ(rate_package(input, output), rating_status::cancelled);
  EXPECT_EQ(percents, (std::vector<Int>{0, 20, 40}));
  EXPECT_EQ(output.capacity, 0);
  EXPECT_EQ(boxes.all(), "");
  // The window is a local variable, so the pointer to it must not outlive the test.
  progress_window = nullptr;
}

TEST(SidePort, AMixtureTooHotForTheEquationsIsToldWithItsStates) {
  rated(with_economizer(cold_store()));
  CompressorRatingRecord compressor = last_rating().package.compressor;
  const Boxes boxes;
  EXPECT_EQ(MixtureState(compressor, compressor.side_flow, 0), Mixing::found);
  // An enthalpy this large is far beyond what the equations cover, so the search for the mixture
  // ends without a result and a box lists the states.
  compressor.side_internal.h = 1e5;
  EXPECT_EQ(MixtureState(compressor, 10, 0), Mixing::not_settled);
  EXPECT_TRUE(boxes.say("exceed 50!\rSide Mass Flow   10\r") && boxes.say("\rMix    1000 ")) << boxes.all();
}

/// Every size, lift, load, speed and oil cooling, without side gas.
std::vector<Input> grid_of(Int refrigerant) {
  // 3 machines, 4 lifts, 4 pairs of load and speed and 4 kinds of cooling make 192 inputs.
  std::vector<Input> grid;
  for (const auto& [family, model] : {std::pair{4, 0}, {0, 3}, {0, 12}})
    for (const auto& [evaporating, condensing] : {std::pair{-49, 14}, {-40, 95}, {14, 95}, {59, 131}})
      for (const auto& [load, speed] : {std::pair{100, 2950}, {50, 2950}, {10, 2950}, {100, 600}})
        for (const OilCooling cooling :
             {OilCooling::thermosyphon, OilCooling::water, OilCooling::liquid_injection, OilCooling::none}) {
          // The reference is good only until the next emplace_back, which may move the vector's
          // storage.
          Input& input = grid.emplace_back(chiller());
          input.refrigerant = refrigerant;
          input.family = family;
          input.model = model;
          input.evaporating_temperature = Real(evaporating);
          input.condensing_temperature = Real(condensing);
          input.load = Real(load);
          input.drive_speed = Real(speed);
          input.oil_cooling = cooling;
        }
  return grid;
}

// Takes a refrigerant index as its parameter. check() rates one input and accepts either a
// balanced result or a refusal with a known cause; its EXPECTs let the rest of the grid go on
// after a failure.
class PackageGrid : public testing::TestWithParam<Int> {
 protected:
  /// The capacity; 0 for a rating that is refused for a reason that the machine has.
  double check(const Input& input) {
    SCOPED_TRACE(testing::Message() << "model " << input.model << ", " << input.evaporating_temperature << "/"
                                    << input.condensing_temperature << " F, " << input.load << " %, "
                                    << input.drive_speed << " rpm, cooling " << Int(input.oil_cooling)
                                    << (input.economizer ? ", economizer" : "")
                                    << (input.side_load ? ", side load" : ""));
    const Boxes boxes;
    PackageRatingOutput output;
    if (rate_package(input, output) != 0) {
      // Without oil cooling the compression may end too hot to be rated. last_rating() still holds
      // the discharge temperature that the refused rating came to.
      const bool too_hot = input.oil_cooling == OilCooling::none && last_rating().package.compressor.discharge.t > 599;
      EXPECT_TRUE(boxes.say("not enough pressure differential") || (too_hot && !boxes.titles.empty()))
          << boxes.all().substr(0, 600);
      return 0;
    }
    // Beside an economizer the gas of a side load enters the port in the economizer's state. The heat that this loses
    // is known, and may come on top.
    const SystemRatingRecord& system = last_rating();
    const double lost = system.side_load.flow * (system.side_load.line_end.h - system.package.side_gas.h) * 0.06;
    const double lost_share = lost / heat_in(output);
    EXPECT_LT(std::abs(lost_share), 0.03);
    // If the side gas loses 2 % of the heat on its way into the port, the heat out falls short by
    // as much: -0.02 + 0.02 = 0.
    EXPECT_NEAR(imbalance(input, output) + lost_share, 0, 0.01) << boxes.all().substr(0, 600);
    EXPECT_GT(output.capacity, 0);
    return output.capacity;
  }
};

TEST_P(PackageGrid, BalancesOrSaysWhyNot) {
  for (const Input& input : grid_of(GetParam())) {
    const Real side_temperature = (input.evaporating_temperature + input.condensing_temperature) / 2;
    const double plain = check(input), economized = check(with_economizer(input));
    check(with_side_load(input, 10, side_temperature));
    check(with_side_load(with_economizer(input), 10, side_temperature));
    // At 95 °F condensing, full load and 2950 rpm the economizer must bring at least 3 %, as from
    // 100 to 103 tons; under the other conditions it only must not lose.
    const bool has_lift = input.condensing_temperature == 95 && input.load == 100 && input.drive_speed == 2950;
    // check() returns 0 for a refusal, so the two are compared only where both were rated.
    if (plain > 0 && economized > 0) {
      EXPECT_GE(economized, plain * (has_lift ? 1.03 : 1));
    }
  }
}

// Seven refrigerants with 192 inputs in four variants each make 5376 ratings.
INSTANTIATE_TEST_SUITE_P(Refrigerants, PackageGrid,
                         testing::Values(refrigerant::r717, refrigerant::r22, refrigerant::r134a, refrigerant::r404a,
                                         refrigerant::r507, refrigerant::r290, refrigerant::r1270));

}  // namespace
}  // namespace kesto::test
