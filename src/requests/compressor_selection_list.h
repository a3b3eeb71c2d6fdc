#pragma once
#include <string_view>
#include <vector>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"

// The compressors that a selection tries, and the files that list them.

namespace requests {

/// One compressor on one kind of drive.
struct Candidate {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> size_letter;
  Text<1> drive_letter;
  bool economizer = false;
  records::DriveClass drive_class = records::DriveClass::plain;
  records::CompressorKind kind = records::CompressorKind::piston;
};

/// What the job allows.
struct CandidateFilter {
  bool single_reciprocating = false, two_stage_reciprocating = false, screw = false, variable_speed = false;
  records::Stage stage = records::Stage::high;
  Text<4> refrigerant;  // without its "R"
  Int refrigerant_code = 0;
};

/// All compressors that are offered for the refrigerant: reciprocating ones first, by family and model.
std::vector<Candidate> list_candidates(const CandidateFilter& filter);

/// A rated candidate as the answer lists it.
struct SelectionLine {
  const Candidate& candidate;
  Int number = 1;
  Real speed = 0;  // rpm
  Real capacity_percentage = 0;
  Real cop = 0;
  std::string_view remark = "";
};

/// The list of the compressors that fit, and that of all that were tried. Both stand in the work folder.
class SelectionLists {
 public:
  SelectionLists();
  ~SelectionLists();
  SelectionLists(const SelectionLists&) = delete;
  SelectionLists& operator=(const SelectionLists&) = delete;

  /// Writes out what still waits in memory. False when a line of either list is lost.
  bool close();
  /// False when a line could not be written; the list then ends with a line that says so.
  bool add(const SelectionLine& line);
  void add_text(std::string_view text);
  /// Notes what became of a candidate at one speed (rpm).
  void add_detail(const Candidate& candidate, Real capacity, Real speed, Status status, Int remark);

 private:
  bool is_open_ = false;
};

}  // namespace requests
