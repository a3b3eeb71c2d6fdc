/*
 * Turns the text of a fluid file into numbers: read_line cuts out lines, begin_list copies one
 * into list_, and read_next takes values off it. Errors are only remembered in failed_, so a
 * caller can read a whole section and ask once at the end. The two refuse functions word the error
 * reports.
 */
#include "reffluid/common/fluid_file.h"

#include <iterator>

#include "base/field_reader.h"
#include "base/whole_file.h"
#include "reffluid/common/message_text.h"

namespace reffluid {

FluidFileOpener open_fluid_file = base::read_whole_file;

FluidFile::FluidFile(std::string whole_text) : unit_(12), text_(std::move(whole_text)) {}

bool FluidFile::read_line(std::string_view& line) {
  if (next_ >= text_.size()) return false;
  const std::size_t end = std::min(text_.find('\n', next_), text_.size());
  line = std::string_view(text_).substr(next_, end - next_);
  // Steps over the line break; after a last line without one this is size + 1, hence the >= above.
  next_ = end + 1;
  if (line.ends_with('\r')) line.remove_suffix(1);
  return true;
}

void FluidFile::begin_list() {
  std::string_view line;
  if (!read_line(line)) failed_ = true;
  list_ = line;
}

// A blank rest of the list makes it fetch further lines; at the end of the text failed_ breaks the
// loop.
template <class Number>
void FluidFile::read_next(Number& number) {
  while (!failed_ && list_.find_first_not_of(" \t") == std::string::npos) begin_list();
  const std::optional<Number> value = base::take_free_value<Number>(list_);
  if (value && !failed_) {
    number = *value;
  } else {
    // The number keeps its old value, as do those read after it until failed() is asked.
    failed_ = true;
  }
}
template void FluidFile::read_next(double&);
template void FluidFile::read_next(Int&);

void FluidFile::read_limits(Limits& limits) {
  read(limits.t_min);
  read(limits.t_max);
  read(limits.p_max);
  read(limits.d_max);
}

void refuse_compiled_data(std::string_view routine, const FluidFile& file, const CasNumber& cas_no,
                          ErrorReport& report) {
  report.set(101, join({"[", routine, " error 101] illegal file specified; nread = ", whole(file.unit(), 4),
                        "; CAS no. = ", cas_no.padded()}));
}

void refuse_section(std::string_view routine, Int number, ErrorReport& report) {
  report.set(number, join({"[", routine, " error ", std::to_string(number),
                           "] section is damaged or holds more terms than the model"}));
}

}  // namespace reffluid
