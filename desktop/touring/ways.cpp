// The steps that every tour needs: into the city, out of the game, and to a window.

#include "client/core/game_client.h"
#include "client/core/server_areas.h"
#include "client/data/area_table.h"
#include "client/scene/hub/main_city.h"
#include "client/stages/game/game_stage.h"
#include "client/stages/start/area_cell.h"
#include "client/stages/start/notice.h"
#include "client/ui/hud/activity_list.h"
#include "client/ui/hud/hud_icons.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/ui_layer.h"
#include "common/model/user/user.h"
#include "desktop/touring/rig.h"
#include "desktop/touring/tour.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

constexpr char kPassword[] = "sesame42";

// Also false when there is no game yet or another stage is on, so it can be asked at any time.
bool IsReconnecting() {
    const auto* stage = App() ? ObjectCast<CGameStageGame>(App()->GetCurStage()) : nullptr;
    return stage && stage->IsReconnecting();
}

std::string GroupOf(const std::string& server) {
    if (!ServerAreas().groups) throw TourFailure("the list of servers has not come");
    for (const SAreaInfo& area : ServerAreas().list) {
        for (const AreaInfo* group : ServerAreas().groups->Rows()) {
            // Both ends of the range belong to the group: with servers 1 to 20, a server with id
            // 14 or 20 is found there. The name alone can't tell the group.
            const bool holds = area.serverId >= group->firstServer && area.serverId <= group->lastServer;
            if (area.name == server && holds) return group->name;
        }
    }
    throw TourFailure("no server is named " + server);
}

}  // namespace

void Tour::Start() {
    m_rig->StartGame();
}

void Tour::Quit() {
    m_rig->QuitGame();
}

void Tour::BeginInCity(const std::string& server) {
    BeginWithRole(server);
    ExpectCity();
    CloseLoginShop();
}

void Tour::BeginWithRole(const std::string& server) {
    Start();
    Tap(Screen().Kind<CGameNotice>().Text("Announ_Label_24"));
    if (!LogsInByChannel()) {
        // The count gives each call an account of its own, "traveller1" and then "traveller2", so
        // a second player starts fresh.
        const std::string account = "traveller" + std::to_string(++m_accountCount);
        Servers().AddAccount(account, kPassword);
        Type(Screen().Kind<engine::EditBox>().Nth(0), account);
        Type(Screen().Kind<engine::EditBox>().Nth(1), kPassword);
    }
    PassTitle();
    ChooseServer(server);
    Tap("ENTER_GAME");
    Tap("UI_CREATE_NAME_OK");
}

void Tour::ComeBack() {
    ComeBackToLoginShop();
    CloseLoginShop();
}

// Types no account and chooses no server. It relies on the client remembering both from an earlier
// BeginInCity or BeginWithRole.
void Tour::ComeBackToLoginShop() {
    Start();
    Tap(Screen().Kind<CGameNotice>().Text("Announ_Label_24"));
    PassTitle();
    Tap("ENTER_GAME");
    ExpectCity();
}

void Tour::PassTitle() {
    if (!LogsInByChannel()) Tap("UI_LOGIN_LOGIN");
    // With a login by channel nothing is tapped, and this only waits until the button is gone.
    ExpectNo("UI_LOGIN_LOGIN");
}

void Tour::ChooseServer(const std::string& server) {
    Tap("UI_SELECT_AREA");
    // The group has to be opened before the server's cell can be tapped. Nth(0) settles it when
    // several texts show the group's name.
    Tap(Screen().Text(GroupOf(server)).Nth(0));
    Tap(Screen().Kind<CGameAreaCell>().With(server));
    Expect("the server is chosen", [&] { return GetCurServerName() == server; });
}

void Tour::ExpectCity() {
    Expect(Screen().Kind<CGameMainCity>());
    ExpectSameOnServers();
}

void Tour::CloseLoginShop() {
    constexpr Span kTimeToOpen = 500ms;
    // The offer opens by itself, a little after the city. Looking at once could miss it, and it
    // would then cover the next target.
    Wait(kTimeToOpen);
    const Target shop = Window(kFuncLoginShop);
    if (!shop.Find()) return;
    Tap(shop.Picture("button_23.png"));
    ExpectNo(shop);
}

void Tour::DropConnection() {
    Servers().Drop(User().name);
    // Waiting for the loss matters: an ExpectReconnect that follows at once would otherwise be
    // content with the old connection.
    Expect("the client misses its connection", IsReconnecting);
}

void Tour::RestartServers() {
    m_rig->StartServers();
}

void Tour::ExpectReconnect() {
    // Both ends have to agree. The servers are asked only once the client has stopped
    // reconnecting.
    Expect("the client is connected again", [this] { return !IsReconnecting() && UserOnServers().connected; });
}

void Tour::TapBuilding(EFUNC_TYPE id) {
    // Finds nothing while there is no city, so Tap waits for the city as well as for the building.
    Tap({"building " + std::to_string(id), [id] { return MainCity() ? MainCity()->FindBuilding(id) : nullptr; }});
}

void Tour::TapMenu(EFUNC_TYPE id) {
    const Target icons = Screen().Kind<CHudIcons>();
    const Target menu = Screen().Kind<CGamePullDown>();
    const Target activities = Screen().Kind<CGameUIActivityList>();
    Expect(icons);
    // A button on the HUD itself is the shortest way. Only without one is a list opened, and the
    // pull-down menu goes before the activities.
    if (icons.Tag(id).Find()) return Tap(icons.Tag(id));

    const bool isInMenu = Hud()->PullDown().GetPull(id);
    const Target& list = isInMenu ? menu : activities;
    Wait(300ms);  // it may be closing
    if (!list.Find()) Tap(Screen().Picture(isInMenu ? "button_11.png" : CGameUIActivityList::kFrame));
    Tap(list.Tag(id));
}

}  // namespace desktop
