/*
 * Puts the reference equations behind plain entry points for a host. A typical call copies the
 * host's fractions into a full Composition, asks one routine of reffluid and spreads the result
 * over the host's variables. The loaded fluids are state shared by all calls: SETUP loads them,
 * SETMOD, SETREF and SETKTV alter them, and the property calls depend on what is loaded, down to
 * how many fractions they read. Calls that can fail hold an Answer, which writes the error number
 * and text as the function ends. Two-phase searches with known bounds carry these in and out
 * through CallersBounds.
 */
#include <array>
#include <string>
#include <vector>

#include "enginelib/exported_text.h"
#include "enginelib/qhcalc.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/mixture_parameters.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/flash/flash_temperature_density.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/setup/fluid_setup.h"
#include "reffluid/setup/reference_state.h"
#include "reffluid/transport/transport.h"
#include "refrig/common/reference_fluid_setup.h"

// The reference equations in the calling form of other programs: everything by address, a text with its length behind
// it.

namespace {

using exports::put;
using exports::text;
using reffluid::Composition;
using reffluid::ErrorReport;
using reffluid::FlashState;
using reffluid::SaturationState;

/// Where a host wants to be told of errors.
class Answer {
 public:
  // Keeps only the addresses; the host's variables are written by the destructor. A function
  // therefore declares its Answer first and lets the routines fill `report`, and the host is told
  // on every way out.
  Answer(Int* number, char* message, Int length) : number_(number), message_(message), length_(length) {}
  ~Answer() {
    *number_ = report.number;
    // Runs without an error as well, so an old message in the host's buffer does not survive. A
    // message longer than the buffer is cut.
    put(report.text.padded(), message_, length_);
  }
  // A copy would write to the host's variables a second time.
  Answer(const Answer&) = delete;
  Answer& operator=(const Answer&) = delete;
  ErrorReport report;

 private:
  Int* number_;
  char* message_;
  Int length_;
};

/// Hosts give one fraction for each loaded component.
Composition fractions(const double* x) {
  // Places beyond the loaded components must be 0, which the braces see to. With two components
  // loaded, 0.3 and 0.7 become 0.3, 0.7, 0, 0 and so on.
  Composition whole{};
  // Reads just as many values as there are loaded components, so the host's array may be shorter
  // than a Composition.
  std::copy_n(x, reffluid::fluid_state.ncomp, whole.begin());
  return whole;
}
// Writes the full Composition, not only the loaded components. A host's array for results
// therefore needs more room than one for input: a place for each possible component.
void put(const Composition& from, double* to) {
  std::copy(from.begin(), from.end(), to);
}

// Shared by the flashes: liquid before vapour, in densities and in fractions. Both x and y need
// room for a full Composition.
void put_phases(const FlashState& state, double* dl, double* dv, double* x, double* y, double* q) {
  *dl = state.d_liquid;
  *dv = state.d_vapour;
  put(state.x_liquid, x);
  put(state.x_vapour, y);
  *q = state.q;
}
void put_heat_capacities(const FlashState& state, double* cv, double* cp, double* w) {
  *cv = state.cv;
  *cp = state.cp;
  *w = state.w;
}
// The saturation counterpart of put_phases; a saturation state has no quality to hand over.
void put_saturation(const SaturationState& state, double* dl, double* dv, double* xliq, double* xvap) {
  *dl = state.d_liquid;
  *dv = state.d_vapour;
  put(state.x_liquid, xliq);
  put(state.x_vapour, xvap);
}

/// Texts of an array, at most as many as there are components.
std::vector<std::string> texts(const Int* count, const char* bytes, Int length) {
  std::vector<std::string> found;
  // A count outside the range gives an empty list, and the host's memory is not read at all.
  if (*count < 1 || *count > reffluid::max_components) return found;
  // The texts lie end to end at equal lengths: with length 10, the one for i = 1 starts at byte
  // 10. Each is copied into a string of its own, free of padding.
  for (int i = 0; i < *count; ++i) found.emplace_back(without_padding(text(bytes, length, i)));
  return found;
}

}  // namespace

// ---- the fluid ----
// Whatever changes it makes the refrigerant routines load theirs again.

