/*
 * Tests the server list twice: by itself, with servers and groups filled in by hand, and as part
 * of the title screen with the local servers behind it. The first fixture adds the layer to the
 * running scene and records what its two callbacks report. The second opens the list by a tap,
 * picks servers by their visible names and checks which one is entered.
 */
#include "client/stages/start/area_cell.h"
#include "client/stages/start/area_layer.h"
#include "engine/figures/armature.h"
#include "tests/client/stages/title_test.h"

namespace {

using engine::Vec2;

// The list by itself, on servers and groups of the test's own.
class ServerListTest : public TitleTest {
protected:
    void SetUp() override {
        TitleTest::SetUp();
        ASSERT_TRUE(StartApp());
        Frame();
        for (const int16_t id : {12, 10, 7, 3, 1}) {
            // Entries are added with falling ids, the order in which a received list is kept.
            SAreaInfo& server = ServerAreas().list.emplace_back();
            server.serverId = id;
            server.name = "A server with a very long name";
            server.state = id == 7 ? SAreaInfo::kRecommended : SAreaInfo::kHot;
        }
        ASSERT_TRUE(LoadAreaInfo("+ID,name,startArea,endArea\n1,Empty,20,30\n2,Late,11,19\n3,Early,1,10\n"));
        list = engine::RunningScene()->Add(engine::create<CGameAreaLayer>(), 2000);
        list->onServerChosen = [this](int id) { chosen.push_back(id); };
        list->onGroupChosen = [this](uint16_t index) { groups.push_back(index); };
        list->OpenArea();
    }

    std::vector<int> Listed() const {  // the last login first
        std::vector<int> ids;
        for (const CGameAreaCell* cell : ShownNodes<CGameAreaCell>(*list)) ids.push_back(cell->GetServerId());
        return ids;
    }
    Vec2 CornerOf(size_t cell) const { return ShownNodes<CGameAreaCell>(*list).at(cell)->ToWorld({}); }

