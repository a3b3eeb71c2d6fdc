#pragma once
#include <cstddef>
#include <optional>
#include <type_traits>

#include "base/types.h"

// Settings that the exchanger engines share.

namespace records {

/// exchanger_engine_settings
struct ExchangerEngineSettings {
  Int iteration_limit = 25;    // 1–50
  Real start_temperature = 0;  // °C, 0 = 10 °C
  Int refresh_mode = 0;        // 0 every pass, 1 first pass, 2 never
  Int brine_mode = 0;          // 0–2
  // °C; without it a brine must stand the refrigerant as the rating finds it
  std::optional<Real> brine_must_stand = {};
};
static_assert(std::is_trivially_copyable_v<ExchangerEngineSettings>);

extern ExchangerEngineSettings exchanger_engine_settings;

}  // namespace records
