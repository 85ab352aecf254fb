/*
 * Lays out a text and chooses the frame's size to suit it. SetText first tries the usual frame
 * with ever smaller letters, then a grown frame, and at last a scroll view within that. All tries
 * use the one label, which keeps the layout of the latest try. Each SetSize is followed up by
 * onResized, which fits the panel, frame, page and foot to the new size.
 */
#include "client/ui/framework/message_frame.h"

#include <algorithm>
#include <cmath>

#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/tree/layer.h"

using namespace engine;

namespace {

constexpr Size kUsualSize{400, 240};
constexpr Size kUsualRoom{308, 130};
constexpr Vec2 kUsualMiddle{200, 160};
constexpr float kHighestTop = 214;  // keeps many lines off the rim
constexpr float kSmallestFont = 18;

// Of a frame that has grown.
constexpr float kGrownWidth = 700;
constexpr float kGrownFont = 22;
constexpr float kSideMargin = 46;
constexpr float kTopMargin = 30;
constexpr float kFootHeight = 92;
constexpr float kScreenMargin = 50;

// The widest word in Latin letters, which a narrower label would cut.
float WidestWord(std::string_view text, const TextStyle& style) {
    // Bytes of other scripts in UTF-8 lie outside this range, so they end a word just as a space
    // does.
    const auto isLatin = [](char letter) { return letter > ' ' && letter <= '~'; };
    float widest = 0;
    for (auto begin = text.begin(); begin != text.end();) {
        begin = std::find_if(begin, text.end(), isLatin);
        const auto end = std::find_if_not(begin, text.end(), isLatin);
        widest = std::max(widest, MeasureText(text.substr(begin - text.begin(), end - begin), style).width);
        begin = end;
    }
    return widest;
}

// Makes the lines about equally long, so that no single word stands on the last one. Each try lays the text out again,
// so the width is found by halving.
void Balance(CGameRichLabel& label, float fontSize) {
    constexpr float kStep = 8;
    const int lines = label.GetLine();
    // A single line has nothing to balance.
    if (lines < 2) return;
    TextStyle style(fontSize);
    style.font = MyFont;
    const float widest = label.Width();
    const float spare = widest - WidestWord(label.getString(), style);
    int fitting = 0;  // steps from the widest
    // At least 1, so that a word wider than the label leaves the width alone.
    int tooMany = std::max(static_cast<int>(std::ceil(spare / kStep)), 1);
    // The line count holds at "fitting" steps and is taken to be lost at "tooMany". With a width
    // of 308 and a widest word of 100 there are 26 steps, and the first try is 13, a width of 204.
    // If the count holds there, 19 comes next.
    while (tooMany - fitting > 1) {
        const int steps = (fitting + tooMany) / 2;
        label.setWidth(widest - kStep * static_cast<float>(steps));
        (label.GetLine() == lines ? fitting : tooMany) = steps;
    }
    // Set once more, because the last try may have been too narrow.
    label.setWidth(widest - kStep * static_cast<float>(fitting));
}

}  // namespace

CMessageFrame::CMessageFrame(const char* frame, bool darkPanel)
    : m_panel(Put<ColorLayer>(At(0, 0).Anchor(kMiddle), Color{50, 50, 50, 200})),
      m_frame(Put<NineSlice>(At(0, 0), frame, kUsualSize)),
      m_page(m_frame.Put<Node>(At(0, 0))),
      m_foot(m_frame.Put<Node>(At(0, 0))),
      m_label(create<CGameRichLabel>()) {
    m_panel.SetVisible(darkPanel);
    SetAnchor(kMiddle);
    SetSize(kUsualSize);
}

void CMessageFrame::onResized() {
    m_panel.SetSize({Width() - 20, Height() - 8});
    m_panel.SetPosition(Middle());
    m_frame.SetSize(GetSize());
    m_frame.SetPosition(Middle());
    m_page.SetSize(GetSize());
    // Buttons are placed from the middle, so they keep their x when the frame grows.
    m_foot.SetX(Width() / 2);
}

