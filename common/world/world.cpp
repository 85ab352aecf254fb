/*
 * Runs the world from start to exit. Init builds the systems that the configuration lists and
 * starts them in that order, Tick drives them and the registered users, and Exit takes it all down
 * in reverse. One map owns the objects by id, while the user maps hold plain pointers into it.
 * Destroying goes in steps: DestroyObject marks and queues, Remove takes the object out of the
 * map, and RealDestroyObject frees it at the end of the tick. WriteObject and ReadObject carry
 * references to objects between the two ends.
 */
#include "common/world/world.h"

#include <algorithm>
#include <utility>

#include "common/data/resources.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/wire.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

using qo_lib::qoLog;
using qo_lib::QoObject;
using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameWorld, CGameObject, 1002)

namespace {

constexpr uint32_t kStatusTimer = 101;
constexpr uint32_t kStatusPeriod = 60000;

// These numbers go over the wire in front of a parameter, so their order has to stay the same at
// both ends.
enum ParamTag : uint8_t { kZero, kByte, kWord, kDword };

std::unique_ptr<CGameWorld> g_world;

// Ownership moves on only when the cast succeeds. Otherwise the argument still holds the object
// and frees it on return.
template <class T>
std::unique_ptr<T> OwnAs(std::unique_ptr<QoObject> object) {
    return std::unique_ptr<T>(ObjectCast<T>(object.get()) ? static_cast<T*>(object.release()) : nullptr);
}

// Number decides how many bytes leave the packet; the result is then widened to 32 bits.
template <class Number>
uint32_t ReadAs(QoPacket& in) {
    Number number = 0;
    in << number;
    return number;
}

}  // namespace

// The id range and the level expression are set before the systems, which may already create
// objects while they start. After a failure the later systems remain created but not started, and
// Exit still calls them, so a system's Exit must cope with an Init that has not run.
bool CGameWorld::Init(const qo_lib::QoIni& config, SIdRange ownIds) {
    m_ownIds = ownIds;
    m_nextId = ownIds.first;
    m_levelBp = GameExpr()->AnalyseExpr(GetLevelBp().c_str());

    const qo_lib::QoSection* systems = config.FindSection("game_system");
    if (!systems) {
        qoLog().Error("the configuration has no section [game_system]");
        return false;
    }
    for (const qo_lib::QoEntry* entry = systems->FirstEntry(); entry; entry = systems->NextEntry()) {
        CreateSystem(entry->key, entry->value);
    }
    // A second pass, so that a system can find the others by name or index during its own Init.
    for (const auto& system : m_systems) {
        const int mistakes = qo_lib::CountMistakes();
        if (!system->Init(config)) {
            // A count that rose means that the system has already reported the cause, so this line
            // is just a notice. Without that it is the error itself, and no failed start goes
            // unreported.
            const bool isExplained = qo_lib::CountMistakes() != mistakes;
            const std::string fault = "Game System [" + system->GetName() + "] Init Failed";
            isExplained ? qoLog().Notice("%s", fault.c_str()) : qoLog().Error("%s", fault.c_str());
            return false;
        }
        qoLog().Info("Game System [%s] Init ok...", system->GetName().c_str());
    }
    return SetTimer(kStatusTimer, kStatusPeriod);
}

// The index is the position in m_systems plus one, as GetGameSystem(int) expects. With 39 systems
// present the next would get 40, which is refused. A refused entry is logged and skipped, and the
// following one takes its index.
void CGameWorld::CreateSystem(const std::string& className, const std::string& name) {
    auto system = OwnAs<CGameSystemImp>(QoObject::CreateObject(className.c_str()));
    const int index = static_cast<int>(m_systems.size()) + 1;
    if (!system || index >= kSystemSlots) {
        qoLog().Error("create game system failed, %s = %s", className.c_str(), name.c_str());
        return;
    }
    system->Register(name, index);
    // Registering comes first because the key is taken from GetName. When two systems share a
    // name, the first keeps the entry and the second is reached by index alone.
    m_systemsByName.emplace(system->GetName(), system.get());
    m_systems.push_back(std::move(system));
}

void CGameWorld::Tick(uint32_t elapsedMs) {
    for (const auto& system : m_systems) system->Tick(elapsedMs);
    TickCreature(elapsedMs);
    // Comes last, so pointers that handlers hold during this tick stay valid until they have
    // returned.
    RealDestroyObject();
}

