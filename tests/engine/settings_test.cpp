/*
 * Checks that settings and secrets last on disk and survive damage, using a headless engine over a
 * temporary folder. A test changes values through the running engine, then either replaces the
 * engine, so that later reads must come from the files, or opens a file a second time beside it to
 * see what has been written so far. The secrets tests build on the same fixture and start with one
 * password already stored, so they can spoil its file or its key and ask again.
 */
#include "engine/services/settings.h"

#include <climits>
#include <thread>

#include "engine/services/saving.h"
#include "engine/services/secrets.h"
#include "tests/engine/engine_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class SettingsTest : public testing::Test {
protected:
    SettingsTest() { Restart(); }

    // emplace() destroys the old engine before it builds the new one, so whatever the old one
    // writes at its end is there for the new one to read.
    void Restart() { host.emplace(folder.Path(), folder.Path("writable"), Size{96, 64}); }
    SettingsFile OnDisk(const std::string& name) const {
        SettingsFile file;
        file.Open(folder.Path("writable/" + name));
        return file;
    }

    // Declared before the engine and so destroyed after it: the engine still has its folder while
    // it shuts down.
    TemporaryFolder folder;
    std::optional<Headless> host;
};

TEST_F(SettingsTest, ValuesOutlastTheEngine) {
    // The length is given because the string holds a zero byte: 6 bytes of Chinese, a space, a
    // quote, a backslash, a line break, the zero and 0xFF make 12.
    const std::string odd("勇者 \"\\\n\0\xff", 12);
    Settings().SetFlag("IsPlayMusic", false);
    Settings().SetInteger("ServerRecord", INT_MIN);
    Settings().SetText(odd, odd);
    Settings().SetText("Account", "");
    Settings().SetText("Password", "clear");
    Restart();
    // Removed after a restart, when the password has already been written once, so the second save
    // has to take it out of the file.
    Settings().Remove("Password");
    Restart();
    EXPECT_FALSE(Settings().Flag("IsPlayMusic", true));
    EXPECT_EQ(Settings().Integer("ServerRecord"), INT_MIN);
    EXPECT_EQ(Settings().Text(odd), odd);
    EXPECT_EQ(Settings().Text("Account", "fallback"), "");
    EXPECT_EQ(folder.Read("writable/settings.json").find("clear"), std::string::npos);
}

TEST_F(SettingsTest, AMissingValueOrOneOfAnotherKindGivesTheFallback) {
    Settings().SetText("text", "12 heroes");
    // Beyond INT_MAX (2147483647), so it must not be squeezed into an int, just as "12 heroes"
    // must not pass for 12.
    Settings().SetText("huge", "99999999999");
    for (const char* key : {"missing", "text", "huge"}) {
        EXPECT_TRUE(Settings().Flag(key, true)) << key;
        EXPECT_EQ(Settings().Integer(key, 7), 7) << key;
    }
}

TEST_F(SettingsTest, PausingSaves) {
    Settings().SetInteger("FONTID", 2);
    host->GetEngine().Pause();
    EXPECT_EQ(OnDisk("settings.json").Integer("FONTID"), 2);
}

TEST_F(SettingsTest, ADamagedFileIsSetAside) {
    int number = 0;
    // In turn: cut off, empty, no object at the top, and well formed but with an object as a
    // value. That last one costs the whole file, its readable "Account" too.
    for (const char* damaged : {R"({"Account": "an)", "", "[]", R"({"Account": "ann", "FONTID": {}})"}) {
        // The engine must be gone before the file is damaged, or its own last save could replace
        // the damaged text.
        host.reset();
        folder.Write("writable/settings.json", damaged);
        Restart();
        EXPECT_FALSE(Settings().Has("Account"));
        Settings().SetText("Account", "bo");
        EXPECT_TRUE(Settings().Flush());
        // Files set aside earlier stay, so the number rises from 1 to 4 over the rounds.
        const std::string aside = "writable/settings.json.damaged" + std::to_string(++number);
        EXPECT_TRUE(fs::exists(folder.Path(aside)));
        EXPECT_EQ(folder.Read(aside), damaged);
    }
}

TEST_F(SettingsTest, AFailedFlushIsReportedAndLosesNothing) {
    Settings().SetInteger("FONTID", 1);
    ASSERT_TRUE(Settings().Flush());
    fs::create_directory(folder.Path("writable/settings.json.new"));  // blocks the path, even for root
    Settings().SetInteger("FONTID", 2);
    LogCapture log;
    EXPECT_FALSE(Settings().Flush());
    EXPECT_NE(log.Text().find("settings.json cannot be saved"), std::string::npos);
    // The failed save has left the old file whole. The 2 stays pending in memory, so the Flush()
    // below writes it without another SetInteger().
    EXPECT_EQ(OnDisk("settings.json").Integer("FONTID"), 1);

    fs::remove(folder.Path("writable/settings.json.new"));
    EXPECT_TRUE(Settings().Flush());
    EXPECT_EQ(OnDisk("settings.json").Integer("FONTID"), 2);
}

