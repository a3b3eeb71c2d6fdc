/*
 * Computes how refrigerant condenses on the outside of tubes and how blends boil there.
 * Condensation takes one of two ways by the kind of tube: a measured correlation for enhanced
 * tubes, or Nusselt's film with corrections for fins, rows and inclination. Blends are split into
 * their components, which are set up one by one in a borrowed medium slot and boiled as pure
 * fluids. The condensation functions work on their arguments alone, whereas the blend function
 * changes the global medium slots and puts them back when it leaves.
 */
#include "exchanger/phase_change/shell_condensation.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "base/temperature.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/convection/film_coefficients.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/saturation.h"

namespace exchanger {
namespace {

namespace medium = records::medium;

/// Enhanced tubes as measured with R22; `flux` in W/m².
double enhanced_film(double flux, double celsius) {
  // The correlation wants kelvin: at 40 °C the bracket is 2.5005 - 0.0054955 · 313.15 = 0.78.
  // Doubling the flux lowers the film by about 9 %.
  return 103069 * std::pow(flux, -0.1408) * (2.5005 - 0.0054955 * (celsius + base::zero_celsius));
}

/// The same for other refrigerants, as a multiple.
double enhanced_film_factor(Int refrigerant) {
  constexpr struct {
    Int refrigerant;
    double factor;
  } factors[] = {{2, 0.791}, {11, 0.694}, {14, 1.06}, {15, 0.95}, {18, 1.06}, {61, 0.95}, {63, 1.06}};
  const auto found = std::ranges::find(factors, refrigerant, [](const auto& row) { return row.refrigerant; });
  // A code without a row counts like R22, with the factor 1.
  return found == std::end(factors) ? 1 : found->factor;
}

/// Nusselt's film on a surface of the size `extent`; 0 when it can't be. `flux` in kW/m².
double nusselt_film(const records::CycleValues& saturated, double extent, double flux, bool upright) {
  const double constant = upright ? 1.979 : 1.397;
  const double liquid = 1.0 / saturated.evaporating_liquid_volume, vapour = 1.0 / saturated.evaporating_vapour_volume;
  const double kinematic_viscosity = saturated.evaporating_liquid_viscosity / liquid;
  // The flux stands in place of the temperature difference, so the film falls with its cube root
  // and nothing has to be iterated. Flux in kW/m² goes with latent heat in kJ/kg.
  const double group = (liquid - vapour) * saturated.latent_heat / (kinematic_viscosity * extent * flux);
  const double film = constant * saturated.evaporating_liquid_conductivity * std::cbrt(group);
  // Zero flux or zero volumes end as infinity or NaN, and a negative group as a negative film; all
  // become 0.
  return std::isfinite(film) && film > 0 ? film : 0;
}

/// Low fins drain better where they are narrow: their share of the surface has a film of its own.
double on_low_fins(const records::TubeRecord& tube, double film, Status& status) {
  const double ratio = double(tube.outer_diameter) / tube.root_diameter;
  // For 19 mm over a root of 16 mm this is 1.1875 - 0.8421 = 0.345, which makes the film on the
  // fins 1.38 / 0.345^0.25 = 1.8 times the other. Without fins it is 0 and would be divided by.
  const double height = ratio - 1 / ratio;
  status = 4;
  if (!(height > 0)) return 0;
  const double on_fins = 1.38 * film / std::pow(height, 0.25);
  const double efficiency = fin_efficiency(Real(on_fins), outer_fin(tube), status);
  if (status != 0) {
    status = 6;
    return 0;
  }
  return on_fins * efficiency * tube.fin_share + (1 - tube.fin_share) * film;
}

/// The work slot, as it was afterwards.
class BorrowedSlot {
 public:
  // `kept_` is filled before `last_slot_` and before the body switches slots, so both hold the
  // state from before.
  BorrowedSlot() : kept_(slot()), last_slot_(records::medium_slots.current_slot) {
    records::medium_slots.current_slot = number;
  }
  // Runs on every way out, early returns included. `loaded_slot` isn't put back but set to -1,
  // because other fluids have been set up since.
  ~BorrowedSlot() {
    slot() = kept_;
    records::medium_slots.current_slot = last_slot_;
    records::medium_slots.loaded_slot = -1;
  }
  // A copy would put the slot back a second time.
  BorrowedSlot(const BorrowedSlot&) = delete;
  BorrowedSlot& operator=(const BorrowedSlot&) = delete;

  records::MediumSlot& slot() { return records::medium_slots.slot[number - 1]; }

