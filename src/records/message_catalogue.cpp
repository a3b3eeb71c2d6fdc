/*
 * Answers two kinds of lookup over constant text tables. The message lookup scans
 * message_table::sections for a slot and kind and hands back that section's span, while the state
 * point functions take numbers from 1 and subtract one to index the arrays here. Points 1, 3, 4
 * and 6 share single_phase_steps through steps_of_point, so an edit to that list changes all four.
 */
#include "records/message_catalogue.h"

#include "message_sections.h"

namespace records {
namespace {

// clang-format off
constexpr std::string_view point_names[8] = {
    "suction point computation (1)",
    "discharge point computation (2)",
    "subcooled liquid computation (3)",
    "saturated liquid point computation (4)",
    "oil data computation (5)",
    "LPG condensing line computation (6)",
    "pressure computation (at TE+0.5) (7)",
    " - not used -",
};
constexpr std::string_view saturation_steps[8] = {
    "computing pressure (te+0.5)",
    "computing specfic volume",
    "computing enthalpy (H1x)",
    "computing no. of phases (LPG)",
    "computing single phase (LPG)",
    "computing fraction pcts. (LPG)",
    "computing pressure (te-0.5)",
    "computing latent heat (RF)",
};
constexpr std::string_view mixture_steps[8] = {
    "computing pct. or sat. temp.",
    "computing mix. viscosity",
    "computing mix. density",
    " - not used -",
    "computing mix. heat capacity",
    "computing mix. heat conduct.",
    " - not used -",
    " - not used -",
};
constexpr std::string_view discharge_steps[8] = {
    "computing pressure",
    "computing specfic volume",
    "computing enthalpy",
    "computing heat capacity",
    "computing heat conductivity",
    "computing dynamic viscosity",
    "computing discharge entrophy",
    "computing discharge temp. (S)",
};
constexpr std::string_view single_phase_steps[8] = {
    "computing pressure",
    "computing specfic volume",
    "computing enthalpy",
    "computing heat capacity",
    "computing heat conductivity",
    "computing dynamic viscosity",
    "computing specific volume (vx)",
    "LPG-mix below triple point",
};
// clang-format on

// Which steps each state point is computed in.
constexpr const std::string_view* steps_of_point[7] = {single_phase_steps, discharge_steps, single_phase_steps,
                                                       single_phase_steps, mixture_steps,   single_phase_steps,
                                                       saturation_steps};

}  // namespace

MessageTexts message_texts(Int slot, MessageKind kind) {
  for (const MessageSection& section : message_table::sections) {
    // The scan stops at the first section with this slot and kind, so if a pair occurred twice the
    // earlier one would decide.
    if (section.slot == slot && section.kind == kind) return section.texts;
  }
  return {};
}

std::string_view state_point_name(int point) {
  return point_names[point - 1];
}

// Both numbers index directly, so keeping them in range is up to the caller. Point 5, step 2 reads
// mixture_steps[1] and gives "computing mix. viscosity".
std::string_view state_point_step(int point, int step) {
  return steps_of_point[point - 1][step - 1];
}

}  // namespace records
