/*
 * Computes viscosity and thermal conductivity by choosing, for each fluid or mixture, between
 * fitted correlations and the corresponding-states method. Tables pair three-letter model codes
 * with functions; `evaluate` looks up the code stored in the slot and calls the function, and the
 * slot functions add up the parts. For a pure fluid `PureTransport` checks the range of each
 * correlation first and falls back to corresponding states outside it, sharing one evaluation and
 * one report between both properties. Its viscosity has to be asked for before its conductivity,
 * because the conductivity's warning depends on what the viscosity found.
 */
#include "reffluid/transport/transport.h"

#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/transport/corresponding_states_transport.h"
#include "reffluid/transport/critical_enhancement.h"
#include "reffluid/transport/kinetic_viscosity.h"
#include "reffluid/transport/thermal_conductivity.h"
#include "reffluid/transport/viscosity.h"

namespace reffluid {
namespace {

/// One way to compute a part of a property. Reserved models have a code and no function.
template <class Function>
struct Model {
  char code[4];
  Function* function;
};
using OfTemperature = Model<double(int slot, double t)>;
using OfState = Model<double(int slot, double t, double d)>;

// Stands for a part that a model does not have: it adds 0 without an error, whereas a null
// function in a table makes `evaluate` report one.
double no_part(int, double) {
  return 0;
}
double no_part_of_state(int, double, double) {
  return 0;
}

// clang-format off
constexpr OfTemperature dilute_viscosity[] = {
    {"ECS", kinetic_viscosity}, {"VS1", dilute_viscosity_1}, {"VS2", dilute_viscosity_2},
    {"VS3", nullptr}, {"VS4", nullptr}, {"VS5", nullptr}, {"VS6", nullptr}};
// The reserved models pass silently here; their null entries in the dilute and residual tables
// raise the error.
constexpr OfTemperature initial_viscosity[] = {
    {"VS1", initial_viscosity_1}, {"VS2", no_part}, {"VS3", no_part},
    {"VS4", no_part}, {"VS5", no_part}, {"VS6", no_part}};
constexpr OfState residual_viscosity[] = {
    {"VS1", residual_viscosity_1}, {"VS2", residual_viscosity_2}, {"VS3", nullptr},
    {"VS4", nullptr}, {"VS5", nullptr}, {"VS6", nullptr}};
constexpr OfTemperature dilute_conductivity[] = {
    {"TC1", dilute_conductivity_1}, {"TC2", dilute_conductivity_2}, {"TC3", nullptr},
    {"TC4", nullptr}, {"TC5", nullptr}, {"TC6", nullptr}};
constexpr OfState background_conductivity[] = {
    {"TC1", background_conductivity_1}, {"TC2", background_conductivity_2}, {"TC3", nullptr},
    {"TC4", nullptr}, {"TC5", nullptr}, {"TC6", nullptr}};
// Looked up by the slot's separate critical model code, not by its conductivity model. "NUL" is a
// valid choice here and means no enhancement.
constexpr OfState critical_conductivity[] = {
    {"TK1", critical_enhancement_1}, {"TK2", critical_enhancement_2}, {"TK3", critical_enhancement_3},
    {"NH3", ammonia_critical_enhancement}, {"NUL", no_part_of_state},
    {"TK4", nullptr}, {"TK5", nullptr}, {"TK6", nullptr}};
// clang-format on

constexpr std::string_view viscosity_kind = "viscosity", conductivity_kind = "thermal conductivity",
                           enhancement_kind = "thermal conductivity critical enhancement";

/// The part of a property by the model that `code` names.
template <class Function, std::size_t N, class... State>
double evaluate(std::string_view routine, Int error, std::string_view kind, const ModelCode& code,
                const Model<Function> (&models)[N], ErrorReport& report, State... state) {
  // Clearing first means that a successful part also erases the error of a part evaluated before
  // it into the same report.
  report.clear();
  for (const Model<Function>& model : models) {
    if (!is(code, model.code)) continue;
    if (model.function) return model.function(state...);
    // A known code without a function ends the search here, so "TC4" is told apart from a code
    // that is not in the table at all.
    report.set(error, join({"[", routine, " error ", std::to_string(error), "] call to unimplemented model (",
                            code.padded(), ")"}));
    return 0;
  }
  report.set(error, join({"[", routine, " error ", std::to_string(error), "] unknown ", kind, " model specified"}));
  return 0;
}

void compute_mixture(double t, double d, const Composition& x, double& viscosity, double& conductivity,
                     ErrorReport& report) {
  const bool with_viscosity = by_corresponding_states(fluid_state.eta_mix_model);
  const bool with_conductivity = by_corresponding_states(fluid_state.tcx_mix_model);
  // Leaves both results at the `not_calculated` that the caller put there. When only one property
  // uses the method, the other keeps that value too.
  if (!with_viscosity && !with_conductivity) return;
  double eta, lambda;
  find_ecs_transport(t, d, x, eta, lambda, report);
  if (with_viscosity) viscosity = eta;
  if (with_conductivity) conductivity = lambda;
}

/// Viscosity and conductivity of a pure fluid, each by its own correlation where that holds, else by corresponding
/// states, which are evaluated once for both.
class PureTransport {
 public:
  PureTransport(double t, double d, const Composition& x, ErrorReport& report) : t_(t), d_(d), x_(x), report_(report) {}

