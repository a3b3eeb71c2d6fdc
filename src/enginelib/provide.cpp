#include "enginelib/library_steps.h"

// A file of its own: only the shared library is set up by being loaded.

namespace {

struct Provide {
  Provide() { enginelib::hand_in_library_steps(); }
} provide;

}  // namespace
