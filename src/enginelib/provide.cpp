#include "platform/process.h"
#include "reffluid/common/fluid_file.h"
#include "refrig/common/reference_fluid_setup.h"

// What the shared folders leave to the program that they are part of. The library sets it when it is loaded.

namespace enginelib {
namespace {

struct Provide {
  Provide() {
    platform::system_name = "WIN32-CONSOLE";
    reffluid::open_fluid_file = refrig::open_fluid_file;
  }
} provide;

}  // namespace
}  // namespace enginelib
