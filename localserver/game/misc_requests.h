#pragma once

#include "localserver/game/player.h"

namespace localserver {

// The server's side of the game system "misc". A request answers false when it cannot be read.

bool OnChangeName(Player& player, QoPacket& in);
bool OnChangeHead(Player& player, QoPacket& in);
bool OnBuyStamina(Player& player, QoPacket& in);

void SendChatServer(Player& player);

}  // namespace localserver
