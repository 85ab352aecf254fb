// The court of a camp and its windows, with messages from the test.

#include "client/ui/camp_war/posts.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/camp_war_tables.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/game_day.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"
#include "tests/client/ui/camp_war_ui_test.h"

using namespace engine;

namespace {

constexpr int kCapital = 1;
constexpr int kLastOwnCity = 5;  // in the list, and the one whose button is the foremost
constexpr uint8_t kCamp = 1;

// The tests play the server: they change own and camp, hand them over with TellAll, and then read
// the panels with Shows and IsAllowed, or tap a button and check with Sends what went out. Both
// records live as long as the test, so a field set for one step is still in force at the next
// TellAll. A change to either reaches the client only by such a message.
class CampCourtTest : public CampWarUiTest {
protected:
    // OnlineTest is set up directly and the map is opened here, since the tests below start from
    // an open map. The wrappers stop SetUp when a helper fails, because a fatal failure inside a
    // called function only returns from that function.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_NO_FATAL_FAILURE(OpenMap());
        // Yesterday's banquet leaves today's still to be opened. The banquet test later moves this
        // day to today.
        camp.banquetDay = GetNowDay(0) - 1;
        // This is enough for the decrees that the tests proclaim. The decree test lowers it to 10
        // to be refused for want of resources.
        camp.resources = 5400;
    }

    // Three messages go out in order: the player's camp and post, his own record with his heroes,
    // and the camp's record. The post is put into own first, so that the first two messages agree
    // on it. Tests call this again after every change to own or camp that the panels have to show.
    void TellAll(uint8_t post) {
        own.post = post;
        Tell(s2c_camp_war::kOwn, kCamp, int32_t{0}, post);
        QoPacket record(QoPacket::kMaxCapacity);
        own.Serialize(record, 5);
        own.SerializeHero(record);
        Receive(s2c_camp_war::kOwnHeroes, record);
        QoPacket camps(QoPacket::kMaxCapacity);
        // WriteFields hands back the packet, so the leading number is written before the record
        // that Serialize appends.
        camp.Serialize(WriteFields(camps, int32_t{kCapital}));
        Receive(s2c_camp_war::kCamp, camps);
    }
    // The same rows are written once for each camp, as the message holds one list after another.
    // Whichever camp's list the court reads, it therefore finds the same holders.
    static void TellHolders(std::vector<CampWarTop10> rows) {
        QoPacket tops(QoPacket::kMaxCapacity);
        for (int i = 0; i < kCamps; ++i) SerializeList<uint8_t>(tops, rows);
        Receive(s2c_camp_war::kRankings, tops);
    }
    // The clock moves on by 400 milliseconds before the picture is taken, which counts for tests
    // that depend on time.
    void Keep(const std::string& name) {
        Pass(400);
        KeepPicture("camp-" + name);
    }

    CampWarUserData own;
    CampWarCampData camp;
};

TEST_F(CampCourtTest, HomageIsPaidOnceADayToAHeadWhoIsSomebodyElse) {
    constexpr int kWorship = 1186;
    Tell(s2c_camp_war::kCourtOpened);
    const CampWarTop10 head{1, 10200, kCampPostHead, "Isolde of the Fens"};
    const CampWarTop10 other{2, 8300, 10, "Brom"};
    // The first case is the one in which homage may be paid. Each of the others changes one thing
    // about it: there is no head, homage has been paid today, or the player is the head himself.
    const struct {
        uint8_t post;
        bool hasHead;
        bool hasWorshipped;
        bool mayWorship;
    } kCases[] = {{1, true, false, true}, {1, false, false, false}, {1, true, true, false}, {11, true, false, false}};
    for (const auto& it : kCases) {
        // The day is what counts: today's means that homage has been paid, yesterday's leaves it
        // open again.
        own.worshipDay = GetNowDay(0) - (it.hasWorshipped ? 0 : 1);
        TellAll(it.post);
        TellHolders(it.hasHead ? std::vector{head, other} : std::vector{other});
        // The post is printed as an int, since a uint8_t would come out as a character.
        EXPECT_EQ(IsAllowed(kCampPanelCourt, kWorship), it.mayWorship) << int{it.post};
        EXPECT_EQ(Shows("CAMP_WAR_TIP_102"), it.post != kCampPostHead);
        // In the last case the rankings still name Isolde as the head, although the player's own
        // message has made him head. His own post has to win, so her name must not be shown.
        EXPECT_EQ(Shows(head.name), it.hasHead && it.post != kCampPostHead) << "he has overtaken him";
    }
    Keep("court-throne");
}

