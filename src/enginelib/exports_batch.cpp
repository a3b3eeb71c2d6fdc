/*
 * Hands the exported call straight on to the batch run.
 */
#include "batch/batch_run.h"
#include "enginelib/qhcalc.h"

void QH1781(void) {
  batch::run_batch();
}
