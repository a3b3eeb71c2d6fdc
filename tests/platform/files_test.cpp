/*
 * Checks searching, copying, renaming and deleting files under drive names such as C:\JOBS, which
 * lie in a real folder below root_folder(). The fixture builds the same small C drive anew before
 * each test. Most checks go through the platform's names; where the true spelling or the number of
 * entries matters, the tests look into the real folder directly.
 */
#include "platform/files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/folders.h"
#include "platform/paths.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"
#include "tests/processes.h"

namespace fs = std::filesystem;
using namespace platform;

namespace {

void put(const std::string& name, const std::string& content) {
  std::ofstream(host_path(name)) << content;
}

std::string get(const std::string& name) {
  return text_of(host_path(name));
}

// Walks through a search the way callers must: mode 1 starts it with the pattern, mode 2 fetches
// the next match, and a status other than 0 ends it. By then the name must have been emptied.
std::vector<std::string> find_all(std::string_view pattern) {
  std::vector<std::string> names;
  FoundFile found;
  for (Status status = search_files(1, pattern, found); status == 0; status = search_files(2, pattern, found)) {
    names.push_back(found.name);
  }
  EXPECT_EQ(found.name, "");
  return names;
}

class Files : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(root_folder() + "/C");
    // A folder whose name fits the pattern for files, to show which functions list it and which
    // leave it alone. Making it also makes JOBS, which the files below need.
    make_folder("C:\\JOBS\\SUB_INP.XML");
    for (const char* name : {"b_inp.xml", "A_INP.XML", "c.txt", "noend", "A_INP.XMLX"}) {
      put("C:\\JOBS\\" + std::string(name), "x");
    }
  }
};

}  // namespace

TEST_F(Files, are_found_by_patterns_in_any_case_sorted) {
  using Names = std::vector<std::string>;
  // Blanks after the pattern do not count, and the folder part comes back as it was typed. Sorting
  // ignores case: A, b, SUB.
  EXPECT_EQ(find_all("c:\\jobs\\*_inp.xml  "),
            (Names{"c:\\jobs\\A_INP.XML", "c:\\jobs\\b_inp.xml", "c:\\jobs\\SUB_INP.XML"}));
  EXPECT_EQ(find_all("C:\\JOBS\\?.*"), (Names{"C:\\JOBS\\c.txt"}));
  // The pattern *.* also fits a name without a dot.
  EXPECT_EQ(find_all("C:\\JOBS\\no*.*"), (Names{"C:\\JOBS\\noend"}));
  EXPECT_EQ(find_all("C:\\JOBS\\C.TXT"), (Names{"C:\\JOBS\\c.txt"}));
  EXPECT_EQ(find_all("C:\\NOWHERE\\*.*"), Names{});
  ASSERT_EQ(change_folder("C:\\JOBS"), 0);
  EXPECT_EQ(find_all("c.t*"), (Names{"C:\\JOBS\\c.txt"})) << "the current folder becomes the folder part";
  EXPECT_EQ(find_all("\\jobs\\c.t*"), (Names{"C:\\jobs\\c.txt"}));
  // Leaves C:\JOBS again, because a later SetUp in this process deletes the tree that would be its
  // current folder.
  change_folder(root_folder());

  FoundFile found;
  // Neither an unknown mode nor a blank pattern starts a search.
  EXPECT_EQ(search_files(3, "*", found), 1);
  EXPECT_EQ(search_files(1, "  ", found), 1);
}

