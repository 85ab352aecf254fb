/*
 * Fills the two panels from the user's current mark and turns taps on them into requests.
 * ReloadUpLevel and ReloadWash redraw a panel and store the place in m_place, which the tap
 * handlers read later, so a panel has to be loaded before it is tapped. A paying tap checks the
 * rules again, then gives Spend the price, a function that works it out anew and one that sends
 * the request. The mark itself is not changed here; a result appears when the window reloads the
 * panel.
 */
#include "client/ui/modes/mark/mark_panels.h"

#include <algorithm>

#include "client/systems/mark_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "common/expr/interface_state.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum PanelTag { kFirstLine = 71, kFirstValue = 74, kSend = 87, kSendCaption = 88 };
enum LevelUpTag { kLevelNow = 78, kLevelNext = 80, kUpGold = 83, kUpItems = 85, kUpOwned = 86, kNeed = 189 };
enum WashTag {
    kGoldOption = 120, kGoldTick = 121, kGold = 124, kGoldItems = 126,
    kDiamondOption = 134, kDiamondTick = 135, kDiamonds = 138, kDiamondItems = 140,
    kWashOwned = 141, kKeep = 190, kDrop = 191,
};
// clang-format on

constexpr Color kMissing{255, 90, 90};
constexpr float kLineWidth = 168;

// Owning exactly the cost is enough: a cost of 500 turns red at 499 owned, but not at 500.
void ShowCost(CWidgets& panel, int tag, int64_t cost, int64_t owned) {
    panel.SetText(tag, FormatText("x%'d", cost));
    panel.Get(tag).SetColor(owned >= cost ? kWhite : kMissing);
}

void SetActive(Widget& button, bool active) {
    button.SetBright(active);
    button.SetEnabled(active);
}

std::string AttributeText(const MarkUserInfo::Entry& entry, int value) {
    return FormatText(LanStringFind(FormatText("UI_MARK_ATTR_%d", int{entry.attributeCode}).c_str()), value);
}

int StonesOf(const CGameUser& user) {
    return user.GetBags().GetItemCount(CGsMarkMgr::Setting("item_id"));
}

// Null stands for no user, no record of the place, or a mark not yet engraved. After a result that
// isn't null, callers that passed GetUser() dereference it without asking again.
const MarkUserInfo* Engraved(const CGameUser* user, int place) {
    const MarkUserInfo* mark = user ? CGsMarkMgr::FindMark(*user, place) : nullptr;
    return mark && mark->IsOpen() ? mark : nullptr;
}

// The price follows the level the mark has now, so going from 7 to 8 costs what GetMarkUpCost(7)
// gives. Empty once the mark is gone or at the top.
std::optional<int64_t> LevelUpPrice(const CGameUser& user, int place) {
    const MarkUserInfo* mark = Engraved(&user, place);
    if (!mark || mark->level >= CGsMarkMgr::Setting("max_level")) return std::nullopt;
    return CGsMarkMgr::GetMarkUpCost(mark->level).gold;
}

// Empty while a wash result waits for a decision, so that a second wash can't be priced on top of
// it. The items it takes are not included.
std::optional<int64_t> WashPrice(const CGameUser& user, int place, EMarkWash mode) {
    const MarkUserInfo* mark = Engraved(&user, place);
    if (!mark || mark->washPending || mark->IsFullyWashed()) return std::nullopt;
    const SMarkPrice price = CGsMarkMgr::GetMarkWashCost(mark->level);
    return mode == kWashForGold ? price.gold : price.diamonds;
}

}  // namespace

// The panels show in red what is missing, so the other codes say nothing.
void ShowMarkError(int error) {
    if (error != kMarkNotOpen) return;
    ShowToast(FormatText(LanStringFind("WORLDBOSS_NOT_LEVEL"), CGsMarkMgr::Setting("enter_level")));
}

