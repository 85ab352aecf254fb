/*
 * Gathers the part factories that SystemPartEntry objects register under a system's name. When a
 * system gets its name and index, Register makes one part from each matching entry and lets it add
 * its commands to the channel, so entries must exist before that.
 */
#include "common/world/game_system.h"

#include <utility>

#include "common/world/system_part.h"
#include "common/world/wire.h"

QO_DEFINE_ABSTRACT_CLASS(CGameSystem, CGameObject)
QO_DEFINE_ABSTRACT_CLASS(CGameSystemImp, CGameSystem)

namespace {

using PartEntry = std::pair<std::string, SystemPartEntry::Factory>;

// A static inside the function, so that it exists whichever file's global entry registers first.
std::vector<PartEntry>& PartEntries() {
    static std::vector<PartEntry> entries;
    return entries;
}

}  // namespace

SystemPartEntry::SystemPartEntry(const char* system, Factory make) : m_system(system) {
    PartEntries().emplace_back(system, make);
}

CGameSystemImp::CGameSystemImp() = default;
CGameSystemImp::~CGameSystemImp() = default;

qo_lib::QoPacket& CGameSystemImp::BeginWriteCmd(qo_lib::QoPacket& packet, int16_t id) const {
    return WritePacket(packet, kGameSystemMessage, static_cast<int16_t>(m_index), id);
}

void CGameSystemImp::Register(std::string name, int index) {
    m_channel.SetName(name);
    m_name = std::move(name);
    m_index = index;
    for (const auto& [system, make] : PartEntries()) {
        if (system != m_name) continue;
        m_parts.push_back(make());
        m_parts.back()->RegisterCmds(m_channel);
    }
}
