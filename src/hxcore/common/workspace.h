#pragma once
#include "hxcore/common/error_table.h"
#include "hxcore/common/hxcore.h"

namespace hxcore {

/// The profile rows: the diagram descriptors, then the node values of side 1 and side 2.
struct Profile {
  using Block = float[profile_rows][profile_row_length];

  Block diagrams;
  Block side[2];
};

/// Where one call leaves what it finds.
struct Workspace {
  DutyRelay relay;
  ExternalData& result;
  Profile& profile;
  ErrorTable errors = {};

  void show(const std::string& text) const { relay.DutyShowText(text); }
  /// Notes the failure; always false, for `return work.fail(...)`.
  bool fail(const Failure& failure) {
    errors.set(failure);
    return false;
  }
};

}  // namespace hxcore
