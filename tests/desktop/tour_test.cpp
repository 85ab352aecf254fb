// That a tour fails when it should, and only then. The tours themselves are tests of their own.

#include "desktop/touring/tour.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "client/core/game_client.h"
#include "client/systems/misc_client.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "desktop/options.h"
#include "desktop/touring/rig.h"
#include "engine/figures/armature.h"
#include "engine/pictures/animations.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/button.h"
#include "engine/widgets/loading_bar.h"
#include "qo_lib/lua.h"
#include "tests/qo_lib/temporary_folder.h"

namespace {

using namespace engine;
using namespace desktop;

constexpr char kLong[] = "A text that is much too long for its place";

class TourTest : public testing::Test {
protected:
    // Returns what the tour reports: an empty text when the story got to its end, else the message
    // of the failure that stopped it. Pictures land in the temporary folder, where a test can look
    // for them afterwards.
    std::string Play(const std::function<void(Tour&)>& story) {
        Options options;
        options.assetFolder = TOLVARNE_ASSETS;
        options.pixels = {240, 160};  // few pixels of the design size 960x640
        return Tour(options, folder.Path()).Play(story);
    }

    TemporaryFolder folder;
};

// Turns an expected failure into its message, so that the story goes on after a step that must
// fail. An empty result means the step passed. Exceptions of another type go through and end the
// story.
std::string FailureOf(const std::function<void()>& step) try {
    step();
    return {};
} catch (const TourFailure& failure) {
    return failure.what();
}

// Places are in design units, so the default is the middle of 960x640. The label is returned for
// callers that go on to change its style, anchor or actions.
Label& Write(Node& place, const std::string& text, Vec2 at = {480, 320}) {
    return place.Put<Label>(At(at), text);
}

void WriteLarge(Node& place, const std::string& text) {  // since the screen has few pixels
    Write(place, text).SetStyle(TextStyle(90));
}

Node& Plate(Node& place) {
    return place.Put<NineSlice>(At(480, 320), "ui_01.png", Size{200, 60});
}

// Shows 200 of its 900 units of height. With the list at its top, the part in view reaches from
// 900 down to 900 - 200 = 700, which decides where the cases below put their texts.
Node& List(Node& place) {
    auto& list = place.Put<ScrollView>(At(380, 200), Size{200, 200});
    list.SetContentSize({200, 900});
    return list;
}

struct Case {
    const char* told;  // part of the failure's message; null when there is no fault
    void (*make)(Node& place);
};

// Faults in texts come first, then missing files and names, then faults of layout. The entries
// with null guard against false alarms: a name with an underscore, a percent sign or "$1" in a
// finished text is neither a key nor a placeholder.
const Case kCases[] = {
    {"key Unheard", [](Node& place) { Write(place, LanStringFind("Unheard")); }},
    {"key no_such", [](Node& place) { Write(place, FormatText("%s: 5", LanStringFind("no_such"))); }},
    {"key BUTTON_OK", [](Node& place) { Write(place, "BUTTON_OK"); }},
    {"key table_x", [](Node& place) { Write(place, "table_x"); }},
    {"placeholder %02d", [](Node& place) { Write(place, "In %02d hours"); }},
    {"placeholder $Level()$", [](Node& place) { Write(place, "From $Level()$ on"); }},
    {nullptr, [](Node& place) { Write(place, FormatText("VIP Big_Bo 5%% damage $1 $2 %s", LanStringFind("0"))); }},

    {"gone.png", [](Node& place) { place.Put<Sprite>(At(0, 0), "gone.png"); }},
    {"res/gone.png", [](Node&) { Sprite::FromFile("res/gone.png"); }},
    {"gone.plist", [](Node&) { SheetHold("gone.plist"); }},
    {"gone.ExportJson", [](Node&) { LoadGameLayout("gone.ExportJson"); }},
    {"armature \"gone\"", [](Node&) { create<Armature>("gone"); }},
    {"animation \"gone\"", [](Node&) { Armature::FromFile("res/texiao/xinqutuijian.ExportJson")->Play("gone"); }},
    {"animation \"gone\"", [](Node&) { FindAnimation("gone"); }},
    {"widget 77", [](Node& place) { CWidgets(&place).Get(77); }},
    {"function \"Gone\"", [](Node&) { GameScript()->Call("Gone", ""); }},

    {"its frame",
     [](Node& place) {
         // The middle of the 200x60 plate, so the text is too wide for it on both sides.
         Write(Plate(place), kLong, {100, 30});
     }},
    {"its frame", [](Node& place) { Write(*Plate(place).Parent(), kLong); }},
    {"its frame",
     [](Node& place) {
         // Starts 10 units inside the plate, so only the far end sticks out.
         Write(Plate(place), kLong, {10, 30}).SetAnchor(kLeft);
     }},
    {"its frame", [](Node& place) { place.Put<Button>(At(480, 320), "button_47.png").SetTitle(kLong); }},
    {"its frame",
     [](Node& place) { Plate(place).Put<CGameRichLabel>(At(10, 5)).setText(kLong, kWhite, kDefaultFont, 22, 150, 0); }},
    {"its area", [](Node& place) { Write(place, kLong).SetStyle(TextStyle().Wrapped(100, 40)); }},
    {"the screen",
     [](Node& place) {
         // Only 60 units are left between this place and the right edge of the screen at 960.
         Write(place, kLong, {900, 320});
     }},
    {"cuts it off",
     [](Node& place) {
         // At height 850 the row itself is in view; the fault is that the text is wider than the
         // 200 units of the list.
         Write(List(place), kLong, {100, 850});
     }},
    {"lies under",
     [](Node& place) {
         // The order matters: a sibling added later is drawn over an earlier one, so the plate
         // covers the text.
         WriteLarge(place, "Half hidden");
         place.Put<NineSlice>(At(480, 320), "ui_01.png", Size{300, 120});
     }},
    {"lies under",
     [](Node& place) {
         WriteLarge(place, "Level 12");
         place.Put<LoadingBar>(At(480, 320).Scale(3), "progress_04.png").SetPercent(80);
     }},
    {"lies under",
     [](Node& place) {
         WriteLarge(place, "One on the other");
         WriteLarge(place, "Two");
     }},
    {nullptr,
     [](Node& place) {
         // A strip 3 units high and a sprite laid over a word leave it readable enough, so neither
         // counts as hiding it.
         WriteLarge(place, "Sold");
         place.Put<ColorLayer>(At(380, 319), kBlack, Size{200, 3});
         place.Put<Sprite>(At(480, 320).Scale(3), "decorate_24.png");
     }},
    {nullptr,
     [](Node& place) {
         Write(Plate(place), "Fits", {100, 30});
     }},
    {nullptr,
     [](Node& place) {
         // Lies on the lower edge of the part in view. Being cut by scrolling is no fault, since
         // the player can scroll on.
         Write(List(place), "Half scrolled out", {100, 700});
     }},
    {nullptr,
     [](Node& place) {
         // Same text and place as in the case that leaves the screen, but a text with a running
         // move is let off.
         Write(place, kLong, {900, 320}).Run(act::MoveTo(60, {0, 320}));
     }},
};

TEST_F(TourTest, AStepNamesWhatIsWrongWithItUnlessThatIsExcused) {
    const auto story = [](Tour& tour) {
        tour.BeginInCity("Misty Fen");
        for (const Case& tried : kCases) {
            // Adds the index of the case to the message of a failed check, as many cases look
            // alike.
            SCOPED_TRACE(&tried - kCases);
            Node& place = Hud()->Put<Node>(At(0, 0).Z(500));
            tried.make(place);
            // The fault was made outside FailureOf, so it must not throw by itself: the tour
            // gathers it and reports it at the next step.
            const std::string failure = FailureOf([&] { tour.Glimpse("tried"); });
            EXPECT_TRUE(tried.told ? failure.find(tried.told) != failure.npos : failure.empty()) << failure;
            // Without this, the fault would still be on the screen at the next case and be blamed
            // on it.
            place.Remove();
        }

        ::App()->SendPacket(MiscSystem()->BeginWriteCmd(Packet(), 999));
        // A request that the servers cannot handle shows up in their log, and the next step has to
        // report it.
        EXPECT_NE(FailureOf([&] { tour.Picture("unserved"); }).find("the servers log: misc 999"), std::string::npos);

        Write(*Hud(), "table_x");
        // An excuse covers one step. The first glimpse uses it up, and the second fails on the
        // same text. That failure is not caught here, so it ends the story and becomes the result
        // of Play.
        tour.Excuse("key table_x");
        tour.Glimpse("excused");
        tour.Glimpse("no-longer");
    };
    EXPECT_NE(Play(story).find("-no-longer:\n  the text \"table_x\""), std::string::npos);
    EXPECT_TRUE(std::filesystem::exists(folder.Path("01-tried.png")));
    EXPECT_TRUE(std::filesystem::exists(folder.Path("failed.png")));
}

TEST_F(TourTest, ATouchMayTakeOnlyWhatTheScreenHasSaid) {
    const auto story = [](Tour& tour) {
        tour.BeginInCity("Misty Fen");
        tour.User().data.money = 5000;
        Write(*Hud(), "Price: 1,077");
        // Takes the gold directly from the user after the tap, as a touch with a hidden price
        // would. The three payments add up to 3,232, so the 5,000 last.
        const auto pay = [&tour](int gold) {
            tour.Tap("Price: 1,077");
            tour.User().RemoveMoney(gold);
            return FailureOf([&tour] { tour.Glimpse("paid"); });
        };
        EXPECT_EQ(pay(1077), "");
        EXPECT_NE(pay(1078).find("took 1,078 gold"), std::string::npos);
        // Shows that the loss reported before is settled and is not held against a later, honest
        // payment.
        EXPECT_EQ(pay(1077), "");
    };
    EXPECT_EQ(Play(story), "");
}

TEST_F(TourTest, ItFindsItsWayThroughMenusAndLists) {
    struct Rows : CGameBaseLayer {
        bool init() override {
            Node& list = List(*this);
            for (int row = 0; row < 9; ++row) {
                // Rows stand 100 units apart, from 850 down to 50. Row 7 is at 150, far below the
                // part in view, so a tour must scroll to tap it.
                auto& button = list.Put<Button>(At(100, 850 - 100.f * row), "button_47.png");
                button.SetTitle("Row " + std::to_string(row)).OnTap([this, row] { row == 7 ? CloseUI() : void(); });
            }
            return true;
        }
    };
    const auto story = [](Tour& tour) {
        tour.BeginInCity("Dawnspire");
        for (const EFUNC_TYPE id : {kFuncBag, kFuncActivities, kFuncSignIn}) {
            const RegisterWindow<Rows> rows(id);
            tour.TapMenu(id);
            // Nth counts from 0, so this is "Row 7", the one row that closes its window. A tap on
            // another row would leave the window open and fail the next line.
            tour.Tap(Window(id).Text("Row %d").Nth(7));
            tour.ExpectNo(Window(id));
        }
        // The bag's window has been closed by now, and the message must name the whole path that
        // was looked for.
        EXPECT_NE(FailureOf([&] { tour.Tap(Window(kFuncBag).Tag(3)); }).find("window 101 > tag 3"), std::string::npos);
        EXPECT_NE(FailureOf([&] { tour.Expect("pigs fly", [] { return false; }); }), "");
        // Changes only the client's copy of the user, so that it differs from what the servers
        // hold.
        tour.User().data.money += 1;
        EXPECT_NE(FailureOf([&] { tour.ExpectSameOnServers(); }), "");
    };
    EXPECT_EQ(Play(story), "");
}

}  // namespace
