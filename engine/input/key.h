#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class Key { kBack = 6, kBackspace = 7, kTab = 8, kShiftTab = 9, kEnter = 10 };

// Every running node that listens hears a key, front to back.
using KeyHandler = std::function<void(Key key, bool pressed)>;

// What is typed into. One at most has the focus; it alone gets texts and keys until it loses it.
class TypingTarget {
public:
    virtual ~TypingTarget() = default;
    virtual void OnTyped(std::string_view text) = 0;  // from outside: not yet known to be UTF-8
    virtual void OnKey(Key key, bool pressed) = 0;
    virtual void OnFocusLost() = 0;
};

// What the phone's keyboard is to offer. It always edits one line, and its return key says "done".
struct Keyboard {
    bool numeric = false;
    bool secret = false;
};

// The target is borrowed: it gives the focus up before it goes. Both calls tell the host about the keyboard.
void FocusTyping(TypingTarget& target, Keyboard keyboard);
void EndTyping(TypingTarget& target);  // nothing when it has not the focus; never calls OnFocusLost

// The engine's own calls.
void DispatchKey(Key key, bool pressed);
void DispatchText(std::string_view text);
void ResetTyping();

}  // namespace engine
