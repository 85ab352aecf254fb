/*
 * Drives the login and registration dialogs from the title screen against the test servers, and
 * checks the rules for accounts and passwords without any dialog. The dialog tests tap texts and
 * type as a player would, wait for the answer, and then look at what is shown, what is saved and
 * whether a file holds the password.
 */
#include "client/stages/start/account_dialogs.h"

#include <fstream>
#include <iterator>

#include "client/stages/start/saved_login.h"
#include "engine/services/secrets.h"
#include "tests/client/stages/title_test.h"

namespace {

using engine::EditBox;
using engine::Settings;

// Characters are checked last, so "abc_ef" without a password is told about the password and not
// about the underscore. Accounts of 6 and 20 characters pass while 5 and 21 fail; for passwords 6
// and 15 pass while 5 and 16 fail.
TEST(AccountRulesTest, TheFirstBrokenOneIsNamed) {
    const struct {
        std::string account, password, confirmation, fault;
    } kCases[] = {
        {"", "", "", "USER_ID_EMPTY"},
        {"abcde", "", "", "USER_ID_LENGTH"},
        {std::string(21, 'a'), "", "", "USER_ID_LENGTH"},
        {"abc_ef", "", "", "USER_PASSWD_EMPTY"},
        {"abcdef", "12345", "", "USER_PASSWD_LENGTH"},
        {"abcdef", std::string(16, '1'), std::string(16, '1'), "USER_PASSWD_LENGTH"},
        {"abc_ef", "123456", "123457", "USER_PASSWD_REPEAT"},
        {"abcde_", "123456", "123456", "ZHINENG_SHUZIHEZIMU"},
        {"abcdef", "12345é", "12345é", "ZHINENG_SHUZIHEZIMU"},
        {"azAZ09", "123456", "123456", "none"},
        {std::string(20, 'a'), std::string(15, '1'), std::string(15, '1'), "none"},
    };
    for (const auto& one : kCases) {
        // Null means that nothing is wrong, and the table writes it as "none".
        const char* fault = FindAccountFault(one.account, one.password, one.confirmation);
        EXPECT_EQ(fault ? fault : "none", one.fault) << one.account << " " << one.password;
    }
}

class AccountDialogTest : public TitleTest {
protected:
    bool AnyFileHolds(const std::string& text) const {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Path())) {
            if (!entry.is_regular_file()) continue;
            std::ifstream file(entry.path(), std::ios::binary);
            // Searches the raw bytes, so it finds the text wherever it stands in the file, but
            // just in its plain form.
            if (std::string(std::istreambuf_iterator<char>(file), {}).find(text) != std::string::npos) return true;
        }
        return false;
    }
};

TEST_F(AccountDialogTest, ANewcomerRegistersEntersAndIsRememberedWithoutHisPasswordInAnyFile) {
    ASSERT_TRUE(OpenTitle());
    EXPECT_TRUE(Settings().Flag("LocalXml"));
    // The default of -1 tells a stored 0 from a missing entry.
    EXPECT_EQ(Settings().Integer("ServerRecord", -1), 0);
    EXPECT_EQ(engine::Secret("Password"), "");

    ASSERT_TRUE(TapText("UI_LOGIN_REGISTER"));
    // The two boxes of the login dialog come first, so index 2 is the name in the registration.
    // From there Enter leads to the next box, and after the third it submits.
    Tap(*ShownNodes<EditBox>()[2]);
    for (const char* text : {"newcomer", "hushhush7", "hushhush7"}) {
        host.Type(text);
        EXPECT_FALSE(Shows("hushhush7"));
        host.Strike(engine::Key::kEnter);
    }
    ASSERT_TRUE(Await([] { return !AsksForAccount(); }));
    ASSERT_TRUE(TapText("ENTER_GAME") && AwaitGame());
    EXPECT_EQ(Player().serverId, ServerAreas().list.front().serverId);

    ASSERT_TRUE(OpenTitle());
    EXPECT_FALSE(AnyFileHolds("hushhush7"));
    EXPECT_EQ(ShownNodes<EditBox>()[0]->GetText(), "newcomer");
    // Nothing is typed this time, so the password must have come from the protected store.
    ASSERT_TRUE(TapText("UI_LOGIN_LOGIN") && Await([] { return !AsksForAccount(); }));
    EXPECT_TRUE(TapText("ENTER_GAME") && Await(GetUser));
}

TEST_F(AccountDialogTest, ARefusalIsExplainedKeepsTheInputAndSavesNothing) {
    ASSERT_TRUE(OpenTitle());
    ASSERT_TRUE(TapText("UI_LOGIN_LOGIN") && Shows("USER_ID_EMPTY") && TapText("BUTTON_OK"));
    Fill({kName, "wrongword"});
    host.Strike(engine::Key::kEnter);
    ASSERT_TRUE(AwaitText("ELR_USER_PASSWORD_WRONG") && TapText("BUTTON_OK"));

    ASSERT_TRUE(TapText("UI_LOGIN_REGISTER"));
    Fill({kName, "wrongword", "wrongword"});
    ASSERT_TRUE(TapText("UI_LOGIN_CREATE") && AwaitText("ELR_USER_NAME_EXIST") && TapText("BUTTON_OK"));
    servers.AddFault({Step::kRegister, Fault::kRefuse, 8});
    ASSERT_TRUE(TapText("UI_LOGIN_CREATE") && AwaitText(FormatText(LanStringFind("MSG_LOGIN_REFUSED"), 8)) && TapBox());

    ASSERT_TRUE(TapText("BUTTON_CANCEL"));
    Pass(200);
    ASSERT_EQ(ShownNodes<EditBox>().size(), 2u);
    // The input of the login dialog has outlasted the registration opened over it.
    EXPECT_EQ(ShownNodes<EditBox>()[1]->GetText(), "wrongword");
    EXPECT_EQ(ReadLocalLoginData().account, "");
}

TEST_F(AccountDialogTest, WithoutALoginServerItSaysSoAndAsksTheListServerAgain) {
    ASSERT_TRUE(StartApp());
    for (const char* button : {"UI_LOGIN_LOGIN", "UI_LOGIN_REGISTER"}) {
        // Set anew in each round, because the list fetched after the refusal brings the port back.
        // That is also why the last tap below succeeds.
        ServerAreas().loginPort = 0;
        ASSERT_TRUE(TapText(button) && Shows("SERVER_NOT_OPEN") && TapText("BUTTON_OK"));
        EXPECT_FALSE(Shows("UI_LOGIN_CREATE"));
        ASSERT_TRUE(Await([] { return StartStage().HasNewAreas(); }));
    }
    EXPECT_TRUE(TapText("UI_LOGIN_REGISTER") && Shows("UI_LOGIN_CREATE"));
}

TEST_F(AccountDialogTest, APasswordLeftAmongTheSettingsMovesIntoTheProtectedStore) {
    Settings().SetFlag("LocalXml", true);
    Settings().SetText("Account", kName);
    Settings().SetText("Password", kSecret);
    Settings().Flush();
    // Finding the password first proves that the search works, without which the check after the
    // move would mean little. It needs the Flush() above.
    ASSERT_TRUE(AnyFileHolds(kSecret) && OpenTitle());
    EXPECT_FALSE(AnyFileHolds(kSecret));
    EXPECT_EQ(ShownNodes<EditBox>()[1]->GetText(), kSecret);
}

}  // namespace
