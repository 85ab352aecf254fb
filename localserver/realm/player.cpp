/*
 * Turns messages of game systems into bytes for one player's client and holds them until they can
 * go out. Send asks CommandOf for the bytes, SendBytes puts them at the end of the waiting queue,
 * and SendWaiting empties that queue into the link in order. Messages sent during login or a lost
 * connection stay in the queue until SendWaiting is called again.
 */
#include "localserver/realm/player.h"

#include <utility>

#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/protocol/sync.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

constexpr size_t kKeptPackets = 1000;

// The oldest packet makes room for the newest: the 1001st drops the first.
void Keep(std::deque<std::string>& packets, std::string bytes) {
    packets.push_back(std::move(bytes));
    if (packets.size() > kKeptPackets) packets.pop_front();
}

}  // namespace

Player::Player(Realm& itsRealm, const Account& owner, const Area& chosen, const SystemIndexes& indexes)
    : realm(itsRealm), account(owner), area(chosen), roleId(RoleId(owner, chosen.serverId)), systems(indexes) {
}

std::optional<std::string> Player::CommandOf(const Reply& reply) const {
    // Reply::None has a null system, which must not reach find, as a string can't be compared with
    // a null pointer.
    const auto found = reply.system ? systems.find(reply.system) : systems.end();
    if (found == systems.end()) return std::nullopt;
    if (reply.bytes.empty()) return "";  // the link deals with one that could not be written
    QoPacket head(sizeof kGameSystemMessage + sizeof found->second);
    return BytesOf(WritePacket(head, kGameSystemMessage, found->second)) + reply.bytes;
}

void Player::Send(const Reply& reply) {
    if (std::optional<std::string> command = CommandOf(reply)) SendBytes(std::move(*command));
}

void Player::Show(const Reply& reply) {
    const bool hadNews = link->HasNews();
    Send(reply);
    // This message adds no news, but news from before it stays marked.
    link->SetNews(hadNews);
}

void Player::SendWholeUser() {
    if (phase != kPlaying) return;  // the entry message is still to come
    constexpr uint8_t kForm = CGameUser::kFullForm;
    Send(s2c_sync::kUserUpdate, kForm, SUserInMode{*user, kForm});
    realm.features.Tell(&Feature::OnWholeUser, *this);
}

uint32_t Player::ChallengeEndTime() const {
    return user->account.createTime + static_cast<uint32_t>(CGsCfg::KusoTime);
}

void Player::SendBytes(std::string bytes) {
    Keep(waiting, std::move(bytes));
    SendWaiting();
}

void Player::SendWaiting() {
    // A set switchKey also counts as disconnected, so messages wait during a switch until Resume
    // clears the key.
    for (; phase == kPlaying && IsConnected() && !waiting.empty(); waiting.pop_front()) {
        link->Answer(Step::kSystemMessage, std::move(waiting.front()));
    }
}

void Player::Record(const QoPacket& packet) {
    Keep(received, BytesOf(packet));
}

}  // namespace localserver