void CGameWorld::TickCreature(uint32_t elapsedMs) {
    for (auto next = m_users.begin(); next != m_users.end();) {
        // Copies of the id and the pointer, since the entry may be gone after the tick. With users
        // 3, 5 and 9, if 5 lets 9 leave and 7 enter, the next one is 7. A newcomer with id 4 has
        // to wait for the next tick.
        const auto [id, user] = *next;
        user->Tick(elapsedMs);
        next = m_users.upper_bound(id);  // users may have entered and left
    }
}

void CGameWorld::Exit() {
    RealDestroyObject();
    // Users quit while the systems still run, for their leaving may need them.
    for (const auto& [id, user] : m_users) CGameHost::UserRealQuit(user, -1);
    RealDestroyObject();

    // Backwards, so a system that was made later ends before those that it may have relied on.
    while (!m_systems.empty()) {
        // It can still be found while it exits, and while the objects that it has destroyed go.
        CGameSystemImp& system = *m_systems.back();
        system.Exit();
        RealDestroyObject();
        qoLog().Info("Game System [%s] Exit Ok...", system.GetName().c_str());
        // The key is a view of the system's name, so the entry must go before the system does. The
        // comparison spares the entry of another system with the same name.
        if (GetGameSystem(system.GetName()) == &system) m_systemsByName.erase(system.GetName());
        // Freed at the end of this round, when the list no longer contains it. A lookup by index
        // from its destructor then gives null instead of a half-destroyed system.
        const std::unique_ptr<CGameSystemImp> last = std::move(m_systems.back());
        m_systems.pop_back();
    }

    // After the systems, which may still ask for a level value while they exit.
    if (m_levelBp) GameExpr()->DestroyExpr(std::exchange(m_levelBp, nullptr));
    // Counted before the leftovers go: these are the objects that neither a user nor a system has
    // taken along.
    qoLog().Info("object leak %d", static_cast<int>(m_objects.size()));
    DestroyLeftovers();
}

// Users first, since they take their heroes with them.
void CGameWorld::DestroyLeftovers() {
    // False sorts before true, so users come first and each group goes by ascending id. Ids are
    // kept instead of pointers because destroying one object may free others of the list; those
    // are then simply not found.
    std::vector<std::pair<bool, uint32_t>> order;
    for (const auto& [id, object] : m_objects) order.emplace_back(!ObjectCast<CGameUser>(object.get()), id);
    std::sort(order.begin(), order.end());
    for (const auto& [later, id] : order) {
        if (CGameObject* object = FindObject(id)) DestroyObject(object);
        RealDestroyObject();
    }
}

void CGameWorld::OnTimer(uint32_t) {
    qoLog().Info("game user = %d, obj = %d", static_cast<int>(m_users.size()), static_cast<int>(m_objects.size()));
}

CGameSystemImp* CGameWorld::GetGameSystem(int index) const {
    return index >= 1 && index <= static_cast<int>(m_systems.size()) ? m_systems[index - 1].get() : nullptr;
}

CGameSystemImp* CGameWorld::GetGameSystem(std::string_view name) const {
    const auto found = m_systemsByName.find(name);
    return found == m_systemsByName.end() ? nullptr : found->second;
}

// The object is null when the class is unknown or is no world object, when OnCreate refuses, or
// when the id is taken.
CGameObject* CGameWorld::CreateObject(uint16_t classId, uint32_t id, uint32_t param1, uint32_t param2) {
    return Enter(QoObject::CreateObject(classId), id, param1, param2);
}

CGameObject* CGameWorld::Enter(std::unique_ptr<QoObject> made, uint32_t id, uint32_t param1, uint32_t param2) {
    std::unique_ptr<CGameObject> object = OwnAs<CGameObject>(std::move(made));
    if (!object || ObjectCast<CGameWorld>(object.get())) return nullptr;

    // The id is set before OnCreate, which may need it, but the object enters the map afterwards.
    // During OnCreate a lookup of that id therefore does not find it.
    object->m_objId = id ? id : NextFreeId();
    if (!object->OnCreate(param1, param2)) return nullptr;
    // For a taken id try_emplace leaves the pointer unmoved, so the new object is freed on return,
    // without OnDestroy, and the holder stays as it was.
    const auto [place, isNew] = m_objects.try_emplace(object->m_objId, std::move(object));
    if (isNew) return place->second.get();
    qoLog().Error("CreateObject: object already exit!");
    return nullptr;
}

// Goes round the range: on a server 1 follows 0x3fffffff. Ids still in the map are skipped, also
// those of destroyed objects. A freed id returns only after a full round, so an old reference does
// not soon hit a new object.
uint32_t CGameWorld::NextFreeId() {
    uint32_t id = 0;
    do {
        id = m_nextId;
        m_nextId = id == m_ownIds.last ? m_ownIds.first : id + 1;
    } while (m_objects.count(id));
    return id;
}

