#pragma once
#include <span>

#include "kesto/package_records.h"

// The engineering data of the packages. A lookup takes the first row that matches, and shows a box when none does.

namespace kesto {

/// Rows serve either ammonia or all other refrigerants.
enum class RefrigerantClass : Int { any = 0, others = 6, ammonia = 23 };

struct StandardPackageRow {
  using ValveNames = std::array<std::string_view, 2>;
  Int series = 0, index = 0;
  RefrigerantClass refrigerants = RefrigerantClass::others;
  Arrangement arrangement = Arrangement::any_for_package;
  Int family = 0, model = 0;
  Poles poles = Poles::two;
  std::array<ValveNames, 2> suction_valves{}, discharge_valves{};  // of the first and the second option
  bool oil_circuit_iteration = false;
  double oil_circuit_target = 0;
  std::string_view oil_valve = no_valve;
  bool regulated_oil_supply = true;
  std::string_view relief_valve = no_valve;
  double relief_setting = 0, pump_rated_flow = 0;
};

struct OrificeRow {
  Int family = 0, model = 0;
  RefrigerantClass refrigerants = RefrigerantClass::any;
  Arrangement arrangement = Arrangement::any_for_orifice;
  double above_speed = 0, up_to_speed = 0;
  Orifice orifice;
};

enum class ShaftEnd { inlet, outlet };
struct ShaftRow {
  std::string_view compressor{};
  ShaftEnd end = ShaftEnd::inlet;
  std::size_t position = 1;  // 1 to 10
  std::array<double, 3> values{};
};

struct BearingRow {
  std::string_view name{};
  std::array<double, 16> values{};
};

struct PackageTables {
  std::span<const StandardPackageRow> packages{};
  std::span<const ValveRecord> valves{};
  std::span<const CompressorGeometry> compressors{};
  std::span<const OrificeRow> orifices{};
  std::span<const GearRecord> gears{};  // without mean value and ratio
  std::span<const ShaftRow> shafts{};
  std::span<const BearingRow> bearings{};
};

/// Those of catalogue/kesto_compressors.txt. It lists no standard packages, valves and bearings.
const PackageTables& catalogue_tables();

/// Gives the package its compressor, oil circuit and the names of its valves.
Status PackageDataBase(const PackageTables& tables, PackageRecord& package);
/// Gives the valve the constants of its name; all 0 for `no_valve`.
Status ValveDataBase(const PackageTables& tables, ValveRecord& valve);
/// The geometry of the compressor's family and model, with the names of its gear and bearings.
Status GetCompGeom(const PackageTables& tables, CompressorRatingRecord& compressor);
/// The orifice for the compressor's family, model, arrangement, refrigerant and drive speed.
Status GetOrificeSize(const PackageTables& tables, CompressorRatingRecord& compressor);
/// `rating_status::no_gear` and ratio 1 for a direct drive.
Status GetGearInfo(const PackageTables& tables, GearRecord& gear);
Status GetShaftInfo(const PackageTables& tables, std::string_view compressor, ShaftGeometry& shaft);
Status GetBearingInfo(const PackageTables& tables, BearingSlot& slot);

struct CompressorIndex {
  Int family = -1, model = -1;
};
/// Of a name such as "NRV 193L" or "KLR 15", padded or not. Both -1, without a box, when it is unknown.
CompressorIndex CompGeomByName(std::string_view name, const PackageTables& tables = catalogue_tables());

}  // namespace kesto
