#include <filesystem>

#include "kesto/package_link.h"
#include "kesto/rating_page.h"

// A file of its own, so that a program that makes no pages does not carry them.

namespace kesto {

Status rate_package_with_page(const PackageRatingInput& input, PackageRatingOutput& output) {
  MakeErrorFile();
  if (const Status status = rate_package(input, output)) return status;
  WriteRatingChecks(last_rating());
  output.page_name = std::filesystem::path(page_file_name()).filename().string() + '\0';
  return 0;
}

}  // namespace kesto
