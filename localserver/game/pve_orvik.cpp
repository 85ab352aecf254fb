// The ladder. Everybody on it leaves a defence, which others can fight at any time: their heroes against copies of the
// defender's, all controlled by their AI. Beating a player with a better rank gives you that rank.

#include "common/protocol/pve_orvik.h"

#include <algorithm>
#include <list>
#include <map>

#include "common/data/orvik_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "common/world/game_host.h"
#include "localserver/fights/fights.h"
#include "localserver/game/mail.h"
#include "localserver/people/best_line_up.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr int kFarthestOpponent = 12;  // ranks above the player
// Report removes the oldest one before it adds another.
constexpr size_t kKeptReports = 10;
constexpr uint32_t kSecondsToRevenge = 60;

// The players of an area, the best first.
struct Ladder {
    bool Serialize(QoPacket& packet) {
        SerializeList<uint16_t>(packet, roles, [&packet](uint64_t& role) { packet << role; });
        return !packet.IsError();
    }
    int RankOf(uint64_t roleId) const {  // 0 for none
        const auto found = std::find(roles.begin(), roles.end(), roleId);
        return found == roles.end() ? 0 : static_cast<int>(found - roles.begin()) + 1;
    }
    // Ranks count from 1, so rank 1 is roles[0]. The caller must pass a rank from 1 to the size of
    // the list, and so not the 0 that RankOf gives for an absent role.
    uint64_t At(int rank) const { return roles[rank - 1]; }

    std::vector<uint64_t> roles;
};

// What the ladder knows about a player, who may be in the game or not.
struct Entry {
    // The parts of a stored entry follow each other in this order, so a changed order would no
    // longer match what was saved before.
    bool Serialize(QoPacket& packet) {
        info._SerializeBaseDB(packet);
        info._SerializeSelfHero(packet);
        info._SerializeHeroInfo(packet);
        info._SerializeMark(packet);
        info._SerializeGroup(packet);
        info._SerializeFightInfo(packet);
        return !(packet << info.vipLevel << revengeDay).IsError();
    }

    PveOrvikTopInfo info;
    uint32_t revengeDay = 0;  // the last day on which a beaten opponent came back for revenge
};

struct Fight {
    const Area* area = nullptr;
    uint64_t attackerId = 0;
    uint64_t defenderId = 0;
    UserCopy attacker;  // only for a stand-in, who attacks for revenge
    std::shared_ptr<PveOrvikFightRoom> room;
    CMap* map = nullptr;
    // Set at the first state change that arrives from the room, so that later ones can't swap
    // ranks or write reports again.
    bool isSettled = false;
};

struct Revenge {
    uint64_t attackerId;
    uint64_t defenderId;
    uint32_t time;
};

// The opponents that a player has been shown, by their ranks at that time.
struct Found {
    // A role of 0 marks an unused place, when there were fewer than three players to choose from.
    std::array<std::pair<uint64_t, int>, 3> opponents{};
    int ownRank = 0;
};

int Setting(const char* key) {
    return CGsPveOrvikMgr::Setting(key);
}

// One opponent from each third of the players slightly above. Near the top, players below are added.
std::vector<int> ChooseRanks(int own, int last, int farthest) {
    std::vector<int> ranks;
    // With an own rank of 20 and a farthest of 12, these are the ranks 8 to 19. The thirds are
    // then 8 to 11, 12 to 15 and 16 to 19, and one rank is drawn from each.
    for (int rank = std::max(1, own - farthest); rank < own; ++rank) ranks.push_back(rank);
    // This fills up to three candidates: rank 2 gets 1, 3 and 4, and rank 1 gets 2, 3 and 4.
    for (int rank = own + 1; rank <= last && ranks.size() < 3; ++rank) ranks.push_back(rank);
    std::vector<int> chosen;
    const auto count = static_cast<int>(ranks.size());
    for (int third = 0; third < 3; ++third) {
        const int from = count * third / 3;
        const int to = count * (third + 1) / 3 - 1;
        // With fewer than three candidates some thirds are empty. For two, the first third runs
        // from 0 to -1 and is skipped, while the others give index 0 and index 1, so nobody is
        // chosen twice.
        if (from <= to) chosen.push_back(ranks[RandomNumber(from, to)]);
    }
    return chosen;
}

