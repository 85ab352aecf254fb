#pragma once

#include <cstring>
#include <memory>

namespace qo_lib {

// Scripts and QoLuaVar values hold this in place of a game object. It outlives the object and then knows that the
// object is gone.
struct QoLuaReference {
    void* object;  // null after the object's end
    const char* className;

    template <class T>
    T* As() const {
        return std::strcmp(className, T::kLuaClass) == 0 ? static_cast<T*>(object) : nullptr;
    }
};

// Base of every class T whose objects are passed to scripts. T also gives its name for scripts:
//
//     class CShop : public QoLuaObject<CShop> {
//     public:
//         static constexpr const char* kLuaClass = "CShop";
//
// An object may be destroyed at any time. Its tables in scripts then refer to nothing, and a new object
// at the same address gets its own table.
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
    QoLuaObject(const QoLuaObject&) {}  // a copy is a different object
    QoLuaObject& operator=(const QoLuaObject&) { return *this; }
    ~QoLuaObject() {
        if (m_reference) m_reference->object = nullptr;
    }

private:
    std::shared_ptr<QoLuaReference> m_reference;  // created when a script first sees the object
};

}  // namespace qo_lib
