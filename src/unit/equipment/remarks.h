#pragma once

namespace unit {

/// Files the remark lines of plate exchangers and of the second brand's program among the free texts of the message
/// slots where they are shown.
void QH0227();
constexpr auto collect_remarks = QH0227;

}  // namespace unit
