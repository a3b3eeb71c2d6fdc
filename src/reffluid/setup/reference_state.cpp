#include "reffluid/setup/reference_state.h"

#include <cmath>
#include <optional>
#include <vector>

#include "base/temperature.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"

namespace reffluid {
namespace {

constexpr double atmosphere = 101.325;   // kPa
constexpr double saturated_liquid = -1;  // in place of a pressure; below -1.99 it is the saturated vapour

/// The last request.
struct Request {
  ModelCode code;
  ReferenceValues other;
  Int flag = 0;
  Composition x0{};
};
Request last;

bool differs(double a, double b) {
  return !(std::abs(a - b) <= 1e-10);
}

bool same_pure_request(const ModelCode& code, const ReferenceValues& other) {
  if (code != last.code) return false;
  return !is(code, "OTH") || !(differs(other.h, last.other.h) || differs(other.s, last.other.s) ||
                               differs(other.t, last.other.t) || differs(other.p, last.other.p));
}

bool same_mixture(const Composition& x0) {
  if (fluid_state.mixing_changed) return false;
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) {
    if (differs(x0[i], last.x0[i])) return false;
  }
  return true;
}

/// The reference state `code` of a fluid or mixture, with the enthalpy and entropy that it gets there. Nothing for a
/// code that is none of the four.
std::optional<ReferenceValues> reference_values(const ModelCode& code, double molar_mass, double t_nbp,
                                                const ReferenceValues& other) {
  if (is(code, "IIR")) return ReferenceValues{200 * molar_mass, molar_mass, base::zero_celsius, saturated_liquid};
  if (is(code, "ASH")) return ReferenceValues{0, 0, 233.15, saturated_liquid};
  if (is(code, "NBP")) return ReferenceValues{0, 0, t_nbp, saturated_liquid};
  if (is(code, "OTH")) return other;
  return std::nullopt;
}

/// The density of saturated liquid, or of saturated vapour when `side` says so.
double saturated_density(double t, double side, const Composition& x, ErrorReport& report) {
  const Int kph = side >= -1.99 ? liquid_phase : vapour_phase;
  SaturationState state;
  find_saturation_at_temperature(t, x, kph, state, report);
  offer_message(report);
  return kph == liquid_phase ? state.d_liquid : state.d_vapour;
}

ReferenceValues values_of_file(const Fluid& fluid) {
  return {fluid.oth_h0, fluid.oth_s0, fluid.oth_t0, fluid.oth_p0};
}

/// Where the offsets of one component are fixed. Until then they hold the values that it is to have there.
class ComponentReference {
 public:
  explicit ComponentReference(int slot) : slot_(slot), fluid_(fluid_state.fluid[slot]) {}

  /// The state that was asked for.
  void choose(const ModelCode& code, const ReferenceValues& other, ErrorReport& warning) {
    const bool own = is(code, "DEF");
    const ModelCode& used = own ? fluid_.ref_state_default : code;
    auto values = reference_values(used, fluid_.molar_mass, fluid_.t_nbp, own ? values_of_file(fluid_) : other);
    if (!values && is(used, "NUL")) values = ReferenceValues{0, 0, 300, 1e-6};  // compiled-in data name no state
    if (!values) {
      warning.set(-29, join({"[SETREF warning -29] reference state (", used.padded(), ") for component ",
                             whole(slot_, 3), " not found; will use NBP reference state. "}));
      offer_message(warning);
      values = ReferenceValues{0, 0, fluid_.t_nbp, saturated_liquid};
    }
    take(used, *values);
  }

  /// Goes over to the state of the fluid file when the equation of state doesn't reach the chosen one.
  void check(ErrorReport& warning) {
    if (!out_of_range(warning)) return;
    offer_message(warning);
    const ModelCode& used = fluid_.ref_state_default;
    const auto values = reference_values(used, fluid_.molar_mass, fluid_.t_nbp, values_of_file(fluid_));
    take(used, values.value_or(ReferenceValues{0, 0, 0.8 * fluid_.t_crit, saturated_liquid}));
  }

