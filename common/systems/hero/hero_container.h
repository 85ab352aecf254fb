#pragma once

#include <cstdint>
#include <vector>

#include "common/world/wire.h"
#include "qo_lib/event.h"

namespace qo_lib {
class QoDict;
}

class CGameNpc;
class CGameUser;

extern qo_lib::QoEventDefine EVENT_HERO_ADDED;  // user, hero, index
// (user) The player's heroes are new objects, without the marks that features had put on them. It is sent when the
// whole user has been read and is valid: at entry, reconnect, switch and every complete update, and when a server has
// loaded the player.
extern qo_lib::QoEventDefine EVENT_ROSTER_READ;

// Which hero is lent to the player for a stage, and which have been: each is lent only once.
struct SHelpHero {
    enum EAdvice { kKeep, kAskForOne, kDrop };

    bool IsFinishHelp(int64_t heroNpcId) const { return lent.Test(heroNpcId); }
    void AddHelpHeroRecord(int64_t heroNpcId) { lent.Set(heroNpcId); }

    int ScriptHelpNpc(uint32_t userObjId, uint32_t battleId) const;  // an EAdvice

    uint32_t npcId = 0;
    uint32_t stage = 0;
    SBitSet<1024> lent;  // by npc id
};

// The player's heroes in the order in which they were added, at most one for each npc id, and the help hero beside
// them.
//
// The world owns the heroes, and the roster has them destroyed when it is cleared. It keeps their object ids, so a
// hero that somebody else destroys leaves an empty place.
class CHeroContainer {
public:
    static constexpr int kMaxHeroes = 128;
    static constexpr int kHelpHeroIndex = 999;

    explicit CHeroContainer(CGameUser* user) : m_user(user) {}
    CHeroContainer(const CHeroContainer&) = delete;
    CHeroContainer& operator=(const CHeroContainer&) = delete;
    ~CHeroContainer() { ClearHero(); }

    int GetHeroCount() const { return static_cast<int>(m_heroIds.size()); }
    CGameNpc* GetHero(int index) const;
    std::vector<CGameNpc*> Heroes() const;  // without the help hero

    // These two find the help hero too.
    CGameNpc* FindHero(uint32_t objId, int* index = nullptr) const;
    CGameNpc* FindHeroIns(uint32_t objId) const { return FindHero(objId); }
    CGameNpc* FindHeroByIndex(uint32_t npcId) const;

    int GetHeroNumByColor(int lowest, int bound) const;  // lowest <= colour level < bound
    bool HaveColorEquip() const;
    bool HaveJinhua() const;  // one has the soul stones for its next star

    // A refused hero is the caller's to destroy. The second looks for no like, gives no bonus and sends no event.
    bool AddHero(CGameNpc* hero, int* index = nullptr);
    bool _AddHero(CGameNpc* hero, int* index = nullptr);
    void SetHelpHero(CGameNpc* hero);  // destroys the previous one; null for none
    void ClearHero();
    void Destroy() { ClearHero(); }

    void RefreshBonuses() const;  // every hero then carries what each CRosterBonus says, once
    // for code that has read the whole user: gives the bonuses, then sends EVENT_ROSTER_READ
    void OnRead() const;

    // Reading creates new heroes, but a hero on a map stays unchanged in its fight.
    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);
    bool SerializeVersion(qo_lib::QoPacket& packet, uint8_t version);
    bool Save(qo_lib::QoDict& record);
    bool Load(qo_lib::QoDict& record);

    SHelpHero help;

private:
    enum class EForm { kNetwork, kStorage };

    std::vector<uint32_t> ReleaseFighters();
    static CGameNpc* ReadHero(qo_lib::QoPacket& in, EForm form);
    static bool WriteHero(CGameNpc& hero, qo_lib::QoPacket& out, EForm form);

    void OnAddHero(CGameNpc* hero, int index) const;
    void Adopt(CGameNpc& hero) const;
    CGameNpc* Resolve(uint32_t objId) const;
    template <class Test>
    CGameNpc* Find(const Test& test, bool withHelpHero, int* index = nullptr) const;
    void SerializeBlock(qo_lib::QoPacket& block);
    bool SerializeHeroes(qo_lib::QoPacket& packet, EForm form);
    bool SerializeHelp(qo_lib::QoPacket& packet, EForm form);

    CGameUser* const m_user;
    std::vector<uint32_t> m_heroIds;
    uint32_t m_helpHeroId = 0;
};
