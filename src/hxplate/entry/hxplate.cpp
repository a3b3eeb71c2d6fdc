/*
 * Makes one run with `HxrateRun` and returns a constant 0 afterwards.
 */
#include "hxplate/entry/hxplate.h"

#include "hxplate/entry/rating_run.h"

int hxplate::hxplate() {
  HxrateRun();
  return 0;
}
