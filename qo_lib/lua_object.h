#pragma once

#include <cstring>
#include <memory>

namespace qo_lib {

// What scripts and QoLuaVar values hold in place of a game object. It outlives the object and then knows
// that the object is gone.
struct QoLuaReference {
    void* object;  // null after the object's end
    const char* className;

    template <class T>
    T* As() const {
        return std::strcmp(className, T::kLuaClass) == 0 ? static_cast<T*>(object) : nullptr;
    }
};

// Base of every class T whose objects are handed to scripts. T also names itself for them:
//
//     class CShop : public QoLuaObject<CShop> {
//     public:
//         static constexpr const char* kLuaClass = "CShop";
//
// An object may die at any time: its tables, in however many scripts, then lead nowhere, and a new object
// at the same address gets a table of its own.
template <class T>
class QoLuaObject {
public:
    const std::shared_ptr<QoLuaReference>& GetLuaReference() {
        if (!m_reference) {
            m_reference = std::make_shared<QoLuaReference>(QoLuaReference{static_cast<T*>(this), T::kLuaClass});
        }
        return m_reference;
    }

protected:
    QoLuaObject() = default;
    QoLuaObject(const QoLuaObject&) {}  // a copy is another object
    QoLuaObject& operator=(const QoLuaObject&) { return *this; }
    ~QoLuaObject() {
        if (m_reference) m_reference->object = nullptr;
    }

private:
    std::shared_ptr<QoLuaReference> m_reference;  // made when a script first sees the object
};

}  // namespace qo_lib
