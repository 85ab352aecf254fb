// Duels with players nearby. Both the challenger and a player who accepts are moved to the other game server. What they
// need to know is sent to them there, after the whole user.

#include "common/protocol/lbs.h"

#include <algorithm>
#include <list>
#include <map>

#include "common/battle/fighters.h"
#include "common/model/arithmetic.h"
#include "common/model/record/stored_fields.h"
#include "common/systems/arena/fighters.h"
#include "common/systems/lbs/lbs_fight_room.h"
#include "common/systems/shop/cost_type.h"
#include "common/world/game_host.h"
#include "localserver/fights/fights.h"
#include "localserver/people/best_line_up.h"
#include "localserver/people/neighbours.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr uint32_t kAnswerSeconds = 3;   // that a stand-in thinks about a challenge
constexpr uint32_t kRematchSeconds = 8;  // until the opponent asks for a return match, once the player is home

struct Challenge {
    uint64_t asker = 0;
    uint64_t target = 0;
    // Counted from the asking, so both journeys and the answer have to fit in it.
    uint32_t endTime = 0;
    uint32_t answerTime = 0;  // of a stand-in; 0 for none
    bool isTold = false;      // the target knows of it: the asker is at the other server
    bool isAccepted = false;  // and the target is on the way there
};

struct Duel {
    Duel(CGameUser& asker, CGameUser& target) : room(std::make_shared<LBSFightRoom>(asker, target)) {}

    std::shared_ptr<LBSFightRoom> room;
    // The challenger is at kOwnSide and the challenged at kEnemySide, the same order in which the
    // room gets its users.
    std::array<uint64_t, 2> roles{};  // by side
    UserCopy standIn;                 // one of the two may be
    // Null again after Close, which tells Tick that the entry can go.
    CMap* map = nullptr;
    // The state that TickDuel saw last. Begin sends the first one itself, so only a change from
    // here on is acted upon.
    int32_t toldState = LBSFightRoom::kFight;
};

struct Rematch {
    uint64_t standIn = 0;
    // 0 until the player is home from the duel, because the countdown starts only then.
    uint32_t time = 0;
    uint32_t day = 0;  // one is asked for each day
};

class Lbs : public Feature {
    bool Start() override {
        Serve(c2s_lbs::kEnterHall, &Lbs::EnterHall);
        Serve(c2s_lbs::kBuyNum, &Lbs::BuyNum);
        Serve(c2s_lbs::kFightAsk, &Lbs::Ask);
        Serve(c2s_lbs::kFightAnswer, &Lbs::Answer);
        Serve(c2s_lbs::kFightCancel, &Lbs::Cancel);
        return HasArenaMap("LBS");
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields("lbsFragment", user.lbs.fragments);
        fields("lbsFreeFights", user.lbs.freeFights);
        fields("lbsBoughtFights", user.lbs.boughtFights);
        fields.Block("lbsLineUp", user.lbs.lineUp);
    }

    void OnWholeUser(Player& player) override {
        player.Send(Hall(player, false));
        if (player.away) return Arrive(player);
        Rematch& rematch = m_rematches[player.roleId];
        // Set once, so that another whole user doesn't put the request off: a player who is home
        // at 1000 is asked from 1008 on. Players who are away have returned above, so the
        // countdown can't start at the other server.
        if (rematch.standIn != 0 && rematch.time == 0) rematch.time = GetServerTime() + kRematchSeconds;
    }
    void OnLinkLost(Player& player) override {
        Drop(player);
        if (Duel* duel = FindDuel(player.roleId)) Leave(*duel, player);
    }

    void Tick(uint32_t elapsedMs) override {
        // Challenges go first: a player whose challenge runs out here can be asked for a return
        // match in the same tick, and a duel that begins here gets its first tick below.
        AnswerChallenges();
        AskForRematches();
        for (auto duel = m_duels.begin(); duel != m_duels.end();) {
            TickDuel(*duel, elapsedMs);
            // TickDuel may have closed the duel, which is erased only here, where the iterator can
            // be moved on.
            duel = duel->map ? std::next(duel) : m_duels.erase(duel);
        }
    }

    // The hall.

    static Reply Hall(const Player& player, bool open) {
        // The flag goes back as the player sent it; it is false when the hall is sent unasked
        // after the whole user.
        const CGameUser& user = *player.user;
        return Reply(s2c_lbs::kHallEntered, CGsLBSMgr::CheckEnterHall(user), open, SDuelCounts(user), user.lbs.lineUp);
    }
    Reply EnterHall(Player& player, bool open) { return Hall(player, open); }

