#pragma once

#include "qo_lib/ref.h"

namespace qo_lib {

// A large block of bytes from a pool that all threads share. Call Release when done with it.
class IBuffer : public QoRefBase {
public:
    virtual int GetSize() const = 0;
    virtual char* GetData() = 0;
};

class Qo_Buffer final : public IBuffer {
public:
    static constexpr int kCapacity = 131072;

    void SetSize(int size) { m_size = size; }
    int GetSize() const override { return m_size; }
    char* GetData() override { return m_data; }

private:
    int m_size = 0;
    char m_data[kCapacity];
};

// The bytes still have their previous content. Null for a size below 0 or above 131071.
IBuffer* QoCreateBuffer(int size);

}  // namespace qo_lib
