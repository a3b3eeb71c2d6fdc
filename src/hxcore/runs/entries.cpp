/*
 * Runs the channel model for a caller and keeps the last cards, status, result and profile between
 * calls. Both calculating entries go through `answer`, which remembers the question after the run.
 * The two readers hand out pointers into the kept storage, so a later run changes what they point
 * at.
 */
#include "hxcore/runs/driver.h"

// The three exports, and all that the library keeps from call to call.

namespace {

ExternalData result;
hxcore::Profile profile;
struct Question {
  hxcore::CardTexts cards;
  int status;
};
std::optional<Question> last_question;

int answer(hxcore::CardTexts cards, hxcore::Workspace& work) {
  const int status = hxcore::RunChannelModel(cards, work);
  last_question = {std::move(cards), status};
  return status;
}

}  // namespace

int hxcore::calculate(CardTexts cards, cDutyUI* ui) {
  // An aborted run is computed again for the same cards. After another status, a failure included,
  // the kept result is still theirs.
  const bool is_known = last_question && last_question->status != status::aborted && last_question->cards == cards;
  if (is_known) return last_question->status;
  Workspace work{DutyRelay(ui), result, profile};
  return answer(std::move(cards), work);
}

int CalculateW4K(cDutyUI* ui) {
  hxcore::Workspace work{hxcore::DutyRelay(ui), result, profile};
  const int status = answer(hxcore::read_card_texts(), work);
  if (status != hxcore::status::ok) hxcore::RelayErrorFile(work.relay);
  return status;
}

ExternalData* ResultsW4K() {
  return last_question ? &result : nullptr;
}

float* ProfileW4K(std::int16_t block, std::int16_t row) {
  using namespace hxcore;
  if (block < block::diagrams || block > block::side2 || row < 0 || row >= profile_rows) return nullptr;
  return (block == block::diagrams ? profile.diagrams : profile.side[block])[row];
}
