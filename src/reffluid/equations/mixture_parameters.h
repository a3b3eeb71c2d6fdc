#pragma once
#include <memory>

#include "reffluid/common/fluid_file.h"
#include "reffluid/equations/helmholtz_sum.h"

// Mixing rule, departure function and critical line of every pair of components.

namespace reffluid {

/// What the Helmholtz energy of a mixture has beyond that of its components. Ammonia and water have two more parts,
/// which the fraction of ammonia and its square weigh. Pairs of one kind share it, each with a weight of its own.
struct DepartureFunction {
  HelmholtzSum main, by_ammonia, by_ammonia_squared;
};

/// One pair, in the order of its two components.
struct PairParameters {
  ModelCode pair_model, tc_model, vc_model;
  std::array<double, 6> fij{};
  std::array<double, 11> tc_coef{}, vc_coef{};
  std::shared_ptr<DepartureFunction> departure;  // none: the pair has no such part

  /// "LJ1", "LM2" and the like: two composition exponents (`fij` 4 and 5, one for each component) and a weight of the
  /// departure function (`fij` 3).
  bool general() const { return pair_model.characters(1, 2) == "LJ" || pair_model.characters(1, 2) == "LM"; }
};

struct MixtureParameters {
  /// Components count from 1.
  PairParameters& pair(int i, int j) { return pairs[std::size_t(i - 1)][std::size_t(j - 1)]; }
  const PairParameters& pair(int i, int j) const { return pairs[std::size_t(i - 1)][std::size_t(j - 1)]; }
  std::array<std::array<PairParameters, max_components>, max_components> pairs;
  bool tr1_water_first = false;  // ammonia-water model: component 1 is water
};
extern MixtureParameters mixture_parameters;

/// Loads all pairs of the loaded components from the mixture file. -117: some were estimated. 111: no such file.
void load_mixture_parameters(const std::string& mixture_file, ErrorReport& report);
constexpr auto SETHMX = load_mixture_parameters;

/// Changes the six parameters and the model of one pair; model "RST" reloads the file of the last `load_fluid_system`
/// instead and returns its name. -113 no such pair, 111 and 112 the file of the new model can't be used, -117 it lacks
/// the model.
void set_pair_parameters(int icomp, int jcomp, const ModelCode& model, const std::array<double, 6>& fij,
                         std::string& mixture_file, ErrorReport& report);
constexpr auto SETKTV = set_pair_parameters;

struct PairReport {
  ModelCode pair_model;
  std::array<double, 6> fij{};
  Text<80> source;
  std::array<Text<8>, 6> parameter_names;
  Text<255> note;
  Text<80> description;
};
/// What is known of one pair. Without a departure function for its model only `pair_model` is set; a pair that does not
/// exist leaves everything as it is.
void find_pair_parameters(int icomp, int jcomp, PairReport& pair);
constexpr auto GETKTV = find_pair_parameters;

}  // namespace reffluid
