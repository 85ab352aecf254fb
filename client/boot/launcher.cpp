/*
 * Runs the loading screen as a chain of delayed steps and web answers, followed by a poll in every
 * frame. The version answer leads either to the dialogs for a new app, where the chain ends, or to
 * the start of the gate list and the request for the notice. Once that request has been answered,
 * with or without a text, m_ticking lets update drive the library, the channel login and the gate
 * list. A changed token of the server list then starts the client. Whatever ends the library also
 * takes m_gateList and m_ticking back, so later steps test them.
 */
#include "client/boot/launcher.h"

#include "client/boot/app_start.h"
#include "client/boot/logo_scene.h"
#include "client/core/client_config.h"
#include "client/core/fonts.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/core/server_areas.h"
#include "client/core/web_request.h"
#include "client/data/file_names.h"
#include "client/stages/start/gate_list.h"
#include "client/stages/start/notice.h"
#include "client/ui/framework/tip_box.h"
#include "client/update/restart.h"
#include "client/update/version_files.h"
#include "common/data/script_config.h"
#include "engine/host/app.h"
#include "engine/host/host.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "engine/services/system_log.h"
#include "qo_lib/base.h"

using namespace engine;
using qo_lib::QoIni;

namespace {

constexpr float kFirstStepSeconds = 0.5f;
constexpr float kRetrySeconds = 2;
// One round of requests: CheckNewVersion runs with 3, 2 and 1 tries left, and with 0 it shows the
// message instead of asking.
constexpr int kVersionTries = 3;
constexpr char kChannelWithSubChannels[] = "000550";  // also the section of their addresses

// An empty entry counts as a missing one, so a channel cannot replace the default with nothing.
// The result is empty when the default is missing too.
std::string ForChannelOrDefault(const QoIni& answer, const char* section) {
    const std::string& own = answer[section][PluginsMgr()->GetChannelId().c_str()].value;
    return own.empty() ? answer[section]["default"].value : own;
}

// A cut connection may leave nothing of it, and a public network's gate answers every request with its own page. Either
// would read as an answer without a version, and so as one of a new app.
bool IsVersionAnswer(const std::string& text) {
    // The last three bytes are the UTF-8 byte order mark, skipped like blanks. In "\r\n<html>" the
    // first real character is '<', so the text is turned down; "[versionName]" passes, and a blank
    // text gives npos.
    const size_t first = text.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
    return first != text.npos && text[first] != '<';
}

// There is no default here, unlike in ForChannelOrDefault: a channel without an entry gets an
// empty address, which DoDownload answers with an apology. The sub-channel counts for a single
// channel and falls back to that channel's entry in "url".
std::string NewAppAddress(const QoIni& answer) {
    const std::string channel = PluginsMgr()->GetChannelId();
    const std::string& own = answer[kChannelWithSubChannels][PluginsMgr()->GetSubChannelId().c_str()].value;
    return channel == kChannelWithSubChannels && !own.empty() ? own : answer["url"][channel.c_str()].value;
}

}  // namespace

void LoadLastingSheets() {
    // The sheets depend on the chosen font, so ReadFiles and the restart code call LoadFonts
    // first. The font may be unknown, which gives null here and an empty name that the loop skips.
    const SFontInfo* font = GetFontInfo(GetFontID());
    for (const std::string& sheet : {std::string(kCommonSheet), std::string("res/plist/picture_8.plist"),
                                     GetFontPath() + "picture_openfunc_editname.plist", font ? font->plist : ""}) {
        if (!sheet.empty()) LoadSheet(sheet);
    }
}

Ref<Scene> HelloWorld::createScene() {
    ViewAutoScale();
    Ref<Scene> scene = create<Scene>();
    if (!scene->Add(create<HelloWorld>(), 0, kTag)) {
        ShowSystemMessage("The game's files are damaged. Please install it again.", "Tolvarne");
        Quit();
    }
    // The caller gets a scene even after a failure; it then has no launcher in it, and the app is
    // already quitting.
    return scene;
}

HelloWorld::HelloWorld() = default;
HelloWorld::~HelloWorld() = default;

bool HelloWorld::init() {
    if (!ReadFiles()) return false;
    // Taken before any list is requested. The update method waits for a token that differs from
    // this one, so a list left by an earlier client does not start the next one.
    m_formerList = ServerAreas().token;

    Put<Sprite>(At(Middle()), "picture_01.png").StretchTo(GetSize());
    m_loadingSign = &Put<Sprite>(At(Middle()).Scale(2), LoadPicture("res/loading.png"));
    m_loadingSign->Run(act::Forever(act::RotateBy(1, 360)));
    m_version =
        &Put<Label>(At(0, 0).Anchor(kRight), GetVersionText(Tip("version")), TextStyle(24, {251, 216, 96}).Outlined());
    m_version->SetPosition({Width() - 12, m_version->Height()});

    AskToLeaveOnBack(*this, m_config);
    StartUpdates();
    return true;
}

