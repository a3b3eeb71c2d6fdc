/*
 * Fills one slot of the global fluid_state from a fluid file, or from compiled-in data when the
 * file name begins with "BDATA" or "bdata". A file is walked once from top to bottom: the header,
 * then sections whose first line gives a flag and a key. The model code of a section is matched
 * against section_models, and the set-up function found there reads the coefficients. Sections
 * that name a reference fluid write its file and models into another slot, to be loaded after the
 * components. At the end, chosen codes whose section was not loaded become "NUL", reserved ones
 * excepted.
 */
#include "reffluid/setup/fluid_loading.h"

#include "reffluid/common/fluid_file.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/equations/benedict_webb_rubin_equation.h"
#include "reffluid/equations/corresponding_states_equation.h"
#include "reffluid/equations/helmholtz_equation.h"
#include "reffluid/equations/ideal_gas.h"
#include "reffluid/setup/fluid_setup.h"
#include "reffluid/transport/collision_integral.h"
#include "reffluid/transport/corresponding_states_transport.h"
#include "reffluid/transport/critical_enhancement.h"
#include "reffluid/transport/surface_tension.h"
#include "reffluid/transport/thermal_conductivity.h"
#include "reffluid/transport/viscosity.h"

namespace reffluid {
namespace {

/// One way to read a section: its key, its model code, and the code of the slot that must name the same model.
struct SectionModel {
  std::string_view key, model;
  SectionSetUp* set_up;
  // As a pointer to member it fits any slot: `fluid_.*section.chosen` is the code to compare with,
  // and also the one that drop_missing_models resets.
  ModelCode Fluid::*chosen;

  /// "CPP" stands for all codes of a heat capacity.
  bool reads(const ModelCode& code) const { return model == "CPP" ? names_heat_capacity(code) : code == model; }
};

// clang-format off
constexpr SectionModel section_models[] = {
    {"EOS", "FEQ", set_up_helmholtz_equation, &Fluid::eos_model},
    {"EOS", "BWR", set_up_bwr_equation, &Fluid::eos_model},
    {"AUX", "CPP", set_up_ideal_gas_cp, &Fluid::cp0_model},
    {"AUX", "PH0", set_up_ideal_gas_energy, &Fluid::cp0_model},
    {"AUX", "CI1", set_up_collision_integral_1, &Fluid::ci_model},
    {"AUX", "CI2", set_up_collision_integral_2, &Fluid::ci_model},
    {"AUX", "TK1", set_up_critical_enhancement_1, &Fluid::tcx_crit_model},
    {"AUX", "TK3", set_up_critical_enhancement_3, &Fluid::tcx_crit_model},
    {"AUX", "TK4", set_up_critical_enhancement_4, &Fluid::tcx_crit_model},
    {"AUX", "TK5", set_up_critical_enhancement_5, &Fluid::tcx_crit_model},
    {"AUX", "TK6", set_up_critical_enhancement_6, &Fluid::tcx_crit_model},
    {"ETA", "VS1", set_up_viscosity_1, &Fluid::eta_model},
    {"ETA", "VS2", set_up_viscosity_2, &Fluid::eta_model},
    {"ETA", "VS3", set_up_viscosity_3, &Fluid::eta_model},
    {"ETA", "VS4", set_up_viscosity_4, &Fluid::eta_model},
    {"ETA", "VS5", set_up_viscosity_5, &Fluid::eta_model},
    {"ETA", "VS6", set_up_viscosity_6, &Fluid::eta_model},
    {"TCX", "TC1", set_up_conductivity_1, &Fluid::tcx_model},
    {"TCX", "TC2", set_up_conductivity_2, &Fluid::tcx_model},
    {"TCX", "TC3", set_up_conductivity_3, &Fluid::tcx_model},
    {"TCX", "TC4", set_up_conductivity_4, &Fluid::tcx_model},
    {"TCX", "TC5", set_up_conductivity_5, &Fluid::tcx_model},
    {"TCX", "TC6", set_up_conductivity_6, &Fluid::tcx_model},
    {"STN", "ST1", set_up_surface_tension_1, &Fluid::stn_model},
};
// clang-format on

/// Loads one fluid file, or compiled-in data, into one slot.
class FluidLoader {
 public:
  FluidLoader(int slot, FluidFile& file, ErrorReport& report)
      : slot_(slot), fluid_(fluid_state.fluid[slot]), file_(file), report_(report) {}

