// The arena's hall: who can enter, how often, and who is the best.

#include "localserver/game/orvik.h"

#include <algorithm>
#include <tuple>

#include "common/data/orvik_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/record/stored_fields.h"

#include "common/model/user/user.h"
#include "common/systems/orvik/orvik_score.h"
#include "common/world/game_host.h"
#include "localserver/game/mail.h"

namespace localserver {

// Passes on what happens in the rooms and on the battlefields.
class Orvik::Ear : public qo_lib::QoObject {
public:
    // Listens for as long as it exists and hands each event to the arena, so the rooms need not
    // know who tells the clients about their changes. It keeps only a reference, so the arena must
    // outlive it.
    explicit Ear(Orvik& arena) : m_arena(arena) {
        Listen(EV_OrvikWaitMemberEnter, this, &Ear::OnEnter);
        Listen(EV_OrvikWaitChangeMember, this, &Ear::OnSeat);
        Listen(EV_OrvikWaitChangeOwner, this, &Ear::OnOwner);
        Listen(EV_OrvikFightRoomState, this, &Ear::OnState);
        Listen(EVENT_CRE_DIE, this, &Ear::OnDeath);
    }

private:
    void OnEnter(OrvikWaitRoom* room, int32_t seat) { m_arena.TellSeat(*room, seat); }
    void OnSeat(OrvikWaitRoom* room, int32_t seat) { m_arena.TellSeat(*room, seat); }
    void OnOwner(OrvikWaitRoom* room) { m_arena.TellOwner(*room); }
    void OnState(OrvikFightRoom* room, int32_t state) { m_arena.TellState(*room, state); }
    void OnDeath(CGameCreature* creature) { m_arena.HearOfDeath(*creature); }

