#include "qo_lib/file.h"

#include <gtest/gtest.h>

#include "temporary_folder.h"

using namespace qo_lib;

TEST(File, WritesReadsAndDeletes) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("a");
    QoFile files;
    EXPECT_EQ(files.WriteToFile(path.c_str(), "wb", "ab\0", 3), 3u);
    EXPECT_EQ(files.WriteToFile(path.c_str(), "ab", "c", 1), 1u);
    std::string content;
    EXPECT_TRUE(ReadWholeFile(files, path.c_str(), content));
    EXPECT_EQ(content, std::string("ab\0c", 4));
    EXPECT_EQ(files.DeleteFile(path.c_str()), 0);
    EXPECT_NE(files.DeleteFile(path.c_str()), 0);

    EXPECT_EQ(files.WriteToFile(folder.Path("none/a").c_str(), "wb", "a", 1), 0u);
    EXPECT_EQ(files.WriteToFile("/dev/full", "wb", "a", 1), 0u) << "a full disk";
}

TEST(File, GivesNothingForWhatHoldsNothing) {
    const TemporaryFolder folder;
    QoFile files;
    for (const std::string& path : {folder.Path("none"), folder.Write("empty", ""), folder.Path()}) {
        size_t size = 7;
        EXPECT_EQ(files.GetFileData(path.c_str(), "rb", &size), nullptr) << path;
        EXPECT_EQ(size, 0u);
    }
    EXPECT_EQ(files.GetFileData(folder.Write("a", "a").c_str(), "rb", nullptr), nullptr);
}

TEST(File, MakesFoldersWithTheirParents) {
    const TemporaryFolder folder;
    QoFile files;
    for (const char* path : {"a/b/c", "a/b/c/", "a\\d", "a//e/"}) {
        EXPECT_EQ(files.MakeDirectory(folder.Path(path).c_str()), 0) << path;
    }
    for (const char* path : {"a/b/c", "a/d", "a/e"}) EXPECT_TRUE(std::filesystem::is_directory(folder.Path(path)));
    EXPECT_EQ(files.MakeDirectory(""), 0);
    EXPECT_EQ(files.MakeDirectory((folder.Write("file", "x") + "/a").c_str()), -1);
    std::string longPath = folder.Path();
    while (longPath.size() < 1024) longPath += "x/";
    EXPECT_EQ(files.MakeDirectory(longPath.substr(0, 1024).c_str()), -1);
    EXPECT_FALSE(std::filesystem::exists(folder.Path("x")));
}
