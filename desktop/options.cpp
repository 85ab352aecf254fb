/*
 * Reads the arguments from left to right into one Options value. Plain switches set their field at
 * once, while every other name takes the next argument as its value and finds its reader in a
 * table. The user's default data folder is filled in first, so that --data can replace it. The
 * first argument that does not fit ends the reading with the usage text and no options.
 */
#include "desktop/options.h"

#include <cstdio>
#include <cstdlib>

namespace desktop {

const char* const kUsage =
    "usage: ./run [gallery | servers | --help] [--channel] [--language en|zh] [--size WIDTHxHEIGHT]\n"
    "             [--pictures FOLDER] [--tour NAME] [--lose-surface] [--data FOLDER] [--while-played]\n"
    "  gallery     the engine's gallery in place of the game and its local servers\n"
    "  servers     the local servers alone, until Ctrl+C\n"
    "  --channel   logs in through the stand-in of an app store's channel, not by an account\n"
    "  --language  of the game, which remembers it\n"
    "  --size      of the window, 1136x640 unless given\n"
    "  --pictures  opens no window and keeps pictures of all tours in the folder\n"
    "  --tour      plays only that tour\n"
    "  --lose-surface  has a tour draw each picture again on a new surface, and fail when they differ\n"
    "  --data      where settings, logs and the servers' accounts are kept\n"
    "  --while-played  ends the servers alone as soon as no game plays on them\n";

namespace {

constexpr std::pair<const char*, uint16_t> kLanguages[] = {{"en", 1}, {"zh", 2}};
constexpr int kSmallestSide = 160;
constexpr int kLargestSide = 4096;

// The %c catches anything after the height: "1136x640" fills two values and passes, "1136x640p"
// fills three and fails. The width of five characters keeps the numbers from overflowing, and
// "123456x640" fails because a 6 stands where the x should be. The options change only when both
// sides are within 160 to 4096, the limits included.
bool ReadSize(const std::string& text, Options& options) {
    int width = 0;
    int height = 0;
    char more = 0;
    const auto fits = [](int side) { return side >= kSmallestSide && side <= kLargestSide; };
    if (std::sscanf(text.c_str(), "%5dx%5d%c", &width, &height, &more) != 2 || !fits(width) || !fits(height)) {
        return false;
    }
    options.pixels = {static_cast<float>(width), static_cast<float>(height)};
    return true;
}

// An unknown language leaves fontId unset and makes the whole command line fail.
bool ReadLanguage(const std::string& name, Options& options) {
    for (const auto& [language, fontId] : kLanguages) {
        if (name != language) continue;
        options.fontId = fontId;
        return true;
    }
    return false;
}

// An empty folder is refused because an empty pictureFolder means that no pictures were asked for.
// The same holds for the tour's name below.
bool ReadPictureFolder(const std::string& folder, Options& options) {
    options.pictureFolder = folder;
    return !folder.empty();
}

bool ReadTour(const std::string& name, Options& options) {
    options.tour = name;
    return !name.empty();
}

// An option that takes a value needs only a row here and a reader that returns false for a value
// it refuses.
const struct {
    const char* name;
    bool (*read)(const std::string& value, Options& options);
} kOptions[] = {
    {"--language", ReadLanguage}, {"--size", ReadSize},      {"--pictures", ReadPictureFolder},
    {"--tour", ReadTour},         {"--data", SetDataFolder},
};

bool ReadOption(const std::string& name, const std::string& value, Options& options) {
    for (const auto& option : kOptions) {
        if (name == option.name) return option.read(value, options);
    }
    return false;
}

std::string UsersDataFolder() {
    // A variable that is set but empty counts as missing. With only HOME=/home/me the result is
    // /home/me/.local/share/tolvarne, and without either variable the path starts at the current
    // folder.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/tolvarne";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/tolvarne";
}

}  // namespace

// The three folders are set together so that they cannot drift apart: "/tmp/t" gives
// "/tmp/t/files" and "/tmp/t/private". They are set for an empty name too, so a caller must heed
// the result.
bool SetDataFolder(const std::string& folder, Options& options) {
    options.dataFolder = folder;
    options.writableFolder = folder + "/files";
    options.privateFolder = folder + "/private";
    return !folder.empty();
}

std::optional<Options> ReadOptions(const std::vector<std::string>& arguments) {
    Options options;
    SetDataFolder(UsersDataFolder(), options);
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (name == "gallery" || name == "servers") {
            options.starts = name == "gallery" ? Options::kGallery : Options::kServers;
        } else if (name == "--help" || name == "-h") {
            options.starts = Options::kHelp;
            // Help wins over whatever follows it, which is not even read.
            return options;
        } else if (name == "--channel") {
            options.channelLogin = true;
        } else if (name == "--lose-surface") {
            options.losesSurface = true;
        } else if (name == "--while-played") {
            // The index moves on to the value before the check for the end, so a last "--size"
            // without a value fails instead of reading past the arguments. The name still refers
            // to the option itself, for the message. A value is taken as it is, even if it looks
            // like an option: "--tour --size" asks for a tour called "--size".
            options.whilePlayed = true;
        } else if (++i == arguments.size() || !ReadOption(name, arguments[i], options)) {
            std::fprintf(stderr, "\"%s\" is not understood as it stands.\n%s", name.c_str(), kUsage);
            return {};
        }
    }
    return options;
}

}  // namespace desktop