void SETUP(const Int* nc, const char* hfiles, Int hfiles_length, const char* hfmix, Int hfmix_length, char* hrf,
           Int hrf_length, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Comes before the load and does not depend on its outcome, so the refrigerant routines reload
  // even if this load fails.
  refrig::forget_reference_fluid();
  // The host's hrf is both input and output: the code is read here, passed to the load and written
  // back below as the load leaves it.
  reffluid::ModelCode code = text(hrf, hrf_length);
  const std::string mixture_file(without_padding(text(hfmix, hfmix_length)));
  // A component count out of range arrives here as an empty list of files.
  reffluid::load_fluid_system(texts(nc, hfiles, hfiles_length), mixture_file, code, answer.report);
  put(code.padded(), hrf, hrf_length);
}
void SETMOD(const Int* nc, const char* htype, Int htype_length, const char* hmix, Int hmix_length, const char* hcomp,
            Int hcomp_length, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  refrig::forget_reference_fluid();
  const std::vector<std::string> names = texts(nc, hcomp, hcomp_length);
  // Turns each text into a ModelCode; the order stays that of the components.
  const std::vector<reffluid::ModelCode> models(names.begin(), names.end());
  reffluid::choose_models(text(htype, htype_length), text(hmix, hmix_length), models, answer.report);
}
void SETREF(const char* hrf, Int hrf_length, const Int* ixflag, const double* x0, const double* h0, const double* s0,
            const double* t0, const double* p0, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  refrig::forget_reference_fluid();
  constexpr Int also_mixture = 2;
  // The fractions in x0 are read only for flag 2. With any other flag the host need not fill them,
  // and zeros go along instead.
  const Composition x = *ixflag == also_mixture ? fractions(x0) : Composition{};
  // These four values are read whatever the flag, so their addresses must always be valid.
  reffluid::set_reference_state(text(hrf, hrf_length), *ixflag, x, {*h0, *s0, *t0, *p0}, answer.report);
}
void SETKTV(const Int* icomp, const Int* jcomp, const char* hmodij, Int hmodij_length, const double* fij, char* hfmix,
            Int hfmix_length, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  refrig::forget_reference_fluid();
  std::array<double, 6> parameters;
  // Six values are read whatever the mixing rule, so fij must hold six even if the rule uses
  // fewer.
  std::copy_n(fij, parameters.size(), parameters.begin());
  std::string mixture_file(without_padding(text(hfmix, hfmix_length)));
  reffluid::set_pair_parameters(*icomp, *jcomp, text(hmodij, hmodij_length), parameters, mixture_file, answer.report);
  // The file name is input and output, like hrf in SETUP, and goes back as set_pair_parameters
  // leaves it.
  put(mixture_file, hfmix, hfmix_length);
}
void GETKTV(const Int* icomp, const Int* jcomp, char* hmodij, Int hmodij_length, double* fij, char* hfmix,
            Int hfmix_length, char* hfij, Int hfij_length, char* hbinp, Int hbinp_length, char* hmxrul,
            Int hmxrul_length) {
  reffluid::PairReport pair;
  // There is no error number in this call; a blank description is the sign that nothing was found.
  reffluid::find_pair_parameters(*icomp, *jcomp, pair);
  // Written before the test below, so the host receives the model code even when its other
  // variables stay as they are.
  put(pair.pair_model.padded(), hmodij, hmodij_length);
  if (pair.description.blank()) return;  // no such rule: the caller keeps its values
  std::copy(pair.fij.begin(), pair.fij.end(), fij);
  put(pair.source.padded(), hfmix, hfmix_length);
  // Each name has its own slot of hfij_length bytes: with length 8 the third name starts at byte
  // 16. A negative length counts as 0, since converted to an unsigned size it would give a huge
  // offset.
  for (std::size_t i = 0; i < pair.parameter_names.size(); ++i)
    put(pair.parameter_names[i].padded(), hfij + i * std::size_t(std::max(hfij_length, 0)), hfij_length);
  put(pair.note.padded(), hbinp, hbinp_length);
  put(pair.description.padded(), hmxrul, hmxrul_length);
}

