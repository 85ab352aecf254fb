// A tour's fingers, its time and what it expects.

#include "desktop/touring/tour.h"

#include <algorithm>
#include <random>
#include <thread>

#include "client/core/game_client.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/toast.h"
#include "common/model/user/user.h"
#include "common/model/user/whole_form.h"
#include "desktop/touring/charges.h"
#include "desktop/touring/rig.h"
#include "desktop/touring/wording.h"
#include "engine/tree/scene.h"
#include "engine/widgets/edit_box.h"
#include "qo_lib/util.h"

namespace desktop {
namespace {

using engine::Key;
using engine::Vec2;

// Spent before each aimed touch and after each drag of ScrollTo, so that two touches in a row
// aren't taken for a double tap.
constexpr auto kNoDoubleTap = 625ms;
constexpr auto kLongestMove = 1s;  // anything that moves for longer is tapped while it moves
constexpr int kMostDrags = 30;

bool IsMasked() {
    return HasLoadingAction(engine::RunningScene()) || Screen().Kind<CGameTipAutoDisappear>().Find();
}

}  // namespace

Tour::Tour(const Options& options, std::string pictureFolder)
    : m_rig(std::make_unique<Rig>(options)),
      m_charges(std::make_unique<Charges>()),
      m_pictureFolder(std::move(pictureFolder)),
      m_logsInByChannel(options.channelLogin),
      m_losesSurface(options.losesSurface) {
    // The missing keys are kept once for the whole program, and switching the notes on or off
    // empties them. Two tours must therefore not live at the same time.
    NoteMissingKeys(true);
}

Tour::~Tour() {
    NoteMissingKeys(false);
}

void Tour::Fail(const std::string& why) {
    throw TourFailure(why);
}

// False while the servers rest, since Aim would otherwise spend its whole patience on an answer
// that is held back.
bool Tour::AwaitsAnswer() const {
    return ::App() && !::App()->Link().AwaitedReplies().IsEmpty() && !m_rig->serversRest;
}

// Asks before the first frame, so what is already true costs no time. Patience is counted in
// frames of the game, not by the real clock, and running out of it only returns false: the caller
// decides whether that is a failure.
bool Tour::Await(const std::function<bool()>& isSo, Span patience) {
    for (Span waited{}; !isSo(); waited += Rig::kFrame) {
        if (waited >= patience) return false;
        if (waited > 1s && AwaitsAnswer()) std::this_thread::sleep_for(1ms);  // a busy kernel may hold a packet back
        m_rig->Frame();
    }
    return true;
}

void Tour::Wait(Span span) {
    // A span that is no multiple of a frame is rounded up to the next whole one.
    for (; span > 0s; span -= Rig::kFrame) m_rig->Frame();
}

void Tour::Skip(std::chrono::seconds span) {
    m_rig->Skip(span);
}

void Tour::LetServersRest(bool rest) {
    m_rig->serversRest = rest;
}

void Tour::Expect(const std::string& what, const std::function<bool()>& isSo, Span patience) {
    if (!Await(isSo, patience)) Fail("it does not come true that " + what);
}

void Tour::Expect(const Target& target, Span patience) {
    if (!Await([&] { return target.Find(); }, patience)) Fail("the screen does not show " + target.Description());
}

void Tour::ExpectNo(const Target& target, Span patience) {
    if (!Await([&] { return !target.Find(); }, patience)) Fail("the screen still shows " + target.Description());
}

void Tour::ExpectSameOnServers() {
    constexpr char kForm[] = "level %d, %d gold, %d diamonds and %d stamina";
    std::string here, there;
    // Both ends are read anew on each try. Equal numbers don't count while a reply is due, because
    // it could still change them.
    const auto agree = [&] {
        const localserver::PlayerState state = UserOnServers();
        here = FormatText(kForm, User().GetLevel(), User().data.money, User().data.diamonds, User().stamina.points);
        there = FormatText(kForm, state.level, state.money, state.diamonds, state.stamina);
        return here == there && !AwaitsAnswer();
    };
    if (!Await(agree, kPatience)) Fail("the client has " + here + ", and the servers have " + there);

    // A request that waits for no reply may still be on its way.
    const auto agreeInAll = [&] {
        here = WholeForm(User());
        there = Servers().WholeUser(User().name);
        return here == there;
    };
    if (Await(agreeInAll, 2s)) return;
    // Given both ends, mismatch also copes with forms of different length: "abc" and "abcd" differ
    // first in byte 3, counted from 0.
    const auto byte = std::mismatch(here.begin(), here.end(), there.begin(), there.end()).first - here.begin();
    Check({FormatText("the two ends differ in the user's full form, first in byte %d", byte)});
}

CGameUser& Tour::User() {
    if (!GetUser()) Fail("no player is in the game");
    return *GetUser();
}

localserver::PlayerState Tour::UserOnServers() {
    const std::optional<localserver::PlayerState> state = Servers().FindPlayer(User().name);
    if (!state) Fail("the servers do not have " + User().name + " in the game");
    return *state;
}

void Tour::Give(localserver::Gift gift, int amount, uint32_t id) {
    if (!Servers().Give(User().name, gift, amount, id)) Fail("the servers cannot give that");
    Wait(200ms);
}

localserver::LocalServers& Tour::Servers() {
    return m_rig->Servers();
}

// The finger rests before it is lifted, so that nothing is flung.
void Tour::Swipe(Vec2 from, Vec2 way) {
    // Move and Lift go on from m_finger, so it has to be set with the press.
    m_rig->Phone().Press(m_finger = from);
    Move(way);
    Wait(300ms);
    Lift();
}

// It gives up at the end of the way: a building at the city's edge never reaches the middle, and doesn't need to.
void Tour::ScrollTo(const Target& target) {
    Vec2 former{-1, -1};
    for (int drags = 0; drags < kMostDrags; ++drags) {
        // Looked up again after each drag, since a list may have replaced its nodes in the
        // meantime.
        const engine::Node* node = target.Find();
        const Vec2 point = node ? target.PointOn(*node) : former;
        const engine::Node* scroller = node ? ScrollerHiding(*node, point) : nullptr;
        // Done when nothing hides the target, or when the last drag has left it at the same point,
        // which means the scroller is at its end.
        if (!scroller || std::exchange(former, point) == point) return;

        const engine::Rect view = scroller->ToWorldSpace().Apply(engine::Rect::Of(scroller->GetSize()));
        const Vec2 way = view.At(engine::kMiddle) - point;
        // A drag starts in the middle and covers at most 0.4 of the view, so the finger stays
        // inside. In a view 400 wide, a target 300 right of the middle takes a drag of -160 and
        // then one of -140.
        const Vec2 most = view.GetSize().At({0.4f, 0.4f});
        // One axis at a time, the one with more of its way to go. A scroller that doesn't clip is
        // only dragged sideways.
        const bool sideways = std::abs(way.x) / most.x > std::abs(way.y) / most.y || !scroller->Clips();
        Swipe(view.At(engine::kMiddle),
              sideways ? Vec2{std::clamp(way.x, -most.x, most.x), 0} : Vec2{0, std::clamp(way.y, -most.y, most.y)});
        Wait(kNoDoubleTap);
    }
}

Vec2 Tour::Aim(const Target& target) {
    Wait(kNoDoubleTap);
    Expect(target);
    // The result is not used: when patience runs out, the touch goes ahead all the same.
    Await([this] { return !AwaitsAnswer() && !IsMasked(); }, kPatience);
    ScrollTo(target);

    Vec2 point{-1, -1};
    // At rest means the same point in two frames running. The first call compares with {-1, -1},
    // so at least one frame passes.
    const auto rests = [&] {
        Expect(target);
        const Vec2 former = std::exchange(point, target.PointOn(*target.Find()));
        return point == former;
    };
    Await(rests, kLongestMove);
    Check({});
    m_charges->Touch();
    // The client seeds its luck by the real clock, whenever it starts.
    qo_lib::qoRandomSeed(static_cast<long>(std::mt19937(++m_touchCount)() / 2));
    return point;
}

void Tour::Tap(const Target& target) {
    const Vec2 point = Aim(target);
    m_rig->Phone().Tap(point);
}

void Tour::Hold(const Target& target) {
    m_finger = Aim(target);
    m_rig->Phone().Press(m_finger);
    Wait(1s);
}

void Tour::Move(Vec2 way) {
    constexpr int kSteps = 8;
    // Eight equal steps, so a way of 80 moves by 10 each time. m_finger moves along, and a second
    // Move starts where this one ended.
    for (int step = 0; step < kSteps; ++step) m_rig->Phone().Move(m_finger = m_finger + way * (1.f / kSteps));
}

void Tour::Lift() {
    m_rig->Phone().Lift(m_finger);
}

void Tour::Drag(const Target& from, Vec2 way) {
    Swipe(Aim(from), way);
}

// No drag is made if the target is already there. After the last one, Expect waits once more and
// then ends the tour.
void Tour::DragUntil(const Target& list, Vec2 way, const Target& sought) {
    for (int drags = 0; drags < kMostDrags && !sought.Find(); ++drags) Drag(list, way);
    Expect(sought);
}

void Tour::Type(const Target& box, const std::string& text) {
    Tap(box);
    const auto* edited = dynamic_cast<engine::EditBox*>(box.Find());
    if (!edited || !edited->IsEditing()) Fail(box.Description() + " is no box that takes the keyboard");
    // One strike for each byte is enough, as no character is shorter. A text with longer
    // characters gets a few strikes more than it needs.
    for (size_t bytes = edited->GetText().size(); bytes > 0; --bytes) m_rig->Phone().Strike(Key::kBackspace);
    m_rig->Phone().Type(text);
}

void Tour::PressEnter() {
    // Keys don't pass through Aim, so they have to tell m_charges themselves.
    m_charges->Touch();
    m_rig->Phone().Strike(Key::kEnter);
}

void Tour::PressBack() {
    Wait(kNoDoubleTap);
    m_charges->Touch();
    m_rig->Phone().Strike(Key::kBack);
}

}  // namespace desktop
