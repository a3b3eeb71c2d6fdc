#include "exchanger/vessels/built_in_separator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "records/messages.h"
#include "refrig/mixtures/constants.h"

namespace exchanger {
namespace {

namespace message = records::message;

/// The separator's messages in the slot's table.
struct SeparatorMessages {
  records::Message too_small, odd_multiplier, outside_range, fast_entrance;
};
constexpr SeparatorMessages exchanger_messages{
    message::evaporator::separator_too_small, message::evaporator::separator_multiplier,
    message::evaporator::separator_outside_range, message::evaporator::separator_fast_entrance};
constexpr SeparatorMessages low_stage_messages{
    message::stage::liquid_separator_too_small, message::stage::liquid_separator_multiplier,
    message::stage::liquid_separator_outside_range, message::stage::liquid_separator_fast_entrance};

/// The vapour above the liquid in a lying shell.
struct VapourSpace {
  double level;  // m above the bottom
  double width;  // m of the surface
};

/// `multiplier` stands for a shell with so much more room than the given one.
VapourSpace vapour_space(double shell_diameter, double level, double multiplier) {
  const double radius = shell_diameter / 2;
  const auto angle_of = [=](double h) { return 2 * std::acos(std::clamp((h - radius) / radius, -1.0, 1.0)); };
  if (multiplier < 0.99 || multiplier > 1.01) {
    const double start = angle_of(level), wanted = (start - std::sin(start)) * multiplier;
    double angle = start;
    for (int pass = 0; pass < 100; ++pass) {
      const double next = std::min(std::sin(angle) + wanted, 2 * std::numbers::pi);
      const bool settled = std::abs(next - angle) <= 0.001 * start;
      angle = next;
      if (settled) break;
    }
    level = radius * (1 + std::cos(angle / 2));
  }
  return {level, level > radius ? shell_diameter : shell_diameter * std::sin(angle_of(level) / 2)};
}

/// A wire mesh above the liquid catches drops in large shells.
struct Mesh {
  double area = 0;       // m²
  double mass_flow = 0;  // kg/s that it can take
  double loss = 0;       // Pa
};
Mesh mesh_of(double shell_diameter, double length, double mass_flow, double liquid, double vapour) {
  constexpr double smallest_shell = 1.1;  // m
  if (shell_diameter <= smallest_shell) return {};
  Mesh mesh;
  mesh.area = 0.85 * shell_diameter * length;
  mesh.mass_flow = 0.08 * std::sqrt((liquid - vapour) / vapour) * mesh.area * vapour;
  mesh.loss = 73.54 * vapour * std::pow(mass_flow / (vapour * mesh.area), 1.52);
  return mesh;
}

/// Speed with which flash gas enters, m/s.
double entrance_speed(const SeparatorCheck& check, const records::CycleValues& saturated, double mass_flow, Real area) {
  if (check.mode == SeparatorMode::evaporator) return 1;
  return area > 0 ? mass_flow * saturated.evaporating_vapour_volume * saturated.flash_fraction / (0.001 * area) : 0;
}

VapourPath path_through(const Apparatus& apparatus, SeparatorMode mode) {
  const auto& d = apparatus.definition;
  const bool evaporator = mode == SeparatorMode::evaporator;
  const Real scale = evaporator ? 1 : 0.001f;
  return {evaporator ? VapourPath::Kind::rectangular : VapourPath::Kind::area,
          d.separator_dimension[0] * scale,
          d.separator_dimension[1] * scale,
          d.separator_count,
          apparatus.geometry.nozzle_area[3],
          d.length_limit};
}

}  // namespace

void QH1136(const SeparatorCheck& check, const records::CycleValues& saturated, Apparatus& apparatus,
            SeparatorResult& result, Status& status) {
  constexpr Int low_stage = records::message_slot::low_stage;
  const auto& d = apparatus.definition;
  const bool in_low_stage = check.message_slot == low_stage;
  const SeparatorMessages& number = in_low_stage ? low_stage_messages : exchanger_messages;
  const records::Messages messages{check.message_slot};
  messages.clear({number.too_small, number.odd_multiplier});
  messages.clear({number.outside_range, number.fast_entrance});
  result = {};
  status = 1;
  if (!(check.capacity > 0) || !(check.separation > 0) || d.separator_count < 1) return;
  const double shell = d.shell_diameter, length = apparatus.geometry.pass_length;
  const double difference = double(saturated.evaporating_vapour_enthalpy) - saturated.liquid_enthalpy;
  status = 2;
  if (!(shell > 0) || !(d.liquid_level > 0) || !(saturated.latent_heat > 0) || !(length > 0) || !(difference > 0) ||
      !(saturated.evaporating_liquid_volume > 0) || !(saturated.evaporating_vapour_volume > 0))
    return;

  const double liquid = 1.0 / saturated.evaporating_liquid_volume, vapour = 1.0 / saturated.evaporating_vapour_volume;
  double multiplier = check.units / std::max(1.0, std::round(double(check.units)));
  const bool odd = !(multiplier >= 0.8 && multiplier <= 1.2);
  messages.raise_if(odd, number.odd_multiplier);
  if (odd) multiplier = 1;
  const double mass_flow = check.capacity / difference;

  constexpr Real fastest_entrance = 2.5f;  // m/s
  const Real entrance = Real(entrance_speed(check, saturated, mass_flow, d.separator_inlet_area));
  if (entrance > fastest_entrance) {
    messages.raise(number.fast_entrance, entrance);
    messages.raise(number.fast_entrance, fastest_entrance);
  }

  const double tension =
      refrig::surface_tension(check.refrigerant, check.saturation_temperature, saturated.evaporating_liquid_volume);
  double allowed = 1.77 * std::cbrt(double(check.separation)) *
                   std::pow(tension * gravity * (liquid - vapour) / (vapour * vapour), 0.25);
  const VapourSpace space = vapour_space(shell, d.liquid_level, multiplier);
  const double velocity = mass_flow / (vapour * space.width * length);
  const double enough_for_drops = 0.3 * allowed / velocity * mass_flow;
  const char mesh_mark = d.designation[9];
  const Mesh mesh = mesh_mark == '0' ? Mesh{} : mesh_of(shell, length, mass_flow, liquid, vapour);
  apparatus.geometry.mesh_area = Real(mesh.area);

  Status path_status;
  const Real path_loss =
      velocity_head_loss(path_through(apparatus, check.mode), Real(mass_flow / vapour), Real(vapour), path_status);
  if (path_status != 0) return;
  status = 0;
  result.temperature_loss = Real((path_loss + mesh.loss) * saturated.saturation_slope);
  result.height_margin = Real(space.level - d.minimum_level);
  result.vapour_velocity = Real(velocity);

  // Low liquid is torn along.
  allowed *= std::clamp(20 * space.level - 4, 0.0, 1.0);
  const bool with_margin = check.mode == SeparatorMode::vessel_with_margin || check.mode == SeparatorMode::choice;
  result.velocity_ratio = Real(allowed / velocity * (with_margin ? 1.04 * 1.15 : 1));
  const bool choice = check.mode == SeparatorMode::choice;
  if (result.velocity_ratio < (choice ? 0.96f : 1.0f)) {
    messages.raise_if(!choice, number.too_small);
    if (choice) status = 3;
    if (in_low_stage && (check.mode == SeparatorMode::vessel || check.mode == SeparatorMode::vessel_with_margin))
      status = 4;
  }
  const bool has_mesh = mesh_mark != '0' && mesh_mark != ' ';
  messages.raise_if(has_mesh && ((mesh.area > 0 && mesh.mass_flow < enough_for_drops) ||
                                 (mesh.mass_flow < mass_flow && mass_flow < enough_for_drops)),
                    number.outside_range);
}

Real QH1430(const VapourPath& path, Real volume_flow, Real density, Status& status) {
  const bool rectangular = path.kind == VapourPath::Kind::rectangular;
  status = 1;
  if (!(path.first > 0)) return 0;
  status = 2;
  if (rectangular && 2 * path.first > path.limit) return 0;
  const Real inputs[] = {path.second, Real(path.outlets), path.outlet_area, path.limit, volume_flow, density};
  for (const Real input : inputs) {
    ++status;
    if (!(input > 0)) return 0;
  }
  status = 0;
  const double inside = volume_flow / (rectangular ? double(path.first) * path.second : path.first);
  const double outlet = volume_flow / (double(path.outlet_area) * path.outlets);
  return Real(density / 2 * (inside * inside + outlet * outlet));
}

}  // namespace exchanger
