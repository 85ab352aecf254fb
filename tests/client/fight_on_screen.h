/*
 * Starts the client on its game stage with a user of its own and puts a battle map and its scene
 * on the screen. A test calls ShowFight() first, then places fighters with Enter() or
 * EnterFighting(), and lets frames pass. The fighters live on the map, while FigureOf() and
 * CountNumbers() read what the scene shows of them.
 */
#pragma once

#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_scene.h"
#include "client/stages/game/game_stage.h"
#include "client/ui/framework/shown_texts.h"
#include "common/battle/ai/ai_manager.h"
#include "common/battle/fighters.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/world.h"
#include "engine/text/label.h"
#include "tests/client/client_test.h"

// A started client without servers, and a battle scene whose fighters the test controls.
class FightOnScreenTest : public ClientTest {
protected:
    // The stage must be set on a running app, and the fights need a user.
    void SetUp() override {
        ASSERT_TRUE(StartApp());
        ASSERT_TRUE(App()->SetCurStage(kGameStage));
        SetUser(World()->CreateUser());
    }
    void TearDown() override { ExitApp(); }

    // The map comes first, as the scene is built from it. It ends 90 seconds from now, so longer
    // tests must set another end. The AI timer restarts after the first frame.
    void ShowFight(uint32_t mapId = 1) {
        map = MapSystem_Shared()->CreateMap(mapId);
        map->endTime = GetLocalMSecond() + 90000;
        scene = engine::create<CMapScene>(*map);
        ASSERT_TRUE(scene);
        engine::ShowScene(scene);
        Frame();
        AIMgr()->RestartTimer();
    }
    // Gives up the test's own reference before another scene replaces the fight.
    void LeaveFight() {
        scene = nullptr;
        engine::ShowScene(engine::create<CGameBaseScene>());
        Frame();
    }

    // Without an AI it only does what the test asks.
    CGameNpc* Enter(ESide side, uint16_t npcId, float x, bool boss = false) const {
        CGameNpc* npc = CreateEnemy({npcId, 20, 3, 7});
        PrepareFighter(*npc, side);
        npc->EnterMap(map, x, 0, 0, boss);
        return npc;
    }
    // The AI is set when the fighter already stands on the map.
    CGameNpc* EnterFighting(ESide side, uint16_t npcId, float x, bool boss = false) const {
        CGameNpc* npc = Enter(side, npcId, x, boss);
        npc->SetAI("clever");
        return npc;
    }
    static bool Use(CGameNpc& caster, CSkillInstance* skill, const CGameNpc& target) {
        return SkillSystem_Shared()->GetOperator()->UseSkill(&caster, skill, SGameTarget::Of(&target), false);
    }

    // The fighter must have a figure in the current scene, as the result is dereferenced
    // unchecked.
    CDisplayNpc& FigureOf(const CGameNpc* npc) const { return *scene->FindCreature(npc->GetObjId()); }
    size_t CountNumbers() const {  // of damages
        const std::vector<engine::Label*> labels = ShownNodes<engine::Label>(scene->CreatureLayer());
        return std::count_if(labels.begin(), labels.end(), [](auto* label) { return label->GetText()[0] == '/'; });
    }

    CMap* map = nullptr;
    engine::Ref<CMapScene> scene;
};
