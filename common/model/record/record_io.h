#pragma once

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <memory>
#include <vector>

#include "qo_lib/packet.h"

// Helpers for the stored and sent forms of an account's records. Like operator<<, they all read or write depending on
// the packet's mode, and report failures through its error flag.

namespace qo_lib {

// The elements, without a count.
template <class T, size_t kCount>
QoPacket& operator<<(QoPacket& packet, std::array<T, kCount>& values) {
    for (T& value : values) packet << value;
    return packet;
}

}  // namespace qo_lib

// The size of a list as a Count. Returns the number that was written or read, or 0 after an error.
template <class Count>
size_t SerializeCount(qo_lib::QoPacket& packet, size_t size) {
    if (packet.IsWritting() && size > static_cast<size_t>(std::numeric_limits<Count>::max())) packet.SetError();
    Count count = static_cast<Count>(size);
    packet << count;
    if (static_cast<int64_t>(count) < 0) packet.SetError();
    return packet.IsError() ? 0 : static_cast<size_t>(count);
}

// This many elements, each through form(element). Reading replaces the list and drops a broken element.
template <class T, class Form>
void SerializeElements(qo_lib::QoPacket& packet, std::vector<T>& list, size_t count, Form form) {
    if (packet.IsWritting()) {
        for (size_t i = 0; i < std::min(count, list.size()); ++i) form(list[i]);
        return;
    }
    list.clear();
    while (list.size() < count && !packet.IsError()) {
        form(list.emplace_back());
        if (packet.IsError()) list.pop_back();
    }
}

// A Count, then the elements.
template <class Count, class T, class Form>
void SerializeList(qo_lib::QoPacket& packet, std::vector<T>& list, Form form) {
    SerializeElements(packet, list, SerializeCount<Count>(packet, list.size()), form);
}
template <class Count, class T>
void SerializeList(qo_lib::QoPacket& packet, std::vector<T>& list) {
    SerializeList<Count>(packet, list, [&packet](T& element) { element.Serialize(packet); });
}

// For lists of shared records, whose new elements are null.
template <class T>
T& Made(std::shared_ptr<T>& record) {
    if (!record) record = std::make_shared<T>();
    return *record;
}

// A Count, then each key with its value.
template <class Count, class Key, class Value>
void SerializeMap(qo_lib::QoPacket& packet, std::map<Key, Value>& map) {
    std::vector<std::pair<Key, Value>> pairs(map.begin(), map.end());
    SerializeList<Count>(packet, pairs, [&packet](auto& pair) { packet << pair.first << pair.second; });
    if (packet.IsReading()) map = {pairs.begin(), pairs.end()};
}

// A bool that tells whether an optional record follows. Returns the value that was written or read.
bool SerializePresence(qo_lib::QoPacket& packet, bool present);

// A byte block of any length.
void SerializeBytes(qo_lib::QoPacket& packet, std::vector<char>& bytes);
