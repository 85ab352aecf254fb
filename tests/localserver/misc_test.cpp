#include "tests/localserver/servers_test.h"

namespace {

using namespace std::string_literals;

class MiscServerTest : public ServersTest {};

// The bytes are written out: both ends share the records, so nothing else would find a mistake in one.
TEST_F(MiscServerTest, AnswersEveryRequestWithTheseBytes) {
    folder.Write("client_game.ini", folder.Read("client_game.ini") + "CThird = misc\n");
    ASSERT_TRUE(Start());
    const Visit visit = Enter();
    const std::string head = "\0\2\0\3\0"s;
    // Other features speak in this system too.
    const auto nextOf = [&](char id) {
        std::string bytes = visit.peer->Next();
        while (!bytes.empty() && bytes.rfind(head + id, 0) != 0) bytes = visit.peer->Next();
        return bytes.erase(0, head.size());
    };
    EXPECT_EQ(nextOf('\x6e'), "\x6e"s + Bytes(+"127.0.0.1") + "\0\0"s + Bytes(ports.chat));

    const std::pair<std::string, std::string> cases[] = {
        {"\x65" + Bytes(+"Al"), "\x66\0"s + Bytes(+"Annika") + "\0\0\0\0"s},  // refused
        {"\x65" + Bytes(+"Brannoc"), "\x66\1"s + Bytes(+"Brannoc") + "\0\0\0\1"s},
        {"\x65" + Bytes(+"Al"), "\x66"s + Bytes(+"Brannoc") + "\0\0\0\1"s},  // refused, and without the flag now
        {"\x67\0\0\0\0\x66"s, "\x67\0\0\0\x66"s},
        {"\x67\1\0\0\0\x63"s, "\x67\0\0\0\x66"s},  // refused
        {"\x69", "\x69\0"s},
        {"\x69", "\x69\2"s},  // used up
    };
    for (const auto& [request, answer] : cases) {
        visit.peer->SayBytes(head + request);
        EXPECT_EQ(nextOf(answer.front()), answer);
    }
}

}  // namespace
