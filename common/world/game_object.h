#pragma once

#include <cstdint>
#include <list>

#include "qo_lib/object.h"

namespace qo_lib {
class QoDict;
class QoPacket;
}  // namespace qo_lib

// The base of everything in the world: it has an id, two creation parameters and periodic timers.
//
// The world owns the objects that it creates. OnTimer may set, stop and clear any timer and destroy any object,
// including its own.
class CGameObject : public qo_lib::QoObject {
    QO_CLASS(CGameObject)

public:
    struct STimer {
        uint32_t id = 0;
        uint32_t period = 0;
        int64_t remaining = 0;
        bool alive = true;   // a stopped timer is removed by the next pass in which it is active
        bool active = true;  // an inactive one keeps its remaining time
    };

    CGameObject() = default;
    ~CGameObject() override;

    virtual void OnTimer(uint32_t /*id*/) {}
    virtual bool OnCreate(uint32_t param1, uint32_t param2);
    virtual void OnDestroy() {}
    virtual void Serialize(qo_lib::QoPacket& /*packet*/, int32_t /*mode*/) {}  // failure is the packet's error flag
    virtual bool Load(qo_lib::QoDict* /*record*/) { return true; }
    virtual bool Save(qo_lib::QoDict* /*record*/) { return true; }

    uint32_t GetObjId() const { return m_objId; }
    uint32_t GetParam1() const { return m_param1; }
    bool IsDestroyed() const { return m_destroyed; }  // and waiting for the end of the world's tick

    bool SetTimer(uint32_t id, uint32_t periodMs);  // a period of 0 stops it
    bool StopTimer(uint32_t id);
    bool ActiveTimer(uint32_t id, bool on);
    STimer* FindTimer(uint32_t id);
    int UpdateTimer(uint32_t elapsedMs);  // how many are running
    void ClearTimer();

    // One pass over the timers of all objects, in the order in which the objects got their first.
    static void UpdateTimerObject(uint32_t elapsedMs);
    static uint32_t GetNextObjId();  // 1, 2, ...; the world has ids of its own

private:
    friend class CGameWorld;
    struct Pass;

    static void AddTimerObject(CGameObject& object);
    static void RemoveTimerObject(CGameObject& object);

    std::list<STimer> m_timers;
    Pass* m_pass = nullptr;  // the innermost one that walks m_timers
    uint32_t m_param1 = 0;
    uint32_t m_param2 = 0;
    uint32_t m_objId = 0;
    bool m_destroyed = false;
    bool m_listed = false;
    CGameObject* m_previousTimed = nullptr;
    CGameObject* m_nextTimed = nullptr;
};

// The object as a T, or null when it is none.
template <class T>
T* ObjectCast(qo_lib::QoObject* object) {
    return object && object->IsKindOf(T::ClassRecord()) ? static_cast<T*>(object) : nullptr;
}
