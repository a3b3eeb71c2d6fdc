#pragma once
#include "records/component_definitions.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "screw/economizer.h"
#include "screw/family_rating.h"
#include "screw/oil_heat_balance.h"
#include "screw/oil_viscosity.h"

// A screw stage at one of its volume-ratio ports.

namespace screw {

/// What all ports of a stage share. `records::cycle_state` holds the states.
struct StagePoint {
  const records::CompressorDefinition& compressor;
  const records::StageRecord& stage;  // as the caller gave it
  const records::StageAuxRecord& reference;
  bool low_stage = false;
  bool transfer = false;  // a gas is compressed between two pressures, without a cycle
  Int medium = 0;
  Real te = 0;                                           // °C, without the line drop of the stage
  Real suction_loss = 0, discharge_loss = 0;             // K, with those in the ports of the compressor
  Real suction_temperature = 0, liquid_temperature = 0;  // °C
};

struct VolumeRatioPort {
  Int number = 0;
  Real volume_ratio = 0;
};

/// The stage rated at one port, for one compressor.
struct PortRating {
  VolumeRatioPort port;
  FamilyRating compressor;
  EconomizerRating economizer;
  bool has_economizer = false, has_port_gas = false;
  Real cooling_capacity = 0, shaft_power = 0, cop = 0;  // with economizer
  records::MinimumLoadResults minimum_load;             // with economizer
  OilState oil;
  Real oil_saturation = 0;  // °C, of the refrigerant over the oil
  DischargePoint discharge, discharge_min_load;
};

/// Rates it. On failure the error stands in the current slot. Status 1: unknown compressor, 3: any other failure.
Status rate_port(const StagePoint& point, const VolumeRatioPort& port, PortRating& result);

/// Forms both COPs from capacities and powers.
void settle_cop(PortRating& result);

/// Finds the discharge temperature and the oil's data and duty again for states that have changed since. Status 3:
/// failed.
Status balance_oil(const StagePoint& point, PortRating& result);

}  // namespace screw
