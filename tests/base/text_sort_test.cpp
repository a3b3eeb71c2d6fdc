/*
 * Checks the sorting of fixed-width texts, the reversal of neighbours of one type, and a scanner
 * that walks through the words of a text. Sorting can carry an index along that tells where each
 * text came from. Positions are counted from 1 throughout.
 */
#include "base/text_sort.h"

#include <gtest/gtest.h>

#include <numeric>

#include "base/word_scanner.h"

using base::SortOperation;
using Names = std::vector<Text<2>>;

TEST(TextSort, sorts_texts_and_their_index) {
  struct Case {
    SortOperation operation;
    Names list, sorted;
    std::vector<Int> index;
  };
  // An empty text ranks above all others, so it comes last when ascending and first when
  // descending. The index changes only in the operations that name it, equal texts keep their
  // order, and an empty text gets index 0 when ascending. Bytes compare as unsigned, which puts
  // \xE6 after z.
  const Case cases[] = {
      {SortOperation::ascending, {"B", "", "A"}, {"A", "B", ""}, {1, 2, 3}},
      {SortOperation::descending, {"B", "", "A"}, {"", "B", "A"}, {1, 2, 3}},
      {SortOperation::ascending_with_index, {"B", "A", "B"}, {"A", "B", "B"}, {2, 1, 3}},
      {SortOperation::ascending_with_index, {"C", "", "A"}, {"A", "C", ""}, {3, 1, 0}},
      {SortOperation::descending_with_index, {"C", "", "A"}, {"", "C", "A"}, {2, 1, 3}},
      {SortOperation::ascending, {"\xE6", "z", "AB", "A"}, {"A", "AB", "z", "\xE6"}, {1, 2, 3, 4}},
  };
  for (const auto& c : cases) {
    Names list = c.list;
    std::vector<Int> index(list.size());
    std::iota(index.begin(), index.end(), 1);
    EXPECT_EQ(base::sort_texts(c.operation, list, index.data(), Int(index.size())), 0);
    EXPECT_EQ(list, c.sorted);
    EXPECT_EQ(index, c.index);
  }
}

TEST(TextSort, refuses_bad_calls) {
  Names list = {"B", "A"};
  Int index[3] = {1, 2, 3};
  EXPECT_EQ(base::sort_texts(SortOperation(5), list, index, 2), 1);
  // A list of no texts, refused before the index is looked at.
  EXPECT_EQ(base::sort_texts(SortOperation::ascending, {list[0].bytes, 2, 0}, index, 1), 2);
  EXPECT_EQ(base::sort_texts(SortOperation::ascending_with_index, list, index, 3), 3);
  EXPECT_EQ(list, (Names{"B", "A"}));
}

TEST(TextSort, reverses_runs_of_one_type) {
  using Models = std::vector<Text<6>>;
  // Only direct neighbours of the same type form a run; another type, a different case or an empty
  // text ends it.
  const Models cases[][2] = {
      {{"VTA 1", "VTA 2", "VTA 3", "PSB 1", "PSB 2", "KTO 1"}, {"VTA 3", "VTA 2", "VTA 1", "PSB 2", "PSB 1", "KTO 1"}},
      {{"VTA 1", "PSB 1", "VTA 2"}, {"VTA 1", "PSB 1", "VTA 2"}},
      {{"VTA 1", "vta 2", "vta 3"}, {"VTA 1", "vta 3", "vta 2"}},
      {{"VTA 1", "VTA 2", "", "VTA 3"}, {"VTA 2", "VTA 1", "", "VTA 3"}},
  };
  for (const auto& c : cases) {
    Models list = c[0];
    base::reverse_within_types(list);
    EXPECT_EQ(list, c[1]);
  }
}

TEST(WordScanner, walks_both_ways) {
  struct Step {
    int operation;
    const char* text;
    Int from;
    const char* word;
    Int position;
  };
  // Each position can be handed back to go on from there. A walk that finds nothing ends just
  // outside the text: 10 for nine characters going forward, 0 going back.
  const Step steps[] = {
      {2, "  AB CD  ", 0, "AB", 3}, {2, "  AB CD  ", 3, "CD", 6},   {2, "  AB CD  ", 6, "", 10},
      {2, "  AB CD  ", 99, "", 10}, {2, "         ", 0, "", 10},    {3, "  AB CD  ", 10, "CD", 6},
      {3, "  AB CD  ", 6, "AB", 3}, {3, "  AB CD  ", 3, "", 0},     {5, "ID 12 X", 8, "12", 4},
      {5, "ID 1.5 X", 9, "ID", 0},  {4, "TEMP= 25", 9, "TEMP=", 1},
  };
  for (const auto& s : steps) {
    // Filled beforehand, so a search without a result has to clear it.
    Text<6> word = "old";
    Int position = s.from;
    base::find_word(s.operation, s.text, position, word);
    EXPECT_EQ(word, s.word) << s.text << s.from;
    EXPECT_EQ(position, s.position) << s.text << s.from;
  }
  Text<9> whole;
  Int position = 0;
  base::find_word(2, "  AB CD  ", position, whole);
  EXPECT_EQ(whole, "  AB CD") << "a word buffer as wide as the text takes all of it";
  EXPECT_EQ(position, 1);
  base::find_word(2, "  AB CD  ", position, whole);
  EXPECT_EQ(position, 10);
}