TEST_F(Files, tell_size_date_and_attributes) {
  put("C:\\JOBS\\five", "12345");
  // The second entry is the time of the last change. At noon UTC the local date is the same from
  // 12 hours behind to 11 hours ahead, so the check does not depend on the time zone.
  const timespec noon[2] = {{0, 0}, {1241697600, 0}};  // 7 May 2009, 12:00 UTC
  utimensat(AT_FDCWD, host_path("C:\\JOBS\\five").c_str(), noon, 0);
  EXPECT_EQ(file_size("C:\\JOBS\\FIVE"), 5);
  EXPECT_EQ(file_size("C:\\JOBS\\six"), -999);
  Text<10> date;
  Text<8> time;
  find_file_time("C:\\JOBS\\five", date, time);
  EXPECT_EQ(date, "2009/05/07");
  find_file_time("C:\\JOBS\\six", date, time);
  EXPECT_TRUE(date.blank() && time.blank());

  EXPECT_EQ(set_file_attributes(read_only, "C:\\JOBS\\five"), 0);
  FoundFile found;
  EXPECT_EQ(search_files(1, "C:\\JOBS\\five", found), 0);
  EXPECT_EQ(found.attributes, archive | read_only);
  EXPECT_EQ(set_file_attributes(0, "C:\\JOBS\\six"), 3);

  char byte = 0x23;
  Int flags[8];
  convert_bits(1, byte, flags);
  // The lowest bit comes first: 0x23 is 0010 0011 in binary, so flags 0, 1 and 5 are set.
  EXPECT_EQ(std::vector<Int>(flags, flags + 8), (std::vector<Int>{1, 1, 0, 0, 0, 1, 0, 0}));
  convert_bits(2, byte, flags);
  EXPECT_EQ(byte, 0x23);
}

TEST_F(Files, are_deleted_by_pattern_but_folders_stay) {
  // Read-only does not keep a file from being deleted by the pattern below.
  set_file_attributes(read_only, "C:\\JOBS\\A_INP.XML");
  EXPECT_EQ(delete_files("C:\\JOBS\\*_INP.XML"), 0);
  EXPECT_FALSE(file_exists("C:\\JOBS\\A_INP.XML"));
  EXPECT_TRUE(folder_exists("C:\\JOBS\\SUB_INP.XML"));
  EXPECT_TRUE(file_exists("C:\\JOBS\\A_INP.XMLX"));
  // A pattern without any match is a success, an empty one is an error.
  EXPECT_EQ(delete_files("C:\\JOBS\\nothing*"), 0);
  EXPECT_EQ(delete_files(""), 1);
}

TEST_F(Files, a_client_cannot_delete_neighbours_by_a_wildcard_in_a_name) {
  // Linux allows a file that is really called *. It is written past host_path(). If a search
  // returned this name and a caller passed it on for deletion, it could act as a pattern and take
  // the neighbours along.
  std::ofstream(root_folder() + "/C/JOBS/*") << "hostile";
  for (const auto& name : find_all("C:\\JOBS\\*")) EXPECT_EQ(name.find('*'), std::string::npos) << name;
  EXPECT_EQ(delete_file("C:\\JOBS\\*"), 0);
  EXPECT_TRUE(file_exists("C:\\JOBS\\c.txt"));
}

TEST_F(Files, are_copied_over_existing_ones) {
  std::string target;
  EXPECT_EQ(make_folder("C:\\BUP"), 0);
  // With *.* as its name the target takes the name of the source, and the third argument tells the
  // caller the path that came out.
  EXPECT_EQ(copy_file("C:\\JOBS\\c.txt", "C:\\BUP\\*.*", &target), 0);
  EXPECT_EQ(target, "C:\\BUP\\c.txt");
  put("C:\\JOBS\\c.txt", "newer");
  EXPECT_EQ(copy_file("C:\\JOBS\\C.TXT", "C:\\bup\\c.TXT"), 0);
  EXPECT_EQ(get("C:\\BUP\\c.txt"), "newer");
  // Status 1 stands for a source without a file name, 2 for a copy that failed, be it for a
  // missing source or a missing target folder.
  EXPECT_EQ(copy_file("C:\\JOBS\\", "C:\\BUP\\x"), 1);
  EXPECT_EQ(copy_file("C:\\JOBS\\gone", "C:\\BUP\\x"), 2);
  EXPECT_EQ(copy_file("C:\\JOBS\\c.txt", "C:\\NOWHERE\\x"), 2);
}

