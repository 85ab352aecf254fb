// The rankings: six lists of the best, each with the player's own place below.

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/ranking_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/rank_medal.h"
#include "client/ui/kit/team_preview.h"
#include "common/data/vip_table.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/family/family.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kClose = 2, kOwnRow = 24, kNotRanked = 25, kGoTo = 26, kNobody = 27, kList = 1418 };
// These tags are looked up within a row, so they may repeat numbers of the window's own tags, such
// as 2.
enum RowTag { kName = 2, kValue = 3, kMedal = 4, kCaption = 5, kVip = 7, kVipNumber = 8 };
// clang-format on

constexpr float kNameWidth = 180;
constexpr float kCaptionWidth = 100;
constexpr Color kHonoured{252, 255, 14};
// The stored level is one higher than the displayed one, so the first badge is that of VIP 1.
constexpr uint32_t kFirstShownVipLevel = 2;

// The family's total experience: that of its past levels and of the current one.
int FamilyExp(uint8_t level, int exp) {
    // Entry n - 1 is the experience of all levels before level n. Level 3 with 1000 points gives
    // 75000 + 1000 = 76000. Level 0 counts as 1, and a level above 10 uses the last entry.
    constexpr int kExpOfLevels[] = {0, 15000, 75000, 250000, 670000, 1545000, 3185000, 6020000, 10620000, 17660000};
    return kExpOfLevels[std::clamp<int>(level, 1, std::size(kExpOfLevels)) - 1] + exp;
}

struct SKind {
    ERanking ranking;
    int tab;
    const char* captionKey;
    // The value for the player's own row. It has to be measured like the values of the list, which
    // is why the family ranking uses FamilyExp for both.
    int (*ownValue)(const CGameUser& user);
    EFUNC_TYPE opens;  // where the player can get a rank; none for a ranking that includes everybody
    EFUNC_TYPE back;
};

// The first kind is the one that the window starts with. The window and its tabs keep pointers and
// references to these entries, which is fine because the table lives as long as the program.
constexpr SKind kKinds[] = {
    {kLevelRanking, 18, "top_lv_label_5", [](const CGameUser& user) { return int{user.GetLevel()}; }, kFuncNone,
     kFuncNone},
    {kFamilyRanking, 19, "top_lv_label_5_1",
     [](const CGameUser& user) {
         const FamilyInfo* family = user.family.record.get();
         return family ? FamilyExp(family->level, static_cast<int>(family->exp)) : 0;
     },
     kFuncFamily, kFuncRankings},
    {kOrvikRanking, 21, "top_lv_label_5_4", [](const CGameUser& user) { return static_cast<int>(user.orvik.score); },
     kFuncOrvik, kFuncNone},
    {kTowerRanking, 22, "top_lv_label_5_5", [](const CGameUser& user) { return user.tower.bestFloor; }, kFuncTower,
     kFuncRankings},
    {kTotalCombatRanking, 23, "top_lv_label_5_3", [](const CGameUser& user) { return user.combat.total; }, kFuncNone,
     kFuncNone},
    {kBestCombatRanking, 20, "top_lv_label_5_2", [](const CGameUser& user) { return user.combat.best; }, kFuncNone,
     kFuncNone},
};

// Choose empties the list and asks the server. The answer arrives as CEV_RANKING and goes to
// OpenUI, which fills m_rows and then the list, and the list calls FillRow for its cells. The
// player's own row is a separate widget that shares ShowPlace with the cells.
class CGamTopBackUI : public CGameBaseLayer {
public:
    bool init() override;

    using CGameBaseLayer::OpenUI;
    void OpenUI(ERanking ranking, int ownRank);
    void AskAgain() const { Rankings()->Send_GetTop(m_kind->ranking); }

private:
    struct SRow {
        std::string name;
        int value = 0;
        // 0 for a family, which hides the badge.
        uint32_t vipPoints = 0;
    };

    void Choose(const SKind& kind);
    void ShowOwn(int ownRank);
    void FillRow(CWidgets& row, int index) const;
    void ShowPlace(CWidgets& row, int rank, const SRow& shown) const;
    void GoTo();

    CTabs m_tabs;
    CGridList* m_list = nullptr;
    Ref<Widget> m_ownRow;
    // Set from the start, so AskAgain and OpenUI always have a kind to look at.
    const SKind* m_kind = kKinds;
    std::vector<SRow> m_rows;
    std::vector<STopDataInfo> m_players;  // of the rows, where they have a team to show
};

const RegisterWindow<CGamTopBackUI> window(kFuncRankings);

CGamTopBackUI* Opened() {
    return FindWindow<CGamTopBackUI>(kFuncRankings);
}

const RegisterReactions reactions("ranking", [](CReactions& on) {
    // An answer that comes after the window was closed is dropped, it doesn't open the window
    // again.
    on.Event(CEV_RANKING, [](uint8_t ranking, int ownRank) {
        if (Opened()) Opened()->OpenUI(static_cast<ERanking>(ranking), ownRank);
    });
    // The day has changed, an answer may have been lost with the connection, or the player's own row has changed.
    for (qo_lib::QoEventDefine* event :
         {&EV_UserCrossDay, &CEV_USER_UPDATED, &EV_CreLevelUp, &EV_UserRewardVip, &EVENT_RECHARGE}) {
        on.Event(*event, [] {
            if (Opened()) Opened()->AskAgain();
        });
    }
});

