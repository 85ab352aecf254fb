/*
 * Draws one server as a line of three labels: the number at the left, the state at the right, the
 * name between them. The constructor creates the labels once, and for a list also the plate and
 * the rule. RefreshAreaInfo can be called again for another server; it replaces texts, colours and
 * shine, and FitName then places the name by the widths the two outer labels have just got.
 */
#include "client/stages/start/area_cell.h"

#include <algorithm>

#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"
#include "common/protocol/list_server.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kFontSize = 25;
constexpr float kMargin = 14;
constexpr float kGap = 8;
constexpr int kShineTag = 10;  // and its z

struct SStateLook {
    int state = 0;
    const char* key = nullptr;
    Color color = kWhite;  // of number and name
    Color stateColor = kWhite;
    Color stateOutline = kBlack;
};

const SStateLook kLooks[] = {
    {SAreaInfo::kClosed, "ELSS_CLOSE", {153, 153, 153}, {154, 154, 154}, kBlack},
    {SAreaInfo::kNew, "ELSS_NEW", {51, 255, 51}, {254, 247, 213}, {69, 221, 3}},
    {SAreaInfo::kRecommended, "ELSS_NEW", {51, 255, 51}, {254, 247, 213}, {69, 221, 3}},
    {SAreaInfo::kHot, "ELSS_HOT", {255, 0, 51}, kWhite, {255, 0, 0}},
};

// A state without a row gets the default look: white, and a null key, which RefreshAreaInfo shows
// as an empty state text.
SStateLook LookOf(int state) {
    for (const SStateLook& look : kLooks) {
        if (look.state == state) return look;
    }
    return {};
}

}  // namespace

CGameAreaCell::CGameAreaCell(Size size, EMode mode)
    : Node(size),
      m_mode(mode),
      m_number(Put<Label>(At(kMargin, Middle().y).Anchor(kLeft))),
      m_name(Put<Label>(At(Middle()))),
      m_state(Put<Label>(At(Width() - kMargin, Middle().y).Anchor(kRight))) {
    if (mode == kAlone) return;
    Put<NineSlice>(At(Middle()).Z(-1), "login_plate.png", Size{Width() - 8, Height() - 14});
    auto& rule = Put<Sprite>(At(Middle().x, 0).Anchor(kTop), "decorate_72000.png");
    rule.StretchTo({Width() - 2, rule.Height()});
}

void CGameAreaCell::RefreshAreaInfo(const SAreaInfo* server) {
    if (!server) return;
    m_serverId = server->serverId;
    const SStateLook look = LookOf(server->state);
    m_number.SetStyle(TextStyle(kFontSize, look.color));
    m_number.SetText(FormatText(LanStringFind("SHOW_AREA_INFO"), m_serverId));
    m_name.SetStyle(m_number.Style());
    m_name.SetText(server->name);
    m_state.SetStyle(TextStyle(kFontSize, look.stateColor).Outlined(look.stateOutline));
    m_state.SetText(look.key ? LanStringFind(look.key) : "");
    // Comes after all three texts are set, because it measures them.
    FitName();

    // The cell may have shown a recommended server before, so the old shine goes first; otherwise
    // it would stay, or a second one would lie on top.
    RemoveChild(kShineTag);
    if (m_mode == kInList && server->state == SAreaInfo::kRecommended) {
        AddEffect(*this, "res/texiao/xinqutuijian.ExportJson", "Animation2", At(Middle()).Z(kShineTag).Tag(kShineTag));
    }
}

// In the middle, as far as number and state leave it room.
void CGameAreaCell::FitName() {
    // In a cell 300 wide with a number of 60 and a state of 40, the name has from 82 to 238. One
    // that is 140 wide cannot stay centred at 150, as it would begin at 80, so its centre moves to
    // 152.
    const float left = kMargin + m_number.Width() + kGap;
    const float right = Width() - kMargin - m_state.Width() - kGap;
    FitWidth(m_name, right - left);
    const float half = m_name.Box().width / 2;
    m_name.SetX(std::max(left + half, std::min(Middle().x, right - half)));
}
