#pragma once

namespace unit {

/// Files the remark lines of plate exchangers and of the second brand's program among the free texts of the message
/// slots where they are shown.
void collect_remarks();
constexpr auto QH0227 = collect_remarks;

}  // namespace unit
