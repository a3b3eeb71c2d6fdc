/* An outside program in C that calls libqhcalc.so as its header says. Ends with 0 when every answer is right. */
#include <math.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "enginelib/qhcalc.h"

static int failures = 0;

/* NaN is never within the tolerance, so an answer that is no number counts as a failure. */
static void check(const char* about, double found, double expected, double tolerance) {
  if (fabs(found - expected) <= tolerance) return;
  printf("%s: %g instead of %g\n", about, found, expected);
  ++failures;
}
/* Compares a fixed number of bytes, because names and messages are padded with blanks and need not
   end in a zero. */
static void check_text(const char* about, const char* found, const char* expected, size_t length) {
  if (memcmp(found, expected, length) == 0) return;
  printf("%s: '%.*s' instead of '%s'\n", about, (int)length, found, expected);
  ++failures;
}

/* Before any SETUP there is nothing to answer for, but nothing to fall over either. */
static void call_without_a_fluid(void) {
  const double t = 300, d = 1, x[5] = {1};
  const int32_t bubble = 1, component = 1;
  double value[10], fractions[2][5];
  int32_t error = 0;
  char message[255];
  SATT(&t, x, &bubble, value, value + 1, value + 2, fractions[0], fractions[1], &error, message, sizeof message);
  check("saturation without a fluid", error != 0, 1, 0);
  /* The results of these calls are not looked at; they only have to return. */
  THERM(&t, &d, x, value, value + 1, value + 2, value + 3, value + 4, value + 5, value + 6, value + 7);
  TRNPRP(&t, &d, x, value, value + 1, &error, message, sizeof message);
  FGCTY(&t, &d, x, fractions[0]);
  CVCPK(&component, &t, &d, value, value + 1);
  check("molar mass without a fluid", WMOL(x), 0, 0);
}

static void call_refrigerant_routines(void) {
  /* A wrong code and a bad temperature have different statuses, 4 and 1, but a code far outside
     the range gives 1 as well. Pressures are in Pa. */
  const struct {
    const char* about;
    int32_t medium;
    float celsius;
    double pressure;
    int32_t status;
  } cases[] = {
      {"ammonia", 21, -10, 290752, 0},
      {"R404A", 15, -10, 432500, 0},
      {"too warm", 21, 200, 0, 1},
      {"no temperature", 21, NAN, 0, 1},
      {"endless", 14, INFINITY, 0, 1},
      {"no such code", 100, 0, 0, 4},
      {"far from any code", -2000000000, 0, 0, 1},
  };
  for (size_t i = 0; i < sizeof cases / sizeof *cases; ++i) {
    /* Starts at -1, so a status that was never written fails the check. */
    int32_t status = -1, member_status = 0;
    const float pressure = QH0956(&cases[i].medium, &cases[i].celsius, &status, &member_status);
    check(cases[i].about, status, cases[i].status, 0);
    /* A pressure is compared only after success, within 0.2 %. */
    if (status == 0) check(cases[i].about, pressure, cases[i].pressure, 0.002 * cases[i].pressure);
  }

  const int32_t propane = 68, brine = 205;
  const float celsius = 20, pressure = 4e5f, wild = -3e38f;
  int32_t status = -1;
  QH1485(&propane, &status);
  check("set-up of propane", status, 0, 0);
  check("enthalpy of propane", QH1373(&propane, &pressure, &celsius, &status), 613, 2);
  QH1485(&brine, &status);
  check("set-up of a brine", status, 1, 0);

  const int32_t everything = 0, ammonia = 21;
  const float te = -10, tc = 35, none = 0;
  float limit = 1;
  QH1286(&everything, &ammonia, &te, &tc, &tc, &celsius, &none, &none, &none, &limit, &status);
  check("cycle", status, 0, 0);
  /* This call takes no medium, so it has to rely on the fluid that earlier calls have set, here
     ammonia. */
  QH1283(&everything, &wild, &tc, &tc, &celsius, &none, &none, &none, &limit, &status);
  check("cycle without a temperature", status, 1, 0);
  check("its limit", limit, -77, 0);
}

static void convert_names(void) {
  const int32_t to_code = 0, to_name = 1, refrigerants = 1, plain_codes = -1;
  /* The routine sees 16 characters padded with blanks; the seventeenth holds the closing zero for
     C alone. */
  char name[17] = "R 717           ";
  int32_t code = 0, first = 0, count = 0;
  QH1331(&to_code, &plain_codes, &refrigerants, name, 16, &code, &first, &count);
  check("code of a name", code, 21, 0);
  code = 14;
  /* The first argument turns the same routine round: the code is now the input and the name is
     overwritten. */
  QH1331(&to_name, &plain_codes, &refrigerants, name, 16, &code, &first, &count);
  /* The name comes back with a blank in front, and the comparison includes it. */
  check_text("name of a code", name, " R 134A ", 8);
}

