/*
 * Three constant tables, all keyed by the medium code, hold the numbers for the equation of state,
 * the saturated liquid and the vapour. The first serves the thermodynamic functions, which turn °C
 * into °R with the offset of the equation at hand, evaluate in psia and ft³/lb and convert the
 * result back. The liquid and vapour tables carry the transport fits, stay in °C and K, and give
 * the range in which each fit holds. They cover fewer codes than the first, so a medium found
 * there may have no row here. Rows are matched by code and not by position, since the codes have a
 * gap at 7.
 */
#pragma once
#include "base/types.h"
#include "refrig/common/martin_hou_equation.h"

// Coefficients of the classic refrigerants. Equations in °R, psia, ft³/lb and Btu/lb, transport fits in °C and SI
// units.

namespace refrig {

/// Degrees between 0 °F and 0 °R as each equation was fitted with them.
struct RankineOffsets {
  // Also decides where the curve ends: a temperature that gives more than the critical temperature
  // of the equation is refused. For R11 the end is (848.07 - 32 - 459.67) / 1.8 = 198.0 °C.
  double pressure_curve;  // saturation pressure and latent heat
  // Sets only the upper end of that search, 0.1 K below the critical temperature; the curve being
  // inverted still uses `pressure_curve`. The two are equal in each row. Were this one smaller by
  // more than 0.18, the search could ask for a pressure beyond the critical temperature and be
  // refused.
  double inverse_curve;   // saturation temperature
  // Used for the isotherm both when a pressure follows from a volume and when a volume is searched
  // for a pressure, so the two directions agree.
  double state;           // equation of state
  // Enters the ideal gas estimate and the test for the critical point. The volume itself is a root
  // of the isotherm taken with `state`, so this offset moves the start of the search rather than
  // its result.
  double volume;          // vapour volume
  // For R13 and R500 it is 0.02 greater than `pressure_curve`, so the liquid density reaches its
  // upper limit about 0.011 K before the saturation pressure does.
  double enthalpy;        // enthalpy and liquid density
  // Kept apart from `enthalpy` because the two differ for some media: R21 has 459.6 there and
  // 459.69 here.
  double entropy;
};

// One row of the main table. The rows use designated initialisers, which must follow the order of
// declaration, so moving a field here means moving it in each row. The constants of a row belong
// together: the enthalpy and entropy constants only make sense with the equation of state and the
// offsets beside them.
struct CfcRefrigerant {
  // The lookup takes the first row with this code, so a second row with the same code would be
  // ignored.
  Int medium;
  // The last term applies only while T is below f, as the logarithm needs a positive argument;
  // zeros for e and f switch it off. Where f is given it lies above the critical temperature, so
  // the term acts over the whole curve. Example: R12 at -29.79 °C is 438.078 °R and gives log10 p
  // = 39.884 - 7.845 - 32.944 + 2.072 = 1.167, about 14.7 psia.
  double vapour_pressure[6];  // log10 p = a + b/T + c·log10 T + d·T + e·(f - T)/T·log10(f - T)
  // The highest pressure for which a saturation temperature is given. Together with the critical
  // temperature it also tells when the volume search must start on the dense side.
  double critical_pressure;   // psia
  // Its critical temperature, in °R, also bounds the saturation pressure and the liquid density.
  // Its gas constant and covolume give the first guess of the volume search.
  MartinHou equation;
  // Added to the result of the isotherm before the conversion to SI, so they must stay in these
  // units.
  double enthalpy_constant, entropy_constant;  // Btu/lb, Btu/(lb °R)
  // Added after the conversion. A change shifts the values of one medium by the same amount
  // everywhere and leaves differences between two vapour states as they are.
  double enthalpy_offset, entropy_offset;      // kJ/kg, kJ/(kg K) to the reference state of this system
  // Two forms share this array. For R21 and R113 it holds a quadratic in °R, c0 + c1·T + c2·T²;
  // for the others a series in the cube root of 1 - T/Tc, with a square root term in the sixth
  // place and a squared term in the seventh. Example: R21 at 0 °C is 491.6 °R, so 116.380 - 15.273
  // - 12.108 = 89.0 lb/ft³, about 1426 kg/m³.
  double liquid_density[7];                    // lb/ft³; the first one is the critical density
  // A saturation temperature above this value is not used for the start either. It is a number of
  // its own and does not follow `equation.critical_temperature` when that changes.
  double critical_celsius;                     // where the search for a temperature from an entropy begins
  // One offset for all equations would shift results: with R21, 0 °C is 491.6 °R on the pressure
  // curve but 491.69 °R in the equation of state.
  RankineOffsets rankine;
};

// clang-format off
constexpr CfcRefrigerant cfc_refrigerants[] = {
    {
        .medium = 1,  // R11
        .vapour_pressure = {42.14702865, -4344.343807, -12.84596753, 0.0040083725, 0.0313605356, 862.07},
        .critical_pressure = 639.5,
        .equation = {
            .critical_temperature = 848.07,
            .gas_constant = 0.078117,
            .covolume = 0.0019,
            .decay = 4.5,
            .a = {-3.126759, -0.025341, 0.001687277, -2.35893e-05, 105750400},
            .b = {0.001318523, 4.875121e-05, -1.805062e-06, 2.448303e-08, -94721.03},
            .c = {-35.76999, 1.220367, 0, -0.0001478379, 0},
            .alpha = 580,
            .alpha_correction = 0,
            .heat_capacity = {0.023815, 0.0002798823, -2.123734e-07, 5.999018e-11, -336.80703},
        },
        .enthalpy_constant = 50.5418,
        .entropy_constant = -0.0918395,
        .enthalpy_offset = 165.9862,
        .entropy_offset = 0.8655,
        .liquid_density = {34.57, 57.63811, 43.6322, -42.82356, 36.70663, 0, 0},
        .critical_celsius = 198.0,
        .rankine = {459.67, 459.67, 459.67, 459.67, 459.67, 459.67},
    },
    {
        .medium = 2,  // R12
        .vapour_pressure = {39.88381727, -3436.632228, -12.47152228, 0.004730442442, 0, 0},
        .critical_pressure = 596.9,
        .equation = {
            .critical_temperature = 693.3,
            .gas_constant = 0.088734,
            .covolume = 0.0065093886,
            .decay = 5.475,
            .a = {-3.409727134, 0.06023944654, -0.000548737007, 0, 0},
            .b = {0.00159434848, -1.879618431e-05, 0, 3.468834e-09, 0},
            .c = {-56.7627671, 1.311399084, 0, -2.54390678e-05, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.0080945, 0.000332662, -2.413896e-07, 6.72363e-11, 0},
        },
        .enthalpy_constant = 39.556551,
        .entropy_constant = -0.016537936,
        .enthalpy_offset = 163.9452,
        .entropy_offset = 0.858,
        .liquid_density = {34.84, 53.341187, 0, 18.69137, 0, 21.98396, -3.150994},
        .critical_celsius = 112.0,
        .rankine = {459.7, 459.7, 459.7, 459.7, 459.7, 459.7},
    },
    {
        .medium = 3,  // R13
        .vapour_pressure = {25.96797498, -2709.538217, -7.172343913, 0.00254515398, 0.280301091, 546},
        .critical_pressure = 560.5561325,
        .equation = {
            .critical_temperature = 543.6,
            .gas_constant = 0.102728,
            .covolume = 0.0048,
            .decay = 4,
            .a = {-3.083417, 0.058854, -0.001026061, 5.290649e-06, 73786010},
            .b = {0.002341695, -5.671268e-05, 1.338679e-06, -7.395111e-09, -74355.65},
            .c = {-18.212643, 0.571958, 0, -3.874233e-05, 0},
            .alpha = 625,
            .alpha_correction = 0,
            .heat_capacity = {0.01602, 0.0002823, -1.159e-07, 0, 0},
        },
        .enthalpy_constant = 20.911,
        .entropy_constant = -0.05676,
        .enthalpy_offset = 156.1871,
        .entropy_offset = 0.8313,
        .liquid_density = {36.06996128, 54.395124, 0, 8.512776, 0, 25.879906, 9.589006},
        .critical_celsius = 28.83,
        .rankine = {459.67, 459.67, 459.67, 459.67, 459.69, 459.67},
    },
    {
        .medium = 4,  // R14
        .vapour_pressure = {20.71545389, -2467.505285, -4.69017025, 0.00064798076, 0.770707795, 424},
        .critical_pressure = 543.166115,
        .equation = {
            .critical_temperature = 409.5,
            .gas_constant = 0.1219336,
            .covolume = 0.0015,
            .decay = 4,
            .a = {-2.162959, 0.004404057, 0.0001921072, -4.481049e-06, 58388230},
            .b = {0.002135114, 1.282818e-05, -3.918263e-07, 9.062318e-09, -92639.23},
            .c = {-18.941131, 0.539776, 0, -4.836678e-05, 0},
            .alpha = 661.199997,
            .alpha_correction = 0,
            .heat_capacity = {0.0300559282, 0.00023704335, -2.85660077e-08, -2.95338805e-11, 0},
        },
        .enthalpy_constant = 86.102162,
        .entropy_constant = 0.36172528,
        .enthalpy_offset = 0.0,
        .entropy_offset = -1.2667,
        .liquid_density = {39.06, 69.568489, 4.5866114, 36.1716662, -8.058986, 0, 0},
        .critical_celsius = -45.65,
        .rankine = {459.69, 459.69, 459.69, 459.69, 459.69, 459.69},
    },
    {
        .medium = 5,  // R21
        .vapour_pressure = {42.7908, -4261.34, -13.0295, 0.0039851, 0, 0},
        .critical_pressure = 750,
        .equation = {
            .critical_temperature = 812.9,
            .gas_constant = 0.10427,
            .covolume = 0,
            .decay = 0,
            .a = {-7.316, -0.20382376, 0, 0, 0},
            .b = {0.0046421, 0.0003593, 0, 0, 0},
            .c = {0, 0, 0, 0, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.0427, 0.00014, 0, 0, 0},
        },
        .enthalpy_constant = 0,
        .entropy_constant = 0,
        .enthalpy_offset = 337.6828,
        .entropy_offset = 0.3798,
        .liquid_density = {116.37962, -0.03106808, -5.01e-05, 0, 0, 0, 0},
        .critical_celsius = 178.5,
        .rankine = {459.6, 459.6, 459.69, 459.69, 459.6, 459.69},
    },
    {
        .medium = 6,  // R22
        .vapour_pressure = {29.35754453, -3845.193152, -7.86103122, 0.002190939044, 0.4457467033, 686.1},
        .critical_pressure = 721.906,
        .equation = {
            .critical_temperature = 664.5,
            .gas_constant = 0.124098,
            .covolume = 0.002,
            .decay = 4.2,
            .a = {-4.353547, -0.017464, 0.002310142, -3.724044e-05, 136338700},
            .b = {0.002407252, 7.62789e-05, -3.605723e-06, 5.355465e-08, -167261.2},
            .c = {-44.066868, 1.483763, 0, -0.0001845051, 0},
            .alpha = 548.2,
            .alpha_correction = 0,
            .heat_capacity = {0.02812836, 0.0002255408, -6.509607e-08, 0, 257.341},
        },
        .enthalpy_constant = 62.4009,
        .entropy_constant = -0.0453335,
        .enthalpy_offset = 155.413,
        .entropy_offset = 0.8249,
        .liquid_density = {32.76, 54.634409, 36.74892, -22.2925657, 20.4732886, 0, 0},
        .critical_celsius = 96.01,
        .rankine = {459.69, 459.69, 459.69, 459.69, 459.69, 459.69},
    },
    {
        .medium = 8,  // R113
        .vapour_pressure = {33.0655, -4330.98, -9.2635, 0.0020539, 0, 0},
        .critical_pressure = 495,
        .equation = {
            .critical_temperature = 877,
            .gas_constant = 0.05728,
            .covolume = 0,
            .decay = 0,
            .a = {-4.035, -0.0214, 0, 0, 0},
            .b = {0.002618, 5e-05, 0, 0, 0},
            .c = {0, 0, 0, 0, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.07963, 0.0001159, 0, 0, 0},
        },
        .enthalpy_constant = 25.198,
        .entropy_constant = -0.40552,
        .enthalpy_offset = 166.3608,
        .entropy_offset = 0.8667,
        .liquid_density = {122.872, -0.0128, -6.36e-05, 0, 0, 0, 0},  // the third one lowers the density: 1621 kg/m³ at 0 °C
        .critical_celsius = 214.11,
        .rankine = {459.6, 459.6, 459.69, 459.69, 459.6, 459.69},
    },
    {
        .medium = 9,  // R114
        .vapour_pressure = {27.071306, -5113.7021, -6.3086761, 0.0006913003, 0.78142111, 768.35},
        .critical_pressure = 473.187,
        .equation = {
            .critical_temperature = 753.95,
            .gas_constant = 0.062780807,
            .covolume = 0.005914907,
            .decay = 3,
            .a = {-2.3856704, 0.034055687, -0.0003857481, 1.6017659e-06, 0},
            .b = {0.0010801207, -5.3336494e-06, 0, 6.2632341e-10, 0},
            .c = {-6.5643648, 0.16366057, 0, -1.0165314e-05, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.0175, 0.000349, -1.67e-07, 0, 0},
        },
        .enthalpy_constant = 25.33966211,
        .entropy_constant = -0.1151371756,
        .enthalpy_offset = 163.853,
        .entropy_offset = 0.8573,
        .liquid_density = {36.32, 61.146414, 0, 16.418015, 0, 17.476838, 1.119828},
        .critical_celsius = 145.7,
        .rankine = {459.69, 459.69, 459.69, 459.69, 459.69, 459.69},
    },
    {
        .medium = 10,  // R500
        .vapour_pressure = {17.780935, -3422.69717, -3.63691, 0.00050272207, 0.4629401, 695.57},
        .critical_pressure = 642.5169259,
        .equation = {
            .critical_temperature = 681.59,
            .gas_constant = 0.10805,
            .covolume = 0.006034229,
            .decay = 5.475,
            .a = {-4.549888, 0.08660634, -0.0008726016, -1.375958e-06, 0},
            .b = {0.002308415, -3.141665e-05, 0, 9.14957e-09, 0},
            .c = {-92.90748, 2.742282, 0, -0.0002102661, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.026803537, 0.00028373408, -9.71678926e-08, 0, 0},
        },
        .enthalpy_constant = 46.4734,
        .entropy_constant = -0.09012707564,
        .enthalpy_offset = 159.127,
        .entropy_offset = 0.8394,
        .liquid_density = {31, 43.562, 74.709, -87.583, 56.483, 0, 0},
        .critical_celsius = 105.5,
        .rankine = {459.67, 459.67, 459.69, 459.69, 459.69, 459.67},
    },
    {
        .medium = 11,  // R502
        .vapour_pressure = {10.64495494, -3671.153813, -0.36983496, -0.0017463519, 0.81611391, 654},
        .critical_pressure = 590.99954,
        .equation = {
            .critical_temperature = 639.56,
            .gas_constant = 0.096125,
            .covolume = 0.00167,
            .decay = 4.2,
            .a = {-3.2613344, 0.034866748, -0.00085765677, 8.8368967e-06, -38257766},
            .b = {0.0020576287, -8.6791313e-06, 7.0240549e-07, -7.9168095e-09, 55816.094},
            .c = {-24.24879, 0.33274779, 0.022412368, -0.00037167231, 1537837700},
            .alpha = 609,
            .alpha_correction = 7e-07,
            .heat_capacity = {0.020419, 0.0002996802, -1.409043e-07, 2.210861e-11, 64.058511},
        },
        .enthalpy_constant = 35.308,
        .entropy_constant = -0.07444,
        .enthalpy_offset = 158.0848,
        .entropy_offset = 0.8357,
        .liquid_density = {35, 53.48437, 63.86417, -70.08066, 48.47901, 0, 0},
        .critical_celsius = 82.16,
        .rankine = {459.67, 459.67, 459.67, 459.67, 459.67, 459.69},
    },
    {
        .medium = 12,  // C318
        .vapour_pressure = {15.63242, -4301.063, -2.128401, -0.00119759, 0.6625898, 714},
        .critical_pressure = 473.5053696,
        .equation = {
            .critical_temperature = 699.27,
            .gas_constant = 0.053645698,
            .covolume = 0.0060114165,
            .decay = 5,
            .a = {-1.8947274, 0.026479892, -0.00024565234, 6.0887086e-07, 0},
            .b = {0.00098484745, -6.862101e-06, 0, 8.269634e-10, 0},
            .c = {-28.542156, 0.66384636, 0, -3.849145e-05, 0},
            .alpha = 0,
            .alpha_correction = 0,
            .heat_capacity = {0.0225178157, 0.000369907814, -1.64842522e-07, 2.152780846e-11, 0},
        },
        .enthalpy_constant = 12.19214242,
        .entropy_constant = -0.16828871,
        .enthalpy_offset = 161.9221,
        .entropy_offset = 0.8498,
        .liquid_density = {38.7, 70.868318, 23.609759, 15.989182, -8.9243856, 0, 0},
        .critical_celsius = 115.32,
        .rankine = {459.69, 459.69, 459.69, 459.69, 459.69, 459.69},
    },
};
// clang-format on

/// Fits of the saturated liquid. `near` and `far` of the viscosity: factor, exponent per K, reference temperature in K.
struct CfcLiquid {
  // Codes 4, 5, 8 and 12 of the main table have no row here. The rows are filled by position, and
  // most fields are plain doubles, so a swapped pair of fields would compile without a word.
  Int medium;
  // T is in °C and must stay below the pole, where the root vanishes. R11 at 0 °C gives 0.719 +
  // 2.07/√198 = 0.866.
  double heat_capacity[3], pole;  // c0 + c1·T + c2/√(pole - T)
  // The density is the saturated liquid's in kg/m³. With 1400 kg/m³ R12 gives 3.03e-11·1400^2.94 +
  // 0.025, about 0.079.
  double conductivity[3];         // factor, power of the density, constant
  // Takes °C to the K of the viscosity terms, with the value each fit was made with. For R22 the
  // hundredth of a degree between 273.15 and 273.16 changes the `near` term by about 0.03 %.
  double kelvin_offset;
  // Each set describes an exponential that equals its factor at its reference temperature. The
  // `far` exponents are negative and the `near` ones positive, so the first fades with rising
  // temperature while the second grows towards the critical point.
  double far[3], near[3];
  // In each row `highest` lies below `pole`, which keeps the root in the heat capacity real; R22
  // comes closest, with 95 against 96.006. Widening a range has to respect this.
  Real lowest, highest;  // °C, of all three fits
};

// clang-format off
constexpr CfcLiquid cfc_liquids[] = {
    {1, {0.719, 0.00039, 2.07}, 198, {4.834e-09, 2.27, 0.012}, 273.15, {0.000933, -0.0066, 162.15}, {2.28e-05, 0.032, 316.97}, -100, 100},  // R11
    {2, {0.452, -0.00053, 5.02}, 112, {3.03e-11, 2.94, 0.025}, 273.15, {0.000472, -0.0051, 115.15}, {6.79e-05, 0.0265, 263.36}, -80, 100},  // R12
    {3, {0.504, -9.5e-05, 4.07}, 28.85, {6.22e-11, 2.85, 0.0191}, 273.15, {0.000281, -0.0049, 92.15}, {8.42e-05, 0.029, 211.7}, -100, 20},  // R13
    {6, {0.633, -0.00033, 5.28}, 96.006, {7.3e-11, 2.877, 0.036}, 273.16, {0.000435, -0.0045, 113.16}, {4.3e-05, 0.028, 252.41}, -80, 95},  // R22
    {9, {0.938, 0.00229, 0.168}, 145.7, {4.17e-10, 2.55, 0.016}, 273.16, {0.00073, -0.0077, 179.16}, {5.19e-05, 0.032, 296.93}, -40, 130},  // R114
    {10, {0.53, 0.0011, 5.73}, 105.5, {1.9e-10, 2.743, 0.027}, 273.16, {0.000835, -0.0081, 114.26}, {1.8e-05, 0.04, 259.66}, -60, 80},  // R500
    {11, {1.088, 0.0019, 0.815}, 82.161, {1.306e-10, 2.745, 0.026}, 273.15, {0.00079, -0.0098, 144.4}, {1.27e-05, 0.046, 247.73}, -80, 70},  // R502
};
// clang-format on

/// Fits of the vapour. Saturation temperatures and temperatures in °C.
struct CfcVapour {
  // The same seven codes as in the liquid table, again filled by position.
  Int medium;
  // The three terms are a constant, one over T and one over T², with T in K. R12 at 300 K gives
  // 753000 + 630000 - 8933, about 1.374 million.
  double viscosity[3];          // denominator by powers of 1/K
  // The shift keeps the base of the power positive: at the lower end of `viscosity_saturation` the
  // sum is still at least 40 in each row. A fractional power of a negative base would be no
  // number.
  double pressure_effect[3];    // factor per bar, shift and power of the saturation temperature
  // The first number is the value at 0 °C. R12 at 100 °C gives 0.00834 + 0.00502 + 0.00023 =
  // 0.01359.
  double conductivity[3];       // by powers of °C
  // Zero at the reference temperature and negative below it, since the powers are 1 or 3 and keep
  // the sign; a fractional power would fail there. R12 saturated at 50 °C gives 3.9e-10·79.79³,
  // about 0.0002.
  double saturation_effect[3];  // factor, power, reference saturation temperature
  // Needed by the viscosity, which is fitted in K, while the conductivity takes °C as it is.
  double kelvin_offset;
  // Each pair is lowest and highest in °C. The two saturation ranges agree except for R11, so one
  // cannot stand in for the other.
  Real viscosity_saturation[2], conductivity_saturation[2], conductivity_temperature[2];  // ranges
};
// A distance from the saturation temperature, not a temperature: for vapour saturated at 30 °C it
// is reached at 230 °C. The searches for a temperature from enthalpy or entropy reach 205 K above
// saturation, a little beyond it.
constexpr double most_cfc_superheat = 200;  // K

// clang-format off
constexpr CfcVapour cfc_vapours[] = {
    {1, {435300, 5.112e+08, -5.013e+10}, {1.32e-10, 50, 3.34}, {0.0067, 4.13e-05, 4e-10}, {6.8e-06, 1, 23.82}, 273.15, {0, 180}, {0, 280}, {0, 300}},  // R11
    {2, {753000, 1.89e+08, -8.04e+08}, {2.41e-09, 100, 2.86}, {0.00834, 5.02e-05, 2.3e-08}, {3.9e-10, 3, -29.79}, 273.15, {-50, 90}, {-50, 90}, {-50, 290}},  // R12
    {3, {411000, 3.287e+08, -2.8e+10}, {0.0001, 150, 0.86}, {0.01048, 6.18e-05, 1.18e-08}, {8.2e-10, 3, -81.45}, 273.15, {-100, 20}, {-100, 20}, {-100, 220}},  // R13
    {6, {619400, 2.396e+08, -7.61e+09}, {7.5e-07, 110, 1.7}, {0.00938, 6e-05, 0}, {2.8e-10, 3, -40.75}, 273.16, {-70, 85}, {-70, 85}, {-70, 270}},  // R22
    {9, {513600, 4.3412e+08, -4.2e+10}, {4.26e-07, 70, 1.91}, {0.00897, 5.49e-05, 2.8e-08}, {3.5e-10, 3, 3.77}, 273.16, {-20, 130}, {-20, 130}, {-20, 330}},  // R114
    {10, {657000, 2.146e+08, 4e+09}, {3e-07, 100, 1.9}, {0.00731, 4.4e-05, 2e-08}, {3.4e-10, 3, -33.5}, 273.16, {-50, 80}, {-50, 80}, {-50, 280}},  // R500
    {11, {700000, 1.927e+08, 2.04e+07}, {2.3e-07, 110, 2}, {0.01012, 5.7e-05, 5.14e-08}, {2.8e-10, 3, -45.42}, 273.15, {-70, 70}, {-70, 70}, {-70, 270}},  // R502
};
// clang-format on

}  // namespace refrig
