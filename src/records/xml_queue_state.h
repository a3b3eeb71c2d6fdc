#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// The open element document, its nesting and the identifications that it hands out.

namespace records {

/// xml_queue_state
struct XmlQueueState {
  XmlQueueState() {}

  Int line_count = 0;         // 0–25000
  Int nesting_level = 0;      // blanks in front of a line
  Int component_counter = 0;  // 1–999
  Int saved_level = 0;
  Text<256> document_file;
  /// Only the first `line_count` hold anything. In a union, because to fill all of them with blanks took a quarter of
  /// the time in which a server starts.
  union {
    Text<256> lines[25000];
  };
  Text<20> compressor_ids[10];
  Text<20> exchanger_ids[5][10];  // evaporators, condensers, subcoolers, desuperheaters, superheaters
};
static_assert(std::is_trivially_copyable_v<XmlQueueState>);

extern XmlQueueState xml_queue_state;

}  // namespace records
