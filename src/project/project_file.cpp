#include "project/project_file.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "base/date_time.h"
#include "base/text.h"
#include "base/text_sort.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "project/project_record.h"
#include "records/component_definitions.h"
#include "records/poller_state.h"
#include "records/project_data.h"

namespace project {

namespace {

using platform::Opening;
using records::project_data;
using records::Stage;

constexpr Int file_channel = 20, conversion_channel = 21;
constexpr Int most_projects = 100;
constexpr Int oldest_record_length = 30000;
constexpr std::string_view current_revision = "0004";
constexpr const char* conversion_file = "convert.tmp";

/// The first record of a project file. Its integers lie at odd places.
struct Header {
  Text<4> revision;
  Text<10> date;
  Text<8> time;
  char current_index[sizeof(Int)];
  char last_slot[sizeof(Int)];
  Text<24> directory[most_projects];

  Int integer(const char (&bytes)[sizeof(Int)]) const {
    Int value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
  }
};
static_assert(sizeof(Header) == 2430 && alignof(Header) == 1);

Status fail(Status status, std::string_view message) {
  project_data.message = message;
  return status;
}
Status fail_open() {
  return fail(project_status::not_opened, "Project file open error !");
}
Status fail_read() {
  return fail(project_status::not_read, "ERROR in Project file read !");
}
Status fail_write() {
  return fail(project_status::not_written, "ERROR in Project file write !");
}

/// Each user has a file of his own: the user code replaces the four characters in front of the extension of a standard
/// file ("CMP3USER.DAT").
void name_file_of_user() {
  auto& file = records::poller_state.user_data_file;
  std::string name = file.str();
  const auto start = name.find_last_of("\\/") + 1;
  if (start == 0 || name.size() < start + 8 || base::upper_case(name.substr(start, 3)) != "CMP") return;
  std::string code = project_data.user_code.str();
  code.resize(std::max<std::size_t>(code.size(), 1), ' ');
  code.resize(4, '_');
  file = name.replace(name.size() - 8, 4, code);
}

/// Lists what the file holds, sorted, and for display without the prefix in front of a colon.
void list_titles() {
  auto& data = project_data;
  std::copy(std::begin(data.directory), std::end(data.directory), data.sorted_titles);
  base::sort_texts(base::SortOperation::ascending, base::TextList(data.sorted_titles), nullptr, 1);
  for (Int i = 0; i < most_projects; ++i) {
    const auto title = data.sorted_titles[i].view();
    data.title_list[i] = title.substr(title.find(':') + 1);
  }
}

Status write_header() {
  Header header;
  header.revision = current_revision;
  base::write_date_and_time(header.date, header.time);
  std::memcpy(header.current_index, &project_data.current_index, sizeof(Int));
  std::memcpy(header.last_slot, &project_data.last_slot, sizeof(Int));
  std::copy(std::begin(project_data.directory), std::end(project_data.directory), header.directory);
  return platform::write_record(file_channel, 1, header);
}

Status create_file(const std::string& file) {
  if (platform::open_record_channel(file_channel, file, Opening::fresh, record_length) != 0) return fail_open();
  project_data.current_index = 1;
  project_data.last_slot = 1;
  for (auto& title : project_data.directory) title = "";
  return write_header() == 0 ? 0 : fail_write();
}

/// Copies every project into a file of the current form and puts that in the old one's place. The old file stays as it
/// was when this fails.
Status convert_file(const std::string& file, std::string_view revision) {
  project_data.message = "Converting file revision " + std::string(revision) + " to " + std::string(current_revision);
  const Int old_length = revision <= "0001" ? oldest_record_length : record_length;
  platform::delete_file(conversion_file);
  if (platform::open_record_channel(file_channel, file, Opening::read_only, old_length) != 0 ||
      platform::open_record_channel(conversion_channel, conversion_file, Opening::fresh, record_length) != 0) {
    return fail_open();
  }

  // The records pass through the project that the caller has in memory.
  const ProjectImage callers_project = pack_project();
  Status status = 0;
  for (Int i = 0; i < most_projects && status == 0 && !project_data.directory[i].blank(); ++i) {
    if (read_project_record(RecordForm::older, file_channel, i + 2) != 0) status = fail_read();
    set_order_defaults();
    if (status == 0 && write_project_record(conversion_channel, i + 2) != 0) status = fail_write();
  }
  unpack_project(callers_project, RecordForm::current);
  platform::close_channel(file_channel);
  if (platform::close_channel(conversion_channel) != 0 && status == 0) status = fail_write();

  if (status == 0) {
    platform::open_record_channel(file_channel, conversion_file, Opening::existing, record_length);
    const bool written = write_header() == 0;
    const bool closed = platform::close_channel(file_channel) == 0;
    if (!written || !closed || platform::copy_file(conversion_file, file) != 0) status = fail_write();
  }
  platform::delete_file(conversion_file);
  return status;
}

/// Opens the project file, in the current form, and reads its directory.
Status open_file(const std::string& file, Opening opening) {
  if (platform::open_record_channel(file_channel, file, opening, record_length) != 0) return fail_open();
  Header header;
  if (platform::file_size(file) < Int(sizeof header) || platform::read_record(file_channel, 1, header) != 0) {
    return fail_read();
  }
  const auto revision = base::upper_case(header.revision.padded());
  if (revision > current_revision) {
    return fail(project_status::too_new, "Project file revision too new for current program version !");
  }
  auto& data = project_data;
  data.current_index = std::clamp<Int>(header.integer(header.current_index), 1, most_projects);
  data.last_slot = header.integer(header.last_slot);
  std::copy(std::begin(header.directory), std::end(header.directory), data.directory);
  list_titles();
  if (revision == current_revision) return 0;
  const Status status = convert_file(file, revision);
  if (status != 0) return status;
  return platform::open_record_channel(file_channel, file, opening, record_length) == 0 ? 0 : fail_open();
}

bool has_title(Int index, std::string_view title) {
  return base::upper_case(project_data.directory[index]) == base::upper_case(title);
}
bool is_free(Int index) {
  const auto& title = project_data.directory[index];
  return title.blank() || title[0] == '\0';
}

/// The codes by which components are told apart, without the NULs of other programs.
void clean_codes() {
  auto& definitions = records::component_definitions;
  const auto clean = [](auto& text) { text = base::without_nuls(text.padded(), text.width()); };
  for (const Stage stage : records::both_stages) clean(definitions.compressor[stage].family_code);
  for (auto* entry : definitions.exchanger.all()) clean(entry->type_code);
  clean(definitions.exchanger.ice_machine.model);
  clean(definitions.interstage_cooler.type_code);
  clean(definitions.interstage_cooler.model);
}

Status load(const std::string& file) {
  auto& data = project_data;
  Int index = 0;
  while (index < most_projects && !is_free(index) && !has_title(index, data.project_title)) ++index;
  if (index == most_projects || is_free(index)) {
    if (index < most_projects) data.last_slot = index + 1;
    const auto message = data.project_title.blank() ? "" : "Wanted project not found !";
    return fail(project_status::not_found, message);
  }
  data.current_index = index + 1;
  data.not_found = false;
  const Int number = index + 2;
  // What is missing at the end of a cut-off file would be read as zeros.
  const bool whole = platform::file_size(file) >= (number - 1) * record_length + used_record_length;
  if (!whole || read_project_record(RecordForm::current, file_channel, number) != 0) return fail_read();
  if (!repair_project_codes()) return project_status::damaged;
  correct_project_values();
  clean_codes();
  return 0;
}

Status save() {
  auto& data = project_data;
  if (data.project_title.blank()) return fail_write();
  Int index = 0;
  while (index < most_projects && !is_free(index) && !has_title(index, data.project_title)) ++index;
  if (index == most_projects) {
    // The projects of a full file are replaced in turn.
    data.last_slot = data.last_slot >= most_projects ? 2 : data.last_slot + 1;
    index = data.last_slot - 2;
    if (index < 0) return fail_write();
  }
  auto& definitions = records::component_definitions;
  for (const Stage stage : records::both_stages) {
    if (definitions.repeat_switch[stage]) definitions.compressor[stage].family_code = "MULT";
  }
  clean_codes();
  if (write_project_record(file_channel, index + 2) != 0) return fail_write();
  data.current_index = index + 1;
  data.directory[index] = data.project_title;
  return write_header() == 0 && platform::flush_channel(file_channel) == 0 ? 0 : fail_write();
}

Status work_on_file(ProjectAction action) {
  if (action != ProjectAction::load && action != ProjectAction::save) {
    return fail(project_status::unknown_action, "Program error - QH0072 action unknown");
  }
  name_file_of_user();
  const auto file = records::poller_state.user_data_file.str();
  const bool loads = action == ProjectAction::load;
  if (!platform::file_exists(file)) {
    const Status status = create_file(file);
    if (status != 0) return status;
    if (loads) return fail(project_status::new_file, "New project data file or file not found !");
    return save();
  }
  const Status status = open_file(file, loads ? Opening::read_only : Opening::existing);
  if (status != 0) return status;
  return loads ? load(file) : save();
}

}  // namespace

Status load_or_save_project(ProjectAction action) {
  project_data.not_found = true;
  project_data.message = "";
  Status status = work_on_file(action);
  platform::close_channel(conversion_channel);
  if (platform::close_channel(file_channel) != 0 && status == 0) status = fail_write();
  return status;
}

Status load_project() {
  return load_or_save_project(ProjectAction::load);
}

Status save_project() {
  return load_or_save_project(ProjectAction::save);
}

}  // namespace project
