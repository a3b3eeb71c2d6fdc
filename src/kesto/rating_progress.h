#pragma once
#include "kesto/package_records.h"

// How a rating tells a window how far it is, and learns that its user has had enough.

namespace kesto {

struct ProgressWindow {
  /// The key names the package: its series and index, or the family and model of a bare compressor, 16 bits each.
  void (*show)(Int percent, Int package_key);
  bool (*is_cancelled)();
};

/// The library has no window and no export that sets one: its ratings run to their end.
inline const ProgressWindow* progress_window = nullptr;

inline void PostProgress(Int percent, const PackageRecord& package) {
  if (!progress_window) return;
  constexpr Int upper_half = 65536;
  const bool standard = package.index >= 0;
  progress_window->show(
      percent, standard ? package.series * upper_half + package.index : package.family * upper_half + package.model);
}
constexpr auto show_progress = PostProgress;

/// `rating_status::cancelled`, or 0.
inline Status PumpMessages() {
  return progress_window && progress_window->is_cancelled() ? rating_status::cancelled : 0;
}
constexpr auto check_for_cancel = PumpMessages;

}  // namespace kesto
