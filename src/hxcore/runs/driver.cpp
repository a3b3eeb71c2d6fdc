/*
 * Takes one question from cards to status: clears the workspace, adapts the cards, runs what the
 * mode asks for, then writes files and reports errors. The cards come by value, so the changes
 * made on the way stay within the call.
 */
#include "hxcore/runs/driver.h"

#include "hxcore/runs/outer_iterations.h"
#include "hxcore/runs/result_files.h"
#include "hxcore/runs/series.h"
#include "hxcore/runs/sizing.h"

namespace hxcore {
namespace {

// The relay is kept, for ReportErrors still needs it.
void clear(Workspace& work) {
  work.result = {};
  work.profile = {};
  work.errors = {};
}

bool compute(Cards& cards, Workspace& work) {
  GlobalCard& global = cards.global;
  const bool first_or_last = std::abs(global.dlport) == 1;
  // 1 turns the end correction on and -1 off; other values leave the card's own.
  if (first_or_last) global.params.end_correction = global.dlport > 0 ? 1 : 0;
  // From here on channel counts are those of all modules: 20 in each of 2 become 40.
  for (SideCard& side : global.side) side.Nch *= global.Modules;
  const bool searches_margin = global.Margin < -99;
  // A margin of -110 asks for a search with 110.
  if (searches_margin) global.Margin = -global.Margin;

  ChannelCalculation calculation(cards, work);
  Sizing sizing(cards, calculation, work);
  const auto run_mode = [&] {
    switch (global.mode) {
      case Mode::performance:
        return find_performance(cards, calculation, work, first_or_last);
      case Mode::sizing:
        return sizing.search();
      case Mode::mapping:
        return run_mapping(cards, calculation, work);
      case Mode::correlation_test:
        return run_correlation_test(cards, calculation, work);
      case Mode::simulation:
        return run_simulation(cards, calculation, work);
      default:
        return calculation.RunCalculation();
    }
  };
  if (searches_margin) return AreaMarginStep(cards, work, run_mode);
  return run_mode();
}

}  // namespace

int RunChannelModel(const CardTexts& texts, Workspace& work, ResultFiles files) {
  work.errors = {};
  if (auto cards = ReadCards(texts, work.errors)) return RunChannelModel(std::move(*cards), work, files);
  // The other overload, which would clear these, is not reached.
  work.result = {};
  work.profile = {};
  return ReportErrors(work.errors, work.relay);
}

int RunChannelModel(Cards cards, Workspace& work, ResultFiles files) {
  clear(work);
  const bool succeeded = compute(cards, work);
  if (files == ResultFiles::on && succeeded) write_result_files(cards, work);
  if (files == ResultFiles::on) WriteErrorFile(work.errors);
  return ReportErrors(work.errors, work.relay);
}

}  // namespace hxcore