CGameUser* CGameWorld::CreateUser() {
    CGameUser* user = ObjectCast<CGameUser>(CreateObject(CGameUser::ClassRecord().id, 0, 0, 0));
    // The timers start once the user has entered the object map. It is not in the user maps until
    // AddUser.
    if (user) user->StartTimers();
    return user;
}

// Without "immediate" the object can still be found by id until the queue is worked off. A second
// call is logged and does not queue it again, but with "immediate" it still brings the removal
// forward.
void CGameWorld::DestroyObject(CGameObject* object, bool immediate) {
    if (!object) return;
    if (object->m_destroyed) {
        qoLog().Error("DestroyObject: object already destroy! [%s]\n", object->GetRunTimeClassType().name);
    } else {
        object->m_destroyed = true;
        m_destroyed.push_back(object);
    }
    if (!immediate) return;

    // One that does not wait any more is being removed further up the stack.
    const auto waiting = std::find(m_destroyed.begin(), m_destroyed.end(), object);
    if (waiting == m_destroyed.end()) return;
    m_destroyed.erase(waiting);
    Remove(*object);
}

// Repeats until both lists are empty, because OnDestroy and destructors may destroy further
// objects. The exchange empties m_removed before the destructors run, so what they add goes into a
// fresh list.
void CGameWorld::RealDestroyObject() {
    while (!m_destroyed.empty() || !m_removed.empty()) {
        RemoveDestroyed();
        std::exchange(m_removed, {}).clear();  // a destructor may destroy others
    }
}

void CGameWorld::RemoveDestroyed() {
    while (!m_destroyed.empty()) {
        CGameObject* first = m_destroyed.front();
        // Off the queue before OnDestroy runs: an immediate DestroyObject from there then finds
        // nothing waiting and does not remove it twice.
        m_destroyed.pop_front();
        Remove(*first);
    }
}

// OnDestroy runs while the object is still in the map, so it can be looked up by id. Afterwards
// m_removed owns it, which keeps the pointers to it valid until RealDestroyObject.
void CGameWorld::Remove(CGameObject& object) {
    object.ClearTimer();
    object.OnDestroy();
    ForgetPlayer(&object);
    if (auto entry = m_objects.extract(object.m_objId)) m_removed.push_back(std::move(entry.mapped()));
}

void CGameWorld::UserQuit(CGameUser* user, int reason) {
    if (!user) return;
    // Before the destruction, so that OnDestroy can already see the reason.
    user->SetQuitReason(reason);
    DestroyObject(user);
}

// The object must be in the map. The old holder goes at once, because an insert under a taken key
// would fail and free the object that was to be renamed.
void CGameWorld::ChangeObjectId(CGameObject& object, uint32_t id) {
    if (id == object.m_objId) return;
    if (CGameObject* holder = FindObject(id)) DestroyObject(holder, true);

    if (auto user = m_users.extract(object.m_objId)) {
        user.key() = id;
        m_users.insert(std::move(user));
    }
    auto entry = m_objects.extract(object.m_objId);
    // The key and m_objId change together, since Remove finds the entry by m_objId.
    entry.key() = object.m_objId = id;
    m_objects.insert(std::move(entry));
}

CGameObject* CGameWorld::FindObject(uint32_t id) const {
    const auto found = m_objects.find(id);
    return found == m_objects.end() ? nullptr : found->second.get();
}

// Unlike FindObject, it passes over a creature that is already marked as destroyed.
CGameCreature* CGameWorld::FindCreature(uint32_t id) const {
    CGameCreature* creature = ObjectCast<CGameCreature>(FindObject(id));
    return creature && !creature->IsDestroyed() ? creature : nullptr;
}

// A user with the same database id as an earlier one takes over its entry.
void CGameWorld::AddUser(CGameUser& user) {
    m_users[user.GetObjId()] = &user;
    m_usersByDbId[user.GetDbId()] = &user;
}

void CGameWorld::RemoveUser(CGameUser& user) {
    m_users.erase(user.GetObjId());
    for (auto entry = m_usersByDbId.begin(); entry != m_usersByDbId.end();) {  // its id may have changed since
        // Compared by pointer, so an earlier user that leaves does not take away the entry of a
        // later one with the same id.
        entry = entry->second == &user ? m_usersByDbId.erase(entry) : std::next(entry);
    }
}

template <class Matches>
CGameUser* CGameWorld::FindUser(Matches matches) const {
    for (const auto& [id, user] : m_users) {
        if (matches(*user)) return user;
    }
    return nullptr;
}

