#include "qo_lib/pack.h"

#include <gtest/gtest.h>

#include <random>

#include "log_capture.h"
#include "temporary_folder.h"

using namespace qo_lib;

// A pack file with this body.
static std::string Pack(std::string body) {
    QoCharE(body.data(), body.size());
    return std::string("qof\0", 4) + body;
}

static std::string Entry(const std::string& name, const std::string& data) {
    const auto size = static_cast<char>(data.size());
    return static_cast<char>(name.size() + 1) + std::string(1, '\0') + name + '\0' + size + std::string(3, '\0') + data;
}

static std::string Get(QoFile& files, const std::string& name) {
    std::string content;
    return ReadWholeFile(files, name.c_str(), content) ? content : "nothing";
}

TEST(Pack, SubstitutionIsUndone) {
    std::string all;
    for (int i = 0; i < 256; ++i) all += static_cast<char>(i);
    std::string bytes = all;
    QoCharE(bytes.data(), bytes.size());
    EXPECT_NE(bytes, all);
    QoCharD(bytes.data(), bytes.size());
    EXPECT_EQ(bytes, all);
}

TEST(Pack, HoldsFilesByName) {
    const TemporaryFolder folder;
    const std::string a = folder.Write("a.txt", "one");
    const std::string b = folder.Write("b.bin", std::string("\0\xff\r\n", 4));
    const std::string path = folder.Path("clt.dat");
    LogCapture log;
    EXPECT_TRUE(CQoPackManager::MakePack(path.c_str(), {a, folder.Path("none"), std::string(600, 'x'), b}));
    EXPECT_NE(log.Text().find("Error:  make pack GetFile " + folder.Path("none") + " error\n"), std::string::npos);
    EXPECT_EQ(folder.Read("clt.dat"), Pack(Entry(a, "one") + Entry(b, std::string("\0\xff\r\n", 4))));
    EXPECT_FALSE(CQoPackManager::MakePack(folder.Path("none/clt.dat").c_str(), {a})) << "no such folder";

    CQoPackManager pack;
    EXPECT_EQ(Get(pack, a), "nothing");
    ASSERT_TRUE(pack.OpenPack(path.c_str()));
    EXPECT_EQ(Get(pack, a), "one");
    EXPECT_EQ(Get(pack, b).size(), 4u);
    EXPECT_EQ(Get(pack, "a.txt"), "nothing");

    // A plain file wins over the packed one.
    QoFile plain;
    CQoPackAndAnsiManager both(pack, plain);
    folder.Write("a.txt", "newer");
    std::filesystem::remove(b);
    EXPECT_EQ(Get(both, a), "newer");
    EXPECT_EQ(Get(both, b).size(), 4u);
    EXPECT_EQ(Get(both, "none"), "nothing");

    pack.Clear();
    EXPECT_EQ(Get(pack, a), "nothing");
}

TEST(Pack, RefusesDamageAndKeepsWhatLiesBefore) {
    const std::string first = Entry("a", "old") + Entry("a", "data") + Entry("empty", "");
    const std::string name("\2\0b\0", 4);
    const struct {
        std::string file, message;
        bool keepsFirst;
    } cases[] = {
        {Pack(""), "", false},
        {Pack(first + "x"), "", true},
        {"", "can not open pack", false},
        {"qof", "isnot a pack file", false},
        {std::string("qog\0", 4) + "abc", "isnot a pack file", false},
        {Pack(first + std::string(2, '\0')), "pack sub file name error 1", true},
        {Pack(first + "\xff\xff"), "pack sub file name error 1", true},
        {Pack(first + name.substr(0, 3)), "pack sub file name error 2", true},
        {Pack(first + name + "123"), "pack sub file 'b' size error 1", true},
        {Pack(first + name + std::string("\1\0\0\0", 4)), "pack sub file 'b' size error 2", true},
        {Pack(first + name + "\xff\xff\xff\xff" + "data"), "pack sub file 'b' size error 2", true},
    };
    const TemporaryFolder folder;
    for (const auto& [file, message, keepsFirst] : cases) {
        LogCapture log;
        CQoPackManager pack;
        EXPECT_EQ(pack.OpenPack(folder.Write("clt.dat", file).c_str()), message.empty()) << message;
        EXPECT_NE(log.Text().find(message), std::string::npos) << message;
        EXPECT_EQ(Get(pack, "a"), keepsFirst ? "data" : "nothing") << message;
        EXPECT_EQ(Get(pack, "empty"), "nothing");
        EXPECT_EQ(Get(pack, "b"), "nothing");
    }
}

TEST(Pack, SurvivesAnyBytes) {
    const TemporaryFolder folder;
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        std::string body = Entry("a", "data");
        for (int i = 0; i < 200; ++i) body += static_cast<char>(random() % 3 ? 0 : random());
        CQoPackManager pack;
        pack.OpenPack(folder.Write("clt.dat", Pack(body)).c_str());
        EXPECT_EQ(Get(pack, "a"), "data");
    }
}
