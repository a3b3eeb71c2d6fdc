#pragma once
#include <optional>
#include <span>
#include <string>
#include <utility>

#include "reffluid/common/fluid_state.h"

// Fluid files and the mixture file: how they are found and read, and how their sections reach the models.

namespace reffluid {

/// The whole text of the file of this name, or nothing when there is none. Programs put their own search here; the
/// default opens the name as it stands.
using FluidFileOpener = std::optional<std::string> (*)(const std::string& name);
extern FluidFileOpener open_fluid_file;

/// An open fluid or mixture file. Each read starts on a new line and drops what follows the last value on its line.
/// After a read beyond the end, or of something that is no number, `failed` stays true until it is asked for.
class FluidFile {
 public:
  FluidFile() = default;  // no file: the data compiled into the program are meant
  explicit FluidFile(std::string whole_text);

  /// The number that messages show: 12, or 0 for compiled-in data.
  int unit() const { return unit_; }
  /// False at the end of the file.
  bool read_line(std::string_view& line);
  /// The first N characters of the next line.
  template <int N>
  Text<N> read_text() {
    std::string_view line;
    if (!read_line(line)) failed_ = true;
    return Text<N>(line);
  }
  /// One list of numbers: `file.read(terms)`, `file.read(row.c, row.t, row.l)`. It runs on over further lines when its
  /// first line is short of values.
  template <class... Numbers>
  void read(Numbers&... numbers) {
    begin_list();
    (read_next(numbers), ...);
  }
  void read_all(std::span<double> numbers) {
    begin_list();
    for (double& number : numbers) read_next(number);
  }
  /// Lower and upper temperature, upper pressure and density, one on each line: the head of nearly every section.
  void read_limits(Limits& limits);
  void rewind() { next_ = 0; }
  /// Whether a read went wrong since the last question.
  bool failed() { return std::exchange(failed_, false); }

 private:
  void begin_list();
  template <class Number>
  void read_next(Number& number);

  int unit_ = 0;
  std::string text_;
  std::size_t next_ = 0;
  std::string list_;  // what the running list has left of its line
  bool failed_ = false;
};

/// The set-up routine of a model: reads the section at whose first record `file` stands into the records of `slot`.
/// Routines without compiled-in data answer error 101 when `file.unit()` is below 1. Counts that the store can't hold
/// and records that can't be read are refused with an error number, and the slot's model code becomes "NUL".
using SectionSetUp = void(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report);

/// The reference fluid that a corresponding-states section names. `set_up_ecs_equation` leaves `eta_model` and
/// `tcx_model` alone.
struct ReferenceFluid {
  std::string fluid_file;
  ModelCode eos_model, eta_model, tcx_model;
};
/// As above, for `set_up_ecs_equation` and `set_up_ecs_transport`.
using ReferenceSectionSetUp = void(FluidFile& file, int slot, const CasNumber& cas_no, ReferenceFluid& reference,
                                   ErrorReport& report);

/// "[SETVS1 error 101] illegal file specified; nread =    0; CAS no. = …": the answer to `file.unit()` below 1.
void refuse_compiled_data(std::string_view routine, const FluidFile& file, const CasNumber& cas_no,
                          ErrorReport& report);
/// "[SETVS1 error 101] section is damaged or holds more terms than the model": bad counts, unreadable records.
void refuse_section(std::string_view routine, Int number, ErrorReport& report);

}  // namespace reffluid
