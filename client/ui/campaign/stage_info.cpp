/*
 * Shows one campaign stage, with its enemies, drops, stars, plays and sweeps, and lets the player
 * fight it, sweep it or buy more plays. ShowStageInfo finds or opens the window and hands it a
 * stage id; the fixed parts are filled in then, and Refresh redoes what depends on the player. The
 * reactions call Refresh again when plays, sweeps, the day or the player change. Stages differ by
 * their SStageKind, whose optional functions take the place of the built-in rules for drops, enemy
 * levels, plays, sweeps and the start.
 */
#include "client/ui/campaign/stage_info.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/campaign/stage_kind.h"
#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/buy_stamina.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_tip.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/vip_limit.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/drop_table.h"
#include "common/data/encounter_table.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/item/bags.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // Widgets are found by a path of tags, so the same number may occur at different depths: 12
    // alone is the start button, while {kSweeps, kTickets} is a text inside the panel.
    kTitle = 1, kName = 2, kFirstStar = 3, kSweeps = 8, kBuyPlays = 9, kSweepMany = 10, kSweepOne = 11, kStart = 12,
    kDescription = 16, kStamina = 17, kPlays = 18, kPlaysLeft = 19, kEnemies = 40, kDrops = 41, kHelp = 93,
    kTickets = 12, kManyCaption = 12,  // below the sweeps' panel and its button
};
// clang-format on

constexpr int kMostSweeps = 10;
constexpr size_t kShownDrops = 5;

// Lack of stamina has no entry, because ShowError answers it with an offer to buy some.
const SError kErrors[] = {
    {kBattleUnknown, "BATTLE_INFO_IDX"},     {kBattleWonBefore, "BATTLE_COUNT_ONE"},
    {kBattleLacksStages, "BATTLE_NEED_AGO"}, {kBattleLacksLevel, "BATTLE_LV"},
    {kBattleUsedUp, "BATTLE_COUNT"},         {kBattleNoRecord, "BATTLE_USER"},
    {kBattleLacksStars, "BATTLEE_3STAR"},    {kBattleLacksTickets, "BATTLEE_ITEM"},
};

// What a fight on the stage may leave, the sure things first.
std::vector<int32_t> DropsOf(const SNodeInfo& stage) {
    const SStageKind& kind = StageKindOf(stage.diff);
    // A list from the stage's kind is taken as it is, without the filter and the limit below. An
    // empty one falls back to the drop table.
    if (const std::vector<int32_t> own = kind.drops ? kind.drops(stage) : std::vector<int32_t>(); !own.empty())
        return own;
    const SDropInfo* drops = ResFindDropInfo(static_cast<uint32_t>(stage.dropId));
    std::vector<int32_t> items;
    if (!drops) return items;
    for (const SDropInfo::SIDandCount& drop : drops->fixedDrops) items.push_back(drop.itemId);
    for (const SDropInfo::SCountedDrop& drop : drops->countedDrops) items.push_back(drop.id);
    for (const SDropInfo::SGroup& group : drops->groups) {
        for (const SDropInfo::SCountRate& rate : group.rates) items.push_back(rate.itemId);
    }
    std::vector<int32_t> different;
    for (const int32_t item : items) {
        // Keeps the first occurrence of each item and passes over ids that aren't positive. Fixed
        // drops {7}, counted drops {0, 7} and a group {9, 3} become 7, 9, 3.
        if (item > 0 && std::count(different.begin(), different.end(), item) == 0) different.push_back(item);
    }
    // Cut only after the duplicates are gone, so that they don't use up places. The order above
    // makes the sure drops the last to be lost.
    if (different.size() > kShownDrops) different.resize(kShownDrops);
    return different;
}

// The price of the next purchase, indexed by the number already made. With the prices {50, 100}
// the first costs 50 and the second 100, and after that there is none. Without VIP data or a
// record of the stage there is no price either.
std::optional<int64_t> PriceOfPlays(const CGameUser& user, int32_t stageId) {
    const SVipInfo* vip = user.GetVipInfo();
    const SUserSubBattleInfo* record = user.GetBattle().FindUserSubBattleInfo(stageId);
    if (!vip || !record || record->purchases >= vip->resetDungeon.size()) return std::nullopt;
    return vip->resetDungeon[record->purchases];
}

