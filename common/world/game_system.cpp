#include "common/world/game_system.h"

#include "common/world/wire.h"

QO_DEFINE_ABSTRACT_CLASS(CGameSystem, CGameObject)
QO_DEFINE_ABSTRACT_CLASS(CGameSystemImp, CGameSystem)

qo_lib::QoPacket& CGameSystemImp::BeginWriteCmd(qo_lib::QoPacket& packet, int16_t id) const {
    return WritePacket(packet, kGameSystemMessage, static_cast<int16_t>(m_index), id);
}

void CGameSystemImp::Register(std::string name, int index) {
    m_channel.SetName(name);
    m_name = std::move(name);
    m_index = index;
}
