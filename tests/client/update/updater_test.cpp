/*
 * Plays the update screen against local servers, from the list of versions through download and
 * installation to the restart of the app. A test offers packages, may add faults to the servers,
 * and calls Update, which opens the screen and waits for what the player gets to see. Then it
 * looks at the update folder and the recorded version. After a restart the old updater no longer
 * runs, so another Update opens a new one, which shows whether the first has really finished its
 * work.
 */
#include "client/update/updater.h"

#include "client/ui/framework/widgets.h"
#include "client/update/update_job.h"
#include "client/update/update_lock.h"
#include "client/update/version_files.h"
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/host/app.h"
#include "engine/layout/layout.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "tests/client/online_test.h"
#include "tests/client/update/update_test.h"

namespace fs = std::filesystem;
using localserver::MakeZip;

namespace {

constexpr char kTimeout[] = "Nobody answers.";

class UpdaterTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        SetIni("client_user.ini", "tip", "msgtimeout", kTimeout);
        // Out of the update folder, which may be wiped.
        fs::rename(folder.Path("Resource"), folder.Path("app"));
        // Comes before OpenUpdateFolder, so that these old files don't end up ahead of the update
        // folder, whose files have to win.
        engine::PutSearchPathFirst(folder.Path("app"));
        OpenUpdateFolder();
        CheckAndCreateUpdatePath();
    }

    void Offer(const std::string& version, const std::vector<localserver::ZipEntry>& files) {
        ASSERT_TRUE(servers.OfferPackage(version, MakeZip(files)));
    }
    // Replaces the whole list, so it has to follow those calls of Offer whose entries it is to
    // override.
    void SetList(const std::string& text) const {
        fs::create_directories(serverFolder.Path("update"));
        serverFolder.Write("update/resversion", text);
    }
    void SpoilDownload(Fault::Kind kind, int value = 0) {
        // The package is asked for twice, first for its size and then for its contents, and each
        // request uses up one fault in the order of adding.
        servers.AddFault({Step::kPackage, Fault::kOutOfOrder});  // leaves the question for its size alone
        servers.AddFault({Step::kPackage, kind, value});
    }

    void Open() {
        ASSERT_TRUE(App() || StartApp());
        Frame();
        updater = engine::create<CGameUpdataRes>();
        // Starts anew with each updater, while downloads goes on counting over all calls of Open
        // in a test.
        upToDate = 0;
        updater->onUpToDate = [this] { ++upToDate; };
        updater->onDownload = [this] { ++downloads; };
        engine::RunningScene()->Add(updater, 5000);
    }
    // What the player comes to: "up to date", "restart", "question", or the text of a box.
    std::string Outcome() {
        std::string outcome;
        Await([&] {
            // A later line overrides an earlier one, so a box counts more than a restart or a
            // question. If nothing happens before Await gives up, the outcome stays empty.
            if (upToDate) outcome = "up to date";
            if (!updater->IsRunning()) outcome = "restart";
            if (Shows("UI_NEW_VERSION")) outcome = "question";
            if (const auto* box = updater->Child<CGameTipBox>(kAboveAllWindows)) outcome = box->GetText();
            return !outcome.empty();
        });
        return outcome;
    }
    std::string Update() {
        Open();
        return Outcome();
    }
    bool TapTip(const char* key) { return TapText(App()->Config().user["tip"][key].value); }
    bool AwaitDownload() {
        return Await([this] { return fs::exists(folder.Path("Resource/lw1.zip")); });
    }
    // The one file left is basever.qov, so neither a package nor a recorded version may be there.
    bool IsUntouched() const { return TreeOf(folder).size() == 1; }

    engine::Ref<CGameUpdataRes> updater;
    int upToDate = 0;
    int downloads = 0;
};

std::string Png(const TemporaryFolder& folder, int side, engine::Color color) {
    engine::SavePng(engine::Image(side, side, color), folder.Path("drawn.png"));
    return folder.Read("drawn.png");
}

