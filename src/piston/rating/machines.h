#pragma once
#include <optional>
#include <string_view>

#include "base/types.h"
#include "records/medium_codes.h"

// What the model names of reciprocating compressors say about the machines.

namespace piston {

namespace medium = records::medium;

/// The designs that share their curves: VLN with GZA, KRD with GZE, and KRD 180 and larger.
namespace series {
constexpr Int vln = 1, krd = 2, large_krd = 3;
}

struct Machine {
  Int number = 0;
  Int series = piston::series::vln;
  Int cylinders = 0;
  double bore = 0, stroke = 0;                // m
  Real maximum_speed = 0, minimum_speed = 0;  // 1/s, of a speed-controlled drive

  /// Swept volume of one compressor in m³/s.
  double swept_volume(Real speed) const;
};

/// The number of a model ("108", "28"); none when it can't be read. Models 4 and 40 are the later model 14.
std::optional<Int> model_number(std::string_view model);

/// The machine behind a model number and size letter; none for a name that says nothing.
std::optional<Machine> find_machine(std::string_view model, std::string_view size_letter);

}  // namespace piston
