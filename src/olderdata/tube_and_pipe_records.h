#pragma once
#include <vector>

#include "base/types.h"
#include "olderdata/geometry_slot.h"

// Finds a tube plate or a tube in the files of one level, or lists what there is. Keys may hold "?" for any character.

namespace olderdata {

namespace plate_status {
constexpr Status type_list = 1, no_file = 2, damaged = 3, designation_list = 4, no_such_level = 5, other_record = 9;
}
namespace pipe_status {
constexpr Status key_list = 1, unreadable = 2, damaged = 3, no_such_level = 5, no_file = 6, other_record = 9;
}

/// Level 0 or 2 to 9. With `other_record` the list holds the type and the designation of the plate that was read.
Status read_tube_plate(Int level, const Text<4>& type, const Text<6>& designation, std::vector<Text<10>>& list,
                       TubePlate& plate);
constexpr auto QH0999 = read_tube_plate;

/// Level 0 or 2 to 9. With `other_record` the list holds the key of the tube that was read.
Status read_pipe(Int level, const Text<10>& key, std::vector<Text<10>>& list, exchanger::PipeFileRecord& pipe);
constexpr auto QH0940 = read_pipe;

/// A tube of the oldest level; what its record lacks gets the usual values of its time. Status 1: the file has no such
/// number, 2: it cannot be read.
Status read_oldest_pipe(Int number, exchanger::PipeFileRecord& pipe);
constexpr auto QH0003 = read_oldest_pipe;

/// From the first level that has them; false when none has.
bool find_tube_plate(const Text<4>& type, const Text<6>& designation, TubePlate& plate);
bool find_pipe(const Text<10>& key, exchanger::PipeFileRecord& pipe);

}  // namespace olderdata
