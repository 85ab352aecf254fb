#pragma once

#include <string>
#include <vector>

#include "qo_lib/file.h"

namespace qo_lib {

// Plain files that are searched for in several folders, in their order. An absolute path is used as it is.
class QoFolderFiles : public QoFile {
public:
    explicit QoFolderFiles(std::vector<std::string> folders) : m_folders(std::move(folders)) {}

    char* GetFileData(const char* path, const char* mode, size_t* size) override;
    std::string GetFullPathForName(const char* name) override;  // empty when no folder contains it

private:
    const std::vector<std::string> m_folders;
};

}  // namespace qo_lib
