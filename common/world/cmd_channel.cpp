/*
 * Keeps commands in the order they were added and passes a packet to the first one with the wanted
 * number or name. Lookups are linear, and an unknown command is logged and answered with false.
 */
#include "common/world/cmd_channel.h"

#include "qo_lib/log.h"

void CCmdChannel::AddCmd(int id, Handler handler, const char* name, const char* description) {
    if (const SCmdIdx* first = GetCmdById(id)) {
        qo_lib::qoLog().Error("%s: channel '%s': '%s' is never called, since '%s' has its number %d\n", m_kind,
                              m_name.c_str(), name, first->name.c_str(), id);
    }
    // A duplicate is still added, so it can be found by name. Adding at the end of a deque leaves
    // references valid, so a running handler's entry stays in place.
    m_commands.push_back({id, std::move(handler), name, description});
}

const SCmdIdx* CCmdChannel::GetCmdById(int id) const {
    for (const SCmdIdx& command : m_commands) {
        if (command.id == id) return &command;
    }
    return nullptr;
}

const SCmdIdx* CCmdChannel::GetCmdByName(std::string_view name) const {
    for (const SCmdIdx& command : m_commands) {
        if (command.name == name) return &command;
    }
    return nullptr;
}

bool CCmdChannel::RecvCmd(int id, qo_lib::QoPacket& packet) const {
    // False can also mean that the handler ran but did not read exactly its payload.
    if (const SCmdIdx* command = GetCmdById(id)) return command->handler(packet) == kHandled;
    qo_lib::qoLog().Info("%s: channel '%s' : Unknow cmd = '%d'\n", m_kind, m_name.c_str(), id);
    return false;
}

bool CCmdChannel::RecvCmd(const char* name, qo_lib::QoPacket& packet) const {
    if (const SCmdIdx* command = GetCmdByName(name)) return command->handler(packet) == kHandled;
    qo_lib::qoLog().Error("%s: channel '%s' : Unknow cmd = '%s'\n", m_kind, m_name.c_str(), name);
    return false;
}
