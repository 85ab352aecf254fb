/*
 * Sets the cost of a packet against two yardsticks. Serialize names the fields once and works with
 * a packet as well as with PlainWriter and PlainReader, so both ways handle the same fields in the
 * same order, while the single memcpy shows the least that moving so many bytes can cost. The
 * loops make the compiler treat the source as changed and the result as used, since it could
 * otherwise drop the copies.
 */
#include "qo_lib/packet.h"

#include <benchmark/benchmark.h>

#include <cstring>

// A record of 40 mixed fields, written and read again: through a packet, as a plain copy field by field, and
// as one copy of all its bytes. The packet's goal is five times the plain copy.

namespace {

struct Record {
    uint64_t id = 1, owner = 2;
    int64_t born = 3, seen = 4;
    int hp = 5, maxHp = 6, exp = 7, money = 8, diamond = 9, fury = 10, feats = 11, combat = 12, x = 13, y = 14;
    unsigned int attack = 15, defence = 16, hit = 17, dodge = 18;
    unsigned short level = 19, vip = 20, star = 21, colour = 22, head = 23, frame = 24, map = 25, camp = 26;
    unsigned char slot = 27, job = 28, sex = 29, state = 30, pose = 31;
    bool online = true, fighting = false, hidden = true, locked = false;
    float speed = 35, rate = 36, scale = 37, angle = 38;
    std::string name = "a hero's name";
};

// The stream decides the direction: the record is the source for a writer and the target for a
// reader, which is why it isn't const. The order here is the only description of the format, so a
// field added or moved changes both directions together.
template <class Stream>
void Serialize(Stream& stream, Record& r) {
    stream << r.id << r.name << r.owner << r.born << r.seen << r.level << r.exp << r.money << r.diamond << r.vip;
    stream << r.hp << r.maxHp << r.fury << r.attack << r.defence << r.hit << r.dodge << r.feats << r.combat << r.star;
    stream << r.slot << r.job << r.sex << r.colour << r.head << r.frame << r.online << r.fighting << r.hidden;
    stream << r.map << r.x << r.y << r.camp << r.state << r.pose << r.speed << r.rate << r.scale << r.angle << r.locked;
}

// Copies without byte order, checks or state.
struct PlainWriter {
    template <class T>
    PlainWriter& operator<<(T& value) {
        std::memcpy(position, &value, sizeof(value));
        position += sizeof(value);
        return *this;
    }
    // For a string this overload wins over the template, which would copy the string object's own
    // bytes, pointers included, and not its text.
    PlainWriter& operator<<(std::string& text) {
        // The length goes first because the text is stored without an end mark: "a hero's name"
        // takes 2 + 13 = 15 bytes.
        const auto length = static_cast<unsigned short>(text.size());
        *this << length;
        std::memcpy(position, text.data(), length);
        position += length;
        return *this;
    }
    char* position;
};

struct PlainReader {
    template <class T>
    PlainReader& operator<<(T& value) {
        std::memcpy(&value, position, sizeof(value));
        position += sizeof(value);
        return *this;
    }
    PlainReader& operator<<(std::string& text) {
        unsigned short length = 0;
        *this << length;
        // The reader must take the length before the text, just as the writer put them, to know
        // where the next field begins.
        text.assign(position, length);
        position += length;
        return *this;
    }
    const char* position;
};

void RecordThroughPacket(benchmark::State& state) {
    qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
    Record record;
    Record copy;
    for (auto _ : state) {
        benchmark::DoNotOptimize(&record);
        // Since the record's address is known outside, the compiler must now assume that its
        // fields have changed and read them again in each round.
        benchmark::ClobberMemory();
        packet.BeginWrite();
        Serialize(packet, record);
        // One packet serves both directions, so it has to be switched back to its first field
        // before reading.
        packet.BeginRead();
        Serialize(packet, copy);
        benchmark::DoNotOptimize(&copy);
    }
    if (packet.IsError()) state.SkipWithError("the record does not survive");
}
BENCHMARK(RecordThroughPacket);

void RecordByPlainCopyOfFields(benchmark::State& state) {
    // Neither the writer nor the reader checks for the end of the buffer. The record needs 144
    // bytes, 129 for the plain fields and 15 for the name, so a much larger record needs a larger
    // buffer.
    char buffer[1024];
    Record record;
    Record copy;
    for (auto _ : state) {
        benchmark::DoNotOptimize(&record);
        benchmark::ClobberMemory();
        PlainWriter writer{buffer};
        Serialize(writer, record);
        benchmark::DoNotOptimize(buffer);
        benchmark::ClobberMemory();
        PlainReader reader{buffer};
        Serialize(reader, copy);
        benchmark::DoNotOptimize(&copy);
    }
}
BENCHMARK(RecordByPlainCopyOfFields);

void RecordByOneCopy(benchmark::State& state) {
    char buffer[sizeof(Record)];
    // Plain bytes of the same size stand in for the record: copying a real one with memcpy would
    // leave two strings owning the same memory.
    char record[sizeof(Record)] = {};
    char copy[sizeof(Record)];
    for (auto _ : state) {
        benchmark::DoNotOptimize(record);
        benchmark::ClobberMemory();
        std::memcpy(buffer, record, sizeof(record));
        benchmark::DoNotOptimize(buffer);
        benchmark::ClobberMemory();
        std::memcpy(copy, buffer, sizeof(copy));
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(RecordByOneCopy);

}  // namespace
