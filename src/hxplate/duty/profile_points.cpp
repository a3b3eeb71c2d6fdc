/*
 * Turns the heat curves of a stream's zones into the rows of the side's profile. SetupProfile
 * clears the profile and its zone counts, so it comes first; CountZonePoints then sets the counts
 * by which DistributeProfile places the points of a stream that changes phase. FillPointProperties
 * reads the temperatures, pressures and qualities that these steps leave and adds the properties,
 * then the gradients and corrections that some mixtures need.
 */
#include "hxplate/duty/profile_points.h"

#include <algorithm>
#include <cmath>

#include "hxplate/duty/duty.h"
#include "hxplate/duty/saturation.h"
#include "hxplate/types/item.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

/// Where a point lies on the stream's course.
struct Place {
  float quality;
  float temperature = not_given;  // of a single phase; two phases have that of their equilibrium
  double heat = 0;                // since the inlet
};
using Places = std::array<Place, point_count>;

Places places_of_one_phase(const DutySide& side, const CourseZone& zone) {
  Places places;
  for (int k = 0; k < point_count; ++k) {
    const double heat = zone.total() * k / last_point;
    places[k] = {side.inletQuality.value, zone.FindPointByHeat(heat), heat};
  }
  return places;
}

/// The last superheated point is the dew point. With only one there is no room for that: the superheat then counts
/// as a part of the condensation.
void place_condensation(const DutySide& side, const StreamCourse& course, int last, Places& places) {
  // profileSplit counts the dew point among the superheated points, hence the minus one. With 30
  // of 100 units of heat in the superheat and no exit zone the split is 4 and dew is 3: points 0
  // to 2 lie at 0, 10 and 20, the dew point at 30, and the rest 10 apart up to 100. The upper
  // bound keeps last - dew above zero for the division below.
  const int dew = course.entry ? std::clamp(side.profileSplit - 1, 0, last - 1) : 0;
  const double before = dew > 0 ? course.entry.total() : 0, until = course.entry.total() + course.change.total();
  for (int k = 0; k < dew; ++k)
    places[k] = {side.inletQuality.value, course.entry.FindPointByHeat(before * k / dew), before * k / dew};
  for (int k = dew; k <= last; ++k) {
    const double part = double(k - dew) / (last - dew);
    places[k] = {course.change.FindPointByHeat(part * course.change.total()), not_given,
                 std::lerp(before, until, part)};
  }
}

void place_boiling(const DutySide& side, const StreamCourse& course, int last, Places& places) {
  // The steps of heat are equal over both zones together, so no point has to fall on their border;
  // the count just decides which curve a point is read from.
  const int subcooled = course.entry ? std::clamp(side.profileSplit, 1, last) : 0;
  for (int k = 0; k <= last; ++k) {
    const double heat = (course.entry.total() + course.change.total()) * k / last;
    places[k] = k < subcooled ? Place{side.inletQuality.value, course.entry.FindPointByHeat(heat), heat}
                              : Place{course.change.FindPointByHeat(heat - course.entry.total()), not_given, heat};
  }
  places[last].quality = float(course.change.progress.back());
}

Places places_of_two_phases(const DutySide& side, const StreamCourse& course) {
  Places places;
  (side.index == hot ? place_condensation : place_boiling)(side, course, last_point - bool(course.exit), places);
  // The ends take the stream's own temperatures. Even where the superheat got no point of its own,
  // point 0 thus remains the superheated inlet.
  if (course.entry) places.front() = {side.inletQuality.value, side.StreamInletTemperature(), 0};
  if (course.exit) places.back() = {side.outletQuality.value, side.StreamOutletTemperature(), course.total()};
  return places;
}

void fill_vapour(const SideFluid& fluid, SideProfile& profile, int k) {
  const float T = profile.temperature[k], p = profile.pressure[k];
  profile.vapourSpecificHeat[k] = fluid.vapourSpecificHeat(T, p);
  profile.vapourDensity[k] = fluid.vapourDensity(T, p);
  profile.vapourConductivity[k] = fluid.vapourConductivity(T, p);
  profile.vapourViscosity[k] = fluid.vapourViscosity(T, p);
  profile.latentHeat[k] = fluid.latentHeat(profile.dewTemperature[k], p);
}

void fill_liquid(const SideFluid& fluid, SideProfile& profile, int k) {
  // The dew temperature is at most the stream's, so beside superheated vapour the liquid is
  // evaluated at saturation, where it can exist.
  const float T = profile.dewTemperature[k], p = profile.pressure[k];
  profile.liquidSpecificHeat[k] = fluid.specificHeat(T, p);
  profile.liquidDensity[k] = fluid.density(T, p);
  profile.liquidConductivity[k] = fluid.conductivity(T, p);
  profile.liquidViscosity[k] = fluid.viscosity(T, p);
}

