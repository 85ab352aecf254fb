// What each place of the ladder is worth, and how it is won.

#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/modes/pve_orvik/popups.h"
#include "common/data/orvik_tables.h"
#include "common/data/resources.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kRewards = 261, kRules = 265 };
enum RowTag { kRanks = 263 };

// Where the first reward of a row stands, and how far apart the rewards are.
constexpr float kFirstReward = 190;
constexpr float kStep = 122;

// A single place reads as one number and a range as two: 1 to 1 gives 1, and 4 to 10 gives 4-10,
// set between the two halves of the translated text.
std::string RanksOf(const SOrvikRewardInfo& row) {
    const std::string first = std::to_string(row.firstRank);
    return LanStringFind("UI_WORLDBOSS_TOP_INFO1") +
           (row.firstRank == row.lastRank ? first : first + "-" + std::to_string(row.lastRank)) +
           LanStringFind("UI_WORLDBOSS_TOP_INFO2");
}

// Null for an item that the tables do not know: then the next reward takes its place.
Ref<Node> PictureOf(int itemId) {
    constexpr float kIconScale = 0.42f;
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(itemId));
    const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(item);
    if (icon) icon->SetScale(kIconScale);
    return icon;
}

// Draws the rewards from left to right: first the items, then gold, diamonds and arena points.
void FillRow(CWidgets& row, const SOrvikRewardInfo& reward) {
    row.SetText(kRanks, RanksOf(reward));
    Node& line = *row.Root();
    float x = kFirstReward;
    const auto put = [&line, &x](const Ref<Node>& picture, int count) {
        // Leaves before x moves on, so a missing reward makes no hole. Three rewards stand at 190,
        // 312 and 434; if the second is left out, the third moves to 312.
        if (!picture || count <= 0) return;
        constexpr float kTextGap = 24;
        // Passes on the scale the picture already has, 0.42 for items and 0.8 for coins.
        line.Add(picture, At(x, line.Height() / 2).Scale(picture->Scale().x));
        line.Put<CGameUiText>(At(x + kTextGap, line.Height() / 2).Anchor(kLeft), FormatText("x%'d", count),
                              TextStyle(18, {255, 243, 210}));
        x += kStep;
    };
    const auto coin = [](const char* frame) {
        const Ref<Sprite> picture = create<Sprite>(frame);
        picture->SetScale(0.8f);
        return picture;
    };
    // The counts are read by the index of the items, so both lists of a table row must match in
    // length.
    for (size_t i = 0; i < reward.itemIds.size(); ++i) put(PictureOf(reward.itemIds[i]), reward.itemCounts[i]);
    put(coin("decorate_03.png"), reward.money);
    put(coin("decorate_04.png"), reward.diamonds);
    put(coin("decorate_258.png"), reward.orvikPoints);
}

// Everything is filled in init, because the tables and settings shown here don't depend on the
// player's progress.
class CGamePveOrvikDescUI : public CGameBaseLayer {
public:
    bool init() override {
        const Ref<Widget> row = LoadGameLayout("res/pveorvik_reward.ExportJson");
        if (!GetUser() || !row || !LoadLayout("res/pveorvik_desc.ExportJson")) return false;
        StandBelowBars();
        SetReturn(&Get(kClose));
        // The row index goes straight into the reward table, and the Refill below takes its size
        // from the same table, so the index stays in range.
        const auto fill = [](CWidgets& cell, int index) { FillRow(cell, *ResGetAllPveOrvikReward()[index]); };
        CGridList::InPlaceOf(Get(kRewards), *row, fill)->Refill(ResGetAllPveOrvikReward().size());

        auto& rules = Get<ScrollView>(kRules);
        const Ref<CGameRichLabel> text = create<CGameRichLabel>();
        const int fights = GetSpecialSetting("pveorvik", "day_number");
        const int rest = GetSpecialSetting("pveorvik", "cool_time");
        // The text is wrapped to the width of the scroll view, and its height is known only after
        // this.
        text->setText(FormatText(LanStringFind("pve_orvik_desc"), fights, rest), kWhite, MyFont, 20, rules.Width(), 8);
        rules.SetContentSize({rules.Width(), text->GetHeight()});
        // Places the text at the top: if the content were 400 high and the text 300, it would
        // stand at 100.
        rules.Add(text, At(0, rules.ContentSize().height - text->GetHeight()));
        return HasAllWidgets();
    }
};

}  // namespace

Ref<CGameBaseLayer> CreateLadderRules() {
    return create<CGamePveOrvikDescUI>();
}
