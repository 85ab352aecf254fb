#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

// The game's files, by names such as "res/bag.ExportJson". Every call searches the search paths in their order, so
// files may appear and disappear while the game runs. An absolute path is used as it is. A name that would leave its
// search path isn't found. Any thread may call these functions.
namespace engine {

std::vector<std::string> SearchPaths();  // at first only the host's asset folder
void SetSearchPaths(std::vector<std::string> folders);
void PutSearchPathFirst(const std::string& folder);  // moves a folder that is already in the list

std::string FullPath(const std::string& name);  // empty when there is no such file
bool FileExists(const std::string& name);
std::optional<std::string> ReadFile(const std::string& name);
std::string NameBeside(const std::string& file, const std::string& name);  // a name in the folder of the given file

// Distinguishes versions of a file without reading it. Caches use it, because an update may overwrite a file or add a
// file of the same name in an earlier search path.
struct FileStamp {
    std::string path;  // empty when there is no such file
    int64_t written = 0;
    int64_t size = 0;

    auto Tied() const { return std::tie(path, written, size); }
    bool operator==(const FileStamp& other) const { return Tied() == other.Tied(); }
    bool operator!=(const FileStamp& other) const { return Tied() != other.Tied(); }
    bool operator<(const FileStamp& other) const { return Tied() < other.Tied(); }
};
FileStamp StampOf(const std::string& name);

std::string WritableFolder();  // exists, and ends in "/"

// Called by the engine when it starts.
void OpenFiles(const std::string& assetFolder, const std::string& writableFolder);

}  // namespace engine
