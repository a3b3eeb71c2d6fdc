#pragma once
#include <algorithm>
#include <array>
#include <span>
#include <string_view>

#include "base/types.h"
#include "records/stage.h"

// Exchanger type codes by their use, and the series from which selections take their candidates. The types themselves
// stand in catalogue/exchangers.txt, those without geometry data in `compiled_types`.

namespace exchanger {

namespace types {
constexpr std::string_view flooded_evaporator = "EFLH";
constexpr std::string_view dry_evaporator = "EDRH";
constexpr std::string_view special_evaporator = "ESPF";
constexpr std::string_view cascade_exchanger = "ECAS";
constexpr std::string_view condenser = "CSHH";
constexpr std::string_view condenser_with_receiver = "CRCH";
constexpr std::string_view receiver = "CREC";
constexpr std::string_view evaporative_condenser = "CEVA";
constexpr std::string_view subcooler = "XSUB";
constexpr std::string_view desuperheater = "XDSH";
constexpr std::string_view superheater = "XSUP";
constexpr std::string_view separator_vessel = "ESEP";  // also the open economizer
constexpr std::string_view economizer_r717 = "EECA";
constexpr std::string_view economizer = "EECH";
constexpr std::string_view oil_rectifier = "EORF";
constexpr std::string_view interstage_vessel = "EISV";
constexpr std::string_view interstage_exchanger = "EISX";

constexpr std::string_view oil_cooler = "XOCS";
constexpr std::string_view second_oil_cooler = "XOCC";
constexpr std::string_view second_sea_water_oil_cooler = "XOCD";
constexpr std::string_view alternative_oil_cooler = "XOAS";
constexpr std::string_view alternative_sea_water_oil_cooler = "XOAT";
constexpr std::string_view refrigerant_oil_cooler = "EOCR";
constexpr std::string_view second_refrigerant_oil_cooler = "EOCC";

constexpr std::string_view plate_evaporator = "EPHE";
constexpr std::string_view dry_plate_evaporator = "EDXE";
constexpr std::string_view plate_condenser = "CPHE";
constexpr std::string_view liquid_plate_exchanger = "XPHE";
constexpr std::string_view plate_and_shell_evaporator = "EWKE";
constexpr std::string_view plate_and_shell_condenser = "CWKE";
constexpr std::string_view liquid_plate_and_shell = "XWKE";
constexpr std::string_view ice_machine = "ICE";

// Exchangers of factory-built packages
constexpr std::string_view glc_evaporator = "EGLP";
constexpr std::string_view glc_condenser = "CGLP";
constexpr std::string_view meqt_evaporator = "EMQP";
constexpr std::string_view meqt_condenser = "CMQP";
constexpr std::string_view glacorin_evaporator = "EGC1";
constexpr std::string_view glacorin_condenser = "CGC1";
constexpr std::string_view second_glacorin_evaporator = "EGC2";
constexpr std::string_view second_glacorin_condenser = "CGC2";
constexpr std::string_view lp_glacorin_condenser = "CL";
constexpr std::string_view yrn_condenser = "CYR1";
constexpr std::string_view second_yrn_condenser = "CYR2";
}  // namespace types

/// Types that are rated with R407C for the refrigerants that have no data for their tubes.
inline constexpr std::string_view r407c_rated_types[] = {types::dry_evaporator, types::condenser,
                                                         types::condenser_with_receiver};
/// Plates that are rated by the plate route although their class code has the construction of plate-and-shell.
inline constexpr std::string_view package_plate_types[] = {types::glc_evaporator, types::glc_condenser,
                                                           types::meqt_evaporator, types::meqt_condenser};
/// Refrigerant-cooled oil coolers, whose speed messages do not count in a selection.
inline constexpr std::string_view refrigerant_oil_cooler_types[] = {types::refrigerant_oil_cooler,
                                                                    types::second_refrigerant_oil_cooler};

/// An older type code and the type that has taken its place.
struct SisterType {
  std::string_view old_code, code;
};
inline constexpr SisterType sister_types[] = {{"SOCW", types::second_oil_cooler},
                                              {"SOCT", types::second_sea_water_oil_cooler}};

/// A type that no data base file holds: its geometry belongs to the program of its maker.
struct CompiledType {
  std::string_view code;
  std::string_view class_code;  // the rest is "0"
  std::span<const std::string_view> models;
};
extern const std::span<const CompiledType> compiled_types;

/// Those of catalogue/plates.txt.
extern const std::span<const std::string_view> plate_models;
/// "SW####" stands for plates that are still to be chosen from a family.
constexpr bool is_plate_family(const Text<6>& model) {
  return model.characters(3, 6) == "####";
}
/// The plate that the unit set-up names when a plate model is missing.
constexpr std::string_view usual_plate_model = "PG315";

inline constexpr std::string_view interstage_vessel_models[] = {"271000", "351200", "451400", "551600",
                                                                "701800", "902000", "992400"};

// Candidates of the selections, by the compressor's model number.

constexpr std::string_view economizer_types[] = {types::separator_vessel, types::economizer_r717, types::economizer};

/// Economizers of a screw compressor. Columns: open vessel, exchanger for R717, exchanger for other refrigerants; each
/// has three sizes, which stand behind each other from `sizes[column]` on.
struct EconomizerRow {
  std::string_view compressor;
  const std::string_view* sizes[3];
};
extern const std::span<const EconomizerRow> economizer_rows;

/// Oil coolers of a screw compressor: the sizes begin with the one of this number in the series, unless it has its own.
struct OilCoolerRow {
  std::string_view compressor;
  std::string_view type, sea_water_type;  // the second is blank for refrigerant-cooled ones
  int first_size;
  std::span<const std::string_view> own_sizes = {};
};

struct OilCoolerSeries {
  std::span<const std::string_view> models;
  int sizes;  // candidates a row has
  std::span<const OilCoolerRow> rows;

  /// The candidates of a row. `later` starts one size further on, if there are enough left.
  constexpr std::span<const std::string_view> candidates(const OilCoolerRow& row, bool later = false) const {
    if (!row.own_sizes.empty()) return row.own_sizes;
    const int last_start = int(models.size()) - sizes;
    return models.subspan(std::size_t(std::min(row.first_size - 1 + (later ? 1 : 0), last_start)), std::size_t(sizes));
  }
};
extern const OilCoolerSeries standard_oil_coolers;     // water, brine
extern const OilCoolerSeries alternative_oil_coolers;  // water, brine
extern const OilCoolerSeries refrigerant_oil_coolers;

/// Plate-and-shell oil coolers of a screw compressor: model number, blank, length letter; first and second choice. A
/// size is the plate type and the number of plates in three digits.
struct PlateAndShellRow {
  std::string_view compressor;
  records::PerStage<std::array<Int, 2>> sizes;
};
extern const std::span<const PlateAndShellRow> plate_and_shell_rows;

}  // namespace exchanger