class PveOrvik : public Feature {
    bool Start() override {
        Serve(c2s_pve_orvik::kEnterHall, &PveOrvik::EnterHall);
        Serve(c2s_pve_orvik::kSearch, &PveOrvik::Search);
        Serve(c2s_pve_orvik::kBuyFight, &PveOrvik::BuyFight);
        Serve(c2s_pve_orvik::kEndCoolDown, &PveOrvik::EndCoolDown);
        Serve(c2s_pve_orvik::kFight, &PveOrvik::BeginFight);
        Serve(c2s_pve_orvik::kLeaveFight, &PveOrvik::LeaveFight);
        Serve(c2s_pve_orvik::kGetReports, &PveOrvik::GetReports);
        Serve(c2s_pve_orvik::kSetDefence, &PveOrvik::SetDefence);
        Serve(c2s_pve_orvik::kGetRanking, &PveOrvik::GetRanking);
        // Report broadcasts this event when a player's best rank improves, and the payment follows
        // from there.
        Relay(EV_PVEMAXTopChange, &PveOrvik::PayNewBest);
        Daily(Setting("send_reward_time"), &PveOrvik::PayRanks);
        // The owner must be set before the listener is registered, because OnState calls through
        // it.
        m_listener.owner = this;
        Listen(EV_PVEFightRoomState, &m_listener, &StateListener::OnState);
        return true;
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        // The values are stored one after another in this order, so a change of order or type
        // would not fit the blocks saved before.
        fields.Form("pveOrvik", [&ladder = user.pveOrvik](QoPacket& block) {
            block << ladder.fights << ladder.boughtFights << ladder.coolDownEnd << ladder.attack << ladder.defence;
        });
    }

    // BeginFight sets the end to the current time plus cool_time, so an end further ahead than
    // that can't come from a fight under the present clock.
    void OnEnter(Player& player) override { EndFalseFuture(player.user->pveOrvik.coolDownEnd, Setting("cool_time")); }
    void OnWholeUser(Player& player) override {
        const int32_t patches = player.user->pveOrvik.patches;
        if (patches != 0) player.Send(s2c_sync::kPveOrvikPatch, patches, int32_t{0});
    }
    void OnNewDay(Player& player) override { TellFights(player); }
    void OnLinkLost(Player& player) override {
        // The fight is left before the copy is made, because Refresh keeps the old copy while a
        // hero of the defence is on a map. The test for an entry keeps players who have never been
        // on the ladder from getting one.
        LeaveFight(player);
        if (m_entries.count(player.roleId)) Refresh(player);
    }

    void Tick(uint32_t elapsedMs) override {
        for (auto fight = m_fights.begin(); fight != m_fights.end();) {
            fight->room->Tick(elapsedMs);
            // Nobody watches a revenge, so nobody leaves it.
            const bool isOver = fight->room->IsClosed() || (fight->attacker && !fight->room->IsFighting());
            // End erases the fight and returns the one after it, so the iterator must not be
            // advanced again.
            fight = isOver ? End(fight) : std::next(fight);
        }
        TakeRevenge();
    }

    // The players and their places.

    Ladder& LadderOf(const Area& area) {
        Ladder& ladder = m_ladders[area.listedAs];
        if (!ladder.roles.empty()) return ladder;
        std::vector<RoleSummary> people = GetRealm().standIns.All();
        std::stable_sort(people.begin(), people.end(),
                         [](const RoleSummary& a, const RoleSummary& b) { return a.bestCombat > b.bestCombat; });
        for (const RoleSummary& person : people) {
            if (person.level >= Setting("enter_hall_level")) ladder.roles.push_back(person.id);
        }
        return ladder;
    }

    // A player who hasn't been here yet gets the last rank.
    Ladder& Enlist(Player& player) {
        Ladder& ladder = LadderOf(player.area);
        // On a ladder of 500, a newcomer gets rank 501, which is also his best rank so far, so his
        // first improvement is measured from there. His defence is chosen here too, because
        // Refresh below copies it.
        if (ladder.RankOf(player.roleId) == 0) {
            ladder.roles.push_back(player.roleId);
            player.user->pveOrvik.bestRank = static_cast<int32_t>(ladder.roles.size());
            player.user->pveOrvik.defence = BestLineUp(*player.user);
        }
        // This also runs for players already listed, so that others see and fight their present
        // state.
        Refresh(player);
        return ladder;
    }

