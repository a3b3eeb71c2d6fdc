/*
 * Assembles the property functions of one fluid from its record and the phase it is used in, and
 * derives from them the ratio of vapour to liquid mole fraction. The constructor first picks the
 * liquid or vapour part of the record, then sets constants, then correlations by model code, then
 * the record's own tables, which replace what came before. The vapour side is added last, for a
 * fluid that can be present in both phases. Later steps hand functions set by earlier ones to new
 * functions, so the order matters.
 */
#include "hxplate/fluids/fluid.h"

#include <cmath>

#include "hxplate/fluids/brine_functions.h"
#include "hxplate/fluids/coded_properties.h"
#include "hxplate/fluids/fitted_properties.h"
#include "hxplate/fluids/reference_property.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

/// A first vapour specific heat from here on is no value: it asks for the Martin-Hou equation.
constexpr float martin_hou_mark = 1.999e6f;

/// The model codes that use the brine correlations, at which concentrations (%) and temperatures.
struct BrineRange {
  int code;
  float weakest, strongest;
  TemperatureLimits limits;
};
constexpr BrineRange brine_ranges[] = {
    {model_code::sodium_chloride, 6.0f, 23.2f, {-100, 500}},
    {model_code::calcium_chloride, 14.6f, 30.0f, {-100, 500}},
    {model_code::ethylene_glycol, not_given, not_given, {-100, 500}},
    {model_code::propylene_glycol, not_given, not_given, {-100, 500}},
    {46, not_given, not_given, {-100, 360.8f}},
    {47, not_given, not_given, {-100, 500}},
    {48, not_given, not_given, {14, 31}},
    {49, not_given, not_given, {9, 100}},
    {model_code::heat_transfer_oil, not_given, not_given, {-61, 301}},
    {51, not_given, not_given, {-51, 401}},
    {52, not_given, not_given, {-41, 401}},
};

// Null sends the caller on to the other correlations, as for sodium chloride outside 6 to 23.2 %.
const BrineRange* find_brine(int code, float concentration) {
  for (const BrineRange& range : brine_ranges)
    if (range.code == code && InRange(concentration, range.weakest, range.strongest, true)) return &range;
  return nullptr;
}

/// Rounded, so that 30 % is still 30 % after its way through a 32-bit fraction.
float concentration_in_percent(const FluidData& data) {
  // 0.3 held in 32 bits is about 0.30000001; times 1e6 it rounds to 300000, and that over 1e4 is
  // 30. Four decimals of a percent are kept.
  const float fraction = FloatOrDefault(data.concentration, data.defaultConcentration);
  return given(fraction) ? float(std::round(fraction * 1e6) / 1e4) : not_given;
}

/// The record as a side of this phase code uses it. A gas that has vapour data takes those in place of the liquid's.
FluidData TakePhasePart(FluidData data, int phaseCode) {
  if (!AnyGiven(data.vapour.temperatures)) return data;
  if (phaseCode == phase_code::all_vapour) data.gasFlag = true;
  if (!data.gasFlag || !AnyGiven(data.vapour.specificHeat)) return data;
  data.temperatures = data.vapour.temperatures;
  data.limits = data.vapour.limits;
  // An empty density makes take_tables use the gas law instead of the liquid's points.
  data.density = no_values;
  data.specificHeat = data.vapour.specificHeat;
  data.conductivity = data.vapour.conductivity;
  data.viscosity = data.vapour.viscosity;
  return data;
}

void take_constants(Fluid& fluid, const FluidData& data, int phaseCode) {
  // A fluid with vapour data that is used as liquid alone gets molar mass 1, whatever its record
  // says.
  const bool two_phase_as_liquid = phaseCode == phase_code::all_liquid && AnyGiven(data.vapour.temperatures);
  fluid.molarMass = ConstantProperty(two_phase_as_liquid ? 1 : FloatOrDefault(data.molecularWeight, 1));
  fluid.criticalTemperature = ConstantProperty(data.criticalTemperature);
  fluid.criticalPressure = ConstantProperty(data.criticalPressure);
  fluid.diffusionVolume = ConstantProperty(data.diffusionVolume);
  fluid.realGasFactor = RealGasFactorProperty(fluid.criticalPressure, fluid.criticalTemperature);
}

