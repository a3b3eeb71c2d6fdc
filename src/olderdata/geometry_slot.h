#pragma once
#include <optional>

#include "base/types.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/model_records.h"

// One exchanger on its way from the data base to its position. Lengths in m.

namespace olderdata {

/// The duty codes of a model: what happens in its tubes, and around them.
namespace tube_duty {
constexpr Int condensing = 1, boiling = 2, single_phase = 3, flooded = 4, dry_halocarbon = 5, dry_r717 = 7, special = 8;
}
namespace shell_duty {
constexpr Int condensing = 1, boiling = 2, single_phase = 3, second_boiling = 4, plate_fin = 5, dry_halocarbon = 6,
              natural_convection = 7, second_condensing = 8, dry_r717 = 9, special = 10, third_boiling = 23;
}

struct TubePlate {
  exchanger::PlateFileRecord plate{};
  exchanger::PlateCountRecord count{};
};
using TUBE_PLATE_LAYOUT = TubePlate;

/// What a record of the oldest level states in place of a tube plate.
struct StatedBundle {
  Real window_tubes = 0;
  Real row_count = 0;
  Int centre_row_tubes = 0;
  Int layout = 0;
};

struct GeometrySlot {
  // As read. A record of the oldest level is turned into these.
  exchanger::ModelFileRecord record{};
  TubePlate tube_plate;  // without rows where the model has only a number of tubes
  exchanger::PipeFileRecord pipe{};
  std::optional<StatedBundle> stated_bundle;
  Text<20> class_code;

  // Derived
  exchanger::LoadedModel model;
  Int length_class = 0;         // of finned tubes, else 0
  Real volume_below_level = 0;  // m³, when it was asked for
};
using OLDER_EXCHANGER_DATA = GeometrySlot;

}  // namespace olderdata
