#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/model/creature/attributes.h"
#include "common/world/game_object.h"
#include "qo_lib/vertex.h"

class CAction;
class CAIObject;
class CGameUser;
class CMap;
class CObjectAction;
class RoundFightNpc;
struct SNpc;
struct SNpcEvent;

enum ECreType { kCreNone = 0, kCreUser = 1, kCreMonster = 2, kCreHero = 3 };

// The abilities of a creature, which effects can take away.
enum ECreState : int {
    kStateMove = 0,
    kStateSpare = 1,
    kStateRelease = 2,
    kStateBeHit = 3,  // can be targeted by hostile releases
    kStateTakeDamage = 4,
    kStateSkill = 5,  // any skill except the default attack
    kStateBigSkill = 6,
    kStateBeHelped = 7,  // can be targeted by friendly releases
    kStateCount
};

// The bits of a network form's mode.
enum ESerializeFlag : int32_t {
    kSerializePlace = 0x01,
    kSerializeLevel = 0x02,
    kSerializeWealth = 0x04,
    kSerializeFury = 0x08,
    kSerializeAll = 0xff,
};

struct SHate {
    uint32_t id = 0;
    int32_t hate = 0;
};

// How skills and effects change the way in which a creature takes hits. Chances are in ten-thousandths.
struct SCombatTraits {
    int32_t phyImmuneRate = 0;
    int32_t magicImmuneRate = 0;
    int32_t furyPerDamage = 0;  // also in ten-thousandths
    float furyRemainder = 0;
    float furyRate = 1;
    uint8_t keepAlive = 0;  // how many effects keep its last hit point
    int32_t damageShield = 0;
};

// Everything that can stand on a battle map: the player's own character, heroes and monsters.
//
// The world owns it. Almost every change is announced by an event of creature_events.h, and a handler may do
// anything to the creature. A destroyed creature stays in memory, and on its map, until the world's tick ends.
class CGameCreature : public CGameObject, public qo_lib::QoLuaObject<CGameCreature> {
    QO_CLASS(CGameCreature)

public:
    static constexpr const char* kLuaClass = "CGameCreature";
    static constexpr int32_t kMaxFury = 1000;
    static constexpr int32_t kMaxWealth = 2'000'000'000;

    static void StaticInitScript(qo_lib::QoLuaScript& script);

    CGameCreature();
    ~CGameCreature() override;

    void OnDestroy() override;
    virtual void Tick(uint32_t elapsedMs);

    void Serialize(qo_lib::QoPacket& packet, int32_t flags) override;
    virtual void SerializeAppearance(qo_lib::QoPacket& packet, int32_t flags);  // what other players see
    virtual bool SerializeDatabase(qo_lib::QoPacket& /*packet*/) { return true; }

    // What it is.
    virtual bool IsUser() const { return false; }
    virtual bool IsNpc() const { return false; }
    virtual bool IsHero() const { return false; }
    virtual ECreType GetType() const { return kCreNone; }
    virtual uint64_t GetDbId() const { return 0; }
    virtual int GetColor(int* /*extra*/ = nullptr) const { return 0; }
    virtual uint32_t GetNpcId() const { return 0; }
    virtual const SNpc* GetNpcInfo() const { return nullptr; }
    virtual CGameUser* GetMaster() const { return nullptr; }
    virtual uint32_t GetDefaultAttackSkill() const { return 0; }
    virtual const SNpcEvent* FindEventFunc(const char* /*eventName*/) const { return nullptr; }
    virtual bool EventFlag_FBA() const { return false; }  // its script has been told about the first attack on it
    uint16_t GetLevel() const { return data.level; }

    // Where it is. Fights move along x.
    void EnterMap(CMap* map, float x, float y = 0, float z = 0, bool boss = false);
    void EnterMap(CMap* map, const qo_lib::QoVertex3& place);
    void LeaveMap();
    CMap* GetMap() const { return m_map; }
    uint32_t GetMapId() const;
    bool IsInServerWar() const;  // a fight between players, whose rules apply on both ends
    bool FollowsServer() const;  // such a fight, with another end that decides what happens
    bool IsInLBSWar() const;
    bool SetPosition(float x);  // false outside a map
    void SetDirection(float targetX);
    int GetPosX() const { return Truncate(position.x); }
    float GetMoveSpeed() const;  // units a millisecond

    CObjectAction& Action() const { return *m_action; }
    uint8_t GenerateActionId();
    uint8_t GenerateFlyId();

    // Its abilities. Each is a counter, so two stuns need two ends.
    bool HasState(ECreState state) const { return IsState(state) && m_states[state] > 0; }
    void State_Set(ECreState state, bool add, bool notify);
    void State_Clear(ECreState state);
    void State_LockEvent() { m_stateEventsLocked = true; }
    void State_UnlockEvent();
    int16_t State_ToShort() const;
    void State_FromShort(int16_t mask);

    // What controls it: an AI in a free fight, or its place in a lane fight until it leaves the map. It owns neither.
    CAIObject* GetAI() const { return m_ai; }
    virtual void SetAI(const std::string& /*kind*/) {}
    void ClearAI();
    RoundFightNpc* GetRoundAI() const { return m_roundAI; }
    void ClearRoundAI();
    // Tells a monster's script about an event. False when its row doesn't name the event.
    virtual bool OnMessage(const char* /*eventName*/, int32_t /*a*/ = 0, int32_t /*b*/ = 0, int32_t /*c*/ = 0) {
        return true;
    }

