/*
 * Translates between names and codes of media by searching constant tables. `convert_medium_name`
 * is the centre: it settles the class, runs one of three operations, shifts refrigerant codes by
 * 100 when `flag` is even, and passes the resulting code through `refuse_unoffered_refrigerant`.
 * `medium_code` and `medium_name` call it with flag −1 and a local name, because a failure then
 * overwrites the name. Inside the searches 0 means not found; callers see 998 instead.
 */
#include "records/medium_names.h"

#include <algorithm>
#include <span>

#include "records/medium_codes.h"

namespace records {
namespace {

constexpr std::string_view not_defined = "**NOT DEFINED***";
constexpr bool not_offered = false;

struct Medium {
  Int code;
  std::string_view name;
  bool offered = true;  // else it is neither found by its name nor named by its code
};

// Refrigerants are " R " or " C " and a number, oils begin with a blank: input panels cut the names by these positions.
// clang-format off
constexpr Medium refrigerants[] = {
    {1, " R 11"},
    {2, " R 12"},
    {3, " R 13"},
    {4, " R 14", not_offered},
    {5, " R 21", not_offered},
    {6, " R 22"},
    {7, " R 23"},
    {8, " R 113", not_offered},
    {9, " R 114"},
    {10, " R 500"},
    {11, " R 502"},
    {12, " C 318", not_offered},
    {13, " R 13B1"},
    {14, " R 134A"},
    {15, " R 404A"},
    {16, " R 407C"},
    {17, " R 507"},
    {18, " R 410A"},
    {19, " R 290D", not_offered},
    {20, " R 744D", not_offered},
    {21, " R 717"},
    {30, "LPG mixture"},
    {31, " R 290L"},
    {32, " R 600L"},
    {33, " R 60La"},
    {34, " R 744L"},
    {35, " R 127L"},
    {36, " R 1150"},
    {37, " R 718"},
    {51, " R 404L"},
    {52, " R 507L"},
    {53, " R 410L"},
    {54, " R 407L"},
    {55, " R 41LB"},
    {56, " R 729"},
    {60, "REFM mixture"},
    {61, " R 404N"},
    {62, " R 507N"},
    {63, " R 410N"},
    {64, " R 407A"},
    {65, " R 407B"},
    {66, " R 407N"},
    {67, " R 410B"},
    {68, " R 290"},
    {69, " R 600"},
    {70, " R 600A"},
    {71, " R 744"},
    {72, " R 1270"},
    {73, " R 417A"},
    {74, " R 422A"},
    {75, " R 422D"},
    {76, " R 170"},
    {77, " R 427A"},
};
// `range_of` reads the first and last entry, so the lowest code must stay in front and the highest
// at the end.
constexpr Medium brines[] = {
    {200, "WATER"},
    {201, "CALCIUM_CHLORIDE"},
    {202, "ETHYLENE_GLYCOL"},
    {203, "SODIUM_CHLORIDE"},
    {204, "PROPYLENE_GLYCOL"},
    {205, "ETHYL_ALCOHOL"},
    {206, "METHYL_ALCOHOL"},
    {207, "POTASS._CARBON."},
    {208, "PEKASOL-2000"},
};
constexpr Medium other_brines[] = {
    {251, "DOWTHERM_J"},
    {252, "SYLTHERM_XLT"},
    {253, "METHYLENE_CHLOR."},
    {254, "TRICH.-ETHYLENE"},
    {255, "SEA_WATER"},
    {256, "HYCOOL_20"},
    {257, "HYCOOL_30"},
    {258, "HYCOOL_40"},
    {259, "HYCOOL_45"},
    {260, "HYCOOL_50"},
};
// Code 369 stands last, out of order. `range_of` would make 369 − 351 + 1 = 19 codes of this list,
// so its range is written out as 351 and 41, which reaches 391.
constexpr Medium compressor_oils[] = {
    {351, " M 68"},
    {352, " Norvale A 100"},
    {353, " Norvale AP 68"},
    {354, " Norvale PAO 68"},
    {355, " PAO 100"},
    {356, " S 68"},
    {357, " PAO 220"},
    {358, " POE 68"},
    {359, " POE 100"},
    {360, " E7   (E150)", not_offered},
    {361, " E8   (E180)"},
    {362, " POE 220"},
    {363, " E11  (E370)"},
    {364, " POE LT32", not_offered},
    {365, " POE C85E", not_offered},
    {366, " PAG 1507-100"},
    {367, " PAG 1515-100", not_offered},
    {368, " PAG1515-150", not_offered},
    {371, "Kesto_2A"},
    {372, "Kesto_3"},
    {373, "Kesto_4"},
    {374, "Kesto_5"},
    {375, "Kesto_6"},
    {376, "Kesto_7"},
    {377, "Kesto_9"},
    {378, "Kesto_10"},
    {379, "Kesto_11"},
    {380, "Kesto_12"},
    {381, "Kesto_13"},
    {382, "Kesto_14"},
    {383, "Kesto_NG2"},
    {384, "Kesto_CP1005_150"},
    {385, "Kesto_NG3"},
    {386, "Kesto_CP1516_68"},
    {387, "Kesto_CP1516_100"},
    {388, "Kesto_CP1516_220"},
    {389, "Kesto_LT32"},
    {390, "Kesto_CP9014_100"},
    {391, "Kesto_NG1"},
    {369, " old_oil_system"},
};
// Without blanks, code 303 reads "M68", and so does code 351 among the compressor oils.
constexpr Medium graded_oils[] = {
    {301, " M   46"},
    {302, " M   46 -  68"},
    {303, " M   68"},
    {304, " M  100"},
    {305, " M  150"},
    {306, " MA  46"},
    {307, " MA  46 -  68"},
    {308, " MA  68"},
    {309, " MA 100"},
    {310, " A   46"},
    {311, " A   46 -  68"},
    {312, " A   68"},
    {313, " A  100"},
    {314, " A  150"},
    {315, " AP  46"},
    {316, " AP  68"},
    {317, " AP 100"},
    {318, " MP  46"},
    {319, " P   68"},
    {320, " P  100"},
    {321, " P  150"},
    {322, " P  220"},
    {323, " P  320"},
    {324, " P  320 - 460"},
    {325, " P  460"},
    {326, " E   32"},
    {327, " E   46"},
    {328, " E   68"},
    {329, " E   68 - 100"},
    {330, " E  100"},
    {331, " E  100 - 150"},
    {332, " E  150"},
    {333, " E  150 - 220"},
    {334, " E  220"},
    {335, " E  220 - 320"},
    {336, " E  320"},
    {337, " E  320 - 460"},
    {338, " G  150"},
    {339, " G  150 - 220"},
};
constexpr Medium air[] = {
    {400, "AIR"},
};
// clang-format on

constexpr Int old_oil_system = 369;        // its own code
// Lies just outside `medium::is_listed_oil`, which ends at 398, while 369 lies inside.
// `name_of_code` turns it back into 369 to find the name.
constexpr Int old_oil_system_found = 399;  // the one that its name gives
constexpr Int second_refrigerant_range = medium::secondary_offset;

struct Range {
  Int first, count;
};

// Counts the codes from first to last, gaps included: brines give 208 − 200 + 1 = 9. The list must
// not be empty.
constexpr Range range_of(std::span<const Medium> media) {
  return {media.front().code, media.back().code - media.front().code + 1};
}

// Callers walk through these; refrigerants above 73 are not reached, and codes without a medium are answered as such.
constexpr Range range_of_class[] = {{medium::stated, 0}, {1, 73},   range_of(brines),      range_of(other_brines),
                                    {medium::stated, 0}, {351, 41}, range_of(graded_oils), range_of(air)};

/// `name` as it is compared: in upper case, without blanks, and a mixture by the word in front.
std::string comparable(std::string_view name) {
  std::string text = base::upper_case(name);
  // Without the word, `find` returns npos and `min` keeps the whole text. "LPG MIXTURE" is cut to
  // "LPG ", and the next step drops the blank.
  text.resize(std::min(text.find("MIXTURE"), text.size()));
  std::erase(text, ' ');
  return text;
}

/// Code of the medium with the comparable name `wanted`; 0 when the list has none.
Int find_name(std::span<const Medium> media, std::string_view wanted, std::size_t skipped = 0) {
  // The first match wins. `skipped` drops leading characters of the table name only: with 1,
  // "R717" is compared as "717".
  for (const Medium& medium : media) {
    if (medium.offered && std::string_view(comparable(medium.name)).substr(skipped) == wanted) return medium.code;
  }
  return 0;
}

Int code_of_name(std::string_view name, MediumClass medium_class) {
  // Only the first 16 characters count, and they are cut before the blanks are removed.
  std::string wanted = base::upper_case(name.substr(0, std::min<std::size_t>(base::text_length(name), 16)));
  std::erase(wanted, ' ');
  if (wanted.empty()) return unknown_medium;
  const auto searched = [&](MediumClass list) { return medium_class == MediumClass::all || medium_class == list; };

  // 0 stands for "not found yet", so each later list is searched only if the earlier ones had no
  // match.
  Int code = 0;
  if (searched(MediumClass::refrigerants)) {
    // "717" is "R717".
    const bool number_only = wanted.front() >= '0' && wanted.front() <= '9';
    code = find_name(refrigerants, wanted, number_only ? 1 : 0);
  }
  if (code == 0 && searched(MediumClass::brines)) code = find_name(brines, wanted);
  if (code == 0 && searched(MediumClass::other_brines)) code = find_name(other_brines, wanted);
  if (code == 0 && searched(MediumClass::compressor_oils)) {
    code = find_name(compressor_oils, wanted);
    if (code == old_oil_system) code = old_oil_system_found;
  }
  // Their names are those of other oils but for blanks, so they must be asked for.
  if (code == 0 && medium_class == MediumClass::graded_oils) code = find_name(graded_oils, wanted);
  if (code == 0 && searched(MediumClass::air)) code = find_name(air, wanted);
  return code == 0 ? unknown_medium : code;
}

/// The name in the tables; blank when the code has none.
std::string_view name_of_code(Int code) {
  // A refrigerant as secondary medium is filed under its own code: 121 becomes 21, " R 717".
  // Water, 200, is not shifted.
  if (code > second_refrigerant_range && code < 2 * second_refrigerant_range) code -= second_refrigerant_range;
  if (code == old_oil_system_found) code = old_oil_system;
  const std::span<const Medium> lists[] = {refrigerants, brines, other_brines, compressor_oils, graded_oils, air};
  for (const auto list : lists) {
    const auto medium = std::find_if(list.begin(), list.end(), [&](const Medium& m) { return m.code == code; });
    // The search ends at the first list that has the code; a medium that is not offered gives a
    // blank name, which `write_name` reports as not defined.
    if (medium != list.end()) return medium->offered ? medium->name : std::string_view();
  }
  return {};
}

void write_name(Int code, base::TextSpan name) {
  const std::string_view found = name_of_code(code);
  if (found.empty()) {
    name.assign(not_defined);
  } else if (medium::is_refrigerant(code) && name.width() <= 4 && found.starts_with(' ')) {
    // Drops the blank, the letter and the second blank: " R 134A" becomes "134A", which just fills
    // four places. Oils begin with a blank too, but their codes fail the refrigerant test.
    name.assign(found.substr(3));  // the number alone
  } else {
    name.assign(found);
  }
}

}  // namespace

void refuse_unoffered_refrigerant(Int& code) {
  const Int refrigerant = code > second_refrigerant_range ? code - second_refrigerant_range : code;
  // Brines, oils and air leave here unchanged: 200 − 100 = 100 is already above 99. So does 998,
  // which makes a second call harmless.
  if (refrigerant > medium::last_refrigerant) return;
  // These have names in the table that a search can find, so a found code must still pass through
  // here. 110 is refused like 10.
  switch (refrigerant) {
    case 1:   // R11
    case 10:  // R500
    case 64:  // R407A
    case 65:  // R407B
    case 67:  // R410B
      code = unknown_medium;
      return;
    default:
      if (refrigerant < 1) code = unknown_medium;
  }
}

void convert_medium_name(MediumOperation operation, Int flag, Int medium_class, base::TextSpan name, Int& code,
                         Int& first, Int& count) {
  // −1 has its lowest bit set and counts as odd.
  const bool first_range = (flag & 1) != 0;
  // A class outside 0 to 7 is treated as 0, all classes.
  const Int list = medium_class >= 0 && medium_class <= 7 ? medium_class : 0;
  // Class 4 has no media: each operation answers with 998 and leaves `first` and `count` alone.
  if (list == 4) {
    code = unknown_medium;
  } else if (operation == MediumOperation::codes_of_class) {
    first = range_of_class[list].first;
    count = range_of_class[list].count;
    // With an even flag the refrigerants start at 101; the count stays 73.
    if (list == 1 && !first_range) first += second_refrigerant_range;
    return;
  } else if (operation == MediumOperation::code_of_name) {
    code = code_of_name(name.padded(), MediumClass(list));
    // "R717" is found as 21 and becomes 121. Brines, oils and the 998 of a failed search are above
    // 99 and stay.
    if (code <= medium::last_refrigerant && !first_range) code += second_refrigerant_range;
  } else if (operation == MediumOperation::name_of_code) {
    // Tested on a copy, so that a refused code writes no name here; `code` itself is set to 998
    // further down.
    Int offered = code;
    refuse_unoffered_refrigerant(offered);
    if (offered >= 1 && offered <= 997) write_name(offered, name);
  } else {
    code = unknown_medium;
  }

  refuse_unoffered_refrigerant(code);
  // Codes below 998 are finished. One without a medium, such as 40, keeps its value although its
  // name reads as not defined.
  if (code < unknown_medium) return;
  if (first_range) {
    name.assign(not_defined);
  } else if (code == medium::stated) {
    // The caller's own name for a stated medium is kept, apart from the NULs. With an even flag,
    // 998 leaves the name untouched.
    name.assign(base::without_nuls(name.padded(), name.width()));
  }
}

Int medium_code(std::string_view name, MediumClass medium_class) {
  Text<16> copy = name;
  Int code = 0, unused = 0;
  // `copy` takes the text that a failure writes. `unused` can serve twice because this operation
  // sets neither `first` nor `count`.
  convert_medium_name(MediumOperation::code_of_name, -1, Int(medium_class), copy, code, unused, unused);
  return code;
}

Text<16> medium_name(Int code) {
  Text<16> name;
  Int unused = 0;
  // `code` is a parameter by value, so a change to 998 does not reach the caller.
  convert_medium_name(MediumOperation::name_of_code, -1, 0, name, code, unused, unused);
  return name;
}

}  // namespace records
