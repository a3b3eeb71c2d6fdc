#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/types.h"

// A folder to which clients and other servers write at any time. A file that is found again by its name may be another
// one by then: it is opened once, and held. Names count exactly as they are spelled, whatever characters they have, so
// that no operation reads a full folder; a link is no file here.

namespace platform {

namespace put_status {
constexpr Status written = 0;
constexpr Status not_written = 1;  // the disk is full, or the file no longer wanted
constexpr Status name_taken = 2;
}  // namespace put_status

/// Whether a new file must outlive a power failure: before it appears, the disk has taken its content, which takes
/// time.
enum class Flush { no, yes };

/// A file or folder that this process has open.
class HeldFile {
 public:
  HeldFile() = default;
  explicit HeldFile(int descriptor) : descriptor_(descriptor) {}
  HeldFile(HeldFile&& other) noexcept : descriptor_(std::exchange(other.descriptor_, -1)) {}
  HeldFile& operator=(HeldFile&& other) noexcept {
    std::swap(descriptor_, other.descriptor_);
    return *this;
  }
  ~HeldFile();
  explicit operator bool() const { return descriptor_ >= 0; }
  int descriptor() const { return descriptor_; }

  /// False when another process has locked it; nothing when the disk has no locks, as many network folders. The lock
  /// ends with this object, at the latest with the process.
  std::optional<bool> lock() const;
  /// Whether anybody has the file open for writing; nothing when the machine does not tell, as for a file of another
  /// user.
  std::optional<bool> has_writer() const;
  /// Its first `most` bytes.
  std::string read(std::size_t most) const;
  /// Makes now the time of its last change, when it belongs to this user.
  void refresh() const;
  /// Makes this folder the current one. False when it can't be entered, or nothing be written there.
  bool enter() const;

 private:
  int descriptor_ = -1;
};

/// Opens a folder, whose `name` is one of the system (see paths.h). Empty when that fails.
HeldFile open_folder(std::string_view name);

/// As `open_folder`, for one that receives copies. Empty, too, where it is a link that another user has laid into a
/// folder of his own: he could lead them to any place.
HeldFile open_copy_folder(std::string_view name);

class SharedFolder {
 public:
  SharedFolder() = default;
  explicit SharedFolder(std::string_view name) : SharedFolder(open_folder(name)) {}
  explicit SharedFolder(HeldFile folder) : folder_(std::move(folder)) {}
  explicit operator bool() const { return bool(folder_); }
  bool operator==(const SharedFolder& other) const;

  /// The names that end so whatever their case, folders left out, in rising order.
  std::vector<std::string> find(std::string_view ending) const;
  /// When a name was last added, changed or removed, in ns since 1970; 0 when that is not known.
  std::int64_t last_change() const;

  /// Whether there is anything of this name.
  bool holds(const std::string& name) const;
  /// Whether this is a file, readable or not.
  bool holds_file(const std::string& name) const;
  /// Whether this is the file that is held.
  bool holds(const std::string& name, const HeldFile& file) const;
  /// Seconds since its last change. A time that lies in the future counts as long ago: the clock was set back.
  Real age(const std::string& name) const;

  /// Opens a file for reading. Empty when it is none, or may not be read.
  HeldFile open(const std::string& name) const;
  /// Never replaces a file: of several processes that rename one, one gets true.
  bool rename(const std::string& old_name, const std::string& new_name) const;
  /// True also when there is none of this name.
  bool remove(const std::string& name) const;
  /// Writes a new file, which appears whole, unless `is_wanted` says no when all is written. Answers a `put_status`.
  Status put(const std::string& name, std::string_view content, Flush flush = Flush::no,
             const std::function<bool()>& is_wanted = {}) const;

 private:
  HeldFile folder_;
};

}  // namespace platform
