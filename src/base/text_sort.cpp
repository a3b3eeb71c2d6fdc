/*
 * Reorders a list of fixed-width texts in place. Both routines first work out an order of
 * positions while the list is untouched, and rearrange moves the bytes at the end. order[i] is the
 * former position of the text that goes to place i.
 */
#include "base/text_sort.h"

#include <algorithm>
#include <numeric>
#include <string>

namespace base {
namespace {

constexpr int type_code_width = 4;

/// Puts the texts of `list` into the order of their former positions.
void rearrange(TextList list, const std::vector<int>& order) {
  // All texts are gathered before any is written back, since a new place may hold a text still to
  // be copied.
  std::string sorted;
  for (const int position : order) sorted += list[position].padded();
  std::copy(sorted.begin(), sorted.end(), list.bytes);
}

}  // namespace

Status sort_texts(SortOperation operation, TextList list, Int* index, int index_count) {
  if (operation < SortOperation::ascending || operation > SortOperation::descending_with_index) return 1;
  if (list.count <= 0 || index_count <= 0) return 2;
  const bool with_index =
      operation == SortOperation::ascending_with_index || operation == SortOperation::descending_with_index;
  if (with_index && list.count != index_count) return 3;

  // Relies on the enumerators' order: both ascending operations come before the descending ones.
  const bool ascending = operation <= SortOperation::ascending_with_index;
  std::vector<int> order(std::size_t(list.count));
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) {
    // Swapping the operands turns the order round, blanks included, but leaves equal texts equal,
    // so the stable sort keeps their order.
    if (!ascending) std::swap(a, b);
    const auto first = list[a].padded(), second = list[b].padded();
    const bool first_blank = list[a].blank(), second_blank = list[b].blank();
    // A blank has a lower code than letters and digits, so a plain comparison would put blank
    // texts first.
    return first_blank != second_blank ? second_blank : first < second;
  });

  if (with_index) {
    const std::vector<Int> before(index, index + index_count);
    for (std::size_t i = 0; i < order.size(); ++i) {
      // `order` holds former positions, so this has to look at the list before rearrange changes
      // it.
      const bool cleared = ascending && list[order[i]].blank();
      index[i] = cleared ? 0 : before[std::size_t(order[i])];
    }
  }
  rearrange(list, order);
  return 0;
}

void reverse_within_types(TextList list) {
  std::vector<int> order(std::size_t(std::max(list.count, 0)));
  std::iota(order.begin(), order.end(), 0);
  const auto type_code = [&](int position) { return list[position].padded().substr(0, type_code_width); };
  int run = 0;
  while (run < list.count && !list[run].blank()) {
    int end = run + 1;
    while (end < list.count && !list[end].blank() && type_code(end) == type_code(run)) ++end;
    // AAAA1, AAAA2, BBBB1 becomes AAAA2, AAAA1, BBBB1. Entries from the first blank one on keep
    // their places.
    std::reverse(order.begin() + run, order.begin() + end);
    run = end;
  }
  rearrange(list, order);
}

}  // namespace base
