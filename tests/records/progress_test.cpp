#include "records/progress.h"

#include <gtest/gtest.h>

#include "records/poller_state.h"

namespace {
std::string shown;
}

TEST(Progress, traces_where_the_program_shows_it) {
  records::trace_iteration(1, 0, 7);
  records::trace_display = [](std::string_view text, Int row, Int column) {
    shown = std::string(text) + "@" + std::to_string(row) + "," + std::to_string(column);
  };
  struct Case {
    Int code;
    const char* text;
  };
  const Case cases[] = {{1, "ite.: 07@2,1"},         {4, "itE: 07@5,1"}, {10, "TEH:*******@2,11"},
                        {30, "delt:*********@2,63"}, {31, ""},           {0, ""}};
  for (const auto& c : cases) {
    shown = "";
    records::trace_iteration(c.code, 12345.678f, 7);
    EXPECT_EQ(shown, c.text) << c.code;
  }
  records::trace_display = nullptr;
}

TEST(Progress, ticks_only_where_there_is_a_display) {
  EXPECT_EQ(records::report_progress(1), 2);
  records::progress_tick = [](Int) { return Status(0); };
  records::poller_state.program_name = "Kivanta";
  EXPECT_EQ(records::report_progress(-1), 0);
  records::poller_state.program_name = "other";
  EXPECT_EQ(records::report_progress(1), 2);
  records::progress_tick = nullptr;
}
