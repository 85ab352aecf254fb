/*
 * Switches between tabs by copying looks onto their images. Each tab keeps a plain and a chosen
 * look, read from the layout when it is added, and ShowAsChosen gives every tab one of the two.
 * Touches go through OnTouch, which previews the pressed tab and calls Choose for a permitted tap.
 * Choose stores the index before it calls the action, so the action already sees the new choice.
 */
#include "client/ui/framework/tabs.h"

#include "client/ui/framework/press.h"
#include "engine/base/callback.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/text.h"

using namespace engine;

namespace {

Text* CaptionOf(const ImageView& tab) {
    for (const Ref<Node>& child : tab.Children()) {
        if (auto* text = dynamic_cast<Text*>(child.Get())) return text;
    }
    return nullptr;
}

struct STabLook {
    explicit STabLook(const ImageView& tab) : frame(tab.GetFrame()), scale(tab.Scale()) {
        if (const Text* caption = CaptionOf(tab)) {
            captionX = caption->Position().x;
            captionStyle = caption->Style();
        }
    }

    void GiveTo(ImageView& tab) const {
        tab.SetFrame(frame);
        tab.SetScale(scale);
        if (Text* caption = CaptionOf(tab)) {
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

struct CTabs::STab {
    ImageView* image;
    STabLook plain;
    STabLook chosen;
    std::function<void()> onChosen;
};

CTabs::CTabs() = default;
CTabs::~CTabs() = default;

void CTabs::Add(ImageView& tab, std::function<void()> onChosen) {
    const STabLook look(tab);
    // The first tab was stored with its chosen look as both. The second tab's look now becomes the
    // first's plain one, and later tabs borrow the first's chosen look.
    if (m_tabs.size() == 1) m_tabs[0].plain = look;
    Keep({&tab, look, m_tabs.empty() ? look : m_tabs[0].chosen, std::move(onChosen)});
}

void CTabs::Add(ImageView& tab, STabPictures pictures, std::function<void()> onChosen) {
    STab own{&tab, STabLook(tab), STabLook(tab), std::move(onChosen)};
    // Scale and caption are the same in both looks, so only the frame changes.
    own.plain.frame = FindFrame(pictures.plain);
    own.chosen.frame = FindFrame(pictures.chosen);
    Keep(std::move(own));
}

void CTabs::Keep(STab tab) {
    const int index = static_cast<int>(m_tabs.size());
    // Captures the index rather than the tab's address, because the vector may move its tabs as it
    // grows.
    tab.image->OnTouch([this, index](Widget&, TouchPhase phase, const Touch& touch) { OnTouch(index, phase, touch); });
    m_tabs.push_back(std::move(tab));
    ShowAsChosen(m_chosen);
}

void CTabs::Choose(int index) {
    if (index < 0 || index >= static_cast<int>(m_tabs.size())) return;
    m_chosen = index;
    ShowAsChosen(index);
    CallCopy(m_tabs[index].onChosen);
}

void CTabs::OnTouch(int index, TouchPhase phase, const Touch& touch) {
    // A new touch clears the flag; once set, it stays until the finger is lifted, even if the
    // finger comes back.
    m_hasStrayed = onlyTaps && phase != TouchPhase::kBegan && (m_hasStrayed || HasStrayed(touch));
    const bool isTapped = phase == TouchPhase::kEnded && !m_hasStrayed;
    if (index == m_chosen) {
        if (isTapped) CallCopy(onTappedAgain);
        return;
    }
    const bool isPressed = phase == TouchPhase::kBegan || phase == TouchPhase::kMoved;
    // Lifting or straying restores the real choice first, so a refusal by mayChoose has nothing to
    // undo.
    ShowAsChosen(isPressed && !m_hasStrayed ? index : m_chosen);
    if (isTapped && (!mayChoose || mayChoose(index))) Choose(index);
}

void CTabs::ShowAsChosen(int index) {
    // The index must be that of an existing tab.
    for (const STab& tab : m_tabs) (&tab == &m_tabs[index] ? tab.chosen : tab.plain).GiveTo(*tab.image);
}
