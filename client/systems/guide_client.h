#pragma once

#include "common/protocol/guide.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine EVENT_CLT_USER_BORN;  // the server has noted the tutorial fight

// What the client tells the server about a new player's progress. None of it can be refused.
class CGuideClt : public CSystemPart {
public:
    void SendSaveGuide(uint32_t step) const;  // nothing for 0
    void SendBronFight() const;               // the tutorial fight is over
    void SendJumpGuide() const;

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_Born();
    void RC_ForcedGuide(CGameUser& user, const SGuideState& state);
};

CGuideClt* GuideSystem();  // null without a world
