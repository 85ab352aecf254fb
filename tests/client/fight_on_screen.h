#pragma once

#include "client/core/stages/game_stage.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/ai/ai_manager.h"
#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/world.h"
#include "tests/client/client_test.h"

// A started client without servers, and a battle scene in which the test lets fighters fight.
class FightOnScreenTest : public ClientTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(StartApp());
        ASSERT_TRUE(App()->SetCurStage(CGameStageGame::kName));
        SetUser(World()->CreateUser());
    }
    void TearDown() override { ExitApp(); }

    void ShowFight(uint32_t mapId = 1) {
        map = MapSystem_Shared()->CreateMap(mapId);
        map->endTime = GetLocalMSecond() + 90000;
        scene = engine::create<CMapScene>(*map);
        engine::ShowScene(scene);
        AIMgr()->RestartTimer();
    }

    CGameNpc* Enter(ESide side, uint16_t npcId, float x, bool boss = false, uint8_t level = 20) {
        CGameNpc* npc = CreateEnemy({npcId, level, 3, 7});
        PrepareFighter(*npc, side);
        npc->heroMark = side == kOwnSide;
        npc->EnterMap(map, x, 0, 0, boss);
        return npc;
    }
    CGameNpc* EnterFighting(ESide side, uint16_t npcId, float x, bool boss = false) {
        CGameNpc* npc = Enter(side, npcId, x, boss);
        npc->SetAI("clever");
        return npc;
    }
    CDisplayNpc* FigureOf(const CGameNpc* npc) const { return scene->FindCreature(npc->GetObjId()); }

    CMap* map = nullptr;
    engine::Ref<CMapScene> scene;
};
