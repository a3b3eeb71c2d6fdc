/*
 * Times the rating of one screw stage for three machines, with and without an economizer. Records,
 * fluid and compressor are prepared once; the loop then rates a fresh copy of the same stage each
 * time. The captures at the end choose the machine, the medium and the economizer mode.
 */
#include <benchmark/benchmark.h>
#include <stdlib.h>

#include "records/instances.h"
#include "records/refrigerant_selection.h"
#include "refrig/common/fluid_slots.h"
#include "screw/rating/stage_rating.h"

// One screw stage, all of its ports, with ammonia; and with R404A from its reference equations for comparison.

namespace {

using records::PortMode;
using records::Stage;

// What tells the machines apart; everything else about the compressor is the same in all captures.
struct Machine {
  std::string_view family, number, length;
  PortMode port_mode;
  Int type_code;
};
constexpr Machine curves = {"NRV", "163", "H", PortMode::free, 35}, grids = {"NR1", "128", "H", PortMode::fixed, 5},
                  several_ports = {"NRV", "85", "", PortMode::fixed, 22};

void rate(benchmark::State& state, const Machine& machine, Int medium, Int economizer_mode) {
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  // The reset precedes the refrigerant code and the set-up of the fluid, so that both are made on
  // fresh records.
  records::reset_records();
  records::refrigerant_selection.code = medium;
  Status status = 0;
  refrig::set_up_fluid(medium, status);
  records::CompressorDefinition compressor;
  compressor.family_code = machine.family;
  compressor.model_number = machine.number;
  compressor.length_letter = machine.length;
  compressor.port_mode = machine.port_mode;
  compressor.drive_letter = records::drive::male;
  compressor.load_form = records::LoadForm::part_load;
  const records::StageAuxRecord reference;
  records::StageRecord given;
  given.compressor_type_code = machine.type_code;
  given.shaft_speed = 49.5f;
  given.economizer_mode = economizer_mode;
  records::StageCycleRecord cycle;
  for (auto _ : state) {
    // The stage is both input and result, so each pass starts from the given one and not from a
    // rated one.
    records::StageRecord stage = given;
    screw::rate_screw_stage(Stage::high, 0, compressor, stage, cycle, reference, status);
    benchmark::DoNotOptimize(stage);
  }
  // Looked at once after the loop, as every pass rates the same input.
  if (status != 0) state.SkipWithError("not rated");
}

}  // namespace

// The last two arguments are the medium and the economizer mode: ammonia without an economizer
// here, with one in the next line.
BENCHMARK_CAPTURE(rate, ammonia, curves, 21, 0);
BENCHMARK_CAPTURE(rate, ammonia_economizer, curves, 21, 1);
BENCHMARK_CAPTURE(rate, ammonia_two_ports, grids, 21, 0);
BENCHMARK_CAPTURE(rate, ammonia_two_ports_economizer, several_ports, 21, 1);
BENCHMARK_CAPTURE(rate, r404a_economizer, curves, 61, 1);
