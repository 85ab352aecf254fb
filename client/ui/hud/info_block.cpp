#include "client/ui/hud/info_block.h"

#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/windows.h"
#include "common/data/head_table.h"
#include "common/data/npc_table.h"

using namespace engine;

namespace {

constexpr const char* kDefaultHead = "head1000.png";
constexpr float kNameWidth = 148;

std::string HeadPicture(uint32_t headId) {
    if (const SNpc* npc = ResFindNpc(headId)) return npc->head;
    const SShowHead* head = ResFindShowHead(headId);
    return head ? head->path : kDefaultHead;
}

}  // namespace

CInfoBlock::CInfoBlock() : Node({260, 69}) {
    const Vec2 head{43, 36};
    Put<Sprite>(At(0, 35).Anchor(kLeft).Scale(1.2f), "decorate_149.png");
    m_head = &Put<Sprite>(At(head).Scale(0.6f), kDefaultHead);
    Put<Sprite>(At(head), "decorate_151.png");

    m_name = &Put<Label>(At(84, 51).Anchor(kLeft), "", TextStyle(22));
    m_level = &Put<Label>(At(84, 22).Anchor(kLeft), "", TextStyle(22, {255, 228, 165}));
    m_vipBadge = &Put<Sprite>(At(158, 21).Anchor(kLeft).Scale(0.6f), "font_24.png");
    m_vipDigits = &m_vipBadge->Put<Label>(At(m_vipBadge->Width(), m_vipBadge->Middle().y).Anchor(kLeft).Scale(1.5f), "",
                                          GlyphStrip{"res/font/vip_number.png", {16, 24}});
    m_vipBadge->SetVisible(false);

    MakeButton(*this, [] { OpenWindow(kFuncUserInfo); }, {1, ADDWIDTH});
}

void CInfoBlock::ShowHead(uint32_t headId) {
    if (!m_head->SetFrame(HeadPicture(headId))) m_head->SetFrame(kDefaultHead);
}

void CInfoBlock::ShowName(const std::string& name) {
    m_name->SetText(name);
    FitWidth(*m_name, kNameWidth);
}

void CInfoBlock::ShowLevel(int level) {
    m_level->SetText(FormatText("Lv %d", level));
}

void CInfoBlock::ShowVip(int level) {
    m_vipBadge->SetVisible(level > 0);
    m_vipDigits->SetText(std::to_string(level));
}
