/*
 * Tests the login server, and the list server where it hands out channel tokens. Each attempt
 * opens a connection, sends one request and checks the result code; Try also demands that a
 * refusal ends the connection. Some tests restart the servers between two attempts, or stop them
 * and read realm.db, to see what was stored and in what form. The last ones order faults from the
 * server or start a second set beside the first.
 */
#include "common/protocol/list_server.h"
#include "tests/localserver/servers_test.h"

namespace {

class LoginServerTest : public ServersTest {
protected:
    template <class Id, class Login>
    SLoginAnswer Try(Id id, const Login& login) {
        Peer peer(*this, ports.login);
        peer.Say(id, login);
        const auto answer = peer.Hear<SLoginAnswer>(l2c::kLoginRet);
        // After a success the redirect is still on its way, so Ends is asked only after a refusal.
        EXPECT_TRUE(answer.result == ELR_OK || peer.Ends());
        return answer;
    }
    uint8_t TryPassword(const std::string& account, const std::string& digest, int16_t serverId = 1) {
        return Try(c2l::kAccountLogin, SAccountLogin{account, digest, {serverId, 1}}).result;
    }
};

struct SConfirmation {
    int32_t seed = 0;
    uint8_t result = 1;
    std::string account;
    std::string token;
};

// The order of the fields is their order on the wire. The same operator serves for reading, which
// is why the answer is not const: Peer::Hear fills it this way.
qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SConfirmation& answer) {
    return packet << answer.seed << answer.result << answer.account << answer.token;
}

TEST_F(LoginServerTest, RegistersOnlyPlainNamesThatAreFree) {
    // The cases build on each other: the first makes the account that the next three meet. kCheck
    // only compares, so "nobody" is reported as missing and not registered. "short" has five
    // letters, one fewer than "bertil".
    const std::pair<SRegistration, uint8_t> cases[] = {
        {{"bertil", Digest("secret1")}, ELR_OK},
        {{"bertil", Digest("secret2")}, ELR_USER_NAME_EXIST},
        {{"bertil", Digest("secret1"), SRegistration::kCheck}, ELR_OK},
        {{"bertil", Digest("secret2"), SRegistration::kCheck}, ELR_USER_PASSWORD_WRONG},
        {{"nobody", Digest("secret1"), SRegistration::kCheck}, ELR_USER_NAME_INEXISTENT},
        {{"../../evil", Digest("secret1")}, ELR_USER_NAME_ERROR},
        {{"two\nlines", Digest("secret1")}, ELR_USER_NAME_ERROR},
        {{"short", Digest("secret1")}, ELR_USER_NAME_ERROR},
        {{"nosecret", ""}, ELR_USER_PASSWORD_WRONG},
    };
    for (const auto& [request, result] : cases) {
        Peer peer(*this, ports.login);
        peer.Say(c2l::kRegister, request);
        EXPECT_EQ(peer.Hear(l2c::kRegisterRet), result) << request.account;
    }
}

