#include "screw/curves/brenna_part_load.h"

#include <algorithm>
#include <cmath>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {
namespace {

constexpr int geared = 0, slide_valve = 1;  // LK 13 and NRV 81 in the tables

/// How the power below full load changes with the discharge pressure, and what is always needed.
struct TypeData {
  double pressure[3];            // bar, at which the curves hold, by refrigerant
  double exponent[3], slope[3];  // of the correction for other pressures
  struct {
    double at_10, at_20;  // least power share at 10 and 20 % load
  } least_power[2][3];    // without and with economizer
};

// clang-format off
// refrigerants: R717, R22, R134a
constexpr TypeData types[] = {
    {{11.67, 11.92,  7.66}, {0.07, 0,   0  }, {-0.008,  0,       0      },
     {{{0.2,     0.1    }, {0,    0   }, {0,    0   }}, {}}},
    {{11.67, 11.92, 11.86}, {0.7,  0.7, 0.7}, {0.00446, 0.00446, 0.00446},
     {{{0.7238,  0.4519 }, {1.3,  0.84}, {1.3,  0.84}},
      {{0.61033, 0.36509}, {0.77, 0.54}, {0.77, 0.54}}}},
    {{11.67, 11.92,  7.66}, {0.7,  0,   0  }, {0.00446, 0,       0      }, {}},
};
// clang-format on

using Coefficients = const float (&)[13];

/// Power share at the pressure ratio `r` and the share `x` of the capacity.
double general_power(Coefficients a, double r, double x) {
  return (a[0] + r * (a[1] + r * (a[2] + r * a[3])) + x * (a[4] + x * (a[5] + x * a[6]))) /
         (1 + r * (a[7] + r * (a[8] + r * a[9])) + x * (a[10] + x * (a[11] + x * a[12])));
}

double quadratic_quotient(Coefficients a, double r, double x) {
  return (a[0] + a[2] * r + a[4] * x + a[6] * r * r + a[8] * x * x + a[10] * r * x) /
         (1 + a[1] * r + a[3] * x + a[5] * r * r + a[7] * x * x + a[9] * r * x);
}

double power_with_economizer(Coefficients a, bool ammonia, Int port_number, double r, double x) {
  if (port_number == 1) return cubic(a, ammonia ? 1 / r : std::log(r), x);
  return ammonia ? quadratic_quotient(a, std::log(r), x) : quadratic_quotient(a, r, std::log(x));
}

}  // namespace

LoadShares find_speed_correction_100(double pressure_ratio, double relative_speed) {
  // Powers of the pressure ratio and, in a row, of the relative speed or the capacity.
  constexpr double capacity[][5] = {{-0.001006091, 0.4620432, 1.2253823, -0.69105655, 0},
                                    {-0.005945872, -0.0069436515, 0, 0.022272961, -0.008948565},
                                    {0.00014586202, 0, 0, -0.000158662, 0}};
  constexpr double power[][5] = {{0.009519987, 0.92842966, 0, 0, 0.07055962},
                                 {0.027944794, -0.023694117, 0, 0, -0.0067868605},
                                 {-0.001552352, 0.0017198692, 0, 0, 0},
                                 {},
                                 {2.1505766e-06, -3.2423982e-06, 0, 0, 9.33647e-07}};
  const auto sum = [](auto& rows, double ratio, double y) {
    double value = 0;
    for (std::size_t i = std::size(rows); i-- > 0;) value = value * ratio + polynomial(rows[i], y);
    return value;
  };
  const double share = sum(capacity, pressure_ratio, relative_speed);
  constexpr double last_ratio = 15;  // beyond, a slow machine would take a multiple of its power
  return {std::clamp(share, 0.01, 1.0), std::clamp(sum(power, std::min(pressure_ratio, last_ratio), share), 0.1, 1.1)};
}

LoadShares find_speed_correction_67(double pressure_ratio, double relative_speed) {
  constexpr double capacity[] = {-0.05621383, -0.00491982, 0.90774214,  7.17639e-05, 0.22277072,
                                 0.0110806,   -4.1969e-07, -0.07269541, -0.00671206, -3.9228e-05};
  constexpr double power[] = {0.015015672, 0.005199375, 0.6846732,   -2.9328e-06, 0.5037914,
                              -0.01089184, -5.0261e-07, -0.20258962, 0.00540823,  2.50355e-05};
  return {std::max(cubic(capacity, pressure_ratio, relative_speed), 0.01),
          std::max(cubic(power, pressure_ratio, relative_speed), 0.1)};
}

Status find_slide_part_load(const SlideValvePoint& at, LoadShares& load) {
  constexpr Int media[] = {records::medium::r717, records::medium::r22, records::medium::r134a};
  load.power = 1;
  if (!(at.suction_pressure > 0 && at.discharge_pressure > 0)) return 1;
  const int type = at.type_code - models::type::lk_13;
  if (type < geared || type >= int(std::size(types))) return 2;
  if (type == slide_valve && at.port_number != 1 && at.port_number != 2) return 2;
  const auto medium = std::ranges::find(media, at.medium) - media;
  if (medium == std::ssize(media)) return 3;
  if (load.capacity > 0.999) return 0;

  const TypeData& data = types[type];
  const bool economizer = type == slide_valve && at.economizer;
  const Int port = type == slide_valve ? at.port_number : 1;
  // Outside these pressure ratios the curves leave the machine: one falls to nothing, one has a pole near full load.
  const double ratio = std::clamp(double(at.discharge_pressure) / at.suction_pressure, 2.0, 16.0);
  const double pd = 1e-5 * at.discharge_pressure;
  const double reference = data.pressure[medium];
  const double correction = data.slope[medium] * (pd - reference) * std::pow(reference / pd, data.exponent[medium]);
  const auto& least_power = data.least_power[economizer][medium];
  Coefficients a = curves::brenna_part_load[port - 1][economizer][type][medium];
  const auto power_at = [&](double x) {
    const double share =
        economizer ? power_with_economizer(a, medium == 0, port, ratio, x) : general_power(a, ratio, x);
    return std::clamp(share - (1 - share) * correction, 0.01, 1.0);
  };
  const auto least_power_at = [&](double x) {
    return least_power.at_10 - (x - 0.1) * 10 * (least_power.at_10 - least_power.at_20);
  };

  // The slide valve opens until the compressor takes its least power.
  constexpr double step = 0.01;
  double x = load.capacity;
  while (x < 1 && least_power_at(x) > power_at(x)) x += step;
  load = {std::min(x, 1.0), x < 1 ? power_at(x) : 1};
  return 0;
}

}  // namespace screw
