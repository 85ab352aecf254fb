// The camp war's city panels, with messages from the test.

#include "client/ui/line_up/line_up.h"
#include "common/model/user/game_day.h"
#include "common/world/game_host.h"
#include "tests/client/ui/camp_war_ui_test.h"

using namespace engine;

namespace {

constexpr int kCapital = 1;
constexpr int kOwnCity = 4;     // of the player's camp
constexpr int kEnemyCity = 10;  // beside it
// No way leads here from the cities of the player's camp, so a team can't be sent even in peace.
constexpr int kFarCity = 2;

using Team = std::shared_ptr<CampWarFightData>;

// Tests call Enter for an open map with camp and player known, build a CampWarCityRecord with
// MakeTeam and Place, and show it with OpenCity. Later changes to own go out through TellOwn. The
// last two tests do without Enter and log in to a local server, whose answers they await with
// Settle.
class CampWarCityTest : public CampWarUiTest {
protected:
    // The map isn't opened here, because the tests with a server have to log in first. The fixed
    // screen size gives the pictures the same measure on each run.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        UseScreen({1136, 640});
    }
    // The player's camp and post are told first, then the camp's record, then his own. The sums
    // for today and yesterday are those from which the capital's panel works out its shares.
    void Enter() {
        ASSERT_NO_FATAL_FAILURE(OpenMap());
        Tell(s2c_camp_war::kOwn, uint8_t{1}, int32_t{0}, uint8_t{8});
        CampWarCampData camp;
        camp.today = {1200, 300, 154000};
        camp.contributionToday = 4000;
        camp.yesterday = {2400, 260, 301000};
        camp.contributionYesterday = 9000;
        TellBy(s2c_camp_war::kCamp, [&](QoPacket& out) { camp.Serialize(WriteFields(out, int32_t{kCapital})); });
        TellOwn();
    }

    // The client sees changes to own only after this call. The record and the heroes share one
    // packet, in this order.
    void TellOwn() {
        TellBy(s2c_camp_war::kOwnHeroes, [&](QoPacket& out) {
            own.Serialize(out, 5);
            own.SerializeHero(out);
        });
    }

    // Owner 0 makes a team that belongs to no player: its name is the placeholder x and its heroes
    // all have the id 204. Other teams get the ids 101, 104, 107 and so on. Every hero has a power
    // of 1000, so a team of five comes to 5000.
    static Team MakeTeam(uint64_t owner, int serial, int heroes, int camp) {
        const auto team = std::make_shared<CampWarFightData>();
        team->ownerId = owner;
        team->ownerName = owner ? "Isolde of the Fens" : "x";
        team->serial = serial;
        team->camp = static_cast<uint8_t>(camp);
        for (int i = 0; i < heroes; ++i) {
            const auto hero = std::make_shared<CampWarHeroData>();
            hero->heroId = owner ? 101 + i * 3 : 204;
            hero->power = 1000;
            hero->level = 45;
            hero->star = static_cast<uint8_t>(1 + i % 5);
            hero->color = static_cast<uint8_t>(1 + i * 2);
            team->heroes.push_back(hero);
        }
        return team;
    }
    // The counts are fields of their own beside the list of teams, so they are raised here
    // together with it. A team pushed directly into the list would leave them behind.
    static void Place(CampWarCityRecord::Side& side, const Team& team) {
        side.teams.push_back(team);
        ++side.teamCount;
        side.heroCount += static_cast<int32_t>(team->heroes.size());
    }

    // The request goes out first, because the client opens a city's panel only for an answer it is
    // waiting for. Then the record arrives, and kCityOpened comes last so that the panel finds the
    // city's data in place. ownTeams has to match the player's teams in the record, as it is sent
    // separately.
    void OpenCity(int cityId, CampWarCityRecord city, int ownTeams) {
        CampWarSystem()->Send_OpenCity(cityId);
        TellBy(s2c_camp_war::kCity, [&](QoPacket& out) {
            WriteFields(out, int32_t{cityId}, int32_t{ownTeams});
            city.SerializeBase(out);
            city.SerializeTeam(out);
            out << city.safeUntil;
        });
        Tell(s2c_camp_war::kCityOpened, int32_t{cityId});
    }

