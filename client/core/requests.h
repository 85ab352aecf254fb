#pragma once

#include "client/core/game_client.h"
#include "common/world/message.h"

// Begins a packet with the head of a game system's messages: their number and the system's index.
qo_lib::QoPacket& BeginRequest(const char* system);
bool SendRequest(qo_lib::QoPacket& request, const char* system, const SAwaitedReply& reply);
void WithdrawRequest(const SAwaitedReply& reply);

// Sends a request to its game system:
//     Ask(c2s_family::kJoin, familyId);
// The player waits for the reply that the protocol names, if it names one. With kUntilAnswered the player doesn't wait,
// and the request is sent again after each reconnect until that reply has come. False, and nothing is sent, without a
// player.
template <const char* kSystem, class... Fields, class... Given>
bool Ask(const SystemRequest<kSystem, Fields...>& request, const Given&... given) {
    return GetUser() && SendRequest(WriteMessage(BeginRequest(kSystem), request, given...), kSystem, request.reply);
}

// Stops repeating a request with kUntilAnswered, for example because the next fight has begun:
//     Withdraw(c2s_mining::kPlunderFought);
template <const char* kSystem, class... Fields>
void Withdraw(const SystemRequest<kSystem, Fields...>& request) {
    WithdrawRequest(request.reply);
}
