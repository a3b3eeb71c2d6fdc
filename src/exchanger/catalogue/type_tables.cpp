/*
 * Lists the candidate sizes that exchanger selections try, and publishes them as spans. The rows
 * for a compressor hold no sizes of their own as a rule: an economizer row points into a series,
 * and an oil cooler row gives a one-based starting place that `OilCoolerSeries::candidates` turns
 * into a window. The order and length of a series are therefore part of the data, and inserting or
 * removing a size shifts what the rows that use it offer. The arrays are constants with static
 * storage, so the spans at the end stay valid for the whole run.
 */
#include "exchanger/catalogue/type_tables.h"

#include "plate_names.h"

namespace exchanger {
namespace {

// One list serves the evaporator, the condenser and the liquid exchanger, so a size added here
// appears in all three.
constexpr std::string_view plate_and_shell_sizes[] = {"2", "3", "4", "5", "7", "9"};
constexpr std::string_view ice_machines[] = {"IM10", "IM20", "IM30", "IM400", "IM5000"};

// clang-format off
constexpr CompiledType compiled[] = {
    {types::plate_evaporator,           "02111015", plate_names},
    {types::plate_condenser,            "02231035", plate_names},
    {types::liquid_plate_exchanger,     "02301005", plate_names},
    {types::dry_plate_evaporator,       "02121015", plate_names},
    {types::plate_and_shell_evaporator, "04111026", plate_and_shell_sizes},
    {types::plate_and_shell_condenser,  "04231036", plate_and_shell_sizes},
    {types::liquid_plate_and_shell,     "04301006", plate_and_shell_sizes},
    {types::ice_machine,                "03000000", ice_machines},
};

// Economizers in the order of their size. The small screws use the full series, the others skip its narrow steps.
constexpr std::string_view vessels[] =          {"271000", "411200", "511500", "711800", "912200"};
// Rows read three sizes from their start, so `a4` covers 413060, 514260 and 614860, the end of the
// series. A start further on would read past the array.
constexpr std::string_view exchangers_r717[] =  {"161860", "212460", "323060", "413060", "514260", "614860"};
// Four sizes allow just two starts: `s1` gives 161260 to 211860, `s2` gives 161860 to 212460.
constexpr std::string_view small_r717[] =       {"161260", "161860", "211860", "212460"};
constexpr std::string_view exchangers[] =       {"211840", "272440", "323040", "413040", "513640", "614240"};
constexpr std::string_view small_exchangers[] = {"161860", "211840", "212440", "272440"};

// Each pointer is the first of three neighbouring sizes and carries no length, so nothing checks
// the end. Row "89" with v3, a3 and h4 offers 511500, 711800, 912200 as vessels, 323060, 413060,
// 514260 for R717 and 413040, 513640, 614240 for other refrigerants.
constexpr const std::string_view *v1 = vessels, *v2 = v1 + 1, *v3 = v1 + 2;
constexpr const std::string_view *a1 = exchangers_r717, *a2 = a1 + 1, *a3 = a1 + 2, *a4 = a1 + 3;
constexpr const std::string_view *s1 = small_r717, *s2 = s1 + 1;
constexpr const std::string_view *h1 = exchangers, *h2 = h1 + 1, *h3 = h1 + 2, *h4 = h1 + 3;
constexpr const std::string_view *t1 = small_exchangers, *t2 = t1 + 1;

// The selection may take the row behind the one it finds, so rows of one model number follow each other.
constexpr EconomizerRow economizers[] = {
    {"110", {v1, a1, h1}},
    {"128", {v1, a1, h1}},
    {"128", {v1, a1, h1}},
    {"163", {v1, a1, h1}},
    {"163", {v2, a2, h2}},
    {"202", {v2, a2, h2}},
    {"81",  {v1, a2, h2}},
    {"83",  {v2, a2, h2}},
    {"85",  {v2, a2, h3}},
    {"87",  {v2, a3, h3}},
    {"89",  {v3, a3, h4}},
    {"109", {v1, s1, t1}},
    {"133", {v1, s1, t1}},
    {"133", {v1, s2, t1}},
    {"159", {v1, s2, t2}},
    {"120", {v1, a1, h1}},
    {"151", {v1, a1, h1}},
    {"151", {v1, a2, h2}},
    {"193", {v2, a2, h2}},
    {"233", {v2, a3, h3}},
    {"233", {v2, a3, h3}},
    {"283", {v3, a3, h4}},
    {"283", {v3, a4, h4}},
    {"355", {v3, a4, h4}},
    {"355", {v3, a4, h4}},
};

// With eight candidates of fourteen, first size 7 gives 212460 to 413020, the last possible
// window; asking for the later one changes nothing there.
constexpr std::string_view standard_models[] = {"161260", "161240", "161880", "161860", "211860", "211840", "212460",
                                                "212440", "273060", "273040", "323040", "323020", "413040", "413020"};
// The first eight of the series end too early for NRV 128 and 133, and later ones are too large at a small lift.
constexpr std::string_view sizes_128_133[] = {"161260", "161240", "161880", "161860",
                                              "211840", "212460", "212440", "273040"};
// Ten sizes leave three windows of eight. First size 1 gives 161260 to 323020, its later window
// 161240 to 413040, and first size 3 the last eight.
constexpr std::string_view alternative_models[] = {"161260", "161240", "161860", "211840", "212440",
                                                   "273040", "323040", "323020", "413040", "413020"};
// Windows of six: first size 4 gives 213010 to 414510, and its later window 214510 to 416010.
constexpr std::string_view refrigerant_models[] = {"161210", "161810", "163010", "213010", "214510", "273610",
                                                   "275010", "325010", "414510", "416010", "515410", "615410"};

// A first size of 0 goes with a list of its own, which `candidates` returns whole before it reads
// the number, also when the later window is asked for. Without that list, 0 would give a start of
// -1, so a row needs either its own sizes or a first size of at least 1.
constexpr OilCoolerRow standard_rows[] = {
    {"110", "XOCS", "XOCT", 1},
    {"128", "XOCS", "XOCT", 0, sizes_128_133},
    {"163", "XOCS", "XOCT", 3},
    {"202", "XOCS", "XOCT", 7},
    {"120", "XOCC", "XOCD", 1},
    {"151", "XOCC", "XOCD", 2},
    {"81",  "XOCS", "XOCT", 5},
    {"83",  "XOCS", "XOCT", 7},
    {"85",  "XOCS", "XOCT", 7},
    {"87",  "XOCS", "XOCT", 7},
    {"89",  "XOCS", "XOCT", 7},
    {"109", "SOCW", "SOCT", 1},
    {"133", "SOCW", "SOCT", 0, sizes_128_133},
    {"159", "SOCW", "SOCT", 3},
};
// Compressors 151, 109, 133 and 159 stand in the standard rows but have none here.
constexpr OilCoolerRow alternative_rows[] = {
    {"110", "XOAS", "XOAT", 1},
    {"128", "XOAS", "XOAT", 1},
    {"163", "XOAS", "XOAT", 1},
    {"202", "XOAS", "XOAT", 3},
    {"120", "XOAS", "XOAT", 1},
    {"81",  "XOAS", "XOAT", 3},
    {"83",  "XOAS", "XOAT", 3},
    {"85",  "XOAS", "XOAT", 3},
    {"87",  "XOAS", "XOAT", 3},
    {"89",  "XOAS", "XOAT", 3},
};
// The sea water type stays blank because refrigerant does the cooling.
constexpr OilCoolerRow refrigerant_rows[] = {
    {"110", "EOCR", "", 1},
    {"128", "EOCR", "", 1},
    {"163", "EOCR", "", 3},
    {"202", "EOCR", "", 5},
    {"120", "EOCR", "", 1},
    {"81",  "EOCR", "", 4},
    {"83",  "EOCR", "", 5},
    {"85",  "EOCR", "", 6},
    {"87",  "EOCR", "", 7},
    {"89",  "EOCR", "", 7},
    {"151", "EOCR", "", 2},
    {"193", "EOCR", "", 5},
    {"233", "EOCR", "", 7},
    {"283", "EOCR", "", 7},
    {"355", "EOCR", "", 7},
    {"330", "EOCR", "", 7},
    {"109", "EOCC", "", 1},
    {"133", "EOCC", "", 2},
    {"159", "EOCC", "", 4},
};

// compressor  high stage    low stage
constexpr PlateAndShellRow plate_and_shell[] = {
    {"120 S", {{3034, 3034}, {3034, 3034}}},
    {"120 M", {{3034, 3034}, {3034, 3034}}},
    {"120 L", {{3034, 3034}, {3034, 3034}}},
    {"120 E", {{3034, 3034}, {3034, 3034}}},
    {"151 S", {{3034, 3066}, {3034, 3034}}},
    {"151 M", {{3034, 3066}, {3034, 3034}}},
    {"151 L", {{3034, 3066}, {3034, 3034}}},
    {"151 E", {{3034, 3066}, {3034, 3034}}},
    {"193 S", {{3066, 3066}, {3034, 3034}}},
    {"193 L", {{3066, 3066}, {3034, 3034}}},
    {"233 S", {{3066, 3116}, {3034, 3034}}},
    {"233 L", {{3116, 3146}, {3034, 3034}}},
    {"233 E", {{3116, 3146}, {3034, 3034}}},
    {"283 S", {{3116, 3146}, {3034, 3034}}},
    {"283 L", {{3146, 4120}, {3034, 3034}}},
    {"283 E", {{3146, 4120}, {3034, 3034}}},
    {"283 X", {{3146, 4222}, {3034, 3066}}},
    {"355 S", {{3146, 4222}, {3066, 3066}}},
    {"355 L", {{3146, 4222}, {3066, 3066}}},
    {"355 E", {{3146, 4222}, {3066, 3066}}},
    {"355 X", {{3146, 4222}, {3066, 3066}}},
};
// clang-format on

}  // namespace

// The `extern` declarations in the header give these constants external linkage; without that
// include, `const` at namespace scope would keep them private to this unit.
const std::span<const CompiledType> compiled_types = compiled;
const std::span<const std::string_view> plate_models = plate_names;
const std::span<const EconomizerRow> economizer_rows = economizers;
// The number is the window length and must not exceed the series, or the last start becomes
// negative. It is 14 - 8 = 6 here, 10 - 8 = 2 for the alternative series and 12 - 6 = 6 for the
// refrigerant-cooled one, counted from zero.
const OilCoolerSeries standard_oil_coolers = {standard_models, 8, standard_rows};
const OilCoolerSeries alternative_oil_coolers = {alternative_models, 8, alternative_rows};
const OilCoolerSeries refrigerant_oil_coolers = {refrigerant_models, 6, refrigerant_rows};
// In row "283 L" the high stage has 3146, plate type 3 with 146 plates, and then 4120, type 4 with
// 120 plates.
const std::span<const PlateAndShellRow> plate_and_shell_rows = plate_and_shell;

}  // namespace exchanger