 private:
  static constexpr Int number = 8;
  const records::MediumSlot kept_;
  const Int last_slot_;
};

}  // namespace

Real shell_condensation_coefficient(const Apparatus& apparatus, Int refrigerant, Real saturation_temperature,
                                    const records::CycleValues& saturated, Real capacity, Status& status) {
  const auto& tube = apparatus.tube;
  const auto& geometry = apparatus.geometry;
  const double angle = apparatus.definition.inclination, area = geometry.transfer_area, rows = geometry.row_count;
  const bool upright = angle == 90;
  status = 2;
  if (!(angle >= 0 && angle <= 90) || (angle > 60 && !upright)) return 0;
  status = 3;
  const bool low_fins = tube.layout_code == outer_kind::low_fins || tube.layout_code == 3;
  if (tube.layout_code == outer_kind::low_fins && angle > 0) return 0;
  if (!(rows >= 1 && geometry.pass_length > 0 && area > 0 && tube.root_diameter > 0 && tube.outer_diameter > 0 &&
        saturated.evaporating_liquid_volume > 0))
    return 0;

  if (tube.layout_code == outer_kind::enhanced_condensing) {
    const Real film = enhanced_condensation_coefficient(refrigerant, saturation_temperature, capacity,
                                                        geometry.transfer_area, status);
    // Turns the status of the enhanced tube into this function's own: 2 becomes 5, any other
    // failure 6.
    status = status == 0 ? 0 : status == 2 ? 5 : 6;
    return film;
  }
  status = 1;
  if (!low_fins && tube.layout_code != outer_kind::plain) return 0;
  const double flux = capacity / area;
  // The film runs down the whole pass on upright plain tubes, but only around the tube otherwise.
  const double extent = low_fins ? tube.outer_diameter : upright ? geometry.pass_length : tube.root_diameter;
  double film = nusselt_film(saturated, extent, flux, upright);
  status = film > 0 ? 0 : 4;
  if (status != 0) return 0;
  if (low_fins) {
    // The condensate of the upper rows hinders the lower ones little.
    film /= rows <= 10 ? std::pow(rows, 0.04) : 1.1;
    return Real(on_low_fins(tube, film, status));
  }
  // At 60 degrees and 8 rows the film keeps 0.794 / 1.414 = 0.56 of its value.
  if (!upright) film *= std::cbrt(std::cos(angle / 180 * std::numbers::pi)) / std::pow(rows, 1.0 / 6);
  return Real(film);
}

Real enhanced_condensation_coefficient(Int refrigerant, Real saturation_temperature, Real capacity, Real area,
                                       Status& status) {
  constexpr Int measured[] = {6, 14, 51, 61, 52, 62, 53, 63, 55, 67, 66, 54, 15, 16, 17, 18, 19, 31, 68, 35, 72};
  status = 1;
  if (!(capacity > 0) || !(area > 0)) return 0;
  status = 2;
  if (std::ranges::count(measured, refrigerant) == 0) return 0;
  status = 0;
  // The list above is searched with the code as given, the factors with the code it is filed
  // under.
  const double factor = enhanced_film_factor(medium::filed_refrigerant(refrigerant));
  return Real(factor * enhanced_film(capacity * 1000.0 / area, saturation_temperature));
}

Real enhanced_bundle_condensation_coefficient(Int refrigerant, Real saturation_temperature, Real capacity, Int tubes,
                                              Real length, Real outer_diameter) {
  const double area = tubes * (length - 0.1) * std::numbers::pi * outer_diameter;
  if (!(area > 0) || !(capacity > 0)) return 0;
  const double x = std::sqrt(double(tubes)) / 2;  // half a row of a square bundle
  // 100 tubes give x = 5 and a factor of 0.926.
  const double in_bundle = 1.02344 + x * (-0.02036 + x * 0.0001877);
  return Real(enhanced_film(capacity * 1000.0 / area, saturation_temperature) * enhanced_film_factor(refrigerant) *
              in_bundle);
}

Real blend_pool_boiling_coefficient(Int kind, const records::TubeRecord& tube, const PoolBoiling& boiling,
                                    Status& status) {
  // A copy, since the loop overwrites the work slot, which may be the current one.
  const records::MediumSlot blend = refrig::current_slot();
  if (blend.component_count < 2) return pool_boiling_coefficient(kind, tube, boiling, status);
  // A single component has the code under which its family takes any fluid.
  const bool hydrocarbons = medium::is_lpg(boiling.refrigerant);
  const Int family = hydrocarbons ? 30 : 60;

  BorrowedSlot work;
  double resistance = 0;
  for (int i = 0; i < std::min(blend.component_count, 15); ++i) {
    auto& slot = work.slot();
    // Starts from the whole blend each time, so that nothing of the component before remains.
    slot = blend;
    slot.component_count = 1;
    slot.component[0] = blend.component[i];
    slot.composition[0] = 1;
    slot.formula[0] = blend.formula[i];
    slot.component_name[0] = blend.component_name[i];
    status = 3;
    Status step, member;
    refrig::set_up_fluid(family, step);
    if (step != 0) return 0;
    // Each component boils at the pressure of the blend, hence at a temperature of its own, but
    // under the whole capacity and area.
    const Real t = refrig::saturation_temperature(family, boiling.saturated.evaporating_pressure, step, member);
    records::CycleValues saturated;
    if (step != 0 || copy_cycle_values(family, {t, t, t}, saturated) != 0) return 0;
    const Real film = pool_boiling_coefficient(
        kind, tube, {saturated, family, t, boiling.capacity, boiling.area, boiling.tubes}, status);
    if (status != 0) return 0;
    // Shares add up as resistances: 0.6 at 3000 and 0.4 at 2000 W/(m² K) make 0.0004, thus 2500.
    resistance += blend.composition[i] / film;
  }
  status = resistance > 0 ? 0 : 2;
  return status == 0 ? Real(1 / resistance) : 0;
}

}  // namespace exchanger