void INFO(const Int* icomp, double* wmm, double* ttrp, double* tnbpt, double* tc, double* pc, double* dc, double* zc,
          double* acf, double* dip, double* rgas) {
  // All ten constants belong to the one component icomp, not to the mixture.
  const reffluid::FluidConstants fluid = reffluid::fluid_constants(*icomp);
  *wmm = fluid.molar_mass, *ttrp = fluid.t_triple, *tnbpt = fluid.t_nbp;
  *tc = fluid.t_crit, *pc = fluid.p_crit, *dc = fluid.d_crit, *zc = fluid.z_crit;
  *acf = fluid.acentric, *dip = fluid.dipole, *rgas = fluid.gas_constant;
}
void NAME(const Int* icomp, char* hname, Int hname_length, char* hn80, Int hn80_length, char* hcas, Int hcas_length) {
  const reffluid::FluidNames names = reffluid::fluid_names(*icomp);
  put(names.short_name.padded(), hname, hname_length);
  put(names.full_name.padded(), hn80, hn80_length);
  put(names.cas_no.padded(), hcas, hcas_length);
}
double WMOL(const double* x) {
  return reffluid::mixture_molar_mass(fractions(x));
}
void XMASS(const double* xmol, double* xkg, double* wmix) {
  // The conversion returns the molar mass of the mixture and fills this with the fractions. Equal
  // mole fractions of components with molar masses 20 and 60 give 40 for the mixture and mass
  // fractions of 0.25 and 0.75.
  Composition mass{};
  *wmix = reffluid::convert_to_mass_fractions(fractions(xmol), mass);
  put(mass, xkg);
}
void XMOLE(const double* xkg, double* xmol, double* wmix) {
  // The way back from XMASS: mass fractions 0.25 and 0.75 with molar masses 20 and 60 give 1 /
  // (0.25/20 + 0.75/60) = 40 and mole fractions of 0.5 each.
  Composition mole{};
  *wmix = reffluid::convert_to_mole_fractions(fractions(xkg), mole);
  put(mole, xmol);
}
void QMASS(const double* qmol, const double* xl, const double* xv, double* qkg, double* xlkg, double* xvkg,
           double* wliq, double* wvap, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // The two qualities differ once the phases differ in molar mass. With half of the moles as
  // vapour, a liquid of 20 and a vapour of 60, the vapour holds 30 of 40 parts by mass, a quality
  // of 0.75.
  const reffluid::ConvertedQuality found = reffluid::mass_quality(*qmol, fractions(xl), fractions(xv), answer.report);
  *qkg = found.quality, *wliq = found.liquid_molar_mass, *wvap = found.vapour_molar_mass;
  put(found.liquid, xlkg);
  put(found.vapour, xvkg);
}
void QMOLE(const double* qkg, const double* xlkg, const double* xvkg, double* qmol, double* xl, double* xv,
           double* wliq, double* wvap, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // The reverse of QMASS: both phases come in as mass fractions and go out as mole fractions, so
  // the quality of 0.75 in the example there becomes 0.5 again.
  const reffluid::ConvertedQuality found =
      reffluid::molar_quality(*qkg, fractions(xlkg), fractions(xvkg), answer.report);
  *qmol = found.quality, *wliq = found.liquid_molar_mass, *wvap = found.vapour_molar_mass;
  put(found.liquid, xl);
  put(found.vapour, xv);
}
// Does nothing; error texts reach the host through the herr of the call that failed.
void ERRMSG(const Int*, const char*, Int) {}

void LIMITX(const char* htype, Int htype_length, const double* t, const double* d, const double* p, const double* x,
            double* tmin, double* tmax, double* dmax, double* pmax, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Only the first three characters of htype count, so "EOS" followed by padding or other text is
  // the same as "EOS". A shorter or empty text is taken as it is. The limits are written even when
  // the state lies outside them and an error is reported.
  const reffluid::Limits limits =
      reffluid::check_range(text(htype, htype_length).substr(0, 3), *t, *d, *p, fractions(x), answer.report);
  *tmin = limits.t_min, *tmax = limits.t_max, *dmax = limits.d_max, *pmax = limits.p_max;
}
void LIMITK(const char* htype, Int htype_length, const Int* icomp, const double* t, const double* d, const double* p,
            double* tmin, double* tmax, double* dmax, double* pmax, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // As LIMITX, but for the component in slot icomp alone, which is why no fractions are needed.
  const reffluid::Limits limits =
      reffluid::check_slot_range(text(htype, htype_length).substr(0, 3), *icomp, *t, *d, *p, answer.report);
  *tmin = limits.t_min, *tmax = limits.t_max, *dmax = limits.d_max, *pmax = limits.p_max;
}

// ---- states at temperature and density ----