    Orvik& m_arena;
};

// Defined here and not in the header because the arena owns its Ear through a smart pointer, and
// the complete type of Ear, which is needed to destroy it, is known only in this file.
Orvik::Orvik() = default;
Orvik::~Orvik() = default;

bool Orvik::Start() {
    Serve(c2s_orvik::kEnterHall, &Orvik::EnterHall);
    Serve(c2s_orvik::kEnterWait, &Orvik::EnterWait);
    Serve(c2s_orvik::kLeaveWait, &Orvik::LeaveWait);
    Serve(c2s_orvik::kStartFight, &Orvik::StartFight);
    Serve(c2s_orvik::kChangeHero, &Orvik::ChangeHero);
    Serve(c2s_orvik::kChangeState, &Orvik::ChangeState);
    Serve(c2s_orvik::kLeaveFight, &Orvik::LeaveFight);
    Serve(c2s_orvik::kGetTop, &Orvik::GetTop);
    Serve(c2s_orvik::kInvitePlayer, &Orvik::Invite);
    Serve(c2s_orvik::kInviteAgree, &Orvik::AgreeInvite);
    Serve(c2s_orvik::kKickPlayer, &Orvik::Kick);
    Serve(c2s_orvik::kBuyNum, &Orvik::BuyFight);
    Daily(CROSS_DAY_HOUR, &Orvik::PayRanks);
    // Events are heard only from here on. The name table comes last, and the arena counts as
    // started only if it could be loaded.
    m_ear = std::make_unique<Ear>(*this);
    return LoadTableFile(m_names, "nametable.csv", ETexts::kNone);
}

void Orvik::Keep(CGameUser& user, CStoredFields& fields) {
    // The score record is created if the user has none, so the fields below have a place to go.
    // The plain score is a copy and is set last, once the record holds its final value.
    SOrvikScore& record = Made(user.orvik.scoreRecord);
    fields("arenaScore", record.scores);
    fields("arenaScoreTime", record.time);
    fields("arenaPatches", user.orvik.patches);
    fields("arenaFreeFights", user.orvik.freeFights);
    fields("arenaBoughtFights", user.orvik.boughtFights);
    fields("arenaHero", user.orvik.heroSlot);
    user.orvik.score = record.scores;
}

void Orvik::Tick(uint32_t elapsedMs) {
    // The ids are collected first because a tick can remove rooms, even others than its own, which
    // would upset a loop over the map itself. Each room is looked up again, and one that has gone
    // is skipped.
    std::vector<uint32_t> rooms;
    for (const auto& [id, room] : m_rooms) rooms.push_back(id);
    for (const uint32_t id : rooms) {
        if (Room* room = FindRoom(id)) TickRoom(*room, elapsedMs);  // two of them may have met
    }
    TickFights(elapsedMs);
}

// An invitation or a shop may need it before the player has been in the hall.
void Orvik::OnWholeUser(Player& player) {
    player.Send(InfoOf(player));
}

void Orvik::OnNewDay(Player& player) {
    player.Send(InfoOf(player));
}

Reply Orvik::EnterHall(Player& player) {
    const OrvikError error = CGsOrvikMgr::CheckEnterHall(*player.user);
    if (error == kOrvikOk) player.Send(InfoOf(player));
    return Reply(s2c_orvik::kEnterHall, error);
}

Reply Orvik::InfoOf(const Player& player) const {
    const CGameUser::Orvik& own = player.user->orvik;
    // Rank 0 stands for no score. Otherwise it is the position in the list plus 1, so the third
    // entry gives 2 + 1 = 3. A player with a score whom the list does not contain gets the place
    // after the last: 21 behind 20 ranked roles.
    uint32_t rank = 0;
    if (own.score > 0) {
        const std::vector<RoleSummary> ranked = Rank(player.area);
        const auto isHe = [&player](const RoleSummary& role) { return role.id == player.roleId; };
        rank = static_cast<uint32_t>(std::find_if(ranked.begin(), ranked.end(), isHe) - ranked.begin() + 1);
    }
    return Reply(s2c_orvik::kInit,
                 SOrvikInfo{own.patches, own.score, own.freeFights, own.boughtFights, rank, own.heroSlot});
}

std::vector<RoleSummary> Orvik::Rank(const Area& area) const {
    std::vector<RoleSummary> ranked = GetRealm().people.All(area);
    ranked.erase(std::remove_if(ranked.begin(), ranked.end(), [](const auto& role) { return role.arenaScore <= 0; }),
                 ranked.end());
    std::sort(ranked.begin(), ranked.end(), [](const RoleSummary& a, const RoleSummary& b) {
        // The sides are swapped for the score only, so higher scores come first. Among equals the
        // earlier time wins: 50 points at time 100 stand before 50 at time 200. The id settles the
        // rest, so the order is the same at every call.
        return std::tie(b.arenaScore, a.arenaTime, a.id) < std::tie(a.arenaScore, b.arenaTime, b.id);
    });
    return ranked;
}

Reply Orvik::GetTop(Player& player) {
    SOrvikTop top{true, {}};
    for (const RoleSummary& role : Rank(player.area)) {
        if (top.rows.size() == kOrvikTopSize) break;
        top.rows.push_back(
            {role.name, role.arenaTime, static_cast<uint32_t>(role.arenaScore), static_cast<uint16_t>(role.level)});
    }
    return Reply(s2c_orvik::kGetTop, top);
}

// Today's purchases keep counting from 0, however many fights are left, because they decide the next price.
Reply Orvik::BuyFight(Player& player) {
    CGameUser& user = *player.user;
    // Every way out answers with the current numbers, and only a lack of diamonds adds an error.
    // The price is read before the purchase is counted, because the count decides it.
    if (user.orvik.boughtFights >= user.GetMaxOrvikBuyNum()) return InfoOf(player);
    const int price = CGsOrvikMgr::GetBuyPrice(user);
    if (user.data.diamonds < price) {
        player.Send(s2c_orvik::kBuyNum, kOrvikLacksDiamonds);
        return InfoOf(player);
    }
    user.RemoveDiamond(price);
    ++user.orvik.boughtFights;
    return InfoOf(player);
}

void Orvik::PayRanks() {
    for (const Area& area : kAreas) {
        if (area.listedAs != area.serverId) continue;  // its players belong to another one
        int rank = 0;
        for (const RoleSummary& role : Rank(area)) {
            const SOrvikRewardInfo* reward = ResFindOrvikRewardInfo(++rank);
            if (!reward) break;
            if (StandIns::HasId(role.id)) continue;
            Letter letter{"TOLD_MAIL_ARENA", "TOLD_MAIL_ARENA_TEXT|" + std::to_string(rank), RewardsOf(*reward)};
            letter.orvikPatches = reward->orvikPoints;
            GetRealm().features.Get<Mail>().Post(role.id, letter);
        }
    }
}

const FeatureEntry g_orvik("orvik", Make<Orvik>);

}  // namespace localserver
