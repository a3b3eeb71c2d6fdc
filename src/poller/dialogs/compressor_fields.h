#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/types.h"
#include "records/stage.h"

// The menus with which a person picks a compressor. Only an interactive program has their dialogs; where one is missing
// nothing changes.

namespace poller {

constexpr Int efficiency_dialog = 2740;
constexpr Int old_model_dialog = 16200;

/// Fields of the efficiency dialog that hold a compressor.
namespace compressor_field {
constexpr Int family = 1005;
constexpr Int model = 1006;
constexpr Int drive = 1007;
}  // namespace compressor_field

struct CompressorChoice {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> size_letter;
  Text<1> drive_letter;
};

/// Letters of the drives that a model is offered with: M and F motor, R variable speed.
std::vector<std::string> list_drives(const CompressorChoice& choice);

/// Fills the model and drive menus of the efficiency dialog for the chosen family; `position` is the chosen model, from
/// 1, or 0 for the one that `choice` holds. 0 done; 5 the model of that position can't be read, and `choice` keeps its
/// own.
Status fill_compressor_fields(records::Stage stage, CompressorChoice& choice, Int& position);
constexpr auto QH1553 = fill_compressor_fields;

/// The models of the maker's screws in the order in which they are sold; others follow as they come.
std::vector<std::string> arrange_screw_models(const std::vector<std::string>& models);
constexpr auto QH0183 = arrange_screw_models;

/// Lets the user pick one of the older models. Cancel, or a missing dialog, leaves the choice as it was.
void choose_old_model(records::Stage stage, CompressorChoice& choice);
constexpr auto QH1620 = choose_old_model;

/// Takes number and size letter out of a menu entry ("104 S").
void take_model_entry(std::string_view entry, CompressorChoice& choice);

/// What the stage can have: the models of a family ("ALL"), or without a family the families.
std::vector<std::string> list_compressors(std::string_view family_code, std::string_view model_number,
                                          records::Stage stage);

}  // namespace poller
