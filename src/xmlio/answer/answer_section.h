#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/stage.h"
#include "records/stage_view.h"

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
/// "R744" for its medium code, whose name is " R 744".
inline std::string refrigerant_text(Int code) {
  const Text<16> name = records::medium_name(code);
  const std::string_view text = name.view();
  return text.starts_with(" R ") ? "R" + std::string(text.substr(3)) : std::string(text);
}

/// The element `stage` of a section.
inline void write_stage_letter(elements::ElementTarget target, records::Stage stage) {
  elements::write_text(target, "stage", std::string(1, records::letter_of(stage)));
}

/// The refrigerant of a stage: in a cascade each has its own.
inline std::string stage_refrigerant(records::Stage stage) {
  return records::has_own_circuit(stage) ? refrigerant_text(records::refrigerant_of(stage)) : refrigerant_text();
}

}  // namespace xmlio
