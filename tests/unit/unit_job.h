#pragma once
#include <fstream>
#include <span>
#include <sstream>

#include "project/default_project.h"
#include "records/data_folder.h"
#include "requests/unit_computation.h"
#include "tests/xmlio/job_fixture.h"
#include "unit/run_state.h"

/// The text of a job, which a test changes as it needs it.
class UnitJob {
 public:
  /// A file of tests/unit/jobs, tests/xmlio/jobs or examples.
  explicit UnitJob(const std::string& name) {
    std::ifstream file(SOURCE_FOLDER "/tests/unit/jobs/" + name + ".xml");
    if (!file) file.open(SOURCE_FOLDER "/tests/xmlio/jobs/" + name + ".xml");
    if (!file) file.open(SOURCE_FOLDER "/examples/" + name + ".xml");
    EXPECT_TRUE(file) << name;
    std::stringstream content;
    content << file.rdbuf();
    text = content.str();
  }

  /// Gives `element` of the section another value, or adds it. Compressor sections go by their stage, "H" or "L"; ""
  /// stands for the job itself.
  UnitJob& set(const std::string& section, const std::string& element, const std::string& value) {
    const auto [begin, end] = find_section(section);
    const std::string opening = "<" + element + ">", closing = "</" + element + ">";
    const std::string line = opening + value + closing;
    const auto from = text.find(opening, begin);
    if (from < end) {
      text.replace(from, text.find(closing, from) + closing.size() - from, line);
    } else {
      text.insert(end, line + "\n");
    }
    return *this;
  }
  UnitJob& set(const std::string& section, const std::string& element, double value) {
    return set(section, element, std::to_string(value));
  }

  /// Adds elements, one a line, behind the last section.
  UnitJob& add(const std::string& lines) {
    text.insert(text.find("</DRAV1_INPUT>"), lines);
    return *this;
  }

  /// The text of the first compressor's section; with `stage`, of the first in that stage.
  std::string compressor(const std::string& stage = "") const {
    const std::string closing = "</compressor>\n";
    const auto begin = text.rfind("<compressor>", text.find(stage.empty() ? closing : "<stage>" + stage));
    return text.substr(begin, text.find(closing, begin) + closing.size() - begin);
  }

  std::string text;

 private:
  std::pair<std::size_t, std::size_t> find_section(const std::string& section) const {
    if (section.empty()) return {0, text.find("</DRAV1_INPUT>")};
    const bool compressor = section == "H" || section == "L";
    const std::string name = compressor ? "compressor" : section, opening = "<" + name + ">";
    auto begin = text.find(opening), end = text.find("</" + name + ">", begin);
    while (compressor && begin != std::string::npos && stage_of(begin, end) != section) {
      begin = text.find(opening, end);
      end = text.find("</" + name + ">", begin);
    }
    EXPECT_NE(begin, std::string::npos) << section;
    return {begin, end};
  }
  /// A section that names no stage is in the high one.
  std::string stage_of(std::size_t begin, std::size_t end) const {
    const std::string opening = "<stage>";
    const auto at = text.find(opening, begin);
    return at < end ? text.substr(at + opening.size(), 1) : "H";
  }
};

/// Computes whole units as the server does: each job starts from the default project.
class UnitTest : public JobTest {
 protected:
  void SetUp() override {
    JobTest::SetUp();
    unit::forget_run_state();
    records::settle_data_folder();
    ASSERT_EQ(project::load_default_project(project::LogoSettings::keep), 0);
    records::unit_run_flags.resumable_run = true;
  }

  static void read(const UnitJob& job) {
    project::restore_default_project();
    const auto begin = job.text.find('\n', job.text.find("<DRAV1_INPUT>")) + 1;
    ASSERT_EQ(read_job(job.text.substr(begin, job.text.find("</DRAV1_INPUT>") - begin)), 0)
        << records::job_request.log_line.view();
  }
  static Status compute(const UnitJob& job) {
    read(job);
    return requests::compute_unit(requests::RunMode::server);
  }

  static const records::StageRecord& high() { return records::stage_data.stage.high; }
  static const records::StageRecord& low() { return records::stage_data.stage.low; }
  static const records::PlantResults& plant() { return records::unit_results.plant; }

  /// The texts of all components that begin with `kind` ("ERROR", "WARNING", "NB").
  static std::string messages(std::string_view kind) {
    std::string found;
    for (const auto& slot : std::span(records::message_register.slot).first(records::message_slot::interstage_cooler)) {
      for (const auto& text : slot.free_text) {
        if (text.view().starts_with(kind)) found += text.str() + "\n";
      }
    }
    return found;
  }
};
