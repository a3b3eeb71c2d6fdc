#pragma once
#include <string>
#include <string_view>

namespace hxplate {

/// What the fluid data need of the run around them.
class DataEnvironment {
 public:
  virtual ~DataEnvironment() = default;
  /// A fault in the data, for the user. `where` names the step that found it.
  virtual void Error(std::string_view text, std::string_view where) = 0;
  /// The data folder without its closing separator, as `platform::host_path` takes it.
  virtual std::string DataFolder() const = 0;
};

}  // namespace hxplate
