/*
 * Leads each login from the queue into the game and out again. Admit adds a player, and Tick
 * reports lost links and new days, ends the players who are gone and then moves the queue. Enter
 * loads the role, or asks for a name when there is none; Resume gives a player a new link; End
 * saves the user and removes the player. The phase and the user pointer carry the state between
 * these calls, and player.user stays null until Enter has read the role.
 */
#include "localserver/realm/players.h"

#include <utility>

#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "localserver/realm/realm.h"
#include "localserver/store/secrets.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

using qo_lib::QoTime;

constexpr uint32_t kComeBackSeconds = 3600;
constexpr uint8_t kFullForm = CGameUser::kFullForm;

SWorldEntry DescribeEntry(const CGameUser& user, bool newRole) {
    return {user.account.authority, GetServerTime(), !user.guide.needFightShow, user.account.locationId, newRole};
}

// The answer that brings a player back from a lost connection or a switch.
std::string WholeUser(CGameUser& user) {
    return Packed(s2c::kEnterUpdate, user.GetObjId(), kFullForm, SUserInMode{user, kFullForm}, GetServerTime());
}

}  // namespace

bool Players::Init() {
    qo_lib::QoIni client;
    if (!client.LoadFile("client_game.ini")) return false;
    const qo_lib::QoSection& section = client["game_system"];
    int16_t index = 0;
    for (const qo_lib::QoEntry* entry = section.FirstEntry(); entry; entry = section.NextEntry()) {
        // The first entry gets 1, the second 2. A repeated name keeps its first index but still
        // uses up a number, so the later ones stay in step with the list.
        m_systems.emplace(entry->value, ++index);
    }
    return true;
}

Player* Players::FindByRole(uint64_t roleId) {
    return Find([roleId](const Player& player) { return player.user && player.roleId == roleId; });
}

Player* Players::FindByName(const std::string& name) {
    return Find([&name](const Player& player) { return player.user && player.user->name == name; });
}

void Players::Tick() {
    const uint32_t now = GetServerTime();
    for (Player& player : m_players) {
        if (player.link->IsOpen()) player.lastConnected = now;
        if (player.phase != Player::kPlaying) continue;
        if (!player.link->IsOpen() && !player.switchKey) TellLinkLost(player);
        TellNewDay(player);
    }
    // Without a user a player goes as soon as the link is closed; with one, only after more than
    // 3600 seconds, so at exactly 3600 it stays. End erases from the list, so the search below
    // starts again after each.
    const auto hasLeft = [now](const Player& player) {
        return !player.link->IsOpen() &&
               (!player.user || QoTime::Elapsed(player.lastConnected, now) > kComeBackSeconds);
    };
    while (Player* player = Find(hasLeft)) End(*player);
    MoveQueue();
}

void Players::TellLinkLost(Player& player) {
    // The flag makes the features hear of each loss once, however many ticks pass; Resume clears
    // it for the next loss.
    if (!std::exchange(player.linkLost, true)) m_realm.features.Tell(&Feature::OnLinkLost, player);
}

void Players::TellNewDay(Player& player) {
    const uint32_t day = player.user->days.lastReset;
    if (std::exchange(player.day, day) != day) m_realm.features.Tell(&Feature::OnNewDay, player);
}

void Players::CheckDay(Player& player) {
    player.user->CheckCrossDay();
    TellNewDay(player);
}

void Players::Admit(const Account& account, const Area& area, const SGameLogin& login, Link& link) {
    // Accounts are compared by address, which works because every login refers to the one object
    // that Accounts keeps.
    if (Player* earlier = Find([&account](const Player& player) { return &player.account == &account; })) {
        earlier->link->CloseWithReason("logged in elsewhere");
        End(*earlier);
    }
    Player& player = m_players.emplace_back(m_realm, account, area, m_systems);
    player.link = link.shared_from_this();
    player.lastConnected = GetServerTime();
    player.loginId = login.ticket.loginId;
    player.token = login.token;
}

