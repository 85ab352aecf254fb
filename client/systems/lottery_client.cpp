#include "client/systems/lottery_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/systems/lottery/draws.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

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
    if (const ELotteryResult refusal = GetUser()->CheckLottery(kind, ten, cost)) return refusal;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_lottery::kDraw), SDrawChoice{kind, ten}),
                      s2c_lottery::kDrawn);
    return kLotteryAllowed;
}

EVipLotteryError CLotteryClt::SendVipLottery() const {
    if (!GetUser()) return kVipLotteryFailed;
    if (const EVipLotteryError refusal = CheckVipLottery(*GetUser())) return refusal;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_lottery::kVipDraw), m_period.number),
                      s2c_lottery::kVipDrawn);
    return kVipLotteryAllowed;
}

int CLotteryClt::RC_Lottery(QoPacket& in) {
    SDraw draw;
    if (!draw.Serialize(in) || !GetUser()) return kUnreadable;
    CGameUser& user = *GetUser();
    if (draw.kind == kGoldLottery) user.lottery.freeGoldDraws = draw.freeGoldDraws;
    if (draw.items.size() == 1) MoveFreeDraw(user, draw.kind, draw.freeGoldDraws);
    if (draw.items.size() > kMostPrizes) draw.items.resize(kMostPrizes);
    Broadcast(EVENT_LOTTERY, draw.kind, &draw.items);
    return kHandled;
}

int CLotteryClt::RC_VipLottery(QoPacket& in) {
    SVipDraw draw;
    if (!draw.Serialize(in)) return kUnreadable;
    if (draw.error != kVipLotteryAllowed) {
        Broadcast(EVENT_LOTTERY_ERROR, draw.error);
        return kHandled;
    }
    const std::vector<SLotteryItem> items(draw.items.begin(), draw.items.end());
    Broadcast(EVENT_LOTTERY, uint8_t{kVipLottery}, &items);
    return kHandled;
}

int CLotteryClt::RC_VipLotteryInfo(QoPacket& in) {
    if (!m_period.Serialize(in)) return kUnreadable;
    Broadcast(EVENT_VIP_LOTTERY);
    return kHandled;
}
