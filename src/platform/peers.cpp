#include "platform/peers.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstring>
#include <deque>
#include <filesystem>

#include "platform/any_case.h"
#include "platform/events.h"
#include "platform/paths.h"
#include "platform/peer_queue.h"

namespace platform {

namespace {

constexpr std::size_t most_bytes = 4096;

int own_socket = -1;
std::deque<PeerData> waiting;

/// The address of a title. Socket names are short, folder names are not: the folder is named by its open handle.
class Address {
 public:
  explicit Address(std::string_view title) {
    const auto folder = root_folder() + "/windows";
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    folder_ = open(folder.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
    const auto name = "/proc/self/fd/" + std::to_string(folder_) + "/" + std::string(title);
    valid_ = folder_ >= 0 && !title.empty() && name_is_writable(title) && name.size() < sizeof address_.sun_path;
    address_.sun_family = AF_UNIX;
    if (valid_) std::memcpy(address_.sun_path, name.c_str(), name.size() + 1);
  }
  ~Address() {
    if (folder_ >= 0) close(folder_);
  }
  Address(const Address&) = delete;
  Address& operator=(const Address&) = delete;

  bool valid() const { return valid_; }
  const sockaddr* get() const { return reinterpret_cast<const sockaddr*>(&address_); }
  const char* path() const { return address_.sun_path; }

 private:
  sockaddr_un address_ = {};
  int folder_ = -1;
  bool valid_ = false;
};

int new_socket() {
  return socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

/// A socket that sends to the title, or -1.
int connected_socket(std::string_view title) {
  const Address address(title);
  const int sender = address.valid() ? new_socket() : -1;
  if (sender < 0 || connect(sender, address.get(), sizeof(sockaddr_un)) == 0) return sender;
  close(sender);
  return -1;
}

}  // namespace

Status receive_as(std::string_view title) {
  if (peer_exists(title)) return 1;
  if (own_socket >= 0) close(own_socket);
  own_socket = -1;
  if (title.empty()) return 0;
  const Address address(title);
  if (!address.valid()) return 1;
  own_socket = new_socket();
  unlink(address.path());  // left by a program that has ended
  if (own_socket >= 0 && bind(own_socket, address.get(), sizeof(sockaddr_un)) == 0) return 0;
  if (own_socket >= 0) close(own_socket);
  own_socket = -1;
  return 1;
}

PeerData fetch_peer_data() {
  if (waiting.empty()) return {};
  auto data = std::move(waiting.front());
  waiting.pop_front();
  return data;
}

bool peer_exists(std::string_view title) {
  const int sender = connected_socket(title);
  if (sender < 0) return false;
  close(sender);
  return true;
}

Status send_to_peer(std::string_view title, const PeerData& data) {
  const int sender = connected_socket(title);
  if (sender < 0) return 1;
  std::string datagram(sizeof data.kind, '\0');
  std::memcpy(datagram.data(), &data.kind, sizeof data.kind);
  datagram += data.bytes;
  const bool sent = send(sender, datagram.data(), datagram.size(), 0) == ssize_t(datagram.size());
  close(sender);
  return sent ? 0 : 1;
}

int peer_socket() {
  return own_socket;
}

void take_in_peer_data() {
  char datagram[most_bytes];
  for (;;) {
    const auto size = own_socket < 0 ? -1 : recv(own_socket, datagram, sizeof datagram, 0);
    if (size < 0) return;
    PeerData data;
    if (size < ssize_t(sizeof data.kind)) continue;  // not one of ours
    std::memcpy(&data.kind, datagram, sizeof data.kind);
    data.bytes.assign(datagram + sizeof data.kind, datagram + size);
    post_message({.kind = MessageKind::peer_data, .value = data.kind});
    waiting.push_back(std::move(data));
  }
}

}  // namespace platform
