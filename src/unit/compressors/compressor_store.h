#pragma once
#include <span>
#include <string_view>

#include "base/types.h"
#include "records/stage.h"
#include "records/stored_compressors.h"

namespace unit {

enum class StoreOperation : Int {
  save = 1,              // all compressors of the stage into the project's file, the chosen one checked before
  load = 2,              // all of them from that file
  restore = 3,           // the chosen one becomes the stage's current compressor, with its log files
  capture = 4,           // the current compressor is stored as the chosen one
  share_conditions = 5,  // every stored compressor gets the stage's operating conditions
};

/// Works on the compressors of a stage that were defined one by one, `records::stored_compressors`.
/// `records::unit_order_link.compressor_number` chooses one. `project` names the file in the data folder.
/// Status 1: no such operation, stage or compressor, or no name for the file; 2: file not created; 3: no usable file or
/// nothing stored; 4: write error.
Status use_compressor_store(StoreOperation operation, std::string_view project, records::Stage stage);
constexpr auto QH1903 = use_compressor_store;

/// The places of the store that the stage uses.
std::span<records::StoredCompressor> compressors_stored_for(records::Stage stage);

}  // namespace unit