    CampWarUserData own;
};

TEST_F(CampWarCityTest, ATeamGoesWhereAWayLeadsAndNothingBarsIt) {
    constexpr int kSend = 169;
    ASSERT_NO_FATAL_FAILURE(Enter());
    // The two locks are seen from the camp that holds the city. An enemy city is closed by the
    // lock for others or by the safe state, and the lock for its own camp doesn't matter, as the
    // first case shows. The player's own city is closed by the lock for its own camp, and being
    // safe is no hindrance there.
    const struct {
        int city;
        uint8_t camp;
        CampWarCityState state;
        bool lockedForOthers;
        bool lockedForOwn;
        bool mayGo;
    } kCases[] = {
        {kEnemyCity, 2, kCityPeace, false, true, true},  {kEnemyCity, 2, kCityFight, false, false, true},
        {kEnemyCity, 2, kCitySafe, false, false, false}, {kEnemyCity, 2, kCityPeace, true, false, false},
        {kOwnCity, 1, kCitySafe, false, false, true},    {kOwnCity, 1, kCityFight, true, false, true},
        {kOwnCity, 1, kCityPeace, false, true, false},   {kFarCity, 2, kCityPeace, false, false, false},
    };
    for (const auto& it : kCases) {
        const uint32_t soon = GetServerTime() + 60;
        CampWarCityRecord city;
        city.camp = it.camp;
        city.state = it.state;
        // The time is set in every case, also in peace, where it must not bar anything: the state
        // decides whether the city is safe.
        city.safeUntil = soon;
        city.lockedForOthersUntil = it.lockedForOthers ? soon : 0;
        city.lockedForOwnUntil = it.lockedForOwn ? soon : 0;
        OpenCity(it.city, city, 0);
        EXPECT_EQ(IsAllowed(kCampPanelCity, kSend), it.mayGo) << it.city << ' ' << int{it.state};
        if (!it.lockedForOthers && !it.lockedForOwn) continue;
        // The locks end after 60 seconds, and 62 have passed now. No message tells of it, so the
        // panel has to notice by the clock.
        Pass(62'000);
        EXPECT_TRUE(IsAllowed(kCampPanelCity, kSend)) << "the lock has ended";
    }
}

TEST_F(CampWarCityTest, ThePlayersTeamsCanBeCalledHomeAndTheOthersSayWhoseTheyAre) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    CampWarCityRecord city;
    city.camp = 1;
    city.state = kCityFight;
    // The defenders are one team of the player, one of somebody else and one of nobody. The last
    // must appear under the text for such teams and not under its name x.
    Place(city.defenders, MakeTeam(GetUser()->GetDbId(), 1, 5, 1));
    Place(city.defenders, MakeTeam(77, 2, 3, 1));
    Place(city.defenders, MakeTeam(0, 3, 5, 1));
    Place(city.attackers, MakeTeam(99, 4, 5, 2));
    OpenCity(kOwnCity, city, 1);
    Pass(400);
    KeepPicture("camp-own-city");
    EXPECT_TRUE(Shows("CAMP_WAR_TIP_33") && Shows("Isolde of the Fens") && Shows("CAMP_WAR_NPC_NAME"));
    EXPECT_TRUE(Shows(FormatText(LanStringFind("CAMP_WAR_TIP_21"), 5)));

    TellBy(s2c_camp_war::kFight, [&](QoPacket& out) { city.SerializeFightInfo(out); });
    Tell(s2c_camp_war::kWatching);
    Pass(2500);
    KeepPicture("camp-fight");
    // Five heroes with 1000 each make the 5000 shown.
    EXPECT_TRUE(Shows(FormatText(LanStringFind("CAMP_WAR_TIP_37"), 5000)));
    // With no defender left the city still belongs to camp 1, so the fight's panel has to stay. It
    // closes only when the record names another camp.
    city.defenders = {};
    TellBy(s2c_camp_war::kFight, [&](QoPacket& out) { city.SerializeFightInfo(out); });
    Pass(2500);
    EXPECT_TRUE(FindCampPanel(kCampPanelFight));
    city.camp = 2;  // it falls
    TellBy(s2c_camp_war::kFight, [&](QoPacket& out) { city.SerializeFightInfo(out); });
    Pass(1500);
    EXPECT_FALSE(FindCampPanel(kCampPanelFight));
    EXPECT_EQ(BoxText(), LanStringFind("CAMP_WAR_TIP_40"));
}

