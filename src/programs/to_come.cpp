// Stands in for routines that are not built yet. Each one steps back as soon as a folder defines it; the file goes when
// the last of them is there.

#include "exchanger/cascade_exchanger.h"
#include "exchanger/finned_evaporator.h"
#include "exchanger/part_condensation.h"
#include "exchanger/separator_vessel.h"
#include "records/component_definitions.h"
#include "records/message_register.h"
#include "records/unit_run_flags.h"
#include "screw/limits_common.h"
#include "unit/remarks.h"
#include "unit/stage_equipment.h"

#define TO_COME __attribute__((weak))

namespace unit {

TO_COME void QH0482(char, Int, Status& status) {
  records::unit_run_flags.stage_pass_done = true;
  status = 0;
}

TO_COME void QH0227() {
  for (int s : {0, 1}) {
    if (records::component_definitions.compressor[s].family_code.blank()) continue;
    records::edit_free_texts(records::FreeTextOperation::add, records::message_slot::high_stage + s,
                             "NB: motor, oil separator and other equipment are not selected by this version");
  }
}

}  // namespace unit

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

namespace exchanger {

TO_COME void QH0192(CascadePlace, Status& status) {
  status = 1;
}
TO_COME void QH1872(records::TwoPhaseDuty&, Status& status) {
  status = 1;
}
TO_COME void QH1855(std::string_view, records::TwoPhaseDuty&, const records::ExchangerDefinitionRecord&,
                    Status& status) {
  status = 4;
}
TO_COME void QH0856(records::SinglePhaseDuty&, SurfaceSplit&, bool, SideVerdict (&)[2], Status& status) {
  status = 6;
}

}  // namespace exchanger
