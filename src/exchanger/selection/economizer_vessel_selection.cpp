/*
 * Rates separator vessels one after another for an economizer position, using the candidate
 * handling of CandidateSelection. select_economizer_vessel passes the request and the stored
 * selection to run_selection; rate() then completes the position's duty record, has the vessel
 * checked and turns the status or the messages into a verdict. Duty, stage data and message
 * register are shared records, so values left there are seen by later code too.
 */
#include "exchanger/selection/economizer_vessel_selection.h"

#include "base/formatter.h"
#include "exchanger/vessels/separator_vessel.h"
#include "records/messages.h"
#include "records/stage_data.h"

namespace exchanger {

namespace {

using records::Stage;

namespace unknown = records::unknown;
namespace message = records::message;

struct VesselRequest {
  Position position;
  const ModelPatterns& patterns;
};

class VesselSelection final : public CandidateSelection {
 public:
  explicit VesselSelection(const VesselRequest& request)
      : CandidateSelection(request.position,
                           request.position == Position::low_economizer
                               ? records::message_slot::low_stage_economizer_rating
                               : records::message_slot::high_stage_economizer_rating,
                           false, request.patterns),
        duty_(*row().two_phase_duty) {}

  bool is_for(const VesselRequest& request) const { return request.position == position_; }

 private:
  void rate() override {
    const Stage stage = stage_of(position_);
    duty_.outlet_temperature = records::stage_data.stage[stage].economizer_temperature;
    duty_.flow = 0;
    // One quantity stays open for the check: a capacity of 0 makes it the capacity, while a given
    // one, say 50, leaves the flow that was just set to 0.
    duty_.rating_unknown = duty_.capacity == 0 ? unknown::capacity : unknown::flow;

    Int& message_slot = records::message_register.current_message_slot;
    const Int slot_before = message_slot;
    // The register is shared, so it points to this selection's rating slot only during the check
    // and is put back for the code that runs later.
    message_slot = rating_slot_;
    Status status = 0;
    check_separator_vessel(entry().type_code, duty_, records::exchanger_results.definition[result_index(position_)],
                           status);
    message_slot = slot_before;

    if (status != 0)
      reject(base::format_line("('computation error - cv1855 = ',I3.3)", {status}));
    else
      judge_messages({message::evaporator::low_reynolds_in_shell, message::evaporator::low_reynolds_in_tubes});
  }

  std::string praise(bool first) const override {
    if (first) return "chosen ! ";
    // With an outlet of 5 °C and saturation at 2 °C the user reads an approach of 3.0 K.
    return base::format_line("('may be used - approx. approach =',F5.1,' K')",
                             {duty_.outlet_temperature - duty_.saturation_temperature});
  }

  records::TwoPhaseDuty& duty_;
};

/// A resumable run rates one candidate a call, so the selection outlives the calls.
std::optional<VesselSelection> selection;

}  // namespace

void select_economizer_vessel(Position position, const ModelPatterns& patterns, Status& status) {
  status = run_selection(selection, VesselRequest{position, patterns});
}

void forget_vessel_selection() {
  selection.reset();
}

}  // namespace exchanger
