#pragma once
#include <array>

#include "base/types.h"

// One project as a record of a project file: the images of the shared records that make up a plant, one behind the
// other.

namespace project {

constexpr Int record_length = 40000;       // bytes
constexpr Int used_record_length = 37962;  // what must be there; other programs write the last record shorter

using ProjectImage = std::array<char, record_length>;

enum class RecordForm : Int {
  current = 1,
  older = 2,  // without the order data; what an older record lacks stays as it is in the project
};

/// The project of the shared records.
ProjectImage pack_project();
/// Puts a project back into the shared records.
void unpack_project(const ProjectImage& image, RecordForm form);

/// Reads record `number` of the file on `channel` into the shared records. 1: it can't be read, and nothing changes.
Status read_project_record(RecordForm form, Int channel, Int number);
constexpr auto QH0805 = read_project_record;

/// Writes the shared records as record `number`. 1: it can't be written.
Status write_project_record(Int channel, Int number);
constexpr auto QH0806 = write_project_record;

/// Clears the damaged definition codes of the shared records together with their numbers. False: there were some.
bool repair_project_codes();
constexpr auto QH0847 = repair_project_codes;

/// Puts values of a loaded project that no computation can use back into their range.
void correct_project_values();

/// The order data of a project that was saved before there were any.
void set_order_defaults();

}  // namespace project
