#pragma once
#include <cmath>

#include "base/types.h"
#include "records/medium_codes.h"

// Which model answers for a medium code, and the members of each model under one set of argument lists.

namespace refrig {

/// The members of one model. Each answers for `medium` and leaves the model's own reason in the last argument; where
/// that reason has a meaning of its own for the caller, the member also sets the status in front of it. No member: the
/// model doesn't serve this property. `saturation` is the saturation temperature of the vapour's pressure.
struct PropertyModel {
  using One = Real (*)(Int medium, Real, Status& status, Status& reason);
  using Two = Real (*)(Int medium, Real, Real, Status& status, Status& reason);
  using AtVolume = Real (*)(Int medium, Real pressure, Real& volume, Real celsius, Status& status, Status& reason);

  One saturation_pressure;      // of temperature
  One saturation_temperature;   // of pressure
  Two vapour_volume;            // of pressure, temperature
  Two vapour_enthalpy;          // of pressure, temperature
  AtVolume enthalpy_at_volume;  // of pressure, volume, temperature
  Two vapour_entropy;           // of volume, temperature
  Two vapour_heat_capacity;     // of saturation, temperature
  Two vapour_conductivity;      // of saturation, temperature
  Two vapour_viscosity;         // of saturation, temperature
  One latent_heat;              // of temperature, as the saturated liquid's properties
  One liquid_enthalpy;
  One liquid_volume;
  One liquid_heat_capacity;
  Two liquid_conductivity;  // of volume, temperature
  One liquid_viscosity;
  Two temperature_from_enthalpy;  // of pressure, enthalpy
  Two temperature_from_entropy;   // of pressure, entropy
};

extern const PropertyModel cfc_model, r23_model, r13b1_model, r134a_model, r717_model;  // formula families
extern const PropertyModel blend_model;                                                 // fits
extern const PropertyModel hydrocarbon_model, reference_model;                          // fluids of the medium slots

/// The model for a medium code; none from 100 on. Codes below 1 go to the CFC family, which refuses them.
inline const PropertyModel* model_of(Int medium) {
  switch (medium) {
    case records::medium::r23:
      return &r23_model;
    case records::medium::r13b1:
      return &r13b1_model;
    case records::medium::r134a:
      return &r134a_model;
    case records::medium::r717:
      return &r717_model;
  }
  if (medium < records::medium::r13b1) return &cfc_model;
  if (!records::medium::uses_slot(medium)) return &blend_model;
  if (medium < records::medium::reference_mixture) return &hydrocarbon_model;
  return medium <= records::medium::last_refrigerant ? &reference_model : nullptr;
}

/// Codes 1 to 14 and 21 have formulas of their own, from the equation of state up.
constexpr bool has_formula_family(Int medium) {
  return (medium >= 1 && medium <= records::medium::r134a) || medium == records::medium::r717;
}

/// Status of the property routines: no model answers for the code.
constexpr Status no_model = 4;

/// Asks the model of `medium` for one property. Status `no_model`, the model's own, or `failure` when it gave a reason
/// or no number.
template <class Member, class... Inputs>
Real ask_model(Member PropertyModel::*member, Int medium, Status failure, Status& status, Status& reason,
               Inputs&&... inputs) {
  const PropertyModel* model = model_of(medium);
  if (!model || !(model->*member)) {
    status = no_model;
    return 0;
  }
  status = 0;
  const Real value = (model->*member)(medium, inputs..., status, reason);
  if (!status && (reason || !std::isfinite(value))) status = failure;
  return value;
}

}  // namespace refrig
