// The client and the local servers share their records, so only these bytes hold both to what real servers speak.

#include <gtest/gtest.h>

#include "common/protocol/chat_server.h"
#include "common/protocol/game_server.h"
#include "common/protocol/list_server.h"
#include "qo_lib/util.h"
#include "tests/common/packet_bytes.h"

namespace {

// A command and its bytes in hexadecimal, with a blank between two fields. The text "a" is 00026100.
using Form = std::pair<std::string, std::string>;

void ExpectForms(std::initializer_list<Form> forms) {
    for (auto [bytes, expected] : forms) {
        SCOPED_TRACE(expected);
        std::string digits;
        for (const unsigned char byte : bytes) digits += qo_lib::CA("%02x", byte);
        expected.erase(std::remove(expected.begin(), expected.end(), ' '), expected.end());
        EXPECT_EQ(digits, expected);
    }
}

std::string LoginAnswer(uint8_t result, uint8_t kind) {
    SLoginAnswer answer;
    answer.result = result;
    answer.serverId = 3;
    answer.reserved = 4;
    answer.kind = kind;
    answer.account = "a";
    answer.serial = "b";
    answer.alias = "c";
    answer.barredUntil = 5;
    answer.barReason = "d";
    return Bytes(l2c::kLoginRet, answer);
}

TEST(Protocol, LoginServer) {
    const SServerChoice server{1, 2};
    ExpectForms({
        {Bytes(c2l::kQuickLogin, SQuickLogin{0, "a", "b", server}), "03e9 00 00026100 00026200 0001 0002"},
        {Bytes(c2l::kAccountLogin, SAccountLogin{"a", "b", server}), "03ea 00026100 00026200 0001 0002"},
        {Bytes(c2l::kSdkLogin, SSdkLogin{"a", "b", "c", server}), "03ec 00026100 00026200 00026300 0001 0002"},
        {Bytes(c2l::kRegister, SRegistration{"a", "b", SRegistration::kCheck}), "03ed 00026100 00026200 01"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kPlain), "03e9 00 0003 00000004 00"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kWithSerial), "03e9 00 0003 00000004 01 00026100 00026200 00026300"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kWithAccount), "03e9 00 0003 00000004 02 00026100"},
        {LoginAnswer(ELR_BARRED, 0), "03e9 0e 00000005 00026400"},
        {LoginAnswer(ELR_USER_PASSWORD_WRONG, 0), "03e9 0c"},
        {Bytes(l2c::kRegisterRet, ELR_USER_NAME_EXIST), "03ed 11"},
        {Bytes(l2c::kRedirect, SRedirect{{1, 2, 3}, {"a", 4}}),
         "03ec 00000001 00000002 0000000000000003 00026100 0004"},
    });
}

TEST(Protocol, GameServer) {
    ExpectForms({
        {Bytes(c2s::kLogin, SGameLogin{{1, 2, 3}, 4}), "07d1 00000001 00000002 0000000000000003 00000004"},
        {Bytes(c2s::kReconnect, SReconnect{1, 2}), "07d6 0000000000000001 00000002"},
        {Bytes(c2s::kJoinAcross, SJoinAcross{1, 2, 3}), "0804 00000001 0000000000000002 00000003"},
        {Bytes(c2s::kSwitchEnded, kSwitchUnreachable), "0803 01"},
        {Bytes(c2s::kSwitchEnded, kSwitchDropped), "0803 02"},
        {Bytes(c2s::kCreateRole, c2s::kQuit), "07d3 07d4"},
        {Bytes(s2c::kConnectAcross, SConnectAcross{1, {"a", 2}}), "0803 00000001 00026100 0002"},
        {Bytes(SWorldEntry{1, 2, true, 3, false}), "00000001 00000002 01 0000000000000003 00"},
        {Bytes(s2c::kCloseReason, s2c::kLoginRet, s2c::kRoleList, s2c::kCreateRoleRet), "0001 07d1 07d2 07d3"},
        {Bytes(s2c::kEnterGame, s2c::kReconnectRet, s2c::kEnterUpdate), "07d4 07d5 07d6"},
        {Bytes(s2c::kWaiting, s2c::kKusoTime), "07e5 0807"},
    });
}

TEST(Protocol, ListServer) {
    const SAreaInfo area{1, 2, 99, "a", "b", 3, SAreaInfo::kHot, {5}, {"c"}};
    ExpectForms({
        {Bytes(c2list::kAreas, SAreaRequest{1, 2, 3}), "11 0001 0002 00000003"},
        {Bytes(SListedArea{true, area}),
         "01 0001 0002 00026100 00026200 00000003 00000004 0001 00000005 0001 00026300"},
        {Bytes(SAreaList{{}, "a", 1}), "0000 00026100 00000001"},
        {Bytes(c2list::kRecharge, c2list::kSdkCheck), "28 2f"},
        {Bytes(list2c::kAreas, list2c::kRecharge, list2c::kSdkCheck), "11 1f 0c"},
    });
}

TEST(Protocol, ChatServer) {
    ExpectForms({
        {Bytes(c2chat::kMessage, SChatLine{1, kChatPrivate, "a", 2, "b"}),
         "0065 0001 03 00026100 0000000000000002 00026200"},
        {Bytes(c2chat::kChangeChannel, SChannelChange{1, kChatFamily, 3}), "0066 0001 02 00000003"},
        {Bytes(c2chat::kRegister, SChatRegistration{1, 2, "a", 3, 4, "b", 5, 6}),
         "0067 0001 0000000000000002 00026100 0003 0000000000000004 00026200 00000005 06"},
        {Bytes(chat2c::kMessages, SChatBatch{kChatCountry, 1, {}}), "0065 04 00000001 0000"},
        {Bytes(SChatMsgInfo{"a", 1, 2, 3, "b", 4, 5, 6, "c"}),
         "00026100 0000000000000001 0002 00000003 00026200 00000004 0000000000000005 00000006 00026300"},
        {Bytes(chat2c::kInit, chat2c::kNearby), "0066 0067"},
        {Bytes(SNearbyPlayer{1, 2, "a", 3, 1.0, 2.0, 4}),
         "0001 0000000000000002 00026100 00000003 3ff0000000000000 4000000000000000 0004"},
    });
}

}  // namespace
