/*
 * Keeps the rated shells of oil cooler trains in one record file per stage. Each call opens the
 * file through a local object, reads or writes by record number and closes it on return. Appending
 * reads the header, writes the shells behind the last record and finally writes the header with
 * the new end and the start of the group.
 */
#include "exchanger/single_phase/oil_cooler_train_list.h"

#include <algorithm>

#include "platform/channels.h"
#include "platform/files.h"

namespace exchanger {
namespace {

constexpr Int list_channel = 69, record_bytes = 300, header_record = 1;

/// The list of a stage while it is open.
class OpenList {
 public:
  // A failed opening is remembered, and each read or write then answers 1.
  OpenList(Position position, platform::Opening opening)
      : open_(platform::open_record_channel(list_channel, file_of(position), opening, record_bytes) == 0) {}
  ~OpenList() {
    if (open_) platform::close_channel(list_channel);
  }
  // A copy would close the same channel twice.
  OpenList(const OpenList&) = delete;

  template <class Record>
  Status read(Int number, Record& record) {
    return open_ && platform::read_record(list_channel, number, record) == 0 ? 0 : 1;
  }
  template <class Record>
  Status write(Int number, const Record& record) {
    return open_ && platform::write_record(list_channel, number, record) == 0 ? 0 : 1;
  }

 private:
  static const char* file_of(Position position) {
    return position == Position::high_oil_cooler ? "H_oilc_serial.tmp" : "L_oilc_serial.tmp";
  }
  bool open_;
};

}  // namespace

Int append_train(Position position, std::span<const TrainShell> shells) {
  OpenList list(position, platform::Opening::any);
  TrainHeader header;
  if (list.read(header_record, header) != 0) header = {};
  // A new file gives 1, so its first shell goes to record 2 and never overwrites the header.
  Int last = std::max(header_record, header.last_record);
  const Int first = last + 1;
  for (const TrainShell& shell : shells) list.write(++last, shell);
  list.write(header_record, TrainHeader{last, first});
  return first;
}

Status read_train_header(Position position, TrainHeader& header) {
  return OpenList(position, platform::Opening::read_only).read(header_record, header);
}

Status write_train_header(Position position, const TrainHeader& header) {
  return OpenList(position, platform::Opening::existing).write(header_record, header);
}

Status read_train_shell(Position position, Int record, TrainShell& shell) {
  if (record <= header_record) return 1;
  return OpenList(position, platform::Opening::read_only).read(record, shell);
}

}  // namespace exchanger
