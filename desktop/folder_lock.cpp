/*
 * Lets servers and games find each other through locks on one file. Byte 0 is held by the party
 * that serves, byte 65536 is shared by those who play, and a locked byte between them is a port
 * number. The file's content is separate from the locks and keeps the ports for later. Open has to
 * succeed before the other calls, and Join is the one that waits.
 */
#include "desktop/folder_lock.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

namespace desktop {

using localserver::Ports;

namespace {

// The bytes need not exist. Those between these two stand for the ports: the locked one is the update server's.
constexpr off_t kServing = 0;
// One past the highest port, 65535, so each port has a byte of its own.
constexpr off_t kPlaying = 0x10000;

struct flock LockOf(short type, off_t first, off_t count = 1) {
    // The empty braces also clear l_pid, which must be 0 for the F_OFD commands.
    struct flock lock {};
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    lock.l_start = first;
    lock.l_len = count;
    return lock;
}

bool TryLock(int file, off_t byte) {
    struct flock lock = LockOf(F_WRLCK, byte);
    // Such a lock belongs to the opened file and not to the process, so two objects in one process
    // exclude each other too.
    return fcntl(file, F_OFD_SETLK, &lock) == 0;
}

// The first lock of another party there; its type is F_UNLCK when there is none.
struct flock FindLock(int file, off_t first, off_t count) {
    struct flock lock = LockOf(F_WRLCK, first, count);
    // A failed query counts as no lock.
    if (fcntl(file, F_OFD_GETLK, &lock) != 0) lock.l_type = F_UNLCK;
    return lock;
}

}  // namespace

FolderLock::~FolderLock() {
    if (m_file >= 0) close(m_file);
}

bool FolderLock::Open(const std::string& folder) {
    std::error_code error;
    // Its error is not looked at, since opening the file then fails and gets reported.
    std::filesystem::create_directories(folder, error);
    m_path = folder + "/servers.lock";
    // O_CLOEXEC keeps the file from programs started later, which would otherwise hold the locks
    // beyond this process.
    m_file = open(m_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (m_file >= 0) return true;
    std::fprintf(stderr, "Nothing can be written into %s (%s); --data names another folder.\n", folder.c_str(),
                 std::strerror(errno));
    return false;
}

bool FolderLock::ClaimServing() {
    return TryLock(m_file, kServing);
}

bool FolderLock::TellPort(uint16_t update) {
    return TryLock(m_file, update);
}

bool FolderLock::ClaimUnplayed() {
    // A write lock, which conflicts with the read locks that games share in Join.
    return TryLock(m_file, kPlaying);
}

bool FolderLock::LeavePorts(const std::optional<Ports>& ports) {
    // Emptied first, so without ports FindLeftPorts reads too few bytes and gives none.
    if (ftruncate(m_file, 0) != 0) return false;
    return !ports || pwrite(m_file, &*ports, sizeof *ports, 0) == sizeof *ports;
}

std::optional<Ports> FolderLock::FindLeftPorts() const {
    Ports ports;
    if (pread(m_file, &ports, sizeof ports, 0) != sizeof ports) return std::nullopt;
    return ports;
}

bool FolderLock::Join() {
    struct flock lock = LockOf(F_RDLCK, kPlaying);
    int result = 0;
    do {
        // A signal can interrupt the wait, which then starts again.
        result = fcntl(m_file, F_OFD_SETLKW, &lock);
    } while (result != 0 && errno == EINTR);
    return result == 0;
}

bool FolderLock::IsServed() const {
    return FindLock(m_file, kServing, 1).l_type != F_UNLCK;
}

std::filesystem::file_time_type FolderLock::ServedSince() const {
    std::error_code unknown;  // gives the earliest time
    return std::filesystem::last_write_time(m_path, unknown);
}

uint16_t FolderLock::FindPort() const {
    // Covers bytes 1 to 65535. A lock that starts at byte 8080 means port 8080.
    const struct flock lock = FindLock(m_file, kServing + 1, kPlaying - 1);
    return lock.l_type == F_UNLCK ? 0 : static_cast<uint16_t>(lock.l_start);
}

}  // namespace desktop
