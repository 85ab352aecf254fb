/*
 * Compares the change times of the loaded library and of the .csv, .ini and .lua files under two
 * folders, and returns the latest.
 */
#include "localserver/last_change.h"

#include <dlfcn.h>

#include <algorithm>

namespace localserver {

namespace fs = std::filesystem;

fs::file_time_type LastChange(const std::string& assetFolder) {
    std::error_code ignored;  // a missing file has the earliest time
    Dl_info library{};
    // The function's own address leads dladdr to the file that it was loaded from.
    dladdr(reinterpret_cast<const void*>(&LastChange), &library);
    fs::file_time_type latest = fs::last_write_time(library.dli_fname ? library.dli_fname : "", ignored);
    for (const char* folder : {TOLVARNE_SERVER_FILES, assetFolder.c_str()}) {
        // A folder that cannot be opened gives the end iterator, so it adds nothing.
        fs::recursive_directory_iterator file(folder, fs::directory_options::skip_permission_denied, ignored);
        for (; file != fs::recursive_directory_iterator(); file.increment(ignored)) {
            const fs::path kind = file->path().extension();
            if (kind != ".csv" && kind != ".ini" && kind != ".lua") continue;
            latest = std::max(latest, file->last_write_time(ignored));
        }
    }
    return latest;
}

}  // namespace localserver
