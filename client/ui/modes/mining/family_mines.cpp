// The families' war for five mines: the owners, the families that want them, and what the player's family can do.

#include "client/ui/modes/mining/family_mines.h"

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/mining_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/modes/mining/family_defence.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/family/family.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kRoleMines = 238, kWeekRules = 240, kFightRules = 245, kDayReward = 251, kDayRewardText = 100,
    kHeld = 253, kNothing = 254, kGains = 255, kGold = 258, kDiamonds = 259, kFirstMine = 300,
};
enum MineTag { kPlate = 266, kPlateCaption = 7, kTimeLeft = 268, kHolder = 263, kStamp = 275, kStampText = 276,
               kAct = 264, kActText = 5, kMarker = 406, kProgress = 407, kProgressBar = 408, kProgressText = 443 };
// clang-format on

constexpr int kLayerTag = 998;
constexpr float kHolderWidth = 150;
// Indexed by KindOfFamilyMine, like the kinds of the mining system, so the order must match
// theirs.
constexpr const char* kGradeKeys[] = {"UI_MINING_FAMILY_SILVER", "UI_MINING_FAMILY_GOLD", "UI_MINING_FAMILY_DIAMOND"};

// The text of a mine for a family, by the phase of the war and the family's relation to the mine.
struct SLook {
    // Null hides the stamp, and a null button below hides the button. Both are keys of the text
    // table.
    const char* stamp = nullptr;
    const char* button = nullptr;
    // A button that may not be pressed still shows, to tell what the family's part in this mine
    // is.
    bool mayPress = true;
    bool showsTime = false;
    bool showsProgress = false;
    bool isMarked = false;
};

// A player who is not found among the members counts as no leader, so the button to apply stays
// hidden until they are.
bool IsLeader(const CGameUser& user) {
    const FamilyMemberInfo* self = FindOwnFamilyMember(user);
    return self && self->job == kFamilyLeader;
}

// Tests the family's tie to the mine from the closest to the loosest: owner, applicant, outsider.
// Each branch then picks by phase. For an owner in the fighting phase with a winner already known,
// this gives the stamp for a lost mine, a blocked button, the time and the progress, and no
// marker.
SLook LookOf(const CFamilyMiningInfo& mine, EWarPhase phase, const CGameUser& user, bool hasAppliedAnywhere) {
    const uint64_t family = user.family.id;
    const bool isTaken = mine.winnerId != 0;
    // The family must not be 0 here, or each mine without an owner would pass for the player's
    // own. OpenUI closes the panel before that can happen.
    if (mine.ownerId == family) {
        if (phase == kWarApplying) return {nullptr, "mining_family_one_5_1", true, false, false, true};
        if (phase == kWarPreparing) return {"UI_MINE_OWN", "mining_family_one_5_1", false, true, false, true};
        return {isTaken ? "UI_MINE_LOST" : "UI_MINE_FIGHT", "mining_family_one_5_1", false, true, true, !isTaken};
    }
    if (mine.HaveSendApply(family)) {
        // Between applying and fighting there is nothing to press, only the stamp and the time
        // left.
        if (phase != kWarFighting) return {"UI_MINE_APPLIED", nullptr, false, true};
        return {isTaken ? "UI_MINE_WON" : "UI_MINE_FIGHT", "UI_MINE_ATTACK", !isTaken, true, true};
    }
    if (phase != kWarApplying) return {"UI_MINE_CLOSED"};
    // Applying is for the leader, and only while the family has no application at any mine. Other
    // members see the mine without a button.
    return {nullptr, IsLeader(user) && !hasAppliedAnywhere ? "mining_family_one_5" : nullptr};
}

// The panel keeps no copy of the war: OpenUI draws all mines anew from FamilyMines() after each
// event. Its only state of its own is the mine whose defenders were asked for.
class CFamilyMinesLayer : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;  // ReloadFamilyMining
    void AskForDefenders(int place);
    void ShowDefenders(int place);
    void ShowFamilyDayReward();

private:
    void ReloadFamilyBack();
    void ShowMine(int place);
    void TouchMine(int place);
    CWidgets MineAt(int place) { return CWidgets(&Get(kFirstMine + place)); }

    int m_wantedPlace = -1;  // the mine whose defenders the player has asked for
};

CFamilyMinesLayer* FindLayer() {
    const CGameBaseLayer* hall = FindWindow(kFuncMining);
    return hall ? hall->Find<CFamilyMinesLayer>(kLayerTag) : nullptr;
}

void Refresh() {
    if (CFamilyMinesLayer* layer = FindLayer()) layer->OpenUI();
}

