/*
 * Computes the property values of a refrigeration cycle for refrigerants with a formula family and
 * writes them, with a status per value, into the global `records::cycle_state`. Each entry point
 * picks a row of rules; the input temperatures are tested against its limits, then the parts of
 * the cycle that the mode asks for are filled one after another. Property calls go through the
 * family's `PropertyModel`, so the same steps serve every row. The common part runs first because
 * the suction and compression parts read the pressure and volume it stores. As the results are
 * global, two cycles must not be computed at the same time.
 */
#include "refrig/families/family_cycles.h"

#include <algorithm>
#include <iterator>

#include "records/cycle_statuses.h"
#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/property_models.h"

namespace refrig {
namespace {

namespace medium = records::medium;
using records::cycle_state;
using records::CycleValues;

using enum records::CyclePoint;
using records::PointStatuses, records::statuses_of;

// Tests the first `cells` cells, whether or not the current part wrote them. Cells 3 to 5 of the
// saturated vapour, for example, are not written in this class, so they must be zero on entry or
// the evaporating part reports a failure.
bool any_failed(PointStatuses row, int cells) {
  return std::any_of(row, row + cells, [](Int s) { return s != 0; });
}

/// What differs between the refrigerants. Temperatures in °C.
struct CycleRules {
  Int medium;
  const PropertyModel* family;
  Real lowest[3];  // tested in this order
  Real highest;
  bool has_liquid_transport = true;     // data for the liquid's cp, conductivity and viscosity
  bool ends_without_discharge = false;  // no discharge temperature: the rest is not computed
  Real least_latent_heat = 0;           // kJ/kg, less counts as a failure
};

// clang-format off
// The classic refrigerants begin where the fits of the liquid's conductivity, of its heat capacity and of the vapour's
// conductivity begin. R14 has no data below 0 °C and lies above its critical point there: it never passes.
constexpr CycleRules cycle_rules[] = {
    // medium family     lowest              highest
    { 1, &cfc_model,    {-100, -100,    0},  198},
    { 2, &cfc_model,    { -80,  -80,  -50},  112},
    { 3, &cfc_model,    {-100, -100, -100},   28.83f},
    { 4, &cfc_model,    {   0,    0,    0},  -45.65f, false},
    { 5, &cfc_model,    {   0,    0,    0},  178.5f,  false},
    { 6, &cfc_model,    { -80,  -80,  -70},   96.01f},
    { 7, &r23_model,    {-120, -120, -120},   25.911f, true, false, 1},
    { 8, &cfc_model,    {   0,    0,    0},  214.11f, false},
    { 9, &cfc_model,    { -40,  -40,  -20},  145.7f},
    {10, &cfc_model,    { -60,  -60,  -50},  105.5f},
    {11, &cfc_model,    { -80,  -80,  -70},   82.16f},
    {12, &cfc_model,    {   0,    0,    0},  115.32f, false},
    {13, &r13b1_model,  { -80,  -80,  -80},   67.1f},
    {14, &r134a_model,  { -60,  -60,  -60},   99},
    {21, &r717_model,   { -77,  -77,  -77},  105,     true, true},
};
// clang-format on

const CycleRules& rules_of(Int medium) {
  // The result is dereferenced without a test for the end, so `medium` must have a row; the entry
  // points below pass only codes that do.
  return *std::find_if(std::begin(cycle_rules), std::end(cycle_rules),
                       [medium](const CycleRules& rules) { return rules.medium == medium; });
}

// One computation for one refrigerant. It keeps references to the rules and the input, which must
// outlive it, and to the global values, which it fills in place.
class FamilyCycle {
 public:
  FamilyCycle(const CycleRules& rules, const CycleInput& input) : rules(rules), family(*rules.family), in(input) {}

  /// The limit that a temperature of the cycle oversteps, if one does.
  bool oversteps(Real& limit) const;
  Status fill();

 private:
  Status fill_common();
  Status fill_suction();
  Status fill_compression();
  Status fill_condensing();
  Status fill_evaporating();
  /// Heat capacity, conductivity and viscosity of the liquid. False: no density that the conductivity could start from.
  bool fill_liquid(Real celsius, Real volume, PointStatuses row, Real& heat_capacity, Real& conductivity,
                   Real& viscosity);

