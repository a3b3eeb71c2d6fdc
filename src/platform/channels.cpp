/*
 * Keeps a process-wide table from channel numbers to open streams, through which text lines and
 * fixed-length records are transferred. An opening first closes what the channel held, then enters
 * the new stream; the transfers find it there by number. Two flags travel with each stream:
 * `writing` tells whether the last transfer was a write, which decides about flushing, cutting off
 * the rest of a text file and the answer to the next read, and `lost` remembers a failed write
 * until the channel is closed.
 */
#include "platform/channels.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <vector>

#include "platform/disk_room.h"
#include "platform/paths.h"
#include "platform/replace_file.h"

namespace platform {

namespace {

struct OpenFile {
  FILE* stream = nullptr;
  std::string path;
  Int record_length = 0;  // 0 = a text file
  bool writing = false;   // the last transfer was a write
  bool lost = false;      // something written did not reach the file
};

// A map keeps its other entries in place when one is added or erased, so a pointer from
// `find_open` holds until its own channel is closed.
std::map<Int, OpenFile>& open_files() {
  static std::map<Int, OpenFile> files;
  return files;
}

OpenFile* find_open(Int channel) {
  const auto found = open_files().find(channel);
  return found == open_files().end() ? nullptr : &found->second;
}

FILE* open_stream(const std::string& path, Opening opening) {
  // A pipe or device that somebody laid there is refused, and must not be waited for.
  constexpr int always = O_CLOEXEC | O_NONBLOCK;
  int flags = O_RDWR | always;
  if (opening == Opening::fresh) flags |= O_CREAT | O_EXCL;
  if (opening == Opening::any || opening == Opening::append) flags |= O_CREAT;
  int file = opening == Opening::read_only ? -1 : open_trusted(path, flags, 0666);
  // Tables in a protected data folder are opened like any other file.
  const bool reading = file < 0 && (opening == Opening::existing || opening == Opening::read_only);
  // An `existing` file that can't be opened for writing ends up here too; its channel opens
  // normally, and only a later write fails.
  if (reading) file = open_trusted(path, O_RDONLY | always);
  if (file < 0) return nullptr;
  struct stat about;
  // The check is made on the open descriptor, not on the path, so it concerns the very file that
  // will be used.
  if (fstat(file, &about) != 0 || !S_ISREG(about.st_mode)) {
    close(file);
    return nullptr;
  }
  return fdopen(file, reading ? "r" : "r+");
}

/// Goes behind the last record; a last line without an end gets one.
void go_to_end(OpenFile& file) {
  fseeko(file.stream, 0, SEEK_END);
  if (ftello(file.stream) <= 0) return;
  fseeko(file.stream, -1, SEEK_END);
  const int last = getc(file.stream);
  // The C standard demands a reposition between reading and writing on one stream; this one stands
  // between getc and putc.
  fseeko(file.stream, 0, SEEK_END);
  if (last != '\n' && last != EOF) putc('\n', file.stream);
}

Status open_file(Int channel, std::string_view name, Opening opening, Int record_length) {
  // Done before the new name is examined, so the old file is closed even when the opening then
  // fails.
  close_channel(channel);
  report_size_limit();
  OpenFile file{.path = host_path(name), .record_length = record_length};
  if (channel <= 0 || file.path.empty()) return 1;
  file.stream = open_stream(file.path, opening);
  if (!file.stream) return 1;
  // Record files need no positioning here, because each record transfer seeks for itself.
  if (opening == Opening::append && record_length == 0) {
    go_to_end(file);
    file.writing = true;
  }
  open_files()[channel] = file;
  return 0;
}

Status open_stream_of_text(Int channel, FILE* stream, bool writing) {
  close_channel(channel);
  if (!stream) return 1;
  // An output stream starts as `writing`, so `begin_writing` returns at once and never asks for
  // the size of a file that a stream in memory doesn't have.
  open_files()[channel] = {.stream = stream, .path = "", .writing = writing};
  return 0;
}

/// The next write of a text file makes what it writes the end of the file.
bool begin_writing(OpenFile& file) {
  if (file.writing) return true;
  // ftello gives the place behind the last line handed out, not behind what stdio has read ahead.
  // After two of five lines of 10 bytes each it is 20, and the file is cut to 20 bytes.
  const auto at = ftello(file.stream);
  struct stat about;
  if (at < 0 || fstat(fileno(file.stream), &about) != 0) return false;
  if (at >= about.st_size) {
    go_to_end(file);
  } else if (fseeko(file.stream, at, SEEK_SET) != 0 || ftruncate(fileno(file.stream), at) != 0) {
    return false;
  }
  file.writing = true;
  return true;
}

}  // namespace

Status open_channel(Int channel, std::string_view name, Opening opening) {
  return open_file(channel, name, opening, 0);
}

Status open_text(Int channel, std::string_view text) {
  return open_stream_of_text(channel, fmemopen(const_cast<char*>(text.data()), text.size(), "r"), false);
}

Status open_text_output(Int channel, std::string& text) {
  // The stream holds the address of `text`, so the string must outlive the channel. Returning the
  // full count tells stdio that nothing is left over.
  const auto add = [](void* target, const char* bytes, std::size_t count) {
    static_cast<std::string*>(target)->append(bytes, count);
    return ssize_t(count);
  };
  return open_stream_of_text(channel, fopencookie(&text, "w", {.read = {}, .write = add, .seek = {}, .close = {}}),
                             true);
}

Status open_record_channel(Int channel, std::string_view name, Opening opening, Int record_length) {
  return record_length > 0 ? open_file(channel, name, opening, record_length) : 1;
}

Status close_channel(Int channel, Closing closing) {
  const auto file = find_open(channel);
  if (!file) return 0;
  // The flush comes first because it also reports losses from earlier writes, which fclose alone
  // would not.
  const bool flushed = flush_channel(channel) == 0;
  const bool closed = fclose(file->stream) == 0;
  if (closing == Closing::discard) unlink(file->path.c_str());
  // From here on `file` points to nothing; the two results were taken before.
  open_files().erase(channel);
  if (flushed && closed) return 0;
  note_lost_write();
  return 1;
}

bool channel_is_open(Int channel) {
  return find_open(channel) != nullptr;
}

Status flush_channel(Int channel) {
  const auto file = find_open(channel);
  if (!file) return 1;
  // `lost` is never reset here, so a later flush that succeeds still answers 1.
  if (file->writing && fflush(file->stream) != 0) file->lost = true;
  return file->lost ? 1 : 0;
}

Status read_line(Int channel, std::string& line, Int width) {
  line.clear();
  const auto file = find_open(channel);
  if (!file || file->record_length != 0) return transfer_failed;
  if (file->writing) {
    flush_channel(channel);
    file->writing = false;
    return end_of_file;  // what was written last is the end
  }
  // The first character is read apart to tell an empty line, which answers 0, from the end of the
  // file.
  int c = getc_unlocked(file->stream);
  if (c == EOF) return ferror(file->stream) ? transfer_failed : end_of_file;
  // The loop runs to the line end even when the line is full. At width 80, a line of 100
  // characters keeps 81, is cut to 80 below, and the next call starts on the next line.
  for (; c != '\n' && c != EOF; c = getc_unlocked(file->stream)) {
    // One more than the width, in case it is the CR of a line that just fits.
    if (Int(line.size()) <= width) line += char(c);
  }
  if (ferror(file->stream)) return transfer_failed;
  if (!line.empty() && line.back() == '\r') line.pop_back();
  if (Int(line.size()) > width) line.resize(std::size_t(width));
  return 0;
}

Status write_line(Int channel, std::string_view line) {
  return write_padded_line(channel, without_padding(line));
}

Status write_padded_line(Int channel, std::string_view line) {
  const auto file = find_open(channel);
  if (!file || file->record_length != 0) return transfer_failed;
  const bool written = begin_writing(*file) && fwrite(line.data(), 1, line.size(), file->stream) == line.size() &&
                       putc('\n', file->stream) != EOF;
  if (!written) file->lost = true;
  return written ? 0 : transfer_failed;
}

Status rewind_channel(Int channel) {
  const auto file = find_open(channel);
  if (!file) return transfer_failed;
  const Status status = flush_channel(channel);
  // Otherwise the next `read_line` would take the start for the end of the file. A write directly
  // after the rewind cuts the text file to nothing first.
  file->writing = false;
  clearerr(file->stream);
  return fseeko(file->stream, 0, SEEK_SET) == 0 && status == 0 ? 0 : transfer_failed;
}

Status read_record(Int channel, Int number, void* data, std::size_t size) {
  const auto file = find_open(channel);
  if (!file || number < 1 || size > std::size_t(file->record_length)) return transfer_failed;
  // The flush must precede the reset of `writing`, since it does nothing for a stream that isn't
  // marked as written.
  flush_channel(channel);
  file->writing = false;
  // An error mark left by an earlier transfer would make the ferror test below fail a good read.
  clearerr(file->stream);
  // Record 3 of 128 bytes starts at byte 256. Widening to off_t before multiplying keeps large
  // files from overflowing.
  if (fseeko(file->stream, off_t(number - 1) * file->record_length, SEEK_SET) != 0) return transfer_failed;
  // Reading into a zeroed buffer fills up a short last record, and leaves `data` untouched on
  // every failure.
  std::vector<char> bytes(size, '\0');
  const auto count = fread(bytes.data(), 1, size, file->stream);
  if (ferror(file->stream)) return transfer_failed;
  if (count == 0) return end_of_file;
  std::copy(bytes.begin(), bytes.end(), static_cast<char*>(data));
  return 0;
}

Status write_record(Int channel, Int number, const void* data, std::size_t size) {
  const auto file = find_open(channel);
  if (!file || number < 1 || size > std::size_t(file->record_length)) return transfer_failed;
  std::string record(static_cast<const char*>(data), size);
  record.resize(std::size_t(file->record_length), '\0');
  // Writing behind the end is allowed: record 5 in a file of two leaves records 3 and 4 reading as
  // zero bytes.
  const bool written = fseeko(file->stream, off_t(number - 1) * file->record_length, SEEK_SET) == 0 &&
                       fwrite(record.data(), 1, record.size(), file->stream) == record.size();
  // The bytes may still be in the buffer of stdio; this mark makes `flush_channel` push them out,
  // and a full disk may show only then.
  file->writing = true;
  if (!written) file->lost = true;
  return written ? 0 : transfer_failed;
}

}  // namespace platform
