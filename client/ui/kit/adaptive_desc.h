#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/data/language.h"

namespace engine {
class ImageView;
}

// Paragraphs under the title "Rules", in a frame that is as high as they need and scrolls beyond its limit. A tap
// anywhere closes it.
class CGameAdaptiveDesc : public CGameBaseLayer {
public:
    bool init() override;

    // "#" in a paragraph begins a new line. Nothing is shown without paragraphs.
    void setText(const std::vector<std::string>& paragraphs, const std::string& font, float fontSize,
                 engine::Color color, float width, float gap, float margin, float maxHeight);

private:
    void addListener() override;

    engine::ImageView* m_frame = nullptr;
};

CGameAdaptiveDesc* ShowRules(engine::Node* parent, const std::string& text);  // null for no parent

// The rules of a feature as all windows show them; "|" in the text of the key begins a paragraph. The numbers fill its
// placeholders, so that the text says what the settings hold.
//
//     OnTap(kRules, [this] { ShowDescription(this, "UI_BABEL_BUTTON_DESCINFO"); });
template <class... Numbers>
CGameAdaptiveDesc* ShowDescription(engine::Node* parent, const char* key, const Numbers&... numbers) {
    return ShowRules(parent, FormatText(LanStringFind(key), numbers...));
}
