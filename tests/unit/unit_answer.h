#pragma once
#include <algorithm>
#include <map>
#include <numeric>
#include <vector>

#include "records/program_paths.h"
#include "tests/unit/unit_job.h"
#include "xmlio/answer/result_blocks.h"

/// The result blocks of a unit computation, as a client reads them.
class Answer {
 public:
  explicit Answer(std::istream& lines) {
    std::vector<std::string> open = {""};
    for (std::string line; std::getline(lines, line);) {
      const auto begin = line.find('<') + 1, end = line.find('>'), closing = line.rfind("</");
      const std::string name = line.substr(begin, end - begin);
      if (name.starts_with('/')) {
        open.pop_back();
      } else if (closing == std::string::npos) {
        open.push_back(name);
      } else {
        elements_.push_back({open.back(), name, line.substr(end + 1, closing - end - 1)});
      }
    }
  }

  /// The texts of all elements `name` that hold `part`, one a line.
  std::string joined(std::string_view name, std::string_view part = "") const {
    std::string found;
    for (const auto& element : elements_) {
      if (element.name == name && element.text.find(part) != std::string::npos) found += element.text + "\n";
    }
    return found;
  }
  bool says(std::string_view part) const {
    return !joined("COMPUTATION_ERROR", part).empty() || !joined("COMPUTATION_COMMENT", part).empty();
  }
  std::vector<double> values(std::string_view section, std::string_view name) const {
    std::vector<double> found;
    for (const auto& element : elements_) {
      if (element.section == section && element.name == name) found.push_back(std::stod(element.text));
    }
    return found;
  }
  /// Every value by its path, "evaporating/capacity"; where several have the same, a number tells them apart. Without
  /// the comments and the block of plant data, which not every arrangement has.
  std::map<std::string, std::string> by_path() const {
    std::map<std::string, std::string> found;
    std::map<std::string, int> count;
    for (const auto& element : elements_) {
      if (element.section == "common_plant_data" || element.name == "COMPUTATION_COMMENT") continue;
      const std::string path = element.section + "/" + element.name;
      found[path + " " + std::to_string(++count[path])] = element.text;
    }
    return found;
  }
  double sum(std::string_view section, std::string_view name) const {
    const auto all = values(section, name);
    return std::accumulate(all.begin(), all.end(), 0.0);
  }

 private:
  struct Element {
    std::string section, name, text;
  };
  std::vector<Element> elements_;
};

class UnitAnswerTest : public UnitTest {
 protected:
  /// The answer to the unit that was computed last.
  static Answer last_answer() {
    constexpr Int channel = 61;
    records::xml_queue_state.component_counter = 0;
    records::program_paths.run_kind = records::run::computation;
    platform::open_channel(channel, "answer.xml", platform::Opening::any);
    xmlio::write_result_blocks({elements::ElementMode::write, channel});
    platform::rewind_channel(channel);
    std::stringstream lines;
    for (std::string line; platform::read_line(channel, line) == 0;) lines << line << '\n';
    platform::close_channel(channel, platform::Closing::discard);
    return Answer(lines);
  }
  static Answer answer_to(const UnitJob& job) {
    compute(job);
    return last_answer();
  }

  /// An answer without an error has a capacity, a power and named components.
  static void expect_complete(const Answer& answer) {
    if (!answer.joined("COMPUTATION_ERROR").empty()) return;
    EXPECT_GT(answer.sum("evaporating", "capacity"), 0);
    EXPECT_GT(answer.sum("computed_compressor", "power_consumption"), 0);
    EXPECT_EQ(answer.joined("name", "none") + answer.joined("type", "*"), "");
  }
};
