/*
 * Works through the version entries on a thread of its own, holding the folder lock from before
 * the first entry until the thread ends. An entry with an address is downloaded and hashed block
 * by block, then given to InstallPackage; one without merely records its version. Progress and the
 * final result go out through m_state under the mutex, and the wish to stop comes in through
 * m_stop.
 */
#include "client/update/update_job.h"

#include <openssl/evp.h>
#include <strings.h>

#include <chrono>
#include <memory>

#include "client/update/output_file.h"
#include "client/update/staging.h"
#include "client/update/update_lock.h"
#include "client/update/version_files.h"
#include "engine/services/system_log.h"
#include "platform/java/java_thread.h"
#include "qo_lib/http.h"

using engine::SystemLog;

namespace {

constexpr long kLongestSilenceSeconds = 5;
// Both waiting loops look at m_stop at this interval, so it largely decides how soon a cancelled
// job reacts while it waits.
constexpr int kStopCheckMs = 10;

class CSha256 {
public:
    CSha256() { EVP_DigestInit_ex(m_context.get(), EVP_sha256(), nullptr); }

    void Add(std::string_view bytes) { EVP_DigestUpdate(m_context.get(), bytes.data(), bytes.size()); }
    // Call this once, after the last Add: finishing the digest ends the context's use. Each byte
    // gives two digits, so 175 becomes "af" (10 and 15), and upper case in the list matches too.
    bool EndsAs(const std::string& hex) {
        constexpr char kDigits[] = "0123456789abcdef";
        unsigned char digest[32];
        if (!EVP_DigestFinal_ex(m_context.get(), digest, nullptr)) return false;
        std::string digits;
        for (const unsigned char byte : digest) digits += {kDigits[byte / 16], kDigits[byte % 16]};
        return strcasecmp(digits.c_str(), hex.c_str()) == 0;
    }

private:
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> m_context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

}  // namespace

CUpdateJob::CUpdateJob(std::vector<SVersionUrl> entries)
    : m_entries(std::move(entries)), m_thread(&CUpdateJob::Run, this) {
}

CUpdateJob::~CUpdateJob() {
    // The flag must be set before the join, or this would wait for all remaining downloads.
    // Without the join, destroying a running std::thread would end the process.
    m_stop = true;
    m_thread.join();
}

CUpdateJob::State CUpdateJob::GetState() const {
    const std::lock_guard lock(m_mutex);
    return m_state;
}

void CUpdateJob::Report(const State& state) {
    const std::lock_guard lock(m_mutex);
    m_state = state;
}

void CUpdateJob::Run() {
    const platform::JavaThread known("Resource update");
    bool hasWaited = false;
    CUpdateLock lock;
    while (!m_stop && !lock.Take()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(kStopCheckMs));
        hasWaited = true;
    }
    // The other game has installed the same, so usually nothing is left to do here.
    if (hasWaited) m_entries = EntriesToInstall(std::move(m_entries), GetLocalSubVersion());

    EUpdateResult result = EUpdateResult::kDone;
    for (size_t i = 0; i < m_entries.size() && result == EUpdateResult::kDone; ++i) {
        Report({i + 1, 0, 0, {}});
        result = m_stop ? EUpdateResult::kStopped : Install(m_entries[i]);
    }
    if (result != EUpdateResult::kDone) SystemLog("_download error");
    // The result is added to the last progress, so the display keeps its numbers. It is reported
    // after all installing is done, but the lock is released a moment later, when this method
    // returns; destroying the job waits for that too.
    State last = GetState();
    last.result = result;
    Report(last);
}

EUpdateResult CUpdateJob::Install(const SVersionUrl& entry) {
    // The newest version means "complete", so an earlier entry of the same name must not record it.
    const bool tooEarly = entry.version == m_entries.back().version && &entry != &m_entries.back();
    const std::string version = tooEarly ? GetLocalSubVersion() : entry.version;
    if (entry.url.empty()) return SetLocalSubVersion(version) ? EUpdateResult::kDone : EUpdateResult::kNoRoom;

    const std::filesystem::path package = PackagePath(entry.version);
    if (const EUpdateResult result = Download(entry, package); result != EUpdateResult::kDone) {
        SystemLog("error when download package");
        std::remove(package.c_str());
        return result;
    }
    SystemLog("succeed downloading package %s", package.c_str());
    return InstallPackage(package, version, m_stop);
}

EUpdateResult CUpdateJob::Download(const SVersionUrl& entry, const std::filesystem::path& package) {
    COutputFile file(package);
    if (!file.IsOpen()) {
        SystemLog("can not create file %s", package.c_str());
        return EUpdateResult::kNoRoom;
    }
    CSha256 digest;
    // This starts from what Run has reported, so the entry's number stays while the callback
    // changes the sizes.
    State state = GetState();
    qo_lib::QoHttpTransfer transfer(entry.url, qo_lib::QoHttpTransfer::kGet);
    transfer.StreamTo(kLongestSilenceSeconds, [&](std::string_view bytes) {
        digest.Add(bytes);
        state.downloaded += bytes.size();
        state.total = transfer.GetAnnouncedSize();
        Report(state);
        return !m_stop && file.Write(bytes);
    });
    std::optional<int> code;
    while (!m_stop && !(code = transfer.Poll())) transfer.Wait(kStopCheckMs);

    // A stop is checked first because the loop may then end without a code, and an empty code also
    // differs from 0: it would be reported as kNoDownload.
    if (m_stop) return EUpdateResult::kStopped;
    if (!file.Close()) return EUpdateResult::kNoRoom;
    if (code != 0) {
        SystemLog("%s: %s", entry.url.c_str(), transfer.GetFailure().c_str());
        return EUpdateResult::kNoDownload;
    }
    // An entry without a digest skips the comparison. The digest covers the bytes as they arrived,
    // so the file isn't read again.
    if (entry.sha256.empty() || digest.EndsAs(entry.sha256)) return EUpdateResult::kDone;
    SystemLog("%s does not match its digest", package.c_str());
    return EUpdateResult::kDamaged;
}
