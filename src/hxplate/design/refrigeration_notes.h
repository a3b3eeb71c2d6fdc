#pragma once
#include <string>

#include "hxplate/zones/runner.h"

namespace hxplate {

/// The notes of one design, each behind a line break.
struct Notes {
  std::string text;

  void add(const std::string& note) { text += "\r\n" + note; }
  void add_if(bool holds, const std::string& note) {
    if (holds) add(note);
  }
};

/// The rules of good practice for evaporators and condensers. Stores the result's refrigerant correction.
void note_refrigeration_rules(V7Runner& runner, Notes& notes);

}  // namespace hxplate
