#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>

// Every test program works in a folder of its own, with drives and a registry of its own, and on the built data folder.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  char folder[] = "/tmp/refrigeration_test_XXXXXX";
  if (!mkdtemp(folder)) return 1;
  setenv("QRCROOT", folder, 1);
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  std::filesystem::current_path(folder);
  const int result = RUN_ALL_TESTS();
  std::filesystem::current_path("/");
  std::filesystem::remove_all(folder);
  return result;
}
