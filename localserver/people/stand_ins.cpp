#include "localserver/people/stand_ins.h"

#include <algorithm>
#include <random>

#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/item/equipment.h"
#include "common/model/user/line_up.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/misc/profile_rules.h"
#include "localserver/areas.h"
#include "localserver/people/growth.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

struct Person {
    std::string_view name;
    int level;
};

// A person's place here decides the role id, which features store. So add new ones at the end.
constexpr Person kPeople[] = {
    {"Puddlejump", 8},  {"Little Moth", 10}, {"Turnip", 12},      {"Dandelion", 13},   {"Sir Snooze", 15},
    {"Pebble", 17},     {"Marigold", 19},    {"Tin Kettle", 20},  {"Bramblefoot", 22}, {"Nutmeg", 24},
    {"Red Robin", 26},  {"Cobweb", 28},      {"Honeybadger", 30}, {"Juniper", 31},     {"Old Boots", 33},
    {"Foxfire", 35},    {"Mistletoe", 37},   {"Copperpot", 38},   {"Night Owl", 40},   {"Saffron", 42},
    {"Oakenheart", 44}, {"Silver Eel", 46},  {"Larkspur", 47},    {"Grey Heron", 49},  {"Emberly", 51},
    {"Stormcrow", 53},  {"Lady Rue", 55},    {"Ironbark", 56},    {"Wintermoon", 58},  {"Blackthorn", 60},
    {"Wolfsbane", 66},  {"Starling", 72},    {"Goldenmane", 80},  {"Queen Bee", 80},   {"Frostbeard", 80},
    {"Evenfall", 80},
};
constexpr uint32_t kSeed = 1204;
constexpr int kGrownLevel = 17;         // from which a person's heroes wear and know all that their level allows
constexpr int kLevelsPerPiece = 5;      // below it, as real players need days to find and train everything
constexpr int kArenaScorePerLevel = 3;  // a few wins lead a newcomer past the lowest

// A floor of the tower for every two levels since it has opened.
int TowerFloorAt(int level) {
    constexpr int kLevelsPerFloor = 2;
    const int firstLevel = GetSpecialSetting("babel", "enter_level");
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    return level < firstLevel ? 0 : std::min(1 + (level - firstLevel) / kLevelsPerFloor, lastFloor);
}

// The values of an npc's Type, for the five members of the team.
enum Place { kFront, kMiddle, kBack };
constexpr Place kTeam[kLineUpSize] = {kFront, kFront, kMiddle, kBack, kBack};

// Their ids are those of roles on server 0, which doesn't exist.
uint64_t IdOf(const Person& person) {
    return static_cast<uint64_t>(&person - kPeople + 1) << kServerIdBits;
}

template <class Test>
const Person* FindPerson(const Test& test) {
    const auto found = std::find_if(std::begin(kPeople), std::end(kPeople), test);
    return found == std::end(kPeople) ? nullptr : found;
}

const Person* PersonOf(uint64_t roleId) {
    return FindPerson([roleId](const Person& person) { return IdOf(person) == roleId; });
}

// Decides what one person has. The standard defines this engine's numbers, but not those of its distributions.
class Planner {
public:
    explicit Planner(const Person& person)
        : m_roleId(IdOf(person)), m_dice(kSeed + static_cast<uint32_t>(m_roleId >> kServerIdBits)) {
        constexpr int kLevelsForAReserve = 10;
        constexpr int kVipPointsBySquaredLevel = 2;
        const int level = m_plan.level = std::min(person.level, GetRoleMaxLevel());
        m_plan.vipPoints = Roll(kVipPointsBySquaredLevel * level * level);

        for (const Place place : kTeam) AddHero(place, level);
        for (int i = 0; i < level / kLevelsForAReserve; ++i) AddHero(kTeam[i % kLineUpSize], level * 2 / 3);
    }

