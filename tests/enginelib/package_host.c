/* An outside program in C that rates a screw package through libqhcalc.so. It knows the records by their words alone.
 * Ends with 0 when every answer is right. */
#include <math.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "enginelib/qhcalc.h"

/* Each word of a record has 32 bits and holds either an integer or a float. The caller has to know
   which, as nothing in the record tells. */
typedef union {
  int32_t whole;
  float real;
} Word;

static int failures = 0;

/* The comparison is written so that NaN fails, since it is never within a tolerance. A tolerance
   of 0 asks for equality. */
static void check(const char* about, double found, double expected, double tolerance) {
  if (fabs(found - expected) <= tolerance) return;
  printf("%s: %g instead of %g\n", about, found, expected);
  ++failures;
}

static void rate_with_economizer_and_side_load(void) {
  /* Words that are not named here are zero. */
  Word in[38] = {
      [0].whole = 23,   [1].whole = 3,    [3].whole = 4,    [4].real = 100,   [5].real = 2950, [8].whole = 1,
      [9].whole = 1,    [10].real = 122,  [11].real = 122,  [12].real = -22,  [13].real = 9,   [14].real = 95,
      [15].real = 3.6f, [16].real = 0.5f, [17].real = 3.6f, [18].real = 2,    [24].whole = -1, [25].whole = 1,
      [26].real = 9,    [27].real = 0.1f, [28].real = 1.8f, [29].real = 1.5f, [32].whole = -1, [33].real = 10,
      [34].real = 23,   [35].real = 2,    [36].real = 3.6f, [37].real = 1};
  /* The output record ends at word 32. The number in word 33 shows whether the library writes past
     its end. */
  Word out[34] = {[33].whole = 4711}, before[34];
  check("status", RATINGLINK_DRAV1(in, out), 0, 0);
  check("capacity", out[4].real, 121.8, 1.2);
  check("side load", out[5].real, 10, 0.1);
  check("power", out[6].real, 273.6, 2.7);
  check("discharge temperature", out[15].real, 161.8, 1.5);
  check("oil cooling", out[25].real, 470, 9);
  check("flash gas", out[29].real, 8.61, 0.25);
  check("minimum load", out[32].real, 0.1, 1e-6);
  check("the word behind the record", out[33].whole, 4711, 0);

  char page[4096];
  /* The output begins with a file name of up to 16 characters, and the page lies in the folder
     that TMPDIR names, which must be set. */
  snprintf(page, sizeof page, "%s/%.16s", getenv("TMPDIR"), (const char*)out);
  /* Removing the file succeeds only if it was written, and it also tidies up. */
  check("the page is there", remove(page), 0, 0);

  /* Failing calls must leave the earlier answer untouched, byte for byte. */
  memcpy(before, out, sizeof out);
  in[3].whole = -1;
  check("no such model", RATINGLINK_DRAV1(in, out), 8200, 0);
  /* The valid model goes back in, so that the next error can only come from the temperature. */
  in[3].whole = 4;
  in[14].real = NAN;
  check("no condensing temperature", RATINGLINK_DRAV1(in, out), 8, 0);
  check("output after failures", memcmp(before, out, sizeof out), 0, 0);
}

static void call_the_helpers(void) {
  const int32_t oil = 3, no_oil = 41, steel = 2, continuous = 1;
  const float t = 104, ratio = 6, half = 50, diameter = 2.067f, length = 100, rise = 0, flow = 834, density = 62.37f,
              viscosity = 2.72f;
  float properties[6], volumetric, adiabatic;
  check("oil", GETOILPROPS_S(&oil, &t, properties), 0, 0);
  check("its viscosity", properties[4], 67.6, 0.01);
  check("no such oil", GETOILPROPS_S(&no_oil, &t, properties), 1, 0);
  /* An unknown oil also clears the properties that the first call filled in. */
  check("its density", properties[0], 0, 0);
  check("half load", GETPARTLOADCORR(&continuous, &ratio, &half, &volumetric, &adiabatic), 0, 0);
  /* Half the capacity takes 64.428 % of the power, so the efficiency falls to 0.776 of that at
     full load. */
  check("its efficiency", adiabatic, 50 / 64.428, 1e-4);
  /* 100 gallons are 13.37 ft³; at 62.37 lb/ft³ that makes the flow of 834 lb/min. */
  check("100 gpm of water in 100 ft of 2 inch pipe",
        CALCPIPEPRESDROP(&diameter, &length, &rise, &flow, &density, &viscosity, &steel), 7.6, 0.15);
}

int main(void) {
  rate_with_economizer_and_side_load();
  call_the_helpers();
  return failures != 0;
}
