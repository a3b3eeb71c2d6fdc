#pragma once
#include <string>

#include "kesto/package_records.h"

// The page of errors and warnings that a rating leaves in the temporary folder. What goes wrong with it shows a box and
// does not stop the rating.

namespace kesto {

/// Makes a new page, a copy of the template. False when there is no such page.
bool MakeErrorFile();
/// Starts the current page anew from the template. Status 1: it failed.
Status CopyErrorTemplate();
void DeleteErrorFile();

/// The current page on this machine, with its folder; empty when it could not be made.
const std::string& page_file_name();

/// Writes the findings of `check_rating` and the bearings into the current page.
void WriteRatingChecks(const SystemRatingRecord& system);

}  // namespace kesto
