#pragma once
#include <cstddef>
#include <cstdint>

// The channel model as its hosts see it. A host writes the card files GLOBAL.DAT, LOCAL.DAT, GEO.DAT, FYS1.DAT and
// FYS2.DAT into the current folder, calls `CalculateW4K`, and reads the result record and the profile rows.
// One thread only: results and profile are those of the last call.

/// What a calculation may ask of its host. The order of the operations is part of the interface. The channel model
/// itself calls only `Aborted` and `ShowText`. A returned text stays valid until the same operation is called again.
class cDutyUI {
 public:
  /// Something has changed that a user interface would show.
  virtual void Refresh() = 0;
  virtual void Notify() = 0;
  /// A calculation has left a valid result.
  virtual void WriteReport() = 0;
  /// Not 0 asks the calculation to stop.
  virtual std::int16_t Aborted() = 0;
  virtual ~cDutyUI() = default;
  /// Progress and error lines, each with its own line ends.
  virtual void ShowText(const char* text) = 0;
  virtual void* PassThrough(void* value) = 0;
  virtual void Error(std::int16_t source_line, const char* text, const char* context) = 0;
  virtual void* SelectFirst(void* first, void* second) = 0;
  virtual void* SharedBlock() = 0;
  /// `value`, given in the base unit of its quantity, as a text in the display unit.
  virtual const char* FormatValue(std::int16_t quantity, float value) = 0;
  virtual const char* UnitText(std::int16_t quantity) = 0;
  virtual const char* PlateMaterialName(std::int16_t material) = 0;
  /// The designation of a plate.
  virtual const char* PlateText(const char* name, const char* alt_name) = 0;
  /// 1 when a lengthy step begins, 0 when it ends.
  virtual void SetBusy(std::int32_t busy) = 0;
  virtual void Notify2() = 0;
  /// Not 0 when the host can rank plates by a database.
  virtual std::int16_t Aborted2() = 0;
  /// The database's ranking value of one unit; -1e35 when there is none.
  virtual float NotGiven(const char* name, const char* alt_name, std::int32_t material, float thickness,
                         std::int32_t units, float ranking_basis, std::int32_t multi_pass) = 0;
};

/// The result of a calculation. Arrays of two are by side: [0] side 1 (hot), [1] side 2 (cold).
struct ExternalData {
  /// Values at the two ends of the plate, outside the ports. They are by place: [0] lies at side 1's inlet on both
  /// sides, so in counter-current flow [0] of side 2 is its outlet.
  struct Ends {
    float temperature[2];             // °C
    float pressure[2];                // bar; a liquid starts at 0
    float quality[2];                 // below 0 subcooled, above 1 superheated; 0 for a liquid, 1 for a gas
    float saturation_temperature[2];  // °C
  };
  /// In kPa; positive is a loss in the side's own direction.
  struct ChannelDrop {
    float total, friction, gravity, acceleration;
  };
  /// In m/s, along the side's own way.
  struct Velocities {
    float inlet_port, inlet_neck, inlet_surface, outlet_surface, outlet_neck, outlet_port;
  };
  /// By the side's own ends.
  struct InAndOut {
    float in, out;
  };
  /// Side 2 where its quality passes the mean of the duty.
  struct CharacteristicNode {
    float froude;  // times 100 000
    float reynolds;
    float liquid_only_gradient;  // Pa/m
    float phi_lo2, martinelli;
  };

  char spare_text[6];
  char arrow[2][6];               // "  => " or "  <= ": the side flows from node 1 to the last node, or back
  char calculation_direction[6];  // "   =>" when the march starts at side 1's inlet, else "   <="
  char pair_label[2][6];          // "Ts1: " or " P1: ": what `pair` holds
  float fkorr;                    // correction of the heat flux for the two end channels
  Ends side1;
  float pair[2][2];  // [side][place]: saturation temperatures or pressures
  Ends side2;
  ChannelDrop channel_drop[2];
  float inlet_port_drop[2], outlet_port_drop[2];  // kPa
  float total_drop[2];                            // kPa: channel, ports and restriction
  float figure[2];  // one phase: least wall shear, Pa; evaporating: dryout quality; condensing: condensate, °C
  float maldistribution_drop1[2];     // kPa
  float heat_load;                    // Q, kW
  float mass_flow[2];                 // kg/s
  float heat_flux;                    // Q/A, kW/m²
  float mean_temperature_difference;  // dTm, K
  float overall_coefficient;          // K, W/(m² K)
  float area;                         // A, m²
  float channels[2];                  // chan1, chan2
  float heat_margin;                  // Qmarg, %; after a single rating or a sizing it is the area to spare
  float fouling;                      // Rf, m² K/W
  Velocities velocities[2];
  float maldistribution_drop2[2];  // kPa
  float area_margin;               // Amarg, %; from the area-margin iteration only
  float spare;
  InAndOut duty_quality[2];
  InAndOut duty_saturation_temperature[2];  // °C
  float first_pass_flow[2];                 // kg/s
  float mass_flux[2];                       // kg/(m² s)
  CharacteristicNode characteristic_node;
  float maldistribution_margin;  // MaldAmarg, %
  float drop_limit[2];           // kPa; set only with the result files

