/*
 * Reads or writes presence flags and byte blocks, depending on the packet's mode.
 */
#include "common/model/record/record_io.h"

using qo_lib::QoPacket;

bool SerializePresence(QoPacket& packet, bool present) {
    packet << present;
    return present && !packet.IsError();
}

void SerializeBytes(QoPacket& packet, std::vector<char>& bytes) {
    if (packet.IsWritting()) {
        packet.WriteBinary(bytes.data(), static_cast<int>(bytes.size()));
        return;
    }
    char* block = nullptr;
    int length = 0;
    // Cleared first, so a failed read leaves an empty list, not old bytes.
    bytes.clear();
    if (packet.ReadBinary(block, length)) bytes.assign(block, block + length);
}
