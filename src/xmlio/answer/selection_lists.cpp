/*
 * Turns the fixed-column text lists of a selection into sections of the answer. Each of the three
 * entry functions takes the result count from `records::unit_order_link`, opens one `ListFile`,
 * and moves it line by line; the writers then cut their columns out of the line that is current.
 * What the list doesn't hold, such as the requested capacity or the medium, comes from the request
 * records, so these must still belong to the same selection. When there is no result, the list is
 * searched for error lines instead. A list that ends too early gives status 1, and the sections
 * written until then stay in the target.
 */
#include "xmlio/answer/selection_lists.h"

#include <string>
#include <vector>

#include "base/field_reader.h"
#include "base/text.h"
#include "platform/channels.h"
#include "records/job_request.h"
#include "records/medium_codes.h"
#include "records/selection_files.h"
#include "records/unit_order_link.h"
#include "xmlio/answer/answer_section.h"

namespace xmlio {
namespace {

using elements::write_integer;
using elements::write_real;
using elements::write_text;

// Every `ListFile` uses this one channel, so two must not live at the same time: the first to die
// would close it for the other.
constexpr Int list_channel = 92;
constexpr Int widest_line = 300;

/// A list file that is open as long as this lives.
class ListFile {
 public:
  explicit ListFile(std::string_view name)
      : status_(platform::open_channel(list_channel, name, platform::Opening::read_only)) {}
  // An open that failed leaves nothing to close.
  ~ListFile() {
    if (status_ == 0) platform::close_channel(list_channel);
  }
  // A copy would close the channel a second time, perhaps while the original still reads from it.
  ListFile(const ListFile&) = delete;
  ListFile& operator=(const ListFile&) = delete;

  bool is_open() const { return status_ == 0; }
  // False for a file that did not open as well as for one that has no further line, so callers
  // need no separate test before reading.
  bool next() { return is_open() && platform::read_line(list_channel, line_, widest_line) == 0; }
  // Doesn't look at the status: the caller has to ask `is_open` first.
  void rewind() { platform::rewind_channel(list_channel); }

  const std::string& line() const { return line_; }
  /// Columns `first` to `last`, from 1. A field that can't be read counts as 0.
  std::string text(std::size_t first, std::size_t last) const {
    // `text(2, 5)` takes four characters from index 1. On a line that is too short, `substr` stops
    // at its end or the field starts empty, and `resize` fills up with blanks, so the width is
    // always the one asked for. `first` must be at least 1.
    std::string field = first <= line_.size() ? line_.substr(first - 1, last - first + 1) : "";
    field.resize(last - first + 1, ' ');
    return field;
  }
  Int integer(std::size_t first, std::size_t last) const {
    return base::read_fixed_field<Int>(text(first, last)).value_or(0);
  }
  Real real(std::size_t first, std::size_t last, int implied_decimals = 0) const {
    return base::read_fixed_field<Real>(text(first, last), implied_decimals).value_or(0);
  }