    // Its foes.
    void AddToHateList(CGameCreature* creature, int32_t hate, int kind);
    void RemoveFromHateList(CGameCreature* creature);
    const SHate* FindInHateList(const CGameCreature* creature) const;
    const std::vector<SHate>& GetHateList() const { return m_hates; }  // the most hated first
    void ClearHateList();
    CGameCreature* GetMaxHateTar();
    void SetCurrTar(CGameCreature* creature);
    CGameCreature* GetCurrTar();

    // Life and death. The damage becomes the part that has passed the shield, or -1 when the creature can't take any.
    void ReceiveDamage(int32_t& damage, CGameCreature* attacker, uint8_t reason);
    void AddDmgPreReceive(int32_t amount);
    void ReceiveHp(int32_t amount, CGameCreature* healer);
    void Die(CGameCreature* killer, uint8_t reason);
    void Revive(CGameCreature* reviver, float rate);
    virtual void ResumeInitState(bool /*refill*/, double /*factor*/ = 1.0) {}
    bool IsDead() const { return m_dead; }
    void SetDead(bool dead) { m_dead = dead; }  // restores a recorded value, without events
    uint32_t GetDeathTime() const { return m_deathTime; }
    int GetHpPercent() const;

    // Its possessions. Removing returns how much there was to remove.
    void AddFury(int32_t value);
    int32_t RemoveFury(int32_t value);
    void AddMoney(int32_t amount);
    int32_t RemoveMoney(int32_t amount);
    void AddDiamond(int32_t amount);
    int32_t RemoveDiamond(int32_t amount);
    virtual bool CanAddExp(int32_t /*amount*/) const { return false; }
    virtual int AddExp(int32_t /*amount*/, bool /*notify*/, bool /*flag*/) { return 0; }

    // Bonuses for one fight, with the codes of DealNpcAttrChange. Add each one, then apply all. They end when the
    // creature leaves the map.
    void AddFightTemp(uint8_t code, int32_t value);
    void AddFightTemp();
    void DelFightTemp();
    void DealNpcAttrChange(uint8_t code, int32_t value);

    // Each of these sends its event.
    virtual void OnEnterWorld();
    virtual void OnPostEnterWorld();
    virtual void OnPostEnterWorldOK();
    virtual void OnLeaveWorld(int code);
    virtual void OnEnterMap(CMap* map, bool boss);
    virtual void OnLeaveMap(CMap* map);
    virtual void OnMove();
    virtual void OnDoAttack(CGameCreature* target);
    virtual void OnBeAttacked(CGameCreature* attacker);
    virtual void OnKill(CGameCreature* victim);
    virtual void OnDead(CGameCreature* killer, uint8_t reason);
    virtual void OnRevive(CGameCreature* reviver, float rate);
    virtual void OnRecvDamage(CGameCreature* attacker, int32_t damage);
    virtual void OnRecvHp(CGameCreature* healer, int32_t amount);
    virtual void OnActionBegin(CAction* action);
    virtual void OnActionEnd(CAction* action);
    virtual void OnActionUpdate(CAction* action);
    virtual void OnMoneyUpdate(int32_t change);
    virtual void OnDiamondUpdate(int32_t change);
    virtual void OnLevelUp(bool notify, bool flag, uint16_t oldLevel, uint16_t newLevel, uint16_t oldStamina,
                           uint16_t newStamina);
    virtual void OnStateChanged(ECreState state, bool on, bool notify);
    void OnFuryUpdate(int32_t change);
    void OnShowAttribChanged(int which);

    virtual void SysMsg(const char* /*text*/, uint8_t /*kind*/) {}

    std::string name;
    SCreData data;
    SCombatTraits traits;
    qo_lib::QoVertex3 position;   // SetPosition keeps it on the map and tells the display
    qo_lib::QoVertex3 direction;  // x is +1 or -1
    bool keepCorpse = true;
    bool usesCooldown = true;
    int32_t leaveWorldCode = 0;

protected:
    static bool AddWealth(int32_t& held, int32_t amount);  // up to kMaxWealth; false when nothing was added

    virtual void OnBeforeLeaveMap() {}
    virtual void OnShieldBroken() {}

    CAIObject* m_ai = nullptr;

private:
    friend class CAIObject;
    friend class RoundFightNpc;

    struct SFightBonus {
        int32_t noted = 0;
        int32_t applied = 0;
    };

    static bool IsState(ECreState state) { return state >= 0 && state < kStateCount; }

    void StopWalking();
    void GainFuryFromDamage(int32_t damage);
    void ChooseTarget();

    CMap* m_map = nullptr;
    bool m_leavingMap = false;
    std::unique_ptr<CObjectAction> m_action;
    RoundFightNpc* m_roundAI = nullptr;
    std::vector<SHate> m_hates;
    uint32_t m_targetId = 0;
    std::array<int32_t, kStateCount> m_states;
    bool m_stateEventPending = false;
    bool m_stateEventsLocked = false;
    uint8_t m_lastActionId = 0;
    uint8_t m_lastFlyId = 0;
    bool m_dead = false;
    uint32_t m_deathTime;
    std::map<uint8_t, SFightBonus> m_fightBonuses;
};
