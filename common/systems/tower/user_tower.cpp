/*
 * Keeps a player's climb: it makes the enemies of a floor, carries the strength of both sides from
 * fight to fight, and moves all of it through packets. RenewBabel starts at floor 1 and
 * SetNewFloor goes up, each with new enemies and fresh enemy states. After a fight, UpdateHeroInfo
 * takes over the result and RemoveDeadHeroInfo tidies the line-up. Enemies and enemyStates are
 * parallel arrays by position, while heroStates goes by roster slot. Most Serialize methods both
 * read and write, so their field order is the format.
 */
#include "common/systems/tower/user_tower.h"

#include <algorithm>
#include <utility>

#include "common/battle/skill/skill_container.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

namespace {

constexpr int kDefaultEnemy = 1000;

// An enemy's level, stars or colour grow with the player's level and with the floor, each by a factor of its own.
int Grow(int userLevel, const char* userKey, int floor, const char* floorKey, int offset, int most) {
    // Each share is truncated before the sum: with both factors 0.5, level 45 and floor 7 give 22
    // + 3, not 26. The 64-bit sum cannot overflow before it is clamped.
    const auto share = [](int value, const char* key) -> int64_t {
        const float factor = GetSpecialSetting("babel", key);
        return Truncate(static_cast<float>(value) * factor);
    };
    // std::clamp needs its upper bound to be no lower than the lower one, hence the max with 1.
    return static_cast<int>(
        std::clamp<int64_t>(share(userLevel, userKey) + share(floor, floorKey) + offset, 1, std::max(most, 1)));
}

// The ids are filled before the call, so a place that the script leaves alone gets the default
// enemy, also after an error.
std::array<int, kLineUpSize> ChooseEnemies(int floor, int userLevel) {
    std::array<int, kLineUpSize> ids;
    ids.fill(kDefaultEnemy);
    if (!GameScript()) return ids;
    if (const char* error = GameScript()->Call("GetBabelEnemy", "ii:iiiii", floor, userLevel, &ids[0], &ids[1], &ids[2],
                                               &ids[3], &ids[4])) {
        qoLog().Error("CBabelHeroInfo::SetEnemyData:GetBabelEnemy error: %s", error);
    }
    return ids;
}

// Tries the default enemy when the wanted one cannot be made. The result can still be null, which
// SetEnemyData has to skip.
CGameNpc* CreateEnemy(int npcId, const std::string& userName) {
    const CGameSystemHero* system = HeroSystem_Shared();
    if (!system) return nullptr;
    if (CGameNpc* enemy = system->CreateNpc(npcId)) return enemy;
    qoLog().Error("CBabelHeroInfo::SetEnemyData:CreateNpc error: %s  npc id=%d", userName.c_str(), npcId);
    return system->CreateNpc(kDefaultEnemy);
}

}  // namespace

// Judges the states only. Slots in the line-up are checked by Serialize when they are read.
bool STowerEnd::IsPossible() const {
    const auto isPossible = [](const SBabelHeroState& state) { return state.IsPossible(); };
    return std::all_of(heroes.begin(), heroes.end(), isPossible) &&
           std::all_of(enemies.begin(), enemies.end(), isPossible);
}

// The enemies travel twice: beside the heroes, and whole.
bool STowerEnd::Serialize(QoPacket& packet) {
    // The slot goes before the hero's state, because the reader needs it to know whether a state
    // follows. A slot outside the roster becomes kNoHero on both ends, and then no hero state is
    // sent.
    for (int position = 0; position < kLineUpSize; ++position) {
        int32_t slot = lineUp[position];
        if (slot < 0 || slot >= SRosterStates::kSlots) slot = kNoHero;
        packet << slot;
        if (packet.IsReading()) lineUp[position] = slot;
        if (slot >= 0) heroes[position].SerializeShort(packet);
        enemies[position].SerializeShort(packet);
    }
    // In reading, these replace the enemy states that the loop has just read.
    return !(packet << enemies).IsError();
}

void CBabelHeroInfo::SetEnemyData() {
    const int userLevel = m_user.GetLevel();
    const std::array<int, kLineUpSize> ids = ChooseEnemies(floor, userLevel);
    const int level = Grow(userLevel, "user_level", floor, "babel_level", -5, GetRoleMaxLevel());
    const int star = Grow(userLevel, "user_star", floor, "babel_star", 1, CGsCfg::maxstarlevel);
    const int color = Grow(userLevel, "user_color", floor, "babel_color", 1, CGsCfg::maxcolorlevel);

    for (int position = 0; position < kLineUpSize; ++position) {
        enemies[position].Reset(CreateEnemy(ids[position], m_user.name));
        CGameNpc* enemy = enemies[position].Get();
        if (!enemy) continue;
        // The casts rely on the upper limits given to Grow fitting into these fields.
        enemy->data.level = static_cast<uint16_t>(level);
        enemy->data.starLevel = static_cast<uint8_t>(star);
        enemy->data.colorLevel = static_cast<uint8_t>(color);
        enemy->CheckSkills();
        enemy->Skills().addAllSkillMaxLevel();
        enemy->ResumeInitState(true);  // otherwise the enemy would keep the attributes of level 1
    }
}

// On the last floor nothing changes, not even enemyStates, so a beaten last floor stays beaten.
void CBabelHeroInfo::SetNewFloor() {
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    if (floor >= lastFloor) return;
    ++floor;
    SetEnemyData();
    enemyStates = {};
}

