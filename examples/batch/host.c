/* Has libqhcalc.so compute the unit of a keyword file and prints the result file:  batch_host screw_unit.in
 * QRCDATA names the data folder. QRCROOT names a folder whose registry.txt has the product's key, and that holds the
 * folder C/WORK/BATCHINPUT. */
#include <stdio.h>
#include <stdlib.h>

#include "enginelib/qhcalc.h"

static FILE* open_work_file(const char* name, const char* mode) {
  char path[1024];
  snprintf(path, sizeof path, "%s/C/WORK/%s", getenv("QRCROOT"), name);
  return fopen(path, mode);
}

/* Closes both files; 0 when all is copied. */
static int copy(FILE* from, FILE* to) {
  if (!from || !to) return 1;
  for (int c; (c = getc(from)) != EOF;) putc(c, to);
  return fclose(from) | fclose(to);
}

int main(int argc, char** argv) {
  if (argc != 2 || !getenv("QRCROOT")) return 2;
  if (copy(fopen(argv[1], "r"), open_work_file("BATCHINPUT/DRAV1_BATCH.IN", "w")) != 0) return 2;
  QH1781();
  return copy(open_work_file("BATCHOUTPUT/DRAV1_BATCH.OUT", "r"), stdout) != 0;
}
