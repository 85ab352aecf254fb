/*
 * Lays out paragraphs in a panel whose frame is cut to their height, up to a limit beyond which
 * they scroll. ShowRules creates the panel, adds it to the parent and fills it from one text.
 * init() finds the frame that setText works on, so setText may be called only after it has
 * succeeded. A tap beside the text closes the panel through the layer's listener, and one on the
 * text through a scroll view that reports taps.
 */
#include "client/ui/kit/adaptive_desc.h"

#include <algorithm>

#include "client/ui/kit/ui_text.h"
#include "common/data/columns.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr Color kPoint{255, 200, 80};

// A view that tells a tap on its content from a drag.
class CTappedView : public ScrollView {
public:
    CTappedView(Size size, std::function<void()> onTap) : ScrollView(size), m_onTap(std::move(onTap)) {}

private:
    void onTouchEnded(Touch& touch) override {
        // Asked before the base class ends the touch. The callback comes last, because it removes
        // the panel that this view belongs to.
        const bool tapped = IsTap();
        ScrollView::onTouchEnded(touch);
        if (tapped) m_onTap();
    }

    const std::function<void()> m_onTap;
};

}  // namespace

bool CGameAdaptiveDesc::init() {
    if (LoadLayout("res/desc_back.ExportJson")) m_frame = Root()->Find<ImageView>("Image_13");
    return m_frame && Root()->Find("title") && Root()->Find("close");
}

void CGameAdaptiveDesc::addListener() {
    TouchListener& listener = SwallowTouches();
    listener.began = [this](Touch&) { return IsShown(); };
    listener.ended = [this](Touch&) { Remove(); };
}

void CGameAdaptiveDesc::setText(const std::vector<std::string>& paragraphs, const std::string& font, float fontSize,
                                Color color, float width, float gap, float margin, float maxHeight) {
    constexpr float kUnderTitle = 14;
    constexpr float kIndent = 24;  // of paragraphs, after their bullets
    if (paragraphs.empty()) return;
    const float indent = paragraphs.size() > 1 ? kIndent : 0;
    const Size room{width - 2 * margin, maxHeight};
    // The indent is taken off the wrapping width, so that indented lines end at the same right
    // edge. A width of 600 with margins of 25 leaves 550, and 526 after a bullet.
    TextStyle style = TextStyle(fontSize, color).Wrapped(room.width - indent);
    style.font = font;

    const Ref<Node> stack = create<Node>();
    float height = 0;
    for (const std::string& paragraph : paragraphs) {
        // The text grows downwards from 0, so a line stands at -height, and height ends as the
        // total. The gap comes before each paragraph but the first.
        if (height > 0) height += gap;
        if (indent > 0) stack->Put<CGameUiText>(At(0, -height).Anchor(kTopLeft), "•", TextStyle(fontSize, kPoint));
        for (const std::string& line : SplitList<std::string>(paragraph, "#")) {
            height += stack->Put<CGameUiText>(At(indent, -height).Anchor(kTopLeft), line, style).Height();
        }
    }

    const Size shown{room.width, std::min(height, room.height)};
    // Takes away the text of an earlier call. The title and the close mark must not be children of
    // the frame, since they are looked up again below.
    m_frame->RemoveChildren();
    // A text 200 high with margins of 25 makes a frame of 200 + 50 + 14 = 264.
    m_frame->Slice({width, shown.height + 2 * margin + kUnderTitle});
    Root()->Find("title")->SetPosition(m_frame->Box().At(kTop) - Vec2{0, 4});
    Root()->Find("close")->SetPosition(m_frame->Box().At(kTopRight) - Vec2{8, 8});
    auto& view = m_frame->Put<CTappedView>(At(margin, margin), shown, [this] { Remove(); });
    view.SetContentSize({shown.width, height});
    view.SetBounces(height > shown.height);  // so a swipe at either end is no tap, which closes it
    // The stack's first line is at its 0 and the rest below, so it is put at the upper edge of the
    // content.
    view.Add(stack, At(0, height));
}

CGameAdaptiveDesc* ShowRules(Node* parent, const std::string& text) {
    constexpr int kInFront = 300;
    CGameAdaptiveDesc* panel = parent ? parent->Add(create<CGameAdaptiveDesc>(), kInFront) : nullptr;
    if (!panel) return nullptr;
    panel->setText(SplitList<std::string>(text, "|"), MyFont, 22, {255, 243, 210}, 600, 20, 25, 350);
    return panel;
}
