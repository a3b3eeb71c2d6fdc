#include "base/text.h"
#include "platform/process.h"
#include "records/data_folder.h"
#include "records/poller_state.h"
#include "records/program_paths.h"

namespace records {

void settle_data_folder() {
  auto& state = poller_state;
  state.system_text = platform::system_kind();
  base::turn_into_upper_case(state.data_path);
  state.data_path = state.data_path == "DEFAULT" ? std::string(default_data_folder) : find_data_folder();
  if (program_paths.data_path_given && !program_paths.data_folder.blank()) {
    state.data_path = program_paths.data_folder.view();
  }
  const auto folder = std::string(state.data_path.padded().substr(0, std::size_t(base::text_length(state.data_path))));
  state.user_data_file = folder + "CMP3USER.DAT";
  state.product_file_stem = folder + "DRAV1";
}

}  // namespace records
