/*
 * Measures a finished rating against mechanical, pressure and temperature limits and turns what it
 * exceeds into a list of findings. `check_rating` passes one `Findings` collector from check to
 * check, so the sequence of the calls and of the tests inside them is the sequence of the result
 * and has to follow the enumeration. The checks only read the records. The wording stays apart
 * from the tests, in one table that `section_of` and `text_of` search by finding.
 */
#include "kesto/rating_checks.h"

#include <algorithm>
#include <cmath>

#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

namespace refrigerant = kestofluids::refrigerant;
using enum Finding;

struct FindingText {
  Finding finding;
  std::string_view section, text;
};
// Rows are found by their first member and not by position, so their order is free, but each
// `Finding` needs one. The section names also go into the element names of the page, where a
// changed spelling would no longer match.
constexpr FindingText finding_texts[] = {
    {oil_compatibility_unknown, "System", "Oil and refrigerant compatibility is unknown."},
    {oil_unusual, "System", "This oil and refrigerant normally are not used together."},
    {oil_incompatible, "System", "This oil and refrigerant are not compatible!"},
    {above_package_pressure, "Package", "Discharge pressure exceeds 300 psig"},
    {near_package_pressure, "Package", "Discharge pressure is near 300 psig"},
    {too_fast, "Compressor", "Maximum compressor speed exceeded."},
    {too_slow, "Compressor", "Below the minimum compressor speed."},
    {low_suction_flow, "Compressor", "Low suction flow - speed could be too slow!"},
    {discharge_too_hot, "Compressor", "Maximum discharge temperature exceeded."},
    {suction_too_cold, "Compressor", "Suction temperature is below limit."},
    {suction_too_hot, "Compressor", "Suction temperature is above limit."},
    {discharge_pressure_too_high, "Compressor", "Maximum discharge pressure exceeded."},
    {temperature_differential_too_high, "Compressor", "Maximum temperature differential exceeded."},
    {bearing_oil_too_hot, "Compressor", "Maximum bearing oil temperature exceeded."},
    {too_little_oil, "Compressor", "Oil flow is below minimum required."},
    {too_much_oil, "Compressor", "Oil flow is higher than maximum permitted."},
    {needs_viton, "Compressor", "Viton o-rings are required for this refrigerant."},
    {ports_not_checked, "Compressor", "Discharge porting limits not checked -- port areas not available."},
    {ports_too_small, "Compressor", "Standard discharge ports might not be adequate."},
    {temperature_cutout, "Micro", "Discharge temperature exceeds default cut-out limit"},
    {temperature_alarm, "Micro", "Discharge temperature exceeds default alarm limit"},
    {pressure_cutout, "Micro", "System pressure is above default cutout point"},
    {pressure_alarm, "Micro", "System pressure is above default alarm point"},
};

// The search result is dereferenced without a comparison with the end, which relies on the table
// having a row for the finding asked for. The reference stays valid because the table is static.
const FindingText& row_of(Finding finding) {
  return *std::ranges::find(finding_texts, finding, &FindingText::finding);
}

struct Findings {
  std::vector<Finding> found;

  // Hands the condition back so that a caller can try a milder finding only when the graver one
  // did not apply, or can stop when there is nothing left to check.
  bool add_if(bool condition, Finding finding) {
    if (condition) found.push_back(finding);
    return condition;
  }
};

// The tests are independent of each other, so one compressor can collect several findings. All
// comparisons are strict: a value that lies exactly on its limit is still accepted.
void check_limits(const CompressorRatingRecord& c, Findings& findings) {
  const CompressorLimits& limits = c.geometry.limits;
  findings.add_if(c.drive_speed > limits.highest_speed, too_fast);
  findings.add_if(c.drive_speed < limits.lowest_speed, too_slow);
  // A tenth of what the rotors sweep when the motor runs at 3600 rpm.
  findings.add_if(c.suction_volume_flow < c.geometry.swept_volume * 0.1 * 3600 * c.gear.ratio, low_suction_flow);
  findings.add_if(c.discharge.t > limits.highest_discharge_temperature, discharge_too_hot);
  findings.add_if(c.suction.t < limits.lowest_suction_temperature, suction_too_cold);
  findings.add_if(c.suction.t > limits.highest_suction_temperature, suction_too_hot);
  findings.add_if(c.discharge.p > limits.highest_discharge_pressure, discharge_pressure_too_high);
  // The absolute value makes the limit hold whichever of the two sides is the warmer.
  findings.add_if(std::abs(c.discharge.t - c.suction.t) > limits.highest_temperature_differential,
                  temperature_differential_too_high);
  findings.add_if(c.bearing_oil.temperature > limits.highest_bearing_oil_temperature, bearing_oil_too_hot);
  // The least oil flow grows with the pressure difference. At 200 psi it is 200 * 2.5e-5 = 0.005
  // of the swept flow, while the upper limit in the next test is about 0.15 of it at any pressure.
  findings.add_if(c.oil_volume_flow < (c.discharge.p - c.suction.p) * 2.5e-5 * c.swept_flow(), too_little_oil);
  findings.add_if(c.oil_volume_flow > c.swept_flow() * 0.7481 / 5, too_much_oil);
  findings.add_if(c.refrigerant == refrigerant::r1270, needs_viton);
}

