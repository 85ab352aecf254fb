#include "qo_lib/frame.h"

#include <algorithm>
#include <cstring>

#include "qo_lib/log.h"
#include "qo_lib/packet.h"

namespace qo_lib {
namespace {

constexpr int kSmallFrame = 64;
constexpr size_t kLastingFrames = 15;  // created at the start; only these keep the memory of a large command
constexpr int kPlainTail = 5;          // the last bytes of a payload are never scrambled

int PayloadSize(const char* frame) {
    return static_cast<uint8_t>(frame[3]) << 8 | static_cast<uint8_t>(frame[4]);
}

void PutWord(char* place, int value) {
    place[0] = static_cast<char>(value >> 8);
    place[1] = static_cast<char>(value);
}

}  // namespace

int QoNetPacket::Recognise(const char* bytes, int length) {
    if (length < kHeadSize) return 0;
    if (bytes[0] >> 4 != 5) {
        qoLog().Error("NetPacket Flag Error");
        return -1;
    }
    const int payload = PayloadSize(bytes);
    if (payload == 0) {
        qoLog().Error("NetPacket Size Error : s = %d", payload);
        return -1;
    }
    return payload + kHeadSize <= length ? payload + kHeadSize : 0;
}

QoNetPacket::QoNetPacket() {
    Reserve(kSmallFrame);
}

void QoNetPacket::Reserve(int size) {
    if (size <= m_capacity) return;
    m_bytes.reset(new char[static_cast<size_t>(size)]);
    m_bytes[0] = 0;
    m_capacity = size;
}

void QoNetPacket::Release() {
    QoFramePool* freeIn = GetRef() == 2 ? m_pool : nullptr;
    QoRefBase::Release();
    if (freeIn) freeIn->OnFree(*this);
}

bool QoNetPacket::AddCmdPacket(const QoPacket& command) {
    const int payload = command.GetDataSize();
    if (payload < 1 || payload > kMaxPayload) return false;
    m_size = payload + kHeadSize;
    Reserve(m_size);
    m_bytes[0] = 0x50;
    PutWord(&m_bytes[3], payload);
    std::memcpy(&m_bytes[kHeadSize], command.GetData(), static_cast<size_t>(payload));
    return true;
}

void QoNetPacket::CopyFrame(const char* bytes, int size) {
    Reserve(size);
    std::memcpy(m_bytes.get(), bytes, static_cast<size_t>(size));
    m_size = size;
}

void QoNetPacket::SetSeq(uint16_t sequence) {
    PutWord(&m_bytes[1], sequence);
}

bool QoNetPacket::Uncompress() {
    m_bytes[0] &= ~kCompressed;
    return true;
}

void QoNetPacket::Encrypt(const uint8_t* key, int keyLength) {
    Scramble(key, keyLength);
    m_bytes[0] |= kScrambled;
}

void QoNetPacket::Decrypt(const uint8_t* key, int keyLength) {
    Scramble(key, keyLength);
    m_bytes[0] &= ~kScrambled;
}

void QoNetPacket::Scramble(const uint8_t* key, int keyLength) {
    if (keyLength <= 0) return;
    char* block = &m_bytes[kHeadSize];
    for (int rest = PayloadSize(m_bytes.get()) - kPlainTail; rest > 0; rest -= keyLength, block += keyLength) {
        const int length = std::min(rest, keyLength);
        for (int i = 0; i < length; ++i) block[i] ^= static_cast<char>(key[i]);
    }
}

void QoNetPacket::AttachCmdPacket(QoPacket& command) {
    command.BeginRead(&m_bytes[kHeadSize], PayloadSize(m_bytes.get()));
}

QoFramePool::QoFramePool() : m_nextNotice(kLastingFrames) {
    while (m_frames.size() < kLastingFrames) Add();
}

QoFramePool::~QoFramePool() {
    for (QoNetPacket* frame : m_frames) frame->Release();
}

QoNetPacket* QoFramePool::Take() {
    while (m_firstFree < m_frames.size() && m_frames[m_firstFree]->GetRef() > 1) ++m_firstFree;
    if (m_firstFree == m_frames.size()) {
        if (m_frames.size() >= m_nextNotice) {
            qoLog().Info("Net Packet more than %d", GetCount());
            m_nextNotice = 2 * m_frames.size();  // a single read may bring thousands
        }
        Add();
    }
    QoNetPacket* frame = m_frames[m_firstFree++];
    frame->AddRef();
    return frame;
}

void QoFramePool::Add() {
    auto* frame = new QoNetPacket;
    frame->m_pool = this;
    frame->m_place = m_frames.size();
    m_frames.push_back(frame);
}

void QoFramePool::OnFree(QoNetPacket& frame) {
    m_firstFree = std::min(m_firstFree, frame.m_place);
    if (frame.m_place < kLastingFrames || frame.m_capacity <= kSmallFrame) return;
    frame.m_capacity = 0;
    frame.Reserve(kSmallFrame);
}

}  // namespace qo_lib
