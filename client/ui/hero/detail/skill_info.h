#pragma once

#include <cstdint>
#include <string>

#include "engine/tree/node.h"

class CGameNpc;

// What a skill does and, if the hero has learned it, its current values. It is as high as its texts.
//
//     ShowTipOnHold(icon, [heroId, skillId] { return CGameSkillInfo::Of(FindNpc(heroId), skillId); });
class CGameSkillInfo : public engine::Node {
public:
    // null without the hero or for an unknown skill
    static engine::Ref<CGameSkillInfo> Of(CGameNpc* hero, uint32_t skillId);

    CGameSkillInfo(const std::string& desc, const std::string& values);
};
