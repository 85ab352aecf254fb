/*
 * Runs the guide's steps one at a time from update. Without a step it looks for one, first the
 * follower that the last tap chose, then one that starts by itself; with a step it checks every
 * frame that the step still fits, and moves its picture, mask and pointer along. Touches only set
 * flags: a tap in the right place saves the step and sets m_closes, and the next update closes it.
 * Hide takes a step away without saving it, while CloseGuide saves it first. Two times shared by
 * all layers hold back hasty touches.
 */
#include "client/ui/guide/guide_layer.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/press.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/guide/guided_city.h"
#include "common/expr/game_expression.h"
#include "common/expr/interface_state.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"
#include "engine/render/material.h"
#include "engine/text/label.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

using namespace engine;
using qo_lib::QoTime;

qo_lib::QoEventDefine CEV_GUIDE_STEP_DONE("GuideStepDone", "d");
qo_lib::QoEventDefine CEV_GUIDE_SKIPPED("GuideSkipped", "");

namespace {

enum ECircle : uint8_t { kFinger, kFrame };
enum ECityLayer : uint8_t { kOnScreen, kFrontLayer, kCenterLayer, kBackLayer };

constexpr uint32_t kGuardMs = 500;
constexpr char kMaskUniforms[] =
    "uniform vec4 YY_SinTime;\nuniform float gui_x;\nuniform float gui_y;\nuniform float gui_wide;\n"
    "uniform float gui_height;\nuniform float gui_opacity;\n\n";

// The time when a step closed, or when a touch got through while one was shown. Hasty touches after either are ignored.
// All guide layers share this, because a new scene has a new layer.
uint32_t g_closedAt = -kGuardMs;
// Starting 500 before zero makes the difference exactly 500 when the clock reads 0, so nothing
// counts as recent at the start.
uint32_t g_touchedAt = -kGuardMs;

// Wraps rightly: it holds for a moment only, however long ago that time was.
bool WasJustNow(uint32_t time) {
    // The unsigned difference survives the clock's overflow: from 4294967196 to 200 it is 300,
    // which is still within the 500.
    return QoTime::Milliseconds() - time < kGuardMs;
}

bool Holds(const std::vector<qo_lib::QoExpr*>& conditions) {
    return GetUser() && GameExpr()->GetExprListBool(conditions, SExprContent(GetUser()));
}

// A step with an effectJump needs a place that is marked at run time, and can't be shown until
// g_guideEffectPos is set.
bool HasPlace(const SGuideData& step) {
    return step.effectJump == 0 || g_guideEffectPos;
}

// Null for id 0, for an unknown row, and for a step that has no place or whose conditions don't
// hold now.
const SGuideData* FindOpen(uint16_t id) {
    const SGuideData* step = id != 0 ? ResFindGuide(id) : nullptr;
    return step && HasPlace(*step) && Holds(step->openConditions) ? step : nullptr;
}

// With an autoFinishLevel of 10, a player of level 9 still gets the step and one of level 10
// doesn't. Once the player has skipped the guide, only steps marked cannotSkip start by
// themselves.
bool StartsNow(const SGuideData& step, const CGameUser& user, uint16_t panel) {
    return step.startsByItself && step.touchFace == panel && user.GetLevel() < step.autoFinishLevel &&
           (!user.guide.jump || step.cannotSkip) && HasPlace(step) && Holds(step.openConditions);
}

// A tapped step can pass here twice, from GoToNext and then from CloseGuide, so listeners may hear
// the same id again.
void SendSaveGuideID(uint32_t id) {
    if (id == 0 || !GetUser()) return;
    GetUser()->AddGuide(static_cast<int>(id));
    Broadcast(CEV_GUIDE_STEP_DONE, id);
}

const char* PictureOf(const char* key) {
    return App()->Config().game["guide"][key];
}

}  // namespace

bool CGameGuideLayer::init() {
    if (!App()) return false;
    m_image = &Put<Sprite>(At(0, 0));
    m_bubble = &Put<Sprite>(At(0, 0).Z(1), PictureOf("talk"));
    m_talk = &m_bubble->Put<CGameRichLabel>(At(0, 0));
    m_talk->setText("", kWhite, MyFont, 20, 296, 2);
    m_finger = AddEffect(*this, PictureOf("finger"), "Shou", At(0, 0).Z(2));
    m_frame = &Put<NineSlice>(At(0, 0).Z(2), PictureOf("redkuang"), Size{60, 60});
    m_hint = &Put<Label>(At(Middle()).Z(10), LanStringFind("PLEASE_GUIDE"), TextStyle(30, {250, 235, 0}).Outlined());
    // An opacity of 0 is also how ShowHint knows that no hint is on screen.
    m_hint->SetOpacity(0);
    m_skip = &Put<Sprite>(At(0, 0).Z(2), "button_49.png");
    auto& caption = m_skip->Put<Label>(At(m_skip->Middle()), LanStringFind("GUIDE_JUMP"), TextStyle(24).Outlined());
    FitWidth(caption, m_skip->Width() - 20);
    MakeButton(*m_skip, [this] { SkipAll(); });
    // The layer starts hidden, but its updates run, and they bring the first step.
    SetVisible(false);
    addListeners();
    StartUpdates();
    return m_finger != nullptr;
}

