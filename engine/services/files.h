#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

// The files of the game, by names such as "res/bag.ExportJson". A name is looked for in each search path in turn, anew
// at every call, so files may come and go while the game runs. An absolute path stands for itself; a name that would
// leave its search path is not found. Any thread may call these.
namespace engine {

std::vector<std::string> SearchPaths();  // at first only the host's asset folder
void SetSearchPaths(std::vector<std::string> folders);
void PutSearchPathFirst(const std::string& folder);  // once, however often it is called

std::string FullPath(const std::string& name);  // empty when there is no such file
bool FileExists(const std::string& name);
std::optional<std::string> ReadFile(const std::string& name);
std::string NameBeside(const std::string& file, const std::string& name);  // the name, in the folder of the file

// Tells one version of a file from another without reading it. Caches go by it, because an update may put another
// file in front of the one that a name stood for, or write over it.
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

std::string WritableFolder();  // it exists, and ends in "/"

// The engine's own call when it starts.
void OpenFiles(const std::string& assetFolder, const std::string& writableFolder);

}  // namespace engine
