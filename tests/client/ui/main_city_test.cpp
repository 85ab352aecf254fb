/*
 * Plays the main city as a logged-in client against the test servers: it scrolls the layers,
 * touches buildings and looks at the windows, lights, marks and decorations that follow. A touch
 * passes a time limit, then either scrolls the city or taps a building, whose level or time
 * decides between a window and a refusal. Tests change the user's data directly and refresh the
 * city, or wait for it to notice. Settings and layout files are changed before entering the game,
 * because the city is built from them then.
 */
#include "client/scene/hub/main_city.h"

#include "client/scene/hub/building_table.h"
#include "client/scene/hub/decorations.h"
#include "client/scene/hub/play_scene.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "common/data/script_config.h"
#include "common/expr/interface_state.h"
#include "common/systems/shop/shop_container.h"
#include "engine/pictures/sprite.h"
#include "tests/client/online_test.h"

namespace {

using engine::Armature, engine::Node, engine::Size, engine::Sprite, engine::Vec2, engine::Widget;

// Stands in for a building's real window and counts the calls of OpenUI, which creating the window
// alone doesn't cause.
struct CityWindow : CGameBaseLayer {
    void OpenUI() override { ++refreshes; }
    int refreshes = 0;
};

class MainCityTest : public OnlineTest {
protected:
    static CGameMainCity& City() { return *MainCity(); }
    // Needs a city that contains the building. The cast to a reference throws if the node found is
    // no widget.
    static Widget& Building(EFUNC_TYPE id) { return dynamic_cast<Widget&>(*City().FindBuilding(id)); }
    static Vec2 MiddleOf(EFUNC_TYPE id) { return Building(id).ToWorld(Building(id).Middle()); }

    // As close to the screen's middle as possible, and after a pause that lets the next touch count.
    Vec2 ScrollTo(EFUNC_TYPE id) {
        // One step isn't enough for a building on a layer slower than the front one. At half
        // speed, a distance of 400 shrinks to 200, then 100, and after ten steps to less than 1.
        // Near the ends of the city the position is limited, so an outer building stays off the
        // middle.
        for (int step = 0; step < 10; ++step) {
            City().SetParNodePos(City().GetParNodePos() + engine::ScreenMiddle().x - MiddleOf(id).x);
        }
        Pass(325);
        return MiddleOf(id);
    }
    void TapBuilding(EFUNC_TYPE id) { host.Tap(ScrollTo(id)); }

    static const Sprite* Light(EFUNC_TYPE beside) {
        // The light is a sibling of the building, not its child, so the first sprite on the layer
        // is taken for it.
        for (const auto& child : Building(beside).Parent()->Children()) {
            if (const auto* light = dynamic_cast<Sprite*>(child.Get())) return light;
        }
        return nullptr;
    }
    static std::vector<Armature*> Decorations(const Node& parent) {
        std::vector<Armature*> found;
        for (const auto& child : parent.Children()) {
            if (auto* decoration = dynamic_cast<CShaderArmature*>(child.Get())) found.push_back(decoration);
        }
        return found;
    }