// The first listener hears every touch before everybody else, and hides hasty ones. The second is in the guide's own
// place, so everything in front of the guide can always be touched.
void CGameGuideLayer::addListeners() {
    ListenToTouches(kAheadOfAll).began = [this](Touch& touch) {
        // During a step, only touches that get through renew the time. After one at 1000 ms,
        // another at 1300 is stopped, and one at 1500 passes because the 500 ms are over.
        touch.stopped = WasJustNow(g_closedAt) || (IsShowing() && (m_closes || WasJustNow(g_touchedAt)));
        if (IsShowing() && !touch.stopped) g_touchedAt = QoTime::Milliseconds();
        return touch.stopped;
    };

    TouchListener& listener = ListenToTouches();
    listener.began = [this](Touch& touch) {
        if (!IsShowing()) return false;
        // Too early, or already closing: the touch is kept from everything behind but isn't
        // followed, so its end can't complete the step.
        if (!HearsTouches()) {
            touch.stopped = true;
            return false;
        }
        // While the finger is down, a marked place that vanishes doesn't hide the step, and its
        // spot stands still. Otherwise the area could move away before the finger lifts.
        m_isPressed = GetTouchArea().Contains(touch.point);
        // A step that neither catches touches nor is modal lets the tap through, so the same tap
        // can press the button below and complete the step.
        touch.stopped = m_step->catchesTouches || (m_isModal && !m_isPressed);
        return true;
    };
    listener.cancelled = [this](Touch&) { m_isPressed = false; };
    listener.ended = [this](Touch& touch) {
        m_isPressed = false;
        if (!IsShowing() || !HearsTouches()) return;
        const Rect area = GetTouchArea();
        // Both ends of the touch must lie in the area, so a finger that slides in or out completes
        // nothing.
        if (area.Contains(touch.start) && area.Contains(touch.point)) return GoToNext();
        if (!m_isModal) return;
        ShowHint();
        touch.stopped = true;
    };
}

bool CGameGuideLayer::HearsTouches() const {
    return !m_closes && QoTime::IsReached(m_listensAt, QoTime::Milliseconds());
}

void CGameGuideLayer::update(float /*seconds*/) {
    if (!GetUser()) return;
    // CloseGuide clears m_step, so the same update goes on to ShowNext and a chosen follower
    // appears without a gap.
    if (m_closes) CloseGuide();
    if (!m_step) return ShowNext();

    // A late answer may have completed the step or closed the window. The step returns whenever it is needed.
    const bool isOnItsPanel = App()->Panels().GetOpenPanel() == m_step->touchFace;
    // Hidden this way, a modal step isn't saved as done, and can start again later.
    if (m_isModal && !(isOnItsPanel && Holds(m_step->openConditions))) return Hide();
    if (!HasPlace(*m_step) && !m_isPressed) return Hide();
    // A step that isn't modal counts as done when the player leaves its panel: the next update
    // closes and saves it.
    if (!isOnItsPanel) m_closes = true;
    SetVisible(!IsCovered());
    Place();
    Point();
    Pulse();
}

void CGameGuideLayer::ShowNext() {
    // The id is taken out before the test, so a follower that can't open now is tried once and
    // then forgotten. It comes before the guard below, which would otherwise delay it.
    if (const uint16_t next = std::exchange(m_nextId, 0)) {
        if (const SGuideData* step = FindOpen(next)) return ShowGuide(*step);
    }
    if (WasJustNow(g_closedAt)) return;  // what the last touch has opened may still be on its way
    const uint16_t panel = App()->Panels().GetOpenPanel();
    const SGuideData* last = nullptr;  // of several, the last in the table
    for (const SGuideData* step : ResGetAllGuideData()) {
        if (StartsNow(*step, *GetUser(), panel)) last = step;
    }
    if (last) ShowGuide(*last);
}

