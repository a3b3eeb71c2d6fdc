#pragma once
#include "base/types.h"

/// `StageRecord::efficiency_reference_level`: whose curves a compressor is rated with.
namespace models::reference_level {
constexpr Int own_curves = 0, internal = 1, named_by_user = 2;
}
