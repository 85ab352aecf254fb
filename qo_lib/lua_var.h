#pragma once

#include <map>
#include <memory>
#include <string>

#include "qo_lib/lua_object.h"

namespace qo_lib {

class QoLuaVar;
using QoLuaTable = std::map<QoLuaVar, QoLuaVar>;  // scripts see the entries whose key is a number or a text

// A value that is passed between the game and a script.
//
// Copies are independent of each other. An object value only refers to the object, and becomes null when
// the object is destroyed.
class QoLuaVar {
public:
    enum Kind : char {
        kNil = 0,
        kBool = 'b',
        kNumber = 'f',
        kInteger = 'i',
        kText = 's',
        kObject = 'p',
        kTable = 't',
    };

    QoLuaVar() = default;
    QoLuaVar(bool value) : m_kind(kBool), m_number(value) {}
    QoLuaVar(int value) : m_kind(kInteger), m_number(value) {}
    QoLuaVar(unsigned int value) : QoLuaVar(static_cast<int>(value)) {}
    QoLuaVar(double value) : m_kind(kNumber), m_number(value) {}
    QoLuaVar(double value, std::string text) : m_kind(kNumber), m_number(value), m_text(std::move(text)) {}
    QoLuaVar(std::string text) : m_kind(kText), m_text(std::move(text)) {}
    QoLuaVar(const char* text) { SetString(text); }
    QoLuaVar(QoLuaTable table);
    QoLuaVar(std::shared_ptr<QoLuaReference> object);  // nil when the object no longer exists
    template <class T>
    QoLuaVar(QoLuaObject<T>* object) : QoLuaVar(object ? object->GetLuaReference() : nullptr) {}
    QoLuaVar(const void*) = delete;  // would otherwise be accepted as a bool

    void Clean() { *this = QoLuaVar(); }
    void SetString(const char* text);  // null: nil
    void SetTable(const QoLuaTable& table);
    QoLuaTable& SetNewTable();  // to be filled before this value is copied

    Kind GetKind() const { return m_kind; }
    bool IsNil() const { return m_kind == kNil; }

    // A value of another type reads as 0, false, empty or null.
    bool ToBool() const { return m_number != 0; }
    int ToInt() const;  // truncated toward zero
    double ToNumber() const { return m_number; }
    const std::string& ToText() const { return m_text; }  // also for a number that the script holds as a text
    const QoLuaTable& ToTable() const;
    const std::shared_ptr<QoLuaReference>& ToReference() const { return m_object; }
    template <class T>
    T* ToObject() const {
        return m_object ? m_object->As<T>() : nullptr;
    }
    const QoLuaVar& operator[](const QoLuaVar& key) const;  // the table's entry, otherwise nil

    bool operator==(const QoLuaVar& other) const;  // tables are never equal
    bool operator!=(const QoLuaVar& other) const { return !(*this == other); }
    bool operator<(const QoLuaVar& other) const;  // the order of keys

private:
    Kind m_kind = kNil;
    double m_number = 0;
    std::string m_text;
    std::shared_ptr<QoLuaReference> m_object;
    std::shared_ptr<QoLuaTable> m_table;  // never changes once it is filled, so copies share it
};

// Truncated toward zero and kept within the range. 0 for anything that isn't a number.
int QoLuaNumberToInt(double number);

}  // namespace qo_lib
