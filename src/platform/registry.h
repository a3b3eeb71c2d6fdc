#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Settings that the programs of one machine share: text values under keys of HKEY_LOCAL_MACHINE, held in the readable
// file `registry.txt` of the root folder. Names count whatever their case. Several processes may use it at once.

namespace platform {

/// Reads a value, at most 255 bytes; the value "default" is the key's unnamed one. 0 read, 1 no such key (or no
/// registry that can be read), 2 no such value; then `value` is blank.
Status read_registry(std::string_view key, std::string_view name, std::string& value);
constexpr auto KEYGET = read_registry;

/// Writes a value, without its trailing blanks, under a key that exists. 0 written, 1 no such key, 2 not written.
/// Unless it is written the registry stays as it was.
Status write_registry(std::string_view key, std::string_view name, std::string_view value);
constexpr auto KEYPUT = write_registry;

/// Writes a value and creates the key; its path begins with "HKEY_LOCAL_MACHINE\". 0 written, 2 not written.
Status IOsRegistryPut(std::string_view key, std::string_view name, std::string_view value);

/// While one lives, no other process reads or writes the registry: for a value that is read, changed and written back.
/// May be held within another one.
class RegistryLock {
 public:
  RegistryLock();
  ~RegistryLock();
  RegistryLock(const RegistryLock&) = delete;
  RegistryLock& operator=(const RegistryLock&) = delete;
};

}  // namespace platform