  void load_file() {
    if (!read_header() || !read_sections()) {
      // The work goes on after this error: sections loaded before the damage stay, and the steps
      // below still settle the codes.
      announce(102, join({"[SETUP error 102] error in file or premature end of file for component #", whole(slot_, 3),
                          "."}));
    }
    if (slot_ >= 0) {
      // Only now is it certain that no ETA section was taken. If the slot asks for "VS1" and the
      // file has just a TRN section "ECS" without '#', eta_chosen_ is still false and the code
      // becomes "ECS". Without a TRN section it becomes "NUL".
      if (!eta_chosen_) fluid_.eta_model = eta_fallback_;
      if (!tcx_chosen_) fluid_.tcx_model = tcx_fallback_;
    }
    drop_missing_models();
  }

  /// Compiled-in data have an equation of state and its ideal-gas model, nothing else.
  void load_compiled() {
    // There is no section line to read, so the codes are put into model_ by hand. flag_ keeps its
    // ' ', and take_default therefore changes nothing.
    model_ = fluid_state.eos_mix_model;
    load_equation_of_state();
    model_ = fluid_.cp0_model;
    load_auxiliary();
    if (slot_ >= 0) announce_unknown_model();
    drop_missing_models();
  }

 private:
  /// A chosen model whose section is missing or damaged must not answer with the coefficients of an earlier fluid.
  void drop_missing_models() {
    for (const SectionModel& section : section_models) {
      ModelCode& chosen = fluid_.*section.chosen;
      // "NUL" stands for a fluid without critical enhancement. One that asks for a reserved model has to get its error.
      if (is(chosen, "TK4") || is(chosen, "TK5") || is(chosen, "TK6")) continue;
      // With "VS1" chosen and its set-up refused, loaded() is false for that row and the viscosity
      // code ends as "NUL".
      if (section.reads(chosen) && !loaded(section)) chosen = "NUL";
    }
    // "ECS" has no row in the table, because its set-up function also hands back a ReferenceFluid.
    // This flag does the work of loaded().
    if (is(fluid_.eos_model, "ECS") && !corresponding_states_loaded_) fluid_.eos_model = "NUL";
  }
  bool read_header() {
    fluid_.short_name = file_.read_text<12>();
    fluid_.cas_no = file_.read_text<12>();
    fluid_.full_name = file_.read_text<80>();
    fluid_.header_line4 = file_.read_text<80>();
    fluid_.header_line5 = file_.read_text<80>();
    // The order of this list is the order of the numbers in the file.
    for (double* constant : {&fluid_.molar_mass, &fluid_.t_triple, &fluid_.t_nbp, &fluid_.t_crit, &fluid_.p_crit,
                             &fluid_.d_crit, &fluid_.acentric, &fluid_.dipole}) {
      file_.read(*constant);
    }
    fluid_.ref_state_default = file_.read_text<3>();
    // These four numbers are expected only behind "OTH". Reading them for another code would
    // swallow the version and what follows it.
    if (is(fluid_.ref_state_default, "OTH")) file_.read(fluid_.oth_t0, fluid_.oth_p0, fluid_.oth_h0, fluid_.oth_s0);
    file_.read(fluid_.file_version);
    return !file_.failed();
  }

  /// False when the file ends before its end line.
  bool read_sections() {
    std::string_view line;
    while (file_.read_line(line)) {
      // "#EOS" gives the flag '#' and the key "EOS". The data lines of a section that was left out
      // pass through here too, and are skipped as long as their characters 2 to 4 spell no key.
      const Text<4> mark(line);
      flag_ = mark[0];
      const std::string_view key = mark.characters(2, 4);
      // The model code has to be read before the branches below, which compare model_ with the
      // code in the slot.
      if ((flag_ == '#' || flag_ == '@') && !read_model_line()) return false;
      if (key == "EOS" || key == "eos") {
        load_equation_of_state();
      } else if (key == "AUX") {
        load_auxiliary();
      } else if (key == "END") {
        return true;
      } else if (slot_ >= 0) {
        // Negative slots hold the reference fluids of an equation of state and take no transport
        // models.
        load_transport(key);
      }
    }
    return false;
  }

