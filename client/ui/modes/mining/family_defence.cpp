// The defenders of a family mine, and the popup for each: the player can change their own team there, or attack an
// enemy's.

#include "client/ui/modes/mining/family_defence.h"

#include <algorithm>

#include "client/core/reactions.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/head_marks.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/mining/family_mines.h"
#include "client/ui/modes/rival_popup.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag { kClose = 1, kList = 9, kCount = 10, kPhaseTime = 395, kCoolTime = 409, kCard = 20 };
enum CardTag { kHead = 271, kMark = 272, kName = 273, kJoin = 274 };
// clang-format on

constexpr int kListTag = 999;
// Names come from players or from the text table, so their length varies; FillCard fits each into
// this width.
constexpr float kNameWidth = 170;

// A list of defenders for one mine at a time. Fill picks the mine and the order of the cards,
// FillCard draws them, and Touch turns a tap into a line-up, a request or an error. The popup
// follows later, when CEV_MINE_DEFENDER brings the defender's heroes to ShowDefender.
class CGameMiningFamilyDefense : public CGameBaseLayer {
public:
    bool init() override;
    void Fill(int place);
    void FollowWar();  // each phase has other buttons, and its end gives mines to other families
    int ShownPlace() const { return m_place; }
    void ShowDefender(const CFamilyMiningHeroInfo& told, bool isFriend);

private:
    void FillCard(CWidgets& card, int index) const;
    void Touch(int index);
    bool IsBeaten(uint64_t memberId) const;
    // Looks the mine up anew at each call, so no reference to older data is kept. m_place must be
    // a valid index into the mines.
    const CFamilyMiningInfo& Mine() const { return FamilyMines()->GetMines().mines[m_place]; }
    // While nobody owns the mine, a defender's name is a key of the text table; in an owned mine
    // it is the name itself.
    std::string NameOf(const CFamilyMiningHeroInfo& defender) const {
        return Mine().ownerId ? defender.name : LanStringFind(defender.name.c_str());
    }

    int m_place = 0;
    // The phase at the last Fill. FollowWar compares it with the present one to see whether the
    // cards are out of date.
    EWarPhase m_phase = kWarApplying;
    std::vector<uint64_t> m_members;  // 0 means the place that the player can take
    CGridList* m_list = nullptr;
};

// Null when the hall is closed or no list is shown in it. The reactions below then drop their
// events.
CGameMiningFamilyDefense* FindList() {
    const CGameBaseLayer* hall = FindWindow(kFuncMining);
    return hall ? hall->Find<CGameMiningFamilyDefense>(kListTag) : nullptr;
}

const RegisterReactions reactions("family mine defence", [](CReactions& on) {
    on.Event(CEV_FAMILY_MINES, [] {
        if (FindList()) FindList()->FollowWar();
    });
    on.Event(CEV_MINE_DEFENDER, [](const CFamilyMiningHeroInfo* told, bool isFriend) {
        if (FindList()) FindList()->ShowDefender(*told, isFriend);
    });
});

bool CGameMiningFamilyDefense::init() {
    if (!GetUser() || !LoadLayout("res/mining_family_defense.ExportJson")) return false;
    StandBelowBars();
    SetReturn(&Get(kClose));
    m_list = CGridList::InPlaceOf(Get(kList), Get(kCard), [this](CWidgets& card, int i) { FillCard(card, i); });
    m_list->onCellTapped = [this](int index) { Touch(index); };
    return HasAllWidgets();
}

// The strongest first. The player comes before them, as long as teams can be changed.
void CGameMiningFamilyDefense::Fill(int place) {
    m_place = place;
    const CGameUser& user = *GetUser();
    // Remembered here and nowhere else, so FollowWar keeps asking until the list has been filled
    // in the new phase.
    const EWarPhase phase = m_phase = FamilyMines()->GetPhase();
    std::vector<CFamilyMiningHeroInfo> others = Mine().defenders;
    // The player's own entry is taken out of the copy, whatever the phase, and only the block
    // below can put it back. Without this it would stand in the list twice.
    others.erase(std::remove_if(others.begin(), others.end(),
                                [&user](const auto& defender) { return defender.memberId == user.GetDbId(); }),
                 others.end());
    // The member id settles equal strength, so that cards do not change places between two fills.
    // Strengths 500, 900 and 500 with ids 7, 3 and 2 give the order 3, 2, 7.
    std::sort(others.begin(), others.end(), [](const auto& a, const auto& b) {
        return a.combat != b.combat ? a.combat > b.combat : a.memberId < b.memberId;
    });
    m_members.clear();
    // Only a member of the owning family gets a first card of their own, and only while families
    // apply. It has their id if they already defend the mine and 0 if they can still join.
    if (phase == kWarApplying && Mine().ownerId == user.family.id) {
        m_members.push_back(Mine().FindDefense(user.GetDbId()) ? user.GetDbId() : 0);
    }
    for (const CFamilyMiningHeroInfo& defender : others) m_members.push_back(defender.memberId);
    // Comes after m_members is complete, because FillCard and Touch use the card's index for that
    // list.
    m_list->Refill(m_members.size());

    const CFamilyMiningApplylive* own = Mine().FindApplication(user.family.id);
    // Once applying is over, a family that applied sees how many defenders it still has to beat;
    // others see the full number. With 5 defenders, 3 of them alive for this family, it reads 3
    // for them and 5 for the rest.
    const size_t left = phase != kWarApplying && own ? own->alive.size() : Mine().defenders.size();
    Format(kCount, static_cast<int>(left));

    Show(kPhaseTime, phase != kWarApplying);
    CountToNextStep(Get<Text>(kPhaseTime), LanStringFind("UI_MINING_FAMILY_DEFENSE_END_TIME"));
    const uint32_t coolDownEnd = user.GetMining().familyFightCoolDownEnd;
    // An end that has already passed hides the label at once; otherwise the last function of the
    // countdown hides it.
    Show(kCoolTime, coolDownEnd > GetServerTime());
    Countdown(
        Get(kCoolTime), coolDownEnd,
        [this](uint32_t seconds) {
            SetText(kCoolTime, FormatText(LanStringFind("UI_MINING_FAMILY_FIGHT_COOL"), static_cast<int>(seconds)));
        },
        [this] { Show(kCoolTime, false); });
}

