#include "reffluid/common/fluid_file.h"

#include "reffluid/setup/fluid_loading.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

TEST(FluidFiles, EveryFileLoadsWithAllItsSections) {
  EXPECT_EQ(all_fluids().size(), 21u);
  for (const std::string& name : all_fluids()) {
    load_fluids(name);
    // `load_fluid_system` keeps the reports of single sections to itself; loading the slot again shows them.
    ErrorReport report;
    load_fluid(1, report);
    EXPECT_EQ(report.number, 0) << name << ": " << report.message();
    const Fluid& fluid = fluid_state.fluid[1];
    for (const ModelCode& model :
         {fluid.eos_model, fluid.cp0_model, fluid.eta_model, fluid.tcx_model, fluid.stn_model}) {
      EXPECT_NE(model, "NUL") << name;
    }
  }
}

}  // namespace
}  // namespace reffluid