// A negative port area marks one that is not available. It gives a finding of its own and ends the
// check, since the velocity would mean nothing.
void check_discharge_port(const CompressorRatingRecord& c, Findings& findings) {
  const double area = c.geometry.discharge_port_area;
  if (findings.add_if(area < 0, ports_not_checked)) return;
  // The load is a percentage, and dividing by it raises the velocity at part load: half load
  // doubles it and so makes the pressure drop four times as large. 60 turns minutes into seconds
  // and 144 square inches into square feet.
  const double velocity = 0.65 / (c.load / 100) * c.total_flow * c.discharge.v / (area * 0.55 * 60 / 144);  // ft/s
  const double drop = velocity * velocity / c.discharge.v / 4633.056;                                       // psi
  // The permitted drop has a fixed part and one that grows with the compression. With 100 psi
  // between suction and discharge it is 21.054 + 4.227 = 25.281 psi.
  findings.add_if(drop > 0.21054 * (c.discharge.p - c.suction.p) + 4.227, ports_too_small);
}

void check_controller(const SystemRatingRecord& system, Findings& findings) {
  const double discharge = system.package.compressor.discharge.t;
  // The cut-out hides the alarm, so that one temperature gives one finding at most: 213 °F reports
  // the cut-out, 207 °F the alarm and 204 °F nothing.
  if (!findings.add_if(discharge >= 212, temperature_cutout)) findings.add_if(discharge >= 205, temperature_alarm);
  const bool ammonia = system.refrigerant == refrigerant::r717;
  // Pressure settings are known here for R717 and R22 alone. Other refrigerants leave after the
  // temperature test.
  if (!ammonia && system.refrigerant != refrigerant::r22) return;
  const double pressure = system.condenser.liquid.p;
  if (!findings.add_if(pressure >= (ammonia ? 225 : 270), pressure_cutout))
    findings.add_if(pressure >= (ammonia ? 215 : 265), pressure_alarm);
}

}  // namespace

std::vector<Finding> check_rating(const SystemRatingRecord& system) {
  Findings findings;
  // A compatible pair adds nothing, and the other three verdicts exclude each other.
  const Compatibility oil = OilRefrigerantCompatibility(system.package.oil, system.refrigerant);
  findings.add_if(oil == Compatibility::unknown, oil_compatibility_unknown);
  findings.add_if(oil == Compatibility::unusual, oil_unusual);
  findings.add_if(oil == Compatibility::incompatible, oil_incompatible);
  const CompressorRatingRecord& compressor = system.package.compressor;
  // The record holds absolute pressure and the texts speak of gauge pressure: 300 psig is 314.7
  // psia. At 290 psia only the nearer warning is added, at 320 psia only the graver one.
  if (!findings.add_if(compressor.discharge.p > 314.7, above_package_pressure))
    findings.add_if(compressor.discharge.p > 284.7, near_package_pressure);
  check_limits(compressor, findings);
  check_discharge_port(compressor, findings);
  check_controller(system, findings);
  return findings.found;
}

std::string_view section_of(Finding finding) {
  return row_of(finding).section;
}

std::string_view text_of(Finding finding) {
  return row_of(finding).text;
}

// Returns the verdict of the first row that holds both the refrigerant and the oil. R717 has three
// rows with different oils, so oil 2 gives `unusual` and oil 13 `incompatible`. An oil added to a
// second row of the same refrigerant would make the row order matter.
Compatibility OilRefrigerantCompatibility(Int oil, Int index) {
  using namespace refrigerant;
  using enum Compatibility;
  // Static, so the vectors are built on the first call and not for each question.
  static const struct {
    std::vector<Int> refrigerants, oils;
    Compatibility verdict;
  } rows[] = {
      {{r12, r22, r502}, {2, 5, 6, 7}, compatible},
      {{r23}, {13, 29}, compatible},
      {{r114}, {2}, compatible},
      {{r134a, r404a, r410a, r507}, {13}, compatible},
      {{r717}, {3, 4, 9, 10, 11}, compatible},
      {{r717}, {2}, unusual},
      {{r717}, {13, 29, 30}, incompatible},
      {{r744, r1270}, {14}, compatible},
      {{r170}, {3}, compatible},
      {{r290}, {12}, compatible},
  };
  for (const auto& row : rows)
    if (std::ranges::count(row.refrigerants, index) > 0 && std::ranges::count(row.oils, oil) > 0) return row.verdict;
  // A pair without a row is reported as unknown rather than taken for compatible.
  return unknown;
}

}  // namespace kesto
