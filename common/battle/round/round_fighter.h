#pragma once

#include <cstdint>

namespace qo_lib {
class QoPacket;
}

class CGameNpc;
class CSkillInstance;
class RoundFightInfo;
struct SGameTarget;

// An npc's place in a lane fight. It also decides what the npc does in its turns.
//
// The npc and this object know each other until the npc leaves its map or the room ends. During that time the npc's
// cool-downs count in rounds.
class RoundFightNpc {
public:
    static constexpr int32_t kNoMoveTarget = -1;

    explicit RoundFightNpc(RoundFightInfo& room) : m_room(room) {}  // for a record, which has no npc
    RoundFightNpc(RoundFightInfo& room, uint32_t id, CGameNpc& npc, uint8_t ownSide);
    RoundFightNpc(const RoundFightNpc&) = delete;
    RoundFightNpc& operator=(const RoundFightNpc&) = delete;
    ~RoundFightNpc() { NpcLeave(); }

    void Serialize(qo_lib::QoPacket& packet);

    RoundFightInfo& GetRoom() const { return m_room; }
    CGameNpc* GetNpc() const { return m_npc; }
    RoundFightNpc& AddNpc(CGameNpc& summoned);  // on the side of this fighter
    void NpcLeave();

    void Do_Ai();
    CGameNpc* GetTarget() const;  // the nearest living opponent

    uint32_t npcId = 0;
    uint32_t objId = 0;
    uint32_t fightId = 0;
    uint8_t star = 0;
    uint8_t advance = 0;
    uint8_t side = 2;

    // The player's orders.
    bool autoBigSkill = false;
    bool bigSkillRequested = false;
    int32_t moveTargetX = kNoMoveTarget;

private:
    bool CanAct() const;
    bool CastRequestedSkill();
    bool WalkAsOrdered();
    CSkillInstance* CheckBigSkill(SGameTarget& target) const { return FindColorSkill(target, true); }
    CSkillInstance* CheckSkill(SGameTarget& target) const;  // the default attack comes last
    CSkillInstance* FindColorSkill(SGameTarget& target, bool big) const;
    bool CanUse(CSkillInstance* skill, SGameTarget& target) const;
    void UseSkill(CSkillInstance& skill, const SGameTarget& target);
    void Do_Move(const CGameNpc& opponent);

    RoundFightInfo& m_room;
    CGameNpc* m_npc = nullptr;
};
