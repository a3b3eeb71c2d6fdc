/*
 * Provides a host that answers the library's calls without showing anything. The chosen unit
 * system steers both FormatValue and UnitText, so a number and its unit agree as long as the
 * system is not switched between the two calls. Returned texts and the shared block live inside
 * the object, which must therefore outlive their use.
 */
#pragma once
#include <array>
#include <cstddef>
#include <string>

#include "hxcore/common/hxcore.h"
#include "hxplate/types/display_units.h"

namespace hxplate {

/// A host without a screen: it formats values, never aborts, knows no database and drops every message.
/// Real hosts derive from it.
class QuietSink : public cDutyUI {
 public:
  void SelectUnits(UnitSystem system) { system_ = system; }

  /// Six significant digits.
  const char* FormatValue(std::int16_t quantity, float value) override;
  const char* UnitText(std::int16_t quantity) override { return UnitName(Quantity(quantity), system_); }
  const char* PlateMaterialName(std::int16_t material) override;

  void Refresh() override {}
  void Notify() override {}
  void Notify2() override {}
  void WriteReport() override {}
  void ShowText(const char*) override {}
  void Error(std::int16_t, const char*, const char*) override {}
  void SetBusy(std::int32_t) override {}
  std::int16_t Aborted() override { return 0; }
  std::int16_t Aborted2() override { return 0; }
  // Hands the pointer back untouched; the sink takes no ownership of it.
  void* PassThrough(void* value) override { return value; }
  void* SelectFirst(void* first, void*) override { return first; }
  void* SharedBlock() override { return shared_block_.data(); }
  const char* PlateText(const char*, const char*) override { return ""; }
  float NotGiven(const char*, const char*, std::int32_t, float, std::int32_t, float, std::int32_t) override {
    return not_given;
  }

 private:
  UnitSystem system_ = UnitSystem::si;
  std::string value_text_, material_name_;
  // Starts zeroed and belongs to this sink, so what a caller writes there is still found at the
  // next SharedBlock call.
  std::array<std::byte, 144> shared_block_{};
};

}  // namespace hxplate