void CRITP(const double* x, double* tcrit, double* pcrit, double* dcrit, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Starts from the host's own values, so whatever the search does not set goes back unchanged.
  reffluid::CriticalPoint critical{*tcrit, *pcrit, *dcrit};
  reffluid::find_critical_point(fractions(x), critical, answer.report);
  *tcrit = critical.t, *pcrit = critical.p, *dcrit = critical.d;
}
void THERM(const double* t, const double* d, const double* x, double* p, double* e, double* h, double* s, double* cv,
           double* cp, double* w, double* hjt) {
  // THERM and the property calls after it that have no ierr cannot tell the host of a failure.
  const reffluid::ThermalState state = reffluid::thermal_state(*t, *d, fractions(x));
  *p = state.p, *e = state.e, *h = state.h, *s = state.s;
  *cv = state.cv, *cp = state.cp, *w = state.w, *hjt = state.hjt;
}
void THERM2(const double* t, const double* d, const double* x, double* p, double* e, double* h, double* s, double* cv,
            double* cp, double* w, double* z, double* hjt, double* a, double* g, double* xkappa, double* beta,
            double* dpdd, double* d2pdd2, double* dpdt, double* dddt, double* dddp, double* spare1, double* spare2,
            double* spare3, double* spare4) {
  // The four reserved values are written out as well, so the host must give valid addresses for
  // the spares.
  const reffluid::FullThermalState state = reffluid::full_thermal_state(*t, *d, fractions(x));
  *p = state.p, *e = state.e, *h = state.h, *s = state.s;
  *cv = state.cv, *cp = state.cp, *w = state.w, *z = state.z, *hjt = state.hjt;
  *a = state.a, *g = state.g, *xkappa = state.xkappa, *beta = state.beta;
  *dpdd = state.dpdd, *d2pdd2 = state.d2pdd2, *dpdt = state.dpdt, *dddt = state.dddt, *dddp = state.dddp;
  *spare1 = state.reserved[0], *spare2 = state.reserved[1], *spare3 = state.reserved[2], *spare4 = state.reserved[3];
}
void PRESS(const double* t, const double* d, const double* x, double* p) {
  *p = reffluid::phase_pressure(*t, *d, fractions(x));
}
void ENTHAL(const double* t, const double* d, const double* x, double* h) {
  *h = reffluid::phase_enthalpy(*t, *d, fractions(x));
}
void ENTRO(const double* t, const double* d, const double* x, double* s) {
  *s = reffluid::phase_entropy(*t, *d, fractions(x));
}
void CVCP(const double* t, const double* d, const double* x, double* cv, double* cp) {
  const reffluid::HeatCapacities found = reffluid::heat_capacities(*t, *d, fractions(x));
  *cv = found.cv, *cp = found.cp;
}
void CVCPK(const Int* icomp, const double* t, const double* d, double* cv, double* cp) {
  // Uses the component in slot icomp alone, whatever the mixture; DPDDK does the same for its
  // derivative.
  const reffluid::HeatCapacities found = reffluid::slot_heat_capacities(*icomp, *t, *d);
  *cv = found.cv, *cp = found.cp;
}
void GIBBS(const double* t, const double* d, const double* x, double* ar, double* gr) {
  // Only the residual parts, the departure from the ideal gas; AG gives the full energies.
  const reffluid::FreeEnergies found = reffluid::residual_free_energies(*t, *d, fractions(x));
  *ar = found.a, *gr = found.g;
}
void AG(const double* t, const double* d, const double* x, double* a, double* g) {
  const reffluid::FreeEnergies found = reffluid::free_energies(*t, *d, fractions(x));
  *a = found.a, *g = found.g;
}
void DPDD(const double* t, const double* d, const double* x, double* dpdd) {
  *dpdd = reffluid::dp_dd(*t, *d, fractions(x));
}
void DPDDK(const Int* icomp, const double* t, const double* d, double* dpdd) {
  *dpdd = reffluid::slot_dp_dd(*icomp, *t, *d);
}
void DPDD2(const double* t, const double* d, const double* x, double* d2pdd2) {
  *d2pdd2 = reffluid::d2p_dd2(*t, *d, fractions(x));
}
void DDDP(const double* t, const double* d, const double* x, double* dddp) {
  *dddp = reffluid::dd_dp(*t, *d, fractions(x));
}
void DDDT(const double* t, const double* d, const double* x, double* dddt) {
  *dddt = reffluid::dd_dt(*t, *d, fractions(x));
}
void FGCTY(const double* t, const double* d, const double* x, double* f) {
  // One fugacity for each place of a Composition, so f needs room for all of them, as gamma does
  // in ACTVY.
  put(reffluid::fugacities(*t, *d, fractions(x)), f);
}
void ACTVY(const double* t, const double* d, const double* x, double* gamma) {
  put(reffluid::activity_coefficients(*t, *d, fractions(x)), gamma);
}
// Virial coefficients depend on temperature and composition alone, so neither VIRB nor VIRC takes
// a density.
void VIRB(const double* t, const double* x, double* b) {
  *b = reffluid::second_virial_coefficient(*t, fractions(x));
}
void VIRC(const double* t, const double* x, double* c) {
  *c = reffluid::third_virial_coefficient(*t, fractions(x));
}
void TRNPRP(const double* t, const double* d, const double* x, double* eta, double* tcx, Int* ierr, char* herr,
            Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Works on the host's eta and tcx directly, so after an error they hold whatever the routine
  // left in them.
  reffluid::find_transport_properties(*t, *d, fractions(x), *eta, *tcx, answer.report);
}

