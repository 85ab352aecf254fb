/*
 * Takes the title screen through a package update offered by the local servers, then through a
 * login into the role stage.
 */
#include "engine/services/files.h"
#include "localserver/zip_writer.h"
#include "tests/client/stages/title_test.h"

namespace {

TEST_F(TitleTest, EnterInstallsAnUpdateFirstAndThenLeadsIntoTheGame) {
    ASSERT_TRUE(servers.OfferPackage("1.0.7", localserver::MakeZip({{"note.txt", "new"}})));
    ASSERT_TRUE(LogIn() && TapText("ENTER_GAME"));
    ASSERT_TRUE(AwaitText(App()->Config().user["tip"]["version"].value + "1.0.7"));
    EXPECT_EQ(engine::ReadFile("note.txt"), "new");

    // After the update the account is asked for again.
    ASSERT_TRUE(TapText("UI_LOGIN_LOGIN") && Await([] { return !AsksForAccount(); }));
    EXPECT_TRUE(TapText("ENTER_GAME") && AwaitRoleStage());
}

}  // namespace
