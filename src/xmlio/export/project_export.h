#pragma once
#include <string_view>

#include "base/types.h"

namespace xmlio {

/// Writes the job that was just read as a job file, `xml_queue_state.document_file`. After a computation the records
/// hold results in the places of input: they are no job any more. A stage of unlike compressors is left with its last.
/// 0 written; 1 not written, and an older file of that name is as it was; 2 `run_kind` is no kind of job.
Status export_project(Int run_kind, std::string_view title);
constexpr auto QH0966 = export_project;

}  // namespace xmlio
