#pragma once
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "kestofluids/message_box.h"

namespace test {

/// Collects the message boxes of a test.
class WithBoxes : public testing::Test {
 protected:
  void SetUp() override {
    titles.clear();
    kestofluids::messages_on = true;
    kestofluids::message_box = [](std::string_view title, std::string_view text) {
      titles.emplace_back(title);
      last_text = text;
    };
  }
  void TearDown() override {
    kestofluids::messages_on = true;
    kestofluids::message_box = kestofluids::write_to_standard_error;
  }

  using Titles = std::vector<std::string>;
  static inline Titles titles;
  static inline std::string last_text;
};

}  // namespace test
