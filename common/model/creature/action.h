#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace qo_lib {
class QoPacket;
}

class CGameCreature;
class CObjectAction;
struct SReleaseParam;

enum EAction : uint8_t {
    ACT_None,
    ACT_MoveTo,
    ACT_SetPos,
    ACT_Clear,
    ACT_PlayPose,
    ACT_PrePose,
    ACT_Lead,
    ACT_Launch,
    ACT_BeatenDown,
    ACT_HitPos,
    ACT_Max
};

struct SActionResult {
    uint32_t targetId = 0;
    bool hit = false;
    uint8_t actionId = 0;
};

// One thing that a creature does. Its holder owns it, and frees an ended one at the end of its Tick.
//
// Fill in its fields after CObjectAction::Set has returned it: it only begins with the next tick.
class CAction {
public:
    static constexpr uint8_t kFirstServerId = 128;  // the server's own actions aren't reported back to it

    explicit CAction(EAction actionType) : type(actionType) {}
    virtual ~CAction() = default;

    bool Serialize(qo_lib::QoPacket& packet);

    // This action as a T, or null when it is of another kind.
    template <class T>
    T* As() {
        return type == T::kType ? static_cast<T*>(this) : nullptr;
    }
    bool IsHitReaction() const { return type == ACT_BeatenDown || type == ACT_HitPos; }

    CObjectAction* owner = nullptr;
    const EAction type;
    uint8_t id = 0;
    bool running = true;
    // already true while its beginning is announced; stays false when it is replaced before its first tick
    bool initialised = false;
    EAction previousType = ACT_None;
    EAction nextType = ACT_None;
    uint32_t duration = 6000;
    uint32_t elapsed = 0;
    bool doing = false;

private:
    friend class CObjectAction;

    virtual void SerializeFields(qo_lib::QoPacket& /*packet*/) {}
    // Returning false from these two stops the action.
    virtual bool Begin(CGameCreature& /*creature*/) { return true; }
    virtual bool Advance(CGameCreature& /*creature*/, uint32_t /*elapsedMs*/) { return elapsed < duration; }
    virtual void End(CGameCreature& /*creature*/) {}
};

class CActionMoveTo : public CAction {
public:
    static constexpr EAction kType = ACT_MoveTo;
    CActionMoveTo() : CAction(kType) {}

    int8_t direction = 1;
    bool hasTarget = false;
    int16_t targetX = 0;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
    bool Advance(CGameCreature& creature, uint32_t elapsedMs) override;
    void FaceAhead(CGameCreature& creature) const;
};

class CActionSetPos : public CAction {
public:
    static constexpr EAction kType = ACT_SetPos;
    CActionSetPos() : CAction(kType) {}

    float x = 0;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
    bool Advance(CGameCreature& /*creature*/, uint32_t /*elapsedMs*/) override { return false; }
    void End(CGameCreature& creature) override;

    bool m_placed = false;
};

// Standing idle.
class CActionClear : public CAction {
public:
    static constexpr EAction kType = ACT_Clear;
    CActionClear() : CAction(kType) {}
};

class CActionPlayPose : public CAction {
public:
    static constexpr EAction kType = ACT_PlayPose;
    CActionPlayPose() : CAction(kType) {}

    std::string pose;
    bool loop = false;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Advance(CGameCreature& /*creature*/, uint32_t /*elapsedMs*/) override { return loop || elapsed < duration; }
};

// Preparing a skill. The creature keeps turning to its target.
class CActionPrePose : public CAction {
public:
    static constexpr EAction kType = ACT_PrePose;
    CActionPrePose() : CAction(kType) {}

    uint8_t kind = 0;  // of the release
    uint16_t skillId = 0;
    uint32_t targetId = 0;
    float faceToX = 0;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
    bool Advance(CGameCreature& creature, uint32_t elapsedMs) override;
};

class CActionRelease : public CAction {
public:
    using CAction::CAction;

    uint8_t kind = 0;  // of the release
    uint16_t skillId = 0;
    float faceToX = 0;
    std::vector<SActionResult> results;
    const SReleaseParam* releaseParam = nullptr;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
};

