#include "screw/families/standard_family.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include "base/root_finder.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "screw/common/family_steps.h"
#include "screw/families/standard_models.h"

namespace screw {
namespace {

namespace type = models::type;
namespace drive = records::drive;
using RateModel = Status (*)(FamilyRating&, Int variant, Real rotor_speed);

constexpr bool always_has_converter(Int type_code) {
  return type::is_converter_screw(type_code);
}

RateModel model_rating(Int type_code) {
  if (always_has_converter(type_code)) return rate_variable_speed_model;
  return type_code == type::nr1_128 || type_code == type::nr2_128 || type_code == type::nr3_128 ? rate_grid_model
                                                                                                : rate_curve_model;
}

/// Highest shaft speed in 1/s that a converter may set; none for a length that is not built.
std::optional<Real> fastest_speed(const FamilyRating& rating) {
  if (!always_has_converter(rating.type_code)) return 100.0f;
  struct Row {
    std::string_view length;
    Real speed;
  };
  constexpr Row rows[] = {{"S", 50}, {"T", 96.6667f}, {"M", 100}, {"N", 116.6667f}, {"L", 125}, {"E", 150}, {"X", 200}};
  const auto row = std::ranges::find(rows, rating.length_letter.view(), &Row::length);
  return row == std::end(rows) ? std::nullopt : std::optional(row->speed);
}

/// Which length of the model it is; none for a letter without meaning.
std::optional<Int> variant_of(const FamilyRating& rating) {
  if (always_has_converter(rating.type_code)) return 0;
  const auto variant = std::string_view("HSBLE").find(rating.length_letter[0]);
  return variant == std::string_view::npos ? std::nullopt : std::optional(Int(variant / 2 + 1));
}

/// Lets the converter find the speed at which the compressor has `load` % of its capacity at full speed. Where even the
/// slowest speed gives more, it runs on at that, and its load is what it gives then.
Status follow_load(FamilyRating& rating, RateModel rate, Int variant, Real load) {
  constexpr Real slowest = 16.667f;  // 1/s
  constexpr int most_passes = 50;
  const Real full_capacity = rating.cooling_capacity, fastest = rating.speed;
  const Real wanted = load / 100;
  if (!(full_capacity > 0)) return rated::no_speed_found;
  base::SecantSearch search{.f_prev = wanted - 1,
                            .x_prev = fastest,
                            .x_curr = std::max(wanted * fastest, slowest),
                            .x_high = fastest,
                            .x_low = slowest,
                            .x_tol = 0.01f,
                            .f_tol = 0.01f};
  for (int pass = 0; pass < most_passes; ++pass) {
    rating.speed = search.x_curr;
    rating.load = 100;
    const Status status = rate(rating, variant, rating.speed);
    if (status != rated::good) return status;
    const Real reached = rating.cooling_capacity / full_capacity;
    search.f_curr = wanted - reached;
    base::take_secant_step(search);
    if (search.status == 0) continue;  // else found, or stopped at the slowest speed
    rating.load = load;
    if (std::fabs(100 * reached - load) > 0.2f) rating.load = rating.minimum_load.load = 100 * reached;
    return rated::good;
  }
  return rated::no_speed_found;
}

}  // namespace

Status rate_standard_family(FamilyRating& rating) {
  const auto fastest = fastest_speed(rating);
  const auto variant = variant_of(rating);
  const bool converter = rating.drive_letter == drive::converter, female_drive = rating.drive_letter == drive::female;
  if (!fastest || !variant || !(converter || female_drive || rating.drive_letter == drive::male)) {
    return rated::unknown_compressor;
  }
  rating.maximum_speed = *fastest;
  set_oil_defaults(rating);

  const RateModel rate = model_rating(rating.type_code);
  if (!converter) return rate(rating, *variant, female_drive ? 1.5f * rating.speed : rating.speed);
  const Real load = rating.load;
  rating.speed = *fastest;
  rating.load = 100;
  const Status status = rate(rating, *variant, rating.speed);
  if (status != rated::good || load >= 99.99f) return status;
  return follow_load(rating, rate, *variant, load);
}

}  // namespace screw
