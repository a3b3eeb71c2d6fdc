#pragma once
#include <cstddef>
#include <vector>

#include "base/text.h"
#include "base/types.h"

namespace base {

/// A list of texts of one width that lie behind each other, such as an array of `Text<N>`.
struct TextList {
  char* bytes;
  int width;
  int count;

  constexpr TextList(char* bytes, int width, int count) : bytes(bytes), width(width), count(count) {}
  template <int N>
  constexpr TextList(Text<N>* first, int count) : bytes(first->bytes), width(N), count(count) {}
  template <int N, std::size_t Size>
  constexpr TextList(Text<N> (&texts)[Size]) : TextList(texts, int(Size)) {}
  template <int N>
  TextList(std::vector<Text<N>>& texts)
      : bytes(reinterpret_cast<char*>(texts.data())), width(N), count(int(texts.size())) {}

  constexpr TextSpan operator[](int index) const { return {bytes + std::size_t(index) * std::size_t(width), width}; }
};

enum class SortOperation : Int { ascending = 1, ascending_with_index, descending, descending_with_index };

/// Sorts `list` in place by character code; equal texts keep their order, and blank texts come last (first when
/// descending). The operations with an index move its entries along; ascending_with_index sets those of blank texts to
/// 0. Status 1 no such operation, 2 list or index without entries (the others need an `index_count` of 1 as well, but
/// no index), 3 index and list of different length. The list is unchanged then.
Status sort_texts(SortOperation operation, TextList list, Int* index, int index_count);
constexpr auto QH0933 = sort_texts;

/// Turns the order around within each run of entries whose first four characters (the type code) are equal. The runs
/// keep their places. A blank entry ends the list.
void reverse_within_types(TextList list);
constexpr auto QH0224 = reverse_within_types;

}  // namespace base
