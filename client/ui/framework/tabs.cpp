#include "client/ui/framework/tabs.h"

#include "engine/widgets/text.h"

using namespace engine;

namespace {

constexpr int kCaptionTag = 1;

struct STabLook {
    explicit STabLook(const ImageView& tab) : frame(tab.GetFrame()), scale(tab.Scale()) {
        if (const Text* caption = tab.Child<Text>(kCaptionTag)) {
            captionX = caption->Position().x;
            captionStyle = caption->Style();
        }
    }

    void GiveTo(ImageView& tab) const {
        tab.SetFrame(frame);
        tab.SetScale(scale);
        if (Text* caption = tab.Child<Text>(kCaptionTag)) {
            caption->SetX(captionX);
            caption->SetStyle(captionStyle);
        }
    }

    Frame frame;
    Vec2 scale;
    float captionX = 0;
    TextStyle captionStyle;
};

}  // namespace

void CTabs::Add(ImageView& tab, std::function<void()> onChosen) {
    if (!m_chosen) m_chosen = m_lookingChosen = &tab;
    tab.OnTouch([this, &tab, onChosen = std::move(onChosen)](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::kMoved || &tab == m_chosen) return;
        MoveLookTo(phase == TouchPhase::kCancelled ? *m_chosen : tab);
        if (phase != TouchPhase::kEnded) return;
        m_chosen = &tab;
        onChosen();
    });
}

void CTabs::MoveLookTo(ImageView& tab) {
    const STabLook plain(tab);
    STabLook(*m_lookingChosen).GiveTo(tab);
    plain.GiveTo(*m_lookingChosen);
    m_lookingChosen = &tab;
}
