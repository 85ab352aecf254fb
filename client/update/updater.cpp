/*
 * Leads an update through a chain of callbacks: fetch the version list, pick the entries to
 * install, add up their sizes, ask the player if they are large, and run a CUpdateJob that
 * update() polls in each frame. Success ends in a restart, and a failed job in a message that
 * leads back to fetching the list. Each stage clears the children of the one before, and m_entries
 * carries the choice from the list to the job.
 */
#include "client/update/updater.h"

#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/web_request.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/tip_box.h"
#include "client/update/restart.h"
#include "client/update/update_job.h"
#include "client/update/update_views.h"
#include "client/update/version_files.h"
#include "common/data/language.h"
#include "engine/services/main_thread.h"

namespace {

constexpr uint64_t kLargestUnaskedSize = 5 * 1024 * 1024;
constexpr int kQuestionTag = 101;

std::string UserSetting(const char* section, const char* key) {
    return App() ? App()->Config().user[section][key].value : "";
}

std::string ServerRoot() {
    std::string base = UserSetting("updata", "Curl");
    CheckFullPath(base);
    return base + "orvik/android/";
}

std::string TimeoutText() {
    const std::string text = UserSetting("tip", "msgtimeout");
    return text.empty() ? LanStringFind("MSG_SERVER_CONNECT_TIMEOUT") : text;
}

void LeaveGame() {
    PluginsMgr()->ExitGame();
}

}  // namespace

CGameUpdataRes::CGameUpdataRes() {
    SwallowTouches().began = [this](engine::Touch&) { return IsShown(); };
}

// It is defined here because the header only declares CUpdateJob, and deleting it needs the full
// type.
CGameUpdataRes::~CGameUpdataRes() = default;

void CGameUpdataRes::onEnter() {
    Layer::onEnter();
    if (m_updating) CheckSubVersion();
}

void CGameUpdataRes::onExit() {
    Layer::onExit();
    // Polling stops first, since update() uses m_job unchecked. The reset then waits for the
    // thread to end.
    StopUpdates();
    m_job.reset();
}

void CGameUpdataRes::CheckSubVersion() {
    RemoveChildren();
    AddLoadingAction(this);
    const std::string root = ServerRoot();
    FetchText(*this, root + "resversion", [this, root](const std::optional<std::string>& text) {
        // A failed request and an unreadable list both arrive as no value, and so lead to the same
        // message.
        OnVersionList(text ? ReadVersionList(*text, root) : std::nullopt);
    });
}

void CGameUpdataRes::OnVersionList(std::optional<std::vector<SVersionUrl>> list) {
    if (!list) return Tell(TimeoutText(), LeaveGame);
    m_entries = EntriesToInstall(std::move(*list), GetLocalSubVersion());
    if (m_entries.empty()) {
        // Files may have changed even without a finished job here: an earlier attempt may have
        // installed some entries before it failed, or another game with the same data may have
        // updated the folder since this client noted its version.
        if (m_hasDownloaded || !IsClientOfLocalSubVersion()) return Restart();
        ForgetUpdateRestarts();
        m_updating = false;
        RemoveChildren();
        SetVisible(false);
        // The callback comes last, when this object's state is settled, because the owner goes on
        // with the login in it.
        if (onUpToDate) onUpToDate();
    } else if (AreUpdatesInVain()) {
        // After a switch of the font the login continues by itself, so nothing else would stop the restarts here.
        Tell(LanStringFind("UI_UPDATE_IN_VAIN"), [this] {
            ForgetUpdateRestarts();
            CheckSubVersion();
        });
    } else {
        AddUpSizes(0, 0);
    }
}

// Each answer starts the request for the next entry. With sizes of 3 MB and 4 MB the sum passes
// the limit of 5 MB after the second, so the question appears without asking for the rest. A size
// that the server doesn't tell counts as 0.
void CGameUpdataRes::AddUpSizes(size_t next, uint64_t sum) {
    if (sum > kLargestUnaskedSize) return discoverVersion();
    while (next < m_entries.size() && m_entries[next].url.empty()) ++next;
    if (next == m_entries.size()) return DownloadUpdateFiles();
    FetchSize(*this, m_entries[next].url,
              [this, next, sum](std::optional<uint64_t> size) { AddUpSizes(next + 1, sum + size.value_or(0)); });
}

void CGameUpdataRes::discoverVersion() {
    RemoveChildren();
    Add(engine::create<CUpdateQuestion>([this] { DownloadUpdateFiles(); }, LeaveGame), 0, kQuestionTag);
}

void CGameUpdataRes::DownloadUpdateFiles() {
    RemoveChildren();
    if (onDownload) onDownload();
    // The callback may have taken this node out of the scene. A job started now would have missed
    // the onExit that ends it.
    if (!IsRunning()) return;
    if (!CheckAndCreateUpdatePath()) return OnFailure(EUpdateResult::kNoRoom);
    m_progress = Add(engine::create<CUpdateProgress>(m_entries.size()));
    m_hasDownloaded = true;
    // The job gets its own copy, which its thread may shorten while this list stays as it is.
    m_job = std::make_unique<CUpdateJob>(m_entries);
    StartUpdates();
}

void CGameUpdataRes::update(float) {
    const CUpdateJob::State state = m_job->GetState();
    m_progress->Show(state.number, state.downloaded, state.total);
    if (!state.result) return;
    StopUpdates();
    // This waits until the thread has released the folder lock, so the restarted client finds it
    // free from this job. The state is a copy and outlives the job.
    m_job.reset();
    state.result == EUpdateResult::kDone ? Restart() : OnFailure(*state.result);
}

void CGameUpdataRes::OnFailure(EUpdateResult result) {
    const char* key = result == EUpdateResult::kNoRoom ? "UI_UPDATE_NO_ROOM" : "UI_UPDATE_DAMAGED";
    Tell(result == EUpdateResult::kNoDownload ? TimeoutText() : LanStringFind(key), [this] { CheckSubVersion(); });
}

// Between two frames, when no code of the client runs. A logout may have ended the client by then.
void CGameUpdataRes::Restart() {
    // The reference keeps this node alive until the call, even if it is removed from the scene in
    // between.
    engine::PostToMainThread([updater = engine::Ref<Node>(this)] {
        if (updater->IsRunning() && App()) RestartAfterUpdate();
    });
}

void CGameUpdataRes::Tell(const std::string& text, std::function<void()> onOk) {
    // This also removes the progress display, so no job may be polled any more: update() would use
    // m_progress after its end.
    RemoveChildren();
    AddOutGame(this, text.c_str())->onOk = std::move(onOk);
}