const RegisterReactions reactions("family mines", [](CReactions& on) {
    on.Event(CEV_FAMILY_MINES, Refresh);
    on.Event(CEV_FAMILY_MEMBERS, Refresh);
    on.Event(EV_UserCrossDay, Refresh);  // a new day's yield
    // Brings the defenders both for a tap and for a list that follows the war; ShowDefenders tells
    // the two apart.
    on.Event(CEV_MINE_DEFENDERS, [](int place) {
        if (FindLayer()) FindLayer()->ShowDefenders(place);
    });
    on.Event(CEV_MINE_DAY_REWARD, [] {
        if (!FindLayer()) return;
        // Drawn first, so that the button already shows the reward as taken when the popup comes
        // up.
        FindLayer()->OpenUI();
        FindLayer()->ShowFamilyDayReward();
    });
});

bool CFamilyMinesLayer::init() {
    LoadPlist({"res/plist/family_mines.plist"});
    if (!GetUser() || !FamilyMines() || !LoadLayout("res/mining_family_back.ExportJson")) return false;
    StandBelowBars();
    OnTap(kRoleMines, [this] { CloseUI(); });
    OnTap(kFightRules, [this] { ShowDescription(this, "UI_MINING_FAMILY_FIGHT_DESC"); });
    OnTap(kWeekRules, [this] { ShowDescription(this, "UI_MINING_FAMILY_WEEK_DESC"); });
    OnTap(kDayReward, [] { FamilyMines()->Send_GetDayReward(); });
    for (int place = 0; place < kFamilyMineCount; ++place) {
        // The place is captured by value, since the loop's variable is gone when the button is
        // tapped.
        MineAt(place).OnTap(kAct, [this, place] { TouchMine(place); });
        MoveByFade(MineAt(place).Get(kMarker), {0, 14}, true);
    }
    // Draws what the client knows already, so the panel is not empty while the request below is on
    // its way. CEV_FAMILY_MINES then draws it again.
    OpenUI();
    FamilyMines()->Send_GetFamilyMining();
    return HasAllWidgets();
}

void CFamilyMinesLayer::OpenUI() {
    // The player can lose their family while the panel is open. The rest of the panel needs a
    // family, so it goes no further.
    if (!GetUser() || GetUser()->family.id == 0) return CloseSoon();
    for (int place = 0; place < kFamilyMineCount; ++place) ShowMine(place);
    ReloadFamilyBack();
}

void CFamilyMinesLayer::ShowMine(int place) {
    const CGameUser& user = *GetUser();
    const CFamilyMines& mines = FamilyMines()->GetMines();
    const CFamilyMiningInfo& mine = mines.mines[place];
    const EWarPhase phase = FamilyMines()->GetPhase();
    // The check answers with a code and not a bool: anything but kMiningOk means that the family
    // has applied.
    const SLook look = LookOf(mine, phase, user, mines.CheckHaveSendFamilyApply(user) != kMiningOk);

    CWidgets shown = MineAt(place);
    // A mine without an owner has a text key for its name, an owned one the name to show.
    shown.SetText(kHolder, mine.ownerId ? mine.name : LanStringFind(mine.name.c_str()));
    FitWidth(shown.Get(kHolder), kHolderWidth);
    shown.Show(kStamp, look.stamp != nullptr);
    if (look.stamp) shown.SetText(kStampText, LanStringFind(look.stamp));
    shown.Show(kAct, look.button != nullptr);
    if (look.button) shown.SetText(kActText, LanStringFind(look.button));
    shown.Allow(kAct, look.mayPress);
    shown.Show(kMarker, look.isMarked);

    shown.Show(kPlate, look.showsTime);
    const char* caption = phase == kWarFighting ? "mining_family_one_7_1" : "mining_family_one_7";
    shown.SetText(kPlateCaption, LanStringFind(caption));
    CountToNextStep(shown.Get<Text>(kTimeLeft), kClockFormat);

    shown.Show(kProgress, look.showsProgress);
    // The owner's family does not attack its own mine, so 0 goes in place of an attacker's id.
    const uint64_t attacker = mine.ownerId == user.family.id ? 0 : user.family.id;
    // The progress is a share and the bar wants percent: 0.4 becomes 40.
    shown.Get<LoadingBar>(kProgressBar).SetPercent(mine.GetFightJindu(attacker) * 100);
    shown.SetText(kProgressText, FamilyMineProgress(mine, attacker));
}

