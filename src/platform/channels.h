#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Numbered files that several parts of the system share: who opens a channel, who writes to it and who closes it need
// not be the same. Text files have one record a line; record files have records of a fixed number of bytes, from 1.

namespace platform {

/// What must be there when a file is opened.
enum class Opening {
  existing,   // opened at its start, never created
  fresh,      // refused when the file exists
  any,        // created when missing, opened at its start
  append,     // created when missing, opened behind its last record
  read_only,  // as `existing`; a write is refused
};

enum class Closing { keep, discard };

/// Answers of the transfers besides 0.
enum ChannelStatus : Status {
  end_of_file = -1,  // no further record
  transfer_failed = 1,
};

/// Opens a text file. A file still open on the channel is closed and kept first. 0 open, 1 not opened.
Status open_channel(Int channel, std::string_view name, Opening opening);

/// Opens `text` for reading, as if it were a file. It must stay as it is until the channel is closed.
Status open_text(Int channel, std::string_view text);

/// What is written to the channel is added to `text`, and is whole there when the channel is closed.
Status open_text_output(Int channel, std::string& text);

/// Opens a file of records of `record_length` bytes; old records stay. 0 open, 1 not opened.
Status open_record_channel(Int channel, std::string_view name, Opening opening, Int record_length);

/// Closes the channel; harmless when nothing is open. 1 when anything written since the opening did not reach the file
/// (disk full), else 0.
Status close_channel(Int channel, Closing closing = Closing::keep);

bool channel_is_open(Int channel);

/// Puts everything written so far into the file. 1 when something written since the opening was lost, else 0.
Status flush_channel(Int channel);

/// Next line without its line end (LF or CR LF), cut at `width` characters. The last line counts without a line end.
Status read_line(Int channel, std::string& line, Int width = 256);
template <int N>
Status read_line(Int channel, Text<N>& line) {
  std::string text;
  const Status status = read_line(channel, text, N);
  if (status == 0) line = text;
  return status;
}

/// Writes one line without its trailing blanks. It becomes the file's last: what followed it is gone.
Status write_line(Int channel, std::string_view line);

/// The same with its trailing blanks.
Status write_padded_line(Int channel, std::string_view line);

/// Back to the first line.
Status rewind_channel(Int channel);

/// Reads `size` bytes of record `number`. A last record that the file holds in part is filled up with zero bytes;
/// behind it is the end of the file, and `data` keeps its bytes.
Status read_record(Int channel, Int number, void* data, std::size_t size);
template <class Record>
Status read_record(Int channel, Int number, Record& record) {
  return read_record(channel, number, &record, sizeof record);
}

/// Writes record `number`, the bytes behind `size` zero. Refused when `size` is more than a record.
Status write_record(Int channel, Int number, const void* data, std::size_t size);
template <class Record>
Status write_record(Int channel, Int number, const Record& record) {
  return write_record(channel, number, &record, sizeof record);
}

}  // namespace platform
