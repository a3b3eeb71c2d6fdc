/*
 * Rates compressors whose figures come from a separate program, and brings its answer into the
 * same records that the other stage ratings fill. `rate_second_brand` calls the program through
 * `second_brand_rating`, works out the port and whatever the program left empty at minimum load,
 * and then takes one of two ways. A stage with a reference level goes through `complete_port` for
 * economizer, oil and discharge, as other compressors do. Otherwise the program's own values stand
 * and just a few cycle values and the oil data are added.
 */
#include "screw/rating/second_brand.h"

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/screw_package_options.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/rating/kesto_rating.h"
#include "screw/rating/stage_results.h"

namespace screw {
namespace {

using records::Stage;

// Translates the program's statuses into errors of this program. With `error_raised` an error is
// already in the slot, so none is added. A status that is not known here is reported as lacking
// efficiencies, with the temperatures of the record passed in.
Status report(Status status, const records::StageRecord& stage) {
  if (status == second_brand::program_missing) {
    models::raise_error(models::StageError::program_missing);
    // A status of its own, so that the caller can tell an absent program from a failed rating,
    // which gives 3.
    return 2;
  }
  if (status == second_brand::out_of_range) {
    models::raise_error(models::StageError::conversion_failed);
  } else if (status == second_brand::speed_not_found) {
    models::raise_error(models::StageError::load_not_reached);
  } else if (status != second_brand::error_raised) {
    models::raise_error(models::StageError::no_efficiencies,
                        {stage.evaporating_temperature, stage.condensing_temperature});
  }
  return failed;
}

/// The largest port up to the volume ratio that the program has chosen.
Int port_of(Int type_code, Stage stage, Real volume_ratio, Int otherwise) {
  // Goes from the last port down, which needs ratios in rising order. With 2.2, 3.0 and 4.4 and a
  // chosen ratio of 3.5, the third is too large and the second fits, so the answer is 2. If the
  // ratio lies below all of them, the port stays `otherwise`.
  const auto ratios = models::port_ratios(type_code, stage);
  for (Int i = Int(ratios.size()) - 1; i >= 0; --i) {
    if (ratios[std::size_t(i)] <= volume_ratio) return i + 1;
  }
  return otherwise;
}

/// Economizer, oil and discharge for a compressor that was rated on a reference refrigerant.
Status add_plant_side(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  PortRating result;
  result.port = {stage.port_number, stage.fixed_volume_ratio};
  // The request is made from the record as it was before the program ran, so what the program has
  // changed since is copied over it below. Leaving one of these out would bring back the old
  // value.
  FamilyRating& rated = result.compressor = family_request(point, result.port);
  rated.load = stage.load;
  rated.speed = stage.shaft_speed;
  rated.oil_flow = stage.oil_flow;
  rated.oil_inlet_temperature = stage.oil_inlet_temperature;
  rated.oil_density = stage.oil_density;
  rated.oil_heat_capacity = stage.oil_heat_capacity;
  rated.volumetric_efficiency = cycle.volumetric_efficiency;
  rated.isentropic_efficiency = cycle.isentropic_efficiency;
  // The cycle holds the swept volume of the machines together, the rating that of one. A number
  // below 1 counts as one machine, which also avoids a division by zero.
  rated.swept_volume_flow = cycle.swept_volume_flow / std::max(stage.number_of_compressors, 1.0f);
  rated.mass_flow = cycle.mass_flow;
  rated.cooling_capacity = stage.cooling_capacity;
  rated.shaft_power = stage.shaft_power;
  // `rate_second_brand` has to store these values before it calls this function, or those of
  // another rating are used.
  rated.minimum_load = records::screw_package_options.minimum_load;
  const Status status = complete_port(point, result);
  // The records take the result only if it is complete; after a failure they keep what the program
  // wrote.
  if (status == 0) store_port_rating(point, result, stage, cycle);
  return status;
}

}  // namespace

// Callers go through this object and not straight to `rate_kesto_stage`, so the rating behind it
// is settled in one place.
SecondBrandRating second_brand_rating = [](Stage which, const records::CompressorDefinition& compressor,
                                           records::StageRecord& stage, records::StageCycleRecord& cycle,
                                           const records::StageAuxRecord& reference) {
  return rate_kesto_stage(which, compressor, stage, cycle, reference, {});
};

Status rate_second_brand(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  // Keeps the record from before the call, for restoring the temperature, for the error values and
  // for the port number.
  const records::StageRecord given = stage;
  // The program reads the temperature from the record, so the one less the line drop is lent to
  // it. It is put back before the status is looked at, so a failure doesn't leave it changed
  // either.
  stage.evaporating_temperature = point.te;
  Status status = second_brand_rating(point.which, point.compressor, stage, cycle, point.reference);
  stage.evaporating_temperature = given.evaporating_temperature;
  if (status != 0) return report(status, given);

  if (!point.compressor.has_converter()) stage.load = std::max(stage.load, stage.minimum_load);
  stage.port_number = port_of(stage.compressor_type_code, point.which, stage.fixed_volume_ratio, given.port_number);
  // The power has to be settled before the mass flow, which is scaled with it. A flow of 1.2 at a
  // power of 200 becomes 0.3 at a minimum power of 50; without a power at minimum load, the full
  // flow is taken.
  if (stage.shaft_power_min_load < 1) stage.shaft_power_min_load = stage.shaft_power;
  if (cycle.mass_flow_min_load < 1e-5f) {
    cycle.mass_flow_min_load = cycle.mass_flow * stage.shaft_power_min_load / std::max(stage.shaft_power, 1.0f);
  }
  // Must come after the substitutes above and before `add_plant_side`, which reads it.
  records::screw_package_options.minimum_load = {stage.minimum_load, cycle.mass_flow_min_load,
                                                 stage.shaft_power_min_load, stage.cooling_capacity_min_load,
                                                 stage.cop_min_load};
  // Stays zero without an economizer, with a temperature of -200 or less, or if the dew pressure
  // cannot be found.
  cycle.economizer_pressure = 0;
  if (stage.economizer_mode > records::economizer::none && stage.economizer_temperature > -200) {
    cycle.economizer_pressure =
        refrig::pressure_at(refrig::Side::dew, point.medium, stage.economizer_temperature).value_or(0);
  }
  if (stage.efficiency_reference_level != 0) return add_plant_side(point, stage, cycle);

  // The side load is cut to what the port takes at its given temperature.
  records::unit_results.rating_result[point.which].side_load_saturation =
      stage.side_load_capacity > 0.1f ? stage.side_load_temperature : 0;
  cycle.isentropic_enthalpy = records::cycle_state.value.isentropic_enthalpy;
  // Capacity over flow, so that the effect agrees with the program's capacity. The lower bound
  // keeps a zero flow from dividing.
  cycle.refrigerating_effect = stage.cooling_capacity / std::max(cycle.mass_flow, 1e-6f);
  // With an economizer the liquid leaves it colder than the condenser: condensing at 40 and liquid
  // at 15 count as a subcooling of 25.
  if (stage.economizer_port_flow > 0)
    stage.liquid_subcooling = stage.condensing_temperature - stage.economizer_liquid_temperature;
  // Oil without known properties keeps the data that the job gave.
  if (!has_computed_data(stage.oil_number)) return 0;
  OilState oil{.type_code = stage.compressor_type_code,
               .speed = stage.shaft_speed,
               .oil_number = stage.oil_number,
               .saturation_temperature = records::cycle_state.value.condensing_bubble};
  // Needs the discharge temperature that the program has found. If the oil data fail, the stage
  // fails, though its capacity and power are already in the record.
  status = find_oil_data(point, cycle.discharge_temperature, stage.oil_inlet_temperature, oil);
  if (status == 0) store_oil_data(point, oil, oil.saturation_temperature, stage);
  return status;
}

}  // namespace screw
