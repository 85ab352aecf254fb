#include "qo_lib/packet.h"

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
    if (!CopyData(source.m_begin, source.GetDataSize())) SetSize(0);
}

bool QoPacket::SetSize(int capacity) {
    if (capacity < 0 || capacity > kMaxCapacity) return false;
    m_buffer.reset(new char[capacity]());
    m_capacity = capacity;
    m_begin = m_position = m_buffer.get();
    m_end = m_begin + capacity;
    m_reading = false;
    return true;
}

bool QoPacket::CopyData(const char* bytes, int length) {
    if (!bytes || length <= 0 || length > kMaxCapacity) return false;
    const std::unique_ptr<char[]> old = std::move(m_buffer);  // the bytes may lie in the packet itself
    SetSize(length);
    std::memcpy(m_begin, bytes, length);
    m_position = m_end;
    return true;
}

bool QoPacket::SaveToBuffer(char* destination, int length) const {
    if (!destination || length <= 0 || length > GetDataSize()) return false;
    std::memcpy(destination, m_begin, length);
    return true;
}

void QoPacket::BeginWrite() {
    const int written = GetWrittenSize();
    m_begin = m_position = m_buffer.get();
    m_end = m_begin + m_capacity;
    m_reading = false;
    m_error = false;
    if (written > 0) std::memset(m_begin, 0, written);  // the rest is zero
}

void QoPacket::BeginRead() {
    const int written = GetWrittenSize();
    BeginRead(m_buffer.get(), written);
}

void QoPacket::BeginRead(char* bytes, int length) {
    m_written = GetWrittenSize();
    m_begin = m_position = bytes;
    m_end = bytes && length > 0 ? bytes + length : bytes;
    m_reading = true;
    m_error = false;
}

bool QoPacket::WriteData(const void* source, int length) {
    if (!Has(false, length)) return false;
    if (length > 0) std::memcpy(m_position, source, length);
    m_position += length;
    return true;
}

bool QoPacket::ReadData(void* destination, int length) {
    if (!Has(true, length)) return false;
    if (length > 0) std::memcpy(destination, m_position, length);
    m_position += length;
    return true;
}

bool QoPacket::ReadLong(long& value) {
    int32_t raw = 0;
    if (!ReadNumber(raw)) return false;
    value = raw;
    return true;
}

bool QoPacket::ReadText(char*& text, int& size) {
    int16_t length = 0;
    if (!ReadNumber(length)) return false;
    if (length < 1 || length > m_end - m_position) {
        m_error = true;
        return false;
    }
    text = m_position;
    size = length;
    m_position += length;
    return true;
}

bool QoPacket::ReadString(char*& text) {
    int size = 0;
    if (!ReadText(text, size)) return false;
    text[size - 1] = '\0';
    return true;
}

bool QoPacket::ReadString(std::string& text) {
    char* start = nullptr;
    int size = 0;
    if (!ReadText(start, size)) return false;
    text.assign(start, strnlen(start, size - 1));
    return true;
}

bool QoPacket::ReadBinary(char*& bytes, int& length) {
    uint16_t size = 0;
    if (!ReadNumber(size) || size == 0) return false;
    if (!Has(true, size)) return false;
    bytes = m_position;
    length = size;
    m_position += size;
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

QoPacket& QoPacket::operator<<(std::string& value) {
    if (m_reading) {
        ReadString(value);
    } else {
        WriteString(value);
    }
    return *this;
}

}  // namespace qo_lib
