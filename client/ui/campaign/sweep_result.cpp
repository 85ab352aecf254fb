// The results of sweeps. The rows appear one after the other, and the button to leave appears with the last one.

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/kit/wearers.h"
#include "common/protocol/battle.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

enum WidgetTag { kList = 2, kClose = 9 };
enum RowTag { kGround = 1, kNumber = 2, kExp = 4, kGold = 5, kFirstLine = 6, kSecondLine = 7 };
enum EndTag { kExtras = 4 };

constexpr size_t kMostRows = 10;
constexpr size_t kLineLength = 4;

// Equal items share an icon.
void Merge(std::vector<SDropPile>& piles) {
    std::vector<SDropPile> merged;
    for (const SDropPile& pile : piles) {
        // Piles with an id of 0 or below hold no item and are dropped.
        if (pile.itemId <= 0) continue;
        const auto same = std::find_if(merged.begin(), merged.end(),
                                       [&pile](const SDropPile& other) { return other.itemId == pile.itemId; });
        if (same == merged.end()) {
            merged.push_back(pile);
        } else {
            // The sum is an int and stops at 255 before it goes back into the byte: 200 and 100
            // give 255, where a plain cast would give 44.
            same->count = static_cast<uint8_t>(std::min(same->count + pile.count, UINT8_MAX));
        }
    }
    piles = std::move(merged);
}

// The layout is loaded with the first results, and later sweeps fill the same window again.
// OverloadedData builds all rows beforehand, because the list needs their total height, and the
// timer then moves them into the list one at a time.
class CGameRaids : public CGameBaseLayer {
public:
    bool init() override;
    void OverloadedData(const SSweep& sweep);

private:
    bool LoadWidgets();
    void UpdataAcitonTick(float seconds);
    Ref<Widget> MakeRow(size_t index) const;
    Ref<Widget> MakeEnd() const;
    static void PutIcons(Node& line, const std::vector<SDropPile>& piles, size_t first);

    ScrollView* m_list = nullptr;
    SSweep m_sweep;
    std::vector<Ref<Widget>> m_rows;  // the rows that are still to come, the last one first
    float m_top = 0;                  // below the rows that are there
};

const RegisterWindow<CGameRaids> window(kFuncRaids);

const RegisterReactions reactions("campaign sweeps", [](CReactions& on) {
    on.Event(CEV_BATTLE_SWEPT, [](const SSweep* sweep) {
        // A window that is already open is filled anew, not opened a second time.
        auto* raids = FindWindow<CGameRaids>(kFuncRaids);
        if (!raids) raids = OpenWindow<CGameRaids>(kFuncRaids);
        if (raids) raids->OverloadedData(*sweep);
    });
});

bool CGameRaids::init() {
    LoadPlist({"res/plist/new_selectbattle.plist"});
    CloseUnlessFilled();
    return true;
}

bool CGameRaids::LoadWidgets() {
    // A set m_list means that the layout is there, so a second sweep doesn't load it again.
    if (m_list) return true;
    if (!LoadLayout("res/BattleRaids.ExportJson")) return false;
    m_list = &Get<ScrollView>(kList);
    SetReturn(&Get(kClose));
    return HasAllWidgets();
}

void CGameRaids::OverloadedData(const SSweep& sweep) {
    constexpr float kRowsApart = 0.1f;
    if (!LoadWidgets()) return CloseUI();
    m_sweep = sweep;
    // Rows past the tenth are cut off here and get no widget.
    m_sweep.rows.resize(std::min(m_sweep.rows.size(), kMostRows));
    for (SSweep::SRow& row : m_sweep.rows) Merge(row.items);
    m_rows.clear();
    // Filled backwards, because the tick takes from the back: with 3 sweeps it holds the end, then
    // rows 2, 1 and 0. The loop compares before it counts down, so the unsigned index stops at 0
    // and an empty sweep leaves just the end.
    m_rows.push_back(MakeEnd());
    for (size_t i = m_sweep.rows.size(); i-- > 0;) m_rows.push_back(MakeRow(i));
    float height = 0;
    // A row whose layout couldn't be loaded is null. It adds no height here, and the tick skips
    // it.
    for (const Ref<Widget>& row : m_rows) height += row ? row->Height() : 0;

    m_list->RemoveChildren();
    m_list->SetContentSize({m_list->Width(), height});
    m_list->JumpToTop();
    m_top = m_list->ContentSize().height;
    Show(kClose, false);
    Every(kRowsApart, &CGameRaids::UpdataAcitonTick);
}

