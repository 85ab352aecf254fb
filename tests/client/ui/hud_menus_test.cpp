/*
 * Works the hub's pull-down menu, activity list, stamina bar and task panel with taps and presses,
 * then checks which pictures, texts and windows are in sight. Places are found by the sprites'
 * frame names, and time is passed by hand so that a movement ends before the next look. Tasks come
 * from the fixture, which adds them to the player's record and refreshes the tasks entrance. The
 * parameterised test at the end lays the same parts out on the design sizes in two languages.
 */
#include <deque>

#include "client/scene/hub/main_city.h"
#include "client/systems/task_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/ui_layer.h"
#include "common/data/task_table.h"
#include "common/systems/task/user_task.h"
#include "tests/client/ui/hub_test.h"

namespace {

using engine::Node, engine::Rect, engine::Size, engine::Vec2;

class HudMenusTest : public HubTest {
protected:
    static constexpr Vec2 kElsewhere{500, 20};

    // A failed ASSERT leaves this helper alone, so the calling test goes on after it. The pause
    // lets what the tap set moving come to rest.
    void TapAndRest(const std::string& frame) {
        ASSERT_TRUE(TapPicture(frame)) << frame;
        Pass(500);
    }
    // Needs the menu rolled up: an open one shows button_12.png on its tab, and the first tap
    // would find nothing.
    void Choose(const std::string& frame) {
        TapAndRest("button_11.png");
        TapAndRest(frame);
    }
    // The frame must be in sight, since Picture's result is used without a test for null. The
    // point can still be tapped after the sprite has moved or changed its frame.
    static Vec2 PlaceOf(const std::string& frame) { return Picture(frame)->ToWorld(Picture(frame)->Middle()); }
    static long Count(const std::string& text) {
        const std::vector<SShownText> texts = ShownTexts(*engine::RunningScene());
        return std::count_if(texts.begin(), texts.end(), [&](const SShownText& shown) { return shown.text == text; });
    }
    // Ids go up from 7000 by the number of tasks held, so no two in a test are alike: after two
    // single calls, Hold(done, 7) gives 7002 to 7008.
    void Hold(STaskInfo task, int count = 1) {
        for (int i = 0; i < count; ++i) {
            task.id = 7000 + static_cast<uint32_t>(m_tasks.size());
            FindUserTask(*GetUser())->AddTask(m_tasks.emplace_back(task));
        }
        RefreshEntrance(kFuncTasks);
    }
    // Empties the slots while m_tasks still exists. There may be no user if entering the game
    // failed.
    void TearDown() override {
        if (GetUser()) FindUserTask(*GetUser())->slots = {};
        HubTest::TearDown();
    }

private:
    // A deque that grows at its end leaves its elements in place, so the references passed to
    // AddTask stay valid.
    std::deque<STaskInfo> m_tasks;
};

class HudMenusLookTest : public HudMenusTest, public testing::WithParamInterface<bool> {
    void SetUp() override {
        // The language has to be chosen first, as the base SetUp already enters the game.
        if (GetParam()) UseChinese();
        HudMenusTest::SetUp();
    }
};

TEST_F(HudMenusTest, TheMenuUnrollsAndRollsUp) {
    EXPECT_FALSE(Picture("menu_bag.png"));
    // Kept as a point because the tab changes its frame under the finger and could not be looked
    // up by button_11.png then.
    const Vec2 tab = PlaceOf("button_11.png");
    host.Press(tab);
    EXPECT_TRUE(Picture("button_11_s.png"));
    host.Lift(tab);
    host.Tap(tab);  // while it moves
    Pass(500);
    EXPECT_TRUE(Picture("menu_bag.png"));
    TapAndRest("button_12.png");
    EXPECT_FALSE(Picture("menu_bag.png"));

    const RegisterWindow<Blank> bag(kFuncBag, kBelowBars);
    Choose("menu_bag.png");
    EXPECT_TRUE(FindWindow(kFuncBag));
    // Finds its picture only if the choice has rolled the menu up again.
    TapAndRest("button_11.png");
    host.Tap(kElsewhere);
    Pass(500);
    EXPECT_FALSE(Picture("menu_bag.png"));
    EXPECT_TRUE(Picture("button_11.png"));
}

TEST_F(HudMenusTest, AChoiceClosesTheOtherWindowsForGood) {
    const RegisterWindow<Blank> heroes(kFuncHeroes, kBelowBars), bag(kFuncBag, kBelowBars),
        tasks(kFuncTasks, kBelowBars);
    OpenWindow(kFuncHeroes);
    // The tasks are opened from the heroes, so closing them could lead back there. The choice of
    // the bag must leave neither.
    OpenWindow(kFuncTasks, kFuncHeroes);
    TapAndRest("button_11.png");
    host.Tap(PlaceOf("menu_bag.png") - Vec2{0, 28});  // its foot is not its neighbour's
    EXPECT_TRUE(FindWindow(kFuncBag));
    EXPECT_FALSE(FindWindow(kFuncHeroes));
    EXPECT_FALSE(FindWindow(kFuncTasks));
}

// The menu can be reached over the windows below the bars. Each entry then takes the place of the last one's window.
TEST_F(HudMenusTest, OneEntryAfterAnotherNeverLeavesTwoWindowsInSight) {
    std::vector<EFUNC_TYPE> entries = Hud()->PullDown().Entries();
    const auto hidesMenu = [](EFUNC_TYPE id) { return CWindowRegistration::Find(id)->depth != kBelowBars; };
    entries.erase(std::remove_if(entries.begin(), entries.end(), hidesMenu), entries.end());
    ASSERT_GE(entries.size(), 4u);
    const auto choose = [&](EFUNC_TYPE id) {
        TapAndRest("button_11.png");
        Tap(*Hud()->PullDown().Child(id));
        Pass(500);
        EXPECT_TRUE(FindWindow(id) && FindWindow(id)->IsShown()) << id;
        const auto isInSight = [](EFUNC_TYPE open) { return FindWindow(open) && FindWindow(open)->IsShown(); };
        // Goes through the registered windows, not just the menu's, and counts those shown; a
        // hidden one may still exist.
        const std::vector<EFUNC_TYPE> ids = CWindowRegistration::Ids();
        EXPECT_EQ(std::count_if(ids.begin(), ids.end(), isInSight), 1) << id;
    };
    for (const EFUNC_TYPE first : entries) {
        for (const EFUNC_TYPE second : entries) {
            // Returning to the first entry tests a window that was just replaced. Four entries
            // make 16 pairs and 48 choices, among them the same entry three times running.
            for (const EFUNC_TYPE id : {first, second, first}) choose(id);
        }
    }
}

TEST_F(HudMenusTest, AnEntryIsGreyUntilItsLevel) {
    const RegisterWindow<Blank> marks(kFuncMarks);
    const int level = App()->Config().special["mark"]["enter_level"];
    // The material is what makes the entry grey. The same node has to lose it once the level is
    // reached.
    const Node& entry = *Hud()->PullDown().Child(kFuncMarks);
    EXPECT_TRUE(entry.GetMaterial());
    Choose("menu_marks.png");
    EXPECT_EQ(BoxText(), FormatText(LanStringFind("UI_ENDHANT_LEVEL"), level));
    EXPECT_FALSE(FindWindow(kFuncMarks));
    TapBox();

    GetUser()->AddGuide(App()->Config().game["guide"]["fumoclick"]);  // nobody points at the enchanter now
    GetUser()->data.level = level;
    // The level was written straight into the record, so the HUD is told by hand.
    Hud()->updateLv();
    EXPECT_FALSE(entry.GetMaterial());
    Choose("menu_marks.png");
    EXPECT_TRUE(FindWindow(kFuncMarks));
}

TEST_F(HudMenusTest, AnEntryCarriesItsRedDot) {
    FindUserTask(*GetUser())->slots = {};
    RefreshEntrance(kFuncTasks);
    EXPECT_FALSE(HasRedDot(*Hud()->PullDown().Child(kFuncTasks)));
    // A task with default values counts as finished, which is enough for the dot.
    Hold({});
    EXPECT_TRUE(HasRedDot(*Hud()->PullDown().Child(kFuncTasks)));
}

TEST_F(HudMenusTest, ThereIsNoMenuWithoutRows) {
    WriteFile("pulldown.csv", "ID,imagepath\n");
    // The HUD's own menu dates from SetUp, so a second one is created after the table has lost its
    // rows.
    EXPECT_FALSE(engine::create<CGamePullDown>(*engine::create<engine::Sprite>()));
}

TEST_F(HudMenusTest, TheActivityListFansOutAndOpensWindows) {
    const RegisterWindow<Blank> activities(kFuncActivities);
    TapAndRest("button_85.png");
    EXPECT_EQ(PlaceOf("more_recharge.png"), (Vec2{222, 84}));
    EXPECT_EQ(PlaceOf("more_groups.png"), (Vec2{42, 174}));
    EXPECT_TRUE(Glows(*Picture("more_events.png")));
    TapAndRest("more_events.png");
    ASSERT_TRUE(FindWindow(kFuncActivities));
    EXPECT_FALSE(Picture("more_events.png"));
    FindWindow(kFuncActivities)->CloseUI();

    TapAndRest("button_85.png");
    EXPECT_FALSE(Glows(*Picture("more_events.png")));
    host.Tap(kElsewhere);
    Pass(500);
    EXPECT_FALSE(Picture("more_events.png"));
}

TEST_F(HudMenusTest, AFingerOnTheStaminaBarShowsWhenItRefills) {
    auto& stamina = GetUser()->stamina;
    const int interval = static_cast<int>(_GetBpAddTime());
    // With one point missing, the next point and the full bar fall due together, so the time is
    // found twice; with two missing, the full bar takes an interval longer and it is found once.
    // At interval - 260 seconds since the last point, 260 are left, or 00:04:20. A point 5 seconds
    // overdue shows zero, not a negative time.
    const struct {
        int missing;
        int secondsSinceLastPoint;
        std::string text;
        long lines;
    } cases[] = {
        {0, 0, LanStringFind("FULL_BP"), 2}, {1, interval - 260, "  00:04:20", 2}, {2, interval - 260, "  00:04:20", 1},
        {1, interval + 5, "  00:00:00", 2},  // the server's point is late
        {1, -20, "  00:00:20", 2},           // our clock is behind
    };
    const Vec2 bar = PlaceOf("decorate_02.png");
    for (const auto& row : cases) {
        Pass(325);
        stamina.points = GetUser()->GetFullBp() - row.missing;
        stamina.lastAddTime = GetServerTime() - row.secondsSinceLastPoint;
        host.Press(bar);
        EXPECT_EQ(Count(row.text), row.lines) << row.text;
        host.Lift(bar);
        EXPECT_FALSE(Shows("UI_TL_TIME"));
    }
}

TEST_F(HudMenusTest, ThePanelListsTheFinishedDailyTasksFirstAndLeavesTheShopInSight) {
    FindUserTask(*GetUser())->slots = {};
    STaskInfo story, underWay, done;
    story.type = 1;
    underWay.type = done.type = 2;
    underWay.targetValue = underWay.openLottery = 3;
    Hold(story);
    Hold(underWay);
    EXPECT_EQ(Count("0/3"), 1);
    EXPECT_EQ(Count(LanStringFind("TASK_COMPLETE")), 0);
    // Eight daily tasks are now held, but six are listed: five finished ones and the one under
    // way, which must not be crowded out.
    Hold(done, 7);
    EXPECT_EQ(Count("0/3"), 1);  // one is left to do, whatever else is done
    EXPECT_EQ(Count(LanStringFind("TASK_COMPLETE")), 5);
    EXPECT_GT(FindShownText(*engine::RunningScene(), "0/3")->ToWorld({0, 0}).y, 255);
}

TEST_F(HudMenusTest, ThePanelFollowsAProgressOfWhichNoMessageTells) {
    constexpr uint8_t kGoalLevel = 1;
    FindUserTask(*GetUser())->slots = {};
    STaskInfo growing;
    growing.type = 2;
    growing.tinyType = kGoalLevel;
    growing.targetValue = growing.openLottery = 70;
    Hold(growing);
    ++GetUser()->data.level;
    // The timer has to notice the new level by itself. A player raised to level 2 would read 2/70.
    TaskSystem()->OnTimer(1);
    EXPECT_EQ(Count(std::to_string(GetUser()->GetLevel()) + "/70"), 1);
}

TEST_F(HudMenusTest, ThePanelStaysAsItWasSlid) {
    const RegisterWindow<Blank> tasks(kFuncTasks, kBelowBars);
    const Vec2 open = PlaceOf("task_open.png");
    FindUserTask(*GetUser())->slots = {};
    RefreshEntrance(kFuncTasks);
    MainCity()->SetParNodePos(-750);
    host.Tap(open - Vec2{140, 100});
    EXPECT_FALSE(FindWindow(kFuncTasks));  // without tasks there is only the title
    TapBox();                              // of the building behind it
    STaskInfo daily;
    daily.type = 2;
    Hold(daily);

    TapAndRest("task_open.png");
    const Vec2 closed = PlaceOf("task_open.png");
    EXPECT_LT(closed.x, 30);
    NewHub();
    EXPECT_EQ(PlaceOf("task_open.png"), closed);

    // The first tap on the closed panel slides it out and opens nothing; the second, at the same
    // point, lands on a task.
    for (const bool opensTasks : {false, true}) {
        Pass(500);
        host.Tap(closed - Vec2{0, 40});
        EXPECT_EQ(FindWindow(kFuncTasks) != nullptr, opensTasks);
    }
    EXPECT_EQ(PlaceOf("task_open.png"), open);
}

TEST_P(HudMenusLookTest, TheyFitEveryScreen) {
    const std::string language = GetParam() ? "-zh" : "";
    for (const STaskInfo* task : ResGetAllTask()) {
        if (task->type != 1 && task->targetValue > 0) Hold(*task);
    }
    for (const Size size : kDesignSizes) {
        UseScreen(size);
        NewHub();
        TapAndRest("button_11.png");
        for (const auto& part : Hud()->PullDown().Children()) EXPECT_GE(part->Box().y, 0);
        // Three points leave the bar short of full, so the press brings up the times. The finger
        // stays down for the picture because lifting it hides them.
        GetUser()->stamina.points = 3;
        host.Press(PlaceOf("decorate_02.png"));
        KeepPicture("menu" + language);
        host.Lift(PlaceOf("decorate_02.png"));
        TapAndRest("button_12.png");
        TapAndRest("button_85.png");
        KeepPicture("activities" + language);
    }
}
INSTANTIATE_TEST_SUITE_P(Languages, HudMenusLookTest, testing::Bool());

}  // namespace
