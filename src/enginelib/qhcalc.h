#pragma once
#include <stdint.h>

/* The routines that libqhcalc.so offers to other programs, in C. Every value is handed over by its address. A text is
 * its address followed by its length as a value; it is padded with blanks, not closed by a NUL.
 *
 * The library works on one thread. The fluid files are looked for in the folder that the environment variable QRCDATA
 * names (with a separator at its end). */

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* ---- whole units ----
 *
 * Computes the unit of the keyword file DRAV1_BATCH.IN and writes DRAV1_BATCH.OUT, in the folders that the registry
 * values batch_input and batch_output name. The result file tells the outcome; where it can't be written, a line on
 * standard output does. A fluid that QH1485 has set up must be set up again afterwards. */
void QH1781(void);

/* ---- refrigerants by medium code ----
 *
 * Codes 1 to 29 answer at once; 30 to 99 answer for the fluid that QH1485 has set up last. Units: °C, Pa, m³/kg, kJ/kg,
 * kJ/(kg K), W/(m K), Pa s. status 0 is success, member_status the reason that the answering model gave; after a
 * failure the value means nothing. `saturation` is the saturation temperature of the vapour's pressure. */

/* Name (16 characters) to code (operation 0) and back (1), or the codes of a class (2). flag -1: refrigerants have the
 * codes 1 to 99. Code 998: unknown. */
void QH1331(const int32_t* operation, const int32_t* flag, const int32_t* medium_class, char* name, int32_t name_length,
            int32_t* code, int32_t* first, int32_t* count);
/* Sets the fluid of a code up. Status 1: code outside 1 to 99, 2: no such fluid or no fluid files. */
void QH1485(const int32_t* medium, int32_t* status);

/* Saturation pressure and temperature. */
float QH0956(const int32_t* medium, const float* celsius, int32_t* status, int32_t* member_status);
float QH1394(const int32_t* medium, const float* pressure, int32_t* status, int32_t* member_status);

/* Vapour: volume, enthalpy, enthalpy at a known volume, entropy, heat capacity, conductivity, viscosity. */
float QH1357(const int32_t* medium, const float* pressure, const float* celsius, int32_t* status,
             int32_t* member_status);
float QH1373(const int32_t* medium, const float* pressure, const float* celsius, int32_t* status);
float QH1399(const int32_t* medium, const float* pressure, float* volume, const float* celsius, int32_t* status,
             int32_t* member_status);
float QH1400(const int32_t* medium, const float* volume, const float* celsius, int32_t* status, int32_t* member_status);
float QH1403(const int32_t* medium, const float* saturation, const float* celsius, int32_t* status,
             int32_t* member_status);
float QH1406(const int32_t* medium, const float* saturation, const float* celsius, int32_t* status,
             int32_t* member_status);
float QH1407(const int32_t* medium, const float* saturation, const float* celsius, int32_t* status,
             int32_t* member_status);
/* Isentropic exponent. */
void QH1168(const int32_t* medium, const float* pressure, const float* celsius, float* exponent, int32_t* status);

/* Saturated liquid: enthalpy, volume, heat capacity, conductivity, viscosity; surface tension in N/m. */
float QH1408(const int32_t* medium, const float* celsius, int32_t* status, int32_t* member_status);
float QH1404(const int32_t* medium, const float* celsius, int32_t* status, int32_t* member_status);
float QH1405(const int32_t* medium, const float* celsius, int32_t* status, int32_t* member_status);
float QH1409(const int32_t* medium, const float* volume, const float* celsius, int32_t* status, int32_t* member_status);
float QH1410(const int32_t* medium, const float* celsius, int32_t* status, int32_t* member_status);
float QH0970(const int32_t* medium, const float* celsius, const float* volume);

/* Temperature of a vapour from pressure and enthalpy or entropy, and of a liquid from its enthalpy or entropy. */
float QH1359(const int32_t* medium, const float* pressure, const float* enthalpy, int32_t* status,
             int32_t* member_status);
float QH1360(const int32_t* medium, const float* pressure, const float* entropy, int32_t* status,
             int32_t* member_status);
float QH1076(const int32_t* medium, const float* enthalpy, int32_t* status);
float QH1078(const int32_t* medium, const float* entropy, int32_t* status);

/* Critical pressure and temperature, tabulated isentropic exponent. */
float QH0971(const int32_t* medium);
float QH1077(const int32_t* medium);
float QH0052(const int32_t* medium);

