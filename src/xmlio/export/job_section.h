#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/tag_dictionary.h"

// How an exported job is written: into the open document, every name in upper case. Used inside this room only.

namespace xmlio {

using elements::operator""_tag;

void put(Int tag, Real value);
void put(Int tag, Int value);
void put_text(Int tag, std::string_view value);
void put_logical(Int tag, bool value);

/// A section of the job: its first line is written at once, its last one at the end of the scope.
class JobSection {
 public:
  explicit JobSection(Int tag);
  ~JobSection();
  JobSection(const JobSection&) = delete;
  JobSection& operator=(const JobSection&) = delete;

 private:
  Int tag_;
};

}  // namespace xmlio
