/*
 * Lists the standard motors of the compressor stages and estimates their current, weight,
 * efficiency and line power. Compressor and supply voltage select a table, the table gives the
 * powers, and `locate_motor` copies them with the stage's records into the shared
 * `MOTOR_NOISE_WORK`. The sound computation reads that copy, so `locate_motor` has to run for the
 * stage first. The electrical estimates work on their arguments alone and share one efficiency
 * formula.
 */
#include "drives/motors.h"

#include <algorithm>
#include <cmath>

#include "drives/motor_frames.h"
#include "records/component_definitions.h"

namespace drives {

using records::Stage;

MotorNoiseWork MOTOR_NOISE_WORK;

namespace {

// clang-format off
// Standard powers in kW by MotorTable.
constexpr Real reciprocating_powers[] = {5.5f, 7.5f, 11, 15, 18.5f, 22, 30, 37, 45, 55, 75, 90, 110, 132, 160, 200, 250,
                                         315, 355, 400, 450, 500, 560};
constexpr Real screw_powers[]         = {30, 37, 45, 55, 75, 90, 110, 132, 160, 200, 250, 315, 355, 400, 450, 500, 560,
                                         630, 640, 710, 800, 900, 1000};
constexpr Real small_screw_powers[]   = {55, 60, 75, 85, 86, 96, 106, 112, 129, 138, 152, 158, 161, 163, 173, 204, 207};
constexpr Real high_voltage_powers[]  = {250, 315, 400, 500, 630, 800, 1000};

// Within one size and letter the powers must ascend: `stage_motor_powers` takes them over in this
// order and then adds only larger ones.
constexpr SmallScrewMotor motors_of_small_screws[] = {
    {"109", "M", 55},  {"109", "M", 75},  {"109", "M", 85},  {"109", "L", 60},  {"109", "L", 86}, {"109", "L", 106},
    {"133", "L", 106}, {"133", "M", 85},  {"133", "M", 96},  {"133", "M", 129}, {"133", "M", 138, true},
    {"133", "N", 112}, {"133", "N", 152}, {"133", "N", 161}, {"133", "T", 158},
    {"159", "M", 129}, {"159", "M", 163}, {"159", "M", 207}, {"159", "L", 173}, {"159", "L", 204},
};
// clang-format on

std::span<const Real> standard_powers(MotorTable table) {
  switch (table) {
    case MotorTable::reciprocating:
      return reciprocating_powers;
    case MotorTable::screw:
      return screw_powers;
    case MotorTable::small_screw:
      return small_screw_powers;
    case MotorTable::high_voltage:
      return high_voltage_powers;
  }
  return {};
}

// Larger motors lose less: 16 kW gives 1 - 0.15 * 0.5 = 0.925. The power must be above 0.
double usual_efficiency(double rated_power) {
  return 1 - 0.15 * std::pow(rated_power, -0.25);
}

}  // namespace

MotorTable stage_motor_table(Stage stage) {
  const auto& compressor = records::component_definitions.compressor[stage];
  // The voltage goes before the compressor type, so a small screw at 6000 V takes the high-voltage
  // list too. Exactly 1000 V is still low voltage.
  if (records::unit_results.electrical[stage].voltage > 1000) return MotorTable::high_voltage;
  if (!compressor.is_screw()) return MotorTable::reciprocating;
  const auto model = compressor.model_number.view();
  return model == "109" || model == "133" || model == "159" ? MotorTable::small_screw : MotorTable::screw;
}

const std::span<const SmallScrewMotor> small_screw_motors = motors_of_small_screws;

// A small screw's own motors come first, then the table's powers above the largest of them. Size
// 133 with letter M gives 85, 96, 129, 138, then 152, 158 and so on up to 207. Without own motors
// the whole table is taken.
std::vector<Real> stage_motor_powers(Stage stage) {
  const auto& compressor = records::component_definitions.compressor[stage];
  const MotorTable table = stage_motor_table(stage);
  std::vector<Real> powers;
  for (const SmallScrewMotor& motor : small_screw_motors) {
    const bool own = compressor.model_number == motor.size && compressor.length_letter == motor.variant;
    if (own && table == MotorTable::small_screw) powers.push_back(Real(motor.power));
  }
  for (const Real power : standard_powers(table)) {
    if (powers.empty() || power > powers.back()) powers.push_back(power);
  }
  return powers;
}

Int direct_poles(Int line_frequency, Real speed) {
  // The lower limit also keeps zero out of the division. At 50 Hz a speed of 24.5 gives 2.04, cut
  // to 2 pole pairs, so 4 poles; a speed of 60 gives 0.83 and so 0.
  constexpr Real least_speed = 1, rounding = 0.001f;  // a shaft at just the synchronous speed counts as below it
  return speed >= least_speed ? 2 * Int(Real(line_frequency) / speed + rounding) : 0;
}

Status list_motor_powers(MotorTable table, Int enclosure, std::span<Real> powers) {
  std::ranges::fill(powers, 0.0f);
  const auto standard = standard_powers(table);
  if (standard.empty() || (enclosure != 23 && enclosure != 55)) return 1;
  std::copy_n(standard.begin(), std::min(standard.size(), powers.size()), powers.begin());
  return 0;
}

Status locate_motor(Stage stage, const records::StageMotorRecord& motor, Int& position) {
  auto& work = MOTOR_NOISE_WORK;
  work.which = stage;
  work.stage = records::stage_data.stage[stage];
  work.motor = motor;
  work.electrical = records::unit_results.electrical[stage];
  work.voltage_class = work.electrical.voltage > 1000 ? "H" : "L";
  std::ranges::fill(work.power, 0.0f);
  if (motor.protection_class == 23 || motor.protection_class == 55) {
    // This copy checks no bound: a list must stay within the 100 places of `work.power`.
    std::ranges::copy(stage_motor_powers(stage), work.power);
  }

  // The first power less than 1 kW away counts, so 18 finds 18.5, while 85 and 86 stay apart.
  // Without the test for `power > 0` a motor under 1 kW would match the zeros at the end.
  const auto found = std::ranges::find_if(
      work.power, [&](Real power) { return power > 0 && std::abs(power - motor.rated_power) < 1; });
  work.position = position = found == std::end(work.power) ? 0 : Int(found - work.power) + 1;
  return position == 0 ? 1 : 0;
}

Status find_motor_data(Int operation, const MotorQuery& query, Text<8>& frame_code, records::MotorResult& result) {
  if (operation != 2) return 0;
  frame_code = motor_frame_size(query.start_letter, query.designation, query.frequency == 60 ? 60 : 50, query.poles,
                                query.enclosure, query.rated_power);
  result.rated_current = result.weight = 0;
  std::ranges::fill(result.reserved_6, 0);
  if (!(query.rated_power > 0)) return 0;
  const double power = query.rated_power, voltage = query.supply_voltage > 0 ? query.supply_voltage : 400;
  // Three-phase current at power factor 0.86: 16 kW at 400 V gives 16000 / (1.732 * 400 * 0.86 *
  // 0.925), about 29 A.
  result.rated_current = Real(1000 * power / (1.732 * voltage * 0.86 * usual_efficiency(power)));
  // Within 20 % of the makers' lists. A slow motor needs more torque for its power.
  const double slow = query.poles >= 8 ? 1.8 : query.poles == 6 ? 1.5 : 1;
  result.weight = Real(13 * slow * std::pow(power, 0.85));
  return 0;
}

Status find_line_power(Real shaft_power, const records::StageMotorRecord& motor, records::MotorResult& result) {
  // The result field is also the input, so it must be read before the next line clears it.
  const double given = result.efficiency, rated = motor.rated_power;
  result.efficiency = result.power_factor = result.line_power = 0;
  if (!(shaft_power > 0) || !(rated > 0)) return 1;

  // A value outside 50 to 100, such as 0 or the fraction 0.92, gives way to the usual efficiency.
  const double efficiency = given >= 50 && given <= 100 ? given / 100 : usual_efficiency(rated);
  const double load = shaft_power / rated;
  // A third of the losses is there at any load, the rest grows with the square of the current.
  const double losses = rated * (1 / efficiency - 1) * (1 + 2 * load * load) / 3;
  const bool converter = motor.is_for_converter();
  // At full load the loss factor is (1 + 2) / 3 = 1: 16 kW at 0.925 loses 1.3 kW and draws 17.3
  // kW. With a converter that becomes 17.3 / 0.97 = 17.8 kW.
  const double line_power = (shaft_power + losses) / (converter ? 0.97 : 1);
  result.efficiency = Real(100 * shaft_power / line_power);
  result.power_factor = 0.86f;
  result.line_power = Real(line_power);
  return converter || load < 0.25 || load > 1.25 ? 1 : 0;
}

void check_motor_flange(const Text<8>& frame_code, Text<1>& flange_flag) {
  flange_flag = frame_code.blank() ? "N" : "Y";
}

}  // namespace drives
