/*
 * Checks how names with drives, backslashes and any case are turned into real paths and back, and
 * how folders are made and entered. The fixture makes C/Work/Poller below root_folder() and stands
 * in C/Work, since names without a drive or a leading separator depend on the current folder. That
 * folder belongs to the whole process, so it is put back after each test.
 */
#include "platform/paths.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/folders.h"

namespace fs = std::filesystem;
using namespace platform;

namespace {

/// A drive with a folder in mixed case, and the current folder in it.
class Paths : public testing::Test {
 protected:
  void SetUp() override {
    before_ = fs::current_path();
    fs::create_directories(root() / "C/Work/Poller");
    fs::current_path(root() / "C/Work");
  }
  void TearDown() override { fs::current_path(before_); }
  static fs::path root() { return root_folder(); }

 private:
  fs::path before_;
};

}  // namespace

TEST_F(Paths, names_lie_on_drives_whatever_their_case) {
  struct Case {
    const char *about, *name, *path;
  };
  // Levels that exist take their spelling from the disk, and missing ones stay as typed: WORK
  // becomes Work, but JOB.XML is kept. Going up stops at the drive, so surplus .. parts are
  // dropped.
  const Case cases[] = {
      {"case of every level", "c:\\WORK\\poller\\JOB.XML", "C/Work/Poller/JOB.XML"},
      {"closing separator and padding", "C:\\WORK\\   ", "C/Work"},
      {"either separator", "C:/work//POLLER\\.\\x", "C/Work/Poller/x"},
      {"the drive itself", "C:", "C"},
      {"a drive that is missing", "d:\\DATA", "D/DATA"},
      {"the current drive", "\\work\\A B", "C/Work/A B"},
      {"the current folder", "poller\\x", "C/Work/Poller/x"},
      {"a server", "\\\\Server\\share\\x", "network/Server/share/x"},
      {"up inside the drive", "C:\\WORK\\..\\X", "C/X"},
      {"never out of the drive", "C:\\..\\..\\..\\etc\\passwd", "C/etc/passwd"},
      {"nor from the current folder", "..\\..\\..\\..\\..\\etc", "C/etc"},
      {"nor out of the share's machine", "\\\\..\\..\\C\\x", "network/C/x"},
  };
  for (const auto& c : cases) EXPECT_EQ(host_path(c.name), root() / c.path) << c.about;
  EXPECT_EQ(host_path("   "), "");
  EXPECT_EQ(host_path("/dev/null"), "/dev/null") << "a path of the machine is taken as it stands";
}

TEST_F(Paths, the_exact_spelling_wins) {
  fs::create_directories(root() / "C/Twice/x");
  fs::create_directories(root() / "C/TWICE/y");
  EXPECT_EQ(host_path("C:\\Twice"), root() / "C/Twice");
  EXPECT_EQ(host_path("C:\\TWICE"), root() / "C/TWICE");
  // With no exact match the choice must not depend on the order in which the disk lists its
  // entries. TWICE comes before Twice when sorted by character code.
  EXPECT_EQ(host_path("C:\\twice"), root() / "C/TWICE") << "the same one at every call";
}

TEST_F(Paths, have_a_name_of_the_system) {
  EXPECT_EQ(system_path((root() / "C/Work/Poller").string()), "C:\\Work\\Poller");
  EXPECT_EQ(system_path((root() / "network/S/x").string()), "\\\\S\\x");
  // A path outside the drives keeps its leading slash. By that slash host_path() can tell it from
  // a name on the current drive and turn it back.
  EXPECT_EQ(system_path("/tmp/jobs"), "/tmp\\jobs");
  EXPECT_EQ(host_path("/tmp\\jobs"), "/tmp/jobs");
}

TEST_F(Paths, a_drive_may_be_a_link) {
  const auto elsewhere = root() / "elsewhere";
  fs::create_directories(elsewhere / "JOBS");
  fs::create_directory_symlink(elsewhere, root() / "E");
  // The system reports the current folder with links resolved, here as elsewhere/JOBS. It has to
  // be led back to drive E, or callers would get a path they cannot use as a drive name.
  ASSERT_EQ(change_folder("E:\\jobs"), 0);
  char drive;
  std::string folder;
  ASSERT_EQ(find_current_folder(drive, folder), 0);
  EXPECT_EQ(folder, "E:\\JOBS\\");
  EXPECT_EQ(drive, 'E');
  // Drives count from 0 for A, so E is 4.
  EXPECT_EQ(current_drive(), 4);
}

TEST_F(Paths, folders_are_made_level_by_level) {
  EXPECT_EQ(make_folder("C:\\New one\\B\\C\\"), 0);
  EXPECT_TRUE(fs::is_directory(root() / "C/New one/B/C"));
  EXPECT_TRUE(folder_exists("c:\\NEW ONE\\b"));
  EXPECT_EQ(make_folder("C:\\New one\\B\\C"), 0) << "it is there already";
  // Making folders must not move the current one. canonical() resolves links, as the system does
  // for the current folder.
  EXPECT_EQ(fs::current_path(), fs::canonical(root() / "C/Work"));
  std::ofstream(root() / "C/file") << "x";
  // A file stands where a folder would be needed.
  EXPECT_EQ(make_folder("C:\\file\\sub"), 3);
  EXPECT_EQ(make_folder("  "), 3);
  EXPECT_EQ(change_folder("C:\\file"), 1);
  EXPECT_EQ(change_folder(""), 1);
  EXPECT_EQ(change_folder("\\"), 0);
  EXPECT_EQ(fs::current_path(), fs::canonical(root() / "C"));
}
