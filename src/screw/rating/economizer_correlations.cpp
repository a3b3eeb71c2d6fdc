/*
 * Estimates from fitted polynomials what an economizer adds to a compressor. One entry picks its
 * fits by refrigerant and pressure ratio, the other by type code, refrigerant and volume ratio.
 * Both refuse input without a fit, settle the approach, and derive vessel temperature, leaving
 * liquid temperature and a factor on the shaft power. A shared last step turns these three into
 * flows, capacities, powers and COP gain in the rating. A status other than 0 comes with a raised
 * error, and the rating may then be partly updated.
 */
#include "screw/rating/economizer_correlations.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "models/stage_states.h"
#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/stage_data.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/vapour.h"
#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {
namespace {

namespace type = models::type;
using refrig::pressure_at;
using refrig::Side;
using refrig::temperature_at;

namespace medium = records::medium;
using medium::r12, medium::r22, medium::r717;

using models::StageError;

Status fail(Status status, StageError error, std::initializer_list<Real> values = {}) {
  models::raise_error(error, values);
  return status;
}

/// Everything that follows from the temperatures of vessel and leaving liquid and from the factor of the shaft power.
/// False when a property fails.
bool store_results(EconomizerRating& rating, double temperature, double leaving, double power_factor) {
  const auto pressure = pressure_at(Side::dew, rating.medium, Real(temperature));
  if (!pressure) return false;
  // Gas from a closed economizer counts as 8 K above the dew temperature, except for R717;
  // otherwise it is taken as saturated.
  const bool superheated = rating.mode == records::economizer::closed && rating.medium != r717;
  const Real vapour = Real(temperature + (superheated ? 8 : 0));
  Status status = 0, member_status = 0;
  Real volume = refrig::vapour_volume(rating.medium, *pressure, vapour, status, member_status);
  if (status != 0) return false;
  rating.vapour_enthalpy =
      refrig::vapour_enthalpy_at_volume(rating.medium, *pressure, volume, vapour, status, member_status);
  if (status != 0) return false;

  // Starts at the entering enthalpy, so that flash and economizer capacity become 0 when nothing
  // is cooled.
  Real liquid = rating.liquid_enthalpy;
  if (leaving < rating.liquid_temperature) {
    liquid = refrig::liquid_enthalpy(rating.medium, Real(leaving), status, member_status);
    if (status != 0) return false;
  } else {  // nothing to cool
    // With factor 1 and unchanged liquid the powers equal those without port gas and the COP gain
    // is exactly 1.
    leaving = rating.liquid_temperature;
    power_factor = 1;
  }
  // Heat balance per kg of main flow: the evaporating part takes up what the rest gives off.
  // Cooling from 250 to 220 with vapour at 400 gives 30 / 150 = 0.2 kg of port gas per kg.
  const Real flash =
      std::max((rating.liquid_enthalpy - liquid) / (rating.vapour_enthalpy - rating.liquid_enthalpy), 0.0f);
  const Real effect = rating.evaporator_enthalpy - liquid;
  rating.temperature = Real(temperature);
  rating.pressure = *pressure;
  rating.leaving_temperature = Real(leaving);
  rating.port_flow = flash * rating.mass_flow;
  rating.port_flow_min_load = flash * rating.mass_flow_min_load;
  rating.cooling_capacity = effect * rating.mass_flow;
  rating.cooling_capacity_min_load = effect * rating.mass_flow_min_load;
  rating.economizer_capacity = std::max((rating.liquid_enthalpy - liquid) * rating.mass_flow, 0.0f);
  rating.shaft_power_with_port = Real(power_factor * rating.shaft_power);
  rating.shaft_power_with_port_min_load = Real(power_factor * rating.shaft_power_min_load);
  // Gain in cooling effect over gain in power: an effect raised from 150 to 180 at a factor of 1.1
  // gives 180 / 165 = 1.09.
  rating.cop_gain = Real(effect / ((rating.evaporator_enthalpy - rating.liquid_enthalpy) * power_factor));
  return true;
}

// --- By the pressure ratio ----------------------------------------------------------------------------------------

/// Both polynomials of the pressure ratio with the ends of their ranges.
struct RatioFits {
  const float (&economizer_pressure)[2][7];  // over suction pressure, up to 5 and above
  const float (&gain)[3][7];
  // A ratio equal to an end still belongs to the range below it.
  double gain_ends[2];
};
// Stands in as an upper end beyond real pressure ratios, so the third gain row stays out of use.
constexpr double no_end = 1e9;
constexpr RatioFits r22_fits = {curves::economizer_pressure_r22, curves::economizer_gain_r22, {6, 15}};
constexpr RatioFits r134a_fits = {curves::economizer_pressure[0], curves::economizer_gain[0], {5, 15}};
constexpr RatioFits r404a_fits = {curves::economizer_pressure[1], curves::economizer_gain[1], {6, no_end}};
constexpr RatioFits r407c_fits = {curves::economizer_pressure[2], curves::economizer_gain[2], {5.5, 13}};
constexpr RatioFits r717_fits = {curves::economizer_pressure[3], curves::economizer_gain[3], {6, 11.5}};

/// A mixture of the user's own that is propane or propylene but for a tenth.
bool is_nearly_pure_propane() {
  // Components are judged one by one, not summed: 50 % propane with 45 % propylene does not count.
  // The mixture is read from the current fluid slot, which therefore has to hold the rated medium.
  constexpr std::string_view formulas[] = {"C3H8", "C3H6", "R290", "R1270"};
  const auto& slot = refrig::current_slot();
  for (Int i = 0; i < std::clamp(slot.component_count, 0, 15); ++i) {
    const bool propane = std::ranges::find(formulas, slot.formula[i].view()) != std::end(formulas);
    if (propane && slot.mass_percent[i] >= 90) return true;
  }
  return false;
}

// Null means that no fit applies. Several refrigerants share a set, and the two mixture codes get
// one only when the current slot holds nearly pure propane or propylene.
const RatioFits* find_ratio_fits(Int medium) {
  switch (medium::filed_refrigerant(medium)) {
    case r22:
      return &r22_fits;
    case medium::r134a:
      return &r134a_fits;
    case r717:
      return &r717_fits;
    case medium::r404n:
    case medium::r507n:
      return &r404a_fits;
    case medium::r410n:
    case medium::r407n:
    case medium::r290:
    case medium::r1270:
      return &r407c_fits;
    case medium::lpg_mixture:
    case medium::reference_mixture:
      return is_nearly_pure_propane() ? &r407c_fits : nullptr;
  }
  return nullptr;
}

// --- By the compressor family -------------------------------------------------------------------------------------

/// The refrigerants in the order of the fits, with the superheat (K) that these were made for.
struct FamilyRefrigerant {
  Int medium;
  double superheat;
};
// The position in this list is also the row in the curve tables, so the order must not change. R12
// has to stay first, because one table leaves it out and is indexed by the row less one.
constexpr FamilyRefrigerant family_refrigerants[] = {{r12, 20}, {r22, 10}, {r717, 5}};

/// Gain of the shaft power, for compressor and refrigerant of row `refrigerant`.
double power_gain(const EconomizerRating& rating, int refrigerant, double te, double tc) {
  // The first index is the refrigerant, the second the curve for a range of volume ratios. A
  // volume ratio of 0, as set for one type code, falls into the lowest range.
  const auto& gain = curves::economizer_gain_by_family[refrigerant];
  const double vi = rating.volume_ratio;
  if (rating.type_code >= type::kra_347) return polynomial_5x5(gain[0], te, tc);  // QH0896
  if (rating.type_code == type::kra_236)
    return polynomial_5x5(gain[vi <= 2.4 ? 0 : vi <= 3.1 ? 1 : 2], te, tc);  // QH0778
  // QH0779
  if (rating.medium != r12) return polynomial(curves::economizer_gain_at_35[refrigerant - 1][vi > 2.7], te);
  // The large port has its curve for every ratio: port gas that gives capacity for no power would be wrong.
  if (vi >= 3.9) return polynomial_5x5(gain[2], te, tc);
  // Between both ports the gain is that of the small one at the edge of its range.
  return polynomial_5x5(gain[0], vi <= 2.7 ? te : (tc - 52.1954) / 1.4634, tc);
}

}  // namespace

