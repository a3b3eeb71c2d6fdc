/*
 * Checks the types 7, 10, 11 and 12 by rpm, power and a lower line that depends on the condensing
 * temperature. The machine is found by type code and length letter, and its `standard` flag then
 * decides between two sets of rules: standard machines draw their own envelope and report
 * low-stage operation, the others take fewer refrigerants and have a special limit for length B.
 * After the temperature tests come injection, economizer, gas, pressure difference and drive. The
 * order matters where the upper line may replace the limit found before it.
 */
#include <algorithm>
#include <string>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

namespace screw {
namespace {

namespace drive = records::drive;
namespace medium = records::medium;
namespace message = records::message;
using records::Line;
using records::stage_messages;
using records::TemperaturePair;

struct Machine {
  // One row can serve several types, with the words separated by spaces: "7S 12S" fits type 7 or
  // 12 with length S.
  std::string_view name;  // type codes and length letter
  // Here and in `power`, the index is the bool for female drive: 0 is male, 1 is female.
  Real speed_min[2];      // rpm with male and female drive
  Real power[2];          // kW for each 1/s
  Real difference_max;    // bar
  Int female_drive;       // column of its condensing temperature
  bool standard;          // has an envelope of its own, and no low stage
};

// clang-format off
// type, length  speed         power              bar
constexpr Machine machines[] = {
    {"10",       {1500, 1000}, {3.1526f, 3.1526f}, 20, 0, false},
    {"11H",      {1500, 1000}, {7.1187f, 5.0848f}, 20, 1, false},
    {"11B",      {1500, 1000}, {7.1187f, 5.0848f},  8, 1, false},
    {"7S 12S",   {1450,  950}, {2.0339f, 1.261f},  20, 0, true},
    {"7L 12L",   {1450,  950}, {2.0339f, 1.5864f}, 20, 0, true},
};
// clang-format on

/// The lowest condensing temperature follows one of three lines, by how warm it is: from the first of the two
/// temperatures on the second line, from the other on the third.
struct LowerLines {
  Int medium;
  // With -999 the second line holds over the whole low stage, which is why the first line may stay
  // empty in those rows.
  Real second_from;
  // The first two serve the low stage, the third the single stage. For ammonia the first two meet
  // at (-30, -10), just where second_from changes between them.
  Line line[3];
};

// clang-format off
constexpr LowerLines lower_lines[] = {
    {medium::r22,    -10, {{0.5, 5},           {1, 20},             {0.714286, 22.1429}}},
    {medium::r717,   -10, {{0.5, 5},           {1, 20},             {0.714286, 22.1429}}},
    {medium::r134a, -999, {{},                 {0.625, 18.125},     {0.9090909, 33.181816}}},
    {medium::r23,   -999, {{},                 {0.83333, 10},       {0.83333, 10}}},
    {medium::r404n, -999, {{},                 {1, 25},             {1, 25}}},
    {medium::r507n, -999, {{},                 {1, 25},             {1, 25}}},
    {medium::r407n, -999, {{},                 {1, 10},             {1, 15}}},
    {medium::r290,   -10, {{0.6, 11},          {0.83333, 19.1667},  {0.77777, 26.6667}}},
    {medium::r600,    35, {{0.6, 32},          {0.77777, 31.1111},  {0.88888, 38.8888}}},
    {medium::r600a,   20, {{0.5, 25},          {0.77777, 27.7777},  {0.88888, 37.2222}}},
    {medium::r1270,  -10, {{0.5714, 7.142857}, {0.83333, 15},       {0.83333, 23.333332}}},
};
// clang-format on

const Machine* find_machine(const OperatingPoint& point) {
  const std::string type = std::to_string(point.type_code), name = type + point.length_letter.str();
  const auto row = std::ranges::find_if(machines, [&](const Machine& row) {
    // The bare type finds rows without a letter, so "10" fits with every length, while type 11
    // needs its H or B to match.
    return models::holds_word(row.name, type) || models::holds_word(row.name, name);
  });
  return row == std::end(machines) ? nullptr : row;
}

/// The diagram begins where a single stage does.
void draw_envelope(LimitCheck& check, const RefrigerantLimits& row, const EnvelopeShape& shape) {
  constexpr std::string_view sheets[] = {"22", "717", "404A", "507"};
  constexpr Int media[] = {medium::r22, medium::r717, medium::r404n, medium::r507n};
  const auto place = std::ranges::find(media, row.medium) - media;
  std::string sheet;
  // A refrigerant outside the list gives a place equal to the list's size, and the sheet name
  // stays empty. For ammonia and length S it becomes "110-S/717".
  if (place < std::ssize(media)) sheet = "110-" + check.point.length_letter.str() + "/" + std::string(sheets[place]);

  const auto& limits = shape.limits;
  records::draw_limits(check.envelope, limits, sheet);
  // The shape starts at the single stage, so the axis is set again from the full range of the
  // refrigerant, for ammonia at -60 - 10 = -70 °C. It must follow draw_limits to have the last
  // word.
  check.envelope.axis_range[1] = row.limits.te_min - 10;
  const DifferenceEdge edge = find_difference_edge(check.point.medium, row, shape);
  // The first corner lies on the upper line, because the caller chose te_min as the place where
  // that line passes tc_min.
  const TemperaturePair corners[] = {{limits.te_min, limits.tc_min},
                                     edge.low,
                                     edge.high,
                                     {limits.te_max, limits.tc_max},
                                     {limits.te_max, shape.lower.tc_at(limits.te_max)},
                                     {shape.lower.te_at(limits.tc_min), limits.tc_min}};
  std::ranges::copy(corners, check.envelope.corner);
  draw_refrigerant_lines(check, row, shape, edge);
}

void test_economizer(LimitCheck& check, const RefrigerantLimits& row, const Machine& machine, bool booster) {
  const OperatingPoint& point = check.point;
  if (point.economizer_mode < records::economizer::open) return;
  if (machine.standard) {
    test_injection_economizer(check, row);
    return;
  }
  // On the machines that are not standard, an economizer is accepted in the single stage with R22
  // or ammonia; other combinations are reported here.
  if (booster || (row.medium != medium::r22 && row.medium != medium::r717)) check.report(Limit::economizer_booster);
  constexpr Real te_max = -20;  // °C, with economizer and injected liquid
  if (point.arrangement == Arrangement::single_stage_injection && (point.te > te_max || point.tc > row.limits.tc_max)) {
    // If both temperatures are too high, the evaporating one is named: the report then carries
    // -20, otherwise the tc_max of the refrigerant.
    check.report(Limit::injection_economizer, {point.te > te_max ? te_max : row.limits.tc_max});
  }
}

void test_drive(LimitCheck& check, const Machine& machine) {
  const OperatingPoint& point = check.point;
  const bool female = point.drive_letter == drive::female;
  constexpr Real slowest_converter = 2500, slowest_standard = 2900, fastest = 3600;  // rpm
  const Real rpm = 60 * point.speed;
  // A converter is not tested against the speed window. It gets a report below 2500 rpm, and its
  // power comes from the male column because `female` is false.
  if (point.drive_letter == drive::converter) {
    if (rpm < slowest_converter) check.report(MachineLimit::converter_data, {slowest_converter});
  } else {
    check.test_speed(machine.speed_min[female], fastest);
    // Between 1450 and 2900 rpm a male drive passes the window above but still gets this second
    // report.
    if (machine.standard && rpm < slowest_standard) check.report(MachineLimit::below_2900);
  }
  check.test_power(machine.power[female] * point.speed);
}

}  // namespace

LimitFindings check_type_10_to_12_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const Machine* machine = find_machine(point);
  const bool converter = point.drive_letter == drive::converter && point.type_code == models::type::nrv_110;
  if (!machine || !(point.drive_letter == drive::male || point.drive_letter == drive::female || converter)) {
    return check.refuse(Limit::unknown_compressor);
  }
  const RefrigerantLimits* row = find_refrigerant_limits(point.medium);
  // Machines that are not standard are limited to these six, while standard ones take every
  // refrigerant that has a row.
  constexpr Int older_media[] = {medium::r22, medium::r717, medium::r134a, medium::r23, medium::r404n, medium::r507n};
  if (!row || (!machine->standard && std::ranges::count(older_media, row->medium) == 0)) {
    return check.refuse(Limit::unknown_refrigerant);
  }

