/*
 * Checks two steps that run one after the other on the same global records: classify_unit()
 * derives the unit type from the compressor, the exchangers and the package kind, and
 * check_orderable() tells whether the unit can be ordered or gives the reason why not. Each case
 * builds its records from a reset, so the order of the cases does not matter.
 */
#include "order/items/unit_types.h"

#include <gtest/gtest.h>

#include "records/component_definitions.h"
#include "records/exchanger_results.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/order_input.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"

using namespace order;
using namespace records::medium;

TEST(UnitTypes, of_packages_follow_from_their_exchangers_and_only_some_can_be_ordered) {
  using enum Reason;
  namespace type = unit_type;
  constexpr Int glc_100 = records::unit_kind::glc_100, glc_150 = records::unit_kind::glc_150;
  // Neighbouring cases often differ in one entry, which shows what decides. KRD 108 S with the
  // same exchangers is accepted on r717, not supported on r22, and refused for its converter with
  // drive letter R. With condenser CYR2272040 on r404a, 106 S is a yrn but 106 L is a krd.
  const struct {
    const char *family, *size, *variant, *drive;
    std::string_view evaporator, condenser, ice_machine;  // type code and model
    Int refrigerant, package, type;
    Reason reason;
  } cases[] = {
      {"KRD", "108", "S", "", "EGLPSW315", "CGLPSW315", "", r717, glc_100, type::glc, none},
      {"KRD", "108", "S", "", "EGLPSW315", "CGLPSW315", "", r22, glc_100, type::glc, not_supported},
      {"KRD", "108", "S", "R", "EGLPSW315", "CGLPSW315", "", r717, glc_100, type::glc, converter_not_supported},
      {"NRV", "163", "H", "R", "EGLPSW315", "CGLPSW315", "", r717, glc_100, type::glc, none},
      {"NRV", "163", "H", "M", "EGLPSW315", "CGLPSW315", "", r717, glc_100, type::glc, not_supported},
      {"NRV", "233", "S", "M", "EGLPSW480", "CGLPSW480", "", r717, glc_150, type::large_glc, none},
      {"NRV", "193", "S", "M", "EGLPSW480", "CGLPSW480", "", r717, glc_150, type::large_glc, not_supported},
      {"VLN", "28", "", "", "EGLPSW315", "CGLPSW315", "", r717, glc_100, type::glc_with_vln, not_supported},

      {"NRV", "133", "L", "R", "EGC2", "CGC2", "", r717, 0, type::screw_glacorin, none},
      {"KRD", "108", "S", "", "EGC1", "CL", "", r22, 0, type::lp_glacorin, not_supported},
      {"GZA", "26", "", "", "EMQP", "CMQP", "", r410a, 0, type::meqt, none},

      {"VLN", "26", "", "", "", "CYR1272040", "", r134a, 0, type::yrn, none},
      {"KRD", "106", "S", "", "", "CYR2272040", "", r404a, 0, type::yrn, none},
      {"KRD", "106", "S", "", "", "CYR1272040", "", r404a, 0, type::yrn, not_supported},
      {"KRD", "106", "S", "", "", "CYR2272040", "", r134a, 0, type::yrn, not_supported},
      {"KRD", "106", "L", "", "", "CYR2272040", "", r404a, 0, type::krd, none},

      {"", "", "", "", "", "", "ICE IM400", r717, 0, type::ice_machine, none},
      {"", "", "", "", "", "", "ICE IM77", r717, 0, type::ice_machine, not_supported},
      {"", "", "", "", "", "", "ICE IM400", r404a, 0, type::ice_machine, refrigerant_not_supported},
      {"KRD", "104", "S", "", "", "", "ICE IM400", r717, 0, type::ice_machine, not_supported},
  };
  // The first four characters are the type code and the rest is the model: EGLPSW315 becomes EGLP
  // and SW315, while CL is a type code alone. The length is tested because substr(4) throws on a
  // text shorter than four characters.
  const auto name = [](records::ExchangerEntry& entry, std::string_view text) {
    entry.type_code = text.substr(0, 4);
    entry.model = text.size() > 4 ? text.substr(4) : "";
  };
  for (const auto& c : cases) {
    // The cases have no names, so a failure shows the index of its row. The subtraction works only
    // while c is a reference into the array and not a copy.
    SCOPED_TRACE(&c - cases);
    records::reset_records();
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = c.family;
    compressor.model_number = c.size;
    compressor.length_letter = c.variant;
    compressor.drive_letter = c.drive;
    auto& exchangers = records::component_definitions.exchanger;
    name(exchangers.evaporator, c.evaporator);
    name(exchangers.condenser, c.condenser);
    name(exchangers.ice_machine, c.ice_machine);
    // The condenser is entered a second time as a loaded definition, so that both records name the
    // same exchanger.
    auto& loaded_condenser = records::exchanger_results.definition[3];
    loaded_condenser.type_text = exchangers.condenser.type_code.view();
    loaded_condenser.model_text = exchangers.condenser.model.view();
    records::refrigerant_selection.code = c.refrigerant;
    records::unit_results.plant.unit_kind = c.package;
    records::exchanger_results.package_standard = true;

    classify_unit();
    // A refused unit still gets its type: the second case is a glc and not supported at once.
    EXPECT_EQ(records::order_input.options.unit_type_code.high, c.type);
    EXPECT_EQ(check_orderable(records::Stage::high), c.reason);
  }
}
