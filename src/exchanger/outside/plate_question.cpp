/*
 * Turns a question into the text of the library's input file, one named value a line.
 * `plate_input_text` fixes the order: general codes, hot side, cold side, duty, channels, plates
 * offered. `stream_of` decides which temperatures and qualities are stated for a side; what it
 * leaves empty is written as the filler of `PlateLines`. The order of the calls is the order in
 * the file, so a line moved or left out shifts the values after it.
 */
#include "exchanger/outside/plate_question.h"

#include <algorithm>

#include "exchanger/outside/plate_lines.h"
#include "records/medium_codes.h"

namespace exchanger {
namespace {

// The library's codes.
constexpr Int input_version = 6;
enum CalculationType : Int { design = 1, rating = 4, saturation_search = 5 };
enum EvaporatorMode : Int { thermosiphon = 0, expansion = 2 };
enum Phases : Int { both = 0, vapour = 1, liquid = 2 };
// Marks outside the range 0 to 1 of a real vapour quality, for states that it cannot express.
constexpr Real subcooled = -1, superheated = 2;

using Value = std::optional<Real>;

struct Stream {
  Phases phases = both;
  Value subcooled_inlet, inlet, inlet_pressure, inlet_quality, outlet, outlet_quality, superheat;
};

Stream stream_of(const PlateQuestion& question, int index) {
  const PlateDuty& duty = question.duty;
  Stream stream;
  if (index != question.refrigerant_side()) {
    const PlateSide& side = question.liquid(index);
    const bool air = records::medium::is_air(side.medium);
    // Air is a gas from end to end and is stated at atmospheric pressure, 1.01325 bar.
    stream.phases = air ? vapour : liquid;
    if (air) stream.inlet_pressure = 1.01325f;
    stream.inlet = side.inlet;
    stream.outlet = side.outlet;
  } else if (duty.service == PlateService::condenser) {
    // The hot gas counts as saturated; the heat of its superheat is in the capacity.
    stream.inlet = duty.saturation_temperature;
    stream.inlet_quality = 1;
    stream.outlet_quality = 0;
  } else if (question.flooded) {
    // The liquid enters just below saturation, for -5 °C at -5.1 °C, and leaves partly evaporated
    // at `quality`.
    stream.subcooled_inlet = duty.saturation_temperature - 0.1f;
    stream.inlet_quality = subcooled;
    stream.outlet = duty.saturation_temperature;
    stream.outlet_quality = question.quality;
  } else {
    // No inlet temperature is stated here; the quality takes its place. The outlet is the
    // saturation temperature, not that of the gas: 2 °C with 5 K of superheat is written as 2 and
    // 5.
    stream.inlet_quality = question.quality;
    stream.outlet = duty.saturation_temperature;
    stream.outlet_quality = superheated;
    stream.superheat = duty.superheat;
  }
  return stream;
}

void write_side(PlateLines& lines, const PlateQuestion& question, int index, const PlateFluid& fluid) {
  const Stream stream = stream_of(question, index);
  const Real allowed_drop = question.side[index].allowed_drop;
  lines.whole(stream.phases, index == hot_side ? "phases, hot side" : "phases, cold side");
  lines.whole(1, "components");
  // The flow stays open, as the heat load and the end states are stated.
  lines.real({}, "mass flow, kg/s");
  if (fluid.record != 0)
    lines.whole(fluid.record, "fluid");
  else
    lines.quoted(plate_property_files[index], "fluid");
  lines.real(fluid.concentration, "concentration, %");
  lines.real(allowed_drop > 0 ? Value(allowed_drop) : std::nullopt, "allowed pressure drop, kPa");
  lines.real(stream.subcooled_inlet, "temperature of a single-phase inlet, C");
  lines.real({}, "pressure of a single-phase inlet, bar");
  lines.real(stream.inlet, "inlet temperature, C");
  lines.real(stream.inlet_pressure, "inlet pressure, bar");
  lines.real(stream.inlet_quality, "inlet quality");
  lines.real(stream.outlet, "outlet temperature, C");
  lines.real({}, "outlet pressure, bar");
  lines.real(stream.outlet_quality, "outlet quality");
  // The last two lines exist for the cold side alone, so the two sides differ in length.
  if (index == hot_side) return;
  lines.real(stream.superheat, "superheat, K");
  lines.real({}, "pressure of a superheated outlet, bar");
}

/// A given pack tells by the second letters of its channels. Else the refrigerant is kept from the gaskets.
bool hot_side_is_welded(const PlateQuestion& question) {
  const auto letter = [&](int index) {
    const std::string& type = question.side[index].channel_type;
    // A missing or one-letter type gives a blank, which matches neither code.
    return type.size() > 1 ? type[1] : ' ';
  };
  constexpr char welded = 'W', gasketed = 'G';
  // One known letter is enough: a gasketed cold side means a welded hot one.
  if (letter(hot_side) == welded || letter(cold_side) == gasketed) return true;
  if (letter(hot_side) == gasketed || letter(cold_side) == welded) return false;
  const PlateDuty& duty = question.duty;
  // An evaporator comes out false, as its refrigerant is on the cold side.
  return duty.service == PlateService::condenser ||
         (duty.service == PlateService::two_liquids &&
          records::medium::is_refrigerant(duty.side[plate_side::cooled].medium));
}

void write_channels(PlateLines& lines, const PlatePackSide& side, bool designed) {
  lines.quoted(side.channel_type, "channel type");
  lines.whole(side.passes, "passes");
  // A design is to find the channels, so none are stated even if the question holds some.
  lines.whole(designed ? std::nullopt : std::optional(side.channels), "channels per pass");
  lines.whole(side.inlets, "inlet connections");
  lines.whole(side.outlets, "outlet connections");
}

}  // namespace

int PlateQuestion::refrigerant_side() const {
  if (duty.service == PlateService::two_liquids) return -1;
  return duty.service == PlateService::condenser ? hot_side : cold_side;
}

std::string plate_input_text(const PlateQuestion& question, const PlateFluid (&fluids)[2]) {
  const PlateDuty& duty = question.duty;
  const bool with_refrigerant = duty.service != PlateService::two_liquids;
  PlateLines lines;
  lines.whole(input_version, "version");
  // Design comes first whatever the service. A given pack is searched for the saturation
  // temperature with a refrigerant, and rated for its margin with two liquids.
  lines.whole(question.design ? design : with_refrigerant ? saturation_search : rating, "calculation type");
  const Int mode = question.flooded ? thermosiphon : expansion;
  lines.whole(duty.service == PlateService::evaporator ? std::optional(mode) : std::nullopt, "evaporator mode");
  lines.whole(0, "co-current");
  for (const int index : {hot_side, cold_side}) write_side(lines, question, index, fluids[index]);

  lines.real(duty.capacity, "heat load, kW");
  lines.real(question.margin, "margin, %");
  // One value covers both sides, 0.0002 and 0.0001 giving 0.0003. With a single medium the second
  // side must stay at its default of 0.
  lines.real(duty.side[plate_side::cooled].fouling + duty.side[plate_side::heated].fouling, "fouling, m2 K/W");
  lines.real({}, "nucleate boiling multiplier");
  lines.whole(with_refrigerant, "refrigeration");
  lines.whole({}, "arrangement mode");
  lines.whole({}, "condensation form");
  lines.whole(hot_side_is_welded(question), "hot side welded");
  for (const PlatePackSide& side : question.side) write_channels(lines, side, question.design);

  // The count must agree with the blocks of three lines that follow.
  lines.whole(Int(question.models.size()), "plates offered");
  for (const std::string& model : question.models) {
    lines.quoted(model, "plate");
    lines.whole(question.material, "material");
    lines.real(question.thickness, "thickness, mm");
  }
  const bool one_pass = std::ranges::all_of(question.side, [](const auto& side) { return side.passes <= 1; });
  lines.whole(0, "profile files");
  // This is 1 only with a refrigerant and a single pass on both sides.
  lines.whole(with_refrigerant && one_pass, "channel model");
  lines.whole(0, "units in notes");
  return lines.text();
}

}  // namespace exchanger
