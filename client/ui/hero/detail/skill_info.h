#pragma once

#include <cstdint>
#include <string>

#include "engine/tree/node.h"

class CGameNpc;

// What a skill does; and of one that the hero has learned, its present values. It is as high as its texts.
//
//     ShowTipOnHold(icon, [heroId, skillId] { return CGameSkillInfo::Of(FindNpc(heroId), skillId); });
class CGameSkillInfo : public engine::Node {
public:
    static engine::Ref<CGameSkillInfo> Of(CGameNpc* hero, uint32_t skillId);  // null without him or for an unknown one

    CGameSkillInfo(const std::string& desc, const std::string& values);
};
