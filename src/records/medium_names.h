#pragma once
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Names and codes of refrigerants (1 to 199), brines (200 to 299), oils (300 to 399) and air (400).

namespace records {

enum class MediumClass : Int {
  all = 0,
  refrigerants = 1,
  brines = 2,        // 200 to 249
  other_brines = 3,  // 251 to 299
  compressor_oils = 5,
  graded_oils = 6,  // 301 to 339; only searched when asked for
  air = 7
};

constexpr Int unknown_medium = 998;

/// Code of the medium with this name; 998 when there is none or the program does not offer it. "717", "R717" and
/// "r 717" are the same.
Int medium_code(std::string_view name, MediumClass medium_class = MediumClass::all);

/// Name of the medium; "**NOT DEFINED***" when there is none.
Text<16> medium_name(Int code);

enum class MediumOperation : Int { code_of_name = 0, name_of_code = 1, codes_of_class = 2 };

/// The same for callers that keep name and code in their records. `flag` odd (-1): refrigerant codes are 1 to 99, and a
/// failure writes "**NOT DEFINED***" into `name`: pass a copy. `flag` 0: refrigerant codes are 101 to 199. A failure
/// sets `code` to 998. Operation `codes_of_class` gives the first code of the class and their number.
void convert_medium_name(MediumOperation operation, Int flag, Int medium_class, base::TextSpan name, Int& code,
                         Int& first, Int& count);
constexpr auto QH1331 = convert_medium_name;

/// Sets `code` to 998 when it is a refrigerant that the system does not offer.
void refuse_unoffered_refrigerant(Int& code);
constexpr auto QH1452 = refuse_unoffered_refrigerant;

}  // namespace records
