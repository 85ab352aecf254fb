#pragma once

#include "common/protocol/mark.h"
#include "common/systems/mark/mark_system.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_MARKS_TOLD;     // both of them: at entry, and after each whole update of the player
extern qo_lib::QoEventDefine CEV_MARK_ENGRAVED;  // int place; so are the next four
extern qo_lib::QoEventDefine CEV_MARK_CLEARED;
extern qo_lib::QoEventDefine CEV_MARK_LEVEL;
extern qo_lib::QoEventDefine CEV_MARK_WASHED;  // an offer waits for keep or drop
extern qo_lib::QoEventDefine CEV_MARK_WASH_SETTLED;
extern qo_lib::QoEventDefine CEV_MARK_REFUSED;  // int EMarkError

// The game system "mark" on the client. Its windows ask the shared checks before they send.
class CGsMarkMgrClt : public CGsMarkMgr {
    QO_CLASS(CGsMarkMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    void Send_MarkKeYin(EMarkPlace place, uint8_t type) const;
    void Send_MarkClearKeYin(EMarkPlace place) const;
    void Send_MarkUpLevel(EMarkPlace place) const;
    void Send_MarkWash(EMarkPlace place, EMarkWash mode) const;
    void Send_MarkWashDel(EMarkPlace place, EWashChoice choice) const;

private:
    void RC_MarkInfo(CGameUser& user, const SMarks& marks);
    void RC_MarkKeYin(CGameUser& user, EMarkPlace place, uint8_t type);
    void RC_MarkClearKeYin(CGameUser& user, EMarkPlace place, EMarkError error);
    void RC_MarkUpLevel(CGameUser& user, EMarkPlace place, EMarkError error);
    void RC_MarkWash(CGameUser& user, const SMarkWash& wash);
    void RC_MarkWashDeal(CGameUser& user, EMarkPlace place, EWashChoice choice);
};

CGsMarkMgrClt* MarkSystem();             // null without a world
const MarkUserInfo* OwnMark(int place);  // null where the player has none
