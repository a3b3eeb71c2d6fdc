/*
 * Works out a table of compressor families against refrigerants and shows it in a grid until it is
 * closed. Each family is judged by one representative model, looked up in the model data for the
 * stage in question. The table is built as plain text first and copied to the grid afterwards, so
 * it can also be had without a dialog.
 */
#include "poller/dialogs/combination_grid.h"

#include <span>
#include <string>
#include <string_view>

#include "base/trim.h"
#include "models/availability.h"
#include "models/type_codes.h"
#include "platform/dialogs.h"
#include "poller/windows/window_geometry.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"

namespace poller {

namespace {

namespace medium = records::medium;
using records::Stage;

constexpr Int grid = 1001;

/// A row of the grid and the compressor that stands for it.
struct FamilyRow {
  // The three codes together name the one model that answers for the whole row: " NRV-128,163" is
  // judged by NRV 128 H alone. A blank size letter is passed on to the lookup as it is.
  std::string_view name, family_code, model_number, size_letter;
};

// clang-format off
constexpr FamilyRow high_stage_rows[] = {
    {" VLN-2x",      "VLN",  "26",  ""},
    {" TVLN 28",     "TVLN", "28",  ""},
    {" VLN-3x",      "VLN",  "36",  ""},
    {" TVLN-38",     "TVLN", "38",  ""},
    {" KRD -100S",   "KRD",  "104", "S"},
    {" KRD -100L",   "KRD",  "104", "L"},
    {" KRD -100E",   "KRD",  "104", "E"},
    {" TKRD-100S/L", "TKRD", "108", "S"},
    {" TKRD-100E",   "TKRD", "108", "E"},
    {" GZA/GZE",     "GZA",  "24",  ""},
    {" NRV-109",     "NRV",  "109", "S"},
    {" NRV-128,163", "NRV",  "128", "H"},
    {" NRV-120,151", "NRV",  "120", "S"},
    {" NRV-193,233", "NRV",  "193", "S"},
    {" NRV-283,355", "NRV",  "283", "S"},
    {" BITZer 4-6",  "BITZ", "4Z",  ""},
};
// A list of its own, not a part of the high-stage one: " VLN mk.1" occurs only here, and one row
// with model 26 covers both VLN-2x and VLN-3x.
constexpr FamilyRow low_stage_rows[] = {
    {" VLN mk.1",    "VLN",  "16",  ""},
    {" VLN-2x/3x",   "VLN",  "26",  ""},
    {" KRD-100S",    "KRD",  "104", "S"},
    {" KRD-100L",    "KRD",  "104", "L"},
    {" KRD-100E",    "KRD",  "104", "E"},
    {" GZA/GZE",     "GZA",  "24",  ""},
    {" NRV-128,163", "NRV",  "128", "H"},
    {" NRV-120,151", "NRV",  "120", "S"},
    {" NRV-193,233", "NRV",  "193", "S"},
    {" NRV-283,355", "NRV",  "283", "S"},
    {" BITZer 4-6",  "BITZ", "4Z",  ""},
};
// clang-format on

constexpr Int refrigerants[] = {medium::r717,  medium::r22,   medium::r114,  medium::r134a, medium::r404a,
                                medium::r507,  medium::r407c, medium::r410a, medium::r744,  medium::r290,
                                medium::r1270, medium::r170,  medium::r1150, medium::r718,  medium::lpg_mixture};

// A model that is not found runs on nothing. Otherwise it is enough that the model's own list for
// the stage holds the base refrigerant, or that a replacement model exists for the refrigerant as
// given. Which replacement that is does not matter here, so it is dropped.
bool runs_on(const FamilyRow& row, std::string_view refrigerant, Stage stage) {
  const auto model = models::find_model(row.family_code, row.model_number, row.size_letter);
  if (!model) return false;
  const auto own = stage == Stage::low ? model->low_stage_refrigerants : model->high_stage_refrigerants;
  models::ReplacementModel ignored;
  return models::holds_word(own, models::base_refrigerant(refrigerant)) ||
         models::find_replacement_model(refrigerant, row.family_code, row.model_number, row.size_letter, ignored);
}

/// " R 717" is " 717" in the heading.
std::string heading_of(std::string_view name) {
  name = base::without_leading(name);
  if (name.starts_with('R')) name.remove_prefix(1);
  return std::string(name);
}

}  // namespace

std::vector<std::vector<std::string>> list_combinations(Stage stage) {
  const auto families = stage == Stage::low ? std::span<const FamilyRow>(low_stage_rows) : high_stage_rows;
  // Row 0 holds the headings, so family number n of the list, counted from 0, has its cells in row
  // n + 1.
  std::vector<std::vector<std::string>> table = {{"compressor"}};
  for (const auto& family : families) table.push_back({std::string(family.name)});
  for (const Int code : refrigerants) {
    const auto name = records::medium_name(code);
    // The whole column is left out before the heading or a cell is added, which keeps all rows
    // equally long.
    if (name.view().starts_with('*')) continue;  // not offered
    auto refrigerant = heading_of(name);
    table[0].push_back(refrigerant);
    // The heading keeps its blanks, but the lookup needs the bare designation: " 717" is shown and
    // "717" is searched for.
    std::erase(refrigerant, ' ');
    for (std::size_t row = 0; row < families.size(); ++row) {
      table[row + 1].push_back(runs_on(families[row], refrigerant, stage) ? "X" : "");
    }
  }
  return table;
}

void show_combinations(Stage stage) {
  // Left before the table is computed when the dialog can't be loaded.
  if (platform::WDialogLoad(combination_dialog) != 0) return;
  platform::WDialogTitle(std::string(stage == Stage::low ? "Low Stage" : "High Stage") +
                         "- valid Compressor/Refrigerant combinations");
  const auto table = list_combinations(stage);
  for (std::size_t row = 0; row < table.size(); ++row) {
    for (std::size_t column = 0; column < table[row].size(); ++column) {
      // Grid columns count from 1 and rows from 0, so the heading "compressor" goes to column 1,
      // row 0.
      platform::WGridPutCellString(grid, Int(column) + 1, Int(row), table[row][column]);
    }
  }
  show_centred(platform::ShowKind::modal, 1);
  platform::WDialogSelect(combination_dialog);
  platform::WDialogUnload();
}

}  // namespace poller