/// Also raises the lower limit to where the fluid freezes.
void take_correlations(Fluid& fluid) {
  const int code = fluid.modelCode;
  const float concentration = fluid.concentration;
  float freezing = FreezingTemperatureByCode(code, concentration);
  float lowest = LowestTemperatureByCode(code, concentration);

  if (const BrineRange* brine = find_brine(code, concentration)) {
    fluid.density = BrineDensity(code, concentration);
    fluid.specificHeat = BrineSpecificHeat(code, concentration);
    fluid.conductivity = BrineConductivity(code, concentration);
    fluid.viscosity = BrineViscosity(code, concentration);
    fluid.liquidLimits = brine->limits;
  } else if (const SpecialBrine special = MakeSpecialBrine(code, concentration); special.density) {
    // A special brine has one temperature for both its freezing point and its lower limit,
    // replacing the two looked up by code.
    fluid.density = special.density;
    fluid.specificHeat = special.specificHeat;
    fluid.conductivity = special.conductivity;
    fluid.viscosity = special.viscosity;
    freezing = lowest = special.freezingTemperature;
  } else {
    fluid.density = DensityByCode(code, concentration);
    fluid.specificHeat = SpecificHeatByCode(code, concentration);
    fluid.conductivity = ConductivityByCode(code, concentration);
    fluid.viscosity =
        fluid.gasFlag || fluid.codeZero ? GasViscosityByCode(code) : LiquidViscosityByCode(code, concentration);
  }
  fluid.freezingTemperature = ConstantProperty(freezing);
  fluid.liquidLimits.lower = std::max(fluid.liquidLimits.lower, lowest);
}

PropertyFunction vapour_specific_heat(const Fluid& fluid, const VapourData& vapour, const PropertyFunction& density) {
  // The mark is tested before any fit, which would otherwise run a polynomial through it. The
  // equation gets the density and vapour pressure as they are now, so for a two-phase fluid both
  // have to be set before this call.
  const PropertyFunction own = vapour.specificHeat[0] >= martin_hou_mark
                                   ? MartinHouVapourCp(density, fluid.vapourPressure)
                                   : PolynomialProperty(vapour.temperatures, vapour.specificHeat);
  if (!fluid.reference) return own;
  // The table follows the dew line. What the equations know beyond it is the superheated vapour.
  const PropertyFunction exact = ReferenceProperty(fluid.reference, Selector::vapour_specific_heat);
  return PropertyFunction([=, pressure = fluid.vapourPressure](double T, double p, double) -> double {
    // The inverse at vapour fraction 1 is the dew temperature. At or below it, without a pressure,
    // or where the equations give no value, the table answers.
    const bool superheated = hxplate::given(p) && T > pressure.Inverse(p, 1);
    const float value = superheated ? exact(T, p) : not_given;
    return given(value) ? value : own(T, p);
  });
}

/// The record's own points go before any correlation.
void take_tables(Fluid& fluid, const FluidData& data) {
  const ThreePoints& T = data.temperatures;
  // Without points of its own a gas takes the gas law, even over a density by code. This comes
  // before the specific heat, which may be built on fluid.density.
  if (AnyGiven(data.density))
    fluid.density = PolynomialProperty(T, data.density);
  else if (fluid.gasFlag)
    fluid.density = GasDensityProperty(fluid.molarMass, fluid.realGasFactor);

  if (fluid.gasFlag && AnyGiven(data.vapour.specificHeat))
    fluid.specificHeat = vapour_specific_heat(fluid, data.vapour, fluid.density);
  else if (AnyGiven(data.specificHeat))
    fluid.specificHeat = PolynomialProperty(T, data.specificHeat);

  if (AnyGiven(data.conductivity)) fluid.conductivity = PolynomialProperty(T, data.conductivity);

  // A liquid's viscosity falls steeply with temperature and suits the exponential law, while a
  // gas's changes gently. With no viscosity given, the consistency index takes its place.
  if (AnyGiven(data.viscosity))
    fluid.viscosity = fluid.gasFlag ? PolynomialProperty(T, data.viscosity) : VogelProperty(T, data.viscosity);
  else if (AnyGiven(data.consistencyIndex))
    fluid.viscosity = VogelProperty(T, data.consistencyIndex);
  fluid.flowIndex = FlowIndexProperty(T, data.flowIndex);
}

