#include "engine/input/key.h"

#include <set>

#include "engine/base/lasting.h"
#include "engine/host/host.h"
#include "engine/tree/stage.h"

namespace engine {
namespace {

struct Typing {
    TypingTarget* target = nullptr;
    std::set<Key> keysDown;  // keys that were pressed for a target
};

// A target in the outgoing scene doesn't hear anything any more.
TypingTarget* HearingTarget() {
    return Stage::Get().IsSwapPending() ? nullptr : Lasting<Typing>().target;
}

}  // namespace

void FocusTyping(TypingTarget& target, Keyboard keyboard) {
    TypingTarget* const former = std::exchange(Lasting<Typing>().target, &target);
    if (Host* host = CurrentHost()) host->ShowKeyboard(keyboard);
    if (former && former != &target) former->OnFocusLost();
}

void EndTyping(TypingTarget& target) {
    if (Lasting<Typing>().target == &target) {
        Lasting<Typing>().target = nullptr;
        if (Host* host = CurrentHost()) host->HideKeyboard();
    }
}

void DispatchKey(Key key, bool pressed) {
    Typing& typing = Lasting<Typing>();
    // The Back key that ends typing when it is pressed must not also close the window when it is released.
    const bool endsTypedKey = typing.keysDown.erase(key) > 0 && !pressed;
    if (typing.target) {
        if (pressed) typing.keysDown.insert(key);
        if (TypingTarget* target = HearingTarget()) target->OnKey(key, pressed);
    } else if (!endsTypedKey) {
        Stage::Get().HandOutKey(key, pressed);
    }
}

void DispatchText(std::string_view text) {
    if (TypingTarget* target = HearingTarget()) target->OnTyped(text);
}

void ResetTyping() {
    Typing& typing = Lasting<Typing>();
    if (typing.target) EndTyping(*typing.target);
    typing.keysDown.clear();
}

}  // namespace engine