/// Both phases at one speed.
void fill_mixture(SideProfile& profile, int k) {
  constexpr double trace = 0.00001;
  const double x = profile.weightQuality[k];
  // Also catches the marks 2 and -1, and a single-phase side with its quality of 0, whose vapour
  // columns FillPointProperties leaves empty.
  if (x <= trace || x >= 1 - trace) {
    profile.mixtureDensity[k] = (x <= trace ? profile.liquidDensity : profile.vapourDensity)[k];
    profile.mixtureViscosity[k] = (x <= trace ? profile.liquidViscosity : profile.vapourViscosity)[k];
  } else {
    // Volumes per unit of mass, by which the viscosities are weighted too. At x = 0.1 with
    // densities 1000 and 5 they are 0.0009 and 0.02, so the mixture's density is about 48.
    const double liquid = (1 - x) / profile.liquidDensity[k], vapour = x / profile.vapourDensity[k];
    profile.mixtureDensity[k] = float(1 / (liquid + vapour));
    profile.mixtureViscosity[k] =
        float((liquid * profile.liquidViscosity[k] + vapour * profile.vapourViscosity[k]) / (liquid + vapour));
  }
  CheckFinite(profile.mixtureDensity[k]);
  CheckFinite(profile.mixtureViscosity[k]);
}

// The marks fit the order: a hot side may run from 2 down to -1, a cold side the other way. Steps
// backward of up to 0.001 are let pass.
bool quality_runs_one_way(const DutySide& side) {
  const Points& x = side.profile.weightQuality;
  for (int k = 1; k < point_count; ++k)
    if ((side.index == hot ? x[k] - x[k - 1] : x[k - 1] - x[k]) > 0.001f) return false;
  return true;
}

/// `of_step(k)` belongs to the middle between the points k and k + 1. Its value at each of the points from `first`
/// on, by the parabola through the three nearest steps.
template <class OfStep>
Points at_points(int first, float elsewhere, OfStep of_step) {
  // Points before `first` keep `elsewhere`. With `first` at the last point or beyond there is no
  // step left, and all of them do.
  Points result = filled_points(elsewhere);
  for (int k = first; k < point_count && first < last_point; ++k) {
    std::array<double, 3> places, values;
    // Steps k - 1 to k + 1, moved inwards at the ends: point 5 uses the middles 4.5 to 6.5, point
    // 10 those of steps 7 to 9. From a `first` of 8 the steps are 8, 9 and 9, and
    // QuadraticInterpolate makes a line of it.
    const int lowest = std::max(first, std::min(k - 1, last_point - 3));
    for (int i = 0; i < 3; ++i) {
      const int step = std::min(lowest + i, last_point - 1);
      places[i] = step + 0.5;
      values[i] = of_step(step);
    }
    // At the ends of a steep curve the parabola overshoots.
    const double nearest = of_step(std::min(k, last_point - 1));
    result[k] = float(std::max(QuadraticInterpolate(places, values, k), 0.1 * nearest));
  }
  return result;
}

// Gives point_count when no point is wet, and at_points then fills in nothing but its default.
int first_wet_point(const SideProfile& profile) {
  return int(std::ranges::find_if_not(profile.weightQuality, quality::is_single_phase) - profile.weightQuality.begin());
}

/// A mixture condenses and boils over a range of temperatures; the vapour's sensible heat must cross a gas film.
void ComputeGradients(SideProfile& profile) {
  const Points &x = profile.weightQuality, &T = profile.temperature;
  profile.diffusion = at_points(first_wet_point(profile), SideProfile::infinite_diffusion, [&](int k) -> double {
    // Both heats are negative in condensation, so their ratio is positive. If the quality falls by
    // 0.1 at a latent heat of 2e6, and the temperature by 2 K at a mean quality of 0.5 and a
    // specific heat of 2000, it is 200000 / 2000 = 100.
    const double latent = (x[k + 1] - x[k]) * (profile.latentHeat[k] + profile.latentHeat[k + 1]) / 2;
    const double sensible = (x[k] + x[k + 1]) / 2 * profile.vapourSpecificHeat[k] * (T[k + 1] - T[k]);
    // The negated comparison also catches a ratio that is not a number.
    if (std::abs(T[k + 1] - T[k]) <= 1e-8 || !(latent / sensible > 0)) return SideProfile::infinite_diffusion;
    return std::min(latent / sensible, double(SideProfile::infinite_diffusion));
  });
}

/// How much faster the inert gases' share of the vapour grows than the condensate does.
void ComputeCorrections(SideProfile& profile) {
  const Points& x = profile.weightQuality;
  profile.diffusionCorrection = at_points(first_wet_point(profile), 1, [&](int k) {
    // A mean quality of 0.25 gives 3. Above 0.5 the ratio falls under 1, and the floor applied
    // after the interpolation lifts it back.
    const double vapour = (x[k] + x[k + 1]) / 2;
    return std::abs(x[k] - x[k + 1]) < 1e-15 ? 1 : (1 - vapour) / vapour;
  });
  for (float& correction : profile.diffusionCorrection) correction = std::max(correction, 1.0f);
}

}  // namespace

