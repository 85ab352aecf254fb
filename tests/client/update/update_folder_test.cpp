/*
 * Installs update packages into a temporary folder, spoils or interrupts that work, and compares
 * the whole tree of the folder before and after. The fixture starts with version 1 and two files;
 * Install puts a zip beside them and hands it to InstallPackage. A refused, stopped or failed
 * installation has to leave the tree as it was, with the package gone too. At the next start, what
 * lies in the folder of BeginStaging is discarded, while the contents of .unpacked count as
 * complete and are moved into place.
 */
#include "client/update/package.h"
#include "client/update/staging.h"
#include "client/update/update_lock.h"
#include "client/update/version_files.h"
#include "client/update/version_list.h"
#include "common/data/script_config.h"
#include "tests/client/client_test.h"
#include "tests/client/update/update_test.h"

namespace fs = std::filesystem;
using localserver::MakeZip;
using namespace std::string_literals;

namespace {

// Version 1 is installed.
class UpdateFolderTest : public ClientTest {
protected:
    UpdateFolderTest() {
        CheckAndCreateUpdatePath();
        SetLocalSubVersion("1");
        WriteFile("res/a.txt", "old a");
        WriteFile("res/b.txt", "old b");
    }

    EUpdateResult Install(const std::string& zip) {
        return InstallPackage(folder.Write("Resource/lw2.zip", zip), "2", stop);
    }
    // Starts at the root of the temporary folder, one level above Resource/, so that a file which
    // got out by "../" is noticed.
    FileTree Everything() const { return TreeOf(folder, ""); }

