/*
 * Runs whole units through the batch entry and judges the text of the result file, from failures
 * and missing folders to unit systems, pressure limits and interstage cooling. Several tests walk
 * through a table of keyword lines and the text they must give. Others make calls in a chosen
 * order, to show that nothing of an earlier unit comes through while the unit systems do persist.
 */
#include "tests/batch/batch_call.h"

namespace {

// Cuts off the head before the first "refrigerant", which may differ from call to call. Without
// that word find gives npos and substr throws.
std::string behind_time(const std::string& result) {
  return result.substr(result.find("refrigerant"));
}

TEST_F(BatchCall, AFailureIsToldOnceAndShowsNothingOfTheLastCall) {
  const struct {
    const char* about;
    Keywords lines;
    const char *begins, *message;
  } cases[] = {
      {"no number", {{"abc", "number of compressors"}}, "input file read error !\nline: abc\n", "read error"},
      {"no whole number", {{"3.5", "port number"}}, "input file read error !\nline: 3.5\n", "read error"},
      {"unknown model",
       {{"XYZ 123", "high stage compressor designation"}},
       "compressor definition error !\n",
       "compressor unknown"},
      {"crossed temperatures", piston + Keywords{{"40", "evaporating temperature"}}, "DRAV1_Batch", "TC < TE"},
      {"refused by the check", screw + Keywords{{"30", "side load capacity"}, {"50", "load percentage"}}, "DRAV1_Batch",
       "with sideload"},
  };
  for (const auto& c : cases) {
    // A good unit first leaves a capacity above 100 behind, so a failing call that showed old
    // values would be caught below.
    ASSERT_GT(numbers(call(piston), "cooling capacity").at(0), 100);
    const auto result = call(c.lines);
    EXPECT_TRUE(result.starts_with(c.begins)) << c.about << "\n" << result;
    EXPECT_EQ(count(result, c.message), 1) << c.about << "\n" << result;
    for (const double capacity : numbers(result, "cooling capacity")) EXPECT_EQ(capacity, 0) << c.about;
  }
  std::filesystem::remove(input_file);
  EXPECT_EQ(call(), "input file open error !\n");
}

TEST_F(BatchCall, AnOutputFolderThatIsMissingIsToldOnStandardOutput) {
  // Appended, the entry falls under the product key that SetUp wrote. The test does not create the
  // folder it names.
  std::ofstream("registry.txt", std::ios::app) << "batch_output = \"C:\\NOWHERE\\\"\n";
  write_input(piston);
  testing::internal::CaptureStdout();
  batch::run_batch();
  EXPECT_EQ(testing::internal::GetCapturedStdout(), " QH1783-output write error !\n");
}

TEST_F(BatchCall, TheServersKeyIsEnoughAndTheLogIsNotNeeded) {
  // Replaces the registry, so the subkey is the only key left. The old result goes too, or it
  // could pass for this answer.
  std::ofstream("registry.txt") << product_key << "\\Poller]\n";
  std::filesystem::remove(result_file);
  std::filesystem::create_directory("H_vessels.log");  // as in a folder that can't be written
  const auto result = call(screw);
  std::filesystem::remove("H_vessels.log");
  EXPECT_EQ(count(result, "NRV  163HM   HP compressor"), 1) << result;
  EXPECT_EQ(count(result, "ERROR"), 0) << result;
}

TEST_F(BatchCall, AnAnswerDoesNotDependOnTheCallsBeforeIt) {
  const std::vector<Keywords> units = {
      piston,
      screw + Keywords{{"3", "number of compressors"}, {"60", "load percentage"}},
      piston + Keywords{{"407c", "refrigerant designation"}, {"358", "oil number"}},
      screw + Keywords{{"open", "economizer mode"}, {"1", "oil cooling mode"}},
      piston + Keywords{{"-70", "evaporating temperature"}, {"70", "condensing temperature"}},
      piston + Keywords{{"KRD 112L", "low stage compressor designation"}, {"-40", "evaporating temperature"}},
      screw + Keywords{{"507", "refrigerant designation"}, {"359", "oil number"}},
  };
  std::vector<std::string> first;
  for (const auto& unit : units) first.push_back(behind_time(call(unit)));
  // This order gives each unit another predecessor than before: unit 5 now follows 6 instead of 4,
  // and unit 3 follows 5 instead of 2.
  for (const int i : {5, 3, 1, 6, 4, 2, 0}) EXPECT_EQ(behind_time(call(units[i])), first[i]) << i;
}

TEST_F(BatchCall, TheUnitSystemsConvertAndOutliveACall) {
  const auto metric = call(piston + Keywords{{"-5", "evaporating temperature"}});
  // Sets nothing but the unit systems. The next input does not repeat them, yet its 23 is read as
  // deg.F: -5 * 1.8 + 32 = 23.
  call({{"1", "input unit system"}, {"2", "output unit system"}});
  const auto us = call(piston + Keywords{{"23", "evaporating temperature"}});
  EXPECT_EQ(count(us, "\n                23.0   evaporating temperature         deg.F               \n"), 1) << us;
  EXPECT_EQ(numbers(us, "speed").at(0), 1460);
  // A ton of refrigeration is 3.517 kW and a horsepower 0.7457 kW. An error of 0.05 tons in the
  // printed number alone makes 0.18 kW.
  EXPECT_NEAR(numbers(us, "cooling capacity").at(0) * 3.517, numbers(metric, "cooling capacity").at(0), 0.5);
  EXPECT_NEAR(numbers(us, "power consumption").at(0) * 0.7457, numbers(metric, "power consumption").at(0), 0.2);
}

TEST_F(BatchCall, EveryRefrigerantHasPressureLimits) {
  const struct {
    const char *compressor, *refrigerant, *evaporating, *condensing, *warning;
  } cases[] = {{"KRD 108S", "22", "-50", "45", "pressure ratio too high ! (max= 10.0 )"},
               {"KRD 108E", "717", "-20", "35", "pressure ratio too high ! (max= 7.0 )"},
               {"KRD 108S", "410A", "0", "49", "pressure difference too high ! (max= 20.0 bar)"},
               {"KRD 108S", "22", "-10", "45", ""}};
  // For R717, -20 and 35 degrees mean about 1.9 and 13.5 bar, a ratio near 7.1 that just passes
  // the limit of 7.0.
  for (const auto& c : cases) {
    const std::string answer = call({{c.compressor, "high stage compressor designation"},
                                     {c.refrigerant, "refrigerant designation"},
                                     {"1200", "drive shaft speed"},
                                     {c.evaporating, "evaporating temperature"},
                                     {c.condensing, "condensing temperature"}});
    EXPECT_EQ(count(answer, "WARNING - "), *c.warning ? 1 : 0) << answer;
    EXPECT_NE(answer.find(c.warning), answer.npos) << answer;
  }
}

TEST_F(BatchCall, EachInterstageCoolingCostsWhatItShould) {
  const auto plant = [&](const char* cooling, const char* difference) {
    return call(piston + Keywords{{"KRD 112L", "low stage compressor designation"},
                                  {"-40", "evaporating temperature"},
                                  {cooling, "interstage cooling system"},
                                  {difference, "closed interstage leaving difference"}});
  };
  const auto open = plant("x", "0"), closed = plant("closed", "10"), injected = plant("Injection", "0");
  EXPECT_EQ(count(open, "Open   interstage cooling system"), 1) << open;
  EXPECT_EQ(count(closed, "Closed   interstage cooling system"), 1) << closed;
  EXPECT_EQ(count(injected, "Injection   interstage cooling system"), 1) << injected;
  // The warmer the liquid that the evaporator gets, the less it takes up: 4.5 kJ/(kg K) of about 1260 kJ/kg.
  const auto effect = [](const std::string& result) { return numbers(result, "enthalpy change (evap)").at(1); };
  // The closed cooler leaves the liquid 10 K warmer than the open one, hence 10 * 4.5 = 45 kJ/kg
  // less. The second line with this label is that of the low stage.
  EXPECT_NEAR(effect(open) - effect(closed), 45, 3) << open << closed;
  // Another 100 kJ/kg less means liquid that is warmer by a further 22 K or more.
  EXPECT_LT(effect(injected), effect(closed) - 100) << injected;
}

TEST_F(BatchCall, EachKindOfUnitHasItsOwnLines) {
  const struct {
    Keywords lines;
    const char* text;
    int times;
  } cases[] = {
      {piston, "               R717    refrigerant", 1},
      {piston, "oil separator", 0},
      {piston + Keywords{{"134a", "refrigerant designation"}}, "R134A   refrigerant", 1},
      {piston + Keywords{{"r134a", "refrigerant designation"}}, "R717    refrigerant", 1},
      {piston + Keywords{{"KRD 112L", "low stage compressor designation"}, {"-40", "evaporating temperature"}},
       "no motor defined", 2},
      {piston + Keywords{{"tkrd,108;s", "high stage compressor designation"}, {"-35", "evaporating temperature"}},
       "   suction pressure", 2},
      {screw, "351   oil specification", 1},
      {screw, "side load temp.", 0},
      {screw + Keywords{{"30", "side load capacity"}}, "side load temp.", 1},
      {screw + Keywords{{"4", "fixed volume ratio"}}, "4.0   Vi - fixed", 1},
      {screw + Keywords{{"C", "economizer mode"}, {"150", "economizer leaving difference"}},
       "10.0   economizer leaving", 1},
      {screw + Keywords{{"50", "load percentage ! comment"}, {"1", "no such keyword"}}, "100.0   load %", 1},
      {screw + Keywords{{"NRV 163H", "high stage compressor designation"}}, "drive form reset", 1},
      {{{"none", "high stage compressor designation"}}, "HP compressor", 0},
  };
  // A later line overrules an earlier one with the same keyword, so NRV 163H takes the place of
  // the sample's NRV 163HM. A keyword that is unknown or has more text behind it is passed over,
  // which leaves the load at 100. An economizer difference of 150 comes back as 10.
  for (const auto& c : cases) {
    const auto result = call(c.lines);
    EXPECT_EQ(count(result, c.text), c.times) << c.text << "\n" << result;
  }
}

}  // namespace