// ---- densities, saturation and flashes ----

void TPRHO(const double* t, const double* p, const double* x, const Int* kph, const Int* kguess, double* d, Int* ierr,
           char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // The host's d is handed over in place, so a starting value in it can reach the search, with
  // kguess passed beside it.
  reffluid::find_phase_density(*t, *p, fractions(x), *kph, *kguess, *d, answer.report);
}
void SATT(const double* t, const double* x, const Int* kph, double* p, double* dl, double* dv, double* xliq,
          double* xvap, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  SaturationState state;
  // The host gives the temperature and kph, and the pressure comes out along with both phases. The
  // state is handed over after an error too, as the search left it.
  reffluid::find_saturation_at_temperature(*t, fractions(x), *kph, state, answer.report);
  *p = state.p;
  put_saturation(state, dl, dv, xliq, xvap);
}
void SATP(const double* p, const double* x, const Int* kph, double* t, double* dl, double* dv, double* xliq,
          double* xvap, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  SaturationState state;
  // The mirror image of SATT: pressure in, temperature out.
  reffluid::find_saturation_at_pressure(*p, fractions(x), *kph, state, answer.report);
  *t = state.t;
  put_saturation(state, dl, dv, xliq, xvap);
}
void TPFLSH(const double* t, const double* p, const double* z, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* s, double* cv, double* cp, double* w, Int* ierr, char* herr,
            Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  FlashState state;
  // The state is spread over the host's variables whether or not the flash succeeded, here and in
  // the flashes below, so the host must look at ierr before it uses them.
  reffluid::flash_tp(*t, *p, fractions(z), state, answer.report);
  *d = state.d, *e = state.e, *h = state.h, *s = state.s;
  put_phases(state, dl, dv, x, y, q);
  put_heat_capacities(state, cv, cp, w);
}
void TDFLSH(const double* t, const double* d, const double* z, double* p, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* s, double* cv, double* cp, double* w, Int* ierr, char* herr,
            Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  FlashState state;
  // Density is given here, so the pressure takes its place among the results.
  reffluid::flash_td(*t, *d, fractions(z), state, answer.report);
  *p = state.p, *e = state.e, *h = state.h, *s = state.s;
  put_phases(state, dl, dv, x, y, q);
  put_heat_capacities(state, cv, cp, w);
}
void PHFLSH(double* p, double* h, const double* z, double* t, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* s, double* cv, double* cp, double* w, Int* ierr, char* herr,
            Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  FlashState state;
  // The addresses of p and h allow writing, but both are only read. Entropy is a result here,
  // enthalpy is not.
  reffluid::flash_ph(*p, *h, fractions(z), state, answer.report);
  *t = state.t, *d = state.d, *e = state.e, *s = state.s;
  put_phases(state, dl, dv, x, y, q);
  put_heat_capacities(state, cv, cp, w);
}
void PSFLSH(double* p, double* s, const double* z, double* t, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* cv, double* cp, double* w, Int* ierr, char* herr,
            Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  FlashState state;
  // As PHFLSH with the parts exchanged: entropy is given and enthalpy is a result.
  reffluid::flash_ps(*p, *s, fractions(z), state, answer.report);
  *t = state.t, *d = state.d, *e = state.e, *h = state.h;
  put_phases(state, dl, dv, x, y, q);
  put_heat_capacities(state, cv, cp, w);
}
void PHFL1(const double* p, const double* h, const double* z, const Int* kph, double* t, double* d, Int* ierr,
           char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Stays within the phase that kph names, so no phase split comes back. The host's t and d are
  // handed over in place and can carry starting values in.
  reffluid::flash_single_phase_ph(*p, *h, fractions(z), *kph, *t, *d, answer.report);
}
void PSFL1(const double* p, const double* s, const double* z, const Int* kph, double* t, double* d, Int* ierr,
           char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  reffluid::flash_single_phase_ps(*p, *s, fractions(z), *kph, *t, *d, answer.report);
}
void TPFL2(const double* t, const double* p, const double* z, double* dl, double* dv, double* x, double* y, double* q,
           Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  FlashState state;
  // The search begins with the host's densities, quality and fractions, so dl, dv, q, x and y are
  // input as well as output and must be filled before the call.
  state.d_liquid = *dl, state.d_vapour = *dv, state.q = *q;
  state.x_liquid = fractions(x), state.x_vapour = fractions(y);
  reffluid::flash_two_phases_tp(*t, *p, fractions(z), state, answer.report);
  // Writes x and y in full, although only the loaded components were read from them.
  put_phases(state, dl, dv, x, y, q);
}

