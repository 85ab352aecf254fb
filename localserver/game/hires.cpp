/*
 * Keeps the hired heroes in one list for each role until a fight takes them. Give and Renew both
 * stamp the time and leave their hero at the back, and Take looks at nothing but the back, so the
 * order of the list decides who goes along. Take erases a list with its last hero and relies on
 * the lists it finds having at least one.
 */
#include "localserver/game/hires.h"

#include <algorithm>
#include <utility>

#include "common/model/record/record_io.h"
#include "common/world/game_host.h"

namespace localserver {
namespace {

constexpr uint32_t kGoesAlongWithin = 5;  // seconds

auto IsHeroOf(uint64_t memberId, uint32_t heroId) {
    return [=](const HiredHero& hero) { return hero.memberId == memberId && hero.heroId == heroId; };
}

const FeatureEntry g_hires("hires", Make<Hires>);

}  // namespace

bool HiredHero::Serialize(QoPacket& packet) {
    // The call time isn't stored. A hero that has been loaded again still waits, but Take won't
    // hand it out until Renew sets a new time.
    packet << lineUpKind << memberId << heroId << combat;
    SerializeBytes(packet, data);
    return !packet.IsError();
}

bool Hires::Group::Serialize(QoPacket& packet) {
    SerializeList<uint8_t>(packet, heroes);
    return !packet.IsError();
}

void Hires::Give(uint64_t roleId, HiredHero hero) {
    constexpr size_t kMostWaiting = 20;
    hero.callTime = GetServerTime();
    std::vector<HiredHero>& heroes = m_waiting[roleId].heroes;
    heroes.push_back(std::move(hero));
    // The 21st hero pushes out the one at the front, which has gone longest without being given or
    // renewed.
    if (heroes.size() > kMostWaiting) heroes.erase(heroes.begin());
}

bool Hires::Renew(uint64_t roleId, uint64_t memberId, uint32_t heroId, int32_t lineUpKind) {
    const auto group = m_waiting.find(roleId);
    if (group == m_waiting.end()) return false;
    std::vector<HiredHero>& heroes = group->second.heroes;
    const auto found = std::find_if(heroes.begin(), heroes.end(), IsHeroOf(memberId, heroId));
    if (found == heroes.end()) return false;
    found->lineUpKind = lineUpKind;
    found->callTime = GetServerTime();
    // Moves the found hero to the back and keeps the others in order: A, B, C becomes B, C, A when
    // A is renewed.
    std::rotate(found, found + 1, heroes.end());
    return true;
}

size_t Hires::CountWaiting(uint64_t roleId) const {
    const auto group = m_waiting.find(roleId);
    return group == m_waiting.end() ? 0 : group->second.heroes.size();
}

bool Hires::IsWaiting(uint64_t roleId, uint64_t memberId, uint32_t heroId) const {
    const auto group = m_waiting.find(roleId);
    if (group == m_waiting.end()) return false;
    const std::vector<HiredHero>& heroes = group->second.heroes;
    return std::any_of(heroes.begin(), heroes.end(), IsHeroOf(memberId, heroId));
}

std::optional<HiredHero> Hires::Take(uint64_t roleId, int32_t lineUpKind) {
    const auto group = m_waiting.find(roleId);
    if (group == m_waiting.end()) return std::nullopt;
    std::vector<HiredHero>& heroes = group->second.heroes;
    // The limit itself still counts: a hero called at second 100 goes along at 105 but not at 106.
    // A hero that is too late or meant for another kind of fight stays in the list.
    const bool isCalled = GetServerTime() - heroes.back().callTime <= kGoesAlongWithin;
    if (!isCalled || heroes.back().lineUpKind != lineUpKind) return std::nullopt;
    HiredHero hero = std::move(heroes.back());
    heroes.pop_back();
    if (heroes.empty()) m_waiting.erase(group);
    return hero;
}

}  // namespace localserver
