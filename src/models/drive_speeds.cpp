/*
 * Lists the speeds a compressor drive can run at, or checks a belt drive for permitted power and
 * pulley. A request first has its results reset and is tested for sense, then the mains frequency
 * selects a row of motor speeds. Converters and screws are answered from that row or the frequency
 * alone. Other machines need their model group, which supplies belt speeds and belt class. Speeds
 * are written into the query first and corrected there for motor power afterwards.
 */
#include "models/drive_speeds.h"

#include <algorithm>
#include <span>
#include <string>

#include "base/text.h"
#include "models/model_code.h"
#include "models/type_codes.h"
#include "records/exchanger_data.h"

namespace models {
namespace {

namespace transmission = records::transmission;
using records::CompressorKind;

/// Belt speeds in rpm, the same at 50 and 60 Hz.
constexpr Real vln_belt[] = {900, 1000, 1100, 1200, 1300, 1450, 1600, 1750};
// Belt speeds must ascend: the belt check looks for the first faster one, and the long machines
// lose the first entry as the slowest.
constexpr Real krd_belt[] = {700, 800, 900, 1000, 1100, 1200, 1350, 1500};
constexpr Real dwu_belt[] = {800, 1000, 1200, 1450};

/// Models with common belt speeds. The belt class chooses the permitted power: from the model `larger_from` on it is
/// one higher.
struct Group {
  // The order of the words counts, since a model's place is compared with `larger_from`. With 4,
  // "112S" and "116S" of the KRD row move from class 2 to class 3.
  std::string_view family_code, models;
  std::span<const Real> belt_speeds;
  int belt_class;  // 0 no data
  // Higher than any place in the table, so the class stays the same for the whole group.
  int larger_from = 99;
};
// A mark in place of a belt class. It has to be caught before the class is used as an index.
constexpr int no_belt_drive = 999;
constexpr std::span<const Real> none;

// A group of class 1 or 2 needs belt speeds, because the check reads them without testing for an
// empty list. Class 0 with speeds can be listed but not checked.
constexpr Group groups[] = {
    {"DWU", "3 4 5", dwu_belt, 0},
    {"VLN", "14 16 18", vln_belt, 0},
    {"VLN", "24 26 28", vln_belt, 1},
    {"GZA", "24 26 28", none, 0},
    {"KRD", "104S 106S 108S 112S 116S", krd_belt, 2, 4},
    {"KRD", "104L 106L 108L 112L 116L", krd_belt, 2, 4},
    {"KRD", "104E 106E 108E 112E 116E", krd_belt, 2, 4},
    {"GZE", "104S 106S 108S", none, 0},
    {"KRD", "186 188", none, no_belt_drive},
    {"TVLN", "18", vln_belt, 0},
    {"TVLN", "28", vln_belt, 1},
    {"TKRD", "108S 116S", krd_belt, 2, 2},
    {"TKRD", "108L 116L", krd_belt, 2, 2},
    {"TKRD", "108E 116E", krd_belt, 2, 2},
    {"TKRD", "188", none, no_belt_drive},
    {"BITZ", "4Z 4V 4T 4P 4N", none, no_belt_drive},
    {"BITZ", "4J 4H 4G 6J 6H", none, no_belt_drive},
    {"BITZ", "6G 6F", none, no_belt_drive},
};

/// What one mains frequency gives: speeds in rpm at full motor load, and the factors by which stronger motors run
/// faster (above 0, 76 and 201 kW).
struct Mains {
  Int frequency;
  Real semi_hermetic;
  Real reciprocating[3];
  Real geared_screw, four_pole_screw, two_pole_screw;
  Real two_pole_factors[3], four_pole_factors[3];
};

constexpr Mains mains[] = {
    {50, 1450, {730, 970, 1460}, 2945, 1480, 2960, {1.0f, 1.0033f, 1.0085f}, {1.0f, 1.0068f, 1.0171f}},
    {60, 1740, {870, 1170, 1750}, 3530, 1780, 3560, {1.0f, 1.0056f, 1.007f}, {1.0f, 1.0114f, 1.0171f}},
};

// Read from the marks in the model code, so `model_code` must be filled in before the query.
bool has_converter(const SpeedQuery& query) {
  return model_marks(query.model_code).load_form == records::LoadForm::converter_start;
}

bool has_four_pole_drive(const SpeedQuery& query) {
  return model_marks(query.model_code).drive_class == records::DriveClass::four_pole;
}

void list_speeds(SpeedQuery& query, std::span<const Real> speeds) {
  // The copy tests no size: a belt table longer than the present eight speeds needs room in
  // `query.speeds`.
  query.count = Int(speeds.size());
  std::ranges::copy(speeds, query.speeds);
}

void correct_for_motor(SpeedQuery& query, const Real (&factors)[3]) {
  // The limits themselves belong to the lower step. A two-pole screw at 50 Hz with 250 kW runs at
  // 2960 * 1.0085 = 2985 rpm, with 76 kW at 2960.
  const Real factor = query.motor_power > 201.0f ? factors[2] : query.motor_power > 76.0f ? factors[1] : factors[0];
  for (Int i = 0; i < query.count; ++i) query.speeds[i] *= factor;
}

Status list_screw_speed(SpeedQuery& query, const Mains& at) {
  // Returns before the correction, so four-pole screws keep the plain speed at any motor power.
  if (has_four_pole_drive(query)) {
    list_speeds(query, {&at.four_pole_screw, 1});
    return 0;
  }
  const bool geared = query.family_code == "LK" && query.model_number[0] == '1';
  list_speeds(query, {geared ? &at.geared_screw : &at.two_pole_screw, 1});
  correct_for_motor(query, at.two_pole_factors);
  return 0;
}

Status list_belt_speeds(SpeedQuery& query, const Group& group) {
  auto speeds = group.belt_speeds;
  // The long machines can't take the slowest pulley at 50 Hz.
  const bool long_machine = query.model_number == "112" || query.model_number == "116";
  // An empty list must be left alone, as there is no first entry to cut off. At 50 Hz a KRD 112
  // gets 800 to 1500 rpm.
  if (long_machine && query.mains_frequency == 50 && !speeds.empty()) speeds = speeds.subspan(1);
  list_speeds(query, speeds);
  return 0;
}

// KRD 108S at 20 revolutions per second: 1200 rpm is the sixth speed and the class is 2, so 75 *
// 1200 / 1450 = 62 kW are permitted and the pulley code is 206. A 112S has class 3, hence 109 kW
// and 306.
Status check_belt_drive(SpeedQuery& query, const Group& group, int position) {
  if (group.belt_class == no_belt_drive) return speed_status::no_belt_drive;
  if (group.belt_class == 0) return speed_status::no_belt_data;
  const int belt_class = group.belt_class + (position >= group.larger_from ? 1 : 0);
  const Real rpm = query.speed * 60.0f;
  const auto speeds = group.belt_speeds;
  const auto faster = std::ranges::find_if(speeds, [&](Real speed) { return speed > rpm + 0.1f; });
  // Counts the speeds not above the wanted one, so a speed in between takes the next slower
  // pulley. Below the slowest it is 1. The 0.1 rpm lets 1199.95 still pass as 1200.
  const Int place = std::max<Int>(Int(faster - speeds.begin()), 1);

  constexpr Real power_at_1450[] = {37, 75, 132};  // kW by belt class
  const Real permitted = power_at_1450[belt_class - 1] * speeds[std::size_t(place - 1)] / 1450.0f;
  // On refusal the caller learns the permitted power, while the pulley code stays -1.
  if (query.motor_power > permitted) {
    query.permitted_power = permitted;
    return speed_status::too_much_power;
  }
  query.permitted_power = permitted;
  query.pulley_code = 100 * belt_class + place;
  return 0;
}

/// The group of the model and the model's place in it, from 1. VLN 34 to 38 turn as 24 to 28 do.
const Group* find_group(const SpeedQuery& query, int& position) {
  std::string number = query.model_number.str();
  const bool vln = query.family_code == "VLN" || query.family_code == "TVLN";
  if (vln && number.starts_with('3')) number[0] = '2';
  const std::string model = number + query.size_letter.str();
  for (const Group& group : groups) {
    if (query.family_code != group.family_code) continue;
    position = 0;
    bool found = false;
    for_each_word(group.models, [&](std::string_view candidate) {
      // The walk over the words does not stop at a match, so `found` has to hold the count: "108S"
      // stays at 3.
      if (!found) ++position;
      found = found || candidate == model;
    });
    if (found) return &group;
  }
  return nullptr;
}

}  // namespace

Status find_drive_speeds(SpeedQuery& query) {
  // Reset before the tests, so a refused request returns no speeds of an earlier one.
  query.count = 0;
  query.pulley_code = -1;
  query.permitted_power = 0;
  std::ranges::fill(query.speeds, 0.0f);
  const bool check = query.operation == SpeedOperation::check_belt_drive;
  if (!check && query.operation != SpeedOperation::list_speeds) return speed_status::unknown_request;
  if (query.kind < CompressorKind::piston || query.kind > CompressorKind::screw) return speed_status::unknown_request;
  const bool screw = query.kind == CompressorKind::screw;
  const bool belt = query.drive_letter == transmission::belt;
  if (check && (screw || !belt)) return speed_status::unknown_request;
  // Changes the caller's query. The tables below are written in capitals and would not match
  // otherwise.
  base::turn_into_upper_case(query.family_code);
  base::turn_into_upper_case(query.model_number);
  base::turn_into_upper_case(query.size_letter);

  const auto at = std::ranges::find(mains, query.mains_frequency, &Mains::frequency);
  if (at == std::end(mains)) return speed_status::wrong_supply;
  // Comes before the screw and belt branches, since a converter replaces the mains speeds: 3000
  // rpm at 50 Hz, 3600 at 60 Hz. Other kinds than screws are refused.
  if (has_converter(query)) {
    if (!screw) return speed_status::wrong_supply;
    const Real synchronous = 60.0f * Real(query.mains_frequency);
    list_speeds(query, {&synchronous, 1});
    return 0;
  }
  if (screw) return list_screw_speed(query, *at);

  int position = 0;
  const Group* const group = find_group(query, position);
  if (!group) return speed_status::unknown_request;
  if (check) return check_belt_drive(query, *group, position);
  if (belt) return list_belt_speeds(query, *group);
  if (query.family_code == "BITZ") {
    list_speeds(query, {&at->semi_hermetic, 1});
  } else {
    list_speeds(query, at->reciprocating);
  }
  if (query.drive_letter == transmission::direct && !has_four_pole_drive(query))
    correct_for_motor(query, at->four_pole_factors);
  return 0;
}

}  // namespace models
