#include "client/systems/gift_code_client.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/model/reward.h"
#include "common/protocol/gift_code.h"
#include "common/world/events.h"

qo_lib::QoEventDefine CEV_GIFT_CODE_REFUSED("GiftCodeRefused", "i");

namespace {

const RegisterSystemPart<CGiftCodesClt> g_part(kMiscSystemName);

}  // namespace

CGiftCodesClt* GiftCodes() {
    return g_part.Find();
}

void CGiftCodesClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CGiftCodesClt> kCommands[] = {
        {s2c_gift_code::kUsed, &CGiftCodesClt::RC_GetCard, "s2c_misc_get_card_back"},
    };
    channel.AddCmds(this, kCommands);
}

void CGiftCodesClt::SendDuiHuan(const std::string& code) const {
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_gift_code::kUse), code));
}

int CGiftCodesClt::RC_GetCard(qo_lib::QoPacket& in) {
    SGiftCodeAnswer answer;
    if (!answer.Serialize(in)) return kUnreadable;
    const std::vector<SReward> rewards = PairRewards(answer.rewards, answer.counts);
    if (answer.error != kCardOk) {
        Broadcast(CEV_GIFT_CODE_REFUSED, int{answer.error});
    } else {
        Broadcast(CEV_REWARDS, &rewards, "UI_SYSSET_DUIJIANG_OK");
    }
    return kHandled;
}
