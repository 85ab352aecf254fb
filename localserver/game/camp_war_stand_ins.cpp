// The stand-ins in the camp war: six in each camp, who send teams while somebody from their area plays.

#include <algorithm>
#include <utility>

#include "common/data/camp_war_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/game/camp_war.h"
#include "localserver/people/best_line_up.h"
#include "localserver/people/stand_ins.h"

namespace localserver {
namespace {

constexpr uint32_t kTeamSeconds = 120;  // from one team of a camp to its next
constexpr int kContribution = 60;       // of each of them, on a day
constexpr uint32_t kResources = 200;

// The merit of each camp's six stand-ins, from the Sovereign to a recruit.
constexpr uint32_t kMerits[] = {10500, 8300, 6500, 5000, 2000, 300};

class CampWarStandIns : public Feature {
    bool Start() override { return true; }

    CampWars& Wars() const { return GetRealm().features.Get<CampWars>(); }

    void Tick(uint32_t) override {
        const uint32_t now = GetServerTime();
        if (std::exchange(m_lastSecond, now) == now) return;
        std::map<int16_t, const Player*> strongest;  // of each area
        for (const Player& player : GetRealm().players.All()) {
            if (player.phase != Player::kPlaying || player.linkLost || player.user->campWar.camp == 0) continue;
            const Player*& held = strongest[player.area.listedAs];
            if (!held || held->user->GetLevel() < player.user->GetLevel()) held = &player;
        }
        for (const auto& [listedAs, player] : strongest) {
            uint32_t& nextTime = m_nextTimes[listedAs];
            if (nextTime == 0) nextTime = now + kTeamSeconds;
            if (now < nextTime || !CampWarSystem_Shared()->IsWarTime()) continue;
            nextTime = now + kTeamSeconds;
            for (uint8_t camp = 1; camp <= kCamps; ++camp) SendTeam(*player, camp);
        }
    }

    void SendTeam(const Player& player, uint8_t camp) {
        AreaWar& war = Wars().WarOf(player.area);
        CampWarCityData* city = ChooseCity(war, camp, player.user->campWar.camp);
        WarMember* sender = city ? ChooseSender(player, war, camp) : nullptr;
        const UserCopy user = sender ? StandIns::Copy(sender->record->userId, kLineUpSize) : nullptr;
        if (!user) return;
        user->campWar.camp = camp;
        user->campWar.record = sender->record;
        user->GetHeroes().RefreshBonuses();
        std::vector<CGameNpc*> fighters;
        for (const int32_t slot : BestLineUp(*user)) {
            if (slot != kNoHero) fighters.push_back(user->GetHeroes().GetHero(slot));
        }
        if (fighters.empty() || sender->record->CheckCreateFight(fighters) != CampWarUserData::kCanFight) return;
        city->AddFightTeam(sender->record->CreateFightTeam(*user, fighters));
    }

    // A city that can be reached and isn't a capital: preferably of the player's camp.
    static CampWarCityData* ChooseCity(AreaWar& war, uint8_t camp, uint8_t playersCamp) {
        std::vector<CampWarCityData*> targets;
        std::vector<CampWarCityData*> players;
        for (const auto& city : war.map.Cities()) {
            const bool isOpen = city->camp != camp && city->state != kCitySafe && !city->GetInfo().isMainCity &&
                                city->GetInfo().isSend && city->GetLockEnd(camp) <= GetServerTime();
            std::vector<int> way;
            if (!isOpen || !war.map.GetWay(g_campMain.at(camp - 1u), city->GetId(), camp, way)) continue;
            (city->camp == playersCamp ? players : targets).push_back(city.get());
        }
        const auto& chosen = players.empty() ? targets : players;
        return chosen.empty() ? nullptr : chosen[RandomNumber(0, static_cast<int>(chosen.size()) - 1)];
    }

    // The stand-in with the level nearest to the player's, so that the opponents are equal. A stand-in who guards a
    // city leaves it when nobody else is free.
    WarMember* ChooseSender(const Player& player, AreaWar& war, uint8_t camp) const {
        std::vector<WarMember*> members;
        for (WarMember* member : Wars().Rank(player.area, camp)) {
            if (StandIns::HasId(member->record->userId)) members.push_back(member);
        }
        const auto distance = [&](const WarMember* member) {
            const RoleSummary* standIn = GetRealm().standIns.Find(member->record->userId);
            return std::abs((standIn ? standIn->level : 0) - player.user->GetLevel());
        };
        std::stable_sort(members.begin(), members.end(),
                         [&](const WarMember* a, const WarMember* b) { return distance(a) < distance(b); });
        for (WarMember* member : members) {
            member->record->CheckUserHeroState();
            if (member->record->teams.empty() && !IsWounded(*member)) return member;
        }
        for (WarMember* member : members) {
            if (member->record->teams.empty() || IsWounded(*member)) continue;
            CampWarCityData* post = war.map.GetCityData(member->record->teams.front()->cityId);
            if (!post || post->state == kCityFight) continue;
            post->RemoveFightTeam(member->record->userId);
            Wars().MarkCity(player.area, *post);
            return member;
        }
        return nullptr;
    }

    static bool IsWounded(const WarMember& member) {
        const auto& heroes = member.record->heroes;
        return std::any_of(heroes.begin(), heroes.end(),
                           [](const auto& hero) { return hero->state == kCampHeroWounded; });
    }

    std::map<int16_t, uint32_t> m_nextTimes;  // by area
    uint32_t m_lastSecond = 0;
};

const FeatureEntry g_campWarStandIns("camp_war_stand_ins", Make<CampWarStandIns>);

}  // namespace

// The most experienced ones lead, and the last ones have the level of a new player. The camps are equally strong.
void EnlistStandIns(CampWars& wars, const Area& area, const StandIns& people) {
    constexpr int kRankStep = 4;  // people from one rank of the camps to the next
    auto leader = people.All().rbegin();
    for (const uint32_t merit : kMerits) {
        for (uint8_t camp = 1; camp <= kCamps; ++camp) {
            const RoleSummary& person = leader[camp - 1];
            WarMember& member = wars.Enlist(area, person.id, person.name);
            member.camp = camp;
            member.record->shownCounter = merit;
        }
        leader += kRankStep;
    }
    for (uint8_t camp = 1; camp <= kCamps; ++camp) wars.AssignPosts(area, camp);
    ContributeAsStandIns(wars, area);
}

void ContributeAsStandIns(CampWars& wars, const Area& area) {
    for (uint8_t camp = 1; camp <= kCamps; ++camp) {
        for (WarMember* member : wars.Rank(area, camp)) {
            if (!StandIns::HasId(member->record->userId)) continue;
            wars.Contribute(area, *member, kContribution);
            wars.WarOf(area).CampOf(camp).resources += kResources;
        }
    }
}

}  // namespace localserver
