/*
 * Checks the services that the client offers its game: sound, reminders, position, panels, names,
 * sheets, dialogs and video. The fixture writes its files and installs a recording channel in its
 * constructor, because SetUp then starts the app, which must find both. Tests call a service and
 * read what reached the speaker, the channel or the recorded Java calls. Answers from Java need a
 * frame before the app has them, and Restart shows which settings are saved.
 */
#include "common/data/script_config.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "engine/pictures/sheets.h"
#include "engine/services/signals.h"
#include "tests/client/client_test.h"

namespace {

using Calls = platform::JavaRecorder::Calls;

// Decides about music as a test tells it to and notes reminders instead of showing them. A
// multimap keeps a reminder that is sent twice visible as two entries.
struct RecordingChannel : CPluginsMgr {
    EMusicState GetMusicState() const override { return music; }
    void LocalNotification(uint32_t id, const std::string&, const std::string&, uint32_t delaySeconds, NoticeTimeType,
                           bool) override {
        delays.emplace(id, delaySeconds);
    }

    EMusicState music = kMusicUndecided;
    std::multimap<uint32_t, uint32_t> delays;
};

class ClientServicesTest : public ClientTest {
protected:
    ClientServicesTest() {
        auto made = std::make_unique<RecordingChannel>();
        // Taken before the move, which gives the object away. The pointer doesn't own it and stays
        // in use after Restart, so the channel has to outlive ExitApp.
        channel = made.get();
        SetPluginsMgr(std::move(made));

        WriteFile("tune.wav", "sound");
        WriteFile("gong.wav", "sound");
        SetIni("client_game.ini", "EffectMusic", "beginfight", "gong.wav");
        WriteFile("banned_name.csv", "Banned\nwizard\nGM\n");
        // Times of type 1 are minutes of the day: at noon, 660 (11:00) is 23 hours or 82800
        // seconds away, and 780 (13:00) is 3600. Types 2 and 3 wait for stamina and skill points.
        // The last column is the switch's first state, so "skill" starts off.
        WriteFile("msgsend.csv",
                  "ID,tag,type,time,send\n1,meal,1,660,1\n2,meal,1,780,1\n3,stamina,2,0,1\n4,skill,3,0,0\n");
    }
    void SetUp() override {
        ASSERT_TRUE(StartApp());
        // Drops what the start itself asked of Java, so that tests see only their own calls.
        java.TakeCalls();
    }

    void Restart() {
        ExitApp();
        ASSERT_TRUE(StartApp());
    }
    std::multimap<uint32_t, uint32_t> Reminders() {
        App()->Notifications().SendLocalMessage();
        // Empties the notes as well, so each call returns only the reminders of its own round.
        return std::exchange(channel->delays, {});
    }

