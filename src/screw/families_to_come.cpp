// Families whose ratings are not built yet. They refuse every compressor, so that nothing is rated with wrong numbers.
// Whoever builds one takes its line out here.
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
}  // namespace screw
