#pragma once

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <map>
#include <string>

#include "localserver/zip_writer.h"
#include "tests/qo_lib/temporary_folder.h"

// While it exists, no file of this process grows beyond the size: writing fails as on a full disk.
class SmallDisk {
public:
    explicit SmallDisk(rlim_t largestFile) : m_handler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &m_former);
        const rlimit small{largestFile, m_former.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~SmallDisk() {
        setrlimit(RLIMIT_FSIZE, &m_former);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    void (*const m_handler)(int);
    rlimit m_former{};
};

using FileTree = std::map<std::string, std::string>;  // names and contents; a folder's name ends in "/"

inline FileTree TreeOf(const TemporaryFolder& folder, const std::string& below = "Resource/") {
    FileTree tree;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Path(below))) {
        const std::string name = entry.path().string().substr(folder.Path(below).size());
        entry.is_directory() ? tree[name + '/'] : tree[name] = folder.Read(below + name);
    }
    return tree;
}
