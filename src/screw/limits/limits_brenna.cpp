/*
 * Checks a compressor against limits of its suction and discharge pressures, then against gas
 * temperature, power and speed. The model and the refrigerant are looked up first, and an unknown
 * one ends the check before anything is drawn. `PressureCheck` then fills the diagram and tests
 * the same pressures, turning each limit into a saturation temperature when it is reported. The
 * check counts the last broken limit, so the order of the tests matters, and the gas test gets
 * special care for that reason.
 */
#include <algorithm>
#include <string>

#include "records/medium_codes.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

// These limits are pressures. Messages and diagram show them as the saturation temperatures that belong to them.

namespace screw {
namespace {

namespace medium = records::medium;
using records::TemperaturePair;
using refrig::Side;

/// Limit of one pressure by the other, in bar: c + k·pressure.
struct PressureLine {
  // With k = 0 the limit is the same at every pressure.
  Real c, k;
  Real at(Real bar) const { return c + k * bar; }
};

/// Ratios of the pressures, power in kW, speeds in 1/s; speed 0: no limit, -1: not built.
struct Model {
  // Compared as text with the model number; a leading 8 also marks a slide valve.
  std::string_view size;
  Real ratio_min, ratio_max, power;
  // The discharge limit is taken at the suction pressure, the suction limit at the discharge
  // pressure.
  PressureLine discharge_max, suction_max;
  Real speed_min, speed_max;        // LK and NRV
  Real lm_speed_min, lm_speed_max;  // LM
};

// clang-format off
// size  ratio         power  discharge max     suction max        LK, NRV           LM
constexpr Model models[] = {
    {"13", 1.73f, 27,      90, {26, 0},          {8.8f, 0},         16.72f,  84.09f,   0, -1},
    {"15", 1.73f, 27,     105, {30.4f, -0.63f},  {8.12f, 0.0649f},  14.04f,  70.21f,   0, -1},
    {"17", 1.73f, 27,     125, {29.7f, -0.841f}, {8.14f, 0.0294f},  11.76f,  59.34f,   0, -1},
    {"19", 1.73f, 27,     125, {26, 0},          {6.53f, 0.133f},   9.82f,   49.09f,  20, 100},
    {"81", 1.5f,  35,     470, {26, 0},          {10, 0},           16.667f, 0,        0, -1},
    {"83", 1.5f,  35,     470, {26, 0},          {10, 0},           16.667f, 0,        0, -1},
    {"85", 1.5f,  35,     900, {26, 0},          {10, 0},           16.667f, 0,        0, -1},
    {"87", 1.5f,  35,     900, {26, 0},          {10, 0},           25,      0,        0, -1},
    {"89", 1.5f,  35,    1300, {26, 0},          {10, 0},           33.34f,  0,        0, -1},
    {"93", 1.81f, 28.5f, 2000, {19, 0},          {6.151f, 0},       16.667f, 0,        0, -1},
    {"24", 1.73f, 27,     180, {32.2f, 0},       {13.02f, -0.0007f}, 20,     66.667f, 20, 66.667f},
    {"26", 1.73f, 27,     250, {37.5f, 0},       {29.5f, -0.618f},  20,      66.667f, 20, 66.667f},
};
// clang-format on

struct Refrigerant {
  Int medium;
  // Only for the title of the diagram.
  std::string_view name;
};
constexpr Refrigerant refrigerants[] = {
    {medium::r717, "717"}, {medium::r134a, "134A"}, {medium::r404n, "404A"}, {medium::r410n, "410A"},
    {medium::r22, "22"},   {medium::r507n, "507"},  {medium::r1270, "1270"},
};

// The same for all models, in the diagram and in the tests. The suction line of a model applies in
// addition.
constexpr Real suction_min = 0.4f, suction_max = 10;  // bar

/// One check. All pressures are in bar.
class PressureCheck {
 public:
  // Keeps references to all three arguments, so they must outlive this object.
  PressureCheck(LimitCheck& check, const Model& model, const Refrigerant& refrigerant)
      : check_(check), model_(model), refrigerant_(refrigerant) {
    const bool r134a = refrigerant.medium == medium::r134a;
    if (r134a) difference_min_ = 0.79f;
    // Size 93 gets 18 bar on any refrigerant. R134a lowers the others to 23.65 bar, except those
    // with a slide valve: size 85 keeps 26 bar.
    discharge_max_ = model.size == "93" ? 18 : r134a && !has_slide_valve() ? 23.65f : 26;
  }

  void draw();
  void test_pressures();
  void test_injection();
  void test_lines();

  /// Sizes 81 to 89.
  bool has_slide_valve() const { return model_.size[0] == '8'; }

 private:
  // Suction pressures are read at the dew line and condensing ones mostly at the bubble line,
  // which differ for blends. Where the refrigerant has no saturation temperature, -999 stands in
  // the message or diagram.
  Real celsius(Side side, Real bar) const {
    return refrig::temperature_at(side, check_.point.medium, 1e5f * bar).value_or(-999);
  }
  void draw_injection(Real te_min, Real te_max);
  // Least discharge pressure for injection: 3 bar of suction needs 8 bar.
  static Real injection_min(Real suction) { return 2 * suction + 2; }
  static constexpr Real injection_max = 20;