  // The result is used without a test for the end, so a refrigerant added to the general table
  // needs a row in lower_lines too. Both hold the same eleven at present.
  const LowerLines& lower = *std::ranges::find(lower_lines, row->medium, &LowerLines::medium);
  const bool booster = point.tc <= row->booster_below;
  records::TemperatureLimits limits = row->limits;
  if (row->medium == medium::r600) limits.tc_min = 20;
  if (row->medium == medium::r1270) limits.tc_min = -30;
  if (machine->standard) {
    EnvelopeShape shape = {.limits = limits, .lower = lower.line[2]};
    // The drawn shape is cut off at the start of the single stage, for ammonia at 15 °C condensing
    // and (15 - 125) / 2 = -55 °C evaporating. The tests below keep the wider `limits`.
    shape.limits.tc_min = row->booster_below;
    shape.limits.te_min = row->upper.te_at(row->booster_below);
    shape.female_drive_max = row->female_drive_tc_max[machine->female_drive];
    draw_envelope(check, *row, shape);
    if (row->medium == medium::r23) limits.tc_min = -65;
  }

  check.test_saturation(limits);
  // Ammonia at 10 °C condensing is a low stage and above -10, so the second line counts; at -20 °C
  // evaporating it asks for at least 0 °C. At -15 °C condensing the first line would apply, at 30
  // °C the third.
  check.test_above(lower.line[!booster ? 2 : point.tc > lower.second_from ? 1 : 0]);
  // The limit found so far is set aside and the field emptied, so that the upper line can enter
  // its own. If that line is kept, the earlier limit is put back; otherwise it stays replaced.
  const Limit first = check.found.limit;
  check.found.limit = Limit::none;
  // The upper line says more than the limits before it.
  if (test_upper_line(check, *row)) check.found.limit = first;

  const Real female_drive_max = row->female_drive_tc_max[machine->female_drive];
  if (point.drive_letter == drive::female && point.tc > female_drive_max)
    check.report(Limit::female_drive, {female_drive_max});
  const bool long_rotor = !machine->standard && point.length_letter == "B";
  if (long_rotor && !booster) {
    // Its own limit counts, not the general one that may stand there already.
    stage_messages.clear(message::stage::tc_too_high);
    check.report(Limit::tc_above, {row->booster_below});
  }
  test_injection(check, *row);
  test_economizer(check, *row, *machine, booster);
  check.test_gas(-50, 150);
  // The boundary belongs to the low stage: at exactly 15 °C condensing ammonia is still reported
  // here.
  if (machine->standard && booster) check.report(Limit::standard_booster, {row->booster_below});

  check.test_pressure_difference(machine->difference_max);
  test_drive(check, *machine);
  return check.found;
}

}  // namespace screw
