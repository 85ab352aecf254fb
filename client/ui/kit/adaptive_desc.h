#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"

namespace engine {
class ImageView;
}

// Paragraphs in a frame that is as high as they need, and scrolls beyond its limit. A tap anywhere closes it.
class CGameAdaptiveDesc : public CGameBaseLayer {
public:
    CGameAdaptiveDesc() : CGameBaseLayer(0) {}
    bool init() override;

    // "#" in a paragraph begins a new line. Nothing for no paragraphs.
    void setText(const std::vector<std::string>& paragraphs, const std::string& font, float fontSize,
                 engine::Color color, float width, float gap, float margin, float maxHeight);

private:
    void addListener() override;

    engine::ImageView* m_frame = nullptr;
};

// The rules of a feature as all windows show them; "|" in the text of the key begins a paragraph. Null for no parent.
//
//     OnTap(kRules, [this] { ShowDescription(this, "UI_BABEL_BUTTON_DESCINFO"); });
CGameAdaptiveDesc* ShowDescription(engine::Node* parent, const char* key, int z = 300);
