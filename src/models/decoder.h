#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace models {

/// A compressor as a job names it, and what its name means.
struct CompressorQuery {
  Text<4> family_code;   // "CODE": list the models of `type_code`; any code without a family: list the families
  Text<3> model_number;  // "ALL": list the family
  Text<1> size_letter;
  Int port_number = 0;          // in and out: 0 = take the port that has the volume ratio
  Real fixed_volume_ratio = 0;  // in and out: 999.0 = not given
  Text<4> refrigerant;          // designation without its "R"
  records::Stage stage = records::Stage::high;
  Int type_code = -1;  // out; in for "CODE". `multiple_compressors` for "MULT"
  Text<6> list[80];    // out: models ("104 S"), families, or the volume ratios of the model's ports ("2.6")
};

/// Answers of the decoder. The lists of a family and of the families end with `not_found`, that of a type with `valid`.
namespace decoded {
constexpr Status valid = 0;
constexpr Status refused = 1;    // no such type code, or none of its models
constexpr Status not_found = 2;  // no such compressor, or a list was asked for
constexpr Status no_port = 3;    // valid, but no port has the given volume ratio
constexpr Status undecided = 4;  // not on this refrigerant: ask find_replacement_model
}  // namespace decoded

/// Finds the type code, port and volume ratio of a compressor and tests it against the refrigerant. A single model also
/// writes the model code and the moment of inertia of its stage (see model_code.h, moment_of_inertia.h).
Status decode_compressor(CompressorQuery& query);
constexpr auto QH0282 = decode_compressor;

}  // namespace models
