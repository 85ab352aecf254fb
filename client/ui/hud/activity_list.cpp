/*
 * Fans a set of buttons out of one point and folds them back into it. init reads the table, leaves
 * out entrances that are away, stacks the buttons unseen at kHome and lays a dark strip under each
 * arm. OpenUI and closeUI both go through Fan, which moves, fades and stretches everything in the
 * same 0.1 seconds. m_open becomes true only once the list has come to rest, and taps and closing
 * depend on it.
 */
#include "client/ui/hud/activity_list.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/hud/pull_table.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kStep = 90;
constexpr float kStripWidth = 84;
constexpr float kSeconds = 0.1f;
constexpr int kButtonZ = 1;
constexpr int kGlowTag = 1;

enum EGlow { kUntilTapped, kWhileMarked };

constexpr struct {
    EFUNC_TYPE id;
    const char* file;
    const char* movement;
    EGlow shows;
} kGlows[] = {
    {kFuncActivities, "res/texiao/jingcaihuodong.ExportJson", "jingcaihuodong", kUntilTapped},
    {kFuncLoginShop, "res/texiao/youhuilibao.ExportJson", "Animation1", kWhileMarked},
};

// What is away when the list is made has no place in it.
bool IsAway(EFUNC_TYPE id) {
    const SEntrance::Condition& isPresent = EntranceOf(id).isPresent;
    // An entrance without a condition is present; one with a condition counts as away while there
    // is no user.
    return isPresent && !(GetUser() && isPresent(*GetUser()));
}

}  // namespace

bool CGameUIActivityList::init() {
    CUIPullTable table;
    if (!table.Load("activityBtn.csv")) return false;
    for (const SPullTable* row : table.Rows()) {
        if (!IsAway(static_cast<EFUNC_TYPE>(row->id))) PutButton(*row);
    }
    PutStrip(m_row, 0);
    PutStrip(m_column, -90);
    Put<Sprite>(At(kHome).Z(kButtonZ), kFrame);
    SetVisible(false);

    TouchListener& listener = ListenToTouches();
    listener.swallows = true;
    // Claims touches only while the list shows, so a hidden one lets them through to what lies
    // below.
    listener.began = [this](Touch&) { return IsVisible(); };
    listener.ended = [this](Touch&) { closeUI(); };
    return true;
}

void CGameUIActivityList::PutButton(const SPullTable& row) {
    const auto id = static_cast<EFUNC_TYPE>(row.id);
    // The tag is the function id, by which OpenUI and Touch_Activity find the button again.
    Sprite& button = Put<Sprite>(At(kHome).Z(kButtonZ).Tag(id), row.image);
    button.SetOpacity(0);
    for (const auto& glow : kGlows) {
        if (glow.id == id) AddEffect(button, glow.file, glow.movement, At(button.Middle()).Tag(kGlowTag));
    }
    MakeButton(button, [this, id] { Touch_Activity(id); });
    (row.type == SPullTable::kInRow ? m_row : m_column).buttons.push_back(&button);
}

// It runs from the middle of the list's own button to that of the last one, and is round at both ends.
void CGameUIActivityList::PutStrip(SArm& arm, float degrees) {
    // One step for each button, since the first already stands a step away from kHome: three
    // buttons give 270, which ends at the middle of the third.
    const Size size{kStep * arm.buttons.size(), kStripWidth};
    arm.strip = &Put<Node>(At(kHome).Anchor(kLeft), size);
    arm.strip->SetRotation(degrees);
    // Flat along its length, so that Fan can stretch it out from kHome.
    arm.strip->SetScale({0, 1});
    arm.strip->SetOpacity(0);
    arm.strip->CascadeOpacity(true);
    arm.strip->SetVisible(!arm.buttons.empty());
    arm.strip->Put<ColorLayer>(At(0, 0), kBlack.WithOpacity(150), size);
    arm.strip->Put<Sprite>(At(size.At(kRight)).Anchor(kLeft), "back_half.png");
    arm.strip->Put<Sprite>(At(size.At(kLeft)).Anchor(kRight), "back_half.png").SetFlipped(true);
}

void CGameUIActivityList::OpenUI() {
    // The list is still visible while it folds up, so a call at that moment is dropped too.
    if (IsVisible()) return;
    for (const auto& glow : kGlows) {
        // A button that was away at init has no child here, and its glow is skipped.
        Node* light = Child(glow.id) ? Child(glow.id)->Child(kGlowTag) : nullptr;
        if (light && glow.shows == kWhileMarked) light->SetVisible(IsMarked(glow.id));
    }
    Fan(true);
}

void CGameUIActivityList::closeUI() {
    if (m_open) Fan(false);
}

void CGameUIActivityList::Fan(bool out) {
    // Stays false until the movement ends, which keeps a tap or a second closing from interfering.
    m_open = false;
    SetVisible(true);
    const Action fade = out ? act::FadeIn(kSeconds) : act::FadeOut(kSeconds);
    for (const SArm* arm : {&m_row, &m_column}) {
        Vec2 place = kHome;
        for (Node* button : arm->buttons) {
            // On the way out the row's buttons go to x 132, 222 and so on. On the way back the
            // place stays kHome for all of them.
            if (out) place = place + arm->direction * kStep;
            button->Run(act::Together({fade, act::MoveTo(kSeconds, place)}));
        }
        arm->strip->Run(act::Together({fade, act::ScaleTo(kSeconds, Vec2{out ? 1.f : 0.f, 1})}));
    }
    After(kSeconds, [this, out] {
        m_open = out;
        SetVisible(out);
    });
}

void CGameUIActivityList::Touch_Activity(EFUNC_TYPE id) {
    if (!m_open) return;
    for (const auto& glow : kGlows) {
        if (glow.id == id && glow.shows == kUntilTapped) Child(id)->RemoveChild(kGlowTag);
    }
    Enter(id);
    // With its gate shut, the entrance leaves the list open.
    if (IsGateOpen(id)) closeUI();
}
