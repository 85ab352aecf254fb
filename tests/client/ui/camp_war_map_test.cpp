// The camp war's map, told by a server's messages.

#include "client/systems/camp_war_client.h"
#include "client/ui/camp_war/panel.h"
#include "client/ui/framework/entrances.h"
#include "common/world/game_host.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;
using qo_lib::QoPacket;

namespace {

constexpr int kCapital = 1;
constexpr int kAlderFord = 10;
constexpr int kOldTolvarne = 13;

class CampWarMapTest : public OnlineTest {
protected:
    void Enter(uint8_t camp) {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        servers.AddFault({Step::kSystemMessage, Fault::kSilence});  // the tests tell everything
        ::Enter(kFuncCampWar);
        TellCamp(camp);
    }

    template <class Write>
    static void Tell(int16_t id, const Write& write) {
        QoPacket answer(QoPacket::kMaxCapacity);
        write(answer);
        answer.BeginRead();
        EXPECT_TRUE(CampWarSystem()->ProcessCmd(id, answer)) << id;
        EXPECT_FALSE(answer.IsError());
        ::App()->Link().AwaitedReplies().AnswerAll(static_cast<int16_t>(CampWarSystem()->GetIndex()));
    }
    static void TellCamp(uint8_t camp, uint8_t post = 5, uint32_t skillEnd = 0) {
        Tell(s2c_camp_war::kOwn, [&](QoPacket& out) { WriteFields(out, camp, int32_t{0}, post); });
        CampWarCampData record;
        record.skillEndTime = skillEnd;
        Tell(s2c_camp_war::kCamp, [&](QoPacket& out) { record.Serialize(WriteFields(out, int32_t{camp})); });
    }
    static void TellCity(int cityId, uint8_t camp, uint8_t state = kCityPeace) {
        Tell(s2c_camp_war::kCityChanged, [&](QoPacket& out) {
            CampWarCityRecord city;
            city.camp = camp;
            city.SerializeBase(WriteFields(out, int32_t{cityId}));
            out << state;
        });
    }
    static void TellTops() {
        static constexpr const char* kNames[] = {"Isolde of the Fens",
                                                 "Wulfric",
                                                 "Mira",
                                                 "Old Barnaby",
                                                 "Tamsin",
                                                 "Corvin",
                                                 "Elspeth",
                                                 "Garth",
                                                 "Nessa",
                                                 "Bram"};
        Tell(s2c_camp_war::kRankings, [](QoPacket& out) {
            for (int camp = 0; camp < kCamps; ++camp) {
                const int rows = 10 - camp * 3;
                WriteFields(out, static_cast<uint8_t>(rows));
                for (int i = 0; i < rows; ++i) {
                    CampWarTop10 entry;
                    entry.id = i == 2 && camp == 1 ? 0 : 100 + i;  // an empty one leaves no gap
                    entry.feats = 10500 - 1000 * i;
                    entry.post = static_cast<uint8_t>(11 - i);
                    entry.name = kNames[i];
                    entry.Serialize(out);
                }
            }
        });
    }

    static bool IsLit(int road) {
        const Node* lit = FindWindow(kFuncCampWar)->Find(road);
        return lit && lit->IsVisible();
    }
};

TEST_F(CampWarMapTest, RoadsAreLitAsFarAsATeamGets) {
    ASSERT_NO_FATAL_FAILURE(Enter(1));
    const auto lit = [] {
        std::string roads;
        for (int road = 101; road <= 115; ++road) roads += IsLit(road) ? std::to_string(road - 100) + " " : "";
        return roads;
    };
    EXPECT_EQ(lit(), "1 2 7 9 ");
    TellCity(kAlderFord, 1);
    EXPECT_EQ(lit(), "1 2 7 8 9 13 ");
    TellCity(kAlderFord, 1, kCityFight);
    TellCity(kOldTolvarne, 3, kCitySafe);
    EXPECT_EQ(lit(), "1 2 7 9 ");
    TellTops();
    TellCamp(1, 8, GetServerTime() + 1500);
    Pass(1000);
    KeepPicture("camp-map");
    TellCity(kCapital, 1, kCityFight);
    EXPECT_EQ(lit(), "");
    OpenCampPanel(kCampPanelTop);
    Pass(300);
    KeepPicture("camp-top");
    CloseCampPanel(kCampPanelTop);
    OpenCampPanel(kCampPanelRules);
    for (int page = 1; page <= 4; ++page) {
        Pass(300);
        KeepPicture("camp-rules-" + std::to_string(page));
        EXPECT_EQ(TapText("CAMP_WAR_TIP_69"), page < 4);
    }
}

}  // namespace
