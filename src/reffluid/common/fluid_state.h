#pragma once
#include <array>
#include <string>

#include "base/types.h"

// The loaded fluid system: one per process, used from one thread. `load_fluid_system` fills it, every property routine
// reads it. Units everywhere in this folder: K, kPa, mol/L, J/mol, J/(mol K), g/mol, debye, µPa·s, W/(m K), N/m.

namespace reffluid {

constexpr int max_components = 5;

/// Mole fractions. Elements behind the last component don't count, and none does for a pure fluid.
using Composition = std::array<double, max_components>;

/// Three letters that name a model ("FEQ", "VS1"). "DFL" takes what the fluid file marks as its default, "NUL" is none.
using ModelCode = Text<3>;
using CasNumber = Text<12>;

/// `code` is exactly these three letters. Cheap enough for the innermost calls.
inline bool is(const ModelCode& code, const char (&letters)[4]) {
  return code.bytes[0] == letters[0] && code.bytes[1] == letters[1] && code.bytes[2] == letters[2];
}

/// What a routine reports: 0 success, positive an error, negative a warning that comes with a result.
/// The text is what outside hosts get: the message, cut where it has no room, one NUL character, and blanks.
struct ErrorReport {
  Int number = 0;
  Text<255> text;

  ErrorReport() { clear(); }
  void clear() { set(0, ""); }
  void set(Int new_number, std::string_view message) {
    message = message.substr(0, sizeof text.bytes - 1);
    number = new_number;
    text.assign(message);
    text.bytes[message.size()] = '\0';
  }
  /// The message alone.
  std::string_view message() const {
    const std::string_view all = text.padded();
    return all.substr(0, all.find('\0'));
  }
};

/// Results that could not be computed are one of the values -9999910.0 to -9999990.0; each routine names its own.
constexpr double not_calculated = -9999990.0;

/// One value for each slot: 1 to 5 are the components, 0 is the reference fluid of the transport properties, -k the
/// reference fluid of component k when its equation of state works by corresponding states.
template <class T>
struct Slots {
  std::array<T, 2 * max_components + 1> values{};
  T& operator[](int slot) { return values[std::size_t(slot + max_components)]; }
  const T& operator[](int slot) const { return values[std::size_t(slot + max_components)]; }
  static constexpr bool valid(int slot) { return slot >= -max_components && slot <= max_components; }
  auto begin() { return values.begin(); }
  auto end() { return values.end(); }
};

/// Where a correlation holds.
struct Limits {
  double t_min = 0, t_max = 0, p_max = 0, d_max = 0;
};

/// The model chosen for each property of one slot.
struct SlotModels {
  ModelCode eos_model = "DFL", cp0_model = "DFL", eta_model = "DFL", tcx_model = "DFL", stn_model = "DFL";
  ModelCode ci_model = "NUL", eta_crit_model = "NUL", tcx_crit_model = "NUL";
};

/// Constants, limits and models of one slot.
struct Fluid : SlotModels {
  std::string fluid_file = "NUL";
  Text<12> short_name = "not_defined ";
  CasNumber cas_no = "not_defined ";
  Text<80> full_name, header_line4, header_line5;
  double file_version = 0;

  double molar_mass = 0, t_triple = 0, t_nbp = 0;
  double t_crit = 0, p_crit = 0, d_crit = 0, z_crit = 0;
  double acentric = 0, dipole = 0;

  Limits eos_limits, eta_limits, tcx_limits, stn_limits;  // of the surface tension only the temperatures count

  // Default reference state of the file, and its values when that is "OTH".
  ModelCode ref_state_default = "NUL";
  double oth_t0 = 0, oth_p0 = 0, oth_h0 = 0, oth_s0 = 0;
  // Reference point in use, and the offsets that caloric properties subtract.
  double t_ref = 0, d_ref = 0, h_ref = 0, s_ref = 0;
  ModelCode ref_code_used = "NUL";
};

/// Mixing models; for a pure fluid the model of component 1.
struct MixtureModels {
  ModelCode eos_mix_model = "DFL", eta_mix_model = "DFL", tcx_mix_model = "DFL", stn_mix_model = "DFL";
};

struct FluidState : MixtureModels {
  Int ncomp = 0;
  double gas_constant = 8.31451;
  Slots<Fluid> fluid;
  std::string mix_file;
  bool defaults_pending = true;  // no `choose_models` since the last `load_fluid_system`
  bool ref_valid = false;        // the reference state belongs to the loaded fluids
  bool mixing_changed = false;   // mixing parameters were set since the last `set_reference_state`
};
inline FluidState fluid_state;

}  // namespace reffluid
