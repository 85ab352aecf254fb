#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/world/game_system.h"

namespace qo_lib {
class QoExpr;
}

class CGameCreature;
class CGameUser;

// The ids that a world gives to what it makes itself. A client holds its server's objects under the server's ids, so
// each end has its own range. Both stay below 2^31: scripts and events carry ids as ints.
struct SIdRange {
    uint32_t first;
    uint32_t last;
};
constexpr SIdRange kServerIds = {1, 0x3fffffff};
constexpr SIdRange kClientIds = {0x40000000, 0x7fffffff};

// Owns the game systems that the configuration lists, and every world object by its id.
//
// A destroyed object stays in memory until the end of the tick, even one that has left the world at once, so a handler
// may destroy the object that calls it. For longer than that keep ids, and look them up when they are needed.
class CGameWorld : public CGameObject {
    QO_CLASS(CGameWorld)

public:
    static constexpr int kSystemSlots = 40;  // index 0 is never given out

    bool Init(const qo_lib::QoIni& config, SIdRange ownIds = kServerIds);
    void Tick(uint32_t elapsedMs);
    void Exit();
    void OnTimer(uint32_t id) override;

    CGameSystemImp* GetGameSystem(int index) const;
    CGameSystemImp* GetGameSystem(std::string_view name) const;

    // An id of 0 asks for the next free one.
    CGameObject* CreateObject(uint16_t classId, uint32_t id, uint32_t param1, uint32_t param2);
    CGameUser* CreateUser();
    void DestroyObject(CGameObject* object, bool immediate = false);  // immediate: it leaves the world now
    void RealDestroyObject();  // ends and frees all the destroyed; not from a handler
    void UserQuit(CGameUser* user, int reason);
    // Whatever holds the new id is destroyed. A user stays registered.
    void ChangeObjectId(CGameObject& object, uint32_t id);
    uint32_t NextFreeId();  // uses it up; items take their ids here too

    CGameObject* FindObject(uint32_t id) const;  // also a destroyed one
    CGameCreature* FindCreature(uint32_t id) const;
    size_t GetObjectCount() const { return m_objects.size(); }

    // Users register themselves when they enter the world; only then are they ticked and found.
    void AddUser(CGameUser& user);
    void RemoveUser(CGameUser& user);
    CGameUser* FindUserByObjId(uint32_t id) const;
    CGameUser* FindUserByDbId(uint64_t id) const;
    CGameUser* FindUserByAccountIdSlow(uint64_t accountId) const;
    CGameUser* FindUserByAccountSerialSlow(std::string_view serial) const;

    int16_t GetUserLevelBp(CGameCreature* creature) const;  // what its level adds to the stamina cap

    // An object's class, id and creation parameters: enough for the other end to find or make it.
    static void WriteObject(const CGameObject& object, qo_lib::QoPacket& out);
    // Null, and the packet's error flag, for a damaged reference or one to something that is no "kind".
    CGameObject* ReadObject(qo_lib::QoPacket& in, bool& created,
                            const qo_lib::SRunTimeClass& kind = CGameObject::ClassRecord());
    static void WriteParam(uint32_t value, qo_lib::QoPacket& out);
    static void ReadParam(uint32_t& value, qo_lib::QoPacket& in);

private:
    void CreateSystem(const std::string& className, const std::string& name);
    void TickCreature(uint32_t elapsedMs);
    CGameObject* Enter(std::unique_ptr<qo_lib::QoObject> made, uint32_t id, uint32_t param1, uint32_t param2);
    void RemoveDestroyed();
    void Remove(CGameObject& object);
    void DestroyLeftovers();
    template <class Matches>
    CGameUser* FindUser(Matches matches) const;

    std::vector<std::unique_ptr<CGameSystemImp>> m_systems;  // the first has index 1
    std::unordered_map<std::string_view, CGameSystemImp*> m_systemsByName;
    std::unordered_map<uint32_t, std::unique_ptr<CGameObject>> m_objects;
    std::deque<CGameObject*> m_destroyed;                 // still in m_objects
    std::vector<std::unique_ptr<CGameObject>> m_removed;  // out of the world, but not freed yet
    std::map<uint32_t, CGameUser*> m_users;               // by object id
    std::unordered_map<uint64_t, CGameUser*> m_usersByDbId;
    SIdRange m_ownIds = kServerIds;
    uint32_t m_nextId = kServerIds.first;
    qo_lib::QoExpr* m_levelBp = nullptr;
};

CGameWorld* World();  // null before the start and after the exit

// Makes the world that World() gives and starts its systems. Also after a failure DestroyWorld ends it.
bool CreateWorld(const qo_lib::QoIni& config, SIdRange ownIds = kServerIds);
void DestroyWorld();

// The system of that name, or null when there is no world, no such system, or it is no T.
template <class T>
T* FindSystem(std::string_view name) {
    return World() ? ObjectCast<T>(World()->GetGameSystem(name)) : nullptr;
}
