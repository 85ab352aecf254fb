/*
 * Plays a lane fight round by round, either live or from a record. In its turn a fighter first
 * takes one waiting damage, then one waiting step, and only in a live room without a step does it
 * decide for itself. Records that are taken move from pending to played. Writing sends the played
 * ones and reading fills the pending ones, which is how a live fight turns into a replay.
 */
#include "common/battle/round/round_fight.h"

#include <algorithm>

#include "common/battle/round/round_fighter.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/record/record_io.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine EVENT_ROUND_FIGHT_SHOW_DMG("EVENT_ROUND_FIGHT_SHOW_DMG", "pp");

// The same statement reads and writes, so the order of the fields is the format of the record.
void RoundFightStep::Serialize(QoPacket& packet) {
    packet << round << fighterId << value << param1 << param2;
}

void RoundFightDmg::Serialize(QoPacket& packet) {
    packet << round << fighterId << hp << fury;
    damage.Serialize(packet);
}

template <class Record>
const Record* RoundFightInfo::STrack<Record>::Take(uint32_t fighterId, int16_t round) {
    // Overdue records still count, but a turn takes only one: two hits added in round 5 after the
    // fighter's turn are played in rounds 6 and 7.
    for (auto record = pending.begin(); record != pending.end() && record->round <= round; ++record) {
        if (record->fighterId != fighterId) continue;
        played.push_back(*record);
        pending.erase(record);
        // Points into played, so it is only good until the next record is taken from this track.
        return &played.back();
    }
    return nullptr;
}

template <class Record>
void RoundFightInfo::STrack<Record>::Rewind() {
    pending.insert(pending.begin(), played.begin(), played.end());
    played.clear();
}

template <class Record>
void RoundFightInfo::STrack<Record>::Serialize(QoPacket& packet) {
    SerializeList<int16_t>(packet, packet.IsReading() ? pending : played);
}

RoundFightInfo::RoundFightInfo() = default;

RoundFightInfo::RoundFightInfo(QoPacket& in) : m_mode(kReplay) {
    _Serialize(in);
}

RoundFightInfo::~RoundFightInfo() = default;

bool RoundFightInfo::_Serialize(QoPacket& packet) {
    packet << result << m_state;
    m_steps.Serialize(packet);
    m_damages.Serialize(packet);
    SerializeList<int16_t>(packet, m_fighters, [&](std::unique_ptr<RoundFightNpc>& fighter) {
        if (!fighter) fighter = std::make_unique<RoundFightNpc>(*this);
        fighter->Serialize(packet);
    });
    return !packet.IsError();
}

// Ids count up from 1 in the order of adding. Records find their fighter by this id, so a
// different order would give hits to the wrong npc.
RoundFightNpc& RoundFightInfo::AddNpc(CGameNpc& npc, uint8_t side) {
    return *m_fighters.emplace_back(std::make_unique<RoundFightNpc>(*this, m_nextFighterId++, npc, side));
}

RoundFightNpc* RoundFightInfo::GetFight(const CGameNpc& npc) const {
    RoundFightNpc* fighter = npc.GetRoundAI();
    // The npc may be fighting in another room, whose fighter must not be handed out here.
    return fighter && &fighter->GetRoom() == this ? fighter : nullptr;
}

void RoundFightInfo::SetUserMovePos(const CGameNpc& npc, float x) {
    RoundFightNpc* fighter = GetFight(npc);
    if (!fighter || !npc.GetMap()) return;
    npc.GetMap()->CheckValidCoord(x);
    fighter->moveTargetX = Truncate(x);
}

void RoundFightInfo::ReleaseNpcs() {
    for (const auto& fighter : m_fighters) fighter->NpcLeave();
}

void RoundFightInfo::AddDmg(const RoundFightNpc& fighter, const SDamageData& damage) {
    const CGameNpc* npc = fighter.GetNpc();
    if (!npc) return;
    m_damages.pending.push_back(
        {m_round, fighter.fightId, static_cast<uint32_t>(npc->data.hp), static_cast<uint16_t>(npc->data.fury), damage});
}

void RoundFightInfo::AddStep(const RoundFightNpc& fighter, uint8_t value) {
    m_steps.pending.push_back({m_round, fighter.fightId, value});
}

void RoundFightInfo::update(uint32_t elapsedMs) {
    // Stops at UINT32_MAX instead of wrapping, which would start the clock again.
    m_elapsed += std::min(elapsedMs, UINT32_MAX - m_elapsed);
    if (m_elapsed >= timeLimit) {
        m_state = kOver;
        return;
    }
    // A late room catches up by one round per call. The cap keeps m_round from overflowing.
    if (m_round >= std::min<int64_t>(m_elapsed / kRoundTime, INT16_MAX)) return;
    ++m_round;
    // Creatures that are summoned during this round wait for the next one. Otherwise creatures that keep summoning
    // others would never let the round end.
    const size_t count = m_fighters.size();
    // By index, because a summon may grow the vector during a turn.
    for (size_t i = 0; i < count; ++i) PlayTurn(*m_fighters[i]);
}

void RoundFightInfo::PlayTurn(RoundFightNpc& fighter) {
    // Fighters read from a packet have no npc. Leaving before any record is taken saves it for the
    // added fighter with the same id.
    if (!fighter.GetNpc()) return;
    if (const RoundFightDmg* damage = GetFightDmg(fighter.fightId)) Do_Dmg(*fighter.GetNpc(), *damage);
    // The step is taken first in both modes, so a replay marks it as played too.
    if (!GetFightStep(fighter.fightId) && m_mode == kLive) fighter.Do_Ai();
}

// A live npc is ahead of its record. Setting it back would undo the hits and costs since then.
void RoundFightInfo::Do_Dmg(CGameNpc& npc, RoundFightDmg record) const {
    if (m_mode == kReplay) {
        npc.data.hp = static_cast<int32_t>(record.hp);
        npc.data.fury = record.fury;
    }
    Broadcast(EVENT_ROUND_FIGHT_SHOW_DMG, static_cast<CGameCreature*>(&npc), &record.damage);
}

void RoundFightInfo::CountResult() {
    while (!IsOver()) update(kRoundTime);
}

void RoundFightInfo::Reload() {
    m_steps.Rewind();
    m_damages.Rewind();
}
