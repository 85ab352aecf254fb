#include "client/update/update_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/services/files.h"

CUpdateLock::CUpdateLock() : m_folder(open(engine::WritableFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
}

CUpdateLock::~CUpdateLock() {
    if (m_folder >= 0) close(m_folder);
}

// Storage that knows no locks must not keep a game from its updates.
bool CUpdateLock::Take() {
    return flock(m_folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
