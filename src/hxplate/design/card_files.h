#pragma once
#include <string>

#include "hxplate/zones/runner.h"

// The texts of the cards that describe duty and pack to the channel model.

namespace hxplate {

/// GLOBAL.DAT: both sides' duties, ports and corrections, and what is asked. For the arguments see `Run`.
std::string GlobalCard(const V7Runner& runner, ShortValue oddChannelSide, ShortValue plateCount);

/// LOCAL.DAT: both sides' channels with their laws of friction and heat transfer.
std::string LocalCard(const V7Runner& runner);

/// GEO.DAT: the plate.
std::string GeoCard(const V7Runner& runner);

}  // namespace hxplate