  /// Finds the density of the reference state and fixes the offsets.
  void fix(ErrorReport& report) {
    Composition pure{};
    pure[std::size_t(slot_ - 1)] = 1;
    ErrorReport found;
    if (is(fluid_.ref_code_used, "NBP")) {
      SaturationState state;
      find_saturation_at_pressure(atmosphere, pure, liquid_phase, state, found);
      offer_message(found);
      fluid_.t_ref = state.t;
      fluid_.d_ref = state.d_liquid;
    } else if (pressure_ < 0) {
      fluid_.d_ref = saturated_density(fluid_.t_ref, pressure_, pure, found);
    } else if (is(fluid_.ref_code_used, "OTH")) {
      FlashState state;
      flash_tp(fluid_.t_ref, pressure_, pure, state, found);
      fluid_.d_ref = state.d;
    }
    if (found.number > 0) {
      fluid_.d_ref = fluid_.d_crit;
      report.set(119, join({"[SETREF error 119] convergence failure in calculating reference state for component #",
                            whole(slot_, 3), ":  ", found.message()}));
      offer_message(report);
    } else if (report.number <= 0) {
      report = found;
    }
    const ThermalState state = thermal_state(fluid_.t_ref, fluid_.d_ref, pure);
    fluid_.h_ref = state.h;
    fluid_.s_ref = state.s;
  }

 private:
  void take(const ModelCode& code, const ReferenceValues& values) {
    fluid_.ref_code_used = code;
    fluid_.t_ref = values.t;
    fluid_.d_ref = 1;
    fluid_.h_ref = values.h;
    fluid_.s_ref = values.s;
    pressure_ = values.p;
  }
  bool out_of_range(ErrorReport& warning) const;

  int slot_;
  Fluid& fluid_;
  double pressure_ = 0;
};

/// A temperature of the fluid that must not lie above (the lower limit) or below (the critical point) the reference
/// temperature.
struct RangeRule {
  Int number;
  const char (&code)[4];
  bool lower_limit;
  double t;  // 0: the boiling point
  std::string_view comparison, reference;
};
constexpr RangeRule range_rules[] = {
    {22, "IIR", true, 273.15, " is greater than IIR reference temperature; Tmin =", " K, Tref = 273.15 K."},
    {23, "IIR", false, 273.15, " is less than IIR reference temperature; Tcrit =", " K, Tref = 273.15 K"},
    {24, "ASH", true, 233.15, " is greater than ASHRAE reference temperature; Tmin =", " K, Tref = 233.15 K"},
    {25, "ASH", false, 233.15, " is less than ASHRAE reference temperature; Tcrit =", " K, Tref = 233.15 K"},
    {26, "NBP", true, 0, " is greater than boiling point temperature; Tmin =", " K, Tnbp ="},
};

bool ComponentReference::out_of_range(ErrorReport& warning) const {
  for (const RangeRule& rule : range_rules) {
    if (!is(fluid_.ref_code_used, rule.code)) continue;
    const double t = rule.t > 0 ? rule.t : fluid_.t_nbp;
    const double bound = rule.lower_limit ? fluid_.eos_limits.t_min : fluid_.t_crit;
    if (rule.lower_limit ? bound <= t : bound >= t + 1) continue;
    warning.set(rule.number,
                join({"[SETUP warning ", std::to_string(rule.number), "] ", rule.lower_limit ? "minimum" : "critical",
                      " temperature for component ", whole(slot_, 3), rule.comparison, scientific(bound),
                      rule.reference, rule.t > 0 ? "" : scientific(t) + " K", "; will use default (",
                      fluid_.ref_state_default.padded(), "). "}));
    return true;
  }
  return false;
}

/// Gives every component its reference state. The reference fluids only take the target values: nobody asks for their
/// enthalpy.
void set_pure_references(const ModelCode& code, const ReferenceValues& other, ErrorReport& warning,
                         ErrorReport& report) {
  for (int slot = -fluid_state.ncomp; slot <= 0; ++slot) ComponentReference(slot).choose(code, other, warning);
  std::vector<ComponentReference> components;
  for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
    components.emplace_back(slot).choose(code, other, warning);
    components.back().check(warning);
  }
  for (ComponentReference& component : components) component.fix(report);
}

