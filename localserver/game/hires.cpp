#include "localserver/game/hires.h"

#include <utility>

#include "common/model/record/record_io.h"

namespace localserver {
namespace {

const FeatureEntry g_hires("hires", Make<Hires>);

}  // namespace

bool HiredHero::Serialize(QoPacket& packet) {
    packet << lineUpKind << memberId << heroId << combat;
    SerializeBytes(packet, data);
    return !packet.IsError();
}

void Hires::Give(uint64_t roleId, HiredHero hero) {
    m_waiting[roleId] = std::move(hero);
}

const HiredHero* Hires::Find(uint64_t roleId) const {
    const auto found = m_waiting.find(roleId);
    return found == m_waiting.end() ? nullptr : &found->second;
}

std::optional<HiredHero> Hires::Take(uint64_t roleId, int32_t lineUpKind) {
    const auto found = m_waiting.find(roleId);
    if (found == m_waiting.end() || found->second.lineUpKind != lineUpKind) return std::nullopt;
    HiredHero hero = std::move(found->second);
    m_waiting.erase(found);
    return hero;
}

}  // namespace localserver
