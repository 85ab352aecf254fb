#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/input/key.h"
#include "engine/pictures/nine_slice.h"
#include "engine/text/label.h"
#include "engine/widgets/widget.h"

namespace engine {

// A single line that the player types into. Its text is always valid UTF-8 without control characters.
//
// A tap starts the editing. Enter, Back, a touch elsewhere or another box ends it, and so does hiding or disabling the
// box. Typing continues at the end of the text, which stays visible. Tab and Shift+Tab move through the boxes of the
// same layer in reading order. The style's area and alignments aren't used.
class EditBox : public Widget, private TypingTarget {
public:
    // The background is a frame that is cut in nine. Without one, the box shows only its text.
    explicit EditBox(Size size, TextStyle style = {}, std::string_view background = {},
                     std::optional<Rect> centre = {});

    const std::string& GetText() const { return m_text; }
    void SetText(std::string_view text);  // raises no event, and ignores the limit and the restriction to digits
    void Propose(std::string_view text);  // the same for a text that the first typed character replaces
    const TextStyle& Style() const { return m_label->Style(); }
    void SetStyle(TextStyle style);
    void SetPlaceholder(std::string text, TextStyle style);  // shown while there is no text
    NineSlice& Background() { return *m_background; }

    void SetLimit(size_t characters) { m_limit = characters; }
    void SetPassword(bool password);                                 // shows a star for each character
    void SetNumeric(bool numeric) { m_keyboard.numeric = numeric; }  // only digits can be typed

    bool IsEditing() const { return m_editing; }
    void BeginEditing();  // like a tap

    // Any of them may be empty. A box that leaves the scene stops editing without an event, because its window closes
    // too.
    std::function<void()> editBoxEditingDidBegin;
    std::function<void()> editBoxEditingDidEnd;  // called before the touch that ended it reaches anything else
    std::function<void()> editBoxReturn;         // Enter, after the end

    void onExit() override;
    void onTouchEnded(Touch& touch) override;

protected:
    ~EditBox() override;

    void onResized() override;
    void animate(float seconds) override;
    Ref<Widget> cloneSelf() const override;

private:
    static constexpr size_t kDefaultLimit = 1000;

    void OnTyped(std::string_view text) override;
    void OnKey(Key key, bool pressed) override;
    void OnFocusLost() override;

    void EditNeighbour(bool next);
    void EndEditing();
    void StopEditing();
    void Refresh();

    std::string m_text;
    bool m_isProposal = false;
    size_t m_limit = kDefaultLimit;
    Keyboard m_keyboard;
    bool m_editing = false;
    float m_caretSeconds = 0;

    const std::string m_backgroundFrame;
    const std::optional<Rect> m_backgroundCentre;
    const Ref<NineSlice> m_background;
    Node* m_view;  // holds the three below, and cuts off what doesn't fit
    Label* m_label;
    Label* m_placeholder;
    Node* m_caret;
    Ref<TouchListener> m_touchesElsewhere;  // while it is being edited
};

}  // namespace engine
