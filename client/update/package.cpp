/*
 * Unpacks a downloaded zip file into a staging folder, and commits that folder only when all
 * entries have come out whole. InstallPackage begins the staging and hands its folder to
 * CUnpacker, which walks through the entries in order, checks each name and copies the contents in
 * chunks. The first result other than kDone ends the walk, and the staging is dropped. The stop
 * flag is read while contents are copied.
 */
#include "client/update/package.h"

#include <minizip/unzip.h>
#include <sys/stat.h>

#include <fstream>
#include <memory>
#include <optional>
#include <vector>

#include "client/update/output_file.h"
#include "client/update/staging.h"
#include "engine/services/system_log.h"

namespace fs = std::filesystem;
using engine::SystemLog;

namespace {

constexpr size_t kNameBufferSize = 512;
constexpr size_t kChunkSize = 256 * 1024;

// The place of an entry below the update folder, which is empty for the folder itself; nothing for a forbidden name.
std::optional<fs::path> PlaceOf(std::string_view name) {
    // The length is given because the second character is a null, at which a plain string would
    // end.
    constexpr std::string_view kForbidden("\\\0", 2);
    if (name.empty() || name.front() == '/' || name.find_first_of(kForbidden) != name.npos) return {};
    fs::path place;
    for (const fs::path& step : fs::path(name)) {
        // A name with a slash at its end yields an empty last step. "./res//a.png" becomes
        // "res/a.png", and "res/" becomes "res".
        if (step.empty() || step == ".") continue;
        // The updater's own names are refused only at the top level. Steps of "." leave place
        // empty, so "./" before such a name changes nothing.
        if (step == ".." || (place.empty() && IsUpdatersOwnName(step.native()))) return {};
        place /= step;
    }
    return place;
}

bool IsLink(const unz_file_info64& entry) {
    // Zip files made on Unix keep the file mode in the upper 16 bits of this field.
    return S_ISLNK(entry.external_fa >> 16);
}

// The reader searches backwards for the end record, so in a cut package it may find that of a zip file inside.
bool EndsAsZip(const fs::path& package, std::streamoff commentSize) {
    constexpr std::streamoff kEndRecordSize = 22;
    char mark[4] = {};
    // The record is 22 bytes long and the comment follows it, so with a comment of 10 bytes the
    // mark is read 32 bytes before the end. If the file is too short, mark stays zero and the
    // answer is false.
    std::ifstream(package, std::ios::binary).seekg(-kEndRecordSize - commentSize, std::ios::end).read(mark, 4);
    return std::string_view(mark, 4) == "PK\5\6";
}

// Walks through one zip file and writes its entries below a folder.
class CUnpacker {
public:
    CUnpacker(const fs::path& package, fs::path folder, const std::atomic<bool>& stop)
        : m_package(package), m_folder(std::move(folder)), m_stop(stop), m_zip(unzOpen64(package.c_str()), unzClose) {}

    EUpdateResult UnpackAll();

private:
    EUpdateResult UnpackEntry();
    EUpdateResult CopyEntry(const fs::path& path, uint64_t size);

