/*
 * Leads the player from the title picture to the login. Choosing a server goes from UpDataAreaList
 * through OnAreasAnswered to the area layer and back to the panel; entering goes from EnterGame
 * through the update check to Connect, and OnLoginFailed returns to the panel. The panel, the area
 * layer and the connection all work on ServerAreas().chosen, while the account to log in with is
 * held by the stage.
 */
#include "client/stages/start/start_scene.h"

#include <utility>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/server_areas.h"
#include "client/stages/start/account_dialogs.h"
#include "client/stages/start/area_layer.h"
#include "client/stages/start/login_panel.h"
#include "client/stages/start/notice.h"
#include "client/stages/start/saved_login.h"
#include "client/stages/start/title_picture.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/tip_layer.h"
#include "client/update/updater.h"

using namespace engine;

namespace {

// From back to front. Each is the child's tag too.
enum Depth { kLoadingWord = 1, kAreas, kNotice, kAccountDialog = 999, kUpdater, kRefusal = 1111 };

void ShowServerClosed(Node& scene) {
    CGameTipBox& box = *scene.Add(CGameTipBox::CreateTipBox(false), kRefusal);
    box.closesOnOutsideTouch = false;
    box.OpenTip(LanStringFind("SEVER_CLOSE"));
}

// Starts the channel's login only from a failed or a ready state; in any other state the tap does
// nothing.
void LogInToChannel() {
    const ELoginState state = PluginsMgr()->GetLoginState();
    if (state == kLoginFailed || state == kLoginSdkReady) PluginsMgr()->Login();
}

}  // namespace

bool CGameStartScene::init() {
    CGameStageStart* stage = CGameStageStart::Current();
    if (!stage || !CGameBaseScene::init()) return false;
    App()->Preloads().LoadCommonPlist();
    LoadPlist({kLoginSheet}, false);
    Put<CTitlePicture>(At(Middle())).StretchTo(GetSize());

    const SSavedLogin saved = ReadLocalLoginData();
    m_lastLogin = {saved.account, saved.password};
    if (!saved.account.empty()) stage->savedLogin = m_lastLogin;
    // Only the id is known from the last run. Name, host and port stay blank until
    // SetCurrentSelectInfo finds an entry in the list, and Tick waits for that host.
    ServerAreas().chosen = {};
    ServerAreas().chosen.serverId = saved.serverId;

    const auto selectServer = [this] {
        m_panel->LeaveLogin();
        UpDataAreaList({});
    };
    m_panel = Add(create<CGameLogin>(selectServer, [this] { EnterGame(); }));
    OpenLoginLayer();
    App()->Sound().PlayBackMusic(App()->Config().startMusic, true);

    // Without a notice no window comes about, and the account dialog opens at once; otherwise it
    // waits until the notice is closed.
    if (CGameNotice* notice = Add(create<CGameNotice>(), kNotice, kNotice)) {
        notice->setCallBack([this] { dengluAndzhece(); });
    } else {
        dengluAndzhece();
    }
    return true;
}

// Callbacks can still arrive when the stage has moved on to another scene; the callers then get
// null and do nothing.
CGameStageStart* CGameStartScene::Stage() const {
    CGameStageStart* stage = CGameStageStart::Current();
    return stage && stage->GetScene() == this ? stage : nullptr;
}

void CGameStartScene::Tick(float seconds) {
    CGameBaseScene::Tick(seconds);
    // Tried again on each tick until the resources are up to date and a host is known. The updater
    // is asked only when an automatic login is wanted, since asking creates it.
    if (!GetAutoLogin() || !Stage() || OpenUpdataLayer() || ServerAreas().chosen.host.empty()) return;
    // Cleared before connecting, so a failed attempt is not repeated on the next tick.
    setAutoLogin(false);
    setChangeOver(true);
    Connect();
}

void CGameStartScene::OpenLoginLayer() {
    SetCurrentSelectInfo(GetServerId());
    m_panel->initData();
}

void CGameStartScene::SetCurrentSelectInfo(int serverId) {
    // With an empty list the present choice stays as it is.
    if (const SAreaInfo* server = ServerAreas().FindOrFirst(serverId)) ServerAreas().chosen = *server;
}

void CGameStartScene::UpDataAreaList(std::optional<uint16_t> group) {
    if (!Stage()) return;
    Stage()->RequestAreas(group);
    m_awaitsAreas = true;
    AddLoadingAction(this);
}

void CGameStartScene::OnAreasAnswered(bool arrived) {
    // A list nobody here waits for only refreshes the panel, and only while that is visible, so it
    // cannot bring the panel back over a running login. The exchange also clears the flag, so one
    // request opens the area layer once.
    if (!std::exchange(m_awaitsAreas, false)) {
        if (m_panel->IsVisible()) OpenLoginLayer();
        return;
    }
    CloseLoadingAction(this);
    arrived ? OpenAreaLayer() : LeaverAreaLayer();
}

