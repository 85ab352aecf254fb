#pragma once

#include <cstdint>
#include <functional>

#include "engine/tree/layer.h"

namespace engine {
class Label;
class Progress;
}  // namespace engine

// Asks whether to download a large update now. Its owner removes it.
class CUpdateQuestion : public engine::ColorLayer {
public:
    CUpdateQuestion(std::function<void()> onOk, std::function<void()> onCancel);
};

// The progress bar of a download, with the package's number and size above it. It can be updated in every frame.
class CUpdateProgress : public engine::Layer {
public:
    explicit CUpdateProgress(size_t count);

    void Show(size_t number, uint64_t downloaded, uint64_t total);

private:
    const size_t m_count;
    size_t m_number = 0;
    int m_percent = 0;
    engine::Progress* m_bar = nullptr;
    engine::Label* m_numberText = nullptr;
    engine::Label* m_sizeText = nullptr;
};