 private:
  Status status_;
  std::string line_;
};

constexpr std::size_t most_errors = 10;

/// The error lines of the list; behind the tenth each one takes the place of the last.
std::vector<std::string> read_errors(ListFile& list) {
  std::vector<std::string> errors;
  while (list.next()) {
    if (list.line().find("ERROR") == std::string::npos) continue;
    // Of twelve error lines the first nine and the twelfth remain.
    if (errors.size() == most_errors) errors.pop_back();
    errors.push_back(list.line());
  }
  return errors;
}

/// A selection without a result, and what its list says about that.
void write_none_found(ElementTarget target, const std::vector<std::string>& errors) {
  write_text(target, "error_none_found", "no components selected for current input");
  for (const std::string& error : errors) write_text(target, "ERROR", error);
}

void write_compressor(ElementTarget target, const ListFile& list) {
  // The list states the share of the requested capacity, not the capacity itself: 50 % of a
  // requested 400 is written as 200.
  const Real percent = list.real(24, 28);
  const AnswerSection section(target, "selected_compressor");
  write_text(target, "name", list.text(2, 5));
  // Column 12 is left out; blanks inside columns 7 to 11 stay, so the last letter keeps its place.
  write_text(target, "type", list.text(7, 11) + list.text(13, 13));
  write_integer(target, "number", list.integer(15, 16));
  write_reals(target, {{"speed", list.real(18, 22)},
                       {"capacity_kW", percent / 100 * records::job_request.capacity},
                       {"capacity_%", percent},
                       {"coefficient_of_performance", list.real(30, 33)}});
}

// --- Chillers ---

/// One water circuit: its refrigerant's side, and the secondary medium with the values from column `first` on.
void write_circuit(ElementTarget target, const ListFile& list, bool evaporator, std::size_t first) {
  const auto& request = records::unit_order_link.chiller_request;
  // Side 0 of the request belongs to the evaporator, side 1 to the condenser.
  const auto& medium = request.side[evaporator ? 0 : 1];
  const AnswerSection section(target, evaporator ? "evaporator" : "condenser");
  {
    // The inner scope closes this side before the other one opens; without it the second side
    // would be nested in the first. The refrigerant is the cold side of an evaporator and the hot
    // side of a condenser.
    const AnswerSection side(target, evaporator ? "cold_side" : "hot_side");
    write_text(target, "refrigerant", refrigerant_text(request.refrigerant_name));
  }
  const AnswerSection side(target, evaporator ? "hot_side" : "cold_side");
  write_text(target, "refrigerant", medium.name);
  write_integer(target, "refrigerant_number", medium.medium);
  if (medium.medium != records::medium::water) {  // water needs no mixture
    write_reals(target, {{"refrigerant_volume_percentage", medium.concentration},
                         {"refrigerant_freezing_temp.", medium.freezing_temperature}});
  }
  // Three fields of ten columns each: from 42 on they are 42-51, 52-61 and 62-71, from 72 on they
  // end at 101.
  write_reals(target, {{"inlet_temperature", list.real(first, first + 9, 1)},
                       {"outlet_temperature", list.real(first + 10, first + 19, 1)},
                       {"volume_flow", list.real(first + 20, first + 29, 6)}});
}

void write_chiller(ElementTarget target, const ListFile& list, const std::vector<std::string>& errors) {
  const Real capacity = list.real(32, 41, 1);
  const AnswerSection section(target, "selected_chiller");
  write_text(target, "name", list.text(2, 17));
  // An unreadable or blank capacity was read as 0 and ends here too. The section then holds the
  // name and the errors of the whole list, or a general text when the list has none, so that it
  // never lacks a reason.
  if (!(capacity > 0)) {
    for (const std::string& error : errors) write_text(target, "ERROR", error);
    if (errors.empty()) write_text(target, "ERROR", "COMPUTATION ERROR");
    return;
  }
  write_integer(target, "number", list.integer(18, 21));
  write_reals(target, {{"capacity_kW", capacity}, {"capacity_%", list.real(22, 31, 1)}});
  write_circuit(target, list, true, 42);
  write_circuit(target, list, false, 72);
}

void write_exchanger(ElementTarget target, const ListFile& list, bool evaporator) {
  // Capacity, inlet and outlet temperature are taken from the request of the same side; the list
  // adds what the selection found.
  const auto& request =
      records::unit_order_link.exchanger_request[evaporator ? records::evaporator_side : records::condenser_side];
  const AnswerSection section(target, evaporator ? "selected_evaporator" : "selected_condenser");
  std::string type = list.text(7, 13);
  base::shorten_blanks(type, 7);
  write_text(target, "name", list.text(2, 5));
  write_text(target, "type", type.substr(0, 6));
  write_integer(target, "number", list.integer(15, 16));
  write_reals(target, {{"capacity", request.capacity},
                       {evaporator ? "evaporating_temperature" : "condensing_temperature", list.real(18, 22)}});
  write_reals(target, evaporator ? "hot_side" : "cold_side",
              {{"inlet_temperature", request.inlet_temperature},
               {"outlet_temperature", request.outlet_temperature},
               {"volume_flow", list.real(95, 106, 8)},
               {"pressure_drop", list.real(24, 28)}});
  const std::string comment = list.text(30, 93);
  if (!without_padding(comment).empty()) write_text(target, "comment", comment);
}

}  // namespace

Status write_selected_compressors(ElementTarget target) {
  ListFile list(records::selection_files.compressor_list);
  // The heading is read before the count is looked at, so a missing list gives status 1 even for a
  // selection without a result.
  if (!list.next()) return 1;  // the heading
  const Int count = records::unit_order_link.compressor_request.line_count;
  // The loop below doesn't run in this case, and the status is 0.
  if (count <= 0) write_none_found(target, read_errors(list));
  for (Int i = 0; i < count; ++i) {
    if (!list.next()) return 1;
    write_compressor(target, list);
  }
  return 0;
}

Status write_selected_chillers(ElementTarget target) {
  const Int count = records::unit_order_link.chiller_request.result_count;
  ListFile list(records::selection_files.chiller_answer_list);
  std::vector<std::string> errors = read_errors(list);
  for (std::string& error : errors) error = error.substr(0, 64);  // behind that stands the chiller
  // The count includes the error lines: when it is no larger than their number, no chiller is left
  // to write. A missing list with a count of 0 is answered here as well.
  if (count <= Int(errors.size())) {
    write_none_found(target, errors);
    return 0;
  }
  if (!list.is_open()) return 1;
  // `read_errors` has run to the end of the file, so the lines have to be read again from the
  // start.
  list.rewind();
  // Starting at the number of errors shortens the loop: a count of 5 with 2 errors reads 3 lines.
  for (Int i = Int(errors.size()); i < count; ++i) {
    if (!list.next()) return 1;
    write_chiller(target, list, errors);
  }
  return 0;
}

Status write_selected_exchangers(ElementTarget target, ExchangerKind kind) {
  // Tested before anything is opened or written, so a wrong kind leaves the target unchanged.
  if (kind != ExchangerKind::evaporator && kind != ExchangerKind::condenser) return 1;
  const Int count = records::unit_order_link.exchanger_result_count;
  ListFile list(records::selection_files.exchanger_list);
  if (count <= 0) {
    write_none_found(target, read_errors(list));
    return 0;
  }
  if (!list.next()) return 1;  // the heading
  for (Int i = 0; i < count; ++i) {
    if (!list.next()) return 1;
    write_exchanger(target, list, kind == ExchangerKind::evaporator);
  }
  return 0;
}

}  // namespace xmlio
