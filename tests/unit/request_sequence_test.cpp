/*
 * Runs jobs one after the other in one process and compares each answer, as text, with what the
 * same job gives on its own or undisturbed. `answer_to` reads a job, runs the request its
 * computation mode asks for and returns the result blocks as written to a temporary file. Stops
 * and other window messages are posted from the progress tick, so they arrive in the middle of a
 * computation. The hook, the tick pointer and the event queue are global, and the fixture clears
 * them after each test.
 */
#include <filesystem>
#include <functional>

#include "platform/events.h"
#include "records/progress.h"
#include "records/selection_files.h"
#include "requests/compressor_selection.h"
#include "requests/exchanger_selection.h"
#include "tests/file_texts.h"
#include "tests/unit/unit_job.h"
#include "xmlio/answer/result_blocks.h"

// One server computes one job after the other: each must be answered as if it were the first, whatever happened to the
// one before.

namespace {

using exchanger::Position;

std::function<void(Int)> on_tick;

Status tick(Int code) {
  // An empty std::function throws when it is called, and computations also run without a hook.
  if (on_tick) on_tick(code);
  return 0;
}

constexpr platform::Message break_button = {.kind = platform::MessageKind::button, .value = 3};
constexpr platform::Message stop_button = {.kind = platform::MessageKind::button, .value = 1001};
constexpr platform::Message close_request = {.kind = platform::MessageKind::close};

}  // namespace

class RequestSequence : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    platform::clear_events();
    records::progress_tick = tick;
    auto& files = records::selection_files;
    files.compressor_list = "compressors.tmp";
    files.compressor_details = "details.tmp";
    files.exchanger_list = "exchangers.tmp";
    files.exchanger_totals = "totals.tmp";
  }
  void TearDown() override {
    on_tick = nullptr;
    records::progress_tick = nullptr;
    platform::clear_events();
    UnitTest::TearDown();
  }

  /// The answer's result part.
  static std::string answer_to(const UnitJob& job) {
    read(job);
    // The statuses are dropped: what became of a job has to show in its answer, which is what the
    // tests compare. Modes other than 1 and 2 count as a unit computation.
    switch (records::job_request.computation_mode) {
      case 1:
        requests::select_compressors();
        break;
      case 2:
        requests::select_exchangers(Position::evaporator, {});
        break;
      default:
        requests::compute_unit(requests::RunMode::server);
    }
    return answer();
  }
  static std::string answer() {
    constexpr Int channel = 61;
    platform::open_channel(channel, "answer.xml", platform::Opening::any);
    // The queue state is global too; an answer starts from a fresh one, whatever the one before
    // left in it.
    records::xml_queue_state = {};
    xmlio::write_result_blocks({elements::ElementMode::write, channel});
    platform::close_channel(channel);
    const std::string text = text_of("answer.xml");
    std::filesystem::remove("answer.xml");
    return text;
  }

  /// Sends `message` once the computation has come to its step `count`.
  static void send_at(int count, const platform::Message& message) {
    // The lambda keeps its own count, so each call of `send_at` starts again at zero. The message
    // goes out once, when the count is met, and later ticks pass it by. A computation with fewer
    // steps than `count` is left alone.
    on_tick = [count, message, ticks = 0](Int) mutable {
      if (++ticks == count) platform::post_message(message);
    };
  }
};

TEST_F(RequestSequence, no_job_sees_anything_of_the_one_before) {
  const std::vector<const char*> names = {"piston",
                                          "screw_unit",
                                          "screw_unit_with_exchangers",
                                          "two_stages",
                                          "cascade",
                                          "chiller_unit",
                                          "ice_machine",
                                          "dry_expansion",
                                          "compressor_selection",
                                          "screw",
                                          "evaporator_selection",
                                          "reciprocating_unit"};
  std::vector<std::string> alone;
  for (const char* name : names) {
    // Run again by hand, so that each reference answer starts from a freshly prepared fixture,
    // like the first job of a test.
    SetUp();
    alone.push_back(answer_to(UnitJob(name)));
    // Two empty answers would be equal as well, so the references must have some substance before
    // they are compared.
    EXPECT_GT(alone.back().size(), 500u) << name;
  }
  // Twelve jobs make 144 pairs, a job after itself included.
  for (const char* before : names) {
    for (std::size_t i = 0; i < names.size(); ++i) {
      answer_to(UnitJob(before));
      EXPECT_EQ(answer_to(UnitJob(names[i])), alone[i]) << names[i] << " after " << before;
    }
  }
}

TEST_F(RequestSequence, a_stopped_unit_is_not_answered_as_a_good_one) {
  const std::string whole = answer_to(UnitJob("chiller_unit"));
  for (const auto& message : {break_button, stop_button, close_request}) {
    for (const int step : {1, 2, 5, 12, 20}) {
      send_at(step, message);
      const std::string stopped = answer_to(UnitJob("cascade"));
      // A hook whose step was not reached would otherwise go on counting in the chiller unit
      // below.
      on_tick = nullptr;
      SCOPED_TRACE("step " + std::to_string(step) + ", message " + std::to_string(message.value));
      EXPECT_NE(stopped.find("computation break detected - output values not valid"), std::string::npos);
      EXPECT_NE(stopped.find("<name>none"), std::string::npos);
      // What ends the program still reaches it.
      EXPECT_EQ(platform::peek_message().kind,
                message.value == break_button.value ? platform::MessageKind::none : platform::MessageKind::close);
      EXPECT_EQ(answer_to(UnitJob("chiller_unit")), whole);
    }
  }
}

TEST_F(RequestSequence, selections_stop_too) {
  const std::string whole = answer_to(UnitJob("compressor_selection"));
  read(UnitJob("compressor_selection"));
  // Set after the reference answer and the reading, so the steps counted are those of the
  // selection itself.
  send_at(10, close_request);
  EXPECT_EQ(requests::select_compressors(), 1);
  EXPECT_EQ(platform::peek_message().kind, platform::MessageKind::close);
  read(UnitJob("evaporator_selection"));
  send_at(1, break_button);
  EXPECT_EQ(requests::select_exchangers(Position::evaporator, {}), 1);
  on_tick = nullptr;
  EXPECT_EQ(answer_to(UnitJob("compressor_selection")), whole) << "its files are free again";
}

TEST_F(RequestSequence, other_messages_do_not_disturb) {
  const std::string whole = answer_to(UnitJob("chiller_unit"));
  int redrawn = 0;
  // The redraw handler captures nothing, so it reaches the local counter through a static pointer.
  // The pointer is good only while this test runs, which is why the handler is taken away before
  // the end.
  static int* count;
  count = &redrawn;
  records::redraw_windows = [] { ++*count; };
  on_tick = [](Int) {
    platform::post_message({.kind = platform::MessageKind::exposed});
    platform::post_message({.kind = platform::MessageKind::timer, .value = 1});
    platform::post_message({.kind = platform::MessageKind::button, .value = 1025});
  };
  EXPECT_EQ(answer_to(UnitJob("chiller_unit")), whole);
  records::redraw_windows = nullptr;
  EXPECT_GT(redrawn, 10);
}