    static void SetLevel(uint16_t level) {
        // Changes only the client's copy of the level; the refresh makes the buildings follow it.
        GetUser()->data.level = level;
        City().RefreshBuliding();
    }
    void Replace(const std::string& file, const std::string& from, const std::string& to) const {
        std::string text = engine::ReadFile(file).value();
        // Replaces the first occurrence only. If the text isn't there, replace throws
        // std::out_of_range, so a test can't go on with an undamaged file by mistake.
        WriteFile(file, text.replace(text.find(from), from.size(), to));
    }
    void ComeBack() {  // to a new hub
        GameStage().EnterStage();
        Frame();
    }
};

TEST_F(MainCityTest, EachBuildingOpensItsWindowOnEveryScreen) {
    ASSERT_TRUE(EnterGame());
    // The merchant and the challenge are there for a limited time only, so both must be present
    // before their buildings can be tapped.
    GetUser()->merchant.arrivalTime = GetServerTime();
    App()->kusoEndTime = GetServerTime() + 3600;
    const auto isFree = [] { return App()->Link().AwaitedReplies().IsEmpty(); };  // an awaited answer covers the city
    // Otherwise the server's answer would open these.
    const RegisterEntrance lair(kFuncWorldBoss, [](SEntrance&) {});
    const RegisterEntrance duels(kFuncDuels, [](SEntrance&) {});
    for (const Size size : kDesignSizes) {
        UseScreen(size);
        ComeBack();
        // The level comes after the return, because the refresh must reach the buildings of the
        // new hub.
        SetLevel(80);
        EXPECT_EQ(App()->Panels().GetOpenPanel(), kPanelMainCity);
        for (const SBuilding& row : AllBuildings()) {
            const RegisterWindow<CityWindow> registration(row.id);
            ASSERT_TRUE(Await(isFree));
            TapBuilding(row.id);
            ASSERT_TRUE(Await(isFree));
            auto* window = FindWindow<CityWindow>(row.id);
            ASSERT_TRUE(window) << row.id << " at width " << size.width;
            // The comparison yields 1 or 0: these three windows get exactly one OpenUI, the others
            // none.
            EXPECT_EQ(window->refreshes, row.id == kFuncOrvik || row.id == kFuncTower || row.id == kFuncFamily);
            window->CloseUI();
            // Some ask their servers, which know the player at level 1 and refuse.
            Settle();
            Pass(2500);
            // A late answer may have opened the window again, and it would cover the next
            // building.
            if (CGameBaseLayer* answer = FindWindow(row.id)) answer->CloseUI();
        }
    }
}

TEST_F(MainCityTest, TheBuildingsStandApartAndAreDecoratedInFewDrawCalls) {
    ASSERT_TRUE(EnterGame());
    SetLevel(80);
    const auto boxOf = [](EFUNC_TYPE id) {
        const Widget& body = Building(id);
        // The box is one unit smaller on each side, so buildings whose edges merely touch don't
        // count as overlapping.
        const Vec2 low = body.ToWorld({1, 1}), high = body.ToWorld({body.Width() - 1, body.Height() - 1});
        return engine::Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    };
    for (const SBuilding& row : AllBuildings()) {
        const std::vector<Armature*> decorations = Decorations(Building(row.id));
        ASSERT_EQ(decorations.size(), 1u) << row.id;  // a second one would not grey with it
        EXPECT_EQ(decorations[0]->GetState(), Armature::State::kPlaying) << row.id;

        // Layers move at different speeds, so whether two buildings overlap depends on the scroll
        // position. Each is therefore compared with the others while it is as near the middle as
        // it gets.
        ScrollTo(row.id);
        EXPECT_LT(host.GetEngine().Record().DrawCalls(), 20u);
        for (const SBuilding& other : AllBuildings()) {
            if (other.id == row.id) continue;
            const engine::Rect shared = boxOf(row.id).Intersection(boxOf(other.id));
            EXPECT_EQ(shared.width * shared.height, 0) << row.id << " overlaps " << other.id;
        }
    }
}

TEST_F(MainCityTest, EveryNameIsTranslatedAndFitsUnshrunk) {
    for (const bool chinese : {false, true}) {
        if (chinese) UseChinese();
        ASSERT_TRUE(EnterGame());
        // Only shown texts are looked at, so the merchant and the challenge must be present for
        // their names to be checked.
        GetUser()->merchant.arrivalTime = GetServerTime();
        App()->kusoEndTime = GetServerTime() + 3600;
        City().RefreshBuliding();
        for (const SShownText& shown : ShownTexts(City())) {
            // Text keys such as MSG_NEED_LEV contain an underscore, so one on the screen means a
            // missing translation.
            EXPECT_EQ(shown.text.find('_'), std::string::npos) << shown.text;
            EXPECT_GT(shown.node->Scale().x, 0.9f) << shown.text;
        }
        for (const Size size : kDesignSizes) {
            UseScreen(size);
            ComeBack();
            const std::string name = chinese ? "city-zh" : "city";
            KeepPicture(name);
            City().SetParNodePos(0);
            KeepPicture(name + "-left");
            // Far beyond the right end; the city stops at its last position.
            City().SetParNodePos(-1e6f);
            KeepPicture(name + "-right");
        }
        // The next round chooses its language before it enters, so it must begin with a new
        // client.
        ExitApp();
    }
}

TEST_F(MainCityTest, TheLayersFollowTheFingerAtTheirSpeedsUpToTheEnds) {
    SetIni("client_game.ini", "mainscene", "offset", "-300");
    ASSERT_TRUE(EnterGame());
    EXPECT_FLOAT_EQ(City().GetParNodePos(), -338);  // the middle of what the widest screen shows from -250 on
    City().SetParNodePos(-250);

    const Node& front = *Building(kFuncShop).Parent();
    const Node& center = *Building(kFuncTower).Parent();
    // The factor lets both layers reach their ends together. With widths of 2000 and 1480, the
    // centre moves 520 while the front moves 1040, a factor of 0.5.
    EXPECT_FLOAT_EQ(City().GetCenterFactor(), (center.Width() - 960) / (front.Width() - 960));
    EXPECT_NEAR(center.ToWorld({0, center.Height()}).y, 640, 0.01);
    // Idle time has to build up first, or the zero after the drag would prove nothing.
    Wait(30);
    // 200 to the left takes the front from -250 to -450. The 40 upwards must have no effect.
    host.Drag({600, 300}, {400, 340});
    EXPECT_EQ(GetUntouchTime(), 0u);
    EXPECT_NEAR(front.ToWorld({}).x, -450, 0.01);
    EXPECT_EQ(front.ToWorld({}).y, 0);
    EXPECT_NEAR(center.ToWorld({}).x, -450 * City().GetCenterFactor(), 0.01);

    // Without this pause the next touch would come too soon after the last and be dropped.
    Pass(325);
    // 500 to the right would lead from -450 to 50, but the left end is at 0.
    host.Drag({300, 300}, {800, 300});
    EXPECT_EQ(front.ToWorld({}).x, 0);
    City().SetParNodePos(-1e6f);
    EXPECT_NEAR(front.ToWorld({front.Width(), 0}).x, 960, 0.01);
}

TEST_F(MainCityTest, AnOffsetBeyondTheCityStartsAtItsEnd) {
    SetIni("client_game.ini", "mainscene", "offset", "50");
    ASSERT_TRUE(EnterGame());
    EXPECT_EQ(City().GetParNodePos(), 0);

    // The offset is read on entering, so the second value needs a new client.
    ExitApp();
    SetIni("client_game.ini", "mainscene", "offset", "-99999");
    ASSERT_TRUE(EnterGame());
    const Node& front = *Building(kFuncShop).Parent();
    EXPECT_NEAR(front.ToWorld({front.Width(), 0}).x, 960, 0.01);
}

TEST_F(MainCityTest, AShortDragIsStillATapAndTheLightGoesWithTheTouch) {
    // The third pair, 5,6, shifts the campaign's light. The entry 7 lacks its second number, and
    // the pair after it isn't used either.
    SetIni("client_game.ini", "buildPos", "pos", "1,2|3,4|5,6|7|9,9");
    ASSERT_TRUE(EnterGame());
    const RegisterWindow<CityWindow> registration(kFuncCampaign);

    Vec2 start = ScrollTo(kFuncCampaign);
    host.Press(start);
    ASSERT_TRUE(Light(kFuncCampaign));
    EXPECT_EQ(Light(kFuncCampaign)->Position(), Building(kFuncCampaign).Position() + Vec2({5, 6}));
    KeepPicture("city-pressed");
    // 120 is far enough to scroll, which puts out the light. Coming back to the start doesn't make
    // it a tap again.
    host.Move(start + Vec2{120, 0});
    EXPECT_FALSE(Light(kFuncCampaign));
    host.Move(start);
    host.Lift(start);
    EXPECT_FALSE(FindWindow(kFuncCampaign));

    host.Press(ScrollTo(kFuncOrvik));
    ASSERT_TRUE(Light(kFuncOrvik));
    EXPECT_EQ(Light(kFuncOrvik)->Position(), Building(kFuncOrvik).Position());  // its entry follows the faulty one
    // The finger is never lifted here: the pause alone must end the touch and take the light away.
    host.GetEngine().Pause();
    host.GetEngine().Resume();
    Frame();
    EXPECT_FALSE(Light(kFuncOrvik));

    start = ScrollTo(kFuncCampaign);
    // 60 along each axis is still short enough for a tap, so the window opens.
    host.Drag(start, start + Vec2{60, 60});
    EXPECT_TRUE(FindWindow(kFuncCampaign));
    EXPECT_FALSE(Light(kFuncCampaign));
}

TEST_F(MainCityTest, ATouchWithin300MillisecondsOfTheLastThatCountedIsDropped) {
    ASSERT_TRUE(EnterGame());
    const auto scrollsAfter = [this](uint64_t milliseconds) {
        clock.Pass(milliseconds);
        // Back at the left end, any touch that counts must leave a position below 0.
        City().SetParNodePos(0);
        host.Drag({600, 300}, {400, 300});
        return City().GetParNodePos() < 0;
    };
    EXPECT_TRUE(scrollsAfter(0));
    // A dropped touch doesn't restart the limit: 250 and 50 add up to 300, which is still too
    // soon, and 1 more makes 301, which counts.
    EXPECT_FALSE(scrollsAfter(250));
    EXPECT_FALSE(scrollsAfter(50));
    EXPECT_TRUE(scrollsAfter(1));
    EXPECT_TRUE(scrollsAfter(0x90000000));  // so long that a signed difference would be in the past
}

TEST_F(MainCityTest, ABuildingIsGreyAndRefusesBelowItsLevel) {
    SetIni("game_special.ini", "misc", "open_top_level", "11");
    SetIni("game_special.ini", "mining", "enter_hall_level", "12");
    SetIni("game_special.ini", "pveorvik", "enter_hall_level", "13");
    SetIni("game_special.ini", "family", "join_level", "14");
    ASSERT_TRUE(EnterGame());
    CGsCfg::PondLevel = 15;
    // Each gate has its own level, so a building that looked at another one's setting would fail.
    const struct {
        EFUNC_TYPE id;
        uint16_t level;
        const char* refusal;
    } kGates[] = {{kFuncRankings, 11, "MSG_NEED_LEV"},
                  {kFuncMining, 12, "MNE_NOT_LEVEL"},
                  {kFuncPveOrvik, 13, "PVEOE_NOT_LEVEL"},
                  {kFuncFamily, 14, "BUILD_OPEN_LEVEL"},
                  {kFuncPond, 15, "BUILD_OPEN_LEVEL"}};
    for (const auto& gate : kGates) {
        SCOPED_TRACE(gate.id);
        const RegisterWindow<CityWindow> registration(gate.id);
        // The label is kept across the level changes, so a refresh must recolour it and not build
        // a new one.
        const Node& name = *ShownTexts(Building(gate.id)).at(0).node;
        // For the gate at 11, level 10 is refused with a message naming 11, and level 11 opens the
        // window. The name turns white below the level but doesn't grey with its building.
        SetLevel(gate.level - 1);
        EXPECT_FALSE(Building(gate.id).IsBright());
        EXPECT_EQ(name.GetColor(), engine::kWhite);
        TapBuilding(gate.id);
        EXPECT_FALSE(FindWindow(gate.id));
        EXPECT_TRUE(Shows(FormatText(LanStringFind(gate.refusal), gate.level)));
        // The message has to go before the building can be tapped again.
        ASSERT_TRUE(TapText("BUTTON_OK"));

        SetLevel(gate.level);
        EXPECT_TRUE(Building(gate.id).IsBright());
        EXPECT_EQ(name.GetColor(), engine::Color({255, 237, 0}));
        TapBuilding(gate.id);
        ASSERT_TRUE(FindWindow(gate.id));
        FindWindow(gate.id)->CloseUI();
    }
}

TEST_F(MainCityTest, TheLastDecorationOfABuildingStopsWithItAndBadRowsAreSkipped) {
    SetIni("client_game.ini", "maineffect", "frame", "res/texiao/kuangtexiao.ExportJson");
    // Rows 1 and 2 give the pond two decorations at its child 90, and rows 3 and 4 give one each
    // to two other buildings. The rest name an armature, child, layer or parent that can't be
    // used, and they must not keep the good rows from loading.
    WriteFile("mainEffect.csv",
              "ID,layer,tag,partag,actionName,armature,funcTag\n"
              "1,0,90,30,Animation3,kuangtexiao,152\n"
              "2,0,90,30,Animation3,kuangtexiao,152\n"
              "3,0,90,3055,Animation3,kuangtexiao,0\n"
              "4,0,90,3054,Animation3,kuangtexiao,0\n"
              "5,0,90,30,Animation3,unknown,152\n"
              "6,0,91,30,Animation3,kuangtexiao,152\n"
              "7,2,90,30,Animation3,kuangtexiao,152\n"
              "8,1,90,7,Animation3,kuangtexiao,0\n");
    ASSERT_TRUE(EnterGame());
    ComeBack();  // the end of the previous city takes nothing from this one
    EXPECT_EQ(Decorations(Building(kFuncCampWar)).size(), 1u);
    EXPECT_EQ(Decorations(Building(kFuncFamily)).size(), 1u);
    const std::vector<Armature*> atPond = Decorations(Building(kFuncPond));
    ASSERT_EQ(atPond.size(), 2u);
    EXPECT_EQ(atPond[0]->Position(), Building(kFuncPond).Child(90)->Position());

    CGsCfg::PondLevel = 15;
    SetLevel(14);
    // Both decorations belong to the same building, but only the later one pauses while the pond
    // is closed.
    EXPECT_EQ(atPond[0]->GetState(), Armature::State::kPlaying);
    EXPECT_EQ(atPond[1]->GetState(), Armature::State::kPaused);
    SetLevel(15);
    EXPECT_EQ(atPond[1]->GetState(), Armature::State::kPlaying);
}

TEST_F(MainCityTest, TheMerchantIsSeenAndTouchedOnlyWhileHeStays) {
    ASSERT_TRUE(EnterGame());
    const RegisterWindow<CityWindow> registration(kFuncMerchant);
    const Node& wagon = Building(kFuncMerchant);
    const auto lightsUp = [this] {
        host.Press(ScrollTo(kFuncMerchant));
        // Read before the finger lifts, because the light goes with the touch. Lifting in the
        // corner, away from the wagon, keeps it from becoming a tap.
        const bool lit = Light(kFuncMerchant);
        host.Lift({});
        return lit;
    };
    EXPECT_FALSE(wagon.IsVisible());
    EXPECT_FALSE(lightsUp());

    GetUser()->merchant.arrivalTime = GetServerTime();
    City().runManComeAction(true);
    Pass(150);
    EXPECT_TRUE(wagon.IsVisible());
    // Partway through the fade: anything from 67 to 187 will do, since the exact value depends on
    // the frames.
    EXPECT_NEAR(wagon.Opacity(), 127, 60);
    EXPECT_TRUE(lightsUp());

    City().runManLeaveAction(true);
    Pass(150);
    City().runManComeAction(true);  // leaving must not hide the hero afterwards
    Pass(500);
    EXPECT_TRUE(wagon.IsVisible());
    EXPECT_EQ(wagon.Opacity(), 255);

    // One second past the stay, a touch must have no effect even though the leaving motion hasn't
    // been started.
    GetUser()->merchant.arrivalTime -= GetMerchantStaySeconds() + 1;
    EXPECT_FALSE(lightsUp());
    City().runManLeaveAction(true);
    Pass(500);
    EXPECT_FALSE(wagon.IsVisible());
}

TEST_F(MainCityTest, TheChallengeCountsDownAndGoes) {
    ASSERT_TRUE(EnterGame());
    const RegisterWindow<CityWindow> registration(kFuncChallenge);
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The wait lets the label update but doesn't
    // move the server's time; the clock does that.
    App()->kusoEndTime = GetServerTime() + 3725;
    host.Wait(1);
    EXPECT_TRUE(Shows("01:02:05"));
    clock.Pass(1000);
    host.Wait(1);
    EXPECT_TRUE(Shows("01:02:04"));

    // With no seconds left the building is hidden, and a tap where it stood opens nothing.
    App()->kusoEndTime = GetServerTime();
    host.Wait(1);
    EXPECT_FALSE(Building(kFuncChallenge).IsVisible());
    TapBuilding(kFuncChallenge);
    EXPECT_FALSE(FindWindow(kFuncChallenge));
}

TEST_F(MainCityTest, EitherFreeDrawMarksTheTreasury) {
    ASSERT_TRUE(EnterGame());
    const auto marks = [](uint32_t gold, uint32_t diamond) {
        GetUser()->lottery.gold.nextFreeTime = gold;
        GetUser()->lottery.diamond.nextFreeTime = diamond;
        City().RefreshBuliding();
        return City().Find(2858)->IsVisible();
    };
    const uint32_t now = GetServerTime();
    // A draw counts as free only when its time is more than 500 seconds past: 501 marks the
    // treasury, 500 doesn't. Either draw is enough.
    EXPECT_TRUE(marks(now - 501, now));
    EXPECT_FALSE(marks(now - 500, now - 500));
    EXPECT_TRUE(marks(now, now - 501));
    // Adding 500 to this value in 32 bits would wrap to 499 and look long past.
    EXPECT_FALSE(marks(UINT32_MAX, UINT32_MAX));
}

TEST_F(MainCityTest, ADamagedCityOffersTheWayOut) {
    // A layout that can't be parsed, and two that parse but lack a node the city needs.
    const std::function<void()> kDamages[] = {
        [this] { WriteFile("res/CenterBuilding.ExportJson", "{"); },
        [this] { Replace("res/NearBuilding.ExportJson", "\"tag\": 1, \"frame\"", "\"tag\": 77, \"frame\""); },
        [this] { Replace("res/NearBuilding.ExportJson", "\"tag\": 2808", "\"tag\": 77"); },
    };
    for (const auto& damage : kDamages) {
        damage();
        ASSERT_TRUE(EnterGame());
        EXPECT_FALSE(HubScene());
        EXPECT_EQ(BoxText(), LanStringFind("MSG_CITY_DAMAGED"));
        KeepPicture("city-damaged");
        EXPECT_TRUE(TapBox());
        // Leaving by the box logs the player out, which clears the user.
        EXPECT_TRUE(Await([] { return !GetUser(); }));
        ExitApp();
        // Both files are restored whichever was damaged, so the next round has a single damage.
        RestoreFile("res/CenterBuilding.ExportJson");
        RestoreFile("res/NearBuilding.ExportJson");
    }
}

TEST_F(MainCityTest, ItOutlivesTheClientUnderAFinger) {
    ASSERT_TRUE(EnterGame());
    // The point is worked out while the city still exists; afterwards there is no building to ask.
    const Vec2 point = ScrollTo(kFuncCampaign);
    host.Press(point);
    ExitApp();
    // Nothing is compared from here on: the test passes if the lift, the delay and a new drag
    // reach no destroyed city.
    host.Lift(point);
    Pass(1000);
    host.Drag(point, point + Vec2{200, 0});
}

}  // namespace
