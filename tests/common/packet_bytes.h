#pragma once

#include <gtest/gtest.h>

#include <string>

#include "common/world/wire.h"

// The widths of literals in Bytes; a plain number has 32 bits.
using U8 = uint8_t;
using U16 = uint16_t;
using I16 = int16_t;
using U64 = uint64_t;

inline std::string BytesOf(const qo_lib::QoPacket& packet) {
    return {packet.GetData(), static_cast<size_t>(packet.GetDataSize())};
}

// The bytes of a packet with these fields.
template <class... Fields>
std::string Bytes(Fields... fields) {
    qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
    return BytesOf(WritePacket(packet, fields...));
}

// The bytes that form(packet) writes.
template <class Form>
std::string Written(Form form) {
    qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
    packet.BeginWrite();
    form(packet);
    EXPECT_FALSE(packet.IsError());
    return BytesOf(packet);
}

// Whether form(packet) reads exactly these bytes.
template <class Form>
bool Reads(std::string bytes, Form form) {
    qo_lib::QoPacket in;
    in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
    form(in);
    return !in.IsError() && in.GetUnreadSize() == 0;
}

// The member function of a record as a form, for Written and Reads.
#define FORM(call, ...) [&](qo_lib::QoPacket& formPacket) { call(formPacket, ##__VA_ARGS__); }
