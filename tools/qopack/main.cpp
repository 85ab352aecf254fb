// Writes a resource pack: qopack PACK ROOT [FILE|FOLDER]...
//
// Without files and folders, everything under ROOT is packed. A file's name in the pack is its path
// relative to ROOT. The pack is written beside its place and put there once everything in it reads back,
// so that a failure leaves an older pack alone.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "qo_lib/pack.h"

namespace fs = std::filesystem;

namespace {

// The full path without dots, as the user wrote it: links keep their own names.
fs::path Place(const fs::path& path) {
    return fs::absolute(path).lexically_normal();
}

// In a fixed order, so that equal files make equal packs.
std::vector<std::string> FindNames(const std::vector<fs::path>& sources, const fs::path& root, const fs::path& pack) {
    std::vector<std::string> names;
    const auto add = [&](const fs::path& file) {
        const fs::path name = Place(file).lexically_relative(root);
        if (*name.begin() == "..") throw std::runtime_error(file.string() + " does not lie under " + root.string());
        if (Place(file) != pack) names.push_back(name.generic_string());
    };
    for (const fs::path& source : sources) {
        if (!fs::is_directory(source)) {
            add(source);
            continue;
        }
        const auto options = fs::directory_options::follow_directory_symlink;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(source, options)) {
            if (!entry.is_directory()) add(entry.path());
        }
    }
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

// Answers how many bytes the files have.
size_t CheckPack(const fs::path& path, const std::vector<std::string>& names) {
    qo_lib::CQoPackManager pack;
    if (!pack.OpenPack(path.c_str())) throw std::runtime_error("the new pack cannot be read back");
    size_t total = 0;
    for (const std::string& name : names) {
        std::string original, packed;
        if (!qo_lib::ReadWholeFile(qo_lib::qoFile(), name.c_str(), original)) {
            throw std::runtime_error(name + " is missing, empty or unreadable");
        }
        if (!qo_lib::ReadWholeFile(pack, name.c_str(), packed) || packed != original) {
            throw std::runtime_error(name + " does not fit into a pack: its name or content is too long");
        }
        total += packed.size();
    }
    return total;
}

void Run(const fs::path& packArgument, const fs::path& rootArgument, std::vector<fs::path> sources) {
    const fs::path pack = Place(packArgument);
    const fs::path root = Place(rootArgument);
    if (!fs::is_directory(root)) throw std::runtime_error(rootArgument.string() + " is no folder");
    if (sources.empty()) sources.push_back(root);
    const std::vector<std::string> names = FindNames(sources, root, pack);
    if (names.empty()) throw std::runtime_error("there is no file to pack");

    fs::current_path(root);
    const fs::path newPack = pack.string() + ".new";
    try {
        if (!qo_lib::CQoPackManager::MakePack(newPack.c_str(), names)) {
            throw std::runtime_error(newPack.string() + " cannot be written");
        }
        const size_t total = CheckPack(newPack, names);
        fs::rename(newPack, pack);
        std::printf("%s: %zu files, %zu bytes\n", packArgument.c_str(), names.size(), total);
    } catch (...) {
        std::error_code ignored;
        fs::remove(newPack, ignored);
        throw;
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) {
        std::fprintf(stderr, "usage: qopack PACK ROOT [FILE|FOLDER]...\n");
        return 2;
    }
    try {
        Run(argv[1], argv[2], {argv + 3, argv + argc});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "qopack: nothing packed: %s\n", error.what());
        return 1;
    }
}