void SetupProfile(DutySide& side) {
  side.profile = {};
  side.profileSplit = side.profileSplitOther = 0;
  const float in = FloatOrDefault(side.EffectiveInletPressure(), side.EffectiveOutletPressure());
  const float out = FloatOrDefault(side.EffectiveOutletPressure(), in);
  for (int k = 0; k < point_count; ++k) side.profile.pressure[k] = std::lerp(in, out, float(k) / last_point);
}

void CountZonePoints(DutySide& side, const StreamCourse& course) {
  if (!side.ChangesPhase() || !course.entry) return;
  if (!course.change) {
    side.profileSplit = side.profileSplitOther = point_count;
    return;
  }
  const int tenths = int(std::lround(last_point * course.entry.total() / course.total()));
  if (side.index == hot) {
    // The two counts differ by the dew point, which ends the superheat and starts the
    // condensation: 3 tenths give 3 and 4.
    side.profileSplitOther = std::clamp(tenths, 0, last_point - 1);
    side.profileSplit = side.profileSplitOther + 1;
  } else {
    side.profileSplit = side.profileSplitOther = std::clamp(tenths, 1, last_point - 1);
  }
}

bool DistributeProfile(DutySide& side, const StreamCourse& course) {
  SideFluid& fluid = *side.fluid;
  SideProfile& profile = side.profile;
  const Places places = course.change ? places_of_two_phases(side, course) : places_of_one_phase(side, course.entry);
  for (int k = 0; k < point_count; ++k) {
    const Place& place = places[k];
    // Has to be set before the equilibrium is sought, because a mixture's compositions belong to
    // the current point.
    fluid.point = k;
    float saturated = place.temperature;
    if (side.ChangesPhase()) {
      const auto found = saturation_temperature(fluid, saturation_pressure_at(side, k), place.quality);
      if (!found) return false;
      saturated = *found;
    }
    profile.temperature[k] = profile.liquidTemperature[k] = FloatOrDefault(place.temperature, saturated);
    // For a stream superheated to 120 °C with saturation at 100 °C this is 100; for one subcooled
    // to 80 °C it is 80.
    profile.dewTemperature[k] = std::min(profile.temperature[k], saturated);
    profile.weightQuality[k] = is_single_phase(fluid.flowType) ? 0 : place.quality;
    profile.vapourFraction[k] = fluid.MolarFraction(profile.weightQuality[k]);
    profile.heatLoad[k] = float(side.index == hot ? place.heat : course.total() - place.heat);
  }
  return true;
}

bool FillPointProperties(DutySide& side) {
  SideFluid& fluid = *side.fluid;
  SideProfile& profile = side.profile;
  const FlowType type = fluid.flowType;
  for (int k = 0; k < point_count; ++k) {
    fluid.point = k;
    profile.molecularWeight[k] = fluid.vapourMolarMass();
    if (type != FlowType::liquid && type != FlowType::gas) {
      profile.criticalTemperature[k] = fluid.vapourCriticalTemperature();
      profile.criticalPressure[k] = fluid.vapourCriticalPressure();
    }
    fill_liquid(fluid, profile, k);
    if (!is_single_phase(type)) fill_vapour(fluid, profile, k);
    fill_mixture(profile, k);
    profile.diffusionCorrection[k] = 1;
    profile.diffusion[k] = type == FlowType::condensable_with_gases
                               ? fluid.diffusion(profile.temperature[k], profile.pressure[k])
                               : SideProfile::infinite_diffusion;
  }
  if (!quality_runs_one_way(side)) return false;

  const bool condenses_among_gases = side.index == hot && side.ChangesPhase() && fluid.inertCount > 0;
  const bool prorated = side.duty->item && side.duty->item->resistanceProration;
  // Overwrites what the loop put into diffusion, so it has to come after it.
  if (type == FlowType::condensables || (condenses_among_gases && (fluid.condensableCount > 1 || prorated)))
    ComputeGradients(profile);
  if (condenses_among_gases && side.correctionEnabled) ComputeCorrections(profile);
  return true;
}

// Newton's form with divided differences. The abscissae must be in order, as just neighbours are
// compared for coincidence. For t = 0.5, 1.5, 2.5 and v = 1, 4, 9 the slope is 3 and the bend 1,
// which gives 2.25 at 1.
double QuadraticInterpolate(const std::array<double, 3>& t, const std::array<double, 3>& v, double at) {
  const bool first_two_coincide = std::abs(t[1] - t[0]) < 1e-20, last_two_coincide = std::abs(t[2] - t[1]) < 1e-10;
  if (first_two_coincide && last_two_coincide) return v[0];
  if (first_two_coincide) return std::lerp(v[1], v[2], (at - t[1]) / (t[2] - t[1]));
  const double slope = (v[1] - v[0]) / (t[1] - t[0]);
  const double bend = last_two_coincide ? 0 : ((v[2] - v[1]) / (t[2] - t[1]) - slope) / (t[2] - t[0]);
  return v[0] + (at - t[0]) * (slope + (at - t[1]) * bend);
}

}  // namespace hxplate