namespace {

/// The bubble and dew point that a two-phase search starts from, in the caller's variables: given with `ksat` 1, else
/// found by the search.
class CallersBounds {
 public:
  CallersBounds(Int ksat, double* bubble, double* dew, double* dlbub, double* dvdew, double* ybub, double* xdew)
      : bubble(bubble), dew(dew), dlbub(dlbub), dvdew(dvdew), ybub(ybub), xdew(xdew) {
    // Only ksat 1 makes the host's six variables input; `true` then marks the bounds as given.
    // With any other value they are not read, may be unset, and `value` keeps its initial state
    // for the search to fill.
    if (ksat == 1) value = {true, *bubble, *dew, *dlbub, *dvdew, fractions(ybub), fractions(xdew)};
  }
  // Writes the bounds back in either case. After a search with another ksat, the host has them at
  // hand and can pass them with ksat 1 in a later call for which they still hold.
  ~CallersBounds() {
    *bubble = value.bubble, *dew = value.dew;
    *dlbub = value.bubble_liquid_density, *dvdew = value.dew_vapour_density;
    put(value.bubble_vapour, ybub);
    put(value.dew_liquid, xdew);
  }
  // A copy would write the bounds back twice, perhaps with older values last.
  CallersBounds(const CallersBounds&) = delete;
  CallersBounds& operator=(const CallersBounds&) = delete;

  // Public because the search works on it directly; what stands here at the end is what the host
  // gets.
  reffluid::SaturationBounds value;

 private:
  // `bubble` and `dew` are pressures in TDFL2 but temperatures in PHFL2 and PSFL2, always the
  // quantity that is sought. The fraction arrays need room for a full Composition.
  double *bubble, *dew, *dlbub, *dvdew, *ybub, *xdew;
};

}  // namespace

void TDFL2(const double* t, const double* d, const double* z, const Int* ksat, double* pbub, double* pdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* p, double* dl, double* dv, double* x,
           double* y, double* q, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // The bounds are a bubble and a dew pressure at the temperature t, so they can serve again for
  // other densities at the same t and composition.
  CallersBounds bounds(*ksat, pbub, pdew, dlbub, dvdew, ybub, xdew);
  FlashState state;
  reffluid::flash_two_phases_td(*t, *d, fractions(z), bounds.value, state, answer.report);
  *p = state.p;
  put_phases(state, dl, dv, x, y, q);
}
void PHFL2(const double* p, const double* h, const double* z, const Int* ksat, double* tbub, double* tdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* t, double* dl, double* dv, double* x,
           double* y, double* q, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // Here the bounds are temperatures at the pressure p. They do not depend on h, so a host can
  // keep them while it changes only h.
  CallersBounds bounds(*ksat, tbub, tdew, dlbub, dvdew, ybub, xdew);
  FlashState state;
  // The phases start from an empty state and not from the host's variables, unlike in TPFL2.
  reffluid::flash_two_phases_ph(*p, *h, fractions(z), bounds.value, state, answer.report);
  *t = state.t;
  put_phases(state, dl, dv, x, y, q);
}
void PSFL2(const double* p, const double* s, const double* z, const Int* ksat, double* tbub, double* tdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* t, double* dl, double* dv, double* x,
           double* y, double* q, Int* ierr, char* herr, Int herr_length) {
  Answer answer(ierr, herr, herr_length);
  // The same two temperatures as in PHFL2: bounds found there at the same pressure and composition
  // can be given here with ksat 1.
  CallersBounds bounds(*ksat, tbub, tdew, dlbub, dvdew, ybub, xdew);
  FlashState state;
  reffluid::flash_two_phases_ps(*p, *s, fractions(z), bounds.value, state, answer.report);
  *t = state.t;
  put_phases(state, dl, dv, x, y, q);
}
