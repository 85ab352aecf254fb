/*
 * Checks the entry level of ten game functions through one table, in which a row pairs the
 * configured level with a call to the matching system's own check. The loop moves one user to the
 * level just below, where the check must refuse, and then to the level itself, where it must
 * accept. Nothing but the level changes between the two calls.
 */
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/group/group_system.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/systems/mark/mark_system.h"
#include "common/systems/mining/mining_system.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "common/systems/tower/tower_system.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "qo_lib/ini.h"
#include "tests/common/rules_test.h"

namespace {

using GatesTest = RulesTest;

TEST_F(GatesTest, EachFunctionOpensAtItsLevelAndNotBefore) {
    CGameUser& user = *World()->CreateUser();
    struct Gate {
        const char* name;
        int level;
        // The lambdas hold the user by reference, so they see the level that the loop sets after
        // the table is built.
        std::function<bool()> isOpen;
    };
    // The levels come from the same settings that the game reads, so a changed setting moves both
    // sides of a row and the test still holds.
    const Gate gates[] = {
        {"bonds", GetSpecialSetting("group", "enter_level"),
         [&] { return GroupSystem_Shared()->CheckEnter(user) == kGroupOk; }},
        {"tower", GetSpecialSetting("babel", "enter_level"),
         [&] { return BabelSystem_Shared()->CheckEnter(user) == kBabelOk; }},
        {"camp war", CampWarSystem_Shared()->GetSettings().openLevel,
         [&] { return CampWarSystem_Shared()->CheckOpenPanel(user) == kCampWarOk; }},
        {"expeditions", CGsCfg::ExploreOpenLevel, [&] { return CGameSystemExplore::CheckOpenSystem(&user); }},
        {"duels", CGsLBSMgr::GetHallLevel(), [&] { return CGsLBSMgr::CheckEnterHall(user) == kLbsOk; }},
        {"marks", CGsMarkMgr::Setting("enter_level"), [&] { return CGsMarkMgr::CheckEnter(user) == kMarkOk; }},
        {"mines", GetSpecialSetting("mining", "enter_hall_level"),
         [&] { return CGsMiningMgr::CheckEnterHall(user) == kMiningOk; }},
        {"arena", CGsOrvikMgr::GetEnterHallLevel(), [&] { return CGsOrvikMgr::CheckEnterHall(user) == kOrvikOk; }},
        {"ladder", CGsPveOrvikMgr::Setting("enter_hall_level"),
         [&] { return CGsPveOrvikMgr::CheckEnter(user) == kPveOrvikOk; }},
        {"world boss", CGsWorldBossMgr::GetEnterLevel(),
         [&] { return WorldBossSystem_Shared()->CheckEnter(user) == kWorldBossOk; }},
    };
    for (const Gate& gate : gates) {
        SCOPED_TRACE(gate.name);
        // A level of 0 would turn into 65535 when 1 is taken off and cast to uint16_t, and a level
        // of 1 would leave nothing but 0 to test below it.
        ASSERT_GT(gate.level, 1);
        user.data.level = static_cast<uint16_t>(gate.level - 1);
        EXPECT_FALSE(gate.isOpen());
        user.data.level = static_cast<uint16_t>(gate.level);
        EXPECT_TRUE(gate.isOpen());
    }
}

}  // namespace
