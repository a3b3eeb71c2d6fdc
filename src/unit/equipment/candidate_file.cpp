/*
 * Builds the stage's name for a selection, heads its part of the log with it and opens the
 * matching record file, which stays open for the candidates until it is closed here.
 */
#include "unit/equipment/candidate_file.h"

#include <string>

#include "base/formatter.h"
#include "exchanger/selection/selection_files.h"
#include "records/component_definitions.h"

namespace unit {

using records::Stage;

void open_candidate_file(Stage stage, std::string_view selection, Int compressor_number) {
  constexpr Int record_length = 14000;
  const std::string name = (stage == Stage::high ? "H-" : "L-") + std::string(selection);
  platform::write_line(exchanger::selection_log, name + " selection : ");
  std::string file = name + ".log";
  // With the repeat switch set, "ECO" of the low stage and compressor 3 gives "L-ECO.log.03".
  if (records::component_definitions.repeat_switch[stage]) file += "." + base::format_value(compressor_number, "I2.2");
  platform::open_record_channel(exchanger::candidate_file, file, platform::Opening::any, record_length);
  exchanger::write_last_record(1);
}

void close_candidate_file() {
  platform::close_channel(exchanger::candidate_file);
}

}  // namespace unit
