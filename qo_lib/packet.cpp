#include "qo_lib/packet.h"

#include <algorithm>

namespace qo_lib {

QoPacket::QoPacket(int capacity) {
    SetSize(capacity);
}

QoPacket::QoPacket(const char* bytes, int length) {
    CopyData(bytes, length);
}

QoPacket::QoPacket(const QoPacket& other) {
    CloneFrom(other);
}

QoPacket& QoPacket::operator=(const QoPacket& other) {
    CloneFrom(other);
    return *this;
}

void QoPacket::CloneFrom(const QoPacket& source) {
    if (&source == this) return;
    if (source.m_buffer && source.m_dataSize > 0 && source.m_dataSize <= source.m_capacity) {
        CopyData(source.m_buffer.get(), source.m_dataSize);
    } else {
        m_dataSize = 0;
        m_readPosition = 0;
        m_writePosition = 0;
    }
}

bool QoPacket::SetSize(int capacity) {
    if (capacity < 0 || capacity > kMaxCapacity) return false;
    m_buffer.reset(new char[static_cast<size_t>(capacity)]());
    m_readBase = m_buffer.get();
    m_capacity = capacity;
    m_dataSize = std::min(m_dataSize, capacity);
    m_readPosition = std::min(m_readPosition, m_dataSize);
    m_writePosition = std::min(m_writePosition, capacity);
    return true;
}

bool QoPacket::CopyData(const char* bytes, int length) {
    if (!bytes || length <= 0 || length > kMaxCapacity) return false;
    std::unique_ptr<char[]> copy(new char[static_cast<size_t>(length)]);
    std::memcpy(copy.get(), bytes, static_cast<size_t>(length));
    m_buffer = std::move(copy);
    m_readBase = m_buffer.get();
    m_capacity = length;
    m_dataSize = length;
    m_readPosition = 0;
    m_writePosition = length;
    return true;
}

bool QoPacket::SaveToBuffer(char* destination, int length) const {
    if (!destination || !m_buffer || length <= 0 || length > std::min(m_dataSize, m_capacity)) return false;
    std::memcpy(destination, m_buffer.get(), static_cast<size_t>(length));
    return true;
}

void QoPacket::BeginWrite() {
    if (m_buffer) std::memset(m_buffer.get(), 0, static_cast<size_t>(m_capacity));
    m_dataSize = 0;
    m_writePosition = 0;
    m_reading = false;
    m_error = false;
}

void QoPacket::BeginRead() {
    m_readBase = m_buffer.get();
    m_dataSize = std::min(m_dataSize, m_capacity);
    m_readPosition = 0;
    m_reading = true;
    m_error = false;
}

void QoPacket::BeginRead(char* bytes, int length) {
    m_readBase = bytes;
    m_dataSize = bytes ? std::max(length, 0) : 0;
    m_readPosition = 0;
    m_reading = true;
    m_error = false;
}

bool QoPacket::ReadBool(bool& value) {
    char raw = 0;
    if (!ReadNumber(raw)) return false;
    value = raw != 0;
    return true;
}

bool QoPacket::ReadLong(long& value) {
    int32_t raw = 0;
    if (!ReadNumber(raw)) return false;
    value = raw;
    return true;
}

bool QoPacket::ReadString(char*& text) {
    int16_t length = 0;
    if (!ReadNumber(length)) return false;
    if (length < 1 || length > m_dataSize - m_readPosition) {
        m_error = true;
        return false;
    }
    text = m_readBase + m_readPosition;
    text[length - 1] = '\0';
    m_readPosition += length;
    return true;
}

bool QoPacket::ReadString(std::string& text) {
    char* start = nullptr;
    if (!ReadString(start)) return false;
    text = start;
    return true;
}

bool QoPacket::ReadBinary(char*& bytes, int& length) {
    uint16_t size = 0;
    if (!ReadNumber(size) || size == 0) return false;
    if (size > m_dataSize - m_readPosition) {
        m_error = true;
        return false;
    }
    bytes = m_readBase + m_readPosition;
    length = size;
    m_readPosition += size;
    return true;
}

bool QoPacket::WriteString(const char* text) {
    const size_t length = text ? std::strlen(text) : 0;
    if (length > static_cast<size_t>(kMaxTextLength)) {
        m_error = true;
        return false;
    }
    return WriteNumber(static_cast<int16_t>(length + 1)) && WriteData(text ? text : "", static_cast<int>(length) + 1);
}

bool QoPacket::WriteBinary(const void* bytes, int length) {
    if (length < 0 || length > kMaxBinaryLength) {
        m_error = true;
        return false;
    }
    return WriteNumber(static_cast<uint16_t>(length)) && WriteData(bytes, length);
}

QoPacket& QoPacket::operator<<(bool& value) {
    if (m_reading) {
        ReadBool(value);
    } else {
        WriteBool(value);
    }
    return *this;
}

QoPacket& QoPacket::operator<<(std::string& value) {
    if (m_reading) {
        ReadString(value);
    } else {
        WriteString(value);
    }
    return *this;
}

}  // namespace qo_lib
