#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Names of the temporary lists that a selection writes and the answer reads.

namespace records {

/// selection_files
struct SelectionFiles {
  Text<256> compressor_list;      // "select_xxx.tmp"
  Text<256> compressor_details;   // "seleclist_xxx.tmp"
  Text<256> chiller_answer_list;  // "poll_seleclist_xxx.tmp", channel 83
  Text<256> chiller_list;         // "select_xxx.tmp", channel 81
  Text<256> chiller_details;      // "seleclist_xxx.tmp", channel 82
  Text<256> exchanger_list;       // "exch_sel_xxx.tmp", channel 21
  Text<256> exchanger_totals;     // "exch_seltot_xxx.tmp", channel 22
  Text<256> chiller_project;      // "poller_select.tmp"
};
static_assert(std::is_trivially_copyable_v<SelectionFiles>);

extern SelectionFiles selection_files;

}  // namespace records
