#pragma once
#include <string_view>

namespace project {

/// Makes the template file "`name`.TPL" the current project file and reads the titles of its projects. It lies beside
/// the current project file, or in the data folder when that has no folder; a name with four more characters in front
/// will do. Without such a file, or when it can't be read, there are no titles.
void open_template(std::string_view name);
constexpr auto QH1639 = open_template;

}  // namespace project