  LimitCheck& check_;
  const Model& model_;
  const Refrigerant& refrigerant_;
  // These read `check_`, so they must stay declared after it.
  const Real ps_ = 1e-5f * check_.point.suction_pressure, pd_ = 1e-5f * check_.point.discharge_pressure;
  Real difference_min_ = 1, discharge_max_ = 26;
};

// Draws what the tests compare, as temperatures. A changed limit must be changed in both places
// unless they share its constant.
void PressureCheck::draw() {
  const Real ratio_min = model_.ratio_min, ratio_max = model_.ratio_max;
  const Real te_min = celsius(Side::dew, suction_min), te_max = celsius(Side::dew, suction_max);
  const Real tc_max = celsius(Side::bubble, discharge_max_);
  records::draw_limits(check_.envelope, {te_min, te_max, celsius(Side::bubble, suction_min * ratio_min), tc_max},
                       std::string(model_.size) + "/" + std::string(refrigerant_.name));
  // Where the largest ratio meets the highest discharge pressure: 26 bar at a ratio of 27 gives
  // 0.963 bar of suction.
  const TemperaturePair hot = {celsius(Side::dew, discharge_max_ / ratio_max), tc_max};
  // From p · ratio = p + difference. A ratio of 1.5 and a difference of 1 bar give 2 bar of
  // suction and 3 bar of discharge; below that the difference is the stricter limit, above it the
  // ratio. The least ratio must stay above 1.
  const Real least = difference_min_ / (ratio_min - 1);  // where ratio and difference ask for the same
  // In order around the envelope. The hot corner stands twice to make up six, and index 4 is used
  // again below, so the order must not change.
  const TemperaturePair corners[] = {{te_min, celsius(Side::bubble, suction_min * ratio_max)},
                                     hot,
                                     hot,
                                     {te_max, tc_max},
                                     {te_max, celsius(Side::bubble, suction_max * ratio_min)},
                                     {celsius(Side::dew, least), celsius(Side::bubble, least * ratio_min)}};
  std::ranges::copy(corners, check_.envelope.corner);
  Real& tc_min = check_.envelope.limit_temperature[2];
  // At the lowest suction the difference decides, not the ratio: 0.4 + 1 = 1.4 bar against 0.4 ·
  // 1.73 = 0.69 bar, the value handed to `draw_limits`.
  tc_min = celsius(Side::bubble, suction_min + difference_min_);
  if (refrigerant_.medium == medium::r134a) {
    // For the drawing only; the tests still go by the pressures.
    check_.envelope.corner[4].tc = 60;
    tc_min = -16;
  }
  constexpr Real design_pressure = 27;
  const Real tc = celsius(Side::dew, design_pressure);
  // A level line that runs 10 K past both sides of the envelope, entered under two numbers.
  for (int number : {10, 11}) records::draw_line(check_.envelope, number, 0, {te_min - 10, tc}, {te_max + 10, tc});
  if (has_slide_valve()) draw_injection(te_min, te_max);
}

void PressureCheck::draw_injection(Real te_min, Real te_max) {
  enum { reference = 2, window = 3 };
  const auto draw = [&](int number, int kind, const TemperaturePair& start, const TemperaturePair& end) {
    records::draw_line(check_.envelope, number, kind, start, end);
  };
  const Real tc = celsius(Side::bubble, injection_max);
  // At 10 bar of suction the least pressure is 22 bar, above the maximum of 20, so the line ends
  // on top, at (20 - 2) / 2 = 9 bar.
  const bool ends_on_top = injection_min(suction_max) >= injection_max;
  // The inverse of `injection_min`; the two must change together.
  const Real top_suction = (injection_max - 2) / 2;
  draw(3, window, {te_min, celsius(Side::dew, injection_min(suction_min))},
       ends_on_top ? TemperaturePair{celsius(Side::dew, top_suction), tc}
                   : TemperaturePair{te_max, celsius(Side::bubble, injection_min(suction_max))});
  // A ratio of 35 at 0.4 bar gives only 14 bar, so the top line starts where the largest ratio
  // reaches 20 bar, at 0.571 bar of suction.
  const bool reaches_left = injection_max <= suction_min * model_.ratio_max;
  draw(4, window, {reaches_left ? te_min : celsius(Side::dew, injection_max / model_.ratio_max), tc}, {te_max, tc});
  // Set when the point lies outside the window, however its oil is cooled.
  check_.envelope.line_flag[window - 1] = pd_ > injection_max || pd_ < injection_min(ps_);

  constexpr Real reference_pressure = 5;
  const Real reference_tc = celsius(Side::bubble, reference_pressure);
  // The line stops at the limit it meets first: 5 - 1 = 4 bar by the difference, 5 / 1.5 = 3.33
  // bar by the ratio, so 3.33.
  const Real suction = std::min(reference_pressure - difference_min_, reference_pressure / model_.ratio_min);
  draw(2, reference, {te_min, reference_tc}, {celsius(Side::dew, suction), reference_tc});
}

void PressureCheck::test_pressures() {
  // Without a suction pressure the ratio counts as 1, which avoids the division and lies below the
  // least ratio of every model.
  const Real ratio = ps_ > 0 ? pd_ / ps_ : 1;
  if (ps_ > suction_max) check_.report(Limit::te_above, {celsius(Side::dew, suction_max)});
  if (ps_ < suction_min) check_.report(Limit::te_below, {celsius(Side::dew, suction_min)});
  if (pd_ > discharge_max_) check_.report(Limit::tc_above, {celsius(Side::bubble, discharge_max_)});
  // Shows the suction at which this discharge pressure would just be allowed, and the reverse. For
  // size 13 at 2 and 3 bar, the ratio 1.5 is below 1.73, and the limits are 1.73 bar of suction
  // and 3.46 bar of discharge.
  const auto report_ratio = [&](Limit limit, Real allowed) {
    check_.report(limit, {celsius(Side::dew, pd_ / allowed), celsius(Side::bubble, ps_ * allowed)});
  };
  if (ratio > model_.ratio_max) report_ratio(Limit::ratio_above, model_.ratio_max);
  if (ratio < model_.ratio_min) report_ratio(Limit::ratio_below, model_.ratio_min);
  if (pd_ - ps_ < difference_min_) {
    // Never names a suction below the allowed one: at 0.5 and 1.2 bar the difference would ask for
    // 0.2 bar, and 0.4 is shown.
    check_.report(Limit::outside_line, {celsius(Side::dew, std::max(pd_ - difference_min_, suction_min)),
                                        celsius(Side::bubble, ps_ + difference_min_)});
  }
}

void PressureCheck::test_injection() {
  if (!has_slide_valve() || check_.point.arrangement == Arrangement::cooled_outside) return;
  const Real least = injection_min(ps_);
  // Tested first, because above 9 bar of suction the least pressure exceeds the maximum and no
  // discharge pressure fits.
  if (pd_ < least) {
    check_.report(Limit::injection_tc_below, {celsius(Side::bubble, least)});
  } else if (pd_ > injection_max) {
    check_.report(Limit::injection_tc_above, {celsius(Side::bubble, injection_max)});
  }
}

void PressureCheck::test_lines() {
  // Size 15 at 8 bar of suction may reach 30.4 - 0.63 · 8 = 25.36 bar, less than the general 26.
  const Real discharge_max = model_.discharge_max.at(ps_), suction_line_max = model_.suction_max.at(pd_);
  if (pd_ > discharge_max) check_.report(MachineLimit::discharge_line, {celsius(Side::bubble, discharge_max)});
  if (ps_ > suction_line_max) check_.report(MachineLimit::suction_line, {celsius(Side::dew, suction_line_max)});
}

void test_speed(LimitCheck& check, const Model& model, bool lm, bool has_slide_valve) {
  const Real speed_max = lm ? model.lm_speed_max : model.speed_max;
  // From 1/s to rpm. A maximum of 0 becomes a million rpm, so only the lower limit has effect.
  check.test_speed(60 * (lm ? model.lm_speed_min : model.speed_min), speed_max > 0 ? 60 * speed_max : 1e6f);
  constexpr Real fastest = 60.8f;  // 1/s, without a word with the maker
  if (has_slide_valve && check.point.speed > fastest) check.report(MachineLimit::above_3600, {60 * fastest});
}

}  // namespace

LimitFindings check_brenna_limits(const OperatingPoint& point) {
  LimitCheck check(point, LimitCheck::Counts::last);
  const bool lm = point.family_code == "LM";
  const auto model = std::ranges::find(models, point.model_number.view(), &Model::size);
  const Int ports = point.model_number == "93" ? 3 : 2;
  // The end of the table is ruled out before the last term reads the model. That term refuses an
  // LM of a size that isn't built, such as 15, while LM 19 passes.
  const bool known = (lm || point.family_code == "LK" || point.family_code == "NRV") && model != std::end(models) &&
                     point.port_number >= 1 && point.port_number <= ports && !(lm && model->lm_speed_max < 0);
  if (!known) return check.refuse(Limit::unknown_compressor);
  const auto refrigerant =
      std::ranges::find(refrigerants, medium::filed_refrigerant(point.medium), &Refrigerant::medium);
  if (refrigerant == std::end(refrigerants)) return check.refuse(Limit::unknown_refrigerant);

  PressureCheck pressures(check, *model, *refrigerant);
  pressures.draw();
  pressures.test_pressures();
  pressures.test_injection();
  pressures.test_lines();
  const LimitFindings before = check.found;
  // The discharge maximum is out of reach, so only the suction temperature is really tested.
  check.test_gas(-60, 1e6f);
  // A gas limit must not displace a pressure limit found before. This has to come ahead of the
  // power and speed tests, whose findings it would otherwise undo.
  if (before.limit != Limit::none) check.found = before;
  check.test_power(model->power);
  test_speed(check, *model, lm, pressures.has_slide_valve());
  return check.found;
}

}  // namespace screw
