/*
 * Exercises SharedFolder, which finds, opens, renames, removes and puts files by name, and
 * HeldFile, which stays with the file it opened whatever becomes of the name. The fixture makes
 * the folder "shared" anew before each test. The last test turns to links in the path itself and
 * sends the same two links through folders, channels and copies while the owner and the rights of
 * their folder change.
 */
#include "platform/shared_folder.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/channels.h"
#include "platform/files.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"

namespace fs = std::filesystem;
using namespace platform;

namespace {

class SharedFolders : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(path);
    fs::create_directory(path);
    folder = SharedFolder(path.string());
  }

  const fs::path path = fs::current_path() / "shared";
  SharedFolder folder;
};

}  // namespace

TEST_F(SharedFolders, take_names_as_they_are_spelled) {
  for (const char* name :
       {"b_inp.xml", "A_INP.XML", "a_INP.XML", "12:30*_INP.XML", "x\\..\\..\\y_INP.XML", "C_OUT.XML"})
    write_file(path / name, name);
  fs::create_directory(path / "D_INP.XML");
  // Sorted by bytes: digits, then capitals, then small letters. The ending counts in any case, as
  // b_inp.xml shows. C_OUT.XML ends otherwise and D_INP.XML is a folder, so these two are what the
  // count at the end finds.
  const std::vector<std::string> found = {"12:30*_INP.XML", "A_INP.XML", "a_INP.XML", "b_inp.xml",
                                          "x\\..\\..\\y_INP.XML"};
  EXPECT_EQ(folder.find("_INP.XML"), found);
  for (const auto& name : found) {
    EXPECT_EQ(folder.open(name).read(100), name);
    EXPECT_TRUE(folder.rename(name, name + "x"));
    EXPECT_TRUE(folder.remove(name + "x"));
  }
  EXPECT_EQ(std::distance(fs::directory_iterator(path), {}), 2) << "each deleted itself only";
}

TEST_F(SharedFolders, follow_no_link) {
  write_file("secret", "x");
  fs::create_symlink(fs::current_path() / "secret", path / "A");
  EXPECT_FALSE(folder.holds_file("A"));
  EXPECT_FALSE(folder.open("A"));
  // The link itself takes the name, so nothing is written through it into "secret".
  EXPECT_EQ(folder.put("A", "y"), put_status::name_taken);
  EXPECT_EQ(text_of("secret"), "x");
}

TEST_F(SharedFolders, show_a_new_file_whole_or_not_at_all) {
  EXPECT_EQ(folder.put("A", "one"), put_status::written);
  EXPECT_EQ(folder.put("A", "two"), put_status::name_taken);
  {
    const FullDisk disk(1000);
    EXPECT_EQ(folder.put("B", std::string(5000, 'x')), put_status::not_written);
  }
  EXPECT_EQ(text_of(path / "A"), "one");
  EXPECT_EQ(std::distance(fs::directory_iterator(path), {}), 1) << "nothing is left over";
}

TEST_F(SharedFolders, tell_which_file_is_in_use) {
  std::ofstream writer(path / "A");
  const HeldFile file = folder.open("A");
  EXPECT_EQ(file.has_writer(), true);
  writer.close();
  EXPECT_EQ(file.has_writer(), false);
  EXPECT_EQ(file.lock(), true);
  // The first handle still has its lock, and a second one on the same file is refused even within
  // one process.
  EXPECT_EQ(folder.open("A").lock(), false);

  EXPECT_TRUE(folder.holds("A", file));
  fs::rename(path / "A", path / "B");
  write_file(path / "A", "another one");
  // The name A now belongs to a new file, while the handle went along to B: holds compares files,
  // not names.
  EXPECT_FALSE(folder.holds("A", file));
  EXPECT_TRUE(folder.holds("B", file));
}

TEST_F(SharedFolders, lead_nobody_into_a_folder_of_this_user) {
  if (geteuid() != 0) GTEST_SKIP() << "only the administrator can lay a link in another user's name";
  constexpr uid_t somebody = 4711;
  const fs::path link = path / "BUP";
  write_file(path / "file", "x");
  fs::create_symlink(path, link);
  fs::create_symlink(path / "file", path / "log");
  // lchown changes the owner of the links themselves and leaves their targets alone.
  for (const auto& name : {link, path / "log"}) ASSERT_EQ(lchown(name.c_str(), somebody, somebody), 0);
  const std::string log = (path / "log").string(), copy = (path / "copy").string();
  struct {
    const char* about;
    uid_t owner;
    fs::perms rights;
    // The first answer is for reading through the link, the second for writing or copying through
    // it. They differ where the links' owner also owns the folder.
    bool leads_in, leads_files_out;
  } cases[] = {
      {"others can't write here", 0, fs::perms(0755), true, true},
      {"their own folder: what they link there may be read", somebody, fs::perms(0755), true, false},
      {"everybody's folder", 0, fs::perms(0777), false, false},
  };
  for (const auto& c : cases) {
    ASSERT_EQ(chown(path.c_str(), c.owner, c.owner), 0);
    fs::permissions(path, c.rights);
    EXPECT_EQ(bool(SharedFolder(link.string())), c.leads_in) << c.about;
    EXPECT_EQ(open_channel(7, log, Opening::read_only) == 0, c.leads_in) << c.about;
    EXPECT_EQ(bool(open_copy_folder(link.string())), c.leads_files_out) << c.about;
    EXPECT_EQ(open_channel(7, log, Opening::append) == 0, c.leads_files_out) << c.about;
    EXPECT_EQ(copy_file(log, copy) == 0, c.leads_files_out) << c.about;
  }
  close_channel(7);
}
