/*
 * Sends the player's ordinary and VIP draws and passes the prizes on as events. The shared rules
 * judge a request first, and the caller learns from the return value why it was refused. The
 * period is what joins the VIP methods: RC_VipLotteryInfo stores it, and SendVipLottery returns
 * its number to the server.
 */
#include "client/systems/lottery_client.h"

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/systems/lottery/draws.h"
#include "common/world/events.h"

qo_lib::QoEventDefine EVENT_LOTTERY("EVENT_LOTTERY", "ip");
qo_lib::QoEventDefine EVENT_VIP_LOTTERY("EVENT_VIP_LOTTERY", "");
qo_lib::QoEventDefine EVENT_LOTTERY_ERROR("EVENT_LOTTERY_ERROR", "i");

namespace {

constexpr size_t kMostPrizes = 10;

const RegisterSystemPart<CLotteryClt> part(kMiscSystemName);

}  // namespace

CLotteryClt* Lottery() {
    return part.Find();
}

void CLotteryClt::RegisterCmds(CCmdChannel& channel) {
    using Self = CLotteryClt;
    using namespace s2c_lottery;
    static const Command<Self> kCommands[] = {
        {kDrawn, &Self::RC_Lottery, "s2c_misc_lottery"},
        {kVipDrawn, &Self::RC_VipLottery, "s2c_misc_vip_lottery"},
        {kVipPeriod, &Self::RC_VipLotteryInfo, "s2c_misc_vip_lottery_info"},
    };
    channel.AddCmds(this, kCommands);
}

int CLotteryClt::SenderLottery(uint8_t kind, bool ten) const {
    if (!GetUser()) return kNoPlayer;
    int cost = 0;
    // A refusal is any value other than 0, so this relies on kLotteryAllowed being 0.
    if (const ELotteryResult refusal = GetUser()->CheckLottery(kind, ten, cost)) return refusal;
    Ask(c2s_lottery::kDraw, static_cast<ELotteryKind>(kind), ten);
    return kLotteryAllowed;
}

EVipLotteryError CLotteryClt::SendVipLottery() const {
    if (!GetUser()) return kVipLotteryFailed;
    if (const EVipLotteryError refusal = CheckVipLottery(*GetUser())) return refusal;
    Ask(c2s_lottery::kVipDraw, m_period.number);
    return kVipLotteryAllowed;
}

void CLotteryClt::RC_Lottery(CGameUser& user, SDraw draw) {
    if (draw.kind == kGoldLottery) user.lottery.freeGoldDraws = draw.freeGoldDraws;
    // Only a draw with exactly one prize moves the free draw; a draw of ten leaves it alone.
    if (draw.items.size() == 1) MoveFreeDraw(user, draw.kind, draw.freeGoldDraws);
    // Listeners get at most ten prizes: of 12, the last 2 are cut off.
    if (draw.items.size() > kMostPrizes) draw.items.resize(kMostPrizes);
    Broadcast(EVENT_LOTTERY, draw.kind, &draw.items);
}

void CLotteryClt::RC_VipLottery(const SVipDraw& draw) {
    if (draw.error != kVipLotteryAllowed) {
        Broadcast(EVENT_LOTTERY_ERROR, draw.error);
        return;
    }
    // The event expects a vector, so the prizes are copied into one. It lives only until the
    // handler returns, and listeners must not keep the pointer.
    const std::vector<SLotteryItem> items(draw.items.begin(), draw.items.end());
    Broadcast(EVENT_LOTTERY, uint8_t{kVipLottery}, &items);
}

void CLotteryClt::RC_VipLotteryInfo(const SVipPeriod& period) {
    m_period = period;
    Broadcast(EVENT_VIP_LOTTERY);
}
