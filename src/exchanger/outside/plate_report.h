#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/types.h"

// What the plate library answers.

namespace exchanger {

struct PlateReportSide {
  Real total_drop = 0, channel_drop = 0, port_drop = 0;  // kPa; the last of ports and connections
  Real connection_velocity = 0;                          // m/s
  Real lowest_wall_temperature = 0;
  Real dew_point = 0, outlet_quality = 0;  // of a refrigerant
  Real liquid_density = 0;                 // at the inlet, kg/m³
  Int passes = 0, channels = 0;            // the channels of one pass
  std::string channel_type;

  /// "1*40 HW"
  std::string grouping() const { return std::to_string(passes) + "*" + std::to_string(channels) + " " + channel_type; }
};

struct PlateReport {
  std::string model;
  Int plates = 0, effective_plates = 0;
  Real area = 0, effective_area = 0;  // m²
  Real service_k = 0, clean_k = 0;    // W/(m² K)
  Real margin = 0;                    // % of area to spare, the required margin included
  Real heat_load = 0;                 // kW
  PlateReportSide side[2];            // hot, cold
  std::vector<std::string> notes;
};

enum class PlateFault {
  none,
  incomplete_duty,
  no_properties,
  frozen,
  no_channel_type,
  input_not_written,
  program_failed,  // it did not start, died or ran too long
  no_report,
  broken_report,  // cut short, or of another duty
  refused,        // the library says why
  too_small,
};

struct PlateAnswer {
  PlateFault fault = PlateFault::none;
  std::string reason = {};  // for the user; may be empty
  PlateReport report = {};

  bool rated() const { return fault == PlateFault::none; }
};

/// Reads the text of "HXRATE.OUT". An error anywhere in it is a refusal; a report that lacks a value or its end is
/// broken.
PlateAnswer read_plate_report(std::string_view text);

}  // namespace exchanger
