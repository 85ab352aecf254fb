/*
 * Addresses requests to game systems by looking up a system's index from its name, then hands them
 * to the application or its link.
 */
#include "client/core/requests.h"

#include "common/world/game_system.h"
#include "common/world/world.h"

namespace {

int16_t IndexOf(const char* system) {
    // An unknown name gives 0, which SendRequest takes as a reason to send nothing.
    const auto* found = FindSystem<CGameSystemImp>(system);
    return static_cast<int16_t>(found ? found->GetIndex() : 0);
}

}  // namespace

qo_lib::QoPacket& BeginRequest(const char* system) {
    return WritePacket(Packet(), kGameSystemMessage, IndexOf(system));
}

bool SendRequest(qo_lib::QoPacket& request, const char* system, const SAwaitedReply& reply) {
    if (IndexOf(system) == 0) return false;
    if (reply.untilAnswered) return App()->Link().SendUntilAnswered(request, IndexOf(reply.system), reply.id);
    // A reply may come from another system than the one asked. Without a reply id, the asked
    // system's own index is passed.
    return App()->SendPacket(request, reply.id, reply.refusal, IndexOf(reply.id != 0 ? reply.system : system));
}

void WithdrawRequest(const SAwaitedReply& reply) {
    App()->Link().Withdraw(IndexOf(reply.system), reply.id);
}
