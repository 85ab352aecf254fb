/*
 * Builds the block once with placeholder content and lets the owner replace each part by its own
 * method. Nothing is read from the user here, so a changed value shows only after the matching
 * call.
 */
#include "client/ui/hud/info_block.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/user_head.h"

using namespace engine;

namespace {

constexpr float kNameWidth = 148;

}  // namespace

CInfoBlock::CInfoBlock() : Node({260, 69}) {
    const Vec2 head{43, 36};
    Put<Sprite>(At(0, 35).Anchor(kLeft).Scale(1.2f), "decorate_149.png");
    m_head = &Put<Sprite>(At(head).Scale(0.6f), "head1000.png");
    Put<Sprite>(At(head), "decorate_151.png");

    m_name = &Put<Label>(At(84, 51).Anchor(kLeft), "", TextStyle(22));
    m_level = &Put<Label>(At(84, 22).Anchor(kLeft), "", TextStyle(22, {255, 228, 165}));
    m_vipBadge = &Put<Sprite>(At(158, 21).Anchor(kLeft).Scale(0.6f), "font_24.png");
    // A child of the badge, so it is hidden and scaled along with it: 1.5 times 0.6 draws the
    // digits at 0.9.
    m_vipDigits = &m_vipBadge->Put<Label>(At(m_vipBadge->Width(), m_vipBadge->Middle().y).Anchor(kLeft).Scale(1.5f), "",
                                          GlyphStrip{"res/font/vip_number.png", {16, 24}});
    // No badge until ShowVip gets a level above 0.
    m_vipBadge->SetVisible(false);

    MakeButton(*this, [] { Enter(kFuncUserInfo); }, {1, ADDWIDTH});
}

void CInfoBlock::ShowHead(uint32_t headId) {
    m_head->SetFrame(UserHeadFrame(headId));
}

void CInfoBlock::ShowName(const std::string& name) {
    m_name->SetText(name);
    // The name starts at 84, so it ends at 232 at most, inside the block's 260.
    FitWidth(*m_name, kNameWidth);
}

void CInfoBlock::ShowLevel(int level) {
    m_level->SetText(LevelText(level));
}

void CInfoBlock::ShowVip(int level) {
    m_vipBadge->SetVisible(level > 0);
    m_vipDigits->SetText(std::to_string(level));
}
