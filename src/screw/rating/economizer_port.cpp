#include "screw/rating/economizer_port.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>
#include <utility>

#include "base/temperature.h"
#include "base/text.h"
#include "models/stage_states.h"
#include "records/messages.h"
#include "records/slot_scope.h"
#include "records/stage_data.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/liquid_temperature.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"
#include "screw/rating/injection_port.h"

namespace screw {
namespace {

namespace economizer = records::economizer;
using base::zero_celsius;
namespace message = records::message;
using records::stage_messages;

constexpr double compression_share = 0.7;  // of the shaft power; the rest is friction and does not grow with the work

using models::StageError;

/// Flow area of the port in m².
struct PortArea {
  std::string_view size;
  double area;
};
constexpr PortArea port_areas[] = {
    {"17", 0.00030654},   {"19", 0.00036666},   {"24", 0.00044919},   {"26", 0.00063756},   {"93", 0.00517158},
    {"81", 0.000689},     {"83", 0.000809},     {"85", 0.001175},     {"87", 0.001485},     {"89", 0.0021074},
    {"128", 0.000490873}, {"163", 0.000962112}, {"202", 0.0007878},   {"250", 0.000942477}, {"25E", 0.00125663},
    {"330", 0.00149016},  {"110", 0.000272623}, {"11L", 0.000446697}, {"109", 0.000400003}, {"133", 0.000609},
    {"159", 0.000882},
};
constexpr double heavy_gas_area_202 = 0.00282743;  // for isentropic exponents up to 1.2

std::optional<double> port_area(const EconomizerRating& rating, double exponent) {
  const bool has_port =
      rating.family_code == "LK" || rating.family_code == "LM" || rating.family_code.characters(1, 2) == "NR";
  std::string_view size = rating.model_number;
  if (size == "202" && exponent <= 1.2) return heavy_gas_area_202;
  if (size == "250" && base::upper_case(rating.length_letter.view()) == "E") size = "25E";
  const auto row = std::ranges::find(port_areas, size, &PortArea::size);
  return has_port && row != std::end(port_areas) ? std::optional(row->area) : std::nullopt;
}

/// One load of the compressor: what it takes in from the suction side, and what the port adds to it. `filling` in %.
class PortFlow {
 public:
  PortFlow(const EconomizerRating& rating, Real filling, Real mass_flow, Real shaft_power, Real side_load)
      : in_(rating),
        full_flow_(mass_flow * 100.0 / std::max(filling, 0.01f)),
        mass_flow_(mass_flow),
        shaft_power_(shaft_power),
        wanted_(side_load),
        has_side_load_(side_load > 0.1f),
        open_(filling >= 0.999f) {}

  /// QH1175. False on failure, with its errors.
  bool find();
  double side_load_saturation() const { return side_load_saturation_; }
  /// Of the liquid behind the economizer, and in its vessel. False on failure.
  bool find_temperatures(double& leaving, double& vessel_pressure) const;

  // The answer, in the units of `EconomizerRating`.
  double flash_flow = 0, side_load_flow = 0, power = 0;
  double vapour_enthalpy = 0, liquid_enthalpy = 0;
  double side_load = 0, side_load_cop = 0;

 private:
  bool find_closed_lobe();
  bool refuse_gas() const;
  bool leave_port_shut();
  bool find_port_pressure();
  bool find_missing_pressure(double& missing);
  bool find_economizer();
  bool find_lobe_pressure();
  bool find_largest_flow();
  bool share_port();
  void find_power();

  /// A failed property is reported with the temperature at the port.
  bool good(Status status) const {
    return status == 0 || models::raise_error(StageError::refrigerant_failed, {Real(port_saturation_)});
  }
  bool saturation_pressure(double celsius, double& pressure) const {
    Status status = 0, member_status = 0;
    pressure = refrig::saturation_pressure(in_.medium, Real(celsius), status, member_status);
    return good(status);
  }
  bool saturation_temperature(double pressure, double& celsius) const {
    Status status = 0, member_status = 0;
    celsius = refrig::saturation_temperature(in_.medium, Real(pressure), status, member_status);
    return good(status);
  }
  bool gas_volume(double pressure, double celsius, double& volume) const {
    Status status = 0, member_status = 0;
    volume = refrig::vapour_volume(in_.medium, Real(pressure), Real(celsius), status, member_status);
    return good(status);
  }
  bool liquid_enthalpy_at(double celsius, double& enthalpy) const {
    Status status = 0, member_status = 0;
    enthalpy = refrig::liquid_enthalpy(in_.medium, Real(celsius), status, member_status);
    return good(status);
  }
  bool liquid_temperature(double enthalpy, double& celsius) const {
    Status status = 0;
    celsius = refrig::liquid_temperature_from_enthalpy(in_.medium, Real(enthalpy), status);
    return good(status);
  }

