// A damaged file may fail the start. When it does not, the game can be entered and left all the same.

#include "tests/client/online_test.h"
#include "tests/common/dice.h"

namespace {

// Damages one data file at a time, gives the same damaged text to the client and the servers, and
// plays on as far as both still start. Each turn reads the file whole, writes the damage, tries to
// log in, then exits and puts the file back, so damage never adds up over turns. After the last
// turn the role made at the beginning must still be there.
class DamagedFilesTest : public OnlineTest, public testing::WithParamInterface<unsigned> {
protected:
    // Not the file with the list server's address, because the client must not call any other host.
    static std::vector<std::string> DataFiles() {
        std::vector<std::string> names;
        for (const std::string folder : {"", "Lua/"}) {
            for (const auto& file : std::filesystem::directory_iterator(TOLVARNE_ASSETS "/" + folder)) {
                const std::string kind = file.path().extension();
                const std::string name = folder + file.path().filename().string();
                if ((kind == ".csv" || kind == ".ini" || kind == ".lua") && name != "client_user.ini") {
                    names.push_back(name);
                }
            }
        }
        // A directory is listed in no fixed order, so without sorting the same seed could pick
        // other files on another machine.
        std::sort(names.begin(), names.end());
        return names;
    }

    std::string Damaged(std::string text) {
        static const std::string kNumbers[] = {"0",          "-1",          "1",          "255",  "65536",
                                               "2147483647", "-2147483648", "4294967295", "1e38", ""};
        switch (dice.Below(10)) {
            case 0:
                return dice.Cut(text);
            case 1:
                return text.insert(dice.Below(text.size()), 200000, text[dice.Below(text.size())]);
            case 2:
                return dice.Damage(text);
        }
        // Other numbers leave the form sound, so they get furthest.
        for (int count = 1 + dice.Below(10); count > 0; --count) {
            const size_t at = text.find_first_of("0123456789", dice.Below(text.size()));
            if (at == std::string::npos) continue;
            // Widens the digit that was hit to its whole number. In "a,125,b" a hit on the 2 at
            // index 3 gives first = 2 and length 3, so 125 is replaced. A number at the very start
            // works too, because npos + 1 wraps to 0.
            const size_t first = text.find_last_not_of("0123456789", at) + 1;
            text.replace(first, text.find_first_not_of("0123456789", at) - first, dice.Among(kNumbers));
        }
        return text;
    }

    Dice dice{GetParam()};
};

TEST_P(DamagedFilesTest, AtBothEnds) {
    ASSERT_TRUE(servers.AddRole(kAccount, 1, kRole));
    std::filesystem::create_directory(serverFolder.Path("Lua"));
    const std::vector<std::string> files = DataFiles();
    for (int turn = 0; turn < 4; ++turn) {
        const std::string& name = dice.Among(files);
        SCOPED_TRACE(name);
        const std::string damaged = Damaged(engine::ReadFile(name).value());
        WriteFile(name, damaged);
        serverFolder.Write(name, damaged);
        const bool serving = RestartServers();
        // StartApp comes before the check of serving, so the client has to face the damaged file
        // even when the servers refuse it.
        if (StartApp() && serving && ChooseServer() && BeginLogin()) {
            EXPECT_TRUE(Await([] { return GetUser() || !Boxes().empty(); }));
            // Experience, VIP points and a day's change make both ends look into more of their
            // tables. The results are ignored, since a damaged table may rightly refuse a gift.
            servers.Give(kRole, localserver::Gift::kExp, 100000);
            servers.Give(kRole, localserver::Gift::kVipPoints, 5000);
            Settle();
            clock.Pass(86400 * 1000);
            Wait(2);
        }
        ExitApp();
        RestoreFile(name);
        std::filesystem::remove(serverFolder.Path(name));
    }

    // No damaged table may cost the player their role.
    ASSERT_TRUE(RestartServers() && ChooseServer() && BeginLogin());
    // Being asked for a name would mean that the role is lost. Waiting for that or a box as well
    // lets the next line fail at once instead of after a timeout.
    ASSERT_TRUE(Await([] { return GetUser() || RoleStage().IsNameWanted() || !Boxes().empty(); }));
    ASSERT_TRUE(GetUser());
}

INSTANTIATE_TEST_SUITE_P(Seed, DamagedFilesTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
