#pragma once
#include <span>

#include "records/stage_data.h"

// How the values of single compressors make up those of their stage. What is not listed, such as a pressure, a port or
// the torque of one, is that of the compressor that runs most.

namespace unit {

enum class Joins {
  sum,         // of what passes the compressors while they run
  least_sum,   // the same at the least load of each, whatever its present one
  gas_mean,    // of the gas that leaves the compressors, or of their work on it
  inlet_mean,  // of the gas and the liquid that come to them, which their capacity steps don't change
};

template <class Record>
struct Quantity {
  Real Record::*value;
  Joins joins;
};

constexpr Quantity<records::StageRecord> stage_quantities[] = {
    {&records::StageRecord::cooling_capacity, Joins::sum},
    {&records::StageRecord::condenser_duty, Joins::sum},
    {&records::StageRecord::shaft_power, Joins::sum},
    {&records::StageRecord::oil_cooler_capacity, Joins::sum},
    {&records::StageRecord::oil_cooler_capacity_min_load, Joins::least_sum},
    {&records::StageRecord::economizer_capacity, Joins::sum},
    {&records::StageRecord::economizer_port_flow, Joins::sum},
    {&records::StageRecord::economizer_port_flow_min_load, Joins::least_sum},
    {&records::StageRecord::side_load_capacity, Joins::sum},
    {&records::StageRecord::side_load_flow, Joins::sum},
    {&records::StageRecord::liquid_subcooling, Joins::inlet_mean},
    {&records::StageRecord::economizer_liquid_temperature, Joins::inlet_mean},
};

constexpr Quantity<records::StageCycleRecord> cycle_quantities[] = {
    {&records::StageCycleRecord::mass_flow, Joins::sum},
    {&records::StageCycleRecord::mass_flow_min_load, Joins::least_sum},
    {&records::StageCycleRecord::interstage_flow, Joins::sum},
    {&records::StageCycleRecord::total_flow, Joins::sum},
    {&records::StageCycleRecord::swept_volume_flow, Joins::sum},
    {&records::StageCycleRecord::suction_temperature, Joins::inlet_mean},
    {&records::StageCycleRecord::suction_enthalpy, Joins::inlet_mean},
    {&records::StageCycleRecord::suction_volume, Joins::inlet_mean},
    {&records::StageCycleRecord::isentropic_enthalpy, Joins::inlet_mean},
    {&records::StageCycleRecord::refrigerating_effect, Joins::inlet_mean},
    {&records::StageCycleRecord::discharge_temperature, Joins::gas_mean},
    {&records::StageCycleRecord::discharge_enthalpy, Joins::gas_mean},
    {&records::StageCycleRecord::adiabatic_enthalpy, Joins::gas_mean},
    {&records::StageCycleRecord::discharge_volume, Joins::gas_mean},
    {&records::StageCycleRecord::volumetric_efficiency, Joins::gas_mean},
    {&records::StageCycleRecord::isentropic_efficiency, Joins::gas_mean},
};

/// The functions below work on the records of a stage and on those of its cycle alike.
constexpr std::span<const Quantity<records::StageRecord>> quantities_of(const records::StageRecord&) {
  return stage_quantities;
}
constexpr std::span<const Quantity<records::StageCycleRecord>> quantities_of(const records::StageCycleRecord&) {
  return cycle_quantities;
}

/// From one compressor to `number` equal ones.
template <class Record>
void multiply(Record& record, Real number) {
  for (const auto& [value, joins] : quantities_of(record))
    if (joins == Joins::sum || joins == Joins::least_sum) record.*value *= number;
}

/// The compressor runs for a share of the time only; 0 is a stopped one.
template <class Record>
void run_for(Record& record, Real share) {
  for (const auto& [value, joins] : quantities_of(record))
    if (joins == Joins::sum) record.*value *= share;
}

/// From `record` at one load to a point between that load and the one of `lower`: it runs there for `share` of the
/// time.
template <class Record>
void mix(Record& record, const Record& lower, Real share) {
  for (const auto& [value, joins] : quantities_of(record))
    if (joins == Joins::sum || joins == Joins::gas_mean)
      record.*value = share * record.*value + (1 - share) * lower.*value;
}

/// Gives the stage's `record` what it has when all its compressors run as those of `other` do, of which it has `number`
/// times as many.
template <class Record>
void run_as(Record& record, const Record& other, Real number) {
  for (const auto& quantity : quantities_of(record)) record.*quantity.value = other.*quantity.value;
  multiply(record, number);
}

/// The values of compressors that may differ, added up one after the other.
template <class Record>
class Total {
 public:
  Total() {
    for (const auto& quantity : quantities_of(sum_)) sum_.*quantity.value = 0;
  }

  /// `gas_flow` in kg/s is the weight of the compressor in the means.
  void add(const Record& record, Real gas_flow) {
    for (const auto& [value, joins] : quantities_of(sum_))
      sum_.*value += record.*value * (is_mean(joins) ? gas_flow : 1);
    gas_flow_ += gas_flow;
  }
  /// Means stay as they are when no gas flows.
  void put_into(Record& record) const {
    for (const auto& [value, joins] : quantities_of(sum_)) {
      if (!is_mean(joins)) record.*value = sum_.*value;
      if (is_mean(joins) && gas_flow_ > 0) record.*value = sum_.*value / gas_flow_;
    }
  }

 private:
  static constexpr bool is_mean(Joins joins) { return joins == Joins::gas_mean || joins == Joins::inlet_mean; }

  Record sum_;
  Real gas_flow_ = 0;
};

}  // namespace unit
