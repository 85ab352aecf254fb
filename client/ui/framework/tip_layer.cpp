#include "client/ui/framework/tip_layer.h"

#include "client/ui/framework/message_frame.h"
#include "client/ui/framework/rich_label.h"

using namespace engine;

namespace {

const TextStyle kCaption(22, {255, 238, 210});

}  // namespace

CGameTipLayer::CGameTipLayer() : CGameBaseLayer(50) {
    Node& frame = PutMessageFrame(*this, "rim_138.png", true);
    m_text = &frame.Put<CGameRichLabel>(At(0, 0));

    m_ok = &PutMessageButton(frame, 100);
    SetCaption(*m_ok, LanStringFind("BUTTON_OK"), kCaption);
    m_ok->OnTap([this] { Answer(m_onOk); });

    Button& cancel = PutMessageButton(frame, 300);
    SetCaption(cancel, LanStringFind("BUTTON_CANCEL"), kCaption);
    cancel.OnTap([this] { Answer(m_onCancel); });
}

void CGameTipLayer::Answer(std::function<void()> action) {
    if (action) action();
    CloseTip();
}

void CGameTipLayer::setTipText(const std::string& text) {
    SetMessageText(*m_text, text, 22);
}

void CGameTipLayer::setTouchOKText(const std::string& caption) {
    SetCaption(*m_ok, caption, kCaption);
}

const std::string& CGameTipLayer::GetText() const {
    return m_text->getString();
}
