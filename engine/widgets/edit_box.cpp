/*
 * Keeps the typed text as UTF-8 and mirrors it in a label, a placeholder and a caret inside a
 * clipping node. BeginEditing takes the typing focus, listens to all touches and starts the
 * blinking; from then on input arrives through OnTyped, OnKey and OnFocusLost. StopEditing undoes
 * all that silently, while EndEditing also raises the event. Changes of text, style, size or
 * editing state go through Refresh, which lays out everything anew.
 */
#include "engine/widgets/edit_box.h"

#include <algorithm>
#include <limits>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/base/callback.h"
#include "engine/text/utf8.h"
#include "engine/tree/layer.h"

namespace engine {
namespace {

constexpr float kMargin = 8;
constexpr float kCaretWidth = 2;
constexpr float kBlinkSeconds = 1;
constexpr int kBeforeAllListeners = std::numeric_limits<int>::min();

std::string SoundCharacters(std::string_view text, bool digitsOnly) {
    std::string sound;
    while (!text.empty()) {
        // TakeCharacter moves the start of the text forward, so the bytes between the two
        // positions are the character as it was written. With digitsOnly, "1a2" gives "12".
        const char* const start = text.data();
        const char32_t character = TakeCharacter(text);
        if (character == kBrokenCharacter || IsControl(character)) continue;
        if (!digitsOnly || (character >= '0' && character <= '9')) sound.append(start, text.data());
    }
    return sound;
}

// A layer is a window, and may cover the boxes of another one.
const Node& WindowOf(const Node& node) {
    // Climbs to the nearest layer, or to the root when there is none.
    return dynamic_cast<const Layer*>(&node) || !node.Parent() ? node : WindowOf(*node.Parent());
}

void GatherBoxes(const Node& node, std::vector<Ref<EditBox>>& boxes) {
    for (const Ref<Node>& child : node.Children()) {
        if (auto* box = dynamic_cast<EditBox*>(child.Get())) boxes.emplace_back(box);
        // A nested layer is a window of its own, so the search doesn't enter it.
        if (!dynamic_cast<Layer*>(child.Get())) GatherBoxes(*child, boxes);
    }
}

bool IsReadBefore(const Ref<EditBox>& one, const Ref<EditBox>& other) {
    const Vec2 a = one->ToWorld(one->Middle());
    const Vec2 b = other->ToWorld(other->Middle());
    // Higher boxes come first, and those at the same height go from left to right: (10, 200), (90,
    // 200), (10, 100).
    return std::tuple(-a.y, a.x) < std::tuple(-b.y, b.x);
}

}  // namespace

EditBox::EditBox(Size size, TextStyle style, std::string_view background, std::optional<Rect> centre)
    : m_backgroundFrame(background),
      m_backgroundCentre(centre),
      m_background(AddPart(create<NineSlice>(background, size, centre))),
      m_view(AddPart(create<Node>())),
      m_label(&m_view->Put<Label>(At(0, 0).Anchor(kLeft))),
      m_placeholder(&m_view->Put<Label>(At(0, 0).Anchor(kLeft))),
      m_caret(&m_view->Put<ColorLayer>(At(0, 0).Anchor(kLeft), kWhite)) {
    m_view->CascadeColor(true);
    m_view->CascadeOpacity(true);
    SetTouchable(true);
    SetSize(size);
    SetStyle(std::move(style));
}

EditBox::~EditBox() {
    // The touch listener's callback holds a bare pointer to this box, so it has to go before the
    // box does.
    StopEditing();
}

void EditBox::SetText(std::string_view text) {
    m_text = SoundCharacters(text, false);
    m_isProposal = false;
    Refresh();
}

void EditBox::Propose(std::string_view text) {
    SetText(text);
    // Set last, because SetText clears the flag.
    m_isProposal = true;
}

void EditBox::SetStyle(TextStyle style) {
    m_label->SetStyle(style.Wrapped(0));
    Refresh();
}

void EditBox::SetPlaceholder(std::string text, TextStyle style) {
    m_placeholder->SetStyle(style.Wrapped(0));
    m_placeholder->SetText(std::move(text));
    Refresh();
}

void EditBox::SetPassword(bool password) {
    m_keyboard.secret = password;
    Refresh();
}

void EditBox::onExit() {
    Widget::onExit();
    StopEditing();
}

void EditBox::onTouchEnded(Touch& touch) {
    Widget::onTouchEnded(touch);
    // The base class has handled the touch by now, and the box may have left the scene meanwhile.
    // A finger that is lifted outside the box doesn't start the editing.
    if (IsRunning() && IsHit(touch.point)) BeginEditing();
}

void EditBox::onResized() {
    Widget::onResized();
    Refresh();
}

void EditBox::animate(float seconds) {
    // The caret shows in the first half of each period: 0.9 s plus a frame of 0.2 s wraps to 0.1
    // s, where it is visible again.
    m_caretSeconds = std::fmod(m_caretSeconds + seconds, kBlinkSeconds);
    m_caret->SetVisible(m_caretSeconds < kBlinkSeconds / 2);
    // Checked in every frame while editing; this is how hiding or disabling the box ends it.
    if (!IsShown() || !IsEnabled()) EndEditing();
}

Ref<Widget> EditBox::cloneSelf() const {
    const Ref<EditBox> copy = create<EditBox>(GetSize(), Style(), m_backgroundFrame, m_backgroundCentre);
    copy->m_background->SetOpacity(m_background->Opacity());
    copy->m_limit = m_limit;
    copy->m_keyboard = m_keyboard;
    copy->SetPlaceholder(m_placeholder->GetText(), m_placeholder->Style());
    copy->SetText(m_text);
    copy->m_isProposal = m_isProposal;
    return copy;
}

void EditBox::OnTyped(std::string_view text) {
    const std::string typed = SoundCharacters(text, m_keyboard.numeric);
    // Only a usable character replaces the proposal; input that was filtered out entirely leaves
    // it in place.
    if (!typed.empty() && std::exchange(m_isProposal, false)) m_text.clear();
    // SetText may have exceeded the limit. With a limit of 5 and 8 characters present, this gives
    // 5 - 5 = 0, where 5 - 8 would wrap to a huge unsigned number.
    const size_t room = m_limit - std::min(m_limit, CountCharacters(m_text));
    m_text += FirstCharacters(typed, room);
    Refresh();
}

void EditBox::OnKey(Key key, bool pressed) {
    if (!pressed) return;
    // The handlers called below may release the last other reference to the box, and IsRunning is
    // still asked after the first of them.
    const Ref<EditBox> alive(this);
    if (key == Key::kBackspace && !m_text.empty()) {
        m_isProposal = false;  // the player changes it
        // Cuts a whole character rather than a byte, so "né" becomes "n" although the é takes two
        // bytes.
        m_text.resize(FirstCharacters(m_text, CountCharacters(m_text) - 1).size());
        Refresh();
    } else if (key == Key::kEnter || key == Key::kBack) {
        EndEditing();
        // The handler for the end of editing may have closed the window, and then Enter isn't
        // reported.
        if (key == Key::kEnter && IsRunning()) CallCopy(editBoxReturn);
    } else if (key == Key::kTab || key == Key::kShiftTab) {
        EditNeighbour(key == Key::kTab);
    }
}

void EditBox::EditNeighbour(bool next) {
    std::vector<Ref<EditBox>> boxes;
    GatherBoxes(WindowOf(*this), boxes);
    std::stable_sort(boxes.begin(), boxes.end(), IsReadBefore);
    if (!next) std::reverse(boxes.begin(), boxes.end());
    // Puts this box first, so that the loop begins with its neighbour and wraps around. In A, B,
    // C, going on from B gives B, C, A and tries C first; going back gives B, A, C and tries A
    // first. If no other box is responsive, the editing stays here.
    std::rotate(boxes.begin(), std::find(boxes.begin(), boxes.end(), this), boxes.end());
    for (const Ref<EditBox>& box : boxes) {
        if (box != this && box->IsResponsive()) return box->BeginEditing();
    }
}

void EditBox::OnFocusLost() {
    EndEditing();
}

void EditBox::BeginEditing() {
    // Also while it is being edited, because the player may have closed the keyboard.
    FocusTyping(*this, m_keyboard);
    if (m_editing) return;
    if (!IsRunning()) return EndTyping(*this);  // the box that lost the focus has closed this box's window

    m_editing = true;
    m_touchesElsewhere = ListenToAllTouches(kBeforeAllListeners);
    // Returning false leaves the touch to the other listeners, so the tap that ends the editing
    // still works where it lands.
    m_touchesElsewhere->began = [this](Touch& touch) {
        if (!IsHit(touch.point)) EndEditing();
        return false;
    };
    SetAnimating(true);
    Refresh();
    // Raised last, when the state is complete, so the handler may already end the editing again.
    CallCopy(editBoxEditingDidBegin);
}

void EditBox::EndEditing() {
    if (!m_editing) return;
    const Ref<EditBox> alive(this);
    // The editing is over before the handler runs, so the handler sees IsEditing as false and may
    // begin anew.
    StopEditing();
    if (IsRunning()) CallCopy(editBoxEditingDidEnd);
}

void EditBox::StopEditing() {
    if (!m_editing) return;
    // Cleared first, so that a loss of focus reported during the steps below finds nothing left to
    // end.
    m_editing = false;
    std::exchange(m_touchesElsewhere, nullptr)->Remove();
    EndTyping(*this);
    SetAnimating(false);
    Refresh();
}

void EditBox::Refresh() {
    m_background->SetSize(GetSize());
    m_background->SetPosition(Middle());

    // One star per character, not per byte.
    m_label->SetText(m_keyboard.secret ? std::string(CountCharacters(m_text), '*') : m_text);
    m_placeholder->SetVisible(m_text.empty());
    m_caret->SetColor(Style().color);
    m_caret->SetSize({kCaretWidth, std::min(m_label->Height(), Height())});
    m_caret->SetVisible(m_editing);
    // Restarts the blinking, so the caret stays visible right after a keystroke.
    m_caretSeconds = 0;

    // A long text shows its end while the player types, and its beginning afterwards. Clipping costs draw calls.
    m_view->SetX(kMargin);
    m_view->SetSize({std::max(Width() - 2 * kMargin, 0.f), Height()});
    // The caret counts as part of the text. A label 150 wide in a view of 100 overflows by 150 + 2
    // - 100 = 52; moved to -52, it ends at 98, and the caret fills the last 2.
    const float overflow = std::max(m_label->Width() + kCaretWidth - m_view->Width(), 0.f);
    m_view->SetClips(overflow > 0 || (m_text.empty() && m_placeholder->Width() > m_view->Width()));
    m_label->SetPosition({m_editing ? -overflow : 0, Height() / 2});
    m_placeholder->SetY(Height() / 2);
    // Needs the label's final text and position, so it comes last.
    m_caret->SetPosition(m_label->Position() + Vec2{m_label->Width(), 0});
}

}  // namespace engine
