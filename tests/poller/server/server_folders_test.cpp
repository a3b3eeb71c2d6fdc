/*
 * Checks how real servers deal with their folders: data below a long path, an own folder that
 * vanishes between jobs, during one or while another server takes it over, and a folder for copies
 * that has to be made. The tests delete or replace folders under running servers and then judge by
 * the answers and logs in the work folder.
 */
#include "tests/poller/server_process.h"

// Where a server finds its data and leaves its copies.

class ServerFolders : public ServerTest {};

TEST_F(ServerFolders, of_data_may_lie_below_a_long_path) {
  // Grows to at least 200 characters; the data folder itself is only linked in at the end of the
  // path.
  fs::path data = root;
  while (data.string().size() < 200) data /= "refrigeration";
  fs::create_directories(data);
  fs::create_directory_symlink(DATA_FOLDER, data / "DATA");
  start({"DPATH=" + (data / "DATA").string()});
  add_job("UNIT", example("ammonia_screw_unit"));
  add_job("CHILLER", example("chiller_selection"));
  ASSERT_TRUE(wait_until([&] { return is_answered("UNIT") && is_answered("CHILLER"); })) << logs();
  EXPECT_NE(answer("UNIT").find("<power_consumption>"), std::string::npos) << answer("UNIT");
  EXPECT_NE(answer("CHILLER").find("<selected_chiller>"), std::string::npos) << answer("CHILLER");
}

TEST_F(ServerFolders, of_its_own_files_may_be_deleted_while_it_runs) {
  start();
  // The second job is the one that counts, as it comes after the folder was deleted.
  for (const char* job : {"FIRST", "SECOND"}) {
    add_job(job, example("plate_chiller_unit"));
    ASSERT_TRUE(wait_until([&] { return is_answered(job); })) << logs();
    EXPECT_EQ(answer(job).find("COMPUTATION_ERROR"), std::string::npos) << answer(job);
    fs::remove_all(root / "C/WORK/POLLER_001");
  }
}

TEST_F(ServerFolders, of_its_own_files_may_be_deleted_during_a_job) {
  start();
  add_job("A", example("chiller_selection"));
  // The working file shows that the job has been taken. A job that is answered between two looks
  // would never show it, hence the second condition.
  ASSERT_TRUE(wait_until([&] { return fs::exists(work / "A_WRK.XML") || is_answered("A"); })) << logs();
  // The server may be writing into the folder meanwhile; with an error code a failed removal does
  // not throw and end the test.
  std::error_code in_use;
  fs::remove_all(root / "C/WORK/POLLER_001", in_use);
  constexpr int soon = 25;  // s, less than a job waits on a full disk
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); }, soon)) << logs();
  EXPECT_NE(answer("A").find("<selected_chiller>"), std::string::npos) << answer("A");
}

TEST_F(ServerFolders, of_its_own_files_are_never_shared) {
  const fs::path own = root / "C/WORK/POLLER_001";
  // Linux shows the current folder of a process as a link. For a deleted folder the link's text
  // gets an addition, so it equals no existing path; for a process that has ended the result is
  // empty.
  const auto current_folder = [](pid_t server) {
    std::error_code ended;
    return fs::read_symlink("/proc/" + std::to_string(server) + "/cwd", ended);
  };
  const pid_t first = start();
  ASSERT_TRUE(wait_until([&] { return current_folder(first) == own; }));
  kill(first, SIGSTOP);  // a busy server notices nothing either
  fs::remove_all(own);
  // The first server is stopped and its folder gone, so the second can take number 1 and a new
  // folder of the same path.
  const pid_t second = start({"POLLER_NUMBER=1"});
  ASSERT_TRUE(wait_until([&] { return current_folder(second) == own; }));
  kill(first, SIGCONT);
  // Once it runs again, the first server has to notice the loss and move to a folder that exists,
  // but not to the one the second now has.
  EXPECT_TRUE(wait_until([&] { return fs::exists(current_folder(first)); })) << logs();
  EXPECT_NE(current_folder(first), own);
  // With the second server gone, only the first can answer the job.
  stop(second);
  add_job("A", example("plate_chiller_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); })) << logs();
  EXPECT_EQ(answer("A").find("COMPUTATION_ERROR"), std::string::npos) << answer("A");
}

TEST_F(ServerFolders, of_copies_are_made_when_they_are_missing) {
  const std::string settings = text_of(root / "registry.txt");
  write_file(root / "registry.txt", replaced(settings, "POLLER\\BUP", "COPIES\\SAFE"));
  const pid_t server = start();
  add_job("A", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); }));
  // The answer may be there before its copy, so the copy is looked for after the server has ended.
  stop(server);
  EXPECT_TRUE(fs::exists(root / "C/WORK/COPIES/SAFE/A_OUT.XML"));

  fs::remove_all(root / "C/WORK/COPIES");
  // A plain file with the name of the parent folder makes it impossible to create the folder for
  // copies; the server must report that in its log.
  write_file(root / "C/WORK/COPIES", "in the way");
  start();
  const std::string event = "folder not usable - C:\\WORK\\COPIES\\SAFE\\";
  EXPECT_TRUE(wait_until([&] { return logs().find(event) != std::string::npos; }, 20)) << logs();
}