TEST_F(LoginServerTest, RefusesWrongPasswordsUnknownServersAndBarredAccounts) {
    EXPECT_EQ(TryPassword("annika", Digest("other")), ELR_USER_PASSWORD_WRONG);
    EXPECT_EQ(TryPassword("annika", ""), ELR_USER_PASSWORD_WRONG);
    EXPECT_NE(TryPassword("annika", Digest(kPassword), -1), ELR_OK);

    // The bar is given in seconds and the clock is moved in milliseconds, so 60'000 reaches its
    // end exactly, and at that moment the account is free again. The restart in between shows that
    // the bar and its reason are stored.
    ASSERT_TRUE(servers.BarAccount("annika", TestClock::Seconds() + 60, "too loud"));
    ASSERT_TRUE(Start());
    EXPECT_EQ(Try(c2l::kAccountLogin, SAccountLogin{"annika", Digest(kPassword), {1, 1}}).barReason, "too loud");
    clock.Pass(60'000);
    EXPECT_EQ(TryPassword("annika", Digest(kPassword)), ELR_OK);
}

TEST_F(LoginServerTest, ChecksSerialsAndStoresNoSecretAsItCame) {
    // Without an account and a serial this makes a new guest, and the answer carries both for
    // later logins.
    const SLoginAnswer guest = Try(c2l::kQuickLogin, SQuickLogin{0, "", "", {1, 1}});
    ASSERT_EQ(guest.result, ELR_OK);
    ASSERT_TRUE(Start());
    EXPECT_EQ(Try(c2l::kQuickLogin, SQuickLogin{0, guest.account, guest.serial, {1, 1}}).result, ELR_OK);
    EXPECT_EQ(Try(c2l::kQuickLogin, SQuickLogin{0, guest.account, "", {1, 1}}).result, ELR_SERIAL_WRONG);
    EXPECT_EQ(Try(c2l::kQuickLogin, SQuickLogin{0, "guest0", guest.serial, {1, 1}}).result, ELR_SERIAL_INEXISTENT);

    servers.Stop();
    // Finding the account proves that the file is the right one and can be searched; otherwise the
    // absence of the secrets below would mean nothing.
    EXPECT_NE(folder.Read("realm.db").find(guest.account), std::string::npos);
    for (const std::string& secret : {guest.serial, std::string(kPassword)}) {
        EXPECT_EQ(folder.Read("realm.db").find(secret), std::string::npos);
        // The digest is what a client sends in place of the password, so it must not be stored as
        // it is either.
        EXPECT_EQ(folder.Read("realm.db").find(Digest(secret)), std::string::npos);
    }
}

TEST_F(LoginServerTest, AChannelTokenOpensItsOwnAccountAndNoOther) {
    Peer list(*this, ports.list);
    list.Say(c2list::kSdkCheck, +"sdk", +"annika", +"", +"app", int32_t{5});
    const auto check = list.Hear<SConfirmation>(list2c::kSdkCheck);
    EXPECT_EQ(check.seed, 5);

    EXPECT_EQ(Try(c2l::kSdkLogin, SSdkLogin{check.token, "237", check.account, {1, 1}}).result, ELR_OK);
    EXPECT_NE(Try(c2l::kSdkLogin, SSdkLogin{"", "237", check.account, {1, 1}}).result, ELR_OK);
    // "annika" is the name that was given to the channel, yet the token opens only the account
    // named in the answer, which is a different one.
    EXPECT_NE(Try(c2l::kSdkLogin, SSdkLogin{check.token, "237", "annika", {1, 1}}).result, ELR_OK);
    // An account made through a channel must not open with an empty password digest.
    EXPECT_NE(TryPassword(check.account, ""), ELR_OK);
}

TEST_F(LoginServerTest, EveryServerEndsACutOrUnknownCommandOfAStranger) {
    // Some of these commands are cut short. The last two are complete, but come from someone who
    // hasn't logged in to the game server.
    const std::pair<uint16_t, std::string> cases[] = {
        {ports.list, Bytes(c2list::kAreas)},
        {ports.list, "\xee"},
        {ports.login, Bytes(c2l::kAccountLogin, +"a")},
        {ports.login, "\x03"},
        {ports.firstGame, Bytes(c2s::kLogin)},
        {ports.firstGame, Bytes(c2s::kQuit)},
        {ports.firstGame, Bytes(c2s::kCreateRole, +"Nobody")},
    };
    for (const auto& [port, bytes] : cases) {
        Peer peer(*this, port);
        peer.SayBytes(bytes);
        EXPECT_TRUE(peer.Ends());
    }
}

TEST_F(LoginServerTest, MisbehavesAsToldAndOnlyThatOften) {
    std::optional<Peer> peer;
    // Orders one fault and then sends a correct login, so whatever goes wrong comes from the
    // fault. Replacing the peer closes the previous connection.
    const auto ask = [&](Fault::Kind kind, int value = 0) {
        servers.AddFault({Step::kLogin, kind, value});
        peer.emplace(*this, ports.login);
        peer->Say(c2l::kAccountLogin, SAccountLogin{"annika", Digest(kPassword), {1, 1}});
    };
    for (const Fault::Kind kind : {Fault::kDrop, Fault::kCutFrame}) {
        ask(kind);
        EXPECT_TRUE(peer->Ends());
    }
    ask(Fault::kOutOfOrder);
    // The reverse of the usual order, in which LogIn hears them.
    peer->Hear(l2c::kRedirect);
    peer->Hear(l2c::kLoginRet);

    ask(Fault::kCutCommand, 2);
    // Only the id is left of the cut answer; the redirect behind it arrives whole.
    EXPECT_EQ(peer->Next(), Bytes(l2c::kLoginRet));
    peer->Hear(l2c::kRedirect);

    ask(Fault::kDelay, 5000);
    LogIn();  // by its end the delayed request has been handled too
    EXPECT_FALSE(peer->HasNews());
    clock.Pass(5000);
    peer->Hear(l2c::kLoginRet);
    peer->Hear(l2c::kRedirect);

    ask(Fault::kRefuse, 42);
    // The value of the fault is the result code that the client gets.
    EXPECT_EQ(peer->Hear(l2c::kLoginRet), 42);
    EXPECT_TRUE(peer->Ends());
}

TEST_F(LoginServerTest, OneSetRunsAtATime) {
    EXPECT_FALSE(localserver::LocalServers().Start({TOLVARNE_ASSETS, folder.Path(), {}}));
    // The failed start must leave the running set usable.
    LogIn();
}

}  // namespace
