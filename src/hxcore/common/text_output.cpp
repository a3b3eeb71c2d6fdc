/*
 * Formats text independently of the host's locale and writes it to files, each opened and closed
 * within one call.
 */
#include "hxcore/common/text_output.h"

#include <locale.h>

#include <cstdarg>
#include <cstdio>

namespace hxcore {
namespace {

void put(const char* name, const char* mode, std::string_view text) {
  std::FILE* file = std::fopen(name, mode);
  if (!file) return;
  std::fwrite(text.data(), 1, text.size(), file);
  std::fclose(file);
}

}  // namespace

std::string formatted(const char* format, ...) {
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  // `uselocale` affects the calling thread only; the host's locale must be restored before
  // returning.
  const locale_t hosts = uselocale(plain);
  char line[1024];
  std::va_list values;
  va_start(values, format);
  // Longer text is cut to 1023 characters.
  std::vsnprintf(line, sizeof line, format, values);
  va_end(values);
  uselocale(hosts);
  return line;
}

void write_file(const char* name, std::string_view text) {
  put(name, "w", text);
}
void append_to_file(const char* name, std::string_view text) {
  put(name, "a", text);
}

}  // namespace hxcore
