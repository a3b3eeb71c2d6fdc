#pragma once
#include <algorithm>
#include <span>
#include <string_view>

#include "base/types.h"

namespace base {

/// Whether `code`, padded or not, is one of `codes`.
constexpr bool is_one_of(std::string_view code, std::span<const std::string_view> codes) {
  return std::ranges::find(codes, without_padding(code)) != codes.end();
}

}  // namespace base
