#include "qo_lib/lua_var.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace qo_lib {
namespace {

// Numbers and integers count as one type wherever values are compared.
QoLuaVar::Kind ComparedKind(const QoLuaVar& value) {
    return value.GetKind() == QoLuaVar::kInteger ? QoLuaVar::kNumber : value.GetKind();
}

}  // namespace

int QoLuaNumberToInt(double number) {
    if (std::isnan(number)) return 0;
    return static_cast<int>(std::clamp<double>(number, INT_MIN, INT_MAX));
}

QoLuaVar::QoLuaVar(QoLuaTable table) : m_kind(kTable), m_table(std::make_shared<QoLuaTable>(std::move(table))) {
}

QoLuaVar::QoLuaVar(std::shared_ptr<QoLuaReference> object) {
    if (!object || !object->object) return;
    m_kind = kObject;
    m_object = std::move(object);
}

void QoLuaVar::SetString(const char* text) {
    *this = text ? QoLuaVar(std::string(text)) : QoLuaVar();
}

void QoLuaVar::SetTable(const QoLuaTable& table) {
    *this = QoLuaVar(table);
}

QoLuaTable& QoLuaVar::SetNewTable() {
    *this = QoLuaVar(QoLuaTable());
    return *m_table;
}

int QoLuaVar::ToInt() const {
    return QoLuaNumberToInt(m_number);
}

const QoLuaTable& QoLuaVar::ToTable() const {
    static const QoLuaTable empty;
    return m_table ? *m_table : empty;
}

const QoLuaVar& QoLuaVar::operator[](const QoLuaVar& key) const {
    static const QoLuaVar nil;
    const auto entry = ToTable().find(key);
    return entry == ToTable().end() ? nil : entry->second;
}

bool QoLuaVar::operator==(const QoLuaVar& other) const {
    if (ComparedKind(*this) != ComparedKind(other)) return false;
    switch (ComparedKind(*this)) {
        case kText:
            return m_text == other.m_text;
        case kObject:
            return m_object == other.m_object;
        case kTable:
            return false;
        default:
            return m_number == other.m_number;
    }
}

bool QoLuaVar::operator<(const QoLuaVar& other) const {
    if (ComparedKind(*this) != ComparedKind(other)) return ComparedKind(*this) < ComparedKind(other);
    switch (ComparedKind(*this)) {
        case kText:
            return m_text < other.m_text;
        case kObject:
            return m_object < other.m_object;
        case kTable:
            return m_table < other.m_table;
        default:
            return m_number < other.m_number;
    }
}

}  // namespace qo_lib
