/*
 * Draws a speaker's portrait, a speech frame and the words on it from three child nodes that are
 * put once, and mirrors them all for a speaker on the right.
 */
#include "client/ui/story/help_hero.h"

#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr Size kSize{500, 234};
constexpr float kWordWidth = 240;
constexpr float kWordX = 361;  // of its middle, which is the frame's without the tail
constexpr float kWordY = 56;

}  // namespace

CHelpHero::CHelpHero()
    : m_frame(Put<Sprite>(At(0, 0), "headtalk_00.png")),
      m_portrait(Put<Sprite>(At(0, 0))),
      m_word(Put<CGameRichLabel>(At(0, 0).Z(1))) {
    SetSize(kSize);
    m_word.setText("", kWhite, MyFont, 20, kWordWidth, 2);
}

void CHelpHero::SetHalfIcon(const std::string& frameName) {
    if (!frameName.empty()) m_portrait.SetFrame(frameName);
}

void CHelpHero::SetWord(bool fromRight, const std::string& text) {
    // An empty text changes nothing, so the former words and the former side stay.
    if (text.empty()) return;
    m_frame.SetFlipped(fromRight);
    m_frame.Place(At(fromRight ? 0 : kSize.width, 0).Anchor(fromRight ? kBottomLeft : kBottomRight));
    m_portrait.SetFlipped(fromRight);
    m_portrait.Place(At(fromRight ? kSize.width : 0, 0).Anchor(fromRight ? kBottomRight : kBottomLeft));
    m_word.setString(text);
    // The words' middle is mirrored too: 361 for a speaker on the left, 500 - 361 = 139 for one on
    // the right.
    m_word.Place(At(fromRight ? kSize.width - kWordX : kWordX, kWordY).Anchor(kMiddle).Z(1));
}
