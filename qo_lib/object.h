#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>
#include <vector>

namespace qo_lib {

class QoEventDefine;
class QoObject;

// What the running system knows about a class: its name, its base, its number on the wire (0 for none)
// and how to create an object of it (null for a class that is never created by name or number).
//
// There is one static record for each class, made by QO_DEFINE_CLASS. Records are compared by address.
struct SRunTimeClass {
    using Factory = std::unique_ptr<QoObject> (*)();

    // Registers the factory. The last record of a name or number is the one that creates the objects.
    SRunTimeClass(const char* className, const SRunTimeClass* baseClass, Factory createSelf, uint32_t classId);

    std::unique_ptr<QoObject> CreateObject() const;

    const SRunTimeClass* const base;
    const Factory factory;
    const uint32_t id;
    const char* const name;
};

// The root of all long-lived objects. They can be created by class name, asked for their type, and hear events.
//
// An object's event handlers end with it. Handlers of a class with QO_CLASS aren't called any more once
// the destructor of that class has run, even if a base's destructor sends the event.
class QoObject {
public:
    static const SRunTimeClass classQoObject;
    static const SRunTimeClass& ClassRecord() { return classQoObject; }

    // Null for a name or number that no class has registered.
    static std::unique_ptr<QoObject> CreateObject(const char* className);
    static std::unique_ptr<QoObject> CreateObject(uint32_t classId);

    QoObject() = default;
    QoObject(const QoObject&) = delete;
    QoObject& operator=(const QoObject&) = delete;
    virtual ~QoObject();

    bool IsKindOf(const char* className) const;
    bool IsKindOf(const SRunTimeClass& type) const;
    virtual const SRunTimeClass& GetRunTimeClassType() const { return classQoObject; }

private:
    friend class QoEventBroadcast;

    struct EventLink {
        QoEventDefine* event;
        uint32_t handler;
    };

    void AddEvent(QoEventDefine& event, uint32_t handler) { m_events.push_back({&event, handler}); }

    std::vector<EventLink> m_events;
};

}  // namespace qo_lib

// The first line in the body of a class derived from QoObject (the members after it are private):
//     class CGameUser : public CGameCreature {
//         QO_CLASS(CGameUser)
// and in its source file, with the base and the number on the wire, or without a factory:
//     QO_DEFINE_CLASS(CGameUser, CGameCreature, 1004)
//     QO_DEFINE_ABSTRACT_CLASS(CGameStage, qo_lib::QoObject)
#define QO_CLASS(Class)                                                \
public:                                                                \
    static const qo_lib::SRunTimeClass class##Class;                   \
    static const qo_lib::SRunTimeClass& ClassRecord() {                \
        return class##Class;                                           \
    }                                                                  \
    static std::unique_ptr<qo_lib::QoObject> CreateSelf();             \
    const qo_lib::SRunTimeClass& GetRunTimeClassType() const override; \
                                                                       \
private:

#define QO_DEFINE_CLASS(Class, Base, id)                    \
    std::unique_ptr<qo_lib::QoObject> Class::CreateSelf() { \
        return std::make_unique<Class>();                   \
    }                                                       \
    QO_DEFINE_CLASS_RECORD(Class, Base, &Class::CreateSelf, id)

#define QO_DEFINE_ABSTRACT_CLASS(Class, Base) QO_DEFINE_CLASS_RECORD(Class, Base, nullptr, 0)

#define QO_DEFINE_CLASS_RECORD(Class, Base, factory, id)                                        \
    static_assert(std::is_base_of_v<Base, Class>, #Class " does not derive from " #Base);       \
    const qo_lib::SRunTimeClass Class::class##Class(#Class, &Base::ClassRecord(), factory, id); \
    const qo_lib::SRunTimeClass& Class::GetRunTimeClassType() const {                           \
        return class##Class;                                                                    \
    }
