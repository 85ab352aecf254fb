#include "qo_lib/ref.h"

#include <gtest/gtest.h>

#include <future>

using namespace qo_lib;

class Counted : public QoRefBase {
public:
    explicit Counted(int& deleted) : m_deleted(deleted) {}
    ~Counted() override { ++m_deleted; }

private:
    int& m_deleted;
};

TEST(Ref, LastReleaseFromAnyThreadDeletes) {
    int deleted = 0;
    auto* object = new Counted(deleted);
    const auto use = [object] {
        for (int i = 0; i < 10000; ++i) {
            object->AddRef();
            object->Release();
        }
        object->Release();
    };
    object->AddRef();
    EXPECT_EQ(object->GetRef(), 2);
    std::future<void> other = std::async(std::launch::async, use);
    use();
    other.get();
    EXPECT_EQ(deleted, 1);
}
