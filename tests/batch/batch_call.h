/*
 * Gives the batch tests a host's view of the library: keyword lines go into an input file, the
 * batch entry runs, and the text of the result file comes back. Set-up starts from fresh records
 * and unit systems and a registry that holds just the product key. Tests append lines to a sample
 * unit, then look up labelled numbers or count texts in the answer.
 */
#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "batch/batch_run.h"
#include "batch/units.h"
#include "records/instances.h"
#include "tests/file_texts.h"

/// Lines of a keyword file: value and keyword.
using Keywords = std::vector<std::pair<std::string, std::string>>;

// Keeps the order, so lines added to a sample unit come after its own.
inline Keywords operator+(Keywords first, const Keywords& more) {
  first.insert(first.end(), more.begin(), more.end());
  return first;
}

/// Calls the batch entry as a host does. The current folder is that of drives and registry.
class BatchCall : public testing::Test {
 protected:
  static constexpr const char* input_file = "C/WORK/BATCHINPUT/DRAV1_BATCH.IN";
  static constexpr const char* result_file = "C/WORK/BATCHOUTPUT/DRAV1_BATCH.OUT";
  static inline const std::string product_key = "[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera";

  void SetUp() override {
    records::reset_records();
    batch::unit_systems = {};
    batch::hand_in_library_steps();
    // The key is kept without its closing bracket so that a subkey can be added. Opening the file
    // anew drops entries of an earlier test.
    std::ofstream("registry.txt") << product_key << "]\n";
    std::filesystem::create_directories("C/WORK/BATCHINPUT");
  }

  static void write_input(const Keywords& lines) {
    std::ofstream file(input_file);
    for (const auto& [value, keyword] : lines) file << Text<20>(value).padded() << keyword << "\r\n";
  }

  /// The result file; empty when there is none.
  static std::string result() { return text_of(result_file); }
  static std::string call() {
    batch::run_batch();
    return result();
  }
  static std::string call(const Keywords& lines) {
    write_input(lines);
    return call();
  }

  /// The numbers of all lines with this label.
  static std::vector<double> numbers(const std::string& result, std::string_view label) {
    std::vector<double> found;
    std::istringstream lines(result);
    for (std::string line; std::getline(lines, line);) {
      // The value stands in the first 23 characters and the label in the next 30, hence 53; stod
      // skips the blanks before the number.
      if (line.size() >= 53 && line.substr(23, 30) == Text<30>(label).padded()) found.push_back(std::stod(line));
    }
    return found;
  }

  static int count(const std::string& result, std::string_view text) {
    int found = 0;
    for (auto at = result.find(text); at != result.npos; at = result.find(text, at + 1)) ++found;
    return found;
  }

  static inline const Keywords piston = {{"KRD 108S", "high stage compressor designation"},
                                         {"1460", "drive shaft speed"}};
  static inline const Keywords screw = {{"NRV 163HM", "high stage compressor designation"},
                                        {"2970", "drive shaft speed"},
                                        {"-30", "evaporating temperature"},
                                        {"2", "oil cooling mode"}};
};
