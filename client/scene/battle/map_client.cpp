#include "client/scene/battle/map_client.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/battle/map_scene.h"
#include "common/data/map_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/log.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsMapClt, CGsMapMgr, 0)

namespace {

// The servers know no fight that the client has run, so nothing of it stays with the player's heroes.
void RestHeroes() {
    if (!GetUser()) return;
    for (CGameNpc* hero : GetUser()->GetHeroes().Heroes()) {
        hero->position = {};
        hero->data.fury = 0;
    }
}

}  // namespace

CGsMapClt* MapSystem() {
    return FindSystem<CGsMapClt>(kMapSystemName);
}

CMap* FightMap() {
    return MapSystem() ? MapSystem()->GetCurMap() : nullptr;
}

CMapScene* FightScene() {
    return MapSystem() ? MapSystem()->GetCurScene() : nullptr;
}

bool CGsMapClt::Init(const qo_lib::QoIni& config) {
    if (!CGsMapMgr::Init(config)) return false;
    using Self = CGsMapClt;
    using namespace s2c_map;
    static const Command<Self> kCommands[] = {
        {kEnter, &Self::RC_HeroEnterMap, "s2c_map_enter_map"},
        {kLeave, &Self::RC_HeroLeaveMap, "s2c_map_leave_map"},
        {kOthersEnter, &Self::RC_HeroEnter, "s2c_map_hero_enter"},
        {kOthersLeave, &Self::RC_HeroLeave, "s2c_map_hero_leave"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_MAP_CREATEED, this, &Self::Event_CreateMap);
    Listen(EVENT_MAP_BEFORE_DESTROY, this, &Self::Event_BeforeDestroy);
    Listen(CEV_USER_RETURNS, this, &Self::LeaveServersFight);  // heroes who are still on a map wouldn't be read
    return true;
}

CMap* CGsMapClt::Begin(uint32_t mapId, uint8_t mapType) {
    DestroyMap(m_map);
    m_isServersFight = false;
    if (App()) App()->selfFightHeroes = {};  // of the former fight
    m_map = CreateMap(mapId);
    if (m_map) m_map->type = mapType;
    return m_map;
}

CMapScene* CGsMapClt::ShowScene() const {
    const auto scene = engine::create<CMapScene>(*m_map);
    if (scene) {
        engine::ShowScene(scene);
    } else {
        qoLog().Error("init scene error : mapid = %d", m_map->GetMapId());
    }
    return scene.Get();
}

CMapScene* CGsMapClt::Show() {
    if (!m_map) return nullptr;
    CMapScene* scene = ShowScene();
    if (!scene) DestroyMap(m_map);
    return scene;
}

CMapScene* CGsMapClt::GetCurScene() const {
    auto* scene = dynamic_cast<CMapScene*>(engine::RunningScene());
    return scene && m_map && scene->GetMap() == m_map ? scene : nullptr;
}

void CGsMapClt::Leave() {
    if (!m_map) return;
    m_map->RemoveAllCre();
    RestHeroes();
    Broadcast(EV_HeroLeaveMap);
    DestroyMap(m_map);
}

void CGsMapClt::Event_CreateMap(CMap* map) {
    if (App()) App()->Sound().PlayBackMusic(map->GetInfo().music, true);
}

void CGsMapClt::Event_BeforeDestroy(CMap* map) {
    if (map == m_map) m_map = nullptr;
    if (App()) App()->Sound().StopBackMusic();
}

// Without a scene the map stays: the server will take the hero off it.
void CGsMapClt::RC_HeroEnterMap(const SMapEntry& entry) {
    CGameNpc* hero = GetOrvikHero();
    if (m_map || !hero) return qoLog().Error("CGsMapClt::RC_HeroEnterMap error");
    m_map = CreateMap(entry.mapId, entry.instanceId);
    if (!m_map) return;
    m_isServersFight = true;
    m_map->serverValues = {entry.first, entry.second};
    m_map->clockMs = entry.clockMs;
    m_map->type = entry.type;
    ShowScene();

    hero->ClearAI();  // of an earlier fight
    hero->direction.x = entry.direction;
    hero->side = static_cast<int8_t>(entry.side);
    hero->ResumeInitState(true);
    hero->RemoveFury(hero->data.fury);
    hero->EnterMap(m_map, static_cast<float>(entry.x));
    Broadcast(EV_HeroEnterMap);
}

void CGsMapClt::RC_HeroLeaveMap() {
    LeaveServersFight();
}

void CGsMapClt::LeaveServersFight() {
    if (!GetServersMap()) return;
    Broadcast(EV_HeroLeaveMap);
    if (CGameNpc* hero = GetOrvikHero()) hero->LeaveMap();
    DestroyMap(m_map);
}

// A known creature gets its former state back when the form breaks off or isn't wanted.
void CGsMapClt::RC_HeroEnter(const SNpcReference& told, SNpcAppearance&& appearance) {
    CGameNpc* npc = told.npc;
    const bool isOwn = npc == GetOrvikHero();  // the player's own state is more accurate than what the others receive
    QoPacket before(QoPacket::kMaxCapacity);
    before.BeginWrite();
    npc->SerializeAppearance(before, kSerializeAll);
    const bool isWanted = appearance.Read(*npc) && GetServersMap();
    if (isOwn || !isWanted) {
        before.BeginRead();
        npc->SerializeAppearance(before, kSerializeAll);
    }
    if (!isWanted) {
        if (told.isNew) CGameSystemHero::DestroyNpc(npc);
        return;
    }

    if (told.isNew) npc->OnEnterWorld();
    if (isOwn || m_map->FindCreById(npc->GetObjId()) == npc) return;
    npc->ClearAI();  // the player's other heroes may still be in a fight on this device
    npc->SetDead(npc->data.hp <= 0);
    npc->EnterMap(m_map, npc->position.x);
}

// In a duel the player's other heroes wait beside the map.
void CGsMapClt::RC_HeroLeave(const Rows<uint8_t, uint32_t>& ids) {
    if (!GetServersMap() || !GetOrvikHero()) return;
    const bool keepsOwn = m_map->IsLBSWar();
    for (const uint32_t id : ids) {
        CGameNpc* npc = FindNpc(id);
        if (!npc || npc->GetMap() != m_map || npc == GetOrvikHero() || (keepsOwn && npc->master == GetUser())) continue;
        World()->DestroyObject(npc, true);
    }
}
