/*
 * Keeps one HTML page in a temporary file and fills it with the outcome of a rating.
 * `MakeErrorFile` has to run first, because it chooses the name that the other functions save to,
 * report and delete. Every write begins with the template and not with the page saved before, so
 * nothing of an earlier rating stays behind. Loading, saving and the message on failure lie in
 * `write_page`, and its callers supply only the part that fills in the elements.
 */
#include "kesto/rating_page.h"

#include <stdlib.h>
#include <unistd.h>

#include <cerrno>

#include "base/formatter.h"
#include "htmlpage/html_page.h"
#include "kesto/rating_checks.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_files.h"

namespace kesto {
namespace {

using htmlpage::HtmlPage;

constexpr const char* template_name = "kwErrWrn.htm";
constexpr const char* box_title = "Error in MakeErrorFile";

/// Hosts learn the name of the page after the rating, so it outlives the call that made it.
std::string page_file;

/// Saves the template, after `fill` has written into it, as the current page.
Status write_page(auto fill) {
  const std::string path = kestofluids::find_data_file(template_name);
  HtmlPage page;
  // Set beforehand so that the box has a reason to show even if loading fails without setting
  // `errno`.
  errno = ENOENT;
  if (page.load(path) == 0) {
    fill(page);
    if (page.save(page_file) == 0) return 0;
  }
  // Read before the box is shown, since showing it may change `errno`.
  const std::string reason = base::format_value(errno, "I8");
  kestofluids::show_message(box_title, "Unable to copy error file template\r" + (path.empty() ? template_name : path) +
                                           "\rGetLastError returned: " + reason);
  return 1;
}

// The section name forms both element names, as in "MicroErrorsWarnings" and
// "NoMicroErrorsWarnings". The second element is emptied only when there are findings; otherwise
// it keeps what the template says.
void write_section(HtmlPage& page, const std::string& section, const std::vector<Finding>& findings) {
  std::string lines;
  for (const Finding finding : findings)
    if (section_of(finding) == section) lines += (lines.empty() ? "" : "<BR>") + htmlpage::escaped(text_of(finding));
  page.replace_inner(section + "ErrorsWarnings", lines);
  if (!lines.empty()) page.replace_inner("No" + section + "ErrorsWarnings", "");
}

void write_number(HtmlPage& page, const std::string& id, double value) {
  page.replace_inner(id, base::format_value(value, "F8.0"));
}

void write_mechanics(HtmlPage& page, const CompressorRatingRecord& compressor) {
  // Pairs the prefix of the element names with the place of the bearing in the compressor record.
  // "MIR" with "_Load" gives "MIR_Load".
  const std::pair<std::string, std::size_t> places[] = {{"MIR", bearing::male_inlet},   {"MOR", bearing::male_outlet},
                                                        {"FIR", bearing::female_inlet}, {"FOR", bearing::female_outlet},
                                                        {"MA", bearing::male_axial},    {"FA", bearing::female_axial}};
  for (const auto& [id, place] : places) {
    const BearingSlot& slot = compressor.bearings[place];
    page.replace_inner(id + "_Name", htmlpage::escaped(slot.name));
    page.replace_inner(id + "_NumInSet", base::format_value(slot.count, "I2"));  // the axial ones have this element
    write_number(page, id + "_Load", slot.load);
    write_number(page, id + "_L10h", slot.life);
  }
  // No routine computes forces and deflections, so no rotor is over-balanced either.
  for (const char* id : {"MaleRotorOverBalanced", "FemaleRotorOverBalanced"}) page.replace_inner(id, "");
  for (const char* id : {"MaleBalPistForce", "FemaleBalPistForce", "GearRadialLoad", "GearAxialLoad",
                         "DeflMaleMaxRotorBody", "DeflFemaleMaxRotorBody", "DeflMaleInBD", "DeflMaleOutBD",
                         "DeflFemaleInBD", "DeflFemaleOutBD", "MaxAllowableDefl"})
    write_number(page, id, 0);
}

}  // namespace

bool MakeErrorFile() {
  const std::string ending = ".tmp";
  const char* folder = getenv("TMPDIR");
  // `TMPDIR` counts only as an absolute path; unset, empty or relative it gives way to /tmp.
  page_file = std::string(folder && *folder == '/' ? folder : "/tmp") + "/kwEXXXXXX" + ending;
  // `mkstemps` creates the file and writes the name it chose over the six X in `page_file` itself.
  // It has to be told the length of the ending, here 4, to find them.
  const int file = mkstemps(page_file.data(), int(ending.size()));
  if (file < 0) {
    // Without this the name pattern would be reported as if it were a page.
    page_file.clear();
    kestofluids::show_message(box_title, "Unable to create a temporary error file");
    return false;
  }
  // Only the name is needed from here on: the page is saved by name.
  close(file);
  return CopyErrorTemplate() == 0;
}

Status CopyErrorTemplate() {
  return write_page([](HtmlPage&) {});
}

void DeleteErrorFile() {
  unlink(page_file.c_str());
}

const std::string& page_file_name() {
  return page_file;
}

void WriteRatingChecks(const SystemRatingRecord& system) {
  // The checks run inside the callback, so they are skipped when the template cannot be loaded.
  // The status is dropped because the box has already told the user.
  write_page([&](HtmlPage& page) {
    const std::vector<Finding> findings = check_rating(system);
    for (const char* section : {"System", "Package", "Compressor", "Micro"}) write_section(page, section, findings);
    write_mechanics(page, system.package.compressor);
  });
}

}  // namespace kesto