    // Copies the player's current defence. The values of heroes in a fight are temporary, so the last copy is used
    // then.
    void Refresh(Player& player) {
        const LineUp& defence = player.user->pveOrvik.defence;
        const auto isFighting = [&player](int32_t slot) {
            const CGameNpc* hero = slot == kNoHero ? nullptr : player.user->GetHeroes().GetHero(slot);
            return hero && hero->GetMap();
        };
        PveOrvikTopInfo& info = m_entries[player.roleId].info;
        // Without an earlier copy there would be nothing to show or to fight, so the first one is
        // made even if a hero is fighting.
        const bool isCopied = !info.heroes.empty();
        if (isCopied && std::any_of(defence.begin(), defence.end(), isFighting)) return;
        info.SetUser(*player.user, defence);
    }

    PveOrvikTopInfo& InfoOf(uint64_t roleId) {
        if (!StandIns::HasId(roleId)) {
            if (Player* player = GetRealm().players.FindByRole(roleId)) Refresh(*player);
            return m_entries[roleId].info;
        }
        PveOrvikTopInfo& info = m_standIns[roleId];
        // An id of 0 means that no copy has been made. If none can be had now, the id stays 0 and
        // the next call tries again.
        if (info.id == 0) {
            const UserCopy user = StandIns::Copy(roleId);
            if (user) info.SetUser(*user, BestLineUp(*user));
        }
        return info;
    }
    PveOrvikTopInfo& InfoAt(const Ladder& ladder, int rank) {
        PveOrvikTopInfo& info = InfoOf(ladder.At(rank));
        // A rank left in the info may be out of date, since a won fight swaps only the roles in
        // the ladder. It is therefore written anew from the place that was asked for.
        info.rank = rank;
        return info;
    }

    // What the hall shows.

    void TellInfo(Player& player) {
        const SUserValues::PveOrvik& own = player.user->pveOrvik;
        const int32_t rank = LadderOf(player.area).RankOf(player.roleId);
        player.Send(s2c_pve_orvik::kInfo,
                    SPveOrvikInfo{m_entries[player.roleId].info.power, rank, own.bestRank, own.attack, own.defence});
    }
    static void TellFights(Player& player) {
        const SUserValues::PveOrvik& own = player.user->pveOrvik;
        player.Send(s2c_pve_orvik::kFights, SPveOrvikFights{own.fights, own.boughtFights, own.coolDownEnd});
    }
    void TellOpponents(Player& player) {
        SPveOrvikOpponents told;
        const auto& found = player.State<Found>().opponents;
        for (size_t i = 0; i < found.size(); ++i) {
            if (found[i].first == 0) continue;
            PveOrvikTopInfo& info = Made(told.opponents[i]);
            info = InfoOf(found[i].first);
            // This is the rank at the time of the search, not the current one. BeginFight compares
            // it with the rank that the client sends back and with the ladder.
            info.rank = found[i].second;
        }
        player.Send(s2c_pve_orvik::kOpponents, told);
    }

    Reply EnterHall(Player& player) {
        if (const PveOrvikError error = CGsPveOrvikMgr::CheckEnter(*player.user)) {
            return Reply(s2c_pve_orvik::kHallEntered, error);
        }
        // This must come before the rest: it gives a newcomer the rank that Find starts from and
        // the copy whose power TellInfo sends.
        const Ladder& ladder = Enlist(player);
        TellInfo(player);
        TellFights(player);
        // The opponents of the last search, as long as they have the same ranks. Otherwise nobody would pay for another
        // search.
        if (!AreFoundStill(player, ladder)) Find(player, ladder);
        TellOpponents(player);
        return Reply(s2c_pve_orvik::kHallEntered, kPveOrvikOk);
    }

