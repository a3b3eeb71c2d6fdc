/*
 * Rates one plate chiller twice, first by the ordinary way and then with the library's steps, and
 * compares temperatures and capacity.
 */
#include "enginelib/library_steps.h"

#include "batch/batch_run.h"
#include "tests/unit/unit_job.h"

namespace {

class LibrarySteps : public UnitTest {};

/// In a process of its own: what the library hands in can't be taken back.
TEST_F(LibrarySteps, APlateChillerIsRatedInProcessAsOnTheServer) {
  const UnitJob job("plate_chiller_unit");
  ASSERT_EQ(compute(job), 0);
  const auto server = high();

  const auto in_library = [&] {
    read(job);
    enginelib::hand_in_library_steps();
    records::unit_run_flags = {};
    batch::compute_batch_unit();
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NEAR(high().evaporating_temperature, server.evaporating_temperature, 0.05);
    EXPECT_NEAR(high().condensing_temperature, server.condensing_temperature, 0.05);
    EXPECT_NEAR(high().cooling_capacity / server.cooling_capacity, 1, 0.002);
    // The parent can't see expectations that fail in the child, so they become its exit code.
    // _exit skips the exit handlers inherited from the parent.
    _exit(HasFailure());
  };
  EXPECT_EXIT(in_library(), testing::ExitedWithCode(0), "");
}

}  // namespace