// Runs in init and once more when the update folder has changed, because the fonts, sheets and
// settings may then come from other files.
bool HelloWorld::ReadFiles() {
    LoadFonts();
    LoadLastingSheets();
    if (!LoadCfgUser(m_config)) {
        SystemLog("load client_user.ini FAILED");
        return false;
    }
    TrustCertificatesOf(m_config);
    return true;
}

void HelloWorld::onEnter() {
    ForgetTexture(kLogoPicture);
    m_hasLibrary = InitLibraryAlone([this] {
        m_gateList.reset();
        // StartClient leads to InitApp, which ends this library and calls this first. If
        // m_hasLibrary stayed true, onExit would call ExitApp and end the client that has just
        // started.
        m_hasLibrary = m_ticking = false;
        StopActions();
    });
    After(kFirstStepSeconds, [this] { getServerList(); });
}

void HelloWorld::onExit() {
    if (m_hasLibrary) ExitApp();
}

std::string HelloWorld::AddressOf(const std::string& page) const {
    std::string server = m_config["updata"]["Curl"].value;
    CheckFullPath(server);
    return server + "orvik/android/" + page;
}

// Without a text there is nothing to confirm.
void HelloWorld::Tell(const char* tipKey, std::function<void()> onOk) {
    if (Tip(tipKey).empty()) return onOk();
    AddOutGame(this, Tip(tipKey).c_str())->onOk = std::move(onOk);
}

void HelloWorld::getServerList() {
    CheckNewVersion(kVersionTries);
}

void HelloWorld::CheckNewVersion(int triesLeft) {
    if (triesLeft == 0) {
        // The delay also matters when the settings lack this text: Tell then calls the function at
        // once, and the next round would follow without a pause.
        return Tell("msgtimeout", [this] { After(kRetrySeconds, [this] { getServerList(); }); });
    }
    const std::string address = AddressOf("proversion");
    SystemLog("check url %s", address.c_str());
    FetchText(*this, address, [this, triesLeft](const std::optional<std::string>& text) {
        if (text && IsVersionAnswer(*text)) return TakeVersionAnswer(*text);
        SystemLog("HelloWorld::CheckNewVersion cannot connect curl");
        CheckNewVersion(triesLeft - 1);
    });
}

void HelloWorld::TakeVersionAnswer(const std::string& text) {
    g_strIni = "+" + text;
    // LoadFile is given the answer itself behind a plus sign here, not the name of a file.
    QoIni answer;
    answer.LoadFile(g_strIni.c_str());

    const std::string version = ForChannelOrDefault(answer, "versionName");
    SystemLog("channel;%s", PluginsMgr()->GetChannelId().c_str());
    SystemLog("old = %s  new = %s", CGsCfg::defaultversion.c_str(), version.c_str());
    // Versions are compared as text for equality, not by order: an older number on the server
    // leads to the download dialog just as a newer one does.
    if (version != CGsCfg::defaultversion) return DoDownload(answer);

    // Must come before the lines below, which take the login setting and the list server's address
    // from m_config.
    if (MatchUpdateFolderToApp() && ReadFiles()) m_version->SetText(GetVersionText(Tip("version")));
    CheckCfgUser(m_config);
    PluginsMgr()->SetPluginsLogin(m_config["AnySDK"]["OpenLogin"]);
    const SServerAddress listServer = ReadListServer(m_config);
    m_gateList = std::make_unique<CGetGateList>(listServer.host, listServer.port);
    m_gateList->Start();

    const std::string notice = ForChannelOrDefault(answer, "notice");
    getNotice(notice.empty() ? "notice" : notice);
}

// Nothing follows this in the launcher: m_gateList stays null and m_ticking false, so update does
// no more than carry out a requested exit.
void HelloWorld::DoDownload(const QoIni& answer) const {
    const std::string address = NewAppAddress(answer);
    const bool isPage = answer["openweb"][PluginsMgr()->GetChannelId().c_str()];
    // The answers may come after the launcher's end.
    const auto apologise = [title = Tip("downloadgame"), text = Tip("downloaderror"), no = Tip("cancel"),
                            yes = Tip("resolve")] {
        // Either button leaves the game, since the answer is ignored.
        ShowSysDialog(title, text, no, yes, [](int) { PluginsMgr()->ExitGame(); });
    };
    ShowSysDialog(Tip("downloadgame"), Tip("downloadmsg"), Tip("downloadcancel"), Tip("downloadok"), [=](int button) {
        if (button != kDialogPositive) return PluginsMgr()->ExitGame();
        if (address.empty()) return apologise();
        isPage ? DoOpenUrl(address) : DoVerDownload(address);
    });
}

