#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class Key { kBack = 6, kBackspace = 7, kTab = 8, kShiftTab = 9, kEnter = 10 };

// Every running node that listens hears a key, from front to back.
using KeyHandler = std::function<void(Key key, bool pressed)>;

// Something that the player types into. At most one target has the focus. It receives all texts and keys until it loses
// the focus.
class TypingTarget {
public:
    virtual ~TypingTarget() = default;
    virtual void OnTyped(std::string_view text) = 0;  // comes from outside and may not be valid UTF-8
    virtual void OnKey(Key key, bool pressed) = 0;
    virtual void OnFocusLost() = 0;
};

// What the phone's keyboard should offer. It always edits a single line, and its return key says "done".
struct Keyboard {
    bool numeric = false;
    bool secret = false;
};

// The target is borrowed and must give up the focus before it is destroyed. Both calls tell the host about the
// keyboard.
void FocusTyping(TypingTarget& target, Keyboard keyboard);
void EndTyping(TypingTarget& target);  // does nothing without the focus; never calls OnFocusLost

// Called by the engine only.
void DispatchKey(Key key, bool pressed);
void DispatchText(std::string_view text);
void ResetTyping();

}  // namespace engine
