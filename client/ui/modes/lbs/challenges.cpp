// The two windows that count down to the end of a challenge: one for the player's own, and one for somebody else's.

#include "client/core/reactions.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/windows.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/lbs/errors.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// Both layouts use tag 26: in the waiting window it cancels the challenge, in the asking window it
// agrees to it.
enum WidgetTag { kAnswer = 26, kTitle = 50, kTime = 52, kRefuse = 62 };

constexpr float kTitleWidth = 440;

// Whatever ends it, a tap or the time, ends it once.
class CLbsCountdown : public CGameBaseLayer {
protected:
    // Fails before any countdown has begun if there is no user or no layout. The time running out
    // goes through End just as a tap does, so the two compete for the same flag.
    bool Fill(const char* layout, const char* titleKey, const std::string& name, const char* timeKey,
              uint32_t endTime) {
        if (!GetUser() || !LoadLayout(layout)) return false;
        SetText(kTitle, FormatText(LanStringFind(titleKey), name));
        FitWidth(Get(kTitle), kTitleWidth);
        Countdown(
            *this, endTime,
            [this, timeKey](uint32_t seconds) { SetText(kTime, FormatText(LanStringFind(timeKey), seconds)); },
            [this] { End([this] { OnTimeOut(); }); });
        return true;
    }
    // The exchange sets the flag and returns its former value, so the first caller passes and
    // later ones leave at once. The countdown is stopped and the closing requested before how
    // runs, because how may open another window or leave for home.
    void End(const std::function<void()>& how) {
        if (std::exchange(m_hasEnded, true)) return;
        StopCountdown(*this);
        CloseSoon();
        how();
    }

private:
    virtual void OnTimeOut() = 0;

    bool m_hasEnded = false;
};

// The player waits for an answer on the other game server, and goes home when there is none.
class CGamLBSFightWaitUI : public CLbsCountdown {
public:
    bool init() override {
        if (!LBSSystem() || !Fill("res/lbsfight_fight.ExportJson", "UI_LBS_WAIT_TITLE", LBSSystem()->GetOpponent().name,
                                  "UI_LBS_WAIT_TIME", GetServerTime() + kLbsAnswerSeconds)) {
            return false;
        }
        // A tap tells the server that the challenge is cancelled, whereas the time running out
        // sends no cancellation and only goes home.
        OnTap(kAnswer, [this] { End([] { LBSSystem()->Send_FightCancel(); }); });
        return HasAllWidgets();
    }

private:
    void OnTimeOut() override { CGsLBSMgrClt::GoHome(); }
};

// Somebody nearby has challenged the player.
class CGamLBSFightAskUI : public CLbsCountdown {
public:
    bool init() override {
        const SDuelist* challenger = LBSSystem() ? LBSSystem()->GetChallenger() : nullptr;
        // The end time comes from the duel system with the challenge and isn't counted from the
        // opening of this window.
        if (!challenger || !Fill("res/lbsfight_fight_answer.ExportJson", "UI_LBS_FIGHT_TITLE", challenger->name,
                                 "UI_LBS_FIGHT_TIME", LBSSystem()->GetAnswerTime())) {
            return false;
        }
        OnTap(kAnswer, [this] { End(Agree); });
        OnTap(kRefuse, [this] { End(Refuse); });
        return HasAllWidgets();
    }

private:
    static void Refuse() { LBSSystem()->Send_FightAnswer(std::nullopt); }
    // Opening the line-up is the one path that sends no answer here: the answer then comes from
    // the line-up, when it starts or is closed. On the other paths the challenge is refused, so
    // the challenger isn't left waiting. If the line-up fails to open, the error is still kLbsOk
    // and no text appears.
    static void Agree() {
        const CGameUser& user = *GetUser();
        LBSError error = CGsLBSMgr::CheckEnterFight(user);
        // This is the same level that the challenger's card demands of an opponent before a
        // challenge.
        if (error == kLbsOk && user.GetLevel() < CGsLBSMgr::GetFindLevel()) error = kLbsOpponentLacksLevel;
        if (error == kLbsOk && ChooseLineUp({kLineUpDuelAnswer})) return;
        ShowLbsError(error);
        Refuse();
    }

    void OnTimeOut() override { Refuse(); }
};

const RegisterWindow<CGamLBSFightWaitUI> waitWindow(kFuncDuelWait);
const RegisterWindow<CGamLBSFightAskUI> askWindow(kFuncDuelAsk);

// Does nothing when the window isn't there, so the events below may come after the player has
// already closed it.
void Close(EFUNC_TYPE id) {
    if (CGameBaseLayer* window = FindWindow(id)) window->CloseUI();
}

const RegisterReactions reactions("lbs challenges", [](CReactions& on) {
    on.Event(CEV_LBS_WAIT, [] { OpenWindow(kFuncDuelWait); });
    on.Event(CEV_LBS_WAIT_END, [] { Close(kFuncDuelWait); });
    on.Event(CEV_LBS_CANCELLED, [] { Close(kFuncDuelAsk); });
    // the player is home again, and nobody will answer there
    on.Event(EVENT_USER_RECONNECT, [] { Close(kFuncDuelWait); });
});

}  // namespace
