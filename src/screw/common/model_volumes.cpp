/*
 * Finds the swept volume of a model by its exact name in two constant tables. own_models holds
 * volumes per revolution and is searched first; kesto_rows holds flows, which swept_volume
 * converts, and is also offered whole through kesto_models.
 */
#include "screw/common/model_volumes.h"

namespace screw {
namespace {

// size   NRV model  flow
constexpr KestoModel kesto_rows[] = {
    {"24", "120S", 0.069428f}, {"30", "120M", 0.086051f}, {"39", "120L", 0.10656f},  {"50", "120E", 0.1399f},
    {"58", "151S", 0.1635f},   {"68", "151M", 0.19311f},  {"85", "151L", 0.23914f},  {"101", "151E", 0.28599f},
    {"100", "193S", 0.28293f}, {"134", "193L", 0.37724f}, {"177", "233S", 0.49782f}, {"222", "233L", 0.62689f},
    {"270", "233E", 0.77441f}, {"316", "283S", 0.892f},   {"399", "283L", 1.1233f},  {"480", "283E", 1.3515f},
    {"546", "283X", 1.5267f},  {"496", "355S", 1.3974f},  {"676", "355L", 1.9055f},  {"856", "355E", 2.4253f},
    {"1080", "355X", 0},
};

struct ModelVolume {
  std::string_view model;
  Real volume;  // dm³ per revolution
};
constexpr ModelVolume own_models[] = {
    {"110S", 0.7887f},
    {"110L", 0.9859f},
    {"128H", 1.714f},
    {"163H", 3.595f},
    {"163B", 5.287f},
    {"202S", 6.942f},
    {"202L", 8.984f},
    {"330S", 17.43f},
    {"330L", 22.54f},
    {"330E", 29.3f},
    {"109", 0.8022f},
    {"133", 1.5087f},
    {"159", 2.6317f},
    {"81", 5.4316f},
    {"83", 7.4209f},
    {"85", 10.2209f},
    {"87", 14.7141f},
    {"89", 21.4774f},
    // LK and LM
    {"13", 1.13165f},
    {"15", 1.13165f},
    {"17", 1.13165f},
    {"19", 1.13165f},
    {"24", 2.8198f},
    {"26", 4.0023f},
    {"93", 32.4644f},
    // KRA and KRB
    {"236H", 3.95f},
    {"236M", 5.2f},
    {"236B", 6.9f},
    {"336H", 7.8f},
    {"336M", 10.22f},
    {"336B", 13.62f},
    {"436H", 15.3f},
    {"436M", 20.1f},
    {"436B", 26.74f},
    {"536H", 32.2f},
    {"536M", 42.14f},
    {"536B", 56.14f},
    {"347H", 7.74f},
    {"347M", 9.96f},
    {"447H", 15.12f},
    {"447M", 19.62f},
    {"090L", 0.54f},
    {"113S", 0.85f},
    {"113L", 1.06f},
};

}  // namespace

// A view of the static table, valid as long as the program runs; nothing is copied.
const std::span<const KestoModel> kesto_models = kesto_rows;

Real swept_volume(std::string_view model) {
  // A bare "24" is found here. The second table is compared by `model` and not by `size`, so its
  // own size "24" answers only to "120S".
  for (const auto& row : own_models)
    if (row.model == model) return row.volume;
  // 3600 rpm are 60 turns per second, so "120S" has 1000 · 0.069428 / 60 = 1.157 dm³.
  constexpr Real turns = 3600 / 60;  // per second, at which the flow is given
  for (const auto& row : kesto_rows)
    if (row.model == model) return 1000 * row.flow / turns;
  // A listed model without a rated flow, "355X", also ends up with 0, so callers can't tell it
  // from an unknown name.
  return 0;
}

}  // namespace screw
