#pragma once
#include <algorithm>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Operating envelope of a compressor and the lines that bound it.

namespace records {

/// Member of the records below.
struct TemperaturePair {
  Real te = 0;  // °C
  Real tc = 0;  // °C
};
static_assert(std::is_trivially_copyable_v<TemperaturePair>);
static_assert(sizeof(TemperaturePair) == 8);
static_assert(offsetof(TemperaturePair, tc) == 4);

/// operating_limits.work and operating_limits.store
struct OperatingLimits {
  Real axis_range[4] = {-999.0f};       // °C: TE upper, TE lower, TC lower, TC upper end
  Real limit_temperature[4] = {};       // °C: TE min, TE max, TC min, TC max
  TemperaturePair corner[10];           // outline, −999 = unused
  Real line_start_te[20];               // °C
  Real line_start_tc[20];               // °C
  Real line_end_te[20];                 // °C
  Real line_end_tc[20];                 // °C
  Int line_kind[20] = {};               // 0 unused, else the line's number
  Real speed_maximum = 0;               // 1/s; reciprocating
  Real speed_minimum = 0;               // 1/s
  Real oil_speed = 0;                   // 1/s, lowest speed of the oil check
  Real discharge_maximum = 0;           // °C
  Int region = 0;                       // reciprocating
  Int zone = 0;                         // of the second brand's envelope, in which the operating point lies
  Int line_flag[7] = {};                // 1 = operating point beyond line n
  TemperaturePair reference_point[20];  // reciprocating
  Logical corner_flag;
  Text<20> designation;  // envelope name

  OperatingLimits() {
    for (auto ends : {line_start_te, line_start_tc, line_end_te, line_end_tc}) std::fill_n(ends, 20, -999.0f);
  }
};
static_assert(std::is_trivially_copyable_v<OperatingLimits>);
static_assert(sizeof(OperatingLimits) == 748);
static_assert(offsetof(OperatingLimits, speed_minimum) == 516);
static_assert(offsetof(OperatingLimits, designation) == 728);

/// operating_limits
struct OperatingLimitsStore {
  OperatingLimits work;  // the limit routines fill it
  PerStage<OperatingLimits> store;
};
static_assert(std::is_trivially_copyable_v<OperatingLimitsStore>);

extern OperatingLimitsStore operating_limits;

}  // namespace records
