#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace qo_lib {

// One record or command as bytes, written field by field and read back in the same order.
//
// Multi-byte values are sent with the most significant byte first. The packet owns its buffer, except after
// BeginRead(bytes, n): then it reads the caller's bytes, which must outlive the reading. A failed
// operation sets a flag that stays until the next Begin call. So a whole record can be chained with
// operator<< in either direction and checked once at its end. A variable keeps its old content
// when reading it fails, so give it a value before.
class QoPacket {
public:
    static constexpr int kMaxCapacity = 131072;
    static constexpr int kMaxTextLength = 32766;
    static constexpr int kMaxBinaryLength = 65535;

    QoPacket() = default;
    explicit QoPacket(int capacity);
    QoPacket(const char* bytes, int length);
    QoPacket(const QoPacket& other);
    QoPacket& operator=(const QoPacket& other);
    virtual ~QoPacket() = default;

    void CloneFrom(const QoPacket& source);
    bool SetSize(int capacity);                    // drops the content; call one of the Begin functions next
    bool CopyData(const char* bytes, int length);  // the bytes may lie in this packet
    bool SaveToBuffer(char* destination, int length) const;

    void BeginWrite();
    void BeginRead();
    void BeginRead(char* bytes, int length);

    bool IsWritting() const { return !m_reading; }
    bool IsReading() const { return m_reading; }
    bool IsError() const { return m_error; }
    void SetError() { m_error = true; }  // for records that read an impossible value

    // All bytes that were written, or that can be read.
    char* GetData() { return m_begin; }
    const char* GetData() const { return m_begin; }
    int GetDataSize() const { return static_cast<int>((m_reading ? m_end : m_position) - m_begin); }
    int GetMaxSize() const { return m_capacity; }
    int GetUnreadSize() const { return m_reading ? static_cast<int>(m_end - m_position) : 0; }

    bool WriteData(const void* source, int length);
    bool ReadData(void* destination, int length);

    bool ReadBool(bool& value);
    bool ReadChar(char& value) { return ReadNumber(value); }
    bool ReadByte(unsigned char& value) { return ReadNumber(value); }
    bool ReadWord(unsigned short& value) { return ReadNumber(value); }
    bool ReadShort(short& value) { return ReadNumber(value); }
    bool ReadInt(int& value) { return ReadNumber(value); }
    bool ReadLong(long& value);  // 4 bytes, even where a long has 8
    bool ReadUint(unsigned int& value) { return ReadNumber(value); }
    bool ReadDword(uint32_t& value) { return ReadNumber(value); }
    bool ReadInt64(int64_t& value) { return ReadNumber(value); }
    bool ReadUint64(uint64_t& value) { return ReadNumber(value); }
    bool ReadFloat(float& value) { return ReadNumber(value); }
    bool ReadDouble(double& value) { return ReadNumber(value); }

    bool WriteBool(bool value) { return WriteNumber<char>(value ? 1 : 0); }
    bool WriteChar(char value) { return WriteNumber(value); }
    bool WriteByte(unsigned char value) { return WriteNumber(value); }
    bool WriteWord(unsigned short value) { return WriteNumber(value); }
    bool WriteShort(short value) { return WriteNumber(value); }
    bool WriteInt(int value) { return WriteNumber(value); }
    bool WriteLong(long value) { return WriteNumber(static_cast<int32_t>(value)); }
    bool WriteUint(unsigned int value) { return WriteNumber(value); }
    bool WriteDword(uint32_t value) { return WriteNumber(value); }
    bool WriteInt64(int64_t value) { return WriteNumber(value); }
    bool WriteUint64(uint64_t value) { return WriteNumber(value); }
    bool WriteFloat(float value) { return WriteNumber(value); }
    bool WriteDouble(double value) { return WriteNumber(value); }

    // The text and the block stay inside the packet and are valid as long as its bytes. An empty block returns false
    // without setting the error.
    bool ReadString(char*& text);
    bool ReadString(std::string& text);
    bool ReadBinary(char*& bytes, int& length);

    bool WriteString(const char* text);
    bool WriteString(const std::string& text) { return WriteString(text.c_str()); }
    bool WriteBinary(const void* bytes, int length);

    QoPacket& operator<<(bool& value);
    QoPacket& operator<<(char& value) { return Number(value); }
    QoPacket& operator<<(signed char& value) { return Number(value); }
    QoPacket& operator<<(unsigned char& value) { return Number(value); }
    QoPacket& operator<<(unsigned short& value) { return Number(value); }
    QoPacket& operator<<(short& value) { return Number(value); }
    QoPacket& operator<<(int& value) { return Number(value); }
    QoPacket& operator<<(unsigned int& value) { return Number(value); }
    QoPacket& operator<<(long long& value) { return Number(value); }
    QoPacket& operator<<(unsigned long long& value) { return Number(value); }
    QoPacket& operator<<(float& value) { return Number(value); }
    QoPacket& operator<<(double& value) { return Number(value); }
    QoPacket& operator<<(std::string& value);

#if defined(__LP64__)
    // Use int64_t and uint64_t here. The width of a plain long varies, so it doesn't belong in a record.
    QoPacket& operator<<(long& value) {
        return Number(value);
    }
    QoPacket& operator<<(unsigned long& value) {
        return Number(value);
    }
#endif

    // An int16 count, then the elements. Reading stops at the first broken element and drops it.
    template <class T>
    QoPacket& operator<<(std::vector<T>& values) {
        return Container(values);
    }
    template <class T>
    QoPacket& operator<<(std::list<T>& values) {
        return Container(values);
    }

private:
    template <class T>
    bool ReadNumber(T& value);
    template <class T>
    bool WriteNumber(T value);
    template <class T>
    QoPacket& Number(T& value);
    template <class C>
    QoPacket& Container(C& values);

    bool Has(bool reading, size_t length);
    bool ReadText(char*& text, int& size);
    int GetWrittenSize() const {
        return m_reading ? m_written : GetDataSize();
    }

    std::unique_ptr<char[]> m_buffer;
    int m_capacity = 0;
    int m_written = 0;  // bytes in the buffer, kept while reading

    // The bytes that are written to or read from: the buffer or the caller's bytes.
    char* m_begin = nullptr;
    char* m_position = nullptr;
    char* m_end = nullptr;
    bool m_reading = false;
    bool m_error = false;
};

}  // namespace qo_lib

#include "qo_lib/packet_inline.h"
