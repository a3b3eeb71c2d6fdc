#include "hxplate/entry/rating_run.h"

#include <cstdio>
#include <fstream>

#include "base/trim.h"
#include "hxplate/design/channel_model.h"
#include "hxplate/entry/calculate_now.h"
#include "hxplate/entry/input_file.h"
#include "hxplate/entry/report.h"
#include "hxplate/entry/saturation_temperature.h"
#include "hxplate/types/number_text.h"
#include "hxplate/types/quiet_sink.h"
#include "platform/paths.h"
#include "records/data_folder.h"

namespace hxplate {

namespace {

constexpr const char* failed_text = "Calculation failed!";

/// Collects the report: error texts as they come, without line breaks between them, and the result lines.
class HxrateSink : public QuietSink {
 public:
  void Error(std::int16_t, const char* text, const char*) override { fail(text); }
  void fail(std::string_view text) {
    if (listening) report.append("ERROR : ").append(text);
  }

  void WriteReport() override {
    if (!listening) return;
    report += report_text(*calculation, request.notes_in_head);
    if (!request.profile_files) return;
    const ZoneDetails zones = zone_details(*calculation);
    details = zones.text;
    profile = profile_text(*calculation, zones.corrections);
  }

  bool listening = true;  ///< off while the model is incomplete, and during the trials of a search
  const CalculationObject* calculation = nullptr;
  RunRequest request;
  std::string report, profile, details;
};

/// Replaces the file's content.
bool write_file(std::string_view name, std::string_view text) {
  std::ofstream file(platform::host_path(name), std::ios::binary);
  file << text;
  file.close();
  return !file.fail();
}

/// Without blanks around it, and with a closing separator.
std::string StoreDataFolder(std::string_view text) {
  std::string folder(base::without_leading(TrimRight(text)));
  if (!folder.ends_with('\\') && !folder.ends_with('/')) folder += '\\';
  return folder;
}

/// Empty when both files are written, else the message.
std::string write_profile_files(const HxrateSink& sink) {
  if (!sink.request.profile_files) return {};
  if (!write_file("PROFILE.OUT", sink.profile)) return "Could not open PROFILE.OUT";
  return write_file("DETAILS.OUT", sink.details) ? "" : "Could not open DETAILS.OUT!";
}

/// Reads the input and settles the saturation temperature. Empty when the final calculation may follow, else why not.
std::string prepare(CalculationObject& calculation, HxrateSink& sink, const std::string& data_folder) {
  calculation.duty.SetAutoCalculate(false);
  const RunRequest& request = sink.request = ReadHxrateInput(calculation, data_folder);
  if (!request.fault.empty()) return request.fault;
  // Emptied now, so that a failure does not leave the files of an earlier rating.
  if (std::string fault = write_profile_files(sink); !fault.empty()) return fault;
  if (!request.find_saturation_temperature) return {};
  if (std::string lack = CheckTeTcInput(calculation.duty, request.required_margin); !lack.empty()) return lack;
  return find_saturation_temperature(calculation, request.required_margin) ? "" : failed_text;
}

void rate(HxrateSink& sink, const std::string& data_folder) {
  const std::string plate_data = data_folder + "THLIMITS.BNR";
  if (!std::ifstream(platform::host_path(plate_data))) return sink.fail("Could not open " + plate_data);

  CalculationObject calculation(sink, data_folder);
  sink.calculation = &calculation;
  sink.listening = false;
  const std::string fault = prepare(calculation, sink, data_folder);
  sink.listening = true;
  if (!fault.empty()) sink.fail(fault);
  // After a search without any good trial the calculation adds the reason.
  if (!fault.empty() && fault != failed_text) return;

  const bool rated = calculation.duty.RunWithMessages() == duty_result::solved && CalculateNow(calculation);
  LeaveFluidCards(calculation);
  if (!rated) {
    if (sink.report.empty()) sink.fail(failed_text);
  } else if (const std::string unwritten = fault.empty() ? write_profile_files(sink) : fault; !unwritten.empty()) {
    sink.report.clear();
    sink.fail(unwritten);
  }
}

}  // namespace

void HxrateRun(std::string_view data_folder) {
  constexpr const char* report_name = "HXRATE.OUT";
  HxrateSink sink;
  // Emptied first: a run that dies leaves no report that could be taken for its own.
  if (write_file(report_name, "")) {
    try {
      rate(sink, StoreDataFolder(data_folder));
    } catch (const std::exception& failure) {
      sink.report = std::string("ERROR : ") + failed_text + " " + failure.what();
    }
    if (write_file(report_name, sink.report)) return;
  }
  std::printf("\n\nERROR : Could not open %s\n\n", report_name);
}

void HxrateRun() {
  HxrateRun(records::find_data_folder());
}

}  // namespace hxplate