TEST_F(SettingsTest, TwoGamesMaySaveTheSameFileAtOnce) {
    const std::string path = folder.Path("writable/both");
    const auto save = [&path](char letter) {
        // The lengths differ, 50097 for 'a' and 50098 for 'b', so a mixture or a leftover tail
        // shows up below.
        for (int time = 0; time < 100; ++time) EXPECT_TRUE(SaveFile(path, std::string(50000 + letter, letter)));
    };
    std::thread other(save, 'b');
    save('a');
    other.join();
    const std::string saved = folder.Read("writable/both");
    EXPECT_EQ(saved, std::string(50000 + saved[0], saved[0]));
    EXPECT_FALSE(fs::exists(path + ".new"));
}

class SecretsTest : public SettingsTest {
protected:
    SecretsTest() { EXPECT_TRUE(SetSecret("Password", kPassword)); }

    static constexpr const char* kPassword = "open 芝麻";
    const std::string keyFile = folder.Path("writable/private/secrets.key");
};

TEST_F(SecretsTest, TheyOutlastTheEngineAndStandNowhereInClear) {
    const std::string first = OnDisk("secrets.json").Text("Password");
    // The same password again, yet the stored text has to change.
    EXPECT_TRUE(SetSecret("Password", kPassword));
    EXPECT_NE(OnDisk("secrets.json").Text("Password"), first) << "a nonce is used once";
    EXPECT_TRUE(SetSecret("empty", ""));
    Restart();
    EXPECT_EQ(Secret("Password"), kPassword);
    EXPECT_EQ(Secret("empty"), "");
    EXPECT_FALSE(Settings().Has("Password"));
    for (const char* clear : {"open", "6F70656E"}) {
        EXPECT_EQ(folder.Read("writable/secrets.json").find(clear), std::string::npos);
    }
    EXPECT_EQ(fs::status(keyFile).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    EXPECT_TRUE(RemoveSecret("Password"));
    Restart();
    EXPECT_EQ(Secret("Password"), std::nullopt);
}

TEST_F(SecretsTest, WhatWasTamperedWithIsAbsent) {
    SettingsFile file = OnDisk("secrets.json");
    const std::string sealed = file.Text("Password");
    std::vector<std::string> forgeries = {"", "no hex", sealed.substr(0, 56), sealed.substr(1), sealed + "00"};
    for (const size_t digit : {size_t{0}, size_t{30}, sealed.size() - 1}) {
        forgeries.push_back(sealed);
        // Swaps one digit for a different one: '0' becomes '1', any other becomes '0'.
        forgeries.back()[digit] = sealed[digit] == '0' ? '1' : '0';
    }
    // A genuine secret under another name: it must not open there, so the name has to be part of
    // what is protected.
    file.SetText("Other", sealed);
    for (const std::string& forgery : forgeries) {
        file.SetText("Password", forgery);
        ASSERT_TRUE(file.Flush());
        Restart();
        EXPECT_EQ(Secret("Password"), std::nullopt) << forgery;
    }
    EXPECT_EQ(Secret("Other"), std::nullopt);
}

TEST_F(SecretsTest, WithoutItsKeyASecretIsAbsentAndANewOneCanBeKept) {
    // A key file that exists but is too short. There is no restart here, so the running engine has
    // to notice it by itself.
    fs::resize_file(keyFile, 5);
    EXPECT_EQ(Secret("Password"), std::nullopt);
    EXPECT_TRUE(SetSecret("Password", "second"));
    EXPECT_EQ(Secret("Password"), "second");
    fs::remove(keyFile);
    EXPECT_EQ(Secret("Password"), std::nullopt);
}

TEST_F(SecretsTest, ASecretThatCannotBeProtectedIsRefusedAndNotLogged) {
    fs::remove_all(folder.Path("writable/private"));
    // A plain file where the key's folder should be, so no key can be stored.
    folder.Write("writable/private", "no folder");
    LogCapture log;
    EXPECT_FALSE(SetSecret("Password", kPassword));
    const std::string logged = log.Text();
    EXPECT_NE(logged.find("is not kept"), std::string::npos);
    EXPECT_EQ(logged.find(kPassword), std::string::npos);
}

}  // namespace