  /// The model code, and the comments behind it with the line that ends them.
  bool read_model_line() {
    model_ = file_.read_text<3>();
    std::string_view line;
    // The condition does the reading, so the first line without '?' is consumed as well and a
    // set-up function starts on the line behind it.
    for (int lines = 0; lines < 1000 && file_.read_line(line) && line.starts_with('?'); ++lines) {
    }
    return !file_.failed();
  }

  void load_transport(std::string_view key) {
    if (key == "TRN" || key == "trn") {
      load_corresponding_states();
    } else if (key == "ETA" || key == "eta") {
      // The default has to be settled first: load_correlation skips a section whose code differs
      // from the slot's, and "DFL" would match none.
      take_default(fluid_state.eta_mix_model, fluid_.eta_model);
      load_correlation("ETA", &eta_chosen_);
    } else if (key == "TCX" || key == "tcx") {
      take_default(fluid_state.tcx_mix_model, fluid_.tcx_model);
      load_correlation("TCX", &tcx_chosen_);
    } else if (key == "STN" || key == "stn") {
      take_default(fluid_state.stn_mix_model, fluid_.stn_model);
      load_correlation("STN", nullptr);
    }
  }

  void load_equation_of_state() {
    take_default(fluid_state.eos_mix_model, fluid_.eos_model);
    if (model_.characters(1, 2) == "EC") {
      if (model_ != fluid_.eos_model) return;
      if (slot_ < 1) return announce_unknown_model();  // a reference fluid has an equation of its own
      ReferenceFluid reference;
      // A report of its own, so that the number tested below tells of this set-up alone and not of
      // something announced earlier.
      ErrorReport set_up;
      set_up_ecs_equation(file_, slot_, fluid_.cas_no, reference, set_up);
      if (set_up.number != 0) return announce_failed_model("ECS", set_up);
      // Component 2 puts its reference fluid into slot -2. load_fluids visits the slots up to 0
      // after the components and loads it from there.
      Fluid& registered = fluid_state.fluid[-slot_];
      registered.fluid_file = reference_fluid_file(fluid_.fluid_file, reference.fluid_file);
      registered.eos_model = reference.eos_model;
      corresponding_states_loaded_ = true;
      return;
    }
    load_correlation("EOS", nullptr);
  }

  void load_auxiliary() {
    const SectionModel* section = find_model("AUX");
    if (section && fluid_.*section->chosen == model_) return set_up(*section);
    // Reference fluids of an equation of state load nothing but the ideal-gas model that belongs to it.
    if (slot_ < 0) announce_failed_model(fluid_.cp0_model, ErrorReport());
  }

  void load_corresponding_states() {
    if (flag_ == '#') {
      take_default(fluid_state.eta_mix_model, fluid_.eta_model);
      take_default(fluid_state.tcx_mix_model, fluid_.tcx_model);
      // Both count as chosen even where the slot keeps a correlation of its own, so load_file
      // won't replace their codes by the fallbacks.
      eta_chosen_ = tcx_chosen_ = true;
    } else {
      if (!eta_chosen_) eta_fallback_ = model_;
      if (!tcx_chosen_) tcx_fallback_ = model_;
    }
    if (!is(model_, "ECS")) return announce_unknown_model();
    if (is(fluid_state.eta_mix_model, "NUL") && is(fluid_state.tcx_mix_model, "NUL")) return;
    ReferenceFluid reference;
    ErrorReport set_up;
    // This runs for a mere fallback too, since an ETA or TCX section may still follow and the
    // coefficients can't be read later.
    set_up_ecs_transport(file_, slot_, fluid_.cas_no, reference, set_up);
    if (set_up.number != 0) {
      // The fallbacks go as well, or load_file would put "ECS" back into the slot after the
      // failure.
      eta_fallback_ = tcx_fallback_ = "NUL";
      for (ModelCode* model : {&fluid_.eta_model, &fluid_.tcx_model}) {
        if (is(*model, "ECS")) *model = "NUL";
      }
      return announce_failed_model("ECS", set_up);
    }
    if (slot_ < 1) return;
    // Slot 0 is shared by all components, unlike -slot_ for the equation of state, so the last
    // component to get here decides which fluid stands in it.
    Fluid& registered = fluid_state.fluid[0];
    registered.fluid_file = reference_fluid_file(fluid_.fluid_file, reference.fluid_file);
    registered.eos_model = reference.eos_model;
    registered.eta_model = reference.eta_model;
    registered.tcx_model = reference.tcx_model;
  }

