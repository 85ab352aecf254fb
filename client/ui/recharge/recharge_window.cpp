/*
 * Lists the offers, shows how far the player is from the next VIP level, and switches between the
 * offers and the pages of the levels. OverLoaded reads all of it anew from the player and the
 * tables; it runs on entering, on opening and after the events registered at the end. The list
 * asks for its cells by index into m_tiers, so these two must change together. The pages are left
 * to CVipPages, which works on a panel of this window. VIP levels are stored one higher than they
 * are displayed, and the conversion is made where a text is set.
 */
#include <algorithm>
#include <optional>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/recharge/tiers.h"
#include "client/ui/recharge/vip_pages.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/shop/shop_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

enum WidgetTag {
    kTiers = 1,
    kSwitch = 2,
    kSwitchWord = 3,
    kLevel = 5,
    kProgress = 7,
    kProgressText = 15,
    kVipPages = 16,

    kNextInfo = 9,  // and on it, from left to right
    kNextStart = 10,
    kNextAmount = 11,
    kNextEnd = 12,
    kNextBadge = 13,
    kNextLevel = 14,

    kMemberInfo = 85,
};

constexpr int kMemberCodeVersion = 2;

// What can be bought with real money, and the benefits of the player's VIP level.
//
// It shows either the offers or the pages of the VIP levels. Nothing is bought here, because a store does that.
class CGameRechargeUI : public CGameBaseLayer {
public:
    bool init() override {
        LoadPlist({"res/plist/vip.plist"});
        addFontPlist({"vip_1.plist"});
        if (!LoadLayout("res/vip_1.ExportJson")) return false;
        Root()->SetY(Root()->Position().y - 34);  // the purse above it stays in view
        SetReturn("button_18.png");
        ReturnBreathingLight();

        m_sample = LoadGameLayout("res/vip_2.ExportJson");
        if (!m_sample) return false;
        // The index is that of the list, so m_tiers must hold at least as many offers as the list
        // was last told.
        const auto fill = [this](CWidgets& cell, int index) { FillTier(cell, *m_tiers[index]); };
        Widget& room = Get(kTiers);
        m_list = &room.Put<CGridList>(At(0, 0).Anchor(kBottomLeft), room.GetSize(), m_sample, fill);
        // It is optional because it puts its handlers on widgets of the layout, which exist only
        // from here on.
        m_vipPages.emplace(*this, Get(kVipPages));
        OnTap(kSwitch, [this] { ShowVipPages(!AreVipPagesShown()); });
        Show(kMemberInfo, GetCodeVersion() == kMemberCodeVersion);
        ShowVipPages(false);
        // The pages look up their widgets themselves, so they have to be asked separately.
        return HasAllWidgets() && m_vipPages->HasAllWidgets();
    }

    void onEnter() override {
        CGameBaseLayer::onEnter();
        OverLoaded();
    }
    void OpenUI() override { OverLoaded(); }

    void OverLoaded() {
        if (!GetUser()) return;
        m_tiers = ListTiers(*GetUser());
        // The new offers must be in place before the list is refilled, because the cells read
        // them.
        m_list->Refill(m_tiers.size());
        refreshVipInfo();
        // Hidden pages can wait, since ShowVipPages fills them when they appear. Refresh keeps the
        // page that the player is reading.
        if (AreVipPagesShown()) m_vipPages->Refresh();
    }

    void ShowVipPages(bool shown) {
        Show(kTiers, !shown);
        Show(kVipPages, shown);
        Get<ImageView>({kSwitch, kSwitchWord}).SetFrame(shown ? "font_137.png" : "font_131.png");
        // Each time the pages appear, they start at the player's own level. Both sides count in
        // stored levels, so nothing is subtracted.
        if (shown && GetUser()) m_vipPages->refreshVipIntro(GetUser()->GetVipLevel());
    }

private:
    bool AreVipPagesShown() { return Get(kVipPages).IsVisible(); }

    // Needs a player, which OverLoaded has checked.
    void refreshVipInfo() {
        const CGameUser& user = *GetUser();
        const int level = user.GetVipLevel();
        // The stored levels 0 and 1 are both displayed as 0.
        SetText(kLevel, std::to_string(std::max(level - 1, 0)));
        // There is no row above the highest level. Then the hint about the next one disappears and
        // the bar is full.
        const SVipInfo* next = ResFindVipInof(static_cast<uint8_t>(level + 1));
        Show(kNextInfo, next != nullptr);
        if (!next) {
            SetText(kProgressText, LanStringFind("UI_VIP_MAX_LEVEL"));
            return Get<LoadingBar>(kProgress).SetPercent(100);
        }
        // Widened before the addition, so that a large sum can't overflow. With 300 points of
        // 1000, the hint says 700, the text shows both numbers and the bar stands at 30 percent.
        const int64_t have = int64_t{user.vip.rechargeDiamonds} + user.vip.rewardPoints;
        const int64_t need = next->needRecharge;
        SetText({kNextInfo, kNextAmount}, FormatText("%'d", need - have));
        SetText({kNextInfo, kNextLevel}, std::to_string(next->level - 1));
        SetText(kProgressText, FormatText("%'d/%'d", have, need));
        // A level that needs nothing counts as reached, which also avoids a division by zero.
        Get<LoadingBar>(kProgress).SetPercent(need < 1 ? 100 : 100.f * static_cast<float>(have) / need);
        // This has to follow the texts, because their widths decide the positions.
        adjustNextInfoPos();
    }

    void adjustNextInfoPos() {
        constexpr float kGap = 8;
        float x = 0;
        for (const int tag : {kNextStart, kNextAmount, kNextEnd, kNextBadge, kNextLevel}) {
            Widget& part = Get({kNextInfo, tag});
            part.SetX(x);
            // An empty part takes no gap either. Widths of 40, 0 and 30 put the parts at 0, 48 and
            // 48, and the next one at 86.
            x += part.Box().width + (part.Box().width > 0 ? kGap : 0);
        }
    }

    Ref<Widget> m_sample;
    std::vector<const SRecharge*> m_tiers;  // the table's rows, which outlive the window
    CGridList* m_list = nullptr;
    std::optional<CVipPages> m_vipPages;
};

const RegisterWindow<CGameRechargeUI> g_window(kFuncRecharge);

// A player who needs diamonds sees the offers, even if the window was showing the VIP levels.
const RegisterEntrance g_entrance(kFuncRecharge, [](SEntrance& entrance) {
    entrance.open = [](EFUNC_TYPE id, EFUNC_TYPE back) {
        if (auto* window = OpenWindow<CGameRechargeUI>(id, back)) window->ShowVipPages(false);
    };
});

// Updates the window if it is open, and never opens it.
void Refresh() {
    if (auto* window = FindWindow<CGameRechargeUI>(kFuncRecharge)) window->OverLoaded();
}

const RegisterReactions reactions("recharge_window", [](CReactions& on) {
    on.Event(EVENT_RECHARGE, Refresh);
    on.Event(EV_UserRewardVip, Refresh);
    // The page of a level shows whether its pack has been bought.
    on.Event(EVENT_SHOP_VIP_PACKS, Refresh);
    on.Event(CEV_USER_UPDATED, Refresh);
});

}  // namespace
