/*
 * Offers package rating, compressor efficiency, oil, valve and pipe calculations to a host that
 * passes its arguments by address. The functions gather the host's values into the types of kesto,
 * let kesto calculate and write or return the results in single precision; the package rating
 * instead exchanges whole blocks of bytes. Calculations that report a status pass it on as the
 * return value, but they differ in what they write after a failure, so a host must look at the
 * status first. Integer codes become enumerations by a plain cast and must therefore match the
 * enumerators.
 */
#include <cstring>

#include "enginelib/qhcalc.h"
#include "kesto/efficiency_corrections.h"
#include "kesto/efficiency_model.h"
#include "kesto/package_link.h"
#include "kesto/pipe_flow.h"
#include "kesto/valve_flow.h"

namespace {

// Both addresses must be valid, also where the host needs only one of the two values.
void put(kesto::EfficiencyPair pair, float* volumetric, float* adiabatic) {
  *volumetric = float(pair.volumetric);
  *adiabatic = float(pair.adiabatic);
}

}  // namespace

int32_t RATINGLINK_DRAV1(const void* input, void* output) {
  // The blocks are copied byte for byte, so the host's layout must match these two structures
  // exactly in field order, sizes and gaps.
  kesto::PackageRatingInput question;
  std::memcpy(&question, input, sizeof question);  // a host's bytes need not be aligned
  kesto::PackageRatingOutput answer;
  const Status status = kesto::rate_package_with_page(question, answer);
  // After a failure the host's output block keeps its old contents.
  if (status == 0) std::memcpy(output, &answer, sizeof answer);
  return status;
}

int32_t SCREWCOMPEFF(const int32_t* refrigerant, const int32_t* model_number, const float* rotor_diameter,
                     const float* /*variant*/, const int32_t* kind, const int32_t* /*control*/, const float* male_speed,
                     const float* discharge_pressure, const float* pressure_ratio, float* volumetric, float* adiabatic,
                     float* data_volumetric, float* data_adiabatic, float* data_volume_ratio, float* speed_volumetric,
                     float* speed_adiabatic) {
  // The variant and control arguments keep their places in the call but have no influence on the
  // result.
  const kesto::EfficiencyQuestion question{.refrigerant = *refrigerant,
                                           .model_number = *model_number,
                                           .rotor_diameter = *rotor_diameter,
                                           .kind = kesto::CompressorKind(*kind),
                                           .male_speed = *male_speed,
                                           .discharge_pressure = *discharge_pressure,
                                           .pressure_ratio = *pressure_ratio};
  *data_volume_ratio = 0;
  kesto::ScrewEfficiencies found;
  // Leaving here keeps the host's six efficiencies as they were; only data_volume_ratio has been
  // written by then, as 0.
  if (const Status status = kesto::screw_efficiencies(question, found)) return status;
  // Three pairs go out: at the given speed, from the data, and for the tip speed.
  put(found.at_speed, volumetric, adiabatic);
  put(found.data, data_volumetric, data_adiabatic);
  put(found.tip_speed, speed_volumetric, speed_adiabatic);
  return 0;
}

int32_t GETPARTLOADCORR(const int32_t* kind, const float* pressure_ratio, const float* load, float* volumetric,
                        float* adiabatic) {
  kesto::EfficiencyPair factors;
  const Status status = kesto::part_load_factors(kesto::CompressorKind(*kind), *pressure_ratio, *load, factors);
  // Unlike in SCREWCOMPEFF, the factors are written after a failure too, as the calculation left
  // them.
  put(factors, volumetric, adiabatic);
  return status;
}

int32_t VOLUMERATIOEFFDATACORR(const float* discharge_pressure, const float* suction_pressure,
                               const float* data_volume_ratio, const float* volume_ratio, const float* k,
                               float* volumetric, float* adiabatic) {
  kesto::EfficiencyPair factors;
  const Status status = kesto::volume_ratio_factors(*discharge_pressure, *suction_pressure, *data_volume_ratio,
                                                    *volume_ratio, *k, factors);
  // Written whatever the status, as in GETPARTLOADCORR.
  put(factors, volumetric, adiabatic);
  return status;
}

void LIOCCORR(const int32_t* kind, const int32_t* arrangement, const float* suction_flow, const float* injection_flow,
              const float* discharge_pressure, const float* port_pressure, const int32_t* port, float* volumetric,
              float* adiabatic) {
  // This calculation has no status, so the host always receives two factors and no sign of
  // trouble.
  put(kesto::liquid_injection_factors({.kind = kesto::CompressorKind(*kind),
                                       .arrangement = kesto::Arrangement(*arrangement),
                                       .suction_flow = *suction_flow,
                                       .injection_flow = *injection_flow,
                                       .discharge_pressure = *discharge_pressure,
                                       .port_pressure = *port_pressure,
                                       .port = kesto::InjectionPort(*port)}),
      volumetric, adiabatic);
}

int32_t GETOILPROPS_L(const int32_t* oil, const float* t, float* density, float* cp, float* enthalpy, float* viscosity,
                      float* kinematic_viscosity, float* conductivity) {
  // One lookup at one temperature supplies all six properties, and they are written even when the
  // status is not 0, with the exception of the enthalpy.
  kesto::OilProperties found;
  const Status status = kesto::look_up_oil(*oil, *t, found);
  *density = float(found.density);
  *cp = float(found.cp);
  // For an oil that is not available the host keeps its own enthalpy. Any other status, failures
  // included, still overwrites it.
  if (status != kesto::oil_not_available) *enthalpy = float(found.enthalpy);
  *viscosity = float(found.viscosity);
  *kinematic_viscosity = float(found.kinematic_viscosity);
  *conductivity = float(found.conductivity);
  return status;
}

int32_t GETOILPROPS_S(const int32_t* oil, const float* t, float properties[6]) {
  // The array takes the place of six addresses, in the order density, cp, enthalpy, viscosity,
  // kinematic viscosity, conductivity. The enthalpy is thus properties[2], the one that can keep
  // its old value.
  return GETOILPROPS_L(oil, t, properties, properties + 1, properties + 2, properties + 3, properties + 4,
                       properties + 5);
}

float CALCGASVALVEPRESDROP(const float* cv, const float* diameter, const float* fixed_drop, const float* volume_flow,
                           const float* density, const float* inlet_pressure) {
  // The expansion coefficient is derived from cv and diameter here, so the host does not supply
  // it.
  const kesto::ValveLaw valve{*cv, kesto::expansion_coefficient(*cv, *diameter), *fixed_drop};
  return float(kesto::GasValveDrop(valve, *volume_flow, *density, *inlet_pressure));
}

float CALCPIPEPRESDROP(const float* diameter, const float* length, const float* rise, const float* mass_flow,
                       const float* density, const float* viscosity, const int32_t* material) {
  // The rise belongs to the pipe like its length, so the drop is asked for with the flow and the
  // fluid's density and viscosity alone.
  const kesto::Pipe pipe{*diameter, *length, *rise, kesto::PipeMaterial(*material)};
  return float(kesto::pipe_pressure_drop(pipe, *mass_flow, *density, *viscosity));
}

float FRICTIONFACTOR(const float* diameter, const float* velocity, const float* density, const float* viscosity,
                     const int32_t* material) {
  // Takes the velocity itself, where CALCPIPEPRESDROP takes a mass flow.
  return float(kesto::friction_factor(*diameter, *velocity, *density, *viscosity, kesto::PipeMaterial(*material)));
}
