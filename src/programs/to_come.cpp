// Stands in for routines that are not built yet. Each one steps back as soon as a folder defines it; the file goes when
// the last of them is there.

#include "records/message_register.h"
#include "screw/limits_common.h"

#define TO_COME __attribute__((weak))

namespace screw {

TO_COME OperatingPoint operating_point(const records::CompressorDefinition&, const records::StageRecord&,
                                       const records::StageCycleRecord&, Arrangement, bool) {
  return {};
}

/// Warning 18: no limits are known.
TO_COME LimitFindings check_limits(const OperatingPoint&) {
  records::set_message(records::message_slot::current, records::MessageKind::warning, 18);
  return {};
}

}  // namespace screw
