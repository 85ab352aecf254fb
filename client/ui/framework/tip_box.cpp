/*
 * Builds a message box with one button over a dimmed background. A Look picks the pictures and the
 * behaviour, and the box stays hidden until OpenTip gives it a text and starts taking touches.
 * ShowBox and AddOutGame both remove the loading mask, add a box to the given node and open it.
 */
#include "client/ui/framework/tip_box.h"

#include "client/core/game_client.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/message_frame.h"
#include "common/data/language.h"
#include "engine/tree/scene.h"

using namespace engine;

// What differs between the kinds of box. "resolves" also decides where the caption comes from and
// whether a touch outside closes the box.
struct CGameTipBox::Look {
    const char* frame;
    const char* button;  // null for that of the confirmations
    bool resolves;
};

namespace {

const CGameTipBox::Look kPlain{"rim_138.png", nullptr, false};
const CGameTipBox::Look kButtonBox{"rim_138.png", "button_0002.png", false};
const CGameTipBox::Look kResolving{"ui_0001.png", "button_0002.png", true};

std::string ResolveCaption() {
    // Without an app there is no configuration to read, hence the fixed word.
    return App() ? App()->Config().user["tip"]["resolve"].value : "ok";
}

}  // namespace

CGameTipBox::CGameTipBox() : CGameTipBox(kPlain) {
}

CGameTipBox::CGameTipBox(const Look& look) : ColorLayer({0, 0, 0, 125}), closesOnOutsideTouch(!look.resolves) {
    SetVisible(false);
    m_frame = &Put<CMessageFrame>(At(Middle()), look.frame, !look.resolves);

    Button& ok =
        look.button ? m_frame->Foot().Put<Button>(At(0, 20).Anchor(kBottom), look.button) : m_frame->PutButton(0);
    SetCaption(ok, look.resolves ? ResolveCaption() : LanStringFind("BUTTON_OK"), TextStyle(26));
    ok.OnTap([this] {
        if (onOk) onOk();
        CloseTip();
    });
}

Ref<CGameTipBox> CGameTipBox::CreateTipBox(bool resolve) {
    return create<CGameTipBox>(resolve ? kResolving : kButtonBox);
}

void CGameTipBox::OpenTip(const std::string& text) {
    m_frame->SetText(text, 26);
    SetVisible(true);
    // OpenTip may be called again with another text; this keeps the listeners from piling up.
    RemoveTouchListeners();
    SwallowTouches(kAheadOfWindows).ended = [this](Touch&) {
        if (closesOnOutsideTouch) CloseTip();
    };
}

const std::string& CGameTipBox::GetText() const {
    return m_frame->GetText();
}

void ShowBox(Node* scene, const std::string& text, std::function<void()> onOk) {
    if (!scene) return;
    CloseLoadingAction(scene);
    CGameTipBox& box = *scene->Add(create<CGameTipBox>(), kAboveAllWindows);
    box.closesOnOutsideTouch = !onOk;
    box.onOk = std::move(onOk);
    box.OpenTip(text);
}

CGameTipBox* AddOutGame(Node* parent, const char* text) {
    if (!parent) return nullptr;
    CloseLoadingAction(parent);
    CGameTipBox* shown = parent->Child<CGameTipBox>(kAboveAllWindows);
    // A layer keeps the box it has, with its old text: the new text is not shown. A scene goes on
    // and gets another box.
    if (shown && !dynamic_cast<Scene*>(parent)) return shown;

    // The last argument is the key that Child looks for above, so the next call on a layer finds
    // this box.
    shown = parent->Add(CGameTipBox::CreateTipBox(true), kAboveAllWindows, kAboveAllWindows);
    shown->OpenTip(text ? text : LanStringFind("MSG_SERVER_CONNECT_TIMEOUT"));
    return shown;
}