void CGameMiningFamilyDefense::FollowWar() {
    // Asks for the defenders again instead of filling the list from what is known. The answer
    // reaches Fill through ShowDefenders of the mines panel, which does not open a list for it.
    if (m_phase != FamilyMines()->GetPhase()) FamilyMines()->Send_GetFamilyDefanse(m_place);
}

// Beaten is meant for the player's family alone: it must have applied for this mine, and the war
// must be in its fighting phase. Another family may still have the same defender before it.
bool CGameMiningFamilyDefense::IsBeaten(uint64_t memberId) const {
    const uint64_t family = GetUser()->family.id;
    return FamilyMines()->GetPhase() == kWarFighting && Mine().HaveSendApply(family) &&
           !Mine().CheckCanFight(family, memberId);
}

void CGameMiningFamilyDefense::FillCard(CWidgets& card, int index) const {
    const CFamilyMiningHeroInfo* defender = Mine().FindDefense(m_members[index]);
    card.Show(kJoin, m_members[index] == 0);
    card.Show(kMark, defender && defender->memberId == GetUser()->GetDbId());
    card.SetText(kName, defender ? NameOf(*defender) : LanStringFind("UI_MINE_JOIN_DEFENCE"));
    FitWidth(card.Get(kName), kNameWidth);
    // The place to join has no defender and so no head; the code below may rely on one.
    if (!defender) return card.Show(kHead, false);
    auto* head = card.Replace(kHead, CStarLvHead::CreateHead(defender->picture, 0, 0, 0, defender->level, false));
    if (head && IsBeaten(defender->memberId)) PutHeadMask(*head, "UI_BABEL_DEAD");
}

// The order of the cases matters. 0 is no member, so it goes first, and a beaten defender must be
// caught before the last case, which would ask for them too. Before the fighting starts, a tap on
// another family's defender does nothing.
void CGameMiningFamilyDefense::Touch(int index) {
    const uint64_t memberId = m_members[index];
    if (memberId == 0) {
        ChooseLineUp({kLineUpFamilyDefence, m_place});
    } else if (Mine().ownerId == GetUser()->family.id) {
        FamilyMines()->Send_GetFamilyFriendHero(m_place, memberId);
    } else if (IsBeaten(memberId)) {
        Broadcast(CEV_MINING_ERROR, int{kMiningDefenderBeaten});
    } else if (FamilyMines()->GetPhase() == kWarFighting) {
        FamilyMines()->Send_GetFamilyDefenseHero(m_place, memberId);
    }
}

// Joins two sources: the name, picture, level and strength come from the mine's list, the heroes
// from the message.
void CGameMiningFamilyDefense::ShowDefender(const CFamilyMiningHeroInfo& told, bool isFriend) {
    const CFamilyMiningHeroInfo* known = Mine().FindDefense(told.memberId);
    if (!known) return;  // the list is of another mine by now
    SRival rival;
    rival.picture = known->picture;
    rival.level = known->level;
    rival.name = NameOf(*known);
    rival.aside = FormatText(LanStringFind("UI_MINING_FAMILY_GS"), known->combat);
    for (int place = 0; place < kLineUpSize; ++place) {
        // An id of 0 or less is an empty place in the team. It is left out, so the popup can show
        // fewer than kLineUpSize heroes.
        if (told.npcIds[place] <= 0) continue;
        const SNpc* npc = ResFindNpc(told.npcIds[place]);
        rival.fighters.push_back(
            {CStarLvHead::CreateHead(npc ? npc->head : "head1000.png", told.colors[place], npc ? npc->campType : 0,
                                     told.stars[place], told.levels[place], false),
             std::nullopt});
    }
    // Copied for the buttons, which may be tapped after Fill has moved m_place to another mine.
    const int place = m_place;
    // An enemy can be fought. Of the player's own family only their own team gets a button, to
    // change it while families apply; for other members onFight stays unset.
    if (!isFriend) {
        rival.onFight = [place] { ChooseLineUp({kLineUpFamilyFight, place}); };
    } else if (told.memberId == GetUser()->GetDbId() && FamilyMines()->GetPhase() == kWarApplying) {
        rival.buttonFrame = "decorate_255.png";
        rival.onFight = [place] { ChooseLineUp({kLineUpFamilyDefence, place}); };
    }
    ShowRival(*this, std::move(rival));
}

}  // namespace

void ShowFamilyDefence(CGameBaseLayer& panel, int place, bool open) {
    auto* list = panel.Find<CGameMiningFamilyDefense>(kListTag);
    // An open list is used again, so that two never lie over each other. An answer that nobody
    // asked for may refill it only if it shows the same mine.
    if (list && (open || list->ShownPlace() == place)) return list->Fill(place);
    if (!open) return;
    const auto made = create<CGameMiningFamilyDefense>();
    if (!made) return;
    // The tag is how FindList and the next call here find the list again.
    panel.Add(made, At(0, 0).Z(101).Tag(kListTag));
    made->Fill(place);
}
