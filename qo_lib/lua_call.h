#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <vector>

#include "qo_lib/lua_stack.h"

namespace qo_lib {

// One argument of QoLuaScript::Call: an input or the place for a result. It knows the letter that it needs in a
// signature, so a wrong signature gives an error text instead of breaking anything.
class QoLuaArgument {
public:
    QoLuaArgument(std::nullptr_t) : m_inputLetter(kNull) {}
    QoLuaArgument(bool value) : m_inputLetter('b'), m_number(value) {}
    QoLuaArgument(int value) : m_inputLetter('i'), m_number(value) {}
    QoLuaArgument(unsigned int value) : QoLuaArgument(static_cast<int>(value)) {}
    QoLuaArgument(double value) : m_inputLetter('f'), m_number(value) {}
    QoLuaArgument(const char* text) : m_inputLetter('s'), m_input(text) {}
    QoLuaArgument(const QoLuaTable* table) : m_inputLetter('t'), m_input(table) {}
    template <class T>
    QoLuaArgument(QoLuaObject<T>* object)
        : m_inputLetter('p'), m_input(object ? &object->GetLuaReference() : nullptr) {}

    QoLuaArgument(bool* place) : m_resultLetter('b'), m_place(place) {}
    QoLuaArgument(int* place) : m_resultLetter('i'), m_place(place) {}
    QoLuaArgument(double* place) : m_resultLetter('f'), m_place(place) {}
    QoLuaArgument(const char** place) : m_resultLetter('s'), m_place(place) {}
    template <class T>
    QoLuaArgument(T** place) : m_resultLetter('p'), m_place(place), m_storeObject(&StoreObject<T>) {}

    QoLuaArgument(const void*) = delete;  // would otherwise be accepted as a bool

    QoLuaArgument(QoLuaTable* table) : m_inputLetter('t'), m_resultLetter('t'), m_input(table), m_place(table) {}

    bool IsInput(char letter) const;
    bool IsPlace(char letter) const { return m_resultLetter == letter && m_place; }

    void Push(lua_State* state, char letter) const;
    // False when the script's value has another type. It is converted and stored anyway. "text" holds the characters of
    // a text.
    bool Store(lua_State* state, int index, std::string& text) const;

private:
    static constexpr char kNone = 0;
    static constexpr char kNull = '0';

    template <class T>
    static void StoreObject(lua_State* state, int index, void* place) {
        *static_cast<T**>(place) = CheckUserType<T>(state, index);
    }

    char m_inputLetter = kNone;
    char m_resultLetter = kNone;
    double m_number = 0;
    const void* m_input = nullptr;
    void* m_place = nullptr;
    void (*m_storeObject)(lua_State* state, int index, void* place) = nullptr;
};

// Makes one call of a script function by its signature: "ii:s" takes two integers and gives a text.
//
// The letters are b bool, i int, f double, s text, t table and p script object. At most four may be objects.
// The helper borrows its arguments, so create and use it in one expression.
class QoLuaCallHelper {
public:
    QoLuaCallHelper(const char* function, const char* signature, std::initializer_list<QoLuaArgument> arguments)
        : m_function(function), m_signature(signature), m_arguments(arguments) {}

    // The error text, empty when the call has succeeded. "texts" keeps the texts among the results alive.
    std::string Call(lua_State* state, std::vector<std::string>& texts);

private:
    void Run(lua_State* state);
    const char* PushInputs(lua_State* state);  // returns the rest of the signature
    void FindPlaces(lua_State* state, const char* letters);
    void StoreResults(lua_State* state, const char* letters);
    bool IsOption(char letter);
    void RefuseArguments(lua_State* state) const;

    const char* m_function;
    const char* m_signature;
    std::initializer_list<QoLuaArgument> m_arguments;
    const QoLuaArgument* m_next = m_arguments.begin();
    int m_objectCount = 0;
    std::vector<const QoLuaArgument*> m_places;  // null for an unknown letter
    std::vector<std::string> m_texts;
    bool m_isInScript = false;
    std::string m_resultError;
};

}  // namespace qo_lib
