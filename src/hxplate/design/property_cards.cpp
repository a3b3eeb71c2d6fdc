/*
 * Decides for which temperatures and pressures property tables are needed, and writes a filled
 * table as a text card. PropertyRanges works out the spans of each side from its own stream, then
 * widens the liquid spans by the other side's temperatures. A PhysTable is filled for such ranges,
 * and FysCard has a CardWriter print its head and numbered rows. The two halves share no state;
 * only the table links them.
 */
#include "hxplate/design/property_cards.h"

#include <algorithm>

#include "hxplate/design/card_text.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

// ---- Ranges

Span between(float a, float b) {
  // The ends may come in either order, and the middle is computed with them: 80 and 20 give 20,
  // 50, 80.
  return {std::min(a, b), a + (b - a) / 2, std::max(a, b)};
}

Span widened(Span span, float by) {
  return between(span.low - by, span.high + by);
}

/// A missing end is like the other; equal ends are spread by `spread` each way.
Span temperature_span(float a, float b, float spread) {
  // With one end at 40, the other missing and a spread of 5, both ends become 40 and the span 35
  // to 45.
  const Span span = between(FloatOrDefault(a, b), FloatOrDefault(b, a));
  return span.high - span.low < 0.001f ? widened(span, spread) : span;
}

/// Rows that lie close give poor fits once they are rounded.
Span kept_apart(Span span) {
  // For example, 50 to 50.5 becomes 47 to 53.5.
  return span.high - span.low < 1 ? widened(span, 3) : span;
}

/// The stream's temperatures and room for the wall's, as far as the fluid's limits allow.
Span liquid_span(const DutySide& stream) {
  const Span span = temperature_span(stream.StreamInletTemperature(), stream.StreamOutletTemperature(), 5);
  const float margin = std::max((span.high - span.low) / 2, 10.0f);
  const auto [lower, upper] = stream.fluid->liquidLimits;
  // A limit can trim the margin but never the stream's own range. For a stream of 20 to 60 the
  // margin is 20, so the low end is 0 without a limit, 5 with a lower limit of 5, and 20 with a
  // limit of 30.
  return between(given(lower) ? std::clamp(lower, span.low - margin, span.low) : span.low - margin,
                 given(upper) ? std::clamp(upper, span.high, span.high + margin) : span.high + margin);
}

Span saturation_span(const DutySide& stream) {
  const Span ends = stream.IsFirstSide()
                        ? temperature_span(stream.StreamInletTemperature(), stream.outletTemperature.value, 3)
                        : temperature_span(stream.inletTemperature.value, stream.StreamOutletTemperature(), 3);
  if (stream.fluid->count() > 1) return ends;  // a mixture's table is its duty, and is not fitted
  const Span span = kept_apart(ends);
  // Discharge gas may be so hot that a saturation row there has no latent heat left to fit.
  const PropertyFunction& latent_heat = stream.fluid->latentHeat;
  // Lowers the warm end a degree at a time until the latent heat there is at least 0.4 of that at
  // the cool end: with 160 at the cool end, until it reaches 64. It also stops once the span is no
  // wider than 2, so a usable span remains.
  float high = span.high;
  while (latent_heat && high - span.low > 2 && latent_heat(high) < 0.4f * latent_heat(span.low)) high -= 1;
  return between(span.low, high);
}

Span gas_span(const DutySide& stream) {
  // A single-phase stream is gas all the way. Otherwise only the vapour end counts: the inlet of
  // the hot side, the outlet of the cold side.
  if (is_single_phase(stream.fluid->flowType))
    return kept_apart(temperature_span(stream.StreamInletTemperature(), stream.StreamOutletTemperature(), 5));
  return kept_apart(stream.IsFirstSide()
                        ? temperature_span(stream.StreamInletTemperature(), stream.inletTemperature.value, 5)
                        : temperature_span(stream.outletTemperature.value, stream.StreamOutletTemperature(), 5));
}

/// Of the vapour, by the end with the lower one.
float gas_pressure(const DutySide& stream) {
  // Each end stands in for the other when that is missing, so a missing pressure does not enter
  // the minimum.
  const float at_inlet = FloatOrDefault(stream.EffectiveInletPressure(), stream.EffectiveOutletPressure());
  return std::min(at_inlet, FloatOrDefault(stream.EffectiveOutletPressure(), at_inlet));
}

SideRanges side_ranges(const DutySide& stream) {
  if (stream.fluid->flowType == FlowType::liquid) return {.liquid = liquid_span(stream), .saturation{}, .gas{}};
  const float at_inlet = stream.EffectiveInletPressure(), at_outlet = stream.EffectiveOutletPressure();
  // The values go into SideRanges by position, so their order must match its fields. The last
  // pressure is taken at the vapour end, hot inlet or cold outlet, and from the other end only if
  // that one is missing.
  return {liquid_span(stream), saturation_span(stream), gas_span(stream), gas_pressure(stream),
          stream.IsFirstSide() ? FloatOrDefault(at_inlet, at_outlet) : FloatOrDefault(at_outlet, at_inlet)};
}

// ---- Layout

constexpr double bar = 1e5, mPa_s = 0.001;

// Keeps a reference to the table, which must outlive the writer. Use a writer for one card only:
// `text` starts the card afresh but does not reset the row number.
class CardWriter {
 public:
  explicit CardWriter(const PhysTable& table) : table_(table), mixture_(table.kind == PhysTable::Kind::mixture) {}