    // Belongs to the running scene; the test only borrows it.
    CGameAreaLayer* list = nullptr;
    std::vector<int> chosen;
    std::vector<int> groups;
};

TEST_F(ServerListTest, TheTablesLastGroupComesFirstAndFillsTwoColumns) {
    // The first cell is the last login, which without a record falls back to the head of the list,
    // 12. The others are the group "Early", 1 to 10, the last row of the table; 12 itself lies in
    // "Late".
    EXPECT_EQ(Listed(), (std::vector{12, 10, 7, 3, 1}));
    // Cell 0 is the last login, so the group starts at cell 1: the next cell is 300 to the right,
    // the one after it 70 below the first.
    EXPECT_EQ(CornerOf(2) - CornerOf(1), (Vec2{300, 0}));
    EXPECT_EQ(CornerOf(3) - CornerOf(1), (Vec2{0, -70}));
    // Of the five servers only 7 is recommended, and just one armature may show.
    EXPECT_EQ(ShownNodes<engine::Armature>(*list).size(), 1u);

    const auto texts = ShownNodes<engine::Label>(*ShownNodes<CGameAreaCell>(*list)[1]);
    for (size_t i = 1; i < texts.size(); ++i) {
        // Each label has to end before the next begins, even with the very long name.
        EXPECT_LT(texts[i - 1]->Box().x + texts[i - 1]->Box().width, texts[i]->Box().x);
    }

    engine::Settings().SetInteger(kServerRecordKey, 3);
    ASSERT_TRUE(TapText("Empty") && TapText("Empty"));
    // The second tap on the same group is not reported. The index counts from the end of the
    // table: Early 0, Late 1, Empty 2.
    EXPECT_EQ(groups, std::vector{2});
    list->OpenArea();
    // The group stays chosen when the list is opened again and has no servers, so only the
    // recorded last login, 3, is left.
    EXPECT_EQ(Listed(), std::vector{3});
}

TEST_F(ServerListTest, ADragChoosesNothing) {
    // A point inside the cell of server 7. Moving 110 sideways is too far although it stays in the
    // cell, and 40 to the left ends at -20, outside it. The move by 60 and 20 stays inside and
    // still counts as a tap.
    const Vec2 start = CornerOf(2) + Vec2{20, 30};
    host.Drag(start, start + Vec2{110, 0});
    host.Drag(start, start + Vec2{-40, 0});  // into its neighbour
    EXPECT_TRUE(chosen.empty());
    host.Drag(start, start + Vec2{60, 20});
    EXPECT_EQ(chosen, std::vector{7});
}

TEST_F(ServerListTest, ItBearsATableAndAListThatShrinkWhileItIsOpen) {
    std::string many = "+ID,name,startArea,endArea\n";
    for (int id = 1; id <= 30; ++id) many += FormatText("%d,Group %d,1,10\n", id, id);
    ASSERT_TRUE(LoadAreaInfo(many));
    list->OpenArea();
    ASSERT_TRUE(TapText("Group 26"));

    ASSERT_TRUE(LoadAreaInfo("+ID,name,startArea,endArea\n1,Only,1,2\n"));
    // The braces copy the last entry, server 1, before the assignment drops the rest. The list is
    // not reopened yet, so the layer works on with cells made for the longer data.
    ServerAreas().list = {ServerAreas().list.back()};
    host.Drag({160, 120}, {160, 480});
    Pass(1000);
    Tap(*ShownNodes<CGameAreaCell>(*list)[1]);
    // The old cell still reports the id it was made with, though server 10 has left the list.
    EXPECT_EQ(chosen, std::vector{10});

    list->OpenArea();
    // "Group 26" had index 4, which the table of one row no longer has, so the list must fall back
    // to "Only". Server 1 then shows as last login and as member of the group; without a table
    // only the first remains.
    EXPECT_EQ(Listed(), (std::vector{1, 1}));
    ServerAreas().groups.reset();
    list->OpenArea();
    EXPECT_EQ(Listed(), std::vector{1});
}

class ServerChoiceTest : public TitleTest {
protected:
    bool OpenList() { return TapText("UI_SELECT_AREA") && AwaitText("ALL_SERVERS"); }
};

TEST_F(ServerChoiceTest, AServerOfAnotherGroupIsEnteredAndOfferedTheNextTime) {
    ASSERT_TRUE(LogIn() && OpenList());
    const int first = GetServerId();
    ASSERT_TRUE(TapText("NEAR_LOGIN") && Shows("ENTER_GAME"));
    EXPECT_EQ(GetServerId(), first);

    ASSERT_TRUE(OpenList() && TapText("Heartland") && AwaitText("Amber Wood") && TapText("Amber Wood"));
    // The two ids differ for this server: 1 here, but 3 in the player's data below. They can't
    // stand in for each other.
    EXPECT_EQ(GetCurServerId(), 1);
    ASSERT_TRUE(TapText("ENTER_GAME") && AwaitGame());
    EXPECT_EQ(Player().serverId, 3);

    ASSERT_TRUE(OpenTitle());
    EXPECT_TRUE(Shows("Amber Wood"));
}

TEST_F(ServerChoiceTest, AClosedServerIsNeverAsked) {
    ASSERT_TRUE(LogIn() && OpenList() && TapText("ELSS_CLOSE") && TapText("ENTER_GAME"));
    EXPECT_EQ(BoxText(), LanStringFind("SEVER_CLOSE"));
    // The closed state is already known from the list, so the refusal must come without a
    // connection.
    EXPECT_FALSE(App()->Link().HasConnection());
    EXPECT_TRUE(TapBox() && OpenList());
}

TEST_F(ServerChoiceTest, TheLoadingPictureEndsWhenTheListServerDoesNotAnswer) {
    ASSERT_TRUE(LogIn());
    servers.SetReachable(Server::kList, false);
    ASSERT_TRUE(TapText("UI_SELECT_AREA") && IsMasked());
    // By now the client has stopped showing the wait and opened a box, but it goes on asking: once
    // the server is back, the list arrives without another tap.
    Wait(16);
    EXPECT_FALSE(IsMasked());
    EXPECT_TRUE(TapBox());

    servers.SetReachable(Server::kList, true);
    ASSERT_TRUE(AwaitOverTime(25, [] { return StartStage().HasNewAreas(); }));
    EXPECT_FALSE(Shows("ALL_SERVERS"));  // the player isn't waiting for it any more
    EXPECT_TRUE(OpenList());
}

}  // namespace
