#pragma once
#include <string>
#include <string_view>

// Where the names of this system lie on this machine. `C:\WORK\` is the folder `C/WORK` under the root folder, and
// `\\server\share\` is `network/server/share`. Every level of a name is found whatever its case.

namespace platform {

/// The folder that holds the drives and the registry: `QRCROOT`, or `.qrc` in the home folder.
std::string root_folder();

/// The name on this machine of a file or folder. It need not exist; trailing blanks don't count. A blank name stays
/// blank. A name that begins with `/` is taken as it stands. A relative name starts at the current folder. `..` never
/// leads out of the drive that the name begins on, nor out of a current folder that lies outside the drives.
std::string host_path(std::string_view name);

/// The name by which the system knows `host`, an absolute path of this machine, with `\` between the levels. Outside
/// the drives it is `/tmp\jobs` for `/tmp/jobs`, so that callers can cut every name at its last `\`.
std::string system_path(std::string_view host);

}  // namespace platform
