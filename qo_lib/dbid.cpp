#include "qo_lib/dbid.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "qo_lib/time.h"

namespace qo_lib {
namespace {

struct Field {
    int shift;
    int width;

    constexpr uint64_t Mask() const { return (uint64_t{1} << width) - 1; }
    uint64_t Get(uint64_t id) const { return id >> shift & Mask(); }
    void Set(uint64_t& id, uint64_t value) const { id = (id & ~(Mask() << shift)) | (value & Mask()) << shift; }
};

constexpr Field kOperator{63, 1};
constexpr Field kServer{52, 11};
constexpr Field kLogin{45, 7};
constexpr Field kTime{16, 29};
constexpr Field kUid{0, 16};

constexpr uint32_t kFirstSecond = 1356969600;  // 2013 begins at UTC+8
constexpr uint32_t kIdsPerSecond = 65001;

// Reads the clock before it waits, because the tick's second may be long gone. It doesn't wait for a clock that stands
// still.
uint32_t SecondAfter(uint32_t second) {
    for (int wait = 0; wait < 150 && QoTime::Second() == second; ++wait) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return std::max<uint32_t>(QoTime::nowSecond, second + 1);
}

}  // namespace

QoDBID QoDBID::idServer;

void QoDBID::SetServerID(const QoDBID& id) {
    idServer = id;
    idServer.ClearToServerID();
}

uint64_t QoDBID::Generate() {
    static uint32_t second = 0;
    static uint32_t madeThisSecond = 0;
    static uint32_t uid = 0;

    if (QoTime::nowSecond == 0) QoTime::Second();  // before the first tick
    uint32_t now = QoTime::nowSecond;
    if (now <= second && madeThisSecond == kIdsPerSecond) now = SecondAfter(second);
    if (now > second) {  // a clock that is set back doesn't repeat old seconds and their ids
        second = now;
        madeThisSecond = 0;
    }

    QoDBID id = idServer;
    id.SetCreateTime(second);
    id.SetUID(static_cast<unsigned short>(uid));
    uid = (uid + 1) % kIdsPerSecond;
    ++madeThisSecond;
    return id;
}

void QoDBID::Generate(unsigned char operatorBit, unsigned short serverId, unsigned short loginId, unsigned short uid) {
    Generate(operatorBit, serverId, loginId, QoTime::nowSecond, uid);
}

void QoDBID::Generate(unsigned char operatorBit, unsigned short serverId, unsigned short loginId, uint32_t time,
                      unsigned short uid) {
    SetOperator(operatorBit);
    SetServerID(serverId);
    SetLoginID(loginId);
    SetCreateTime(time);
    SetUID(uid);
}

void QoDBID::ClearToServerID() {
    kTime.Set(m_id, 0);
    kUid.Set(m_id, 0);
}

unsigned char QoDBID::GetOperator() const {
    return static_cast<unsigned char>(kOperator.Get(m_id));
}

unsigned short QoDBID::GetServerID() const {
    return static_cast<unsigned short>(kServer.Get(m_id));
}

unsigned short QoDBID::GetLoginID() const {
    return static_cast<unsigned short>(kLogin.Get(m_id));
}

uint32_t QoDBID::GetCreateTime() const {
    return static_cast<uint32_t>(kTime.Get(m_id)) + kFirstSecond;
}

unsigned short QoDBID::GetUID() const {
    return static_cast<unsigned short>(kUid.Get(m_id));
}

void QoDBID::SetOperator(unsigned char operatorBit) {
    kOperator.Set(m_id, operatorBit);
}

void QoDBID::SetServerID(unsigned short serverId) {
    kServer.Set(m_id, serverId);
}

void QoDBID::SetLoginID(unsigned short loginId) {
    kLogin.Set(m_id, loginId);
}

void QoDBID::SetCreateTime(uint32_t secondsSince1970) {
    kTime.Set(m_id, std::max(secondsSince1970, kFirstSecond) - kFirstSecond);
}

void QoDBID::SetUID(unsigned short uid) {
    kUid.Set(m_id, uid);
}

std::string QoGenerateSerialNumber(uint64_t id) {
    constexpr char kDigits[] = "0123456789abcdefghijklmnopqrstuvwxyz";
    std::string text;
    for (; id > 0; id /= 36) text.insert(text.begin(), kDigits[id % 36]);
    return text;
}

}  // namespace qo_lib
