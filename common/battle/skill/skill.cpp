/*
 * Holds the level of one skill and looks up its table row on first need, then shares ownership of
 * that row; only the level is serialized, so the reader must already know the skill.
 */
#include "common/battle/skill/skill.h"

#include "common/battle/skill/skill_system.h"
#include "qo_lib/packet.h"

QO_DEFINE_CLASS(CSkillInstance, qo_lib::QoObject, 0)

void CSkillInstance::Reset() {
    owner = nullptr;
    id = 0;
    level = 0;
    coolDownEnd = 0;
    m_class.reset();
}

bool CSkillInstance::Serialize(qo_lib::QoPacket& packet) {
    return !(packet << level).IsError();
}

void CSkillInstance::AddSkillLevel() {
    // Stays at 255 instead of wrapping to 0.
    if (level < UINT8_MAX) ++level;
}

const CSkillClass* CSkillInstance::GetSkillClass() const {
    if (!m_class && SkillSystem_Shared()) m_class = SkillSystem_Shared()->ShareSkillClass(id);
    return m_class.get();
}
