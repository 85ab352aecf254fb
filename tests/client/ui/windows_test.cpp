/*
 * Checks how windows are opened, stacked, closed and led back to one another. Small window classes
 * are registered under real function ids for the length of a test, and OpenWindow then creates
 * them as it would the game's own. FromBackToFront reads the stack from the children of Windows(),
 * while NewestPanel asks the app which panel is open; the two can differ. EV_HeroLeaveBattle
 * serves to replace the hub together with its windows.
 */
#include "client/ui/framework/windows.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/ui/framework/item_source.h"
#include "client/ui/framework/window_dispatcher.h"
#include "common/world/events.h"
#include "tests/client/online_test.h"

using namespace engine;

namespace {

class CPlainWindow : public CGameBaseLayer {
public:
    bool init() override {
        SetReturn("button_18.png");
        ReturnBreathingLight();
        return true;
    }
    // Counts the calls, so a test can tell whether a window was refreshed on the way back.
    void OpenUI() override { ++refreshes; }
    Node& Return() const { return *Child(100); }

    int refreshes = 0;
};

class CWholeScreenWindow : public CPlainWindow {
    bool init() override {
        CoverUserInfo();
        return CPlainWindow::init();
    }
};

// The chat gives way when another window opens, except for the block list.
class CShyWindow : public CPlainWindow {
    bool StaysBehind(EFUNC_TYPE opened) const override { return opened == kFuncChatBlockList; }
};

class CSheetWindow : public CGameBaseLayer {
    bool init() override {
        LoadPlist({"res/plist/skill_icons.plist"});
        return true;
    }
};

class CLayoutWindow : public CGameBaseLayer {
    bool init() override {
        if (!LoadLayout("res/test.ExportJson")) return false;
        Format(1, 7);
        // Addresses the button by the path from "foot" to tag 3. A missing widget does not stop
        // init here; HasAllWidgets reports it at the end and so makes the window fail.
        OnTap({"foot", 3}, [this] { CloseSoon(); });
        return HasAllWidgets();
    }
};

class WindowsTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        ASSERT_TRUE(EnterGame());
    }

    static CPlainWindow* Open(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone) { return OpenWindow<CPlainWindow>(id, back); }
    static int NewestPanel() { return ::App()->Panels().GetOpenPanel(); }
    // Finds each child's id by comparing its pointer with the open window of each registered id.
    // Children that are no registered windows are left out.
    static std::vector<int> FromBackToFront() {
        std::vector<int> ids;
        for (const Ref<Node>& child : Windows()->Children()) {
            const std::vector<EFUNC_TYPE> all = CWindowRegistration::Ids();
            const auto id =
                std::find_if(all.begin(), all.end(), [&](EFUNC_TYPE each) { return FindWindow(each) == child.Get(); });
            if (id != all.end()) ids.push_back(*id);
        }
        return ids;
    }

    // As members these registrations last for one test. Tasks lies lowest and groups highest; the
    // others share the usual depth between them.
    const RegisterWindow<CPlainWindow> tasks{kFuncTasks, kBelowBars}, mail{kFuncMail}, recharge{kFuncRecharge},
        blockList{kFuncChatBlockList}, groups{kFuncGroups, kAboveBars + 1};
    const RegisterWindow<CShyWindow> chat{kFuncChat};
};

TEST(WindowNumbersTest, NoTwoWindowsShareANumber) {
    const std::vector<EFUNC_TYPE> ids = CWindowRegistration::Ids();
    // Finds equal neighbours only, so it relies on Ids() being sorted. The message is evaluated
    // just on failure, when twice points to an element.
    const auto twice = std::adjacent_find(ids.begin(), ids.end());
    EXPECT_TRUE(twice == ids.end()) << "Two windows have the number " << *twice;
}

TEST_F(WindowsTest, AWindowIsOpenOnceAndLiesAtItsDepth) {
    CPlainWindow* first = Open(kFuncMail);
    for (const EFUNC_TYPE id : {kFuncGroups, kFuncRecharge, kFuncTasks}) ASSERT_TRUE(Open(id));
    // Depth goes before age: tasks was opened last and still lies at the back.
    EXPECT_EQ(FromBackToFront(), (std::vector<int>{kFuncTasks, kFuncMail, kFuncRecharge, kFuncGroups}));

    // Opening it again returns the same window and lifts it above recharge, its neighbour of equal
    // depth, but not above groups.
    EXPECT_EQ(Open(kFuncMail), first);
    EXPECT_EQ(FromBackToFront(), (std::vector<int>{kFuncTasks, kFuncRecharge, kFuncMail, kFuncGroups}));
    // Bringing mail to the front did not make it the newest panel. When tasks closes, recharge,
    // opened before it, follows.
    EXPECT_EQ(NewestPanel(), kFuncTasks);
    FindWindow(kFuncTasks)->CloseUI();
    EXPECT_EQ(NewestPanel(), kFuncRecharge);
}

