#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "qo_lib/packet.h"

namespace qo_lib {

// A number, a text or a block of bytes. It knows its own type and owns its content.
class QoDictValue {
public:
    enum Type : unsigned char { kEmpty, kBool, kInt, kInt64, kFloat, kString, kBlock };  // as saved

    Type GetType() const { return m_type; }
    void Clean() { *this = QoDictValue(); }

    // Floats are equal when they differ by less than 0.000001. Blocks and empty values never equal anything.
    bool operator==(const QoDictValue& other) const;

    void SetNumber(Type type, uint64_t bits);
    void SetFloat(float value);
    void SetString(const std::string& text);
    void SetPacket(const QoPacket& packet);
    bool SetMemBuf(const char* bytes, int length);  // false when it is too large for a packet

    uint64_t GetBits() const;       // of any number, padded with zeros; 0 for texts and blocks
    float GetFloat() const;         // the bits as a float
    std::string GetString() const;  // for a block: its bytes up to the first zero
    QoPacket* GetPacket() { return std::get_if<QoPacket>(&m_payload); }
    bool GetMemBuf(char*& bytes, int& length);

private:
    Type m_type = kEmpty;
    std::variant<uint64_t, std::string, QoPacket> m_payload;
};

// Named values, the form in which objects are saved.
//
// A getter reads the stored bits as they are, so read a value with the getter that matches its setter. Missing values
// give 0, null or an empty text.
//
// The dictionary may be changed during a loop with FirstValue and NextValue. The loop shares its cursor with FindKey
// and the getters: after those it continues behind the key they found, or ends when they found none.
class QoDict {
public:
    QoDict() = default;
    QoDict(const QoDict&) = delete;
    QoDict& operator=(const QoDict&) = delete;

    QoDictValue& GetKey(std::string_view key);  // creates an empty value when there is none
    QoDictValue& operator[](std::string_view key) { return GetKey(key); }
    QoDictValue* FindKey(std::string_view key);
    void RemoveValue(std::string_view key);
    void Clear();

    QoDictValue* FirstValue(std::string& key);
    QoDictValue* NextValue(std::string& key);

    bool SetBool(std::string_view key, bool value) { return SetNumber(key, QoDictValue::kBool, value); }
    bool SetChar(std::string_view key, char value) { return SetInt(key, static_cast<signed char>(value)); }
    bool SetByte(std::string_view key, unsigned char value) { return SetInt(key, value); }
    bool SetWord(std::string_view key, unsigned short value) { return SetInt(key, value); }
    bool SetShort(std::string_view key, short value) { return SetInt(key, value); }
    bool SetInt(std::string_view key, int value) { return SetDword(key, static_cast<uint32_t>(value)); }
    bool SetLong(std::string_view key, long value) { return SetDword(key, static_cast<uint32_t>(value)); }
    bool SetDword(std::string_view key, uint32_t value) { return SetNumber(key, QoDictValue::kInt, value); }
    bool SetInt64(std::string_view key, int64_t value) { return SetUint64(key, static_cast<uint64_t>(value)); }
    bool SetUint64(std::string_view key, uint64_t value) { return SetNumber(key, QoDictValue::kInt64, value); }
    bool SetFloat(std::string_view key, float value);
    bool SetDouble(std::string_view key, double value) { return SetFloat(key, static_cast<float>(value)); }
    bool SetString(std::string_view key, const std::string& text);
    bool SetMemPacket(std::string_view key, const QoPacket& packet);
    bool SetMemBuffer(std::string_view key, const char* bytes, int length);

    bool GetBool(std::string_view key) { return GetByte(key) != 0; }
    signed char GetChar(std::string_view key) { return static_cast<signed char>(GetBits(key)); }
    unsigned char GetByte(std::string_view key) { return static_cast<unsigned char>(GetBits(key)); }
    unsigned short GetWord(std::string_view key) { return static_cast<unsigned short>(GetBits(key)); }
    short GetShort(std::string_view key) { return static_cast<short>(GetBits(key)); }
    int GetInt(std::string_view key) { return static_cast<int>(GetBits(key)); }
    long GetLong(std::string_view key) { return GetInt(key); }
    uint32_t GetDword(std::string_view key) { return static_cast<uint32_t>(GetBits(key)); }
    int64_t GetInt64(std::string_view key) { return static_cast<int64_t>(GetBits(key)); }
    uint64_t GetUint64(std::string_view key) { return GetBits(key); }
    float GetFloat(std::string_view key);
    double GetDouble(std::string_view key) { return GetFloat(key); }
    std::string GetString(std::string_view key);
    QoPacket* GetMemPacket(std::string_view key);  // ready to be read
    bool GetMemBuffer(std::string_view key, char*& bytes, int& length);

    // Reading adds to the existing values and replaces those with the same name.
    friend QoPacket& operator<<(QoPacket& packet, QoDict& dict);

private:
    using Values = std::map<std::string, QoDictValue, std::less<>>;

    bool SetNumber(std::string_view key, QoDictValue::Type type, uint64_t bits);
    uint64_t GetBits(std::string_view key);

    Values m_values;
    Values::iterator m_next = m_values.end();
};

}  // namespace qo_lib
