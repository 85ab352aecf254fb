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
    const char* newRoleFile = "new_role.ini";  // in data/: what a new role there starts with
};

constexpr int kServerIdBits = 12;  // the lowest of a role's id
constexpr int kVeteransServer = 11;

inline constexpr Area kAreas[] = {
    {1, 1, "King's Meadow", SAreaInfo::kHot, Server::kFirstGame},
    {2, 2, "Misty Fen", SAreaInfo::kHot, Server::kSecondGame},
    {3, 1, "Amber Wood", SAreaInfo::kHot, Server::kFirstGame},
    {4, 2, "Otter Ford", SAreaInfo::kHot, Server::kSecondGame},
    {5, 5, "Thistledown", SAreaInfo::kHot, Server::kFirstGame},
    {6, 6, "Lantern Bay", SAreaInfo::kHot, Server::kSecondGame},
    {7, 7, "Old Barrow", SAreaInfo::kClosed, Server::kFirstGame},
    {8, 8, "Griffin Rock", SAreaInfo::kHot, Server::kSecondGame},
    {9, 9, "Moonwell", SAreaInfo::kNew, Server::kFirstGame},
    {10, 10, "Foxglove", SAreaInfo::kNew, Server::kSecondGame},
    {kVeteransServer, kVeteransServer, "Veterans' Hall", SAreaInfo::kNew, Server::kSecondGame, "veteran.ini"},
    {12, 12, "Dawnspire", SAreaInfo::kRecommended, Server::kFirstGame},
};

// The groups in which the client shows them, the last one first. It keeps the table for as long as the version stays.
inline constexpr char kAreaTable[] = "ID,name,startArea,endArea\n1,Heartland,1,4\n2,Highlands,5,12\n";
constexpr uint32_t kAreaTableVersion = 2;

inline const Area* FindArea(int serverId) {
    for (const Area& area : kAreas) {
        if (area.serverId == serverId) return &area;
    }
    return nullptr;
}

}  // namespace localserver
