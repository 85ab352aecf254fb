// Pictures and layouts come with updates, so any frame and any widget may be missing. What needs it may stay away, but
// the game goes on.

#include <filesystem>
#include <fstream>
#include <functional>
#include <regex>
#include <set>

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/screen/result_screen.h"
#include "client/systems/battle_client.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/ui/every_window.h"
#include "tests/common/dice.h"

namespace {

// Each seed is a test of its own, and its dice decide which parts are gone. The same seed takes
// the same parts, so a failure can be repeated.
class MissingPartsTest : public OnlineTest, public testing::WithParamInterface<unsigned> {
protected:
    // Other ones with each seed: a fifth of all frames, and two tags or names of each layout.
    void TakeAway() {
        // The bracketed group marks where the name begins, and only its position is used later.
        static const std::regex kFrame("<key>([^<]+\\.png)</key>");
        static const std::regex kWidget("\"(?:tag|name)\": \"?(\\w)");
        const std::filesystem::path assets = TOLVARNE_ASSETS;
        std::vector<std::filesystem::path> files;
        for (const auto& file : std::filesystem::recursive_directory_iterator(assets / "res")) {
            files.push_back(file.path());
        }
        // The order of a directory walk is not fixed. Without sorting, the same seed would hit
        // other files on another machine.
        std::sort(files.begin(), files.end());
        for (const std::filesystem::path& file : files) {
            const bool isSheet = file.extension() == ".plist";
            if (!isSheet && file.extension() != ".ExportJson") continue;
            std::ifstream stream(file);
            std::string text(std::istreambuf_iterator<char>(stream), {});
            std::vector<size_t> places;  // where a digit more makes it another one
            // A 9 in front renames the part: "hero.png" becomes "9hero.png" and tag 12 becomes
            // 912, so a search for the old one finds nothing.
            for (std::sregex_iterator at(text.begin(), text.end(), isSheet ? kFrame : kWidget), end; at != end; ++at) {
                places.push_back(at->position(1));
            }
            if (places.empty()) continue;
            // From the back to the front, because each insertion shifts all places behind it.
            // Equal draws fall together, so fewer parts than drawn may change.
            std::set<size_t, std::greater<>> chosen;
            // A sheet with 23 frames gets 23 / 5 + 1 = 5 draws, and even the smallest sheet gets
            // one.
            for (size_t count = isSheet ? places.size() / 5 + 1 : 2; count > 0; --count) {
                chosen.insert(dice.Among(places));
            }
            for (const size_t place : chosen) text.insert(place, "9");
            WriteFile(std::filesystem::relative(file, assets), text);
        }
    }

    Dice dice{GetParam()};
};

TEST_P(MissingPartsTest, TheGameGoesOn) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    // Only now, so that the way into the game is not affected.
    TakeAway();
    for (const EFUNC_TYPE id : CWindowRegistration::Ids()) {
        SCOPED_TRACE(id);
        // The result is not checked, since a window may stay away. The test is that the frames
        // below run through.
        if (!OpenWithSample(id)) OpenWindow(id);
        Pass(400);
        Settle(6);
        // One window may have opened others, so all kinds are dropped before the next.
        for (const EFUNC_TYPE open : CWindowRegistration::Ids()) Windows()->DropFunction(open);
    }

    constexpr LineUp kTeam = {0, 1, 2, 3, 4};
    BattleSystem()->SenderSaveLineup(kMapGeneral, kTeam);
    ASSERT_EQ(BattleSystem()->EnterBattle(1, kMapGeneral, {kTeam, {}}), kBattleOk);
    ASSERT_TRUE(Await([] { return FightScene() != nullptr; }));
    App()->automaticFight = true;
    // The fight may settle or its map may go away by itself, and either ends the wait. Otherwise
    // it lasts 90 seconds at most.
    for (int second = 0; second < 90 && FightMap() && !FightMap()->settled; ++second) Pass(1000);
    EXPECT_TRUE(!FightMap() || FightMap()->settled);
    Pass(3000);
    if (FightMap()) LeaveFight(SBattleMode::kLeaveToWindow);
    EXPECT_TRUE(Await([] { return !FightMap(); }));
    Pass(1000);
}

INSTANTIATE_TEST_SUITE_P(Seed, MissingPartsTest, testing::ValuesIn(Seeds(4)), testing::PrintToStringParamName());

}  // namespace
