#include "records/data_folder.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include "platform/registry.h"
#include "records/instances.h"

using namespace records;

TEST(DataFolder, comes_from_the_first_source_that_knows_it) {
  constexpr const char* key = "HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera";
  const std::string built = getenv("QRCDATA");
  const auto settled = [](std::string_view given = "") {
    poller_state.data_path = given;
    settle_data_folder();
    return poller_state.data_path.str();
  };
  reset_records();
  setenv("QRCDATA", "   ", 1);
  EXPECT_EQ(settled(), "C:\\NRVQRC\\DATA\\") << "a blank variable counts as missing";
  EXPECT_EQ(poller_state.user_data_file, "C:\\NRVQRC\\DATA\\CMP3USER.DAT");
  EXPECT_EQ(poller_state.product_file_stem, "C:\\NRVQRC\\DATA\\DRAV1");
  setenv("\x15#QRCDATA", "F:\\Y\\", 1);
  EXPECT_EQ(settled(), "F:\\Y\\");
  setenv("QRCDATA", "E:\\X\\", 1);
  EXPECT_EQ(settled(), "E:\\X\\");
  ASSERT_EQ(platform::IOsRegistryPut(key, "DataDir", "D:\\TABLES\\"), 0);
  EXPECT_EQ(settled("whatever"), "D:\\TABLES\\");
  EXPECT_EQ(settled("default"), "C:\\NRVQRC\\DATA\\");
  program_paths.data_path_given = true;
  program_paths.data_folder = "F:\\DATA\\";
  EXPECT_EQ(settled("default"), "F:\\DATA\\") << "the command line wins";
  EXPECT_TRUE(poller_state.system_text.view().starts_with("WIN32-GUI"));

  reset_records();
  ASSERT_EQ(platform::write_registry("software\\VELD Vurozuderevev\\Calvera", "DataDir", built), 0);
  setenv("QRCDATA", built.c_str(), 1);
  unsetenv("\x15#QRCDATA");
}
