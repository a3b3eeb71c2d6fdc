#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/refrigerant_selection.h"

// How the answer's blocks are written. Used inside this folder only.

namespace xmlio {

using elements::ElementTarget;

/// A section of the answer: its first line is written at once, its last one at the end of the scope.
class AnswerSection {
 public:
  AnswerSection(ElementTarget target, std::string_view name) : target_(target), name_(name) {
    elements::open_section(target, name);
  }
  ~AnswerSection() { elements::close_section(target_, name_); }
  AnswerSection(const AnswerSection&) = delete;
  AnswerSection& operator=(const AnswerSection&) = delete;

 private:
  ElementTarget target_;
  std::string_view name_;
};

struct RealElement {
  std::string_view name;
  Real value;
};

inline void write_reals(ElementTarget target, std::initializer_list<RealElement> values) {
  for (const RealElement& value : values) elements::write_real(target, value.name, value.value);
}

/// A section that holds real numbers only.
inline void write_reals(ElementTarget target, std::string_view section, std::initializer_list<RealElement> values) {
  const AnswerSection open(target, section);
  write_reals(target, values);
}

/// "R717" for the designation "717".
inline std::string refrigerant_text(std::string_view designation) {
  return (designation.starts_with('R') ? "" : "R") + std::string(without_padding(designation));
}
inline std::string refrigerant_text() {
  return refrigerant_text(records::refrigerant_selection.designation);
}

}  // namespace xmlio
