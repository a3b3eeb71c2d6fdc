/*
 * Maps a slot number to the list of error texts for that slot. The lookup goes through one array
 * indexed by slot, whose entries are spans over the constant text lists above it, so no text is
 * copied. Several slots share a list: the 50 texts for slot 4 also serve slots 16, 17, 20, 22, 23,
 * 28, 29 and 30. Within a list, position alone sets the number: message n is at index n - 1. The
 * lists have static storage, so a span stays valid for the whole run.
 */
#include "records/message_catalogue.h"

namespace records {
namespace {

// The message number stands behind each text.
// clang-format off

constexpr std::string_view unit[] = {
    "Exception text decode error - please contact QRC !",              // 1
    "max unit iteration count exceeded - check input !",               // 2
    "max two stage iteration count exceeded - check input !",          // 3
    "max HS compressor iteration count exceeded - check input !",      // 4
    "max LS compressor iteration count exceeded - check input !",      // 5
    "max pressure loss iteration count exceeded - check input !",      // 6
    "computation break detected - output values not valid !!!",        // 7
    "refrigerant definition - check input !",                          // 8
    "temperature/pressure conversion problem - check input !",         // 9
    "compressor !",                                                    // 10
    "evaporator !",                                                    // 11
    "condenser !",                                                     // 12
    "subcooler !",                                                     // 13
    "ice machine !",                                                   // 14
    "high stage suction superheater !",                                // 15
    "low stage suction superheater !",                                 // 16
    "discharge desuperheater !",                                       // 17
    "operating limits check !",                                        // 18
    "temporary file open - more than one program copy in use ?",       // 19
    "input file read error - tabulation !",                            // 20
    "tabulation file write error !",                                   // 21
    "not a standard Glacorin unit - no computation !",                 // 22
    "refrigerant critical pressure/temperature computation failed !",  // 23
    "wanted interstage temperature (xxxx.x deg.C) out of reach !",     // 24
    "MULT structure or data file access error !",                      // 25
    "Desuperheater not possible with condenser in design mode !",      // 26
    "",                                                                // 27
    "",                                                                // 28
    "",                                                                // 29
    "",                                                                // 30
};

// Slots 2 and 3 both resolve to this list, so a change of wording or position shows up under both.
// The compiler counts the entries, 60 here, and that count becomes the size of the span. Inserting
// a line moves the later texts: one put before message 6 would turn the refrigerant limits text
// into number 7, whatever its trailing comment says. New texts therefore belong in a blank entry,
// here 56 to 60, or at the end. The runs of x are returned as written; nothing in the lookup fills
// them in.
constexpr std::string_view compressor_stage[] = {
    "special oil data out of range - check input !",                    // 1
    "MULTiple definition file not found - <project>.MUH",               // 2
    "compressor unknown !",                                             // 3
    "reference efficiency computation in error !",                      // 4
    "TC < TE ! - check input or 2-stage compressor combination !",      // 5
    "refrigerant validity limits violated (xxxx.x deg.C) !",            // 6
    "refrigerant unknown (xxx ) !",                                     // 7
    "refrigerant computation error (xxxx.x deg.C) !",                   // 8
    "efficiency computation error (xxxx.x /xxxx.x deg.C) !",            // 9
    "superheated temperature computation error (p= xxx.x bar_a) !",     // 10
    "superh. specific volume error(p,t= xxx.x bar_a/xxxx.x deg.C) !",   // 11
    "superheated entalpy error (p,t= xxx.x bar_a/xxxx.x deg.C) !",      // 12
    "compound compressor - low stage part !",                           // 13
    "compound compressor - high stage part !",                          // 14
    "compound compressor !",                                            // 15
    "interstage temperature computation (p= xxx.x bar_a) !",            // 16
    "interstage cooler computation (temp = xxxx.x deg.C) !",            // 17
    "iteration limit violation !",                                      // 18
    "oil not defined !",                                                // 19
    "pressure computation error (temp = xxxx.x deg.C)",                 // 20
    "economizer computation !",                                         // 21
    "not presently used",                                               // 22
    "subcooled liquid entalpy too high !",                              // 23
    "economizer port mass flow ratio computation !",                    // 24
    "economizer port pressure loss computation !",                      // 25
    "economizer full lobe pressure computation !",                      // 26
    "side load too high to compute - please reduce !",                  // 27
    "economizer max. port flowrate computation !",                      // 28
    "economizer min. load computation !",                               // 29
    "economizer current load computation !",                            // 30
    "oil cooler capacity computation !",                                // 31
    "oil cooler/discharge temperature iteration limit violated !",      // 32
    "discharge temperature error (p,h=xxx.x bar_a/xxxxx.x kJ/kgK) !",   // 33
    "oil data computation !",                                           // 34
    "power consumption in error (xxxxx.x kW) !",                        // 35
    "pressure/temperature conversion error !",                          // 36
    "internal pressure loss computation !",                             // 37
    "speed not defined or too high (xxxxx RPM) - please correct !",     // 38
    "compressor cannot be used with chosen refrigerant (xxx ) !",       // 39
    "discharge computation - please raise or lower suct. superheat !",  // 40
    "LPG/CO2-mixture - temp. below triple point (xxxx.x deg.C) !",      // 41
    "not currently used - free  !!!!!!!!!!!!!!###############",         // 42
    "input invalid - please check !",                                   // 43
    "suction pressure drop computation !",                              // 44
    "discharge pressure drop computation !",                            // 45
    "LPG mixture phase error (xxx ) !",                                 // 46
    "secondary component selection !",                                  // 47
    "discharge pressure < suction pressure - check input !",            // 48
    "part load iteration limit violated !",                             // 49
    "compressor/refrigerant combination invalid !",                     // 50
    "refrigerant valid for transfer computation only !",                // 51
    "no partload computation with sideload !",                          // 52
    "no partload transfer computation for this compressor !",           // 53
    "injection valve not allowed with choosen refrigerant !",           // 54
    "interface program start failure - system setup in error !",        // 55
    "",                                                                 // 56
    "",                                                                 // 57
    "",                                                                 // 58
    "",                                                                 // 59
    "",                                                                 // 60
};

// Nine slots share this list, so wording that fits just one of them would be wrong for the other
// eight. A slot that needs a text of its own needs its own array, and its entry in section_of_slot
// must then name that array. Message 22 carries three separate x fields, for tfmin, dtmax and
// tfmax in that order; any code that writes values into them would rely on that order and on the
// width of each field. Messages 5 and 6 likewise keep a space between the x field and the closing
// bracket, which is part of the stored text.
constexpr std::string_view evaporator[] = {
    "Evaporator definition error !",                                    // 1
    "Inlet temp. must be stated to define oil/refrigerant mixture !",   // 2
    " - not currently used - evap/003",                                 // 3
    "Channel type must be defined for Rating !",                        // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",             // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                     // 6
    "Program input error - contact QRC !",                              // 7
    "Input probably out of range !",                                    // 8
    "Output file open error !",                                         // 9
    "Output file read error !",                                         // 10
    " - in output data !",                                              // 11
    "invalid modification of number of exchangers !",                   // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",   // 13
    " SPAWNING - please free resources or add memory !",                // 14
    "cascade heat exchanger computation error",                         // 15
    "results not valid (TC-TE < 4K) - use smaller exchanger",           // 16
    "in transfer coeff. calc. - pipe type outside comp. limits",        // 17
    "in heat exchanger basic data - if spec. exch.-check input",        // 18
    "in transfer coefficient - try to raise recirculation no.",         // 19
    "input error in exchanger computation",                             // 20
    "in secondary refrigerant data !",                                  // 21
    "limits violated : tfmin=xxxxxx - dtmax=xxxxxx - tfmax=xxxxxx",     // 22
    "transport properties for BRINE 999 not (all) stated !!!",          // 23
    "refrigerant/oil mixture not supported - use Other Brine (999) !",  // 24
    "in capacity,flow or temperature input - check these !",            // 25
    "max exchanger iteration count exceeded ! - check input",           // 26
    "in transfer coefficient calc.",                                    // 27
    "max. speed/flowrate not defined for tube !",                       // 28
    "in trans.coeff. calc.-pipe not valid for this refrigerant",        // 29
    "oil/refrigerant mixture not defined !",                            // 30
    "choose BIGGER heat exchanger (or less internal passes) !",         // 31
    "in refrigerant computation !",                                     // 32
    "in refrigerant computation !  (evaporator too small)",             // 33
    "heat exchanger computation error - try bigger exchanger",          // 34
    "primary or secondary media definition !",                          // 35
    "secondary refrigerant freezing risk !",                            // 36
    "primary refrigerant freezing risk !",                              // 37
    "crossing curves !",                                                // 38
    "HJTV 40**** only allowed with R717 on evaporting side !",          // 39
    "primary side pressure loss too high - not physically possible !",  // 40
    "** not used - 0041 **",                                            // 41
    "XML transfer input file open or I/O error !",                      // 42
    "Vahterus program not found or computation error",                  // 43
    "Second. refrigerant concentration too low - please raise it !",    // 44
    "Temporary file access error !",                                    // 45
    "impossible design mode input conditions - check input !",          // 46
    "",                                                                 // 47
    "",                                                                 // 48
    "",                                                                 // 49
    "",                                                                 // 50
};

// Slot 5 alone uses this list. The ranges quoted in messages 4 and 5, 1.5 to 4.0 mm of ice and 10
// to 30 deg.C for the water, are plain characters here; nothing in this lookup compares a value
// with them. Whoever changes such a limit in a computation has to change the text as well, or the
// message will quote the old range. The iteration limit text is number 6 here but number 18 in
// compressor_stage, so a message number means nothing without its slot. Entries 7 to 10 count too,
// which gives the span a size of 10.
constexpr std::string_view ice_machine[] = {
    "Name/Type definition error !",                                    // 1
    "refrigerant unknown (xxxx ) !",                                   // 2
    "input error - capacity, evap_temp or ice production !",           // 3
    "ice thickness out of range (1.5-4.0 mm) -  value =xxxxx mm  !",   // 4
    "Water temp. out of range (10-30 deg.C) - value = xxxxx deg.C !",  // 5
    "iteration limit violation !",                                     // 6
    "",                                                                // 7
    "",                                                                // 8
    "",                                                                // 9
    "",                                                                // 10
};

// Slot 6 alone uses this list. Number for number it runs parallel to the evaporator list, but the
// common texts are stored twice, as separate literals, and nothing keeps them in step: changing
// message 26 here leaves message 26 for slot 4 as it was. The entries that differ are 1, 3, 31, 33
// and 40. Message 33, for example, speaks of a condenser that is too small here and of an
// evaporator that is too small there, and message 40 reports a primary side pressure loss in the
// evaporator list but not here.
constexpr std::string_view condenser[] = {
    "Condenser definition error !",                                     // 1
    "Inlet temp. must be stated to define oil/refrigerant mixture !",   // 2
    "XML-generation - primary/secondary refrigerant error",             // 3
    "Channel type must be defined for Rating !",                        // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",             // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                     // 6
    "Program input error - contact QRC !",                              // 7
    "Input probably out of range !",                                    // 8
    "Output file open error !",                                         // 9
    "Output file read error !",                                         // 10
    " - in output data !",                                              // 11
    "invalid modification of number of exchangers !",                   // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",   // 13
    " SPAWNING - please free resources or add memory !",                // 14
    "cascade heat exchanger computation error",                         // 15
    "results not valid (TC-TE < 4K) - use smaller exchanger",           // 16
    "in transfer coeff. calc. - pipe type outside comp. limits",        // 17
    "in heat exchanger basic data - if spec. exch.-check input",        // 18
    "in transfer coefficient - try to raise recirculation no.",         // 19
    "input error in exchanger computation",                             // 20
    "in secondary refrigerant data !",                                  // 21
    "limits violated : tfmin=xxxxxx - dtmax=xxxxxx - tfmax=xxxxxx",     // 22
    "transport properties for BRINE 999 not (all) stated !!!",          // 23
    "refrigerant/oil mixture not supported - use Other Brine (999) !",  // 24
    "in capacity,flow or temperature input - check these !",            // 25
    "max exchanger iteration count exceeded ! - check input",           // 26
    "in transfer coefficient calc.",                                    // 27
    "max. speed/flowrate not defined for tube !",                       // 28
    "in trans.coeff. calc.-pipe not valid for this refrigerant",        // 29
    "oil/refrigerant mixture not defined !",                            // 30
    "choose BIGGER heat exchanger (or less internal pass) !",           // 31
    "in refrigerant computation !",                                     // 32
    "in refrigerant computation !  (condenser too small)",              // 33
    "heat exchanger computation error - try bigger exchanger",          // 34
    "primary or secondary media definition !",                          // 35
    "secondary refrigerant freezing risk !",                            // 36
    "primary refrigerant freezing risk !",                              // 37
    "crossing curves !",                                                // 38
    "HJTV 40**** only allowed with R717 on evaporting side !",          // 39
    "**currently not used**",                                           // 40
    "** not used - 0041 **",                                            // 41
    "XML transfer input file open or I/O error !",                      // 42
    "Vahterus program not found or computation error",                  // 43
    "Second. refrigerant concentration too low - please raise it !",    // 44
    "Temporary file access error !",                                    // 45
    "impossible design mode input conditions - check input !",          // 46
    "",                                                                 // 47
    "",                                                                 // 48
    "",                                                                 // 49
    "",                                                                 // 50
};

// Slots 7, 18, 19 and 21 use this list. Messages 4 to 14 match the evaporator and condenser lists,
// but from 15 the numbering departs from them: the capacity, flow or temperature text is 15 here
// and 25 there, the iteration count text is 20 here and 26 there, and the text with tfmin, dtmax
// and tfmax is 25 here and 22 there. At 35 to 38 and 41 to 46 the three lists agree again. The
// entries 27 to 34 keep those later texts at the shared positions, so removing one of them would
// break the match.
constexpr std::string_view subcooler[] = {
    "Subcooler definition error !",                                     // 1
    "no solution or high loss  - choose BIGGER exchanger !",            // 2
    "XML-generation - primary/secondary refrigerant error",             // 3
    "Channel type must be defined for Rating !",                        // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",             // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                     // 6
    "Program input error - contact QRC !",                              // 7
    "Input probably out of range !",                                    // 8
    "Output file open error !",                                         // 9
    "Output file read error !",                                         // 10
    " - in output data !",                                              // 11
    "invalid modification of number of exchangers !",                   // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",   // 13
    " SPAWNING - please free resources or add memory !",                // 14
    "in capacity,flow or temperature input - check these !",            // 15
    "in heat exchanger basic data - if spec. exch.-check input",        // 16
    "in primary refrigerant data !",                                    // 17
    "in secondary refrigerant data !",                                  // 18
    "in exchanger basic data (nside <1 or >2 )",                        // 19
    "max exchanger iteration count exceeded ! - check input",           // 20
    "in transfer coefficient calc.",                                    // 21
    "oil/refrigerant mix. invalid - primary side !",                    // 22
    "oil/refrigerant mix. invalid - secondary side !",                  // 23
    "max. speed/flowrate not defined for tube !",                       // 24
    "limits violated : tfmin=xxxxxx - dtmax=xxxxxx - tfmax=xxxxxx",     // 25
    "refrigerant/oil mixture not supported - use Other Brine (999) !",  // 26
    "",                                                                 // 27
    "",                                                                 // 28
    "",                                                                 // 29
    "",                                                                 // 30
    "",                                                                 // 31
    "",                                                                 // 32
    "",                                                                 // 33
    "",                                                                 // 34
    "primary or secondary media definition !",                          // 35
    "secondary refrigerant freezing risk !",                            // 36
    "primary refrigerant freezing risk !",                              // 37
    "crossing curves !",                                                // 38
    "",                                                                 // 39
    "",                                                                 // 40
    "** not used - 0041 **",                                            // 41
    "XML transfer input file open or I/O error !",                      // 42
    "Vahterus program not found or computation error",                  // 43
    "Second. refrigerant concentration too low - please raise it !",    // 44
    "Temporary file access error !",                                    // 45
    "impossible design mode input conditions - check input !",          // 46
    "",                                                                 // 47
    "",                                                                 // 48
    "",                                                                 // 49
    "",                                                                 // 50
};

// Slot 8 alone uses this list. Messages 5 to 26 carry the same wording as 5 to 26 of the subcooler
// list, so a correction to one of them usually belongs in both. This list ends at 30, however,
// while subcooler runs to 50. The span for slot 8 therefore has size 30, and number 35, which is
// the media definition text for slot 7, lies past its end. A caller has to compare the number with
// the size before it indexes the span. Entries 2 to 4 have to stay, because they keep message 5 at
// index 4.
constexpr std::string_view desuperheater[] = {
    "Desuperheater definition error !",                                 // 1
    "",                                                                 // 2
    "",                                                                 // 3
    "",                                                                 // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",             // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                     // 6
    "Program input error - contact QRC !",                              // 7
    "Input probably out of range !",                                    // 8
    "Output file open error !",                                         // 9
    "Output file read error !",                                         // 10
    " - in output data !",                                              // 11
    "invalid modification of number of exchangers !",                   // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",   // 13
    " SPAWNING - please free resources or add memory !",                // 14
    "in capacity,flow or temperature input - check these !",            // 15
    "in heat exchanger basic data - if spec. exch.-check input",        // 16
    "in primary refrigerant data !",                                    // 17
    "in secondary refrigerant data !",                                  // 18
    "in exchanger basic data (nside <1 or >2 )",                        // 19
    "max exchanger iteration count exceeded ! - check input",           // 20
    "in transfer coefficient calc.",                                    // 21
    "oil/refrigerant mix. invalid - primary side !",                    // 22
    "oil/refrigerant mix. invalid - secondary side !",                  // 23
    "max. speed/flowrate not defined for tube !",                       // 24
    "limits violated : tfmin=xxxxxx - dtmax=xxxxxx - tfmax=xxxxxx",     // 25
    "refrigerant/oil mixture not supported - use Other Brine (999) !",  // 26
    "",                                                                 // 27
    "",                                                                 // 28
    "",                                                                 // 29
    "",                                                                 // 30
};

// Slots 9 and 10 share this list, so the texts cannot tell which of the two is meant; a caller
// knows that from the slot number. Message 2 has the wording of message 2 in subcooler apart from
// its capital letter, and the two are separate literals that change separately. The span has size
// 10, with message 10 at index 9, so 11 is the first number out of range. Whether a number is in
// range and whether it has a text are separate questions, and a caller has to settle the range
// first.
constexpr std::string_view superheater[] = {
    "Superheater definition error !",                         // 1
    "No solution or high loss  - choose BIGGER exchanger !",  // 2
    "",                                                       // 3
    "",                                                       // 4
    "",                                                       // 5
    "",                                                       // 6
    "",                                                       // 7
    "",                                                       // 8
    "",                                                       // 9
    "",                                                       // 10
};

// Slots 11 and 12 share this list, and messages 4 to 15 read as they do in subcooler. In messages
// 17 and 18 the opening bracket stands at the same offset: 29 characters plus 5 spaces in one, 31
// plus 3 in the other, both 34. Rewording either without adjusting the spaces would shift its x
// field against the other. Messages 2, 3 and 16 hold a note and are not blank, so a test for blank
// texts does not skip them. Message 41 has a field for a line number here, unlike 41 in
// evaporator, condenser and subcooler.
constexpr std::string_view oil_cooler[] = {
    "Oil cooler definition error !",                                   // 1
    "not currently used - moved to warning",                           // 2
    "not currently used - moved to warning",                           // 3
    "Channel type must be defined for Rating !",                       // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",            // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                    // 6
    "Program input error - contact QRC !",                             // 7
    "Input probably out of range !",                                   // 8
    "Output file open error !",                                        // 9
    "Output file read error !",                                        // 10
    " - in output data !",                                             // 11
    "invalid modification of number of exchangers !",                  // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",  // 13
    " SPAWNING - please free resources or add memory !",               // 14
    "in capacity,flow or temperature input - check these !",           // 15
    "not currently used - moved to warning",                           // 16
    "in primary refrigerant data !     ( xxxxxxxxxxxxxxxxxxxxx )",     // 17
    "in secondary refrigerant data !   ( xxxxxxxxxxxxxxxxxxxxx )",     // 18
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
    "primary or secondary media definition !",                         // 35
    "secondary refrigerant freezing risk !",                           // 36
    "primary refrigerant freezing risk !",                             // 37
    "crossing curves !",                                               // 38
    "",                                                                // 39
    "",                                                                // 40
    "Vahterus input file write error (line= xxxx )",                   // 41
    "",                                                                // 42
    "",                                                                // 43
    "",                                                                // 44
    "",                                                                // 45
    "",                                                                // 46
    "",                                                                // 47
    "",                                                                // 48
    "",                                                                // 49
    "",                                                                // 50
};

// Slots 13 and 14 share this list. Messages 5 to 14 carry the same texts as in evaporator,
// condenser, subcooler, desuperheater and oil_cooler, so a number in that range reads alike in all
// six lists. They are repeated as literals, which means that a new wording for message 13 has to
// be entered six times to keep them alike. The agreement does not reach beyond 14, and the span
// stops at size 15: message 20 is the iteration count text for slot 8, but for slot 13 it is past
// the end.
constexpr std::string_view economizer[] = {
    "Economizer definition error !",                                   // 1
    "",                                                                // 2
    "",                                                                // 3
    "",                                                                // 4
    "refrigerant unknown(xxxx ) - oil mix. not computed !",            // 5
    "oil unknown(xxxx ) - oil mix. not computed !",                    // 6
    "Program input error - contact QRC !",                             // 7
    "Input probably out of range !",                                   // 8
    "Output file open error !",                                        // 9
    "Output file read error !",                                        // 10
    " - in output data !",                                             // 11
    "invalid modification of number of exchangers !",                  // 12
    "hot vapour inlet temp. too high - reduce compr. disch. temp. !",  // 13
    " SPAWNING - please free resources or add memory !",               // 14
    "",                                                                // 15
};

// Slot 15 alone uses this list, but it does not hold all the texts about the interstage stage of a
// computation. Messages 16 and 17 of compressor_stage speak of the interstage temperature and the
// interstage cooler and are found under slots 2 and 3, and message 24 of unit, under slot 1, says
// that the wanted interstage temperature is out of reach. A change of terms has to cover all three
// lists. The span has size 10, so a new text can take one of the places 3 to 10 without changing
// the size that callers see.
constexpr std::string_view interstage_cooler[] = {
    "Interstage cooler name or type not defined !",                // 1
    "Cascade interstage cooler fixed temp. difference invalid !",  // 2
    "",                                                            // 3
    "",                                                            // 4
    "",                                                            // 5
    "",                                                            // 6
    "",                                                            // 7
    "",                                                            // 8
    "",                                                            // 9
    "",                                                            // 10
};

// Slot 24 alone uses this list. It opens a run of four slots, 24 to 27, that have a list each,
// about how the plant is put together instead of about one machine; slot 28 goes back to the
// evaporator list, so slot numbers are not grouped by list. The entry at 5 has to stay: it puts
// the start guess text at index 5, which is message 6, and without it that text would become
// message 5. The texts in these four lists do not end in an exclamation mark, so code must not
// rely on one to mark an error.
constexpr std::string_view plant[] = {
    "Lower level error",                              // 1
    "No components defined",                          // 2
    "No subsystems found",                            // 3
    "All components must be connected in one block",  // 4
    "",                                               // 5
    "Start guess iteration failed",                   // 6
    "",                                               // 7
    "",                                               // 8
    "",                                               // 9
    "",                                               // 10
    "",                                               // 11
    "",                                               // 12
    "",                                               // 13
    "",                                               // 14
    "",                                               // 15
    "",                                               // 16
    "",                                               // 17
    "",                                               // 18
    "",                                               // 19
    "",                                               // 20
};

// Slot 25 alone uses this list. Its two messages form a pair around one rule, that a loop has
// exactly one refrigerant definition: message 1 is for a loop with none and message 2 for a loop
// with two or more. They are not interchangeable, since the first asks for a definition to be
// added and the second for one to be removed. Neither text has an x field, so the loop concerned
// cannot be read from the message itself. The span has size 10, and places 3 to 10 are there for
// further texts.
constexpr std::string_view refrigerant_loop[] = {
    "Loop does not include refrigerant definition",       // 1
    "Loop include more than one refrigerant definition",  // 2
    "",                                                   // 3
    "",                                                   // 4
    "",                                                   // 5
    "",                                                   // 6
    "",                                                   // 7
    "",                                                   // 8
    "",                                                   // 9
    "",                                                   // 10
};

// Slot 26 alone uses this list. The entry at 1 must stay, because it puts the first worded message
// at index 1, which is number 2. Messages 2 and 3 are the same kind of pair as in
// refrigerant_loop, here for a subsystem with no defining component and one with several. Messages
// 9 to 14 give one calculation failure for each of six kinds of subsystem, from compressor at 9 to
// expansion valve at 14. A seventh kind would fit at 15 without moving the others; putting it next
// to a related kind would renumber those after it.
constexpr std::string_view subsystem[] = {
    "",                                               // 1
    "No defining component in subsystem",             // 2
    "More than one defining component in subsystem",  // 3
    "Unable to determine T-branch mode",              // 4
    "Too many connections to subsystem",              // 5
    "In/outlet status not defined on T-branch",       // 6
    "Unknown/Incorrect subsystem type",               // 7
    "Subsystem start guess failed",                   // 8
    "Compressor subsystem calculation failed",        // 9
    "Evaporator subsystem calculation failed",        // 10
    "Condenser subsystem calculation failed",         // 11
    "One-phase subsystem calculation failed",         // 12
    "T-branch subsystem calculation failed",          // 13
    "Expansion valve subsystem calculation failed",   // 14
    "",                                               // 15
    "",                                               // 16
    "",                                               // 17
    "",                                               // 18
    "",                                               // 19
    "",                                               // 20
};

// Slot 27 alone uses this list, the last one before the array that assigns lists to slots. A new
// list has to be defined above section_of_slot, because that array names the lists directly, and
// it comes into use once a slot entry refers to it. The conversion from array to span takes the
// length along, so no size has to be written there. Message 2 here and the messages of the
// subsystem list touch the same subject but sit under different slots: a component that cannot be
// placed is reported under 27, a subsystem that is wrongly made up under 26.
constexpr std::string_view component_connection[] = {
    "Component has not been connected correctly",  // 1
    "Not able to include component in subsystem",  // 2
    "Component definition invalid",                // 3
    "Connection data corrupt",                     // 4
    "Unable to load DRAV1 heat exchanger",         // 5
    "",                                            // 6
    "",                                            // 7
    "",                                            // 8
    "",                                            // 9
    "",                                            // 10
};
// clang-format on

constexpr MessageTexts section_of_slot[] = {
    {},                    // 0
    unit,                  // 1
    compressor_stage,      // 2
    compressor_stage,      // 3
    evaporator,            // 4
    ice_machine,           // 5
    condenser,             // 6
    subcooler,             // 7
    desuperheater,         // 8
    superheater,           // 9
    superheater,           // 10
    oil_cooler,            // 11
    oil_cooler,            // 12
    economizer,            // 13
    economizer,            // 14
    interstage_cooler,     // 15
    evaporator,            // 16
    evaporator,            // 17
    subcooler,             // 18
    subcooler,             // 19
    evaporator,            // 20
    subcooler,             // 21
    evaporator,            // 22
    evaporator,            // 23
    plant,                 // 24
    refrigerant_loop,      // 25
    subsystem,             // 26
    component_connection,  // 27
    evaporator,            // 28
    evaporator,            // 29
    evaporator,            // 30
};

}  // namespace

// Gives the whole list for a slot, not a single text, so the caller picks message n itself at
// index n - 1 after checking n against the size. For slot 16 the result is the evaporator list
// with size 50, and message 33 is its element 32, the text about an evaporator that is too small.
// A slot outside 1 to 30 is not treated as a failure: the result is an empty span, whose size of 0
// puts every message number out of range. The same size check therefore covers an unknown slot and
// a number that is too high.
MessageTexts error_texts(Int slot) {
  // The range test comes first and guards the index, since section_of_slot has 31 entries, 0 to
  // 30, and reading beyond them is undefined. Slot numbers index the array without an offset
  // because entry 0 is an empty span that fills the place; removing it would shift each slot to
  // its neighbour's list, so that slot 6 would get the subcooler texts. The limit 30 is written
  // out by hand and not taken from the array: a slot 31 needs both a new last entry and a higher
  // limit, and with the entry alone it would still give an empty span.
  return slot >= 1 && slot <= 30 ? section_of_slot[slot] : MessageTexts();
}

}  // namespace records
