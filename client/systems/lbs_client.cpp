/*
 * Leads the player through a duel with somebody else: the hall, the challenge, the answer and the
 * fight. Two people are kept apart: m_opponent, whom the player challenges, and m_challenger, the
 * latest call from another player. Send_ methods ask the server, and RC_ handlers store its
 * answers and raise CEV_ events for the windows. The line-up in the user's lbs data is set before
 * a challenge or an acceptance is sent, because ControlFirstHero reads it once the answer arrives.
 * Entering the world creates the fight room, and leaving it drops the room and any open call.
 */
#include "client/systems/lbs_client.h"

#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "common/data/columns.h"
#include "common/data/language.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

using qo_lib::qoLog;

QO_DEFINE_CLASS(CGsLBSMgrClt, CGsLBSMgr, 0)

qo_lib::QoEventDefine CEV_LBS_HALL("LbsHall", "");
qo_lib::QoEventDefine CEV_LBS_WAIT("LbsWait", "");
qo_lib::QoEventDefine CEV_LBS_WAIT_END("LbsWaitEnd", "");
qo_lib::QoEventDefine CEV_LBS_CANCELLED("LbsCancelled", "");
qo_lib::QoEventDefine CEV_LBS_ERROR("LbsError", "i");

namespace {

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    if (code != kLbsOk) Broadcast(CEV_LBS_ERROR, int{code});
    return code != kLbsOk;
}

}  // namespace

CGsLBSMgrClt* LBSSystem() {
    return FindSystem<CGsLBSMgrClt>(kLbsSystemName);
}

bool CGsLBSMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsLBSMgr::Init(config) || !ReadShowPositions(config)) return false;
    using Self = CGsLBSMgrClt;
    using namespace s2c_lbs;
    static const Command<Self> kCommands[] = {
        {kHallEntered, &Self::RC_EnterHall, "s2c_lbs_enter_hall_back"},
        {kNumBought, &Self::RC_BuyNum, "s2c_lbs_buy_num_back"},
        {kChallenged, &Self::RC_AcrossFightAsk, "s2c_lbs_across_fight_ask"},
        {kFightAsked, &Self::RC_FightAskBack, "s2c_lbs_fight_ask_back"},
        {kFightAnswered, &Self::RC_FightAnswerBack, "s2c_lbs_fight_answer_back"},
        {kFightRoomState, &Self::RC_FightRoomState, "s2c_lbs_fight_room_state"},
        {kFightRoomInfo, &Self::RC_FightRoomInfo, "s2c_lbs_fight_room_info"},
        {kFightCancelled, &Self::RC_FightCancel, "s2c_lbs_fight_cancel"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_EnterWorld);
    Listen(EVENT_CRE_LEAVEWORLD, this, &Self::Event_LeaveWorld);
    Listen(EVENT_USER_RECONNECT, this, &Self::Event_Reconnect);
    Listen(EV_LBSFightRoomState, this, &Self::Event_FightRoomState);
    return true;
}

bool CGsLBSMgrClt::ReadShowPositions(const qo_lib::QoIni& config) {
    constexpr char kFault[] = "client_game.ini LBS station count must be %d!";
    // The setting lists places parted by "|", each an x and a y parted by a comma, as in
    // "120,80|200,80".
    const std::vector<std::string> points = SplitList<std::string>(config["LBS"]["showPos"].value, "|");
    if (points.size() != m_showPositions.size()) {
        // One text serves both errors: here the number is the count of places, further down it is
        // the 2 numbers that each place needs.
        qoLog().Error(kFault, kShownPlayers);
        return false;
    }
    for (size_t i = 0; i < points.size(); ++i) {
        const std::vector<float> numbers = SplitList<float>(points[i], ",");
        if (numbers.size() != 2) {
            qoLog().Error(kFault, 2);
            return false;
        }
        m_showPositions[i] = {numbers[0], numbers[1]};
    }
    return true;
}