void CGameStartScene::OpenAreaLayer() {
    // Created when first needed and afterwards only hidden, which keeps the selected group.
    if (!m_areas) m_areas = Add(create<CGameAreaLayer>(), kAreas);
    if (!m_areas) return OpenLoginLayer();
    m_areas->onBack = [this] { LeaverAreaLayer(); };
    m_areas->onGroupChosen = [this](uint16_t index) { UpDataAreaList(index); };
    m_areas->onServerChosen = [this](int serverId) {
        SetCurrentSelectInfo(serverId);
        LeaverAreaLayer();
    };
    m_areas->OpenArea();
}

void CGameStartScene::LeaverAreaLayer() {
    if (m_areas) m_areas->LeaveArea();
    OpenLoginLayer();
}

// The first call creates the updater; later ones only ask it.
bool CGameStartScene::OpenUpdataLayer() {
    if (!m_updater) {
        m_updater = Add(create<CGameUpdataRes>(), kUpdater);
        m_updater->onDownload = [this] { m_panel->LeaveLogin(); };
    }
    return m_updater->IsUpdating();
}

void CGameStartScene::dengluAndzhece() {
    // An account dialog is needed only where the game has accounts of its own, and a second one
    // must not cover what is being typed in the first.
    if (!PluginsMgr()->IsSelfAccountLogin() || Child(kAccountDialog)) return;
    if (DengluAndZhuce* dialog = Add(create<DengluAndZhuce>(), kAccountDialog, kAccountDialog)) {
        dialog->setZhanghao(m_lastLogin.account);
        dialog->setMima(m_lastLogin.secret);
    }
}

void CGameStartScene::SetUserInfo(const SCredentials& login) {
    RemoveChild(kAccountDialog);
    SetSerialName(login);
}

void CGameStartScene::SetSerialName(const SCredentials& login) {
    // An incomplete login must not overwrite the one that is remembered.
    if (login.account.empty() || login.secret.empty()) return;
    m_lastLogin = login;
    WriteDefaultLocalData();
}

void CGameStartScene::WriteDefaultLocalData() const {
    WriteLocalLoginData({GetServerId(), m_lastLogin.account, m_lastLogin.secret});
}

bool CGameStartScene::ShowError(uint8_t result) {
    const char* key = LoginResultKey(result);
    // Raised to 1111, above the account dialog at 999, which may still be open.
    if (key) Confirm(this, LanStringFind(key))->SetZ(kRefusal);
    return key != nullptr;
}

void CGameStartScene::EnterGame() {
    if (ServerAreas().chosen.state <= SAreaInfo::kClosed) return ShowServerClosed(*this);
    // Saved before update and connection, so the choice of server is kept even when one of them
    // fails.
    WriteDefaultLocalData();
    if (!OpenUpdataLayer()) return Connect();
    // While the updater is busy, the connection is left to its callback.
    m_updater->onUpToDate = [this] { Connect(); };
}

void CGameStartScene::Connect() {
    CGameStageStart* stage = Stage();
    if (!stage) return;
    const SAreaInfo& server = ServerAreas().chosen;
    // These are the stage's credentials, not m_lastLogin, which the scene keeps for saving and for
    // filling in the dialog.
    const auto& [account, password] = stage->savedLogin;
    const bool begun = PluginsMgr()->IsSelfAccountLogin()
                           ? stage->DoConnect(server.host, server.port, server.serverId, account, password)
                           : stage->DoConnectFast(server.host, server.port, server.serverId);
    if (!begun) {
        Confirm(this, LanStringFind("MSG_CHANNEL_LOGIN_UNFINISHED"), LogInToChannel);
    } else if (stage->IsLoggingIn()) {  // it can fail on the spot
        m_panel->LeaveLogin();
        addLoadingWord();
    }
}

void CGameStartScene::addLoadingWord() {
    // Connect can run more than once, and the words must not pile up.
    RemoveChild(kLoadingWord);
    Put<Label>(At(Middle().x, Height() / 4).Z(kLoadingWord).Tag(kLoadingWord), LanStringFind("UI_SETNAME_LOADING_RES"),
               TextStyle(30).Outlined());
}

void CGameStartScene::OnLoginFailed(bool accountRefused) {
    RemoveChild(kLoadingWord);
    OpenLoginLayer();
    // While the notice is still open the dialog is left out here; closing the notice opens it.
    if (accountRefused && !Child(kNotice)) dengluAndzhece();
}
