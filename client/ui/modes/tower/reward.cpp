/*
 * Builds two popups of the tower from exported layouts, both of which close at a touch. The second
 * turns the gains of a climb into rows: SetReward collects them in m_rows, then a grid list asks
 * FillRow for the rows by index. SetReward looks up widgets of the layout, so init must have
 * succeeded first.
 */
#include "client/ui/modes/tower/reward.h"

#include "client/core/game_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/reward_icon.h"
#include "common/systems/shop/currencies.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

enum WidgetTag { kOk = 36, kList = 37, kLight = 47, kRow = 48 };
enum RowTag { kIcon = 38, kName = 39, kAmount = 40 };

constexpr float kNameWidth = 250;
constexpr float kGap = 10;

}  // namespace

bool CGameBabelRewardUI::init() {
    return LoadLayout("res/babel_reward.ExportJson");
}

void CGameBabelRewardUI::addListener() {
    SwallowTouches().ended = [this](Touch&) { CloseUI(); };
}

bool CGameBabelGetRewardUI::init() {
    if (!LoadLayout("res/babel_get.ExportJson")) return false;
    Get(kLight).Run(act::Forever(act::RotateBy(45, 360)));
    OnTap(kOk, [this] { CloseSoon(); }, {1.1f});
    return HasAllWidgets();
}

void CGameBabelGetRewardUI::addListener() {
    SwallowTouches().ended = [this](Touch&) { CloseUI(); };
}

void CGameBabelGetRewardUI::SetReward(const STowerClimb& gain) {
    const SCurrency& coins = kCurrencies[kCostBabel];
    // Nothing clears m_rows, so a second call would append to the rows of the first; a popup takes
    // one gain.
    if (gain.gold > 0) m_rows.push_back({CurrencyPicture(kRewardGold), RewardName(kRewardGold), {}, gain.gold});
    if (gain.patches > 0) m_rows.push_back({coins.picture, LanStringFind(coins.nameKey), {}, gain.patches});
    for (const std::vector<SReward>* list : {&gain.potions, &gain.items}) {
        // The empty picture marks the row as an item, and FillRow then builds the icon from the
        // item's code.
        for (const SReward& item : *list) m_rows.push_back({"", RewardName(item.code), item, item.count});
    }
    CGridList::InPlaceOf(Get(kList), Get(kRow), [this](CWidgets& row, int index) {
        FillRow(row, index);
    })->Refill(m_rows.size());
    App()->Sound().PlayEffectMusic(kSoundTowerChest);
}

void CGameBabelGetRewardUI::FillRow(CWidgets& row, int index) const {
    const SRow& shown = m_rows[index];
    if (shown.picture.empty()) {
        // The count is 1 here because the row shows the real amount in a label of its own.
        row.Replace(kIcon, CreateRewardIcon({shown.item.code, 1}));
    } else {
        Node& place = row.Get(kIcon);
        place.Put<Sprite>(At(place.Middle()).Scale(1.5f), shown.picture);
    }
    row.SetText(kName, shown.name);
    FitWidth(row.Get(kName), kNameWidth);
    row.SetText(kAmount, FormatText("x%'d", shown.count));
    // Placed after FitWidth, which may move the name's right edge: an edge at 200 puts the amount
    // at 210.
    row.Get(kAmount).SetX(row.Get(kName).Box().Right() + kGap);
}
