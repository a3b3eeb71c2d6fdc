#pragma once
#include <string>
#include <vector>
#include "records/stage.h"

namespace poller {

constexpr int combination_dialog = 18520;

/// Which compressor families of a stage run on which refrigerants: a row of headings, then one row a family with its
/// name and an "X" for each refrigerant that is possible.
std::vector<std::vector<std::string>> list_combinations(records::Stage stage);

/// Shows them for a stage until a person has read them. A program that has not
/// registered the dialog shows nothing.
void show_combinations(records::Stage stage);
constexpr auto QH1852 = show_combinations;

}  // namespace poller