  /// Sections whose model code either is the chosen one, is another known one (left out), or is unknown.
  void load_correlation(std::string_view key, bool* chosen) {
    const SectionModel* section = find_model(key);
    if (!section) return announce_unknown_model();
    if (fluid_.*section->chosen != model_) return;
    // Set before the set-up runs: if that fails, the code ends as "NUL" and not as the fallback.
    if (chosen) *chosen = true;
    set_up(*section);
  }

  const SectionModel* find_model(std::string_view key) const {
    for (const SectionModel& section : section_models) {
      if (section.key == key && section.reads(model_)) return &section;
    }
    return nullptr;
  }

  void set_up(const SectionModel& section) {
    ErrorReport result;
    section.set_up(file_, slot_, fluid_.cas_no, result);
    if (result.number != 0) return announce_failed_model(model_, result);
    loaded(section) = true;
  }
  // The index is the distance from the start of the table, so `section` must be a reference to a
  // row of section_models, never a copy.
  bool& loaded(const SectionModel& section) { return loaded_[std::size_t(&section - section_models)]; }

  /// Models left open become those that the file marks as its default.
  void take_default(ModelCode& of_mixture, ModelCode& of_slot) const {
    if (flag_ != '#') return;
    // For a pure fluid whose viscosity is open, "#ETA" with "VS1" turns both codes from "DFL" to
    // "VS1". In a mixture the common code stays, and only the component's own is filled in.
    if (fluid_state.ncomp == 1 && is(of_mixture, "DFL")) of_mixture = model_;
    if (slot_ > 0 && is(of_slot, "DFL")) of_slot = model_;
  }

  void announce_unknown_model() {
    announce(-103, join({"[SETUP warning -103] unknown model (", model_.padded(),
                         ") encountered in file for component #", whole(slot_, 3), "."}));
  }
  void announce_failed_model(const ModelCode& model, const ErrorReport& set_up) {
    announce(104, join({"[SETUP error 104] error in setup of (", model.padded(), ") model for component #",
                        whole(slot_, 3), ":  ", set_up.message()}));
  }
  void announce(Int number, std::string_view text) {
    report_.set(number, text);
    offer_message(report_);
  }

  // 1 and up are components, 0 is the reference fluid for transport, and -n is the reference fluid
  // for the equation of state of component n.
  const int slot_;
  Fluid& fluid_;
  FluidFile& file_;
  ErrorReport& report_;
  char flag_ = ' ';
  ModelCode model_;
  bool eta_chosen_ = false, tcx_chosen_ = false;
  ModelCode eta_fallback_ = "NUL", tcx_fallback_ = "NUL";
  // One entry for each row of section_models, set only after its set-up has succeeded.
  bool loaded_[std::size(section_models)] = {};
  bool corresponding_states_loaded_ = false;
};

/// Sections that this file lacks must not leave the coefficients of an earlier fluid.
void clear_transport_models(int slot) {
  corresponding_states_transport[slot] = {};
  collision_integral[slot] = {};
  viscosity_model[slot] = {};
  conductivity_model[slot] = {};
  critical_enhancement[slot] = {};
  surface_tension[slot] = {};
}

}  // namespace

void load_fluid(int slot, ErrorReport& report) {
  Fluid& fluid = fluid_state.fluid[slot];
  // Done before the file is opened, so a slot whose file can't be opened holds no old transport
  // coefficients either.
  clear_transport_models(slot);
  if (fluid.fluid_file.starts_with("BDATA") || fluid.fluid_file.starts_with("bdata")) {
    // The number starts behind "BDATA" and one separator: "BDATA/123" gives "123", while a name of
    // six characters or fewer gives an empty one.
    fluid.cas_no = fluid.fluid_file.size() > 6 ? std::string_view(fluid.fluid_file).substr(6) : "";
    // The set-up functions take a file in either case; this one has no text, and cas_no is passed
    // along with it.
    FluidFile compiled;
    return FluidLoader(slot, compiled, report).load_compiled();
  }
  std::optional<std::string> text = open_fluid_file(fluid.fluid_file);
  if (!text) {
    report.set(101, join({"[SETUP error 101] error in opening file for component #", whole(slot, 3), "; filename = (",
                          Text<80>(fluid.fluid_file).padded(), ")."}));
    return offer_message(report);
  }
  FluidFile file(std::move(*text));
  FluidLoader(slot, file, report).load_file();
}

}  // namespace reffluid
