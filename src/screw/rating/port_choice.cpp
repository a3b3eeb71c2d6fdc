#include "screw/rating/port_choice.h"

#include "models/type_codes.h"

namespace screw {
namespace {

namespace type = models::type;
using records::PortMode;
using records::Stage;

/// What the job says about the port, as far as the model has a choice: a number, 999 for a ratio of its own, 0 nothing.
Int wanted_port(const records::CompressorDefinition& compressor, const records::StageRecord& stage) {
  if (compressor.port_mode == PortMode::free) return stage.port_fixed ? free_volume_ratio : 0;
  if (compressor.port_mode != PortMode::fixed) return 0;
  // The slide valve of these also moves the port.
  const bool port_follows_load = stage.compressor_type_code == type::nrv_81 && stage.load <= 99.99f;
  return port_follows_load ? 0 : stage.port_number;
}

}  // namespace

std::vector<VolumeRatioPort> ports_to_rate(const records::CompressorDefinition& compressor, Stage which,
                                           Real pressure_ratio, records::StageRecord& stage) {
  const Int type = stage.compressor_type_code;
  const Int wanted = wanted_port(compressor, stage);
  stage.port_fixed = wanted > 0;
  if (wanted == free_volume_ratio) return {{wanted, stage.fixed_volume_ratio}};
  const auto ratios = models::port_ratios(type, which);
  std::vector<VolumeRatioPort> ports;
  for (std::size_t i = 0; i < ratios.size(); ++i) ports.push_back({Int(i) + 1, ratios[i]});
  if (wanted > 0)
    return wanted <= Int(ports.size()) ? std::vector{ports[std::size_t(wanted - 1)]} : std::vector<VolumeRatioPort>();
  // Only the first one makes sense at such low pressures.
  const bool first_only =
      (type == type::nrv_81 && pressure_ratio < 2) || (type == type::nr3_128 && which == Stage::low);
  if (first_only && ports.size() > 1) ports.resize(1);
  return ports;
}

}  // namespace screw
