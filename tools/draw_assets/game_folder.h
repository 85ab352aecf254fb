#pragma once

#include "tools/draw_assets/source.h"

namespace art {

// The folder that the game reads, and a record beside it of what each of our files there was made from.
//
// Only files in that record are ever removed; others may put their own into the folder.
class GameFolder {
public:
    explicit GameFolder(const fs::path& folder);

    // Declares a file, once. True when it must be written, because it is missing or was made from something else.
    bool Claim(const fs::path& name, const std::string& madeFrom, const std::string& where);
    bool Write(const fs::path& name, std::string_view bytes) const;  // from any thread

    // Between claiming and writing: removes the files that nobody has claimed, and marks those to be written as
    // unfinished. So an interrupted run leaves nothing that looks up to date.
    void Prepare() const;
    void Finish() const;

private:
    struct File {
        std::string where;
        std::string fingerprint;
        bool stale;
    };

    void SaveRecord(bool finished) const;

    fs::path m_folder;
    fs::path m_recordPath;
    Values m_recorded;  // fingerprints by name
    std::map<std::string, File> m_claimed;
};

}  // namespace art