bool CGamTopBackUI::init() {
    LoadPlist({"res/plist/top.plist"});
    if (!GetUser() || !Rankings() || !LoadLayout("res/top_1.ExportJson")) return false;
    GetUser()->ComposeHeroGS();
    // The layout is loaded twice: one copy is the sample for the cells of the list, the other
    // becomes the player's own row.
    const Ref<Widget> row = LoadGameLayout("res/top_lv.ExportJson");
    m_ownRow = LoadGameLayout("res/top_lv.ExportJson");
    if (!row || !m_ownRow) return false;
    Get(kOwnRow).Add(m_ownRow);
    m_list = CGridList::InPlaceOf(Get(kList), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    SetReturn(&Get(kClose));
    OnTap(kGoTo, [this] { GoTo(); });
    // The reference points into kKinds and not to a copy on the stack, so the handler can keep it.
    for (const SKind& kind : kKinds) m_tabs.Add(Get<ImageView>(kind.tab), [this, &kind] { Choose(kind); });
    // Choose empties m_list, so the list must exist by now.
    Choose(*kKinds);
    return HasAllWidgets();
}

// The list is empty until it has arrived.
void CGamTopBackUI::Choose(const SKind& kind) {
    m_kind = &kind;
    m_list->Refill(0);
    // Which of these fit isn't known before the answer, so all of them are hidden until OpenUI and
    // ShowOwn decide.
    for (const int tag : {kOwnRow, kNotRanked, kGoTo, kNobody}) Show(tag, false);
    AskAgain();
}

void CGamTopBackUI::OpenUI(ERanking ranking, int ownRank) {
    if (ranking != m_kind->ranking || !GetUser()) return;  // the player has moved on to another one
    m_rows.clear();
    m_players.clear();
    if (ranking == kFamilyRanking) {
        for (const SFamilyTopInfo& family : Rankings()->GetFamilies()) {
            // Entries with the id 0 hold nobody and are skipped, here and among the players. The
            // list is therefore as long as m_rows, not as what the server sent.
            if (family.id != 0) m_rows.push_back({family.name, FamilyExp(family.level, family.exp)});
        }
    } else {
        for (const STopDataInfo& player : Rankings()->GetPlayers(ranking)) {
            if (player.id == 0) continue;
            m_rows.push_back({player.name, player.value, player.vipPoints});
            // Added in step with m_rows, so that the same index means the same player in both.
            if (ranking == kLevelRanking) m_players.push_back(player);
        }
    }
    // The rows must be complete before this, because FillRow reads m_rows by index.
    m_list->Refill(m_rows.size());
    Show(kNobody, m_rows.empty());
    ShowOwn(ownRank);
}

// A rank of 0 means that the player isn't in the ranking. There are three cases: with a rank, the
// row has its medal and value; without one in the tower ranking, kGoTo replaces caption and value;
// without one in the level ranking, which has nowhere to go, the value stays and kNotRanked
// appears.
void CGamTopBackUI::ShowOwn(int ownRank) {
    const CGameUser& user = *GetUser();
    const bool isFamily = m_kind->ranking == kFamilyRanking;
    const std::string family = user.family.id ? user.family.name : LanStringFind("UI_TOP_NOT_IN_FAMILY");
    // Bought and rewarded points count together. The row of a family has none, since it isn't
    // about the player.
    const uint32_t vipPoints = isFamily ? 0 : user.vip.rechargeDiamonds + user.vip.rewardPoints;
    CWidgets row(m_ownRow.Get());
    // This comes first, because the lines below override what it does with the medal and the
    // colours. The own row is always highlighted, whatever its rank.
    ShowPlace(row, ownRank, {isFamily ? family : user.name, m_kind->ownValue(user), vipPoints});

    const bool isRanked = ownRank != 0;
    const bool mustGo = !isRanked && m_kind->opens != kFuncNone;
    row.Show(kMedal, isRanked);
    for (const int tag : {kCaption, kValue}) row.Show(tag, !mustGo);
    row.Get(kName).SetColor(kHonoured);
    row.Get(kValue).SetColor(kHonoured);
    Show(kOwnRow, true);
    Show(kNotRanked, !isRanked && !mustGo);
    Show(kGoTo, mustGo);
}

void CGamTopBackUI::FillRow(CWidgets& row, int index) const {
    ShowPlace(row, index + 1, m_rows[index]);
    // m_players is empty in all rankings except that of levels, so the index must be checked
    // before it is used. A player without a line-up gets no preview.
    if (index >= static_cast<int>(m_players.size()) || m_players[index].hasLineUp != 1) return;
    const STopDataInfo& player = m_players[index];
    ShowTeamOnHold(*row.Root(), {player.name, player.note, player.heroes});
}

void CGamTopBackUI::ShowPlace(CWidgets& row, int rank, const SRow& shown) const {
    ShowRankMedal(row.Get<ImageView>(kMedal), rank);
    row.SetText(kName, shown.name);
    row.SetText(kCaption, LanStringFind(m_kind->captionKey));
    row.SetText(kValue, FormatText("%'d", shown.value));
    // The width depends on the text, so the texts are set before they are fitted.
    FitWidth(row.Get(kName), kNameWidth);
    FitWidth(row.Get(kCaption), kCaptionWidth);
    if (HasRankMedal(rank)) {
        row.Get(kName).SetColor(kHonoured);
        row.Get(kValue).SetColor(kHonoured);
    }
    // GetVipLV returns the stored level: 4 is displayed as 3. Level 1 would be VIP 0 and shows no
    // badge.
    const uint32_t vipLevel = GetVipLV(shown.vipPoints);
    row.Show(kVip, shown.vipPoints != 0 && vipLevel >= kFirstShownVipLevel);
    row.SetText(kVipNumber, std::to_string(vipLevel - 1));
}

void CGamTopBackUI::GoTo() {
    const EFUNC_TYPE opens = m_kind->opens;
    Enter(opens, m_kind->back);
    // Enter may not lead to the window, for instance if the player's level is too low. Then the
    // rankings stay open.
    if (FindWindow(opens)) CloseSoon();
}

}  // namespace
