/*
 * Finds the film coefficient outside the tubes for one rating pass. `rate_shell_side` looks up the
 * apparatus kind in `models`, bundles its arguments into a `ShellSide` and runs the matching
 * function, which writes its results straight into the duty. Models with the refrigerant around
 * the tubes give a coefficient and may set their own fouling; those with the secondary medium
 * there also give a pressure drop and keep the duty's fouling. Plain flooded tubes need the tube
 * coefficient in the duty beforehand, since it enters the bundle calculation.
 */
#include "exchanger/two_phase/shell_side.h"

#include <cmath>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/bell_delaware.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/convection/shell_flow.h"
#include "exchanger/convection/vdi_shell_side.h"
#include "exchanger/phase_change/bundle_boiling.h"
#include "exchanger/phase_change/shell_condensation.h"
#include "records/medium_codes.h"
#include "records/messages.h"

namespace exchanger {
namespace {

namespace message = records::message;
using records::Messages;

/// What the models share: the arguments of the rating.
struct ShellSide {
  const TubeSidePass& pass;
  const Apparatus& apparatus;
  Real wall_prandtl;
  records::TwoPhaseDuty& duty;
  // Outside the tubes. It starts as the duty's value if the medium flows there, else as 0 until a
  // boiling model sets it.
  Real fouling = 0;