TEST_F(CampWarCityTest, TheFallOfACityIsToldOverItsPanel) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    CampWarCityRecord city;
    city.camp = 1;
    OpenCity(kOwnCity, city, 0);
    EXPECT_TRUE(Shows("CAMP_WAR_NO_TEAMS"));
    // The same city is told again while its panel is open, now in other hands. The panel turns to
    // the view of an enemy city, and the box reports the loss.
    city.camp = 2;
    OpenCity(kOwnCity, city, 0);
    EXPECT_TRUE(Shows("CAMP_WAR_NO_ATTACKERS"));
    EXPECT_EQ(BoxText(), LanStringFind("CAMP_WAR_TIP_40"));
}

TEST_F(CampWarCityTest, GarrisonsAreCountedByCity) {
    constexpr int kCallBackAll = 79;
    ASSERT_NO_FATAL_FAILURE(Enter());
    // The own city comes twice, so that its two teams have to be added up, and the enemy city
    // once, to be left out of the garrisons.
    for (const int city : {kOwnCity, kEnemyCity, kOwnCity}) {
        const Team team = MakeTeam(GetUser()->GetDbId(), 1, 2, 1);
        team->cityId = static_cast<int16_t>(city);
        // MakeTeam gives each team the ids 101 and 104, and the number of heroes so far keeps them
        // apart: 101 and 104, then 103 and 106, then 105 and 108. The ids are shifted in a loop of
        // their own because the number must not grow meanwhile. In a single loop the first team
        // would get 101 and 105, and the third would get 105 again.
        for (const auto& hero : team->heroes) hero->heroId += static_cast<uint32_t>(own.heroes.size());
        for (const auto& hero : team->heroes) own.heroes.push_back(hero);
        own.teams.push_back(team);
    }
    TellOwn();
    Tell(s2c_camp_war::kDefenceOpened);
    Pass(400);
    KeepPicture("camp-garrisons");
    // Two teams of two heroes stand in Millbrook, which makes 4 heroes with a power of 4,000. The
    // team in the enemy city isn't counted.
    EXPECT_TRUE(Shows("4") && Shows("4,000"));
    EXPECT_TRUE(FindShownText(*FindCampPanel(kCampPanelDefence), "Millbrook"));
    EXPECT_FALSE(FindShownText(*FindCampPanel(kCampPanelDefence), "Alder Ford"));
    // The heroes stay in the record and only the teams go, which is enough to empty the list.
    own.teams.clear();
    TellOwn();
    EXPECT_TRUE(Shows("CAMP_WAR_NO_GARRISON") && !IsAllowed(kCampPanelDefence, kCallBackAll));
}

