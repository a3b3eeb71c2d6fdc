/*
 * Looks up the fixed note texts for a numbered slot of the catalogue. The texts sit in constant
 * tables, one for each kind of equipment, and a further table maps a slot number to one of them,
 * so several slots can share the same texts. A caller passes a slot to note_texts and gets back
 * that slot's list, or a default-constructed MessageTexts when the slot has none. Within a list,
 * position carries the meaning: message n is element n - 1. Everything is constexpr, so the tables
 * need no setup call and are ready even while other static objects are being initialised.
 */
#include "records/message_catalogue.h"

namespace records {
namespace {

// The message number stands behind each text.
// clang-format off

constexpr std::string_view unit[] = {
    "Not a standard Glacorin - please contact NORVALE !",              // 1
    "NB: ICF valve to be replaced by ICM due to capacity (non-std.)",  // 2
};

// Shared by slots 2 and 3, so an edit here shows in both. Message numbers start at 1 and array
// indexes at 0: message 42, the 50 % minimum load note, is element 41. Add texts by filling the
// empty entries 109 and 110 or by appending, because an insertion shifts the number of each later
// text. Messages 105 to 108 are one statement cut into four pieces and make sense only together
// and in that order. Number 108 brings its own leading space, while 106 and 107 do not, so joining
// the pieces needs a separator before those two.
constexpr std::string_view compressor_stage[] = {
    "drive form reset - input not valid",                               // 1
    "economizer type reset - input not valid",                          // 2
    "oil cooling type reset - input not valid",                         // 3
    "load reset to 100% - part load not allowed",                       // 4
    "oil cooler option(s) modified - some input not valid",             // 5
    "useful superheat set to zero for flooded evaporator",              // 6
    "load corrected",                                                   // 7
    "internal reference efficiencies used",                             // 8
    "efficiencies corrected (fv=xxx.xxx - fs=xxx.xxx )",                // 9
    "min. load discharge temperature approximate only",                 // 10
    "interstage bypass activated !",                                    // 11
    "side load adjusted - wanted capacity cannot be achieved !",        // 12
    "economizer port max. possible load reached !",                     // 13
    "economizer port critical flow rate reached !",                     // 14
    "min. load oil cooler capacity may be high when port is fixed !",   // 15
    "oil/refrigerant mix. computation failed - pure oil used !",        // 16
    "non standard oil separator required !",                            // 17
    "no oil separator selected - OVERSIZE SEPARATOR NEEDED !",          // 18
    "oil cooling not necessary at this oil inlet temperature !",        // 19
    "NO oil validity check done for this oil type !",                   // 20
    "no sound level computation - compressor data in error",            // 21
    "no sound level computation - no computation for partload",         // 22
    "no sound level computation - sound \"box\" dimensions in error",   // 23
    "no sound level computation - motor data error or data not def.",   // 24
    "motor size corrected - too small for computed power cons.",        // 25
    "sound level computation - failed !",                               // 26
    "oil cooler selection data reset - input invalid !",                // 27
    "no starting torque check - compressor data not available !",       // 28
    "no starting torque check - motor data not available !",            // 29
    "max. equal. temp. computation error - CHECK BEFORE ORDERING !",    // 30
    "external reference efficiencies used",                             // 31
    "user defined oil flow !",                                          // 32
    "no oil separator sel. due to oil flow-OVERSIZE SEPARATOR NEEDED",  // 33
    "pure oil always used for transfer computation !",                  // 34
    "Product Manager MUST approve prior to order !",                    // 35
    "no kelvaris partload solution without violating speed range !",    // 36
    "please observe that partload data are approximate only !",         // 37
    "no noise data available for motor - compressor only computed !",   // 38
    "no operating limits check for LPG",                                // 39
    "the oil pump must run continuously during operation !",            // 40
    "belt drive max. power consumption not checked !",                  // 41
    "at current conditions the min. load is 50 % (10 K superheat)",     // 42
    "please notice min. load discharge temperature (max xxxx deg.C)",   // 43
    "supplementary cooling is necessary (BOCK Capacity data)",          // 44
    "Motor-1 needed !",                                                 // 45
    "AC port required !",                                               // 46
    "Special valve for balancing pressure to be mounted !",             // 47
    "RPM < xxxxxx - Kelvaris PRELIMINARY data - use with caution !",    // 48
    "not finally released - in case of order contact Head Office",      // 49
    "no interstage cooler selection in part load.",                     // 50
    "no interstage cooler selected - max. capacity exceeded",           // 51
    "no interstage cooler selected for current refrigerant",            // 52
    "starting torque check - no motor data available !",                // 53
    "refrigerant cooled oil cooler not selectable for R744 !",          // 54
    "oil PAO100 most suitable for small screw compr. ,e.g. NRV-110",    // 55
    "oil carryover computation failed !",                               // 56
    "no economizer performance gain !",                                 // 57
    "sound level computation - no data available for this compressor",  // 58
    "block,package and refrigerant combination not approved for ZPK",   // 59
    "starting torque check - no check for this compr./refrigerant",     // 60
    "no oil separator defined for compressor",                          // 61
    "user defined oil data !",                                          // 62
    "outphased eco. computation model used - results approx. only !",   // 63
    "no motor defined - no power consumption check !",                  // 64
    "low equalization temperature (xxxxxx deg.C) !",                    // 65
    "cascade interstage cooler min. MTD (xxxx. K) reached !",           // 66
    "compressor not recognized - chiller physical data not computed",   // 67
    "motor not recognized - chiller physical data not computed",        // 68
    "min. VSD load - lower load possible by slide valve adjustment",    // 69
    "built-in liquid separator computation outside range",              // 70
    "liq. separator inlet speed too high (xxx.x m/s) - max=xxx.x m/s",  // 71
    "external liquid subcoling presumed (value negative) !",            // 72
    "chiller length approximate (IEC build size not found)",            // 73
    "oil liquid carry-over > 20 PPM - select larger oil separator !",   // 74
    "pressure diff. between eco. and LP side is low - take care !",     // 75
    "suction temperature reset above dew line !",                       // 76
    "outdated oil system used - oil data approximate only !",           // 77
    "part load map not set - compressor unknown !",                     // 78
    "compute as BOOSTER at this condensing temperature !",              // 79
    "chosen motor may be bigger than needed",                           // 80
    "please verify power consumption in Tenvolik (Pi < 1.9)",           // 81
    "motor size corrected - too small for required torque !",           // 82
    "please check chiller length taking desuperheater into account",    // 83
    "oil separator not required for MEQT (te >= xxxx.x deg.C)",         // 84
    "oil separator required for MEQT (te < xxxx.x deg.C)",              // 85
    "please check chiller length due to oversize oil separator",        // 86
    "GLC mech. exp. valve-outside ref.limits - selecting electronic",   // 87
    "GLC mech. exp. valve-refrigerant error  - selecting electronic",   // 88
    "no GLC mech. expansion valve found - using electronic valve",      // 89
    "GLC electronic expansion valve - refrigerant error - none found",  // 90
    "no GLC expansion valve selected - none found",                     // 91
    "motor efficiency is approximate only",                             // 92
    "operating limits computation error !",                             // 93
    "GLC - non standard unit height !",                                 // 94
    "low stage discharge temperature approximate only",                 // 95
    "other NRV compressor comment !",                                   // 96
    "high discharge port pressure drop - oversize port needed !",       // 97
    "COMPRESSOR STOPPED !",                                             // 98
    "non standard motor for this compressor - select adapter flange",   // 99
    "LIOC feed pressure too low !",                                     // 100
    "Mordavi startup pressurizing kit necessary !",                     // 101
    "load raised to minimum possible (xxxx.x %)",                       // 102
    "compressor running intermittently - load below min.(xxxx.x %)",    // 103
    "please check oil cooler sec. side inlet temp.(max xxx.x deg.C)",   // 104
    "this refrigerant is non-standard - NOT recommended in plants",     // 105
    "with flooded evaporators or condensers or in plants",              // 106
    "with high or low pressure receivers.Only POE oil is recommended",  // 107
    " to ensure adequate solubility and miscibility.",                  // 108
    "",                                                                 // 109
    "",                                                                 // 110
};

// Ten slots use this table: 4, 15, 16, 17, 20, 22, 23, 28, 29 and 30. A wording meant for one of
// them needs a table of its own and a changed slot entry, or the other nine change too. Message 34
// is a filler that keeps 35 and later at their numbers, so it must not be deleted. Entries 47 to
// 60 are empty strings but still count towards the 60 elements, so the length does not tell how
// many messages have wording. The runs of x, as in message 31, are plain characters of the stored
// text, not format specifiers.
constexpr std::string_view evaporator[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",        // 1
    "small channel pressure drop for ammonia (<xxx.xx mbg.)",           // 2
    "pres. loss ( xxxx ) distributor < 0.8 bar - contact Norvale",      // 3
    "brine concentration adjusted by program due to freezing risk",     // 4
    "pressure drop in expansion valve too low",                         // 5
    "possibly expansion valve pres. loss too low: xxxx.x % of dPtot",   // 6
    "tube vibration - add baffles or reduce flow !",                    // 7
    "remember intermediate baffles due to vibration !",                 // 8
    "margin reset - input value not valid !",                           // 9
    "secondary refrigerant velocity too high - contact Norvale",        // 10
    "TDI adjusted - evaporator not fully utilized (too big) !",         // 11
    "tube vibration - add baffels or reduce flow !",                    // 12
    "secondary refrigerant is superheated vapour !",                    // 13
    "no nozzle velocity computation !",                                 // 14
    "no speed limit check performed !",                                 // 15
    "oil rectifier: none selected (capacity)",                          // 16
    "oil rectifier: none selected (pressure loss)",                     // 17
    "oil rectifier: refrigerant error (xxxxx)",                         // 18
    "oil rectifier: geometry error (xxxxx)",                            // 19
    "oil rectifier: gas speed low (xxx.x m/s)",                         // 20
    "oil rectifier: refrigerant computation error !",                   // 21
    "no vibration analysis performed !",                                // 22
    "tube/refrigerant combination not supported - use with care !",     // 23
    "GLC - oversize liquid separator selected !",                       // 24
    "GLC - no liquid separator check !",                                // 25
    "GLC - primary pressure loss heigh - non standard unit height !",   // 26
    "built-in liquid separator computation outside range",              // 27
    "liq. separator inlet speed too high (xxx.x m/s) - max=xxx.x m/s",  // 28
    "largest exchanger found may be too small !",                       // 29
    "design conditions out of range !",                                 // 30
    "evaporator size raised xxxx. % due to liquid separator limits",    // 31
    "cassette no. too high (>xxxx ) - please use double connections",   // 32
    "oil rectifier: please check tube speed !",                         // 33
    "not currently used - 205/34",                                      // 34
    "number of cassettes raised to minimum (xxxxx ) !",                 // 35
    "capacity reduced due to refrigerant pressure loss > liquid head",  // 36
    "standard liquid separator requires HP receiver",                   // 37
    "unit height may be reduced by reducing \"Max. Liquid Head\"",      // 38
    "brine concentration adjusted down to highest possible(eutectic)",  // 39
    "for closed clean systems only !",                                  // 40
    "oil rectifier: outlet speed low (xxx.x m/s)",                      // 41
    "cascade interstage cooler min. MTD (xxxx. K) reached !",           // 42
    "suitable for closed systems only (dp-channel < xxxx.x mbg.)",      // 43
    "nucleate boiling multiplier automatically disabled",               // 44
    "secondary side outlet temp. modified - small approach !",          // 45
    "please check design pressure with Head Office !",                  // 46
    "",                                                                 // 47
    "",                                                                 // 48
    "",                                                                 // 49
    "",                                                                 // 50
    "",                                                                 // 51
    "",                                                                 // 52
    "",                                                                 // 53
    "",                                                                 // 54
    "",                                                                 // 55
    "",                                                                 // 56
    "",                                                                 // 57
    "",                                                                 // 58
    "",                                                                 // 59
    "",                                                                 // 60
};

// Used by slot 5 alone. The speed bounds in messages 1 and 2 are part of the wording and are not
// computed from anything here, so a changed limit has to be edited in the text by hand. In both,
// the run of x stands between the bounds: for message 1 a speed of 3.3 would lie inside 3.0 to
// 3.6, and for message 2 a speed of 0.65 would lie inside 0.6 to 0.72. Message 3 lists three fixed
// speeds and has no run of x. Entry 4 is empty, yet it makes the list four elements long.
constexpr std::string_view ice_machine[] = {
    "60 hz only !  (3.0 rpm < drum speed=xxxx < 3.6 rpm)",    // 1
    "50 hz only !  (0.6 rpm < drum speed=xxxx < 0.72 rpm)",   // 2
    "Q58 constant drum speed only !( 1.1 - 1.6 - 2.1 rpm )",  // 3
    "",                                                       // 4
};

// Numbered in parallel with the evaporator table and equally long, at 60 entries: where both carry
// a real message under one number, the subject is the same, though the wording can differ, as in
// 11 and 20. Keep the two in step when adding a number. Numbers that have wording there but not
// here, such as 24 to 28, are held by empty strings so that 29 still lands on element 28 in both.
// Messages 3, 5, 6 and 31 are fillers with visible text, so a test for an empty string does not
// filter them out.
constexpr std::string_view condenser[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",        // 1
    "",                                                                 // 2
    "RESERVED FOR SPECIAL CONDENSER USE",                               // 3
    "brine concentration adjusted by program due to freezing risk",     // 4
    "RESERVED FOR SPECIAL CONDENSER USE",                               // 5
    "RESERVED FOR SPECIAL CONDENSER USE",                               // 6
    "tube vibration - add baffles or reduce flow !",                    // 7
    "remember intermediate baffles due to vibration !",                 // 8
    "margin reset - input value not valid !",                           // 9
    "secondary refrigerant velocity too high - contact Norvale",        // 10
    "TDI adjusted - evaporator not fully utilized (eva. too big)",      // 11
    "tube vibration - add baffels or reduce flow !",                    // 12
    "secondary refrigerant is superheated vapour !",                    // 13
    "no nozzle velocity computation !",                                 // 14
    "no speed limit check performed !",                                 // 15
    "oil rectifier: none selected (capacity)",                          // 16
    "oil rectifier: none selected (pressure loss)",                     // 17
    "oil rectifier: refrigerant error (xxxxx)",                         // 18
    "oil rectifier: geometry error (xxxxx)",                            // 19
    "oil rectifier: gas speed low (< xxx.x m/s)",                       // 20
    "oil rectifier: refrigerant computation error !",                   // 21
    "no vibration analysis performed !",                                // 22
    "tube/refrigerant combination not supported - use with care !",     // 23
    "",                                                                 // 24
    "",                                                                 // 25
    "",                                                                 // 26
    "",                                                                 // 27
    "",                                                                 // 28
    "largest exchanger found may be too small !",                       // 29
    "design conditions out of range !",                                 // 30
    " - not currently used -",                                          // 31
    "cassette no. too high (>xxxx ) - please use double connections",   // 32
    "oil rectifier: please check tube speed !",                         // 33
    "",                                                                 // 34
    "number of cassettes raised to minimum (xxxxx ) !",                 // 35
    "",                                                                 // 36
    "",                                                                 // 37
    "",                                                                 // 38
    "brine concentration adjusted down to highest possible(eutectic)",  // 39
    "for closed clean systems only !",                                  // 40
    "",                                                                 // 41
    "",                                                                 // 42
    "suitable for closed systems only (dp-channel < xxxx.x mbg.)",      // 43
    "nucleate boiling multiplier automatically disabled",               // 44
    "secondary side outlet temp. modified - small approach !",          // 45
    "please check design pressure with Head Office !",                  // 46
    "",                                                                 // 47
    "",                                                                 // 48
    "",                                                                 // 49
    "",                                                                 // 50
    "",                                                                 // 51
    "",                                                                 // 52
    "",                                                                 // 53
    "",                                                                 // 54
    "",                                                                 // 55
    "",                                                                 // 56
    "",                                                                 // 57
    "",                                                                 // 58
    "",                                                                 // 59
    "",                                                                 // 60
};

// Serves slots 7, 9, 10, 18, 19 and 21. Numbers 14, 15, 22 and 44 to 46 carry the same texts as in
// the evaporator table, and the long empty runs exist to keep them at those numbers. Removing the
// empty entries 23 to 43, for example, would move message 44 from element 43 to element 22. Low
// numbers do not carry over in the same way: 2 here is the superheated secondary refrigerant note,
// which is 13 in the evaporator table. A number therefore has a meaning only together with its
// slot.
constexpr std::string_view subcooler[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",  // 1
    "secondary refrigerant is superheated vapour !",              // 2
    "primary refrigerant is superheated vapour !",                // 3
    "part condensation in desuperheater !",                       // 4
    "",                                                           // 5
    "",                                                           // 6
    "",                                                           // 7
    "",                                                           // 8
    "",                                                           // 9
    "",                                                           // 10
    "",                                                           // 11
    "",                                                           // 12
    "",                                                           // 13
    "no nozzle velocity computation !",                           // 14
    "no speed limit check performed !",                           // 15
    "",                                                           // 16
    "",                                                           // 17
    "",                                                           // 18
    "",                                                           // 19
    "",                                                           // 20
    "",                                                           // 21
    "no vibration analysis performed !",                          // 22
    "",                                                           // 23
    "",                                                           // 24
    "",                                                           // 25
    "",                                                           // 26
    "",                                                           // 27
    "",                                                           // 28
    "",                                                           // 29
    "",                                                           // 30
    "",                                                           // 31
    "",                                                           // 32
    "",                                                           // 33
    "",                                                           // 34
    "",                                                           // 35
    "",                                                           // 36
    "",                                                           // 37
    "",                                                           // 38
    "",                                                           // 39
    "",                                                           // 40
    "",                                                           // 41
    "",                                                           // 42
    "",                                                           // 43
    "nucleate boiling multiplier automatically disabled",         // 44
    "secondary side outlet temp. modified - small approach !",    // 45
    "please check design pressure with Head Office !",            // 46
    "",                                                           // 47
    "",                                                           // 48
    "",                                                           // 49
    "",                                                           // 50
};

// The 30 entries equal the first 30 of the subcooler table, so a correction to one of the shared
// texts, 1 to 4, 14, 15 or 22, has to be made in both places. The list stops before the group 44
// to 46 that the subcooler table carries: message 45 would be element 44, while the last element
// here is 29. Code that handles both kinds must therefore check a number against the length of the
// list it got, not against a fixed limit. Slot 8 is the one slot that uses this table.
constexpr std::string_view desuperheater[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",  // 1
    "secondary refrigerant is superheated vapour !",              // 2
    "primary refrigerant is superheated vapour !",                // 3
    "part condensation in desuperheater !",                       // 4
    "",                                                           // 5
    "",                                                           // 6
    "",                                                           // 7
    "",                                                           // 8
    "",                                                           // 9
    "",                                                           // 10
    "",                                                           // 11
    "",                                                           // 12
    "",                                                           // 13
    "no nozzle velocity computation !",                           // 14
    "no speed limit check performed !",                           // 15
    "",                                                           // 16
    "",                                                           // 17
    "",                                                           // 18
    "",                                                           // 19
    "",                                                           // 20
    "",                                                           // 21
    "no vibration analysis performed !",                          // 22
    "",                                                           // 23
    "",                                                           // 24
    "",                                                           // 25
    "",                                                           // 26
    "",                                                           // 27
    "",                                                           // 28
    "",                                                           // 29
    "",                                                           // 30
};

// Slots 11 and 12 share these texts. Numbers 1 to 17 are worded for this equipment, and 44 to 46
// repeat the texts found under the same numbers in the evaporator, condenser and subcooler tables.
// The empty entries 18 to 43 bridge the gap between the two groups and are the place for new oil
// cooler messages, since filling one moves nothing. Numbers in the first group clash with the
// other tables: 14 is the minimum load note here but the nozzle velocity note for a subcooler.
// Messages 4 and 6 have identical wording, so a number cannot be recovered from its text.
constexpr std::string_view oil_cooler[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",       // 1
    "oil cooler type B (SWEP) may be an alternative",                  // 2
    "please compute with separate SWEP program !",                     // 3
    "selected oil cooler may be non-standard !",                       // 4
    "no oil cooler required at current load !",                        // 5
    "selected oil cooler may be non-standard !",                       // 6
    "no oil cooler needed !",                                          // 7
    "none selected - no oil data (xxxx )",                             // 8
    "no injection valve selection for this refrigerant !",             // 9
    "oil cooler type fixed",                                           // 10
    "low tube velocity (< 1.5 m/s) promotes higher fouling !",         // 11
    "selected fouling applicable for closed system only !",            // 12
    "solution not very accurate !",                                    // 13
    "oil cooler selection based on compressor min. load requirement",  // 14
    "sec. side pressure loss high ! ( > xxx.x m.b.g)",                 // 15
    "no oil cooler selected - please inspect log !",                   // 16
    "sec. side outlet temp. adjusted due to high pressure loss",       // 17
    "",                                                                // 18
    "",                                                                // 19
    "",                                                                // 20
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
    "",                                                                // 31
    "",                                                                // 32
    "",                                                                // 33
    "",                                                                // 34
    "",                                                                // 35
    "",                                                                // 36
    "",                                                                // 37
    "",                                                                // 38
    "",                                                                // 39
    "",                                                                // 40
    "",                                                                // 41
    "",                                                                // 42
    "",                                                                // 43
    "nucleate boiling multiplier automatically disabled",              // 44
    "secondary side outlet temp. modified - small approach !",         // 45
    "please check design pressure with Head Office !",                 // 46
    "",                                                                // 47
    "",                                                                // 48
    "",                                                                // 49
    "",                                                                // 50
};

// Slots 13 and 14 share this list of ten, the shortest apart from those of slots 1 and 5. It does
// not reach the common numbers 14, 15, 22 and 44 to 46 used by several other tables, so those must
// not be looked up here. Message 1 has the same wording as message 1 of the evaporator, condenser,
// subcooler, desuperheater and oil cooler tables, but each holds its own literal, and changing one
// leaves the others as they are. Message 3 is a visible filler that keeps 4 to 8 in place; 9 and
// 10 are empty and free for new texts.
constexpr std::string_view economizer[] = {
    "oil/refrigerant mix. computation failed - pure oil used !",  // 1
    "selected economizer may be non-standard !",                  // 2
    "not presently used",                                         // 3
    "no economizer selection with this program version !",        // 4
    "please contact your VELD Vurozuderevev representative.",     // 5
    "no economizer types for this compressor !",                  // 6
    "please compute economizer separately (as evaporator)",       // 7
    "economizer type fixed",                                      // 8
    "",                                                           // 9
    "",                                                           // 10
};
// clang-format on

constexpr MessageTexts section_of_slot[] = {
    {},                // 0
    unit,              // 1
    compressor_stage,  // 2
    compressor_stage,  // 3
    evaporator,        // 4
    ice_machine,       // 5
    condenser,         // 6
    subcooler,         // 7
    desuperheater,     // 8
    subcooler,         // 9
    subcooler,         // 10
    oil_cooler,        // 11
    oil_cooler,        // 12
    economizer,        // 13
    economizer,        // 14
    evaporator,        // 15
    evaporator,        // 16
    evaporator,        // 17
    subcooler,         // 18
    subcooler,         // 19
    evaporator,        // 20
    subcooler,         // 21
    evaporator,        // 22
    evaporator,        // 23
    {},                // 24
    {},                // 25
    {},                // 26
    {},                // 27
    evaporator,        // 28
    evaporator,        // 29
    evaporator,        // 30
};

}  // namespace

// Returns the whole list for a slot and leaves picking the message to the caller, who must
// subtract 1 from the message number and stay within the list. For example, slot 20 selects the
// evaporator table, and its message 29 is element 28, the note on the largest exchanger found.
// Slots 24 to 27 are valid indexes whose entries are default-constructed, so they give the same
// result as a slot out of range, and a caller cannot tell the two cases apart. The characters
// behind the string views are literals, which live as long as the program.
MessageTexts note_texts(Int slot) {
  // The range test comes first, and the conditional evaluates just the chosen branch, so a slot
  // such as -1 or 31 never indexes the array. The table has 31 entries, 0 to 30; entry 0 is an
  // unused placeholder that lets the slot number serve as the index without an offset. The bound
  // 30 is written by hand: after appending a slot 31 to the table, that slot stays unreachable
  // until the bound is raised, and raising it without the entry would read past the end.
  // MessageTexts() is spelled out because a bare {} cannot be an operand of the conditional
  // operator.
  return slot >= 1 && slot <= 30 ? section_of_slot[slot] : MessageTexts();
}

}  // namespace records
