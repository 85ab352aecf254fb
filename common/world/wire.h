#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

#include "qo_lib/packet.h"

namespace qo_lib {

// A record with "bool Serialize(QoPacket&)" travels like any other field, also in a list.
template <class Record>
auto operator<<(QoPacket& packet, Record& record)
    -> std::enable_if_t<std::is_same_v<decltype(record.Serialize(packet)), bool>, QoPacket&> {
    if (!record.Serialize(packet)) packet.SetError();
    return packet;
}

template <class Enum, class = void>
constexpr bool kHasOwnWidth = false;
template <class Enum>
constexpr bool kHasOwnWidth<Enum, std::void_t<decltype(Enum{0})>> = true;

// An enum travels as the number that it is.
template <class Enum>
std::enable_if_t<std::is_enum_v<Enum>, QoPacket&> operator<<(QoPacket& packet, Enum& value) {
    static_assert(kHasOwnWidth<Enum>,
                  "the enum needs a type, as in \"enum EColor : uint8_t\": else it can't hold "
                  "every value that the other end may send");
    const auto before = static_cast<std::underlying_type_t<Enum>>(value);
    auto number = before;
    packet << number;
    if (number != before) value = static_cast<Enum>(number);  // a constant that is written stays untouched
    return packet;
}

}  // namespace qo_lib

// Appends values to a packet. Their types are their widths on the wire, so spell out that of every literal:
//     WriteFields(out, int16_t{2003}, name);
template <class... Fields>
qo_lib::QoPacket& WriteFields(qo_lib::QoPacket& out, Fields... fields) {
    [[maybe_unused]] const auto write = [&out](auto& field) {
        if constexpr (std::is_convertible_v<decltype(field), const char*>) {
            out.WriteString(field);
        } else {
            out << field;
        }
    };
    (write(fields), ...);
    return out;
}

// The same in place of what the packet held.
template <class... Fields>
qo_lib::QoPacket& WritePacket(qo_lib::QoPacket& out, Fields... fields) {
    out.BeginWrite();
    return WriteFields(out, std::move(fields)...);
}

// Numbered marks, such as completed steps of the guide. A number outside the set is never marked.
//
// It is sent as a block of bytes. A longer block is cut, and a shorter one leaves the rest unchanged.
template <size_t kBytes>
struct SBitSet {
    static bool Holds(int64_t bit) { return bit >= 0 && bit < static_cast<int64_t>(kBytes * 8); }

    bool Test(int64_t bit) const { return Holds(bit) && (bytes[bit / 8] >> (bit % 8) & 1); }
    void Set(int64_t bit) {
        if (Holds(bit)) bytes[bit / 8] |= 1 << (bit % 8);
    }
    void Reset(int64_t bit) {
        if (Holds(bit)) bytes[bit / 8] &= ~(1 << (bit % 8));
    }
    void Clear() { bytes.fill(0); }

    std::array<uint8_t, kBytes> bytes{};
};

template <size_t kBytes>
qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SBitSet<kBytes>& set) {
    if (packet.IsWritting()) {
        packet.WriteBinary(set.bytes.data(), kBytes);
        return packet;
    }
    char* block = nullptr;
    int length = 0;
    if (packet.ReadBinary(block, length)) std::copy_n(block, std::min<size_t>(length, kBytes), set.bytes.begin());
    return packet;
}
