/*
 * Takes the packets of one link and decides by that link whether a stranger or a player sent them.
 * A stranger can become a player through a login ticket, a reconnect token or the key of a switch,
 * and the realm's player list then ties the player to the link. A player's requests go through a
 * table of their own, and system messages travel on from OnSystemMessage through Serve to the
 * features. The players and admissions lie in the shared realm; m_self tells which of them are at
 * home here.
 */
#include "localserver/game_server.h"

#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

constexpr uint32_t kAdmissionSeconds = 300;
constexpr uint8_t kAccepted = 0;
constexpr uint8_t kUnknownLogin = 1;

bool IsSameTicket(const SGameTicket& a, const SGameTicket& b) {
    return a.loginId == b.loginId && a.first == b.first && a.second == b.second;
}

}  // namespace

// Links are compared by address, so a player who has moved to another link is no longer found by
// the old one. Null means a stranger.
Player* GameServer::PlayerOn(const Link& link) const {
    return m_realm.players.Find([&link](const Player& player) { return player.link.get() == &link; });
}

// A player may send a request that no system here knows yet, and can play on. A stranger gets one try.
void GameServer::OnPacket(Link& link, QoPacket& in) {
    static const Request<GameServer> kOfStrangers[] = {
        {c2s::kLogin, &GameServer::OnLogin},
        {c2s::kReconnect, &GameServer::OnReconnect},
        {c2s::kJoinAcross, &GameServer::OnJoinAcross},
    };
    static const Request<GameServer> kOfPlayers[] = {
        {c2s::kToSystem, &GameServer::OnSystemMessage},
        {c2s::kCreateRole, &GameServer::OnCreateRole},
        {c2s::kQuit, &GameServer::OnQuit},
        {c2s::kSwitchEnded, &GameServer::OnSwitchEnded},
    };
    if (Player* player = PlayerOn(link)) {
        if (player->user) player->Record(in);
        Dispatch<int16_t>(this, kOfPlayers, link, in);
    } else if (!Dispatch<int16_t>(this, kOfStrangers, link, in)) {
        link.Close();
    }
}

bool GameServer::OnLogin(Link& link, const SGameLogin& login) {
    if (PlayerOn(link)) return false;

    auto& admissions = m_realm.admissions;
    // The ticket is not the key of the map, so the entries are searched one by one. An admission
    // counts only at its area's home server, and at an age of 300 it still passes while at 301 it
    // does not.
    const auto found = std::find_if(admissions.begin(), admissions.end(), [&](const auto& entry) {
        const Admission& admission = entry.second;
        return IsSameTicket(admission.ticket, login.ticket) && admission.area->home == m_self &&
               qo_lib::QoTime::Elapsed(admission.time, GetServerTime()) <= kAdmissionSeconds;
    });
    if (found == admissions.end()) {
        link.CloseWithReason("unknown login");
        return true;
    }
    // Taking the entry out makes a ticket good for one login, even if the link closes during the
    // answer. The extracted node keeps the key and the area alive for Admit.
    const auto used = admissions.extract(found);
    link.Answer(Step::kGameLogin, s2c::kLoginRet, kAccepted);
    if (link.IsOpen()) m_realm.players.Admit(*used.key(), *used.mapped().area, login, link);
    return true;
}

bool GameServer::OnReconnect(Link& link, const SReconnect& request) {
    if (PlayerOn(link)) return false;

    Player* player = m_realm.players.Find([&](const Player& one) {
        return one.user && one.loginId == request.loginId && one.token == request.token && one.area.home == m_self;
    });
    // The link stays after a refusal: a client that lost it would ask again every second.
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kReconnect); refusal || !player) {
        link.Send(s2c::kReconnectRet, refusal.value_or(kUnknownLogin));
        return true;
    }
    link.Answer(Step::kReconnect, s2c::kReconnectRet, kAccepted);
    if (link.IsOpen()) m_realm.players.Resume(*player, link, false);
    return true;
}

bool GameServer::OnJoinAcross(Link& link, const SJoinAcross& join) {
    if (PlayerOn(link)) return false;
    Player* player = m_realm.players.FindByRole(join.userId);
    // A switch can end only on the server that is not the player's home, and only with the key
    // kept for that player.
    if (!player || player->switchKey != join.key || player->area.home == m_self) return false;
    m_realm.players.Resume(*player, link, true);
    return true;
}

bool GameServer::OnCreateRole(Link& link, const std::string& name) {
    // OnPacket picks this table only after PlayerOn has found a player, so the pointer is not
    // null.
    Player& player = *PlayerOn(link);
    if (player.phase != Player::kNaming) return false;

    // Refused before Create, so no role is made and the player can send a name again.
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kCreateRole)) {
        link.Send(s2c::kCreateRoleRet, *refusal);
        return true;
    }
    const uint8_t result = m_realm.roles.Create(player.account, player.area.serverId, name);
    if (result == Roles::kFailed) {  // the client would blame the name
        link.CloseWithReason("the role cannot be made");
        return true;
    }
    link.Answer(Step::kCreateRole, s2c::kCreateRoleRet, result);
    if (result == Roles::kCreated && link.IsOpen()) m_realm.players.Enter(player, true);
    return true;
}

bool GameServer::OnQuit(Link& link) {
    m_realm.players.End(*PlayerOn(link));
    return true;
}

// The previous reconnect has already brought the player home.
bool GameServer::OnSwitchEnded(Link&, ESwitchEnd) {
    return true;
}

bool GameServer::OnSystemMessage(Link& link, int16_t index, FreeFields&& message) {
    Player& player = *PlayerOn(link);
    bool isServed = false;
    const auto serve = [&](QoPacket& in) {
        int16_t id = 0;
        if (!(in << id).IsError() && player.user) isServed = Serve(player, index, id, in);
    };
    // True needs both a message that could be read and a system that served it; a player without a
    // user is never served.
    return message.Read(serve) && isServed;
}

bool GameServer::Serve(Player& player, int16_t index, int16_t id, QoPacket& in) {
    m_realm.players.CheckDay(player);
    for (const auto& [system, itsIndex] : player.systems) {
        if (itsIndex != index) continue;
        if (m_realm.features.Serve(player, system, id, in)) return true;
        qo_lib::qoLog().Error("%s %d is not served, or cannot be read", system.c_str(), id);
        player.user->SysMsg("MSG_REQUEST_UNKNOWN", kSysMsgToast);
    }
    return false;
}

}  // namespace localserver
