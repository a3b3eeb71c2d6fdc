/*
 * Computes the same plants by two routes, the job text of the server and the keyword file of the
 * batch entry, and demands the same capacity and power. One list of values feeds both texts, so
 * they cannot drift apart. Both routes leave their answer in the same global records, so the
 * server's stages are copied out before the batch call runs, then compared with the records and
 * the printed lines.
 */
#include "project/default_project.h"
#include "tests/batch/batch_call.h"
#include "tests/unit/unit_job.h"
#include "unit/equipment/drive_motor.h"
#include "unit/equipment/stage_equipment.h"

namespace {

// The defaults mean one compressor at full load without economizer. Speed and evaporating
// temperature would be 0 if left out.
struct Compressor {
  std::string name, size, length, drive;
  int rpm, evaporating, number = 1, load = 100, economizer = 0;
};

struct Plant {
  const char* about;
  std::string refrigerant;
  std::vector<Compressor> stages;  // high, low
};

/// Each value that library and server are told alike.
struct Value {
  const char *keyword, *element;
  int value;
};

// Condensing temperature, losses and superheats are the same for all plants; what varies comes
// from the compressor.
std::vector<Value> values_of(const Compressor& c) {
  return {{"drive shaft speed", "speed", c.rpm},
          {"number of compressors", "number", c.number},
          {"load percentage", "load", c.load},
          {"evaporating temperature", "evaporating_temperature", c.evaporating},
          {"condensing temperature", "condensing_temperature", 35},
          {"compressor suction line loss", "suction_line_loss", 1},
          {"compressor discharge line loss", "discharge_line_loss", 1},
          {"evaporator superheat", "evaporator_superheat", 5},
          {"compressor suction line superheat", "suction_line_superheat", 2},
          {"compressor liquid subcooling", "condenser_subcooling", 3},
          {"oil number", "oil_number", 351},
          {"oil cooling mode", "oil_cooling_mode", 2},
          {"economizer mode", "economizer_mode", c.economizer},
          {"economizer leaving difference", "economizer_approach", 5},
          {"eco. to port pressure loss", "economizer_to_port_loss", 1}};
}

Keywords keywords_of(const Plant& plant) {
  Keywords lines = {{plant.refrigerant, "refrigerant designation"}};
  for (const auto& c : plant.stages) {
    // The address tells the place in the list: the first compressor is the high stage, another one
    // the low stage. So c must be a reference into plant.stages, not a copy.
    const std::string stage = &c == &plant.stages[0] ? "high" : "low";
    // The parts NRV, 163, H and M become "NRV 163HM"; the job gives them as separate elements.
    lines.emplace_back(c.name + " " + c.size + c.length + c.drive, stage + " stage compressor designation");
    for (const auto& v : values_of(c)) lines.emplace_back(std::to_string(v.value), v.keyword);
  }
  return lines;
}

std::string job_of(const Plant& plant) {
  const auto element = [](const std::string& name, const std::string& value) {
    return value.empty() ? "" : "<" + name + ">" + value + "</" + name + ">\n";
  };
  // The job wants R717 where the keyword file has 717.
  std::string job =
      element("computation_mode", "DRAV1_COMPUTATION") + element("refrigerant_designation", "R" + plant.refrigerant);
  for (const auto& c : plant.stages) {
    job += "<compressor>\n" + element("stage", &c == &plant.stages[0] ? "H" : "L") + element("name", c.name) +
           element("type", c.size) + element("length", c.length) + element("drive", c.drive);
    for (const auto& v : values_of(c)) job += element(v.element, std::to_string(v.value));
    // Switches off what the keyword lines do not ask for either.
    for (const char* off : {"motor_defined", "oil_cooler_select", "economizer_select"}) job += element(off, "0");
    job += element("interstage_cooling_system", "O") + "</compressor>\n";
  }
  return job;
}

struct Server : UnitTest {
  // The base class is abstract without a body. The object serves only for its set-up and
  // tear-down.
  void TestBody() override {}

  static records::PerStage<records::StageRecord> answer(const std::string& job) {
    Server server;
    server.SetUp();
    unit::motor_step = unit::choose_drive_motor;
    EXPECT_EQ(read_job(job), 0) << records::job_request.log_line.view();
    EXPECT_EQ(requests::compute_unit(requests::RunMode::server), 0);
    server.TearDown();
    return records::stage_data.stage;
  }
};

TEST_F(BatchCall, LibraryAndServerAgree) {
  const Plant plants[] = {
      {"reciprocating", "717", {{"KRD", "108", "S", "", 1460, -10}}},
      {"screws that share a load", "717", {{"NRV", "163", "H", "M", 2970, -30, 3, 60, 2}}},
      {"reciprocating at half load", "22", {{"KRD", "108", "S", "", 1460, -10, 1, 50}}},
      {"two stages", "717", {{"KRD", "106", "S", "", 1460, -10}, {"KRD", "112", "L", "", 1460, -40}}},
      {"screw with economizer", "717", {{"NRV", "163", "H", "M", 2970, -30, 1, 100, 2}}},
      {"blend", "404A", {{"KRD", "108", "S", "", 1460, -20}}},
      {"two stages at part load",
       "717",
       {{"KRD", "106", "S", "", 1460, -10}, {"KRD", "112", "L", "", 1460, -40, 1, 75}}},
      {"screw at part load", "717", {{"NRV", "128", "H", "M", 2970, -10, 1, 70}}},
      {"screw as booster", "717", {{"KRD", "108", "S", "", 1460, -10}, {"NRV", "163", "H", "M", 2970, -40}}},
      {"compound", "717", {{"TKRD", "108", "S", "", 1460, -35}}},
  };
  for (const auto& plant : plants) {
    SCOPED_TRACE(plant.about);
    const auto server = Server::answer(job_of(plant));
    // Runs again for each plant, as the server has filled the records since the last set-up.
    SetUp();
    const auto result = call(keywords_of(plant));
    for (std::size_t i = 0; i < plant.stages.size(); ++i) {
      const auto &wanted = server[records::Stage(i)], &found = records::stage_data.stage[records::Stage(i)];
      // Guards the ratios below: two routes that both computed nothing must not count as
      // agreement.
      EXPECT_GT(wanted.cooling_capacity, 10);
      EXPECT_NEAR(found.cooling_capacity / wanted.cooling_capacity, 1, 0.001);
      EXPECT_NEAR(found.shaft_power / wanted.shaft_power, 1, 0.001);
      // A number printed with one decimal may be off by 0.05; the last 0.001 leaves room for
      // binary rounding.
      EXPECT_NEAR(numbers(result, "cooling capacity").at(i), found.cooling_capacity, 0.051);
      EXPECT_NEAR(numbers(result, "power consumption").at(i), found.shaft_power, 0.051);
    }
  }
}

}  // namespace
