#pragma once
#include "base/types.h"

// What a medium code is made of, in mass fractions (kept in single precision). Codes that stand in no table carry no
// fluid.

namespace refrig {

/// A component from the fluid files, by the key in the file's fourth line.
struct ReferenceComponent {
  const char* key = nullptr;
  Real fraction = 1;
  constexpr bool exists() const { return key != nullptr; }
};
/// A component of the hydrocarbon data base, by its entry number.
struct HydrocarbonComponent {
  Int entry = 0;
  Real fraction = 1;
  constexpr bool exists() const { return entry != 0; }
};

template <class Component>
struct Designation {
  Int medium;
  Int twin;  // a second code for the same fluid, or 0
  bool glide;
  Component component[4];

  constexpr int count() const {
    int n = 0;
    while (n < 4 && component[n].exists()) ++n;
    return n;
  }
};
// clang-format off
constexpr Designation<ReferenceComponent> reference_designations[] = {
    // code twin glide  components
    { 1,  0, false, {{"CFC-11"}}},
    { 2,  0, false, {{"CFC-12"}}},
    { 3,  0, false, {{"CFC-13"}}},
    { 4,  0, false, {{"FC-14"}}},
    { 6,  0, false, {{"HCFC-22"}}},
    { 7,  0, false, {{"HCFC-23"}}},
    { 8,  0, false, {{"CFC-113"}}},
    { 9,  0, false, {{"CFC-114"}}},
    {10,  0, false, {{"CFC-12", 0.738f}, {"HFC-152a", 0.262f}}},                                            // R500
    {11,  0, false, {{"HCFC-22", 0.488f}, {"CFC-115", 0.512f}}},                                            // R502
    {14,  0, false, {{"HFC-134a"}}},
    {21,  0, false, {{"R717"}}},
    {61, 15, false, {{"HFC-125", 0.44f}, {"HFC-143a", 0.52f}, {"HFC-134a", 0.04f}}},                        // R404A
    {62, 17, false, {{"HFC-125", 0.5f}, {"HFC-143a", 0.5f}}},                                               // R507
    {63, 18, false, {{"HFC-32", 0.5f}, {"HFC-125", 0.5f}}},                                                 // R410A
    {64,  0, true,  {{"HFC-32", 0.2f}, {"HFC-125", 0.4f}, {"HFC-134a", 0.4f}}},                             // R407A
    {65,  0, true,  {{"HFC-32", 0.1f}, {"HFC-125", 0.7f}, {"HFC-134a", 0.2f}}},                             // R407B
    {66, 16, true,  {{"HFC-32", 0.23f}, {"HFC-125", 0.25f}, {"HFC-134a", 0.52f}}},                          // R407C
    {67,  0, false, {{"HFC-32", 0.45f}, {"HFC-125", 0.55f}}},                                               // R410B
    {68, 19, false, {{"R290"}}},
    {69,  0, false, {{"R600"}}},
    {70,  0, false, {{"R600a"}}},
    {71, 20, false, {{"R744"}}},
    {72,  0, false, {{"R1270"}}},
    {73,  0, true,  {{"HFC-125", 0.466f}, {"HFC-134a", 0.5f}, {"R600", 0.034f}}},                           // R417A
    {74,  0, true,  {{"HFC-125", 0.851f}, {"HFC-134a", 0.115f}, {"R600a", 0.034f}}},                        // R422A
    {75,  0, true,  {{"HFC-125", 0.651f}, {"HFC-134a", 0.315f}, {"R600a", 0.034f}}},                        // R422D
    {76,  0, false, {{"R170"}}},
    {77,  0, true,  {{"HFC-32", 0.15f}, {"HFC-125", 0.25f}, {"HFC-143a", 0.1f}, {"HFC-134a", 0.5f}}},       // R427A
};

constexpr Designation<HydrocarbonComponent> hydrocarbon_designations[] = {
    // code twin glide  components
    {31, 0, false, {{12}}},                                                // propane
    {32, 0, false, {{14}}},                                                // n-butane
    {33, 0, false, {{15}}},                                                // isobutane
    {34, 0, false, {{3}}},                                                 // carbon dioxide
    {35, 0, false, {{13}}},                                                // propylene
    {36, 0, false, {{10}}},                                                // ethylene
    {37, 0, false, {{1}}},                                                 // water
    {51, 0, false, {{33, 0.44f}, {35, 0.52f}, {34, 0.04f}}},               // R404A
    {52, 0, false, {{33, 0.5f}, {35, 0.5f}}},                              // R507
    {53, 0, false, {{32, 0.5f}, {33, 0.5f}}},                              // R410A
    {54, 0, true,  {{32, 0.23f}, {33, 0.25f}, {34, 0.52f}}},               // R407C
    {55, 0, false, {{32, 0.45f}, {33, 0.55f}}},                            // R410B
    {56, 0, false, {{2, 0.7896f}, {28, 0.21f}, {3, 0.0003f}, {26, 0.0001f}}},  // air
};
// clang-format on

}  // namespace refrig
