// The war for the family mines of each area. It follows the clock, also over the time when the servers are off.

#include <algorithm>
#include <utility>

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/mining.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/family_mines.h"
#include "common/systems/mining/war_phase.h"
#include "common/world/game_host.h"
#include "localserver/game/family.h"
#include "localserver/game/mail.h"
#include "localserver/people/best_line_up.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/stored.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// Runs a recurring war over the family mines of each area and keeps its state in one StoredWar per
// area. Tick follows the clock through the phases: families apply for mines, opponents are
// prepared, fights beat defenders, and when the next applying phase begins the winners take over
// and holders are rewarded. Because the time already followed is stored, phases missed while the
// server was off are made up one by one. The requests of players read and change the same state
// between ticks, and most that change it are accepted in one phase only. Made-up families fill
// gaps as holders and attackers.
constexpr int kFirstHeldByOthers = 2;  // the gold mine that a made-up family holds at first
constexpr uint32_t kHour = 3600;

struct StoredWar {
    bool Serialize(QoPacket& packet);

    uint32_t lastSeen = 0;  // server time up to which the clock has been followed
    CFamilyMines mines;
};

// The defenders' heroes are not stored: their owners have them, and may have trained them since.
bool StoredWar::Serialize(QoPacket& packet) {
    packet << lastSeen;
    for (CFamilyMiningInfo& mine : mines.mines) {
        mine.Serialize(packet);
        SerializeList<uint16_t>(packet, mine.defenders,
                                [&packet](CFamilyMiningHeroInfo& defender) { defender.SerializeStored(packet); });
        SerializeList<uint16_t>(packet, mine.applications, [&packet](CFamilyMiningApplylive& entry) {
            packet << entry.familyId;
            SerializeList<uint16_t>(packet, entry.alive, [&packet](uint64_t& id) { packet << id; });
            // Capped at 255, the most that the byte holds. A plain cast would turn 300 into 44.
            entry.aliveCount = static_cast<uint8_t>(std::min<size_t>(entry.alive.size(), UINT8_MAX));
        });
        mine.defenderCount = static_cast<uint8_t>(std::min<size_t>(mine.defenders.size(), UINT8_MAX));
    }
    return !packet.IsError();
}

// The fight that a player has been admitted to.
struct OpenFight {
    // Places count from 0, so -1 means that no fight is open.
    int32_t place = -1;
    uint64_t defenderId = 0;
};

// One rule for those who defend and those who attack, with the same level setting.
bool IsTeam(const CGameUser& user, const LineUp& heroes) {
    return IsOwnTeam(user, heroes, GetSpecialSetting("mining", "familyFightLevel"));
}

class FamilyMines : public Feature {
    bool Start() override {
        Serve(c2s_mining::kGetFamilyMines, &FamilyMines::GetMines);
        Serve(c2s_mining::kGetDefenders, &FamilyMines::GetDefenders);
        Serve(c2s_mining::kApply, &FamilyMines::Apply);
        Serve(c2s_mining::kGetEnemy, &FamilyMines::GetEnemy);
        Serve(c2s_mining::kGetDefence, &FamilyMines::GetDefence);
        Serve(c2s_mining::kSetDefence, &FamilyMines::SetDefence);
        Serve(c2s_mining::kStartFamilyFight, &FamilyMines::StartFight);
        Serve(c2s_mining::kFamilyFought, &FamilyMines::EndFight);
        Serve(c2s_mining::kTakeDayReward, &FamilyMines::TakeDayReward);
        return true;
    }

    Families& All() const { return GetRealm().features.Get<Families>(); }

    void OnEnter(Player& player) override {
        const uint32_t rest = GetSpecialSetting("mining", "familyFightCoolTime");
        EndFalseFuture(player.user->GetMining().familyFightCoolDownEnd, rest);
    }
    // WarOf, called through GetMines, sets up the war of an area when a player first needs it.
    void OnWholeUser(Player& player) override {
        TellOwn(player);
        player.Send(GetMines(player));
    }

    static void TellOwn(Player& player) {
        const CUserMiningInfo& mining = player.user->GetMining();
        player.Send(s2c_mining::kOwnFamilyWar, mining.familyFightCoolDownEnd, mining.familyRewardDay);
    }

