#pragma once
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "kestofluids/message_box.h"

namespace test {

/// Collects the message boxes while it lives.
class Boxes {
 public:
  Boxes() : before_(kestofluids::message_box) {
    titles.clear();
    texts.clear();
    kestofluids::message_box = [](std::string_view title, std::string_view text) {
      titles.emplace_back(title);
      texts.emplace_back(text);
    };
  }
  ~Boxes() { kestofluids::message_box = before_; }

  /// A line "title: text" for each.
  std::string all() const {
    std::string lines;
    for (std::size_t i = 0; i < titles.size(); ++i) lines += titles[i] + ": " + texts[i] + "\n";
    return lines;
  }
  bool say(std::string_view part) const { return all().find(part) != std::string::npos; }

  using Titles = std::vector<std::string>;
  static inline Titles titles;
  static inline std::vector<std::string> texts;

 private:
  kestofluids::MessageBox before_;
};

/// A test that has the message switch on, whatever the one before it left.
class WithBoxes : public testing::Test, public Boxes {
 protected:
  WithBoxes() { kestofluids::messages_on = true; }
  ~WithBoxes() override { kestofluids::messages_on = true; }
};

}  // namespace test
