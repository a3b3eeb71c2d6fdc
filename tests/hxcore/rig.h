#pragma once
#include <filesystem>

#include "hxcore/runs/driver.h"
#include "tests/file_texts.h"
#include "tests/hxcore/recording_host.h"

// Three duties on cards, and the means to run them and their variations.

namespace hxcore {

/// 200 kW: glycol -2 to -6 °C in 41 channels, ammonia at -10 °C to a quality of 0.5 in 40.
inline constexpr const char* flooded_evaporator = "flooded-ammonia-evaporator";
/// 494 kW: ammonia from 90 °C to liquid at 35 °C in 25 channels, water 25 to 31 °C in 26.
inline constexpr const char* condenser = "ammonia-condenser-with-desuperheating";
/// 60 kW: water 12 to 7 °C in 41 channels, R134a at 2 °C with 5 K of superheat in 40.
inline constexpr const char* dry_evaporator = "dry-expansion-r134a-evaporator";

/// Copies the duty's files into the current folder.
inline void lay_out(const char* duty) {
  namespace fs = std::filesystem;
  fs::copy(fs::path(SOURCE_FOLDER "/tests/hxcore/cards") / duty, ".",
           fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

inline Cards cards_of(const char* duty) {
  lay_out(duty);
  ErrorTable errors;
  return ReadCards(read_card_texts(), errors).value();
}

struct Rig {
  RecordingHost host;
  ExternalData result;
  Profile profile;

  int run(const Cards& cards, ResultFiles files = ResultFiles::off) {
    host.text.clear();
    host.abort_queries = 0;
    Workspace work{DutyRelay(&host), result, profile};
    return RunChannelModel(cards, work, files);
  }
};

}  // namespace hxcore