/* Refrigerant properties around a cycle, kept inside the library. mode -1 to 4; drop, rise and superheat belong to the
 * suction and discharge lines, in K. `limit` is the temperature that was overstepped. The other five do the same for
 * one family of refrigerants: codes 1 to 12 except 7, R23, R13B1, R134a, ammonia. */
void QH1286(const int32_t* mode, const int32_t* medium, const float* te, const float* tc,
            const float* liquid_temperature, const float* suction_temperature, const float* suction_line_superheat,
            const float* suction_line_drop, const float* discharge_line_rise, float* limit, int32_t* status);
void QH1285(const int32_t* mode, const int32_t* medium, const float* te, const float* tc,
            const float* liquid_temperature, const float* suction_temperature, const float* suction_line_superheat,
            const float* suction_line_drop, const float* discharge_line_rise, float* limit, int32_t* status);
void QH1330(const int32_t* mode, const float* te, const float* tc, const float* liquid_temperature,
            const float* suction_temperature, const float* suction_line_superheat, const float* suction_line_drop,
            const float* discharge_line_rise, float* limit, int32_t* status);
void QH1284(const int32_t* mode, const float* te, const float* tc, const float* liquid_temperature,
            const float* suction_temperature, const float* suction_line_superheat, const float* suction_line_drop,
            const float* discharge_line_rise, float* limit, int32_t* status);
void QH1282(const int32_t* mode, const float* te, const float* tc, const float* liquid_temperature,
            const float* suction_temperature, const float* suction_line_superheat, const float* suction_line_drop,
            const float* discharge_line_rise, float* limit, int32_t* status);
void QH1283(const int32_t* mode, const float* te, const float* tc, const float* liquid_temperature,
            const float* suction_temperature, const float* suction_line_superheat, const float* suction_line_drop,
            const float* discharge_line_rise, float* limit, int32_t* status);

/* Media of the plant that the library holds. */
void QH1068(int32_t* status);
/* Saturation temperatures at two pressures, and pressure drops as temperature drops. */
void QH1494(const int32_t* medium, const float* low_pressure, const float* high_pressure,
            const float* low_pressure_drop, const float* high_pressure_drop, float* low_saturation,
            float* high_saturation, float* low_drop, float* high_drop, int32_t* status);
/* Pressures of a compressor and the saturation temperatures of up to three refrigerants (arrays of 3) at them. */
void QH1379(const int32_t* mode, const int32_t* medium, const int32_t* composite, const float* te, const float* tc,
            const float* suction_line_drop, const float* discharge_line_rise, int32_t* codes, float* low_saturation,
            float* high_saturation, float* evaporating_pressure, float* condensing_pressure, float* pressure_ratio,
            int32_t* status);

/* ---- reference equations of state ----
 *
 * Units: K, kPa, mol/L, J/mol, J/(mol K), g/mol, µPa s, W/(m K). x, y and z are mole fractions: inputs have one element
 * for each loaded component, outputs have five. kph 1: liquid, 2: vapour. ierr 0 is success, positive an error,
 * negative a warning beside a good result; herr (255 characters) says it in words. */

/* Loads 1 to 5 fluid files (an array of texts of one length) and the mixture file. Files are named by their paths.
 * hrf (3 characters): "DEF", "NBP", "ASH", "IIR". */
void SETUP(const int32_t* nc, const char* hfiles, int32_t hfiles_length, const char* hfmix, int32_t hfmix_length,
           char* hrf, int32_t hrf_length, int32_t* ierr, char* herr, int32_t herr_length);
void SETMOD(const int32_t* nc, const char* htype, int32_t htype_length, const char* hmix, int32_t hmix_length,
            const char* hcomp, int32_t hcomp_length, int32_t* ierr, char* herr, int32_t herr_length);
void SETREF(const char* hrf, int32_t hrf_length, const int32_t* ixflag, const double* x0, const double* h0,
            const double* s0, const double* t0, const double* p0, int32_t* ierr, char* herr, int32_t herr_length);
/* fij has room for six numbers, and hfij for six texts of hfij_length, one behind the other. */
void SETKTV(const int32_t* icomp, const int32_t* jcomp, const char* hmodij, int32_t hmodij_length, const double* fij,
            char* hfmix, int32_t hfmix_length, int32_t* ierr, char* herr, int32_t herr_length);