void CMessageFrame::SetText(const std::string& text, float fontSize) {
    const auto fits = [&](float size, Size room) {
        m_label->setText(text, {252, 255, 255}, MyFont, size, room.width, 0);
        return m_label->GetHeight() <= room.height;
    };
    // Also drops a former scroll view. The label outlives it through m_label.
    m_page.RemoveChildren();

    m_label->setCentered(true);
    // The smallest letters decide whether the usual frame will do. If so, the loop goes down in
    // steps of 2, such as 24, 22, 20, and leaves the label laid out in the size it ends with.
    if (fits(kSmallestFont, kUsualRoom)) {
        while (!fits(fontSize, kUsualRoom) && fontSize > kSmallestFont) fontSize -= 2;
        Balance(*m_label, fontSize);
        SetSize(kUsualSize);
        // A text 60 high is centred, with its top at 190. One 130 high would reach 225, so it is
        // lowered to 214.
        const float top = std::min(kUsualMiddle.y + m_label->GetHeight() / 2, kHighestTop);
        m_page.Add(m_label, At(kUsualMiddle.x - m_label->GetWidth() / 2, top - m_label->GetHeight()));
        return;
    }

    m_label->setCentered(false);
    // On a screen 640 high this leaves 418 for the text, and the full frame is 540 high.
    const Size room{kGrownWidth - 2 * kSideMargin, ScreenSize().height - 2 * kScreenMargin - kTopMargin - kFootHeight};
    const bool whole = fits(kGrownFont, room);
    SetSize({kGrownWidth, kFootHeight + std::min(m_label->GetHeight(), room.height) + kTopMargin});
    if (whole) {
        m_page.Add(m_label, At(kSideMargin, kFootHeight));
    } else {
        ShowScrolling(room);
    }
}

// A bar beside the text shows that there is more.
void CMessageFrame::ShowScrolling(Size room) {
    auto& view = m_page.Put<ScrollView>(At(kSideMargin, kFootHeight).Anchor(kBottomLeft), room);
    view.SetContentSize(m_label->GetSize());
    view.Add(m_label, At(0, 0));

    // The bar is to the view as the view is to the text: for 418 of 836 it is 209 long. It never
    // gets shorter than 24.
    const Size barSize{4, std::max(room.height * room.height / m_label->GetHeight(), 24.f)};
    auto& bar = m_page.Put<ColorLayer>(At(view.Box().Right() + 12, 0), Color{255, 228, 165, 200}, barSize);
    const auto follow = [&view, &bar](ScrollEvent) {
        // The offset is smallest at the top of the text, which gives 1 and the bar's highest
        // place, and 0 at the end. The division needs a text higher than the view, and SetText
        // calls this only for such a text.
        bar.SetY(kFootHeight + (view.Height() - bar.Height()) * view.Offset().y / view.SmallestOffset().y);
    };
    // Set before the jump, so that the jump can bring the bar to its place.
    view.OnScroll(follow);
    view.JumpToTop();
}

Button& CMessageFrame::PutButton(float x, EButton kind) {
    const bool isMain = kind == kMainButton;
    auto& button = m_foot.Put<Button>(At(0, 0), isMain ? "button_47.png" : "button_47_blue.png",
                                      isMain ? "button_47_s.png" : "button_47_blue_s.png");
    button.Stretch({button.Width() * 1.6f, button.Height() * 1.43f});
    // Worked out after the stretch, from the new height.
    button.SetPosition({x, button.Height() / 2 + 20});
    return button;
}

void SetCaption(Button& button, const std::string& caption, const TextStyle& style) {
    button.SetTitle(caption, style.Outlined());
    // Comes after the title is set, and leaves 10 points free on each side.
    FitWidth(button.Title(), button.Width() - 20);
}
