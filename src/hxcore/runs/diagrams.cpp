/*
 * Keeps one table of which profile rows are drawn together and between which bounds. SetDiagrams
 * copies it into the profile's descriptors, and diagram_title finds a title by the first row of
 * its diagram, which serves as the diagram's number. Rows outside the table are left untouched.
 */
#include "hxcore/runs/diagrams.h"

#include <array>

namespace hxcore {
namespace {

// A marker, not a bound, so no diagram can ask for a fixed limit of -1.
constexpr float by_data = -1;

// A row should stand in one diagram only, as a later entry would overwrite its descriptors.
struct Diagram {
  std::string_view title;
  float minimum, maximum;
  std::array<int, 5> rows;  // filled up with 0
};

// clang-format off
constexpr Diagram diagrams[] = {
    {"      Temperatures       ", by_data, by_data, {row::temperature, row::wall_temperature, row::saturation_temperature,
                                                     row::gas_temperature, row::liquid_temperature}},
    {"       Pressures         ", by_data, by_data, {row::pressure}},
    {"      Vapor Quality      ", 0,       1,       {row::working_quality, row::quality}},
    {"   Heat Transfer Coeffs  ", 0,       by_data, {row::film_coefficient, row::overall_coefficient}},
    {" Heat Flux kW/m2 & dT C  ", 0,       by_data, {row::heat_flux}},
    {"    Pressure Gradients   ", by_data, by_data, {row::pressure_gradient}},
    {"      Reynold Numbers    ", by_data, by_data, {row::reynolds}},
    {"      Void Fractions     ", 0,       1,       {row::void_fraction}},
    {"          Fi2LO          ", 0,       by_data, {row::phi_lo2}},
    {"           FLO           ", 0,       by_data, {row::enhancement}},
    {"  Nucleate Suppression S ", 0,       1,       {row::suppression}},
    {"       Flow Regions      ", 0,       10,      {row::flow_region}},
    {"     dPdL Composition    ", by_data, by_data, {row::friction_gradient, row::gravity_gradient,
                                                     row::acceleration_gradient}},
    {"  Wall Viscosity Corr %  ", by_data, by_data, {row::heat_wall_correction, row::friction_wall_correction}},
    {"      Reynold Regions    ", by_data, by_data, {row::friction_law, row::nusselt_law}},
};
// clang-format on

}  // namespace

void SetDiagrams(Profile& profile) {
  for (const Diagram& diagram : diagrams)
    for (const int row : diagram.rows) {
      // The 0 ends a short list, so row 0 cannot be drawn; the temperatures fill all five places
      // and end with the array.
      if (row == 0) break;
      profile.diagrams[row][descriptor::minimum] = diagram.minimum;
      profile.diagrams[row][descriptor::maximum] = diagram.maximum;
      // Both quality rows, for example, get the number of working_quality.
      profile.diagrams[row][descriptor::diagram] = float(diagram.rows[0]);
    }
}

std::string_view diagram_title(int row) {
  for (const Diagram& diagram : diagrams)
    if (diagram.rows[0] == row) return diagram.title;
  // As wide as the titles, so that columns keep their place.
  return "                         ";
}

}  // namespace hxcore
