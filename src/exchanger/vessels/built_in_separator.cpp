/*
 * Checks whether the vapour above the liquid in a lying shell is slow enough for drops of a given
 * size to fall out, and what pressure it loses on its way out. rate_built_in_separator builds one
 * SeparatorRating for the call and runs it. The run clears old messages, tests the data, finds
 * flow and speeds and then judges them; find_flow comes first because the later steps read what it
 * stores. The answer leaves as the result, the status, the slot's messages and the mesh area
 * written into the apparatus.
 */
#include "exchanger/vessels/built_in_separator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "records/component_definitions.h"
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
  // Central angle of the vapour's part of the circle: 0 for a full shell, pi at half height, 2 pi
  // for an empty one. The clamp keeps a level above the shell from turning acos into NaN.
  const auto angle_of = [=](double h) { return 2 * std::acos(std::clamp((h - radius) / radius, -1.0, 1.0)); };
  if (multiplier < 0.99 || multiplier > 1.01) {
    // The vapour's cross-section grows with angle - sin(angle). The loop looks for the angle at
    // which this is `multiplier` times the start value, by putting sin(angle) + wanted in again. A
    // bigger angle means a lower level in the same diameter.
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
  // In a shell of 1.2 m by 4 m the mesh has 4.08 m². With 640 and 4 kg/m³ the root is 12.6, so the
  // vapour may pass at about 1.01 m/s, which is 16.5 kg/s.
  mesh.mass_flow = 0.08 * std::sqrt((liquid - vapour) / vapour) * mesh.area * vapour;
  mesh.loss = 73.54 * vapour * std::pow(mass_flow / (vapour * mesh.area), 1.52);
  return mesh;
}

/// Speed with which flash gas enters, m/s.
double entrance_speed(const SeparatorCheck& check, const records::CycleValues& saturated, double mass_flow, Real area) {
  // A fixed 1 m/s stays below the limit in check_entrance, so this mode never gets the warning.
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
          apparatus.geometry.nozzle_area[nozzle_area_of::shell_outlet],
          d.length_limit};
}

bool has_data(const Apparatus& apparatus, const records::CycleValues& saturated) {
  const auto& d = apparatus.definition;
  return d.shell_diameter > 0 && d.liquid_level > 0 && apparatus.geometry.pass_length > 0 &&
         saturated.latent_heat > 0 && double(saturated.evaporating_vapour_enthalpy) - saturated.liquid_enthalpy > 0 &&
         saturated.evaporating_liquid_volume > 0 && saturated.evaporating_vapour_volume > 0;
}

/// One check of a separator.
class SeparatorRating {
 public:
  SeparatorRating(const SeparatorCheck& check, const records::CycleValues& saturated, Apparatus& apparatus)
      : check_(check), saturated_(saturated), apparatus_(apparatus), definition_(apparatus.definition) {}

  Status run(SeparatorResult& result) {
    // Cleared before any return, so that a shell without a separator keeps no warning of an
    // earlier check.
    messages_.clear({says_.too_small, says_.odd_multiplier, says_.outside_range, says_.fast_entrance});
    result = {};
    if (!(check_.capacity > 0) || !(check_.separation > 0) || definition_.separator_count < 1)
      return separator_status::nothing_to_check;
    // find_flow divides by the enthalpy difference, the volumes and the pass length, so it must
    // not run before this test.
    if (!has_data(apparatus_, saturated_)) return separator_status::data_missing;

    find_flow();
    check_entrance();
    const Mesh mesh = find_mesh();
    Status path_status = 0;
    const Real path_loss = velocity_head_loss(path_through(apparatus_, check_.mode), Real(mass_flow_ / vapour_),
                                              Real(vapour_), path_status);
    if (path_status != 0) return separator_status::data_missing;

    result.temperature_loss = Real((path_loss + mesh.loss) * saturated_.saturation_slope);
    result.height_margin = Real(space_.level - definition_.minimum_level);
    result.vapour_velocity = Real(velocity_);
    result.velocity_ratio = velocity_ratio();
    check_range(mesh);
    return judge(result.velocity_ratio);
  }

 private:
  bool in_low_stage() const { return check_.message_slot == records::message_slot::low_stage; }
  records::ExchangerEntry marks() const { return records::class_marks(definition_.designation); }

  /// The fraction of the number of units stands for a bigger or smaller shell.
  double find_multiplier() const {
    // 2.3 units give 2.3 / 2 = 1.15, a shell with 15 % more room. 0.7 units give 0.7, which is
    // outside 0.8 to 1.2: the message is set and the check goes on with 1.
    const double multiplier = check_.units / std::max(1.0, std::round(double(check_.units)));
    const bool odd = !(multiplier >= 0.8 && multiplier <= 1.2);
    messages_.raise_if(odd, says_.odd_multiplier);
    return odd ? 1 : multiplier;
  }

