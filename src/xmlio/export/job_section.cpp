/*
 * Passes values and section marks on to the element writers, with the document as target and the
 * upper-case name looked up from the tag number.
 */
#include "xmlio/export/job_section.h"

#include <algorithm>

#include "base/text.h"
#include "elements/document.h"
#include "elements/element_lines.h"

namespace xmlio {

namespace {

constexpr elements::ElementTarget document{.channel = elements::document_channel};

// The tag must be in the dictionary, as the entry found is used at once.
std::string name_of(Int tag) {
  return base::upper_case(std::ranges::find(elements::tags, tag, &elements::Tag::number)->name);
}

}  // namespace

void put(Int tag, Real value) {
  elements::write_real(document, name_of(tag), value);
}

void put(Int tag, Int value) {
  elements::write_integer(document, name_of(tag), value);
}

void put_text(Int tag, std::string_view value) {
  elements::write_text(document, name_of(tag), value);
}

void put_logical(Int tag, bool value) {
  elements::write_logical(document, name_of(tag), value);
}

JobSection::JobSection(Int tag) : tag_(tag) {
  elements::open_section(document, name_of(tag));
}

// Looks the name up again from tag_, so both ends carry the same one.
JobSection::~JobSection() {
  elements::close_section(document, name_of(tag_));
}

}  // namespace xmlio
