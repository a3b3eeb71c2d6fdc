// The customer's interface program: jkbridge SERVER JOB ANSWER. It starts the server, hands it the job whenever its
// client asks, and ends it again.

#include <fstream>

#include "jkbridge/client_link.h"
#include "jkbridge/main_dialog.h"
#include "platform/dialogs.h"
#include "platform/events.h"
#include "platform/process.h"
#include "platform/windows.h"

int main(int count, char**) {
  platform::take_end_requests();
  // Before anything else: a second bridge would overwrite the log of the first, and end its server.
  if (!jkbridge::open_client_link()) {
    platform::initialise_windows(false);
    platform::WMessageBox("jkbridge is running already", "jkbridge", platform::BoxIcon::error);
    return 1;
  }
  constexpr Int longest_path = 4096;
  const auto tokens = platform::command_arguments(count, longest_path);
  std::ofstream log("jkbridge.log");  // the bridge works without one too
  if (!tokens.empty()) {
    log << "CmdLine:";
    for (const auto& token : tokens) log << ' ' << token;
    log << std::endl;
  }
  jkbridge::CJkbridgeDlg(tokens, log).run();
}
