#pragma once
#include "models/stage_states.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/stage.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "screw/common/family_rating.h"
#include "screw/oil/oil_heat_balance.h"
#include "screw/oil/oil_viscosity.h"
#include "screw/rating/economizer.h"

// A screw stage at one of its volume-ratio ports.

namespace screw {

/// What all ports of a stage share. `records::cycle_state` holds the states.
struct StagePoint {
  const records::CompressorDefinition& compressor;
  const records::StageRecord& stage;  // as the caller gave it
  const records::StageAuxRecord& reference;
  records::Stage which = records::Stage::high;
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
  Real discharge_saturation = 0;  // °C
  DischargePoint discharge, discharge_min_load;
};

/// Statuses of a rating that fails. It leaves its error in the current slot.
constexpr Status unknown_compressor = 1, failed = 3;
/// Raises the error and answers `failed`.
Status fail(models::StageError error, std::initializer_list<Real> values = {});

Status rate_port(const StagePoint& point, const VolumeRatioPort& port, PortRating& result);

// The steps of a port rating

/// What the stage asks of its compressor family at a port.
FamilyRating family_request(const StagePoint& point, const VolumeRatioPort& port);

/// Adds economizer, side load, oil and discharge to `result.compressor`.
Status complete_port(const StagePoint& point, PortRating& result);

/// Finds the discharge temperature and the oil's data and duty, again when states have changed since.
Status balance_oil(const StagePoint& point, PortRating& result);

/// Forms both COPs from capacities and powers.
void settle_cop(PortRating& result);

/// Whether the properties of the oil are known. Else they are taken as they are given.
constexpr bool has_computed_data(Int oil_number) {
  return records::medium::is_listed_oil(oil_number);
}

/// Oil properties at the mean temperature of its way through the compressor, with the refrigerant that it holds at the
/// discharge temperature. Temperatures in °C.
Status find_oil_data(const StagePoint& point, Real discharge, Real oil_inlet, OilState& oil);

}  // namespace screw
