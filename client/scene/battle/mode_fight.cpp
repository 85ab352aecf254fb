/*
 * Starts a fight with copies of the heroes that a server has sent. BeginModeFight() makes and
 * shows the map and keeps the copies in App()->selfFightHeroes; EnterOwnSide() and EnterEnemies()
 * then place the fighters, and BeginBattle() comes last. Places count from 0 in the arrays and
 * from 1 at the stations.
 */
#include "client/scene/battle/mode_fight.h"

#include <utility>
#include <vector>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/stations.h"
#include "common/data/resources.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/group/group_system.h"
#include "common/systems/mark/mark_bonus.h"
#include "common/world/events.h"
#include "qo_lib/ini.h"

std::string FindFightSetting(const char* section, const char* key) {
    const qo_lib::QoSection* settings = App()->Config().game.FindSection(section);
    const qo_lib::QoEntry* setting = settings ? settings->FindEntry(key) : nullptr;
    return setting ? setting->value : "";
}

CMap* BeginModeFight(uint32_t mapId, uint8_t mapType, const char* section, CFightCopies copies) {
    CMap* map = GetUser() ? MapSystem()->Begin(mapId, mapType) : nullptr;
    if (!map) return nullptr;
    map->user = GetUser();
    CMapScene* scene = MapSystem()->Show();
    // Show() has already destroyed the map when it returns null, so the pointer must not be used
    // any more.
    if (!scene) return nullptr;
    const char* backdrop = RandomNumber(0, 1) == 0 ? "backimage1" : "backimage2";
    // A missing setting gives an empty name, which ChangeMapBackWithFrame() ignores, so the map's
    // own backdrop stays.
    scene->ChangeMapBackWithFrame(FindFightSetting(section, backdrop));

    App()->selfFightHeroes = std::move(copies);
    for (const COwnedNpc& copy : App()->selfFightHeroes) {
        if (copy.Get()) copy.Get()->Bonuses().Set(kMarkBonusName, MarkEntryBonus(GetUser()->GetMarks()));
    }
    return map;
}

FightersByPlace OwnCopies() {
    FightersByPlace copies{};
    // Plain pointers, which are good until the next BeginModeFight() replaces the copies.
    for (int place = 0; place < kLineUpSize; ++place) copies[place] = App()->selfFightHeroes[place].Get();
    return copies;
}

void EnterOwnSide(CMap& map, const FightersByPlace& own, const SHiredFighter& hired, const CarriedState& carried) {
    struct SEntrant {
        CGameNpc* npc;
        const SBabelHeroState* state;
    };
    std::vector<SEntrant> entrants;
    std::vector<CGameNpc*> grouped;  // a hired hero completes no group
    for (int place = 0; place < kLineUpSize; ++place) {
        // The hired hero takes the place of an own one; the default place of -1 replaces nobody.
        CGameNpc* npc = place == hired.place ? hired.npc : own[place];
        const SBabelHeroState* state = carried ? carried(place) : nullptr;
        if (!npc || (state && state->dead) || !AddHero(map, *npc, place + 1)) continue;
        entrants.push_back({npc, state});
        if (place != hired.place) grouped.push_back(npc);
    }
    // Groups are worked out only now, among those who have really entered: the dead and those whom
    // AddHero() refused don't count.
    if (const CGsGroupMgr* groups = GroupSystem_Shared()) groups->GetFightTemp(GetUser()->GetGroups(), grouped);
    for (const SEntrant& entrant : entrants) {
        entrant.npc->AddFightTemp();
        // This follows the bonuses: half health on a maximum raised from 1000 to 1200 is 600, not
        // 500.
        if (entrant.state) entrant.state->ApplyTo(*entrant.npc);  // as shares of the hero's current values
    }
}

void EnterEnemies(CMap& map, const std::array<COwnedNpc, kLineUpSize>& enemies, const EnemyStates& states) {
    for (int place = 0; place < kLineUpSize; ++place) {
        CGameNpc* enemy = enemies[place].Get();
        if (!enemy || states[place].dead) continue;
        AddEnemy(map, *enemy, place + 1);
        states[place].ApplyTo(*enemy);
    }
}

void BeginBattle() {
    Broadcast(EV_HeroEnterMap);
    Broadcast(EV_HeroEnterBattle);
}
