#include "project/default_project.h"

#include <cstring>
#include <string>
#include <vector>

#include "exchanger/catalogue/model_lists.h"
#include "platform/files.h"
#include "project/project_file.h"
#include "records/instances.h"

namespace project {

namespace {

using records::Stage;

bool loaded = false;
std::vector<char> remembered;

void remember_records() {
  std::size_t size = 0;
  records::for_each_plant_record([&](const auto& record) { size += sizeof record; });
  remembered.clear();
  remembered.reserve(size);
  records::for_each_plant_record([](const auto& record) {
    const auto bytes = reinterpret_cast<const char*>(&record);
    remembered.insert(remembered.end(), bytes, bytes + sizeof record);
  });
}

Status load_titles(const std::string& file) {
  auto& data = records::project_data;
  records::poller_state.user_data_file = file;
  // A missing file must not be replaced by an empty one.
  if (!platform::file_exists(file)) return project_status::new_file;
  for (const char* const title : {"UNIT", "RECIP"}) {  // the second overlays the first
    data.project_title = title;
    if (const Status status = load_project(); status != 0) return status;
  }
  return 0;
}

/// Every list of exchanger types ends with the type that stands for any other.
void complete_type_list() {
  Text<20> class_code = "00000000000000000000";
  Status status;
  exchanger::list_models(exchanger::ModelList::types, "", class_code, status);
  auto& lists = records::exchanger_type_lists;
  const Int most = Int(std::size(lists.type));
  if (status != 0 || lists.type_count < 1 || lists.type_count >= most) return;
  if (lists.type[lists.type_count - 1].name == "SIMU") return;
  auto& entry = lists.type[lists.type_count++];
  entry = {};
  entry.name = "SIMU";
  entry.class_code = records::ExchangerEntry::stated_class_code;
}

}  // namespace

Status load_default_project(LogoSettings logo) {
  auto& data = records::project_data;
  auto& state = records::poller_state;
  const auto file = state.user_data_file;
  const auto code = data.user_code;
  const auto title = data.project_title;
  records::reset_plant_records();
  const Status status = load_titles(state.data_path.str() + "SYSINIT2.DAT");
  loaded = status == 0;
  state.user_data_file = file;
  data.user_code = code;
  data.project_title = title;
  data.not_found = true;

  for (auto& text : records::unit_results.project_texts) text = "";
  platform::delete_files("*.IPLV");
  for (auto& group : records::exchanger_type_lists.answer_group) group[0] = 0;
  if (logo == LogoSettings::reset) {
    state.logo_mode = state.logo_blinks = state.logo_draw = 1;
    state.logo_sound = 0;
    state.logo_switch = true;
  }
  complete_type_list();
  records::unit_definition.head.marine_option = false;
  remember_records();
  return status;
}

bool default_project_is_loaded() {
  return loaded;
}

void restore_default_project() {
  auto from = remembered.data();
  if (remembered.empty()) return;
  records::for_each_plant_record([&](auto& record) {
    std::memcpy(static_cast<void*>(&record), from, sizeof record);
    from += sizeof record;
  });
  // The property routines hold another fluid than the restored slots say.
  records::medium_slots.loaded_slot = -1;
  records::job_request.current_stage = Stage::high;
}

}  // namespace project
