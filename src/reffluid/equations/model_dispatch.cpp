/*
 * Routes requests for the residual Helmholtz energy, the reducing point and the ideal-gas part to
 * the equation named by the model code of a slot. A system of one component goes straight to slot
 * 1, a larger one to the mixture equation; the ideal-gas part of a mixture is summed here over its
 * components. The codes live in the shared `fluid_state`: `choose_models` changes them and the
 * evaluating functions read them on each call.
 */
#include "reffluid/equations/model_dispatch.h"

#include <cmath>

#include "reffluid/equations/benedict_webb_rubin_equation.h"
#include "reffluid/equations/corresponding_states_equation.h"
#include "reffluid/equations/helmholtz_equation.h"
#include "reffluid/equations/mixture_equation.h"

namespace reffluid {
namespace {

// Assigning through the base class resets the model codes alone; whatever else `fluid_state` and
// its slots hold stays.
void set_default_models() {
  static_cast<MixtureModels&>(fluid_state) = MixtureModels();
  for (Fluid& fluid : fluid_state.fluid) static_cast<SlotModels&>(fluid) = SlotModels();
  fluid_state.defaults_pending = false;
}

bool heat_capacity_model(int slot) {
  return names_heat_capacity(fluid_state.fluid[slot].cp0_model);
}
bool helmholtz_model(int slot) {
  return is(fluid_state.fluid[slot].cp0_model, "PH0");
}

}  // namespace

void choose_models(const ModelCode& property, const ModelCode& mixture_model,
                   std::span<const ModelCode> component_models, ErrorReport& report) {
  report.clear();
  // Pending defaults go in before the requested choice, because a reset after it would wipe the
  // choice out.
  if (fluid_state.defaults_pending || property == "DFL" || property == "dfl") set_default_models();

  struct Choice {
    std::string_view name, small_name;
    ModelCode MixtureModels::*of_mixture;
    ModelCode SlotModels::*of_slot;
  };
  static constexpr Choice choices[] = {
      {"EOS", "eos", &MixtureModels::eos_mix_model, &SlotModels::eos_model},
      {"ETA", "eta", &MixtureModels::eta_mix_model, &SlotModels::eta_model},
      {"TCX", "tcx", &MixtureModels::tcx_mix_model, &SlotModels::tcx_model},
      {"STN", "stn", &MixtureModels::stn_mix_model, &SlotModels::stn_model},
  };
  for (const Choice& choice : choices) {
    if (property != choice.name && property != choice.small_name) continue;
    fluid_state.*choice.of_mixture = mixture_model;
    // A span shorter than the slots leaves the remaining ones with their former model, a longer
    // one is cut at `max_components`. Element 0 goes to slot 1, so slot 0 isn't touched by a
    // choice.
    const int count = std::min<int>(int(component_models.size()), max_components);
    for (int i = 1; i <= count; ++i) fluid_state.fluid[i].*choice.of_slot = component_models[std::size_t(i - 1)];
  }
}

HelmholtzDerivatives slot_residual_energy(int slot, double tau, double delta) {
  // This test precedes that of the model, so at vanishing density a slot of unknown model too
  // answers the default result and not `unknown_equation`.
  if (delta <= ideal_gas_delta) return {};
  const ModelCode& model = fluid_state.fluid[slot].eos_model;
  if (is(model, "FEQ")) return helmholtz_residual_energy(slot, tau, delta);
  if (is(model, "BWR")) return bwr_residual_energy(slot, tau, delta);
  if (is(model, "ECS") && slot > 0) return ecs_residual_energy(slot, tau, delta);
  return unknown_equation;
}

HelmholtzDerivatives residual_energy(double tau, double delta, const Composition& x) {
  return fluid_state.ncomp == 1 ? slot_residual_energy(1, tau, delta) : mixture_residual_energy(tau, delta, x);
}

ReducingPoint slot_reducing_point(int slot) {
  const ModelCode& model = fluid_state.fluid[slot].eos_model;
  if (is(model, "FEQ")) return helmholtz_reducing_point(slot);
  if (is(model, "BWR") || is(model, "ECS")) {
    const CriticalPoint critical = is(model, "BWR") ? bwr_critical_point(slot) : ecs_critical_point(slot);
    return {critical.t, critical.d};
  }
  return {9.99e99, 9.99e99};
}

ReducingPoint reducing_point(const Composition& x) {
  return fluid_state.ncomp == 1 ? slot_reducing_point(1) : mixture_reducing_point(x);
}

double slot_ideal_gas_cp(int slot, double t) {
  if (heat_capacity_model(slot)) return fitted_ideal_gas_cp(slot, t);
  // `d2` already contains the factor tau², so cv of the ideal gas is -R d2 and cp is R more: d2 =
  // -1.5 gives 2.5 R. Density enters the ideal-gas part as a logarithm that this derivative drops,
  // hence the arbitrary 1.
  if (helmholtz_model(slot)) return fluid_state.gas_constant * (1 - ideal_gas_energy_from_terms(slot, t, 1).d2);
  return 0;
}

IdealGasDerivatives slot_ideal_gas_energy(int slot, double t, double d) {
  if (heat_capacity_model(slot)) return ideal_gas_energy_from_cp(slot, t, d);
  if (helmholtz_model(slot)) return ideal_gas_energy_from_terms(slot, t, d);
  return {};
}

IdealGasDerivatives ideal_gas_energy(double t, double d, const Composition& x) {
  if (fluid_state.ncomp == 1) return slot_ideal_gas_energy(1, t, d);
  IdealGasDerivatives sum;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    const double xi = x[std::size_t(i - 1)];
    // Leaves out absent components, whose logarithm below would be infinite, and fractions that
    // are no number.
    if (!(xi > 1e-10 && xi <= 1.0000000001)) continue;
    const IdealGasDerivatives of = slot_ideal_gas_energy(i, t, d);
    // The mixing term ln(xi) depends on neither temperature nor density, so it appears in `d0`
    // alone. Two components in equal parts add ln 0.5 = -0.693.
    sum.d0 += xi * (of.d0 + std::log(xi));
    sum.d1 += xi * of.d1;
    sum.d2 += xi * of.d2;
  }
  return sum;
}

}  // namespace reffluid