CMarkPanels::CMarkPanels(CGameBaseLayer& window)
    : m_window(window),
      m_levelUp(window.Add(LoadGameLayout("res/mark_uplevel.ExportJson"))),
      m_wash(window.Add(LoadGameLayout("res/mark_wash.ExportJson"))),
      m_mode(kWashForGold) {
    // Without this return the lines below would use the root of a layout that failed to load. The
    // window must ask AreLoaded() before LevelUp() or Wash(), which dereference the roots.
    if (!m_levelUp.Root() || !m_wash.Root()) return;
    for (Node* panel : {m_levelUp.Root(), m_wash.Root()}) panel->SetVisible(false);
    m_levelUp.OnTap(kSend, [this] { TouchEvent_Button_UpLevel(); });
    m_wash.OnTap(kSend, [this] { TouchEvent_Button_Wash(); });
    m_wash.OnTap(kKeep, [this] { Settle(kKeepWash); });
    m_wash.OnTap(kDrop, [this] { Settle(kDropWash); });
    m_wash.OnTap(kGoldOption, [this] { ChooseMode(kWashForGold); });
    m_wash.OnTap(kDiamondOption, [this] { ChooseMode(kWashForDiamonds); });
}

void CMarkPanels::ReloadUpLevel(int place) {
    // 1 stands for this panel and 2 for the wash panel; the window sets 0 when it closes them.
    g_MarkPanelNum = 1;
    m_place = place;
    const MarkUserInfo* mark = Engraved(GetUser(), place);
    if (!mark) return;
    // The next level's values are worked out on a copy, so the user's own mark keeps its level.
    MarkUserInfo next = *mark;
    ++next.level;
    CGsMarkMgr::GetMarkAttrAttr(next);
    for (int i = 0; i < 3; ++i) {
        m_levelUp.SetText(kFirstLine + i, AttributeText(mark->entries[i], mark->entries[i].levelValue));
        FitWidth(m_levelUp.Get(kFirstLine + i), kLineWidth);
        m_levelUp.SetText(kFirstValue + i, FormatText("+%d", next.entries[i].levelValue));
    }
    m_levelUp.SetText(kLevelNow, FormatText(LanStringFind("UI_MARK_TIP_7"), int{mark->level}));
    m_levelUp.SetText(kLevelNext, std::to_string(next.level));

    const CGameUser& user = *GetUser();
    const SMarkPrice price = CGsMarkMgr::GetMarkUpCost(mark->level);
    m_levelUp.SetText(kUpOwned, FormatText(LanStringFind("UI_MARK_TIP_6"), StonesOf(user)));
    ShowCost(m_levelUp, kUpGold, price.gold, user.data.money);
    ShowCost(m_levelUp, kUpItems, price.items, StonesOf(user));

    const int needLevel = CGsMarkMgr::GetMarkUpNeedLevel(mark->level);
    const bool isAtTop = mark->level >= CGsMarkMgr::Setting("max_level");
    m_levelUp.Show(kNeed, !isAtTop && user.GetLevel() < needLevel);
    m_levelUp.SetText(kNeed, FormatText(LanStringFind("UI_MARK_TIP_16"), needLevel));
    m_levelUp.SetText(kSendCaption, LanStringFind(isAtTop ? "UI_MARK_TIP_21" : "UI_MARK_TIP_9"));
    SetActive(m_levelUp.Get(kSend), !isAtTop && CGsMarkMgr::CheckUpLevel(user, *mark) == kMarkOk);
}