void CFamilyMinesLayer::ReloadFamilyBack() {
    const CGameUser& user = *GetUser();
    const CFamilyMines& mines = FamilyMines()->GetMines();
    // A negative place means that the family holds no mine. It must be tested before
    // KindOfFamilyMine, whose result is used as an index.
    const int held = mines.FindMineOf(user.family.id);
    Show(kNothing, held < 0);
    Show(kGains, held >= 0);
    SetText(kHeld, LanStringFind(held < 0 ? "UI_MINING_FAMILY_NOT_MINING" : kGradeKeys[KindOfFamilyMine(held)]));
    if (held >= 0) {
        const SFamilyMineKind& kind = MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(held)];
        SetText(kGold, numToThreeString(kind.dailyMoney));
        SetText(kDiamonds, numToThreeString(kind.dailyDiamonds));
    }
    const EMiningError check = mines.CheckCanGetDayReward(user);
    Allow(kDayReward, check == kMiningOk);
    // The button is blocked for other reasons too, but only a reward already taken changes its
    // caption.
    const bool isTaken = check == kMiningRewardTaken;
    SetText(kDayRewardText, LanStringFind(isTaken ? "mining_family_back_16_1" : "mining_family_back_16"));
}

// The same button has two uses. While families apply, it applies for another family's mine; on the
// own mine, or in a later phase, it asks for the defenders.
void CFamilyMinesLayer::TouchMine(int place) {
    const CFamilyMines& mines = FamilyMines()->GetMines();
    const CGameUser& user = *GetUser();
    if (FamilyMines()->GetPhase() != kWarApplying || mines.mines[place].ownerId == user.family.id) {
        return AskForDefenders(place);
    }
    // A refusal known to the client is shown at once, without a question or a request.
    if (const EMiningError error = mines.CheckCanSendFamilyApply(user)) return Broadcast(CEV_MINING_ERROR, int{error});
    Confirm(this, LanStringFind("UI_MINING_FAMILY_APPLY"), [place] { FamilyMines()->Send_FamilyApply(place); });
}

void CFamilyMinesLayer::AskForDefenders(int place) {
    m_wantedPlace = place;
    FamilyMines()->Send_GetFamilyDefanse(place);
}

void CFamilyMinesLayer::ShowDefenders(int place) {
    // The wish is used up by the first answer, so later ones do not open the list again after the
    // player has closed it. After a tap on mine 2, the answer for 2 opens its list; a second
    // answer for 2 only refills it.
    const bool isWanted = std::exchange(m_wantedPlace, -1) == place;
    ShowFamilyDefence(*this, place, isWanted);
}

void CFamilyMinesLayer::ShowFamilyDayReward() {
    const int held = FamilyMines()->GetMines().FindMineOf(GetUser()->family.id);
    if (held < 0) return;
    const SFamilyMineKind& kind = MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(held)];
    // The amounts come from the table of kinds, as in ReloadFamilyBack, and not from the event.
    // Listeners get a pointer to this local list, so they must not keep it.
    const std::vector<SReward> rewards = {{kRewardGold, kind.dailyMoney}, {kRewardDiamonds, kind.dailyDiamonds}};
    Broadcast(CEV_REWARDS, &rewards, "UI_MINING_FAMILY_DAY_REWARD_OK");
}

}  // namespace

void ShowFamilyMines(CGameBaseLayer& hall) {
    if (!GetUser()) return;
    if (GetUser()->family.id == 0) {
        Confirm(&hall, LanStringFind("UI_MINING_FAMILY_NEED_FAMILY"), [] { Enter(kFuncFamily, kFuncMining); });
        return;
    }
    // A second tap, or the return from a fight, must not lay another panel over an open one.
    if (FindLayer()) return;
    if (const auto layer = create<CFamilyMinesLayer>()) hall.Add(layer, At(0, 0).Z(20).Tag(kLayerTag));
}

void CountToNextStep(Text& text, const std::string& format) {
    // The step tells the seconds left, while a countdown needs the moment of its end: 60 seconds
    // left at server time 1000 give 1060.
    const uint32_t end = GetServerTime() + FamilyMines()->GetNextStepTime().seconds;
    // At the end it starts itself again with the step that is next by then. The text is held by
    // reference and must live as long as its countdown; the format is copied.
    Countdown(text, end, format, [&text, format] { CountToNextStep(text, format); });
}

std::string FamilyMineProgress(const CFamilyMiningInfo& mine, uint64_t familyId) {
    // The cast cuts off decimals, and a share such as 0.29 can come out as 28.99 percent. The
    // small addition lifts it over the edge, so 29 shows and not 28, while one third still gives
    // 33.
    const auto percent = static_cast<int>((mine.GetFightJindu(familyId) + 0.0001) * 100);
    return FormatText(LanStringFind("UI_MINING_FAMILY_JIN_DU"), percent);
}
