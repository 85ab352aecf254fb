#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "qo_lib/dict.h"

// A block under a key of a stored dictionary. The form gets a packet to write or to read. When that fails, "[who]
// Serialize Error!" is logged and nothing is stored. Loading a missing or empty block succeeds without calling it. All
// saving shares one packet, so a form must not save a block itself.
using BlockForm = std::function<void(qo_lib::QoPacket&)>;
bool SaveBlock(qo_lib::QoDict& record, const char* key, const char* who, const BlockForm& form);
bool LoadBlock(qo_lib::QoDict& record, const char* key, const char* who, const BlockForm& form);

// For a record with its own log texts.
qo_lib::QoPacket& BeginBlock();                                        // the shared packet, emptied
qo_lib::QoPacket* FindBlock(qo_lib::QoDict& record, const char* key);  // null when missing or empty

// Moves values into a dictionary or out of it, so that one list of keys serves saving and loading:
//     fields("m_Bp", user.stamina.points);
// A missing value loads as 0.
class CStoredFields {
public:
    enum Direction { kSave, kLoad };

    CStoredFields(qo_lib::QoDict& record, Direction direction, const char* who)
        : m_record(record), m_saving(direction == kSave), m_who(who) {}

    template <class Number>
    void operator()(std::string_view key, Number& value) {
        static_assert(std::is_integral_v<Number>);
        if (!m_saving) {
            value = static_cast<Number>(m_record.GetUint64(key));
        } else if constexpr (std::is_same_v<Number, bool>) {
            m_record.SetBool(key, value);
        } else if constexpr (sizeof(Number) == sizeof(uint64_t)) {
            m_record.SetUint64(key, static_cast<uint64_t>(value));
        } else {
            m_record.SetDword(key, static_cast<uint32_t>(value));
        }
    }
    void operator()(std::string_view key, std::string& text);

    void Form(const char* key, const BlockForm& form);
    template <class T>
    void Block(const char* key, T& value) {
        Form(key, [&value](qo_lib::QoPacket& block) { block << value; });
    }
    // Something with its own Save and Load.
    template <class T>
    void Record(T& record) {
        m_failed |= !(m_saving ? record.Save(m_record) : record.Load(m_record));
    }

    bool HasFailed() const { return m_failed; }

private:
    qo_lib::QoDict& m_record;
    const bool m_saving;
    const char* const m_who;
    bool m_failed = false;
};
