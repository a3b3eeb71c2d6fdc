/*
 * Compares temperature, density, pressure and composition with the limits of a chosen model and
 * turns the findings into one number and one text. `kind_of` picks the model, `slot_limits` or
 * `mixture_limits` supplies its limits, and `check_state` and `check_composition` collect in a
 * `Findings` object that finally fills the error report. The limits are returned even when the
 * state violates them, so callers can also use a check just to obtain them.
 */
#include "reffluid/equations/range_check.h"

#include "reffluid/common/message_text.h"
#include "reffluid/equations/model_dispatch.h"

namespace reffluid {
namespace {

/// A model whose range can be asked for, under its small name too. Every other name means the equation of state.
struct ModelKind {
  std::string_view name, small_name;
  // Names the member of `Fluid` to read, so that one set of checks serves all kinds.
  Limits Fluid::*limits;
  bool transport = false;         // slots 0 to 5 only
  bool temperature_only = false;  // and too cold is a warning there
};
constexpr ModelKind equation_of_state = {"EOS", "eos", &Fluid::eos_limits};
constexpr ModelKind other_kinds[] = {
    {"STN", "stn", &Fluid::stn_limits, false, true},
    {"TCX", "tcx", &Fluid::tcx_limits, true},
    {"ETA", "eta", &Fluid::eta_limits, true},
};

const ModelKind& kind_of(std::string_view name) {
  // Three characters decide, so a longer name that begins with a known code is accepted. A shorter
  // or empty one matches nothing and means the equation of state.
  const std::string_view code = name.substr(0, 3);
  for (const ModelKind& kind : other_kinds) {
    if (code == kind.name || code == kind.small_name) return kind;
  }
  return equation_of_state;
}

Limits slot_limits(const ModelKind& kind, int slot) {
  Limits limits = fluid_state.fluid[slot].*kind.limits;
  // Limits this high switch off the upper checks of pressure and density; those for negative
  // values still work.
  if (kind.temperature_only) limits.p_max = limits.d_max = 9.99e99;
  return limits;
}

/// The findings of one check: each part has a number and a piece of text.
class Findings {
 public:
  void error(int part, std::string text) { add(part, std::move(text), true); }
  void warning(int part, std::string text) { add(part, std::move(text), false); }
  /// Errors and warnings together count as errors.
  void report(ErrorReport& report) const {
    report.clear();
    if (sum_ == 0) return;
    std::string text = "one or more inputs are out of range: ";
    for (const std::string& piece : piece_) text += piece;
    // The sign belongs to the whole sum. A temperature warning with a pressure error gives 1 + 4 =
    // 5, while two warnings give -5.
    report.set(errors_ ? sum_ : -sum_, text);
  }

