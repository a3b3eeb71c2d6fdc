/*
 * Passes elements numbered from first_order_element upwards to the order system as text and leaves
 * the rest alone.
 */
#include "xmlio/job/order_elements.h"

#include "elements/tag_dictionary.h"
#include "order/input/order_intake.h"

namespace xmlio {

bool decode_order_element(Int tag, const ElementValue& value) {
  if (tag < elements::first_order_element) return false;
  order::take_order_element(tag, value.text());
  return true;
}

}  // namespace xmlio
