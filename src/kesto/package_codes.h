#pragma once
#include "base/types.h"

// The codes of a package rating. They come from hosts as numbers, so a value without a name may turn up in each.

namespace kesto {

enum class CompressorKind : Int { continuous = 1, stepped = 2 };  // how the capacity is regulated

enum class VolumeRatioControl : Int { fixed = 1, continuous = 2, stepped = 3 };

/// How a package is piped. The first has higher drops and a fixed injection port; the link rates the second.
enum class Arrangement : Int { any_for_orifice = 0, first = 1, second = 2, any_for_package = 3 };

enum class OilCooling : Int {
  thermosyphon = 0,  // the oil's heat goes to the condenser
  water = 1,         // and every value without a name: the oil comes at the given temperatures
  liquid_injection = 2,
  none = 4,  // the oil comes back at the discharge temperature
};

enum class PumpOption : Int {
  none = 0,
  cycling = 1,  // runs while the pressure difference alone does not drive the oil
  full_time = 2,
  prelube = 3,
  prelube_and_cycling = 4,
};

/// The liquid injection ports, by rising pressure.
enum class InjectionPort : Int { none = 0, port_1 = 1, port_2 = 2, port_4 = 4, port_8 = 8 };
enum class PortChoice : Int { automatic = 0, lower_ports = 1, port_8_only = 2, given = 10 };
/// The pressure difference that the injection valve needs. Any other value: none.
enum class InjectionDifferential : Int { psi_60 = 0, psi_25 = 1, none = 2 };

/// Every value but `flash` is a closed one.
enum class EconomizerKind : Int { flash = 0, closed = 1 };

enum class ValveOption : Int { none = 0, first = 1, second = 2 };
enum class Frequency : Int { hz_60 = 0, hz_50 = 1, variable = 2 };
enum class Poles : Int { two = 0, four = 1 };

/// Whether the compressor rating finds the oil flows from the orifice, or takes them as it gets them.
enum class OilFlowType : Int { by_orifice = 1, given = 2 };

namespace rating_status {
constexpr Status failed = 1;  // an iteration of the package, no injection port, or an input that cannot be rated
constexpr Status loop_control_undefined = 2;
constexpr Status cancelled = 1025;  // by the user, so without a box
constexpr Status no_gear = 2001;
constexpr Status economizer_not_settled = 4001;
constexpr Status no_efficiency_data = 6002;
constexpr Status unknown_compressor_kind = 8001;
constexpr Status compressor_not_settled = 8002;
constexpr Status efficiency_failed = 8003;
constexpr Status unknown_oil_flow_type = 8005;
constexpr Status row_not_found = 8100;
constexpr Status unknown_compressor = 8200;
constexpr Status discharge_state_not_found = 8300;
constexpr Status valve_drop_not_settled = 8401;
constexpr Status valve_drop_above_inlet = 8402;
}  // namespace rating_status

}  // namespace kesto
