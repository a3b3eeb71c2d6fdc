/*
 * Solves for the density of a phase at the trial temperature and pressure, and does so once more
 * for both phases when a Newton loop has converged, turning a lost phase into an error number.
 */
#include "reffluid/saturation/pure_search.h"

#include "reffluid/common/message_text.h"
#include "reffluid/saturation/density.h"

namespace reffluid {

bool PureSearch::find_density(Int kph) {
  double& d = kph == liquid_phase ? state.d_liquid : state.d_vapour;
  find_phase_density(state.t, state.p, x, kph, start, d, density_report);
  // Only a positive number means failure; zero and negative ones pass.
  return density_report.number <= 0;
}

bool PureSearch::finish(int pass) {
  const auto report_lost_phase = [&](Int number, std::string_view phase) {
    report.set(number, join({"[", routine, " error ", std::to_string(number), "] ", phase, " density iteration in ",
                             "saturation routine did not converge for ", sought, " iteration", whole(pass, 3), "; ",
                             density_report.message()}));
    return false;
  };
  // The last step moved the state after its densities were found, so both are solved again here.
  const bool below_critical = state.t <= critical.t && state.p <= critical.p;
  if (!find_density(liquid_phase) || state.d_liquid < critical.d || !below_critical) {
    return report_lost_phase(first_error + 2, "liquid");
  }
  if (!find_density(vapour_phase) || state.d_vapour > critical.d) {
    return report_lost_phase(first_error + 3, "vapor");
  }
  return true;
}

}  // namespace reffluid
