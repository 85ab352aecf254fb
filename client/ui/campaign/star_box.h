#pragma once

#include <functional>

#include "engine/figures/armature.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/text.h"

// One of the three chests that a chapter's stars open, with its count below. It shakes while it waits to be opened.
class CStarBox : public engine::Node {
public:
    enum EState { kReady = 1, kOpened = 2, kLocked = 3 };

    // The index is 0 to 2. The action follows a tap.
    CStarBox(int index, std::function<void()> onTap);

    // With "opens", a chest that was ready plays its opening, and the call follows when its lid is up.
    void UpDataStar(int have, int need, bool taken, bool opens, const std::function<void()>& onOpened);
    EState GetState() const { return m_state; }

private:
    void ShowPicture(const char* suffix);
    bool PlayArmature(const char* movement);

    const int m_index;
    engine::Sprite& m_picture;
    engine::Text& m_count;
    engine::Armature* m_armature = nullptr;
    EState m_state = kLocked;
};
