#pragma once

#include <string>

#include "engine/figures/skeleton.h"

// A hero's figure in the hero's window: it breathes, and moves when it is tapped or has become stronger.
//
//     alcove.Add(CGameRoleNpc::Create(npc->avatar), At(alcove.Width() / 2, 60));
class CGameRoleNpc : public engine::Skeleton {
public:
    static engine::Ref<CGameRoleNpc> Create(const std::string& avatar);  // null, with a log line, for an unknown one

    using Skeleton::Skeleton;

    void Act();    // a random move; nothing while the previous one is still running
    void Cheer();  // at once

private:
    void BeIdle(float seconds = 0);

    bool m_isActing = false;
};
