#pragma once
#include "hxcore/common/cards.h"

// Fitting one parameter of the cards to a measured point. Side 2 is the one under test.

namespace hxcore {

/// What a test does with the pressure drop (`C6`) and with the heat transfer (`C7`).
enum class TestTask { none, evaluation, correlation };

/// One run beside its measurement.
struct TestComparison {
  TestComparison(const GlobalCard& global, const ExternalData& result);

  bool fits_restriction;  // its loss coefficient is the factor on the pressure drop
  bool is_pressure_test;  // at a constant quality
  TestTask pressure_task, heat_task;
  bool is_correlation, is_evaluation;
  int in, out;                 // the places of side 2's ends
  double reference, computed;  // heat fluxes; in a pressure test the pressures at the two ends
  double measured_drop, measured_superheat, superheat;
  double quality_ratio;  // the measured change over the computed one, with its sign
};

class TestFit {
 public:
  enum class Outcome { again, fitted, no_chance };

  /// The parameters after the last step, the fitted ones without the sign that marks them on the card.
  struct Estimates {
    double multiplier, post_dryout, dryout, shear_exponent, fouling, pressure_factor;
  };

  /// For one point. The card and the result must outlive it.
  TestFit(GlobalCard& global, const ExternalData& result) : global_(global), params_(global.params), result_(result) {}

  /// Moves the parameter after a run.
  Outcome TestEvaluation(const TestComparison& test);
  /// Puts the parameters back to where the next point starts.
  void reset(const TestComparison& test);

  Estimates estimates = {};
  int iterations = 0;

 private:
  struct Interval {
    double low, high;
  };

  bool is_hopeless(const TestComparison& test) const;
  void fit_fouling(const TestComparison& test);
  void fit_dry_end(const TestComparison& test, bool by_dryout);
  void fit_shear_exponent(const TestComparison& test);
  void fit_pressure_factor(const TestComparison& test);
  void fit_multiplier(const TestComparison& test);
  double outlet_quality() const { return result_.duty_quality[side2].out; }

  GlobalCard& global_;
  CorrelationParams& params_;
  const ExternalData& result_;
  Interval dry_end_ = {0, 1}, shear_ = {0.2, 0.6};
  bool again_ = false, gives_up_ = false;
};

}  // namespace hxcore
