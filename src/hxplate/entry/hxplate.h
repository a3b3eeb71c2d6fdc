/* libhxplate.so: designs and rates plate heat exchangers. For C and C++ hosts. */
#pragma once

#ifdef __cplusplus
namespace hxplate {
extern "C" {
#endif

/* Reads HXRATE.INP in the current folder and writes the report HXRATE.OUT there; when the input asks for them, also
   PROFILE.OUT and DETAILS.OUT. The report holds the result lines, or texts that begin with "ERROR : ". The function's
   own result is always 0. The data folder is that of the registry, else the environment's QRCDATA.
   It may be called again and again, but by one thread at a time. */
__attribute__((visibility("default"))) int hxplate(void);

#ifdef __cplusplus
}
}
#endif
