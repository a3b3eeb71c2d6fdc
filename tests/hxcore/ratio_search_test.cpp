/*
 * Feeds the search a line with a step at 1.1137, so no value brings it to zero. After twelve
 * note() and next() pairs a step of 0.038 must count as an answer and 0.042 not.
 */
#include "hxcore/march/ratio_search.h"

#include <gtest/gtest.h>

namespace hxcore {
namespace {

TEST(RatioSearch, ASmallJumpIsAnAnswerAlsoWhenThePassesRunOut) {
  const struct {
    double jump;
    bool is_answer;
  } cases[] = {{0.038, true}, {0.042, false}};
  for (const auto& c : cases) {
    RatioSearch search;
    double value = 1;
    for (int pass = 0; pass < 12; ++pass) {
      search.note(value, (value - 1.1137) / 2 + (value < 1.1137 ? -c.jump : c.jump) / 2);
      value = search.next();
    }
    EXPECT_FALSE(search.is_at_jump());
    EXPECT_EQ(search.ends_at_jump(), c.is_answer) << c.jump;
    EXPECT_NEAR(value, 1.1137, 0.01);
  }
}

}  // namespace
}  // namespace hxcore
