#include "records/message_catalogue.h"

namespace records {
namespace {

// The message number stands behind each text.
// clang-format off

constexpr std::string_view unit[] = {
    "Chiller Unit operating limits violated !",  // 1
    "",                                          // 2
};

constexpr std::string_view compressor_stage[] = {
    "oil unknown (xxxx ) - oil data not computed or checked !",          // 1
    "refrigerant unknown(xxxx ) - oil data not computed or checked !",   // 2
    "bearing oil data computation failed (cappa) !",                     // 3
    "oil mixture data computation error - no oil check !",               // 4
    "oil viscosity xxxxx cSt < min.(xxxxxx cSt) (best 20-50 cSt)",       // 5
    "oil temperature below minimum (xxxxxx deg.C)",                      // 6
    "NO oil validity check done for this refrigerant type !",            // 7
    "outdated oil system used - results NOT reliable !",                 // 8
    "oil cooler computation failed (transfer compressor) !",             // 9
    "oil not valid : Te-min. =xxxx.x deg.C !",                           // 10
    "too much refrigerant in oil: max. = xxxx.x %",                      // 11
    "built-in liquid separator too small !",                             // 12
    "illegal multiplicator in liquid separator computation",             // 13
    "oil/refrigerant combination invalid !",                             // 14
    "transfer use ONLY with this refrigerant !",                         // 15
    "compressor cannot start with chosen motor/starting mode !",         // 16
    "no motor found to match computed power consumption !",              // 17
    "no operating limits check for this compr./refrig. combination !",   // 18
    "no operating limits check for transfer computation !",              // 19
    "evaporating temperature too high ! (max=xxxx.x deg.C)",             // 20
    "evaporating temperature too low !  (min=xxxx.x deg.C)",             // 21
    "RPM is conditionally too high !    (max=xxxxxx rpm)",               // 22
    "RPM is too low !                   (min=xxxxxx rpm)",               // 23
    "RPM is too high !                  (max=xxxxxx rpm)",               // 24
    "condensing temperature too high !  (max=xxxx.x deg.C)",             // 25
    "condensing temperature too low !   (min=xxxx.x deg.C)",             // 26
    "pressure difference too high !     (max=xxxx.x bar)",               // 27
    "power consumption too high !       (max=xxxxx.x kW)",               // 28
    "pressure ratio too high !          (max=xxxx.x )",                  // 29
    "pressure ratio too high ! (TE/TC-limit=xxxx.x / xxxx.x deg.C)",     // 30
    "operating limits exceeded ! (TE/TC-limit=xxxx.x / xxxx.x deg.C)",   // 31
    "chosen VI not to be used for low stage application !",              // 32
    "ZPK system not to be used for low stage application !",             // 33
    "WQD system not to be used for high stage application !",            // 34
    "condensing temperature too low for ZPK ! (min=xxxxx.x deg.C)",      // 35
    "condensing temperature too high for ZPK ! (max=xxxxx.x deg.C)",     // 36
    "no operating limits check for this compr./refrig. combination !",   // 37
    "pressure ratio too low  ! (TE/TC-limit=xxxx.x / xxxx.x deg.C)",     // 38
    "low suction temp.(min=xxxxxx deg.C) - please raise superheat !",    // 39
    "discharge temp. high ! ( > xxxx deg.C) - please consult Norvale!",  // 40
    "not ZPK + economizer at current operation conditions !",            // 41
    "RPM is too low ! (low oil viscosity)",                              // 42
    "Oil cooler sec. side inlet temp. too high (max=xxxx.x deg.C) !",    // 43
    "not presently used  - 204/44",                                      // 44
    "Standard units not designed for booster or WQD appl.",              // 45
    "Economizer not to be used for booster application",                 // 46
    "Condensing temperature too high for refrigerant cooling !",         // 47
    "evaporating temperature too high for ZPK ! (max=xxxxx.x deg.C)",    // 48
    "ZPK and WQD not allowed for this refrigerant !",                    // 49
    "RPM > 3600 - please consult home office !",                         // 50
    "RPM < 2900 - please consult home office !",                         // 51
    " - currently not used -",                                           // 52
    "compressor NOT released for BOOSTER conditions !",                  // 53
    "cond. temp. too high for female drive ! (max= xxxxx.x deg.C)",      // 54
    "male rotor speed < xxxxx. RPM -  results not valid !",              // 55
    "840-920 RPM not valid for KRD-188 !",                               // 56
    "power consumption too high for belt drive ! (max= xxxxx kW)",       // 57
    "belt drive not allowed for this compressor !",                      // 58
    "suction superheat too high (max. 20 K) !",                          // 59
    "evaporating pressure too high ! (max=xxxx.x bar_a)",                // 60
    "evaporating pressure too low !  (min=xxxx.x bar_a)",                // 61
    "condensing pressure too high ! (max=xxxx.x bar_a)",                 // 62
    "condensing pressure too low !  (min=xxxx.x bar_a)",                 // 63
    "operating limits exceeded ! (PE/PC-limit=xxxx.x / xxxx.x bar_a)",   // 64
    "operating limits computation error !",                              // 65
    "operating limits violated - temperature/pressure !",                // 66
    "operating limits violated - RPM !",                                 // 67
    "no operating limits check for this compressor !",                   // 68
    "ZPK system not allowed for this compressor !",                      // 69
    "- not currently used (0070)",                                       // 70
    "- not currently used (0071)",                                       // 71
    "- not currently used (0072)",                                       // 72
    "- not currently used (0073)",                                       // 73
    "- not currently used (0074)",                                       // 74
    "- not currently used (0075)",                                       // 75
    "- not currently used (0076)",                                       // 76
    "- not currently used (0077)",                                       // 77
    "- not currently used (0078)",                                       // 78
    "discharge temperature too high ! (max. 105 deg.C)",                 // 79
    "power consumption too high for chosen (fixed) motor !",             // 80
    "oil separator check failed !",                                      // 81
    "oil separator too small for current operating conditions !",        // 82
    "fixed oil cooler too small for current operating conditions !",     // 83
    "keep current motor set - but motor not defined !",                  // 84
    "compressor not allowed to run at capcacity below 50% !",            // 85
    "pressure differential too low (min = xxxx bar) !",                  // 86
    "evaporating to condensing temperature difference too high !",       // 87
    "pressure difference too high (bearings) !",                         // 88
    "pressure difference too high (rotor deflection) !",                 // 89
    "no economizer type selected - see log !",                           // 90
    "please compute economizer separately (as evaporator)",              // 91
    "Side load not computable - stated saturation temp. too low !",      // 92
    "discharge superheat too low !      (min=xxxx.x K)",                 // 93
    "not uset yet",                                                      // 94
    "not uset yet",                                                      // 95
    "not uset yet",                                                      // 96
    "not uset yet",                                                      // 97
    "not uset yet",                                                      // 98
    "not uset yet",                                                      // 99
    "not uset yet",                                                      // 100
};

constexpr std::string_view evaporator[] = {
    "possible freezing risk - contact Head Office !",                   // 1
    "confirm choice of brine with Norvale heat exchanger group",        // 2
    "use oil with smaller viscosity (max. 100 Cpoise)",                 // 3
    "evaporating temp. to low (min=xxxx.x deg.C) - contact Norvale",    // 4
    "TDI adjusted - evaporator not fully utilized (too big) !",         // 5
    "results not valid (TC-TE < 2K) - use smaller exchanger",           // 6
    "small channel pressure drop for ammonia (<xxx.xx mbg.)",           // 7
    "secondary refrigerant not valid for this exchanger !",             // 8
    "special gasket material needed - contact Norvale",                 // 9
    "tube side speed too low  (min. =xxxx.xx m/s) !",                   // 10
    "tube side speed too high (max. =xxxx.xx m/s) !",                   // 11
    "shell side speed too low  (min. =xxxx.xx m/s) !",                  // 12
    "shell side speed too high (max. =xxxx.xx m/s) !",                  // 13
    "shell side speed too high (tube vibra.)-reduce flow !",            // 14
    "",                                                                 // 15
    "number of cassettes < minimum (xxxx ) - results invalid !",        // 16
    "liquid height too low  (min. =xxxx.xx m) !",                       // 17
    "nozzle velocity ( xxxx m/s) out of range [20....35 m/s]",          // 18
    "nozzle/distributor - no solution found !",                         // 19
    "not currently used (0204-20)",                                     // 20
    "built-in liquid separator too small !",                            // 21
    "invalid multiplier in liquid separator computation",               // 22
    "error in built-in liquid separator computation !",                 // 23
    "oil rectifier computation error !",                                // 24
    "TDI < 10 K - therm. valve problem !",                              // 25
    "TDI < 6 K - therm. valve problem !",                               // 26
    "external RE < 150 - results not reliable !",                       // 27
    "internal RE < 20 - results not reliable !",                        // 28
    "fallback to simple pool boiling computation !",                    // 29
    "internal flow PR > 80  - results not reliable !",                  // 30
    "internal flow 2320 < RE <10000 - results not reliable !",          // 31
    "dimensions outside limits or heat coefficient error (xxxxx  )",    // 32
    "massflux ( xxxx kg/m2s) out of range - [60..300 kg/m2s]",          // 33
    "wall temperature low !  (xxxx.xx deg.C)",                          // 34
    "neg. evap. temp. invalid for outside flooded evap. !",             // 35
    "refrig. as brine phase change during temp. rise/drop !",           // 36
    "sec. ref. outside limits !(TF/DT-limit =xxxx.xx / xxxx.xx d.C)",   // 37
    "sec. speed high - increase connections or use bigger exchanger",   // 38
    "refrigerant error in nozzle velocity computation",                 // 39
    "geometry error in nozzle velocity computation",                    // 40
    "inlet velocity too high - max 10 m/s",                             // 41
    "nozzle outside limit  -  contact Norvale",                         // 42
    "combination of refrig./size of GKNW has to be validated by VELD",  // 43
    "number of cassettes too large - max. xxxx !",                      // 44
    "primary side outlet speed too high - use bigger exchanger !",      // 45
    "primary side pressure loss higher than available liquid head !",   // 46
    "number of cassettes (cond. + oilcooler) too large - max. xxxx !",  // 47
    "sec.speed too high(>xxxx. m/s)-use double conn. or bigger exch.",  // 48
    "plate material not valid for this secondary refrigerant !",        // 49
    "brine side channel pressure loss too small (<xxxx.x mbg.)",        // 50
    "use A-254 or Titanium with Chloride Brine !",                      // 51
    "K-service > xxxxx - please raise margin",                          // 52
    "L-type cassettes not valid for this exchanger",                    // 53
    "too many cassettes for KT53 (max. xxxxx)",                         // 54
    "evaporating temperature invalid for KT53/water",                   // 55
    "WFOB-M10 - too many cassettes (max. xxxx)",                        // 56
    "brine side maldistribution high - use double connection",          // 57
    "brine side maldistribution too high - use other exchanger",        // 58
    "refrigerant side maldistribution high - use double connection",    // 59
    "refrigerant side maldistribution too high - use other exchanger",  // 60
    "brine side port loss high - use double connection",                // 61
    "brine side port loss too high - use other exchanger",              // 62
    "minimum suction superheat xxxx.x K",                               // 63
    "minimum mean temperature difference xxxx K",                       // 64
    "minimum leaving temperature difference xxxx K",                    // 65
    "H-cassettes not allowed for WFOB-MK15 !",                          // 66
    "Prandl number outside limits (0.6-1000) value xxxxxx",             // 67
    "Geometry outside computation validity limits",                     // 68
    "XML-generation - primary/secondary refrigerant error",             // 69
    "largest exchanger too small !",                                    // 70
};

constexpr std::string_view ice_machine[] = {
    "drum speed out of range (0.6 to 3.6 rpm) - value = xxxxx rpm !",  // 1
    "evaporating temperature < minimum = -36.0 deg.C !",               // 2
    "evaporating temperature > maximum = -11.0 deg.C !",               // 3
    "ice thickness < minnumum = 1.5 mm !",                             // 4
    "ice thickness in range 1.5 to 1.8 mm - please contact Norvale!",  // 5
};

constexpr std::string_view condenser[] = {
    "hot vapour inlet temp.> max.(xxxxx d.C.) - reduced to compute !",   // 1
    "not used yet",                                                      // 2
    "not used yet",                                                      // 3
    "not used yet",                                                      // 4
    "not used yet",                                                      // 5
    "results not valid (TC-TE < 2K) - use smaller exchanger",            // 6
    "not uset yet",                                                      // 7
    "secondary refrigerant not valid for this exchanger !",              // 8
    "special gasket material needed - contact Norvale",                  // 9
    "tube side speed too low  (min. =xxxx.xx m/s) !",                    // 10
    "tube side speed too high (max. =xxxx.xx m/s) !",                    // 11
    "shell side speed too low  (min. =xxxx.xx m/s) !",                   // 12
    "shell side speed too high (max. =xxxx.xx m/s) !",                   // 13
    "shell side speed too high (tube vibra.)-reduce flow !",             // 14
    "",                                                                  // 15
    "number of cassettes < minimum (xxxx ) - results invalid !",         // 16
    "NOT USED YET",                                                      // 17
    "RESERVED FOR SPECIAL CONDENSER USE",                                // 18
    "RESERVED FOR SPECIAL CONDENSER USE",                                // 19
    "distance liquid surface to suction slot too small",                 // 20
    "built-in liquid separator too small !",                             // 21
    "invalid multiplier in liquid separator computation",                // 22
    "error in built-in liquid separator computation !",                  // 23
    "oil rectifier computation error !",                                 // 24
    "TDI < 10 K - therm. valve problem !",                               // 25
    "TDI < 6 K - therm. valve problem !",                                // 26
    "external RE < 150 - results not reliable !",                        // 27
    "internal RE < 20 - results not reliable !",                         // 28
    "fallback to simple pool boiling computation !",                     // 29
    "internal flow PR > 80  - results not reliable !",                   // 30
    "internal flow 2320 < RE <10000 - results not reliable !",           // 31
    "dimensions outside limit /heat coefficient (kom = xxxx )",          // 32
    "massflux ( xxxx kg/m2s) out of range - [60..300 kg/m2s]",           // 33
    "tube wall temperature low !  (xxxx.xx deg.C)",                      // 34
    "neg. evap. temp. invalid for outside flooded evap. !",              // 35
    "refrig. as brine phase change during temp. rise/drop !",            // 36
    "sec. ref. outside limits !(TF/DT-limit =xxxx.xx / xxxx.xx d.C)",    // 37
    "sec. speed high - increase connections or use bigger exchanger",    // 38
    "refrigerant error in nozzle velocity computation",                  // 39
    "geometry error in nozzle velocity computation",                     // 40
    "inlet velocity too high - max 10 m/s",                              // 41
    "not uset yet",                                                      // 42
    "combination of refrig./size of GKNW must be validated by NORVALE",  // 43
    "number of cassettes too large - max. xxxx !",                       // 44
    "primary side inlet speed too high - use bigger exchanger !",        // 45
    "not uset yet",                                                      // 46
    "number of cassettes (cond. + oilcooler) too large - max. xxxx !",   // 47
    "not uset yet",                                                      // 48
    "plate material not valid for this secondary refrigerant !",         // 49
    "brine side channel pressure loss too small (<xxxx.x mbg.)",         // 50
    "use A-254 or Titanium with Chloride Brine !",                       // 51
    "K-service > xxxxx - please raise margin",                           // 52
    "L-type cassettes not valid for this exchanger",                     // 53
    "too many cassettes for KT53 (max. xxxxx)",                          // 54
    "not used - 55",                                                     // 55
    "not used - 56",                                                     // 56
    "brine side maldistribution high - use double connection",           // 57
    "brine side maldistribution too high - use other exchanger",         // 58
    "refrigerant side maldistribution high - use double connection",     // 59
    "refrigerant side maldistribution too high - use other exchanger",   // 60
    "brine side port loss high - use double connection",                 // 61
    "brine side port loss too high - use other exchanger",               // 62
    "not used yet",                                                      // 63
    "not used yet",                                                      // 64
    "not used yet",                                                      // 65
    "not uset yet",                                                      // 66
    "not used yet",                                                      // 67
    "not used yet",                                                      // 68
    "XML-generation - primary/secondary refrigerant error",              // 69
    "largest exchanger too small !",                                     // 70
};

constexpr std::string_view subcooler[] = {
    "tube side speed too low  (min. =xxxx.xx m/s) !",                   // 1
    "tube side speed too high (max. =xxxx.xx m/s) !",                   // 2
    "shell side speed too low  (min. =xxxx.xx m/s) !",                  // 3
    "shell side speed too high (max. =xxxx.xx m/s) !",                  // 4
    "shell side speed too high (tube vibra.)-reduce flow !",            // 5
    "NOT USED YET",                                                     // 6
    "NOT USED YET",                                                     // 7
    "NOT USED YET",                                                     // 8
    "sec. ref. outside limits !(TF/DT-limit =xxxx.xx / xxxx.xx d.C)",   // 9
    "tube wall temperature low !  (xxxx.xx deg.C)",                     // 10
    "refrig. as brine phase change during temp. rise/drop !",           // 11
    "dimensions outside limit / heat coefficient (kom = xxxx )",        // 12
    "dimensions outside limit / pressure loss  (kom = xxxx )",          // 13
    "prim.ref. outside limits bimbam !(TF/DT-limit =xxxx / xxxx d.C)",  // 14
    "internal RE < 20 - results not reliable !",                        // 15
    "external RE < xxxx - results not reliable !",                      // 16
    "internal flow PR > 80  - results not reliable !",                  // 17
    "RE unreliable for water (2320 < RE <10000)",                       // 18
    "not currently used (prev. re-out low)",                            // 19
    "data outside limits - results unreliable ! xxxx",                  // 20
    "not used yet",                                                     // 21
    "not used yet",                                                     // 22
    "not used yet",                                                     // 23
    "not uset yet",                                                     // 24
    "not used yet",                                                     // 25
    "not used yet",                                                     // 26
    "not used yet",                                                     // 27
    "not used yet",                                                     // 28
    "not used yet",                                                     // 29
    "not uset yet",                                                     // 30
    "not used yet",                                                     // 31
    "not used yet",                                                     // 32
    "not used yet",                                                     // 33
    "not uset yet",                                                     // 34
    "not used yet",                                                     // 35
    "not used yet",                                                     // 36
    "not used yet",                                                     // 37
    "not used yet",                                                     // 38
    "not used yet",                                                     // 39
    "geometry error in nozzle velocity computation",                    // 40
    "inlet velocity too high - max 10 m/s",                             // 41
    "not used yet",                                                     // 42
    "not used yet",                                                     // 43
    "not uset yet",                                                     // 44
    "not used yet",                                                     // 45
    "not used yet",                                                     // 46
    "not used yet",                                                     // 47
    "not used yet",                                                     // 48
    "plate material not valid for this secondary refrigerant !",        // 49
    "not uset yet",                                                     // 50
    "use A-254 or Titanium with Chloride Brine !",                      // 51
    "K-service > xxxxx - please raise margin",                          // 52
    "L-type cassettes not valid for this exchanger",                    // 53
    "too many cassettes for KT53 (max. xxxxx)",                         // 54
    "not used - 55",                                                    // 55
    "not used - 56",                                                    // 56
    "not used yet",                                                     // 57
    "not used yet",                                                     // 58
    "not used yet",                                                     // 59
    "not used yet",                                                     // 60
};

constexpr std::string_view desuperheater[] = {
    "tube side speed too low  (min. =xxxx.xx m/s) !",                  // 1
    "tube side speed too high (max. =xxxx.xx m/s) !",                  // 2
    "shell side speed too low  (min. =xxxx.xx m/s) !",                 // 3
    "shell side speed too high (max. =xxxx.xx m/s) !",                 // 4
    "shell side speed too high (tube vibra.)-reduce flow !",           // 5
    "NOT USED YET",                                                    // 6
    "NOT USED YET",                                                    // 7
    "NOT USED YET",                                                    // 8
    "sec. ref. outside limits !(TF/DT-limit =xxxx.xx / xxxx.xx d.C)",  // 9
    "tube wall temperature low !  (xxxx.xx deg.C)",                    // 10
    "refrig. as brine phase change during temp. rise/drop !",          // 11
    "dimensions outside limit / heat coefficient (kom = xxxx )",       // 12
    "dimensions outside limit / pressure loss  (kom = xxxx )",         // 13
    "prim.ref. outside limits !(TF/DT-limit =xxxx / xxxx d.C)",        // 14
    "internal RE < 20 - results not reliable !",                       // 15
    "external RE < xxxx - results not reliable !",                     // 16
    "internal flow PR > 80  - results not reliable !",                 // 17
    "RE unreliable for water",                                         // 18
    "not used yet",                                                    // 19
    "data outside limits - results unreliable ! xxxx",                 // 20
    "not used yet",                                                    // 21
    "not used yet",                                                    // 22
    "not used yet",                                                    // 23
    "not used yet",                                                    // 24
    "not used yet",                                                    // 25
    "not uset yet",                                                    // 26
    "not used yet",                                                    // 27
    "not used yet",                                                    // 28
    "not used yet",                                                    // 29
    "not uset yet",                                                    // 30
    "not used yet",                                                    // 31
    "not used yet",                                                    // 32
    "not used yet",                                                    // 33
    "not uset yet",                                                    // 34
    "not used yet",                                                    // 35
    "not used yet",                                                    // 36
    "not used yet",                                                    // 37
    "not used yet",                                                    // 38
    "not used yet",                                                    // 39
    "geometry error in nozzle velocity computation",                   // 40
    "inlet velocity too high - max 10 m/s",                            // 41
    "not used yet",                                                    // 42
    "not used yet",                                                    // 43
    "not uset yet",                                                    // 44
    "not used yet",                                                    // 45
    "not used yet",                                                    // 46
    "not used yet",                                                    // 47
    "not used yet",                                                    // 48
    "not used yet",                                                    // 49
    "not uset yet",                                                    // 50
};

constexpr std::string_view oil_cooler[] = {
    "no oil cooler types for this compressor !",                       // 1
    "please compute oil cooler separately (as subcooler)",             // 2
    "no oil cooler type selected - see log !",                         // 3
    "secondary refrig. velocity may cause problems (min. 0.7 m/s).",   // 4
    "please raise water/brine flow !",                                 // 5
    "secondary refrig. velocity may cause problems (max. 2.7 m/s).",   // 6
    "please lower water/brine flow !",                                 // 7
    "secondary side tu < ti - please check !",                         // 8
    "no oil cooler selected due to impossible conditions (tw>toil).",  // 9
    "no oil cooler selected due to impossible conditions (tw > t2).",  // 10
    "please consult Norvale !",                                        // 11
    "no oil cooler types for this compressor !",                       // 12
    "please compute oil cooler separately (as evaporator)!",           // 13
    "no oil cooler type selected - see log !",                         // 14
    "no oil cooler selected due to impossible conditions (tc>toil).",  // 15
    "no oil cooler preselected - please run full load to select !",    // 16
    "not currently used (prev. reout< 4.)",                            // 17
    "iteration limit exceeded !",                                      // 18
    "problem reading grouping in output file !",                       // 19
    "XML-generation - primary/secondary refrigerant error",            // 20
    "",                                                                // 21
    "",                                                                // 22
    "",                                                                // 23
    "",                                                                // 24
    "",                                                                // 25
    "",                                                                // 26
    "",                                                                // 27
    "",                                                                // 28
    "",                                                                // 29
    "",                                                                // 30
    "not used yet",                                                    // 31
    "not used yet",                                                    // 32
    "not used yet",                                                    // 33
    "not used yet",                                                    // 34
    "not used yet",                                                    // 35
    "not uset yet",                                                    // 36
    "not used yet",                                                    // 37
    "not used yet",                                                    // 38
    "not used yet",                                                    // 39
    "not uset yet",                                                    // 40
    "not used yet",                                                    // 41
    "not used yet",                                                    // 42
    "not used yet",                                                    // 43
    "not used yet",                                                    // 44
    "not used yet",                                                    // 45
    "not uset yet",                                                    // 46
    "not used yet",                                                    // 47
    "not used yet",                                                    // 48
    "not used yet",                                                    // 49
    "not uset yet",                                                    // 50
    "use A-254 or Titanium with Chloride Brine !",                     // 51
    "K-service > xxxxx - please raise margin",                         // 52
    "L-type cassettes not valid for this exchanger",                   // 53
    "too many cassettes for KT53 (max. xxxxx)",                        // 54
    "oil cooler cassettes > xxxx - contact Head Office",               // 55
    "not used - 56",                                                   // 56
    "not used yet",                                                    // 57
    "not used yet",                                                    // 58
    "not used yet",                                                    // 59
    "not uset yet",                                                    // 60
};

constexpr std::string_view economizer[] = {
    "no economizer type selected - see log !",                       // 1
    "please compute economizer separately (as evaporator)",          // 2
    "no economizer preselected - please run full load to select !",  // 3
    "",                                                              // 4
};

constexpr std::string_view interstage_cooler[] = {
    "inlet velocity too high - max 10 m/s",                          // 1
    "cascade interstage cooler computation failed !",                // 2
    "cascade interstage cooler calc. failed - try bigger cooler !",  // 3
    "oil rectifier computation error !",                             // 4
    "geometry error in nozzle velocity computation",                 // 5
    "error in interstage built-in liquid separator computation !",   // 6
    "HJTV 40**** only allowed with R717 on evaporting side !",       // 7
    "not used yet",                                                  // 8
    "not used yet",                                                  // 9
    "not uset yet",                                                  // 10
};
// clang-format on

constexpr MessageTexts section_of_slot[] = {
    {},                 // 0
    unit,               // 1
    compressor_stage,   // 2
    compressor_stage,   // 3
    evaporator,         // 4
    ice_machine,        // 5
    condenser,          // 6
    subcooler,          // 7
    desuperheater,      // 8
    subcooler,          // 9
    subcooler,          // 10
    oil_cooler,         // 11
    oil_cooler,         // 12
    economizer,         // 13
    economizer,         // 14
    interstage_cooler,  // 15
    evaporator,         // 16
    evaporator,         // 17
    subcooler,          // 18
    subcooler,          // 19
    evaporator,         // 20
    subcooler,          // 21
    evaporator,         // 22
    evaporator,         // 23
    {},                 // 24
    {},                 // 25
    {},                 // 26
    {},                 // 27
    evaporator,         // 28
    evaporator,         // 29
    evaporator,         // 30
};

}  // namespace

MessageTexts warning_texts(Int slot) {
  return slot >= 1 && slot <= 30 ? section_of_slot[slot] : MessageTexts();
}

}  // namespace records
