#pragma once
#include <string>
#include <string_view>

#include "hxcore/common/hxcore.h"

// The ways on which texts leave the channel model: to the host, and into files of the current folder.

namespace hxcore {

/// The lines of the channel model are defined by C formats. The decimal sign is a point, whatever the host's locale.
[[gnu::format(printf, 1, 2)]] std::string formatted(const char* format, ...);

/// Replaces or extends a file. One that cannot be opened gets nothing: no result depends on these files.
void write_file(const char* name, std::string_view text);
void append_to_file(const char* name, std::string_view text);

/// The host's callback. Without one nothing is shown and nothing aborts.
class DutyRelay {
 public:
  explicit DutyRelay(cDutyUI* host) : host_(host) {}

  void DutyShowText(const std::string& text) const {
    if (host_) host_->ShowText(text.c_str());
  }
  bool DutyAborted() const { return host_ && host_->Aborted() != 0; }

 private:
  cDutyUI* host_;
};

}  // namespace hxcore
