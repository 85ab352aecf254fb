/*
 * Holds a player's side of the war: one record for each hero that has been enlisted, and the teams
 * made of them. A team points to the very records in the hero list, so wounds and states reach the
 * player without copying. Cures end by the clock but take effect only when a method here looks, so
 * those that judge a state heal expired wounds first. CheckCreateFight belongs before
 * CreateFightTeam, which itself checks nothing.
 */
#include "common/systems/camp_war/camp_war_user.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"

using qo_lib::QoPacket;

CampWarUserData::Hero CampWarUserData::Find(uint32_t heroId) const {
    const auto isHero = [heroId](const Hero& hero) { return hero->heroId == heroId; };
    const auto found = std::find_if(heroes.begin(), heroes.end(), isHero);
    return found == heroes.end() ? nullptr : *found;
}

// Returns a copy, so changes to it do not reach the record. An unknown hero gets default values
// and is not enlisted.
CampWarHeroData CampWarUserData::GetHeroData(uint32_t heroId) const {
    if (const Hero hero = Find(heroId)) return *hero;
    CampWarHeroData fresh;
    fresh.heroId = heroId;
    return fresh;
}

// Finds before it adds, which keeps one record for each id.
CampWarUserData::Hero CampWarUserData::Enlist(uint32_t heroId) {
    if (Hero hero = Find(heroId)) return hero;
    Made(heroes.emplace_back()).heroId = heroId;
    return heroes.back();
}

CampWarUserData::Hero CampWarUserData::Enlist(CGameNpc& hero) {
    Hero record = Enlist(hero.GetNpcId());
    // The values copied below are brought up to date first. Hit point rate, state and cure time
    // stay as they are, so enlisting again does not heal.
    hero.data.Recompute();
    record->power = hero.GetHeroCombat();
    record->level = static_cast<int16_t>(hero.GetLevel());
    record->star = hero.data.starLevel;
    record->color = hero.data.colorLevel;
    return record;
}

CampWarUserData::EFightCheck CampWarUserData::CheckCreateFight(const std::vector<CGameNpc*>& fighters) {
    for (const CGameNpc* fighter : fighters) {
        const Hero hero = Find(fighter->GetNpcId());
        // A hero without a record has never been enlisted and is free. Among the others, the first
        // that is not idle decides the answer.
        if (!hero) continue;
        hero->HealIfCured();
        if (hero->state != kCampHeroIdle) return hero->state == kCampHeroWounded ? kHeroInCure : kHeroBusy;
    }
    return kCanFight;
}

// City and serial keep their 0 and the heroes their state; both are left to whoever places the
// team. The result shares the team with the list.
CampWarUserData::Team CampWarUserData::CreateFightTeam(const CGameUser& user, const std::vector<CGameNpc*>& fighters) {
    CampWarFightData& team = Made(teams.emplace_back());
    team.ownerId = user.GetDbId();
    team.ownerName = user.name;
    team.head = user.profile.headId;
    team.camp = user.campWar.camp;
    for (CGameNpc* fighter : fighters) team.heroes.push_back(Enlist(*fighter));
    return teams.back();
}

void CampWarUserData::RemoveFightTeam(const CampWarFightData& team) {
    // Compares addresses, so an equal copy of a team is not found.
    const auto found = std::find_if(teams.begin(), teams.end(), [&](const Team& held) { return held.get() == &team; });
    if (found == teams.end()) return;
    (*found)->SetHeroState(kCampHeroIdle);
    // If the list held the last pointer, this destroys the team that the parameter refers to. The
    // heroes are therefore released before it, and those still under cure stay wounded.
    teams.erase(found);
}

void CampWarUserData::RemoveAllFightTeam() {
    for (const Team& team : teams) team->SetHeroState(kCampHeroIdle);
    teams.clear();
}

// Appends to the given list without clearing it. Expired cures are ended first, so only heroes
// with time left are added.
void CampWarUserData::GetNeedCureHero(std::vector<Hero>& wounded) {
    CheckUserHeroState();
    std::copy_if(heroes.begin(), heroes.end(), std::back_inserter(wounded),
                 [](const Hero& hero) { return hero->state == kCampHeroWounded; });
}

void CampWarUserData::CheckUserHeroState() {
    for (const Hero& hero : heroes) hero->HealIfCured();
}

void CampWarUserData::ResetHeroState() {
    // Must come first: SetHeroState alone would make a hero with an expired cure idle but leave
    // its hit point rate at 0, and HealIfCured would then pass it over.
    CheckUserHeroState();
    for (const Hero& hero : heroes) hero->SetHeroState(kCampHeroIdle);
}

void CampWarUserData::CureHero(const std::vector<uint32_t>& heroIds) {
    for (const Hero& hero : heroes) {
        // Heals at once, whatever time is left, and makes the hero idle even if it was defending
        // or attacking. Ids without a record are ignored.
        if (std::find(heroIds.begin(), heroIds.end(), hero->heroId) != heroIds.end()) hero->Heal();
    }
}

// Each form contains the smaller ones: form 3 carries the fields of 1, 2 and 3, and a form below 1
// carries none. Both ends must use the same form, as the packet does not name it.
bool CampWarUserData::Serialize(QoPacket& packet, int form) {
    if (form < 1) return !packet.IsError();
    packet << name << serverNumbers[0] << serverState << collectionDay << contributionYesterday << contributionToday;
    if (form >= 2) packet << fightCount;
    if (form >= 3) packet << weeklyRewardWeek << shownCounter << serverNumbers[1] << post;
    if (form >= 4) packet << worshipDay << banquetDays << donations << serverNumbers[2];
    if (form >= 5) packet << serverBalance;
    return !packet.IsError();
}

bool CampWarUserData::SerializeHero(QoPacket& packet) {
    // The heroes go before the teams, because a team carries only ids and is joined to these
    // records when it is read.
    SerializeList<int16_t>(packet, heroes, [&](Hero& hero) { Made(hero).Serialize(packet); });
    SerializeList<int16_t>(packet, teams, [&](Team& team) { SerializeTeam(packet, Made(team)); });
    return !packet.IsError();
}

void CampWarUserData::SerializeTeam(QoPacket& packet, CampWarFightData& team) {
    packet << team.serial << team.cityId << team.ownerId << team.ownerName << team.head << team.camp;
    SerializeList<uint8_t>(packet, team.heroes, [&](Hero& hero) {
        uint32_t id = hero ? hero->heroId : 0;
        // An empty slot means that the team is being read, so it is linked to the player's own
        // record of that id. After a packet error it stays empty.
        if (!(packet << id).IsError() && !hero) hero = Enlist(id);
    });
}
