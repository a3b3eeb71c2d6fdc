#include <algorithm>
#include <random>

#include "tests/poller/server_process.h"

// Sample jobs with a few lines spoilt, through the real server and the programs that it starts. What they do to memory
// shows with `./check --sanitizers`.

namespace {

using Lines = std::vector<std::string>;

// Values that no element takes, and values that are sound for another element or plant.
constexpr const char* values[] = {
    "",    "0",    "-1",    "0.001", "-273.15",      "32768", "1e-30", "nan",  "inf",  "2147483647", "-2147483648",
    "1e9", "1e38", "-1e38", "%s",    "\xFF\x80\x91", "2",     "3",     "7",    "35.0", "-60",        "90",
    "100", "999",  "202",   "R134a", "R404A",        "R744",  "KRD",   "TKRD", "NRV",  "108",        "163",
    "S",   "L",    "B",     "A",     "EFLA",         "CSHA"};

/// The same mutations on every run and machine.
class Mutator {
 public:
  std::string mutated(const std::string& job) {
    Lines lines;
    std::istringstream text(job);
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    for (auto changes = 1 + pick(3); changes > 0; --changes) change(lines);
    std::string result;
    for (const auto& line : lines) result += line + "\n";
    return result;
  }

 private:
  std::size_t pick(std::size_t count) { return random_() % count; }

  /// Mostly a value: a job whose form is spoilt seldom gets as far as the calculation.
  void change(Lines& lines) {
    enum Change { dropped, doubled, swapped, cut, kinds = 20 };
    const auto line = lines.begin() + pick(lines.size());
    switch (pick(kinds)) {
      case dropped:
        lines.erase(line);
        break;
      case doubled:
        lines.insert(line, std::string(*line));
        break;
      case swapped:
        line->swap(lines[pick(lines.size())]);
        break;
      case cut:
        line->resize(pick(line->size() + 1));
        break;
      default:
        const auto value = line->find('>') + 1, end = line->find("</", value);
        if (end != line->npos) line->replace(value, end - value, values[pick(std::size(values))]);
    }
  }

  std::mt19937 random_{1};
};

class MutatedJobs : public ServerTest {
 protected:
  void SetUp() override {
    ServerTest::SetUp();
    server_ = start();
  }
  void TearDown() override {
    add_job("END", example("kill"));
    EXPECT_EQ(exit_code(server_), 0);
    ServerTest::TearDown();
  }

  /// The answer without the job that it repeats; empty when there is none.
  std::string output_of(const std::string& job) {
    const std::string name = "JOB" + std::to_string(++jobs_);
    add_job(name, job);
    wait_until([&] { return is_answered(name); });
    const std::string text = answer(name);
    return text.substr(std::min(text.rfind("<DRAV1_OUTPUT>"), text.size()));
  }

  static bool has_any(const std::string& output, std::initializer_list<const char*> texts) {
    return std::ranges::any_of(texts, [&](const char* text) { return output.find(text) != output.npos; });
  }
  static bool tells_error(const std::string& output) {
    return has_any(output, {"<input_error>", "<compute_error>", "<COMPUTATION_ERROR>"});
  }
  static testing::AssertionResult is_sound(const std::string& output) {
    // An element whose value is no number is left out.
    const bool lacks_result =
        has_any(output, {"<computed_compressor>"}) && !has_any(output, {"<coefficient_of_performance>"});
    const bool has_no_number = lacks_result || has_any(output, {"****", "NaN", "Infinity"});
    const bool plate_program_died = has_any(output, {"did not come to its end"});
    if (!output.empty() && !plate_program_died && (tells_error(output) || !has_no_number))
      return testing::AssertionSuccess();
    return testing::AssertionFailure() << "the answer is:\n" << output;
  }

 private:
  pid_t server_ = 0;
  int jobs_ = 0;
};

struct Sample {
  const char* job;
  int mutations;  // fewer of those that take long
};
constexpr Sample samples[] = {
    {"ammonia_screw_unit", 40},       {"reciprocating_chiller_unit", 40}, {"r134a_heat_pump", 40},
    {"r404a_cold_store_unit", 40},    {"two_stage_ammonia_plant", 40},    {"screw_unit_order", 60},
    {"reciprocating_unit_order", 60}, {"second_brand_screw_unit", 60},    {"plate_chiller_unit", 20},
    {"evaporator_selection", 25},     {"condenser_selection", 25},        {"plate_evaporator_selection", 12},
    {"compressor_selection", 5},      {"chiller_selection", 12},          {"plate_chiller_selection", 8},
};
void PrintTo(const Sample& sample, std::ostream* text) {
  *text << sample.job;
}

class MutatedSample : public MutatedJobs, public testing::WithParamInterface<Sample> {};
INSTANTIATE_TEST_SUITE_P(Each, MutatedSample, testing::ValuesIn(samples));

}  // namespace

TEST_P(MutatedSample, is_answered_with_numbers_or_with_an_error) {
  Mutator mutator;
  int computed = 0;
  for (int i = 0; i < GetParam().mutations; ++i) {
    const std::string job = mutator.mutated(example(GetParam().job));
    const std::string output = output_of(job);
    ASSERT_TRUE(is_sound(output)) << job;
    computed += !tells_error(output);
  }
  EXPECT_GT(computed, 0) << "no mutation reached the calculation";
}
