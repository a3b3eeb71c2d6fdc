#include "xmlio/job/order_elements.h"

#include "order/input/order_intake.h"
#include "xmlio/job/tag_dictionary.h"

namespace xmlio {

bool decode_order_element(Int tag, const ElementValue& value) {
  if (tag < first_order_element) return false;
  order::take_order_element(tag, value.text());
  return true;
}

}  // namespace xmlio