Status rate_economizer_by_pressure_ratio(EconomizerRating& rating) {
  const RatioFits* const fits = find_ratio_fits(rating.medium);
  if (!fits) return fail(1, StageError::refrigerant_unknown, {Real(rating.medium)});
  settle_approach(rating);
  const auto property_failure = [&] { return fail(2, StageError::refrigerant_failed, {rating.lowest_temperature}); };

  // Added to the fitted pressure and to the temperature found from it.
  double pressure_offset = 0.14e5, temperature_offset = rating.medium == r717 ? 0.5 : 1.0;  // Pa, K
  Real reference = rating.liquid_temperature - rating.approach;
  // At the lower limit the reference is held there and both offsets drop out.
  if (reference <= rating.lowest_temperature) {
    reference = rating.lowest_temperature;
    pressure_offset = temperature_offset = 0;
  }
  // Liquid is looked up on the bubble side, the vessel on the dew side; for blends with glide
  // these differ at the same temperature.
  const auto reference_pressure = pressure_at(Side::bubble, rating.medium, reference);
  if (!reference_pressure) return property_failure();
  // Built with the pressure at the reference temperature, not the discharge pressure, which enters
  // only through the power factor.
  const double ratio = *reference_pressure / rating.suction_pressure;
  // The bound of 1 keeps the vessel from falling below suction pressure. At a suction pressure of
  // 2e5 Pa a fitted value of 1.8 gives 3.6e5 Pa before the offset.
  const double economizer = std::max(polynomial(fits->economizer_pressure[ratio > 5], ratio), 1.0);
  const auto temperature =
      temperature_at(Side::dew, rating.medium, Real(economizer * rating.suction_pressure + pressure_offset));
  if (!temperature) return property_failure();
  const double vessel = std::max<double>(*temperature + temperature_offset, rating.lowest_temperature);
  // When the limit applies, leaving equals entering temperature, which the last step treats as no
  // cooling.
  const double leaving = std::min<double>(vessel + rating.approach, rating.liquid_temperature);

  // Two comparisons add up to the row: R22 at a ratio of 8 is above 6 but not above 15, so row 1.
  const int range = (ratio > fits->gain_ends[0]) + (ratio > fits->gain_ends[1]);
  const double gain = std::max(polynomial(fits->gain[range], ratio), 1.0);
  // Only the part above 1 is scaled: a gain of 1.2 at 12e5 Pa reference and 15e5 Pa discharge
  // pressure gives 1 + 0.2 * 0.8 = 1.16.
  const double factor = 1 + (gain - 1) * *reference_pressure / rating.discharge_pressure;
  return store_results(rating, vessel, leaving, factor) ? 0 : property_failure();
}

