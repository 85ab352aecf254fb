// The camp war's map, with messages from the test.

#include "common/world/game_host.h"
#include "tests/client/ui/camp_war_ui_test.h"

using namespace engine;

namespace {

constexpr int kCapital = 1;
constexpr int kAlderFord = 10;
constexpr int kOldTolvarne = 13;

// The helpers keep no state: each builds a fresh record, fills in what the test needs and passes
// it on as a message. A later message therefore replaces the earlier values with defaults wherever
// the test gives none, such as the end of a decree in TellCamp.
class CampWarMapTest : public CampWarUiTest {
protected:
    // Camp 0 stands for a player who hasn't joined any, which brings up the choice of a camp.
    void Enter(uint8_t camp) {
        ASSERT_NO_FATAL_FAILURE(OpenMap());
        TellCamp(camp);
    }

    static void TellCamp(uint8_t camp, uint8_t post = 5, uint32_t skillEnd = 0) {
        Tell(s2c_camp_war::kOwn, camp, int32_t{0}, post);
        CampWarCampData record;
        record.skillEndTime = skillEnd;
        TellBy(s2c_camp_war::kCamp, [&](QoPacket& out) { record.Serialize(WriteFields(out, int32_t{camp})); });
    }
    // The answer to sending a team serves as the refusal for other requests too, since an error in
    // it ends whatever wait is going on. BeginRead turns the packet just written into one to be
    // read, and ProcessCmd must report that it took the message.
    static void Refuse(CampWarError error) {
        QoPacket answer(QoPacket::kMaxCapacity);
        WriteFields(answer, int32_t{error}).BeginRead();
        EXPECT_TRUE(CampWarSystem()->ProcessCmd(s2c_camp_war::kTeamSent, answer));
    }
    static bool Awaits(int16_t answer) {
        return ::App()->Link().AwaitedReplies().Has(static_cast<int16_t>(CampWarSystem()->GetIndex()), answer);
    }
    // The state follows the record as a byte of its own, so it is passed separately and not set in
    // city.
    static void TellCity(int cityId, uint8_t camp, uint8_t state = kCityPeace) {
        TellBy(s2c_camp_war::kCityChanged, [&](QoPacket& out) {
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
        TellBy(s2c_camp_war::kRankings, [](QoPacket& out) {
            for (int camp = 0; camp < kCamps; ++camp) {
                // The lists get shorter from camp to camp, with 10, 7 and 4 rows, so the panel is
                // seen with full and with partly filled columns. The ten names are enough for the
                // longest.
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

    // A road that isn't found counts as unlit, so a missing node doesn't end the test with a null
    // pointer.
    static bool IsLit(int road) {
        const Node* lit = FindWindow(kFuncCampWar)->Find(road);
        return lit && lit->IsVisible();
    }
};

TEST_F(CampWarMapTest, RoadsAreLitAsFarAsATeamGets) {
    ASSERT_NO_FATAL_FAILURE(Enter(1));
    const auto lit = [] {
        std::string roads;
        // The road nodes have the ids 101 to 115, and the text lists them as 1 to 15.
        for (int road = 101; road <= 115; ++road) roads += IsLit(road) ? std::to_string(road - 100) + " " : "";
        return roads;
    };
    EXPECT_EQ(lit(), "1 2 7 9 ");
    TellCity(kAlderFord, 1);
    // Holding Alder Ford opens the ways beyond it, which adds roads 8 and 13 to the four from the
    // start.
    EXPECT_EQ(lit(), "1 2 7 8 9 13 ");
    // Both changes come before the next look: Alder Ford is fought over and Old Tolvarne is safe.
    // Roads 8 and 13 go dark again.
    TellCity(kAlderFord, 1, kCityFight);
    TellCity(kOldTolvarne, 3, kCitySafe);
    EXPECT_EQ(lit(), "1 2 7 9 ");
    TellTops();
    TellCamp(1, 8, GetServerTime() + 1500);
    Pass(1000);
    KeepPicture("camp-map");
    TellCity(kCapital, 1, kCityFight);
    // Once the capital itself is fought over, no road is lit, not even those of the start.
    EXPECT_EQ(lit(), "");
    OpenCampPanel(kCampPanelTop);
    Pass(300);
    KeepPicture("camp-top");
    CloseCampPanel(kCampPanelTop);
    OpenCampPanel(kCampPanelRules);
    for (int page = 1; page <= 4; ++page) {
        Pass(300);
        KeepPicture("camp-rules-" + std::to_string(page));
        // The text that turns the page is found on the first three pages and missing on the
        // fourth, which is the last.
        EXPECT_EQ(TapText("CAMP_WAR_TIP_69"), page < 4);
    }
}

TEST_F(CampWarMapTest, WhoHasNoCampChoosesOneAndTheLastPictureStandsForAny) {
    // The values belong to the pictures in the same order. The fourth picture sends 0, which
    // leaves the choice of the camp open.
    constexpr uint8_t kCampsSent[] = {1, 2, 3, 0};
    constexpr const char* kPictures[] = {"CAMP_WAR_CAMP_1", "CAMP_WAR_CAMP_2", "CAMP_WAR_CAMP_3", "camp_war_any"};
    ASSERT_NO_FATAL_FAILURE(Enter(0));
    ASSERT_TRUE(Settle() && Shows("camp_war_choose"));
    for (size_t i = 0; i < std::size(kPictures); ++i) {
        Pass(325);
        ASSERT_TRUE(TapText(kPictures[i]));
        ASSERT_TRUE(TapText("BUTTON_OK"));
        EXPECT_TRUE(Sends(c2s_camp_war::kJoin, kCampsSent[i]));
        // The refusal leaves the player without a camp, so the choice stays open and the next
        // picture can be tried in the same test.
        Refuse(kCampWarWrongTime);
        EXPECT_TRUE(TapBox());
    }
    Tell(s2c_camp_war::kJoined, uint8_t{2});
    EXPECT_FALSE(Shows("camp_war_choose"));
}

TEST_F(CampWarMapTest, ARefusalEndsTheWaitAndALateAnswerOpensNothing) {
    ASSERT_NO_FATAL_FAILURE(Enter(1));
    CampWarSystem()->Send_OpenMainCity();
    EXPECT_TRUE(Awaits(s2c_camp_war::kCapitalOpened));
    // The refusal comes under another message than the awaited one, and yet the wait for the
    // capital has to end.
    Refuse(kCampWarWrongTime);
    EXPECT_FALSE(Awaits(s2c_camp_war::kCapitalOpened));
    EXPECT_EQ(BoxText(), LanStringFind("CAMPWARE_WRONG_TIME"));

    CampWarSystem()->Send_OpenCity(kAlderFord);
    // The player leaves before the answer is there, so the late kCityOpened must not bring the
    // panel up.
    CampWarSystem()->Send_CloseCity();
    Tell(s2c_camp_war::kCityOpened, int32_t{kAlderFord});
    EXPECT_FALSE(FindCampPanel(kCampPanelCity));
    FindWindow(kFuncCampWar)->CloseUI();
    Tell(s2c_camp_war::kCityOpened, int32_t{kAlderFord});
    TellCity(kAlderFord, 2, kCityFight);  // while the map is closed, nobody asks for the city
    EXPECT_FALSE(Awaits(s2c_camp_war::kCityOpened));
}

}  // namespace
