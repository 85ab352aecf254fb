#include "client/ui/kit/adaptive_desc.h"

#include <algorithm>

#include "client/ui/kit/ui_text.h"
#include "common/data/columns.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// A view that tells a tap on its content from a drag.
class CTappedView : public ScrollView {
public:
    CTappedView(Size size, std::function<void()> onTap) : ScrollView(size), m_onTap(std::move(onTap)) {}

private:
    void onTouchEnded(Touch& touch) override {
        const bool tapped = IsTap();
        ScrollView::onTouchEnded(touch);
        if (tapped) m_onTap();
    }

    const std::function<void()> m_onTap;
};

}  // namespace

bool CGameAdaptiveDesc::init() {
    if (LoadLayout("res/desc_back.ExportJson")) m_frame = Root()->Find<ImageView>("Image_13");
    return m_frame != nullptr;
}

void CGameAdaptiveDesc::addListener() {
    TouchListener& listener = SwallowTouches();
    listener.began = [this](Touch&) { return IsShown(); };
    listener.ended = [this](Touch&) { Remove(); };
}

void CGameAdaptiveDesc::setText(const std::vector<std::string>& paragraphs, const std::string& font, float fontSize,
                                Color color, float width, float gap, float margin, float maxHeight) {
    if (paragraphs.empty()) return;
    TextStyle style = TextStyle(fontSize, color).Wrapped(width - 2 * margin);
    style.font = font;

    const Ref<Node> stack = create<Node>();
    float height = 0;
    for (const std::string& paragraph : paragraphs) {
        if (height > 0) height += gap;
        for (const std::string& line : SplitList<std::string>(paragraph, "#")) {
            height += stack->Put<CGameUiText>(At(0, -height).Anchor(kTopLeft), line, style).Height();
        }
    }

    const Size shown{style.area.width, std::min(height, maxHeight)};
    m_frame->RemoveChildren();
    m_frame->Slice({width, shown.height + 2 * margin});
    auto& view = m_frame->Put<CTappedView>(At(margin, margin), shown, [this] { Remove(); });
    view.SetContentSize({shown.width, height});
    view.Add(stack, At(0, height));
}

CGameAdaptiveDesc* ShowDescription(Node* parent, const char* key, int z) {
    CGameAdaptiveDesc* panel = parent ? parent->Add(create<CGameAdaptiveDesc>(), z) : nullptr;
    if (!panel) return nullptr;
    panel->setText(SplitList<std::string>(LanStringFind(key), "|"), MyFont, 22, {252, 225, 67}, 600, 20, 25, 270);
    return panel;
}
