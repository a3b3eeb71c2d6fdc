/*
 * Rates a compressor from curves of volumetric efficiency and torque. The entry point finds the
 * model row, turns load or shaft speed into rotor speed and hands over to rate_at_speed, which
 * derives the full-load efficiencies. From there a converter, a slide valve or a plain speed
 * correction supplies shares of capacity and power, and each path writes its results through
 * store. During the rating, the speed in the record is that of the rotor. Pressures for ratios and
 * oil flow come from the shared cycle state. The injection correction and the oil flow can also be
 * called on their own.
 */
#include "screw/families/brenna_family.h"

#include <algorithm>
#include <cmath>

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "screw/common/family_steps.h"
#include "screw/common/model_volumes.h"
#include "screw/common/polynomial.h"
#include "screw/curves/brenna_curves.h"
#include "screw/curves/brenna_part_load.h"

namespace screw {
namespace {

namespace type = models::type;
using records::medium::r717, records::medium::r22;

constexpr Int geared = type::lk_13, slide_valve = type::nrv_81, large = type::lk_93, converter = type::lm_19;

/// One size of one type code.
struct Model {
  Int type_code;
  std::string_view size;
  Real gear;           // rotor speed / shaft speed
  Real highest_speed;  // 1/s of the rotor, where capacity and power follow the speed on a curve; 0: they are linear
  Status (*curves)(std::string_view, std::string_view, Int, Int, Real, Real, TorqueCurvePoint&);
};

// clang-format off
// type       size  gear     speed
constexpr Model models[] = {
    {geared,      "13", 1.1892f, 100,     find_brenna_geared_curves},
    {geared,      "15", 1.4242f, 100,     find_brenna_geared_curves},
    {geared,      "17", 1.7f,    100,     find_brenna_geared_curves},
    {geared,      "19", 2.037f,  100,     find_brenna_geared_curves},
    {geared,      "24", 1,       66.667f, find_brenna_24_curves},
    {geared,      "26", 1,       66.667f, find_brenna_24_curves},
    {slide_valve, "81", 1,       0,       find_brenna_81_curves},
    {slide_valve, "83", 1,       0,       find_brenna_81_curves},
    {slide_valve, "85", 1,       0,       find_brenna_81_curves},
    {slide_valve, "87", 1,       0,       find_brenna_81_curves},
    {slide_valve, "89", 1,       0,       find_brenna_81_curves},
    {large,       "93", 1,       0,       find_brenna_93_curves},
    {converter,   "19", 1,       100,     find_brenna_geared_curves},
    {converter,   "24", 1,       66.667f, find_brenna_24_curves},
    {converter,   "26", 1,       66.667f, find_brenna_24_curves},
};
// clang-format on
constexpr Real slowest_rotor = 20;  // 1/s, of the speed curves

// The size alone is not enough: "19" has gear 2.037 as a geared machine but 1 with a converter.
// The result points into the static table and is null when no row fits.
const Model* find_model(const FamilyRating& rating) {
  const auto row = std::ranges::find_if(
      models, [&](const Model& row) { return row.type_code == rating.type_code && rating.model_number == row.size; });
  return row == std::end(models) ? nullptr : row;
}

/// What the machines do better than their curves: factors of flow and power.
struct Improvement {
  double flow, power;
};

// The slide valve exception depends on port 2, the geared one on R22 and size "13". A machine of
// type `large` gets the general factors at port 2 too.
Improvement improvement_of(const FamilyRating& rating, Int port_number) {
  if (rating.type_code == slide_valve && port_number == 2) return {1.03, 0.99};
  if (rating.type_code == geared && rating.medium == r22 && rating.model_number == "13") return {1.12, 1.009};
  return {1.02, 0.98};
}

/// Efficiencies at full load with the port `port_number`, where flow and power are in proportion to the speed.
Status find_full_load(const FamilyRating& rating, const Model& model, Int port_number, const CurveStates& at,
                      Efficiencies& found) {
  TorqueCurvePoint point;
  Status status = model.curves(rating.family_code, rating.model_number, port_number, at.medium, at.suction_pressure,
                               at.discharge_pressure, point);
  // Statuses other than not_known count as a refrigerant that the curves do not accept.
  if (status != 0) return status == curve_status::not_known ? rated::unknown_compressor : rated::wrong_refrigerant;
  // Injection changes volumetric efficiency and torque, so it must come before the isentropic
  // efficiency is derived from both. A correction factor that had to be held in its range also
  // ends the rating, as no_efficiencies.
  if (rating.oil_cooling == OilCooling::injection) {
    status = correct_brenna_for_injection(at.medium, at.suction_pressure, at.discharge_pressure,
                                          point.volumetric_efficiency, point.torque);
    if (status != 0)
      return status == injection_status::wrong_refrigerant ? rated::injection_refused : rated::no_efficiencies;
  }
  found = {point.volumetric_efficiency,
           isentropic_efficiency(swept_volume(model.size), point.volumetric_efficiency, point.torque, at)};
  correct_for_reference(rating, at, found);
  const Improvement better = improvement_of(rating, port_number);
  found.volumetric *= better.flow;
  // Isentropic efficiency rises with flow and falls with power: factors 1.02 and 0.98 raise it by
  // 1.02 / 0.98 = 1.041.
  found.isentropic *= better.flow / better.power;
  return rated::good;
}

/// The answer for a machine that delivers `load` of what `full_load` gives at `speed` (1/s).
void store(FamilyRating& rating, const Model& model, double speed, const Efficiencies& full_load,
           const LoadShares& load) {
  // A capacity share of 0.5 with a power share of 0.625 leaves 0.5 / 0.625 = 0.8 of the full-load
  // isentropic efficiency.
  const Efficiencies at_load = {full_load.volumetric * load.capacity,
                                full_load.isentropic * load.capacity / load.power};
  // The part load is already in `at_load`. So the load is given as 100 and the function returns
  // its first argument unchanged, or the reduction would count twice.
  store_slide_valve_loads(rating, 1e-3 * swept_volume(model.size) * speed, at_load, 100,
                          [](Real full, Real, Real, Status&) { return full; });
}

/// What the curves of the speed leave of capacity and power, in terms of a machine that is in proportion to its speed.
LoadShares speed_correction(const Model& model, double ratio, double speed) {
  // Models with highest speed 0 leave here too, which keeps the division below away from zero.
  if (speed >= model.highest_speed) return {};
  // Below 20 1/s the curves are read at 20 1/s, which is 0.2 of 100 1/s or 0.3 of 66.667 1/s.
  const double relative = std::max(speed, double(slowest_rotor)) / model.highest_speed;
  // A speed other than exactly 100 selects the second set of curves, so a model with a third
  // highest speed would need its own case here.
  const LoadShares shares = model.highest_speed == 100 ? find_speed_correction_100(ratio, relative)
                                                       : find_speed_correction_67(ratio, relative);
  // store multiplies by the speed again, so the proportional part is divided out. A curve share of
  // 0.45 at half speed becomes 0.45 / 0.5 = 0.9.
  return {shares.capacity / relative, shares.power / relative};
}

/// A converter turns the machine as fast as the load asks for.
void rate_with_converter(FamilyRating& rating, const Model& model, const Efficiencies& full_load) {
  const auto& state = records::cycle_state.value;
  const double ratio = double(state.discharge_pressure) / state.suction_pressure;
  // The slowest speed is rated first to get the minimum load. Its results are copied before the
  // second store writes the wanted operating point, and put back at the end.
  const LoadShares slow = speed_correction(model, ratio, slowest_rotor);
  store(rating, model, slowest_rotor, full_load, slow);
  records::MinimumLoadResults least = rating.minimum_load;
  // Multiplying by the relative speed undoes the division in speed_correction: 0.9 at 20 of 100
  // 1/s gives 18 %.
  least.load = Real(100 * slow.capacity * slowest_rotor / model.highest_speed);
  store(rating, model, rating.speed, full_load, speed_correction(model, ratio, rating.speed));
  // The load is taken from the speed because rate_brenna may have raised it: 10 % of 100 1/s is
  // held at 20 1/s and comes back as 20 %.
  rating.load = 100 * rating.speed / model.highest_speed;
  rating.minimum_load = least;
}

/// A slide valve leaves a part of the rotors without work. Its position follows from the capacity at port 1. The load
/// counts in % of the port that is better at full load.
Status rate_with_slide_valve(FamilyRating& rating, const Model& model, const CurveStates& at,
                             const Efficiencies& full_load) {
  Efficiencies reference = full_load;
  if (rating.load > 99.99f) rating.load = 100;
  // Part load at another port needs the full-load values of port 1 as well. At 100 % or at port 1
  // the reference stays `full_load`, and both shares below become 1.
  if (rating.load < 100 && rating.port_number != 1) {
    const Status status = find_full_load(rating, model, 1, at, reference);
    if (status != rated::good) return status;
  }
  const SlideValvePoint point = {
      rating.type_code, rating.port_number,  rating.economizer_mode > records::economizer::none,
      at.medium,        at.suction_pressure, at.discharge_pressure};
  // With volumetric efficiencies of 0.72 at port 1 and 0.80 at the own port, `own_share` is 0.9.
  // If port 1 has the better isentropic efficiency, 100 % load means 0.9 of the own full capacity,
  // otherwise all of it.
  const double own_share = reference.volumetric / full_load.volumetric;
  const double full_share = reference.isentropic > full_load.isentropic ? own_share : 1;
  // find_slide_part_load takes the wanted capacity in `shares` and changes it in place. Each call
  // overwrites the results and the load in `rating`, even when it reports a failure.
  const auto store_at = [&](double load, double capacity_factor) {
    LoadShares shares = {load, 1};
    const Status status = find_slide_part_load(point, shares);
    shares.capacity *= capacity_factor;
    store(rating, model, rating.speed, full_load, shares);
    rating.load = Real(100 * shares.capacity / full_share);
    return status == 0 ? rated::good : rated::no_part_load;
  };
  constexpr double closed = 0.05;
  // This must be worked out before the first store_at, which replaces rating.load.
  const double load = 0.01 * rating.load * own_share;
  Status status = store_at(closed, 1);
  if (status != rated::good) return status;
  // The nearly closed valve gives the least load. These values are saved now because the next
  // store_at overwrites them.
  const records::MinimumLoadResults least = {rating.load, rating.mass_flow, rating.shaft_power};
  // The factor turns the share of port 1 back into the unit of the load. With `own_share` 0.9 and
  // `full_share` 1, a load of 50 % asks for 0.45; if that capacity is kept, 0.45 / 0.9 = 0.5 is
  // stored and 50 % comes back.
  status = store_at(std::max(load, 0.01 * least.load * own_share), full_share / own_share);
  rating.minimum_load = least;
  return status;
}

Status rate_at_speed(FamilyRating& rating, const Model& model) {
  set_oil_defaults(rating);
  CurveStates at;
  Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  Efficiencies full_load;
  status = find_full_load(rating, model, rating.port_number, at, full_load);
  if (status != rated::good) return status;

  const auto& state = records::cycle_state.value;
  if (wants_oil_flow(rating)) {
    Real litres = 0;
    // The status can be ignored because each size in `models` has an oil row. A new size without
    // one would get a flow of 0.
    find_brenna_oil_flow(model.size, rating.medium, state.suction_pressure, state.discharge_pressure, rating.tc,
                         litres);
    // From l/min to m³/s: 30 l/min is 0.0005 m³/s.
    rating.oil_flow = litres / 60000;
  }
  if (rating.type_code == converter) {
    rate_with_converter(rating, model, full_load);
    return rated::good;
  }
  const bool has_slide_valve = rating.type_code == slide_valve || rating.type_code == large;
  if (has_slide_valve && rating.has_part_load) return rate_with_slide_valve(rating, model, at, full_load);
  const double ratio = double(state.discharge_pressure) / state.suction_pressure;
  store(rating, model, rating.speed, full_load, speed_correction(model, ratio, rating.speed));
  return rated::good;
}

/// Oil that flows through an orifice: a·√(pd - c·ps + b) + d, in l/min and bar.
struct Orifice {
  double a, c, d, b = 0;
  // For size "24" with R717 at 3 and 12 bar: 19.44·√(12 - 1.335·3) - 11.8 = 43.2 l/min. The inner
  // limit keeps the root from a negative argument. Rows with a = 0 give the constant d.
  double flow(double ps, double pd) const {
    constexpr double least = 1;  // where the formula has no answer: the pressure difference is small
    return std::max(a * std::sqrt(std::max(pd - c * ps + b, 0.0)) + d, least);
  }
};

/// By the size of the compressor: for R717, for other refrigerants, and for these when they condense at 0 °C or below.
struct OilRow {
  std::string_view sizes;
  Orifice orifice[3];
  // Index 0 is for R717, 1 for the others.
  double factor[2];  // of the flow through the bearings; 0 = none
};

// clang-format off
constexpr OilRow oil_rows[] = {
    {"13 15 17 19", {{14.45, 1.314,  -6.6}, { 5.66, 1.283,  -6.6}, {8.5, 1.283, -6.6}}, {}},
    {"24",          {{19.44, 1.335, -11.8}, {19.44, 1.303, -11.8}, {19.44, 1.303, -11.8}}, {}},
    {"26",          {{15.25, 1.314,   0  }, {15.25, 1.283,   0  }, {15.25, 1.283,   0  }}, {}},
    {"81",          {{0, 0, 30}, {0, 0, 30}, {0, 0, 30}}, {0.7319376, 1        }},
    {"83",          {{0, 0, 30}, {0, 0, 30}, {0, 0, 30}}, {1,         1.3662367}},
    {"85",          {{0, 0, 50}, {0, 0, 50}, {0, 0, 50}}, {1.2395812, 1.6935614}},
    {"87",          {{0, 0, 50}, {0, 0, 50}, {0, 0, 50}}, {1.685375,  2.3026211}},
    {"89",          {{0, 0, 50}, {0, 0, 50}, {0, 0, 50}}, {2.3153408, 3.1633036}},
    {"93",          {{22.6, 1.335, 0, 4}, {22.6, 1.303, 0, 4}, {22.6, 1.303, 0, 4}}, {3.281043, 4.4826813}},
};
// clang-format on

/// For R22, in bar.
double injected_torque_r22(double ps, double pd) {
  // A denominator near 0 gives a very large quotient; the caller holds the result between 1 and
  // 1.5.
  constexpr double upper_ps[] = {1.0950372, 0.22746079, -0.11871669, 0.0152978};
  constexpr double lower_ps[] = {1, 0.27584508, -0.1280115, 0.015893858};
  return (polynomial(upper_ps, ps) - 0.04638617 * pd + 5.44188e-05 * pd * pd) /
         (polynomial(lower_ps, ps) - 0.04512852 * pd);
}

/// Flow through the bearings of the size that has factor 1, in l/min.
double bearing_flow(bool ammonia, double ps, double pd) {
  // Here R717 is the second row, the reverse of the order in OilRow. Factor 1 belongs to size "83"
  // for R717 and to "81" for the others.
  constexpr double terms[2][10] = {{18.414204, 11.938658, -33.509533, -0.64887655, -1.0590171, 4.017013, 0.015779257,
                                    -0.0012972299, 0.04939344, -0.12162948},
                                   {19.001602, 12.952322, -16.098103, -0.43687865, -5.201213, 3.0694168, 0.011976346,
                                    -0.12764226, 0.2936956, -0.13041112}};
  return cubic(terms[ammonia], pd, ps);
}

}  // namespace

Status rate_brenna(FamilyRating& rating) {
  const Model* model = find_model(rating);
  if (!model) return rated::unknown_compressor;
  const Real shaft_speed = rating.speed;
  const bool by_load = rating.type_code == converter;
  // The limits need a highest speed of at least 20 1/s, so a converter row must not have 0 there.
  // A geared "17" at 50 1/s on the shaft runs its rotor at 50 · 1.7 = 85 1/s.
  rating.speed = by_load ? std::clamp(0.01f * rating.load * model->highest_speed, slowest_rotor, model->highest_speed)
                         : shaft_speed * model->gear;
  const bool turns = rating.speed > slowest_speed && rating.speed < 1000;
  const Status status = turns ? rate_at_speed(rating, *model) : rated::wrong_speed;
  // The caller gets its shaft speed back, also after a failure. With a converter the rotor speed
  // stays as a result.
  if (!by_load) rating.speed = shaft_speed;
  return status;
}

Status find_brenna_oil_flow(std::string_view model_number, Int medium, Real suction_pressure, Real discharge_pressure,
                            Real tc, Real& flow) {
  flow = 0;
  const auto row = std::ranges::find_if(oil_rows, [size = without_padding(model_number)](const OilRow& row) {
    return !size.empty() && models::holds_word(row.sizes, size);
  });
  if (row == std::end(oil_rows)) return 1;
  const bool ammonia = medium == r717;
  const double ps = 1e-5 * suction_pressure, pd = 1e-5 * discharge_pressure;
  flow = Real(row->orifice[ammonia ? 0 : tc > 0 ? 1 : 2].flow(ps, pd));
  const double factor = row->factor[!ammonia];
  // The larger demand wins: for size "87" with R717 the bearings decide once the base flow exceeds
  // 50 / 1.685 = 29.7 l/min.
  if (factor > 0) flow = std::max(flow, Real(factor * bearing_flow(ammonia, ps, pd)));
  return 0;
}

Status correct_brenna_for_injection(Int medium, Real suction_pressure, Real discharge_pressure,
                                    Real& volumetric_efficiency, Real& torque) {
  // Powers and products of the discharge pressure and the reciprocal suction pressure in bar.
  constexpr double volumetric_terms[2][10] = {{1.0262666, -0.00701365, -0.03567986, 0.000802682, 0.027118547, -0.001217,
                                               -2.5728e-05, -0.00745787, -8.0562e-05, -0.00039737},
                                              {1.0023702, -0.00323678, 0.1266498, 0.000581829, -0.17506006, -0.0149602,
                                               -1.7411e-05, 0.035142954, 0.012953256, -0.00043978}};
  constexpr double torque_terms[] = {0.9637498,   0.004924232, 0.09976635,  -0.00025616, -0.07568546,
                                     -0.00379951, 3.98889e-06, 0.016505733, 0.002247437, 0.000284695};
  if (medium != r717 && medium != r22) return 2;
  // The curves use the reciprocal of the suction pressure, so zero must stop here. Both efficiency
  // and torque are then left unchanged.
  if (!(suction_pressure > 0 && discharge_pressure > 0)) return 1;
  const double ps = 1e-5 * suction_pressure, pd = 1e-5 * discharge_pressure;
  const double volumetric_factor = cubic(volumetric_terms[medium == r22], pd, 1 / ps);
  const double torque_factor = medium == r717 ? cubic(torque_terms, pd, 1 / ps) : injected_torque_r22(ps, pd);
  // Injection may lower the volumetric efficiency but not raise it, and raise the torque but not
  // lower it.
  const double volumetric = std::clamp(volumetric_factor, 0.5, 1.0), power = std::clamp(torque_factor, 1.0, 1.5);
  volumetric_efficiency = Real(volumetric_efficiency * volumetric);
  torque = Real(torque * power);
  // Where injection does next to nothing, the curves cross 1 by a little.
  constexpr double tolerance = 0.01;
  // A volumetric factor of 1.005 is held at 1 and still good; 1.02 gives status 1, although the
  // held factors have been applied by then.
  const bool held = std::abs(volumetric - volumetric_factor) > tolerance || std::abs(power - torque_factor) > tolerance;
  return held ? 1 : 0;
}

}  // namespace screw
