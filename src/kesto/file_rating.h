#pragma once
#include <string>
#include <string_view>

// The package rating for a caller that speaks in files of one element a line, in US units.

namespace kesto {

struct FileAnswer {
  enum Kind {
    nothing,  // nothing was asked
    stop,     // the program is to end
    alive,    // `text` is the answer file
    rating,   // the same
    error,    // `text` is the error file
  } kind = nothing;
  std::string text = {};
};

/// Answers the text of an input file. Shows no box and makes no page.
FileAnswer answer_input_file(std::string_view input);

}  // namespace kesto