void CGameGuideLayer::ShowGuide(const SGuideData& step) {
    constexpr float kSpotDelay = 0.1f;
    qo_lib::qoLog().Info("start guide id = %d", step.id);
    m_step = &step;
    m_isModal = !step.modalConditions.empty() && Holds(step.modalConditions);
    m_listensAt = QoTime::Milliseconds() + static_cast<uint32_t>(std::max(step.holdBackMs, 0));
    m_pointsAt = GetServerTime() + step.circleDelay;
    m_followsSpot = false;
    if (step.effectJump != 0) {
        // The comparison keeps a timer left over from an earlier step from turning this on for
        // another. Until it runs, Place uses the table's position and Point shows nothing.
        After(kSpotDelay, [this, &step] { m_followsSpot = m_step == &step; });
    }
    // The table's distances are meant for a height of 640: a cityScroll of -200 becomes -300 at a
    // height of 960. This comes before Place, which reads the scroll position back.
    if (IsInCity()) m_city->SetParNodePos(static_cast<float>(step.cityScroll) * Height() / 640);

    SetVisible(!IsCovered());
    SetFill(kBlack.WithOpacity(m_isModal ? step.maskOpacity : 0));
    m_skip->SetVisible(step.showsSkip);
    m_skip->SetPosition(step.skipPos);
    m_image->SetVisible(!step.maskImage.empty());
    if (!step.maskImage.empty()) {
        m_image->SetFrame(step.maskImage);
        m_image->SetScale(step.maskScale);
        m_image->SetRotation(step.maskRotation);
    }
    SetTalkText();
    Place();
    Point();
}

void CGameGuideLayer::CloseGuide() {
    qo_lib::qoLog().Info("end guide id = %d", m_step->id);
    // Must come before Hide, which clears m_step.
    SendSaveGuideID(static_cast<uint32_t>(m_step->id));
    Hide();
    NoteClick();
    g_closedAt = QoTime::Milliseconds();
}

// Leaves m_nextId alone, so the follower that GoToNext chose outlives the closing of its
// predecessor.
void CGameGuideLayer::Hide() {
    SetVisible(false);
    SetMaterial(nullptr);
    m_step = nullptr;
    m_closes = false;
    m_isPressed = false;
}

void CGameGuideLayer::GoToNext() {
    m_closes = true;
    SendSaveGuideID(static_cast<uint32_t>(m_step->id));  // now: the touch may end this scene before the next frame
    const SGuideData* row = m_step->nextId != 0 ? ResFindGuide(m_step->nextId) : nullptr;
    if (!row) return;
    const SGuideData* next = FindOpen(m_step->nextId);
    // If step 12 can't open and its jumpId is 15, step 15 is tried instead, but not the jumpId of
    // 15 in turn. A jumpId of 0 finds nothing.
    if (!next) next = FindOpen(row->jumpId);
    if (next) m_nextId = static_cast<uint16_t>(next->id);
}

// Chooses no follower. The present step is still saved when it closes, and from then on StartsNow
// holds back every step that may be skipped.
void CGameGuideLayer::SkipAll() {
    if (!m_step || m_closes) return;
    GetUser()->guide.jump = true;
    Broadcast(CEV_GUIDE_SKIPPED);
    m_closes = true;
}

void CGameGuideLayer::ShowHint() {
    if (m_hint->Opacity() != 0) return;
    // A hint that has just begun may still have opacity 0, so its actions are stopped, or two runs
    // would overlap. One run takes 1 + 1.5 + 0.5 = 3 seconds.
    m_hint->StopActions();
    m_hint->Run(act::Sequence({act::FadeIn(1), act::Wait(1.5f), act::FadeOut(0.5f)}));
}

// Only a visible window with a higher Z among the siblings counts; other nodes in front don't make
// the step stand back.
bool CGameGuideLayer::IsCovered() const {
    const auto& neighbours = Parent()->Children();
    return std::any_of(neighbours.begin(), neighbours.end(), [this](const Ref<Node>& other) {
        return other->Z() > Z() && other->IsVisible() && dynamic_cast<const CGameBaseLayer*>(other.Get());
    });
}

// Needs a current step, as do Place, SetShader and Point. GetTouchArea tests for one itself,
// because it can be called from outside at any time.
bool CGameGuideLayer::IsInCity() const {
    return m_step->touchFaceType != kOnScreen && m_city;
}

