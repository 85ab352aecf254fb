#pragma once

#include "client/core/client_events.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/ai/ai_manager.h"
#include "common/battle/battle_events.h"
#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"

// Five heroes against five monsters, who begin at once and with their ultimates. Each number selects others. It is the
// running scene until the next one is shown.
inline engine::Ref<CMapScene> BeginFight(int number) {
    CMap* map = MapSystem_Shared()->CreateMap(1 + number % 6);
    map->endTime = GetLocalMSecond() + 90000;
    const engine::Ref<CMapScene> scene = engine::create<CMapScene>(*map);
    engine::ShowScene(scene);
    Broadcast(EV_HeroEnterMap);
    for (int i = 0; i < 5; ++i) {
        for (const ESide side : {kOwnSide, kEnemySide}) {
            const int npcId = side == kOwnSide ? 101 + (number * 5 + i) % 12 : 201 + (number * 5 + i) % 20;
            CGameNpc* npc = CreateEnemy({static_cast<uint16_t>(npcId), 20, 3, 7});
            PrepareFighter(*npc, side);
            npc->EnterMap(map, static_cast<float>(side == kOwnSide ? 340 - 60 * i : 620 + 60 * i));
            npc->SetAI("clever");
            npc->AddFury(1000);
        }
    }
    AIMgr()->RestartTimer();
    return scene;
}

// The city comes back.
inline void EndFight(const CMapScene& scene) {
    MapSystem_Shared()->DestroyMap(scene.GetMap());
    Broadcast(EV_HeroLeaveMap);
}
