// The reports of the player's fights on the ladder, both attacks and defences.

#include <ctime>
#include <vector>

#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/user_head.h"
#include "client/ui/modes/pve_orvik/popups.h"
#include "common/model/user/user.h"
#include "common/systems/pve_orvik/top_info.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kList = 115, kNobody = 116 };
enum RowTag { kOwn = 119, kOther = 120, kArrow = 117, kChange = 118, kYear = 122, kDay = 123, kTime = 124 };

// The widgets of one side of a row.
struct SSideTags {
    int head;
    int name;
    int level;
    int rank;
    int outcome;
    int role;
};
// The values follow the order of the fields in SSideTags: head, name, level, rank, outcome, role.
// Both sets belong to the same row layout, so no number may appear in both.
constexpr SSideTags kOwnTags{193, 128, 129, 130, 125, 126};
constexpr SSideTags kOtherTags{194, 133, 134, 135, 131, 132};

constexpr char kLost[] = "decorate_226.png";
constexpr char kWon[] = "decorate_227.png";
constexpr char kDefends[] = "decorate_253.png";
constexpr char kAttacks[] = "decorate_254.png";

constexpr float kNameWidth = 180;
constexpr Vec2 kFirstHead{48, 40};
constexpr float kHeadStep = 62;
constexpr float kHeadScale = 0.5f;

// What FillSide needs to draw either side, so that the player and the opponent go through the same
// code.
struct SSide {
    std::string head;
    std::string name;
    int level;
    int rank;
    bool isWon;
    bool isAttacker;
    // Only a reference, so the report must outlive this object. Fill keeps to that by building
    // each side as a temporary for a single call.
    const std::vector<PveOrvikHeroInfo>& heroes;
};

// The texts and pictures are found in the row by their tags, while the hero heads are created here
// and added to the side's panel.
void FillSide(CWidgets& row, int panel, const SSideTags& tags, const SSide& side) {
    row.Get<ImageView>(tags.head).SetFrame(side.head);
    row.SetText(tags.name, side.name);
    FitWidth(row.Get(tags.name), kNameWidth);
    row.SetText(tags.level, FormatText(LanStringFind("pve_orvik_level"), side.level));
    row.SetText(tags.rank, FormatText(LanStringFind("pve_orvik_top_1"), side.rank));
    row.Get<ImageView>(tags.outcome).SetFrame(side.isWon ? kWon : kLost);
    row.Get<ImageView>(tags.role).SetFrame(side.isAttacker ? kAttacks : kDefends);
    // The heads stand in one line from left to right, 62 apart: x is 48, 110, 172 and so on, with
    // y staying at 40.
    Vec2 place = kFirstHead;
    for (const PveOrvikHeroInfo& hero : side.heroes) {
        row.Get(panel)
            .Add(CStarLvHead::CreateHead(hero.head, hero.color, hero.camp, hero.stars, hero.level, false), At(place))
            ->Shrink(kHeadScale);
        place.x += kHeadStep;
    }
}

// Needs a user, which the list's callback checks before each call.
void Fill(CWidgets& row, const PveOrvikFightInfo& fight) {
    const CGameUser& user = *GetUser();
    const bool hasAttacked = fight.side == PveOrvikFightInfo::kAttacked;
    // The player's head, name and level are the present ones, while the rank and the heroes come
    // from the report. An old report therefore shows today's level beside the rank of that time.
    FillSide(row, kOwn, kOwnTags,
             {UserHeadFrame(user.profile.headId), user.name, user.GetLevel(), fight.ownRank, fight.isWon, hasAttacked,
              fight.ownHeroes});
    // A fight has one winner and one attacker, so the opponent's outcome and role are the player's
    // own, negated.
    FillSide(row, kOther, kOtherTags,
             {fight.head, fight.opponent, fight.level, fight.opponentRank, !fight.isWon, !hasAttacked,
              fight.opponentHeroes});

    const time_t time = fight.time;
    // The result is copied at once because localtime returns a pointer to storage that later calls
    // overwrite. Years count from 1900 and months from 0, so a tm_year of 124 and a tm_mon of 0
    // become 2024 and 1.
    const tm at = *localtime(&time);
    row.SetText(kYear, FormatText(LanStringFind("pve_orvik_nian"), at.tm_year + 1900));
    row.SetText(kDay, FormatText(LanStringFind("pve_orvik_yue"), at.tm_mon + 1, at.tm_mday));
    row.SetText(kTime, FormatText("%d:%02d", at.tm_hour, at.tm_min));
    // A fight that left the rank as it was shows neither arrow nor number.
    for (const int tag : {kArrow, kChange}) row.Show(tag, fight.rankChange != 0);
    // The number carries no sign, so the arrow alone tells the direction: a change of -3 reads 3.
    row.SetText(kChange, std::to_string(std::abs(fight.rankChange)));
    if (fight.rankChange < 0) {
        row.Get<ImageView>(kArrow).SetFrame("decorate_251.png");
        row.Get(kArrow).SetRotation(-row.Get(kArrow).Rotation());
    }
}

class CGamePveOrvikFightListUI : public CGameBaseLayer {
public:
    bool init() override {
        addFontPlist({"mining.plist"});  // the stamps of what is won and lost
        const Ref<Widget> row = LoadGameLayout("res/pveorvik_fight_one.ExportJson");
        if (!GetUser() || !row || !LoadLayout("res/pveorvik_fight.ExportJson")) return false;
        StandBelowBars();
        SetReturn(&Get(kClose));
        // Without a ranking entry the list stays empty, and the text for an empty list appears
        // instead.
        if (GetUser()->pveOrvik.ranking) m_fights = GetUser()->pveOrvik.ranking->fights;
        const auto newestFirst = [this](CWidgets& cell, int index) {
            // Reads the list from its end: with 5 reports, row 0 shows element 4 and row 4 shows
            // element 0.
            if (GetUser()) Fill(cell, m_fights[m_fights.size() - 1 - index]);
        };
        CGridList::InPlaceOf(Get(kList), *row, newestFirst)->Refill(m_fights.size());
        Show(kNobody, m_fights.empty());
        return HasAllWidgets();
    }

private:
    std::vector<PveOrvikFightInfo> m_fights;  // as they were at the time of the request
};

}  // namespace

Ref<CGameBaseLayer> CreateLadderReports() {
    return create<CGamePveOrvikFightListUI>();
}
