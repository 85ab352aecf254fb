/*
 * Builds the messages for a player and holds their bytes until his link can take them. Send for a
 * whole message passes its bytes to SendBytes, which puts them at the end of the waiting queue and
 * then sends from its front, so that the order stays the same across a lost connection. Both
 * queues drop their oldest packet beyond the limit.
 */
#include "localserver/game/player.h"

#include <utility>

#include "localserver/store/roles.h"

namespace localserver {
namespace {

constexpr size_t kKeptPackets = 1000;

void Keep(std::deque<std::string>& packets, std::string bytes) {
    packets.push_back(std::move(bytes));
    if (packets.size() > kKeptPackets) packets.pop_front();
}

}  // namespace

Player::Player(Realm& itsRealm, const Account& owner, const Area& chosen, const SystemIndexes& indexes)
    : realm(itsRealm), account(owner), area(chosen), roleId(RoleId(owner, chosen.serverId)), systems(indexes) {
}

QoPacket Player::Begin(std::string_view system, int16_t id) const {
    QoPacket message(QoPacket::kMaxBinaryLength);
    if (const auto found = systems.find(system); found != systems.end()) {
        WriteFields(message, kGameSystemMessage, found->second, id);
    } else {
        message.SetError();
    }
    return message;
}

void Player::Send(const QoPacket& message) {
    SendBytes(BytesOf(message));  // the link deals with one that has overflowed
}

void Player::SendBytes(std::string bytes) {
    Keep(waiting, std::move(bytes));
    SendWaiting();
}

void Player::SendWaiting() {
    // The connection is tested again before each packet, so if the link closes midway, the rest
    // stays queued.
    for (; IsConnected() && !waiting.empty(); waiting.pop_front()) {
        link->Answer(Step::kSystemMessage, std::move(waiting.front()));
    }
}

void Player::Record(const QoPacket& packet) {
    Keep(received, BytesOf(packet));
}

}  // namespace localserver
