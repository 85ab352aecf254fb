#include <algorithm>

#include "client/systems/misc_client.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/user_head.h"
#include "common/data/head_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

enum WidgetTag { kHeroHeads = 5, kClose = 6, kSpecialHeads = 8, kSpecialTab = 9, kHeroTab = 10, kSample = 20 };
enum SampleTag { kLock = 22 };

struct SHead {
    uint32_t id;
    bool locked;
};

std::vector<SHead> HeroHeads(const CGameUser& user) {
    std::vector<SHead> heads;
    for (const CGameNpc* hero : user.GetHeroes().Heroes()) heads.push_back({hero->GetNpcId(), false});
    return heads;
}

std::vector<SHead> SpecialHeads(CGameUser& user) {
    std::vector<SHead> heads;
    if (!ResAllShowHead()) return heads;
    for (const SShowHead* row : *ResAllShowHead()) {
        const auto id = static_cast<uint32_t>(row->id);
        heads.push_back({id, !CheckChangeHead(&user, id, kSpecialHead)});
    }
    std::stable_partition(heads.begin(), heads.end(), [](const SHead& head) { return !head.locked; });
    return heads;
}

void ChooseHead(uint32_t id, EHeadKind kind) {
    CGameUser* user = GetUser();
    if (!user || !MiscSystem()) return;
    int unmet = -1;
    if (MiscSystem()->SenderChangeHead(id, kind, &unmet)) {
        user->profile.headId = id;  // at once; the server's answer has the last word
        if (Hud()) Hud()->updateHead();
        return;
    }
    const SShowHead* row = ResFindShowHead(id);
    if (!row || unmet < 0 || unmet >= static_cast<int>(row->errorTexts.size())) return;
    std::string reason = row->errorTexts[unmet];
    Expr_ReplaceStr(reason, SExprContent(user));
    user->SysMsg(reason, kSysMsgToast);
}

// The heads that a player can wear: those of his heroes on one tab, the special ones on the other.
class CGameChangeHead : public CGameBaseLayer {
public:
    bool init() override;
    void onExit() override;

private:
    void Fill(ScrollView& grid, const std::vector<SHead>& heads, EHeadKind kind);
    void ShowGrid(EHeadKind kind);

    CTabs m_tabs;
};

const RegisterWindow<CGameChangeHead> window(kFuncChangeHead);

bool CGameChangeHead::init() {
    CGameUser* user = GetUser();
    LoadPlist({"res/plist/user_info.plist"});
    if (!user || !LoadLayout("res/SelectHead_1.ExportJson")) return false;
    Fill(Get<ScrollView>(kHeroHeads), HeroHeads(*user), kHeroHead);
    Fill(Get<ScrollView>(kSpecialHeads), SpecialHeads(*user), kSpecialHead);

    SetReturn(&Get(kClose));
    m_tabs.Add(Get<ImageView>(kHeroTab), [this] { ShowGrid(kHeroHead); });
    m_tabs.Add(Get<ImageView>(kSpecialTab), [this] { ShowGrid(kSpecialHead); });
    return HasAllWidgets();
}

// By whatever way it goes: the player's card has hidden itself for it.
void CGameChangeHead::onExit() {
    CGameBaseLayer::onExit();
    if (CGameBaseLayer* card = FindWindow(kFuncUserInfo)) card->SetVisible(true);
}

void CGameChangeHead::Fill(ScrollView& grid, const std::vector<SHead>& heads, EHeadKind kind) {
    constexpr size_t kColumns = 5;
    constexpr float kStep = 120;
    constexpr Vec2 kFirst{65, -60};  // from the top left

    const size_t rows = (heads.size() + kColumns - 1) / kColumns;
    grid.SetContentSize({grid.Width(), rows * kStep});
    for (size_t i = 0; i < heads.size(); ++i) {
        const uint32_t id = heads[i].id;
        const Vec2 place{kFirst.x + i % kColumns * kStep, grid.ContentSize().height + kFirst.y - i / kColumns * kStep};
        ImageView& head = *grid.Add(Get<ImageView>(kSample).Clone<ImageView>(), At(place).Tag(kNoTag));
        head.SetVisible(true);
        head.SetFrame(UserHeadFrame(id));
        CWidgets(&head).Show(kLock, heads[i].locked);
        MakeButton(head, [id, kind] { ChooseHead(id, kind); });
    }
}

void CGameChangeHead::ShowGrid(EHeadKind kind) {
    Show(kHeroHeads, kind == kHeroHead);
    Show(kSpecialHeads, kind == kSpecialHead);
}

}  // namespace