/* A wet state of the loaded blend is found again from its enthalpy; a thin gas follows its virial coefficient. */
static void call_two_phase_searches(const double* z) {
  const double t = 273.15, d = 1, thin = 1e-4;
  const int32_t find_bounds = 0;
  int32_t error = -1;
  char message[40];
  double bubble, dew, d_bubble, d_dew, y_bubble[5], x_dew[5], p, dl, dv, x[5], y[5], q, hl, hv, found_t, found_q, b;
  TDFL2(&t, &d, z, &find_bounds, &bubble, &dew, &d_bubble, &d_dew, y_bubble, x_dew, &p, &dl, &dv, x, y, &q, &error,
        message, 40);
  check("two phases from the density", error, 0, 0);
  check("their pressure", p, 799, 4);
  /* The molar volume of the mixture is the sum of both phases weighted by the quality q, and it
     must give back 1 / d = 1 for the density put in. */
  check("their volume", (1 - q) / dl + q / dv, 1 / d, 1e-3);
  ENTHAL(&t, &dl, x, &hl);
  ENTHAL(&t, &dv, y, &hv);
  /* Weighted like the volume. It must be formed before PHFL2, which overwrites the densities and
     compositions of both phases. */
  const double h = (1 - q) * hl + q * hv;
  PHFL2(&p, &h, z, &find_bounds, &bubble, &dew, &d_bubble, &d_dew, y_bubble, x_dew, &found_t, &dl, &dv, x, y, &found_q,
        &error, message, 40);
  check("two phases from the enthalpy", error, 0, 0);
  check("their temperature", found_t, t, 0.001);
  check("their quality", found_q, q, 1e-3);

  double p_twice;
  const double twice = 2 * thin;
  VIRB(&t, z, &b);
  PRESS(&t, &thin, z, &p);
  PRESS(&t, &twice, z, &p_twice);
  /* For a thin gas p = R T d (1 + B d), so p(2d) / (2 p(d)) is nearly 1 + B d. Taking off 1 and
     dividing by d leaves B; the density of 1e-4 keeps the higher terms negligible. */
  check("second virial coefficient", b, (p_twice / (2 * p) - 1) / thin, 1e-3);
}

static void call_reference_equations(const char* folder) {
  char files[2][200], mixture_file[200], reference_state[4] = "DEF", message[40];
  const char* names[2] = {"R32.fld", "R125.fld"};
  for (int i = 0; i < 2; ++i) {
    /* The file names are passed as fields of fixed length filled with blanks, not as C strings. */
    memset(files[i], ' ', sizeof files[i]);
    /* sprintf returns the length of the path and leaves a zero behind it, which the blank then
       replaces. The folder must end with its separator and fit into the field together with the
       name. */
    memcpy(files[i] + sprintf(files[i], "%s%s", folder, names[i]), " ", 1);
  }
  memset(mixture_file, ' ', sizeof mixture_file);
  memcpy(mixture_file + sprintf(mixture_file, "%sHMX.BNC", folder), " ", 1);
  const int32_t two = 2, bubble = 1, far_off = 99;
  int32_t error = -1;
  /* The call is told that the message has 20 characters, so the marks from 20 on have to survive. */
  memset(message, '#', sizeof message);
  SETUP(&two, files[0], sizeof files[0], mixture_file, sizeof mixture_file, reference_state, 3, &error, message, 20);
  check("set-up of R410A", error, 0, 0);
  check_text("room behind a short message", message + 20, "####################", 20);

  /* Mole fractions of R32 and R125 in equal masses: 0.69761 × 52.02 and 0.30239 × 120.02 are both
     36.29, together the molar mass of 72.585. */
  const double x[2] = {0.69761, 0.30239}, t = 273.15, nothing = NAN;
  double p = 0, liquid_density = 0, vapour_density = 0, liquid[5], vapour[5], value[10];
  SATT(&t, x, &bubble, &p, &liquid_density, &vapour_density, liquid, vapour, &error, message, 40);
  check("bubble pressure of R410A", p, 799, 3);
  check("its error number", error, 0, 0);
  check("vapour fractions", vapour[0] + vapour[1], 1, 1e-9);
  check("molar mass", WMOL(x), 72.585, 0.01);
  call_two_phase_searches(x);
  SATT(&nothing, x, &bubble, &p, &liquid_density, &vapour_density, liquid, vapour, &error, message, 40);
  check("no temperature", error != 0, 1, 0);
  INFO(&far_off, value, value + 1, value + 2, value + 3, value + 4, value + 5, value + 6, value + 7, value + 8,
       value + 9);
  check("no such component", value[0], 0, 0);
  /* Nothing is checked here; a component number out of range only has to return. */
  CVCPK(&far_off, &t, &t, value, value + 1);

  /* The refrigerant routines find their own fluid again. */
  const int32_t propane = 68;
  const float celsius = 0;
  int32_t status = -1, member_status = 0;
  QH1485(&propane, &status);
  SETUP(&two, files[0], sizeof files[0], mixture_file, sizeof mixture_file, reference_state, 3, &error, message, 40);
  check("propane after another fluid", QH0956(&propane, &celsius, &status, &member_status), 474000, 1000);

  /* Too many components must be refused with 100 before the missing names are needed, as only two
     have been prepared. */
  SETUP(&far_off, files[0], sizeof files[0], mixture_file, 0, reference_state, 3, &error, message, 40);
  check("99 components", error, 100, 0);
  memcpy(files[0], "nowhere", 7);
  /* The path now starts wrongly, and the length of the mixture file is negative as well; the
     answer is still an ordinary error number. */
  SETUP(&two, files[0], sizeof files[0], mixture_file, -5, reference_state, 3, &error, message, 40);
  check("no such file", error, 101, 0);
}

