#include "common/systems/tower/user_tower.h"

#include <algorithm>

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
    const auto share = [](int value, const char* key) -> int64_t {
        const float factor = GetSpecialSetting("babel", key);
        return Truncate(static_cast<float>(value) * factor);
    };
    return static_cast<int>(
        std::clamp<int64_t>(share(userLevel, userKey) + share(floor, floorKey) + offset, 1, std::max(most, 1)));
}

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

CGameNpc* CreateEnemy(int npcId, const std::string& userName) {
    const CGameSystemHero* system = HeroSystem_Shared();
    if (!system) return nullptr;
    if (CGameNpc* enemy = system->CreateNpc(npcId)) return enemy;
    qoLog().Error("CBabelHeroInfo::SetEnemyData:CreateNpc error: %s  npc id=%d", userName.c_str(), npcId);
    return system->CreateNpc(kDefaultEnemy);
}

}  // namespace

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
        enemy->data.level = static_cast<uint16_t>(level);
        enemy->data.starLevel = static_cast<uint8_t>(star);
        enemy->data.colorLevel = static_cast<uint8_t>(color);
        enemy->CheckSkills();
        enemy->Skills().addAllSkillMaxLevel();
        enemy->ResumeInitState(true);  // or he would keep the attributes of level 1
    }
}

void CBabelHeroInfo::SetNewFloor() {
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    if (floor >= lastFloor) return;
    ++floor;
    SetEnemyData();
    enemyStates = {};
}

void CBabelHeroInfo::RenewBabel() {
    floor = 0;
    m_user.tower.floorDone = false;
    ++m_user.tower.resets;
    SetNewFloor();
    heroStates = {};
    CloseGaps(lineUp);
}

void CBabelHeroInfo::CleanEnemy() {
    for (COwnedNpc& enemy : enemies) enemy.Reset();
}

bool CBabelHeroInfo::IsFaight() const {
    return floor > 1 ||
           std::any_of(enemyStates.begin(), enemyStates.end(), [](auto& state) { return state.IsTouched(); });
}

int CBabelHeroInfo::GetEnemyHp() const {
    int hp = 0;
    for (int position = 0; position < kLineUpSize; ++position) {
        if (const CGameNpc* enemy = enemies[position].Get()) {
            hp = WrapAdd(hp, enemyStates[position].GetHp(enemy->data.Value(kAttrMaxHp)));
        }
    }
    return hp;
}

void CBabelHeroInfo::RemoveDeadHeroInfo() {
    hire.position -= heroStates.RemoveDead(lineUp, hire.position);
    CloseGaps(lineUp, hire.state.dead ? -1 : hire.position);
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

bool CBabelHeroInfo::SerializeEnemyInfoDB(QoPacket& packet) {
    if ((packet << enemyStates).IsError()) return false;
    for (int position = 0; position < kLineUpSize && packet.IsReading(); ++position) {
        if (CGameNpc* enemy = enemies[position].Get()) enemyStates[position].ApplyTo(*enemy);
    }
    return true;
}

bool CBabelHeroInfo::UpdateHeroInfo(QoPacket& packet) {
    for (int position = 0; position < kLineUpSize; ++position) {
        int32_t slot = heroStates.Find(lineUp[position]) ? lineUp[position] : kNoHero;
        packet << slot;
        SBabelHeroState* state = heroStates.Find(slot);
        if (packet.IsReading()) lineUp[position] = state ? slot : kNoHero;
        SBabelHeroState unknown;
        if (slot >= 0) (state ? *state : unknown).SerializeShort(packet);
        enemyStates[position].SerializeShort(packet);
    }
    return !packet.IsError();
}

bool CBabelHeroInfo::ReserialozeFightHero(QoPacket& out) {
    for (const int32_t slot : lineUp) WriteOptionalNpc(m_user.GetHeroes().GetHero(slot), out);
    return !out.IsError();
}

bool CBabelHeroInfo::SerializeGarrison(QoPacket& packet) {
    packet << hire.heroId << hire.color << hire.star << hire.level << hire.memberId << hire.position << hire.state;
    if (hire.position < 0 || hire.position >= kLineUpSize) hire.position = -1;
    return !packet.IsError();
}

bool CBabelHeroInfo::SerializeHiredData(QoPacket& packet) {
    if (SerializePresence(packet, !hire.data.empty())) {
        SerializeBytes(packet, hire.data);
    } else if (packet.IsReading()) {
        hire.data.clear();
    }
    return !packet.IsError();
}