/// Moves all offsets so that the mixture `x0` has the values of the reference state. False when it was not found.
bool set_mixture_reference(const ModelCode& code, const Composition& x0, const ReferenceValues& other,
                           ErrorReport& report) {
  ReferenceValues target = other;
  if (!is(code, "OTH")) {
    const ModelCode& used = is(code, "DEF") ? fluid_state.fluid[1].ref_state_default : code;
    target = {0, 0, 0, saturated_liquid};
    if (is(used, "IIR") || is(used, "ASH")) {
      target = *reference_values(used, mixture_molar_mass(x0), 0, other);
    } else {
      SaturationState boiling;
      find_saturation_at_pressure(atmosphere, x0, liquid_phase, boiling, report);
      offer_message(report);
      if (report.number > 0) return false;
      target.t = boiling.t;
    }
    ErrorReport range;
    const Limits limits = check_range("EOS", target.t, 0, 0, x0, range);
    offer_message(range);
    if (target.t < limits.t_min || target.t > limits.t_max) {
      target.t = 0;
      for (int i = 1; i <= fluid_state.ncomp; ++i) target.t += x0[std::size_t(i - 1)] * fluid_state.fluid[i].t_ref;
    }
  }

  double density;
  if (target.p < 0) {
    density = saturated_density(target.t, target.p, x0, report);
  } else {
    check_range("EOS", target.t, 0, target.p, x0, report);
    offer_message(report);
    if (report.number > 0) {
      const ErrorReport range = report;
      report.set(27, join({"[SETREF error 27] specified reference state for mixture is outside equation limits: ",
                           range.message()}));
      return false;
    }
    FlashState state;
    flash_tp(target.t, target.p, x0, state, report);
    density = state.d;
  }
  if (report.number > 0) return false;

  const ThermalState state = thermal_state(target.t, density, x0);
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    fluid_state.fluid[i].h_ref += state.h - target.h;
    fluid_state.fluid[i].s_ref += state.s - target.s;
  }
  return true;
}

bool same_defaults() {
  for (int i = 2; i <= fluid_state.ncomp; ++i) {
    if (fluid_state.fluid[i].ref_state_default != fluid_state.fluid[1].ref_state_default) return false;
  }
  return true;
}

}  // namespace

void set_reference_state(const ModelCode& wanted, int ref_flag, const Composition& x0, const ReferenceValues& other,
                         ErrorReport& report) {
  report.clear();
  const bool pure_done = fluid_state.ref_valid && same_pure_request(wanted, other);
  if (pure_done && ref_flag == last.flag && (ref_flag != 2 || same_mixture(x0))) return;

  ErrorReport warning;  // returned in place of what a later step reports
  int flag = ref_flag;
  if (flag == 2 && is(wanted, "DEF") && !same_defaults()) {
    warning.set(
        -28,
        "[SETREF warning -28] sorry, cannot apply reference state (DEF) at a specified mixture composition when "
        "components have different default reference states; will apply defaults to each pure component");
    offer_message(warning);
    flag = 1;
  }
  if (!pure_done || ref_flag < last.flag) {
    ModelCode code = wanted;
    if (!is(code, "DEF") && !reference_values(code, 0, 0, other)) {
      warning.set(-29, "[SETREF warning -29] reference state not found, using default reference state");
      offer_message(warning);
      code = "DEF";
    }
    // The defaults come first; only a second call puts a mixture on top of them.
    if (is(code, "DEF")) flag = 1;
    set_pure_references(code, other, warning, report);
  }
  const bool found = (flag != 2 || set_mixture_reference(wanted, x0, other, report)) && report.number <= 0;
  last = {wanted, other, flag, x0};
  fluid_state.mixing_changed = false;
  // What was not done as asked is tried, and reported, again by the next call.
  fluid_state.ref_valid = found && warning.number == 0;
  if (warning.number != 0) report = warning;
}

}  // namespace reffluid
