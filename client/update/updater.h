#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "client/ui/framework/ui_constants.h"
#include "client/update/version_list.h"
#include "engine/pictures/sheets.h"
#include "engine/tree/layer.h"

class CUpdateJob;
class CUpdateProgress;
enum class EUpdateResult;

// Updates the game's resources. It begins when it enters a scene, never blocks a frame, and takes every
// touch while it is visible. It ends in one of three ways. When there is nothing to install, it hides itself and calls
// onUpToDate. When it has installed something, it restarts the client, which creates a new start scene. Or the player
// leaves the game. It shows questions and failures itself. Removing it at any time stops its work.
//
// The answer always arrives in a later frame, so the owner continues with the login in the callback:
//
//     if (!m_updater) {
//         m_updater = Add(engine::create<CGameUpdataRes>(), kAboveThePanels);
//         m_updater->onDownload = [this] { m_panel->LeaveLogin(); };
//         m_updater->onUpToDate = [this] { Enter(); };
//     }
//     if (m_updater->IsUpdating()) return;
class CGameUpdataRes : public engine::Layer {
public:
    CGameUpdataRes();
    ~CGameUpdataRes() override;

    bool IsUpdating() const { return m_updating; }  // true until it is certain that there is nothing to install

    std::function<void()> onUpToDate;  // at most once; IsUpdating is false by then
    std::function<void()> onDownload;  // the progress display appears

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;

private:
    void CheckSubVersion();
    void OnVersionList(std::optional<std::vector<SVersionUrl>> list);
    void AddUpSizes(size_t next, uint64_t sum);
    void discoverVersion();
    void DownloadUpdateFiles();
    void OnFailure(EUpdateResult result);
    void Restart();
    void Tell(const std::string& text, std::function<void()> onOk);

    const engine::SheetHold m_sheet{kCommonSheet};
    std::vector<SVersionUrl> m_entries;  // to be installed
    std::unique_ptr<CUpdateJob> m_job;
    CUpdateProgress* m_progress = nullptr;  // while there is a job
    bool m_updating = true;
    bool m_hasDownloaded = false;  // so the files may differ from those that the client has read
};
