/*
 * Checks how an answer from the list server becomes the global ServerAreas(). Two tests build a
 * packet by hand, pass it straight to a CGetGateList and compare a one-line summary of the list,
 * so they need no connection. The last one runs the client against local servers, with a clock the
 * test moves, to see when a refused connection is tried again.
 */
#include "client/stages/start/gate_list.h"

#include "client/core/server_areas.h"
#include "client/data/area_table.h"
#include "common/world/wire.h"
#include "tests/client/online_test.h"

namespace {

constexpr char kGroups[] = "ID,name,startArea,endArea\n1,North,1,10\n";

class GateListTest : public ClientTest {
protected:
    // ServerAreas() outlives a test, so it is emptied on both sides; otherwise the list, token or
    // version of one test would show up in the next.
    GateListTest() { ServerAreas() = {}; }
    ~GateListTest() override { ServerAreas() = {}; }

    template <class... Fields>
    void Answer(Fields... fields) {
        qo_lib::QoPacket packet(4096);
        WriteFields(packet, list2c::kAreas, fields...).BeginRead();
        list.OnReceive(nullptr, packet);
    }

    static SListedArea Listed(int16_t id, bool open, int32_t state) {
        SListedArea listed{open, {}};
        listed.area.serverId = id;
        listed.area.name = "S" + std::to_string(id);
        listed.area.state = state;
        return listed;
    }

    static std::string Summary() {
        std::string text;
        for (const SAreaInfo& server : ServerAreas().list) {
            text += qo_lib::CA("%d/%d '%s' %d; ", server.serverId, server.areaId, server.name.c_str(), server.state);
        }
        return text;
    }

    CGetGateList list{"", 0};
};

TEST_F(GateListTest, SubServersGetEntriesOfTheirOwnAndAllAreSorted) {
    SAreaList answer{{Listed(3, false, 4), Listed(10, true, 0), Listed(7, true, 4)}, "login.example", 99};
    answer.areas[2].area.subServerIds = {8, 1};
    answer.areas[2].area.subServerNames = {"Merged"};
    Answer(uint32_t{5}, kGroups, answer);

    // Sorted by falling server id. Server 7 brings in 8 and 1, which take its area id and its
    // state 4; there is only one name for the two, so 1 stays unnamed. The closed 3 goes from
    // state 4 to 1, the open 10 from 0 to 2.
    EXPECT_EQ(Summary(), "10/10 'S10' 2; 8/7 'Merged' 4; 7/7 'S7' 4; 3/3 'S3' 1; 1/7 '' 4; ");
    EXPECT_EQ(ServerAreas().loginPort, 99);
    EXPECT_EQ(ServerAreas().groups->Find(1)->name, "North");
}

TEST_F(GateListTest, ADamagedAnswerLeavesTheListAsItWas) {
    Answer(uint32_t{5}, kGroups, SAreaList{{Listed(1, true, 2)}, "", 0});
    // A bare number stands where the table of groups belongs. In the answer after it the range
    // runs backwards, from 10 to 9. Neither may replace anything the first answer stored.
    Answer(uint32_t{5}, int16_t{30000}, Listed(2, true, 2));
    Answer(uint32_t{6}, "ID,name,startArea,endArea\n1,Backwards,10,9\n", SAreaList());

    EXPECT_EQ(list.GetLastError(), "packet error");
    EXPECT_EQ(Summary(), "1/1 'S1' 2; ");
    EXPECT_EQ(ServerAreas().token, 1u);
    EXPECT_EQ(ServerAreas().groupsVersion, 5u);
}

using GateListOnlineTest = OnlineTest;

TEST_F(GateListOnlineTest, AServerThatRefusesIsDialledAgainAfterASecond) {
    servers.SetReachable(Server::kList, false);
    ASSERT_TRUE(StartApp());
    StartStage().RequestAreas();
    Settle();
    servers.SetReachable(Server::kList, true);
    clock.Pass(900);
    Settle(90);
    EXPECT_FALSE(StartStage().HasNewAreas());
    // 900 and 100 make the full 1000, so the list must come now and not before.
    clock.Pass(100);
    EXPECT_TRUE(Await([] { return StartStage().HasNewAreas(); }));
}

}  // namespace
