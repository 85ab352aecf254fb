/*
 * Keeps named values of several types and moves the whole set into a packet and back. Numbers,
 * floats included, are held as raw bits beside a type, and the getters turn them back. The one
 * stream operator writes or reads according to the packet's mode, so both directions must agree on
 * the layout: the count, then the name, type and content of each value. Loops, lookups and
 * removals share one cursor, which must never rest on an erased entry.
 */
#include "qo_lib/dict.h"

#include <cstring>

#include "qo_lib/util.h"

namespace qo_lib {
namespace {

// The type goes first because ReadValue chooses the matching read by it.
void WriteValue(QoPacket& packet, QoDictValue& value) {
    packet.WriteByte(value.GetType());
    switch (value.GetType()) {
        case QoDictValue::kEmpty:
            break;
        case QoDictValue::kBool:
            packet.WriteBool(value.GetBits() != 0);
            break;
        case QoDictValue::kInt:
            packet.WriteDword(static_cast<uint32_t>(value.GetBits()));
            break;
        case QoDictValue::kInt64:
            packet.WriteUint64(value.GetBits());
            break;
        case QoDictValue::kFloat:
            packet.WriteFloat(value.GetFloat());
            break;
        case QoDictValue::kString:
            packet.WriteString(value.GetString());
            break;
        case QoDictValue::kBlock:
            packet.WriteBinary(value.GetPacket()->GetData(), value.GetPacket()->GetDataSize());
            break;
    }
}

// Sets nothing before the whole value has been read.
void ReadValue(QoPacket& packet, QoDict& dict) {
    std::string key;
    unsigned char type = 0;
    packet << key << type;
    if (packet.IsError()) return;

    // The first argument only fixes the type to read; its value is overwritten. The error check
    // comes before the setter, so a value that is cut off leaves an existing one alone.
    const auto read = [&](auto value, auto set) {
        packet << value;
        if (!packet.IsError()) (dict.*set)(key, value);
    };
    switch (type) {
        case QoDictValue::kBool:
            return read(false, &QoDict::SetBool);
        case QoDictValue::kInt:
            return read(0, &QoDict::SetInt);
        case QoDictValue::kInt64:
            return read(int64_t(), &QoDict::SetInt64);
        case QoDictValue::kFloat:
            return read(0.0f, &QoDict::SetFloat);
        case QoDictValue::kString:
            return read(std::string(), &QoDict::SetString);
        case QoDictValue::kBlock: {
            char* bytes = nullptr;
            int length = 0;
            packet.ReadBinary(bytes, length);
            if (!packet.IsError()) dict.SetMemBuffer(key, bytes, length);
            return;
        }
        // An empty value has no content after its type. Its name is created if missing, and a
        // value already stored there stays.
        default:
            dict.GetKey(key);
    }
}

}  // namespace

bool QoDictValue::operator==(const QoDictValue& other) const {
    // The type counts as well as the bits: a kInt 5 doesn't equal a kInt64 5.
    if (m_type != other.m_type) return false;
    switch (m_type) {
        case kEmpty:
        case kBlock:
            return false;
        case kFloat:
            return IsZero(GetFloat() - other.GetFloat());
        case kString:
            return GetString() == other.GetString();
        default:
            return GetBits() == other.GetBits();
    }
}

void QoDictValue::SetNumber(Type type, uint64_t bits) {
    m_type = type;
    m_payload = bits;
}

void QoDictValue::SetFloat(float value) {
    uint32_t bits;
    // Keeps the bit pattern instead of converting the number: 1.0f is stored as 0x3f800000.
    std::memcpy(&bits, &value, sizeof(bits));
    SetNumber(kFloat, bits);
}

void QoDictValue::SetString(const std::string& text) {
    m_type = kString;
    m_payload = text;
}

void QoDictValue::SetPacket(const QoPacket& packet) {
    m_type = kBlock;
    m_payload = packet;
}

bool QoDictValue::SetMemBuf(const char* bytes, int length) {
    const QoPacket block(bytes, length);
    // Checked before the payload is touched, so a refused block leaves the old value in place.
    if (block.GetDataSize() != length) return false;
    SetPacket(block);
    return true;
}

uint64_t QoDictValue::GetBits() const {
    const uint64_t* bits = std::get_if<uint64_t>(&m_payload);
    return bits ? *bits : 0;
}

float QoDictValue::GetFloat() const {
    // Nothing is converted here: a value set as the int 1 comes out as about 1.4e-45.
    const uint32_t bits = static_cast<uint32_t>(GetBits());
    float value;
    std::memcpy(&value, &bits, sizeof(value));
    return value;
}

std::string QoDictValue::GetString() const {
    if (const std::string* text = std::get_if<std::string>(&m_payload)) return *text;
    const QoPacket* block = std::get_if<QoPacket>(&m_payload);
    if (!block || block->GetDataSize() == 0) return {};
    // A block needn't contain a zero, so its size limits the search.
    return std::string(block->GetData(), strnlen(block->GetData(), block->GetDataSize()));
}

bool QoDictValue::GetMemBuf(char*& bytes, int& length) {
    QoPacket* block = GetPacket();
    if (!block) return false;
    bytes = block->GetData();
    length = block->GetDataSize();
    return true;
}

QoDictValue& QoDict::GetKey(std::string_view key) {
    // Searches by view and builds a std::string only for a missing name. The cursor doesn't move,
    // so setters can be used inside a loop.
    const auto found = m_values.find(key);
    return found != m_values.end() ? found->second : m_values[std::string(key)];
}

QoDictValue* QoDict::FindKey(std::string_view key) {
    const auto found = m_values.find(key);
    // Assigned before the check, so that a miss leaves the cursor at the end and a running loop
    // stops.
    m_next = found;
    if (found == m_values.end()) return nullptr;
    ++m_next;
    return &found->second;
}

void QoDict::RemoveValue(std::string_view key) {
    const auto found = m_values.find(key);
    if (found == m_values.end()) return;
    // Erasing invalidates the iterators to this entry. With the cursor on "b", removing "b" first
    // moves it to "c", where the loop goes on.
    if (m_next == found) ++m_next;
    m_values.erase(found);
}

void QoDict::Clear() {
    m_values.clear();
    m_next = m_values.end();
}

QoDictValue* QoDict::FirstValue(std::string& key) {
    m_next = m_values.begin();
    return NextValue(key);
}

QoDictValue* QoDict::NextValue(std::string& key) {
    if (m_next == m_values.end()) return nullptr;
    key = m_next->first;
    // The cursor has passed the entry before the caller sees it, so the caller may remove it.
    return &(m_next++)->second;
}

bool QoDict::SetNumber(std::string_view key, QoDictValue::Type type, uint64_t bits) {
    GetKey(key).SetNumber(type, bits);
    return true;
}

bool QoDict::SetFloat(std::string_view key, float value) {
    GetKey(key).SetFloat(value);
    return true;
}

bool QoDict::SetString(std::string_view key, const std::string& text) {
    GetKey(key).SetString(text);
    return true;
}

bool QoDict::SetMemPacket(std::string_view key, const QoPacket& packet) {
    GetKey(key).SetPacket(packet);
    return true;
}

bool QoDict::SetMemBuffer(std::string_view key, const char* bytes, int length) {
    const QoPacket block(bytes, length);
    // The size is compared first, so a refused block doesn't create the name.
    return block.GetDataSize() == length && SetMemPacket(key, block);
}

uint64_t QoDict::GetBits(std::string_view key) {
    const QoDictValue* value = FindKey(key);
    return value ? value->GetBits() : 0;
}

float QoDict::GetFloat(std::string_view key) {
    const QoDictValue* value = FindKey(key);
    return value ? value->GetFloat() : 0;
}

std::string QoDict::GetString(std::string_view key) {
    const QoDictValue* value = FindKey(key);
    return value ? value->GetString() : std::string();
}

QoPacket* QoDict::GetMemPacket(std::string_view key) {
    QoDictValue* value = FindKey(key);
    QoPacket* block = value ? value->GetPacket() : nullptr;
    if (block) block->BeginRead();
    return block;
}

bool QoDict::GetMemBuffer(std::string_view key, char*& bytes, int& length) {
    QoDictValue* value = FindKey(key);
    return value && value->GetMemBuf(bytes, length);
}

QoPacket& operator<<(QoPacket& packet, QoDict& dict) {
    if (packet.IsReading()) {
        short count = 0;
        packet << count;
        // Values read before an error stay in the dictionary. A count of zero or less reads none.
        for (int i = 0; i < count && !packet.IsError(); ++i) ReadValue(packet, dict);
        return packet;
    }

    // The count travels as a signed 16-bit number: 32767 values fit, while 32768 set the error
    // before anything is written.
    if (dict.m_values.size() > INT16_MAX) {
        packet.SetError();
        return packet;
    }
    packet.WriteShort(static_cast<short>(dict.m_values.size()));
    for (auto& [key, value] : dict.m_values) {
        packet.WriteString(key);
        WriteValue(packet, value);
    }
    return packet;
}

}  // namespace qo_lib
