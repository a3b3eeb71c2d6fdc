#pragma once
#include "base/types.h"
#include "records/exchanger_results.h"

namespace exchanger {

/// The liquid film of a condensing refrigerant.
struct Condensate {
  Real latent_heat = 0;   // kJ/kg
  Real volume = 0;        // m³/kg
  Real conductivity = 0;  // W/(m K)
  Real viscosity = 0;     // Pa s
};

struct FilmGroups {
  Real reynolds = 0;
  Real second = 0;  // 1.45 · Re^0.1
};

/// Coefficient in W/(m² K) of a refrigerant that condenses in level tubes, finned inside or plain (tube types 1 and 2),
/// of `length` m. `difference` in K lies between the refrigerant and the wall. Status 1: another tube or an input
/// missing, 2: film Reynolds number outside 2 to 700, the result is 0.
Real film_condensation_coefficient(const records::TubeRecord& tube, Real length, const Condensate& film,
                                   Real difference, FilmGroups& groups, Status& status);
constexpr auto QH0057 = film_condensation_coefficient;

}  // namespace exchanger