    static bool AreFoundStill(Player& player, const Ladder& ladder) {
        const Found& found = player.State<Found>();
        // A Found that has not been filled has an own rank of 0, which no listed player has, so
        // the first visit leads to a search. A move by the player or by one of the opponents does
        // the same.
        return found.ownRank == ladder.RankOf(player.roleId) &&
               std::all_of(found.opponents.begin(), found.opponents.end(), [&ladder](const auto& opponent) {
                   return opponent.first == 0 || ladder.RankOf(opponent.first) == opponent.second;
               });
    }
    // Where the farthest would outgrow the player, only the nearer ones are chosen from: a newcomer can beat half of
    // those.
    void Find(Player& player, const Ladder& ladder) {
        Found& found = player.State<Found>() = {};
        found.ownRank = ladder.RankOf(player.roleId);
        // From rank 20 this is rank 8. If the player there has a higher level, the choice shrinks
        // from the ranks 8 to 19 to the ranks 14 to 19. Near the top, the bound keeps the rank
        // valid for At.
        const int farthestRank = std::max(1, found.ownRank - kFarthestOpponent);
        const bool isOutgrown = InfoOf(ladder.At(farthestRank)).level > player.user->GetLevel();
        const std::vector<int> ranks = ChooseRanks(found.ownRank, static_cast<int>(ladder.roles.size()),
                                                   isOutgrown ? kFarthestOpponent / 2 : kFarthestOpponent);
        // ChooseRanks gives at most one rank for each third, so they fit the three places. Those
        // left over keep the role 0.
        for (size_t i = 0; i < ranks.size(); ++i) found.opponents[i] = {ladder.At(ranks[i]), ranks[i]};
    }

    Reply Search(Player& player) {
        if (const PveOrvikError error = CGsPveOrvikMgr::CheckSearch(*player.user)) {
            return Reply(s2c_pve_orvik::kSearched, error);
        }
        player.user->RemoveDiamond(Setting("search_cost"));
        // A search can arrive before the player has entered the hall, so he is enlisted here too:
        // Find needs his rank.
        Find(player, Enlist(player));
        TellOpponents(player);
        return Reply(s2c_pve_orvik::kSearched, kPveOrvikOk);
    }

    Reply BuyFight(Player& player) {
        const PveOrvikError error = CGsPveOrvikMgr::CheckBuyNum(*player.user);
        if (!error) {
            // The price is asked for before the count goes up, so that a price depending on the
            // fights already bought is the one for this purchase.
            player.user->RemoveDiamond(CGsPveOrvikMgr::GetFightPrice(*player.user));
            ++player.user->pveOrvik.boughtFights;
            TellFights(player);
        }
        return Reply(s2c_pve_orvik::kFightBought, error);
    }

    // One that has just passed costs nothing.
    Reply EndCoolDown(Player& player) {
        // This refers to the user's own value, so TellFights below already sends the 0 written
        // here.
        uint32_t& end = player.user->pveOrvik.coolDownEnd;
        if (end > GetServerTime()) {
            if (const PveOrvikError error = CGsPveOrvikMgr::CheckCanCool(*player.user)) {
                return Reply(s2c_pve_orvik::kCoolDownEnded, error);
            }
            player.user->RemoveDiamond(Setting("cool_cost"));
        }
        end = 0;
        TellFights(player);
        return Reply(s2c_pve_orvik::kCoolDownEnded, kPveOrvikOk);
    }

    Reply GetReports(Player& player) {
        // Looking it up with find, unlike the index operator, leaves no empty entry behind for
        // such a player.
        const auto found = m_entries.find(player.roleId);  // nothing for a player who has never been here
        return Reply(s2c_pve_orvik::kReports, found == m_entries.end() ? PveOrvikTopInfo() : found->second.info);
    }

    Reply SetDefence(Player& player, const LineUp& heroes) {
        const Reply reply(s2c_pve_orvik::kDefenceSet);
        // This is checked before Enlist, which would otherwise put a player on the ladder who may
        // not enter the hall yet.
        if (CGsPveOrvikMgr::CheckEnter(*player.user)) return Refuse(player, "MSG_NOT_POSSIBLE", reply);
        Enlist(player);
        const bool isSound = IsOwnTeam(*player.user, heroes, Setting("enter_hero_level"));
        // An unsuitable team leaves the old defence in place. The player is told his info in both
        // cases, so a refused client gets back the defence that still holds.
        if (isSound) {
            player.user->pveOrvik.defence = heroes;
            Refresh(player);
        }
        TellInfo(player);
        return isSound ? reply : Refuse(player, "MSG_NOT_POSSIBLE", reply);
    }

    Reply GetRanking(Player& player) {
        const Ladder& ladder = LadderOf(player.area);
        SPveOrvikRanking ranking;
        ranking.hasPlayers = true;
        const auto count = static_cast<int>(std::min(ladder.roles.size(), SPveOrvikRanking::kSize));
        for (int rank = 1; rank <= count; ++rank) ranking.players.push_back(InfoAt(ladder, rank));
        return Reply(s2c_pve_orvik::kRanking, ranking);
    }

