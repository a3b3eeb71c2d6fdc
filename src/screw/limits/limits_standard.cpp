/*
 * Checks the compressor types listed in one table of machines, which gives the speeds, power and
 * pressure difference, while the refrigerant row gives the temperatures. The machine, its drive
 * and the refrigerant are looked up first, and a miss refuses the point before anything is drawn.
 * Both sources are then merged into one EnvelopeShape, which must be complete before it is drawn
 * and tested, so that diagram and findings agree. NRV 202 and NRV 330 branch off for injection,
 * oil flow, ports and extra lines.
 */
#include <algorithm>
#include <cmath>
#include <span>
#include <string_view>

#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/vapour.h"
#include "screw/common/standard_corrections.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

namespace screw {
namespace {

namespace drive = records::drive;
namespace medium = records::medium;
using namespace models::type;
using records::Line;
using records::TemperatureLimits;
using records::TemperaturePair;

/// Speeds in 1/s and power in kW for each of them; 0: no such drive.
struct Drive {
  Real speed_min, speed_max, power;
};

// Rows are searched from the top and the first fit counts. An empty length fits every letter, so
// the row for 202 with S, which allows 20 bar, must stand before the general one with 16 bar.
struct Machine {
  std::span<const Int> type_codes;
  std::string_view length;
  Drive male, female, converter;
  Real difference_max;  // bar
  // Index into female_drive_tc_max of the refrigerant: for R404A, column 0 gives 47 °C and column
  // 1 gives 41 °C.
  Int female_drive;     // column of its condensing temperature; -1 none
  std::string_view ammonia_sheet;
};

// The spans in the table own nothing, so the lists need names and a lifetime as long as the
// program.
constexpr Int of_size_128[] = {nr3_128, nrv_128, nr4_128}, of_size_163[] = {nr3_163, nrv_163, nr4_163};
constexpr Int of_size_202[] = {nrv_202}, of_size_330[] = {nrv_330};
// It is multiplied by the speed like the other power values, so even the slowest drive of NRV 330,
// 24.167 1/s, gets about 24143 kW.
constexpr Real no_limit = 999;

// clang-format off
//   types        len. male drive               female drive            converter                 bar   sheet
constexpr Machine machines[] = {
    {of_size_128, "",  {25, 60, 3.1526f},       {16.667f, 60, 3.1526f}, {16.667f, 100, 3.1526f},  20,  0, "T0111136_0"},
    {of_size_163, "",  {25, 60, 7.1187f},       {16.667f, 60, 5.0848f}, {16.667f, 1000, 7.1187f}, 20,  1, "T0111136_0"},
    {of_size_202, "S", {37.5f, 60, 15.8644f},   {25, 60, 9.9661f},      {},                       20,  1, "T0111137_0"},
    {of_size_202, "",  {37.5f, 60, 15.8644f},   {25, 60, 12.9153f},     {},                       16,  1, "T0111137_0"},
    {of_size_330, "",  {24.167f, 60, no_limit}, {},                     {},                       25, -1, "T307138_5"},
};
// clang-format on

const Machine* find_machine(const OperatingPoint& point) {
  const auto row = std::ranges::find_if(machines, [&](const Machine& row) {
    return std::ranges::count(row.type_codes, point.type_code) > 0 &&
           (row.length.empty() || point.length_letter == row.length);
  });
  return row == std::end(machines) ? nullptr : row;
}

const Drive* find_drive(const Machine& machine, const OperatingPoint& point) {
  const Drive* drive = point.drive_letter == drive::male        ? &machine.male
                       : point.drive_letter == drive::female    ? &machine.female
                       : point.drive_letter == drive::converter ? &machine.converter
                                                                : nullptr;
  // An empty entry has speed_max 0 and counts as no drive. That refuses a converter on 202 and 330
  // and a female drive on 330, whose column is -1 and must not be used as an index.
  return drive && drive->speed_max > 0 ? drive : nullptr;
}

// What only NRV 330 has: the lines of the low stages, and a valve for high pressures.
constexpr Line nrv_330_booster = {0.1613, 19.1935}, nrv_330_least = {-0.5, -50};
constexpr Real nrv_330_te_max = 10, nrv_330_port_from = 5;
// Condensing temperature from which the balancing valve is reported, a parabola over te: at -43 °C
// evaporating 38.0 °C, at -14 °C 52.8 °C. The diagram and test_port share it.
constexpr Real balancing_from(Real te) {
  return 0.7824f * te + 0.00476f * te * te + 62.85f;
}

void draw_nrv_330(LimitCheck& check, const RefrigerantLimits& row, const EnvelopeShape& shape) {
  const auto draw = [&](int number, int kind, const TemperaturePair& start, const TemperaturePair& end) {
    records::draw_line(check.envelope, number, kind, start, end);
  };
  const TemperatureLimits& limits = shape.limits;
  // The low-stage line is drawn between 10 and 20 °C condensing. For ammonia the upper line
  // reaches 10 °C at (10 - 125) / 2 = -57.5 and the lower line reaches 20 °C at 20 - 15 = 5, so it
  // runs from (-57.5, 10) to (5, 20).
  draw(2, 2, {std::max(row.upper.te_at(10), limits.te_min), 10}, {std::min(shape.lower.te_at(20), limits.te_max), 20});
  // This cuts off the cold corner: for ammonia from (-60, -20) on the left border to (-50, -25) on
  // the lower one.
  draw(3, 0, {limits.te_min, nrv_330_least.tc_at(limits.te_min)}, {nrv_330_least.te_at(limits.tc_min), limits.tc_min});
  draw(5, 5, {-43, balancing_from(-43)}, {-14, balancing_from(-14)});
  draw(6, 6, {nrv_330_port_from, shape.lower.tc_at(nrv_330_port_from)}, {nrv_330_port_from, limits.tc_max});
}

void draw_envelope(LimitCheck& check, const RefrigerantLimits& row, const Machine& machine,
                   const EnvelopeShape& shape) {
  const TemperatureLimits& limits = shape.limits;
  const Int code = check.point.medium;
  records::draw_limits(check.envelope, limits, row.medium == medium::r717 ? machine.ammonia_sheet : "");
  const DifferenceEdge edge = find_difference_edge(code, row, shape);
  // The corners start on the upper line at te_min and go round over the hot side. There are six
  // places, so edge.high fills two; without a pressure edge, low and high are equal as well.
  const TemperaturePair corners[] = {{limits.te_min, row.upper.tc_at(limits.te_min)},
                                     edge.low,
                                     edge.high,
                                     edge.high,
                                     {limits.te_max, shape.lower.tc_at(limits.te_max)},
                                     {shape.lower.te_at(limits.tc_min), limits.tc_min}};
  std::ranges::copy(corners, check.envelope.corner);
  // The flag is clear where the edge begins exactly in the corner of te_min and tc_max, and set
  // otherwise.
  check.envelope.corner_flag = edge.low.te != limits.te_min || edge.low.tc != limits.tc_max;
  if (check.point.type_code == nrv_330) {
    draw_nrv_330(check, row, shape);
  } else {
    draw_refrigerant_lines(check, row, shape, edge);
  }
  // The pressure becomes a dew temperature of the point's own medium and is drawn across the whole
  // te axis. Without a saturation temperature at 26 bar there is no line.
  constexpr Real design_pressure = 26e5f;  // Pa
  const auto tc = refrig::temperature_at(refrig::Side::dew, code, design_pressure);
  if (!tc) return;
  const Real(&axes)[4] = check.envelope.axis_range;
  for (int number : {10, 11}) records::draw_line(check.envelope, number, 0, {axes[1], *tc}, {axes[0], *tc});
}

/// NRV 202 has its own opinion on oil that injected liquid cools: not with propane, and in a single-stage unit only
/// where one of the unit's compressors is made for it.
void test_injection_of_202(LimitCheck& check, const RefrigerantLimits& row) {
  if (check.point.arrangement == Arrangement::cooled_outside) return;
  if (row.medium == medium::r290) check.report(Limit::injection_refrigerant);
  if (check.point.arrangement != Arrangement::single_stage_injection) return;
  // A blank family code marks a stage without a compressor, and such a stage can't give the
  // permission.
  const bool permitted = std::ranges::any_of(records::both_stages, [](records::Stage stage) {
    const auto& compressor = records::component_definitions.compressor[stage];
    return !compressor.family_code.blank() && compressor.injects_with_note();
  });
  if (!permitted) check.report(Limit::injection_tc_above);
}

/// The oil of the largest models flows by the pressure difference alone when that is high enough.
void test_oil_pump(LimitCheck& check) {
  const OperatingPoint& point = check.point;
  const Real difference = point.discharge_pressure - point.suction_pressure;
  // Stays 0 for types other than the two below, so they report no oil pump. The flow that the two
  // functions find is not used here, just their status.
  Status status = 0;
  if (point.type_code == nrv_202) find_nrv_202_oil_flow(difference, point.speed, point.medium, status);
  if (point.type_code == nrv_330) {
    const Int variant = point.length_letter == "S" ? 1 : point.length_letter == "L" ? 2 : 3;
    find_nrv_330_oil_flow(variant, difference, point.speed, point.medium, status);
  }
  if (status == least_oil_flow) check.report(Limit::oil_pump);
}

/// At small pressure ratios the port of the volume ratio opens too late.
void test_port(LimitCheck& check, const RefrigerantLimits& row) {
  const OperatingPoint& point = check.point;
  if (point.type_code == nrv_330) {
    if (point.tc >= balancing_from(point.te)) check.report(MachineLimit::balancing_valve);
    if (point.te >= nrv_330_port_from) check.report(MachineLimit::air_conditioning_port);
  }
  // The comparison of pressures below is made for these two refrigerants alone.
  if (row.medium != medium::r404n && row.medium != medium::r507n) return;
  constexpr Real volume_ratio = 3;
  Real exponent = 0;
  Status status = 0;
  // Gas compressed to a third of its volume reaches the suction pressure times 3 to the power of
  // the exponent. With an exponent of 1.1, for example, 2 bar become 6.7 bar, and a discharge
  // pressure below that is reported.
  refrig::find_isentropic_exponent(point.medium, point.suction_pressure, point.suction_temperature, exponent, status);
  if (status != 0) {
    check.report(Limit::unknown_refrigerant);
  } else if (point.suction_pressure * std::pow(volume_ratio, exponent) > point.discharge_pressure) {
    check.report(MachineLimit::air_conditioning_port);
  }
}

void test_drive(LimitCheck& check, const Drive& drive) {
  constexpr Real male_rotor_rpm = 2950;  // of the curves
  const OperatingPoint& point = check.point;
  // The rotor speed is reported just for a speed inside the window, so a point that fails the
  // window does not get both reports.
  const bool in_window = check.test_speed(60 * drive.speed_min, 60 * drive.speed_max);
  // With female drive the male rotor turns 1.5 times as fast: 30 1/s are 1800 rpm at the shaft and
  // 2700 rpm at the male rotor, below the 2950 of the curves. The 0.1 rpm below absorbs rounding.
  const Real rotor_rpm = 60 * point.speed * (point.drive_letter == drive::female ? 1.5f : 1);
  if (in_window && point.drive_letter != drive::converter && rotor_rpm < male_rotor_rpm - 0.1f) {
    check.report(MachineLimit::male_rotor, {male_rotor_rpm});
  }
  check.test_power(drive.power * point.speed);
}

}  // namespace

LimitFindings check_standard_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const Machine* machine = find_machine(point);
  const Drive* drive = machine ? find_drive(*machine, point) : nullptr;
  // Without a machine there is no drive either, so this test covers both and machine can be used
  // from here on.
  if (!drive) return check.refuse(Limit::unknown_compressor);
  const RefrigerantLimits* row = find_refrigerant_limits(point.medium);
  if (!row) return check.refuse(Limit::unknown_refrigerant);