TEST_F(UpdaterTest, WithNothingToInstallItStepsAside) {
    Open();
    EXPECT_TRUE(updater->IsUpdating());
    EXPECT_EQ(Outcome(), "up to date");
    EXPECT_FALSE(updater->IsUpdating());
    EXPECT_FALSE(updater->IsVisible());
    Pass(500);
    EXPECT_EQ(upToDate, 1);
    EXPECT_EQ(downloads, 0);
}

TEST_F(UpdaterTest, InstallsTheNewerEntriesInOrderAndRestartsOnce) {
    Offer("a", {{"skipped.txt"}});
    Offer("b", {{"note.txt", "b"}, {"b.txt"}});
    Offer("c", {{"note.txt", "c"}});
    const std::string last = "../../4" + std::string(40, '0');
    // With version 1 installed, a.zip is skipped, b.zip and c.zip follow in this order, and the
    // last line has no package but still sets the version. Both b and c bring note.txt, so its "c"
    // proves the order. Two versions look like paths, which must neither lead out of the folder
    // nor change what is recorded.
    SetList("1,packages/a.zip\n/../../2,packages/b.zip\n3,http://127.0.0.1:" + std::to_string(ports.update) +
            "/orvik/android/packages/c.zip\n" + last);
    SetLocalSubVersion("1");
    const std::vector<std::string> paths = engine::SearchPaths();

    EXPECT_EQ(Update(), "restart");
    FileTree files = TreeOf(folder);
    files.erase(kBaseVersionFile);
    EXPECT_EQ(files, (FileTree{{"b.txt", ""}, {"note.txt", "c"}, {"subver.qov", last}}));
    EXPECT_EQ(engine::SearchPaths(), paths);
    EXPECT_EQ(Update(), "up to date");
    // One for the first update, although it fetched two packages, and none for the second.
    EXPECT_EQ(downloads, 1);
}

TEST_F(UpdaterTest, TheRestartReadsTheNewFilesWhileTheOldAreStillHeld) {
    constexpr engine::Color kNew{10, 200, 30};
    const std::string armature = "res/texiao/levelup.ExportJson";
    const auto sheetOf = [](const std::string& frame) {
        return "<plist><dict><key>frames</key><dict><key>" + frame +
               "</key><dict><key>x</key><integer>0</integer><key>y</key><integer>0</integer><key>width</key>"
               "<integer>8</integer><key>height</key><integer>8</integer></dict></dict></dict></plist>";
    };
    // The sheet "held" is kept by a SheetHold across the restart, "loaded" just by the engine's
    // cache. Neither may go on showing its old black picture.
    for (const std::string name : {"held", "loaded"}) {
        WriteFile(name + ".plist", sheetOf(name + "_frame"));
        WriteFile(name + ".png", Png(folder, 8, engine::kBlack));
    }
    WriteFile("page.json", R"({"text": "old"})");
    ASSERT_TRUE(StartApp());
    const engine::SheetHold oldHold("held.plist");
    ASSERT_TRUE(oldHold && engine::LoadSheet("loaded.plist") && engine::LoadLayout("page.json"));
    ASSERT_TRUE(engine::LoadArmatureFile(armature));
    const auto hasKnight = [] {
        return engine::create<engine::Skeleton>("res/npc/knight.json", "res/npc/knight.atlas");
    };
    ASSERT_TRUE(hasKnight());

    // The tables are extended rather than replaced, as the app needs their other lines. The
    // armature and the skeleton become unreadable on purpose: if they still load afterwards, they
    // come from a cache.
    Offer("1", {{"held.png", Png(folder, 8, kNew)},
                {"loaded.png", Png(folder, 8, kNew)},
                {"page.json", R"({"text": "FRESH_TEXT"})"},
                {"message_ui.csv", *engine::ReadFile("message_ui.csv") + "FRESH_TEXT,Brand new\n"},
                {"fontinfo.csv", *engine::ReadFile("fontinfo.csv") + "9,Runes,res/runes,,,\n"},
                {armature, "gone"},
                {"res/npc/knight.json", "gone"}});
    ASSERT_EQ(Update(), "restart");

    EXPECT_TRUE(GetFontInfo(9));
    EXPECT_FALSE(engine::LoadArmatureFile(armature));
    EXPECT_FALSE(hasKnight());
    // Asks for the same name while oldHold still exists, and has to get the new picture.
    const engine::SheetHold newHold("held.plist");
    const auto scene = engine::create<engine::Scene>();
    scene->Add(LoadGameLayout("page.json"));
    scene->Put<engine::Sprite>(engine::At(300, 320), "held_frame");
    scene->Put<engine::Sprite>(engine::At(600, 320), "loaded_frame");
    engine::ShowScene(scene);
    Frame();
    EXPECT_TRUE(Shows("Brand new"));
    const engine::Image picture = host.Picture();
    ASSERT_FALSE(picture.IsEmpty());
    EXPECT_EQ(picture.At(300, 320), kNew);
    EXPECT_EQ(picture.At(600, 320), kNew);
}