  Messages messages() const { return {pass.message_slot}; }
  FluidProperties medium() const { return {duty.density, duty.heat_capacity, duty.viscosity, duty.conductivity}; }
  PoolBoiling boiling() const {
    return {pass.states,
            pass.refrigerant,
            pass.saturation_temperature,
            duty.capacity,
            apparatus.geometry.transfer_area,
            apparatus.geometry.tube_count};
  }
  // Leaves the coefficient and the pressure drop to the model, which gets them from separate
  // calls.
  void take(const ShellFilm& film) const {
    duty.velocity = film.velocity;
    duty.reynolds = film.reynolds;
  }
};

// --- The refrigerant is around the tubes ---

Status condense(ShellSide& side) {
  const auto& pass = side.pass;
  Status finding;
  Real film = shell_condensation_coefficient(side.apparatus, pass.refrigerant, pass.saturation_temperature, pass.states,
                                             side.duty.capacity, finding);
  // The condensation function's own code; it becomes status 1, whereas a film that is not positive
  // gives 2.
  constexpr Status no_data = 5;
  if (finding == no_data) return 1;
  if (pass.refrigerant == records::medium::r134a && side.apparatus.tube.layout_code == outer_kind::low_fins)
    film *= 1.1f;
  side.duty.shell_coefficient = film;
  return film > 0 ? 0 : 2;
}

// Adds up the resistances from the medium in the tubes to the outer surface, without the boiling
// film itself. The inner film and inner fouling are multiplied by `area_ratio` to refer them to
// the outside. With a wall of 0.001 / 50, a tube coefficient of 5000, no inner fouling, a ratio of
// 1.2 and 0.000035 outside, the sum is 0.00002 + 0.00024 + 0.000035 = 0.000295, which gives about
// 3390.
FloodedBundle bundle_of(const ShellSide& side) {
  const auto& tube = side.apparatus.tube;
  const double resistance = double(tube.wall_thickness) / tube.wall_conductivity +
                            (1.0 / side.duty.tube_coefficient + side.duty.fouling) * tube.area_ratio + side.fouling;
  return flooded_bundle(side.apparatus, Real(1 / resistance));
}

Status boil(ShellSide& side) {
  auto& duty = side.duty;
  const auto& tube = side.apparatus.tube;
  const Int refrigerant = side.pass.refrigerant, kind = tube.layout_code;
  // Has to be set before `bundle_of` reads it. R717 is tested first, so it gets 0.0001 even on
  // special tubes.
  side.fouling = refrigerant == records::medium::r717 ? 0.0001f : kind == outer_kind::special ? 0 : 0.000035f;
  Status finding;
  if (kind == outer_kind::plain) {
    // `bundle_of` divides by this coefficient; the negated test also stops NaN.
    if (!(duty.tube_coefficient > 0)) return 2;
    // A medium at 7 °C over a saturation temperature of 2 °C gives 5 K. If the medium is no warmer
    // than the refrigerant, as can happen between passes, the bundle calculation starts from 1 K.
    const Real difference = duty.mean_temperature - side.pass.saturation_temperature;
    BundleBoiling bundle;
    find_bundle_boiling(bundle_of(side), side.boiling(), difference > 0 ? difference : 1,
                        duty.mean_temperature_difference, bundle, finding);
    duty.shell_coefficient = bundle.coefficient;
    if (finding == 0) return 0;
    // The bundle calculation failed, so the plain tube goes on with pool boiling below and the
    // message tells the user of the simpler method.
    side.messages().raise(message::evaporator::simple_pool_boiling);
  }
  duty.shell_coefficient = pool_boiling_coefficient(kind, tube, side.boiling(), finding);
  if (refrigerant == records::medium::r134a && kind != outer_kind::plain) duty.shell_coefficient *= 0.9f;
  return finding == 0 ? 0 : 2;
}

// Uses pool boiling for each tube kind, with no bundle calculation and one fixed fouling, so it
// does not need the tube coefficient.
Status boil_blend(ShellSide& side) {
  const auto& tube = side.apparatus.tube;
  side.fouling = 0.0001f;
  Status finding;
  Real film = blend_pool_boiling_coefficient(tube.layout_code, tube, side.boiling(), finding);
  // Narrower than in `boil`, where the R134a factor applies to every kind except plain tubes.
  const bool finned = tube.layout_code == outer_kind::low_fins || tube.layout_code == 3;
  if (side.pass.refrigerant == records::medium::r134a && finned) film *= 0.9f;
  side.duty.shell_coefficient = film;
  return finding == 0 ? 0 : 2;
}

Status condense_on_enhanced_bundle(ShellSide& side) {
  const auto& [definition, tube, geometry] = side.apparatus;
  side.duty.shell_coefficient = enhanced_bundle_condensation_coefficient(
      side.pass.refrigerant, side.pass.saturation_temperature, side.duty.capacity, geometry.tube_count,
      definition.tube_length, tube.outer_diameter);
  // The function reports no status, so a positive coefficient is the only sign of success.
  return side.duty.shell_coefficient > 0 ? 0 : 2;
}

// --- The secondary medium is around the tubes ---

Status flow_across_baffles(ShellSide& side) {
  const FluidProperties fluid = side.medium();
  ShellFilm film;
  Status finding;
  side.duty.shell_coefficient =
      baffled_shell_coefficient(side.apparatus, side.pass.volume_flow, fluid, side.pass.wall.viscosity, film, finding);
  // Velocity and Reynolds number reach the duty even if the coefficient failed.
  side.take(film);
  if (finding != 0) return 2;
  // The status of the head is not passed on; the result of the rating rests on the coefficient
  // alone.
  side.duty.pressure_drop =
      baffled_shell_head(side.apparatus, side.pass.volume_flow, fluid.density, fluid.viscosity, finding);
  return 0;
}

Status flow_across_plate_fins(ShellSide& side) {
  const FluidProperties fluid = side.medium();
  ShellFilm film;
  Status finding;
  side.duty.shell_coefficient = plate_fin_coefficient(side.apparatus, side.pass.volume_flow, fluid, film, finding);
  side.take(film);
  if (finding != 0) return 2;
  side.duty.pressure_drop =
      plate_fin_head(side.apparatus, side.pass.volume_flow, fluid.density, fluid.viscosity, finding);
  return 0;
}

Status flow_by_vdi_method(ShellSide& side) {
  const auto& apparatus = side.apparatus;
  const FluidProperties fluid = side.medium();
  const Real flow = side.pass.volume_flow;
  const Messages messages = side.messages();
  // The message slot outlasts this call, so a warning from an earlier pass is removed before the
  // dimensions are judged again.
  messages.clear(message::evaporator::dimensions_outside_limits);
  // The coefficient and the head each report a finding, and both go through here. Errors are left
  // out because they end the model with status 3.
  const auto warn = [&](const VdiFinding& finding) {
    if (finding.error == 0 && finding.warning != 0)
      messages.raise(message::evaporator::dimensions_outside_limits, Real(finding.warning));
  };
  VdiFinding finding;
  side.duty.shell_coefficient = vdi_coefficient(apparatus, flow, fluid, side.wall_prandtl, finding);
  if (finding.error != 0) return 3;
  warn(finding);
  const double free_section = free_cross_section(apparatus);
  // Guards the root and the division below.
  if (!(free_section > 0)) return 2;
  // The velocity belongs to the geometric mean of both sections: with 0.02 and 0.005 m² that is
  // 0.01 m², so 0.01 m³/s flows at 1 m/s.
  const double velocity = flow / std::sqrt(free_section * apparatus.geometry.window_area);
  side.take({Real(velocity * apparatus.tube.outer_diameter * fluid.density / fluid.viscosity), Real(velocity)});
  side.duty.pressure_drop = vdi_shell_head(apparatus, flow, fluid, side.pass.wall, finding);
  if (finding.error != 0) return 3;
  warn(finding);
  return 0;
}

// The coefficient comes from temperature, capacity and area, not from the flow, which serves only
// for the pressure drop. Velocity and Reynolds number in the duty are left untouched.
Status flow_by_natural_convection(ShellSide& side) {
  const auto& apparatus = side.apparatus;
  const FluidProperties fluid = side.medium();
  Int range_code;
  Status finding;
  side.duty.shell_coefficient =
      natural_convection_coefficient(side.duty.mean_temperature, side.duty.capacity, apparatus.geometry.transfer_area,
                                     apparatus.tube.outer_diameter, fluid, range_code, finding);
  if (!(side.duty.shell_coefficient > 0)) return 2;
  side.duty.pressure_drop =
      baffled_shell_head(apparatus, side.pass.volume_flow, fluid.density, fluid.viscosity, finding);
  return 0;
}

Status flow_by_bell_delaware(ShellSide& side) {
  constexpr Status too_few_baffles = 10;
  const FluidProperties fluid = side.medium();
  const Real flow = side.pass.volume_flow, wall_viscosity = side.pass.wall.viscosity;
  Status finding;
  side.duty.shell_coefficient = bell_delaware_coefficient(side.apparatus, flow, fluid, wall_viscosity, finding);
  // Tested before the coefficient so that this cause gets its own status 3 instead of the general
  // 2.
  if (finding == too_few_baffles) return 3;
  if (!(side.duty.shell_coefficient > 0)) return 2;
  ShellFilm film;
  const Real drop = bell_delaware_pressure_drop(side.apparatus, flow, fluid, wall_viscosity, film, finding);
  // Only the pressure drop call fills `film`, so this cannot move up to the coefficient as in the
  // baffled model.
  side.take(film);
  // Turns a pressure into a column of the fluid, like the heads of the other models: 19620 Pa at
  // 1000 kg/m³ and 9.81 m/s² are 2 m.
  side.duty.pressure_drop = Real(drop / gravity / fluid.density);
  return 0;
}

struct ShellModel {
  Int kind;
  Status (*rate)(ShellSide&);
  // Decides whether the duty's fouling, which belongs to the secondary medium, applies outside the
  // tubes.
  bool medium_around_tubes;
};
// A kind may have only one row: the search does not stop at a match, so a second row would run too
// and overwrite the first result.
constexpr ShellModel models[] = {
    {shell_model::condensing, condense, false},
    {shell_model::flooded, boil, false},
    {shell_model::baffled, flow_across_baffles, true},
    {shell_model::flooded_blend, boil_blend, false},
    {shell_model::plate_fin, flow_across_plate_fins, true},
    {shell_model::vdi_method, flow_by_vdi_method, true},
    {shell_model::natural_convection, flow_by_natural_convection, true},
    {shell_model::enhanced_condensing, condense_on_enhanced_bundle, false},
    {shell_model::bell_delaware, flow_by_bell_delaware, true},
};

}  // namespace

void rate_shell_side(const TubeSidePass& pass, const Apparatus& apparatus, Real wall_prandtl,
                     records::TwoPhaseDuty& duty, Real& fouling, Status& status) {
  fouling = 0;
  // Remains if no row has the kind of the apparatus; the duty is then unchanged and the fouling 0.
  status = 2;
  for (const ShellModel& model : models) {
    if (model.kind != apparatus.definition.kind) continue;
    ShellSide side{pass, apparatus, wall_prandtl, duty};
    if (model.medium_around_tubes) side.fouling = duty.fouling;
    status = model.rate(side);
    // Read after the model has run, because the boiling models replace the value.
    fouling = side.fouling;
  }
}

}  // namespace exchanger
