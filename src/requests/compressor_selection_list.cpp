/*
 * Builds the queue of compressors to try and writes the two text files that report on them. The
 * model decoder is asked first for the families, then for the models of each family, then for each
 * model itself, which is spread into one candidate per drive and economizer choice. The list
 * object opens both files when it is built, takes lines while the ratings run and closes them at
 * the end. Only lines for fitting compressors raise the line count in the shared request.
 */
#include "requests/compressor_selection_list.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/trim.h"
#include "models/decoder.h"
#include "models/model_code.h"
#include "models/type_codes.h"
#include "platform/channels.h"
#include "records/selection_files.h"
#include "records/unit_order_link.h"
#include "requests/selection_list.h"

namespace requests {

namespace {

namespace drive = records::drive;
using records::CompressorKind;
using records::DriveClass;
using records::Stage;

// The channel numbers are fixed, so two list objects alive at once would share them; keep to one
// at a time.
constexpr Int list_channel = 71, detail_channel = 72;

/// Models and families that a list request answers with, blank entries left out.
std::vector<std::string> decoded_list(models::CompressorQuery query) {
  // The query is passed by value, so the decoder fills a copy and the caller's stays as it was.
  std::vector<std::string> list;
  models::decode_compressor(query);
  for (const auto& entry : query.list) {
    if (!entry.blank()) list.push_back(entry.str());
  }
  return list;
}

models::CompressorQuery query_for(const CandidateFilter& filter) {
  models::CompressorQuery query;
  query.refrigerant = filter.refrigerant;
  query.stage = filter.stage;
  return query;
}

/// The drives on which a model of this class is offered; a blank one is the only drive that it has.
std::vector<std::string_view> drives_of(DriveClass drive_class, bool variable_speed) {
  using enum records::DriveClass;
  std::vector<std::string_view> drives;
  switch (drive_class) {
    case male_or_female:
    case any:
    case any_newer:
      drives = {drive::male, drive::female};
      break;
    case female:
      drives = {drive::female};
      break;
    case male:
      drives = {drive::male};
      break;
    // Has no drive of fixed speed. Without `variable_speed` the list stays empty, and the model
    // yields no candidate.
    case converter_only:
      break;
    default:
      drives = {""};
  }
  // A `male_or_female` model that allows a converter ends with three drives. `own_motor` keeps its
  // single blank one whatever allows_converter() answers.
  if (variable_speed && allows_converter(drive_class) && drive_class != own_motor) drives.push_back(drive::converter);
  return drives;
}

/// All drives of one model, each also with an economizer when the machine has a port for it.
void add_variants(const CandidateFilter& filter, Candidate model, std::vector<Candidate>& candidates) {
  auto query = query_for(filter);
  query.family_code = model.family_code;
  query.model_number = model.model_number;
  query.size_letter = model.size_letter;
  query.fixed_volume_ratio = 999;
  const Status status = models::decode_compressor(query);
  if (status == models::decoded::refused || status == models::decoded::not_found) return;
  model.kind = models::compressor_kind(query.type_code);
  // Whatever is neither a piston nor a compound piston machine counts as a screw here.
  const bool wanted = model.kind == CompressorKind::piston            ? filter.single_reciprocating
                      : model.kind == CompressorKind::compound_piston ? filter.two_stage_reciprocating
                                                                      : filter.screw;
  if (!wanted) return;

  // The marks are read from a complete model code, so one is put together first, with the drive
  // left blank.
  const auto marks = models::model_marks(
      models::model_code({}, query.type_code, model.model_number, model.size_letter, "", "0", filter.refrigerant_code));
  model.drive_class = marks.drive_class;
  const bool has_port = marks.is_screw() && marks.has_economizer_port();
  for (std::string_view letter : drives_of(model.drive_class, filter.variable_speed)) {
    model.drive_letter = letter;
    // The smallest booster has a drive of its own.
    if (model.drive_class == DriveClass::male && model.model_number == "355")
      model.drive_letter = filter.stage == Stage::low ? "B" : "H";
    // A screw with a port and two drives gives four candidates, one without a port two. The plain
    // variant comes first.
    for (bool economizer : {false, true}) {
      if (economizer && !has_port) continue;
      model.economizer = economizer;
      candidates.push_back(model);
    }
  }
}

/// The size letter and drive as the list shows them: a model with one drive only shows none.
Text<1> shown_drive(const Candidate& candidate) {
  // A male-drive 355 keeps its B or H in the candidate, but the list shows a blank for it.
  const bool only_drive = candidate.drive_class == DriveClass::four_pole || candidate.drive_class == DriveClass::male;
  return only_drive ? Text<1>() : candidate.drive_letter;
}

}  // namespace

std::vector<Candidate> list_candidates(const CandidateFilter& filter) {
  std::vector<Candidate> candidates;
  for (const auto& family : decoded_list(query_for(filter))) {
    if (family == "OLD" || family == "MULT") continue;
    auto query = query_for(filter);
    query.family_code = family;
    query.model_number = "ALL";
    for (const auto& entry : decoded_list(query)) {
      // Characters 1 to 3 are the number and character 5 the size letter; character 4 is passed
      // over. "123 X" gives 123 and X.
      const Text<6> model = entry;
      Candidate candidate;
      candidate.family_code = family;
      candidate.model_number = model.characters(1, 3);
      candidate.size_letter = model.characters(5, 5);
      add_variants(filter, candidate, candidates);
    }
  }
  // The sort is stable, so within one kind the decoder's order of families and models remains.
  std::ranges::stable_sort(candidates, {}, &Candidate::kind);
  return candidates;
}

SelectionLists::SelectionLists() {
  records::unit_order_link.compressor_request.line_count = 0;
  const bool listed = open_list(list_channel, records::selection_files.compressor_list,
                                " Name                        No. RPM  Cap.(%) COP    remark (truncated)");
  // The detail file is opened before `listed` is tested, so it exists even if the first one
  // failed. A failure shows only later, when close() answers false.
  is_open_ = open_list(detail_channel, records::selection_files.compressor_details,
                       " Name          capacity  RPM    cv0285 kom1  kom2 ") &&
             listed;
}

// Serves the ways out that don't call close(), such as a stop by the user or a failed line.
SelectionLists::~SelectionLists() {
  close();
}

bool SelectionLists::close() {
  // Both channels are closed before the results are combined; a short-circuit would leave the
  // second one open.
  const bool listed = platform::close_channel(list_channel) == 0;
  return platform::close_channel(detail_channel) == 0 && listed && is_open_;
}

bool SelectionLists::add(const SelectionLine& line) {
  const auto& c = line.candidate;
  // In Fortran's F6.0, 1450 reads " 1450."; without the leading blank it fills the five places of
  // A5.
  const std::string speed(base::without_leading(base::format_value(line.speed, "F6.0")));
  const auto text = base::format_line(
      "(1X,A4,A1,A3,A1,A1,A1,A1,A1,I2,A1,A5,A1,F5.1,A1,F4.1,A1,A64)",
      {c.family_code, "\t", c.model_number, c.size_letter, shown_drive(c), "\t", c.economizer ? "E" : " ", "\t",
       line.number, "\t", Text<5>(speed), "\t", line.capacity_percentage, "\t", line.cop, "\t", Text<64>(line.remark)});
  auto& count = records::unit_order_link.compressor_request.line_count;
  // The closing line names how many lines were written before the failure. The caller ends the
  // selection on false.
  if (platform::write_line(list_channel, text) != 0) {
    platform::write_line(list_channel, "write error - line:" + std::to_string(count));
    return false;
  }
  ++count;
  return true;
}

// Not counted, so a list that holds nothing but reasons has a line count of 0.
void SelectionLists::add_text(std::string_view text) {
  platform::write_line(list_channel, " " + std::string(text));
}

void SelectionLists::add_detail(const Candidate& c, Real capacity, Real speed, Status status, Int remark) {
  // Number, blank, size, drive and economizer mark make 3 + 1 + 1 + 1 + 1 = 7 characters, the
  // width of A7. The padding keeps blank letters in their place.
  const std::string name = std::string(c.model_number.padded()) + " " + std::string(c.size_letter.padded()) +
                           std::string(c.drive_letter.padded()) + (c.economizer ? "E" : " ");
  platform::write_line(detail_channel, base::format_line("(1X,A4,1X,A7,2X,F8.1,2X,F6.0,2X,I3,2X,I3,2X,I3)",
                                                         {c.family_code, name, capacity, speed, status, remark, 0}));
}

}  // namespace requests