void CGsLBSMgrClt::Send_EnterHall(bool open) const {
    // Opening the hall and refreshing its data are separate commands, and both carry the flag.
    Ask(open ? c2s_lbs::kEnterHall : c2s_lbs::kUpdateHall, open);
}

void CGsLBSMgrClt::Send_BuyNum() const {
    Ask(c2s_lbs::kBuyNum);
}

void CGsLBSMgrClt::Send_FightAsk(const LineUp& heroes) const {
    if (!GetUser()) return;
    // Kept before the request goes out, since RC_FightAskBack takes the first hero to control from
    // here.
    GetUser()->lbs.lineUp = heroes;
    Ask(c2s_lbs::kFightAsk, SDuelCall{true, m_opponent.id, m_opponent.serverId, heroes});
}

void CGsLBSMgrClt::Send_FightAnswer(const std::optional<LineUp>& heroes) {
    if (!GetUser() || !m_challenger) return;
    // The exchange empties m_challenger while handing over the duelist. A second call then stops
    // at the test above, so one challenge can't be answered twice.
    const SDuelist who = std::exchange(m_challenger, std::nullopt)->who;
    if (heroes) GetUser()->lbs.lineUp = *heroes;
    // A refusal sends false with an empty line-up and leaves the stored one as it was.
    Ask(c2s_lbs::kFightAnswer, SDuelCall{heroes.has_value(), who.id, who.serverId, heroes.value_or(kEmptyLineUp)});
}

// The server also takes the closed connection for a cancel: the request may be lost with it.
void CGsLBSMgrClt::Send_FightCancel() const {
    if (!GetUser()) return;
    Ask(c2s_lbs::kFightCancel, m_opponent.id, m_opponent.serverId);
    GoHome();
}

void CGsLBSMgrClt::GoHome() {
    Broadcast(CEV_GO_HOME);
}

// The first success clears isPending, but m_challenger stays because the answer still needs it. On
// a fight map the flag is left alone, so the challenge can be shown after the fight.
bool CGsLBSMgrClt::OpenFightAsk() {
    if (!m_challenger || !m_challenger->isPending || FightMap()) return false;
    m_challenger->isPending = false;
    return true;
}

bool CGsLBSMgrClt::HasFightAskWaiting() const {
    // The deadline itself is already too late: with answerBy at 1030, a server time of 1029 gives
    // true and 1030 gives false.
    return m_challenger && m_challenger->isPending && GetServerTime() < m_challenger->answerBy;
}

void CGsLBSMgrClt::ControlFirstHero() const {
    // Needs a user, which is not tested here. Both callers are handlers that are given one.
    GetUser()->SetServerFightHero(GetUser()->GetHeroes().GetHero(GetUser()->lbs.lineUp[0]));
}

// Messages from the server.

void CGsLBSMgrClt::RC_EnterHall(CGameUser& user, LBSError code, bool open, const SDuelCounts& counts,
                                const LineUp& lineUp) {
    // Counts and line-up are stored even if the code is a refusal.
    counts.CopyTo(user);
    user.lbs.lineUp = lineUp;
    App()->Location().UpdataBaiduPos();
    // For a mere refresh, open is false and IsRefused isn't even called, so neither an error nor
    // the hall appears.
    if (open && !IsRefused(code)) Broadcast(CEV_LBS_HALL);
}

void CGsLBSMgrClt::RC_BuyNum(CGameUser& user, const Result<LBSError, SDuelCounts>& counts) {
    if (IsRefused(counts.code)) return;
    counts.value.CopyTo(user);
    Broadcast(CEV_LBS_HALL);
}