  double viscosity() {
    if (by_corresponding_states(fluid_state.fluid[1].eta_model)) {
      take_corresponding_states();
      // Here the method is the fluid's own model and not a fallback, so its plain report replaces
      // the fallback wording that `take_corresponding_states` may have written.
      report_ = ecs_report_;
      return ecs_viscosity_;
    }
    // A report of its own keeps the finding apart from the caller's; only a positive number counts
    // as out of range.
    ErrorReport range;
    check_range("ETA", t_, d_, 0, x_, range);
    if (range.number <= 0) return slot_viscosity(1, t_, d_, report_);

    // Finding 1 becomes warning -41 and finding 2 becomes -42. The number is kept for
    // `warn_of_conductivity`, which merges it with the finding for the conductivity.
    viscosity_warning_ = -40 - range.number;
    warn(viscosity_warning_, {"one or more inputs to the viscosity correlation are out of range; will use the ECS ",
                              "model; ", details(range, 130)});
    // Must follow the warning, since a failure of the method replaces the warning's text and
    // number.
    take_corresponding_states();
    return ecs_viscosity_;
  }

  double conductivity() {
    if (by_corresponding_states(fluid_state.fluid[1].tcx_model)) {
      take_corresponding_states();
      return ecs_conductivity_;
    }
    ErrorReport range;
    check_range("TCX", t_, d_, 0, x_, range);
    if (range.number <= 0) {
      // The slot functions clear the report they are given, so passing `report_` directly would
      // wipe out a warning left by the viscosity. It is replaced only when the correlation has an
      // error to tell.
      ErrorReport correlation;
      const double lambda = slot_conductivity(1, t_, d_, correlation);
      if (correlation.number != 0) report_ = correlation;
      return lambda;
    }
    // What went wrong for the viscosity already says more than another warning.
    if (ecs_report_.number == 0) warn_of_conductivity(range);
    take_corresponding_states();
    return ecs_conductivity_;
  }

 private:
  /// The first time it is asked for it also reports what went wrong.
  void take_corresponding_states() {
    // Later calls reuse the stored values and leave the report alone, so a failure already told
    // for the viscosity is not written again.
    if (ecs_done_) return;
    ecs_done_ = true;
    find_ecs_transport(t_, d_, x_, ecs_viscosity_, ecs_conductivity_, ecs_report_);
    if (ecs_report_.number == 0) return;
    warn(report_.number, {"pure fluid correlation out of range; attempted to use ECS method, it generated error:  ",
                          ecs_report_.message()});
    // The message is built with the number of the earlier warning, then the report takes over the
    // number of the actual error.
    report_.number = ecs_report_.number;
  }

  /// The same finding for both properties is told once.
  void warn_of_conductivity(const ErrorReport& range) {
    if (viscosity_warning_ == 0) {
      warn(-30 - range.number, {"one or more inputs to the thermal conductivity correlation are out of range; will ",
                                "use the ECS model; ", details(range, 130)});
    } else if (viscosity_warning_ == -41) {
      // Reached after a viscosity warning of -41: a conductivity finding of 1 gives -51 and
      // replaces the earlier text with one that covers both properties.
      warn(-50 - range.number, {"one or more inputs to the thermal conductivity and viscosity correlations are out of ",
                                "range; will use ECS model; ", details(range, 120)});
    } else if (viscosity_warning_ == -42 && range.number == 2) {
      warn(-52, {"the density input to the thermal conductivity and viscosity correlations are out of range; will use ",
                 "the ECS model. "});
    } else {
      // Takes the remaining combinations, for example a viscosity warning of -42 with a
      // conductivity finding of 1.
      warn(-53, {"temperature and/or density input to the thermal conductivity and/or viscosity correlations are out ",
                 "of range; will use the ECS model."});
    }
  }

