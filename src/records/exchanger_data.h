#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Exchanger input and results by position, with the sound and motor records of the stages.

namespace records {

/// What is asked of a plate exchanger's program: to choose the model (design) or to rate the given one.
enum class PlateTask : char { none = ' ', design = 'A', rating = 'B', automatic = 'C' };

/// How the motor turns the compressor.
namespace transmission {
constexpr std::string_view direct = "D", belt = "B";
}

/// A member of `exchanger_data.position`
struct ExchangerRecord {
  Real refrigerant_inlet_temperature = 0;  // °C; condenser: hot gas
  Real margin = 0;                         // %
  Real max_pressure_loss[2] = {};          // m
  Real vapour_quality = 0;
  Int pass_number[2] = {};  // 1–10
  Int cassette_number[2] = {};
  Int channel_number[2] = {};
  Int inlet_connections[2] = {};
  Int outlet_connections[2] = {};
  Text<2> channel_type[2];
  Text<12> grouping[2];
  Real channel_pressure_loss[2] = {};
  Real port_pressure_loss[2] = {};
  Int plate_material = 0;    // code of the material
  Real plate_thickness = 0;  // m
  Int number_of_plates = 0;
  Int effective_number_of_plates = 0;
  Real plate_area = 0;            // m²
  Real effective_plate_area = 0;  // m²
  Real service_k = 0;             // W/(m² K)
  Real clean_k = 0;               // W/(m² K)
  Real excessive_area = 0;        // %
  Real outlet_vapour_quality = 0;
  Int warning_count = 0;
  PlateTask selection_letter = PlateTask::none;
  Text<3> pad;
  Text<60> remark_lines[9];  // plate routes write
};
static_assert(std::is_trivially_copyable_v<ExchangerRecord>);
static_assert(sizeof(ExchangerRecord) == 692);
static_assert(offsetof(ExchangerRecord, plate_material) == 104);
static_assert(offsetof(ExchangerRecord, remark_lines) == 152);

/// exchanger_data.sound
struct StageSoundRecord {
  Int computation_mode = 0;  // mode of the sound step
  Real box_length = 0;       // m
  Real box_width = 0;        // m
  Real box_height = 0;       // m
  Logical enclosure;
  Real compressor_level[9] = {};  // dB, sound power in the octave bands 31.5 to 8000 Hz
  Real motor_level[9] = {};       // dB, same bands
  Real total_level[9] = {};       // dB, same bands
  Real total_power_level = 0;     // dB(A)
  Real level_at_1m = 0;           // dB(A)
  Int reserved_35[68] = {};
};
static_assert(std::is_trivially_copyable_v<StageSoundRecord>);
static_assert(sizeof(StageSoundRecord) == 408);
static_assert(offsetof(StageSoundRecord, compressor_level) == 20);
static_assert(offsetof(StageSoundRecord, reserved_35) == 136);

/// exchanger_data.motor
struct StageMotorRecord {
  Int protection_class = 23;  // enclosure code, at least 23
  Int line_frequency = 0;     // Hz, 50 or 60
  Int pole_number = 0;
  Real rated_power = 0;       // kW
  Real margin = 10.0f;        // %, 0.1–100
  Real speed_value = 0;       // 1/s, speed of the starting check
  Real torque_reduction = 0;  // % of the starting mode
  Real run_up_time = 0;       // s; −1 not computed, −999 failed
  Int reserved_32[6] = {};
  Int motor_number = 0;  // maker code 1–5
  Int start_mode = 0;    // 1–3
  Text<20> designation;  // maker text
  Int reserved_84 = 0;
  Text<1> drive_letter;  // see `transmission`
  Text<8> frame_code;
  Text<1> flange_flag;
  Text<1> kind_letter;
  Text<1> pad;

  bool is_for_converter() const { return kind_letter == "B"; }
  void set_for_converter(bool on) { kind_letter = on ? "B" : "A"; }
  bool has_flange() const { return flange_flag == "Y"; }
};
static_assert(std::is_trivially_copyable_v<StageMotorRecord>);
static_assert(sizeof(StageMotorRecord) == 100);
static_assert(offsetof(StageMotorRecord, reserved_32) == 32);
static_assert(offsetof(StageMotorRecord, kind_letter) == 98);

/// exchanger_data.rectifier
struct PlantOilRectifier {
  Real liquid_temperature_drop = 0;  // K
  Real subcooling_gain = 0;          // K
  Int kind = 0;                      // 0 or 1
  Int present = 0;                   // 1 = rectifier needed
  Real heat_load = 0;                // kW
  Real refrigerant_flow = 0;         // kg/s
  Real temperature_kind_0 = 0;       // °C, liquid temperature of a duty of kind 0
  Real temperature_kind_1 = 0;       // °C, of kind 1
  Int reserved_9 = 0;
  Text<10> designation;  // name 4 + type 6
  Text<2> pad;
  Int reserved_13 = 0;
};
static_assert(std::is_trivially_copyable_v<PlantOilRectifier>);
static_assert(sizeof(PlantOilRectifier) == 52);
static_assert(offsetof(PlantOilRectifier, refrigerant_flow) == 20);
static_assert(offsetof(PlantOilRectifier, reserved_13) == 48);

/// exchanger_data.position
struct ExchangerRecords {
  ExchangerRecord evaporator, condenser, subcooler;
  PerStage<ExchangerRecord> superheater;
  ExchangerRecord desuperheater;
  PerStage<ExchangerRecord> oil_cooler;
  ExchangerRecord economizer;  // of both stages

  auto all() {
    return std::array{&evaporator,    &condenser,       &subcooler,      &superheater.high, &superheater.low,
                      &desuperheater, &oil_cooler.high, &oil_cooler.low, &economizer};
  }
};
static_assert(sizeof(ExchangerRecords) == 9 * sizeof(ExchangerRecord));

/// exchanger_data
struct ExchangerData {
  ExchangerRecords position;
  PerStage<StageSoundRecord> sound;
  PerStage<StageMotorRecord> motor;
  PlantOilRectifier rectifier;
};
static_assert(std::is_trivially_copyable_v<ExchangerData>);

extern ExchangerData exchanger_data;

}  // namespace records
