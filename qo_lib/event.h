#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "qo_lib/object.h"

namespace qo_lib {

// One argument of an event, in a cell the size of a pointer: a number of up to 32 bits, a float or a pointer.
//
// A pointer arrives exactly as it was sent, so send an object as the type that the handlers expect.
class QoArg {
public:
    // 'p' for pointers and texts, 'f' for floats, 'i' for all other numbers.
    template <class T>
    static constexpr char Kind();

    QoArg() = default;
    template <class T>
    QoArg(T value);
    template <class T>
    T As() const;

private:
    uintptr_t m_bits = 0;
};

// A named event: one static object, with a letter for each argument:
//     p pointer   s text   i int   d unsigned int   w unsigned short   c character or byte   b bool   f float
//
// It lists its handlers in calling order. It can be used before and after main, because it needs neither
// a constructor nor a destructor to run.
class QoEventDefine {
public:
    constexpr QoEventDefine(const char* eventName, const char* eventSignature)
        : name(eventName), signature(eventSignature) {}

    void DelForId(uint32_t number);  // for the destructor of the handler's object

    const char* const name;
    const char* const signature;

private:
    friend class QoEventBroadcast;

    struct Handler {
        uint32_t number;
        QoObject* object;
        void (*call)(const Handler& handler, const QoArg* cells);
        unsigned char member[2 * sizeof(void*)];  // the pointer to the member function
    };

    // An event that is currently being sent. Handlers may be added and removed in the meantime, so it remembers its
    // place by index.
    struct Walk {
        explicit Walk(QoEventDefine& sent);
        ~Walk();

        QoEventDefine& event;
        Walk* const outer;
        const uint32_t newest;  // a handler registered later waits for the next time
        size_t next = 0;
    };

    bool IsBefore(uint32_t a, uint32_t b) const;
    std::vector<Handler>::iterator FindPlace(uint32_t number) const;
    void Add(const Handler& handler);
    void Notify(const QoArg* cells);
    void Grow();

    std::vector<Handler>* m_handlers = nullptr;  // created with the first handler, never freed
    Walk* m_walk = nullptr;                      // the innermost one
    uint32_t m_newest = 0;
    uint32_t m_bucketCount = 193;
};

// Connects events with the objects that handle them. Sending simply calls each handler, one after
// the other, without allocating. For the main thread only.
//
// A handler may destroy any object, register handlers and send events, including the same one. A destroyed object
// isn't called any more, and a new handler is called from the next time on.
class QoEventBroadcast {
public:
    static constexpr size_t kMaxArguments = 8;

    bool Init() { return true; }

    // Calls the member function on the object whenever the event is sent, until the object is destroyed. The function
    // may take fewer arguments than are sent, and gets 0 or null for additional ones. False, with GetError, when its
    // parameters can't hold the event's arguments or another event has the name.
    template <class T, class C, class R, class... Args>
    bool RegisterEventNotify(QoEventDefine* event, T* object, R (C::*member)(Args...));

    // False, without any call, when the number of arguments isn't 0 and differs from the event's.
    template <class... Args>
    bool SendEvent(QoEventDefine* event, Args... args);

    uint32_t GetNextId() const { return m_lastId + 1; }
    const char* GetError() const { return m_error.c_str(); }

private:
    using Handler = QoEventDefine::Handler;

    template <class T, class R, class... Args, size_t... I>
    static void Call(const Handler& handler, const QoArg* cells, std::index_sequence<I...>);

    bool Register(QoEventDefine* event, Handler handler, const char* parameterKinds);
    bool CheckSendEvent(const QoEventDefine* event, size_t count) const;
    bool Send(QoEventDefine* event, const QoArg* cells, size_t count);

    std::unordered_map<std::string, const QoEventDefine*> m_events;
    std::string m_error;
    uint32_t m_lastId = 0;
};

QoEventBroadcast& eventBroadcast();

template <class T>
constexpr char QoArg::Kind() {
    static_assert(std::is_pointer_v<T> || std::is_null_pointer_v<T> || std::is_same_v<T, float> ||
                      ((std::is_integral_v<T> || std::is_enum_v<T>)&&sizeof(T) <= 4),
                  "an event carries pointers, floats and numbers of up to 32 bits");
    if constexpr (std::is_pointer_v<T> || std::is_null_pointer_v<T>) return 'p';
    return std::is_same_v<T, float> ? 'f' : 'i';
}

template <class T>
QoArg::QoArg(T value) {
    if constexpr (Kind<T>() == 'p') {
        m_bits = reinterpret_cast<uintptr_t>(value);
    } else if constexpr (Kind<T>() == 'f') {
        std::memcpy(&m_bits, &value, sizeof(value));
    } else {
        m_bits = static_cast<uintptr_t>(value);
    }
}

template <class T>
T QoArg::As() const {
    if constexpr (Kind<T>() == 'p') {
        return reinterpret_cast<T>(m_bits);
    } else if constexpr (Kind<T>() == 'f') {
        T value;
        std::memcpy(&value, &m_bits, sizeof(value));
        return value;
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(static_cast<std::underlying_type_t<T>>(m_bits));
    } else {
        return static_cast<T>(m_bits);
    }
}

template <class T, class C, class R, class... Args>
bool QoEventBroadcast::RegisterEventNotify(QoEventDefine* event, T* object, R (C::*member)(Args...)) {
    static_assert(sizeof...(Args) <= kMaxArguments, "an event has at most eight arguments");
    static constexpr char kKinds[] = {QoArg::Kind<Args>()..., '\0'};

    R (T::*const own)(Args...) = member;
    Handler handler{};
    static_assert(sizeof(own) <= sizeof(handler.member));
    std::memcpy(handler.member, &own, sizeof(own));
    handler.object = object;
    handler.call = [](const Handler& called, const QoArg* cells) {
        Call<T, R, Args...>(called, cells, std::index_sequence_for<Args...>());
    };
    return Register(event, handler, kKinds);
}

template <class T, class R, class... Args, size_t... I>
void QoEventBroadcast::Call(const Handler& handler, [[maybe_unused]] const QoArg* cells, std::index_sequence<I...>) {
    if (!handler.object->IsKindOf(T::ClassRecord())) return;  // the object is being destroyed and is no longer a T
    R (T::*member)(Args...);
    std::memcpy(&member, handler.member, sizeof(member));
    (static_cast<T*>(handler.object)->*member)(cells[I].template As<Args>()...);
}

template <class... Args>
bool QoEventBroadcast::SendEvent(QoEventDefine* event, Args... args) {
    static_assert(sizeof...(Args) <= kMaxArguments, "an event has at most eight arguments");
    const QoArg cells[kMaxArguments] = {args...};
    return Send(event, cells, sizeof...(Args));
}

}  // namespace qo_lib
