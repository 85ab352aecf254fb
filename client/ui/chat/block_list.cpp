// The players whose messages the player doesn't want to read.

#include "client/core/reactions.h"
#include "client/systems/block_list_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kList = 9, kClose = 10, kNobody = 12 };
enum RowTag { kHead = 57, kLevel = 59, kName = 61, kId = 62, kRemove = 63 };

constexpr float kNameWidth = 150;

// Shows a copy of the user's blocked players, so the index of a row stays valid until Reload takes
// a new copy and refills the list. The button of a row calls Unblock and changes nothing here; the
// row goes when CEV_BLOCK_LIST leads to a Reload.
class CGameChatBlackBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void Reload();

private:
    void FillRow(CWidgets& row, int index) const;

    CGridList* m_list = nullptr;
    std::vector<SUserValues::BlockedPlayer> m_blocked;
};

const RegisterWindow<CGameChatBlackBackUI> window(kFuncChatBlockList);

const RegisterReactions reactions("block_list", [](CReactions& on) {
    on.Event(CEV_BLOCK_LIST, [] {
        if (auto* list = FindWindow<CGameChatBlackBackUI>(kFuncChatBlockList)) list->Reload();
    });
});

bool CGameChatBlackBackUI::init() {
    const Ref<Widget> row = LoadGameLayout("res/chat_black_info.ExportJson");
    if (!GetUser() || !row || !LoadLayout("res/chat_black.ExportJson")) return false;
    // Has to come before Reload, which uses m_list without a check.
    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    SetReturn(&Get(kClose));
    Reload();
    return HasAllWidgets();
}

void CGameChatBlackBackUI::Reload() {
    if (!GetUser()) return;
    m_blocked = GetUser()->chat.blocked;
    Show(kNobody, m_blocked.empty());
    m_list->Refill(m_blocked.size());
}

void CGameChatBlackBackUI::FillRow(CWidgets& row, int index) const {
    const SUserValues::BlockedPlayer& player = m_blocked[index];
    // A head without a frame in the loaded sheets gets head1000.png.
    row.Get<ImageView>(kHead).SetFrame(FindFrame(player.head) ? player.head : "head1000.png");
    row.SetText(kLevel, LevelText(player.level));
    row.SetText(kName, player.name);
    // Only after the name is set, as the fit depends on the text's width.
    FitWidth(row.Get(kName), kNameWidth);
    row.SetText(kId, FormatText("ID:%llu", player.id));
    // Holds a copy of the id, because the reference to the player ends when Reload replaces
    // m_blocked.
    row.OnTap(kRemove, [id = player.id] {
        if (BlockList()) BlockList()->Unblock(id);
    });
}

}  // namespace
