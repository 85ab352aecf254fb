#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace engine {

// Base of everything that a Ref can hold: nodes, textures, listeners.
//
// An object starts with one reference, which MakeRef takes over, so a constructor may pass "this" on.
// The count isn't atomic: counted objects belong to the engine's thread.
class Counted {
public:
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    int ReferenceCount() const { return m_references; }

protected:
    Counted() = default;
    virtual ~Counted() = default;

private:
    template <class T>
    friend class Ref;

    void Keep() const { ++m_references; }
    void Drop() const;

    mutable int m_references = 1;
};

// The engine's only owning pointer. It can be made from a plain pointer at any time, because the count lives in the
// object: "const Ref<Node> alive(this);" keeps a node alive until the end of a call that may remove it.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_object(object) {
        if (m_object) m_object->Keep();
    }
    Ref(const Ref& other) : Ref(other.m_object) {}
    Ref(Ref&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(Ref<U> other) : m_object(std::exchange(other.m_object, nullptr)) {}
    ~Ref() {
        if (m_object) m_object->Drop();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* Get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }

    friend bool operator==(const Ref& a, const T* b) { return a.m_object == b; }
    friend bool operator!=(const Ref& a, const T* b) { return a.m_object != b; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.m_object == b.m_object; }
    friend bool operator!=(const Ref& a, const Ref& b) { return a.m_object != b.m_object; }

private:
    template <class U>
    friend class Ref;
    template <class U, class... Arguments>
    friend Ref<U> MakeRef(Arguments&&... arguments);

    T* m_object = nullptr;
};

// Makes a counted object. Create nodes with "create" instead, which also runs their hooks.
template <class T, class... Arguments>
Ref<T> MakeRef(Arguments&&... arguments) {
    Ref<T> object;
    object.m_object = new T(std::forward<Arguments>(arguments)...);
    return object;
}

}  // namespace engine
