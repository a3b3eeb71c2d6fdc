#include "hxcore/runs/driver.h"

// The three exports, and all that the library keeps from call to call.

namespace {

ExternalData result;
hxcore::Profile profile;
bool was_called = false;

}  // namespace

int CalculateW4K(cDutyUI* ui) {
  was_called = true;
  hxcore::Workspace work{hxcore::DutyRelay(ui), result, profile};
  const int status = hxcore::RunChannelModel(work);
  if (status != hxcore::status::ok) hxcore::RelayErrorFile(work.relay);
  return status;
}

ExternalData* ResultsW4K() {
  return was_called ? &result : nullptr;
}

float* ProfileW4K(std::int16_t block, std::int16_t row) {
  using namespace hxcore;
  if (block < block::diagrams || block > block::side2 || row < 0 || row >= profile_rows) return nullptr;
  return (block == block::diagrams ? profile.diagrams : profile.side[block])[row];
}