    const RolePlan& Plan() const { return m_plan; }

private:
    int Roll(size_t sides) { return static_cast<int>(m_dice() % sides); }

    // No two heroes of a team fight in the same way, and none has more stars than the level allows.
    bool Suits(const SNpc& npc, Place place, int stars) const {
        const bool inTeam = m_plan.heroes.size() < kLineUpSize;
        const auto isLikeHim = [&](const HeroPlan& other) {
            return other.npcId == npc.id || (inTeam && ResFindNpc(other.npcId)->defaultAttackId == npc.defaultAttackId);
        };
        return npc.type == place && npc.defaultStartLevel <= stars && HeroSystem_Shared()->FindCallHero(npc.id) &&
               std::none_of(m_plan.heroes.begin(), m_plan.heroes.end(), isLikeHim);
    }

    // The hero's colour and stars grow with the level, and are complete at the highest one.
    void AddHero(Place place, int level) {
        const auto paced = [level](int last) { return 1 + (last - 1) * level / GetRoleMaxLevel(); };
        const int stars = paced(CGsCfg::maxstarlevel);
        std::vector<int> choices;
        for (const SNpc* npc : GetResAllNpc()) {
            if (Suits(*npc, place, stars)) choices.push_back(npc->id);
        }
        if (choices.empty()) return;

        const int npcId = choices[Roll(choices.size())];
        const int color = std::min(paced(CGsCfg::maxcolorlevel), HighestDressedColor(npcId, level));
        const uint64_t dbId = m_roleId + m_plan.heroes.size() + 1;
        HeroPlan hero{npcId, level, color, stars, level, CEquipContainer::kSlotCount, dbId};
        if (m_plan.level < kGrownLevel) {
            hero.colorLevel = 0;
            hero.skillLevel = hero.pieces = std::max(1, level / kLevelsPerPiece);
        }
        m_plan.heroes.push_back(hero);
    }

    const uint64_t m_roleId;
    std::mt19937 m_dice;
    RolePlan m_plan;
};

}  // namespace

UserCopy StandIns::Copy(uint64_t roleId, size_t mostHeroes) {
    const Person* person = PersonOf(roleId);
    UserCopy user = person ? MakeBlankUser() : nullptr;
    if (!user) return nullptr;
    user->name = person->name;
    user->account.dbId = roleId;

    // When changed tables allow less, the stand-in gets less, but still exists, because features have stored the id.
    RolePlan plan = Planner(*person).Plan();
    const int headId = plan.heroes.empty() ? 0 : plan.heroes[person->level % plan.heroes.size()].npcId;
    plan.heroes.resize(std::min(plan.heroes.size(), mostHeroes));
    if (const Complaint complaint = Grow(*user, plan)) {
        qo_lib::qoLog().Error("the stand-in %s: %s", user->name.c_str(), complaint->c_str());
    }
    if (headId) user->profile.headId = headId;
    user->orvik.score = static_cast<uint32_t>(kArenaScorePerLevel * person->level);
    user->tower.bestFloor = TowerFloorAt(person->level);
    user->OnEnterWorld();
    return user;
}

bool StandIns::HasId(uint64_t roleId) {
    return PersonOf(roleId);
}

uint64_t StandIns::FindId(std::string_view name) {
    const Person* found = FindPerson([name](const Person& person) { return person.name == name; });
    return found ? IdOf(*found) : 0;
}

bool StandIns::HasNameLike(std::string_view visiblePart) {
    return FindPerson([=](const Person& person) { return VisiblePart(person.name) == visiblePart; });
}

const std::vector<RoleSummary>& StandIns::All() const {
    if (m_all.empty()) {
        for (const Person& person : kPeople) m_all.push_back(Summarise(*Copy(IdOf(person))));
    }
    return m_all;
}

const RoleSummary* StandIns::Find(uint64_t roleId) const {
    const Person* person = PersonOf(roleId);
    return person ? &All()[person - kPeople] : nullptr;
}

}  // namespace localserver
