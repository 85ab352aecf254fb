#pragma once

// The field by field part of QoPacket. It is inline because every record and command uses it.

#include <cstring>
#include <type_traits>

#include "qo_lib/packet.h"

namespace qo_lib {
namespace detail {

template <size_t Size>
using Bits =
    std::conditional_t<Size == 1, uint8_t,
                       std::conditional_t<Size == 2, uint16_t, std::conditional_t<Size == 4, uint32_t, uint64_t>>>;

template <class B>
inline B SwapBytes(B bits) {
    if constexpr (sizeof(B) == 2) return __builtin_bswap16(bits);
    if constexpr (sizeof(B) == 4) return __builtin_bswap32(bits);
    if constexpr (sizeof(B) == 8) return __builtin_bswap64(bits);
    return bits;
}

template <class T>
inline T LoadBigEndian(const char* source) {
    static_assert(std::is_arithmetic_v<T>, "only numbers have a byte order");
    Bits<sizeof(T)> bits;
    std::memcpy(&bits, source, sizeof(T));
    bits = SwapBytes(bits);
    T value;
    std::memcpy(&value, &bits, sizeof(T));
    return value;
}

template <class T>
inline void StoreBigEndian(char* destination, T value) {
    static_assert(std::is_arithmetic_v<T>, "only numbers have a byte order");
    Bits<sizeof(T)> bits;
    std::memcpy(&bits, &value, sizeof(T));
    bits = SwapBytes(bits);
    std::memcpy(destination, &bits, sizeof(T));
}

}  // namespace detail

// Whether this many bytes can still be read or written.
inline bool QoPacket::Has(bool reading, size_t length) {
    if (m_reading == reading && length <= static_cast<size_t>(m_end - m_position)) return true;
    m_error = true;
    return false;
}

template <class T>
inline bool QoPacket::ReadNumber(T& value) {
    if (!Has(true, sizeof(T))) return false;
    value = detail::LoadBigEndian<T>(m_position);
    m_position += sizeof(T);
    return true;
}

template <class T>
inline bool QoPacket::WriteNumber(T value) {
    if (!Has(false, sizeof(T))) return false;
    detail::StoreBigEndian(m_position, value);
    m_position += sizeof(T);
    return true;
}

inline bool QoPacket::ReadBool(bool& value) {
    unsigned char raw = 0;
    if (!ReadNumber(raw)) return false;
    value = raw != 0;
    return true;
}

inline QoPacket& QoPacket::operator<<(bool& value) {
    if (m_reading) {
        ReadBool(value);
    } else {
        WriteBool(value);
    }
    return *this;
}

template <class T>
inline QoPacket& QoPacket::Number(T& value) {
    if (m_reading) {
        ReadNumber(value);
    } else {
        WriteNumber(value);
    }
    return *this;
}

template <class C>
QoPacket& QoPacket::Container(C& values) {
    if (!m_reading) {
        if (values.size() > INT16_MAX) {
            m_error = true;
            return *this;
        }
        WriteNumber(static_cast<int16_t>(values.size()));
        for (auto& value : values) *this << value;
        return *this;
    }

    values.clear();
    int16_t count = 0;
    ReadNumber(count);
    for (int i = 0; i < count && !m_error; ++i) {
        values.emplace_back();
        *this << values.back();
        if (m_error) values.pop_back();
    }
    return *this;
}

}  // namespace qo_lib
