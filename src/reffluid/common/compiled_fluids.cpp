/*
 * Keeps a few fluid sections as text in the program and hands them out in the form of an open
 * fluid file. Each row of the table pairs a model and a CAS number with the records of one
 * section. compiled_section looks for the row that fits both keys and wraps its text in a
 * FluidFile, so the same reading code serves this data and files from disk. The words behind the
 * values are for people: a read starts on a new line and drops what is left of the previous one.
 */
#include "reffluid/common/compiled_fluids.h"

namespace reffluid {
namespace {

// Reads go by position, not by the label behind a value, so the order of the records must stay.
// The first four lines suit read_limits: for R134a under BWR they are 169.853 K, 600 K, 40000 kPa
// and 15.609 mol/L. Counts must agree with the rows after them, as the 21 of the FEQ section does
// with its 21 terms.
struct CompiledSection {
  // Views of string literals, which live as long as the program. Units differ between models: the
  // gas constant of R134a is 8.314471 J/(mol K) under FEQ and 0.08314471 L bar/(mol K) under BWR,
  // the same quantity because 1 L bar is 100 J. Don't carry numbers from one section to another.
  std::string_view model, cas_no, text;
};

// clang-format off
constexpr CompiledSection compiled_sections[] = {
// R134a
{"FEQ", "811-97-2", R"(169.85                      lower temperature limit, K
453.15                      upper temperature limit, K
70000                       upper pressure limit, kPa
15.594                      upper density limit, mol/L
CPP                         ideal-gas model
102.032                     molar mass, g/mol
169.85                      triple-point temperature, K
0.391                       triple-point pressure, kPa
15.594                      triple-point density, mol/L
247.07                      normal boiling point, K
0.32684                     acentric factor
374.21 4059.28 5.017053     critical temperature, pressure, density
374.18 4.978830171          reducing temperature, density
8.314471                    gas constant, J/(mol K)
21 4 0 0 0 0                term counts
        0.05586817   -0.5    2    0
          0.498223      0    1    0
        0.02458698      0    3    0
      0.0008570145      0    6    0
      0.0004788584    1.5    6    0
         -1.800808    1.5    1    0
         0.2671641      2    1    0
       -0.04781652      2    2    0
        0.01423987      1    5    1
         0.3324062      3    2    1
      -0.007485907      5    2    1
      0.0001017263      1    4    2
        -0.5184567      5    1    2
       -0.08692288      5    4    2
         0.2057144      6    1    2
      -0.005000457     10    2    2
      0.0004603262     10    4    2
      -0.003497836     10    1    3
       0.006995038     18    5    3
       -0.01452184     22    3    3
     -0.0001285458     50   10    4
2.058                       dipole moment, debye
)"},
// R134a
{"BWR", "811-97-2", R"(169.853                     lower temperature limit, K
600                         upper temperature limit, K
40000                       upper pressure limit, kPa
15.609                      upper density limit, mol/L
CPP                         ideal-gas model
102.031                     molar mass, g/mol
169.853                     triple-point temperature, K
0.3935                      triple-point pressure, kPa
15.609                      triple-point density, mol/L
247.082                     normal boiling point, K
0.32705                     acentric factor
374.179 4056 5.0308         critical temperature, pressure, density
374.179 5.0308              reducing temperature, density
5.0308                      density of the exponential terms, mol/L
0.08314471                  gas constant, L bar/(mol K)
32 1                        coefficients
   0.0965209362217     -4.01824768889      39.5239532858       1345.3286896
    -1394397.41347  -0.00309281355175      2.92381512283     -1651.46613555
     1507060.03118  5.34973948313e-05     0.543933317622     -211.326049762
  -0.0268191203847     -0.54106712595     -851.731779398     0.205188253646
 -0.00733050188093      3.80655963862    -0.105832087589     -679243.084424
    -126998378.601     -42623.4431829      1019733382.34     -186.699526782
    -93342.6323419     -5.71735208963     -176762.738787   -0.0397282752308
     14.3016844796   8.0308529426e-05    -0.171959073552      2.26238385661
2.058                       dipole moment, debye
)"},
// R123
{"BWR", "306-83-2", R"(166                         lower temperature limit, K
600                         upper temperature limit, K
40000                       upper pressure limit, kPa
11.6                        upper density limit, mol/L
CPP                         ideal-gas model
152.931                     molar mass, g/mol
166                         triple-point temperature, K
0.004                       triple-point pressure, kPa
11.6                        triple-point density, mol/L
300.973                     normal boiling point, K
0.28192                     acentric factor
456.831 3661.8 3.596417     critical temperature, pressure, density
456.831 3.596417            reducing temperature, density
3.596417                    density of the exponential terms, mol/L
0.0831451                   gas constant, L bar/(mol K)
32 1                        coefficients
 -0.00657453133659      2.93479845842     -98.9140469845      20102.9776013
    -3835665.27886   0.00227587641969      -9.0872681945      4341.81417995
     3541164.64954  -0.00063539484967      3.20786715274     -1312.76484299
   -0.116360713718     -11.3354409016     -5375.43457327       2.5811241612
   -0.106148632128      50.0026133667     -2.04326706346     -2494383.45685
    -463962781.113     -284903.429588      9743922399.02     -6373.14379308
     314121.189813     -145.747968225     -8438302.61449     -2.41138441593
     1085.08031257   -0.0106653193965     -12.1343571084      -257.51038324
1.356                       dipole moment, debye
)"},
// R134a
{"CPP", "811-97-2", R"(150                         lower temperature limit, K
500                         upper temperature limit, K
0                           upper pressure limit, kPa
0                           upper density limit, mol/L
1 1                         reducing temperature, heat capacity
3 0 0 0 0 0 0               power terms
           19.4006   0
          0.258531   1
      -0.000129665   2
)"},
// R123
{"CPP", "306-83-2", R"(150                         lower temperature limit, K
500                         upper temperature limit, K
0                           upper pressure limit, kPa
0                           upper density limit, mol/L
456.831 8.31451             reducing temperature, heat capacity
4 0 0 0 0 0 0               power terms
          2.046009   0
         22.231991   1
        -11.658491   2
 2.691664934158325   3
)"},
};
// clang-format on

}  // namespace

// The FluidFile owns a copy of the text and stands at its first record, so reading it leaves the
// table alone and each call starts afresh. Its unit() is 12, as for a file from disk, and not the
// 0 of a default FluidFile.
std::optional<FluidFile> compiled_section(std::string_view model, const CasNumber& cas_no) {
  for (const CompiledSection& section : compiled_sections) {
    // Both keys have to match, as 811-97-2 stands in three rows and 306-83-2 in two. BWR with
    // 306-83-2 passes over two rows and stops at the third. If a pair were entered twice, only the
    // earlier row would be found.
    if (section.model == model && cas_no == section.cas_no) return FluidFile(std::string(section.text));
  }
  // FEQ with 306-83-2 ends here, since R123 has only BWR and CPP rows.
  return std::nullopt;
}

}  // namespace reffluid