void CGameGuideLayer::Place() {
    const float scale = IsInCity() ? Height() / 640 : 1;
    float x = 0;
    if (IsInCity()) {
        // Indexed by ECityLayer; types beyond the last use the back layer's factor. With the city
        // at -300 and a factor of 0.5, x is -150, so a circlePos.x of 400 lands at 250 when the
        // scale is 1.
        const float factors[] = {0, 1, m_city->GetCenterFactor(), m_city->GetBackFactor()};
        x = m_city->GetParNodePos() * factors[std::min<int>(m_step->touchFaceType, kBackLayer)];
    }
    // Once the step follows its marked place, the spot keeps its last value while a finger is down
    // or no place is set.
    if (!m_followsSpot) {
        m_spot = m_step->circlePos * scale + Vec2{x, 0};
    } else if (g_guideEffectPos && !m_isPressed) {
        m_spot = *g_guideEffectPos;
    }
    m_finger->SetPosition(m_spot);
    m_frame->SetPosition(m_spot);
    m_image->SetPosition(m_spot + m_step->maskImagePos * scale);
    SetShader();
}

Rect CGameGuideLayer::GetTouchArea() const {
    // A touchSize.x of 0 makes the whole screen the step's place.
    if (!m_step || m_step->touchSize.x == 0) return {0, 0, Width(), Height()};
    // The table holds half the size: 40 by 30 around the spot (200, 100) gives an area from (160,
    // 70) that is 80 wide and 60 high.
    const Vec2 half = m_step->touchSize * (IsInCity() ? Height() / 640 : 1);
    return {m_spot.x - half.x, m_spot.y - half.y, half.x * 2, half.y * 2};
}

void CGameGuideLayer::SetShader() {
    constexpr float kFingerRoom = 20;
    if (!m_step->maskShader || !m_isModal || m_step->touchSize.x == 0) return SetMaterial(nullptr);
    // Loaded once for each showing, since Hide drops it. The values below are set anew with every
    // Place, because the spot may move.
    if (!GetMaterial()) SetMaterial(Material::FromFile("shader/ui_gui.fsh", kMaskUniforms));
    Material* mask = GetMaterial();
    if (!mask) return;
    const Vec2 pixels = PixelsPerUnit();
    const float room = m_step->circleType == kFinger ? kFingerRoom : 0;
    const Rect area = GetTouchArea();
    mask->Set("gui_x", m_spot.x * pixels.x);
    mask->Set("gui_y", m_spot.y * pixels.y);
    // The shader gets half sizes in pixels. A half width of 40 with the finger's extra 20 is 60,
    // which makes 120 at two pixels per unit.
    mask->Set("gui_wide", (area.width / 2 + room) * pixels.x);
    mask->Set("gui_height", (area.height / 2 + room) * pixels.y);
    mask->Set("gui_opacity", static_cast<float>(m_step->maskOpacity));
}

void CGameGuideLayer::SetTalkText() {
    // The bubble scales with the screen's height even outside the city, where the spot itself
    // isn't scaled.
    m_bubble->SetPosition(m_step->bubblePos * (Height() / 640));
    m_bubble->SetFlipped(m_step->flipTalk);
    m_talk->setString(m_step->talkText);
    m_talk->Place(At(m_step->talkPos).Anchor(kMiddle));
}

// Finger, frame and words come together, after the step's delay.
void CGameGuideLayer::Point() {
    // Without an effectJump both sides of the comparison are false, so only the time counts. With
    // one, the step also waits until m_followsSpot is set, or the pointer would first show at the
    // wrong place.
    const bool isDue = GetServerTime() >= m_pointsAt && m_followsSpot == (m_step->effectJump != 0);
    m_finger->SetVisible(isDue && m_step->circleType == kFinger);
    m_frame->SetVisible(isDue && m_step->circleType == kFrame);
    if (m_frame->IsVisible()) m_frame->SetSize({m_step->circleSize.x, m_step->circleSize.y});
    m_bubble->SetVisible(isDue && !m_step->talkText.empty());
}

void CGameGuideLayer::Pulse() {
    constexpr int kDarkest = 20;
    constexpr int kBrightest = 255;
    if (!m_frame->IsVisible()) return;
    m_brightness += m_brightnessStep;
    // From 255 the shade falls by 16 a frame to 31, then to 15, which turns the direction and is
    // clamped to 20. The clamp puts the next value, 36, back inside the range, so the direction
    // doesn't turn twice in a row.
    if (m_brightness < kDarkest || m_brightness > kBrightest) m_brightnessStep = -m_brightnessStep;
    m_brightness = std::clamp(m_brightness, kDarkest, kBrightest);
    const auto shade = static_cast<uint8_t>(m_brightness);
    m_frame->SetColor({shade, shade, shade});
}
