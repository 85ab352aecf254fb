/*
 * Plays the server towards the client's rankings. Tell sends a message of the misc system and lets
 * the client settle. The tests then read the stored places or the texts of the open window.
 */
#include "client/systems/ranking_client.h"

#include "client/systems/misc_client.h"
#include "client/ui/framework/windows.h"
#include "tests/client/ui/hub_test.h"

namespace {

class RankingClientTest : public HubTest {
protected:
    template <class... Fields>
    bool Tell(const MessageNumber& id, const Fields&... fields) {
        return servers.Send(kRole, Bytes(kGameSystemMessage, I16(MiscSystem()->GetIndex()), id, fields...)) && Settle();
    }
    static STopList List(std::initializer_list<const char*> names) {
        STopList list;
        for (const char* name : names) {
            STopDataInfo& player = list.emplace_back();
            // The new player is already in the list, so the numbers begin at 1.
            player.id = list.size();
            player.name = name;
        }
        return list;
    }
};

TEST_F(RankingClientTest, AShorterListKeepsTheOldPlacesBehindItButForTheArena) {
    for (const auto& [id, ranking] :
         {std::pair(s2c_ranking::kTower, kTowerRanking), {s2c_ranking::kOrvik, kOrvikRanking}}) {
        ASSERT_TRUE(Tell(id, List({"Ann", "Bea", "Cyd"})) && Tell(id, List({"Dot"})));
        EXPECT_EQ(Rankings()->GetPlayers(ranking)[0].name, "Dot");
        EXPECT_EQ(Rankings()->GetPlayers(ranking)[2].name, ranking == kTowerRanking ? "Cyd" : "");
    }
    STopList tooMany;
    // Ten places too many must not make the message fail.
    tooMany.resize(kRankingSize + 10);
    EXPECT_TRUE(Tell(s2c_ranking::kTower, tooMany));
}

TEST_F(RankingClientTest, FamiliesAreComparedByAllTheirExperience) {
    OpenWindow(kFuncRankings);
    ASSERT_TRUE(Settle() && TapText("top_tab_family") && Settle());
    // Level 3 with 100 experience shows as 75,100, so reaching level 3 counts for 75,000. Level
    // 200 with nothing on top shows as 17,660,000, although its own number is the smaller one.
    ASSERT_TRUE(Tell(s2c_ranking::kFamily, SFamilyTopList{{{1, "Oaks", 3, 100}, {2, "Elms", 200, 0}}}) &&
                Tell(s2c_ranking::kOwnRank, kFamilyRanking, 0));
    Frame();
    EXPECT_TRUE(Shows("75,100"));
    EXPECT_TRUE(Shows("17,660,000"));
    EXPECT_TRUE(Shows("UI_TASK_TEXT_GOTO"));

    // A late message for another tab changes nothing.
    ASSERT_TRUE(Tell(s2c_ranking::kOwnRank, kLevelRanking, 3));
    EXPECT_TRUE(Shows("75,100"));
}

}  // namespace
