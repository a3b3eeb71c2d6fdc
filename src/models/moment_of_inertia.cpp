/*
 * Finds a screw compressor's moment of inertia by model and driven rotor and writes it into the
 * shared stage record. The store function takes the padding off the stored codes and joins number
 * and letter into one key, with which the lookup walks a table. A failed lookup also stores its 0,
 * so the value of an earlier compressor does not stay in the record.
 */
#include "models/moment_of_inertia.h"

#include <string>

#include "records/component_definitions.h"
#include "records/stage_data.h"

namespace models {
namespace {

using records::Stage;

namespace drive = records::drive;

struct InertiaRow {
  std::string_view model;
  Real male_drive, female_drive;
};

// clang-format off
// model   drive M  drive F, in kg m²
constexpr InertiaRow rows[] = {
    {"110S", 0.055f,  0.068f},
    {"110L", 0.0574f, 0.0736f},
    {"128H", 0.0471f, 0.0825f},
    {"163H", 0.1402f, 0.2622f},
    {"202S", 0.381f,  0.742f},
    {"202L", 0.466f,  0.934f},
    {"81",   0.552f,  0.0f},
    {"83",   0.742f,  0.0f},
    {"85",   1.3355f, 0.0f},
    {"87",   1.9555f, 0.0f},
    {"89",   3.6755f, 0.0f},
    {"283S", 1.4512f, 0.0f},
    {"283L", 1.7f,    0.0f},
    {"283E", 2.0f,    0.0f},
    {"283X", 0.0f,    0.0f},
    {"355S", 4.2583f, 0.0f},
    {"355L", 4.8305f, 0.0f},
    {"355E", 5.6017f, 0.0f},
    {"355X", 0.0f,    0.0f},
    {"120S", 0.09122f, 0.0f},
    {"120M", 0.03649f, 0.0f},
    {"120L", 0.0539f, 0.0f},
    {"120E", 0.09122f, 0.0f},
    {"151S", 0.11195f, 0.0f},
    {"151M", 0.15982f, 0.0f},
    {"151L", 0.22473f, 0.0f},
    {"151E", 0.31346f, 0.0f},
    {"193S", 0.29024f, 0.0f},
    {"193L", 0.33171f, 0.0f},
    {"233S", 0.5805f, 0.0f},
    {"233L", 0.7049f, 0.0f},
    {"233E", 1.1195f, 0.0f},
};
// clang-format on

/// Old editions "NR1", "NR2" … of the maker's screws turn as "NRV" does; a speed-controlled drive turns the male rotor.
Real moment_of_inertia(std::string_view family_code, const std::string& model, std::string_view drive_letter) {
  // The family must start with "NR" and have at most three characters without its padding: "NR1"
  // and "NRV" pass, a four-character code gives 0.
  if (!family_code.starts_with("NR") || without_padding(family_code).size() > 3) return 0;
  for (const InertiaRow& row : rows) {
    if (row.model != model) continue;
    // Model "128H" gives 0.0471 for a male or converter drive and 0.0825 for a female one; an
    // unknown drive letter gives 0.
    if (drive_letter == drive::male || drive_letter == drive::converter) return row.male_drive;
    return drive_letter == drive::female ? row.female_drive : 0;
  }
  return 0;
}

}  // namespace

void store_moment_of_inertia(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
                             std::string_view drive_letter, Stage stage) {
  // "110" and "S" become "110S"; without a size letter "81" stays "81", which is how the table
  // spells it.
  const std::string model = std::string(without_padding(model_number)) + std::string(without_padding(size_letter));
  records::stage_data.stage[stage].moment_of_inertia =
      moment_of_inertia(family_code, model, without_padding(drive_letter));
}

}  // namespace models
