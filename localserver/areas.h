#pragma once

#include <cstdint>

#include "common/protocol/list_server.h"
#include "localserver/local_servers.h"

namespace localserver {

// A server that players can choose, and the game server that runs it.
struct Area {
    int16_t serverId;
    int16_t listedAs;  // another id: it has been merged into that server
    const char* name;
    SAreaInfo::State state;
    Server home;
};

inline constexpr Area kAreas[] = {
    {1, 1, "King's Meadow", SAreaInfo::kRecommended, Server::kFirstGame},
    {2, 2, "Misty Fen", SAreaInfo::kNew, Server::kSecondGame},
    {3, 1, "Amber Wood", SAreaInfo::kRecommended, Server::kFirstGame},
};

// The groups in which the client shows them. It keeps the table for as long as the version stays.
inline constexpr char kAreaTable[] = "ID,name,startArea,endArea\n1,The Kingdom,1,10\n";
constexpr uint32_t kAreaTableVersion = 1;

inline const Area* FindArea(int serverId) {
    for (const Area& area : kAreas) {
        if (area.serverId == serverId) return &area;
    }
    return nullptr;
}

}  // namespace localserver