TEST_F(CampCourtTest, TheHeadOpensTheBanquetAndEachEatsOnceOfEitherKind) {
    constexpr int kButton = 1217;
    constexpr int kDearFood = 1200;
    constexpr int kDrink = 1205;
    TellAll(5);
    Tell(s2c_camp_war::kCourtOpened);
    ASSERT_TRUE(TapText("CAMP_COURT_BANQUET"));
    // Yesterday's banquet is over and post 5 may not open a new one, so the button is barred until
    // the player becomes the head.
    EXPECT_TRUE(Shows("CAMP_WAR_TIP_109") && !IsAllowed(kCampPanelCourt, kButton));
    TellAll(kCampPostHead);
    Pass(300);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_108"));
    EXPECT_TRUE(Sends(c2s_camp_war::kOpenBanquet));

    camp.banquetDay = GetNowDay(0);
    // The start is set back by the whole length less 60 seconds, so exactly one minute of the
    // banquet is left. The later Pass of 60'000 milliseconds uses that up.
    camp.banquetTime = GetServerTime() - CampWarSystem()->GetSettings().banquetLength + 60;
    Pass(325);
    TellAll(5);
    // The button that opened the banquet is also the one for eating, so a second tap at the same
    // place could be taken for a meal.
    const Node& button = *Find(kCampPanelCourt, kButton);
    host.Tap(button.ToWorld(button.Middle()));  // one tap too many on what has just been the opening
    EXPECT_EQ(TakeSent(c2s_camp_war::kEat), 0);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_110"));
    EXPECT_TRUE(Sends(c2s_camp_war::kEat, int32_t{0}));
    // Today's day comes first and zero second. The expectations below show what this means: food
    // has been eaten, which bars the dear food as well, while the drink is still to be had.
    Tell(s2c_camp_war::kEaten, GetNowDay(0), uint32_t{0});
    EXPECT_FALSE(IsAllowed(kCampPanelCourt, kButton));
    Tap(*Find(kCampPanelCourt, kDearFood));
    EXPECT_FALSE(IsAllowed(kCampPanelCourt, kButton));
    Tap(*Find(kCampPanelCourt, kDrink));
    EXPECT_TRUE(IsAllowed(kCampPanelCourt, kButton));
    Keep("court-banquet");
    Pass(60'000);
    EXPECT_TRUE(Shows("CAMP_WAR_TIP_105") && !IsAllowed(kCampPanelCourt, kButton));
    // Even the head finds the button barred now, because banquetDay is today although the banquet
    // itself has ended.
    TellAll(kCampPostHead);
    EXPECT_FALSE(IsAllowed(kCampPanelCourt, kButton));  // there is one a day
}

TEST_F(CampCourtTest, OnlyGoldIsTakenSoManyTimesADay) {
    constexpr int kGold = 1243;
    constexpr int kDiamonds = 1273;
    TellAll(1);
    Tell(s2c_camp_war::kCourtOpened);
    ASSERT_TRUE(TapText("CAMP_COURT_EXCHEQUER"));
    Keep("court-exchequer");
    EXPECT_TRUE(IsAllowed(kCampPanelCourt, kGold));
    // The money is changed without any message, and the panel has to show the new sum all the
    // same.
    GetUser()->AddMoney(77);  // bought meanwhile
    EXPECT_TRUE(Shows(numToThreeString(GetUser()->data.money)));
    // The answer carries the number of donations made today. At the daily limit gold is barred,
    // yet diamonds can still be given, as the request with 2 shows.
    Tell(s2c_camp_war::kDonated, static_cast<uint8_t>(CampWarSystem()->GetSettings().donationsPerDay));
    ASSERT_TRUE(TapBox());
    EXPECT_FALSE(IsAllowed(kCampPanelCourt, kGold));
    Tap(*Find(kCampPanelCourt, kDiamonds));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_TRUE(Sends(c2s_camp_war::kDonate, int32_t{2}));

    // A single diamond is too few, so the tap brings up the notice about diamonds. The count of
    // zero told next opens gold again.
    GetUser()->data.diamonds = 1;
    Tell(s2c_camp_war::kDonated, uint8_t{0});
    ASSERT_TRUE(TapBox());
    EXPECT_TRUE(IsAllowed(kCampPanelCourt, kGold));
    Tap(*Find(kCampPanelCourt, kDiamonds));
    EXPECT_TRUE(Shows("UI_NOR_RMB"));
}

TEST_F(CampCourtTest, TheHeadProclaimsADecreeWhereItBelongs) {
    constexpr int kUse = 1339;
    const auto choose = [this](int skill) { ASSERT_TRUE(TapText(ResFindCampWarSkill(skill)->name)); };
    TellAll(10);
    Tell(s2c_camp_war::kCourtOpened);
    ASSERT_TRUE(TapText("CAMP_COURT_SKILLS"));
    EXPECT_FALSE(IsAllowed(kCampPanelCourt, kUse));

    // Decree 2 cools down for another 4000 seconds, while decree 3 stays ready for comparison.
    camp.coolDownEnds[2] = GetServerTime() + 4000;
    TellAll(kCampPostHead);
    Keep("court-decrees");
    // This colour is the measure for the two comparisons below. For the head a decree that is
    // cooling down only changes the button's colour: it can still be tapped and then gives the
    // reason in a box. For post 10 above it is barred altogether.
    const auto lit = Find(kCampPanelCourt, kUse)->GetColor();
    choose(2);
    EXPECT_FALSE(Find(kCampPanelCourt, kUse)->GetColor() == lit);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_125"));
    EXPECT_EQ(BoxText(), LanStringFind("CAMPWARE_SKILL_NOT_COOL"));
    ASSERT_TRUE(TapBox());
    choose(3);
    EXPECT_TRUE(Find(kCampPanelCourt, kUse)->GetColor() == lit);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_125") && TapText("BUTTON_OK"));
    // Decree 3 needs no target, so it goes out after a plain confirmation with 0 in place of a
    // city.
    EXPECT_TRUE(Sends(c2s_camp_war::kUseSkill, int32_t{3}, int32_t{0}));
    Tell(s2c_camp_war::kSkillUsed, uint8_t{kCampWarSkillUsed});
    ASSERT_TRUE(TapBox());

    // These four ask for a target first. Millbrook belongs to the player's camp, so it is offered
    // for decrees 1 and 4 and left out for 2 and 5.
    for (const int skill : {1, 2, 4, 5}) {
        // The cool-down set for decree 2 would otherwise bring up the box instead of the targets.
        camp.coolDownEnds = {};
        TellAll(kCampPostHead);
        choose(skill);
        ASSERT_TRUE(TapText("CAMP_WAR_TIP_125"));
        const CCampPanel* targets = FindCampPanel(kCampPanelSkillTarget);
        ASSERT_TRUE(targets);
        EXPECT_EQ(FindShownText(*targets, "Millbrook") != nullptr, skill == 1 || skill == 4) << skill;
        CloseCampPanel(kCampPanelSkillTarget);
    }
    choose(1);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_125"));
    Keep("court-target");
    // The court's button and those in the target panel bear the same text. The first tap opened
    // the panel, and this one hits the foremost button there, which is city 5's.
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_125"));
    EXPECT_TRUE(Sends(c2s_camp_war::kUseSkill, int32_t{1}, int32_t{kLastOwnCity}));

    Tell(s2c_camp_war::kSkillUsed, uint8_t{kCampWarOk});
    ASSERT_TRUE(TapBox());
    // With 10 resources the same button leads to a refusal and no longer to the targets.
    camp.resources = 10;
    TellAll(kCampPostHead);
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_125"));
    EXPECT_EQ(BoxText(), LanStringFind("CAMPWARE_NOT_RESOURCES"));
}

TEST_F(CampCourtTest, APostIsPaidOnceAWeek) {
    constexpr int kCollect = 673;
    constexpr int kFootman = 2;
    TellAll(1);
    ASSERT_TRUE(OpenCampPanel(kCampPanelGranting));
    // Post 1 has no pay to collect, whereas post 6 below has.
    EXPECT_FALSE(IsAllowed(kCampPanelGranting, kCollect));
    Keep("granting-recruit");
    TellAll(6);
    Keep("granting-due");
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_84"));
    EXPECT_TRUE(Sends(c2s_camp_war::kTakeWeekReward));
    Tell(s2c_camp_war::kWeekRewardTaken);
    ASSERT_TRUE(TapBox());
    EXPECT_TRUE(Shows("CAMP_WAR_TIP_41") && !IsAllowed(kCampPanelGranting, kCollect));
    EXPECT_TRUE(Shows("12"));
    ASSERT_TRUE(TapText(ResFindCampWarPost(kFootman)->name));
    // Choosing another post replaces the figures, so the 12 of post 6 has to give way to the 4 of
    // this one.
    EXPECT_TRUE(Shows("4") && !Shows("12"));
    Keep("granting");

    ASSERT_TRUE(TapText("CAMP_WAR_TIP_92"));
    Keep("posts");
    EXPECT_TRUE(Shows("10,000"));
}

TEST_F(CampCourtTest, TheRevenueNamesTheCampsCitiesAndLeadsThere) {
    // Half a day in seconds, by which the last income of both cities lies in the past.
    const int elapsed = 43'200;
    QoPacket cities(QoPacket::kMaxCapacity);
    WriteFields(cities, int16_t{2});
    for (const int cityId : {4, 10}) {  // one belongs to the camp, the other doesn't
        CampWarCityRecord city;
        city.camp = cityId == 4 ? kCamp : 2;
        city.lastIncomeTime = GetServerTime() - elapsed;
        city.SerializeBase(WriteFields(cities, int32_t{cityId}));
        // Each city's entry ends with this byte. Without it the reader would look for the next
        // city's id one byte too early.
        WriteFields(cities, uint8_t{0});
    }
    TellAll(1);
    Receive(s2c_camp_war::kOpened, cities);
    ASSERT_TRUE(OpenCampPanel(kCampPanelRevenue));
    Keep("revenue");
    EXPECT_TRUE(Shows("25,000"));
    EXPECT_FALSE(FindShownText(*FindCampPanel(kCampPanelRevenue), "Alder Ford"));
    ASSERT_TRUE(TapText("CAMP_WAR_TIP_57"));
    EXPECT_FALSE(FindCampPanel(kCampPanelRevenue));
    EXPECT_TRUE(Sends(c2s_camp_war::kOpenCity, int32_t{kLastOwnCity}));
}

TEST_F(CampCourtTest, TheNewestEventsComeFirst) {
    // Events are written oldest first, after the number of the last one. The list's length is a
    // single byte, so one call can tell at most 255.
    const auto tell = [](uint32_t from, uint32_t to) {
        std::vector<CampWarBigThing> things;
        for (uint32_t number = from; number <= to; ++number) {
            things.push_back(
                {number, GetServerTime(), FormatText("Event %d: Alder Ford has fallen to Lionhold.", number)});
        }
        QoPacket events(QoPacket::kMaxCapacity);
        WriteFields(events, static_cast<int32_t>(to));
        SerializeList<uint8_t>(events, things);
        Receive(s2c_camp_war::kEvents, events);
    };
    // Two batches arrive one after the other, and the later one has to end up above the earlier.
    tell(1, 9);
    tell(10, 12);
    Keep("events");
    EXPECT_TRUE(Shows("Event 12: Alder Ford has fallen to Lionhold."));
    // With 12 on top, seven events stand before number 5, which pushes it out of the visible part.
    EXPECT_FALSE(Shows("Event 5: Alder Ford has fallen to Lionhold."));  // out of view
}

TEST_F(CampCourtTest, APostAddsToAHeroWhatTheWindowsSay) {
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    // Posts are numbered from 1 without gaps as far as this loop goes, and it ends at the first
    // number the table doesn't know.
    for (int post = 1; const SCampWarPostInfo* info = ResFindCampWarPost(post); ++post) {
        std::string added;
        // The bonus of the previous post has to go before the values are copied, or the
        // differences would be taken against it.
        hero.Bonuses().Clear("post");
        const SCreData before = hero.data;
        hero.Bonuses().Set("post", {{}, info->npcValues});
        // The expected text is built from what the hero really gains, in the order of
        // kAttributeLines. Gains of zero are skipped, so a post that adds nothing yields an empty
        // text.
        for (const SAttributeLine& line : kAttributeLines) {
            const int more = hero.data[line.attr].additions - before[line.attr].additions;
            if (more) added += FormatText("%s: %d#", LanStringFind(line.key), more);
        }
        EXPECT_EQ(GetPostValue(post), added) << post;
    }
    EXPECT_EQ(GetPostValueOrNone(1), LanStringFind("CAMP_WAR_TIP_99"));
}

TEST_F(CampCourtTest, APostsLinesStandInOrderWithTheirFractions) {
    // The script's function is replaced by one with fixed values. A Lua table has no order, so the
    // order of the lines must come from the client. Hit is zero and Odd is no known attribute, and
    // both are left out. Of the percentages 12.5 gets two decimals and 12 none, while the health
    // of 30.5 keeps its single one.
    ASSERT_TRUE(GameScript()->RunString(
        "function GetCampPostValue() return {MaxHp = 30.5, PhyA = 8, PhyChit = 12.5, DodgeRate = 12, Hit = 0, Odd = 1} "
        "end"));
    EXPECT_EQ(GetPostValue(5), "Critical chance: 12.50%#Dodge chance: 12%#Health: 30.5#Attack: 8#");
}

}  // namespace
