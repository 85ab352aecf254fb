/*
 * Keeps a folder in step with what its files are made from, by comparing hashes with a record of
 * the last run. Claim enters a file and tells whether it is out of date, Prepare clears away
 * recorded files without a claim, and Finish stores the hashes for the next run. All claims must
 * come before Prepare, which takes an unclaimed file for an abandoned one.
 */
#include "tools/draw_assets/game_folder.h"

namespace art {

// Adding "" and taking the parent drops a trailing slash, so "out/" and "out" both lead to
// "out.record" beside the folder.
GameFolder::GameFolder(const fs::path& folder)
    : m_folder((folder / "").parent_path()), m_recordPath(m_folder.string() + ".record") {
    for (const std::string& line : Split(ReadFile(m_recordPath).value_or(""), '\n')) {
        const size_t space = line.find(' ');
        if (space != line.npos) m_recorded[line.substr(space + 1)] = line.substr(0, space);
    }
}

bool GameFolder::Claim(const fs::path& name, const std::string& madeFrom, const std::string& where) {
    const fs::path plain = name.lexically_normal();
    if (plain.empty() || plain.is_absolute() || *plain.begin() == "..") {
        return Fail(where, name.string() + " lies outside the game's folder");
    }
    const std::string fingerprint = std::to_string(std::hash<std::string>()(madeFrom));
    const auto recorded = m_recorded.find(plain.string());
    const bool stale = recorded == m_recorded.end() || recorded->second != fingerprint || !fs::exists(m_folder / plain);
    const auto [file, isNew] = m_claimed.emplace(plain, File{where, fingerprint, stale});
    return isNew ? stale : Fail(where, "duplicate file " + plain.string() + ", see " + file->second.where);
}

bool GameFolder::Write(const fs::path& name, std::string_view bytes) const {
    return WriteFile(m_folder / name, bytes);
}

void GameFolder::Prepare() const {
    for (const auto& [name, fingerprint] : m_recorded) {
        if (m_claimed.count(name)) continue;
        // Folders go with their last file.
        std::error_code notEmpty;
        // Ends at the first folder that still holds something, or at the empty path, so the game's
        // folder itself stays.
        for (fs::path path = name; !path.empty() && !notEmpty; path = path.parent_path()) {
            fs::remove(m_folder / path, notEmpty);
        }
    }
    SaveRecord(false);
}

void GameFolder::Finish() const {
    SaveRecord(true);
}

void GameFolder::SaveRecord(bool finished) const {
    std::string text;
    for (const auto& [name, file] : m_claimed) {
        // No hash in digits equals "unfinished", so Claim finds such a file stale in the next run.
        text += (finished || !file.stale ? file.fingerprint : "unfinished") + " " + name + "\n";
    }
    WriteFile(m_recordPath, text);
}

}  // namespace art