void Players::MoveQueue() {
    int ahead = 0;
    for (Player& player : m_players) {
        if (player.phase != Player::kQueueing) continue;
        // With a queue length of 3 the first in line is told 3 and the next 4; with 0 everybody
        // gets 0 and enters. The min keeps the sum from passing INT32_MAX.
        const int32_t place = m_queueLength > 0 ? std::min(m_queueLength, INT32_MAX - ahead) + ahead : 0;
        ++ahead;
        if (place != player.queuePlace) player.link->Send(s2c::kWaiting, place);
        player.queuePlace = place;
        if (place == 0) Enter(player, false);
    }
}

void Players::AskForName(Player& player) {
    // Takes the player out of MoveQueue's reach, which would otherwise ask again on the next tick.
    player.phase = Player::kNaming;
    player.link->Answer(Step::kRoleList, s2c::kRoleList, SRoleCount{0});
}

void Players::Enter(Player& player, bool newRole) {
    if (!m_realm.roles.Has(player.roleId)) return AskForName(player);
    CGameUser* user = m_realm.roles.Read(player.roleId).release();
    if (!user) return player.link->CloseWithReason("the role cannot be loaded");

    player.phase = Player::kEntering;
    player.user = user;
    // Set before CheckDay, so that OnNewDay is told only if the day turns now, not for the day
    // that was saved with the role.
    player.day = user->days.lastReset;
    user->account.serial = player.account.name;
    user->StartTimers();
    user->UpdateVipInfo();
    user->OnEnterWorld();
    m_realm.features.Tell(&Feature::OnEnter, player);
    CheckDay(player);
    user->OnPostEnterWorld();
    user->OnPostEnterWorldOK();

    // The phase is still kEntering, so whatever features send on the way in waits in the queue. It
    // becomes kPlaying only after the entry has been answered, and SendWaiting then delivers the
    // rest behind it.
    std::string entry = Packed(s2c::kEnterGame, SPlayerEntry{user, DescribeEntry(*user, newRole)});
    for (const Reply& reply : m_realm.features.WithEntry(player)) {
        if (!entry.empty()) entry += player.CommandOf(reply).value_or("");
    }
    player.link->Send(s2c::kKusoTime, player.ChallengeEndTime());
    player.link->Answer(Step::kEnterGame, std::move(entry));
    player.phase = Player::kPlaying;
    player.SendWaiting();
    m_realm.features.Tell(&Feature::OnWholeUser, player);
}

// The whole user comes last: it mends whatever was lost with the old connection, or counted twice.
void Players::Resume(Player& player, Link& link, bool away) {
    player.link->Abort();
    // Tick may not have noticed the loss yet, so the features are told here before the flag is
    // cleared. A switch is no loss.
    if (!away) TellLinkLost(player);
    player.linkLost = false;
    player.link = link.shared_from_this();
    player.lastConnected = GetServerTime();
    // Must come before SendWaiting, which sends nothing while a key is set.
    player.switchKey.reset();
    player.away = away;
    player.SendWaiting();
    if (away) {
        link.Answer(Step::kJoin, WholeUser(*player.user));
    } else {
        link.Send(WholeUser(*player.user));
    }
    m_realm.features.Tell(&Feature::OnWholeUser, player);
}

bool Players::Switch(Player& player) {
    if (!player.IsConnected() || player.away) return false;
    const Server target = player.area.home == Server::kFirstGame ? Server::kSecondGame : Server::kFirstGame;
    player.switchKey = RandomValue<int32_t>();
    // Goes straight to the link: with the key set, Player::Send would only queue it.
    player.link->Send(s2c::kConnectAcross, SConnectAcross{*player.switchKey, m_realm.AddressOf(target)});
    return true;
}

void Players::End(Player& player) {
    // Closed first, so that what the features still send on leaving stays in the queue. They are
    // told before the role is saved, so their last changes are stored with it, and their states go
    // while the user still exists.
    player.link->Close();
    if (player.chat.link) player.chat.link->Close();
    if (CGameUser* user = player.user) {
        TellLinkLost(player);
        m_realm.features.Tell(&Feature::OnLeave, player);
        m_realm.roles.Save(*user);
        player.states.clear();
        user->OnLeaveWorld(0);
        World()->DestroyObject(user, true);
    }
    m_players.remove_if([&player](const Player& other) { return &other == &player; });
}

void Players::EndAll() {
    while (!m_players.empty()) End(m_players.front());
}

}  // namespace localserver
