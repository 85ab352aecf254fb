#pragma once

#include <string>

#include "engine/figures/skeleton.h"

// A hero as he stands in his window: he breathes, and acts when he is tapped or has grown.
//
//     alcove.Add(CGameRoleNpc::Create(npc->avatar), At(alcove.Width() / 2, 60));
class CGameRoleNpc : public engine::Skeleton {
public:
    static engine::Ref<CGameRoleNpc> Create(const std::string& avatar);  // null, with a log line, for an unknown one

    using Skeleton::Skeleton;

    void Act();    // one of his moves, by lot; nothing while he is at the one before
    void Cheer();  // at once

private:
    void BeIdle(float seconds = 0);

    bool m_isActing = false;
};
