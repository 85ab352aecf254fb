/*
 * Checks how a server start treats stored end times that lie in the future. Those further ahead
 * than any real wait are ended, and those that the settings can explain are kept. Both tests write
 * end times straight into the live data, start the servers again, enter and read the same fields.
 */
#include "localserver/realm/false_future.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "localserver/game/camp_war.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class FalseFutureTest : public ProbeTest {};

TEST_F(FalseFutureTest, AClockThatWasAYearAheadBlocksNobody) {
    Visit visit = Enter();
    // This is a function because the restart loads the data anew: pointers taken before Start must
    // not be used after it, so each use fetches them again.
    const auto waits = [] {
        CGameUser& user = *Probe::Annika().user;
        CUserMiningInfo& mining = user.GetMining();
        return std::vector<uint32_t*>{
            &user.lottery.gold.nextFreeTime,  &user.lottery.diamond.nextFreeTime, &user.pveOrvik.coolDownEnd,
            &user.explore.shared.coolDownEnd, &user.family.rejoinTimes[7],        &mining.familyFightCoolDownEnd,
            &mining.mines[0].endTime,         &mining.mines[0].lastRewardTime,
        };
    };
    constexpr uint32_t kYear = 365 * 24 * 3600;
    for (uint32_t* time : waits()) *time = GetServerTime() + kYear;
    ASSERT_TRUE(Start());
    visit = Enter();
    for (size_t i = 0; i < waits().size(); ++i) EXPECT_LE(*waits()[i], GetServerTime()) << i;

    // An end 20 seconds ahead lies within the limit of 30, so it must stay untouched.
    uint32_t soon = GetServerTime() + 20;
    EndFalseFuture(soon, 30);
    EXPECT_EQ(soon, GetServerTime() + 20);
}

TEST_F(FalseFutureTest, AWaitOfDaysThatTheSettingsDemandGoesOn) {
    // Writes a changed copy of an asset into the test's folder. The search must succeed, otherwise
    // the test would run with the usual settings.
    const auto change = [this](const std::string& file, const std::string& setting, const std::string& demanded) {
        std::ostringstream text;
        text << std::ifstream(TOLVARNE_ASSETS "/" + file).rdbuf();
        std::string changed = text.str();
        const size_t at = changed.find(setting);
        ASSERT_NE(at, std::string::npos) << file;
        std::filesystem::create_directories(std::filesystem::path(folder.Path(file)).parent_path());
        folder.Write(file, changed.replace(at, setting.size(), demanded));
    };
    // 259200 is 3 * 24 * 3600. The two days used below fit into that, but are far beyond the usual
    // 3600 and 300 seconds, so they survive only if the start reads the changed settings.
    change("campWarSkill.csv", ",500,3600,", ",500,259200,");  // three days
    change("Lua/explore.lua", "kCoolDown = 300", "kCoolDown = 259200");
    ASSERT_TRUE(Start());
    Visit visit = Enter();
    const auto waits = [] {
        Player& annika = Probe::Annika();
        AreaWar& war = annika.realm.features.Get<CampWars>().WarOf(annika.area);
        return std::vector<uint32_t*>{&annika.user->explore.shared.coolDownEnd, &war.camps[0].coolDownEnds[1]};
    };
    const uint32_t end = GetServerTime() + 2 * 24 * 3600;
    for (uint32_t* time : waits()) *time = end;
    ASSERT_TRUE(Start());
    visit = Enter();
    for (uint32_t* time : waits()) EXPECT_EQ(*time, end);
}

}  // namespace
}  // namespace localserver
