#pragma once

#include <array>
#include <cstdint>

#include "common/model/record/record_io.h"
#include "common/systems/mark/mark_record.h"
#include "common/world/wire.h"

// The commands of the game system "mark". A place is 1 for the left mark and 2 for the right one.

constexpr char kMarkSystemName[] = "mark";

enum EMarkWash : uint8_t { kWashForGold = 1, kWashForDiamonds = 2 };
enum EWashChoice : uint8_t { kKeepWash = 1, kDropWash = 2 };

namespace c2s_mark {
enum Id : int16_t {
    kEngrave = 101,  // SMarkChoice: the place, and the mark's type
    kClear = 102,    // byte place
    kLevelUp = 103,  // byte place
    kWash = 104,     // SMarkChoice: the place, and an EMarkWash
    kSettle = 105,   // SMarkChoice: the place, and an EWashChoice
};
constexpr const char* SystemOf(Id) {
    return kMarkSystemName;
}
}  // namespace c2s_mark

namespace s2c_mark {
enum Id : int16_t {
    kInfo = 101,        // SMarks
    kEngraved = 102,    // SMarkChoice: the place, and the mark's type
    kCleared = 103,     // SMarkChoice: the place, and an EMarkError
    kLevelledUp = 104,  // the same
    kWashed = 105,      // SMarkWash
    kSettled = 106,     // SMarkChoice: the place, and an EWashChoice
};
constexpr const char* SystemOf(Id) {
    return kMarkSystemName;
}
}  // namespace s2c_mark

struct SMarks {
    std::array<MarkUserInfo, 2> marks;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << marks).IsError(); }
};

struct SMarkChoice {
    uint8_t place = 0;
    uint8_t value = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << place << value).IsError(); }
};

struct SMarkWash {
    uint8_t place = 0;
    uint8_t result = 0;
    MarkUserInfo mark;  // only what a wash offers travels, and nothing with a refusal

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << place << result;
        if (result == 0) mark.SerializeWash(packet);
        return !packet.IsError();
    }
};
