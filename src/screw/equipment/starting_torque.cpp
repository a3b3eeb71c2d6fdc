/*
 * Compares the torque of a stage's motor with the torque that its screw compressor needs during
 * the run-up, to tell whether the set starts and how long it takes. StartingCheck fetches the
 * motor's curve, gets the load from find_compressor_torque() and lets Motor::run() set them
 * against each other point by point. If the equalisation temperature is to be computed, this is
 * repeated at changing temperatures until the start is just possible. Time, temperature and
 * messages go back into the shared records. Both curves have to stand on the same even grid of
 * speeds, as they are matched by index.
 */
#include "screw/equipment/starting_torque.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string>

#include "base/root_finder.h"
#include "base/text.h"
#include "drives/motor_torque.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"
#include "records/stage_data.h"
#include "records/unit_run_flags.h"
#include "refrig/properties/saturation.h"
#include "screw/common/model_volumes.h"

namespace screw {
namespace {

namespace drive = records::drive;
namespace message = records::message;
using records::Messages;
using records::Stage;
using records::medium::r22, records::medium::r717;
constexpr double pi = std::numbers::pi;

/// The sizes with their smallest model, whose torque the larger ones have in proportion to their swept volumes.
struct TorqueSize {
  // The size is compared with the whole model number without its length letter, so each size may
  // stand in the table once.
  std::string_view size, smallest_model;
  bool female_drive = false;  // offered too; turns 1.5 times the volume
  Real breakaway = 0;         // N m; 0: follows from the volume, and the curve from the temperature
};
constexpr TorqueSize torque_sizes[] = {
    {"110", "110S", true},
    {"128", "128H", true},
    {"163", "163H", true},
    {"202", "202S", true},
    {"81", "81"},
    {"83", "83"},
    {"85", "85"},
    {"87", "87"},
    {"89", "89"},
    {"330", "330S"},
    {"283", "283S", false, 27.1f},
    {"355", "355S", false, 33.9f},
    {"120", "120S", false, 5.42f},
    {"151", "151S", false, 6.775f},
    {"193", "193S", false, 13.55f},
    {"233", "233S", false, 18.97f},
};

/// Torque over the run-up: the breakaway torque, from `threshold` on growing with the square of the speed and with the
/// pressure in the compressor, which a polynomial of `level` stands for.
struct TorqueCurve {
  double factor;     // of this model to the smallest of its size
  double breakaway;  // N m
  double threshold;  // %
  double growth;     // N m at full speed

  double at(double speed) const {
    // The factor 1e-4 turns the squared percentage into a squared fraction. With factor 1.2,
    // breakaway 10 and growth 100 N m, 50 % speed gives 1.2 * (10 + 100 * 0.25) = 42 N m.
    return factor * (speed < threshold ? breakaway : breakaway + growth * speed * speed * 1e-4);
  }
};

struct CurveSearch {
  // The curve has meaning only with status 0; otherwise it is all zeros.
  Status status = 0;
  TorqueCurve curve{};
};

CurveSearch find_curve(const records::CompressorDefinition& compressor, Int medium, double celsius) {
  const std::string number = base::upper_case(compressor.model_number.view());
  const std::string model = number + base::upper_case(compressor.length_letter.view());
  const Text<1> drive = base::upper_case(compressor.drive_letter.view());
  // A converter drive counts as male.
  const bool female = drive == drive::female, male = drive == drive::male || drive == drive::converter;
  const auto size = std::ranges::find(torque_sizes, number, &TorqueSize::size);
  // The largest 355 has no rating of its own.
  const double volume = model == "355X" ? 1.25 * swept_volume("355E") : swept_volume(model);
  // The test for the end of the table must stand before the one that reads `size->female_drive`. A
  // swept volume of 0 means that the model isn't known.
  if (!base::upper_case(compressor.family_code.view()).starts_with("NR") || size == std::end(torque_sizes) ||
      volume == 0 || !(male || (female && size->female_drive)))
    return {torque_status::unknown_compressor};

  const double smallest = swept_volume(size->smallest_model), factor = volume / smallest;
  if (size->breakaway != 0) {
    const records::SlotScope dew_side(1, false);
    Status status = 0, member_status = 0;
    // Pressure above atmosphere in bar; the 1 is added again for the growth, which thus follows
    // the absolute pressure: 9 bar absolute give 8 here and a factor of 9. This path takes any
    // refrigerant with a saturation pressure.
    const double bar = refrig::saturation_pressure(medium, Real(celsius), status, member_status) * 1e-5 - 1;
    if (status != 0) return {torque_status::no_refrigerant};
    return {0, {factor, size->breakaway, 2, 6.4 * smallest * (1 + bar)}};
  }
  // The polynomials below exist for these two refrigerants alone.
  if (medium != r717 && medium != r22) return {torque_status::no_refrigerant};
  const double turned = female ? 1.5 * smallest : smallest;
  // The polynomial in °C is 1 at 0 °C; for R717 at 10 °C it is 1 + 10 * (0.033 + 0.004) = 1.37.
  const double growth = medium == r717 ? 27.4 * turned * (1 + celsius * (0.033 + celsius * 0.0004))
                                       : 31.8 * turned * (1 + celsius * (0.030 + celsius * 0.0003));
  const double threshold = medium == r22 && size->size == "163" ? 1.5 : 2.5;
  return {0, {factor, 1.9 * std::pow(turned, 0.9), threshold, growth}};
}

constexpr int points = 200;
using Curve = std::array<Real, points>;

/// What one run-up shows.
struct RunUp {
  // Starts high so that the first tested point replaces it.
  double least_margin = 9999.9;  // N m, with the motor's reduced torque
  double mean_torque = 0;        // N m that accelerates
  bool starts = true;
};

/// Torque of the motor up to `limit_speed` % with its starting mode.
struct Motor {
  Curve speeds{}, torques{};
  Real limit_speed = 100;
  Real inertia = 0;
  double reduction = 0;  // %