    StoredWar& WarOf(const Area& area) {
        StoredWar& war = m_wars[area.listedAs];
        if (war.lastSeen != 0) return war;
        war.lastSeen = GetServerTime();
        for (int place = 0; place < kFamilyMineCount; ++place) PostGuards(war, place);
        const std::vector<FamilyInfo*> families = All().All(area);
        const auto isMadeUp = [](FamilyInfo* family) { return StandIns::HasId(family->GetLeader()->id); };
        const auto holder = std::find_if(families.begin(), families.end(), isMadeUp);
        if (holder != families.end()) Hand(war, kFirstHeldByOthers, **holder);
        return war;
    }

    // Puts a mine back into the hands of guards. Callers that still need its winner or owner have
    // to save them beforehand.
    static void PostGuards(StoredWar& war, int place) {
        war.mines.mines[place]._CreateNpcFamilyMining(
            MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(place)]);
    }

    // To a family that has won it. The members of a made-up one defend it at once.
    void Hand(StoredWar& war, int place, FamilyInfo& family) const {
        CFamilyMiningInfo& mine = war.mines.mines[place];
        mine.ownerId = family.id;
        mine.name = family.name;
        mine.defenders.clear();
        for (const FamilyInfo::Member& member : family.members) {
            if (!StandIns::HasId(member->id) || !StandIns::HasId(family.GetLeader()->id)) continue;
            const UserCopy user = StandIns::Copy(member->id);
            if (!user) continue;
            user->family.id = family.id;
            Defend(mine, *user, BestLineUp(*user));
        }
        mine.defenderCount = static_cast<uint8_t>(std::min<size_t>(mine.defenders.size(), UINT8_MAX));
    }

    // Enters a user's heroes among the defenders and then empties the heroes' data, so that only
    // the choice of slots remains. Team fills in current values from the owner when an attacker
    // looks.
    static void Defend(CFamilyMiningInfo& mine, const CGameUser& user, const LineUp& heroes) {
        mine.SendDefense(user, heroes);
        for (CFamilyMiningHeroInfo& defender : mine.defenders) defender.heroData.clear();
    }

    void Tick(uint32_t) override {
        const uint32_t now = GetServerTime();
        // Ticks come more often than the clock moves on, so the work is done once for each new
        // second.
        if (std::exchange(m_lastSecond, now) == now) return;
        for (const Area& area : kAreas) {
            const auto found = m_wars.find(area.listedAs);
            // An area that is listed under another one shares that one's war, and following it
            // here too would do the work twice. Areas whose war has not been set up yet are passed
            // over.
            if (area.listedAs != area.serverId || found == m_wars.end()) continue;
            StoredWar& war = found->second;
            // Comes before the clock, so that a phase change already works without families that
            // have ended.
            ForgetTheGone(area, war);
            const uint32_t before = war.lastSeen;
            FollowClock(area, war, now);
            // Compares whole hours: from 7199 to 7200 the quotient goes from 1 to 2, so a new hour
            // has begun. After a long gap this is still true only once, so the missed hours are
            // not made up here, unlike the phases.
            const bool isNewHour = war.lastSeen / kHour != before / kHour;
            if (isNewHour && GetWarStep(now).phase == kWarFighting) BeatOne(area, war);
        }
    }

    // Every change of the phase since it last looked, one after the other.
    void FollowClock(const Area& area, StoredWar& war, uint32_t now) {
        constexpr uint32_t kLongestAbsence = 4 * 7 * 24 * kHour;
        EndFalseFuture(war.lastSeen, kHour);
        // Bounds the loop below. After a longer absence the older phases are skipped and only the
        // last four weeks are played through.
        if (now > war.lastSeen + kLongestAbsence) war.lastSeen = now - kLongestAbsence;
        bool hasChanged = false;
        // Goes from one phase change to the next. With lastSeen 1000, 500 seconds left in the
        // phase and now 1800, lastSeen becomes 1500 and the next phase is looked up there. If that
        // lasts beyond 1800, the loop ends. A step of 0 seconds also ends it, as it would
        // otherwise go on forever.
        for (SWarStep step = GetWarStep(war.lastSeen); war.lastSeen + step.seconds <= now && step.seconds > 0;
             step = GetWarStep(war.lastSeen)) {
            war.lastSeen += step.seconds;
            if (GetWarStep(war.lastSeen).phase == kWarPreparing) Prepare(area, war);
            // The war is settled when the next applying phase begins, so the mines change hands
            // before new applications come in.
            if (GetWarStep(war.lastSeen).phase == kWarApplying) End(area, war);
            hasChanged = true;
        }
        // Moves on to the present within a phase, but not backwards if the clock has been set
        // back.
        war.lastSeen = std::max(war.lastSeen, now);
        // Told once after the whole catch-up, not for every phase that was passed.
        if (hasChanged) TellAll(area, war);
    }

    // Every mine of a real family gets an opponent, so that a player without real opponents also has a war.
    void Prepare(const Area& area, StoredWar& war) {
        for (CFamilyMiningInfo& mine : war.mines.mines) {
            FamilyInfo* holder = All().Find(area, mine.ownerId);
            // Left alone are mines held by guards or by a made-up family, and those that already
            // have an applicant.
            if (!holder || StandIns::HasId(holder->GetLeader()->id) || !mine.applications.empty()) continue;
            for (FamilyInfo* rival : All().All(area)) {
                // The first made-up family that holds no mine is taken, and the search ends there.
                // If each of them has one, the mine gets no opponent.
                if (!StandIns::HasId(rival->GetLeader()->id) || war.mines.FindMineOf(rival->id) >= 0) continue;
                mine.SendApply(rival->id);
                break;
            }
        }
        // Comes after the rivals have been entered, so that their applications are covered as
        // well.
        for (CFamilyMiningInfo& mine : war.mines.mines) mine.ResetHeroAlive();
    }

    // The progress of the stand-ins who attack: one defender an hour. The last defender is left for real players.
    void BeatOne(const Area& area, StoredWar& war) const {
        for (CFamilyMiningInfo& mine : war.mines.mines) {
            // Loops over a copy, since KillDefense changes the mine's own applications.
            for (const CFamilyMiningApplylive& entry : std::vector(mine.applications)) {
                FamilyInfo* rival = All().Find(area, entry.familyId);
                const bool isMadeUp = rival && StandIns::HasId(rival->GetLeader()->id);
                // From 3 defenders alive, the next hours leave 2 and then 1, and there it stops.
                // So a made-up attacker does not finish off a mine by this progress alone.
                if (isMadeUp && entry.alive.size() > 1) mine.KillDefense(entry.familyId, entry.alive.front());
            }
        }
    }

    // A winner gives up its previous mine, which may be won by another family at the same time.
    void End(const Area& area, StoredWar& war) {
        // The winners are all taken out first, because handing over one mine may put guards on
        // another whose winner has not been dealt with yet. If A holds mine 1 and wins mine 0
        // while B wins mine 1, mine 1 goes to guards in the first round and still to B in the
        // second.
        std::array<uint64_t, kFamilyMineCount> winners;
        for (int place = 0; place < kFamilyMineCount; ++place) {
            winners[place] = std::exchange(war.mines.mines[place].winnerId, 0);
        }
        for (int place = 0; place < kFamilyMineCount; ++place) {
            FamilyInfo* winner = All().Find(area, winners[place]);
            // Without a winner, or when the winner is the holder already, the mine and its
            // defenders stay as they are.
            if (!winner || winner->id == war.mines.mines[place].ownerId) continue;
            if (const int former = war.mines.FindMineOf(winner->id); former >= 0) PostGuards(war, former);
            Hand(war, place, *winner);
        }
        // A separate loop after the handing over, so that the rewards go to the new holders and
        // not to those who have just lost. Clearing the applications opens the next round.
        for (int place = 0; place < kFamilyMineCount; ++place) {
            war.mines.mines[place].applications.clear();
            if (FamilyInfo* holder = All().Find(area, war.mines.mines[place].ownerId)) Reward(*holder, place);
        }
    }

    // The family gets its experience whoever leads it, while the mail goes to real members, also
    // to those who are absent. The fragment is drawn for each member separately.
    void Reward(FamilyInfo& family, int place) const {
        const SFamilyMineKind& kind = MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(place)];
        family.AddExp(kind.exp);
        for (const FamilyInfo::Member& member : family.members) {
            if (StandIns::HasId(member->id)) continue;  // who read no mail
            std::vector<SReward> rewards = {{kRewardGold, kind.weeklyMoney}, {kRewardDiamonds, kind.weeklyDiamonds}};
            for (size_t i = 0; i < kind.weeklyItems.size(); ++i) {
                rewards.push_back({kind.weeklyItems[i], kind.weeklyItemCounts[i]});
            }
            if (const int32_t stone = DrawFragment(place)) rewards.push_back({stone, kind.weeklyFragments});
            GetRealm().features.Get<Mail>().Post(member->id, {"TOLD_MAIL_MINE", "TOLD_MAIL_MINE_TEXT", rewards});
        }
    }

    // The last mine draws from a pool of its own and the others share one. The setting is a list
    // split at each bar. An empty list gives 0, which Reward takes as no fragment.
    static int32_t DrawFragment(int place) {
        const char* pool = place == kFamilyMineCount - 1 ? "familyThree" : "familyTwo";
        const std::vector<int> stones = SplitList<int>(GetSpecialSetting("mining", pool).value, "|");
        return stones.empty() ? 0 : stones[RandomNumber(0, static_cast<int>(stones.size()) - 1)];
    }

    // Families end, and members leave them.
    void ForgetTheGone(const Area& area, StoredWar& war) const {
        for (int place = 0; place < kFamilyMineCount; ++place) {
            CFamilyMiningInfo& mine = war.mines.mines[place];
            const auto isGone = [&](const CFamilyMiningApplylive& entry) { return !All().Find(area, entry.familyId); };
            auto& applications = mine.applications;
            applications.erase(std::remove_if(applications.begin(), applications.end(), isGone), applications.end());
            // Comes after the applications have been cleaned up, so that the ended family is no
            // longer among those who could take its place.
            if (mine.winnerId != 0 && !All().Find(area, mine.winnerId)) mine.ReplaceWinner();
            // An owner of 0 means guards, who have no family that could end or lose members.
            if (mine.ownerId == 0) continue;
            const FamilyInfo* holder = All().Find(area, mine.ownerId);
            if (!holder) {
                // Saved because PostGuards sets up the mine afresh.
                const uint64_t winnerId = mine.winnerId;
                PostGuards(war, place);
                mine.ResetHeroAlive();
                if (winnerId != 0) {  // who has beaten the holder need not beat the guards too
                    mine.winnerId = winnerId;
                    // The new guards count as alive after ResetHeroAlive, so each is marked as
                    // beaten for the winner. Otherwise it would hold the victory and still face a
                    // full set of defenders.
                    for (const auto& guard : mine.defenders) mine.KillDefense(winnerId, guard.memberId);
                }
                continue;
            }
            // Renewed each time, so the mine follows a renaming of its holder.
            mine.name = holder->name;
            // A copy again, because RemoveDefense shortens the list during the loop.
            for (const CFamilyMiningHeroInfo& defender : std::vector(mine.defenders)) {
                if (!holder->FindMember(defender.memberId)) mine.RemoveDefense(defender.memberId);
            }
        }
    }

    void TellAll(const Area& area, StoredWar& war) {
        for (Player& player : GetRealm().players.All()) {
            // Compares the listed area, so players of areas that share a war are told too, as long
            // as they are playing.
            if (player.phase == Player::kPlaying && player.area.listedAs == area.listedAs) player.Send(ListOf(war));
        }
    }

    static Reply ListOf(StoredWar& war) {
        return Reply(s2c_mining::kFamilyMines, SFamilyMines{war.mines, GetWarStep(GetServerTime()).phase});
    }
    Reply GetMines(Player& player) { return ListOf(WarOf(player.area)); }

    static std::vector<CFamilyMiningHeroInfo> DefendersOf(const CFamilyMiningInfo* mine) {
        return mine ? mine->defenders : std::vector<CFamilyMiningHeroInfo>();
    }
    // An unknown place gives empty lists instead of an error. Who is still alive is counted per
    // attacking family, so the player sees the progress of his own family, and nothing there if it
    // has not applied.
    static Reply ShowDefenders(const Player& player, const StoredWar& war, int32_t place) {
        const CFamilyMiningInfo* mine = war.mines.Find(place);
        const CFamilyMiningApplylive* own = mine ? mine->FindApplication(player.user->family.id) : nullptr;
        return Reply(s2c_mining::kDefenders, place, DefendersOf(mine), own ? own->alive : std::vector<uint64_t>());
    }
    Reply GetDefenders(Player& player, int32_t place) { return ShowDefenders(player, WarOf(player.area), place); }

    // The first failing check gives the code. The leader's position is tested last, and a success
    // there also shows that the family record used afterwards exists.
    Reply Apply(Player& player, int32_t place) {
        StoredWar& war = WarOf(player.area);
        CFamilyMiningInfo* mine = war.mines.Find(place);
        EMiningError error = war.mines.CheckCanSendFamilyApply(*player.user);
        if (!error && GetWarStep(GetServerTime()).phase != kWarApplying) error = kMiningFightsLater;
        if (!error && (!mine || mine->ownerId == player.user->family.id)) error = kMiningNoSuchMine;
        const SMineApplied applied{war.mines, error, place};
        if (error) return Reply(s2c_mining::kApplied, applied);
        if (!FindMemberWithJob(player, kFamilyLeader)) {  // of which the mines' own codes know nothing
            player.Send(FamilyRefusal(kFamilyNotAllowed));
            return Reply(s2c_mining::kApplied, applied);
        }
        mine->SendApply(player.user->family.id);
        // The application is made for the whole family, so its members in the game get the new
        // list as well.
        All().Tell(*player.user->family.record, s2c_mining::kFamilyMines, SFamilyMines{war.mines, kWarApplying});
        return Reply(s2c_mining::kApplied, applied);
    }

    // The defender's heroes with their current values, for real players and stand-ins.
    CFamilyMiningHeroInfo Team(const CFamilyMiningHeroInfo& defender) const {
        CFamilyMiningHeroInfo team = defender;
        if (const UserCopy user = GetRealm().people.Copy(defender.memberId)) team.SetValue(*user, defender.slots);
        return team;
    }

    Reply GetEnemy(Player& player, int32_t place, uint64_t defenderId) {
        const CFamilyMiningInfo* mine = WarOf(player.area).mines.Find(place);
        const CFamilyMiningHeroInfo* defender = mine ? mine->FindDefense(defenderId) : nullptr;
        // Only a family that has applied for this mine may look at the team. Others get an empty
        // one, as they do for an unknown place or defender.
        const bool maySee = defender && mine->HaveSendApply(player.user->family.id);
        return Reply(s2c_mining::kEnemy, SMineOpponent{maySee ? Team(*defender) : CFamilyMiningHeroInfo()});
    }

    Reply GetDefence(Player& player, int32_t place, uint64_t defenderId) {
        const CFamilyMiningInfo* mine = WarOf(player.area).mines.Find(place);
        // The test for 0 matters because guards have no owner: a player whose family id is 0 would
        // otherwise pass as the holder of their mine.
        const bool isOwn = mine && mine->ownerId != 0 && mine->ownerId == player.user->family.id;
        const CFamilyMiningHeroInfo* defender = isOwn ? mine->FindDefense(defenderId) : nullptr;
        return Reply(s2c_mining::kDefence, SMineDefence{defender ? *defender : CFamilyMiningHeroInfo()});
    }

    Reply SetDefence(Player& player, int32_t place, const LineUp& heroes) {
        StoredWar& war = WarOf(player.area);
        CFamilyMiningInfo* mine = war.mines.Find(place);
        const bool isOwn = mine && mine->ownerId != 0 && mine->ownerId == player.user->family.id;
        EMiningError error = isOwn ? kMiningOk : kMiningHoldsNoMine;
        // The defence can be changed during the applying phase only, so attackers meet the line-up
        // that was set before.
        if (!error && GetWarStep(GetServerTime()).phase != kWarApplying) error = kMiningFightsLater;
        if (!error && !IsTeam(*player.user, heroes)) error = kMiningHeroIsBusy;
        if (error) {
            // The answer below has no room for a code, so a refusal is sent ahead in this message.
            // The list of defenders follows either way, unchanged after a refusal.
            player.Send(s2c_mining::kPlunderFought, error);
        } else {
            Defend(*mine, *player.user, heroes);
        }
        return Reply(s2c_mining::kDefenceSet, place, DefendersOf(mine));
    }

    // Admits the player to one fight against one defender. The checks run from the user's own
    // state to the phase, the defender and the heroes, and nothing changes until they have all
    // passed.
    Reply StartFight(Player& player, int32_t place, uint64_t defenderId, const LineUp& heroes) {
        CGameUser& user = *player.user;
        StoredWar& war = WarOf(player.area);
        const CFamilyMiningInfo* mine = war.mines.Find(place);
        EMiningError error = war.mines.CheckCanFamilyFight(user);
        if (!error && GetWarStep(GetServerTime()).phase != kWarFighting) error = kMiningFightsLater;
        if (!error && (!mine || !mine->CheckCanFight(user.family.id, defenderId))) error = kMiningDefenderBeaten;
        if (!error && !IsTeam(user, heroes)) error = kMiningHeroIsBusy;
        if (error) return Reply(s2c_mining::kFamilyFightStarted, error);

        // EndFight accepts an outcome only if it matches this place and defender. A new fight
        // replaces an earlier one that was not ended.
        player.State<OpenFight>() = {place, defenderId};
        const uint32_t rest = GetSpecialSetting("mining", "familyFightCoolTime");
        user.GetMining().familyFightCoolDownEnd = GetServerTime() + rest;  // so a broken-off fight cannot dodge it
        TellOwn(player);
        return Reply(s2c_mining::kFamilyFightStarted,
                     Result<EMiningError, SSentFighters>{kMiningOk, FightersOf(user, heroes)});
    }

    // A client that tells an outcome again has missed the answer. That must not end a fight against somebody else.
    Reply EndFight(Player& player, bool won, int32_t place, uint64_t defenderId) {
        StoredWar& war = WarOf(player.area);
        CFamilyMiningInfo* mine = war.mines.Find(place);
        OpenFight& fight = player.State<OpenFight>();
        if (!mine || fight.place != place || fight.defenderId != defenderId) return ShowDefenders(player, war, place);
        // Forgotten before the outcome is used, so the same report sent again no longer matches
        // and cannot count twice.
        fight = {};
        // A victory that is reported after the fighting phase changes nothing, though the fight is
        // closed and the list is still sent.
        if (won && GetWarStep(GetServerTime()).phase == kWarFighting) {
            mine->KillDefense(player.user->family.id, defenderId);
            // The progress belongs to the whole family, so its members in the game get the new
            // list at once.
            if (const FamilyInfo* family = player.user->family.record.get()) {
                for (const FamilyInfo::Member& member : family->members) {
                    if (Player* other = GetRealm().players.FindByRole(member->id)) other->Send(ListOf(war));
                }
            }
        }
        return ShowDefenders(player, war, place);
    }

    // The reward depends on the mine that the player's family holds at this moment, not on the one
    // it held when the day began.
    Reply TakeDayReward(Player& player) {
        CGameUser& user = *player.user;
        const CFamilyMines& mines = WarOf(player.area).mines;
        if (const EMiningError error = mines.CheckCanGetDayReward(user)) {
            return Reply(s2c_mining::kDayRewardTaken, error);
        }
        const int kind = KindOfFamilyMine(mines.FindMineOf(user.family.id));
        const SFamilyMineKind& gains = MiningSystem_Shared()->GetFamilyMineKinds()[kind];
        // The day is noted before the grant, and TellOwn then sends it, so the client sees the
        // reward as taken. A day here changes at CROSS_DAY_HOUR.
        user.GetMining().familyRewardDay = GetNowDay(CROSS_DAY_HOUR);
        (void)Grant(player, {{kRewardGold, gains.dailyMoney}, {kRewardDiamonds, gains.dailyDiamonds}});
        TellOwn(player);
        return Reply(s2c_mining::kDayRewardTaken, kMiningOk);
    }

    Stored<StoredWar> m_wars{*this, "wars"};  // by area
    // The second in which Tick last did its work. It is not stored, so the first tick after a
    // start always goes through.
    uint32_t m_lastSecond = 0;
};

const FeatureEntry g_familyMines("family mines", Make<FamilyMines>);

}  // namespace
}  // namespace localserver