  constexpr Ends& ends(int side) { return side == 0 ? side1 : side2; }
  constexpr const Ends& ends(int side) const { return side == 0 ? side1 : side2; }
};
static_assert(sizeof(ExternalData) == 380);
static_assert(offsetof(ExternalData, fkorr) == 36 && offsetof(ExternalData, side2) == 88);
static_assert(offsetof(ExternalData, channel_drop) == 120 && offsetof(ExternalData, total_drop) == 168);
static_assert(offsetof(ExternalData, heat_load) == 192 && offsetof(ExternalData, heat_margin) == 228);
static_assert(offsetof(ExternalData, area_margin) == 292 && offsetof(ExternalData, first_pass_flow) == 332);
static_assert(offsetof(ExternalData, maldistribution_margin) == 368);

namespace hxcore {

/// What `CalculateW4K` answers. Of several failures the one with the highest number stands.
namespace status {
enum : int {
  ok = 0,
  flow_rate = 1,        // too low or too high
  unit_too_small = 2,   // the pack from which a sizing starts
  aborted = 4,          // by the host
  off_limits = 5,       // a state outside the property tables, crossing temperatures, pressures that do not add up
  unreadable_card = 6,  // missing, cut off or damaged
  no_flow = 7,
  sizing_not_converged = 8,
  not_converged = 9,  // also a duty that no area can do
  no_area_margin = 10,
};
}

inline constexpr int most_zones = 100;
inline constexpr int profile_rows = 51;
/// Entry k of a row is node k, from 1 to the number of zones + 1.
inline constexpr int profile_row_length = most_zones + 2;

/// First argument of `ProfileW4K`.
namespace block {
enum : std::int16_t { diagrams = -1, side1 = 0, side2 = 1 };
}

/// Second argument of `ProfileW4K`. Units: °C, bar, W, kg, m, s, J; gradients in Pa/m.
namespace row {
enum : std::int16_t {
  temperature = 1,
  wall_temperature = 2,
  pressure = 3,
  working_quality = 4,  // below 0 subcooled, above 1 superheated
  film_coefficient = 5,
  overall_coefficient = 6,
  temperature_difference = 7,  // in the block of side 1
  heat_flux = 7,               // in the block of side 2, kW/m²
  pressure_gradient = 8,
  reynolds = 9,
  void_fraction = 10,
  martinelli = 11,
  phi_lo2 = 12,
  enhancement = 13,
  suppression = 14,
  vapour_conductivity = 17,
  vapour_heat_capacity = 18,
  vapour_viscosity = 19,
  liquid_conductivity = 20,
  liquid_heat_capacity = 21,
  liquid_viscosity = 22,
  liquid_density = 23,
  liquid_prandtl = 24,
  saturation_temperature = 25,
  vapour_density = 26,
  surface_tension = 27,
  latent_heat = 28,
  flux_prediction_error = 29,  // %, in the block of side 1
  flow_region = 30,
  friction_gradient = 31,
  gravity_gradient = 32,
  acceleration_gradient = 33,
  wall_shear = 34,
  heat_wall_correction = 35,      // %
  friction_wall_correction = 36,  // %
  quality = 37,                   // 0 to 1
  dryout_quality = 38,
  gas_temperature = 39,
  liquid_temperature = 40,
  friction_law = 41,  // Reynolds range 1 to 4, plus 10 on side 1 and 20 on side 2
  nusselt_law = 42,
};
}

}  // namespace hxcore

extern "C" {

/// Computes what the cards in the current folder ask for and answers a `hxcore::status`. Error lines go to `ui`.
[[gnu::visibility("default")]] int CalculateW4K(cDutyUI* ui);

/// The result of the last call, valid when that answered 0; null before the first call. The address never changes.
[[gnu::visibility("default")]] ExternalData* ResultsW4K();

/// One profile row of the last call; null for a block or row that does not exist.
[[gnu::visibility("default")]] float* ProfileW4K(std::int16_t block, std::int16_t row);
}
