#include "qo_lib/http_message.h"

#include <gtest/gtest.h>

#include <random>

namespace qo_lib {
namespace {

int Parse(CHttpParser& parser, const std::string& text) {
    return parser.parse(text.data(), static_cast<int>(text.size()));
}

TEST(HttpParserTest, TakesRequestsApart) {
    const struct {
        const char* text;
        int method;
        const char* path;
        const char* parameters;
    } cases[] = {
        {"GET /a?x=1&y=2 HTTP/1.1\r\nHost: h\r\n\r\n", CHttpParser::kGet, "/a", "x=1&y=2"},
        {"GET / HTTP\r\n\r\n", CHttpParser::kGet, "/", ""},
        {"GET HTTP/1.1\r\n\r\n", CHttpParser::kGet, "", ""},
        {"HEAD /a.zip HTTP/1.1\r\n\r\n", CHttpParser::kGet, "/a.zip", ""},
        {"POST /b HTTP/1.1\r\nContent-Length: 7\r\n\r\nname=me", CHttpParser::kPost, "/b", "name=me"},
        {"POST /b?q=1 HTTP/1.1\r\ncontent-length:4\r\n\r\nf=22", CHttpParser::kPost, "/b", "f=22"},
        {"POST /b?q=1 HTTP/1.1\r\n\r\n", CHttpParser::kPost, "/b", "q=1"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok", CHttpParser::kResponse, "", "ok"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.text);
        const std::string text = expected.text;
        CHttpParser parser;
        for (size_t length = 0; length < text.size(); ++length) {
            ASSERT_EQ(Parse(parser, text.substr(0, length)), 0) << "cut at " << length;
        }
        ASSERT_EQ(Parse(parser, text), static_cast<int>(text.size()));
        EXPECT_EQ(parser.GetMethod(), expected.method);
        EXPECT_EQ(parser.GetPath(), expected.path);
        EXPECT_EQ(parser.GetParameterText(), expected.parameters);
        const std::string twice = text + "GET ";
        EXPECT_EQ(Parse(parser, twice), static_cast<int>(text.size())) << "the next request stays";
    }
}

TEST(HttpParserTest, RefusesWhatIsNoRequest) {
    const std::string post = "POST / HTTP/1.1\r\nContent-Length: ";
    const std::string cases[] = {
        "PUT / HTTP/1.1\r\n\r\n",
        "\r\n\r\n",
        "GET /a\r\n\r\n",
        "GET /a/b/c/d/e\r\nHost: HTTP\r\n\r\n",
        "GET /" + std::string(4096, 'a') + " HTTP/1.1\r\n\r\n",
        post + "-1\r\n\r\n",
        post + "+1\r\n\r\n",
        post + "1x\r\n\r\n",
        post + "\r\n\r\n",
        post + "131078\r\n\r\n",
        post + "4294967297\r\n\r\n",
        post + "99999999999999999999999\r\n\r\n",
    };
    for (const std::string& text : cases) {
        CHttpParser parser;
        EXPECT_EQ(Parse(parser, text), -1) << text;
    }
}

TEST(HttpParserTest, SurvivesRandomRequests) {
    std::mt19937 random(1);
    const std::string alphabet = "GETPOSHD /?&=:-09a\r\n\r\n\r\n";
    for (int i = 0; i < 20000; ++i) {
        std::string text = i % 2 ? "GET /" : "POST / HTTP/1.1\r\nContent-Length: ";
        for (size_t left = random() % 60; left > 0; --left) text += alphabet[random() % alphabet.size()];
        text.shrink_to_fit();
        CHttpParser parser;
        ASSERT_LE(Parse(parser, text), static_cast<int>(text.size()));
        ASSERT_LE(parser.GetBody().size(), text.size());
    }
}

TEST(HttpParamParserTest, ReadsNamesAndValues) {
    CHttpParamParser parameters;
    ASSERT_TRUE(parameters.parse("&1x=1&&y=&x=2&z=a=b&last"));
    const std::pair<const char*, const char*> cases[] = {{"x", "1"}, {"y", ""}, {"z", "a=b"}};
    for (const auto& [name, value] : cases) {
        ASSERT_TRUE(parameters.Find(name)) << name;
        EXPECT_EQ(*parameters.Find(name), value);
    }
    EXPECT_FALSE(parameters.Find("last"));
    EXPECT_TRUE(parameters.parse("a=" + std::string(998, '1')));
    EXPECT_FALSE(parameters.parse("a=" + std::string(999, '1')));
    EXPECT_FALSE(parameters.Find("a"));
}

}  // namespace
}  // namespace qo_lib