  const bool is_330 = point.type_code == nrv_330;
  // The limits are copied because the next lines change them, while the refrigerant row is shared
  // by other checks.
  EnvelopeShape shape = {.limits = row->limits, .lower = row->lower, .difference_max = machine->difference_max};
  shape.booster_line = true;
  if (machine->female_drive >= 0) shape.female_drive_max = row->female_drive_tc_max[machine->female_drive];
  if (row->medium == medium::r404n || row->medium == medium::r507n) shape.limits.te_max = 5;
  // Must follow the limit for the two refrigerants above, since on NRV 330 the 10 °C replace their
  // 5 °C.
  if (is_330) shape.limits.te_max = nrv_330_te_max;
  draw_envelope(check, *row, *machine, shape);

  check.test_saturation(shape.limits);
  check.test_above(shape.lower);
  // A point that already broke the temperature limits or the lower line gets no further report
  // from the upper line.
  if (check.inside()) test_upper_line(check, *row);
  if (is_330) check.test_above(nrv_330_least);
  if (point.drive_letter == drive::female && point.tc > shape.female_drive_max) {
    check.report(Limit::female_drive, {shape.female_drive_max});
  }
  // The line separates the low stage from the single stage: at -40 °C evaporating it lies at 12.7
  // °C condensing. Length E may not run at or below it.
  const bool booster = point.tc <= nrv_330_booster.tc_at(point.te);
  if (is_330 && point.length_letter == "E" && booster) check.report(Limit::no_booster);

  if (point.type_code == nrv_202) test_injection_of_202(check, *row);
  // NRV 330 needs a refrigerant that allows injection, but is not tested against the injection
  // window or the economizer line.
  if (is_330) {
    if (!row->allows_injection() && point.arrangement != Arrangement::cooled_outside) {
      check.report(Limit::injection_refrigerant);
    }
  } else {
    test_injection(check, *row);
    test_injection_economizer(check, *row);
  }
  check.test_gas(-60, 150);
  test_oil_pump(check);
  check.test_pressure_difference(machine->difference_max);
  test_port(check, *row);
  test_drive(check, *drive);
  return check.found;
}

}  // namespace screw