    RecordingChannel* channel = nullptr;
};

TEST_F(ClientServicesTest, SoundFollowsTheSwitchesWhichOutlastARestart) {
    App()->Sound().PlayEffectMusic(kSoundBeginFight);
    for (const int unknown : {0, 13}) App()->Sound().PlayEffectMusic(static_cast<EffectMusicType>(unknown));
    EXPECT_EQ(speaker.effects, std::vector<std::string>{"gong.wav"});

    App()->Sound().SetIsPlayBackMusic(false);
    App()->Sound().SetIsPlayEffectMusic(false);
    App()->SetIsReciveChat(false);
    Restart();
    EXPECT_FALSE(App()->IsReciveChat());
    App()->Sound().PlayEffectMusic(kSoundBeginFight);
    // Silent while music is off, yet the tune is remembered: switching music on below starts it
    // without another call.
    App()->Sound().PlayBackMusic("tune.wav", true);
    EXPECT_EQ(speaker.effects.size(), 1u);
    EXPECT_EQ(speaker.music, "");

    App()->Sound().SetIsPlayBackMusic(true);
    EXPECT_EQ(speaker.music, "tune.wav");
}

TEST_F(ClientServicesTest, AChannelMayFixTheSound) {
    channel->music = kMusicOff;
    // The channel's decision is set before this start, and the player's switches can't override it
    // afterwards.
    Restart();
    App()->Sound().SetIsPlayBackMusic(true);
    App()->Sound().SetIsPlayEffectMusic(true);
    EXPECT_FALSE(App()->Sound().IsPlayBackMusic() || App()->Sound().IsPlayEffectMusic());
}

TEST_F(ClientServicesTest, RemindersComeAtTheirHourOrWhenPointsAreBack) {
    using Delays = std::multimap<uint32_t, uint32_t>;
    EXPECT_EQ(Reminders(), (Delays{{1, 82800}, {2, 3600}}));  // it is noon, and there is no player

    // Setting a switch to the state it already has must do no harm. "meal" ends up off, so
    // reminders 1 and 2 vanish, and "skill" on.
    for (const bool on : {true, true, false}) App()->Notifications().SetMessageSend("meal", on);
    for (const bool on : {true, true}) App()->Notifications().SetMessageSend("skill", on);
    CGameUser* user = World()->CreateUser();
    SetUser(user);
    user->stamina.points = user->GetFullBp();
    user->skillPoints.points = user->GetMaxSP(true) - 2;
    // Full stamina needs no reminder, and two missing skill points take twice the time of one.
    // Below it is the other way round, with three stamina points missing.
    EXPECT_EQ(Reminders(), (Delays{{4, 2 * GetSPAddTime()}}));
    user->stamina.points -= 3;
    user->skillPoints.points += 2;
    EXPECT_EQ(Reminders(), (Delays{{3, 3 * _GetBpAddTime()}}));

    Restart();
    EXPECT_FALSE(App()->Notifications().GetMessageSend("meal"));
    EXPECT_TRUE(App()->Notifications().GetMessageSend("skill"));
    EXPECT_TRUE(App()->Notifications().GetMessageSend("unknown"));
}

TEST_F(ClientServicesTest, ThePositionIsAskedForOnceInTenMinutes) {
    clock.Pass(599'000);
    App()->Location().UpdataBaiduPos();
    EXPECT_EQ(java.TakeCalls(), Calls{});
    // 599 + 2 = 601 seconds, just past the ten minutes.
    clock.Pass(2'000);
    App()->Location().UpdataBaiduPos();
    EXPECT_EQ(java.TakeCalls(), Calls{{"requestBaiDuLocation"}});

    java.Locate(48.5, 9.25);
    Frame();
    EXPECT_EQ(App()->Location().GetLatitude(), 48.5);
    EXPECT_EQ(App()->Location().GetLongitude(), 9.25);
}

TEST_F(ClientServicesTest, PanelsAreListedOnceAndEndTheIdleTime) {
    COpenPanels& panels = App()->Panels();
    for (const uint16_t id : {5, 7}) panels.OpenPanel(id);
    clock.Pass(3000);
    // Opening a listed panel again neither moves it to the front, so 7 stays the current one, nor
    // ends the idle time. Closing one does end it.
    panels.OpenPanel(5);
    EXPECT_EQ(panels.GetOpenPanel(), 7);
    EXPECT_EQ(GetUntouchTime(), 3u);

    panels.ClosePanel(7);
    EXPECT_EQ(panels.GetOpenPanel(), 5);
    EXPECT_EQ(GetUntouchTime(), 0u);
    for (const uint16_t id : {5, 5}) panels.ClosePanel(id);
    EXPECT_EQ(panels.GetOpenPanel(), 0);
}

TEST_F(ClientServicesTest, NamesPassTheFilterInNoSpelling) {
    for (const char* name : {"a wizard", "WiZaRd", "the GM"}) EXPECT_FALSE(App()->CheckUserName(name, false)) << name;
    // The second argument skips the banned words but not the length: 29 characters pass, 30 are
    // refused either way.
    EXPECT_TRUE(App()->CheckUserName("WiZaRd", true));
    // The last byte begins a four-byte UTF-8 character that never comes, and the filter must cope
    // with the early end.
    EXPECT_TRUE(App()->CheckUserName("cut\xF0", false));
    EXPECT_TRUE(App()->CheckUserName(std::string(29, 'x'), false));
    EXPECT_FALSE(App()->CheckUserName(std::string(30, 'x'), true));
}

TEST_F(ClientServicesTest, ListedSheetsStayUntilAllAreRemoved) {
    App()->Preloads().LoadCommonPlist();
    EXPECT_TRUE(engine::FindFrame("picture_01.png"));  // whose sheet isn't held by any window
    App()->Preloads().RemoveAllRes();
    EXPECT_FALSE(engine::FindFrame("picture_01.png"));
}

TEST_F(ClientServicesTest, TheNewestDialogIsAnsweredFirstAndMayOpenAnother) {
    std::string answers;
    // The name is captured by value because the handler is called long after noteAs has returned.
    const auto noteAs = [&](char name) { return [&, name](int answer) { answers += name + std::to_string(answer); }; };
    ShowSysDialog("title", "message", "no", "yes", noteAs('a'));
    EXPECT_EQ(java.TakeCalls(), (Calls{{"ShowSysDialog", "title", "message", "no", "yes"}}));
    ShowSysDialog("", "", "", "", [&](int) { ShowSysDialog("", "", "", "", noteAs('b')); });

    // The first answer goes to the newest dialog, which opens b. The second, negative, gives b 1,
    // and the third, positive, gives a 2. The fourth finds no dialog left and is ignored.
    for (const bool positive : {true, false, true, true}) java.AnswerDialog(positive);
    Frame();
    EXPECT_EQ(answers, "b1a2");
}

TEST_F(ClientServicesTest, AVideoEndsWhenJavaSaysSoOrAtOnceWhenItIsMissing) {
    int ended = 0;
    const engine::Subscription subscription(kVideoFinished, [&] { ++ended; });
    App()->SetCurStage("gs_game");
    playVideo("missing.mp4");
    playVideo("tune.wav");
    // Only the missing file has ended so far; the other exists and waits for Java.
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(java.TakeCalls(), (Calls{{"playVideo", folder.Path("Resource/tune.wav")}}));

    java.EndVideo();
    Frame();
    EXPECT_EQ(ended, 2);
}

TEST_F(ClientServicesTest, TheAppsVersionIsTakenUnlessItIsEmpty) {
    const std::string before = CGsCfg::defaultversion;
    java.SetVersion("2.3");
    java.SetVersion("");
    Frame();
    // The version is static and would leak into later tests, so it is put back while being read.
    EXPECT_EQ(std::exchange(CGsCfg::defaultversion, before), "2.3");
}

}  // namespace