void CMarkPanels::ReloadWash(int place) {
    g_MarkPanelNum = 2;
    m_place = place;
    const MarkUserInfo* mark = Engraved(GetUser(), place);
    if (!mark) return;
    const bool isPending = mark->washPending != 0;
    for (int i = 0; i < 3; ++i) {
        const MarkUserInfo::Entry& entry = mark->entries[i];
        m_wash.SetText(kFirstLine + i, AttributeText(entry, entry.washedValue));
        FitWidth(m_wash.Get(kFirstLine + i), kLineWidth);
        // With 30 washed on and a result of -50 this gives -30. With nothing washed on yet, a loss
        // becomes 0 and is shown as a green +0.
        const int change = std::max(entry.washResult, -entry.washedValue);  // no value can fall below 0
        const bool isLoss = change < 0;
        m_wash.SetText(kFirstValue + i, isPending ? FormatText(isLoss ? "%d" : "+%d", change) : "??");
        m_wash.Get(kFirstValue + i).SetColor(!isPending ? kWhite : isLoss ? kMissing : Color{0, 255, 0});
    }
    // The visibility of the send button still tells the state drawn last time, so this test has to
    // come before the Show calls below. It is true when the panel is about to swap send for keep
    // and drop, or back.
    if (m_wash.Get(kSend).IsVisible() == isPending) {  // one tap too many would settle the offer, or pay for another
        for (const int button : {int{kSend}, int{kKeep}, int{kDrop}}) PauseTaps(m_wash.Get(button));
    }
    m_wash.Show(kSend, !isPending);
    for (const int choice : {kKeep, kDrop}) m_wash.Show(choice, isPending);
    for (const int tick : {kGoldTick, kDiamondTick})
        m_wash.Get(tick).SetColor(isPending ? Color{100, 100, 100} : kWhite);

    const CGameUser& user = *GetUser();
    // The level must be above the setting: with 3, VIP 4 is the first to see the diamond option.
    const bool mayPayDiamonds = user.GetVipLevel() > CGsMarkMgr::Setting("wash_vip");
    // The tags from 134 to 140 are switched as one block that includes the diamond tick, so the
    // two tick lines have to follow the loop.
    for (int tag = kDiamondOption; tag <= kDiamondItems; ++tag) m_wash.Show(tag, mayPayDiamonds);
    m_wash.Show(kGoldTick, m_mode == kWashForGold);
    m_wash.Show(kDiamondTick, m_mode == kWashForDiamonds);

    const SMarkPrice price = CGsMarkMgr::GetMarkWashCost(mark->level);
    m_wash.SetText(kWashOwned, FormatText(LanStringFind("UI_MARK_TIP_6"), StonesOf(user)));
    ShowCost(m_wash, kGold, price.gold, user.data.money);
    ShowCost(m_wash, kDiamonds, price.diamonds, user.data.diamonds);
    for (const int tag : {kGoldItems, kDiamondItems}) ShowCost(m_wash, tag, price.items, StonesOf(user));
    const bool isFull = mark->IsFullyWashed();
    m_wash.SetText(kSendCaption, LanStringFind(isFull ? "UI_MARK_TIP_23" : "UI_MARK_TIP_10"));
    SetActive(m_wash.Get(kSend), !isFull && CGsMarkMgr::CheckWash(user, *mark, m_mode) == kMarkOk);
}

// The choice is kept in m_mode for both places. The redraw is needed because the send button
// depends on what CheckWash says of the chosen mode.
void CMarkPanels::ChooseMode(EMarkWash mode) {
    const MarkUserInfo* mark = Engraved(GetUser(), m_place);
    if (!mark || mark->washPending) return;
    m_mode = mode;
    ReloadWash(m_place);
}

void CMarkPanels::TouchEvent_Button_UpLevel() {
    const MarkUserInfo* mark = Engraved(GetUser(), m_place);
    if (!mark) return;
    if (const EMarkError error = CGsMarkMgr::CheckUpLevel(*GetUser(), *mark)) return ShowMarkError(error);
    const int64_t price = CGsMarkMgr::GetMarkUpCost(mark->level).gold;
    // Both functions hold a copy of the place instead of this, so opening the panel for the other
    // mark in the meantime can't redirect the purchase.
    const auto priceNow = [place = m_place](const CGameUser& user) { return LevelUpPrice(user, place); };
    const auto send = [place = m_place] { MarkSystem()->Send_MarkUpLevel(static_cast<EMarkPlace>(place)); };
    Spend(&m_window, {{ECoin::kGold, price}, priceNow, send});
}

void CMarkPanels::TouchEvent_Button_Wash() {
    const MarkUserInfo* mark = Engraved(GetUser(), m_place);
    if (!mark) return;
    if (const EMarkError error = CGsMarkMgr::CheckWash(*GetUser(), *mark, m_mode)) return ShowMarkError(error);
    const std::optional<int64_t> price = WashPrice(*GetUser(), m_place, m_mode);
    if (!price) return;
    const auto priceNow = [place = m_place, mode = m_mode](const CGameUser& user) {
        return WashPrice(user, place, mode);
    };
    const auto send = [place = m_place, mode = m_mode] {
        MarkSystem()->Send_MarkWash(static_cast<EMarkPlace>(place), mode);
    };
    // The coin, the price and the captured mode come from the same m_mode, so what is charged
    // matches the request.
    Spend(&m_window, {{m_mode == kWashForGold ? ECoin::kGold : ECoin::kDiamonds, *price}, priceNow, send});
}

void CMarkPanels::Settle(EWashChoice choice) const {
    if (MarkSystem()) MarkSystem()->Send_MarkWashDel(static_cast<EMarkPlace>(m_place), choice);
}
