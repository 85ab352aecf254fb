/*
 * Checks the two places the log writes to: standard output, caught by LogCapture, and a file under
 * the writable folder. Both are switched by a configuration given to Init, and a later Init
 * replaces the earlier choice. The file test puts its own file manager in force so that the log
 * lands in a temporary folder.
 */
#include "qo_lib/log.h"

#include <gtest/gtest.h>

#include <regex>

#include "log_capture.h"
#include "qo_lib/base.h"
#include "qo_lib/file.h"
#include "temporary_folder.h"

using namespace qo_lib;

TEST(Log, WritesEachLevelWithItsTime) {
    LogCapture log;
    qoLog().Info("%d%%", 5);
    qoLog().Error("e");
    qoLog().Warning("w");
    qoLog().Notice("%s", std::string(6000, 'x').c_str());
    const std::string lines = log.Text();
    qoLog().Info("after the end of printing");

    const std::string time = "\\d{4}-\\d\\d-\\d\\d \\d\\d:\\d\\d:\\d\\d ";
    const std::regex start(time + "Info: 5%\n" + time + "Error: e\n" + time + "Warning: w\n" + time + "Notice: ");
    std::smatch match;
    // The match has to begin at the first character, so nothing may be printed ahead of the first
    // line.
    ASSERT_TRUE(std::regex_search(lines, match, start, std::regex_constants::match_continuous)) << lines;
    // Of the 6000 letters 4999 remain, and the line end still follows.
    EXPECT_EQ(match.suffix(), std::string(4999, 'x') + "\n");
}

// The device's own folders; the manager in force, a pack perhaps, knows none.
class WritableFiles : public QoFile {
public:
    // In force from construction to destruction. The destructor sets none instead of the previous
    // one, so two of these must not overlap.
    explicit WritableFiles(std::string path) : m_path(std::move(path)) { StaticSetDefaultMgr(this); }
    ~WritableFiles() override { StaticSetDefaultMgr(nullptr); }
    std::string GetWritablePath() override { return m_path; }

private:
    std::string m_path;
};

TEST(Log, KeepsAFileUnderTheWritableFolder) {
    const TemporaryFolder folder;
    const WritableFiles files(folder.Path());
    QoIni config;
    config.SetEntry("base", "name", "client");
    config.SetEntry("log", "file", true);
    std::filesystem::create_directories(folder.Path("log"));
    const auto isThere = [&](const std::string& name) { return std::filesystem::exists(folder.Path("log/" + name)); };
    // Eleven old files. The days 12 to 20 are nine, and ten with the new file; day 11 is the
    // youngest that must go.
    for (const char* day : {"10", "11", "12", "13", "14", "15", "16", "17", "18", "19", "20"}) {
        folder.Write("log/client_2014_03_" + std::string(day) + "_07_08_09.log", "");
    }
    // Older than all the others, yet it stays because it belongs to another name.
    folder.Write("log/other_2014_03_05_07_08_09.log", "");
    QoBase::Instance().Init(config);
    qoLog().Info("one");
    qoLog().Info("two");
    // An empty configuration ends the file, so "three" must not appear in it.
    qoLog().Init(QoIni());
    qoLog().Info("three");

    EXPECT_FALSE(isThere("client_2014_03_11_07_08_09.log"));
    EXPECT_TRUE(isThere("client_2014_03_12_07_08_09.log"));
    EXPECT_TRUE(isThere("other_2014_03_05_07_08_09.log"));
    std::string name;
    for (const auto& file : std::filesystem::directory_iterator(folder.Path("log"))) {
        // The old files were written empty, so the one with content is the new one.
        if (file.file_size() > 0) name = file.path().filename();
    }
    EXPECT_TRUE(std::regex_match(name, std::regex("client_\\d{4}(_\\d\\d){5}\\.log"))) << name;
    const std::string lines = folder.Read("log/" + name);
    EXPECT_TRUE(std::regex_match(lines, std::regex(".* Info: one\n.* Info: two\n"))) << lines;
}
