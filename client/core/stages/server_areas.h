#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/protocol/list_server.h"

// What the list server has told, and the player's choice from it.
//
// It outlasts a restart of the client: the launcher fetches the list before the application object exists.
struct SServerAreas {
    void Choose(const SAreaInfo& server);
    const SAreaInfo* Find(int serverId) const;  // good until the next list arrives

    std::vector<SAreaInfo> list;  // with all sub-servers; the highest server id first
    uint32_t token = 0;           // grows with each list
    uint32_t tableVersion = 0;    // of the table that groups the servers
    std::string loginHost;
    int32_t loginPort = 0;
    std::vector<int32_t> channelRecharge;

    SAreaInfo chosen;
};

SServerAreas& ServerAreas();

inline int16_t GetServerId() {
    return ServerAreas().chosen.serverId;
}
inline uint16_t GetCurServerId() {  // of the listed server, also when one of its sub-servers was chosen
    return ServerAreas().chosen.areaId;
}
inline const std::string& GetCurServerName() {
    return ServerAreas().chosen.name;
}
inline const std::vector<int32_t>& GetChannelRecharge() {
    return ServerAreas().channelRecharge;
}

constexpr char kServerRecordKey[] = "ServerRecord";  // the setting that holds the server of the last login
int16_t GetServerRecord();