    Reply BuyNum(Player& player) {
        CGameUser& user = *player.user;
        if (const LBSError error = CGsLBSMgr::CheckBuy(user)) return Reply(s2c_lbs::kNumBought, error);
        // The price depends on the fights bought so far, so it is taken before the count goes up.
        // With 2 bought, the player pays the price for 2 and then has 3.
        user.RemoveDiamond(CGsLBSMgr::GetPrice(user));
        ++user.lbs.boughtFights;
        return Reply(s2c_lbs::kNumBought, Result<LBSError, SDuelCounts>{kLbsOk, SDuelCounts(user)});
    }

    // Challenges.

    Challenge* FindChallenge(uint64_t roleId) {
        const auto found = std::find_if(m_challenges.begin(), m_challenges.end(), [roleId](const Challenge& one) {
            return one.asker == roleId || one.target == roleId;
        });
        return found == m_challenges.end() ? nullptr : &*found;
    }
    void Forget(const Challenge& challenge) {
        // Compares addresses, so the argument must be the element in the list itself. The
        // reference is dead afterwards: callers send their messages or copy the roles first.
        m_challenges.remove_if([&challenge](const Challenge& other) { return &other == &challenge; });
    }
    void Tell(uint64_t roleId, const Reply& reply) const {
        if (Player* player = GetRealm().players.FindByRole(roleId)) player->Send(reply);
    }

    bool IsBusy(const Player& player) {
        return !player.IsConnected() || FindChallenge(player.roleId) ||
               GetRealm().features.Get<Fights>().IsEngaged(player);
    }

    // The conditions for both sides, from the challenge until the duel begins.
    static LBSError CheckFighter(const CGameUser& user, const LineUp& heroes) {
        // The test works because kLbsOk converts to false; every other result ends the check.
        if (const LBSError error = CGsLBSMgr::CheckEnterHall(user)) return error;
        if (const LBSError error = CGsLBSMgr::CheckEnterFight(user)) return error;
        return IsOwnTeam(user, heroes, CGsLBSMgr::GetLowestHeroLevel()) ? kLbsOk : kLbsUnreachable;
    }

    LBSError CheckAsk(const Player& player, const SDuelCall& call) {
        if (const LBSError error = CheckFighter(*player.user, call.lineUp)) return error;
        if (IsBusy(player) || call.opponentId == player.roleId) return kLbsUnreachable;
        int level = 0;
        if (const RoleSummary* standIn = GetRealm().standIns.Find(call.opponentId)) {
            level = standIn->level;
        } else {
            const Player* target = GetRealm().players.FindByRole(call.opponentId);
            if (!target || IsBusy(*target)) return kLbsUnreachable;
            level = target->user->GetLevel();
        }
        return level < CGsLBSMgr::GetFindLevel() ? kLbsOpponentLacksLevel : kLbsOk;
    }

    Reply Ask(Player& player, const SDuelCall& call) {
        if (const LBSError error = CheckAsk(player, call)) return Reply(s2c_lbs::kFightAsked, error);
        // Done before the challenge is stored, so a failed switch leaves nothing to undo.
        if (!GetRealm().players.Switch(player)) return Reply(s2c_lbs::kFightAsked, kLbsUnreachable);
        // Begin reads the line-up from the user, as the call is long gone by then.
        player.user->lbs.lineUp = call.lineUp;
        Challenge& challenge = m_challenges.emplace_back();
        challenge.asker = player.roleId;
        challenge.target = call.opponentId;
        challenge.endTime = GetServerTime() + kLbsAnswerSeconds;
        // The confirmation is sent by Arrive, once the player is at the other server.
        return Reply::None();
    }

    // The player has arrived on the other server, either to challenge somebody or to fight a challenger.
    void Arrive(Player& player) {
        Challenge* challenge = FindChallenge(player.roleId);
        if (!challenge) return;
        if (challenge->isAccepted) {
            // Only the target's arrival begins the duel; another whole user for the waiting asker
            // changes nothing. Begin removes the challenge, so it can't be used after this.
            if (challenge->target == player.roleId) Begin(*challenge);
        } else if (!challenge->isTold) {
            player.Send(s2c_lbs::kFightAsked, kLbsOk);
            TellTarget(*challenge, player.user->name, player.area.serverId);
        }
    }

    void TellTarget(Challenge& challenge, const std::string& asker, int32_t serverId) const {
        challenge.isTold = true;
        if (StandIns::HasId(challenge.target)) {
            const bool answers = TemperOf(GetRealm().standIns, challenge.target) != ETemper::kSilent;
            challenge.answerTime = answers ? GetServerTime() + kAnswerSeconds : 0;
            return;
        }
        Tell(challenge.target, Reply(s2c_lbs::kChallenged, SDuelChallenge{true, challenge.asker, asker, serverId}));
    }

