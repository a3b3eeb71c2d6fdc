#pragma once
#include "records/stage_messages.h"

namespace piston {

using records::clear;
using records::MessageKind;
using records::raise;
using records::raise_if;

}  // namespace piston
