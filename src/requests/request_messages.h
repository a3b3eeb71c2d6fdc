#pragma once
#include <string_view>

#include "base/types.h"
#include "platform/dialogs.h"
#include "platform/events.h"

// A request keeps the status window alive by looking at its messages between two steps.

namespace requests {

/// The messages that arrive while a request runs. One that ends the program also ends the computation, and reaches
/// the program afterwards as a request to close.
class RequestMessages {
 public:
  RequestMessages() = default;
  ~RequestMessages();
  RequestMessages(const RequestMessages&) = delete;
  RequestMessages& operator=(const RequestMessages&) = delete;

  /// Handles what waits. True when the user wants the request to end.
  bool stop_requested();

 private:
  bool close_requested_ = false;
};

/// The field of the status window that names the current action.
struct ActionField {
  Int dialog = 0, field = 0;  // 0 = no window

  void show(std::string_view text) const;
};

}  // namespace requests
