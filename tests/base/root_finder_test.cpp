/*
 * Checks the iteration helpers: secant steps, agreement between an assumed value and its answer,
 * marching with bisection, and a search over a range with gaps. The caller evaluates the function
 * and hands the result over; the helper keeps the state and returns the next point. Each loop
 * therefore has its own limit on passes, and a new search needs fresh state.
 */
#include "base/root_finder.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

base::SecantSearch wide_search(Real f_prev, Real x_prev, Real f_curr, Real x_curr) {
  return {.f_prev = f_prev,
          .f_curr = f_curr,
          .x_prev = x_prev,
          .x_curr = x_curr,
          .x_high = 100,
          .x_low = -100,
          .x_tol = 0.01f,
          .f_tol = 0.1f};
}

}  // namespace

TEST(SecantSearch, takes_bounded_steps_and_nudges_on_flat_slopes) {
  struct Case {
    const char* about;
    base::SecantSearch search;
    Real next;
    Status status;
  };
  // The line through (0, -1) and (2, 1) crosses zero at 1, which an upper bound of 0.5 cuts back.
  // The lower bound is applied last, so 0.7 wins when the two are crossed.
  auto bounded = wide_search(-1, 0, 1, 2);
  bounded.x_high = 0.5f;
  auto crossed_bounds = bounded;
  crossed_bounds.x_low = 0.7f;
  const Case cases[] = {
      {"secant", wide_search(-1, 0, 1, 2), 1, 0},
      {"upper bound", bounded, 0.5f, 0},
      {"the lower bound wins", crossed_bounds, 0.7f, 0},
      {"flat, near the root", wide_search(0.5f, 1, 0.5f, 3), 3.01f, 1},
      {"flat, far off", wide_search(2, 1, 2, 3), 3.5f, 1},
      {"a small step with a large value goes on without bounds", wide_search(5e4f, 200, 49e3f, 200.0001f), 200.0053f,
       0},
  };
  for (auto c : cases) {
    const Real before = c.search.x_curr;
    // Returns the point that was just evaluated, while `x_curr` already holds the next one to try.
    EXPECT_EQ(base::take_secant_step(c.search), before) << c.about;
    EXPECT_NEAR(c.search.x_curr, c.next, 1e-4) << c.about;
    EXPECT_EQ(c.search.status, c.status) << c.about;
    EXPECT_EQ(c.search.x_prev, before) << c.about;
    EXPECT_EQ(c.search.started, 1) << c.about;
  }
}

TEST(SecantSearch, finds_a_root_or_says_that_it_has_not) {
  base::SecantSearch search{.x_prev = 1, .x_curr = 1.2f, .x_high = 10, .x_low = 0, .x_tol = 1e-4f, .f_tol = 1e-4f};
  const auto run = [&](Real constant) {
    const auto function = [=](Real x) { return x * x + constant; };
    Real root = 0;
    for (int pass = 0; pass < 40 && search.status != 2; ++pass) {
      // Needed on the first pass only; after that the step itself carries the last point and its
      // value over.
      if (search.started == 0) search.f_prev = function(search.x_prev);
      search.f_curr = function(search.x_curr);
      root = base::take_secant_step(search);
    }
    return root;
  };
  EXPECT_NEAR(run(-2), std::sqrt(2.0), 1e-5);

  // The lambda works on this same object. Without a fresh one, status 2 from the first run would
  // end the loop before its first pass.
  search = {.x_prev = 1, .x_curr = 1.2f, .x_high = 10, .x_low = 0, .x_tol = 1e-4f, .f_tol = 1e-4f};
  run(2);
  EXPECT_NE(search.status, 2);
}

TEST(Agreement, is_found_however_strong_the_answer) {
  // The answer changes by `strength` for each unit of what was assumed; they agree at 10.
  for (const Real strength : {-8.0f, -1.0f, -0.2f, 0.0f, 0.5f}) {
    base::Agreement agreement;
    Real assumed = 25;
    // Simply taking over the answer would fail for a strength of -8: the distance from 10 grows
    // eightfold each pass, from 15 to -120.
    for (int pass = 0; pass < 12; ++pass) assumed = agreement.next(assumed, 10 + strength * (assumed - 10));
    EXPECT_NEAR(assumed, 10, 0.05) << strength;
  }
}

TEST(Agreement, ends_where_the_answer_jumps_over_it) {
  base::Agreement agreement;
  // Above 10 the answer lies 3 too low, up to 10 it lies 2 too high, so the difference changes
  // sign without ever being zero.
  const auto answer = [](Real assumed) { return assumed > 10 ? assumed - 3 : assumed + 2; };
  Real assumed = 25;
  int pass = 0;
  for (; pass < 40 && !agreement.is_at_jump(); ++pass) assumed = agreement.next(assumed, answer(assumed));
  EXPECT_NEAR(assumed, 10, 0.1);
  EXPECT_LT(pass, 30);
  // Begins a new search that still profits from the jump found before, hence the lower limit on
  // passes.
  agreement.settle();
  for (pass = 0; pass < 40 && !agreement.is_at_jump(); ++pass) assumed = agreement.next(assumed, answer(assumed));
  EXPECT_NEAR(assumed, 10, 0.1);
  EXPECT_LT(pass, 15) << "once found it is known";
}