TEST_F(UpdaterTest, AFailedDownloadIsToldLeavesNothingAndCanBeTriedAgain) {
    const struct {
        Fault::Kind kind;
        int value;
        const char* text;
    } cases[] = {
        {Fault::kRefuse, 404, kTimeout},
        {Fault::kRefuse, 500, kTimeout},
        {Fault::kRefuse, 302, kTimeout},
        {Fault::kCutFrame, 0, kTimeout},
        {Fault::kCutCommand, 40, "UI_UPDATE_DAMAGED"},
        {Fault::kSilence, 0, kTimeout},
    };
    Offer("1", {{"note.txt", "new"}});
    // Version 2 has no package, so it is recorded once the download of version 1 succeeds.
    SetList("1,packages/1.zip\n2");
    for (const auto& test : cases) {
        SCOPED_TRACE(std::to_string(test.kind) + " " + std::to_string(test.value));
        SpoilDownload(test.kind, test.value);
        // The first case opens the screen; the others press the button in the box that the case
        // before has left. The fault must be in place by then, since the press starts the next
        // attempt.
        updater ? void(TapTip("resolve")) : Open();
        ASSERT_EQ(Outcome(), LanStringFind(test.text));
        EXPECT_TRUE(IsUntouched());
        EXPECT_TRUE(updater->IsUpdating());
    }
    KeepPicture("update_failed");
    TapTip("resolve");
    EXPECT_EQ(Outcome(), "restart");
    EXPECT_EQ(GetLocalSubVersion(), "2");
}

TEST_F(UpdaterTest, APackageThatIsNotTheListedOneIsRefusedAndTheEarlierOnesStay) {
    Offer("1", {{"one.txt"}});
    Offer("2", {{"evil.lua"}});
    // The checksum can't match. Version 3 needs no package, yet it must not be recorded past the
    // refused one.
    SetList("1,packages/1.zip\n2,packages/2.zip," + std::string(64, 'a') + "\n3");
    Open();
    EXPECT_EQ(Outcome(), LanStringFind("UI_UPDATE_DAMAGED"));
    EXPECT_EQ(GetLocalSubVersion(), "1");
    EXPECT_EQ(TreeOf(folder).size(), 3u);

    SetList("1,packages/1.zip");  // withdrawn, but the client hasn't read the first one yet
    TapTip("resolve");
    // Nothing in the list is left to install, but the files of version 1 came after the start of
    // the app, so it has to restart to read them.
    EXPECT_EQ(Outcome(), "restart");
}

TEST_F(UpdaterTest, AVersionOfTwoPackagesIsCompleteOnlyWithBoth) {
    Offer("a", {{"a.txt"}});
    SetList("1,packages/a.zip\n1,packages/b.zip");
    // Version 1 must not be recorded after a.zip alone, or the second attempt would pass over
    // b.zip.
    EXPECT_EQ(Update(), kTimeout);
    Offer("b", {{"b.txt"}});
    TapTip("resolve");
    EXPECT_EQ(Outcome(), "restart");
    EXPECT_TRUE(engine::FileExists("b.txt"));
    EXPECT_EQ(Update(), "up to date");
}

