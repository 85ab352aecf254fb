#include "client/ui/framework/toast.h"

#include "client/ui/framework/rich_label.h"
#include "engine/pictures/nine_slice.h"

using namespace engine;

void CGameTipAutoDisappear::setString(const std::string& text, float fontSize) {
    constexpr float kMargin = 30;
    m_text = text;
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setText(text, kWhite, kDefaultFont, fontSize, 0, 0);

    RemoveChildren();
    auto& frame = Put<NineSlice>(At(Middle()), "ui_01.png", Size{label->Width() + kMargin, label->Height() + kMargin});
    frame.Add(label, At(frame.Middle()).Anchor(kMiddle));
}

void CGameTipAutoDisappear::show() {
    if (m_text.empty()) return;
    SetVisible(true);
    SwallowTouches(kAheadOfWindows);
    After(m_displayTime, [this] { Remove(); });
}

void ShowToast(Node* parent, const std::string& text) {
    constexpr int kToastZ = 21212;
    if (!parent || text.empty()) return;
    auto& toast = *parent->Add(create<CGameTipAutoDisappear>(), kToastZ);
    toast.setString(text, 20);
    toast.setDisplayTime(1.5f);
    toast.show();
}
