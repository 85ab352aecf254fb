/*
 * FromLayout binds a table row to its widgets and gives the building a first state, open and
 * without a countdown. Refresh then asks the entrance's conditions about the user and updates
 * colour, visibility and mark. Tick repeats just the part that changes with time, for entrances
 * with a countdown. Conditions an entrance doesn't have leave that first state as it is.
 */
#include "client/scene/hub/building.h"

#include "client/scene/hub/decorations.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/widgets.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

constexpr Color funcenable{255, 237, 0};  // the name of an open building
constexpr Color funcenable_x = kWhite;

constexpr float kPlatePadding = 24;  // of both sides together
constexpr float kCountdownPadding = 10;
constexpr float kFadeSeconds = 0.3f;

// Direct children only: the city's layouts use the same tags on several levels.
class CChildFinder {
public:
    // Tag 0 means the row doesn't name this widget, so the fallback is returned and nothing counts
    // as missing. Only the first missing tag is kept: a missing holder makes the searches below it
    // fail too, but the log still names the holder.
    template <class T = Widget>
    T* Find(const Node* parent, int tag, T* withoutTag = nullptr) {
        if (tag == 0) return withoutTag;
        T* child = parent ? parent->Child<T>(tag) : nullptr;
        if (!child && missingTag == 0) missingTag = tag;
        return child;
    }

    int missingTag = 0;
};

}  // namespace

std::optional<CBuilding> CBuilding::FromLayout(const SBuilding& row, Widget& root) {
    CChildFinder finder;
    // The building keeps a pointer to the row, so the row must outlive it.
    CBuilding made(row);
    made.m_body = finder.Find(&root, row.tags.building);
    Widget* holder = finder.Find(&root, row.tags.holder, made.m_body);
    Widget* plate = finder.Find(holder, row.tags.plate, holder);
    made.m_name = finder.Find<Text>(plate, row.tags.name);
    made.m_mark = finder.Find(holder, row.tags.mark);
    made.m_countdownText = finder.Find<Text>(made.m_body, row.tags.countdownText);
    made.m_countdownPanel = finder.Find(made.m_body, row.tags.countdownPanel);
    // One check covers all searches above. After it, the body and the name are set, while the mark
    // and the countdown widgets may still be null because their tag is 0.
    if (finder.missingTag != 0) {
        qo_lib::qoLog().Error("the city's layout has no widget %d for building %d", finder.missingTag, row.id);
        return std::nullopt;
    }

    made.m_body->SetTouchable(false);  // the city hears all touches itself, since any may become a drag
    made.m_body->CascadeOpacity(true);
    if (row.nameKey) made.m_name->SetText(LanStringFind(row.nameKey));
    // Without a plate, the name stands on the holder, whose width says nothing about the room for
    // the text.
    if (row.tags.plate != 0) FitWidth(*made.m_name, plate->Width() - kPlatePadding);
    if (made.m_mark) made.m_mark->SetVisible(false);
    made.SetOpen(true);
    // A building whose presence depends on the user starts hidden, until Refresh can ask.
    made.SetPresent(!EntranceOf(row.id).isPresent, false);
    made.ShowTimeLeft(std::nullopt);
    return made;
}

bool CBuilding::IsHit(Vec2 point, CGameUser& user) const {
    const SEntrance::Condition& isPresent = EntranceOf(m_row->id).isPresent;
    // The condition is asked again at the touch, because its answer may have changed since the
    // last refresh.
    return m_present && m_body->IsHit(point) && (!isPresent || isPresent(user));
}

void CBuilding::Refresh(CGameUser& user) {
    const SEntrance& entrance = EntranceOf(m_row->id);
    if (entrance.gate.isOpen) SetOpen(entrance.gate.isOpen(user));
    if (entrance.isPresent) SetPresent(entrance.isPresent(user), false);
    if (entrance.isMarked && m_mark) m_mark->SetVisible(entrance.isMarked(user));
    Tick(user);
}

void CBuilding::Tick(CGameUser& user) {
    const SEntrance& entrance = EntranceOf(m_row->id);
    if (!entrance.timeLeft) return;
    // Presence may change as the time runs out, so it is checked along with the countdown and not
    // left to the next Refresh.
    if (entrance.isPresent) SetPresent(entrance.isPresent(user), false);
    ShowTimeLeft(entrance.timeLeft(user));
}

void CBuilding::SetPresent(bool present, bool animated) {
    // This changes at once, so a building that is still fading out no longer takes touches.
    m_present = present;
    // Otherwise the Hide at the end of an earlier fade-out could still hide a building that has
    // just come back.
    m_body->StopActions();
    if (!animated) {
        m_body->SetVisible(present);
        m_body->SetOpacity(present ? 255 : 0);
    } else if (present) {
        m_body->SetVisible(true);
        m_body->Run(act::FadeIn(kFadeSeconds));
    } else {
        m_body->Run(act::Sequence({act::FadeOut(kFadeSeconds), act::Hide()}));
    }
}

void CBuilding::SetOpen(bool open) {
    m_name->SetColor(open ? funcenable : funcenable_x);
    m_body->SetBright(open);
    // A decoration that is set later stays as it is until the next call, which comes from Refresh
    // if the entrance has a gate condition.
    if (m_decoration) open ? m_decoration->clearGray() : m_decoration->setGray();
}

void CBuilding::ShowTimeLeft(std::optional<SEntrance::TimeLeft> left) {
    if (!m_countdownText) return;
    m_countdownText->SetVisible(left.has_value());
    if (m_countdownPanel) m_countdownPanel->SetVisible(left.has_value());
    // The text and the panel are only rebuilt when the number of seconds changes, not at each
    // tick.
    if (!left || left->seconds == m_shownSeconds) return;

    m_shownSeconds = left->seconds;
    m_countdownText->SetText(FormatDuration(LanStringFind(left->formatKey), left->seconds));
    // A panel without width would mean dividing by zero below.
    if (!m_countdownPanel || m_countdownPanel->Width() <= 0) return;
    const float width = m_countdownText->Width() + kCountdownPadding;
    // Stretches the panel to the text: a text 90 wide needs 100, so a panel 80 wide is scaled by
    // 1.25. Its height stays.
    m_countdownPanel->SetScale({width / m_countdownPanel->Width(), m_countdownPanel->Scale().y});
}
