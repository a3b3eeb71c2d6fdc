/*
 * Takes each blend and each table in turn, samples the vapour along isobars, solves one weighted
 * least-squares problem and prints the coefficients as part of a C++ header on standard output.
 * Level tables hold polynomials at fixed pressures, which are tied together by samples between the
 * levels; surface tables hold one polynomial in two variables. The fits run in variables scaled to
 * about -1 to 1 and are turned back into plain coefficients before printing. select_fluid has to
 * succeed for a blend before it is sampled, because the samples come from the fluid that is
 * loaded.
 */
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <string_view>

#include "blend_fit/least_squares.h"
#include "blend_fit/vapour_samples.h"
#include "refrig/common/fluid_slots.h"

// Fits the superheated vapour of the blends to the reference equations and prints the tables that
// refrig/mixtures/blend_fits evaluates. How good each fit is goes to standard error: away from the critical point, in
// the unit of the table or, where `weight` is 1/value, as a share of the value.

namespace {

// Five coefficients make the fourth degree. The header text in print_head has this 5 written out,
// so both must change together.
constexpr int powers = 5;
using Polynomial = std::array<double, powers>;

double value_of(const Polynomial& c, double x) {
  return c[0] + x * (c[1] + x * (c[2] + x * (c[3] + x * c[4])));
}

struct Blend {
  const char* name;
  Int medium, reference;  // codes of the fits and of the same fluid by the reference equations
  double highest_pressure, lowest_pressure;
  int levels;
  double first_step;  // between the levels, in shares of a constant one
};
// The rows of every printed table follow this order. No blend may have more than 30 levels, the
// width of the printed arrays.
constexpr Blend blends[] = {
    {"R404A", 15, 61, 3.552e6, 2000, 30, 0.3}, {"R407C", 16, 66, 4.588e6, 2000, 29, 0.3},
    {"R507", 17, 62, 3.678e6, 2592, 25, 0.3},  {"R410A", 18, 63, 4.77e6, 4471, 27, 0.3},
    {"R290", 19, 68, 4.205e6, 2000, 30, 0.3},  {"R744", 20, 71, 7.31e6, 5.731e5, 10, 0.4},
};

/// A variable and its image in -1 to 1.
struct Scale {
  // A middle of 100 and a width of 200 bring -100 to 300 °C to -1 to 1.
  double middle, width;
  double operator()(double x) const { return (x - middle) / width; }

  /// The coefficients in x of a polynomial in the image.
  Polynomial unscale(const double* c) const {
    // With a middle of 100 and a width of 200, the coefficients 1, 2 mean 1 + 2 · (x - 100) / 200,
    // which comes out as 0, 0.01.
    Polynomial plain{};
    for (int n = powers - 1; n >= 0; --n) {  // Horner: plain = plain · (x - middle) / width + c[n]
      // Runs downwards, because plain[i - 1] must still be the value of the round before.
      for (int i = powers - 1; i > 0; --i) plain[i] = (plain[i - 1] - middle * plain[i]) / width;
      plain[0] = -middle * plain[0] / width + c[n];
    }
    return plain;
  }
};

/// How far a fit misses its samples.
class Quality {
 public:
  void note(double error, const VapourSample& sample) {
    // Samples near the critical point do not count in the judgement, though they take a small part
    // in the fit. The limit of 0.9 corresponds to a compressibility of about 0.59.
    if (sample.importance < 0.9) return;
    sum += error * error;
    ++count;
    if (std::abs(error) > worst) worst = std::abs(error), where = sample;
  }
  void print(const char* blend, const char* table) const {
    std::fprintf(stderr, "%-6s %-28s mean %.5f, worst %.5f at %.0f Pa and %.0f °C\n", blend, table,
                 std::sqrt(sum / count), worst, where.pressure, where.celsius);
  }