 private:
  void add(int part, std::string text, bool error) {
    // Adding the bit is right as long as each part is reported at most once per check; a second
    // finding would carry into the next bit. The else-if chains of `check_state` keep to this.
    sum_ += 1 << part;
    errors_ = errors_ || error;
    piece_[std::size_t(part)] = std::move(text);
  }
  Int sum_ = 0;
  bool errors_ = false;
  std::array<std::string, 4> piece_ = {" ", " ", " ", " "};
};
// The order matters: the value is both the bit in the sum (1, 2, 4, 8) and the index of the text
// piece.
enum Part { temperature, density, pressure, composition };

// The comparisons are written so that what is no number fails them.
void check_state(const ModelKind& kind, const Limits& limits, double t, double d, double p, Findings& findings) {
  const auto compared = [](std::string_view what, double value, std::string_view limit_name, double limit,
                           std::string_view unit) {
    return join({what, scientific(value), unit, limit_name, scientific(limit), unit, ";"});
  };
  if (!(t >= limits.t_min)) {
    const std::string text = compared(" temperature below lower limit, T =", t, ", Tmin =", limits.t_min, " K");
    kind.temperature_only ? findings.warning(temperature, text) : findings.error(temperature, text);
  } else if (t > 1.5 * limits.t_max) {
    // With an upper limit of 500 K, 600 K is a warning and 800 K, above 750 K, an error.
    findings.error(temperature, compared(" temperature > 1.5 x upper limit, T =", t, ", Tmax =", limits.t_max, " K"));
  } else if (t > limits.t_max) {
    findings.warning(temperature, compared(" temperature above upper limit, T =", t, ", Tmax =", limits.t_max, " K"));
  }

  if (!(d >= 0)) {
    findings.error(density, join({" density < 0, D =", scientific(d), " mol/L; "}));
  } else if (d > limits.d_max) {
    // Density has no margin for extrapolation: anything above the limit is an error, unlike
    // temperature and pressure.
    findings.error(density, compared(" density above upper limit, D =", d, ", Dmax =", limits.d_max, " mol/L"));
  }

  if (!(p >= 0)) {
    findings.error(pressure, join({" pressure < 0, P =", scientific(p), " kPa;"}));
  } else if (p > 2 * limits.p_max) {
    findings.error(pressure, compared(" pressure > 2 x upper limit, P =", p, ", Pmax =", limits.p_max, " kPa"));
  } else if (p > limits.p_max) {
    findings.warning(pressure, compared(" pressure above upper limit, P =", p, ", Pmax =", limits.p_max, " kPa"));
  }
}

/// Fractions outside 0 to 1, or a sum that is not 1.
void check_composition(const Composition& x, Findings& findings) {
  double sum = 0;
  bool fits = true;
  std::string fractions;
  for (int i = 0; i < fluid_state.ncomp; ++i) {
    const double xi = x[std::size_t(i)];
    // The small margins let rounding errors of a normalised composition pass. A fraction that is
    // no number fails the comparison.
    fits = fits && xi >= -1e-10 && xi <= 1.0000000001;
    sum += xi;
    fractions += decimal(xi, 13, 10);
  }
  if (fits && sum >= 0.9999999999 && sum <= 1.0000000001) return;
  std::string text =
      join({" composition(s) out of range, Xsum =", decimal(sum, 13, 10), " mol frac, X(i) =", fractions});
  // Pads or cuts the text to a fixed width, whatever the number of components.
  text.resize(113, ' ');
  findings.error(composition, text);
}

/// Limits of a mixture: those of the components by their reduced temperatures and densities.
Limits mixture_limits(const ModelKind& kind, const Composition& x) {
  double lowest = 0, highest = 0, densest = 0;
  Limits limits;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    const Limits of = slot_limits(kind, i);
    const ReducingPoint reducing = slot_reducing_point(i);
    const double xi = x[std::size_t(i - 1)];
    // Averages reducing temperature over limit by mole fraction; dividing the mixture's reducing
    // temperature by the mean leads back to a temperature. For a single component with 300 K and a
    // lower limit of 100 K the mean is 3, and 300 / 3 returns the 100 K.
    lowest += xi * reducing.t / of.t_min;
    highest += xi * reducing.t / of.t_max;
    densest += xi * of.d_max / reducing.d;
    // Pressure has no reducing value here, so its limit is the plain average by mole fraction.
    limits.p_max += xi * of.p_max;
  }
  const ReducingPoint reducing = reducing_point(x);
  limits.t_min = reducing.t / lowest;
  limits.t_max = reducing.t / highest;
  limits.d_max = reducing.d * densest;
  return limits;
}

}  // namespace

Limits check_range(std::string_view kind_name, double t, double d, double p, const Composition& x,
                   ErrorReport& report) {
  const ModelKind& kind = kind_of(kind_name);
  const bool mixture = fluid_state.ncomp > 1;
  const Limits limits = mixture ? mixture_limits(kind, x) : slot_limits(kind, 1);
  Findings findings;
  check_state(kind, limits, t, d, p, findings);
  // With one component the fractions play no part in the limits and go unchecked.
  if (mixture) check_composition(x, findings);
  findings.report(report);
  return limits;
}

Limits check_slot_range(std::string_view kind_name, int slot, double t, double d, double p, ErrorReport& report) {
  const ModelKind& kind = kind_of(kind_name);
  // The number is tested before the slot is read. Transport kinds refuse negative slots in
  // addition, and the caller then gets default limits with error 1.
  if (!Slots<Fluid>::valid(slot) || (kind.transport && slot < 0)) {
    report.set(1, "one or more inputs are out of range: there is no component of this number");
    return {};
  }
  const Limits limits = slot_limits(kind, slot);
  Findings findings;
  check_state(kind, limits, t, d, p, findings);
  findings.report(report);
  return limits;
}

}  // namespace reffluid
