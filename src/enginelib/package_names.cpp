/*
 * Translates a compressor record and a medium code into the family, model and refrigerant indices
 * of the package rating, and works out the stop-valve drops. Everything is looked up in the
 * constant tables at the top, and no state is kept between calls. The model and the valve lookups
 * share one search for our own models, so both accept the same sizes. A miss is told by value: -1
 * for indices and swept volume, 0 for drops.
 */
#include "enginelib/package_names.h"

#include <algorithm>
#include <string>

#include "base/one_of.h"
#include "base/text.h"
#include "kestofluids/refrigerant_index.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"

namespace enginelib {
namespace {

namespace medium = records::medium;
namespace refrigerant = kestofluids::refrigerant;

struct ModelRow {
  std::string_view key;
  Int family, model;
  Real flow;  // m³/s at 3600 rpm
};
// Keys must be in upper case and match in full, since the search compares them with the result of
// key_of.
constexpr ModelRow sizes[] = {
    {"15", 4, 0, 0.042704f}, {"19", 4, 1, 0.052881f}, {"24", 4, 2, 0.069428f}, {"30", 4, 3, 0.086051f},
    {"39", 4, 4, 0.10656f},  {"50", 4, 5, 0.1399f},   {"58", 4, 6, 0.1635f},   {"68", 4, 7, 0.19311f},
    {"85", 4, 8, 0.23914f},  {"101", 4, 9, 0.28599f}, {"100", 0, 2, 0.28293f}, {"134", 0, 3, 0.37724f},
    {"177", 0, 4, 0.49782f}, {"222", 0, 5, 0.62689f}, {"270", 0, 6, 0.77441f}, {"316", 0, 7, 0.892f},
    {"399", 0, 8, 1.1233f},  {"496", 0, 10, 1.3974f}, {"676", 0, 11, 1.9055f}, {"856", 0, 12, 2.4253f},
};

/// A model of our own, with the Kv values of its valves in m³/h.
struct OwnModel {
  ModelRow row;
  Real suction_ammonia, suction_others, discharge;
};
// Except for 283E, each row repeats the family, model and flow of a row in sizes: 283S is the 316
// and 355E the 856. A change to one table usually belongs in the other too.
constexpr OwnModel own_models[] = {
    {{"283S", 0, 7, 0.892f}, 760, 910, 280},     {{"283L", 0, 8, 1.1233f}, 910, 1640, 280},
    {{"283E", 0, 9, 1.3515f}, 1640, 2320, 520},  {{"355S", 0, 10, 1.3974f}, 910, 1640, 520},
    {{"355L", 0, 11, 1.9055f}, 1640, 2320, 760}, {{"355E", 0, 12, 2.4253f}, 2320, 2320, 910},
};

struct CodeIndex {
  Int code, index;
};

/// By the code under which a refrigerant is filed. R407C has an index that no data belong to: the rating refuses it.
constexpr Int r14_code = 4, r407c_index = kestofluids::refrigerant_count + 1;
// Codes stand here in their filed form; a row under another code would never be found, because the
// search converts first.
constexpr CodeIndex refrigerants[] = {
    {medium::r11, refrigerant::r11},     {medium::r12, refrigerant::r12},     {medium::r13, refrigerant::r13},
    {r14_code, refrigerant::r14},        {medium::r22, refrigerant::r22},     {medium::r23, refrigerant::r23},
    {medium::r113, refrigerant::r113},   {medium::r114, refrigerant::r114},   {medium::r500, refrigerant::r500},
    {medium::r502, refrigerant::r502},   {medium::r13b1, refrigerant::r13b1}, {medium::r134a, refrigerant::r134a},
    {medium::r717, refrigerant::r717},   {medium::r404n, refrigerant::r404a}, {medium::r507n, refrigerant::r507},
    {medium::r410n, refrigerant::r410a}, {medium::r407n, r407c_index},        {medium::r290, refrigerant::r290},
    {medium::r600, refrigerant::r600},   {medium::r600a, refrigerant::r600a}, {medium::r744, refrigerant::r744},
    {medium::r1270, refrigerant::r1270},
};

std::string key_of(const records::CompressorDefinition& compressor) {
  return base::upper_case(records::size_and_length(compressor));
}

/// "NR1" is the first edition of "NRV".
const OwnModel* find_own_model(const records::CompressorDefinition& compressor) {
  if (!base::is_one_of(compressor.family_code, {"NRV", "NR1"})) return nullptr;
  const auto found = std::ranges::find(own_models, key_of(compressor), [](const OwnModel& own) { return own.row.key; });
  return found == std::end(own_models) ? nullptr : found;
}

// The result points into a constant table and stays valid. An NRV of another size ends at the
// family check and gets null.
const ModelRow* find_row(const records::CompressorDefinition& compressor) {
  if (const OwnModel* own = find_own_model(compressor)) return &own->row;
  if (!base::is_one_of(compressor.family_code, {"KLM", "KLR", "KLP", "KLN"})) return nullptr;
  const auto found = std::ranges::find(sizes, key_of(compressor), &ModelRow::key);
  return found == std::end(sizes) ? nullptr : found;
}

/// Kv is the flow of water that loses 1 bar.
Real valve_drop(ValveFlow flow, double kv) {
  const double share = flow.mass_flow / flow.density * 3600 / kv;
  return Real(flow.density / 1000 * share * share * 1e5);
}

}  // namespace

PackageModel find_package_model(const records::CompressorDefinition& compressor) {
  const ModelRow* row = find_row(compressor);
  // 3600 rpm are 60 revolutions a second: 0.042704 m³/s becomes 0.000712 m³ per revolution.
  return row ? PackageModel{row->family, row->model, row->flow / 60} : PackageModel{};
}

Int find_refrigerant_index(Int code) {
  const auto found = std::ranges::find(refrigerants, medium::filed_refrigerant(code), &CodeIndex::code);
  return found == std::end(refrigerants) ? -1 : found->index;
}

ValveDrops find_valve_pressure_drops(Int code, const records::CompressorDefinition& compressor, ValveFlow suction,
                                     ValveFlow discharge) {
  const OwnModel* own = find_own_model(compressor);
  // Written as a negated comparison so that a NaN density also gives zero drops; a zero one would
  // be divided by.
  if (!own || !(suction.density * discharge.density > 0)) return {};
  return {valve_drop(suction, code == medium::r717 ? own->suction_ammonia : own->suction_others),
          2 * valve_drop({discharge.mass_flow / 2, discharge.density}, own->discharge)};
}

}  // namespace enginelib
