/*
 * Sets up the global records for one refrigerant and loads one catalogue model into a position, so
 * that a test can rate it. The order counts: `use_refrigerant` resets the records, so it comes
 * before `load`, and a test that changes the refrigerant has to load its model again.
 */
#pragma once
#include <gtest/gtest.h>

#include <limits>
#include <string_view>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

// What most tests of exchangers begin with: a unit with its refrigerant and one exchanger.

namespace exchanger {

inline constexpr Int r134a = 14, r717 = 21, r404a = 61, r744 = 71, water = 200;
inline constexpr Real not_a_number = std::numeric_limits<Real>::quiet_NaN();

/// A new unit with this refrigerant.
inline void use_refrigerant(Int code) {
  records::reset_records();
  forget_run_state();
  records::poller_state.data_path = DATA_FOLDER "/";
  records::refrigerant_selection.code = code;
  // Starts at -1 so that a call which never sets it fails the check. A failed assertion leaves
  // only this function; the caller goes on.
  Status status = -1;
  refrig::set_up_fluid(code, status);
  ASSERT_EQ(status, 0);
}

class RefrigerantRoutes : public testing::Test {
 protected:
  void SetUp() override { use_refrigerant(r717); }

  static void load(Position position, std::string_view type, std::string_view model) {
    Text<20> class_code;
    LoadFailure detail;
    Status status = -1;
    load_model(position, type, model, class_code, detail, status);
    ASSERT_EQ(status, 0) << type << " " << model;
    auto& entry = *find_position(position)->entry;
    entry.type_code = type;
    records::put_class_code(entry, class_code);
  }
  static Real area(Position position) {
    return records::exchanger_results.geometry[result_index(position)].transfer_area;
  }
  static bool is_set(Int slot, records::MessageKind kind, Int number) {
    return records::message_is_set(slot, kind, number);
  }

  Status status = -1;
};

}  // namespace exchanger
