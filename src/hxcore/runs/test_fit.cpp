/*
 * Adjusts a card parameter from run to run until a computed test point agrees with its
 * measurement. A TestComparison is built from the card and the result of the run just made, and
 * TestEvaluation turns it into a step: it reads the current parameters into the estimates, gives
 * up on a hopeless point, then lets the heat fit act before the pressure fit. The fits share
 * again_ and gives_up_, from which the outcome is made. A negative dryout, post-dryout or shear
 * parameter on the card marks what the heat correlation has to fit.
 */
#include "hxcore/runs/test_fit.h"

namespace hxcore {

using enum TestTask;

TestComparison::TestComparison(const GlobalCard& global, const ExternalData& result) {
  const SideCard& card = global.side[side2];
  const ExternalData::Ends& ends = result.side2;
  fits_restriction = card.ports.ksi > 0;
  is_pressure_test = card.Xin == card.Xut && is_wet(card.Xin);
  pressure_task = TestTask(whole(global.params.pressure_test));
  if (fits_restriction && pressure_task == correlation) pressure_task = evaluation;
  heat_task = is_pressure_test ? none : TestTask(whole(global.params.heat_test));
  is_correlation = pressure_task == correlation || heat_task == correlation;
  is_evaluation = !is_correlation && (pressure_task == evaluation || heat_task == evaluation);
  in = global.inlet_place(side2);
  out = global.outlet_place(side2);
  // The margin is taken off again to get the flux the duty needs: 12 computed with a margin of 20
  // % gives a reference of 10.
  reference = is_pressure_test ? ends.pressure[in] : result.heat_flux / (1 + result.heat_margin / 100);
  computed = is_pressure_test ? ends.pressure[out] : result.heat_flux;
  measured_drop = card.Pin;
  measured_superheat = card.Tut - result.duty_saturation_temperature[side2].out;
  superheat = (card.condenses() ? result.figure[side2] : ends.temperature[out]) - ends.saturation_temperature[out];
  const auto& duty = result.duty_quality[side2];
  // A measured change of 0.8 against a computed one of 1.0 gives 0.8. A pressure test has equal
  // qualities at both ends of the card, so no ratio is formed.
  quality_ratio = is_pressure_test ? 0 : (duty.out - duty.in) / (ends.quality[out] - ends.quality[in]);
}

// TestEvaluation counts the run first, so the 31st one gives up. While the shear exponent is being
// fitted, the other tests are left out.
bool TestFit::is_hopeless(const TestComparison& test) const {
  if (iterations > 30) return true;
  if (params_.shear_exponent < 0) return false;
  const ExternalData::Ends& ends = result_.side2;
  const bool condenses = std::ranges::any_of(global_.side, &SideCard::condenses);
  // A march from the outlet starts with the measured values, which come back rounded.
  constexpr double rounding = 1e-4;
  return (!condenses && test.superheat > test.measured_superheat + rounding &&
          outlet_quality() > ends.quality[test.out] + rounding) ||
         result_.total_drop[side2] > 1000 ||
         std::abs(ends.saturation_temperature[test.out] - result_.duty_saturation_temperature[side2].out) > 30 ||
         outlet_quality() > 1.1 || ends.quality[test.in] < -1 || test.quality_ratio < 0;
}

void TestFit::fit_fouling(const TestComparison& test) {
  const double ratio = std::abs(test.quality_ratio), difference = result_.mean_temperature_difference;
  // Thermal resistances, whose difference is the fouling still lacking: 5 K at 10 kW/m² is 5e-4,
  // at 12.5 kW/m² it is 4e-4, so 1e-4 is added.
  const double measured = difference / (test.reference * kilo), computed = difference / (test.computed * kilo);
  double& fouling = estimates.fouling;
  again_ = std::abs(1 - ratio) > 0.005;
  if (global_.side[side2].condenses()) {
    if (fouling == 0) fouling = 1e-4;
    fouling += computed / std::pow(ratio, outlet_quality() < -0.02 ? 4 : 1) - computed;
  } else if (test.fits_restriction || outlet_quality() < 1) {
    fouling += measured - computed;
    again_ = std::abs(global_.Rf - fouling) > 5e-6;
  } else {
    fouling += measured / std::pow(ratio, 4) - measured;
  }
  // The card changes just when another run is to follow, so a fitted point keeps the fouling it
  // was run with.
  if (again_) global_.Rf = fouling;
}

/// Bisects the dryout quality, or the factor on the heat transfer behind it, until the superheat is the measured one.
void TestFit::fit_dry_end(const TestComparison& test, bool by_dryout) {
  if (!by_dryout && global_.side[side2].condenses()) return;
  gives_up_ = outlet_quality() < 1 || (!by_dryout && test.measured_superheat < 0);
  const double ratio = std::abs(test.quality_ratio), miss = test.superheat - test.measured_superheat;
  const bool agrees = test.fits_restriction ? std::abs(1 - ratio) <= 0.01 : std::abs(miss) <= (by_dryout ? 0.2 : 0.3);
  auto& [low, high] = dry_end_;
  if (gives_up_ || agrees || high - low <= 0.001) return;
  double& estimate = by_dryout ? estimates.dryout : estimates.post_dryout;
  // After a reset the estimate starts at 1, the top of the interval. If the superheat is too small
  // even there, no value below can help.
  gives_up_ = !test.fits_restriction && miss < 0 && estimate == 1;
  if (gives_up_) return;
  const bool is_too_low = !test.fits_restriction ? miss <= 0 : by_dryout ? ratio <= 1 : ratio >= 1;
  (is_too_low ? low : high) = estimate;
  double share = 0.5;
  if (test.fits_restriction && !by_dryout) share = 2.0 / 3;
  if (!test.fits_restriction && test.superheat <= 0) share = by_dryout ? 1.0 / 3 : 2.0 / 3;
  // Low 0 and high 1 give 0.5; if the run had no superheat, the dryout quality goes to 1/3 and the
  // factor to 2/3 instead.
  estimate = std::lerp(low, high, share);
  (by_dryout ? params_.dryout_constant : params_.post_dryout_factor) = -estimate;
  again_ = true;
}

void TestFit::fit_shear_exponent(const TestComparison& test) {
  double& exponent = estimates.shear_exponent;
  const double ratio = std::abs(test.quality_ratio), drop_ratio = test.measured_drop / result_.total_drop[side2];
  const auto begin_anew = [&] {
    exponent = 0.4;
    shear_ = {0.2, 0.6};
    again_ = true;
  };
  if (iterations == 1 || (outlet_quality() <= 0 && iterations < 4)) {
    begin_anew();
  } else if (std::abs(1 - ratio) > 0.02) {
    (ratio < 1 ? shear_.high : shear_.low) = exponent;
    // With bounds 0.2 and 0.6, a ratio of 0.9 at 0.4 lowers the upper bound to 0.4 and tries 0.3.
    exponent = mean(shear_.low, shear_.high);
    again_ = true;
  } else if (outlet_quality() <= 0) {
    shear_ = {exponent - 0.1, exponent + 0.1};
  } else {
    // Bounds found with one friction need not hold for another, so a drop more than 5 % off
    // restarts the bisection while the friction factor is multiplied by the ratio.
    if (std::abs(drop_ratio - 1) > 0.05) begin_anew();
    params_.boiling_friction = estimates.pressure_factor = again_ ? estimates.pressure_factor * drop_ratio : 1;
  }
  params_.shear_exponent = -exponent;
}

void TestFit::fit_pressure_factor(const TestComparison& test) {
  if (params_.shear_exponent < 0 && outlet_quality() > 0) return;
  double& factor = estimates.pressure_factor;
  if (factor == 0 || iterations == 1) factor = 1;
  gives_up_ = test.measured_drop < 0;
  if (gives_up_) {
    params_.multiplier_model = 0;
    return;
  }
  if (result_.total_drop[side2] == 0) return;
  const double ratio = test.measured_drop / result_.total_drop[side2];
  // The root damps the step: a measured drop four times the computed one doubles the factor.
  factor *= ratio > 0 ? std::sqrt(ratio) : 2;
  again_ = again_ || std::abs(ratio - 1) > 0.05;
  (test.fits_restriction ? global_.side[side2].ports.ksi : params_.boiling_friction) = factor;
}

void TestFit::fit_multiplier(const TestComparison& test) {
  const double measured = test.measured_drop, computed = result_.channel_drop[side2].total;
  // A reset leaves 6 on the card, which arrives here as -6, while the values of later steps arrive
  // positive.
  const double constant = std::abs(estimates.multiplier), miss = std::abs(measured - computed);
  gives_up_ = constant < 1 && measured < computed;
  const double shift = 1 - std::min({0.0, measured, computed});  // keeps both drops positive
  // Measured 20 against computed 9 gives 21 / 10, so a constant of 6 becomes 12.6.
  estimates.multiplier = constant * (shift + measured) / (shift + computed);
  again_ = !gives_up_ && miss >= 0.1 && miss >= 0.01 * std::abs(measured);
  // Once fitted or given up, the card gets 0 and the estimates alone keep the result.
  params_.multiplier_model = again_ ? -estimates.multiplier : 0;
}

TestFit::Outcome TestFit::TestEvaluation(const TestComparison& test) {
  estimates = {-params_.multiplier_model,
               -params_.post_dryout_factor,
               -params_.dryout_constant,
               -params_.shear_exponent,
               global_.Rf,
               test.fits_restriction ? global_.side[side2].ports.ksi : params_.boiling_friction};
  ++iterations;
  again_ = false;
  gives_up_ = (test.is_correlation || test.is_evaluation) && is_hopeless(test);
  if (!gives_up_ && test.heat_task == evaluation) fit_fouling(test);
  if (!gives_up_ && test.heat_task == correlation) {
    if (params_.post_dryout_factor < 0 || params_.dryout_constant < 0)
      fit_dry_end(test, params_.post_dryout_factor >= 0);
    else if (params_.shear_exponent < 0)
      fit_shear_exponent(test);
  }
  if (!gives_up_ && test.pressure_task == evaluation) fit_pressure_factor(test);
  if (!gives_up_ && test.pressure_task == correlation) fit_multiplier(test);
  return gives_up_ ? Outcome::no_chance : again_ ? Outcome::again : Outcome::fitted;
}

// Relies on the estimates of the last TestEvaluation to tell which dry-end parameter was fitted.
// The iteration count and the intervals stay as they are, so another point needs a new TestFit.
void TestFit::reset(const TestComparison& test) {
  if (test.pressure_task == correlation) {
    global_.Rf = 0;
    params_.multiplier_model = 6;
  } else if (test.is_correlation && (estimates.post_dryout > 0 || estimates.dryout > 0)) {
    (estimates.post_dryout > 0 ? params_.post_dryout_factor : params_.dryout_constant) = -1;
    params_.boiling_friction = 1;
  } else if (test.is_evaluation) {
    if (test.fits_restriction) global_.side[side2].ports.ksi = 1;
    if (test.fits_restriction || test.heat_task == evaluation)
      global_.Rf = 0;
    else
      params_.boiling_friction = 1;
  }
}

}  // namespace hxcore
