// Families whose ratings are not built yet. They refuse every compressor, so that nothing is rated with wrong numbers.
// Whoever builds one takes its line out here.
#include "screw/brenna_curves.h"
#include "screw/brenna_family.h"
#include "screw/grid_efficiencies.h"
#include "screw/kra_family.h"
#include "screw/kra_large_family.h"
#include "screw/krb_family.h"

namespace screw {

Status QH0272(FamilyRating&) {
  return rated::unknown_compressor;
}
Status QH0865(FamilyRating&) {
  return rated::unknown_compressor;
}
Status QH0876(FamilyRating&) {
  return rated::unknown_compressor;
}
Status QH1157(FamilyRating&) {
  return rated::unknown_compressor;
}
Status QH1161(Int, Real, Real, Real&, Real&) {
  return 1;
}
Status QH1156(std::string_view, std::string_view, Int, Int, Real, Real, TorqueCurvePoint&) {
  return 1;
}
Status QH1566(Int, Real, Int, Real, Real, GridEfficiencies&) {
  return 1;
}
Status QH0386(Int, Real, Int, Real, Real, GridEfficiencies&) {
  return 1;
}

}  // namespace screw