TEST_F(UpdaterTest, ADiskThatFillsDuringTheDownloadIsTold) {
    // Stored without compression, so the package itself exceeds the 2000000 bytes that the disk
    // has room for.
    Offer("1", {{"large.bin", std::string(3000000, 'x'), false}});
    {
        const SmallDisk disk(2000000);
        const std::string outcome = Update();
        EXPECT_EQ(outcome, LanStringFind("UI_UPDATE_NO_ROOM"));
    }
    EXPECT_TRUE(IsUntouched());
    TapTip("resolve");
    EXPECT_EQ(Outcome(), "restart");
}

TEST_F(UpdaterTest, WhatAnotherGameHasInstalledMeanwhileIsReadAndNotInstalledAgain) {
    Offer("1", {{"note.txt"}});
    std::optional<CUpdateLock> other(std::in_place);
    ASSERT_TRUE(other->Take());
    Open();
    ASSERT_TRUE(Await([this] { return downloads == 1; }));
    Pass(100);
    // The updater waits for the lock before it puts anything into the folder.
    EXPECT_TRUE(IsUntouched());
    // Poses as the other game's finished installation, but without note.txt, whose absence below
    // proves that this game installed nothing.
    SetLocalSubVersion("1");
    other.reset();
    EXPECT_EQ(Outcome(), "restart");
    EXPECT_FALSE(engine::FileExists("note.txt"));
    EXPECT_EQ(Update(), "up to date");

    Offer("2", {{"note.txt"}});
    SetLocalSubVersion("2");  // before this game has looked
    EXPECT_EQ(Update(), "restart");
}

TEST_F(UpdaterTest, OnlyWebAddressesAreFetched) {
    // The package is sound and readable, so its address alone is the reason for the refusal.
    CUpdateJob job({{"1", "file://" + folder.Write("local.zip", MakeZip({{"note.txt"}})), ""}});
    ASSERT_TRUE(StartApp());
    ASSERT_TRUE(Await([&job] { return job.GetState().result.has_value(); }));
    EXPECT_EQ(job.GetState().result, EUpdateResult::kNoDownload);
    EXPECT_TRUE(IsUntouched());
}

TEST_F(UpdaterTest, WithoutAListNothingRestartsAndThePlayerLeaves) {
    for (const int status : {500, 302}) {
        servers.AddFault({Step::kResourceList, Fault::kRefuse, status});
        EXPECT_EQ(Update(), kTimeout) << status;
        updater->Remove();
    }
    // A page that a network puts in place of the answer arrives without an error, but must not
    // pass for a list of versions.
    SetList("<html>\nWelcome to our network\n</html>");
    EXPECT_EQ(Update(), kTimeout);
    Pass(500);
    EXPECT_TRUE(updater->IsRunning() && updater->IsUpdating());
    EXPECT_EQ(downloads, 0);
    // Without a list this button ends the game, whereas after a failed download it tries again.
    TapTip("resolve");
    Frame();
    EXPECT_TRUE(host.GetEngine().HasQuit());
}

TEST_F(UpdaterTest, ASilentAnswerAboutTheSizeHoldsUpNoFrameAndEnds) {
    Offer("1", {{"note.txt"}});
    servers.AddFault({Step::kPackage, Fault::kSilence});
    Open();
    ASSERT_TRUE(Await([this] { return !servers.HasFaults(); }));
    EXPECT_EQ(downloads, 0);
    // Takes the clock past the time allowed for the answer. The size then stays unknown, and the
    // download goes ahead without it.
    clock.Pass(31000);
    EXPECT_EQ(Outcome(), "restart");
}

