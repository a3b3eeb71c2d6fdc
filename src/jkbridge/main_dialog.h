#pragma once
#include <ostream>
#include <string>
#include <vector>

#include "jkbridge/job_hand_over.h"

namespace jkbridge {

/// The bridge's window, and the life of the server behind it. Without a display it serves its client all the same.
class CJkbridgeDlg {
 public:
  /// `tokens` are the server program, the job's name and the answer's path.
  CJkbridgeDlg(const std::vector<std::string>& tokens, std::ostream& log);

  /// Starts the server, serves buttons and requests until one of them closes the window, and sends the kill job.
  void run();

 private:
  void OnInitDialog();
  void OnRunRequest();
  void OnOK();
  void OnCancel();

  std::string program_;
  JobFiles files_;
  std::ostream& log_;
  bool server_started_ = false;
  bool open_ = true;
};

}  // namespace jkbridge
