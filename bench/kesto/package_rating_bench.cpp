/*
 * Times the rating of a screw package for four sample inputs, from a plain chiller to one with
 * economizer and side load. The data folder is set before the first rating.
 */
#include <benchmark/benchmark.h>

#include "../../tests/kesto/sample_ratings.h"
#include "kestofluids/ruroduru_files.h"

namespace {

using namespace kesto::test;

void package_rating(benchmark::State& state, const kesto::PackageRatingInput& input) {
  kestofluids::own_data_folder = DATA_FOLDER "/";
  kesto::PackageRatingOutput output;
  for (auto _ : state)
    if (kesto::rate_package(input, output) != 0) state.SkipWithError("not rated");
}
BENCHMARK_CAPTURE(package_rating, plain, chiller());
BENCHMARK_CAPTURE(package_rating, economizer, with_economizer(cold_store()));
// The helpers nest: the cold store first gets an economizer, then a side load.
BENCHMARK_CAPTURE(package_rating, economizer_and_side_load, with_side_load(with_economizer(cold_store())));
BENCHMARK_CAPTURE(package_rating, economizer_and_liquid_injection, with_economizer(injected()));

}  // namespace
