/*
 * Evaluates friction and heat transfer of one phase from a table of power laws, one row for each
 * Reynolds range. Two Reynolds numbers run through it: `range_re` picks the row and `re` goes into
 * the law, and they differ when a second phase shares the channel. FrictionGradient and
 * SinglePhaseAlpha turn the dimensionless results into physical ones. WallCorrections leaves its
 * factors in the side's flow state without applying them, and ApparentViscosity rewrites the
 * viscosity and Prandtl number of a liquid.
 */
#include "hxcore/correlations/single_phase.h"

namespace hxcore {
namespace {

// The row for the lowest Reynolds numbers, which the functions below treat as the laminar one.
constexpr int last_range = std::tuple_size_v<RegionTable> - 1;

/// factor * Re^exponent.
struct PowerLaw {
  double factor, exponent;

  double operator()(double re) const { return factor * std::pow(re, exponent); }
};

/// Beside a second phase the flow turns laminar when `range_re`, not `re`, falls below the point where both laws meet.
double transition_law(PowerLaw turbulent, PowerLaw laminar, double re, double range_re) {
  // Where both laws give the same value: 0.08 * Re^-0.25 and 16 / Re meet at about 1170. The
  // exponents must differ.
  const double meeting = std::pow(laminar.factor / turbulent.factor, 1 / (turbulent.exponent - laminar.exponent));
  if (range_re >= meeting) return turbulent(re);
  // The `re` that belongs to the meeting point at the present ratio of the two numbers: re 300,
  // range_re 600 and a meeting point of 1200 give 600. From there the laminar slope leads down to
  // `re`, without a step.
  const double turning = meeting * re / range_re;
  return turbulent(turning) * std::pow(re / turning, laminar.exponent);
}

double wall_exponent(const WallExponent& e, double re) {
  switch (e.model) {
    case WallExponent::exponential:
      return e.c1 * std::exp(-e.c2 / (re + e.c3));
    case WallExponent::power:
      return e.c3 == 0 ? e.c1 : e.c1 * std::pow(re + e.c2, -e.c3);
    case WallExponent::interpolated: {
      // The three constants hold at Re 10, 100 and 2300.
      const double decades = std::log10(std::clamp(re, 10.0, 2300.0));
      // Linear in the logarithm of Re: at 1000 the exponent lies 0.73 of the way from c2 to c3.
      return std::max(0.0, decades <= 2 ? std::lerp(e.c1, e.c2, decades - 1)
                                        : std::lerp(e.c2, e.c3, (decades - 2) / (std::log10(2300.0) - 2)));
    }
  }
  return 1;
}

double ViscosityAtWall(const PropertyTable& table, const SideNode& side) {
  // A trial wall temperature can lie far outside the table, so extrapolation ends 5 K beyond the
  // liquid range.
  const Range allowed{table.liquid_range.low - 5, table.liquid_range.high + 5};
  // The ratio of viscosity to consistency carries the shear effect found for the bulk over to the
  // wall; it is 1 for a flow index of 1.
  return liquid_viscosity(table, allowed.clamp(side.wall_temperature), side.state.quality) * side.liquid.viscosity /
         side.liquid.consistency;
}

}  // namespace

// Rows run from the highest Reynolds range down. The first whose bound is not above `range_re` is
// taken; the bound of the last row is never tested, so there is always a result.
int friction_range(const RegionTable& regions, double range_re) {
  int range = 0;
  while (range < last_range && regions[range].ReFp > range_re) ++range;
  return range;
}

int nusselt_range(const RegionTable& regions, double range_re) {
  int range = 0;
  while (range < last_range && regions[range].ReNu > range_re) ++range;
  return range;
}

double FrictionFactor(const SideChannel& channel, double re, double range_re) {
  const auto law = [&](int range) {
    return PowerLaw{channel.friction_multiplier * channel.regions[range].CFp, -channel.regions[range].nFp};
  };
  const int range = friction_range(channel.regions, range_re);
  if (range == 0 || range_re <= re) return law(range)(re);
  // Friction falls nearly as 1 / Re in laminar flow. A last row with a flatter slope gives no
  // meeting point to use, and the first row's law is kept.
  const bool has_laminar_law = channel.regions[last_range].nFp > 0.9;
  return has_laminar_law ? transition_law(law(0), law(last_range), re, range_re) : law(0)(re);
}

double FrictionGradient(const SideChannel& channel, double density, double re, double range_re) {
  return 2 * FrictionFactor(channel, re, range_re) * square(channel.flow / channel.Afi) / (density * channel.Dh);
}

// Equals 1 at a Prandtl number of 1, whatever psi is.
double PrandtlFunction(const PrandtlFactor& f, double prandtl) {
  const double exponent = f.sigma == 0 ? f.A : f.A * std::exp(f.sigma / (prandtl + f.B));
  return std::pow(prandtl, exponent) * (1 + f.psi) - f.psi;
}

double NusseltNumber(const SideChannel& channel, double re, double range_re, double prandtl, double flow_index) {
  const auto law = [&](int range) { return PowerLaw{channel.regions[range].CNu, channel.regions[range].nNu}; };
  const PowerLaw laminar = law(last_range);
  const int range = nusselt_range(channel.regions, range_re);
  double nusselt;
  if (range == 0 || range_re <= re)
    nusselt = law(range)(re);
  else
    nusselt = laminar.exponent < 0.34 ? transition_law(law(0), laminar, re, range_re) : law(0)(re);
  if (flow_index > 0 && laminar.exponent < 0.334) {
    // A flow index of 0.5 raises the laminar law by (2 / 1.5)^0.3333 = 1.10, an index of 1 leaves
    // it as it is, and 2 is the most.
    const double steeper_profile = std::min(std::pow((2 * flow_index + 1) / (3 * flow_index), 0.3333), 2.0);
    nusselt = std::max(nusselt, laminar(re) * steeper_profile);
  }
  // The lower limit applies to the finished number, after the Prandtl factor.
  return std::max(nusselt * PrandtlFunction(channel.prandtl, prandtl), channel.least_nusselt);
}

double SinglePhaseAlpha(const SideChannel& channel, double re, double range_re, const PhaseProps& phase,
                        double flow_index) {
  return NusseltNumber(channel, re, range_re, phase.prandtl, flow_index) * phase.conductivity / channel.Dh;
}

void WallCorrections(const SideChannel& channel, SideNode& side) {
  SideFlowState& flow = side.flow;
  // Reset first, so that a side that has changed its region does not keep the factors of the old
  // one.
  flow.heat_divisor = flow.friction_factor = 1;
  if (side.region == Region::two_phase || side.region == Region::condensing) return;
  if (side.region == Region::liquid || side.region == Region::subcooled_boiling) {
    const double ratio = ViscosityAtWall(*channel.table, side) / side.liquid.viscosity;
    const double for_heat = wall_exponent(channel.wall.heat, flow.re_lo);
    const double for_friction = wall_exponent(channel.wall.friction, flow.re_lo);
    flow.heat_divisor = std::pow(ratio, for_heat);
    flow.friction_factor = for_friction == for_heat ? flow.heat_divisor : std::pow(ratio, for_friction);
  } else if (side.wall_temperature > side.state.temperature) {
    // A wall at 127 °C and a gas at 27 °C give sqrt(400 / 300) = 1.155. A gas that is being cooled
    // keeps 1.
    flow.friction_factor = std::sqrt((side.wall_temperature + zero_celsius) / (side.state.temperature + zero_celsius));
    flow.heat_divisor = 1 / flow.friction_factor;
  }
}

void ApparentViscosity(const ZoneData& zone, const SideChannel& channel, LiquidProps& liquid) {
  const double n = liquid.flow_index, Fa = zone.geometry->Fa;
  // From 2 on `Fa` is no enlargement of a plate but a number of tubes.
  const bool is_plate = Fa > 1 && Fa < 2;
  // Round when `Fa` circles of diameter Dh fill the flow area to within 1 %.
  const bool is_round = std::abs(square(channel.Dh) * whole(Fa) * 0.7854 / channel.Afi - 1) < 0.01;
  const double shear_per_volume_flow =
      is_plate ? 2404.1763 * channel.Afi / channel.Dh /
                     std::pow(zone.plate_area / channel.regions[last_range].CFp, 0.667) * (4 * n + 2) / n
               : (is_round ? 6.2832 : 9) / (channel.Dh * channel.Afi);
  // A flow index of 1 gives back the consistency. Below 1 the power is negative, so the flow must
  // not be 0.
  liquid.viscosity = liquid.consistency * std::pow(shear_per_volume_flow * channel.flow / liquid.density, n - 1);
  // Must follow the new viscosity, or heat transfer would use the Prandtl number of the old one.
  liquid.prandtl = liquid.viscosity * liquid.heat_capacity / liquid.conductivity;
}

}  // namespace hxcore