    // The fights.

    bool IsFighting(uint64_t roleId) const {
        return std::any_of(m_fights.begin(), m_fights.end(), [roleId](const Fight& fight) {
            // Both sides count as busy. A room that has stopped fighting no longer does, even if
            // its fight is still in the list because the attacker hasn't left.
            return fight.room->IsFighting() && (fight.attackerId == roleId || fight.defenderId == roleId);
        });
    }

    Reply BeginFight(Player& player, uint8_t index, int32_t rank, const LineUp& heroes) {
        const auto code = [](PveOrvikError error) { return Reply(s2c_pve_orvik::kFightBegun, error); };
        CGameUser& user = *player.user;
        if (const PveOrvikError error = CGsPveOrvikMgr::CheckCanFight(user)) return code(error);
        // Being engaged in a fight of another feature also keeps him from starting one here, since
        // Fights is asked and not only this ladder.
        if (GetRealm().features.Get<Fights>().IsEngaged(player)) return code(kPveOrvikSelfBusy);
        const Ladder& ladder = Enlist(player);
        const auto& found = player.State<Found>().opponents;
        const uint64_t opponent = index < found.size() ? found[index].first : 0;
        // The index and rank come from the client. The place must exist and be filled, the client
        // must have seen the same rank as in the last search, and the opponent must still hold it.
        // Otherwise the player gets new opponents at no cost, and neither a try nor a cool-down is
        // charged.
        if (opponent == 0 || found[index].second != rank || ladder.RankOf(opponent) != rank) {
            Find(player, ladder);
            TellOpponents(player);
            return code(kPveOrvikRankChanged);
        }
        if (IsFighting(opponent)) return code(kPveOrvikOpponentBusy);
        if (!IsOwnTeam(user, heroes, Setting("enter_hero_level"))) {
            return Refuse(player, "MSG_NOT_POSSIBLE", code(kPveOrvikSelfBusy));
        }

        // This must be set before Open, which passes the user to the room without a separate
        // line-up.
        user.pveOrvik.attack = heroes;
        const Fight* fight = Open(player.area, player.roleId, opponent, user);
        if (!fight) return code(kPveOrvikOpponentBusy);
        // The try and the cool-down are counted only now, so a fight for which no map could be
        // opened costs nothing.
        ++user.pveOrvik.fights;
        user.pveOrvik.coolDownEnd = GetServerTime() + static_cast<uint32_t>(Setting("cool_time"));
        TellFights(player);
        // The code goes out first, then the result, and then the player joins the map. The state
        // of the room is the reply, so it is read after all of these.
        player.Send(code(kPveOrvikOk));
        player.Send(s2c_pve_orvik::kResult, fight->room->GetResult());
        GetRealm().features.Get<Fights>().Join(player, *fight->map);
        return Reply(s2c_pve_orvik::kFightState, static_cast<PveOrvikFightRoom::EState>(fight->room->GetState()));
    }

    // The attacker's line-up is in the attacker's user.
    Fight* Open(const Area& area, uint64_t attackerId, uint64_t defenderId, CGameUser& attacker) {
        CMap* map = GetRealm().features.Get<Fights>().Open(Setting("mapid"), kMapPveOrvik, Setting("playtime") * 1000);
        // The map is opened before the fight is added, so a failure leaves nothing in the list to
        // clean up.
        if (!map) return nullptr;
        const Ladder& ladder = LadderOf(area);
        Fight& fight = m_fights.emplace_back();
        fight.area = &area;
        fight.attackerId = attackerId;
        fight.defenderId = defenderId;
        fight.map = map;
        // Both roles need a rank of at least 1 here, because InfoAt hands it on to At.
        const PveOrvikTopInfo& own = InfoAt(ladder, ladder.RankOf(attackerId));
        fight.room = std::make_shared<PveOrvikFightRoom>(attacker, own, InfoAt(ladder, ladder.RankOf(defenderId)));
        attacker.pveOrvik.fightRoom = fight.room;
        // The room is already in the listed fight at this point, so OnRoomState can find the fight
        // if entering it changes the state.
        fight.room->EnterFight(*map);
        return &fight;
    }

