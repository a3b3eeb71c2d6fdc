/*
 * Checks how XML documents are started, filled and finished, by comparing the files on disk, the
 * returned status and the shared nesting level. Elements are written between a start and a finish
 * operation, either straight to a channel or into lines held in memory. The file name comes from
 * the project title, so each test sets the title first.
 */
#include "elements/document.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "elements/element_lines.h"
#include "platform/folders.h"
#include "records/project_data.h"
#include "records/xml_queue_state.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"

using elements::DocumentOperation;

namespace {

// The status starts at -1, so an operation that forgets to set it fails both the checks for 0 and
// those for 1.
Status run(DocumentOperation operation) {
  Status status = -1;
  elements::open_or_close_document(operation, status);
  return status;
}

const std::string head = "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n";

/// Works in a folder of its own whose name holds a blank.
class Document : public testing::Test {
 protected:
  void SetUp() override {
    // Clears what an interrupted run may have left, since the tests compare whole files.
    std::filesystem::remove_all("MY WORK");
    std::filesystem::create_directory("MY WORK");
    std::filesystem::current_path("MY WORK");
    // Stands for a document that is already being written around this one. Its level must come
    // back after finishing.
    records::xml_queue_state.nesting_level = 6;
  }
  void TearDown() override { std::filesystem::current_path(".."); }
};

}  // namespace

TEST_F(Document, written_directly_keeps_the_level_of_the_outer_one) {
  records::project_data.project_title = "MY JOB";
  ASSERT_EQ(run(DocumentOperation::start_work_output), 0);
  elements::write_text({elements::ElementMode::write, elements::document_channel}, "a", "1");
  ASSERT_EQ(run(DocumentOperation::finish_work_output), 0);
  // The blank in the title becomes an underscore in the file name.
  EXPECT_EQ(text_of("MY_JOB.WRK"), head + "<CALVERA_OUTPUT>\n  <a>1</a>\n</CALVERA_OUTPUT>\n");
  EXPECT_EQ(records::xml_queue_state.nesting_level, 6);
}

TEST_F(Document, collected_in_memory_can_grow_and_be_written_again) {
  records::project_data.project_title = "COLLECTED";
  ASSERT_EQ(run(DocumentOperation::start_in_memory), 0);
  elements::write_text({elements::ElementMode::append}, "a", "1");
  ASSERT_EQ(run(DocumentOperation::finish_in_memory), 0);
  EXPECT_EQ(text_of("COLLECTED.XML"), head + "<CALVERA_OUTPUT>\n  <a>1</a>\n</CALVERA_OUTPUT>\n");
  // Finishing does not seal the collected lines: a later element still lands before the one
  // closing tag. It has no indent, because the outermost section is already closed.
  elements::write_text({elements::ElementMode::append}, "b", "2");
  ASSERT_EQ(run(DocumentOperation::finish_in_memory), 0);
  EXPECT_EQ(text_of("COLLECTED.XML"), head + "<CALVERA_OUTPUT>\n  <a>1</a>\n<b>2</b>\n</CALVERA_OUTPUT>\n");
}

TEST_F(Document, titles_from_jobs_stay_in_the_folder_and_delete_nothing_else) {
  // One file beside the documents and one a folder above are the witnesses: a title such as * or
  // ..\OUTSIDE must neither delete nor overwrite them.
  std::ofstream("NEIGHBOUR.XML") << "kept";
  std::ofstream("../OUTSIDE.XML") << "kept";
  struct Case {
    const char *title, *file;
  };
  // Backslash, colon and asterisk each become an underscore while dots stay, so C:\X turns into
  // C__X.
  const Case cases[] = {{"..\\OUTSIDE", ".._OUTSIDE.XML"}, {"*", "_.XML"}, {"C:\\X", "C__X.XML"}, {"", "_.XML"}};
  for (const auto& c : cases) {
    records::project_data.project_title = c.title;
    EXPECT_EQ(run(DocumentOperation::start_output), 0) << c.title;
    EXPECT_EQ(run(DocumentOperation::finish_output), 0) << c.title;
    EXPECT_TRUE(std::filesystem::exists(c.file)) << c.file;
  }
  EXPECT_EQ(text_of("NEIGHBOUR.XML"), "kept");
  EXPECT_EQ(text_of("../OUTSIDE.XML"), "kept");
}

TEST_F(Document, failures_show_in_the_status) {
  records::xml_queue_state.document_file = "C:\\NOT THERE\\PLATES.XML";
  EXPECT_EQ(run(DocumentOperation::start_plate_and_shell), 1);
  // A start that failed must not change the level, since no finish will restore it.
  EXPECT_EQ(records::xml_queue_state.nesting_level, 6);
  EXPECT_EQ(run(DocumentOperation::finish_plate_and_shell), 1) << "nothing was started";

  const FullDisk disk(20);
  records::project_data.project_title = "LOST";
  // The status of the start is not checked here; the loss has to show in the finish at the latest.
  run(DocumentOperation::start_output);
  EXPECT_EQ(run(DocumentOperation::finish_output), 1) << "a cut-off document is no success";
}
