#pragma once

#include "common/protocol/lottery.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine EVENT_LOTTERY;      // uint8_t kind, const std::vector<SLotteryItem>*: the prizes of a draw
extern qo_lib::QoEventDefine EVENT_VIP_LOTTERY;  // other heroes are drawn from now on
extern qo_lib::QoEventDefine EVENT_LOTTERY_ERROR;  // uint8_t EVipLotteryError: the server has refused a VIP draw

// The draws' part of the game system "misc". A request that the shared rules refuse is not sent.
class CLotteryClt : public CSystemPart {
public:
    static constexpr int kNoPlayer = 255;

    int SenderLottery(uint8_t kind, bool ten) const;  // an ELotteryResult, or kNoPlayer
    EVipLotteryError SendVipLottery() const;

    const SVipPeriod& VipPeriod() const { return m_period; }

private:
    void RegisterCmds(CCmdChannel& channel) override;
    void RC_Lottery(CGameUser& user, SDraw draw);
    void RC_VipLottery(const SVipDraw& draw);
    void RC_VipLotteryInfo(const SVipPeriod& period);

    SVipPeriod m_period;
};

CLotteryClt* Lottery();  // null without a world
