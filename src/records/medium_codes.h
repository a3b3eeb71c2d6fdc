#pragma once
#include "base/types.h"

/// Medium codes, and the kinds of fluid that their ranges stand for. A blend has several codes, one for each source of
/// its properties.
namespace records::medium {

constexpr Int r11 = 1, r21 = 5, r113 = 8, rc318 = 12;
constexpr Int r12 = 2, r13 = 3, r22 = 6, r23 = 7, r114 = 9, r500 = 10, r502 = 11, r13b1 = 13, r134a = 14;
constexpr Int r404a = 15, r407c = 16, r507 = 17, r410a = 18, r290d = 19, r744d = 20, r717 = 21;
constexpr Int lpg_mixture = 30, reference_mixture = 60;  // of the job's own composition
constexpr Int r290l = 31, r600l = 32, r600al = 33, r744l = 34, r1270l = 35, r1150 = 36, r718 = 37;
constexpr Int r404l = 51, r507l = 52, r410l = 53, r407l = 54, r410bl = 55, r404n = 61, r507n = 62, r410n = 63,
              r407n = 66;
constexpr Int r410b = 67, r290 = 68, r600 = 69, r600a = 70, r744 = 71, r1270 = 72, r417a = 73, r422a = 74, r422d = 75,
              r170 = 76, r427a = 77;

/// Blends for plants that were built for R22 or R502. They have no data of their own for the tubes of exchangers.
constexpr Int retrofit_blends[] = {r417a, r422a, r422d, r427a};

constexpr Int last_refrigerant = 99;   // under its own code
constexpr Int secondary_offset = 100;  // added to the code of a refrigerant that serves as secondary medium
constexpr Int water = 200, first_oil = 300, air = 400;
constexpr Int stated = 999;  // the caller states the properties

/// In the plant or as secondary medium.
constexpr bool is_refrigerant(Int code) {
  return code < water;
}
/// A refrigerant under its own code.
constexpr bool is_plant_refrigerant(Int code) {
  return code >= r11 && code <= last_refrigerant;
}
/// The own code of a refrigerant, which may be given as secondary medium.
constexpr Int own_code(Int refrigerant) {
  return refrigerant > secondary_offset ? refrigerant - secondary_offset : refrigerant;
}
/// The refrigerant has no formulas of its own: it must be set up in a medium slot.
constexpr bool uses_slot(Int code) {
  return code >= lpg_mixture;
}
/// Its properties come from `lpg`.
constexpr bool is_lpg(Int code) {
  return code >= lpg_mixture && code < reference_mixture;
}
/// The same without the halocarbon blends.
constexpr bool is_natural_lpg(Int code) {
  return code >= lpg_mixture && code <= 49;
}
/// A secondary medium in a slot: its side is known by a pressure, not by a temperature.
constexpr bool is_known_by_pressure(Int code) {
  return code >= secondary_offset + lpg_mixture && is_refrigerant(code);
}
constexpr bool is_brine(Int code) {
  return code > water && code < 250;
}
constexpr bool is_oil(Int code) {
  return code >= first_oil && code < air;
}
/// An oil that has data of its own.
constexpr bool is_listed_oil(Int code) {
  return code > first_oil && code <= 398;
}
constexpr bool is_air(Int code) {
  return code >= air && code < 500;
}

/// The code under which tables file a refrigerant that has several.
constexpr Int filed_refrigerant(Int code) {
  constexpr Int same[][2] = {{r404a, r404n}, {r407c, r407n},  {r507, r507n},  {r410a, r410n},
                             {r290d, r290},  {r744d, r744},   {r407l, r407n}, {r290l, r290},
                             {r600l, r600},  {r600al, r600a}, {r744l, r744},  {r1270l, r1270}};
  for (const auto& [own, filed] : same) {
    if (own == code) return filed;
  }
  return code >= 50 && code <= 59 ? code + 10 : code;
}

}  // namespace records::medium
