#pragma once

#include <memory>
#include <vector>

#include "qo_lib/object.h"

namespace localserver {

class Players;
struct Player;

// For as long as they live, these tell each player of the events of his user and his heroes.
using Relays = std::vector<std::unique_ptr<qo_lib::QoObject>>;
Relays MakeRelays(Players& players);

void SendWholeUser(Player& player);  // after a change that no relay tells

}  // namespace localserver
