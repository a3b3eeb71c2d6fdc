#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Title, path and state of the current project.

namespace records {

/// project_data
struct ProjectData {
  Logical multiple_file_created;
  Text<24> project_title = "........";  // names the project and the written document
  Text<4> user_code;
  Text<256> import_path;  // XML project named on the command line
  Logical not_found;
  Int current_index = 0;
  Int last_slot = 0;
  Text<24> directory[100];
  Text<24> sorted_titles[100];
  Text<24> title_list[100];
  Text<64> message;
  Text<72> reserved_words;  // carried through project files unchanged
};
static_assert(std::is_trivially_copyable_v<ProjectData>);

extern ProjectData project_data;

}  // namespace records
