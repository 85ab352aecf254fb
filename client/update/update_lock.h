#pragma once

// Held by the process that changes the update folder. A second game with the same data must leave the folder alone
// meanwhile, or it would delete what the first is unpacking.
//
// The lock is on the writable folder itself, because the update folder may be deleted. The system ends it with the
// process. Each object is one party, also within one process.
class CUpdateLock {
public:
    CUpdateLock();
    ~CUpdateLock();
    CUpdateLock(const CUpdateLock&) = delete;
    CUpdateLock& operator=(const CUpdateLock&) = delete;

    bool Take();  // never waits; false while another party has it

private:
    const int m_folder;
};