    Reply LeaveFight(Player& player) {
        const auto fight = std::find_if(m_fights.begin(), m_fights.end(), [&player](const Fight& running) {
            // This matches a fight that the player began himself. One in which he only defends
            // goes on without him.
            return running.attackerId == player.roleId && !running.attacker;
        });
        if (fight != m_fights.end()) End(fight);
        return Reply::None();
    }

    std::list<Fight>::iterator End(std::list<Fight>::iterator fight) {
        Fights& fights = GetRealm().features.Get<Fights>();
        // The fight is erased last, so a state change raised by leaving still finds it in
        // OnRoomState. The player leaves before the map is closed, as he is on it. He may also be
        // gone from the game, and then only the room and the map are cleared.
        fight->room->LeaveFight();
        Player* player = fight->attacker ? nullptr : GetRealm().players.FindByRole(fight->attackerId);
        if (player) fights.Leave(*player);
        fights.Close(*fight->map);
        return m_fights.erase(fight);
    }

    void OnRoomState(const PveOrvikFightRoom& room, int state) {
        const auto fight = std::find_if(m_fights.begin(), m_fights.end(),
                                        [&room](const Fight& running) { return running.room.get() == &room; });
        // Rooms are matched by their address, and a state from one without a fight in the list is
        // ignored.
        if (fight == m_fights.end()) return;
        Player* player = fight->attacker ? nullptr : GetRealm().players.FindByRole(fight->attackerId);
        const bool isWatching = player && player->IsConnected();
        // The flag is set before Settle runs, so an event raised meanwhile can't settle the fight
        // twice. The result goes to the player ahead of any changed rank, and the state comes
        // last.
        if (!std::exchange(fight->isSettled, true)) {
            if (isWatching) player->Send(s2c_pve_orvik::kResult, room.GetResult());
            Settle(*fight);
        }
        if (isWatching) player->Send(s2c_pve_orvik::kFightState, static_cast<PveOrvikFightRoom::EState>(state));
    }

    void Settle(const Fight& fight) {
        const bool isWon = fight.room->GetResult() == PveOrvikFightRoom::kAttackerWon;
        Ladder& ladder = LadderOf(*fight.area);
        const int own = ladder.RankOf(fight.attackerId);
        const int other = ladder.RankOf(fight.defenderId);
        // The ranks are those at the end of the fight, not at its start. Rank 20 beating rank 8
        // gains 12 and swaps the two. If the attacker stands better than the defender by then, the
        // difference is negative, the gain is 0 and both keep their places.
        const int gained = isWon ? std::max(own - other, 0) : 0;
        if (gained > 0) std::swap(ladder.roles[own - 1], ladder.roles[other - 1]);
        // The reports come after the swap, because Report reads the new rank from the ladder. In
        // the example above the defender's change is -12.
        Report(fight.attackerId, fight.room->GetAttackersReport(), isWon, gained);
        Report(fight.defenderId, fight.room->GetDefendersReport(), !isWon, -gained);
        if (isWon) PlanRevenge(fight);
    }
    void Report(uint64_t roleId, PveOrvikFightInfo report, bool isWon, int gained) {
        if (StandIns::HasId(roleId)) return;
        report.isWon = isWon;
        report.rankChange = gained;
        // The report is written whether or not the player is in the game, so he can find it later.
        // The best rank and the message need his user and are skipped without it.
        std::vector<PveOrvikFightInfo>& fights = m_entries[roleId].info.fights;
        if (fights.size() >= kKeptReports) fights.erase(fights.begin());
        fights.push_back(std::move(report));

        Player* player = GetRealm().players.FindByRole(roleId);
        if (!player) return;
        const int rank = LadderOf(player->area).RankOf(roleId);
        const int best = player->user->pveOrvik.bestRank;
        // A smaller number is a better rank. The new best is stored before the event goes out, so
        // the handlers of the event already find it in the user.
        if (rank < best) {
            player->user->pveOrvik.bestRank = rank;
            Broadcast(EV_PVEMAXTopChange, player->user, best, rank);
        }
        if (gained != 0) TellInfo(*player);
    }

    void PayNewBest(Player& player, CGameUser&, int32_t oldRank, int32_t newRank) {
        // Both ranks are passed counted from 0: an improvement from 20 to 8 asks for 19 and 7.
        const auto diamonds = static_cast<int32_t>(ResGetTotalDiamond(oldRank - 1, newRank - 1));
        player.Send(s2c_pve_orvik::kNewBest, SPveOrvikNewBest{oldRank, newRank, diamonds});
        if (diamonds > 0) player.user->AddDiamond(diamonds);
    }

