#pragma once
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// The first bubble or drop of a mixture. Its composition follows from equal fugacities at a trial state; the state is
/// right when that composition adds up to 1.
class MixtureSaturation {
 public:
  /// `x` is the liquid of a bubble point or the vapour of a dew point.
  MixtureSaturation(const Composition& x, bool bubble, const CriticalPoint& critical);

  /// The pressure at `t`, or the temperature at `p`. False when the search did not converge; the members then tell how
  /// far it came.
  bool find_pressure(double t);
  bool find_temperature(double p);

  double t = 0, p = 0;
  Composition incipient{};  // composition of the bubble or drop
  double d_parent = 0, d_incipient = 0;
  double sum = 0, change = 0;  // of the last trial composition: before it was normalised, and against the one before

  /// Densities and compositions for `state`.
  void give_phases(SaturationState& state) const;

 private:
  enum class Trial { settled, moving, no_parent, no_incipient };
  struct Sought;
  /// Pressure by Raoult's law, and how fast its logarithm falls with 1/T.
  struct Raoult {
    double pressure, slope;
  };

  Raoult raoult();
  bool search_pressure();
  bool start_from_colder_states();
  bool follow_line();
  bool search(const Sought& sought);
  Trial balance();
  bool find_density(bool liquid, const Composition& composition, double& d) const;
  bool find_temperature_by_pressure(double estimate, double wanted);

  const Composition x_;
  const bool bubble_;
  const CriticalPoint critical_;
  Int start_ = 0;  // 1 when the densities can start the next search
};

}  // namespace reffluid
