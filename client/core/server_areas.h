#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/protocol/list_server.h"

class CResTableArea;

// The server list from the list server, and the player's choice.
//
// It survives a restart of the client, because the launcher fetches the list before the application object exists.
struct SServerAreas {
    // Both are good until the next list arrives.
    const SAreaInfo* Find(int serverId) const;
    const SAreaInfo* FindOrFirst(int serverId) const;  // null only for an empty list

    std::vector<SAreaInfo> list;                  // with all sub-servers; the highest server id first
    uint32_t token = 0;                           // grows with each list
    std::shared_ptr<const CResTableArea> groups;  // ranges of servers under one name; null before the first list
    uint32_t groupsVersion = 0;
    std::string loginHost;
    int32_t loginPort = 0;
    std::vector<int32_t> channelRecharge;

    SAreaInfo chosen;
};

SServerAreas& ServerAreas();

bool LoadAreaInfo(const std::string& text);  // the groups, from a "+" and the table; a damaged one changes nothing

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