void HelloWorld::getNotice(const std::string& file) {
    FetchText(*this, AddressOf(file), [this](const std::optional<std::string>& text) {
        if (text && !text->empty()) CGameNotice::setNotice(*text);
        // The library may have ended while the request was under way, and the gate list with it;
        // update must not poll a null pointer.
        m_ticking = m_gateList != nullptr;
    });
}

void HelloWorld::update(float) {
    CPluginsMgr& plugins = *PluginsMgr();
    // CheckExitGame stands first so that a requested exit is carried out even before the notice
    // has come or while a message holds m_ticking back.
    if (plugins.CheckExitGame() || !m_ticking) return;
    if (plugins.IsPluginsLogin() && !plugins.IsLogind()) return TickChannelLogin();

    qo_lib::QoBase::Instance().Tick();
    plugins.Tick();
    if (!plugins.IsLogind()) return;  // logged out just now
    plugins.SetLoginState(kLoginConfirmed);

    m_gateList->Poll();
    TickPatience();
    // Last in the frame, because InitApp resets m_gateList. It also leaves m_ticking false, so a
    // failed start is not repeated in the next frame.
    if (ServerAreas().token != m_formerList) StartClient();
}

void HelloWorld::TickChannelLogin() {
    CPluginsMgr& plugins = *PluginsMgr();
    const auto isChecking = [&] {
        return plugins.GetLoginState() == kLoginCheckDue || plugins.GetLoginState() == kLoginChecking;
    };
    // Compared with the state after Tick, this tells a failed check from a failed SDK login. If
    // the server refuses during this Tick, the message appears; if the SDK itself reported the
    // failure, the login simply starts again.
    const bool wasChecking = isChecking();
    qo_lib::QoBase::Instance().Tick();
    plugins.Tick();
    if (isChecking()) return TickPatience();
    m_patience.Stop();  // the player may take their time with the SDK

    const ELoginState state = plugins.GetLoginState();
    if (wasChecking && (state == kLoginFailed || state == kLoginGivenUp)) {
        // Otherwise everything would begin again, forever and without a message.
        m_ticking = false;
        RemoveChild(kAboveAllWindows);
        // After the message the state is unchanged. A refused login then reaches the branch below
        // and logs in anew, while a given-up one makes the manager's next Tick request a restart.
        Tell(state == kLoginFailed ? "loginrefused" : "msgtimeout", [this] { m_ticking = m_gateList != nullptr; });
    } else if (state == kLoginFailed || state == kLoginSdkReady) {
        SystemLog("start login");
        // Set before Login, so that the next frame does not log in again and an answer arriving
        // during the call is not overwritten.
        plugins.SetLoginState(kLoginIdle);
        plugins.Login();
    }
}

// The attempts go on behind the box.
void HelloWorld::TickPatience() {
    // A deadline that is neither ahead nor over has not been started, so the first call just
    // starts it. Each time it runs out, a box appears and a new period begins.
    if (m_patience.IsAhead()) return;
    if (m_patience.IsOver()) {
        Tell("msgtimeout", [this] {
            if (m_gateList) m_gateList->Start();
        });
    }
    m_patience.Start(GetOutTime());
}

void HelloWorld::StartClient() {
    m_loadingSign->SetVisible(false);
    // A failed start has still ended this launcher's library, so the message leads to a new
    // launcher scene instead of resuming this one.
    if (InitAppFromNewestFiles()) return;
    RemoveChild(kAboveAllWindows);
    // The log says why. A channel's own settings may be older than this text.
    Tell(Tip("damaged").empty() ? "msgtimeout" : "damaged", [] { ShowScene(createScene()); });
}

void AskToLeaveOnBack(Node& owner, const QoIni& userConfig) {
    owner.ListenToKeys([&userConfig](Key key, bool pressed) {
        // Acts when the key is let go, so holding it down does not ask again and again.
        if (pressed || (key != Key::kBack && key != Key::kBackspace)) return;
        const qo_lib::QoSection& tips = userConfig["tip"];
        ShowSysDialog(tips["MSG_UI_EXIT"].value, tips["MSG_UI_EXIT_APP"].value, tips["MSG_UI_EXIT_NO"].value,
                      tips["MSG_UI_EXIT_YES"].value, [](int answer) {
                          if (answer == kDialogPositive) PluginsMgr()->ExitGame();
                      });
    });
}