TEST_F(WindowsTest, AnIdWithoutAWindowIsRefusedInWordsAndStillEndsTheChat) {
    ASSERT_TRUE(Open(kFuncChat) && Open(kFuncChatBlockList));
    EXPECT_TRUE(FindWindow(kFuncChat));
    FindWindow(kFuncChatBlockList)->CloseUI();

    // Even a refused id counts as another window for the chat, which is gone after the loop.
    for (const int id : {99, 122, 143, 175, 183, 2}) {
        EXPECT_FALSE(OpenWindow(static_cast<EFUNC_TYPE>(id))) << id;
        EXPECT_EQ(BoxText(), LanStringFind("FUNCTION_UNOPEND"));
        EXPECT_TRUE(TapBox());
    }
    EXPECT_FALSE(FindWindow(kFuncChat));
    EXPECT_EQ(NewestPanel(), kPanelMainCity);
}

TEST_F(WindowsTest, ClosingBringsBackTheFirstWindowThatWasNamedAndOpen) {
    Open(kFuncRecharge, kFuncMail);  // not open: it does not count
    Open(kFuncTasks);
    // Tasks is the first window named while open, so it is the way back. Groups is named later and
    // does not replace it, and dropping tasks does not cancel it.
    Open(kFuncRecharge, kFuncTasks);
    Open(kFuncGroups);
    Open(kFuncRecharge, kFuncGroups);
    FindWindow(kFuncGroups)->CloseUI();
    Windows()->DropFunction(kFuncTasks);

    Tap(FindWindow<CPlainWindow>(kFuncRecharge)->Return());
    ASSERT_EQ(FromBackToFront(), std::vector<int>{kFuncTasks});
    EXPECT_EQ(FindWindow<CPlainWindow>(kFuncTasks)->refreshes, 1);
}

TEST_F(WindowsTest, AWindowThatWasDroppedLeavesNoWayBackBehind) {
    Open(kFuncTasks);
    Open(kFuncChat, kFuncTasks);
    Windows()->DropFunction(kFuncTasks);
    Open(kFuncChat)->CloseUI();  // a new one, likely at the same address
    EXPECT_TRUE(FromBackToFront().empty());
}

TEST_F(WindowsTest, TheWayFromAnItemsSourceIsGoneBackOnceAndEndsWhereAWindowHasNothingToShow) {
    int restored = 0;
    setToSource(kFuncRecharge,
                {{kFuncTasks}, {kFuncMail, [&](CGameBaseLayer&) { return ++restored < 0; }}, {kFuncGroups}});
    // The way belongs to recharge, so closing another window does not start it.
    Open(kFuncChat)->CloseUI();
    EXPECT_TRUE(FromBackToFront().empty());

    Open(kFuncRecharge)->CloseUI();
    EXPECT_EQ(FromBackToFront(), (std::vector<int>{kFuncTasks, kFuncMail}));
    // The way was used up by the first closing: the callback is not run again.
    Open(kFuncRecharge)->CloseUI();
    EXPECT_EQ(restored, 1);
}

// A battle lies between. After the first it leads back to the previous windows; after the second the player is in the
// city.
TEST_F(WindowsTest, TheWayFromAnItemsSourceEndsWithTheJourney) {
    for (const bool goesBack : {true, false}) {
        Open(kFuncRecharge);
        setToSource(kFuncRecharge, {{kFuncTasks}});
        Broadcast(EV_HeroLeaveBattle);
        // Opening the window straight after the battle keeps the way alive. If that does not
        // happen before the pause ends, the way is forgotten.
        if (goesBack) Open(kFuncRecharge);
        Pass(200);
        Open(kFuncRecharge)->CloseUI();
        EXPECT_EQ(FindWindow(kFuncTasks) != nullptr, goesBack);
    }
}

TEST_F(WindowsTest, AWindowOfAFormerHubDoesNotReachIntoTheNewOne) {
    Open(kFuncTasks);
    // The reference keeps the window alive after its hub is gone, so that it can still be told to
    // close.
    const Ref<CGameBaseLayer> old(Open(kFuncMail, kFuncTasks));
    Broadcast(EV_HeroLeaveBattle);
    ASSERT_TRUE(Open(kFuncMail) && FindWindow(kFuncMail) != old.Get());

    // Neither call may bring back tasks, close the new mail window of the same id or change the
    // newest panel.
    old->CloseUI();
    old->CloseUI();
    EXPECT_EQ(FromBackToFront(), std::vector<int>{kFuncMail});
    EXPECT_EQ(NewestPanel(), kFuncMail);
}