void ShowError(Node* parent, int error) {
    if (error != kBattleLacksStamina) {
        ShowErrorOf(kErrors, error);
        return;
    }
    Confirm(
        parent, LanStringFind("UI_BUY_BP"), [parent] { ShowBuyBp(parent); }, "UI_GET_BP");
}

// It keeps the stage's id. It hides while the line-up is chosen, and comes back with OpenUI.
class CGameBattleInfo : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

    void OverloadedData(int32_t stageId);
    void Refresh();  // what changes with the player
    // Frees the sweep buttons for another request.
    void OnSwept() { m_awaitsSweep = false; }

private:
    // Looked up anew at each use, since the window keeps only the id. Callers must expect null.
    const SNodeInfo* Stage() const { return BattleSystem() ? BattleSystem()->FindSubBattleInfo(m_stageId) : nullptr; }
    void ShowEnemies(const SNodeInfo& stage);
    void ShowDrops(const SNodeInfo& stage);
    void UpDataEliCount(const SNodeInfo& stage);
    void UpDataRaidsCount(const SNodeInfo& stage);
    int PlaysLeft(const SNodeInfo& stage) const;
    int SweepsOffered(const SNodeInfo& stage) const;
    void ShowWhyClosed(EBattleError error, const SNodeInfo& stage);
    void TouchEvent_StartIn();
    void TouchEvent_RaidsBattle(bool many);
    void TouchEvent_BuyCount();

    int32_t m_stageId = 0;
    // Set once a sweep has been sent and cleared by OnSwept. In between, further taps on the sweep
    // buttons are ignored.
    bool m_awaitsSweep = false;
};

// How a fight is won.
class CGameBattleGuide : public CGameBaseLayer {
public:
    bool init() override {
        if (!LoadLayout("res/battleguide.ExportJson")) return false;
        SetReturn(&Get(3));
        return HasAllWidgets();
    }
};

const RegisterWindow<CGameBattleInfo> window(kFuncStageInfo, kBelowBars);

const RegisterReactions reactions("campaign stage", [](CReactions& on) {
    const auto refresh = [] {
        if (auto* info = FindWindow<CGameBattleInfo>(kFuncStageInfo)) info->Refresh();
    };
    // The wait ends before the refresh, for a finished sweep as well as for an update of the whole
    // player.
    const auto end = [refresh] {
        if (auto* info = FindWindow<CGameBattleInfo>(kFuncStageInfo)) info->OnSwept();
        refresh();
    };
    on.Event(CEV_BATTLE_PLAYS, refresh);
    on.Event(EV_UserCrossDay, refresh);
    on.Event(CEV_BATTLE_SWEPT, end);
    // Shown over all windows rather than on this one, which is hidden while the line-up is chosen.
    on.Event(CEV_BATTLE_REFUSED, [](int error) { ShowError(Windows(), error); });
    on.Event(CEV_USER_UPDATED, end);  // a refused sweep has no reply, but the whole player follows it
});

