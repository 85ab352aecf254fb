// The screen over a fight that the servers run: the player's controls and what he sees. The test speaks for the server.

#include "client/core/client_events.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/systems/map_client.h"
#include "common/battle/fighters.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/model/creature/action.h"
#include "common/protocol/skill.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "tests/client/online_test.h"

namespace {

constexpr uint32_t kArena = 10;
constexpr int kVeterans = 11;

class PvpScreenTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(kVeterans) && BeginLogin() && AwaitGame());
    }
    void TearDown() override {
        if (GetUser()) GetUser()->SetServerFightHero(nullptr);
        OnlineTest::TearDown();
    }

    static CGameNpc& Hero(int slot = 0) { return *GetUser()->GetHeroes().GetHero(slot); }

    // The hero at 300, and his friends behind him; his foes from 560 on.
    bool BeginFight(EMapType type, int perSide, int lengthMs = 90000) {
        GetUser()->SetServerFightHero(&Hero());
        CMap* map = MapSystem()->Begin(kArena, type);
        map->serverValues.third = lengthMs + (type == kMapOrvikArena ? 5000 : 500);
        if (!MapSystem()->Show()) return false;
        for (int i = 0; i < perSide; ++i) {
            Enter(Hero(i), kOwnSide, 300 - 55.0f * static_cast<float>(i));
            CGameNpc* foe = CreateEnemy({static_cast<uint16_t>(106 + i), 60, 4, 9});
            Enter(*foe, kEnemySide, 560 + 55.0f * static_cast<float>(i));
            foes.push_back(foe->GetObjId());
        }
        Broadcast(EV_HeroEnterMap);
        Say(kServerFightRuns);
        return Settle();
    }
    static void Enter(CGameNpc& npc, ESide side, float x) {
        PrepareFighter(npc, side);
        npc.EnterMap(FightMap(), x);
    }
    static void Say(int step) { Broadcast(CEV_SERVER_FIGHT, step); }

    std::vector<uint32_t> foes;
};

class PvpPictures : public PvpScreenTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        UseScreen(kDesignSizes[GetParam()]);
        if (GetParam() == 1) UseChinese();
        PvpScreenTest::SetUp();
    }
};

TEST_P(PvpPictures, ArenaAndDuel) {
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 5));
    Hero().data.fury = 1000;
    Hero(2).data.hp /= 3;
    Hero().Skills().SetCoolDown(Hero().Skills().GetColorSkill(1));
    FindNpc(foes[1])->Die(nullptr, 0);
    Pass(3000);
    KeepPicture("pvp-arena");
    Say(kServerFightTimeUp);
    Pass(1000);
    KeepPicture("pvp-time-up");
    Pass(5000);
    KeepPicture("pvp-defeat");
    MapSystem()->Leave();
    Settle();

    const RegisterBattleMode duel(kMapDuel, [](SBattleMode& mode) {
        mode.watchedHeroes = [](const CGameUser&) { return LineUp{0, 1, 2, 3, 4}; };
        mode.isWon = [](const CMap&) { return true; };
    });
    ASSERT_TRUE(BeginFight(kMapDuel, 5));
    Pass(3000);
    KeepPicture("pvp-duel");
    Say(kServerFightBroken);
    Pass(500);
    KeepPicture("pvp-broken");
}

INSTANTIATE_TEST_SUITE_P(Sizes, PvpPictures, testing::Range(0, 3));

}  // namespace
