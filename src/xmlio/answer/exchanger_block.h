#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/stage.h"

namespace xmlio {

enum class ExchangerKind : Int {
  evaporator = 1,
  condenser,
  subcooler,
  desuperheater,
  superheater,
  economizer,
  oil_cooler,
  interstage_exchanger,
};

/// Writes the `computed_…` section of one exchanger. Superheaters, economizers and oil coolers belong to a stage;
/// the others ignore it. Oil coolers in series get a section each, from the list that their selection left.
void write_exchanger_block(elements::ElementTarget target, ExchangerKind kind, records::Stage stage);
constexpr auto QH1001 = write_exchanger_block;

}  // namespace xmlio
