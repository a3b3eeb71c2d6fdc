/*
 * Keeps one Helmholtz equation per slot and evaluates it. Setup reads the head, the normal terms
 * and the critical-region terms into a local object, which replaces the slot's equation only when
 * everything was read and fits. An evaluation adds the critical-region terms to the normal sum and
 * remembers the result for the last state.
 */
#include "reffluid/equations/helmholtz_equation.h"

#include "reffluid/equations/critical_region_term.h"
#include "reffluid/equations/equation_section.h"
#include "reffluid/equations/helmholtz_sum.h"

namespace reffluid {
namespace {

constexpr Int max_critical_terms = 8;

struct HelmholtzEquation : EquationHead {
  HelmholtzSum normal;
  std::vector<CriticalRegionTerm> region;

  // The last state. Terms of the critical region are too dear to be evaluated twice.
  double tau = no_state, delta = no_state;
  HelmholtzDerivatives result;

  HelmholtzDerivatives at(double new_tau, double new_delta) {
    if (region.empty()) return normal.at(new_tau, new_delta);
    if (new_tau != tau || new_delta != delta) {
      tau = new_tau;
      delta = new_delta;
      result = normal.at(tau, delta);
      for (const CriticalRegionTerm& term : region) term.add(tau, delta, result);
    }
    return result;
  }
};
Slots<HelmholtzEquation> equation;

}  // namespace

void set_up_helmholtz_equation(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  report.clear();
  if (file.unit() < 1) return set_up_compiled_equation("FEQ", set_up_helmholtz_equation, slot, cas_no, report);

  Fluid& fluid = fluid_state.fluid[slot];
  HelmholtzEquation loaded;
  double gas_constant = 0;
  Int normal_terms = 0, coefficients = 0, critical_terms = 0, unused;
  static_cast<EquationHead&>(loaded) = read_equation_head(file, fluid);
  file.read(gas_constant);
  file.read(normal_terms, coefficients, critical_terms, unused, unused, unused);

  // `critical_terms` is bounded before it is subtracted, so damaged counts cannot overflow as they
  // could in a sum of both. If the counts do not fit, both lists stay empty and no term is read.
  const bool fits = normal_terms >= 0 && critical_terms >= 0 && critical_terms <= max_critical_terms &&
                    normal_terms <= Int(HelmholtzSum::max_terms) - critical_terms;
  std::vector<HelmholtzTerm> terms(fits ? std::size_t(normal_terms) : 0);
  for (HelmholtzTerm& term : terms) {
    if (coefficients == 5) {
      file.read(term.a, term.t, term.d, term.l, term.gamma);
    } else {
      file.read(term.a, term.t, term.d, term.l);
    }
  }
  loaded.region.resize(fits ? std::size_t(critical_terms) : 0);
  for (CriticalRegionTerm& term : loaded.region) term.read(file);
  if (file.failed() || !fits) {
    fluid.eos_model = "NUL";
    return refuse_section("SETFEQ", 1, report);
  }
  loaded.normal = HelmholtzSum(std::move(terms));

  take_critical_point(loaded.critical, gas_constant, fluid);
  const bool water = fluid.cas_no == "7732-18-5";
  // The gas constant is shared by all slots. For a pure fluid, slot 1 sets it; a fluid in another
  // slot leaves it alone unless it is water.
  if (fluid_state.ncomp == 1 && (slot == 1 || water)) fluid_state.gas_constant = gas_constant;
  // The new object starts at `no_state`, so a result remembered for the slot's former fluid cannot
  // be returned.
  equation[slot] = std::move(loaded);
}

HelmholtzDerivatives helmholtz_residual_energy(int slot, double tau, double delta) {
  if (delta <= ideal_gas_delta) return {};
  return equation[slot].at(tau, delta);
}

CriticalPoint helmholtz_critical_point(int slot) {
  return equation[slot].critical;
}
ReducingPoint helmholtz_reducing_point(int slot) {
  return equation[slot].reducing;
}

}  // namespace reffluid