  void find_flow() {
    liquid_ = 1.0 / saturated_.evaporating_liquid_volume;
    vapour_ = 1.0 / saturated_.evaporating_vapour_volume;
    mass_flow_ = check_.capacity / (double(saturated_.evaporating_vapour_enthalpy) - saturated_.liquid_enthalpy);
    space_ = vapour_space(definition_.shell_diameter, definition_.liquid_level, find_multiplier());
    velocity_ = mass_flow_ / (vapour_ * space_.width * apparatus_.geometry.pass_length);
    const double tension = refrig::surface_tension(check_.refrigerant, check_.saturation_temperature,
                                                   saturated_.evaporating_liquid_volume);
    // The allowed speed grows with the cube root of the drop size: 0.001 m gives a factor of 1.77
    // * 0.1 = 0.177, 0.008 m twice that.
    allowed_ = 1.77 * std::cbrt(double(check_.separation)) *
               std::pow(tension * gravity * (liquid_ - vapour_) / (vapour_ * vapour_), 0.25);
  }

  void check_entrance() const {
    constexpr Real fastest = 2.5f;  // m/s
    const Real entrance = Real(entrance_speed(check_, saturated_, mass_flow_, definition_.separator_inlet_area));
    if (entrance > fastest) messages_.raise(says_.fast_entrance, {entrance, fastest});
  }

  Mesh find_mesh() const {
    auto& geometry = apparatus_.geometry;
    const Mesh mesh = marks().lacks_mesh()
                          ? Mesh{}
                          : mesh_of(definition_.shell_diameter, geometry.pass_length, mass_flow_, liquid_, vapour_);
    geometry.mesh_area = Real(mesh.area);
    return mesh;
  }

  Real velocity_ratio() const {
    // Low liquid is torn along.
    const double allowed = allowed_ * std::clamp(20 * space_.level - 4, 0.0, 1.0);
    // The clamp above allows no speed up to a level of 0.2 m and the full one from 0.25 m; at 0.22
    // m it leaves 0.4 of it. The level is the one after the multiplier.
    const bool with_margin = check_.mode == SeparatorMode::vessel_with_margin || check_.mode == SeparatorMode::choice;
    return Real(allowed / velocity_ * (with_margin ? 1.04 * 1.15 : 1));
  }

  void check_range(const Mesh& mesh) const {
    // The flow at which the vapour would have 0.3 of the allowed speed. At 2 kg/s with 0.6 m/s
    // allowed and 0.15 m/s found it is 2.4 kg/s, so a mesh for 2.2 kg/s is outside and one for 2.5
    // kg/s is not.
    const double enough_for_drops = 0.3 * allowed_ / velocity_ * mass_flow_;
    const bool has_mesh = marks().has_mesh();
    // The second condition counts only without a mesh, whose flow is then 0; with one, it can't
    // hold unless the first does.
    const bool outside = (mesh.area > 0 && mesh.mass_flow < enough_for_drops) ||
                         (mesh.mass_flow < mass_flow_ && mass_flow_ < enough_for_drops);
    messages_.raise_if(has_mesh && outside, says_.outside_range);
  }

  Status judge(Real ratio) const {
    // The ratio already holds the factor 1.04 * 1.15 = 1.196 here, so 0.96 accepts a plain ratio
    // from about 0.80.
    if (check_.mode == SeparatorMode::choice) return ratio < 0.96f ? separator_status::too_small_to_choose : 0;
    if (!(ratio < 1)) return 0;
    messages_.raise(says_.too_small);
    const bool vessel = check_.mode == SeparatorMode::vessel || check_.mode == SeparatorMode::vessel_with_margin;
    // Status 0 can thus go with a separator that is too small; the message tells it then.
    return in_low_stage() && vessel ? separator_status::too_small_for_stage : 0;
  }

  // Members are initialised in this order, so `check_` must stay ahead of `messages_` and `says_`,
  // which read it.
  const SeparatorCheck& check_;
  const records::CycleValues& saturated_;
  Apparatus& apparatus_;
  const records::ExchangerDefinitionRecord& definition_;
  const records::Messages messages_{check_.message_slot};
  const SeparatorMessages& says_ = in_low_stage() ? low_stage_messages : exchanger_messages;
  double liquid_ = 0, vapour_ = 0;  // kg/m³
  double mass_flow_ = 0;            // kg/s
  VapourSpace space_{};
  double velocity_ = 0, allowed_ = 0;  // m/s of the vapour above the liquid; at which the drops still fall out
};

}  // namespace

void rate_built_in_separator(const SeparatorCheck& check, const records::CycleValues& saturated, Apparatus& apparatus,
                             SeparatorResult& result, Status& status) {
  status = SeparatorRating(check, saturated, apparatus).run(result);
}

Real velocity_head_loss(const VapourPath& path, Real volume_flow, Real density, Status& status) {
  const bool rectangular = path.kind == VapourPath::Kind::rectangular;
  status = 1;
  if (!(path.first > 0)) return 0;
  status = 2;
  if (rectangular && 2 * path.first > path.limit) return 0;
  // The order sets the status, counted up from 2: a missing second side gives 3, a missing density
  // 8. All six must be positive for both kinds of path.
  const Real inputs[] = {path.second, Real(path.outlets), path.outlet_area, path.limit, volume_flow, density};
  for (const Real input : inputs) {
    ++status;
    if (!(input > 0)) return 0;
  }
  status = 0;
  const double inside = volume_flow / (rectangular ? double(path.first) * path.second : path.first);
  const double outlet = volume_flow / (double(path.outlet_area) * path.outlets);
  // At 4 kg/m³ with 10 m/s inside and 5 m/s in the outlets the loss is 2 * (100 + 25) = 250 Pa.
  return Real(density / 2 * (inside * inside + outlet * outlet));
}

}  // namespace exchanger
