#include "client/ui/framework/tip_box.h"

#include "client/core/game_client.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/rich_label.h"
#include "common/data/language.h"
#include "engine/pictures/nine_slice.h"
#include "engine/tree/scene.h"
#include "engine/widgets/button.h"

using namespace engine;

struct CGameTipBox::Look {
    const char* frame;
    const char* button;
    const char* pressedButton;
    Vec2 buttonStretch;
    bool resolves;
};

namespace {

const CGameTipBox::Look kPlain{"rim_138.png", "button_47.png", "button_47_s.png", {1.6f, 1.43f}, false};
const CGameTipBox::Look kButtonBox{"rim_138.png", "button_0002.png", "", {1, 1}, false};
const CGameTipBox::Look kResolving{"ui_0001.png", "button_0002.png", "", {1, 1}, true};

constexpr Size kFrameSize{400, 240};
constexpr Vec2 kTextMiddle{200, 160};
constexpr float kTextWidth = 308;
constexpr float kTextHeight = 140;  // above the button
constexpr Color kTextColor{252, 255, 255};

std::string ResolveCaption() {
    return App() ? App()->Config().user["tip"]["resolve"].value : "ok";
}

}  // namespace

CGameTipBox::CGameTipBox() : CGameTipBox(kPlain) {
}

CGameTipBox::CGameTipBox(const Look& look) : ColorLayer({0, 0, 0, 125}), closesOnOutsideTouch(!look.resolves) {
    SetVisible(false);
    if (!look.resolves) Put<ColorLayer>(At(Middle()).Anchor(kMiddle), Color{50, 50, 50, 200}, Size{380, 232});
    auto& frame = Put<NineSlice>(At(Middle()), look.frame, kFrameSize);
    m_text = &frame.Put<CGameRichLabel>(At(0, 0));

    auto& ok = frame.Put<Button>(At(0, 0), look.button, look.pressedButton);
    ok.SetPosition({kTextMiddle.x, ok.Height() / 2 + 20});
    ok.Stretch({ok.Width() * look.buttonStretch.x, ok.Height() * look.buttonStretch.y});
    ok.SetTitle(look.resolves ? ResolveCaption() : LanStringFind("BUTTON_OK"), TextStyle(26)).OnTap([this] {
        if (onOk) onOk();
        CloseTip();
    });
}

Ref<CGameTipBox> CGameTipBox::CreateTipBox(bool resolve) {
    return create<CGameTipBox>(resolve ? kResolving : kButtonBox);
}

void CGameTipBox::OpenTip(const std::string& text) {
    // A long text, such as a server's, is set smaller, so that it leaves the button free.
    constexpr float kSmallest = 14;
    float size = 26;
    m_text->setText(text, kTextColor, kDefaultFont, size, kTextWidth, 0);
    while (m_text->GetHeight() > kTextHeight && size > kSmallest) m_text->setFontSize(size -= 2);
    m_text->SetPosition(kTextMiddle - Vec2{m_text->GetWidth() / 2, m_text->GetHeight() / 2});

    SetVisible(true);
    RemoveTouchListeners();
    SwallowTouches(kAheadOfWindows).ended = [this](Touch&) {
        if (closesOnOutsideTouch) CloseTip();
    };
}

const std::string& CGameTipBox::GetText() const {
    return m_text->getString();
}

CGameTipBox* AddOutGame(Node* parent, const char* text) {
    if (!parent) return nullptr;
    CloseLoadingAction(parent);
    CGameTipBox* shown = parent->Child<CGameTipBox>(kAboveAllWindows);
    if (shown && !dynamic_cast<Scene*>(parent)) return shown;

    shown = parent->Add(CGameTipBox::CreateTipBox(true), kAboveAllWindows, kAboveAllWindows);
    shown->OpenTip(text ? text : LanStringFind("MSG_SERVER_CONNECT_TIMEOUT"));
    return shown;
}
