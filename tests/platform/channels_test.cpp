/*
 * Exercises numbered channels on real files in the working folder: reading and writing lines, the
 * ways of opening and closing, records of fixed length and a full disk. A test opens a channel,
 * works through its number and usually closes it before it looks at the file. Results arrive as
 * status numbers, 0 for success, with end_of_file and failed transfers kept apart.
 */
#include "platform/channels.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "platform/files.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"

using namespace platform;

namespace {}  // namespace

TEST(Channels, read_lines_of_any_file) {
  std::ofstream("in.txt") << "one  \r\n" << std::string(300, 'x') << "\n\nlast";
  // The file was made as in.txt; a name in capitals must still find it.
  ASSERT_EQ(open_channel(110, "IN.TXT", Opening::existing), 0);
  std::string line;
  EXPECT_EQ(read_line(110, line), 0);
  // The carriage return goes with the line end, but trailing blanks stay. Writing is different:
  // "more  " below ends up without them.
  EXPECT_EQ(line, "one  ");
  EXPECT_EQ(read_line(110, line), 0);
  // The line is cut at 256 characters and the other 44 are dropped; the next read gives the empty
  // line, not the remainder.
  EXPECT_EQ(line, std::string(256, 'x'));
  EXPECT_EQ(read_line(110, line), 0);
  EXPECT_EQ(line, "");
  Text<3> narrow;
  EXPECT_EQ(read_line(110, narrow), 0);
  EXPECT_EQ(narrow, "las");
  EXPECT_EQ(read_line(110, line), end_of_file);
  // What is written now follows the last line, which gets its end.
  EXPECT_EQ(write_line(110, "more  "), 0);
  EXPECT_EQ(close_channel(110), 0);
  EXPECT_TRUE(text_of("in.txt").ends_with("\n\nlast\nmore\n"));
}

TEST(Channels, a_line_that_is_written_becomes_the_last) {
  std::ofstream("cut.txt") << "one\ntwo\nthree\n";
  ASSERT_EQ(open_channel(5, "cut.txt", Opening::existing), 0);
  std::string line;
  read_line(5, line);
  // Writing after the first line cuts off "two" and "three", so the next read meets the end.
  EXPECT_EQ(write_line(5, "new"), 0);
  EXPECT_EQ(read_line(5, line), end_of_file);
  EXPECT_EQ(rewind_channel(5), 0);
  EXPECT_EQ(read_line(5, line), 0);
  EXPECT_EQ(line, "one");
  close_channel(5);
  EXPECT_EQ(text_of("cut.txt"), "one\nnew\n");
}

TEST(Channels, open_only_what_was_asked_for) {
  std::ofstream("there") << "x\n";
  struct Case {
    const char* about;
    const char* name;
    Opening opening;
    Status status;
  };
  const Case cases[] = {
      {"existing, missing", "missing", Opening::existing, 1},
      {"fresh, existing", "there", Opening::fresh, 1},
      {"fresh", "made", Opening::fresh, 0},
      {"any, existing", "there", Opening::any, 0},
      {"a folder", ".", Opening::any, 1},
      {"no name", " ", Opening::any, 1},
      {"no folder", "nowhere/x", Opening::any, 1},
  };
  // The channel is not closed between cases. When "." fails after "there" was opened,
  // channel_is_open must be false, so a failed opening also gives up the earlier file.
  for (const auto& c : cases) {
    EXPECT_EQ(open_channel(7, c.name, c.opening), c.status) << c.about;
    EXPECT_EQ(channel_is_open(7), c.status == 0) << c.about;
  }
  EXPECT_FALSE(file_exists("missing"));
  ASSERT_EQ(open_channel(7, "there", Opening::append), 0);
  write_line(7, "y");
  ASSERT_EQ(open_channel(7, "there", Opening::read_only), 0) << "the file that was open is closed and kept";
  EXPECT_NE(write_line(7, "z"), 0);
  close_channel(7);
  EXPECT_EQ(text_of("there"), "x\ny\n");
  ASSERT_EQ(open_channel(7, "there", Opening::any), 0);
  // Discarding deletes the file. Closing the channel once more still returns 0.
  close_channel(7, Closing::discard);
  EXPECT_FALSE(file_exists("there"));
  EXPECT_EQ(close_channel(7), 0);
}

TEST(Channels, do_not_wait_for_a_pipe_in_a_files_place) {
  // Opening a pipe for reading normally blocks until a writer appears, so a mistake here would
  // show as a test that hangs.
  ASSERT_EQ(mkfifo("JOB_INP.XML", 0666), 0);
  for (const Opening opening : {Opening::existing, Opening::any, Opening::append, Opening::read_only}) {
    EXPECT_EQ(open_channel(110, "JOB_INP.XML", opening), 1);
  }
  EXPECT_EQ(copy_file("JOB_INP.XML", "JOB_COPY.XML"), 2);
}

TEST(Channels, hold_records_by_number) {
  struct Record {
    Int number;
    char text[6];
  };
  // Records are 14 bytes long and numbered from 1, so writing number 3 makes a file of 42 bytes,
  // whatever the size of the data.
  ASSERT_EQ(open_record_channel(100, "records", Opening::any, 14), 0);
  EXPECT_EQ(write_record(100, 3, Record{3, "three"}), 0);
  EXPECT_EQ(write_record(100, 1, Int(77)), 0);
  Record record{};
  EXPECT_EQ(read_record(100, 3, record), 0);
  EXPECT_STREQ(record.text, "three");
  EXPECT_EQ(read_record(100, 2, record), 0) << "a gap holds zero bytes";
  EXPECT_EQ(record.number, 0);
  record.number = 5;
  EXPECT_EQ(read_record(100, 4, record), end_of_file);
  // A read past the end leaves the caller's record as it was.
  EXPECT_EQ(record.number, 5);
  EXPECT_EQ(read_record(100, 0, record), transfer_failed);
  EXPECT_EQ(write_record(100, 2, &record, 15), transfer_failed) << "more than a record";
  close_channel(100);
  EXPECT_EQ(std::filesystem::file_size("records"), 42u);

  // The third record starts at byte 28; 32 bytes leave only its number, and the missing text reads
  // as zeros.
  std::filesystem::resize_file("records", 32);
  ASSERT_EQ(open_record_channel(100, "records", Opening::existing, 14), 0);
  EXPECT_EQ(read_record(100, 3, record), 0) << "the last record may be short";
  EXPECT_EQ(record.number, 3);
  EXPECT_EQ(record.text[0], '\0');
  close_channel(100, Closing::discard);
}

TEST(Channels, tell_when_the_disk_was_full) {
  // 20 lines of 18 bytes make 360, more than the 100 that fit. The writes themselves are not
  // checked; the loss must show when flushing and again when closing.
  const FullDisk disk(100);
  ASSERT_EQ(open_channel(111, "log", Opening::fresh), 0);
  for (int i = 0; i < 20; ++i) write_line(111, "a line of the log");
  EXPECT_EQ(flush_channel(111), 1);
  EXPECT_EQ(close_channel(111), 1);
  ASSERT_EQ(open_record_channel(111, "log.rec", Opening::fresh, 200), 0);
  write_record(111, 1, Int(1));
  EXPECT_EQ(close_channel(111), 1);
}
