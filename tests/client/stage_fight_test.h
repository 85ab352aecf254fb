/*
 * Lets a test take a player from the line-up through a stage to its result by calling the client's
 * systems directly. Enter() must have succeeded before ShowResult() and Leave(), which use the
 * current map without checking it. Win() goes the whole way.
 */
#pragma once

#include <gtest/gtest.h>

#include "client/core/requests.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "client/systems/explore_client.h"
#include "common/model/map/map.h"
#include "common/world/events.h"
#include "tests/client/online_test.h"

// A player in the game who fights on stages, without their windows.
class StageFightTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        ASSERT_TRUE(EnterGame());
    }

    static UserBattle& Battle() { return GetUser()->GetBattle(); }
    static CMap* Map() { return MapSystem()->GetCurMap(); }
    static int Stamina() { return GetUser()->stamina.points; }
    static int Plays(uint32_t stageId) { return Battle().GetPlayBattlCount(stageId); }

    bool Enter(int32_t stageId, int mapType = kMapGeneral, const LineUp& lineUp = {0, 1, 2, kNoHero, kNoHero}) {
        // Exploring keeps its line-up in a system of its own. If the line-up isn't saved, the
        // battle isn't entered.
        const bool isSaved = mapType == kMapExplore ? SysExplore_Clt()->SenderSaveLineup(lineUp)
                                                    : BattleSystem()->SenderSaveLineup(mapType, lineUp) == kBattleOk;
        if (!isSaved) return false;
        if (BattleSystem()->EnterBattle(stageId, mapType, {lineUp, {}}) != kBattleOk) return false;
        return Settle() && Map();
    }
    // As the result screen does it.
    static void ShowResult(int stars) {
        Map()->stars = static_cast<uint8_t>(stars);
        // No stars means a lost fight, so the second argument follows from the first.
        BattleModeOf(Map()->type).onResultShown(*Map(), stars > 0);
    }
    static void Leave(SBattleMode::ELeave how = SBattleMode::kLeaveToWindow) {
        BattleModeOf(Map()->type).leave(*Map(), how);
    }
    bool Win(int32_t stageId, int stars = 3, int mapType = kMapGeneral) {
        if (!Enter(stageId, mapType)) return false;
        // A minute lies between entry and result, as if the fight had really been fought.
        clock.Pass(60'000);
        ShowResult(stars);
        Leave();
        return Settle();
    }
    // Past the client's own checks.
    template <class Request, class... Fields>
    void Demand(const Request& request, const Fields&... fields) {
        Ask(request, fields...);
        Settle();
    }
};