 private:
  double sum = 0, worst = 0;
  int count = 0;
  VapourSample where{};
};

// ---- properties at fixed pressures, read in between by straight lines ----

/// The levels stand closer together towards the critical pressure, where the properties bend most. The upper half of
/// them spans as many decades as it would with a constant factor.
std::vector<double> pressure_levels(const Blend& blend) {
  const int steps = blend.levels - 1, half = blend.levels / 2 - 1;
  // Negative, since the pressures fall from the highest to the lowest.
  const double factor = std::log(blend.lowest_pressure / blend.highest_pressure) / steps;
  std::vector<double> levels;
  for (int i = 0; i < blend.levels; ++i) {
    // With 30 levels, half is 14 and the second level of R404A stands at place 0.35 instead of 1,
    // which is 91 percent of the highest pressure and not 77. At i = half the two branches agree,
    // so the spacing has no jump there.
    const double place = i < half ? i * (blend.first_step + (1 - blend.first_step) * i / half) : i;
    levels.push_back(float(blend.highest_pressure * std::exp(factor * place)));
  }
  // The ends are set once more, because the way through logarithm and exponential can miss them by
  // a rounding error.
  levels.front() = float(blend.highest_pressure), levels.back() = float(blend.lowest_pressure);
  return levels;
}

struct Level {
  // The default lies above every temperature and entropy that is sampled, so that `low` holds
  // everywhere.
  double split = 999;  // of the variable; above it `high` holds
  Polynomial low{}, high{};
  double operator()(double x) const { return value_of(x > split ? high : low, x); }
};

struct LevelProperty {
  // Serves both as the name of the printed array and as the key into given_levels.
  const char* table;
  const char* unit;
  double (*variable)(const VapourSample&);
  double (*value)(const VapourSample&);
  // Multiplies the error of a sample: 1 / value turns it into a relative error, 1 leaves it in the
  // unit of the table.
  double (*weight)(const VapourSample&);
  Scale scale;
};
constexpr LevelProperty level_properties[] = {
    {"blend_density_levels",
     "kg/m³ from °C",
     [](const VapourSample& s) { return s.celsius; },
     [](const VapourSample& s) { return s.density; },
     [](const VapourSample& s) { return 1 / s.density; },
     {100, 200}},
    {"blend_enthalpy_levels",
     "kJ/kg above the dew line from °C",
     [](const VapourSample& s) { return s.celsius; },
     [](const VapourSample& s) { return s.enthalpy - s.dew_enthalpy; },
     [](const VapourSample&) { return 1.0; },
     {100, 200}},
    {"blend_entropy_levels",
     "kJ/(kg K) from °C",
     [](const VapourSample& s) { return s.celsius; },
     [](const VapourSample& s) { return s.entropy; },
     [](const VapourSample&) { return 1.0; },
     {100, 200}},
    {"blend_superheat_levels",
     "K above the dew line from kJ/(kg K)",
     [](const VapourSample& s) { return s.entropy; },
     [](const VapourSample& s) { return s.celsius - s.dew; },
     [](const VapourSample&) { return 1.0; },
     {2.2, 0.6}},
};

/// Levels of R404A that are settled. Their neighbours are fitted around them.
struct GivenLevel {
  std::string_view table;
  // Counts the levels of pressure_levels. Another number or spacing of levels for R404A would move
  // a settled polynomial to another pressure.
  int place;
  Level level;
};
constexpr GivenLevel given_levels[] = {
    {"blend_density_levels",
     0,
     {106.8, {1155.28, -19.0103, 0.0903574, 0, 0}, {331.182, -2.39454, 0.00805818, -9.62723e-06, 0}}},
    {"blend_density_levels", 14, {999, {4.22085, -0.0170355, 6.82326e-05, -1.88361e-07, 2.22343e-10}, {}}},
    {"blend_enthalpy_levels", 14, {999, {37.9885, 0.835387, 0.000804723, 9.54508e-08, -6.02825e-10}, {}}},
    {"blend_entropy_levels", 14, {999, {1.85887, 0.00306303, -2.58936e-06, 4.8332e-09, -5.48886e-12}, {}}},
    {"blend_superheat_levels", 14, {999, {-262.698, 0, 91.2424, 0, -0.455179}, {}}},
};
// Null means that the level is to be fitted. Medium 15 is R404A, the one blend with settled
// levels.
const Level* given_level(const Blend& blend, const LevelProperty& property, int place) {
  for (const GivenLevel& one : given_levels)
    if (blend.medium == 15 && one.table == property.table && one.place == place) return &one.level;
  return nullptr;
}

/// Where a level changes its polynomial: some way above the dew line, but at low pressures nowhere.
const VapourSample* find_split(const std::vector<VapourSample>& isobar) {
  constexpr double above_dew = 25, single_below = 1e5;
  // Level 14 of R404A, for example, lies at about 0.96 bar and so keeps one polynomial. An isobar
  // without samples is treated the same way.
  if (isobar.empty() || isobar[0].pressure < single_below) return nullptr;
  // The samples rise in temperature and end at 300 °C, because sampling begins there, so one is
  // found for every dew temperature up to 275 °C. The result points into the caller's vector,
  // which must outlive it.
  const auto found =
      std::find_if(isobar.begin(), isobar.end(), [](const VapourSample& s) { return s.celsius >= s.dew + above_dew; });
  return &*found;
}

std::vector<Level> fit_levels(const Blend& blend, const LevelProperty& property) {
  constexpr int between = 4, points = 60;
  const std::vector<double> pressure = pressure_levels(blend);
  const int count = blend.levels;
  std::vector<Level> levels(pressure.size());
  // Level k owns ten unknowns: 10k to 10k + 4 for `low` and the next five for `high`. Unknowns
  // that no row uses come out as 0, as happens for `high` of a level without a split.
  LeastSquares problem(count * 2 * powers);
  for (int k = 0; k < count; ++k) {
    if (const Level* given = given_level(blend, property, k)) {
      // Copied before the samples are used, because the rows below subtract the values of the
      // settled levels.
      levels[k] = *given;
      continue;
    }
    const std::vector<VapourSample> isobar = sample_isobar(blend.medium, pressure[k], points);
    const VapourSample* split = find_split(isobar);
    if (!split) continue;
    levels[k].split = float(property.variable(*split));
    // Both polynomials meet there.
    constexpr double firmly = 100;
    std::vector<LeastSquares::Entry> row;
    double factor = 1;
    // The row says that `low` minus `high` is 0 at the split, with the powers of the scaled
    // variable as factors.
    for (int n = 0; n < powers; ++n, factor *= property.scale(levels[k].split)) {
      row.push_back({2 * k * powers + n, factor});
      row.push_back({(2 * k + 1) * powers + n, -factor});
    }
    // This is a strong pull and not an exact condition: a gap weighs 100 times as much as the same
    // error of a sample, and 10000 times in the sum of squares.
    problem.add_row(row, 0, firmly * property.weight(*split));
  }

  // All levels are fitted at once, because what counts are the values between them.
  struct Place {
    VapourSample sample;
    int upper;     // level above the sample
    double share;  // of the way to the next one
  };
  std::vector<Place> places;
  // Each pair of neighbours is sampled at shares 0, 0.25, 0.5, 0.75 and 1. An inner level is
  // therefore sampled twice, as the end of one pair and the start of the next.
  for (int k = 0; k + 1 < count; ++k)
    for (int part = 0; part <= between; ++part) {
      const double share = double(part) / between, p = pressure[k] + share * (pressure[k + 1] - pressure[k]);
      for (const VapourSample& s : sample_isobar(blend.medium, p, points)) places.push_back({s, k, share});
    }
  for (const auto& [sample, upper, share] : places) {
    const double x = property.variable(sample);
    double wanted = property.value(sample);
    std::vector<LeastSquares::Entry> row;
    // A sample is the mean of two polynomials, (1 - share) of the upper level and share of the
    // lower one, so one row ties both levels together.
    for (const int k : {upper, upper + 1}) {
      double factor = k == upper ? 1 - share : share;
      if (given_level(blend, property, k)) {
        // A settled level is no unknown, so its part moves to the right side. Its coefficients are
        // plain ones and take x unscaled.
        wanted -= factor * levels[k](x);
        continue;
      }
      // The comparison adds 1 for the polynomial above the split. For k = 2, x above it and n = 3,
      // the unknown is (4 + 1) · 5 + 3 = 28.
      for (int n = 0; n < powers; ++n, factor *= property.scale(x))
        row.push_back({(2 * k + (x > levels[k].split)) * powers + n, factor});
    }
    problem.add_row(row, wanted, property.weight(sample) * sample.importance);
  }
  const std::vector<double> solution = problem.solve();
  for (int k = 0; k < count; ++k) {
    // The solution holds zeros for the settled levels, which would overwrite them.
    if (given_level(blend, property, k)) continue;
    levels[k].low = property.scale.unscale(&solution[2 * k * powers]);
    levels[k].high = property.scale.unscale(&solution[(2 * k + 1) * powers]);
  }

  Quality quality;
  for (const auto& [sample, upper, share] : places) {
    const double x = property.variable(sample);
    // Judges the finished polynomials by reading between levels in a straight line, as in the rows
    // of the fit.
    const double value = levels[upper](x) * (1 - share) + levels[upper + 1](x) * share;
    quality.note((value - property.value(sample)) * property.weight(sample), sample);
  }
  quality.print(blend.name, property.table);
  return levels;
}

// ---- properties of two variables ----

struct SurfaceProperty {
  const char* table;
  const char* unit;
  double (*x)(const VapourSample&);
  double (*y)(const VapourSample&);
  double (*value)(const VapourSample&);
  double (*weight)(const VapourSample&);
  Scale x_scale, y_scale;
  // After unscaling, these are the coefficients [0][0] and [1][0] of the surface.
  double given_value, given_slope;  // settled for R404A: at 0, 0 and along y there; a slope of 0 is free
};
double log_bar(const VapourSample& s) {
  return std::log(s.pressure * 1e-5);
}
double dew(const VapourSample& s) {
  return s.dew;
}
double celsius(const VapourSample& s) {
  return s.celsius;
}
constexpr SurfaceProperty surface_properties[] = {
    {"blend_viscosity_surface",
     "1e-5 Pa s from the logarithm of bar and °C",
     log_bar,
     celsius,
     [](const VapourSample& s) { return s.viscosity; },
     [](const VapourSample& s) { return 1 / s.viscosity; },
     {0, 4},
     {100, 200},
     1.10695,
     0},
    {"blend_heat_capacity_surface",
     "kg K/kJ from the dew temperature and °C",
     dew,
     celsius,
     [](const VapourSample& s) { return 1 / s.heat_capacity; },
     [](const VapourSample&) { return 1.0; },
     {0, 100},
     {100, 200},
     1.03994,
     0},
    {"blend_conductivity_surface",
     "W/(m K), of R744 its logarithm, from the dew temperature and °C",
     dew,
     celsius,
     [](const VapourSample& s) { return s.conductivity; },
     [](const VapourSample& s) { return 1 / s.conductivity; },
     {0, 100},
     {100, 200},
     0.0127742,
     0},
    {"blend_temperature_surface",
     "°C from the logarithm of bar and kJ/kg",
     log_bar,
     [](const VapourSample& s) { return s.enthalpy; },
     celsius,
     [](const VapourSample&) { return 1.0; },
     {0, 4},
     {500, 200},
     -595.743,
     2.0351},
};
using Surface = std::array<Polynomial, powers>;  // polynomials in x, by the powers of y

// Horner's scheme in y, where each coefficient is itself a polynomial in x.
double value_of(const Surface& surface, double x, double y) {
  double value = 0;
  for (int j = powers - 1; j >= 0; --j) value = value * y + value_of(surface[j], x);
  return value;
}

Surface fit_surface(const Blend& blend, const SurfaceProperty& property) {
  constexpr int isobars = 60, points = 60;
  const bool logarithmic = blend.medium == 20 && std::string_view(property.table) == "blend_conductivity_surface";
  const auto wanted = [&](const VapourSample& s) {
    return logarithmic ? std::log(property.value(s)) : property.value(s);
  };
  // An error of the logarithm already is a share of the value, so it needs no weight of its own.
  const auto weight = [&](const VapourSample& s) { return logarithmic ? 1 : property.weight(s); };
  std::vector<VapourSample> samples;
  for (int k = 0; k < isobars; ++k) {
    const double range = blend.lowest_pressure / blend.highest_pressure;
    // Runs in equal factors from 96 percent of the highest pressure to 96 percent of the lowest,
    // for R404A from 3.41e6 to 1920 Pa. This keeps the samples off the critical pressure.
    const double pressure = 0.96 * blend.highest_pressure * std::pow(range, k / (isobars - 1.0));
    for (const VapourSample& s : sample_isobar(blend.medium, pressure, points)) samples.push_back(s);
  }

  LeastSquares problem(powers * powers);
  std::array<LeastSquares::Entry, powers * powers> row;
  // Overwrites all 25 entries of the shared row, so add_row must follow before the next call.
  // Unknown j · 5 + i belongs to u^i · v^j.
  const auto fill_row = [&](double u, double v, bool slope) {
    for (int j = 0; j < powers; ++j)
      for (int i = 0; i < powers; ++i) {
        // The derivative in y needs the division by the width, as v is scaled. Without the max, j
        // = 0 would ask for v to the power -1, which is infinite at v = 0 and would spoil the
        // product with 0.
        const double along_y = slope ? j * std::pow(v, std::max(j - 1, 0)) / property.y_scale.width : std::pow(v, j);
        row[j * powers + i] = {j * powers + i, std::pow(u, i) * along_y};
      }
  };
  for (const VapourSample& s : samples) {
    fill_row(property.x_scale(property.x(s)), property.y_scale(property.y(s)), false);
    problem.add_row(row, wanted(s), weight(s) * s.importance);
  }
  if (blend.medium == 15) {
    // Weighs so heavily against the samples that the settled numbers are met almost exactly, while
    // the other coefficients adapt.
    constexpr double exactly = 1e6;
    fill_row(property.x_scale(0), property.y_scale(0), false);
    problem.add_row(row, property.given_value, exactly / std::abs(property.given_value));
    fill_row(property.x_scale(0), property.y_scale(0), true);
    if (property.given_slope != 0) problem.add_row(row, property.given_slope, exactly);
  }

  const std::vector<double> solution = problem.solve();
  Surface surface;
  // First each power of y gets plain coefficients in x; then, for each power of x, the column
  // across the powers of y is unscaled in the same way.
  for (int j = 0; j < powers; ++j) surface[j] = property.x_scale.unscale(&solution[j * powers]);
  for (int i = 0; i < powers; ++i) {
    Polynomial along_y;
    for (int j = 0; j < powers; ++j) along_y[j] = surface[j][i];
    along_y = property.y_scale.unscale(along_y.data());
    for (int j = 0; j < powers; ++j) surface[j][i] = along_y[j];
  }

  Quality quality;
  for (const VapourSample& s : samples)
    quality.note((value_of(surface, property.x(s), property.y(s)) - wanted(s)) * weight(s), s);
  quality.print(blend.name, property.table);
  return surface;
}

// ---- the tables ----

void print(const Polynomial& c) {
  // Empty braces initialise all coefficients to 0, which keeps an unused `high` short.
  if (c == Polynomial{}) return void(std::printf("{}"));
  for (int i = 0; i < powers; ++i) std::printf("%s%.10g", i ? ", " : "{", c[i]);
  std::printf("}");
}

bool select_fluid(const Blend& blend) {
  Status status = 0;
  refrig::set_up_fluid(blend.reference, status);
  // Goes to standard error, because standard output is the header itself.
  if (status) std::fprintf(stderr, "blend_fit: no fluid files for %s\n", blend.name);
  return status == 0;
}

void print_head() {
  std::printf(R"(#pragma once
#include "refrig/mixtures/blend_saturation_coefficients.h"

// Superheated vapour of the blends, fitted to the reference equations. Made by tools/blend_fit, not by hand.

namespace refrig {

constexpr int blend_level_count = 30;

/// A property at one pressure: a polynomial of its variable up to the split, another one above it.
struct BlendLevel {
  Real split;
  Polynomial low, high;
};

/// Sum of c[j][i]·x^i·y^j.
using BlendSurface = Polynomial[5];

// clang-format off
// Pa, falling; 1e-10 marks a place without a level.
constexpr Real blend_pressure_levels[blend_count][blend_level_count] = {
)");
  for (const Blend& blend : blends) {
    std::vector<double> levels = pressure_levels(blend);
    // Fills up the shorter blends: R744 has 10 levels and gets 20 marks.
    levels.resize(30, 1e-10);
    for (std::size_t i = 0; i < levels.size(); ++i) std::printf("%s%.8g", i ? ", " : "    {", levels[i]);
    std::printf("},  // %s\n", blend.name);
  }
  std::printf("};\n");
}

bool print_levels(const LevelProperty& property) {
  std::printf("\n// %s\nconstexpr BlendLevel %s[blend_count][blend_level_count] = {\n", property.unit, property.table);
  for (const Blend& blend : blends) {
    if (!select_fluid(blend)) return false;
    std::printf("    {  // %s\n", blend.name);
    // Only the blend's own levels are printed. The compiler fills the remaining places of the
    // array with zeros, so the marks in blend_pressure_levels have to tell where the levels end.
    for (const Level& level : fit_levels(blend, property)) {
      std::printf("        {%.8g, ", level.split);
      print(level.low);
      std::printf(", ");
      print(level.high);
      std::printf("},\n");
    }
    std::printf("    },\n");
  }
  std::printf("};\n");
  return true;
}

bool print_surfaces(const SurfaceProperty& property) {
  std::printf("\n// %s\nconstexpr BlendSurface %s[blend_count] = {\n", property.unit, property.table);
  for (const Blend& blend : blends) {
    if (!select_fluid(blend)) return false;
    std::printf("    {  // %s\n", blend.name);
    // One line for each power of y, rising from 0.
    for (const Polynomial& c : fit_surface(blend, property)) {
      std::printf("        ");
      print(c);
      std::printf(",\n");
    }
    std::printf("    },\n");
  }
  std::printf("};\n");
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::fprintf(stderr, "usage: blend_fit FOLDER_OF_FLUID_FILES/ > src/refrig/mixtures/blend_vapour_coefficients.h\n");
    return 2;
  }
  // Must be set before the first fluid is loaded, since the reference library looks for its files
  // there.
  setenv("QRCDATA", argv[1], 1);
  print_head();
  // Stops at the first fluid that cannot be loaded; the exit code 1 then tells that the header is
  // incomplete.
  if (!std::all_of(std::begin(level_properties), std::end(level_properties), print_levels)) return 1;
  if (!std::all_of(std::begin(surface_properties), std::end(surface_properties), print_surfaces)) return 1;
  std::printf("// clang-format on\n\n}  // namespace refrig\n");
}