void GETKTV(const int32_t* icomp, const int32_t* jcomp, char* hmodij, int32_t hmodij_length, double* fij, char* hfmix,
            int32_t hfmix_length, char* hfij, int32_t hfij_length, char* hbinp, int32_t hbinp_length, char* hmxrul,
            int32_t hmxrul_length);

void INFO(const int32_t* icomp, double* wmm, double* ttrp, double* tnbpt, double* tc, double* pc, double* dc,
          double* zc, double* acf, double* dip, double* rgas);
void NAME(const int32_t* icomp, char* hname, int32_t hname_length, char* hn80, int32_t hn80_length, char* hcas,
          int32_t hcas_length);
double WMOL(const double* x);
void XMASS(const double* xmol, double* xkg, double* wmix);
void XMOLE(const double* xkg, double* xmol, double* wmix);
void QMASS(const double* qmol, const double* xl, const double* xv, double* qkg, double* xlkg, double* xvkg,
           double* wliq, double* wvap, int32_t* ierr, char* herr, int32_t herr_length);
void QMOLE(const double* qkg, const double* xlkg, const double* xvkg, double* qmol, double* xl, double* xv,
           double* wliq, double* wvap, int32_t* ierr, char* herr, int32_t herr_length);
void ERRMSG(const int32_t* ierr, const char* herr, int32_t herr_length);
void LIMITX(const char* htype, int32_t htype_length, const double* t, const double* d, const double* p, const double* x,
            double* tmin, double* tmax, double* dmax, double* pmax, int32_t* ierr, char* herr, int32_t herr_length);
void LIMITK(const char* htype, int32_t htype_length, const int32_t* icomp, const double* t, const double* d,
            const double* p, double* tmin, double* tmax, double* dmax, double* pmax, int32_t* ierr, char* herr,
            int32_t herr_length);

/* States at temperature and density. */
void CRITP(const double* x, double* tcrit, double* pcrit, double* dcrit, int32_t* ierr, char* herr,
           int32_t herr_length);
void THERM(const double* t, const double* d, const double* x, double* p, double* e, double* h, double* s, double* cv,
           double* cp, double* w, double* hjt);
void THERM2(const double* t, const double* d, const double* x, double* p, double* e, double* h, double* s, double* cv,
            double* cp, double* w, double* z, double* hjt, double* a, double* g, double* xkappa, double* beta,
            double* dpdd, double* d2pdd2, double* dpdt, double* dddt, double* dddp, double* spare1, double* spare2,
            double* spare3, double* spare4);
void PRESS(const double* t, const double* d, const double* x, double* p);
void ENTHAL(const double* t, const double* d, const double* x, double* h);
void ENTRO(const double* t, const double* d, const double* x, double* s);
void CVCP(const double* t, const double* d, const double* x, double* cv, double* cp);
void CVCPK(const int32_t* icomp, const double* t, const double* d, double* cv, double* cp);
void GIBBS(const double* t, const double* d, const double* x, double* ar, double* gr);
void AG(const double* t, const double* d, const double* x, double* a, double* g);
void DPDD(const double* t, const double* d, const double* x, double* dpdd);
void DPDDK(const int32_t* icomp, const double* t, const double* d, double* dpdd);
void DPDD2(const double* t, const double* d, const double* x, double* d2pdd2);
void DDDP(const double* t, const double* d, const double* x, double* dddp);
void DDDT(const double* t, const double* d, const double* x, double* dddt);
void FGCTY(const double* t, const double* d, const double* x, double* f);
void ACTVY(const double* t, const double* d, const double* x, double* gamma);
void VIRB(const double* t, const double* x, double* b);
void VIRC(const double* t, const double* x, double* c);
void TRNPRP(const double* t, const double* d, const double* x, double* eta, double* tcx, int32_t* ierr, char* herr,
            int32_t herr_length);

/* Densities, saturation and flashes. Two-phase results: d overall, dl and dv of the phases, q the vapour fraction. */
void TPRHO(const double* t, const double* p, const double* x, const int32_t* kph, const int32_t* kguess, double* d,
           int32_t* ierr, char* herr, int32_t herr_length);
void SATT(const double* t, const double* x, const int32_t* kph, double* p, double* dl, double* dv, double* xliq,
          double* xvap, int32_t* ierr, char* herr, int32_t herr_length);
void SATP(const double* p, const double* x, const int32_t* kph, double* t, double* dl, double* dv, double* xliq,
          double* xvap, int32_t* ierr, char* herr, int32_t herr_length);
