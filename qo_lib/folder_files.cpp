#include "qo_lib/folder_files.h"

#include <unistd.h>

namespace qo_lib {

char* QoFolderFiles::GetFileData(const char* path, const char* mode, size_t* size) {
    return QoFile::GetFileData(GetFullPathForName(path).c_str(), mode, size);
}

std::string QoFolderFiles::GetFullPathForName(const char* name) {
    if (!name) return {};
    if (name[0] == '/') return name;
    for (const std::string& folder : m_folders) {
        const std::string path = folder + "/" + name;
        if (access(path.c_str(), F_OK) == 0) return path;
    }
    return {};
}

}  // namespace qo_lib