    std::atomic<bool> stop{false};
};

std::string Replaced(std::string bytes, const std::string& old, const std::string& fresh) {
    // The search goes on behind the inserted text, so a replacement that contains the old text
    // isn't replaced again. The old text must not be empty: that is found everywhere, and the loop
    // would never end.
    for (size_t at = 0; (at = bytes.find(old, at)) != bytes.npos; at += fresh.size())
        bytes.replace(at, old.size(), fresh);
    return bytes;
}

TEST_F(UpdateFolderTest, APackageIsLaidOverWhatIsThere) {
    const std::string large(700000, 'x');
    // 255 + 1 + 255 = 511 bytes. The long path in the next test has 200 + 1 + 200 + 1 + 110 = 512
    // and is refused, so the limit lies between the two.
    const std::string longest = std::string(255, 'd') + '/' + std::string(255, 'f');
    ASSERT_EQ(Install(MakeZip({{"./"},
                               {"res/a.txt", "new a"},
                               {"./res/deep/er/c..txt", large},
                               {"empty/"},
                               {"res/subver.qov", "", false},
                               {longest, "far"}})),
              EUpdateResult::kDone);
    EXPECT_EQ(TreeOf(folder), (FileTree{{"basever.qov", CGsCfg::defaultversion},
                                        {"subver.qov", "2"},
                                        {"empty/", ""},
                                        {"res/", ""},
                                        {"res/a.txt", "new a"},
                                        {"res/b.txt", "old b"},
                                        {"res/subver.qov", ""},
                                        {"res/deep/", ""},
                                        {"res/deep/er/", ""},
                                        {"res/deep/er/c..txt", large},
                                        {longest.substr(0, 256), ""},
                                        {longest, "far"}}));
}

TEST_F(UpdateFolderTest, APackageWithAForbiddenEntryChangesNothingAnywhere) {
    // Besides paths that lead out, these are names that the update needs for itself: the version
    // files, also in capitals or behind "./", the package, and .unpacked, whose files would be
    // moved into place at a later start. way_out carries the path of the temporary folder, so
    // way_out/escaped would land outside Resource/ if that were followed.
    const localserver::ZipEntry forbidden[] = {
        {"../escaped"},
        {"../../escaped"},
        {"res/../../../escaped/"},
        {folder.Path("escaped")},
        {"..\\escaped"},
        {"harmless\0/../../escaped"s},
        {""},
        {"."},
        {std::string(200, 'd') + '/' + std::string(200, 'd') + '/' + std::string(110, 'f')},
        {"way_out", folder.Path(), true, true},
        {"basever.qov", "0.1"},
        {"./subver.qov", "99"},
        {"SUBVER.QOV", "99"},
        {"basever.qov.new/in_the_way"},
        {".unpacked/res/b.txt", "smuggled"},
        {"lw2.zip"},
    };
    const FileTree before = Everything();
    for (const localserver::ZipEntry& entry : forbidden) {
        SCOPED_TRACE(entry.name);
        // The forbidden entry stands behind a good one, so res/a.txt would already be new if
        // entries were put in place one by one.
        EXPECT_EQ(Install(MakeZip({{"res/a.txt", "new a"}, entry, {"way_out/escaped"}})), EUpdateResult::kDamaged);
        EXPECT_EQ(Everything(), before);
    }
}

TEST_F(UpdateFolderTest, LinksInTheFolderAreReplacedAndNotFollowed) {
    const TemporaryFolder outside;
    outside.Write("victim", "untouched");
    fs::create_directory_symlink(outside.Path(), folder.Path("Resource/linked"));
    fs::create_directory_symlink(outside.Path(), folder.Path("Resource/.unpacking"));
    fs::remove(folder.Path("Resource/subver.qov"));
    for (const char* name : {"res/c.txt", "subver.qov"}) {
        fs::create_symlink(outside.Path("victim"), folder.Path("Resource/") + name);
    }

    EXPECT_EQ(Install(MakeZip({{"linked/victim", "new"}, {"res/c.txt", "new"}})), EUpdateResult::kDone);
    EXPECT_EQ(engine::ReadFile("linked/victim"), "new");
    EXPECT_EQ(engine::ReadFile("res/c.txt"), "new");

    fs::create_directory_symlink(outside.Path(), folder.Path("Resource/again"));
    EXPECT_TRUE(WipeUpdateFolder());
    EXPECT_EQ(TreeOf(outside, ""), (FileTree{{"victim", "untouched"}}));
}

TEST_F(UpdateFolderTest, ADamagedPackageChangesNothing) {
    const std::string sound = MakeZip({{"res/a.txt", "new a"}, {"res/b.txt", "stored text", false}});
    // The size 0x1234 = 4660 stands in the zip as 34 12 00 00, low byte first. A case below turns
    // it into 4661, one byte more than the data unpack to.
    const std::string deflated = MakeZip({{"res/a.txt", std::string(0x1234, 'a')}});
    // The zip inside the other one is stored whole, with an end record of its own. A reader that
    // looks for the last such record finds the inner one and must not take it for that of the
    // package.
    std::vector<std::pair<std::string, std::string>> cases = {
        {"an error page", "<html><body>502 Bad Gateway</body></html>"},
        {"a wrong checksum", Replaced(sound, "stored text", "stored test")},
        {"less than it announces", Replaced(deflated, "\x34\x12\0\0"s, "\x35\x12\0\0"s)},
        {"cut behind a zip file in it", MakeZip({{"inner.zip", sound, false}}).substr(0, sound.size() + 50)},
        {"no directory", Replaced(sound, "PK\1\2", "PK\1\1")},
    };
    for (size_t length = 0; length < sound.size(); ++length) cases.push_back({"cut", sound.substr(0, length)});

    const FileTree before = Everything();
    for (const auto& [what, zip] : cases) {
        SCOPED_TRACE(what + ", " + std::to_string(zip.size()) + " bytes");
        ASSERT_EQ(Install(zip), EUpdateResult::kDamaged);
        ASSERT_EQ(Everything(), before);
    }
}

TEST_F(UpdateFolderTest, AFullDiskIsNoticedAndChangesNothing) {
    const FileTree before = Everything();
    // The smaller file fails only when it is closed.
    for (const size_t size : {1001, 900000}) {
        const std::string zip = MakeZip({{"res/a.txt", "new a"}, {"res/b.txt", std::string(size, 'b')}});
        const fs::path package = folder.Write("Resource/lw2.zip", zip);
        // The temporary SmallDisk lives until the end of this full expression, so the limit covers
        // InstallPackage, but neither the writing of the package before it nor the comparison
        // after it.
        const EUpdateResult result = (SmallDisk(1000), InstallPackage(package, "2", stop));
        EXPECT_EQ(result, EUpdateResult::kNoRoom);
        EXPECT_EQ(Everything(), before);
    }
    const bool recorded = (SmallDisk(3), SetLocalSubVersion("2.0.0"));
    EXPECT_FALSE(recorded);
    EXPECT_EQ(Everything(), before);
}

TEST_F(UpdateFolderTest, AnInstallationThatIsStoppedChangesNothing) {
    const FileTree before = Everything();
    stop = true;
    EXPECT_EQ(Install(MakeZip({{"res/a.txt", "new a"}})), EUpdateResult::kStopped);
    EXPECT_EQ(Everything(), before);
}

TEST_F(UpdateFolderTest, TheNextStartTakesBackWhatWasHalfUnpacked) {
    const FileTree before = Everything();
    WriteFile("lw2.zip", "PK");
    WriteFile(BeginStaging().filename() / "res/a.txt", "ne");
    EXPECT_EQ(engine::ReadFile("res/a.txt"), "old a");
    OpenUpdateFolder();
    EXPECT_EQ(Everything(), before);
}

TEST_F(UpdateFolderTest, ASecondGameLeavesAloneWhatTheFirstIsInstalling) {
    CUpdateLock first;
    ASSERT_TRUE(first.Take());
    WriteFile("lw2.zip", "PK");
    WriteFile(BeginStaging().filename() / "res/a.txt", "ne");
    const FileTree before = Everything();
    OpenUpdateFolder();
    // Another app version would have the folder wiped, but not while the first game holds the
    // lock.
    EXPECT_FALSE((CGsCfg::defaultversion += "7", MatchUpdateFolderToApp()));
    CGsCfg::defaultversion.pop_back();
    EXPECT_EQ(Everything(), before);
}

TEST_F(UpdateFolderTest, TheNextStartFinishesWhatWasHalfMoved) {
    // This file has been moved already; the other two, the version among them, still wait in
    // .unpacked.
    WriteFile("res/a.txt", "new a");
    WriteFile(".unpacked/res/b.txt", "new b");
    WriteFile(".unpacked/subver.qov", "2");
    OpenUpdateFolder();
    EXPECT_EQ(TreeOf(folder), (FileTree{{"basever.qov", CGsCfg::defaultversion},
                                        {"subver.qov", "2"},
                                        {"res/", ""},
                                        {"res/a.txt", "new a"},
                                        {"res/b.txt", "new b"}}));
}

TEST_F(UpdateFolderTest, OnlyTheFolderOfThisAppVersionIsKept) {
    const std::string usual = std::exchange(CGsCfg::defaultversion, std::string(40, '7'));
    const std::string& app = CGsCfg::defaultversion;
    // The version must match as a whole: 31 of its 40 characters aren't enough, nor are 41 that
    // begin with it. The kept case has to come first, because it needs the "1" from the fixture,
    // which the first wipe removes.
    const std::pair<std::optional<std::string>, bool> cases[] = {
        {app, true}, {app.substr(0, 31), false}, {app + "7", false}, {"", false}, {std::nullopt, false}};
    for (const auto& [base, kept] : cases) {
        WriteFile("res/a.txt", "old a");
        base ? WriteFile(kBaseVersionFile, *base) : RestoreFile(kBaseVersionFile);
        EXPECT_EQ(MatchUpdateFolderToApp(), !kept);
        EXPECT_EQ(engine::FileExists("res/a.txt"), kept);
        EXPECT_EQ(GetLocalSubVersion(), kept ? "1" : "");
        // A wipe also leaves the folder matching the app, or each start would wipe it again.
        EXPECT_FALSE(MatchUpdateFolderToApp());
    }
    // Other tests in this process read the same variable.
    CGsCfg::defaultversion = usual;
}

TEST_F(UpdateFolderTest, TheVersionTextNamesTheResourcesOrElseTheApp) {
    struct PlainChannel : CPluginsMgr {
        std::string GetChannelId() const override { return "500001"; }
    };
    const std::string version(40, '2');
    ASSERT_TRUE(SetLocalSubVersion(version));
    EXPECT_EQ(GetVersionText("v"), "v" + version);
    SetPluginsMgr(std::make_unique<PlainChannel>());
    EXPECT_EQ(GetVersionText("v"), "v" + CGsCfg::defaultversion);
    UseSdk(false);
    RestoreFile(kSubVersionFile);
    EXPECT_EQ(GetVersionText("v"), "v" + CGsCfg::defaultversion);
}

TEST_F(UpdateFolderTest, NoVersionLeadsItsPackageOutOfTheFolder) {
    EXPECT_EQ(PackagePath("1.2-b_3"), folder.Path("Resource/lw1.2-b_3.zip"));
    // Slashes, the backslash, the space and both bytes of é become "_". The dots may stay, since
    // they lead nowhere without a separator.
    EXPECT_EQ(PackagePath("/../..\\é x"), folder.Path("Resource/lw_.._..____x.zip"));
}

TEST(VersionListTest, GivesWhatIsStillToBeInstalled) {
    const struct {
        const char* list;
        const char* installed;
        const char* entries;
    } cases[] = {
        {"", "", ""},
        {"\r\n,,\n", "1", ""},
        {"1,a\r\n\r\n,2,,https://b,f00d\r3\n", "", "1 root/a |2 https://b f00d|3  |"},
        {"1,file:///etc/passwd", "", "1 root/file:///etc/passwd |"},
        {"1\n2\n3", "1", "2  |3  |"},
        {"1\n2\n3", "3", ""},
        {"1\n2", "1.0", "1  |2  |"},
        {"1\n2\n1", "1", ""},
    };
    for (const auto& test : cases) {
        std::string entries;
        for (const SVersionUrl& entry : EntriesToInstall(ReadVersionList(test.list, "root/").value(), test.installed)) {
            entries += entry.version + ' ' + entry.url + ' ' + entry.sha256 + '|';
        }
        EXPECT_EQ(entries, test.entries) << test.list;
    }
}

}  // namespace
