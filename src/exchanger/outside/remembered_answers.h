#pragma once
#include <string>
#include <vector>

// Within one job other programs are asked the same thing many times, and to start them takes longer than their answer.

namespace exchanger {

/// Answers are remembered while one of these lives, and forgotten with it: until the next job a program or its data may
/// change.
class RememberedAnswers {
 public:
  RememberedAnswers();
  ~RememberedAnswers();
  RememberedAnswers(const RememberedAnswers&) = delete;
  RememberedAnswers& operator=(const RememberedAnswers&) = delete;
};

/// One question to a program: the files of the current folder that it reads, and those by which it answers.
class FileQuestion {
 public:
  /// To be made when the question files are written.
  FileQuestion(const std::vector<std::string>& question_files, std::vector<std::string> answer_files);

  /// Puts the answer files of the same question there again, as if the program had run. False when it has to.
  bool answer_again() const;
  /// Remembers what the program has answered.
  void remember() const;

 private:
  std::string text_;
  std::vector<std::string> answer_files_;
};

}  // namespace exchanger