    // The first stand-in that a player beats each day comes back for revenge.
    void PlanRevenge(const Fight& fight) {
        if (StandIns::HasId(fight.attackerId) || !StandIns::HasId(fight.defenderId)) return;
        const uint32_t today = GetNowDay(CROSS_DAY_HOUR);
        // The exchange stores today and gives the day before it, so a second win on the same day
        // ends here. The day changes at CROSS_DAY_HOUR, not at midnight as such.
        if (std::exchange(m_entries[fight.attackerId].revengeDay, today) == today) return;
        // The sides are swapped: the beaten defender becomes the attacker.
        m_revenges.push_back({fight.defenderId, fight.attackerId, GetServerTime() + kSecondsToRevenge});
    }

    void TakeRevenge() {
        const auto isDue = [this](const Revenge& revenge) {
            // If either side is fighting, the revenge is put off, not dropped, and is tried again
            // at a later tick.
            return revenge.time <= GetServerTime() && !IsFighting(revenge.attackerId) &&
                   !IsFighting(revenge.defenderId);
        };
        const auto due = std::find_if(m_revenges.begin(), m_revenges.end(), isDue);
        if (due == m_revenges.end()) return;
        // It is copied out because erasing invalidates the iterator. At most one revenge is taken
        // in a tick, and from here on it is gone even if the fight can't be opened.
        const Revenge revenge = *due;
        m_revenges.erase(due);
        // The lowest kServerIdBits bits of a role id hold its server id, which the remainder picks
        // out. This finds the area even when the player is not in the game.
        const Area* area = FindArea(static_cast<int>(revenge.defenderId % (1 << kServerIdBits)));
        UserCopy attacker = StandIns::Copy(revenge.attackerId);
        if (!area || !attacker || LadderOf(*area).RankOf(revenge.attackerId) == 0) return;
        attacker->pveOrvik.attack = BestLineUp(*attacker);
        if (Fight* fight = Open(*area, revenge.attackerId, revenge.defenderId, *attacker)) {
            // The copy has to last as long as the room that was opened with it, so it moves into
            // the fight. Its presence also tells Tick, End and OnRoomState that there is no player
            // behind the attack.
            fight->attacker = std::move(attacker);
        }
    }

    void PayRanks() {
        for (const auto& [area, ladder] : m_ladders) {
            for (int rank = 1; rank <= static_cast<int>(ladder.roles.size()); ++rank) {
                const SOrvikRewardInfo* row = ResFindPveOrvikRewardInfo(rank);
                if (!row || StandIns::HasId(ladder.At(rank))) continue;
                // The rank follows the name of the text after a bar: rank 3 gives
                // TOLD_MAIL_LADDER_TEXT|3.
                Letter letter{"TOLD_MAIL_LADDER", "TOLD_MAIL_LADDER_TEXT|" + std::to_string(rank), RewardsOf(*row)};
                letter.pveOrvikPatches = row->orvikPoints;
                GetRealm().features.Get<Mail>().Post(ladder.At(rank), letter);
            }
        }
    }

    // It receives the events of the rooms and hands them to the feature, which must outlive it; as
    // a member of the feature, it does not last longer.
    struct StateListener : qo_lib::QoObject {
        void OnState(PveOrvikFightRoom* room, int32_t state) { owner->OnRoomState(*room, state); }
        PveOrvik* owner = nullptr;
    };

    Stored<Ladder> m_ladders{*this, "ladders"};  // by the area's listedAs
    Stored<Entry> m_entries{*this, "entries"};   // by role; not of the stand-ins
    std::map<uint64_t, PveOrvikTopInfo> m_standIns;
    // It is a list because Open returns a pointer to its fight, which stays valid while others are
    // added or erased.
    std::list<Fight> m_fights;
    // These are held in memory alone, while the day in the entry is stored. A revenge still
    // waiting when the server stops is therefore not planned again by another win on that day.
    std::vector<Revenge> m_revenges;
    StateListener m_listener;
};

const FeatureEntry g_pveOrvik("pve_orvik", Make<PveOrvik>);

}  // namespace
}  // namespace localserver
