#pragma once

#include <cstdint>

#include "common/protocol/family.h"
#include "common/world/events.h"
#include "common/world/system_part.h"

extern qo_lib::QoEventDefine CEV_GARRISON;       // the heroes in the player's own places have changed
extern qo_lib::QoEventDefine CEV_GARRISON_HERO;  // CGameNpc*: the hero that the player wanted to see
// const SHireReply*: the player has hired that hero. It waits in its owner's place for a fight: in a stage or any newer
// mode, in the tower, or with the world boss.
extern qo_lib::QoEventDefine EVENT_PVE_BATTLE;
extern qo_lib::QoEventDefine EVENT_PVE_BABEL;
extern qo_lib::QoEventDefine EVENT_PVE_WORLDBOSS;

// The garrisons of the player's family: the player leaves heroes there for the others, looks at theirs, and hires them.
class CGarrisonsClt : public CSystemPart {
public:
    // The server runs the checks.
    void Send_SetHero(uint8_t place, int32_t rosterPosition) const;
    void Send_CallBackHero(uint8_t place) const;
    void Send_GetHeroInfo(uint64_t memberId, uint32_t heroId);  // a hero whose data is already known is shown at once
    void Send_GarrisonHero(const SHire& hire, EHeroLineUpType lineUpKind) const;

private:
    void RegisterCmds(CCmdChannel& channel) override;

    void RC_SetHero(CGameUser&, Result<EFamilyError, SGarrisonChange> change);
    void RC_CallBackHero(CGameUser&, EFamilyError code, uint8_t place);
    void RC_GetHeroInfo(CGameUser& user, Result<EFamilyError, SGarrisonHero> told);
    void RC_GarrisonHero(CGameUser& user, SHiredHero hired);

    uint32_t m_wantedHero = 0;  // to see
};

CGarrisonsClt* Garrisons();  // null without a world
