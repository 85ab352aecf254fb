/*
 * Builds the foot of the title screen once and then only shows, hides and refreshes it. Both
 * buttons hang under m_menu, so one switch enables or disables them together; the version label
 * hangs on the layer itself. The server cell has no link to the chosen entry, so initData must be
 * called after each change of it.
 */
#include "client/stages/start/login_panel.h"

#include "client/core/game_client.h"
#include "client/core/server_areas.h"
#include "client/stages/start/area_cell.h"
#include "client/ui/framework/widgets.h"
#include "client/update/version_files.h"
#include "engine/widgets/button.h"

using namespace engine;

CGameLogin::CGameLogin(std::function<void()> onSelectServer, std::function<void()> onEnterGame)
    : m_menu(Put<Widget>(At(0, 0))) {
    auto& select = m_menu.Put<Button>(At(Middle().x, Height() / 4), "ui_32.png").Slice({400, 60});
    select.Put<Label>(At(394, 30).Anchor(kRight), LanStringFind("UI_SELECT_AREA"),
                      TextStyle(15, {252, 212, 162}).Outlined());
    m_server = &select.Put<CGameAreaCell>(At(10, 30).Anchor(kLeft), Size{330, 60}, CGameAreaCell::kAlone);
    MakeButton(select, std::move(onSelectServer), {0.97f});

    auto& enter = m_menu.Put<Button>(At(Middle().x, 60), "button_0001.png");
    enter.SetTitle(LanStringFind("ENTER_GAME"), TextStyle(24, {231, 160, 56}).Outlined());
    MakeButton(enter, std::move(onEnterGame));

    const std::string caption = App() ? App()->Config().user["tip"]["version"].value : "";
    auto& version = Put<Label>(At(0, 0).Anchor(kRight), GetVersionText(caption), TextStyle(24, {251, 216, 96}));
    // Placed only now because its own height is needed: it sits one text height above the bottom
    // edge.
    version.SetPosition({Width() - 10, version.Height()});
}

void CGameLogin::initData() {
    // When the chosen id is not in the list, the cell keeps what it showed before.
    m_server->RefreshAreaInfo(ServerAreas().Find(GetServerId()));
    SetVisible(true);
    setEnabledMenu(true);
}

void CGameLogin::LeaveLogin() {
    SetVisible(false);
    setEnabledMenu(false);
}

void CGameLogin::setEnabledMenu(bool enabled) {
    m_menu.SetEnabled(enabled);
}
