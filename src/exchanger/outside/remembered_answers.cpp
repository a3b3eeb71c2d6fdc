/*
 * Keeps the texts of answer files in a map shared by the whole process, under a key made of the
 * names and texts of the question files. A caller builds the question, tries answer_again, and
 * where that says false runs the program and then calls remember.
 */
#include "exchanger/outside/remembered_answers.h"

#include <map>
#include <optional>
#include <utility>

#include "base/whole_file.h"
#include "platform/files.h"
#include "platform/paths.h"

namespace exchanger {
namespace {

/// The texts of the answer files; nothing for one that was not there.
using Answer = std::vector<std::optional<std::string>>;

std::map<std::string, Answer> answers;
bool remembers = false;

std::optional<std::string> text_of(const std::string& file) {
  return base::read_whole_file(platform::host_path(file));
}

bool put_file(const std::string& name, const std::optional<std::string>& text) {
  return (text ? platform::write_whole_file(name, *text) : platform::delete_file(name)) == 0;
}

}  // namespace

RememberedAnswers::RememberedAnswers() {
  remembers = true;
}

RememberedAnswers::~RememberedAnswers() {
  remembers = false;
  answers.clear();
}

FileQuestion::FileQuestion(const std::vector<std::string>& question_files, std::vector<std::string> answer_files)
    : answer_files_(std::move(answer_files)) {
  // With remembers false the map is empty too, so answer_again then finds nothing for the empty
  // key.
  if (!remembers) return;
  // The zero bytes keep "ab" + "c" apart from "a" + "bc"; a missing file counts as an empty one.
  for (const std::string& file : question_files) text_ += file + '\0' + text_of(file).value_or("") + '\0';
}

bool FileQuestion::answer_again() const {
  const auto known = answers.find(text_);
  if (known == answers.end()) return false;
  bool written = true;
  for (std::size_t i = 0; i < answer_files_.size(); ++i) written &= put_file(answer_files_[i], known->second[i]);
  return written;
}

void FileQuestion::remember() const {
  if (!remembers) return;
  Answer& answer = answers[text_];
  answer.clear();
  for (const std::string& file : answer_files_) answer.push_back(text_of(file));
}

}  // namespace exchanger
