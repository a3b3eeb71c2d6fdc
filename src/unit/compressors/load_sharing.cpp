#include "unit/compressors/load_sharing.h"

#include <algorithm>
#include <numeric>

namespace unit {

std::vector<Real> share_load(const records::PartLoadBlock& settings, std::span<const Real> full_capacity, Real wanted) {
  constexpr Real none = 0.1f;  // kW, differences below count as none
  const int count = int(full_capacity.size());
  std::vector<Real> loads(full_capacity.size(), 100.0f);
  const auto number = [&settings](int position) { return settings.start_order[position] - 1; };
  const auto capacity = [&](int position) { return full_capacity[number(position)]; };
  const auto runs = [&](int position) { return loads[number(position)] > 0; };
  Real excess = std::accumulate(full_capacity.begin(), full_capacity.end(), 0.0f) - wanted;

  // One that is too large to be spared leaves the turn to a smaller one before it.
  int running = count;
  for (int i = count - 1; i >= 0 && running > 1 && excess > none; --i) {
    if (capacity(i) - none >= excess) continue;
    loads[number(i)] = 0;
    excess -= capacity(i);
    --running;
  }

  Real regulated = 0;
  for (int i = 0; i < count; ++i) {
    if (runs(i) && settings.capacity_regulated[i]) regulated += capacity(i);
  }
  if (excess > none && regulated > 0) {
    const Real common = std::max(100 - 100 * excess / regulated, settings.stage_minimum_load);
    for (int i = 0; i < count; ++i) {
      if (runs(i) && settings.capacity_regulated[i]) loads[number(i)] = common;
    }
    excess -= regulated * (100 - common) / 100;
  }

  // What is left is taken off one compressor after the other.
  for (int i = count - 1; i >= 0 && excess > none; --i) {
    if (!runs(i)) continue;
    Real& load = loads[number(i)];
    const Real least = running > 1 ? settings.minimum_load[number(i)] : 0.0f;
    const Real reduced = std::min(load, std::max(load - 100 * excess / std::max(capacity(i), 0.01f), least));
    excess -= (load - reduced) / 100 * capacity(i);
    load = reduced;
  }
  return loads;
}

}  // namespace unit
