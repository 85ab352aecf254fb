/*
 * Sends a gift code to the server and turns the answer into one of two events: a refusal with the
 * error number, or the list of rewards.
 */
#include "client/systems/gift_code_client.h"

#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "common/model/reward.h"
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
    Ask(c2s_gift_code::kUse, code);
}

void CGiftCodesClt::RC_GetCard(const SGiftCodeAnswer& answer) {
    if (answer.error != kCardOk) return Broadcast(CEV_GIFT_CODE_REFUSED, int{answer.error});
    // Rewards and counts arrive as two separate lists and are joined here. The event passes the
    // address of this local vector, so listeners must copy what they keep.
    const std::vector<SReward> rewards = PairRewards(answer.rewards, answer.counts);
    Broadcast(CEV_REWARDS, &rewards, "UI_SYSSET_DUIJIANG_OK");
}