// The glide has to precede the vapour pressure that uses it, and both the vapour density and the
// vapour pressure precede the specific heat. Without a reference fluid, neither glide nor surface
// tension is set here.
void take_vapour_part(Fluid& fluid, const FluidData& data) {
  const VapourData& vapour = data.vapour;
  fluid.twoPhaseFlag = true;
  fluid.vapourLimits = vapour.limits;
  if (fluid.reference) {
    if (fluid.reference->has_glide()) fluid.glide = ReferenceProperty(fluid.reference, Selector::glide);
    fluid.surfaceTension = ReferenceProperty(fluid.reference, Selector::surface_tension);
  }
  fluid.vapourDensity = GasDensityProperty(fluid.molarMass, fluid.realGasFactor);
  fluid.vapourConductivity = PolynomialProperty(vapour.temperatures, vapour.conductivity);
  fluid.vapourViscosity = PolynomialProperty(vapour.temperatures, vapour.viscosity);
  fluid.vapourPressure = AntoineProperty(vapour.temperatures, vapour.saturationPressure, fluid.glide);
  fluid.vapourSpecificHeat = vapour_specific_heat(fluid, vapour, fluid.vapourDensity);
  fluid.latentHeat = WatsonProperty(vapour.temperatures, vapour.latentHeat, data.criticalTemperature);
}

}  // namespace

Fluid::Fluid(const FluidData& record, int phaseCode) {
  const FluidData data = TakePhasePart(record, phaseCode);
  id = data.id;
  name = data.name;
  modelCode = data.modelCode;
  concentration = concentration_in_percent(data);
  gasFlag = data.gasFlag;
  newtonian = data.newtonian;
  codeZero = modelCode == model_code::steam;
  liquidLimits = data.limits;
  // Has to exist before the tables and the vapour part, which test it to choose between exact and
  // fitted values.
  if (IsReferenceFluidCode(modelCode)) reference = std::make_shared<ReferenceFluid>(modelCode, data.dataFolder);

  take_constants(*this, data, phaseCode);
  if (given(modelCode)) take_correlations(*this);
  take_tables(*this, data);
  // A fluid used as gas had its vapour data moved into the main tables by TakePhasePart, so it
  // needs no second phase.
  if (AnyGiven(data.vapour.temperatures) && !gasFlag && phaseCode != phase_code::all_liquid)
    take_vapour_part(*this, data);
}

double Fluid::PoyntingFactor(double T, double p, double ps, bool skip) const {
  if (skip) return 1;
  // The work of pressing the liquid from ps to p, over RT. Molar mass 18, density 1000, 300 K and
  // a difference of 1e7 Pa give 0.072, a factor of about 1.075. At p = ps this term and the next
  // are both 0.
  const double compression = molarMass(T, p) * (p - ps) / (density(T, p) * gas_constant * (T + zero_celsius));
  const double real_gas = (1 - ps / p) * (1 - realGasFactor(T, p));
  return std::exp(std::clamp(compression + real_gas, -70.0, 70.0));
}

double Fluid::EquilibriumRatio(double T, double p, double q, double ps, bool skip) const {
  // The lower bound keeps the ratio above 0 when ps is 0, as Equilibrium divides by it. A ps of
  // 20000 Pa at 1e5 Pa gives 0.2 when the factor is skipped.
  return std::clamp(PoyntingFactor(T, p, ps, skip) * ps / q, 1e-25, 1e25);
}

}  // namespace hxplate