static void call_ruroduru_routines(void) {
  /* These routines count their fluids differently: ammonia is 23 here but 21 in the refrigerant
     routines. */
  const int32_t ammonia = 23, r404a = 15, nothing = 36, dew = 1, bubble = 3, gas = 5;
  /* 14 °F is -10 °C, so both records describe the same state, once in US and once in metric units.
     The 42.17 psia expected below are the 290752 Pa of the refrigerant routines. */
  RurodUruState us = {.t = 14}, metric = {.t = -10};
  check("RURPROP", RURPROP(&ammonia, &dew, &us), 0, 0);
  check("dew pressure in psia", us.p, 42.17, 0.1);
  check("RURPROP_M", RURPROP_M(&ammonia, &dew, &metric), 0, 0);
  check("dew volume in m3/kg", metric.v, 0.4183, 0.002);
  /* Takes the temperature and enthalpy that RURPROP has just filled in. Like DPDT it is given no
     fluid, so it relies on the calls before it having chosen ammonia. */
  check("quality of the dew state", XFTH(&us.t, &us.h), 1, 1e-5);
  check("slope of the saturation curve", DPDT(&us.t), 0.953, 0.005);

  /* The first entry is the temperature put in; the routine fills the seven behind it as far as it
     uses them. */
  float v[8] = {14};
  check("RURPROP_L", RURPROP_L(&ammonia, &bubble, v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6), 0, 0);
  check("liquid enthalpy in Btu/lbm", v[3], 58.3, 1.5);
  v[0] = -30;
  check("RURPROP_LM", RURPROP_LM(&r404a, &bubble, v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6), 0, 0);
  check("bubble pressure in bar", v[1], 2.077, 0.01);
  /* The temperature is still 14 °F, but the fluid is now R404A from the call before, so the order
     of these calls matters. */
  check("slope of the bubble curve", DPDTB(&us.t), 1.21, 0.02);
  CRITICALCONSTANTS(&ammonia, v, v + 1, v + 2);
  check("critical temperature", v[0], 270.05, 0.1);

  /* One state in two unit systems: 212 °F is 100 °C and 145.04 psia is 10 bar. The speeds must
     agree too, as 1549 ft/s × 0.3048 is 472 m/s. */
  const float hot = 212, celsius = 100, psia = 145.04f, bar = 10;
  check("superheat", REFPHYSPROP_SUPERHEAT(&ammonia, &hot, &psia, v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6, v + 7),
        0, 0);
  check("speed of sound in ft/s", v[3], 1549, 15);
  REFPHYSPROP_SUPERHEAT_M(&ammonia, &celsius, &bar, v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6, v + 7);
  check("speed of sound in m/s", v[3], 472, 5);
  REFPHYSPROP_DEWPOINT_M(&ammonia, &metric.t, v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6, v + 7);
  check("compressibility factor", v[7], 0.9465, 0.003);
  REFPHYSPROP_BUBBLEPOINT_M(&ammonia, &metric.t, v, v + 1, v + 2, v + 3);
  check("liquid heat capacity in kJ/(kg K)", v[0], 4.56, 0.05);

  /* The unused word gets a value of its own, because the library must not touch memory that
     belongs to the host. */
  FluidRecord fluid = {.index = ammonia, .library = 1, .extended = {.state = {.t = hot, .p = psia}, .unused_too = 7}};
  check("FLUIDSTATE", FLUIDSTATE(&fluid, &gas), 0, 0);
  check("its speed of sound", fluid.extended.speed_of_sound, 1549, 15);
  check("its compressibility factor", fluid.extended.z, 0.954, 0.005);
  check("the host's own word", fluid.extended.unused_too, 7, 0);
  /* Each wrong input has its own code: 8 for a pressure that is no number, 3002 for an unknown
     index. */
  fluid.extended.state.p = NAN;
  check("FLUIDPROP with NaN", FLUIDPROP(&fluid, &gas, &fluid.extended), 8, 0);
  fluid.index = nothing;
  check("FLUIDDYNPROP with a wrong index", FLUIDDYNPROP(&fluid, &dew, &us), 3002, 0);
  /* The failed call was given this record, which must still hold the pressure from the first call. */
  check("the state stays", us.p, 42.17, 0.1);
}

int main(void) {
  /* Has to come first, since it needs a process in which no fluid has been loaded yet. */
  call_without_a_fluid();
  call_refrigerant_routines();
  call_ruroduru_routines();
  convert_names();
  /* QRCDATA must be set and end with a separator, because the file names are appended to it
     directly. */
  call_reference_equations(getenv("QRCDATA"));
  if (failures == 0) puts("every answer is right");
  return failures != 0;
}
