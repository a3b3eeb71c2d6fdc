#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"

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

/// Writes the `computed_…` section of one exchanger. Superheaters, economizers and oil coolers belong to a stage ("L"
/// low, any other letter high). Oil coolers in series get a section each, from the list that their selection left.
void QH1001(elements::ElementTarget target, ExchangerKind kind, std::string_view stage_letter);
constexpr auto write_exchanger_block = QH1001;

}  // namespace xmlio