    const fs::path m_package;
    const fs::path m_folder;
    const std::atomic<bool>& m_stop;
    const std::unique_ptr<void, decltype(&unzClose)> m_zip;
    std::vector<char> m_chunk = std::vector<char>(kChunkSize);
};

EUpdateResult Fail(EUpdateResult result, const char* what, const fs::path& path) {
    SystemLog("%s %s", what, path.c_str());
    return result;
}

EUpdateResult CUnpacker::UnpackAll() {
    if (!m_zip) return Fail(EUpdateResult::kDamaged, "can not open downloaded zip file", m_package);
    unz_global_info64 all{};
    if (unzGetGlobalInfo64(m_zip.get(), &all) != UNZ_OK || !EndsAsZip(m_package, all.size_comment)) {
        return Fail(EUpdateResult::kDamaged, "can not read file global info of", m_package);
    }
    SystemLog("start uncompressing %s", m_package.c_str());
    for (uint64_t number = 0; number < all.number_entry; ++number) {
        // An opened zip file already stands at its first entry, so the step forward starts with
        // the second.
        if (number > 0 && unzGoToNextFile(m_zip.get()) != UNZ_OK) {
            return Fail(EUpdateResult::kDamaged, "can not read next file", m_package);
        }
        if (const EUpdateResult result = UnpackEntry(); result != EUpdateResult::kDone) return result;
    }
    SystemLog("end uncompressing %s", m_package.c_str());
    return EUpdateResult::kDone;
}

EUpdateResult CUnpacker::UnpackEntry() {
    unz_file_info64 entry{};
    char buffer[kNameBufferSize];
    if (unzGetCurrentFileInfo64(m_zip.get(), &entry, buffer, sizeof(buffer), nullptr, 0, nullptr, 0) != UNZ_OK ||
        entry.size_filename >= sizeof(buffer)) {
        return Fail(EUpdateResult::kDamaged, "can not read file info", m_package);
    }
    const std::string_view name(buffer, entry.size_filename);
    const std::optional<fs::path> place = PlaceOf(name);
    // An empty place is the update folder itself, which only a folder entry such as "./" may name.
    if (!place || IsLink(entry) || (place->empty() && name.back() != '/')) {
        return Fail(EUpdateResult::kDamaged, "a package must not hold", name);
    }

    const fs::path path = m_folder / *place;
    const bool isFolder = name.back() == '/';
    std::error_code error;
    // A file's entry may come without one for its folder, so the parents are created here. Folders
    // that already exist are no error.
    fs::create_directories(isFolder ? path : path.parent_path(), error);
    if (error) return Fail(EUpdateResult::kNoRoom, "can not create directory", path);
    return isFolder ? EUpdateResult::kDone : CopyEntry(path, entry.uncompressed_size);
}

EUpdateResult CUnpacker::CopyEntry(const fs::path& path, uint64_t size) {
    if (unzOpenCurrentFile(m_zip.get()) != UNZ_OK) return Fail(EUpdateResult::kDamaged, "can not open file", path);
    COutputFile file(path);
    if (!file.IsOpen()) return Fail(EUpdateResult::kNoRoom, "can not open destination file", path);

    uint64_t copied = 0;
    int count = 0;
    while (!m_stop && (count = unzReadCurrentFile(m_zip.get(), m_chunk.data(), kChunkSize)) > 0 &&
           file.Write({m_chunk.data(), static_cast<size_t>(count)})) {
        copied += count;
    }
    // The loop ends by a stop, the end of the entry, a read error or a failed write, and the order
    // of these checks tells them apart. A failed write shows in Close, which also reports what
    // fails only when the buffer is flushed.
    if (m_stop) return EUpdateResult::kStopped;
    if (!file.Close()) return Fail(EUpdateResult::kNoRoom, "can not write", path);

    // The checksum is compared in the closing, and only for an entry that has come out whole.
    const int error = count < 0 ? count : copied != size ? UNZ_BADZIPFILE : unzCloseCurrentFile(m_zip.get());
    if (error == UNZ_OK) return EUpdateResult::kDone;
    SystemLog("can not read zip file %s, error code is %d", path.c_str(), error);
    return EUpdateResult::kDamaged;
}

}  // namespace

EUpdateResult InstallPackage(const fs::path& package, const std::string& version, const std::atomic<bool>& stop) {
    const fs::path staged = BeginStaging();
    // The unpacker is a temporary, so the zip file is closed again before the package is removed
    // below.
    const EUpdateResult result = staged.empty() ? EUpdateResult::kNoRoom : CUnpacker(package, staged, stop).UnpackAll();
    if (std::remove(package.c_str()) != 0) SystemLog("can not remove downloaded zip file %s", package.c_str());
    // Here the staging is not dropped, even if committing it fails, which is reported as kNoRoom.
    if (result == EUpdateResult::kDone) return CommitStaging(version) ? result : EUpdateResult::kNoRoom;
    DropStaging();
    return result;
}