TEST_F(CampWarCityTest, ACureCostsWhatIsLeftOfIt) {
    constexpr int kGoldCure = 148;
    ASSERT_NO_FATAL_FAILURE(Enter());
    const SCampWarSettings& settings = CampWarSystem()->GetSettings();
    // The shortest cure ends within the 20 seconds that pass below, and the other two go on beyond
    // them.
    for (const uint32_t seconds : {10, 100, 3700}) {
        const auto hero = own.Enlist(101 + own.heroes.size());
        hero->state = kCampHeroWounded;
        hero->cureUntil = GetServerTime() + seconds;
    }
    TellOwn();
    Tell(s2c_camp_war::kCureOpened);
    EXPECT_FALSE(IsAllowed(kCampPanelCure, kGoldCure));
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_45"));
    Pass(20'000);
    KeepPicture("camp-wounded");
    EXPECT_TRUE(Shows("CAMP_WAR_TIP_50"));
    // One of the three has recovered by now, so the price in diamonds is for the two who are still
    // wounded.
    EXPECT_TRUE(Shows(std::to_string(2 * settings.cureDiamonds)) && Shows("3/0"));
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_133"));
    EXPECT_TRUE(IsAllowed(kCampPanelCure, kGoldCure));

    // The healed heroes are told before kCured, so the panel has the new state when the answer
    // arrives.
    for (const auto& hero : own.heroes) hero->Heal();
    TellOwn();
    Tell(s2c_camp_war::kCured);
    Pass(300);
    KeepPicture("camp-cured");
    EXPECT_FALSE(IsAllowed(kCampPanelCure, kGoldCure));
    // The notice that nobody needs a cure is held back at first: it is missing after 300
    // milliseconds and there a second later.
    EXPECT_FALSE(Shows("CAMP_NO_CURE_TIP"));
    Pass(1000);
    EXPECT_TRUE(Shows("CAMP_NO_CURE_TIP"));
}

TEST_F(CampWarCityTest, TheCapitalPaysOnceADayAndLetsNobodyGoForHisLastDiamond) {
    constexpr int kCollect = 53;
    ASSERT_NO_FATAL_FAILURE(Enter());
    // The camp's contribution was 9000 yesterday and is 4000 today. A third of yesterday's 2400
    // gives the 800 to collect, and 1000 of 4000 gives the share of 25%.
    own.contributionYesterday = 3000;  // a third
    own.contributionToday = 1000;
    TellOwn();
    Tell(s2c_camp_war::kCapitalOpened);
    Pass(400);
    KeepPicture("camp-capital");
    EXPECT_TRUE(Shows("800") && Shows("25%") && IsAllowed(kCampPanelCapital, kCollect));
    own.collectionDay = GetNowDay(0);
    TellOwn();
    EXPECT_FALSE(IsAllowed(kCampPanelCapital, kCollect));

    const int price = CampWarSystem()->GetSettings().treasonDiamonds;
    // With exactly the price the player is turned away, and with one diamond more he is asked to
    // confirm. At least one must be left after paying.
    for (const int more : {0, 1}) {
        GetUser()->data.diamonds = price + more;
        ASSERT_TRUE(TapText("CAMP_WAR_TIP_73"));
        EXPECT_EQ(Shows(FormatText(LanStringFind("CAMP_WAR_TIP_81"), price)), more > 0);
        EXPECT_EQ(Shows("UI_NOR_RMB"), more == 0);
        // Cancelling closes the box without leaving the camp, so the next round starts from the
        // same panel.
        ASSERT_TRUE(TapText("BUTTON_CANCEL"));
    }
}

TEST_F(CampWarCityTest, HeroesWhoAreAwayOrHurtStayOutOfTheLineUp) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const struct {
        ECampWarHeroState state;
        uint32_t cureUntil;
        // Null means that no mask is expected. That is the last case, where the state still says
        // wounded but the time of the cure is past, so the hero counts as fit.
        const char* mask;
    } kCases[] = {
        {kCampHeroDefending, 0, "UI_LINEUP_CAMP_D"},
        {kCampHeroAttacking, 0, "UI_LINEUP_CAMP_A"},
        {kCampHeroWounded, GetServerTime() + 60, "UI_LINEUP_CAMP_C"},
        {kCampHeroWounded, GetServerTime() - 1, nullptr},
    };
    for (const auto& it : kCases) {
        const auto hero = own.Enlist(101);
        hero->state = it.state;
        hero->cureUntil = it.cureUntil;
        TellOwn();
        ASSERT_TRUE(ChooseLineUp({kLineUpCampWar}));
        Frame();
        for (const char* mask : {"UI_LINEUP_CAMP_D", "UI_LINEUP_CAMP_A", "UI_LINEUP_CAMP_C"}) {
            // The null check comes first, since a string can't be made from a null pointer. The
            // comparison goes through std::string to compare the letters and not the addresses.
            EXPECT_EQ(Shows(mask), it.mask && mask == std::string(it.mask)) << mask;
        }
        // The line-up is closed so that the next round opens it with the hero's new state.
        CloseLineUp({kLineUpCampWar});
    }
}

