// qh0980 [DATA FOLDER]: rates the plate exchanger of HXRATE.INP in the current folder and writes HXRATE.OUT.
// The server starts it: a rating that dies or hangs does not take the server along. The report tells the outcome.

#include "hxplate/entry/rating_run.h"

int main(int argc, char** argv) {
  if (argc > 1) {
    hxplate::HxrateRun(argv[1]);
  } else {
    hxplate::HxrateRun();
  }
}