  Real ask(PropertyModel::One member, Real x, Int& reason) { return member(rules.medium, x, own_status, reason); }
  Real ask(PropertyModel::Two member, Real x, Real y, Int& reason) {
    return member(rules.medium, x, y, own_status, reason);
  }
  // Takes temperature before volume, the model's member volume before temperature. `volume` is a
  // copy here, so a member that changes its reference argument does not touch the stored value.
  Real enthalpy(Real pressure, Real celsius, Real volume, Int& reason) {
    return family.enthalpy_at_volume(rules.medium, pressure, volume, celsius, own_status, reason);
  }

  const CycleRules& rules;
  const PropertyModel& family;
  const CycleInput& in;
  CycleValues& value = cycle_state.value;
  Status own_status = 0;  // formula families give their reasons only
};

// The negated comparisons make NaN count as overstepping. The order decides which limit is
// reported: for code 1, with lowest values -100, -100 and 0, a coldest temperature of -120 gives
// -100, while -50 passes the first two and gives 0.
bool FamilyCycle::oversteps(Real& limit) const {
  for (const Real lowest : rules.lowest)
    if (!(in.coldest() >= lowest)) return limit = lowest, true;
  if (!(in.warmest() <= rules.highest)) return limit = rules.highest, true;
  return false;
}

/// A failure in one part of the cycle leaves the others worth having, but for the ones that return at once.
Status FamilyCycle::fill() {
  Status status = fill_common();
  // The latest failure wins and a later success does not clear it: 10 from the common part
  // survives a good suction part, but becomes 1 if the condensing part returns `bad_temperature`.
  const auto note = [&status](Status found) { status = found ? found : status; };
  if (in.wants(CycleMode::suction)) note(fill_suction());
  if (in.wants(CycleMode::compression)) {
    note(fill_compression());
    // Cell 7 holds the status of the isentropic temperature. `status` is already `failed_call`
    // here, since `fill_compression` returned it.
    if (rules.ends_without_discharge && statuses_of(discharge)[7]) return status;
  }
  if (in.wants(CycleMode::condensing)) note(fill_condensing());
  // Of the parts run so far, only the condensing one can return this status, when it has no liquid
  // volume to work with.
  if (status == member::bad_temperature) return status;
  if (in.wants(CycleMode::evaporating)) note(fill_evaporating());
  // Needs liquid enthalpy from the common part and the other two values from the evaporating part,
  // hence the full mode and a good status. With 240, 180 and 200 kJ/kg the fraction is (240 - 180)
  // / 200 = 0.3.
  if (in.mode == CycleMode::everything && !status)
    value.flash_fraction = (value.liquid_enthalpy - value.evaporating_liquid_enthalpy) / value.latent_heat;
  return status;
}

// The return value covers the two enthalpies behind the refrigerating effect. It has to be formed
// here, because the condensing and evaporating parts later reuse both of their cells. Failures of
// the suction pressure and the two volumes stay in cells 0, 1 and 6 of the suction row, where
// `fill_suction` counts them.
Status FamilyCycle::fill_common() {
  PointStatuses row = statuses_of(suction);
  value.suction_pressure = ask(family.saturation_pressure, in.suction_saturation(), row[0]);
  value.suction_volume = ask(family.vapour_volume, value.suction_pressure, in.suction, row[1]);
  const Real outlet_volume = ask(family.vapour_volume, value.suction_pressure, in.evaporator_outlet(), row[6]);
  Int& outlet_failed = statuses_of(saturated_vapour)[2];
  const Real outlet_enthalpy = enthalpy(value.suction_pressure, in.evaporator_outlet(), outlet_volume, outlet_failed);
  Int& liquid_failed = statuses_of(liquid_line)[2];
  value.liquid_enthalpy = ask(family.liquid_enthalpy, in.liquid, liquid_failed);
  value.refrigerating_effect = outlet_enthalpy - value.liquid_enthalpy;
  return outlet_failed || liquid_failed ? member::failed_call : member::good;
}

Status FamilyCycle::fill_suction() {
  PointStatuses row = statuses_of(suction);
  // The CFC family leaves the enthalpy's status in the first cell.
  Int& enthalpy_cell = &family == &cfc_model ? row[0] : row[2];
  value.suction_enthalpy = enthalpy(value.suction_pressure, in.suction, value.suction_volume, enthalpy_cell);
  const Real saturation = in.suction_saturation();
  // The model's transport members and its heat capacity take the saturation temperature first,
  // then the vapour's own temperature.
  value.suction_heat_capacity = ask(family.vapour_heat_capacity, saturation, in.suction, row[3]);
  value.suction_conductivity = ask(family.vapour_conductivity, saturation, in.suction, row[4]);
  value.suction_viscosity = ask(family.vapour_viscosity, saturation, in.suction, row[5]);
  return any_failed(row, 7) ? member::failed_call : member::good;
}

// Follows an isentropic compression: the entropy at suction, then the temperature that has the
// same entropy at the discharge pressure, then the remaining values at that temperature. Each step
// uses the result of the one before.
Status FamilyCycle::fill_compression() {
  PointStatuses row = statuses_of(discharge);
  const Real saturation = in.discharge_saturation();
  value.suction_entropy = ask(family.vapour_entropy, value.suction_volume, in.suction, row[6]);
  value.discharge_pressure = ask(family.saturation_pressure, saturation, row[0]);
  const Real pressure = value.discharge_pressure;
  value.isentropic_temperature = ask(family.temperature_from_entropy, pressure, value.suction_entropy, row[7]);
  if (rules.ends_without_discharge && row[7]) return member::failed_call;
  const Real celsius = value.isentropic_temperature;
  value.isentropic_volume = ask(family.vapour_volume, pressure, celsius, row[1]);
  value.isentropic_enthalpy = enthalpy(pressure, celsius, value.isentropic_volume, row[2]);
  value.discharge_heat_capacity = ask(family.vapour_heat_capacity, saturation, celsius, row[3]);
  value.discharge_conductivity = ask(family.vapour_conductivity, saturation, celsius, row[4]);
  value.discharge_viscosity = ask(family.vapour_viscosity, saturation, celsius, row[5]);
  return any_failed(row, 8) ? member::failed_call : member::good;
}

// The three results are written through references, so on an early return they keep what they held
// before.
bool FamilyCycle::fill_liquid(Real celsius, Real volume, PointStatuses row, Real& heat_capacity, Real& conductivity,
                              Real& viscosity) {
  if (!rules.has_liquid_transport) {
    // Without data nothing is asked, and the cells are cleared so that `any_failed` does not count
    // them.
    row[3] = row[4] = row[5] = 0;
    return true;
  }
  // The CFC adapter for the conductivity takes 1 / volume as density, so a zero volume has to stop
  // here.
  if (&family == &cfc_model && volume == 0) return false;
  heat_capacity = ask(family.liquid_heat_capacity, celsius, row[3]);
  conductivity = ask(family.liquid_conductivity, volume, celsius, row[4]);
  viscosity = ask(family.liquid_viscosity, celsius, row[5]);
  return true;
}

Status FamilyCycle::fill_condensing() {
  PointStatuses row = statuses_of(liquid_line);
  value.condensing_pressure = ask(family.saturation_pressure, in.tc, row[0]);
  // Not initialised: the code relies on each member setting its reason on success as well as on
  // failure.
  Int vapour_failed[2];
  const Real vapour_volume = ask(family.vapour_volume, value.condensing_pressure, in.tc, vapour_failed[0]);
  value.condensing_vapour_enthalpy = enthalpy(value.condensing_pressure, in.tc, vapour_volume, vapour_failed[1]);
  value.condensing_pressure_copy = value.condensing_pressure;
  value.condensing_liquid_enthalpy = ask(family.liquid_enthalpy, in.tc, row[2]);
  value.liquid_volume = ask(family.liquid_volume, in.liquid, row[1]);
  // Each of these two cells stands for a vapour and a liquid value.
  if (!row[1]) row[1] = vapour_failed[0];
  // The liquid's failure takes precedence; the vapour's shows only where the liquid value
  // succeeded.
  if (!row[2]) row[2] = vapour_failed[1];
  if (!fill_liquid(in.liquid, value.liquid_volume, row, value.liquid_heat_capacity, value.liquid_conductivity,
                   value.liquid_viscosity))
    return member::bad_temperature;
  return any_failed(row, 6) ? member::failed_call : member::good;
}

Status FamilyCycle::fill_evaporating() {
  PointStatuses row = statuses_of(saturated_liquid);
  value.evaporating_pressure = ask(family.saturation_pressure, in.te, row[0]);
  value.evaporating_liquid_volume = ask(family.liquid_volume, in.te, row[1]);
  value.evaporating_liquid_enthalpy = ask(family.liquid_enthalpy, in.te, row[2]);
  if (!fill_liquid(in.te, value.evaporating_liquid_volume, row, value.evaporating_liquid_heat_capacity,
                   value.evaporating_liquid_conductivity, value.evaporating_liquid_viscosity))
    return member::bad_temperature;

  PointStatuses vapour = statuses_of(saturated_vapour);
  value.evaporating_vapour_volume = ask(family.vapour_volume, value.evaporating_pressure, in.te, vapour[1]);
  value.evaporating_vapour_enthalpy =
      enthalpy(value.evaporating_pressure, in.te, value.evaporating_vapour_volume, vapour[2]);
  // Two pressures one degree apart give a central difference, so its reciprocal is the change of
  // saturation temperature per Pa: 295000 and 285000 Pa give 1 / 10000 = 0.0001 K/Pa.
  const Real above = ask(family.saturation_pressure, in.te + 0.5f, vapour[0]);
  const Real below = ask(family.saturation_pressure, in.te - 0.5f, vapour[6]);
  // Equal pressures would make the next line divide by zero. Returning here leaves the latent heat
  // unset.
  if (above == below) return member::bad_temperature;
  value.saturation_slope = 1 / (above - below);
  value.latent_heat = ask(family.latent_heat, in.te, vapour[7]);
  const bool failed = any_failed(row, 6) || any_failed(vapour, 8) || value.latent_heat < rules.least_latent_heat;
  return failed ? member::failed_call : member::good;
}

// The limits are tested before any value is filled. `limit` stays 0 unless a temperature oversteps
// one, so it tells this case from the `bad_temperature` that `fill` may return.
Status compute(Int medium, const CycleInput& input, Real& limit) {
  FamilyCycle cycle(rules_of(medium), input);
  limit = 0;
  return cycle.oversteps(limit) ? member::bad_temperature : cycle.fill();
}

}  // namespace

Status compute_cfc_cycle(Int medium, const CycleInput& cycle, Real& limit) {
  limit = 0;
  // Foreign codes must be turned away before `compute`, whose table search expects a match.
  if (medium < medium::r11 || medium > medium::rc318 || medium == medium::r23) return member::unknown_code;
  // Refrigerants without data for the liquid keep this mark.
  CycleValues& value = cycle_state.value;
  // Set for every code of the family, so the mark also remains where the mode skips a part or a
  // part returns before its liquid values; otherwise `fill_liquid` overwrites it.
  value.liquid_heat_capacity = value.liquid_conductivity = value.liquid_viscosity = 100;
  value.evaporating_liquid_heat_capacity = value.evaporating_liquid_conductivity = 100;
  value.evaporating_liquid_viscosity = 100;
  return compute(medium, cycle, limit);
}

Status compute_r23_cycle(const CycleInput& cycle, Real& limit) {
  return compute(medium::r23, cycle, limit);
}
Status compute_r13b1_cycle(const CycleInput& cycle, Real& limit) {
  return compute(medium::r13b1, cycle, limit);
}
Status compute_r134a_cycle(const CycleInput& cycle, Real& limit) {
  return compute(medium::r134a, cycle, limit);
}
Status compute_r717_cycle(const CycleInput& cycle, Real& limit) {
  return compute(medium::r717, cycle, limit);
}

}  // namespace refrig
