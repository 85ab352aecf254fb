#include "qo_lib/digest.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>

using namespace qo_lib;

namespace {

std::string SHA1(CSHA1& hash) {
    std::string text;
    hash.Final();
    hash.ReportHash(&text, CSHA1::REPORT_HEX);
    return text;
}

// Bytes that differ, so that a misplaced block shows.
std::string Message(size_t length) {
    std::string text(length, '\0');
    for (size_t i = 0; i < length; ++i) text[i] = static_cast<char>(i * 7);
    return text;
}

}  // namespace

TEST(Digest, MD5OfTheStandardsExamples) {
    const struct {
        const char* message;
        const char* digest;
    } kCases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"a", "0cc175b9c0f1b6a831c399e269772661"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
        {"abcdefghijklmnopqrstuvwxyz", "c3fcd3d76192e4007dfb496cca67e13b"},
        {"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789", "d174ab98d277d9f5a5611c2c9f419d9f"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
    };
    MD5Hash reused;
    for (const auto& each : kCases) {
        EXPECT_EQ(MD5Hash(std::string(each.message)).GetMD5_32(), each.digest) << each.message;
        EXPECT_EQ(reused.GetMD5_32(std::string(each.message)), each.digest) << each.message;
    }
}

TEST(Digest, SHA1OfTheStandardsExamples) {
    CSHA1 hash;
    hash.Update("abc", 3);
    EXPECT_EQ(SHA1(hash), "A9 99 3E 36 47 06 81 6A BA 3E 25 71 78 50 C2 6C 9C D0 D8 9D");
    hash.Update("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq", 56);
    EXPECT_EQ(SHA1(hash), "84 98 3E 44 1C 3B D2 6E BA AE 4A A1 F9 51 29 E5 E5 46 70 F1");
    const std::string thousand(1000, 'a');
    for (int i = 0; i < 1000; ++i) hash.Update(thousand.data(), thousand.size());
    EXPECT_EQ(SHA1(hash), "34 AA 97 3C D4 C4 DA A4 F6 1E EB 2B DB AD 27 31 65 34 01 6F");

    std::string text = "SHA-1: ";
    hash.ReportHash(&text, CSHA1::REPORT_DIGIT);
    EXPECT_EQ(text, "SHA-1: 52 170 151 60 212 196 218 164 246 30 235 43 219 173 39 49 101 52 1 111");
    hash.ReportHash(&text, 2);
    EXPECT_EQ(text, "Error: Unknown report type!");
    hash.ReportHash(nullptr, 0);
}

TEST(Digest, LengthsAroundTheBlocks) {
    const struct {
        size_t length;
        const char* md5;
        const char* sha1;
    } kCases[] = {
        {55, "8d24280288a696559fd8d5aa1b6d8c6e", "AE CD 16 43 C9 90 3B 9B AE 8C B9 4F 53 C5 0F 8A 4E 18 60 5B"},
        {56, "ef2c72b7254c92459e498eddd4ace573", "F5 D6 5C 62 1C 02 CC 8E 78 51 59 FE FF 80 88 E3 07 2D A1 BC"},
        {63, "c4c8c6d513f4e1604eb18508a1769364", "49 52 F0 FE 09 7E 4D 64 10 AE 9E AB 48 55 AA 83 6C AF 3B FF"},
        {64, "a2fcb39a253b9b785b1f97518fa37683", "1E 17 AE 1F C0 93 E5 DA CA 03 35 53 C9 7A 51 92 CA 16 44 86"},
        {65, "e49fe82d0bb12967a196c85de313e446", "AC 44 F5 DB E3 E9 B5 D2 73 3F C9 53 7F CA D7 15 C3 C2 0B C3"},
        {119, "1640deea49ebb258ec6ede18d4b2d2d7", "B4 A4 E6 90 60 D0 B1 E7 E8 EB BF 70 41 A4 21 1C 63 43 8B 57"},
        {120, "05f879f7b542a7ebf0605adff67d4423", "B6 51 39 0C 29 96 40 63 36 A3 F6 64 7E 4B 59 0C 18 CD D6 F8"},
        {128, "fe942895e9aae953f3e246e5fd00739d", "51 68 46 CD 40 BD 1F E4 31 11 9C 3B 0A 0F 36 29 57 99 2E E8"},
    };
    for (const auto& each : kCases) {
        const std::string message = Message(each.length);
        EXPECT_EQ(MD5Hash(message).GetMD5_32(), each.md5) << each.length;
        // In pieces of every size the digest is the same.
        for (size_t piece = 1; piece <= each.length; piece += 9) {
            MD5Hash md5;
            CSHA1 sha1;
            for (size_t i = 0; i < message.size(); i += piece) {
                md5.UpdateData(message.substr(i, piece));
                sha1.Update(message.data() + i, std::min(piece, message.size() - i));
            }
            md5.Finalize();
            EXPECT_EQ(md5.GetMD5_32(), each.md5) << each.length << " by " << piece;
            EXPECT_EQ(SHA1(sha1), each.sha1) << each.length << " by " << piece;
        }
    }
}

TEST(Digest, Files) {
    const std::string content = Message(20000);
    const std::string path = testing::TempDir() + "digest_test_file";
    FILE* file = std::fopen(path.c_str(), "wb");
    ASSERT_TRUE(file);
    std::fwrite(content.data(), 1, content.size(), file);
    std::fclose(file);

    unsigned char ofFile[16], ofData[16];
    EXPECT_TRUE(MDFile(path.c_str(), ofFile));
    MDData(content.data(), content.size(), ofData);
    EXPECT_EQ(std::string(ofFile, ofFile + 16), std::string(ofData, ofData + 16));

    CSHA1 hashOfFile, hashOfData;
    EXPECT_TRUE(hashOfFile.HashFile(path.c_str()));
    hashOfData.Update(content.data(), content.size());
    EXPECT_EQ(SHA1(hashOfFile), SHA1(hashOfData));

    std::remove(path.c_str());
    EXPECT_FALSE(hashOfFile.HashFile(path.c_str()));
    EXPECT_FALSE(hashOfFile.HashFile(nullptr));
    testing::internal::CaptureStdout();
    EXPECT_FALSE(MDFile(path.c_str(), ofFile));
    EXPECT_FALSE(MDFile("/", ofFile));  // opens, but holds no bytes to read
    EXPECT_EQ(testing::internal::GetCapturedStdout(), path + " can't be opened\n/ can't be opened\n");
}
