#pragma once
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "hxplate/entry/rating_run.h"
#include "tests/file_texts.h"

// Ratings through the library's files.

namespace hxplate::test {

/// The blocks of an input file: values with blanks between them, F for a missing number and N for a missing count.
/// As it stands: 500 kW from water at 40 to 30 °C to water at 25 to 35 °C, in a given pack.
struct Input {
  std::string header = "6 4 N 0";
  std::string hot_fluid = "2 1 F 200 F", hot_states = "50 F F  40 F F  30 F F";
  std::string cold_fluid = "2 1 F 200 F", cold_states = "50 F F  25 F F  35 F F  F F";
  std::string duty = "500 10 2e-5 F", options = "0 N N 0";
  std::string hot_passes = R"("H" 1 44 1 1)", cold_passes = R"("H" 1 44 1 1)";
  std::string plates = R"(1 "PG315" 1 0.5)";
  std::string tail = "0 0 0";

  Input& design() {
    header[2] = '1';
    hot_passes = cold_passes = R"("" 1 N 1 1)";
    return *this;
  }

  std::string text() const {
    std::string lines;
    for (const std::string& block :
         {header, hot_fluid, hot_states, cold_fluid, cold_states, duty, options, hot_passes, cold_passes, plates, tail})
      lines += value_lines(block);
    return lines;
  }

  static std::string value_lines(const std::string& block) {
    std::istringstream values(block);
    std::string lines;
    for (std::string value; values >> value;)
      lines += (value == "F" ? "-1e35" : value == "N" ? "-32767" : value) + " x\n";
    return lines;
  }
};

/// Ammonia boils at -9 °C in a flooded pack and takes 282.8 kW from 30 % glycol.
inline Input flooded_evaporator() {
  return {"6 4 0 0",
          "2 1 F 202 30",
          "F F F  -1 F F  -5 F F",
          "0 1 F 21 F",
          "F -9.1 F  F F -1  -9 F 0.5  F F",
          "282.8 10 2e-5 F",
          "1 N N 0",
          R"("HG" 1 41 1 1)",
          R"("HW" 1 40 1 1)",
          R"(1 "SW315" 1 0.5)",
          "0 1 0"};
}

/// Ammonia boils at 2 °C, leaves with 5 K of superheat and takes 300 kW from water.
inline Input dry_evaporator() {
  return {"6 4 2 0",       "2 1 F 200 F", "F F F  12 F F  7 F F", "0 1 F 21 F",       "F F F  F F 0.1  2 F 2  5 F",
          "300 10 2e-5 F", "1 N N 0",     R"("HG" 1 31 1 1)",     R"("HW" 1 30 1 1)", R"(1 "SW315" 1 0.5)",
          "0 1 0"};
}

/// Ammonia condenses at 34 °C and gives 342.4 kW to water.
inline Input condenser() {
  return {"6 4 N 0",
          "0 1 F 21 F",
          "F F F  34 F 1  F F 0",
          "2 1 F 200 F",
          "F F F  25 F F  30 F F  F F",
          "342.4 10 2e-5 F",
          "1 N N 1",
          R"("HW" 1 30 1 1)",
          R"("HG" 1 31 1 1)",
          R"(1 "SW315" 1 0.5)",
          "0 1 0"};
}

/// A result file, its values by key.
struct Report {
  explicit Report(const char* name = "HXRATE.OUT") {
    text = text_of(name);
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);)
      if (line.size() > 35) values[line.substr(35)].push_back(line.substr(0, line.find_last_not_of(' ', 34) + 1));
  }

  std::string words(const std::string& key, std::size_t index = 0) const {
    if (values.contains(key) && index < values.at(key).size()) return values.at(key)[index];
    ADD_FAILURE() << "no line \"" << key << "\" in: " << text.substr(0, 200);
    return "nan";
  }
  double operator()(const std::string& key, std::size_t index = 0) const { return std::stod(words(key, index)); }

  std::string text;
  std::map<std::string, std::vector<std::string>> values;
};

inline Report rate(const std::string& input_text, const std::string& data_folder = DATA_FOLDER) {
  std::ofstream("HXRATE.INP") << input_text;
  HxrateRun(data_folder);
  return Report();
}

inline Report rate(const Input& input) {
  return rate(input.text());
}

}  // namespace hxplate::test
