#include "unit/request_messages.h"

#include "records/progress.h"

namespace unit {

namespace {
constexpr Int stop_button = 3;
}

RequestMessages::~RequestMessages() {
  if (close_requested_) platform::post_message({.kind = platform::MessageKind::close});
}

bool RequestMessages::stop_requested() {
  while (true) {
    const auto message = platform::peek_message();
    switch (message.kind) {
      case platform::MessageKind::none:
        return false;
      case platform::MessageKind::button:
        if (message.value == stop_button) return true;
        break;
      case platform::MessageKind::close:
        close_requested_ = true;
        return true;
      case platform::MessageKind::exposed:
      case platform::MessageKind::resized:
        if (records::redraw_windows) records::redraw_windows();
        break;
      default:
        break;
    }
  }
}

void ActionField::show(std::string_view text) const {
  if (dialog == 0) return;
  platform::WDialogSelect(dialog);
  platform::WDialogPutString(field, text.substr(0, 64));
}

}  // namespace unit
