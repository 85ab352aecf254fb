#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "qo_lib/ref.h"

namespace qo_lib {

class QoFramePool;
class QoPacket;

// One command on its way through a connection: a head of 5 bytes, then the command's bytes.
//
//   flags     1  0x50 | 1 scrambled | 2 compress mark | 4 system frame
//   sequence  2
//   length    2  1 to 65535
//   payload
//
// The compress mark has no effect: no payload is compressed.
class QoNetPacket : public QoRefBase {
public:
    static constexpr int kHeadSize = 5;
    static constexpr int kMaxPayload = 65535;

    // The size of the frame at the start of these bytes. 0 while it is incomplete, -1 when this isn't a frame.
    static int Recognise(const char* bytes, int length);

    QoNetPacket();
    void Release() override;

    bool AddCmdPacket(const QoPacket& command);  // begins a new frame; false when a frame can't hold it
    void SetSeq(uint16_t sequence);
    void SetSysPacket() { Flags() |= kSystem; }
    void Compress() { Flags() |= kCompressed; }
    bool Uncompress();
    void Encrypt(const uint8_t* key, int keyLength);
    void Decrypt(const uint8_t* key, int keyLength);

    bool IsSysPacket() const { return m_bytes[0] & kSystem; }
    bool IsCompress() const { return m_bytes[0] & kCompressed; }
    bool IsEncrypt() const { return m_bytes[0] & kScrambled; }

    int GetHeadSize() const { return kHeadSize; }
    int GetTotalSize() const { return m_size; }
    const char* GetData() const { return m_bytes.get(); }

    void CopyFrame(const char* bytes, int size);  // a whole frame, as recognised

    // The command reads the frame's own bytes, so keep the frame until the command is handled.
    void AttachCmdPacket(QoPacket& command);

private:
    friend class QoFramePool;

    enum Flag : char { kScrambled = 1, kCompressed = 2, kSystem = 4 };

    char& Flags() { return m_bytes[0]; }
    void Reserve(int size);
    void Scramble(const uint8_t* key, int keyLength);

    std::unique_ptr<char[]> m_bytes;
    int m_capacity = 0;
    int m_size = 0;

    QoFramePool* m_pool = nullptr;
    size_t m_place = 0;  // in the pool
};

// The frames of all connections' incoming commands, for one thread.
//
// It holds a reference to each of its frames. A frame is free again when its user has called Release.
// It grows when needed and must outlive every user.
class QoFramePool {
public:
    QoFramePool();
    ~QoFramePool();
    QoFramePool(const QoFramePool&) = delete;
    QoFramePool& operator=(const QoFramePool&) = delete;

    QoNetPacket* Take();
    int GetCount() const { return static_cast<int>(m_frames.size()); }

private:
    friend class QoNetPacket;

    void Add();
    void OnFree(QoNetPacket& frame);

    std::vector<QoNetPacket*> m_frames;
    size_t m_firstFree = 0;  // no frame before this one is free
    size_t m_nextNotice;
};

}  // namespace qo_lib
