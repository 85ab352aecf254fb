/*
 * Tests the settings window in two situations. With a fixed language the language button is
 * missing, and two buttons reach the channel's services instead. In the ordinary hub the sound
 * switches must act on the speaker and outlast a new hub.
 */
#include "tests/client/ui/hub_test.h"

namespace {

// Where the language is fixed, its button leads to the channel's services for the account.
class FixedLanguageTest : public HubTest {
protected:
    struct Channel : CPluginsMgr {
        void RealNameRegister() override { asked += "name "; }
        void AntiAddictionQuery() override { asked += "time "; }
        // Static, so that the test can still read it after the channel has been handed over to
        // SetPluginsMgr.
        static inline std::string asked;
    };

    void SetUp() override {
        // The setting has to be written before the hub is set up.
        SetIni("client_game.ini", "font", "type", "0");
        HubTest::SetUp();
    }
};

TEST_F(FixedLanguageTest, TheSettingsOfferTheChannelsServices) {
    SetPluginsMgr(std::make_unique<Channel>());
    ASSERT_TRUE(OpenWindow(kFuncSettings));
    KeepPicture("settings-fixed-language");
    EXPECT_FALSE(Shows("UI_SYSSET_LANGUAGE"));
    ASSERT_TRUE(TapText("UI_CHENGMI") && TapText("UI_REAL_NAME"));
    EXPECT_EQ(Channel::asked, "time name ");
}

TEST_F(HubTest, TheSwitchesOfTheSettingsReachTheSpeaker) {
    // Flips both switches and then plays an effect, which reaches the speaker only if effects are
    // on.
    const auto tapBoth = [this] {
        ASSERT_TRUE(OpenWindow(kFuncSettings));
        for (const int tag : {13, 24}) Tap(*FindWindow(kFuncSettings)->Find(tag));
        App()->Sound().PlayEffectMusic(kSoundBuy);
    };
    EXPECT_EQ(speaker.music, "city.ogg");
    tapBoth();
    NewHub();
    EXPECT_EQ(speaker.music, "");
    EXPECT_EQ(speaker.effects, std::vector<std::string>{});

    tapBoth();
    EXPECT_EQ(speaker.music, "city.ogg");
    EXPECT_EQ(speaker.effects, std::vector<std::string>{"buy.ogg"});
}

}  // namespace
