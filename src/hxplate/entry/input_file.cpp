/*
 * Reads the input from top to bottom into the duty and item of the calculation, and gathers what
 * concerns the run itself in a `RunRequest`. A value is known by its place alone, so the order of
 * the `lines_` calls is the file format, and a read moved or left out shifts the meaning of what
 * follows. An `InputFault` from any block ends the reading and leaves its text in `fault`, with
 * the values read so far still in the calculation.
 */
#include "hxplate/entry/input_file.h"

#include <charconv>
#include <utility>

#include "hxplate/entry/user_property_file.h"
#include "hxplate/entry/value_lines.h"
#include "hxplate/fluids/fluid_file.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/types/number_text.h"

namespace hxplate {

namespace {

/// One pass through the file; each block of lines has its function.
class InputReader {
 public:
  InputReader(CalculationObject& calculation, const FluidDataFile& fluids)
      : calculation_(calculation), duty_(calculation.duty), item_(calculation.item), fluids_(fluids) {}

  RunRequest read() {
    read_header();
    for (const int side : both_sides) read_side(duty_.Side(side));
    read_duty();
    for (const int side : both_sides) read_passes(side);
    // The file states no number of units, so it is fixed at one.
    item_.SetUnits(1, 1);
    read_plates();
    request_.profile_files = lines_.integer() == 1;
    calculation_.settings.calculationFlag = lines_.integer() == 1;
    request_.notes_in_head = lines_.integer() == 1;
    return request_;
  }

 private:
  void read_header() {
    // Checked before anything else is taken over, since another version may place its values
    // differently.
    if (const int version = lines_.integer(); version != input_version) {
      throw InputFault("\nInputVersion has to be " + std::to_string(input_version) + " but " + std::to_string(version) +
                       " is read from Input file!");
    }
    const int type = lines_.integer();
    // A search for the saturation temperature does not reach the calculation as a type of its own:
    // it travels as a flag, with the calculation set to a rating.
    request_.find_saturation_temperature = type == calc_type::saturation_temperature;
    calculation_.SetCalculationType(request_.find_saturation_temperature ? calc_type::rating : type);
    if (const int mode = lines_.integer(); given(mode)) duty_.SetEvaporatorMode(EvaporatorMode(mode), true);
    if (const int co_current = lines_.integer(); given(co_current)) duty_.SetCoCurrent(co_current == 1);
  }

  /// A number names a record of the database, a negative one the same record as a gas; all else is a quoted file name.
  FluidData find_fluid(const std::string& text) const {
    short id = 0;
    // `from_chars` takes no leading plus, so that is skipped, and it leaves `id` at 0 when it
    // fails. Thus a file name, or a plain 0, goes to the user's property file, 99999 is out of
    // range for a short and ends as an unknown fluid, and -12 gives record 12 with the gas flag.
    const auto error = std::from_chars(text.data() + text.starts_with('+'), text.data() + text.size(), id).ec;
    if (id == 0 && error != std::errc::result_out_of_range) return ReadUserPropertyFile(unquoted(text));
    std::optional<FluidData> data = id == 0 ? std::nullopt : fluids_.FindById(std::abs(id));
    if (!data) throw InputFault("Unknown fluid " + text);
    if (id < 0) data->gasFlag = true;
    return *data;
  }

  ComponentEntry read_component(int phases) {
    const FloatValue amount = lines_.real();
    FluidData data = find_fluid(lines_.word(18));
    if (const FloatValue strength = lines_.real(); given(strength)) {
      const std::string figure = fixed_text(strength, 1);
      if (strength < 0 || strength > 100)
        throw InputFault("Concentration of " + TrimRight(data.name) + " has to be in range 0 - 100 %!");
      data.concentration = strength * percent;
      // The padding lines the names up: 5 becomes "  5.0%" and 25 becomes " 25.0%", both six
      // characters after the name.
      data.name = TrimRight(data.name) + (figure.size() < 4 ? "  " : " ") + figure + "%";
    }
    Fluid fluid(data, phases);
    if (!fluid.is_complete()) throw InputFault("No physical properties for " + TrimRight(data.name) + "!");
    return {std::move(fluid), amount};
  }

  // With more than one component no flow is set here: the amounts stay with the components.
  void read_fluid(DutySide& side) {
    std::vector<ComponentEntry> components;
    for (int left = lines_.integer(); left > 0; --left) components.push_back(read_component(side.phaseCode));
    // The amount of a single component is the flow of the side.
    if (components.size() == 1) side.SetMassFlow(std::exchange(components.front().amount, not_given));
    auto fluid = std::make_shared<SideFluid>(std::move(components));
    // Nothing rates a gas that carries a liquid.
    if (fluid->flowType == FlowType::impossible || fluid->flowType == FlowType::gases_with_liquids)
      throw InputFault(std::string("Fluid mixture not possible on ") + (side.IsFirstSide() ? "Hot Side" : "Cold Side"));
    side.SetFluid(std::move(fluid));
  }