// Channelling a skill, until another action is set.
class CActionLead : public CActionRelease {
public:
    static constexpr EAction kType = ACT_Lead;
    CActionLead() : CActionRelease(kType) {}

private:
    bool Advance(CGameCreature& /*creature*/, uint32_t /*elapsedMs*/) override { return true; }
};

class CActionLaunch : public CActionRelease {
public:
    static constexpr EAction kType = ACT_Launch;
    CActionLaunch() : CActionRelease(kType) {}
};

// How a victim reacts to a hit.
class CActionHitReaction : public CAction {
public:
    using CAction::CAction;

    uint32_t hitId = 0;  // the attacker
};

// Being knocked back: a slide that slows down evenly.
class CActionBeatenDown : public CActionHitReaction {
public:
    static constexpr EAction kType = ACT_BeatenDown;
    CActionBeatenDown() : CActionHitReaction(kType) {}

    float slideToX = 0;
    bool heavy = false;
    bool sliding = false;
    float speed = 1;  // units a millisecond
    float deceleration = 0;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
    bool Advance(CGameCreature& creature, uint32_t elapsedMs) override;
    void End(CGameCreature& /*creature*/) override { sliding = false; }
};

// Flinching.
class CActionHitPos : public CActionHitReaction {
public:
    static constexpr EAction kType = ACT_HitPos;
    CActionHitPos() : CActionHitReaction(kType) {}

    bool flinching = false;

private:
    void SerializeFields(qo_lib::QoPacket& packet) override;
    bool Begin(CGameCreature& creature) override;
    void End(CGameCreature& /*creature*/) override { flinching = false; }
};

// Runs the actions of a creature, one at a time.
//
// In a fight on this device a hit reaction waits until the display shows the hit (OnAction), but at most a second.
// When the end of an action is announced, the action that replaces it is already the current one.
class CObjectAction {
public:
    explicit CObjectAction(CGameCreature& creature) : m_creature(creature) {}

    // Null when the creature can't do that now. With an id of 0 the creature chooses the next one.
    CAction* Set(EAction type, uint8_t id = 0);
    template <class T>
    T* Set(uint8_t id = 0) {
        return static_cast<T*>(Set(T::kType, id));
    }
    CActionMoveTo* SetMoveBy(int8_t direction, uint8_t id = 0);  // 0: towards the other side
    CActionMoveTo* SetMoveTo(int16_t x, uint8_t id = 0);
    CActionPlayPose* SetPlayPose(const std::string& pose, bool loop, uint8_t id = 0);
    CActionSetPos* SetSetPos(float x, uint8_t id = 0);
    void UpdateMoveTo(int16_t x);
    void UseIdOnce(uint8_t id) { m_nextId = id; }  // for the next action that needs an id; 0 for none

    CGameCreature& GetCreature() const { return m_creature; }
    CAction* GetCurAction() const { return m_current.get(); }
    EAction GetCurActionType() const { return m_current ? m_current->type : ACT_None; }
    uint8_t GetCurActionId() const { return m_current ? m_current->id : 0; }

    void OnAction(uint32_t hitId, const SActionResult& result = {});  // that creature's hit lands
    void SetDoing();
    void Interrupt();  // ends an action with a higher priority than standing idle, and drops a waiting hit reaction

    void Tick(uint32_t elapsedMs);
    void Destroy();
    bool Serialize(qo_lib::QoPacket& packet);

private:
    std::unique_ptr<CAction> Create(EAction type, uint8_t id);
    bool Accepts(EAction type) const;
    CAction* _SetAction(std::unique_ptr<CAction> action);
    CAction* Replace(std::unique_ptr<CAction> action);
    CAction* Cache(std::unique_ptr<CAction> action);
    void _ActionInit(CAction& action);
    void _ActionTick(CAction& action, uint32_t elapsedMs);
    void _ActionUninit(std::unique_ptr<CAction> next = nullptr);  // of the current action

    CGameCreature& m_creature;
    std::unique_ptr<CAction> m_current;
    uint8_t m_nextId = 0;
    std::unique_ptr<CAction> m_cached;
    uint32_t m_cachedAt = 0;
    std::vector<std::unique_ptr<CAction>> m_ended;
};
