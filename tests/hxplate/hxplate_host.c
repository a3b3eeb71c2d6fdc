/* A C program that uses libhxplate.so several times. It works in the current folder. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

#include "hxplate/entry/hxplate.h"

/* An enumerator, because C wants a constant expression for the size of the static arrays in main. */
enum { room = 20000 };

static void expect(int holds, const char* what) {
  if (holds) return;
  fprintf(stderr, "failed: %s\n", what);
  exit(1);
}

/* text must have space for room bytes; a longer file is cut at room - 1 to leave space for the
   closing zero. */
static char* read_file(const char* name, char* text) {
  FILE* file = fopen(name, "rb");
  expect(file != NULL, name);
  text[fread(text, 1, room - 1, file)] = 0;
  fclose(file);
  return text;
}

static char* rate(const char* input, char* report) {
  FILE* file = fopen("HXRATE.INP", "wb");
  /* fclose flushes the text, so it has to succeed before hxplate() reads the file. */
  expect(file != NULL && fwrite(input, 1, strlen(input), file) == strlen(input) && fclose(file) == 0, "input written");
  hxplate();
  return read_file("HXRATE.OUT", report);
}

int main(int argc, char** argv) {
  static char input[room], first[room], text[room];
  expect(argc == 2, "usage: hxplate_host INPUT");
  read_file(argv[1], input);
  FILE* own = tmpfile();

  expect(strstr(rate(input, first), "Number Of Lines with Notes") != NULL, first);
  expect(strstr(read_file("PROFILE.OUT", text), "Profile, Alpha Value, Cold side") != NULL, "profile written");
  expect(strstr(read_file("DETAILS.OUT", text), "1./Wall resistance") != NULL, "details written");
  /* A failing run between two good ones: its one-line report must replace the old one and leave
     nothing behind that alters the next. */
  expect(strcmp(rate("6 version\n", text), "ERROR : Could not read HXRATE.INP, line 2") == 0, text);
  expect(strcmp(rate(input, text), first) == 0, "the same input gives the same report");

  /* write goes straight to the descriptor, so it fails if a rating has closed it. */
  expect(write(fileno(own), "x", 1) == 1, "the host's own files stay open");
  return 0;
}