  const EconomizerRating& in_;
  const double full_flow_, mass_flow_;  // kg/s
  const double shaft_power_, wanted_;   // kW, without the port gas; of the side load
  const bool has_side_load_, open_;     // at no load the rotors never close the port off

  double exponent_ = 0;
  double suction_line_[2] = {};                      // 1/K at saturation, at the suction pressure and at twice that
  double volume_ratio_ = 1;                          // at which the rotors pass the port
  double area_ = 0;                                  // m²
  double closed_lobe_ = 0, lobe_ = 0;                // Pa in the lobe, without and with the port gas
  double port_ = 0, port_saturation_ = 0;            // Pa, °C
  double side_load_saturation_ = 0;                  // °C
  double gas_volume_ = 0;                            // m³/kg
  double wanted_flash_ = 0;                          // kg/s that cools the liquid down to the economizer's temperature
  double largest_flow_ = 0, largest_side_load_ = 0;  // that the port lets pass
  double side_share_ = 0;                            // of the port, for the side load
  double port_flow_ = 0;                             // kg/s
};

bool PortFlow::find() {
  if (!find_closed_lobe() || !find_port_pressure()) return false;
  if (!(flash_flow > 0)) liquid_enthalpy = in_.liquid_enthalpy;
  find_power();
  return true;
}

bool PortFlow::find_closed_lobe() {
  Status status = 0;
  if (open_) {
    volume_ratio_ = find_port_volume_ratio(CasingPort::economizer, in_.family_code, in_.model_number, in_.length_letter,
                                           'H', in_.medium, status);
  }
  if (status != 0) return models::raise_error(StageError::compressor_unknown);
  Real exponent = 0;
  refrig::find_isentropic_exponent(in_.medium, in_.suction_pressure, in_.suction_temperature, exponent, status);
  if (status != 0) return models::raise_error(StageError::refrigerant_failed, {in_.suction_temperature});
  exponent_ = exponent;
  for (int i : {0, 1}) {
    double celsius = 0;
    if (!saturation_temperature((i + 1) * in_.suction_pressure, celsius)) return false;
    suction_line_[i] = 1 / (celsius + zero_celsius);
  }
  closed_lobe_ = in_.suction_pressure * std::pow(volume_ratio_, exponent_);
  const auto area = port_area(in_, exponent_);
  if (!area) return models::raise_error(StageError::port_loss_failed);
  area_ = *area;
  return true;
}

/// Pa that `flow` kg/s of a gas of `volume` m³/kg lose in a port of `area` m².
double port_pressure_loss(double flow, double volume, double area) {
  const double velocity = flow * volume / area;
  return 2.2 * velocity * velocity / (2 * volume);
}
constexpr auto QH1181 = port_pressure_loss;

/// The port can't take what comes. Always false.
bool PortFlow::refuse_gas() const {
  return models::raise_error(has_side_load_ ? StageError::too_much_gas : StageError::economizer_failed);
}

/// Where the rotors pass the port late, a small lift leaves no pressure that would drive gas into the lobe.
bool PortFlow::leave_port_shut() {
  if (has_side_load_) return refuse_gas();
  port_ = lobe_ = closed_lobe_;
  return saturation_temperature(in_.discharge_pressure, port_saturation_);
}

/// Port pressure = pressure in the lobe + what the gas loses on its way there. A higher pressure lets more gas pass,
/// but makes the economizer evaporate less, so the one that fits is kept between two others.
bool PortFlow::find_port_pressure() {
  constexpr int most_secants = 20, most_passes = 60;
  constexpr double tolerance = 10;  // Pa
  // A low stage is refused instead: that keeps the intermediate pressure where its economizer gains.
  if (closed_lobe_ >= in_.discharge_pressure && !in_.below_high_stage) return leave_port_shut();
  double low = closed_lobe_, high = in_.discharge_pressure;
  double last = 0, last_missing = 0;
  port_ = std::min(closed_lobe_ + 5000, high);
  for (int pass = 1; pass <= most_passes; ++pass) {
    double missing = 0;
    if (!find_missing_pressure(missing)) return false;
    if (std::fabs(missing) < tolerance) return true;
    (missing > 0 ? low : high) = port_;
    if (low + 1 >= in_.discharge_pressure) return refuse_gas();
    const double slope = pass == 1 ? -1 : (missing - last_missing) / (port_ - last);
    last = port_;
    last_missing = missing;
    port_ -= missing / slope;
    if (!(port_ > low && port_ < high) || pass > most_secants) port_ = (low + high) / 2;
  }
  return models::raise_error(StageError::no_convergence);
}

/// Pa by which lobe and loss exceed `port_`, with the gas that comes in at that pressure.
bool PortFlow::find_missing_pressure(double& missing) {
  if (!find_economizer()) return models::raise_error(StageError::port_flow_failed);
  side_load_saturation_ = port_saturation_ + in_.side_load_line_loss;
  if (!find_largest_flow()) return models::raise_error(StageError::largest_flow_failed);
  if (!share_port()) return models::raise_error(StageError::port_loss_failed);
  if (!find_lobe_pressure()) return models::raise_error(StageError::lobe_pressure_failed);
  missing = lobe_ + port_pressure_loss(port_flow_, gas_volume_, area_) - port_;
  return true;
}

/// QH1179: what the economizer evaporates at the pressure of the port.
bool PortFlow::find_economizer() {
  if (!saturation_temperature(port_, port_saturation_)) return false;
  const double vessel = port_saturation_ + in_.port_loss;
  double pressure = 0;
  if (!saturation_pressure(vessel, pressure) || !gas_volume(pressure, vessel + 1, gas_volume_)) return false;
  Real volume = Real(gas_volume_);
  Status status = 0, member_status = 0;
  vapour_enthalpy =
      refrig::vapour_enthalpy_at_volume(in_.medium, Real(pressure), volume, Real(vessel + 1), status, member_status);
  if (!good(status) || !liquid_enthalpy_at(vessel + in_.approach, liquid_enthalpy)) return false;
  const double evaporation = vapour_enthalpy - in_.liquid_enthalpy;
  if (!(evaporation > 0)) return models::raise_error(StageError::liquid_too_warm);
  wanted_flash_ = std::max(in_.liquid_enthalpy - liquid_enthalpy, 0.01) / evaporation * mass_flow_;
  return true;
}

/// QH1180: the port gas mixes with what the lobe holds and raises its pressure.
bool PortFlow::find_lobe_pressure() {
  const double suction = in_.suction_temperature + zero_celsius, target = closed_lobe_ / in_.suction_pressure;
  const double e = (exponent_ - 1) / exponent_;
  const auto excess = [&](double x) {
    // Along the saturation line 1/T falls evenly with the logarithm of the pressure.
    const double saturation = 1 / (suction_line_[0] + std::log2(x) * (suction_line_[1] - suction_line_[0]));
    const double mixed = suction * std::pow(x, e) + port_flow_ / full_flow_ * saturation;
    return std::pow(x * suction / mixed, exponent_) - target;
  };
  double last = 1, x = 2, f_last = excess(last);
  for (int step = 0; step < 10; ++step) {
    const double f = excess(x);
    if (std::fabs(f - f_last) < 1e-10) return false;
    const double next = x - f * (x - last) / (f - f_last);
    if (std::fabs(next - x) < 0.01) {
      lobe_ = std::max(next * in_.suction_pressure, closed_lobe_);
      return true;
    }
    last = std::exchange(x, next);
    f_last = f;
  }
  return false;
}

/// QH0035: the flow through the port into the lobe before any gas has come in, and the side load that it would carry.
bool PortFlow::find_largest_flow() {
  constexpr double contraction = 0.6;
  const double k = exponent_, ratio = closed_lobe_ / port_;
  if (!(k > 1 && port_ > 0 && ratio <= 1)) return refuse_gas();
  const double critical = std::pow(2 / (k + 1), k / (k - 1)), y = std::max(ratio, critical);
  const double flow_function = std::sqrt(2 * k / (k - 1) * (std::pow(y, 2 / k) - std::pow(y, (k + 1) / k)));
  double volume = 0;
  if (!gas_volume(port_, port_saturation_ + 1, volume)) return false;
  largest_flow_ = std::max(contraction * flow_function * area_ * std::sqrt(port_ / volume), 1e-6);
  if (!has_side_load_) {
    gas_volume_ = volume;
    return true;
  }

  double pressure = 0, liquid = 0;
  if (!saturation_pressure(side_load_saturation_, pressure)) return false;
  Status status = 0;
  const double vapour = refrig::vapour_enthalpy(in_.medium, Real(pressure),
                                                Real(side_load_saturation_ + in_.side_load_superheat), status);
  if (!good(status) || !liquid_enthalpy_at(in_.side_load_liquid_temperature, liquid)) return false;
  largest_side_load_ = std::max((vapour - liquid) * largest_flow_, 1e-6);
  return true;
}

/// The side load comes first; the economizer gets what it leaves of the port, and cools the liquid as far as that goes.
bool PortFlow::share_port() {
  side_share_ = has_side_load_ ? std::min(wanted_ / largest_side_load_, 1.0) : 0;
  flash_flow = in_.mode == economizer::none ? 0 : std::min((1 - side_share_) * largest_flow_, wanted_flash_);
  port_flow_ = side_share_ * largest_flow_ + flash_flow;
  if (flash_flow >= wanted_flash_) return true;
  liquid_enthalpy = in_.liquid_enthalpy - (in_.liquid_enthalpy - liquid_enthalpy) * flash_flow / wanted_flash_;
  if (has_side_load_) return true;
  double liquid = 0;
  if (!liquid_temperature(liquid_enthalpy, liquid)) return false;
  port_saturation_ = liquid - in_.port_loss - in_.approach;
  return gas_volume(port_, port_saturation_ + 1, gas_volume_);
}

/// The part of the shaft power that compresses gas follows the work on a lobe that is filled up on its way.
void PortFlow::find_power() {
  const double k = exponent_, e = (k - 1) / k, suction = in_.suction_pressure, discharge = in_.discharge_pressure;
  const double work = k / (k - 1) *
                          (suction * (std::pow(volume_ratio_, k - 1) - 1) +
                           lobe_ / volume_ratio_ * (std::pow(discharge / lobe_, e) - 1)) +
                      (lobe_ - closed_lobe_) / volume_ratio_;
  const double work_without_port = k / (k - 1) * suction * (std::pow(discharge / suction, e) - 1);
  power = shaft_power_ * (1 - compression_share + compression_share * work / work_without_port);

  side_load_flow = port_flow_ - flash_flow;
  side_load = side_share_ < 1 ? wanted_ : largest_side_load_;
  side_load_cop = has_side_load_ ? side_load / std::max(1.0, (power - shaft_power_) * side_load_flow / port_flow_) : 0;
  stage_messages.raise_if(side_share_ >= 1, message::stage::side_load_adjusted);
  const bool port_full =
      in_.mode != economizer::none && largest_flow_ > 0.01 && std::fabs(largest_flow_ - port_flow_) < 0.01;
  stage_messages.raise_if(port_full, message::stage::port_at_its_limit);
}

bool PortFlow::find_temperatures(double& leaving, double& vessel_pressure) const {
  const double vessel = port_saturation_ + in_.port_loss;
  if (!saturation_pressure(vessel, vessel_pressure)) return false;
  if (liquid_enthalpy >= in_.liquid_enthalpy) {
    leaving = in_.liquid_temperature;
    return true;
  }
  leaving = vessel + in_.approach;
  return flash_flow >= wanted_flash_ || liquid_temperature(liquid_enthalpy, leaving);
}

}  // namespace

Status rate_economizer(EconomizerRating& rating) {
  const records::SlotScope dew_side(records::medium_slots.current_slot, false);
  settle_approach(rating);
  PortFlow least(rating, rating.filling_min_load, rating.mass_flow_min_load, rating.shaft_power_min_load, 0);
  if (!least.find()) return models::raise_error(StageError::minimum_load_failed), 1;
  PortFlow now(rating, rating.filling, rating.mass_flow, rating.shaft_power, rating.side_load);
  double leaving = 0, vessel_pressure = 0;
  if (!now.find() || !now.find_temperatures(leaving, vessel_pressure))
    return models::raise_error(StageError::load_failed), 1;

  const Real liquid = Real(std::min<double>(now.liquid_enthalpy, rating.liquid_enthalpy));
  rating.leaving_temperature = std::max(Real(leaving), rating.lowest_temperature);
  rating.temperature = std::max(Real(leaving) - rating.approach, rating.lowest_temperature);
  rating.pressure = Real(vessel_pressure);
  rating.vapour_enthalpy = Real(now.vapour_enthalpy);
  rating.port_flow = Real(now.flash_flow);
  rating.port_flow_min_load = Real(least.flash_flow);
  rating.shaft_power_with_port = Real(now.power);
  rating.shaft_power_with_port_min_load = Real(least.power);
  rating.side_load = Real(now.side_load);
  rating.side_load_flow = Real(now.side_load_flow);
  rating.side_load_saturation = Real(now.side_load_saturation());
  rating.side_load_cop = Real(now.side_load_cop);

  const Real effect = rating.evaporator_enthalpy - liquid;
  const Real effect_without_port = rating.evaporator_enthalpy - rating.liquid_enthalpy;
  rating.cooling_capacity = effect * rating.mass_flow;
  rating.cooling_capacity_min_load =
      Real(rating.evaporator_enthalpy - least.liquid_enthalpy) * rating.mass_flow_min_load;
  rating.economizer_capacity = (rating.liquid_enthalpy - liquid) * rating.mass_flow;
  rating.cop_gain = effect * rating.shaft_power / (effect_without_port * rating.shaft_power_with_port);
  stage_messages.raise_if(rating.mode >= economizer::open && rating.economizer_capacity < 1,
                          message::stage::no_economizer_gain);
  return 0;
}

}  // namespace screw