// The floor is set to 0 so that SetNewFloor makes it 1. Best floor and fastFights are left alone:
// a reset gives no further fast climbs.
void CBabelHeroInfo::RenewBabel() {
    floor = 0;
    m_user.tower.floorDone = false;
    ++m_user.tower.resets;
    SetNewFloor();
    heroStates = {};
    CloseGaps(lineUp);
}

// Frees the enemies but keeps enemyStates. GetEnemyHp answers 0 until there are enemies again.
void CBabelHeroInfo::CleanEnemy() {
    for (COwnedNpc& enemy : enemies) enemy.Reset();
}

// On floor 1 only the enemies' states count; wounds or fury of the player's heroes alone do not
// make a climb.
bool CBabelHeroInfo::IsFaight() const {
    return floor > 1 ||
           std::any_of(enemyStates.begin(), enemyStates.end(), [](auto& state) { return state.IsTouched(); });
}

// Adds up each enemy's maximum times its remaining rate: 2000 at 0.25 counts as 500. Positions
// without an enemy add nothing.
int CBabelHeroInfo::GetEnemyHp() const {
    int hp = 0;
    for (int position = 0; position < kLineUpSize; ++position) {
        if (const CGameNpc* enemy = enemies[position].Get()) {
            hp = WrapAdd(hp, enemyStates[position].GetHp(enemy->data.Value(kAttrMaxHp)));
        }
    }
    return hp;
}

// The hired hero's position moves up by the dead who stood before it: from 3, with two dead
// before, to 1. This must come first, since CloseGaps needs the new position; a dead hired hero
// has no place to keep, hence -1.
void CBabelHeroInfo::RemoveDeadHeroInfo() {
    hire.position -= heroStates.RemoveDead(lineUp, hire.position);
    CloseGaps(lineUp, hire.state.dead ? -1 : hire.position);
}

// Results come by position, but a hero's state is stored under the roster slot found in
// end.lineUp. Empty places have no state and are skipped. The state of a hired hero is not updated
// here.
void CBabelHeroInfo::UpdateHeroInfo(const STowerEnd& end) {
    for (int position = 0; position < kLineUpSize; ++position) {
        SBabelHeroState* hero = heroStates.Find(end.lineUp[position]);
        if (hero && !hero->dead) *hero = end.heroes[position];
        if (!enemyStates[position].dead) enemyStates[position] = end.enemies[position];
    }
}

bool CBabelHeroInfo::SerializeHeroDB(QoPacket& packet) {
    return heroStates.Serialize(packet << m_user.tower.resets << m_user.tower.floorDone);
}

bool CBabelHeroInfo::SerializeEnemy(QoPacket& packet) {
    return SerializeEnemyDB(packet << floor << enemyName << enemyPicture << enemyLevel << m_user.tower.bestFloor);
}

bool CBabelHeroInfo::SerializeEnemyDB(QoPacket& packet) {
    for (COwnedNpc& enemy : enemies) enemy.SerializeDatabase(packet);
    return !packet.IsError();
}

// The enemies must have been made or read before this is read, or the states reach only the array
// and not the fighters.
bool CBabelHeroInfo::SerializeEnemyInfoDB(QoPacket& packet) {
    if ((packet << enemyStates).IsError()) return false;
    for (int position = 0; position < kLineUpSize && packet.IsReading(); ++position) {
        if (CGameNpc* enemy = enemies[position].Get()) enemyStates[position].ApplyTo(*enemy);
    }
    return true;
}

bool CBabelHeroInfo::ReserialozeFightHero(QoPacket& out) {
    for (const int32_t slot : lineUp) WriteOptionalNpc(m_user.GetHeroes().GetHero(slot), out);
    return !out.IsError();
}

// A flag goes first, so an empty hero takes no bytes. Reading an absent one clears what was there
// before.
bool CBabelHeroInfo::SHiredData::Serialize(QoPacket& packet) {
    if (SerializePresence(packet, !bytes.empty())) {
        SerializeBytes(packet, bytes);
    } else if (packet.IsReading()) {
        bytes.clear();
    }
    return !packet.IsError();
}

// Price, combat and the hero's data are not part of this form; TakeHero works out combat anew. A
// position outside the line-up becomes -1, so that it is never used as an index.
bool CBabelHeroInfo::Hire::Serialize(QoPacket& packet) {
    packet << heroId << color << star << level << memberId << position << state;
    if (position < 0 || position >= kLineUpSize) position = -1;
    return !packet.IsError();
}

bool CBabelHeroInfo::Hire::MakeHero() {
    QoPacket in(data.bytes.data(), static_cast<int>(data.bytes.size()));
    in.BeginRead();
    COwnedNpc copy;
    copy.SerializeDatabase(in);
    return TakeHero(std::move(copy));
}

// Without a hero the whole record returns to its defaults, including member, price, position and
// state. With one, those four stay as they are and only the hero's own values are replaced.
bool CBabelHeroInfo::Hire::TakeHero(COwnedNpc copy) {
    if (!copy.Get()) {
        *this = {};
        return false;
    }
    hero = std::move(copy);
    CGameNpc& npc = *hero.Get();
    // Attributes are renewed before the combat value is read from the hero below.
    npc.ResumeInitState(true);
    heroId = npc.GetNpcId();
    color = npc.data.colorLevel;
    star = npc.data.starLevel;
    level = npc.GetLevel();
    combat = npc.GetHeroCombat();
    return true;
}
