/*
 * Takes one request per connection and turns it into a result code. Each handler first claims the
 * connection's turn. Registration answers by itself and closes the link; the three kinds of login
 * fill in an SLoginAnswer and hand it to Conclude, which applies requested refusals, the state of
 * the chosen area and bars. Only a login that passes them all gets a ticket, which is stored in
 * the shared realm and then sent with the address of the game server.
 */
#include "localserver/login_server.h"

#include "common/world/game_host.h"
#include "localserver/areas.h"
#include "localserver/store/secrets.h"

namespace localserver {
namespace {

constexpr uint8_t kNotPossible = 1;  // no such server, or no room for another account
constexpr size_t kDigestLength = 32;
constexpr size_t kGuestNumberBytes = 6;
constexpr size_t kSerialBytes = 16;

}  // namespace

// Each request costs a stretched secret and may make an account, so a connection has only one.
void LoginServer::OnPacket(Link& link, QoPacket& in) {
    // The table ties each message to its handler. An unknown id, fields that cannot be read, or a
    // handler that answers false all make Dispatch fail, and that closes the link.
    static const Request<LoginServer> kRequests[] = {
        {c2l::kQuickLogin, &LoginServer::OnQuickLogin},
        {c2l::kAccountLogin, &LoginServer::OnAccountLogin},
        {c2l::kSdkLogin, &LoginServer::OnSdkLogin},
        {c2l::kRegister, &LoginServer::OnRegister},
    };
    if (!Dispatch<int16_t>(this, kRequests, link, in)) link.Close();
}

// Compares a digest, not a plain password, with the stored secret. OnQuickLogin translates these
// two failures into its own codes, so a new one needs a place there too.
uint8_t LoginServer::CheckPassword(const std::string& name, const std::string& digest) const {
    const Account* account = m_realm.accounts.Find(name);
    if (!account) return ELR_USER_NAME_INEXISTENT;
    return MatchesStretched(digest, account->secret) ? ELR_OK : ELR_USER_PASSWORD_WRONG;
}

uint8_t LoginServer::CreateAccount(const std::string& name, const std::string& digest) {
    if (!Accounts::IsValidName(name)) return ELR_USER_NAME_ERROR;
    if (m_realm.accounts.Find(name)) return ELR_USER_NAME_EXIST;
    // OnSdkLogin gives Add an empty digest on purpose, so the length is checked here and not left
    // to Add.
    if (digest.size() != kDigestLength) return ELR_USER_PASSWORD_WRONG;
    return m_realm.accounts.Add(name, digest) ? uint8_t{ELR_OK} : kNotPossible;
}

bool LoginServer::OnRegister(Link& link, const SRegistration& request) {
    if (!link.TakeTurn()) return false;
    // Taken before the account is touched, so a refused registration creates nothing.
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kRegister)) {
        link.Send(l2c::kRegisterRet, *refusal);
    } else {
        // Any purpose other than kCreate only checks the password of an existing account.
        const uint8_t result = request.purpose == SRegistration::kCreate
                                   ? CreateAccount(request.account, request.digest)
                                   : CheckPassword(request.account, request.digest);
        link.Answer(Step::kRegister, l2c::kRegisterRet, result);
    }
    // Close only marks the link, so Transmit can still send the queued answer before it ends the
    // connection.
    link.Close();
    return true;
}

bool LoginServer::OnAccountLogin(Link& link, const SAccountLogin& login) {
    if (!link.TakeTurn()) return false;
    SLoginAnswer answer;
    answer.kind = SLoginAnswer::kWithAccount;
    answer.account = login.account;
    answer.result = CheckPassword(login.account, login.digest);
    Conclude(link, answer, login.server);
    return true;
}

// A serial is a password that the server has chosen.
bool LoginServer::OnQuickLogin(Link& link, SQuickLogin login) {
    if (!link.TakeTurn()) return false;
    SLoginAnswer answer;
    answer.kind = SLoginAnswer::kWithSerial;
    // An empty account asks for a new guest. Its serial is digested like a password, so the same
    // serial passes CheckPassword next time. A name that is already taken fails and is not tried
    // again.
    if (login.account.empty()) {
        login.account = "guest" + RandomHex(kGuestNumberBytes);
        login.serial = RandomHex(kSerialBytes);
        answer.result = CreateAccount(login.account, Accounts::Digest(login.serial));
    } else if (const uint8_t result = CheckPassword(login.account, Accounts::Digest(login.serial)); result != ELR_OK) {
        answer.result = result == ELR_USER_NAME_INEXISTENT ? ELR_SERIAL_INEXISTENT : ELR_SERIAL_WRONG;
    }
    // The client learns a new guest's name and serial only from this answer, and needs both to log
    // in again.
    answer.account = answer.alias = login.account;
    answer.serial = login.serial;
    Conclude(link, answer, login.server);
    return true;
}

bool LoginServer::OnSdkLogin(Link& link, const SSdkLogin& login) {
    if (!link.TakeTurn()) return false;
    SLoginAnswer answer;
    answer.kind = SLoginAnswer::kWithAccount;
    answer.account = login.userId;
    // The token must match before an account is made. The first such login adds the account, with
    // an empty digest because it has no password.
    if (!IsSameSecret(m_realm.ChannelToken(login.userId), login.seed)) {
        answer.result = ELR_SERIAL_WRONG;
    } else if (!m_realm.accounts.Find(login.userId) && !m_realm.accounts.Add(login.userId, "")) {
        answer.result = kNotPossible;
    }
    Conclude(link, answer, login.server);
    return true;
}

// The answer names the account, and its result says whether the client has proven to own it.
void LoginServer::Conclude(Link& link, SLoginAnswer answer, const SServerChoice& choice) {
    // The refusal goes out by Send, because Answer would take another fault for the same step:
    // with "times" at 2, one login would use up both.
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kLogin)) {
        answer.result = *refusal;
        link.Send(l2c::kLoginRet, answer);
        return link.Close();
    }

    // Null for a login with an unknown name, so "account" may be used only while the result is
    // ELR_OK.
    const Account* account = m_realm.accounts.Find(answer.account);
    const Area* area = FindArea(choice.serverId);
    // Comes before the bar, so a barred player who picks a closed area gets kNotPossible.
    if (answer.result == ELR_OK && (!area || area->state == SAreaInfo::kClosed)) answer.result = kNotPossible;
    // The bar ends at the second it names: with barredUntil 1000, the player is barred at 999 and
    // admitted at 1000.
    if (answer.result == ELR_OK && account->barredUntil > GetServerTime()) {
        answer.result = ELR_BARRED;
        answer.barredUntil = account->barredUntil;
        answer.barReason = account->barReason;
    }
    answer.serverId = choice.serverId;
    link.Answer(Step::kLogin, l2c::kLoginRet, answer);
    if (answer.result != ELR_OK) return link.Close();

    const SGameTicket ticket{RandomValue<int32_t>(), RandomValue<int32_t>(), RandomValue<uint64_t>()};
    // Stored before the redirect is queued, so the ticket is known when the client presents it. A
    // later login to the same account replaces it.
    m_realm.admissions[account] = {ticket, area, GetServerTime()};
    link.Answer(Step::kRedirect, l2c::kRedirect, SRedirect{ticket, m_realm.AddressOf(area->home)});
}

}  // namespace localserver
