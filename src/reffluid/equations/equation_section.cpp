/*
 * Reads the leading constants that the equation sections share, derives the critical
 * compressibility and runs a setup function on compiled-in records. The reads follow the order of
 * the records, so none can be moved or dropped.
 */
#include "reffluid/equations/equation_section.h"

#include "reffluid/common/compiled_fluids.h"
#include "reffluid/common/message_text.h"

namespace reffluid {

EquationHead read_equation_head(FluidFile& file, Fluid& fluid) {
  EquationHead head;
  // Read only to get past their records; neither value is kept.
  double triple_pressure, triple_density;
  file.read_limits(fluid.eos_limits);
  fluid.cp0_model = file.read_text<3>();
  file.read(fluid.molar_mass);
  file.read(fluid.t_triple);
  file.read(triple_pressure);
  file.read(triple_density);
  file.read(fluid.t_nbp);
  file.read(fluid.acentric);
  file.read(head.critical.t, head.critical.p, head.critical.d);
  file.read(head.reducing.t, head.reducing.d);
  return head;
}

void take_critical_point(const CriticalPoint& critical, double gas_constant, Fluid& fluid) {
  fluid.t_crit = critical.t;
  fluid.p_crit = critical.p;
  fluid.d_crit = critical.d;
  fluid.z_crit = critical.p / (gas_constant * critical.t * critical.d);
}

void set_up_compiled_equation(std::string_view model, SectionSetUp& set_up, int slot, const CasNumber& cas_no,
                              ErrorReport& report) {
  std::optional<FluidFile> compiled = compiled_section(model, cas_no);
  if (!compiled) return report.set(1, join({" ERROR--fluid input to SET", model, " not found"}));
  set_up(*compiled, slot, cas_no, report);
  // The dipole stands behind the section, so `set_up` has to consume the records before it first.
  compiled->read(fluid_state.fluid[slot].dipole);
}

}  // namespace reffluid
