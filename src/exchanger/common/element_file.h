#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"

// Files of element lines that this folder reads and writes beside the system's own documents.

namespace exchanger {

/// Hands each element line of `file` over with its tag. False when the file cannot be read.
bool read_elements(std::string_view file, const std::function<void(std::string_view tag, std::string_view line)>& take);

/// A new file with one root section. It has a channel of its own: an answer may be open on the documents' channel.
class ElementFile {
 public:
  ElementFile(std::string_view name, std::string_view root);
  ~ElementFile();
  ElementFile(const ElementFile&) = delete;
  ElementFile& operator=(const ElementFile&) = delete;

  void write(std::string_view tag, std::string_view text) { elements::write_text(target_, tag, text); }
  void write(std::string_view tag, Real value) { elements::write_real(target_, tag, value); }
  void write(std::string_view tag, Int value) { elements::write_integer(target_, tag, value); }
  /// Ends the file. 0, or 1 when it could not be created or something was lost.
  Status close();

 private:
  elements::ElementTarget target_;
  std::string root_;
  Int level_before_;
  bool open_;
};

}  // namespace exchanger
