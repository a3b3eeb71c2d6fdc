#include "drives/sound.h"

#include <cmath>
#include <optional>

#include "drives/motors.h"
#include "records/component_definitions.h"
#include "records/messages.h"
#include "records/stage_view.h"

namespace drives {
namespace {

namespace message = records::message;
using records::Messages;
using records::Stage;

// Octave bands 31.5, 63, 125, 250, 500, 1000, 2000, 4000, 8000 Hz: what each band lies below the sum, in dB, and its
// weight in dB(A). The spectra are handbook values, on the high side of measured machines.
constexpr int bands = 9;
constexpr double compressor_spectrum[bands] = {11, 15, 10, 11, 13, 10, 5, 8, 15};
constexpr double motor_spectrum[bands] = {14, 14, 11, 9, 6, 6, 7, 12, 20};
constexpr double a_weight[bands] = {-39.4, -26.2, -16.1, -8.6, -3.2, 0, 1.2, 1.0, -1.1};

double power_of(double decibel) {
  return std::pow(10, decibel / 10);
}
double decibel_of(double power) {
  return 10 * std::log10(power);
}

/// Synchronous speed, or the speed that the converter gives.
double motor_speed(const MotorNoiseWork& work, const records::CompressorDefinition& compressor) {
  if (compressor.has_converter()) return 60 * work.stage.shaft_speed;
  return work.motor.pole_number > 0 ? 120.0 * work.motor.line_frequency / work.motor.pole_number : 0;
}

/// Sound power of a motor in dB; kW and rpm.
double motor_power_level(double power, double speed, Int enclosure) {
  const double at_1m = power < 40 ? 17 + 17 * std::log10(power) + 15 * std::log10(speed)
                                  : 28 + decibel_of(power) + 15 * std::log10(speed);
  constexpr double from_1m_to_power = 11;
  return at_1m - (enclosure == 23 ? 5 : 0) + from_1m_to_power;
}

/// Surface in m² at 1 m distance around the box that stands on the floor.
double measuring_surface(const records::StageSoundRecord& sound) {
  const double a = sound.box_length / 2 + 1, b = sound.box_width / 2 + 1, c = sound.box_height + 1;
  return 4 * (a * b + b * c + c * a);
}

/// Fills the octave bands and the A-weighted sum for `count` compressors of `shaft_power` kW, each with its motor.
void add_up_bands(records::StageSoundRecord& sound, double shaft_power, double count,
                  std::optional<double> motor_level) {
  constexpr double hood = 15;  // dB that an enclosure takes away
  double weighted_power = 0;
  for (int band = 0; band < bands; ++band) {
    const double from_compressor = 90 + decibel_of(shaft_power) - compressor_spectrum[band];
    double power = power_of(from_compressor);
    sound.compressor_level[band] = Real(from_compressor);
    if (motor_level) {
      const double from_motor = *motor_level - motor_spectrum[band];
      power += power_of(from_motor);
      sound.motor_level[band] = Real(from_motor);
    }
    const double total = decibel_of(power * count) - (sound.enclosure ? hood : 0);
    sound.total_level[band] = Real(total);
    weighted_power += power_of(total + a_weight[band]);
  }
  sound.total_power_level = Real(decibel_of(weighted_power));
}

/// The notes of the sound computation; a user who has not asked for it gets none.
struct SoundNotes {
  Messages messages;
  bool asked;

  void raise(records::Message note) const {
    if (asked) messages.raise(note);
  }
  void clear() const {
    if (!asked) return;
    messages.clear_range(message::stage::no_sound_for_compressor, message::stage::no_sound_for_motor);
    messages.clear({message::stage::sound_failed, message::stage::sound_without_motor, message::stage::no_sound_data});
  }
};

void clear_levels(records::StageSoundRecord& sound) {
  for (int band = 0; band < bands; ++band)
    sound.compressor_level[band] = sound.motor_level[band] = sound.total_level[band] = 0;
  sound.total_power_level = sound.level_at_1m = 0;
}

/// Sound power in dB of the stage's motor; without one a note says why.
std::optional<double> find_motor_level(const MotorNoiseWork& work, const records::CompressorDefinition& compressor,
                                       const SoundNotes& notes) {
  const double speed = motor_speed(work, compressor);
  if (work.stage.motor_defined && work.motor.rated_power > 0 && speed > 0)
    return motor_power_level(work.motor.rated_power, speed, work.motor.protection_class);
  notes.raise(work.stage.motor_defined ? message::stage::no_sound_for_motor : message::stage::sound_without_motor);
  return std::nullopt;
}

void find_level_at_1m(records::StageSoundRecord& sound, const SoundNotes& notes) {
  const Int mode = sound.computation_mode;
  if (mode == 0 || mode == 1 || mode == 4) return;  // not asked for
  if (!(sound.box_length > 0 && sound.box_width > 0 && sound.box_height > 0))
    return notes.raise(message::stage::no_sound_for_box);
  sound.level_at_1m = Real(sound.total_power_level - decibel_of(measuring_surface(sound)));
}

}  // namespace

Status compute_sound_levels(Stage stage) {
  const Int slot = records::stage_slot(stage);
  auto& sound = records::exchanger_data.sound[stage];
  const auto& compressor = records::component_definitions.compressor[stage];
  const auto& work = MOTOR_NOISE_WORK;
  Int position = 0;
  locate_motor(stage, records::exchanger_data.motor[stage], position);

  const SoundNotes notes{{slot}, sound.computation_mode != 0};
  notes.clear();
  clear_levels(sound);
  const double count = work.stage.number_of_compressors > 0 ? work.stage.number_of_compressors : 1;
  const double shaft_power = work.stage.shaft_power / count;
  if (compressor.family_code.blank() || !(shaft_power > 0)) {
    notes.raise(message::stage::no_sound_for_compressor);
    return 1;
  }
  if (records::is_part_load(work.stage.load)) {
    notes.raise(message::stage::no_sound_at_part_load);
    return 1;
  }

  add_up_bands(sound, shaft_power, count, find_motor_level(work, compressor, notes));
  find_level_at_1m(sound, notes);
  return 0;
}

}  // namespace drives