  std::string text() {
    card_ = "Table of physical data for V7 (" + table_.name + ")\n\n" + head();
    block(table_.vapour, [&](const auto& row) { return mixture_ ? mixture_vapour(row) : pure_vapour(row); });
    block(table_.liquid, [&](const auto& row) { return mixture_ ? mixture_liquid(row, "1") : pure_liquid(row); });
    block(table_.secondLiquid, [&](const auto& row) { return mixture_liquid(row, "2"); });
    block(table_.gas, [&](const auto& row) { return gas(row); });
    return card_;
  }

 private:
  template <class Row, class Record>
  void block(const std::vector<Row>& rows, Record record) {
    // An empty block leaves no trace, not even a blank line, and the numbering runs on: after
    // eleven vapour rows the first liquid row is 12.
    if (!rows.empty()) card_ += '\n';
    for (const Row& row : rows) {
      ++number_;
      card_ += record(row);
    }
  }

  std::string head() const {
    // A mixture shows its two boiling ranges where other fluids show critical temperature and
    // molar mass. The liquid count covers both liquid blocks. Values must follow the order of the
    // format's fields.
    return card_record(mixture_ ? "no  FluidType Pc(bar) br1  br2 Vap Liq Gas"
                                : "no  FluidType  Pc(bar)    Tc(C)      Mol Vap Liq Gas",
                       " 0          %1d %8.3f %8.3f %8.3f %3d %3d %3d",
                       {double(table_.kind), table_.criticalPressure / bar,
                        mixture_ ? table_.boilingRange[0] : table_.criticalTemperature,
                        mixture_ ? table_.boilingRange[1] : table_.molarMass, double(table_.vapour.size()),
                        double(table_.liquid.size() + table_.secondLiquid.size()), double(table_.gas.size())});
  }

  std::string pure_vapour(const PhysTable::VapourRow& row) const {
    // Pressures are divided from Pa to bar and viscosities go from mPa s to Pa s, so 250000 prints
    // as 2.5 and 0.2 as 0.0002.
    return card_record("no        T        x       Ps    sigma         r      cpV  lambdaV         myV    glide",
                       "%2d %8.3f %8.3f %8.5f %8.3f %8.0f %8.3f %8.5f %8.5g %8.3f",
                       {number_, row.T, row.x, row.pressure / bar, row.surfaceTension, row.latentHeat, row.specificHeat,
                        row.conductivity, row.viscosity * mPa_s, row.glide});
  }

  std::string mixture_vapour(const PhysTable::VapourRow& row) const {
    return card_record(
        "no        T        x       Mw    sigma         r      cpV  lambdaV         myV    R       fid     dTdP",
        "%2d %8.3f %8.5f %8.5f %8.3f %8.0f %8.3f %8.5f %8.5g %8.3f %8.5g %8.5g",
        {number_, row.T, row.x, row.molarMass, row.surfaceTension, row.latentHeat, row.specificHeat, row.conductivity,
         row.viscosity * mPa_s, row.inertFactor, row.heatRatio, row.boilingSlope * bar});
  }

  std::string pure_liquid(const PhysTable::LiquidRow& row) const {
    return card_record(
        "no        T        x      roL      cpL  lambdaL       myL        n      BPE",
        "%2d %8.3f %8.3f %8.3f %8.3f %8.5f %8.5g %8.3f %8.3f",
        {number_, row.T, 0, row.density, row.specificHeat, row.conductivity, row.viscosity * mPa_s, row.flowIndex, 0});
  }

  std::string mixture_liquid(const PhysTable::LiquidRow& row, const std::string& which) const {
    return card_record(
        "no        T        P      roL      cpL  lambdaL       myL        n      y     Tc     Pc    Liquid" + which,
        "%2d %8.3f %8.5f %8.3f %8.3f %8.5f %8.5g %8.3f %8.4f %8.3f %8.3f",
        {number_, row.T, row.pressure / bar, row.density, row.specificHeat, row.conductivity, row.viscosity * mPa_s,
         row.flowIndex, row.massShare, row.criticalTemperature, row.criticalPressure / bar});
  }

  std::string gas(const PhysTable::GasRow& row) const {
    return card_record("no        T        p      cpG  lambdaG         myG", "%2d %8.3f %8.5f %8.3f %8.5f %8.5g",
                       {number_, row.T, row.pressure / bar, row.specificHeat, row.conductivity, row.viscosity * mPa_s});
  }

  const PhysTable& table_;
  const bool mixture_;
  std::string card_;
  double number_ = 0;  // of the row, counted through all blocks
};

}  // namespace

FysRanges PropertyRanges(const DutySide& hot_stream, const DutySide& cold_stream, const ExternalData* left_tables) {
  FysRanges ranges{side_ranges(hot_stream), side_ranges(cold_stream)};
  // Each side's wall may come close to the other side's temperatures.
  Span &warm = ranges[hot].liquid, &cool = ranges[cold].liquid;
  // The hot span must come first. Once the cold span has been raised to the hot maximum, its high
  // end could no longer pull the hot low end down. Hot 60 to 100 and cold 10 to 40 become 40 to
  // 100 and 10 to 100.
  warm = between(std::min(warm.low, cool.high), warm.high);
  cool = between(cool.low, std::max(cool.high, warm.high));
  if (left_tables) {
    // Temperatures of the earlier run can only widen the hot liquid span; those already inside it
    // change nothing.
    warm.high = std::max(warm.high, left_tables->side1.temperature[inlet]);
    warm.low = std::min(warm.low, left_tables->side1.temperature[outlet]);
  }
  return ranges;
}

std::string FysCard(const PhysTable& table) {
  return CardWriter(table).text();
}

}  // namespace hxplate
