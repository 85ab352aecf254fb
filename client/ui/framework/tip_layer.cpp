/*
 * Asks a question in a message frame with two buttons. Each button passes its stored action to
 * Answer, which runs it, if there is one, and then removes the layer.
 */
#include "client/ui/framework/tip_layer.h"

#include "client/ui/framework/message_frame.h"

using namespace engine;

namespace {

const TextStyle kCaption(22, {255, 238, 210});

}  // namespace

CGameTipLayer::CGameTipLayer() : CGameBaseLayer(50) {
    m_frame = &Put<CMessageFrame>(At(Middle()), "rim_138.png", true);

    m_ok = &m_frame->PutButton(-100);
    SetCaption(*m_ok, LanStringFind("BUTTON_OK"), kCaption);
    m_ok->OnTap([this] { Answer(m_onOk); });

    m_cancel = &m_frame->PutButton(100, CMessageFrame::kOtherButton);
    SetCaption(*m_cancel, LanStringFind("BUTTON_CANCEL"), kCaption);
    m_cancel->OnTap([this] { Answer(m_onCancel); });
}

void CGameTipLayer::LeaveOnlyOk() {
    // The buttons stand at -100 and 100 from the middle, so 0 centres the one that is left.
    m_ok->SetX(0);
    m_cancel->SetVisible(false);
}

// Takes a copy, so the running action stays whole even if it sets another one on this layer.
void CGameTipLayer::Answer(std::function<void()> action) {
    if (action) action();
    CloseTip();
}

void CGameTipLayer::setTipText(const std::string& text) {
    m_frame->SetText(text, 22);
}

void CGameTipLayer::setTouchOKText(const std::string& caption) {
    SetCaption(*m_ok, caption, kCaption);
}

const std::string& CGameTipLayer::GetText() const {
    return m_frame->GetText();
}