void TPFLSH(const double* t, const double* p, const double* z, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* s, double* cv, double* cp, double* w, int32_t* ierr, char* herr,
            int32_t herr_length);
void TDFLSH(const double* t, const double* d, const double* z, double* p, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* s, double* cv, double* cp, double* w, int32_t* ierr, char* herr,
            int32_t herr_length);
void PHFLSH(double* p, double* h, const double* z, double* t, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* s, double* cv, double* cp, double* w, int32_t* ierr, char* herr,
            int32_t herr_length);
void PSFLSH(double* p, double* s, const double* z, double* t, double* d, double* dl, double* dv, double* x, double* y,
            double* q, double* e, double* h, double* cv, double* cp, double* w, int32_t* ierr, char* herr,
            int32_t herr_length);
void PHFL1(const double* p, const double* h, const double* z, const int32_t* kph, double* t, double* d, int32_t* ierr,
           char* herr, int32_t herr_length);
void PSFL1(const double* p, const double* s, const double* z, const int32_t* kph, double* t, double* d, int32_t* ierr,
           char* herr, int32_t herr_length);
/* The two-phase searches. `ksat` 1: the caller gives the bubble and dew point, else they are computed and returned. */
void TPFL2(const double* t, const double* p, const double* z, double* dl, double* dv, double* x, double* y, double* q,
           int32_t* ierr, char* herr, int32_t herr_length);
void TDFL2(const double* t, const double* d, const double* z, const int32_t* ksat, double* pbub, double* pdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* p, double* dl, double* dv, double* x,
           double* y, double* q, int32_t* ierr, char* herr, int32_t herr_length);
void PHFL2(const double* p, const double* h, const double* z, const int32_t* ksat, double* tbub, double* tdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* t, double* dl, double* dv, double* x,
           double* y, double* q, int32_t* ierr, char* herr, int32_t herr_length);
void PSFL2(const double* p, const double* s, const double* z, const int32_t* ksat, double* tbub, double* tdew,
           double* dlbub, double* dvdew, double* ybub, double* xdew, double* t, double* dl, double* dv, double* x,
           double* y, double* q, int32_t* ierr, char* herr, int32_t herr_length);

/* ---- the second brand's screw packages ----
 *
 * Units: °F, psia, psi, lbm/min, ft³/min, lbm/ft³, inch, rpm. A failure also writes a line to standard error. */

/* Rates a single-stage system around one package. `input` is the 38 words of PackageRatingInput, `output` the 132 bytes
 * of PackageRatingOutput, both in kesto/package_link.h; after a status other than 0 the output is as it was. Each call
 * leaves a page of warnings in the temporary folder; the first 16 bytes of the output name it. */
int32_t RATINGLINK_DRAV1(const void* input, void* output);

/* Efficiencies at full load: at this speed, at the speed of the data, and the factors between them. `kind` is 1 for
 * continuous capacity control and 2 for steps; the rotor diameter is in mm. `variant` and `control` are not read, and
 * `data_volume_ratio` becomes 0. Status 6002: no data for this compressor. */
int32_t SCREWCOMPEFF(const int32_t* refrigerant, const int32_t* model_number, const float* rotor_diameter,
                     const float* variant, const int32_t* kind, const int32_t* control, const float* male_speed,
                     const float* discharge_pressure, const float* pressure_ratio, float* volumetric, float* adiabatic,
                     float* data_volumetric, float* data_adiabatic, float* data_volume_ratio, float* speed_volumetric,
                     float* speed_adiabatic);
/* Their factors at a load in percent. Status 8001: no such kind. */
int32_t GETPARTLOADCORR(const int32_t* kind, const float* pressure_ratio, const float* load, float* volumetric,
                        float* adiabatic);
/* Their factors for another volume ratio than that of the data; `k` is cp/cv. Status 1: invalid input. */
int32_t VOLUMERATIOEFFDATACORR(const float* discharge_pressure, const float* suction_pressure,
                               const float* data_volume_ratio, const float* volume_ratio, const float* k,
                               float* volumetric, float* adiabatic);
/* Their factors for liquid injected at port 1, 2, 4 or 8. The adiabatic one includes the volumetric one. */
void LIOCCORR(const int32_t* kind, const int32_t* arrangement, const float* suction_flow, const float* injection_flow,
              const float* discharge_pressure, const float* port_pressure, const int32_t* port, float* volumetric,
              float* adiabatic);

