#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "hxplate/fluids/fluid_data.h"

namespace hxplate {

/// The fluid database, made from catalogue/plate_fluids.txt. A fluid's id is its medium code.
class FluidDataFile {
 public:
  enum class OpenStatus { open = 0, missing = 1, wrong_version = 2 };

  /// Reads the whole file. Unless it is open afterwards, `message` says why.
  OpenStatus Open(std::string_view folder, std::string& message, std::string_view name = "FL_DATA.BNR");

  /// A fresh record of this id; none when the file has none.
  std::optional<FluidData> FindById(int id) const;

 private:
  std::string folder_;
  std::string records_;
};

}  // namespace hxplate