void CGameRaids::UpdataAcitonTick(float seconds) {
    // The button comes one tick after the last row: with 3 sweeps, ticks 1 to 4 take the three
    // rows and the end, and tick 5 shows the button and stops the timer.
    if (m_rows.empty()) {
        Show(kClose, true);
        return StopTimer(&CGameRaids::UpdataAcitonTick);
    }
    // A Ref of its own keeps the row alive after the pop.
    const Ref<Widget> row = m_rows.back();
    m_rows.pop_back();
    if (!row) return;
    // Heights count from the bottom, so the rows go down from the top of the content, and m_top
    // becomes the new row's lower edge.
    m_top -= row->Height();
    m_list->Add(row, At(0, m_top).Anchor(kBottomLeft));
    row->CascadeOpacity(true);
    row->SetOpacity(0);
    row->Run(act::FadeIn(seconds * 2));
    // Scrolls only when the row reaches below the visible part. With an offset of -600 the view
    // begins at 600, so a row whose lower edge is at 550 makes the list scroll to -550.
    if (m_top < -m_list->Offset().y) m_list->ScrollTo({0, -m_top}, seconds);
}

Ref<Widget> CGameRaids::MakeRow(size_t index) const {
    const SSweep::SRow& sweep = m_sweep.rows[index];
    const Ref<Widget> row = LoadGameLayout("res/Raids_1.ExportJson");
    if (!row) return nullptr;
    CWidgets widgets(row.Get());
    widgets.Format(kNumber, static_cast<int>(index) + 1);
    widgets.Format(kExp, sweep.userExp);
    widgets.Format(kGold, sweep.gold);
    PutIcons(widgets.Get(kFirstLine), sweep.items, 0);
    // The second line takes the fifth to the eighth item. Further ones get no icon.
    PutIcons(widgets.Get(kSecondLine), sweep.items, kLineLength);
    if (sweep.items.empty()) {
        Node& line = widgets.Get(kFirstLine);
        line.Put<CGameUiText>(At(line.Middle()), LanStringFind("UI_RADIO_NOR"),
                              TextStyle(26, {226, 203, 162}).Outlined());
    }
    // From five items on, both lines are in use and the row keeps its full height.
    if (sweep.items.size() > kLineLength) return row;

    // Without a second line the rest moves down to the row's new bottom.
    const float less = widgets.Get(kSecondLine).Height();
    widgets.Show(kSecondLine, false);
    for (const Ref<Node>& child : row->Children()) child->SetPosition(child->Position() - Vec2{0, less});
    auto& ground = widgets.Get(kGround);
    // The ground moved down with the other children, so it has to lose the same height at its top,
    // or it would reach into the row above.
    ground.SetSize({ground.Width(), ground.Height() - less});
    row->SetSize({row->Width(), row->Height() - less});
    return row;
}

Ref<Widget> CGameRaids::MakeEnd() const {
    const Ref<Widget> end = LoadGameLayout("res/Raids_end.ExportJson");
    // The extras have a single line, so the first four are shown. Unlike the items of a row they
    // aren't merged.
    if (end && !m_sweep.extras.empty()) PutIcons(CWidgets(end.Get()).Get(kExtras), m_sweep.extras, 0);
    return end;
}

// With a mark for what a hero of the player's is waiting for.
void CGameRaids::PutIcons(Node& line, const std::vector<SDropPile>& piles, size_t first) {
    for (size_t i = first; i < piles.size() && i < first + kLineLength; ++i) {
        const float x = line.Width() * (1 + 2 * static_cast<float>(i - first)) / (2 * kLineLength);
        Node* icon =
            line.Add(CreateRewardIcon({piles[i].itemId, piles[i].count}), At(x, line.Height() / 2).Scale(0.84f));
        if (icon) MarkForWearers(*icon, piles[i].itemId);
    }
}

}  // namespace