  RunUp run(const Curve& load) const {
    RunUp run;
    double sum = 0;
    for (int i = 0; i < points; ++i) {
      // The surplus for the acceleration uses the motor's full torque, while the test of the start
      // below uses the reduced one.
      const double torque = double(torques[i]) - load[i];
      if (speeds[i] <= limit_speed) {
        const double margin = torques[i] * (100 - reduction) / 100 - load[i];
        run.least_margin = std::min(run.least_margin, margin);
        // One point without a positive margin is enough to prevent the start; a margin of exactly
        // 0 doesn't start either.
        run.starts = run.starts && margin > 0;
      } else if (torque <= 0) {  // the machine has come to its speed
        // The point of balance counts in the mean with no surplus.
        run.mean_torque = sum / (i + 1);
        return run;
      }
      sum += torque;
    }
    run.mean_torque = sum / points;
    return run;
  }
};

class StartingCheck {
 public:
  explicit StartingCheck(Stage stage)
      : slot_(records::stage_slot(stage)),
        which_(stage),
        stage_(records::stage_data.stage[stage]),
        motor_record_(records::exchanger_data.motor[stage]),
        compressor_(records::component_definitions.compressor[stage]) {}

  Status run() {
    // Stays -1 when no check is made, the motor can't start or the inertia is unknown; -999 below
    // marks missing torque data.
    motor_record_.run_up_time = -1;
    Messages{slot_}.clear({message::stage::no_compressor_torque, message::stage::no_motor_torque,
                           message::stage::equalisation_failed, message::stage::no_motor_curve,
                           message::stage::no_torque_for_refrigerant, message::stage::low_equalisation});
    Messages{slot_}.clear(message::stage::cannot_start);
    const bool stopped = stage_.load < 1;  // its motor is chosen for no power
    if (!stage_.motor_defined || stopped) return 0;
    const bool wanted = !compressor_.family_code.blank() && !compressor_.is_multiple() && compressor_.is_screw() &&
                        compressor_.needs_start_check();
    if (!wanted) return 0;

    constexpr Int to_be_computed = 2;
    const bool computed = stage_.equalization_type == to_be_computed;
    const Status status = check(computed);
    if (status != 0 && status != start_status::cannot_start) {
      // A missing motor curve returns before check() has set a temperature, so one is needed here
      // for the write-back that follows.
      temperature_ = computed ? 25 : stage_.equalization_temperature;
      motor_record_.run_up_time = -999;
    }
    stage_.equalization_temperature = temperature_;
    return status;
  }

 private:
  Status find_motor_curve() {
    if (compressor_.has_converter()) {
      // A converter holds the torque over all speeds; only the inertia comes from the maker's curve.
      drives::find_motor_torque(drives::TorqueMode::whole_curve, which_, motor_.speeds, motor_.torques, motor_.inertia);
      for (int i = 0; i < points; ++i) motor_.speeds[i] = Real(100.0 * i / (points - 1));
      // Torque is power over angular speed: 314 kW at 50 turns per second give about 1000 N m.
      // limit_speed stays at 100 %, so the margin is tested at each point.
      motor_.torques.fill(Real(motor_record_.rated_power * 1000 / (stage_.maximum_speed * 2 * pi)));
      return 0;
    }
    std::array<Real, 1> breakdown{}, torque{};
    Status status = drives::find_motor_torque(drives::TorqueMode::breakdown, which_, breakdown, torque, motor_.inertia);
    // Up to the breakdown speed the motor must beat the load; beyond it a balance of the torques
    // is the normal end of the run-up.
    motor_.limit_speed = breakdown[0];
    if (status == 0)
      status = drives::find_motor_torque(drives::TorqueMode::whole_curve, which_, motor_.speeds, motor_.torques,
                                         motor_.inertia);
    if (status == 0) return 0;
    constexpr Status no_motor = 1;
    const bool no_data = status == no_motor;
    Messages{slot_}.raise(no_data ? message::stage::no_motor_torque : message::stage::no_motor_curve);
    return no_data ? start_status::no_motor_data : start_status::no_motor_curve;
  }

