#pragma once

#include "common/protocol/pond.h"
#include "common/systems/pond/pond_system.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_POND_SHELL;  // int item id, int count: a shell has been opened
extern qo_lib::QoEventDefine CEV_POND_RESET;  // the first shell is the next one again
extern qo_lib::QoEventDefine CEV_POND_RESET_BOUGHT;

// The game system "pond" on the client. Each request makes its check first: it returns the reason for a refusal, or is
// sent.
class CGsPontClt : public CGsPondMgr {
    QO_CLASS(CGsPontClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    EPondError Send_Shell(const CGameUser* user) const;
    EPondError Send_Reset(const CGameUser* user) const;
    EPondError Send_BuyResetCount(const CGameUser* user) const;

private:
    void RC_Shell(CGameUser& user, const SOpenedShell& opened);
    void RC_Reset(CGameUser& user, uint8_t resets);
    void RC_BuyResetCount(CGameUser& user, uint8_t purchases, uint8_t resets);
};

CGsPontClt* CGsPontCltSystem();  // null without a world
