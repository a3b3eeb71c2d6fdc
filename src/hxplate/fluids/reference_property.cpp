/*
 * Turns a model code into a fluid number, tells from it whether the fluid is a blend, and answers
 * property requests through `blend_property` or `pure_fluid_property`. A vapour specific heat
 * passes through a memory of recent answers and has fallbacks; a blend's glide comes from a fitted
 * curve when the temperature is known; the rest goes straight to `Ask`. The first load error is
 * lasting: from then on `Ask` answers not given without calling the library.
 */
#include "hxplate/fluids/reference_property.h"

#include <algorithm>
#include <fstream>

#include "base/arithmetic.h"
#include "platform/folders.h"

namespace hxplate {

struct Blend {
  int number;
  std::size_t count;
  BlendComponent components[3];
  double glide[3];  // K, a quadratic in T / 40 °C
};

namespace {

using base::polynomial;

// clang-format off
constexpr Blend blends[] = {
    {1001, 3, {{16, 0.44}, {22, 0.52}, {18, 0.04}}, {0.476, -0.1575, -0.0035}},     // R404A
    {1002, 3, {{9, 0.2}, {16, 0.4}, {18, 0.4}},     {5.648, -1.135, -0.245}},       // R407A
    {1003, 3, {{9, 0.1}, {16, 0.7}, {18, 0.2}},     {3.325, -0.855, -0.134}},       // R407B
    {1004, 3, {{9, 0.23}, {16, 0.25}, {18, 0.52}},  {6.349, -1.1115, -0.2755}},     // R407C
    {1005, 2, {{9, 0.5}, {16, 0.5}},                {0.109, 0.0605, -0.0155}},      // R410A
    {1006, 2, {{9, 0.45}, {16, 0.55}},              {0.156, 0.066, -0.024}},        // R410B
    {999,  2, {{7, 0.488}, {12, 0.512}},            {}},                            // R502
    {1007, 2, {{16, 0.5}, {22, 0.5}},               {0.033, 0.015, -0.004}},        // R507
    {1008, 2, {{8, 0.39}, {42, 0.61}},              {0.163, -0.20886, -0.193226}},  // R508A
    {1009, 2, {{8, 0.46}, {42, 0.54}},              {}},                            // R508B
    {1010, 3, {{18, 0.5}, {16, 0.46}, {32, 0.04}},  {6.129, -1.079, -0.216}},       // Isceon 59
};
// clang-format on

/// Runs of model codes whose fluid numbers count up with them.
struct NumberRun {
  int first_code, last_code, first_number;
};
constexpr NumberRun number_runs[] = {
    {53, 55, 1}, {56, 59, 5},  {60, 61, 10}, {62, 62, 999},  {63, 63, 38},     {64, 64, 18},   {65, 65, 9},
    {66, 66, 4}, {67, 72, 12}, {73, 91, 19}, {92, 98, 1001}, {101, 102, 1008}, {103, 103, 42}, {104, 104, 1010},
};

// Code 94 falls into the run {92, 98, 1001} and gives 1001 + 94 - 92 = 1003. A code outside the
// runs gives 0, which has no fluid file, so asking the library for it ends in a load error.
int fluid_number(int code) {
  for (const NumberRun& run : number_runs)
    if (code >= run.first_code && code <= run.last_code) return run.first_number + code - run.first_code;
  return 0;
}

const Blend* find_blend(int number) {
  const auto found = std::ranges::find(blends, number, &Blend::number);
  return found != std::end(blends) ? found : nullptr;
}

std::string ReferenceDataFolder(std::string folder) {
  if (!folder.empty() && folder.back() != '\\') folder += '\\';
  return platform::folder_exists(folder + "refdata") ? folder + "refdata\\" : folder;
}

void ReportLibraryError(const std::string& text) {
  std::ofstream("RefFlErr.out") << "\nError: " << text;
}

}  // namespace

ReferenceFluid::ReferenceFluid(int modelCode, const std::string& dataFolder)
    : number_(fluid_number(modelCode)), blend_(find_blend(number_)), folder_(ReferenceDataFolder(dataFolder)) {}

bool ReferenceFluid::has_glide() const {
  return blend_ && blend_->glide[0] >= 1;
}

float ReferenceFluid::EvaluateReference(double T, double p, Selector selector) {
  if (selector == Selector::vapour_specific_heat) return VapourSpecificHeat(T, p);
  // At 40 °C the argument is 1, so R407A gives 5.648 - 1.135 - 0.245 = 4.268 K. The pressure plays
  // no part here; without a temperature the library finds the glide.
  if (selector == Selector::glide && blend_ && given(T)) return float(polynomial(blend_->glide, 0.025 * T));
  return Ask(T, p, selector);
}

float ReferenceFluid::Ask(double T, double p, Selector selector) {
  if (unloadable_) return not_given;
  std::string error;
  const double value = blend_ ? blend_property({blend_->components, blend_->count}, folder_, T, p, selector, error)
                              : pure_fluid_property(T, p, number_, folder_, selector, error);
  // A value that merely does not exist leaves `error` empty, and later requests are still tried.
  unloadable_ = !error.empty();
  if (unloadable_) ReportLibraryError(error);
  return float(value);
}

float ReferenceFluid::VapourSpecificHeat(double T, double p) {
  // The very same state is always answered from memory: every run of a search writes the same table rows.
  for (const Answer& answer : recent_) {
    // The search starts at the oldest answer and takes the first one within the limits, not the
    // nearest.
    const bool same_pressure = answer.p == p || (approximate && answer.p > 0.95 * p && answer.p < 1.05 * p);
    if (same_pressure && (answer.T == T || (approximate && std::abs(answer.T - T) < 0.5))) return answer.value;
  }
  constexpr std::size_t remembered = 60;
  // For a blend this call can itself store an answer. The size is therefore tested after it:
  // tested before, the memory could grow to 61, and the equality would never hold again.
  const float value = FreshVapourSpecificHeat(T, p);
  if (recent_.size() == remembered) recent_.pop_front();
  recent_.push_back({T, p, value});
  return value;
}

// A blend that fails at `p` is asked once more without a pressure. A failure there is final, so
// the recursion is one level deep.
float ReferenceFluid::FreshVapourSpecificHeat(double T, double p) {
  constexpr Selector selector = Selector::vapour_specific_heat;
  if (const float value = Ask(T, p, selector); given(value)) return value;
  // Inside its glide a blend's vapour is taken as saturated at T.
  if (blend_) return given(p) ? VapourSpecificHeat(T, not_given) : not_given;
  // A pure fluid bridges a state that its equation does not solve.
  for (int distance = 1; distance < 40; distance += 2) {
    // The distances are 1, 3 and so on up to 39 K, equal on both sides, so the mean is the
    // straight-line value at T. If 49 or 51 °C fails for T = 50, then 47 and 53 °C are tried.
    const float below = Ask(T - distance, p, selector);
    const float above = given(below) ? Ask(T + distance, p, selector) : not_given;
    if (given(above)) return (below + above) / 2;
  }
  return not_given;
}

// Both functions hold the shared pointer, so the fluid lives as long as they do, and properties
// made from one fluid share its memory and its load state.
PropertyFunction ReferenceProperty(std::shared_ptr<ReferenceFluid> fluid, Selector selector) {
  return PropertyFunction(
      [=](double T, double p, double) { return fluid->EvaluateReference(T, p, selector); },
      [=](double p, double) { return fluid->EvaluateReference(not_given, p, Selector::saturation_temperature); });
}

}  // namespace hxplate