TEST_F(UpdaterTest, AsksBeforeMoreThanFiveMebibytes) {
    const auto offerSize = [this](const char* version, size_t size) {
        // Subtracts what the zip needs around an empty file; as the contents are stored
        // uncompressed, the package gets exactly the wanted size.
        Offer(version, {{"x", std::string(size - MakeZip({{"x", "", false}}).size(), 'x'), false}});
    };
    // Together 5242880 bytes, which is 5 * 1024 * 1024 and passes without a question. With 1001
    // instead of 1000 for the second package it is one byte more, and the player is asked.
    offerSize("1", 5242880 - 1000);
    offerSize("2", 1000);
    EXPECT_EQ(Update(), "restart");

    // Makes both packages due again, since no line of the list has an empty version.
    SetLocalSubVersion("");
    offerSize("2", 1001);
    EXPECT_EQ(Update(), "question");
    EXPECT_EQ(downloads, 1);
    KeepPicture("update_question");
    TapTip("ok");
    ASSERT_TRUE(Await([] { return Shows("2/2") && Shows(" 1 kb / 1 kb"); }));
    KeepPicture("update_progress");
    EXPECT_EQ(Outcome(), "restart");

    SetLocalSubVersion("");
    EXPECT_EQ(Update(), "question");
    TapTip("cancel");
    Frame();
    EXPECT_TRUE(host.GetEngine().HasQuit());
}

TEST_F(UpdaterTest, ALogoutInTheMiddleOfADownloadEndsIt) {
    Offer("1", {{"note.txt"}});
    SpoilDownload(Fault::kSilence);
    Open();
    ASSERT_TRUE(AwaitDownload());
    // Gives up the test's own reference, so that it doesn't keep the updater alive beyond its
    // scene.
    updater = nullptr;
    PluginsMgr()->Logout();
    host.Frames(2);
    EXPECT_TRUE(IsUntouched());
    EXPECT_FALSE(App());
}

TEST_F(UpdaterTest, ALogoutAtTheEndOfADownloadIsNotOvertakenByItsRestart) {
    Offer("1", {{"note.txt"}});
    Open();
    updater->onDownload = [] { ExitApp(); };
    // The installation is still completed after the exit, and its end must not bring the app back.
    ASSERT_TRUE(Await([] { return GetLocalSubVersion() == "1"; }));
    int frames = 50;
    // Never true before 50 frames have passed, which gives a late restart the time to show itself.
    Await([&frames] { return --frames < 0; });
    EXPECT_FALSE(App());
}

TEST_F(UpdaterTest, TheProgramMayEndInTheMiddleOfADownload) {
    Offer("1", {{"note.txt"}});
    SpoilDownload(Fault::kSilence);
    Open();
    // Nothing more to expect: the fixture is taken down while the server keeps silent, and that
    // must neither crash nor hang.
    ASSERT_TRUE(AwaitDownload());
}

TEST_F(UpdaterTest, AListThatNeverSettlesDoesNotRestartWithoutEnd) {
    int version = 0;
    std::string outcome = "restart";
    // Each round lists a new version without a package, which is enough for a restart. The updater
    // has to stop this by itself; the 10 just keeps the test from running on if it doesn't.
    while (outcome == "restart" && version < 10) {
        SetList(std::to_string(++version));
        outcome = Update();
    }
    EXPECT_EQ(outcome, LanStringFind("UI_UPDATE_IN_VAIN"));
    TapTip("resolve");
    EXPECT_EQ(Outcome(), "restart");
    EXPECT_EQ(Update(), "up to date");
}

TEST_F(UpdaterTest, AnUpdateWithWhichTheClientDoesNotStartIsDroppedAndCanBeMended) {
    Offer("1", {{"game_config.lua", "this is no script"}});
    ASSERT_EQ(Update(), "restart");
    ASSERT_TRUE(App());
    EXPECT_TRUE(IsUntouched());
    // The list still has version 1, but it isn't installed a second time, as that would lead to
    // the same failed start.
    EXPECT_EQ(Update(), LanStringFind("UI_UPDATE_IN_VAIN"));

    // Reads the app's own script, since the broken one has been dropped.
    Offer("2", {{"game_config.lua", *engine::ReadFile("game_config.lua")}});
    TapTip("resolve");
    EXPECT_EQ(Outcome(), "restart");
    EXPECT_EQ(GetLocalSubVersion(), "2");
}

}  // namespace
