#include "unit/compressors/shaft_speeds.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "models/drive_speeds.h"
#include "models/model_code.h"
#include "records/exchanger_data.h"

namespace unit {
namespace {

constexpr Real slowest_motor = 400;  // rpm

/// The first speed at which a motor of `pole_number` poles runs with a usual slip of up to 5 %; 0 when there is none.
Real speed_of_motor(const ShaftSpeeds& speeds, Int frequency, Int pole_number) {
  const Real synchronous = 120.0f * Real(frequency) / Real(pole_number);
  for (Int i = 0; i < speeds.count; ++i) {
    const Real slip_ratio = synchronous / speeds.rpm[i];
    if (speeds.rpm[i] >= slowest_motor && slip_ratio > 1 && slip_ratio < 1.05f) return speeds.rpm[i];
  }
  return 0;
}

}  // namespace

Status choose_shaft_speed(const records::CompressorDefinition& definition, Int frequency, Text<1> drive_letter,
                          Real motor_power, Int& pole_number, ShaftSpeeds& speeds) {
  speeds = {};
  models::SpeedQuery query;
  query.family_code = definition.family_code;
  query.model_number = definition.model_number;
  query.size_letter = definition.length_letter;
  query.kind = definition.compressor_kind;
  query.mains_frequency = frequency;
  query.drive_letter = drive_letter;
  query.model_code = models::stored_model_code(definition);
  query.motor_power = motor_power;
  // The smallest VLN stands in no table of drives. It turns with its motor as the next one does.
  if (query.family_code == "VLN" && query.model_number == "4") query.model_number = "14";
  // With a converter the model table may refuse the mains frequency and list speeds all the same.
  const bool converter = definition.load_form == records::LoadForm::converter_start;
  if (models::find_drive_speeds(query) != 0 && !converter) return 1;
  if (query.count < 1) return 2;

  speeds.count = std::min<Int>(query.count, Int(std::size(speeds.rpm)));
  std::copy_n(query.speeds, speeds.count, speeds.rpm);
  if (drive_letter == records::transmission::direct && pole_number > 0) {
    if (speeds.rpm[0] > 1 && speeds.rpm[0] < 2000) pole_number = std::max<Int>(pole_number, 4);
    const Real fitting = speed_of_motor(speeds, frequency, pole_number);
    if (fitting > 0) speeds = {{fitting}, 1};
  }
  std::sort(speeds.rpm, speeds.rpm + speeds.count, std::greater<>());
  for (Int i = 0; i < speeds.count; ++i) speeds.rpm[i] = std::round(speeds.rpm[i]);
  return 0;
}

}  // namespace unit
