#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace desktop {

// What the command line asks for, and where the program keeps its files.
struct Options {
    enum { kGame, kGallery, kServers, kHelp } starts = kGame;
    bool whilePlayed = false;        // the servers alone end with the last game that plays on them
    bool channelLogin = false;       // else by the game's own accounts
    bool losesSurface = false;       // before each picture of a tour is taken a second time
    std::optional<uint16_t> fontId;  // from fontinfo.csv; otherwise the last one used
    engine::Size pixels{1136, 640};
    std::string pictureFolder;  // not empty: no window, only pictures
    std::string tour;           // not empty: no window, only this tour
    std::string assetFolder;
    std::string dataFolder;  // holds the other two, and the files of the local servers
    std::string writableFolder;
    std::string privateFolder;
};

bool SetDataFolder(const std::string& folder, Options& options);  // and the two within it; false for an empty name

extern const char* const kUsage;

// Nothing, and a line on standard error, for arguments that make no sense.
std::optional<Options> ReadOptions(const std::vector<std::string>& arguments);

}  // namespace desktop