bool CGameBattleInfo::init() {
    LoadPlist({"res/plist/new_selectbattle.plist", "res/plist/shop_raid_battleInfo.plist"});
    if (!GetUser() || !BattleSystem() || !LoadLayout("res/BattleInfo_1.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    OnTap(kStart, [this] { TouchEvent_StartIn(); });
    OnTap({kSweeps, kSweepMany}, [this] { TouchEvent_RaidsBattle(true); });
    OnTap({kSweeps, kSweepOne}, [this] { TouchEvent_RaidsBattle(false); });
    OnTap({kPlays, kBuyPlays}, [this] { TouchEvent_BuyCount(); });
    OnTap(kHelp, ShowBattleGuide);
    return HasAllWidgets();
}

void CGameBattleInfo::OpenUI() {
    SetVisible(true);
    Refresh();
}

// Also runs on a window that is already open, which then changes to the new stage. An unknown id
// closes it.
void CGameBattleInfo::OverloadedData(int32_t stageId) {
    m_stageId = stageId;
    const SNodeInfo* stage = Stage();
    if (!stage) return CloseUI();
    SetText({kTitle, kName}, stage->name);
    SetText(kDescription, stage->desc);
    // The player sees the full cost of a win: 1 to enter and 5 for winning show as 6.
    SetText(kStamina, std::to_string(stage->enterCost + stage->winCost));
    ShowEnemies(*stage);
    ShowDrops(*stage);
    Refresh();
}

void CGameBattleInfo::Refresh() {
    const SNodeInfo* stage = Stage();
    if (!stage || !GetUser()) return;
    // This comes before everything that reads the count of plays, or the numbers below could still
    // be yesterday's.
    GetUser()->GetBattle().CheckSubBattlePlayCount(m_stageId, stage->fightNum);  // it may be a new day
    const int stars = GetUser()->GetBattle().GetBattleStar(m_stageId);
    const bool showsStars = stage->diff < kDiffPlain && (stage->type == kStageBoss || stage->diff == kDiffExplore);
    // The stars have consecutive tags from kFirstStar. With two stars, tags 3 and 4 are shown and
    // 5 is hidden.
    for (int star = 0; star < 3; ++star) Show(kFirstStar + star, showsStars && star < stars);
    Show(kPlays, stage->diff == kDiffElite);
    if (stage->diff == kDiffElite) UpDataEliCount(*stage);
    UpDataRaidsCount(*stage);
    Get(kStart).SetBright(stage->diff != kDiffElite || PlaysLeft(*stage) > 0);
}

void CGameBattleInfo::ShowEnemies(const SNodeInfo& stage) {
    Node& row = Get(kEnemies);
    // The row still holds the heads of the stage shown before.
    row.RemoveChildren();
    const SMeetEnemy* encounter = ResFindMeetEnemy(stage.enemyTableId);
    if (!encounter) return;
    const auto isFilled = [](const SMeetEnemy::SWave& wave) { return !wave.enemies.empty(); };
    // Searches from the back for the last wave that has enemies. Of three waves with 3, 5 and 0
    // enemies, the second is shown.
    const auto last = std::find_if(encounter->waves.rbegin(), encounter->waves.rend(), isFilled);
    if (last == encounter->waves.rend()) return;
    const SStageKind& kind = StageKindOf(stage.diff);
    float x = 64;
    for (size_t i = 0; i < last->enemies.size(); ++i) {
        const SMeetEnemy::SEnemyInfo& enemy = last->enemies[i];
        const SNpc* npc = ResFindNpc(enemy.npcId);
        // An unknown enemy leaves no gap, because x moves only past heads that were added. The
        // boss is still found, since its index counts places in the wave and not the heads shown.
        if (!npc) continue;
        const bool isBoss = i == stage.bossIdx;
        const int level = kind.enemyLevel ? kind.enemyLevel(enemy.level, stage) : enemy.level;
        auto head = CStarLvHead::CreateHead(npc->head, enemy.colorLevel, npc->campType, enemy.starLevel, level, false);
        auto* shown = row.Add(head, At(x, row.Height() / 2).Scale(isBoss ? 0.96f : 0.84f));
        if (!shown) continue;
        if (isBoss) shown->Put<Sprite>(At(shown->Width() / 2, shown->Height() + 2).Z(9), "decorate_15.png");
        // The tip keeps just the id and looks the enemy up when it is held. If the lookup or the
        // tip's layout fails, no tip appears.
        ShowTipOnHold(*shown, [id = enemy.npcId] {
            const Ref<CGameItemTip> tip = create<CGameItemTip>();
            return tip->LoadUI(ResFindNpc(id)) ? Ref<Node>(tip) : nullptr;
        });
        // The boss has a larger head and takes more room. As the first of three it stands at 64,
        // and the others at 178 and 284.
        x += isBoss ? 114 : 106;
    }
}

void CGameBattleInfo::ShowDrops(const SNodeInfo& stage) {
    Node& row = Get(kDrops);
    row.RemoveChildren();
    float x = 64;
    for (const int32_t item : DropsOf(stage)) {
        if (row.Add(CreateRewardIcon({item, 1}), At(x, row.Height() / 2).Scale(0.9f))) x += 106;
    }
}

void CGameBattleInfo::UpDataEliCount(const SNodeInfo& stage) {
    // Held at zero, so that more plays than the limit don't show as a negative number.
    const int left = std::max(stage.fightNum - GetUser()->GetBattle().GetPlayBattlCount(m_stageId), 0);
    auto& text = Get<Text>({kPlays, kPlaysLeft});
    text.SetText(FormatText(LanStringFind("DSIGND"), left, stage.fightNum));
    text.SetColor(left > 0 ? Color{0, 255, 90} : Color{255, 0, 0});
    // Plays are on sale only when the stage has a limit and it is used up.
    Show({kPlays, kBuyPlays}, stage.fightNum > 0 && left == 0);
}

// A stage without a limit counts as kMostSweeps, which never lowers the number of sweeps offered.
// The result may be negative when more was played than the limit allows; SweepsOffered raises that
// to zero.
int CGameBattleInfo::PlaysLeft(const SNodeInfo& stage) const {
    if (const SStageKind& kind = StageKindOf(stage.diff); kind.playsLeft) return kind.playsLeft(stage);
    return stage.fightNum > 0 ? stage.fightNum - GetUser()->GetBattle().GetPlayBattlCount(m_stageId) : kMostSweeps;
}

// The smallest of the fixed limit, what the tickets pay for and the plays left. With 25 tickets at
// 2 a sweep, 12 are affordable, but with 3 plays left only 3 are offered. The price counts as at
// least 1, so the division can't be by zero.
int CGameBattleInfo::SweepsOffered(const SNodeInfo& stage) const {
    const int tickets = GetUser()->GetBags().GetItemCount(GetRaidsId());
    const int affordable = tickets / std::max(GetRaidCount(), 1);
    return std::max(std::min({kMostSweeps, affordable, PlaysLeft(stage)}), 0);
}

void CGameBattleInfo::UpDataRaidsCount(const SNodeInfo& stage) {
    const SStageKind& kind = StageKindOf(stage.diff);
    // Difficulties up to kDiffElite can be swept unless the stage is of the type kStageOnce. The
    // others need a sweep function of their kind and a count of plays that isn't negative.
    const bool isSwept = stage.diff <= kDiffElite ? stage.type != kStageOnce : kind.sweep && PlaysLeft(stage) >= 0;
    // A sweep also asks for the full number of stars on this stage.
    const bool maySweep = isSwept && GetUser()->GetBattle().GetBattleStar(m_stageId) >= SUserSubBattleInfo::kMaxStars;
    Show(kSweeps, maySweep);
    if (!maySweep) return;
    SetText({kSweeps, kTickets}, std::to_string(GetUser()->GetBags().GetItemCount(GetRaidsId())));
    // Kinds with their own sweep always offer many at once. For the rest CheckOpenMoreRadio
    // decides by the player.
    const bool many = kind.sweep || BattleSystem()->CheckOpenMoreRadio(GetUser());
    Show({kSweeps, kSweepMany}, many);
    const int offered = SweepsOffered(stage);
    SetText({kSweeps, kSweepMany, kManyCaption}, offered > 0 ? FormatText(LanStringFind("UI_BATTLE_RAIDS10"), offered)
                                                             : LanStringFind("UI_BATTLE_NO_RAIDS"));
    for (const int button : {kSweepOne, kSweepMany}) Get({kSweeps, button}).SetBright(offered > 0);
}

void CGameBattleInfo::ShowWhyClosed(EBattleError error, const SNodeInfo& stage) {
    // These two reasons get their own texts, because they name a level or a chapter, which the
    // plain error texts can't.
    if (error == kBattleLacksLevel) {
        Confirm(this, FormatText(LanStringFind("UI_CLICK_BATTLE_BUILD_LV"), stage.needLevel));
    } else if (error == kBattleLacksStages) {
        // Ids that aren't positive are unused places in the list. With {12, 0, 0} only stage 12
        // can be missing.
        const auto isOpen = [](int32_t id) { return id > 0 && !GetUser()->GetBattle().IsFinishSubBattle(id); };
        const auto needed = std::find_if(stage.needFinish.begin(), stage.needFinish.end(), isOpen);
        const SNodeInfo* before =
            needed == stage.needFinish.end() ? nullptr : BattleSystem()->FindSubBattleInfo(*needed);
        // Without a known chapter there is no name to show, so nothing is said.
        if (!before || !before->chapter) return;
        Confirm(this, FormatText(LanStringFind("UI_CLICK_BATTLE_BUILD_FINISH"), before->chapter->name));
    } else {
        ShowError(this, error);
    }
}

void CGameBattleInfo::TouchEvent_StartIn() {
    const SNodeInfo* stage = Stage();
    if (!stage || !GetUser()) return;
    App()->Sound().PlayEffectMusic(kSoundBeginFight);
    // A kind with its own start does its own checks; CheckCanFight and the line-up below aren't
    // reached. The window hides only if that start reports success.
    if (const SStageKind& kind = StageKindOf(stage->diff); kind.start) {
        if (kind.start(*stage)) SetVisible(false);
        return;
    }
    if (const EBattleError error = BattleSystem()->CheckCanFight(GetUser(), m_stageId)) {
        return ShowWhyClosed(error, *stage);
    }
    const bool isGeneral = stage->diff == kDiffGeneral;
    const SLineUpRequest request{isGeneral ? kLineUpGeneral : kLineUpElite, m_stageId,
                                 isGeneral ? kMapGeneral : kMapElite};
    // Hidden and not closed, because the line-up's closing looks for this window and calls OpenUI
    // on it. If no line-up opens, the window stays in view.
    if (ChooseLineUp(request)) SetVisible(false);
}

void CGameBattleInfo::TouchEvent_RaidsBattle(bool many) {
    const SNodeInfo* stage = Stage();
    if (!stage || !GetUser() || m_awaitsSweep) return;
    // Asks for at least one even when none is offered, so that the request itself is refused and
    // its error can be shown.
    const int count = many ? std::max(SweepsOffered(*stage), 1) : 1;
    const SStageKind& kind = StageKindOf(stage->diff);
    const EBattleError error =
        kind.sweep ? kind.sweep(m_stageId, count) : BattleSystem()->SenderRaids(m_stageId, count);
    if (error) return ShowError(this, error);
    // Set only after the request was accepted. After an error the buttons must stay usable, as no
    // reply would free them.
    m_awaitsSweep = true;
}

void CGameBattleInfo::TouchEvent_BuyCount() {
    const CGameUser* user = GetUser();
    const SVipInfo* vip = user ? user->GetVipInfo() : nullptr;
    const std::optional<int64_t> price = user ? PriceOfPlays(*user, m_stageId) : std::nullopt;
    // No price means that the plays can't be bought now. The player gets the text about VIP
    // limits, if there is one.
    if (!vip || !price) {
        const std::string tip = VipLimitText(EVipThing::kStagePlays, EVipLimit::kNone);
        if (!tip.empty()) Confirm(this, tip);
        return;
    }
    // The record can't be null here, because PriceOfPlays gives a price only when it has found
    // one.
    const int bought = user->GetBattle().FindUserSubBattleInfo(m_stageId)->purchases;
    const std::string offer = FormatText(LanStringFind("ATT_BATTLE_BUY_COUNT"), static_cast<int>(*price), bought,
                                         static_cast<int>(vip->resetDungeon.size()));
    // The callbacks take a copy of the id and not the window, which may show another stage or be
    // gone by the time the player confirms.
    const int32_t stageId = m_stageId;
    ConfirmSpending(this, offer,
                    {{ECoin::kDiamonds, *price},
                     [stageId](const CGameUser& payer) { return PriceOfPlays(payer, stageId); },
                     [stageId] { BattleSystem()->SendBuyCount(stageId); }});
}

}  // namespace

void ShowStageInfo(int32_t stageId) {
    // An open window is used again, so there is one for all stages.
    auto* info = FindWindow<CGameBattleInfo>(kFuncStageInfo);
    if (!info) info = OpenWindow<CGameBattleInfo>(kFuncStageInfo);
    if (info) info->OverloadedData(stageId);
}

void ShowBattleGuide() {
    // Needs no stage, which is why the first fight can show it too after leaving its map.
    if (Windows()) Windows()->Add(create<CGameBattleGuide>(), kQuestionZ);
}
