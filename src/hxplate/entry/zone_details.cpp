/*
 * Splits the duty of a counter-current evaporator or condenser into zones and reports what each
 * needs. The refrigerant's heats per kg share out the load, and the liquid's straight temperature
 * line between its two ends then gives the differences at the zone borders. Film coefficients come
 * from the rated profile. `add_zones` turns all this into areas, fits their sum to the pack and
 * returns the corrections that this costs the refrigerant's films.
 */
#include "hxplate/entry/zone_details.h"

#include <vector>

#include "hxplate/entry/report_lines.h"
#include "hxplate/fluids/side_fluid.h"

namespace hxplate {

namespace {

/// How the lines of a zone are called.
struct ZoneNames {
  const char *alpha, *coefficient, *area;
};

struct Zone {
  ZoneNames names;
  double refrigerant_alpha, brine_alpha;
  double load;                 // W
  double mean_difference = 0;  // K
};

/// The film coefficient between two points, averaged over the area.
double mean_alpha(const ResultProfile& profile, int first, int last) {
  // The area of a segment is its load over the mean of its two fluxes: 1000 W between 4000 and
  // 6000 W/m² take 0.2 m². Weighting by area keeps a long segment from counting like a short one.
  double area = 0, sum = 0;
  for (int a = first, b = first + 1; b <= last; ++a, ++b) {
    const double segment =
        2.0 * (profile.heatLoad[b] - profile.heatLoad[a]) / (profile.heatFlux[a] + profile.heatFlux[b]);
    area += segment;
    sum += segment * (profile.alpha[a] + profile.alpha[b]) / 2;
  }
  return sum / area;
}

/// A zone without load has the same difference at both ends.
double log_mean(double a, double b) {
  // Equal ends would give 0 / 0, hence the tolerance. Ends of 10 K and 5 K give 5 / ln 2 = 7.2 K.
  return std::abs(a - b) <= 1e-9 * std::abs(a) ? a : (a - b) / std::log(a / b);
}

// The loads come in as heat per kg of refrigerant and leave in W, so the mass flow is not needed:
// 20 and 180 kJ/kg in a duty of 50 kW become 5 and 45 kW. This must run before a load is used for
// a temperature or an area.
void scale_to_load(std::vector<Zone>& zones, double load) {
  double sum = 0;
  for (const Zone& zone : zones) sum += zone.load;
  for (Zone& zone : zones) zone.load *= load / sum;
}

double mean_vapour_heat(const ItemResultSide& side) {
  return (side.vapour[inlet].specificHeat + side.vapour[outlet].specificHeat) / 2.0;
}

double mean_latent_heat(const ItemResultSide& side) {
  return (side.endFluid[inlet].latentHeat + side.endFluid[outlet].latentHeat) / 2.0;
}

// Each profile starts at the inlet of its own side. In counter-current the refrigerant's point i
// faces the brine's point `last_point` - i, so the brine's ranges are mirrored.
std::vector<Zone> evaporator_zones(const ItemResult& result) {
  const ItemResultSide &brine = result.sides[hot], &refrigerant = result.sides[cold];
  const Points& quality = refrigerant.profile.quality;
  // The dry points are counted back from the outlet and the wet ones forward from the inlet. With
  // qualities 0.2, 0.6, 0.99, 1, 1 the superheat starts at point 3 and the evaporation ends at
  // point 2; the segment between them belongs to neither mean.
  int first_dry = last_point, last_wet = 0;
  while (first_dry > 0 && quality[first_dry - 1] >= dry_quality) --first_dry;
  while (last_wet < last_point && quality[last_wet + 1] <= dry_quality) ++last_wet;

  const double gas_out = refrigerant.end[outlet].temperature, dew = refrigerant.dewPoint;
  std::vector<Zone> zones{
      {{"SuperHeat", "superheat", "superheating"},
       mean_alpha(refrigerant.profile, first_dry, last_point),
       mean_alpha(brine.profile, 0, last_point - first_dry),
       (gas_out - dew) * mean_vapour_heat(refrigerant)},
      {{"Evaporation", "Evaporation", "Evaporation"},
       mean_alpha(refrigerant.profile, 0, last_wet),
       mean_alpha(brine.profile, last_point - last_wet, last_point),
       (1 - refrigerant.end[inlet].quality) * mean_latent_heat(refrigerant)},
  };
  scale_to_load(zones, result.heatLoad);

  const double brine_in = brine.end[inlet].temperature, brine_out = brine.end[outlet].temperature;
  // The superheat lies at the brine's inlet, so the brine has given off only that zone's load when
  // it meets the dew point. Brine from 12 to 7 °C with a tenth of the load in superheat is then at
  // 11.5 °C, which is 9.5 K above a dew point of 2 °C.
  const double at_dew = brine_in - (brine_in - brine_out) * zones[0].load / result.heatLoad - dew;
  zones[0].mean_difference = log_mean(brine_in - gas_out, at_dew);
  zones[1].mean_difference = log_mean(at_dew, brine_out - refrigerant.end[inlet].temperature);
  return zones;
}

// The hot gas meets the leaving water and the condensate the entering water. The two outer zones
// therefore take their film coefficients from the end points of the profiles, and only
// condensation averages over all of them.
std::vector<Zone> condenser_zones(const ItemResult& result) {
  const ItemResultSide &refrigerant = result.sides[hot], &water = result.sides[cold];
  const Points &inside = refrigerant.profile.alpha, &outside = water.profile.alpha;
  const double gas_in = refrigerant.end[inlet].temperature, dew = refrigerant.dewPoint;
  std::vector<Zone> zones{
      {{"SuperHeat", "superheat", "desuperheating"},
       inside[0],
       outside[last_point],
       (gas_in - dew) * mean_vapour_heat(refrigerant)},
      {{"Condensation", "condensation", "condensation"},
       mean_alpha(refrigerant.profile, 0, last_point),
       mean_alpha(water.profile, 0, last_point),
       mean_latent_heat(refrigerant)},
      {{"Subcooling", "subcooling", "subcooling"},
       (inside[last_point] + outside[0]) / 2.0,
       outside[0],
       (dew - result.condensateTemperature) * refrigerant.liquid[outlet].specificHeat},
  };
  scale_to_load(zones, result.heatLoad);

  const double water_in = water.end[inlet].temperature, water_out = water.end[outlet].temperature;
  const double rise_per_watt = (water_out - water_in) / result.heatLoad;
  // Water warmed from 30 to 35 °C by 100 kW rises 0.05 K per kW. With 15 kW of superheat it is at
  // 34.25 °C where condensation starts, 5.75 K below a dew point of 40 °C.
  const double at_dew = dew - (water_out - rise_per_watt * zones[0].load);
  // Condensation is reckoned at the dew point from start to end, so only the water's temperature
  // changes between its two differences.
  const double at_bubble = dew - (water_in + rise_per_watt * zones[2].load);
  zones[0].mean_difference = log_mean(gas_in - water_out, at_dew);
  zones[1].mean_difference = log_mean(at_dew, at_bubble);
  zones[2].mean_difference = log_mean(at_bubble, result.condensateTemperature - water_in);
  return zones;
}

/// Stretches the zones to the pack's area, at the cost of the refrigerant's coefficients. The first zone is that of
/// the superheat, the second that of two phases.
AlphaCorrections add_zones(ReportLines& lines, const std::vector<Zone>& zones, const ItemResult& result) {
  const auto resistance = [&](const Zone& zone) {
    return result.wallResistance + 1 / zone.brine_alpha + 1 / zone.refrigerant_alpha;
  };
  const auto needed_area = [&](const Zone& zone) { return zone.load * resistance(zone) / zone.mean_difference; };
  double needed = 0;
  for (const Zone& zone : zones) needed += needed_area(zone);
  // Above 1 when the pack has more area than the zones need. Every zone grows by the same ratio,
  // so that the reported areas add up to the pack's.
  const double stretch = result.effectivePlateArea / needed;

  std::vector<float> factors;
  for (const Zone& zone : zones) {
    constexpr Quantity coefficient = Quantity::heat_transfer_coefficient;
    // Wall and brine keep their resistances, and the film takes the whole change. With 0.00002 for
    // the wall, 0.0002 for the brine and 0.0004 for the refrigerant, a stretch of 1.1 raises the
    // total from 0.00062 to 0.000682; the film gets 0.000462, and the factor is 1.155.
    const double total = resistance(zone) * stretch, film = total - result.wallResistance - 1 / zone.brine_alpha;
    const std::string alpha_key = std::string(zone.names.alpha) + " Alpha Value, ";
    lines.number(alpha_key + "Ref side", float(1 / film), coefficient);
    lines.number(alpha_key + "Brine side", float(zone.brine_alpha), coefficient);
    lines.number(std::string("k-value ") + zone.names.coefficient, float(1 / total), coefficient);
    lines.number(std::string("Area ") + zone.names.area, float(needed_area(zone) * stretch), Quantity::area);
    lines.number(std::string("Lmtd ") + zone.names.area, float(zone.mean_difference), Quantity::temperature_difference);
    const double factor = zone.refrigerant_alpha * film;
    // A zone that is not a number spoils the common stretch, and then the factors of all zones
    // become 1.
    factors.push_back(std::isfinite(factor) ? float(factor) : 1);
  }
  return {factors[0], factors[1]};
}

}  // namespace

ZoneDetails zone_details(const CalculationObject& calculation) {
  const Duty& duty = calculation.duty;
  const ItemResult& result = calculation.CurrentResults();
  const auto refrigerant_against_liquid = [&](int side) {
    return duty.Side(side).fluid->flowType == FlowType::condensable &&
           duty.Side(other_side(side)).fluid->flowType == FlowType::liquid;
  };
  ReportLines lines(calculation);
  AlphaCorrections corrections;
  if (calculation.settings.calculationFlag || duty.coCurrent) {
    if (calculation.settings.calculationFlag) lines.text += "\nNot implemented for V7Calc!";
    if (duty.coCurrent) lines.text += "\nNot implemented for CoCurrent flow!";
  } else if (refrigerant_against_liquid(cold) && duty.evaporatorMode == EvaporatorMode::expansion) {
    corrections = add_zones(lines, evaporator_zones(result), result);
  } else if (refrigerant_against_liquid(hot)) {
    corrections = add_zones(lines, condenser_zones(result), result);
  }
  lines.number("1./Wall resistance", 1 / result.wallResistance, Quantity::heat_transfer_coefficient);
  return {lines.text, corrections};
}

}  // namespace hxplate
