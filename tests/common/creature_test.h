/*
 * Gives tests of creatures a map, monsters to put on it and a listener for events. The tables are
 * written in the constructor, which gtest runs before SetUp, so they are on disk when
 * RulesTest::SetUp runs. SetUp then defines two script functions and creates the map that Spawn
 * needs; MakeNpc doesn't use the map.
 */
#pragma once

#include <functional>
#include <vector>

#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"
#include "qo_lib/packet.h"
#include "tests/common/rules_test.h"

// Notes one argument of each send of an event that names a creature first, and may react to it.
template <class Argument = int>
class CreatureEvents : public qo_lib::QoObject {
public:
    explicit CreatureEvents(qo_lib::QoEventDefine& event) { Listen(event, this, &CreatureEvents::Hear); }

    std::vector<Argument> heard;
    std::function<void(CGameCreature*, Argument)> react;

private:
    void Hear(CGameCreature* creature, Argument argument) {
        heard.push_back(argument);
        // The argument is stored first, so a reaction already finds it in heard. An empty react is
        // skipped, as calling an empty std::function throws.
        if (react) react(creature, argument);
    }
};

// A map of 1000 units, and monsters with 100 hit points that walk 0.2 units a millisecond.
class BattlefieldTest : public RulesTest {
protected:
    BattlefieldTest() {
        WriteFile("mapinfo.csv", "ID,width\n1,1000\n");
        WriteFile("npc.csv", "ID,Job,MovSpeed,DefaultStartLevel,colorSkillId\n900,3,200,2,9001;9002;9003;9004\n");
        WriteFile("skill.csv", "ID\n9001\n1010\n");
    }

    void SetUp() override {
        // Stops here if the rules failed to start, as a fatal failure in a called function doesn't
        // end its caller by itself.
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        RunScript(
            "function GetProValue() return { MaxHp = 100 } end "
            "function Calc2ndValue() return 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0 end");
        map = MapSystem_Shared()->CreateDefaultMap();
        ASSERT_TRUE(map);
    }

    static void RunScript(const char* code) { ASSERT_TRUE(GameScript()->RunString(code)) << GameScript()->GetError(); }

    static CGameNpc& MakeNpc() {
        auto* npc = ObjectCast<CGameNpc>(World()->CreateObject(CGameNpc::ClassRecord().id, 0, 900, 0));
        npc->ResumeInitState(true);
        return *npc;
    }
    CGameNpc& Spawn(float x = 500) {
        CGameNpc& npc = MakeNpc();
        npc.EnterMap(map, x);
        return npc;
    }

    CMap* map = nullptr;
};
