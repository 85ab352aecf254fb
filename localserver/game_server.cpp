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

Player* GameServer::PlayerOn(const Link& link) const {
    return m_realm.players.Find([&link](const Player& player) { return player.link.get() == &link; });
}

// A player may send a request that no system here knows yet, and can play on. A stranger gets one try.
void GameServer::OnPacket(Link& link, QoPacket& in) {
    static constexpr Request<GameServer> kOfStrangers[] = {
        {c2s::kLogin, &GameServer::OnLogin},
        {c2s::kReconnect, &GameServer::OnReconnect},
        {c2s::kJoinAcross, &GameServer::OnJoinAcross},
    };
    static constexpr Request<GameServer> kOfPlayers[] = {
        {kGameSystemMessage, &GameServer::OnSystemMessage},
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

bool GameServer::OnLogin(Link& link, QoPacket& in) {
    SGameLogin login;
    if ((in << login).IsError() || PlayerOn(link)) return false;

    auto& admissions = m_realm.admissions;
    const auto found = std::find_if(admissions.begin(), admissions.end(), [&](const auto& entry) {
        const Admission& admission = entry.second;
        return IsSameTicket(admission.ticket, login.ticket) && admission.area->home == m_self &&
               qo_lib::QoTime::Elapsed(admission.time, GetServerTime()) <= kAdmissionSeconds;
    });
    if (found == admissions.end()) {
        link.CloseWithReason("unknown login");
        return true;
    }
    const auto used = admissions.extract(found);
    link.Answer(Step::kGameLogin, Message(s2c::kLoginRet, kAccepted));
    if (link.IsOpen()) m_realm.players.Admit(*used.key(), *used.mapped().area, login, link);
    return true;
}

bool GameServer::OnReconnect(Link& link, QoPacket& in) {
    SReconnect request;
    if ((in << request).IsError() || PlayerOn(link)) return false;

    Player* player = m_realm.players.Find([&](const Player& one) {
        return one.user && one.loginId == request.loginId && one.token == request.token && one.area.home == m_self;
    });
    // The link stays after a refusal: a client that lost it would ask again every second.
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kReconnect); refusal || !player) {
        link.Send(Message(s2c::kReconnectRet, refusal.value_or(kUnknownLogin)));
        return true;
    }
    link.Answer(Step::kReconnect, Message(s2c::kReconnectRet, kAccepted));
    if (link.IsOpen()) m_realm.players.Resume(*player, link, false);
    return true;
}

bool GameServer::OnJoinAcross(Link& link, QoPacket& in) {
    SJoinAcross join;
    if ((in << join).IsError() || PlayerOn(link)) return false;
    Player* player = m_realm.players.FindByRole(join.userId);
    if (!player || player->switchKey != join.key || player->area.home == m_self) return false;
    m_realm.players.Resume(*player, link, true);
    return true;
}

bool GameServer::OnCreateRole(Link& link, QoPacket& in) {
    std::string name;
    Player& player = *PlayerOn(link);
    if ((in << name).IsError() || player.phase != Player::kNaming) return false;

    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kCreateRole)) {
        link.Send(Message(s2c::kCreateRoleRet, *refusal));
        return true;
    }
    const uint8_t result = m_realm.roles.Create(player.account, player.area.serverId, name);
    link.Answer(Step::kCreateRole, Message(s2c::kCreateRoleRet, result));
    if (result == Roles::kCreated && link.IsOpen()) m_realm.players.Enter(player, true);
    return true;
}

bool GameServer::OnQuit(Link& link, QoPacket&) {
    m_realm.players.End(*PlayerOn(link));
    return true;
}

// The previous reconnect has already brought the player home.
bool GameServer::OnSwitchEnded(Link&, QoPacket& in) {
    uint8_t how = 0;
    return !(in << how).IsError();
}

bool GameServer::OnSystemMessage(Link& link, QoPacket& in) {
    int16_t index = 0;
    int16_t id = 0;
    Player& player = *PlayerOn(link);
    if ((in << index << id).IsError() || !player.user) return false;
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
