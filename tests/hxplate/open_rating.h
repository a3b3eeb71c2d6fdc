#pragma once
#include <string>
#include <vector>

#include "hxplate/entry/calculate_now.h"
#include "hxplate/entry/input_file.h"
#include "hxplate/types/quiet_sink.h"
#include "hxplate/zones/runner.h"
#include "tests/hxplate/rating_files.h"

namespace hxplate::test {

struct ListeningSink : QuietSink {
  void ShowText(const char* text) override { lines.push_back(text); }
  void Error(std::int16_t, const char* text, const char*) override { errors += text; }
  std::int16_t Aborted() override { return lines.size() >= abort_after_lines; }

  std::vector<std::string> lines;
  std::string errors;
  std::size_t abort_after_lines = -1;
};

/// A rating whose model stays open to the test: for what no input file can state, and no report shows.
struct OpenRating {
  explicit OpenRating(const Input& input) {
    std::ofstream("HXRATE.INP") << input.text();
    EXPECT_EQ(ReadHxrateInput(calculation, DATA_FOLDER "/").fault, "");
  }

  /// The best candidate, which has to be valid.
  const ItemResult& result() {
    if (!CalculateNow(calculation)) throw std::runtime_error("no result: " + sink.errors);
    return calculation.CurrentResults();
  }

  Plate plate() const { return calculation.limits.FindName(item.selected[0].name).value(); }

  /// For a plate that the catalogue does not have. It holds the stated pack.
  V7Runner runner(const Plate& plate) {
    EXPECT_EQ(calculation.duty.RunWithMessages(), 0) << sink.errors;
    calculation.results.assign(1, {});
    V7Runner fresh(calculation.duty, item, 0, calculation.results[0], plate, calculation.corrections);
    fresh.result.units = 1;
    for (V7SideData& side : fresh.side) side.result.passes = side.input.passes;
    return fresh;
  }

  ListeningSink sink;
  CalculationObject calculation{sink, DATA_FOLDER "/"};
  Item& item = calculation.item;
};

inline std::string pack(const std::string& type, int channels, int passes = 1) {
  return '"' + type + "\" " + std::to_string(passes) + ' ' + std::to_string(channels) + " 1 1";
}

inline Input by_zone_model(Input input) {
  input.tail = "0 0 0";
  return input;
}

}  // namespace hxplate::test
