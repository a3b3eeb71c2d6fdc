/*
 * Checks how a file of refrigerant constants gets into the shared record loaded: where it is
 * looked for, which ways of writing numbers are accepted, and what remains after a failed read.
 * The tests write r290.dat into the current folder, so the fixture has to delete it again; left
 * there, it would be taken before the data folder's file by later tests.
 */
#include <filesystem>
#include <fstream>

#include "kestofluids/ruroduru_coefficients.h"
#include "kestofluids/ruroduru_files.h"
#include "tests/kestofluids/boxes.h"

namespace kestofluids {
namespace {

using namespace refrigerant;

struct Files : test::WithBoxes {
  void TearDown() override {
    std::filesystem::remove("r290.dat");
    own_data_folder.clear();
    // An index of 0 means that no set is loaded, so the next test reads its constants afresh.
    RurodUruIndex = 0;
  }
};

// With commas, values that go on in the next line, remarks behind them, and the line ends of DOS.
const std::string own_propane =
    "title\r\nheading\r\n188.5, 1E-5  remark\r\nBWR\r\n1 2 3\r\n\r\n4,5,6,7\r\nVP\r\n1 2 3 4 5 6 7 8\r\n"
    "CV0\r\n0 1 2 3 4 5 6 7 8 9 10 11\r\nDL\r\n8*0.5\r\ntail\r\n1 2 3\r\n4 5 6\r\n4.2E6 370 0.0045 44\r\n"
    "ST\r\n0.05 1.26 0\r\n0.25";

TEST_F(Files, TheCurrentFolderComesFirstAndIsReadOnce) {
  std::ofstream("r290.dat") << own_propane;
  ASSERT_EQ(Load_Ref_Cons(r290), 0);
  EXPECT_EQ(loaded.gamma, 1e-5f);
  EXPECT_EQ(loaded.BWR.alpha, 6);
  EXPECT_EQ(loaded.cv_b, 11);
  EXPECT_EQ(loaded.DL[7], 0.5);
  EXPECT_EQ(loaded.s0, 4);
  EXPECT_EQ(loaded.polarity, 0.25);

  std::filesystem::remove("r290.dat");
  EXPECT_EQ(select_refrigerant(-1), 3002);
  // The file is gone by now, yet its 370 K still answer: 370 * 1.8 - 459.67 = 206.33 °F.
  EXPECT_NEAR(critical_constants(r290).t, 206.33, 0.001);
  ASSERT_EQ(select_refrigerant(r22), 0);
  EXPECT_NEAR(critical_constants(r290).p, 616.6, 1) << "the data folder's";
}

TEST_F(Files, AMissingOrDamagedFileIsReportedEvenWithMessagesOff) {
  messages_on = false;
  // In order: empty, without the final 0.25, without the second number, and with NaN in place of
  // the first.
  const std::string damaged[] = {"", own_propane.substr(0, own_propane.size() - 4), "a\nb\n188.5 gamma\n",
                                 "a\nb\nNaN" + own_propane.substr(own_propane.find(", 1E-5"))};
  for (const std::string& text : damaged) {
    ASSERT_EQ(select_refrigerant(r22), 0);
    std::ofstream("r290.dat") << text;
    EXPECT_EQ(select_refrigerant(r290), 1) << text;
    EXPECT_EQ(RurodUruIndex, 0);
    EXPECT_NEAR(loaded.R, 96.15, 0.01) << "no half of the new file stays";
  }
  EXPECT_EQ(select_refrigerant(0), 3002);

  own_data_folder = "/nowhere/";
  EXPECT_EQ(critical_constants(r717).t, 0) << "not the critical point of the refrigerant before";
  EXPECT_EQ(texts.back(), "Could not find:\r.\\R717.DAT");
  // Four damaged files and one missing file make five boxes; index 0 adds none.
  EXPECT_EQ(titles, Titles(5, "Error in RURODURU"));
}

}  // namespace
}  // namespace kestofluids
