#pragma once

#include <functional>
#include <string>

#include "client/ui/framework/shown_texts.h"
#include "engine/host/headless.h"
#include "engine/tree/scene.h"

namespace desktop {

// The tour's player: reads the screen, waits and taps. While he lives the library's clock moves only when he lets
// time pass, so that nothing times out however slow the machine is.
class Tourist {
public:
    explicit Tourist(engine::Headless& host);
    ~Tourist();

    void Pass(uint32_t milliseconds);
    bool Await(const std::function<bool()>& condition);  // false when it has not come true in a real minute

    // Each is false when there is nothing to touch.
    bool Tap(const engine::Node* node);
    bool TapText(const std::string& keyOrText);  // waits for it
    bool Enter(const std::string& text);         // into the box that has the keyboard
    bool Drag(float right);                      // from the screen's middle

    static bool Shows(const std::string& keyOrText);

    template <class T>
    static T* Foremost(size_t skipped = 0) {  // or null
        const std::vector<T*> all = ShownNodes<T>();
        return skipped < all.size() ? all[all.size() - 1 - skipped] : nullptr;
    }

private:
    void Hesitate();

    engine::Headless& m_host;
};

}  // namespace desktop