TEST_F(Files, a_copy_onto_a_full_disk_keeps_the_old_target) {
  put("C:\\JOBS\\big", std::string(5000, 'x'));
  put("C:\\JOBS\\old", "old");
  {
    // Lives only to the end of this block, so the checks after it run without the limit. The 5000
    // bytes do not fit into 1000.
    const FullDisk disk(1000);
    EXPECT_EQ(copy_file("C:\\JOBS\\big", "C:\\JOBS\\old"), 2);
  }
  EXPECT_EQ(get("C:\\JOBS\\old"), "old");
  // SetUp leaves five files and one folder; big and old make eight. A half-written copy would be
  // the ninth.
  EXPECT_EQ(std::distance(fs::directory_iterator(root_folder() + "/C/JOBS"), {}), 8) << "nothing is left over";
}

TEST_F(Files, a_rename_never_overwrites) {
  // Names that differ only in case count as the same file, so NOEND is already taken by noend.
  EXPECT_EQ(rename_file("C:\\JOBS\\c.txt", "C:\\JOBS\\NOEND"), 1);
  EXPECT_EQ(get("C:\\JOBS\\noend"), "x");
  EXPECT_EQ(rename_file("C:\\JOBS\\c.txt", "C:\\JOBS\\C.TXT"), 0) << "another spelling of its own name";
  EXPECT_TRUE(fs::exists(root_folder() + "/C/JOBS/C.TXT"));
  EXPECT_EQ(rename_file("C:\\JOBS\\C.TXT", "C:\\JOBS\\D.TXT"), 0);
  EXPECT_EQ(rename_file("C:\\JOBS\\C.TXT", "C:\\JOBS\\E.TXT"), 1);
}

TEST_F(Files, move_between_disks) {
  // Must be a writable array, since mkdtemp() puts the real name in place of the X's.
  char other_disk[] = "/dev/shm/refrigeration_test_XXXXXX";
  struct stat here, there;
  // Different device numbers prove that the move crosses file systems, where the system's plain
  // rename fails and the content has to be copied. Without a second one the test would show
  // nothing.
  if (!mkdtemp(other_disk) || stat(".", &here) != 0 || stat(other_disk, &there) != 0 || here.st_dev == there.st_dev) {
    GTEST_SKIP() << "this machine has one disk only";
  }
  const std::string folder = other_disk;
  put("C:\\JOBS\\c.txt", "moved");
  EXPECT_EQ(rename_file("C:\\JOBS\\c.txt", folder + "\\C.TXT"), 0);
  EXPECT_FALSE(file_exists("C:\\JOBS\\c.txt"));
  EXPECT_EQ(get(folder + "\\C.TXT"), "moved");
  EXPECT_EQ(rename_file("C:\\JOBS\\noend", folder + "\\c.txt"), 1) << "there is one already";
  EXPECT_TRUE(file_exists("C:\\JOBS\\noend"));
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1) << "nothing is left over";
  fs::remove_all(folder);
}

TEST_F(Files, of_many_processes_one_gets_each_file) {
  constexpr int claimants = 6, jobs = 100;
  for (int job = 0; job < jobs; ++job) put("C:\\JOBS\\job" + std::to_string(job), "x");
  int results[2];
  ASSERT_EQ(pipe(results), 0);
  // Six processes try to rename the same 100 files, and a rename that returns 0 is a claim. Writes
  // this short go into a pipe in one piece, so the counts cannot mix.
  run_in_processes(claimants, [&] {
    int claimed = 0;
    for (int job = 0; job < jobs; ++job) {
      const auto name = "C:\\JOBS\\job" + std::to_string(job);
      claimed += rename_file(name, name + "_WRK") == 0;
    }
    [[maybe_unused]] const auto told = write(results[1], &claimed, sizeof claimed);
  });
  int sum = 0;
  for (int i = 0; i < claimants; ++i) {
    int claimed = 0;
    ASSERT_EQ(read(results[0], &claimed, sizeof claimed), ssize_t(sizeof claimed));
    sum += claimed;
  }
  // A smaller sum means that a file was lost to everyone, a larger one that two processes both
  // believed they had it.
  EXPECT_EQ(sum, jobs);
}