  void warn(Int number, std::initializer_list<std::string_view> pieces) {
    report_.set(number, join({"[TRNPRP warning", whole(number, 4), "] ", join(pieces)}));
  }
  /// What is out of range, without the words that lead in.
  static std::string_view details(const ErrorReport& range, int length) {
    // Both ends count, so a length of 130 takes characters 39 to 168. The result points into
    // `range`, which must outlive its use.
    return range.text.characters(39, 38 + length);
  }

  const double t_, d_;
  // Both references belong to the caller, so the object must not outlive the call that made it.
  const Composition& x_;
  ErrorReport& report_;
  // 0 while the viscosity has not been found out of range.
  Int viscosity_warning_ = 0;
  bool ecs_done_ = false;
  double ecs_viscosity_ = 0, ecs_conductivity_ = 0;
  ErrorReport ecs_report_;
};

}  // namespace

void find_transport_properties(double t, double d, const Composition& x, double& viscosity, double& conductivity,
                               ErrorReport& report) {
  report.clear();
  // Set before the branch because the mixture path may write one of the two or neither.
  viscosity = conductivity = not_calculated;
  if (fluid_state.ncomp != 1) return compute_mixture(t, d, x, viscosity, conductivity, report);
  PureTransport pure(t, d, x, report);
  // Keep this order: `conductivity` reads the warning and the corresponding-states report that
  // `viscosity` leaves behind.
  viscosity = pure.viscosity();
  conductivity = pure.conductivity();
}

double slot_dilute_viscosity(int slot, double t, ErrorReport& report) {
  return evaluate("ETAK0", 49, viscosity_kind, fluid_state.fluid[slot].eta_model, dilute_viscosity, report, slot, t);
}
double slot_initial_viscosity(int slot, double t, ErrorReport& report) {
  return evaluate("ETAK1", 49, viscosity_kind, fluid_state.fluid[slot].eta_model, initial_viscosity, report, slot, t);
}
double slot_residual_viscosity(int slot, double t, double d, ErrorReport& report) {
  return evaluate("ETAKR", 49, viscosity_kind, fluid_state.fluid[slot].eta_model, residual_viscosity, report, slot, t,
                  d);
}

// In the sums each part stands on its own line: the report is that of the last one.
double slot_viscosity(int slot, double t, double d, ErrorReport& report) {
  const double dilute = slot_dilute_viscosity(slot, t, report);
  const double initial = slot_initial_viscosity(slot, t, report);
  // The order in which C++ evaluates the operands of a sum is unspecified, so the other parts are
  // computed beforehand and the residual reports last. With a dilute value of 10, a coefficient of
  // 0.02 and d = 5 the first term is 10 * 1.1 = 11.
  return dilute * (1 + initial * d) + slot_residual_viscosity(slot, t, d, report);
}
double slot_background_viscosity(int slot, double t, double d, ErrorReport& report) {
  const double dilute = slot_dilute_viscosity(slot, t, report);
  const double initial = slot_initial_viscosity(slot, t, report);
  // The whole viscosity less its dilute part: with the same numbers 10 * 0.02 * 5 = 1 plus the
  // residual.
  return dilute * initial * d + slot_residual_viscosity(slot, t, d, report);
}

double slot_dilute_conductivity(int slot, double t, ErrorReport& report) {
  return evaluate("TCXK0", 39, conductivity_kind, fluid_state.fluid[slot].tcx_model, dilute_conductivity, report, slot,
                  t);
}
double slot_background_conductivity(int slot, double t, double d, ErrorReport& report) {
  return evaluate("TCXKB", 39, conductivity_kind, fluid_state.fluid[slot].tcx_model, background_conductivity, report,
                  slot, t, d);
}
double slot_critical_enhancement(int slot, double t, double d, ErrorReport& report) {
  return evaluate("TCXKC", 39, enhancement_kind, fluid_state.fluid[slot].tcx_crit_model, critical_conductivity, report,
                  slot, t, d);
}
double slot_conductivity(int slot, double t, double d, ErrorReport& report) {
  const double dilute = slot_dilute_conductivity(slot, t, report);
  const double background = slot_background_conductivity(slot, t, d, report);
  // The report left here is that of the critical enhancement, which is looked up by its own model
  // code.
  return dilute + background + slot_critical_enhancement(slot, t, d, report);
}

}  // namespace reffluid
