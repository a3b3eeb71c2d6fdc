#pragma once
#include <cstddef>
#include <string_view>
#include <type_traits>

#include "base/field_reader.h"
#include "base/trim.h"
#include "base/types.h"
#include "elements/element_lines.h"
#include "elements/tag_dictionary.h"
#include "records/job_request.h"

// How the elements of a job reach the fields of records. Used inside this folder only.

namespace xmlio {

using elements::operator""_tag;

/// The value of one element, without blanks in front. A text that is no number where one is needed is remembered, and
/// the field keeps its value.
class ElementValue {
 public:
  explicit ElementValue(std::string_view text) : text_(base::without_leading(text)) {}

  std::string_view text() const { return text_; }
  char first_character() const { return text_.empty() ? ' ' : text_.front(); }
  bool is_unreadable() const { return unreadable_; }

  template <class Number>
  requires std::is_arithmetic_v<Number>
  void read(Number& field) {
    const auto value = is_misspelt() ? std::nullopt : base::read_free_value<Number>(text_);
    unreadable_ |= !value;
    if (value) field = *value;
  }
  template <int N>
  void read(Text<N>& field) const {
    field = start(N);
  }
  /// What fits into `width` bytes.
  std::string_view start(std::size_t width) const { return elements::fitting_start(text_, width); }
  /// The same for a field that can't take more than `most`.
  void read_up_to(Real most, Real& field) {
    Real value = field;
    read(value);
    unreadable_ |= !(value <= most);
    if (value <= most) field = value;
  }
  /// The number itself; 0 when it is none.
  Int integer() { return number<Int>(); }
  Real real() { return number<Real>(); }

 private:
  /// What would silently be read as another number: "1 460" as 1, "0,0005" as 0, "20-25" as 20E-25. The words of a
  /// nameplate are no misspelling: "400/690" is 400, and "3*400" too.
  bool is_misspelt() const {
    const auto is_digit = [](char c) { return c >= '0' && c <= '9'; };
    const std::string_view value = text_.substr(0, text_.find('/'));
    for (std::size_t i = 1; i < value.size(); ++i) {
      const char before = value[i - 1], c = value[i];
      if (is_digit(c) && std::string_view(" \t,").find(before) != value.npos) return true;
      if (is_digit(before) && (c == '-' || c == '+')) return true;
    }
    return false;
  }

  template <class Number>
  Number number() {
    Number value = 0;
    read(value);
    return value;
  }

  std::string_view text_;
  bool unreadable_ = false;
};

inline bool is_open(Int section) {
  return records::job_request.open_section[section - elements::first_section];
}

/// An element whose number goes into one field of a record.
template <class Record, class Number>
struct ElementField {
  Int tag;
  Number Record::*field;
};

/// The same for records that keep a value for each of their two sides.
template <class Record, class Number>
struct SideField {
  Int tag;
  Number (Record::*field)[2];
};

/// Reads the value into the field of the element; false when the table has no such element.
template <class Record, class Number, std::size_t Size>
bool store(const ElementField<Record, Number> (&fields)[Size], Record& record, Int tag, ElementValue& value) {
  for (const auto& [element, field] : fields) {
    if (element != tag) continue;
    value.read(record.*field);
    return true;
  }
  return false;
}

template <class Record, class Number, std::size_t Size>
bool store(const SideField<Record, Number> (&fields)[Size], Record& record, int side, Int tag, ElementValue& value) {
  for (const auto& [element, field] : fields) {
    if (element != tag) continue;
    value.read((record.*field)[side]);
    return true;
  }
  return false;
}

}  // namespace xmlio
