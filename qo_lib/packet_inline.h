#pragma once

// The field by field part of QoPacket, inline because every record and command runs through it.

#include <cstring>
#include <type_traits>

#include "qo_lib/packet.h"

namespace qo_lib {
namespace detail {

template <class T>
inline T SwapBytes(T value) {
    static_assert(std::is_arithmetic_v<T>, "only numbers have a byte order");
    if constexpr (sizeof(T) == 1) {
        return value;
    } else {
        using Bits =
            std::conditional_t<sizeof(T) == 2, uint16_t, std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>>;
        Bits bits;
        std::memcpy(&bits, &value, sizeof(T));
        if constexpr (sizeof(T) == 2) bits = __builtin_bswap16(bits);
        if constexpr (sizeof(T) == 4) bits = __builtin_bswap32(bits);
        if constexpr (sizeof(T) == 8) bits = __builtin_bswap64(bits);
        std::memcpy(&value, &bits, sizeof(T));
        return value;
    }
}

}  // namespace detail

inline bool QoPacket::WriteData(const void* source, int length) {
    if (m_reading || length < 0 || length > m_capacity - m_dataSize) {
        m_error = true;
        return false;
    }
    if (length > 0) std::memcpy(m_buffer.get() + m_writePosition, source, static_cast<size_t>(length));
    m_writePosition += length;
    m_dataSize += length;
    return true;
}

inline bool QoPacket::ReadData(void* destination, int length) {
    if (!m_reading || length < 0 || length > m_dataSize - m_readPosition) {
        m_error = true;
        return false;
    }
    if (length > 0) std::memcpy(destination, m_readBase + m_readPosition, static_cast<size_t>(length));
    m_readPosition += length;
    return true;
}

template <class T>
inline bool QoPacket::ReadNumber(T& value) {
    T raw;
    if (!ReadData(&raw, sizeof(T))) return false;
    value = detail::SwapBytes(raw);
    return true;
}

template <class T>
inline bool QoPacket::WriteNumber(T value) {
    const T raw = detail::SwapBytes(value);
    return WriteData(&raw, sizeof(T));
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
