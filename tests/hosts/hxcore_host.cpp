/*
 * Loads the library given as the only argument, looks up its three exports and rates the
 * evaporator twice, with a host that aborts and then with one that does not. The exit code is the
 * number of failed checks, or 1 when the library cannot be used, so 0 means success.
 */
#include <dlfcn.h>

#include <cmath>
#include <cstdio>

#include "tests/hxcore/recording_host.h"

// An outside program: it loads the library named by its argument and rates the flooded evaporator whose cards lie in
// the current folder.

int main(int argc, char** argv) {
  void* library = argc == 2 ? dlopen(argv[1], RTLD_NOW) : nullptr;
  if (!library) return std::puts("the library cannot be loaded"), 1;
  // The decltype takes only the type from the header, so this program need not link against the
  // library.
  const auto calculate = reinterpret_cast<decltype(&CalculateW4K)>(dlsym(library, "CalculateW4K"));
  const auto results = reinterpret_cast<decltype(&ResultsW4K)>(dlsym(library, "ResultsW4K"));
  const auto profile = reinterpret_cast<decltype(&ProfileW4K)>(dlsym(library, "ProfileW4K"));
  if (!calculate || !results || !profile) return std::puts("an export is missing"), 1;

  int faults = 0;
  const auto expect = [&](bool holds, const char* what) {
    if (!holds) ++faults, std::printf("not so: %s\n", what);
  };
  // Must stay ahead of the first calculation.
  expect(results() == nullptr, "no result before the first call");
  RecordingHost impatient, patient;
  impatient.abort_at_query = 1;
  expect(calculate(&impatient) == hxcore::status::aborted && impatient.has_shown("USER ABORT"), "the host can abort");
  expect(calculate(&patient) == hxcore::status::ok && patient.text.empty(), "the next call knows nothing of that");
  expect(std::abs(results()->heat_load - 200) < 1, "200 kW");
  expect(std::abs(profile(hxcore::block::side2, hxcore::row::quality)[51] - 0.189) < 0.005, "the quality halfway");
  return faults;
}
