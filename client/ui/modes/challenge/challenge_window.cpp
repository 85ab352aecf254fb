// The time-limited challenge of a new player: five targets, one after the other, and the fight against the next.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/line_up/line_up.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/challenge/challenge_rules.h"
#include "common/world/events.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 60, kTargets = 6, kFirstTarget = 7, kCover = 53, kTick = 54,
    kText = 42, kTimeLeft = 45, kLevelCaption = 44, kLevel = 46, kFight = 48,
    kSpoils = 27, kFirstSpoil = 30,
};
// clang-format on

constexpr int kShownSpoils = 6;
constexpr float kTextWidth = 800;

class CGameKUSO : public CGameBaseLayer {
public:
    bool init() override;
    void OverLoad();

private:
    void GetItemShow(int32_t stageId);
    void TouchEventImage_Click();

    // The target to be fought now, refilled by each OverLoad and empty when none is left. The
    // fight button takes its stage from here.
    SKUSO_Info m_current;
};

const RegisterWindow<CGameKUSO> window(kFuncChallenge);

const RegisterReactions reactions("challenge", [](CReactions& on) {
    // The window is looked up at each event, since it may be closed by then.
    const auto refresh = [] {
        if (auto* challenge = FindWindow<CGameKUSO>(kFuncChallenge)) challenge->OverLoad();
    };
    on.Event(CEV_CHALLENGE, refresh);
    on.Event(CEV_USER_UPDATED, refresh);
});

bool CGameKUSO::init() {
    LoadPlist({"res/plist/challenge.plist"});
    if (!GetUser() || !LoadLayout("res/kuso_1.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnTap(kFight, [this] { TouchEventImage_Click(); });
    OverLoad();
    return HasAllWidgets();
}

// Redraws the whole window from the user's progress. It runs from init and again on events, so
// everything it shows must be replaced and not added to.
void CGameKUSO::OverLoad() {
    if (!GetUser()) return;
    const int current = CurrentTarget(*GetUser());
    for (int target = 0; target < kKusoTargets; ++target) {
        // The cover lies on all targets but the current one, and the tick on those already beaten.
        // With current 2, targets 0 and 1 have both, 2 has neither, and 3 and 4 have the cover
        // alone.
        Show({kTargets, kFirstTarget + target, kCover}, target != current);
        Show({kTargets, kFirstTarget + target, kTick}, target < current);
    }
    // Emptied first, because GetKUSOInfo is not called once all targets are beaten. The last
    // target's text and stage would otherwise remain.
    m_current = {};
    const bool isLeft = current < kKusoTargets && GetKUSOInfo(current, m_current);
    SetText(kText, m_current.text);
    FitWidth(Get(kText), kTextWidth);
    SetText(kLevel, std::to_string(m_current.number));
    for (const int tag : {kLevelCaption, kLevel, kFight}) Show(tag, isLeft);
    GetItemShow(m_current.stageId);

    const bool isOver = App()->kusoEndTime <= GetServerTime();
    Show(kTimeLeft, !isOver);
    // After the end there is nothing to count down to, and the time stays hidden.
    if (isOver) return;
    Countdown(Get<Text>(kTimeLeft), App()->kusoEndTime, kClockFormat, [this] { Show(kTimeLeft, false); });
}

void CGameKUSO::GetItemShow(int32_t stageId) {
    const SNodeInfo* stage = BattleSystem() ? BattleSystem()->FindSubBattleInfo(stageId) : nullptr;
    for (int slot = 0; slot < kShownSpoils; ++slot) {
        Widget& place = Get({kSpoils, kFirstSpoil + slot});
        // The slots are reused by each refresh, so the old icon has to go even when no new one
        // follows.
        place.RemoveChildren();
        // A stage with two drops fills slots 0 and 1 and leaves the other four empty. An unknown
        // stage leaves all six empty.
        if (!stage || slot >= static_cast<int>(stage->dropPre.size())) continue;
        place.Add(CreateRewardIcon({stage->dropPre[slot], 1}), At(place.Middle()));
    }
}

// What the campaign's rules have against the fight is told as for its stages.
void CGameKUSO::TouchEventImage_Click() {
    if (!GetUser() || !BattleSystem()) return;
    // The time is checked at the tap, because the window may have been open since before the end.
    if (App()->kusoEndTime <= GetServerTime()) return ShowToast(LanStringFind("KUSO_ERROR_TIME"));
    // The targets are beaten in order, so the last one, index kKusoTargets - 1, stands for all of
    // them.
    if (GetUser()->IsKUSOFinished(kKusoTargets - 1)) return ShowToast(LanStringFind("KUSO_ERROR_COUNT"));
    // A result other than zero is a refusal and goes out as an event; zero falls through to the
    // choice of the line-up.
    if (const EBattleError error = BattleSystem()->CheckCanFight(GetUser(), m_current.stageId)) {
        return Broadcast(CEV_BATTLE_REFUSED, int{error});
    }
    ChooseLineUp({kLineUpGeneral, m_current.stageId, kMapStageLike});
}

}  // namespace