    Reply Answer(Player& player, const SDuelCall& call) {
        Challenge* challenge = FindChallenge(player.roleId);
        // The asker must match too, so that a late answer to an earlier challenge doesn't settle
        // the present one.
        const bool isOpen = challenge && challenge->target == player.roleId && challenge->asker == call.opponentId &&
                            challenge->isTold && !challenge->isAccepted;
        // IsBusy can't be used here: it would find this very challenge and always say yes.
        const bool isFree = isOpen && !GetRealm().features.Get<Fights>().IsEngaged(player);
        // A call without a line-up is a refusal. It takes the error value here and so ends at
        // Refuse below.
        const LBSError error = isFree && call.hasLineUp ? CheckFighter(*player.user, call.lineUp) : kLbsUnreachable;
        if (!error && GetRealm().players.Switch(player)) {
            player.user->lbs.lineUp = call.lineUp;
            challenge->isAccepted = true;
            return Reply::None();
        }
        // An acceptance that fails counts as a refusal as well, so the asker isn't left waiting.
        if (isOpen) Refuse(*challenge);
        // The error is still kLbsOk if only the switch has failed, hence the second choice.
        // Somebody who has refused needs no answer.
        return call.hasLineUp ? Reply(s2c_lbs::kFightAsked, error ? error : kLbsUnreachable) : Reply::None();
    }

    void Refuse(const Challenge& challenge) {
        Tell(challenge.asker, Reply(s2c_lbs::kFightAnswered, false));
        Forget(challenge);
    }

    Reply Cancel(Player& player, uint64_t /*opponentId*/, int32_t /*serverId*/) {
        const Challenge* challenge = FindChallenge(player.roleId);
        if (challenge && challenge->asker == player.roleId) Withdraw(*challenge);
        return Reply::None();
    }
    // The player who has accepted is on the way to the other server, and must come back.
    void Withdraw(const Challenge& challenge) {
        Tell(challenge.target, challenge.isAccepted ? Reply(s2c_lbs::kFightAnswered, false)
                                                    : Reply(s2c_lbs::kFightCancelled, challenge.asker));
        Forget(challenge);
    }

    // One of the two has lost the connection: the window of the challenged player closes, and the challenger is
    // informed.
    void Drop(const Player& player) {
        const Challenge* challenge = FindChallenge(player.roleId);
        if (!challenge) return;
        if (challenge->target == player.roleId) Tell(challenge->asker, Reply(s2c_lbs::kFightAnswered, false));
        Withdraw(*challenge);
    }

    void AnswerChallenges() {
        const uint32_t now = GetServerTime();
        for (auto next = m_challenges.begin(); next != m_challenges.end();) {
            // Moves on before the challenge is handled, because Withdraw, Begin and Refuse all
            // remove it from the list. The other iterators of a std::list stay valid.
            Challenge& challenge = *next++;
            if (now >= challenge.endTime) {
                Tell(challenge.asker, Reply(s2c_lbs::kFightAnswered, false));
                Withdraw(challenge);
            } else if (challenge.answerTime != 0 && now >= challenge.answerTime) {
                if (TemperOf(GetRealm().standIns, challenge.target) == ETemper::kAccepts) {
                    Begin(challenge);
                } else {
                    Refuse(challenge);
                }
            }
        }
    }

    // The first stand-in that the player has fought today asks for a return match.
    void AskForRematches() {
        for (auto& [roleId, rematch] : m_rematches) {
            if (rematch.time == 0 || GetServerTime() < rematch.time) continue;
            const Player* player = GetRealm().players.FindByRole(roleId);
            // The time stays set, so a player who is offline, busy or without a fight left is
            // tried again in the next tick.
            if (!player || IsBusy(*player) || CGsLBSMgr::CheckEnterFight(*player->user)) continue;
            Challenge& challenge = m_challenges.emplace_back();
            challenge.asker = std::exchange(rematch.standIn, 0);
            rematch.time = 0;
            challenge.target = roleId;
            challenge.endTime = GetServerTime() + kLbsAnswerSeconds;
            TellTarget(challenge, GetRealm().standIns.Find(challenge.asker)->name, player->area.serverId);
        }
    }
    void NoteRematch(const Player& player, uint64_t standIn) {
        Rematch& rematch = m_rematches[player.roleId];
        if (std::exchange(rematch.day, player.user->days.lastReset) == player.user->days.lastReset) return;
        rematch.standIn = standIn;
    }

    // Duels.

    Duel* FindDuel(uint64_t roleId) {
        for (Duel& duel : m_duels) {
            // Falls back to the enemy side without a match, so the role is compared again below. A
            // side without a user in the room doesn't count: that fighter has left.
            const int side = duel.roles[kOwnSide] == roleId ? kOwnSide : kEnemySide;
            if (duel.roles[side] == roleId && duel.room->GetUser(side)) return &duel;
        }
        return nullptr;
    }

