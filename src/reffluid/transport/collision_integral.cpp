/*
 * Reads the coefficients of two collision integral models from a fluid file into the slot's entry
 * of `collision_integral`, and evaluates whichever model `fluid_state` names for that slot. The
 * evaluation relies on the stored number of terms, so a slot has to be set up before it is asked
 * for a value. Without a known model the result is 1, which leaves a formula that multiplies or
 * divides by it unchanged.
 */
#include "reffluid/transport/collision_integral.h"

#include <cmath>

#include "reffluid/common/transport_state.h"

namespace reffluid {
namespace {

/// Both models: four unused records, the number of terms, then a row for each. `read_term` reads one of them.
template <class ReadTerm>
void read_section(std::string_view routine, FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report,
                  ReadTerm read_term) {
  if (file.unit() < 1) return refuse_compiled_data(routine, file, cas_no, report);
  report.clear();
  CollisionIntegral& store = collision_integral[slot] = {};
  std::string_view unused;
  for (int i = 0; i < 4; ++i) file.read_line(unused);
  Int terms = 0;
  file.read(terms);
  const bool fits = terms >= 0 && terms <= CollisionIntegral::max_terms;
  for (Int i = 0; fits && i < terms; ++i) read_term(store, std::size_t(i));
  if (file.failed() || !fits) {
    // `store.terms` has not been set from the file yet. With the model "NUL",
    // `collision_integral_at` returns 1 instead of evaluating the partly read rows.
    fluid_state.fluid[slot].ci_model = "NUL";
    return refuse_section(routine, 101, report);
  }
  store.terms = terms;
}

double collision_integral_1(int slot, double t, double epsk) {  // OMEGA1
  const CollisionIntegral& store = collision_integral[slot];
  const double log_t = std::log(t / epsk);
  double sum = 0;
  // At t = epsk the logarithm is 0, so a row with exponent 0 still adds its coefficient while rows
  // with positive exponents add nothing.
  for (std::size_t i = 0; i < std::size_t(store.terms); ++i) sum += store.a[i] * std::pow(log_t, store.b[i]);
  return std::exp(sum);
}

double collision_integral_2(int slot, double t, double epsk) {  // OMEGA2
  const CollisionIntegral& store = collision_integral[slot];
  const double u = std::cbrt(epsk / t);
  double sum = 0;
  // Term i has the exponent 3 - i: five terms run from u cubed down to 1/u.
  for (int i = 0; i < store.terms; ++i) sum += store.a[std::size_t(i)] * std::pow(u, 3 - i);
  return 1 / sum;
}

}  // namespace

void set_up_collision_integral_1(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  read_section("SETCI1", file, slot, cas_no, report,
               [&](CollisionIntegral& store, std::size_t i) { file.read(store.a[i], store.b[i]); });
}

void set_up_collision_integral_2(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  read_section("SETCI2", file, slot, cas_no, report,
               [&](CollisionIntegral& store, std::size_t i) { file.read(store.a[i]); });
}

double collision_integral_at(int slot, double t, double epsk) {
  const ModelCode& model = fluid_state.fluid[slot].ci_model;
  if (is(model, "CI1")) return collision_integral_1(slot, t, epsk);
  if (is(model, "CI2")) return collision_integral_2(slot, t, epsk);
  return 1;
}

}  // namespace reffluid