void CGsLBSMgrClt::RC_AcrossFightAsk(CGameUser& user, const SDuelChallenge& challenge) {
    const SDuelist who{challenge.challengerId, challenge.name, challenge.serverId};
    // A new call replaces an older one, and its time to answer starts on arrival. isChallenge
    // becomes isPending, so a call without it is kept but not offered by OpenFightAsk.
    m_challenger = SChallenge{who, GetServerTime() + kLbsAnswerSeconds, challenge.isChallenge};
    // OpenFightAsk shows nothing on a fight map, so a player in a fight gets at least this
    // message.
    if (challenge.isChallenge && FightMap()) {
        user.SysMsg(FormatText(LanStringFind("UI_LBS_FIGHT_TITLE"), who.name), kSysMsgCenter);
    }
}

void CGsLBSMgrClt::RC_FightAskBack(CGameUser&, LBSError code) {
    if (IsRefused(code)) return;
    if (FightMap()) {  // begun while the other server took its time
        Send_FightCancel();
    } else {
        ControlFirstHero();
        Broadcast(CEV_LBS_WAIT);
    }
}

void CGsLBSMgrClt::RC_FightAnswerBack(CGameUser&, bool accepted) {
    // Raised for either answer and before anything else, so that the waiting ends even when an
    // error follows.
    Broadcast(CEV_LBS_WAIT_END);
    if (!accepted) Broadcast(CEV_LBS_ERROR, int{kLbsGaveUp});
    // An accepted duel is also given up, without an error text, if another fight has begun
    // meanwhile.
    if (accepted && !FightMap()) {
        ControlFirstHero();
    } else {
        GoHome();
    }
}

void CGsLBSMgrClt::RC_FightRoomState(CGameUser& user, LBSFightRoom::EState state) {
    // The room exists only between entering and leaving the world; a state that comes outside that
    // time is dropped.
    if (user.lbs.fightRoom) user.lbs.fightRoom->FollowState(state);
}

void CGsLBSMgrClt::RC_FightRoomInfo(CGameUser& user, int8_t result) {
    if (user.lbs.fightRoom) user.lbs.fightRoom->SetResult(result);
}

void CGsLBSMgrClt::RC_FightCancel(CGameUser&, uint64_t challengerId) {
    // A late cancel must not remove a newer call: if 7 called and then 9, a cancel from 7 leaves
    // the call of 9 open.
    if (!m_challenger || m_challenger->who.id != challengerId) return;
    m_challenger.reset();
    Broadcast(CEV_LBS_CANCELLED);
}

void CGsLBSMgrClt::Event_EnterWorld(CGameCreature* creature) {
    // The event comes with a creature of some kind, and the cast lets only users through.
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (!user) return;
    if (!user->lbs.fightRoom) user->lbs.fightRoom = std::make_shared<LBSFightRoom>();
    // Fetches the counts and the line-up without opening the hall.
    Send_EnterHall(false);
}

void CGsLBSMgrClt::Event_LeaveWorld(CGameCreature* creature) {
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (!user) return;
    user->lbs.fightRoom.reset();
    m_challenger.reset();
}

// When the old connection was lost, the servers cancelled all challenges to and from the player.
void CGsLBSMgrClt::Event_Reconnect(CGameUser* /*user*/) {
    // The exchange also tells whether a call was open, so the event is raised only if there was
    // something to cancel.
    if (std::exchange(m_challenger, std::nullopt)) Broadcast(CEV_LBS_CANCELLED);
}

void CGsLBSMgrClt::Event_FightRoomState(LBSFightRoom* /*room*/, int32_t state) {
    static constexpr std::pair<int32_t, EServerFightStep> kSteps[] = {
        {LBSFightRoom::kFight, kServerFightRuns},
        {LBSFightRoom::kDecided, kServerFightDecided},
        {LBSFightRoom::kTimeUp, kServerFightTimeUp},
        {LBSFightRoom::kBroken, kServerFightBroken},
    };
    for (const auto& [known, step] : kSteps) {
        // A state that is not in the table raises no event.
        if (known == state) Broadcast(CEV_SERVER_FIGHT, int{step});
    }
}