    // The real players among the two fighters.
    template <class Visit>
    void ForEachPlayer(const Duel& duel, Visit visit) const {
        for (const int side : {kOwnSide, kEnemySide}) {
            Player* player = GetRealm().players.FindByRole(duel.roles[side]);
            if (player && duel.room->GetUser(side) == player->user) visit(*player, side);
        }
    }

    void Begin(const Challenge& challenge) {
        // Copied first, because Forget destroys the challenge that the reference points to.
        const std::array<uint64_t, 2> roles = {challenge.asker, challenge.target};
        Forget(challenge);
        UserCopy standIn;
        std::array<CGameUser*, 2> users{};
        for (const int side : {kOwnSide, kEnemySide}) {
            if (StandIns::HasId(roles[side])) {
                standIn = StandIns::Copy(roles[side]);
                // Nobody has chosen heroes for the copy, so it gets its line-up here, where a
                // player's comes from Ask or Answer.
                standIn->lbs.lineUp = BestLineUp(*standIn);
                users[side] = standIn.get();
            } else if (const Player* player = GetRealm().players.FindByRole(roles[side])) {
                // Checked once more, since the user may have changed between the challenge and the
                // arrival. A failure leaves the side null, which calls the duel off for both.
                if (!CheckFighter(*player->user, player->user->lbs.lineUp)) users[side] = player->user;
            }
        }
        if (!users[kOwnSide] || !users[kEnemySide]) {  // one of them has done something else in the meantime
            for (const uint64_t roleId : roles) Tell(roleId, Reply(s2c_lbs::kFightAnswered, false));
            return;
        }

        Fights& fights = GetRealm().features.Get<Fights>();
        Duel& duel = m_duels.emplace_back(*users[kOwnSide], *users[kEnemySide]);
        duel.roles = roles;
        duel.map = fights.Open(CGsLBSMgr::GetMapId(), kMapDuel, duel.room->GetTimer());
        duel.room->EnterFight(*duel.map);
        ForEachPlayer(duel, [&](Player& player, int side) {
            CGameUser& user = *player.user;
            // With 0 free and 1 bought, a duel leaves -1 and 1.
            --user.lbs.freeFights;  // also below 0, because the bought ones decide the next price
            user.lbs.fightRoom = duel.room;
            if (standIn) NoteRematch(player, roles[1 - side]);
            player.Send(s2c_lbs::kFightAnswered, true);
            player.Send(s2c_lbs::kFightRoomInfo, duel.room->GetResult());
            fights.Join(player, *duel.map);
            player.Send(s2c_lbs::kFightRoomState, static_cast<LBSFightRoom::EState>(duel.room->GetState()));
        });
        // Moved only now, because the loop above tests the local copy to see whether a return
        // match is to be noted. The duel must keep it, as the room fights with that user.
        duel.standIn = std::move(standIn);
    }

    void TickDuel(Duel& duel, uint32_t elapsedMs) {
        duel.room->Tick(elapsedMs);
        // Compares the state before with the one now and stores the latter, so each change is
        // handled once.
        if (std::exchange(duel.toldState, duel.room->GetState()) == duel.room->GetState()) return;
        if (duel.room->IsClosed()) return Close(duel);
        ForEachPlayer(duel, [&duel](Player& player, int side) {
            // The result is the number of the winning side, so each player's own side tells
            // whether they have won.
            Pay(player, duel.room->GetResult() == side);
            player.Send(s2c_lbs::kFightRoomInfo, duel.room->GetResult());
            player.Send(s2c_lbs::kFightRoomState, static_cast<LBSFightRoom::EState>(duel.room->GetState()));
        });
    }

    static void Pay(Player& player, bool won) {
        player.user->AddCurrency(kCostLbs, CGsLBSMgr::GetScore(won));
        Count(player, Deed::kLbsFight, 0, 1);
    }

    void Leave(Duel& duel, Player& player) const {
        duel.room->LeaveFight(*player.user);
        GetRealm().features.Get<Fights>().Leave(player);
        if (duel.standIn) duel.room->LeaveFight(*duel.standIn);
        duel.room->CheckOver();
    }

    void Close(Duel& duel) const {
        // Players who left earlier are no longer in the room, so they are passed over.
        ForEachPlayer(duel, [&](Player& player, int) { Leave(duel, player); });
        GetRealm().features.Get<Fights>().Close(*std::exchange(duel.map, nullptr));
    }

    std::list<Challenge> m_challenges;
    std::list<Duel> m_duels;
    std::map<uint64_t, Rematch> m_rematches;  // by role
};

const FeatureEntry g_lbs("lbs", Make<Lbs>);

}  // namespace
}  // namespace localserver