Status rate_economizer_by_family(EconomizerRating& rating) {
  const Int type = rating.type_code;
  const bool single_length = (type == type::nr1_128 || type == type::nr1_110) && rating.length_letter == "H";
  // Relies on the numeric order of the type codes: everything from kra_347 upward is accepted.
  if (!single_length && type != type::kra_236 && type < type::kra_347) return fail(1, StageError::compressor_unknown);
  const auto refrigerant = std::ranges::find(family_refrigerants, rating.medium, &FamilyRefrigerant::medium);
  if (refrigerant == std::end(family_refrigerants) || (type >= type::kra_347 && rating.medium == r12)) {
    return fail(2, StageError::refrigerant_unknown, {Real(rating.medium)});
  }
  settle_approach(rating);
  // Done after the checks, so a refused rating keeps its volume ratio.
  if (type == type::nr1_110) rating.volume_ratio = 0;

  constexpr double kelvin = 273;
  const int row = int(refrigerant - std::begin(family_refrigerants));
  const double te = rating.te, tc = rating.tc;
  const double least_lift = type >= type::kra_347 ? 8 : 5;  // K
  // The vessel stays at least this lift above evaporation: with te = -30 and 8 K it is never
  // colder than -22.
  const double vessel = std::max(
      polynomial_5x5(curves::economizer_temperature_by_family[row], te, rating.liquid_temperature), te + least_lift);
  const auto liquid_pressure = pressure_at(Side::bubble, rating.medium, rating.liquid_temperature);
  // At 5 K of subcooling both pressures agree and the power gain is not corrected for the liquid.
  const auto condensing_pressure = pressure_at(Side::bubble, rating.medium, Real(tc - 5));
  if (!liquid_pressure || !condensing_pressure)
    return fail(3, StageError::refrigerant_failed, {rating.liquid_temperature});
  // Corrects from the superheat of the fit to the actual suction temperature: R22 at te = -10 and
  // suction at 20 gives 273 / 293 = 0.93.
  const double suction_share = (te + refrigerant->superheat + kelvin) / (rating.suction_temperature + kelvin);
  const double factor = std::max(
      1 + (power_gain(rating, row, te, tc) - 1) * suction_share * *liquid_pressure / *condensing_pressure, 1.0);
  // The leaving temperature is not limited here; the shared step catches one at or above the
  // entering liquid.
  return store_results(rating, vessel, vessel + rating.approach, factor)
             ? 0
             : fail(3, StageError::refrigerant_failed, {Real(vessel)});
}

}  // namespace screw
