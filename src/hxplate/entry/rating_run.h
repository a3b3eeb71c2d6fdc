#pragma once
#include <string>
#include <string_view>

namespace hxplate {

/// One rating in the current folder, from HXRATE.INP to HXRATE.OUT, and on request PROFILE.OUT and DETAILS.OUT.
/// The report alone tells the outcome: result lines, or texts that begin with "ERROR : ". Nothing is kept for the next
/// call, nothing is thrown, and no file stays open. Calls must not overlap.
void HxrateRun(std::string_view data_folder);

/// The same with the data folder of the registry, else of QRCDATA, else the standard one.
void HxrateRun();

}  // namespace hxplate