TEST_F(WindowsTest, AWindowIsModalOnlyWhileItCanBeSeen) {
    const Ref<CPlainWindow> below(Open(kFuncTasks));
    CPlainWindow* above = Open(kFuncMail);
    // Moved aside, so that the tap on the lower button meets the upper window itself and not its
    // return button.
    above->Return().SetPosition({300, 300});
    Tap(below->Return());
    EXPECT_TRUE(below->IsRunning());

    // Once hidden, the upper window neither reacts to its own button nor holds back the tap meant
    // for the one below.
    above->SetVisible(false);
    Tap(above->Return());
    Tap(below->Return());
    EXPECT_EQ(FromBackToFront(), std::vector<int>{kFuncMail});
}

TEST_F(WindowsTest, TheReturnButtonBreathesAndForgivesAFingerThatSlidesOff) {
    Node& button = Open(kFuncMail)->Return();
    // One breath takes 2000: from 255 down to 150 and back, with about 202 halfway. The fifth
    // sample repeats the first.
    for (const int opacity : {202, 150, 202, 255, 202}) {
        Pass(500);
        EXPECT_NEAR(button.Opacity(), opacity, 4);
    }
    host.Press(button.Position());
    EXPECT_FLOAT_EQ(button.Scale().x, 1.2f);
    host.Lift({400, 300});
    ASSERT_TRUE(FindWindow(kFuncMail));
    EXPECT_FLOAT_EQ(button.Scale().x, 1);

    Pass(325);
    host.Press(button.Position());
    // A resting button reaches 0.5 of its width from the middle, the pressed one 1.2 * 0.5 = 0.6.
    // At 0.55 the finger is over the enlarged part alone, and the window stays open.
    host.Lift(button.Position() + Vec2{button.Width() * 0.55f, 0});
    EXPECT_TRUE(FindWindow(kFuncMail)) << "only the enlarged button reaches there";
}

TEST_F(WindowsTest, ASheetStaysUntilTheLastOfItsWindowsCloses) {
    const std::string frame = ReadSheet("res/plist/skill_icons.plist")->begin()->first;
    // Unloaded first, so that the frame can be found later just because the windows hold the
    // sheet.
    UnloadSheet("res/plist/skill_icons.plist");
    const RegisterWindow<CSheetWindow> bag(kFuncBag), heroes(kFuncHeroes);
    ASSERT_TRUE(OpenWindow(kFuncBag) && OpenWindow(kFuncHeroes));
    FindWindow(kFuncBag)->CloseUI();
    Frame();
    EXPECT_TRUE(FindFrame(frame));
    FindWindow(kFuncHeroes)->CloseUI();
    Frame();
    EXPECT_FALSE(FindFrame(frame));
}

TEST_F(WindowsTest, ALayoutSpeaksThePlayersLanguageAndFailsItsWindowWhenAWidgetIsMissing) {
    const RegisterWindow<CLayoutWindow> bag(kFuncBag);
    const auto layout = [](const char* tagOfButton) {
        return FormatText(R"({"size": [400, 300], "children": [{"tag": 1, "text": "BUILD_OPEN_LEVEL"},
            {"name": "foot", "children": [{"tag": %s, "kind": "button", "frame": "button_47.png", "title": "UI_NOR_RMB"}]}]})",
                          tagOfButton);
    };
    // With tag 44 the window finds no button 3, so init fails, nothing is opened and the main city
    // is the open panel again.
    WriteFile("res/test.ExportJson", layout("44"));
    EXPECT_FALSE(OpenWindow(kFuncBag));
    EXPECT_EQ(NewestPanel(), kPanelMainCity);

    WriteFile("res/test.ExportJson", layout("3"));
    ASSERT_TRUE(OpenWindow(kFuncBag));
    EXPECT_TRUE(Shows("Opens at level 7."));
    // The title is a longer text than the button would hold at full size, so it has to be fitted
    // to the width.
    Button& button = *FindWindow(kFuncBag)->Find<Button>(3);
    EXPECT_LT(button.Title().Box().width, button.Width());

    // At the very edge, from under which the button shrinks away.
    Pass(325);
    host.Tap(button.ToWorld({1, 1}));
    // CloseSoon does not close at once: the window is still there after the tap and gone after the
    // pause.
    EXPECT_TRUE(FindWindow(kFuncBag));
    Pass(150);
    EXPECT_FALSE(FindWindow(kFuncBag));
}

TEST_F(WindowsTest, ThePlayersNameIsHiddenUntilTheLastWholeScreenWindowGoes) {
    const RegisterWindow<CWholeScreenWindow> bag(kFuncBag), heroes(kFuncHeroes);
    Windows()->subUserInfoCount();  // one too many does no harm
    // Two windows now cover the name. Had the extra call above taken the count to -1, it would
    // stand at 0 after the first closing and the name would show too early.
    ASSERT_TRUE(Shows(kRole) && Open(kFuncBag) && Open(kFuncHeroes));
    FindWindow(kFuncBag)->CloseUI();
    EXPECT_FALSE(Shows(kRole));
    Windows()->DropFunction(kFuncHeroes);
    EXPECT_TRUE(Shows(kRole));
}

}  // namespace
