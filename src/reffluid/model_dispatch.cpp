/*
 * Routes each property call to the equation named by a slot's model code, and combines slots into
 * the loaded system. The codes sit in the shared `fluid_state` and are read afresh on each call,
 * so a new code takes effect here at once. Residual terms of a mixture come whole from the mixture
 * equation, while ideal-gas terms are summed over the components by mole fraction. With one
 * component the residual part is simply that of slot 1. Slots of components count from 1 but
 * fractions from 0, so component i has x[i - 1].
 */
#include "reffluid/model_dispatch.h"

#include <cmath>

#include "reffluid/benedict_webb_rubin_equation.h"
#include "reffluid/corresponding_states_equation.h"
#include "reffluid/helmholtz_equation.h"
#include "reffluid/mixture_equation.h"

namespace reffluid {
namespace {

void set_default_models() {
  // Assigning through the base class resets the model codes alone; the rest of the state stays as
  // it was.
  static_cast<MixtureModels&>(fluid_state) = MixtureModels();
  for (Fluid& fluid : fluid_state.fluid) {
    // The reset below covers slot 0 as well, and `ci_model` has to be carried around it to
    // survive.
    const ModelCode collision_integral = fluid.ci_model;
    static_cast<SlotModels&>(fluid) = SlotModels();
    fluid.ci_model = collision_integral;
  }
  fluid_state.defaults_pending = false;
}

bool heat_capacity_model(int slot) {
  const ModelCode& code = fluid_state.fluid[slot].cp0_model;
  // Two letters decide, so "CPP" and any other code that begins with CP count.
  return code.bytes[0] == 'C' && code.bytes[1] == 'P';
}
bool helmholtz_model(int slot) {
  return is(fluid_state.fluid[slot].cp0_model, "PH0");
}

/// Σ x_i · value(i) over the components.
template <class Value>
double weighted_sum(Composition& x, Value value) {
  // This writes to the caller's composition, so a pure fluid gives the right sum whatever fraction
  // came in.
  if (fluid_state.ncomp == 1) x[0] = 1;
  double sum = 0;
  for (int i = 1; i <= fluid_state.ncomp; ++i) sum += x[std::size_t(i - 1)] * value(i);
  return sum;
}

}  // namespace

void SETMOD(const ModelCode& property, const ModelCode& mixture_model, std::span<const ModelCode> component_models,
            ErrorReport& report) {
  report.clear();
  // Must come before the choice is stored, or the reset would wipe it. "DFL" matches no entry of
  // the table below, so for it this is all that happens.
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
    // Codes past `max_components` are dropped, and slots beyond the given list keep the codes they
    // had.
    const int count = std::min<int>(int(component_models.size()), max_components);
    for (int i = 1; i <= count; ++i) fluid_state.fluid[i].*choice.of_slot = component_models[std::size_t(i - 1)];
  }
}

HelmholtzDerivatives slot_derivatives(int slot, double tau, double delta) {
  // The residual part vanishes in the ideal-gas limit. As this precedes the model tests, even a
  // slot without a known equation gives zeros here.
  if (delta <= ideal_gas_delta) return {};
  const ModelCode& model = fluid_state.fluid[slot].eos_model;
  if (is(model, "FEQ")) return feq_derivatives(slot, tau, delta);
  if (is(model, "BWR")) return bwr_derivatives(slot, tau, delta);
  if (is(model, "ECS") && slot > 0) return ecs_derivatives(slot, tau, delta);
  return unknown_equation;
}

HelmholtzDerivatives system_derivatives(double tau, double delta, const Composition& x) {
  return fluid_state.ncomp == 1 ? slot_derivatives(1, tau, delta) : hmx_derivatives(tau, delta, x);
}

double PHIK(int slot, int itau, int idel, double tau, double delta) {
  return one_derivative(slot_derivatives(slot, tau, delta), itau, idel);
}
double PHIX(int itau, int idel, double tau, double delta, const Composition& x) {
  return one_derivative(system_derivatives(tau, delta, x), itau, idel);
}

ReducingPoint REDK(int slot) {
  const ModelCode& model = fluid_state.fluid[slot].eos_model;
  if (is(model, "FEQ")) return REDFEQ(slot);
  if (is(model, "BWR") || is(model, "ECS")) {
    const CriticalPoint critical = is(model, "BWR") ? CRTBWR(slot) : CRTECS(slot);
    return {critical.t, critical.d};
  }
  return {9.99e99, 9.99e99};
}

ReducingPoint REDX(const Composition& x) {
  return fluid_state.ncomp == 1 ? REDK(1) : REDHMX(x);
}

double CP0K(int slot, double t) {
  if (heat_capacity_model(slot)) return CP0CPP(slot, t);
  // cp0/R = 1 - τ²·∂²φ0/∂τ², and `d2` already contains the τ². Density enters φ0 only as a
  // logarithm that this derivative drops, so 1 serves as well as any other.
  if (helmholtz_model(slot)) return fluid_state.gas_constant * (1 - ph0_derivatives(slot, t, 1).d2);
  return 0;
}

double CP0(double t, Composition& x) {
  return weighted_sum(x, [t](int i) { return CP0K(i, t); });
}
double CPI(double t, Composition& x) {
  return weighted_sum(x, [t](int i) { return heat_capacity_model(i) ? CPICPP(i, t) : 0; });
}
double CPT(double t, Composition& x) {
  return weighted_sum(x, [t](int i) { return heat_capacity_model(i) ? CPTCPP(i, t) : 0; });
}

IdealGasDerivatives slot_ideal_gas(int slot, double t, double d) {
  if (heat_capacity_model(slot)) return cpp_derivatives(slot, t, d);
  if (helmholtz_model(slot)) return ph0_derivatives(slot, t, d);
  return {};
}

IdealGasDerivatives system_ideal_gas(double t, double d, const Composition& x) {
  IdealGasDerivatives sum;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    const double xi = x[std::size_t(i - 1)];
    // The negated test also skips NaN, and the lower bound keeps zero fractions away from the
    // logarithm.
    if (!(xi > 1e-10 && xi <= 1.0000000001)) continue;
    const IdealGasDerivatives of = slot_ideal_gas(i, t, d);
    // Mixing adds Σ x·ln x to order 0 only, since it doesn't depend on τ: two equal shares add 2 ·
    // 0.5 · ln 0.5 = -0.693.
    sum.d0 += xi * of.d0 + (xi == 1 ? 0 : xi * std::log(xi));
    sum.d1 += xi * of.d1;
    sum.d2 += xi * of.d2;
  }
  return sum;
}

double PHI0K(int slot, int itau, int, double t, double d) {
  const IdealGasDerivatives of = slot_ideal_gas(slot, t, d);
  // The unnamed density order has no influence on the result, and a τ order above 2 gives 0.
  return itau == 0 ? of.d0 : itau == 1 ? of.d1 : itau == 2 ? of.d2 : 0;
}
double PHI0(int itau, int, double t, double d, const Composition& x) {
  const IdealGasDerivatives of = system_ideal_gas(t, d, x);
  return itau == 0 ? of.d0 : itau == 1 ? of.d1 : itau == 2 ? of.d2 : 0;
}

}  // namespace reffluid
