/*
 * Holds the server list in one object for the whole program and searches it by server id.
 */
#include "client/core/server_areas.h"

#include <algorithm>

#include "client/data/area_table.h"
#include "engine/services/settings.h"

const SAreaInfo* SServerAreas::Find(int serverId) const {
    const auto hasId = [serverId](const SAreaInfo& server) { return server.serverId == serverId; };
    const auto found = std::find_if(list.begin(), list.end(), hasId);
    return found == list.end() ? nullptr : &*found;
}

const SAreaInfo* SServerAreas::FindOrFirst(int serverId) const {
    const SAreaInfo* server = Find(serverId);
    // For an empty list "server" is null here, so null is returned and front() is never called on
    // it.
    return server || list.empty() ? server : &list.front();
}

SServerAreas& ServerAreas() {
    static SServerAreas areas;
    return areas;
}

bool LoadAreaInfo(const std::string& text) {
    // The table is loaded into a new object and swapped in only on success. Whoever still shares
    // the old one can go on reading it.
    auto groups = std::make_shared<CResTableArea>();
    if (!groups->LoadById(text)) return false;
    ServerAreas().groups = std::move(groups);
    return true;
}

int16_t GetServerRecord() {
    return static_cast<int16_t>(engine::Settings().Integer(kServerRecordKey));
}
