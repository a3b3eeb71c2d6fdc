#include "xmlio/answer/component_messages.h"

#include "base/text.h"
#include "records/message_register.h"

namespace xmlio {

void QH1713(elements::ElementTarget target, Int slot) {
  if (slot < 1 || slot > 40) return;
  const auto& texts = records::slot_record(slot).free_text;
  for (const bool errors : {true, false}) {
    for (const auto& text : texts) {
      Text<128> cleaned;
      base::CLEAR_ZERO(text.padded(), cleaned);
      const bool error = cleaned.view().find("ERROR") != std::string_view::npos;
      if (error != errors || cleaned.blank()) continue;
      elements::write_text(target, errors ? "COMPUTATION_ERROR" : "COMPUTATION_COMMENT", cleaned.view());
    }
  }
}

}  // namespace xmlio
