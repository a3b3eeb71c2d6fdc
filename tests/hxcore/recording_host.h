/*
 * Stands in for the user interface: it gathers the shown text for the tests to search and can
 * abort a run at a chosen query. The other calls do nothing or return a fixed or passed-in value.
 */
#pragma once
#include <string>

#include "hxcore/common/hxcore.h"

/// A host that keeps what it is shown, and aborts when it is told to.
struct RecordingHost : cDutyUI {
  // Pieces are joined as they come, so a search can span several calls. Nothing here clears the
  // text between runs.
  std::string text;
  int abort_queries = 0;   // one a pass
  int abort_at_query = 0;  // 0: never

  void ShowText(const char* line) override { text += line; }
  // Counts before comparing, so the first query is 1 and an abort_at_query of 0 never matches.
  // With 3, the third query alone answers yes.
  std::int16_t Aborted() override { return ++abort_queries == abort_at_query; }
  bool has_shown(std::string_view piece) const { return text.find(piece) != text.npos; }

  void Refresh() override {}
  void Notify() override {}
  void WriteReport() override {}
  void* PassThrough(void* value) override { return value; }
  void Error(std::int16_t, const char*, const char*) override {}
  void* SelectFirst(void* first, void*) override { return first; }
  void* SharedBlock() override { return nullptr; }
  const char* FormatValue(std::int16_t, float) override { return ""; }
  const char* UnitText(std::int16_t) override { return ""; }
  const char* PlateMaterialName(std::int16_t) override { return ""; }
  const char* PlateText(const char*, const char*) override { return ""; }
  void SetBusy(std::int32_t) override {}
  void Notify2() override {}
  std::int16_t Aborted2() override { return 0; }
  float NotGiven(const char*, const char*, std::int32_t, float, std::int32_t, float, std::int32_t) override {
    return -1e35f;
  }
};