// This one uses the servers' own answers.
TEST_F(CampWarCityTest, ACityStaysOpenOverALostConnection) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    ASSERT_TRUE(OpenWindow(kFuncCampWar) && Settle());
    CampWarSystem()->Send_JoinCamp(1);
    ASSERT_TRUE(Settle());
    CampWarSystem()->Send_OpenCity(kEnemyCity);
    ASSERT_TRUE(Settle() && FindCampPanel(kCampPanelCity));
    ASSERT_TRUE(DropConnection() && AwaitReconnect() && Settle());
    // The panel has to be there after the reconnect without being asked for again by the test. The
    // line-up for sending a team is then opened from that state.
    ASSERT_TRUE(FindCampPanel(kCampPanelCity));
    ASSERT_TRUE(ChooseLineUp({kLineUpCampWar}));
    // Two of the five places are filled and three stay empty.
    CampWarSystem()->Send_SendHero({0, 1, kNoHero, kNoHero, kNoHero});
    ASSERT_TRUE(Settle());
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 1);
    // The line-up closes by itself once the team has been accepted.
    EXPECT_FALSE(FindWindow(kFuncLineUp));
    CampWarSystem()->Send_WatchCity();
    ASSERT_TRUE(Settle() && FindCampPanel(kCampPanelFight));
    ASSERT_TRUE(DropConnection() && AwaitReconnect() && Settle());
    EXPECT_FALSE(FindCampPanel(kCampPanelFight)) << "nobody tells of it any more";
    EXPECT_TRUE(FindCampPanel(kCampPanelCity));
}

// The answer is lost with the connection, and the player asks again. Then the connection is lost while the panel is
// open.
TEST_F(CampWarCityTest, EveryPanelCanBeOpenedWhateverIsLost) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    ASSERT_TRUE(OpenWindow(kFuncCampWar) && Settle());
    CampWarSystem()->Send_JoinCamp(1);
    ASSERT_TRUE(Settle());
    // The lambdas capture nothing, so they fit into plain function pointers and each panel can be
    // asked for several times.
    const struct {
        ECampPanel panel;
        void (*ask)();
    } kPanels[] = {
        {kCampPanelCapital, [] { CampWarSystem()->Send_OpenMainCity(); }},
        {kCampPanelCity, [] { CampWarSystem()->Send_OpenCity(kOwnCity); }},
        {kCampPanelCure, [] { CampWarSystem()->Send_OpenCure(); }},
        {kCampPanelDefence, [] { CampWarSystem()->Send_OpenDefence(); }},
        {kCampPanelCourt, [] { CampWarSystem()->Send_OpenCourt(); }},
        {kCampPanelEvents, [] { CampWarSystem()->Send_OpenBigThing(); }},
    };
    for (const auto& it : kPanels) {
        it.ask();
        // Nothing waits for the answer between the request and the drop, so it is lost on the way.
        ASSERT_TRUE(DropConnection() && AwaitReconnect()) << it.panel;
        // The mask laid over the screen while an answer is awaited must be gone, or the player
        // could tap nothing more.
        EXPECT_FALSE(IsMasked()) << it.panel;
        CloseCampPanel(it.panel);
        // The second request has to get through, which it wouldn't if the lost one still counted
        // as pending.
        it.ask();
        ASSERT_TRUE(Settle() && FindCampPanel(it.panel)) << it.panel;
        ASSERT_TRUE(DropConnection() && AwaitReconnect()) << it.panel;
        EXPECT_FALSE(IsMasked()) << it.panel;
        CloseCampPanel(it.panel);
        EXPECT_FALSE(FindCampPanel(it.panel)) << it.panel;
    }
    EXPECT_TRUE(FindWindow(kFuncCampWar));
    // None of the lost answers may leave a message box behind.
    EXPECT_TRUE(Boxes().empty());
}

}  // namespace