  void read_side(DutySide& side) {
    // A missing value leaves the side as it was, without calling the setter.
    const auto state = [&](void (DutySide::*setter)(float), FloatValue value) {
      if (given(value)) (side.*setter)(value);
    };
    side.SetPhaseCode(lines_.integer());
    read_fluid(side);
    state(&DutySide::SetAllowedPressureDrop, lines_.real(kilo));

    // The values of a superheated or subcooled inlet come first in the file, but mean something only with its quality.
    const FloatValue state_temperature = lines_.celsius(), state_pressure = lines_.real(bar);
    state(&DutySide::SetInletTemperature, lines_.celsius());
    state(&DutySide::SetSaturationPressure, lines_.real(bar));
    state(&DutySide::SetInletQuality, lines_.real());
    state(&DutySide::SetInletStateTemperature, state_temperature);
    state(&DutySide::SetInletPressure, state_pressure);

    state(&DutySide::SetOutletTemperature, lines_.celsius());
    state(&DutySide::SetOutletSaturationPressure, lines_.real(bar));
    state(&DutySide::SetOutletQuality, lines_.real());
    // The file has the two values below for the cold side alone; asking for them on the hot side
    // would consume the first lines of the next block.
    if (side.IsFirstSide()) return;
    state(&DutySide::SetOutletSuperheat, lines_.real());
    state(&DutySide::SetOutletPressure, lines_.real(bar));
  }

  void read_duty() {
    if (const FloatValue load = lines_.real(kilo); given(load)) duty_.SetHeatLoad(load);
    request_.required_margin = lines_.real();
    // Of a rating the margin is the result.
    if (given(request_.required_margin) && calculation_.calcType != calc_type::rating)
      calculation_.SetMargin(request_.required_margin * percent);
    if (const FloatValue fouling = lines_.real(); given(fouling)) item_.fouling = fouling;
    item_.nucleateMultiplier = lines_.real();
    item_.optionC = lines_.integer();
    if (const int arrangement = lines_.integer(); given(arrangement)) item_.optionD = arrangement;
    item_.optionE = lines_.integer();
    // One line decides both marks, so exactly one side is welded, as the configuration check
    // demands; any value but 1 means the cold side.
    item_.sides[hot].welded = lines_.integer() == 1;
    item_.sides[cold].welded = !item_.sides[hot].welded;
  }

  void read_passes(int index) {
    ItemSide& side = item_.sides[index];
    PassSection& section = side.passes.sections[0];
    section.groups[0].channelType = unquoted(lines_.word(6)).substr(0, 4);
    section.passes = lines_.integer();
    section.groups[0].channels = lines_.integer();
    side.inletConnections = lines_.integer();
    side.outletConnections = lines_.integer();
    // The cold side takes both roles, which gives the configuration check the one holder that it
    // demands for each.
    side.biggestConnections = side.biggestGap = index == cold;
  }

  void read_plates() {
    PlateList plates;
    for (int index = 0, count = lines_.integer(); index < count; ++index) {
      PlateEntry& plate = plates.emplace_back();
      plate.index = index;
      plate.name = unquoted(lines_.word(9)).substr(0, 7);
      plate.code = lines_.integer();
      plate.value = lines_.real(milli);
      if (plate.value <= 0) throw InputFault("Plate thickness of " + plate.name + " has to be above 0!");
    }
    item_.SetAvailablePlates(plates);
  }

  CalculationObject& calculation_;
  Duty& duty_;
  Item& item_;
  const FluidDataFile& fluids_;
  ValueLines lines_{"HXRATE.INP", "Could not open HXRATE.INP"};
  RunRequest request_;
};

}  // namespace

RunRequest ReadHxrateInput(CalculationObject& calculation, std::string_view data_folder) {
  // Returned in place of the reader's own request, so a fault never comes with half-read wishes.
  RunRequest refused;
  FluidDataFile fluids;
  if (fluids.Open(data_folder, refused.fault) != FluidDataFile::OpenStatus::open) return refused;
  try {
    // The reader sets up its input file while it is being built, so that has to happen inside the
    // `try` too.
    return InputReader(calculation, fluids).read();
  } catch (const InputFault& fault) {
    refused.fault = fault.what();
    return refused;
  }
}

}  // namespace hxplate