/* An oil: lb/gal, Btu/(lbm °F), Btu/lbm, cP, cSt, Btu/(h ft °F); the second form has them in one array. Status 1: no
 * such oil; -32: its conductivity is not known. */
int32_t GETOILPROPS_L(const int32_t* oil, const float* t, float* density, float* cp, float* enthalpy, float* viscosity,
                      float* kinematic_viscosity, float* conductivity);
int32_t GETOILPROPS_S(const int32_t* oil, const float* t, float properties[6]);

/* The drop of a gas valve. One above the inlet pressure says that the valve cannot pass the flow. */
float CALCGASVALVEPRESDROP(const float* cv, const float* diameter, const float* fixed_drop, const float* volume_flow,
                           const float* density, const float* inlet_pressure);
/* The drop of a straight pipe, and Darcy's factor. Length and rise in ft, velocity in ft/s, viscosity in lbm/(ft h);
 * materials 1 to 5, of which 2 is commercial steel. */
float CALCPIPEPRESDROP(const float* diameter, const float* length, const float* rise, const float* mass_flow,
                       const float* density, const float* viscosity, const int32_t* material);
float FRICTIONFACTOR(const float* diameter, const float* velocity, const float* density, const float* viscosity,
                     const int32_t* material);

/* ---- HTML pages ---- */

/* Appends a line to a block, behind "<BR>" unless it is the first; a line that has no room is dropped. */
void ADDTOHTMLTEXTBLOCK(char* block, int32_t block_length, const char* text, int32_t text_length);
/* Replaces what the element `id` of a file holds. A blank text does nothing, one NUL empties the element. */
void REPLACEHTMLINFILE(const char* html, int32_t html_length, const char* id, int32_t id_length, const char* file,
                       int32_t file_length);

