/*
 * Tests by linear search whether a code is in a list; the overloads for braced lists wrap the list
 * in a span and pass it on.
 */
#pragma once
#include <algorithm>
#include <span>
#include <string_view>

#include "base/types.h"

namespace base {

/// Whether `code`, padded or not, is one of `codes`.
constexpr bool is_one_of(std::string_view code, std::span<const std::string_view> codes) {
  // Only `code` loses its padding, so the entries of `codes` must be given without any.
  return std::ranges::find(codes, without_padding(code)) != codes.end();
}

constexpr bool is_one_of(std::string_view code, std::initializer_list<std::string_view> codes) {
  return is_one_of(code, std::span(codes.begin(), codes.size()));
}

constexpr bool is_one_of(Int code, std::span<const Int> codes) {
  return std::ranges::find(codes, code) != codes.end();
}

constexpr bool is_one_of(Int code, std::initializer_list<Int> codes) {
  return is_one_of(code, std::span(codes.begin(), codes.size()));
}

}  // namespace base
