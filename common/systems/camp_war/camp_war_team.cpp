/*
 * Keeps the strength, wounds and cures of single heroes and sums them up for a team. A clash sees
 * a team as one number of hit points, which is taken from its heroes and later spread over them
 * again, and those left without any get a cure time and drop out. Heroes are held by shared
 * pointers, so changes made through a team show wherever else the same hero is held.
 */
#include "common/systems/camp_war/camp_war_team.h"

#include <algorithm>

#include "common/model/arithmetic.h"
#include "common/model/record/record_io.h"
#include "common/world/game_host.h"

using qo_lib::QoPacket;

namespace {

// Sets the state directly, because SetHeroState would not mark a hero whose cure takes 0 seconds,
// and SetTotleHp removes heroes by this state.
void Wound(CampWarHeroData& hero, const SCureRates& rates) {
    hero.cureUntil = GetServerTime() + GetCureSeconds(hero, rates);
    hero.state = kCampHeroWounded;
    hero.hpRate = 0;
}

}  // namespace

// With rates of 10 for stars, 60 for colours and 5 for levels, a hero of star 3, colour 2 and
// level 20 needs 90 + 60 + 100 = 250 seconds.
uint32_t GetCureSeconds(const CampWarHeroData& hero, const SCureRates& rates) {
    return static_cast<uint32_t>(int64_t{rates.star} * hero.star * hero.star + int64_t{rates.color} * (hero.color - 1) +
                                 int64_t{rates.level} * hero.level);
}

void CampWarHeroData::SetHeroState(uint8_t newState) {
    state = cureUntil > GetServerTime() ? uint8_t{kCampHeroWounded} : newState;
}

void CampWarHeroData::Heal() {
    hpRate = 1;
    cureUntil = 0;
    state = kCampHeroIdle;
}

void CampWarHeroData::HealIfCured() {
    if (state == kCampHeroWounded && cureUntil <= GetServerTime()) Heal();
}

bool CampWarHeroData::Serialize(QoPacket& packet) {
    return SerializeBase(packet << heroId);
}

bool CampWarHeroData::SerializeBase(QoPacket& packet) {
    return !(packet << hpRate << power << cureUntil << state << level << star << color).IsError();
}

int CampWarFightData::GetTotleHp() const {
    int total = 0;
    for (const auto& hero : heroes) {
        // A hero counts for at least 1, even when its share is rounded down to 0.
        total = WrapAdd(total, std::max(Truncate(static_cast<float>(hero->power) * hero->hpRate), 1));
    }
    return total;
}

// With powers of 100, 200 and 300 and 400 hit points, the last hero takes 300 and is whole, the
// middle one gets the other 100 and a rate of 0.5, and the first is wounded and removed. The
// division is reached only with hp above 0 and a power of at least hp, so it never divides by
// zero. With hp at 0 or below, the team ends up empty.
void CampWarFightData::SetTotleHp(int hp, const SCureRates& rates) {
    for (auto place = heroes.rbegin(); place != heroes.rend(); ++place) {
        CampWarHeroData& hero = **place;
        if (hp <= 0) {
            Wound(hero, rates);
        } else if (hero.power < hp) {
            hero.hpRate = 1;
            hp = WrapSub(hp, hero.power);
        } else {
            hero.hpRate = static_cast<float>(hp) / static_cast<float>(hero.power);
            hp = 0;
        }
    }
    const auto wounded = [](const auto& hero) { return hero->state == kCampHeroWounded; };
    heroes.erase(std::remove_if(heroes.begin(), heroes.end(), wounded), heroes.end());
}

// A percent of 20 turns 250 into 300. The new power replaces the old one, so repeated calls build
// on each other.
void CampWarFightData::UpPower(int percent) {
    for (const auto& hero : heroes) {
        hero->power = Truncate(static_cast<float>(hero->power) / 100.0f * static_cast<float>(WrapAdd(percent, 100)));
    }
}

void CampWarFightData::SetHeroState(uint8_t state) {
    for (const auto& hero : heroes) hero->SetHeroState(state);
}

bool CampWarFightData::Serialize(QoPacket& packet) {
    packet << ownerId << ownerName << head << camp;
    SerializeList<uint8_t>(packet, heroes, [&](auto& hero) { Made(hero).Serialize(packet); });
    return !packet.IsError();
}
