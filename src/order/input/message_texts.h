#pragma once
#include <string_view>

namespace order {

// Why an order could not be made, as its lists have always spelled it. The message number stands behind each text.
// clang-format off
constexpr std::string_view message_texts[] = {
    "Not supported by VurorUvi",                                  // 1
    "Error in data import",                                       // 2
    "Please make Order Document prior to mailing order !",        // 3
    "Order Mail cration failed",                                  // 4
    "Order Mail created OK",                                      // 5
    "File ZEvo.dat not present",                                  // 6
    "File OSInx.dat not present",                                 // 7
    "Lines error",                                                // 8
    "Error in selection of GLC parts",                            // 9
    "Selected Oil Cooler NOT present",                            // 10
    "Unit not supported by VurorUvi",                             // 11
    "",                                                           // 12
    "Refrigerant not supportet by VurorUvi",                      // 13
    "GLC chillers not supported by VurorUvi yet",                 // 14
    "Kelvaris not supported by VurorUvi yet",                     // 15
    "High stage unit below 100% load",                            // 16
    "Low stage unit below 100% load",                             // 17
    "Error messages received from DRAV1",                         // 18
    "Warning messages received from DRAV1",                       // 19
    "Low stage not supported by VurorUvi yet",                    // 20
    "No motor selected",                                          // 21
    "Not a standard oil cooler",                                  // 22
    "Not a standard GLC",                                         // 23
    "Some parts are not supported by VurorUvi",                   // 24
    "Error - No Oil Cooler selected",                             // 25
    "Error - Selected Oil Cooler NOT present",                    // 26
    "Error: No oil separator",                                    // 27
    "Data error",                                                 // 28
    "Data error, Not a GLC",                                      // 29
    "The selected approval is not supported for a GLC chiller",   // 30
    "The number of plates does not fit into the exhanger frame",  // 31
    "No motor selected in DRAV1",                                 // 32
    "Not a standard GLC Unit",                                    // 33
    "Not defined error",                                          // 34
    "Line ID Error",                                              // 35
    "Error in number of plates",                                  // 36
    "Selection error - please return to DRAV1",                   // 37
    "Version not included",                                       // 38
    "Selected oil cooler NOT present",                            // 39
    "NO oil cooler selected",                                     // 40
    "Selected motor not found in Database",                       // 41
    "File OSysimot.dat not present",                              // 42
    "Selected motor cannot be operated",                          // 43
    "Selection Error RFI-Filter",                                 // 44
    "Only R717",                                                  // 45
    "Cooling selection error. Please select cooling",             // 46
    "Error, Selection of empty line",                             // 47
    "Error, Line overflow",                                       // 48
    "Selection error",                                            // 49
    "Please return to Drav1",                                     // 50
    "File Pisind.dat not present",                                // 51
    "Error in IEC data",                                          // 52
    "Error in motor data or motor not included",                  // 53
    "Error GLC data Read file",                                   // 54
    "Error GLC data",                                             // 55
    "Error data for Condenser",                                   // 56
    "Error data for Evaporator",                                  // 57
    "Error Electric Panel",                                       // 58
    "Error - number of compressors invalid for VurorUvi",         // 59
    "Error - non-standard oil flow not valid for VurorUvi",       // 60
    "Combination of compressors is not a standard DUVR unit",     // 61
    "Schorch motors not supported by VurorUvi",                   // 62
    "Not a recognized YRN unit",                                  // 63
    "This product is not VQM classified",                         // 64
    "No economizer selected",                                     // 65
    "Data error, No approval",                                    // 66
    "DRAV1 Error",                                                // 67
    "DRAV1 Warning",                                              // 68
    "Selected motor not available",                               // 69
    "Economizer not supported for a standard GLC",                // 70
    "Number of int. coolers not equal to number of compressors",  // 71
    "Number of Economizers not equal to number of compressors",   // 72
    "Not a valid Ozlek block",                                    // 73
    "Number of Oil coolers not equal to number of compressors",   // 74
};
// clang-format on

}  // namespace order
