/*
 * Gives window tests a clean start and end: records, run state, event queue and window places are
 * shared by the whole process and would carry over from one test to the next. Derived fixtures
 * call this SetUp first and this TearDown last.
 */
#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "platform/events.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "poller/windows/child_windows.h"
#include "poller/windows/window_geometry.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "unit/run_state.h"

/// A server whose windows have no places from an earlier run.
class WindowTest : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    unit::forget_run_state();
    records::poller_state.program_name = "Kivanta";
    records::poller_state.program_version = "1.40-2009/02/18";
    records::program_paths.data_path_given = true;
    records::program_paths.data_folder = "C:\\WINDOWS\\DATA\\";
    records::settle_data_folder();
    platform::make_folder("C:\\WINDOWS\\DATA");
    // Removes window files that an earlier test wrote, so that their places are not read in again.
    platform::delete_files("C:\\WINDOWS\\DATA\\*.*");
    std::fill(std::begin(poller::window_table.place), std::end(poller::window_table.place), poller::WindowPlace());
    platform::enable_message(platform::MessageKind::timer, true);
    platform::enable_message(platform::MessageKind::field_left, true);
  }
  void TearDown() override {
    poller::close_windows(0);
    platform::clear_events();
    records::reset_records();
    unit::forget_run_state();
  }
};
