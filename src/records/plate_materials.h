#pragma once
#include <string_view>

// Materials of heat-exchanger plates by their code.

namespace records {

struct PlateMaterial {
  int code;
  std::string_view name;       // empty: no name of its own in reports
  double conductivity, slope;  // W/(m K) at 0 °C, and its rise per K
};

// clang-format off
inline constexpr PlateMaterial plate_materials[] = {
    {0,   "AISI 304",             15.12,    0.012},
    {1,   "AISI 316",             13.03,    0.012},
    {2,   "A 254 SMO",            14.03,    0.012},
    {3,   "Titanium",             18.96,    0.006},
    {4,   "Titanium Pd",          18.96,    0.006},
    {5,   "Hastelloy C",          9.54,     0.017},
    {6,   "Incoloy 825",          10.7,     0.017},
    {7,   "Inconel 600",          9.54,     0.017},
    {8,   "DIABON F100",          18.5,     0},
    {9,   "DIABON F200",          18.5,     0},
    {10,  "Monel",                12.34,    0},
    {11,  "Nickel",               59,       0},
    {12,  "Hastelloy B",          9.54,     0.017},
    {13,  "Hastelloy B2",         9.54,     0.017},
    {14,  "Hastelloy D",          8.842052, 0.014519},
    {15,  "Hastelloy G30",        9.54,     0.017},
    {16,  "SIS 2343",             13.03,    0.012},
    {17,  "",                     120,      0},
    {18,  "",                     13.03,    0.012},
    {19,  "",                     20,       0},
    {20,  "",                     120,      0},
    {21,  "",                     13.03,    0.012},
    {22,  "",                     18.96,    0.006},
    {23,  "",                     54.4,     0},
    {100, "",                     6,        0},
    {101, "Other Plate Material", 10000,    0},  // its conductivity is the user's; without one the wall does not count
};
// clang-format on

/// The material of this code. A code without data has no name and a wall that does not count.
constexpr PlateMaterial find_plate_material(int code) {
  for (const PlateMaterial& material : plate_materials)
    if (material.code == code) return material;
  return {code, "", 10000, 0};
}

}  // namespace records