CGameUser* CGameWorld::FindUserByObjId(uint32_t id) const {
    const auto found = m_users.find(id);
    return found == m_users.end() ? nullptr : found->second;
}

CGameUser* CGameWorld::FindUserByDbId(uint64_t id) const {
    const auto found = m_usersByDbId.find(id);
    return found == m_usersByDbId.end() ? nullptr : found->second;
}

CGameUser* CGameWorld::FindUserByAccountIdSlow(uint64_t accountId) const {
    return FindUser([&](const CGameUser& user) { return user.account.id == accountId; });
}

CGameUser* CGameWorld::FindUserByAccountSerialSlow(std::string_view serial) const {
    return FindUser([&](const CGameUser& user) { return user.account.serial == serial; });
}

int16_t CGameWorld::GetUserLevelBp(CGameCreature* creature) const {
    if (!creature) return 0;
    SExprContent content(creature);
    return static_cast<int16_t>(GameExpr()->GetExprInteger(m_levelBp, content));
}

// The order and widths must match ReadObject. With the parameters 0 and 300 it takes 2 + 4 + 1 + 3
// = 10 bytes.
void CGameWorld::WriteObject(const CGameObject& object, QoPacket& out) {
    WriteFields(out, static_cast<uint16_t>(object.GetRunTimeClassType().id), object.m_objId);
    WriteParam(object.m_param1, out);
    WriteParam(object.m_param2, out);
}

CGameObject* CGameWorld::ReadObject(QoPacket& in, bool& created, const qo_lib::SRunTimeClass& kind) {
    // They are removed but not freed, as callers may still hold pointers to them in this tick.
    RemoveDestroyed();  // none of them may shadow a new object with its id
    created = false;
    uint16_t classId = 0;
    uint32_t id = 0, param1 = 0, param2 = 0;
    in << classId << id;
    ReadParam(param1, in);
    ReadParam(param2, in);
    // Before the lookup, so a damaged reference neither matches nor ousts an object.
    if (in.IsError()) return nullptr;

    // The first parameter tells a hero apart from a monster that this end has created with the same id.
    CGameObject* known = FindObject(id);
    if (known && known->GetRunTimeClassType().id == classId && known->m_param1 == param1 && known->IsKindOf(kind)) {
        return known;
    }

    // Only a user replaces a user: anything else may be a part of the user's own form, which is still being read.
    std::unique_ptr<QoObject> made = QoObject::CreateObject(classId);
    const bool oustsUser = ObjectCast<CGameUser>(known) && !ObjectCast<CGameUser>(made.get());
    // Checked before the known object is destroyed, so a refused class costs nothing. If OnCreate
    // fails later, the known object is already gone and the packet is marked as damaged.
    if (made && made->IsKindOf(kind) && classId != classCGameWorld.id && !oustsUser) {
        DestroyObject(known, true);
        CGameObject* object = Enter(std::move(made), id, param1, param2);
        created = object != nullptr;
        if (created) return object;
    }
    in.SetError();
    return nullptr;
}

// Small values take fewer bytes: 0 takes one, 200 two, 300 three and 70000 five. The limits
// themselves go one size up, so 255 is sent as a word and 65535 as a dword.
void CGameWorld::WriteParam(uint32_t value, QoPacket& out) {
    if (value == 0) {
        out.WriteByte(kZero);
    } else if (value < UINT8_MAX) {
        WriteFields(out, uint8_t{kByte}, static_cast<uint8_t>(value));
    } else if (value < UINT16_MAX) {
        WriteFields(out, uint8_t{kWord}, static_cast<uint16_t>(value));
    } else {
        WriteFields(out, uint8_t{kDword}, value);
    }
}

void CGameWorld::ReadParam(uint32_t& value, QoPacket& in) {
    const uint32_t tag = ReadAs<uint8_t>(in);
    // A tag other than the first three is read as a dword.
    value = tag == kZero   ? 0
            : tag == kByte ? ReadAs<uint8_t>(in)
            : tag == kWord ? ReadAs<uint16_t>(in)
                           : ReadAs<uint32_t>(in);
}

CGameWorld* World() {
    return g_world.get();
}

bool CreateWorld(const qo_lib::QoIni& config, SIdRange ownIds) {
    DestroyWorld();
    // In place before Init, so that systems can use World() while they start.
    g_world = std::make_unique<CGameWorld>();
    return g_world->Init(config, ownIds);
}

void DestroyWorld() {
    // World() still gives the world during Exit, and null from the reset on.
    if (g_world) g_world->Exit();
    g_world.reset();
}
