#pragma once
#include "kesto/package_tables.h"

namespace kesto {

/// Rates evaporator, condenser, economizer and side load around one package. The economizer's pressure settles where
/// the side port takes what is sent to it. An economizer that cannot work is switched off, and the side load is cut to
/// what the port takes. Every failure has shown a box.
Status RateSingleStage(const PackageTables& tables, SystemRatingRecord& system);
constexpr auto rate_single_stage = RateSingleStage;

}  // namespace kesto
