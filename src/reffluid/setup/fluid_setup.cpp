#include "reffluid/setup/fluid_setup.h"

#include "reffluid/common/fluid_file.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/mixture_parameters.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/setup/fluid_loading.h"
#include "reffluid/setup/reference_state.h"

namespace reffluid {
namespace {

/// The choice that `choose_models` made for all slots.
struct ModelChoice {
  MixtureModels mixture = fluid_state;
  Slots<SlotModels> slot;

  ModelChoice() {
    for (int i = -max_components; i <= max_components; ++i) slot[i] = fluid_state.fluid[i];
  }
  void restore() const {
    static_cast<MixtureModels&>(fluid_state) = mixture;
    for (int i = -max_components; i <= max_components; ++i) static_cast<SlotModels&>(fluid_state.fluid[i]) = slot[i];
  }
};

bool left_open(const ModelCode& code) {
  return is(code, "DFL") || is(code, "dfl");
}

/// A mixture has one model for a property: another choice falls back to it, with each component's default.
void settle_mixture_model(ModelCode& of_mixture, std::string_view mixture_model, ModelCode Fluid::*of_slot) {
  const int ncomp = fluid_state.ncomp;
  if (left_open(of_mixture)) {
    of_mixture = ncomp == 1 ? fluid_state.fluid[1].*of_slot : ModelCode(mixture_model);
  } else if (of_mixture != mixture_model && ncomp > 1) {
    of_mixture = mixture_model;
    for (int i = 1; i <= ncomp; ++i) fluid_state.fluid[i].*of_slot = "DFL";
  }
}

void settle_mixture_models(ErrorReport& report) {
  if (!left_open(fluid_state.eos_mix_model) && !is(fluid_state.eos_mix_model, "HMX") && fluid_state.ncomp > 1) {
    report.set(-105, "[SETUP warning -105] unknown mixture model specified, the HMX model will be used.");
    offer_message(report);
  }
  settle_mixture_model(fluid_state.eos_mix_model, "HMX", &Fluid::eos_model);
  settle_mixture_model(fluid_state.eta_mix_model, "ECS", &Fluid::eta_model);
  settle_mixture_model(fluid_state.tcx_mix_model, "ECS", &Fluid::tcx_model);
  if (left_open(fluid_state.stn_mix_model)) {
    fluid_state.stn_mix_model = fluid_state.ncomp == 1 ? fluid_state.fluid[1].stn_model : ModelCode("STM");
  }
}

/// Nothing of an earlier fluid stays; the models chosen for the components do.
void empty_slots(std::span<const std::string> fluid_files) {
  for (int slot = -max_components; slot <= max_components; ++slot) {
    Fluid& fluid = fluid_state.fluid[slot];
    const SlotModels models = fluid;
    fluid = Fluid();
    if (slot >= 1 && slot <= fluid_state.ncomp) {
      static_cast<SlotModels&>(fluid) = models;
      fluid.fluid_file = fluid_files[std::size_t(slot - 1)];
    } else {
      fluid.eos_model = fluid.cp0_model = fluid.eta_model = fluid.tcx_model = fluid.stn_model = "NUL";
    }
  }
}

/// The components first: their files name the reference fluids. False when a file can't be opened.
bool load_fluids(ErrorReport& report) {
  const auto load = [&](int slot) {
    load_fluid(slot, report);
    return report.number != 101;
  };
  for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
    if (!load(slot)) return false;
  }
  for (int slot = -max_components; slot <= 0; ++slot) {
    if (fluid_state.fluid[slot].fluid_file != "NUL" && !load(slot)) return false;
  }
  return true;
}

}  // namespace

void load_fluid_system(std::span<const std::string> fluid_files, const std::string& mixture_file,
                       ModelCode& reference_code, ErrorReport& report) {
  report.clear();
  if (fluid_files.empty() || fluid_files.size() > max_components) {
    report.set(100, "[SETUP error 100] a fluid system has 1 to 5 components.");
    return offer_message(report);
  }
  const bool defaults_were_pending = fluid_state.defaults_pending;
  // The equation of a pure fluid brings its own value; without this a mixture would go on with that of the last one.
  fluid_state.gas_constant = FluidState().gas_constant;
  if (defaults_were_pending) choose_models("DFL", fluid_state.eos_mix_model, {}, report);
  const ModelChoice choice;

  fluid_state.ncomp = Int(fluid_files.size());
  fluid_state.ref_valid = false;
  settle_mixture_models(report);
  empty_slots(fluid_files);
  if (!load_fluids(report)) {
    // The next call starts from the same choice, not from what the loaded half made of it.
    choice.restore();
    fluid_state.defaults_pending = defaults_were_pending;
    return;
  }

  ErrorReport mixture_report;
  if (is(fluid_state.eos_mix_model, "HMX")) {
    fluid_state.mix_file = mixture_file;
    load_mixture_parameters(mixture_file, mixture_report);
    offer_message(mixture_report);
  }
  if (is(reference_code, "OTH")) {
    report.set(-105,
               "[SETUP warning -105] must use routine SETREF for (OTH) reference state choice; will use default (DEF) "
               "choice");
    offer_message(report);
    reference_code = "DEF";
  }
  set_reference_state(reference_code, 1, Composition{}, ReferenceValues{}, report);
  offer_message(report);
  // Without mixture parameters there is no reference state either; the cause is the better answer.
  if (report.number == 0 || mixture_report.number > 0) report = mixture_report;
  fluid_state.defaults_pending = true;
}

std::string reference_fluid_file(const std::string& component_file, const std::string& reference_file) {
  if (component_file.starts_with("BDATA") || component_file.starts_with("bdata")) return reference_file;
  return component_file.substr(0, component_file.find_last_of("/\\:") + 1) + reference_file;
}

}  // namespace reffluid
