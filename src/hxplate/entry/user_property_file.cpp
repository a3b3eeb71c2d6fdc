/*
 * Reads a fluid's description value by value from the user's file, in the fixed order of the lines
 * below, then has it checked and completed before it is returned.
 */
#include "hxplate/entry/user_property_file.h"

#include "hxplate/entry/value_lines.h"

namespace hxplate {

FluidData ReadUserPropertyFile(const std::string& file_name) {
  ValueLines lines(file_name, "Could not open file with physical properties");
  // Braces evaluate the three calls from left to right, so the values keep the file's order; the
  // arguments of a function call would not promise that.
  const auto three = [&](float unit = 1) { return ThreePoints{lines.real(unit), lines.real(unit), lines.real(unit)}; };

  FluidData data;
  data.phaseMode = PhaseMode(lines.integer());
  data.name = unquoted(lines.columns(18));
  data.molecularWeight = lines.real();
  data.criticalPressure = lines.real(bar);
  data.criticalTemperature = lines.real();

  data.temperatures = three();
  data.density = three();
  data.specificHeat = three(kilo);
  data.conductivity = three();
  data.viscosity = three();

  data.vapour.temperatures = three();
  data.vapour.specificHeat = three(kilo);
  data.vapour.conductivity = three();
  data.vapour.viscosity = three();
  data.vapour.saturationPressure = three(bar);
  data.vapour.latentHeat = three(kilo);

  if (const Finding fault = CheckAndDerive(data)) throw InputFault(fault.text);
  return data;
}

}  // namespace hxplate