TEST(Agreement, goes_back_from_where_there_is_no_answer) {
  base::Agreement agreement;
  Real assumed = 25;
  for (int pass = 0; pass < 20; ++pass) {
    // Above 12 there is no answer to hand over, so `retreat` has to lead back to where `next` can
    // go on; 20 - x agrees with x at 10.
    assumed = assumed > 12 ? agreement.retreat(assumed, -10) : agreement.next(assumed, 20 - assumed);
  }
  EXPECT_NEAR(assumed, 10, 0.05);
}

TEST(Bisection, marches_then_halves_the_bracket) {
  base::Bisection bracket;
  Real x = 50;
  const auto function = [](Real at) { return 55.3f - at; };
  EXPECT_EQ(base::march_then_bisect_in_bracket(bracket, x, 2, 0.1f, 1, 0.1f), 0) << "equal to the tolerance goes on";
  while (x < 56) base::march_then_bisect_in_bracket(bracket, x, 2, function(x), 1, 0.01f);
  // At 56 the function is -0.7, the first change of sign, so the next point is the middle between
  // 54 and 56.
  base::march_then_bisect_in_bracket(bracket, x, 2, function(x), 1, 0.01f);
  EXPECT_EQ(x, 55);

  Int mode = 0;
  x = 50;
  int passes = 0;
  // A result other than 0 ends the search; the count only guards against one that never ends.
  while (base::march_then_bisect(mode, x, 2, function(x), 1, 0.01f) == 0 && ++passes < 50) {
  }
  EXPECT_NEAR(x, 55.3, 0.01);
}

TEST(ValuePair, comes_back_after_an_iteration_has_changed_it) {
  Real inlet = 12, outlet = 7, store[2] = {};
  base::keep_value_pair(base::PairOperation::keep, inlet, outlet, store);
  inlet = outlet = 0;
  base::keep_value_pair(base::PairOperation::restore, inlet, outlet, store);
  EXPECT_EQ(std::pair(inlet, outlet), std::pair(12.0f, 7.0f));
}

TEST(RangeSearch, goes_back_from_points_without_a_value) {
  struct Case {
    const char* about;
    Real from, to, root;  // values exist between the first two only
    std::optional<Real> answer;
  };
  constexpr Real low = -40, high = 30, start = 5;
  const Case cases[] = {
      {"everywhere a value", -100, 100, 12, 12.0f},
      {"the first step is too long", -100, 13, 12, 12.0f},
      {"the start has no value", -38, -20, -30, -30.0f},
      {"above an end of the values", -100, 10, 12, std::nullopt},
      {"below an end of the values: the high stage is too big there", 0, 100, -7, 0.0f},
      {"below the range", -100, 100, -45, low},
      {"above the range", -100, 100, 35, std::nullopt},
      {"no value at all", 50, 100, 60, std::nullopt},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    // The true slope at the root is -1/25 = -0.04. From 5 with the root at 12, f is about 0.32, so
    // this guess asks for a step of 32 instead of 7.
    base::RangeSearch search(-0.01f);  // a bad guess: the first steps are far too long
    search.begin(low, high);
    std::optional<Real> x = start;
    int passes = 0;
    for (; x && !search.is_closed() && passes < 60; ++passes) {
      const Real f = std::exp((c.root - *x) / 25) - 1;
      const bool has_value = *x >= c.from && *x <= c.to;
      // Near the root, 0.002 in f is 0.05 in x (25 * 0.002), which the tolerance of 0.06 below
      // allows for.
      if (has_value && std::fabs(f) < 0.002f) break;
      x = has_value ? search.next(*x, f) : search.retreat(*x);
    }
    EXPECT_LT(passes, 30);
    // A closed search has no root to offer, so the lowest point with a negative value stands in.
    // With the root at -7 and values only from 0 on, that is 0; if f was positive wherever it had
    // a value, there is no answer.
    if (search.is_closed()) x = search.lowest_negative();
    ASSERT_EQ(x.has_value(), c.answer.has_value());
    EXPECT_NEAR(x.value_or(0), c.answer.value_or(0), 0.06);
  }
}

TEST(RangeSearch, ends_where_the_function_jumps_over_its_root) {
  base::RangeSearch search(-0.04f);
  search.begin(-40, 30);
  Real x = 5;
  // The value never comes closer to zero than 0.05, so only the closing of the bracket can end
  // this loop.
  for (int pass = 0; pass < 50 && !search.is_closed(); ++pass)
    x = search.next(x, x < 8 ? 0.05f + (8 - x) / 25 : (8 - x) / 25 - 0.05f);
  EXPECT_TRUE(search.is_closed());
  const Real found = search.lowest_negative().value_or(0);
  EXPECT_NEAR(found, 8, 0.03);
  EXPECT_NEAR(search.retreat(found).value_or(0), found + 0.2, 0.01) << "it has lost its value since";
}