  Status find_load(Curve& load) const {
    Curve speeds;
    // The speeds are dropped because the motor's curve has the same grid. temperature_ must be set
    // before.
    return find_compressor_torque(TorqueSpeeds::whole_run_up, compressor_, records::refrigerant_selection.code,
                                  temperature_, speeds, load);
  }

  Status refuse() {
    Messages{slot_}.raise(message::stage::cannot_start);
    return start_status::cannot_start;
  }

  Status check(bool computed) {
    motor_.reduction = motor_record_.torque_reduction;
    if (const Status status = find_motor_curve(); status != 0) return status;
    constexpr Real usual_start = -10;
    const Real condensing = stage_.condensing_temperature;
    temperature_ = !computed                      ? stage_.equalization_temperature
                   : usual_start - condensing < 5 ? condensing - 10
                                                  : usual_start;
    Curve load;
    if (const Status status = find_load(load); status != 0) {
      // The messages tell the two causes apart, the returned status doesn't.
      Messages{slot_}.raise(status == torque_status::no_refrigerant ? message::stage::no_torque_for_refrigerant
                                                                    : message::stage::no_compressor_torque);
      return start_status::no_compressor_torque;
    }
    RunUp run = motor_.run(load);
    bool converged = false;
    if (computed) {
      // The start gets harder with the pressure that stands in the compressor: look for the highest that it allows.
      const Real first_margin = Real(run.least_margin), step = run.starts ? 10.0f : -10.0f;
      base::Bisection bracket;
      for (int pass = 0; pass < 50; ++pass) {
        converged = base::march_then_bisect_in_bracket(bracket, temperature_, step, Real(run.least_margin),
                                                       first_margin, 0.5f) != 0;
        if (converged) break;
        if (find_load(load) != 0) {
          // `run` still holds the result of the temperature before, which decides whether the
          // search failed or merely ran out of data.
          if (!run.starts) return refuse();
          break;  // it still starts where the refrigerant has no saturation pressure any more
        }
        run = motor_.run(load);
      }
    }
    // After convergence the margin is close to zero and may be slightly negative, so `starts` is
    // asked just without it. A given temperature gets its verdict here.
    if (!converged && !run.starts) return refuse();
    if (computed && !converged) {
      // Reached when the set still starts but no limit was found, either because the data ended or
      // after 50 passes.
      temperature_ = 99.9f;
      Messages{slot_}.raise(message::stage::equalisation_failed);
    }
    if (computed && temperature_ < 10) Messages{slot_}.raise(message::stage::low_equalisation, temperature_);
    const double inertia = motor_.inertia + stage_.moment_of_inertia;
    // Angular momentum over the mean surplus torque: 50 turns per second, 2 kg m² and 100 N m give
    // 314 * 2 / 100, about 6.3 s.
    motor_record_.run_up_time = inertia > 0 ? Real(stage_.shaft_speed * 2 * pi * inertia / run.mean_torque) : -1.0f;
    return 0;
  }

  const Int slot_;
  const Stage which_;
  records::StageRecord& stage_;
  records::StageMotorRecord& motor_record_;
  const records::CompressorDefinition& compressor_;
  Motor motor_;
  Real temperature_ = 0;  // of equalisation
};

}  // namespace

void check_starting_torque(Stage stage, Status& status) {
  status = StartingCheck(stage).run();
  // Set for every status, also when the check was skipped.
  records::unit_run_flags.motor_step_done = true;
}

Status find_compressor_torque(TorqueSpeeds mode, const records::CompressorDefinition& compressor, Int medium,
                              Real celsius, std::span<Real> speeds, std::span<Real> torques) {
  // Spans of different length are used up to the shorter one. An even grid needs two points, since
  // its spacing divides by count - 1.
  const std::size_t count = std::min(speeds.size(), torques.size());
  if (mode == TorqueSpeeds::given) {
    if (count < 1 || !(speeds[0] > 0 && speeds[0] <= 100)) return torque_status::wrong_speeds;
  } else if (count < 2) {
    return torque_status::wrong_speeds;
  }
  const auto [status, curve] = find_curve(compressor, medium, celsius);
  if (status != 0) return status;
  const double breakaway = curve.at(0);
  double highest = breakaway;  // the torque never falls again on the way up
  for (std::size_t i = 0; i < count; ++i) {
    if (mode != TorqueSpeeds::given) speeds[i] = Real(100.0 * double(i) / double(count - 1));
    // Given speeds should rise, because the highest torque so far is carried on to the next point.
    highest = std::max(highest, curve.at(speeds[i]));
    torques[i] = Real(speeds[i] < curve.threshold ? breakaway : highest);
  }
  return 0;
}

}  // namespace screw
