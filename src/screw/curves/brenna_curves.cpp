/*
 * Reads volumetric efficiency and torque for four groups of sizes from tables of polynomials in
 * the suction pressure. Each public function checks family and model number, chooses the table of
 * the size and hands it to find_point. That one selects refrigerant and port, and find_values
 * interpolates between discharge pressures. The outcome passes through limited before it reaches
 * the caller. `found` is reset first, so after a status other than 0 it holds its default values.
 */
#include "screw/curves/brenna_curves.h"

#include <algorithm>
#include <span>

#include "base/one_of.h"
#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {
namespace {

using base::is_one_of;
using curves::BrennaCurve;
using Curves = std::span<const BrennaCurve, 9>;  // one for each discharge pressure, unused ones at the end

// The refrigerants in the order of the tables: R717, R134a, R22.
constexpr Int all_media[] = {records::medium::r717, records::medium::r134a, records::medium::r22};
// The position in such a list is the first index of the table. find_point takes both with the same
// length, so a list that is too short or too long doesn't compile.
constexpr Int two_media[] = {records::medium::r717, records::medium::r22};

/// Place of `value` in a list; -1 when it isn't there.
template <class List, class Value>
int index_of(const List& list, const Value& value) {
  const auto place = std::ranges::find(list, value);
  return place == std::end(list) ? -1 : int(place - std::begin(list));
}

/// Beyond its last suction pressure a curve goes on as a straight line, with the slope of its last half bar.
double evaluate(const float (&coefficients)[6], double ps, double suction_limit) {
  // Pressures are in bar. The polynomial is never evaluated above its limit, where it could bend
  // away.
  const double value = polynomial(coefficients, std::min(ps, suction_limit));
  if (ps <= suction_limit) return value;
  constexpr double half_bar = 0.5;
  // With a limit of 5 bar, 80 there and 79 at 4.5 bar, the slope is 2 per bar, and 6 bar gives 82.
  const double slope = (value - polynomial(coefficients, suction_limit - half_bar)) / half_bar;
  return value + slope * (ps - suction_limit);
}

struct CurveValues {
  double volumetric, torque;
};

/// Between the curves of the two nearest discharge pressures, or on the line through the outermost two. In bar.
CurveValues find_values(Curves curves, double ps, double pd) {
  // The search ends at the first curve without a positive pressure, so used curves must stand
  // first, in rising order, and there must be at least two of them.
  std::size_t last = 0;
  while (last + 1 < curves.size() && curves[last + 1].pd > 0) ++last;
  // Stops one short of the last curve so that `below + 1` is a used one. With curves at 8, 12 and
  // 16 bar, 14 bar lies between the last two with a share of 0.5; 18 bar takes the same pair with
  // 1.5, and 6 bar the first pair with -0.5.
  std::size_t below = 0;
  while (below + 2 <= last && pd >= curves[below + 1].pd) ++below;
  const BrennaCurve &low = curves[below], &high = curves[below + 1];
  const double share = (pd - low.pd) / (high.pd - low.pd);
  const auto between = [&](const float(BrennaCurve::*coefficients)[6]) {
    // Each curve has its own suction limit, so both are extended separately before they are mixed.
    const double at_low = evaluate(low.*coefficients, ps, low.suction_limit);
    return at_low + share * (evaluate(high.*coefficients, ps, high.suction_limit) - at_low);
  };
  return {between(&BrennaCurve::volumetric), between(&BrennaCurve::torque)};
}

using namespace curve_status;

/// One size: `table[medium][port]`.
template <std::size_t Media, std::size_t Ports>
Status find_point(const BrennaCurve (&table)[Media][Ports][9], const Int (&media)[Media], Int port_number, Int medium,
                  Real suction_pressure, Real discharge_pressure, CurveValues& found) {
  // Written as a negation so that a pressure that is not a number is refused too.
  if (!(suction_pressure > 0 && discharge_pressure > 0)) return not_known;
  if (port_number < 1 || port_number > Int(Ports)) return not_known;
  const int index = index_of(media, medium);
  // A refrigerant without a table has its own status, apart from wrong models, ports and
  // pressures.
  if (index < 0) return no_curves;
  // Ports count from 1, the table from 0; the curves want bar instead of Pa.
  found = find_values(table[index][port_number - 1], 1e-5 * suction_pressure, 1e-5 * discharge_pressure);
  return 0;
}

/// Polynomials leave the possible range where no machine runs.
TorqueCurvePoint limited(const CurveValues& found) {
  // The floor of 1 N m also keeps the torque usable as a divisor.
  return {Real(std::clamp(found.volumetric, 0.1, 1.0)), Real(std::max(found.torque, 1.0))};
}

}  // namespace

Status find_brenna_geared_curves(std::string_view family_code, std::string_view model_number, Int port_number,
                                 Int medium, Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found) {
  constexpr double nominal_torque = 49.0917;  // N m, of which the curves give per cent
  found = {};
  constexpr std::string_view families[] = {"NRV", "LK", "LM"};
  // One table serves this whole group, so the first digit is enough and no size is looked up.
  if (!is_one_of(family_code, families) || !model_number.starts_with('1')) return not_known;
  CurveValues values;
  const Status status =
      find_point(curves::brenna_13_to_19, all_media, port_number, medium, suction_pressure, discharge_pressure, values);
  // Converted to N m before limiting, so that the floor is 1 N m and not 1 per cent. A curve value
  // of 150 gives 73.6 N m.
  if (status == 0) found = limited({values.volumetric, 0.01 * nominal_torque * values.torque});
  return status;
}

Status find_brenna_24_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found) {
  constexpr std::string_view sizes[] = {"24", "26"};
  found = {};
  // The place in `sizes` is also the index into the table, so the order of the list must follow
  // the table. -1 has to be refused before it is used.
  const int size = index_of(sizes, without_padding(model_number));
  constexpr std::string_view families[] = {"LK", "LM"};
  if (!is_one_of(family_code, families) || size < 0) return not_known;
  CurveValues values;
  const Status status = find_point(curves::brenna_24_and_26[size], all_media, port_number, medium, suction_pressure,
                                   discharge_pressure, values);
  if (status == 0) found = limited(values);
  return status;
}

Status find_brenna_81_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found) {
  constexpr std::string_view sizes[] = {"81", "83", "85", "87", "89"};
  constexpr Real least_difference = 10000;  // Pa
  found = {};
  const int size = index_of(sizes, without_padding(model_number));
  constexpr std::string_view families[] = {"LK", "NRV"};
  if (!is_one_of(family_code, families) || size < 0) return not_known;
  // Unlike the other three groups, this one needs at least 0.1 bar between the pressures, which
  // also refuses a discharge pressure below suction.
  if (discharge_pressure - suction_pressure < least_difference) return not_known;
  CurveValues values;
  const Status status = find_point(curves::brenna_81_to_89[size], all_media, port_number, medium, suction_pressure,
                                   discharge_pressure, values);
  if (status == 0) found = limited(values);
  return status;
}

Status find_brenna_93_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found) {
  found = {};
  constexpr std::string_view families[] = {"LK"};
  if (!is_one_of(family_code, families) || without_padding(model_number) != "93") return not_known;
  CurveValues values;
  // There is a single size, hence the fixed index. With `two_media`, R134a ends in no_curves.
  const Status status =
      find_point(curves::brenna_93[0], two_media, port_number, medium, suction_pressure, discharge_pressure, values);
  if (status == 0) found = limited(values);
  return status;
}

}  // namespace screw
