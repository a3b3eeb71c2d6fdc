/*
 * Computes valve capacities from fitted polynomials in Pa and °C. A modulating valve scales the
 * polynomial of the smallest size by its place in the size table and by a refrigerant factor. An
 * orifice uses a cubic of the pressure difference, with coefficients from its own row or as a
 * share of orifice 20. The public functions pick the row and the factors, and two shared helpers
 * check the input, set the status and calculate. No state is kept between calls.
 */
#include "screw/equipment/valve_capacities.h"

#include <algorithm>
#include <cmath>

#include "records/medium_codes.h"

namespace screw {
namespace {

using records::medium::r22, records::medium::r717;

// The position is the exponent of 1.4 in modulating_valve, so the order matters. The larger sizes
// are matched with their leading blank.
constexpr std::string_view modulating_sizes[] = {"80-1", "80-2", "80-3", "80-4", "80-5",
                                                 "80-6", "80-7", " 125", " 200", " 300"};

/// Capacity of the smallest size with ammonia. Each size takes 1.4 times as much as the one before.
double smallest_modulating_valve(double t, double p) {
  // This is the capacity at 0 °C, where the temperature terms vanish: about 56.8 at 100000 Pa.
  const double constant =
      29.0115585 + p * (0.000312957069 + p * (-3.74574927e-10 + p * (2.46999334e-16 - p * 6.18840176e-23)));
  return constant + t * (-0.20160602 + t * (-0.00120189646 + p * t * (1.37170358e-10 + p * t * 1.14274598e-18)));
}

Real modulating_valve(Real celsius, Real pressure_difference, std::string_view size, Real hottest, double refrigerant,
                      Status& status) {
  const auto row = std::ranges::find(modulating_sizes, size);
  // The first failed check decides the status. The negated comparisons also refuse a pressure or
  // temperature that is not a number.
  status = !(pressure_difference >= 100000 && pressure_difference <= 1800000) ? 1
           : !(celsius <= hottest)                                            ? 2
           : row == std::end(modulating_sizes)                                ? 3
                                                                              : 0;
  if (status != 0) return 0;
  // Size "80-3" has index 2 and gets 1.4² = 1.96 times the smallest capacity; with the R22 factor
  // 0.24 that makes 0.4704.
  const double larger = std::pow(1.4, double(row - std::begin(modulating_sizes)));
  return Real(refrigerant * larger * smallest_modulating_valve(celsius, pressure_difference));
}

/// Capacity as a cubic of the pressure difference.
struct Orifice {
  Int number;
  double r717[4], r22[4];
};
constexpr Orifice large_orifices[] = {
    {33,
     {40.2779999, 0.000122889993, -5.88119969e-11, 1.1432e-17},
     {11.3070002, 2.39820001e-05, -9.22299997e-12, 1.39509997e-18}},
    {55,
     {76.7990036, 0.000175570007, -6.95430033e-11, 9.59239997e-18},
     {17.8309994, 4.25139988e-05, -1.92700005e-11, 4.2891999e-18}},
    {85,
     {98.9580002, 0.000319549988, -1.48400001e-10, 2.75490005e-17},
     {25.6669998, 7.05939965e-05, -2.94539983e-11, 4.84159979e-18}},
};
/// The smaller orifices take their share of this one.
constexpr Orifice orifice_20 = {20,
                                {22.9120007, 7.75630033e-05, -3.71449989e-11, 7.07890001e-18},
                                {5.0953002, 1.96969995e-05, -9.49209981e-12, 1.63770005e-18}};
constexpr Int small_orifices[] = {1, 2, 3, 5, 8, 12, 20};

Real orifice_capacity(const Orifice* orifice, double share, double p, Int medium, Status& status) {
  // The refrigerant is checked before the pressure and the orifice. A null orifice ends here with
  // status 3, before it is dereferenced below.
  status = medium != r22 && medium != r717 ? 2 : !(p >= 300000 && p <= 2000000) ? 1 : orifice == nullptr ? 3 : 0;
  if (status != 0) return 0;
  const double* c = medium == r717 ? orifice->r717 : orifice->r22;
  return Real(share * (c[0] + p * (c[1] + p * (c[2] + p * c[3]))));
}

}  // namespace

Real modulating_valve_capacity_r717(Real celsius, Real pressure_difference, std::string_view size, Status& status) {
  return modulating_valve(celsius, pressure_difference, size, 32, 1, status);
}

Real modulating_valve_capacity_r22(Real celsius, Real pressure_difference, std::string_view size, Status& status) {
  return modulating_valve(celsius, pressure_difference, size, 35, 0.24, status);
}

Real large_orifice_capacity(Real pressure_difference, Int medium, Int number, Status& status) {
  const auto row = std::ranges::find(large_orifices, number, &Orifice::number);
  return orifice_capacity(row == std::end(large_orifices) ? nullptr : row, 1, pressure_difference, medium, status);
}

Real small_orifice_capacity(Real pressure_difference, Int medium, Int number, Status& status) {
  const bool known = std::ranges::find(small_orifices, number) != std::end(small_orifices);
  // Dividing by 20.0 keeps the fraction: orifice 5 takes 0.25 of orifice 20, where an integer
  // division would give 0.
  return orifice_capacity(known ? &orifice_20 : nullptr, number / 20.0, pressure_difference, medium, status);
}

}  // namespace screw
