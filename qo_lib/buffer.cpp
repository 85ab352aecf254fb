#include "qo_lib/buffer.h"

#include <vector>

#include "qo_lib/log.h"
#include "qo_lib/thread.h"

namespace qo_lib {
namespace {

// Holds one reference to each buffer, so a count of 1 means that the buffer is free.
struct BufferPool {
    ~BufferPool() {
        for (Qo_Buffer* buffer : buffers) buffer->Release();
    }

    Qo_Buffer* Take() {
        for (Qo_Buffer* buffer : buffers) {
            if (buffer->GetRef() == 1) return buffer;
        }
        qoLog().Info("IBuffer more than %d", static_cast<int>(buffers.size()));
        buffers.push_back(new Qo_Buffer);
        return buffers.back();
    }

    QoMutex mutex;
    std::vector<Qo_Buffer*> buffers;
};

}  // namespace

IBuffer* QoCreateBuffer(int size) {
    if (size < 0 || size >= Qo_Buffer::kCapacity) return nullptr;
    static BufferPool pool;
    QoLockGuard guard(pool.mutex);
    Qo_Buffer* buffer = pool.Take();
    buffer->AddRef();
    buffer->SetSize(size);
    return buffer;
}

}  // namespace qo_lib
