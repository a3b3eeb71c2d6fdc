#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "tests/file_texts.h"

/// Runs in a folder of its own, which holds a copy of the shipped exchanger data base and is the data folder too.
class DataBaseTest : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    exchanger::forget_run_state();
    std::filesystem::create_directories(folder_);
    std::filesystem::current_path(folder_);
    for (const std::string name : {"EXCHDATA.II0", "EXCHDATA.DA0", "EXCHDATA.SS0", "TUBEPLAT.IN0", "TUBEPLAT.DA0",
                                   "PIPEDATA.IN0", "PIPEDATA.DA0"})
      std::filesystem::copy_file(DATA_FOLDER "/" + name, name);
    records::poller_state.data_path = folder_.string() + "/";
    records::refrigerant_selection.code = records::medium::r22;
    exchanger::forget_geometry_files();
  }
  void TearDown() override {
    std::filesystem::current_path(before_);
    std::filesystem::remove_all(folder_);
    exchanger::forget_geometry_files();
  }

  /// Writes values one behind the other into a file, from this byte on.
  static void put(const std::string& name, std::size_t offset, const auto&... values) {
    std::ofstream(name, std::ios::app).close();
    std::fstream file(name, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(std::streamoff(offset));
    (file.write(reinterpret_cast<const char*>(&values), sizeof values), ...);
    exchanger::forget_geometry_files();
  }

 private:
  const std::filesystem::path before_ = std::filesystem::current_path();
  const std::filesystem::path folder_ = std::filesystem::temp_directory_path() / ("older" + std::to_string(getpid()));
};