/* A host names a page by any handle but 0; the page comes into being at its first use, and DONE drops it. `status` may
 * be NULL; it is -1 for handle 0, an unknown id or file, and from WRITETOWEBBROWSER: there is no browser to write to.
 */
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_LOADHTMLTEMPLATE(const int32_t* handle, const char* file, int32_t file_length,
                                                   int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SAVEHTMLFILE(const int32_t* handle, const char* file, int32_t file_length,
                                               int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_RECALC(const int32_t* handle, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_WRITETOWEBBROWSER(const int32_t* handle, const void* browser, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_COPYTABLEROW(const int32_t* handle, const char* id, int32_t id_length,
                                               const int32_t* count, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_REPLACEINNERHTML(const int32_t* handle, const char* id, int32_t id_length,
                                                   const char* html, int32_t html_length, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_REPLACEOUTERHTML(const int32_t* handle, const char* id, int32_t id_length,
                                                   const char* html, int32_t html_length, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_ADDHTMLAFTER(const int32_t* handle, const char* id, int32_t id_length,
                                               const char* html, int32_t html_length, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_CHANGESRC(const int32_t* handle, const char* id, int32_t id_length,
                                            const char* source, int32_t source_length, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_CHANGEATTRIBUTE(const int32_t* handle, const char* id, int32_t id_length,
                                                  const char* name, int32_t name_length, const char* value,
                                                  int32_t value_length, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_DONE(const int32_t* handle, int32_t* status);
/* -1 when it does, else 0. */
int16_t KWHTMLOUTPUT_mp_$CHTMLOUTPUT_DOESTHISIDEXIST(const int32_t* handle, const char* id, int32_t id_length,
                                                     int32_t* status);
/* The whole page, and two texts that are only kept. A result has room for 2048 characters. */
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETFOOTER(char* result, int32_t result_length, const int32_t* handle,
                                            int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETFOOTER(const int32_t* handle, const char* text, int32_t text_length,
                                            int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETHEADER(char* result, int32_t result_length, const int32_t* handle,
                                            int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETHEADER(const int32_t* handle, const char* text, int32_t text_length,
                                            int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETHTML(char* result, int32_t result_length, const int32_t* handle, int32_t* status);
void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETHTML(const int32_t* handle, const char* text, int32_t text_length,
                                          int32_t* status);

/* ---- RurodUru: the second brand's refrigerant properties ----
 *
 * `index` is 1 to 35 (6 R22, 10 R134a, 15 R404A, 23 R717, 27 R744, 31 R290; all in kestofluids/refrigerant_index.h).
 * Its file is looked for in the current folder, then in the data folder. Units: °F, psia, ft³/lbm, Btu/lbm,
 * Btu/(lbm °R); with M at the end of the name °C, bar, m³/kg, kJ/kg, kJ/(kg K).
 *
 * Statuses: 0 success, 1 file missing or damaged, 3002 no such index, 4 no such type, 8 no numbers (given or found),
 * 3003 and 32 not superheated, 16 and 64 no dew point of that volume. A failure leaves the values as they were. */

/* A message is a line on standard error. These switch those of the property routines; a missing file is always told. */
void TURNMESSAGESOFF(void);
void TURNMESSAGESON(void);

typedef struct {
  float t, p, v, h, u, s, x;
} RurodUruState;

/* Completes a state. `type` says what is given: 1 t, 2 p of the dew point; 3 t, 4 p of the bubble point; of the gas
 * 5 t p, 6 p v, 7 p h, 8 p s, 9 h s, 10 v h, 11 t v, 12 v s; 100 v of the dew point; 201 p h of a wet mixture. */
int32_t RURPROP(const int32_t* index, const int32_t* type, RurodUruState* state);
int32_t RURPROP_M(const int32_t* index, const int32_t* type, RurodUruState* state);
int32_t RURPROP_L(const int32_t* index, const int32_t* type, float* t, float* p, float* v, float* h, float* u, float* s,
                  float* x);
int32_t RURPROP_LM(const int32_t* index, const int32_t* type, float* t, float* p, float* v, float* h, float* u,
                   float* s, float* x);
/* All 0 when the refrigerant can't be loaded. */
void CRITICALCONSTANTS(const int32_t* index, float* t, float* p, float* v);

/* Of the refrigerant that was used last: the vapour quality, and the slope in psia/°F of the saturation curve or, for
 * R401A, R402A, R404A, R508 and R508B, of the bubble curve. */
float XFTH(const float* t, const float* h);
float DPDT(const float* t);
float DPDTB(const float* t);

/* Btu/(lbm °F), lbm/(ft h), Btu/(h ft °F), ft/s, 0.001 lbf/ft; or kJ/(kg K), mPa s, W/(m K), m/s, N/m. x and y are
 * Schultz's compressibility functions, z is the compressibility factor. */
int32_t REFPHYSPROP_SUPERHEAT(const int32_t* index, const float* t, const float* p, float* cp, float* viscosity,
                              float* conductivity, float* speed_of_sound, float* cp_cv, float* x, float* y, float* z);
int32_t REFPHYSPROP_SUPERHEAT_M(const int32_t* index, const float* t, const float* p, float* cp, float* viscosity,
                                float* conductivity, float* speed_of_sound, float* cp_cv, float* x, float* y, float* z);
int32_t REFPHYSPROP_DEWPOINT(const int32_t* index, const float* t, float* cp, float* viscosity, float* conductivity,
                             float* speed_of_sound, float* cp_cv, float* x, float* y, float* z);
int32_t REFPHYSPROP_DEWPOINT_M(const int32_t* index, const float* t, float* cp, float* viscosity, float* conductivity,
                               float* speed_of_sound, float* cp_cv, float* x, float* y, float* z);
int32_t REFPHYSPROP_BUBBLEPOINT(const int32_t* index, const float* t, float* cp, float* viscosity, float* conductivity,
                                float* surface_tension);
int32_t REFPHYSPROP_BUBBLEPOINT_M(const int32_t* index, const float* t, float* cp, float* viscosity,
                                  float* conductivity, float* surface_tension);

typedef struct {
  RurodUruState state;
  float unused[3];
  float cp, cv, cp_cv, viscosity, unused_too, conductivity, surface_tension, speed_of_sound, x, y, z;
} ExtendedState;

typedef struct {
  int32_t leading_word, index;
  char host_data[296];
  int32_t library; /* 1 RurodUru; any other gives status 1 */
  ExtendedState extended;
} FluidRecord;

/* RURPROP for a fluid record; the same with the physical properties of that kind of state, answering the first failure
 * of the two; and that on the record's own state. */
int32_t FLUIDDYNPROP(const FluidRecord* fluid, const int32_t* type, RurodUruState* state);
int32_t FLUIDPROP(const FluidRecord* fluid, const int32_t* type, ExtendedState* extended);
int32_t FLUIDSTATE(FluidRecord* fluid, const int32_t* type);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif
