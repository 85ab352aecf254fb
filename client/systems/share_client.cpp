#include "client/systems/share_client.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/protocol/share.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_SHARE_ASKED("ShareAsked", "");
qo_lib::QoEventDefine CEV_SHARE_ANSWERED("ShareAnswered", "");

namespace {

const RegisterSystemPart<CShareClt> part(kMiscSystemName);

}  // namespace

CShareClt* ShareSystem() {
    return part.Find();
}

void CShareClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CShareClt> kCommands[] = {
        {s2c_share::kState, &CShareClt::RC_ShareMessage, "s2c_misc_sharemessage"},
        {s2c_share::kTold, &CShareClt::RC_MisShare, "s2c_misc_misc_share"},
    };
    channel.AddCmds(this, kCommands);
}

void CShareClt::Send(std::optional<uint8_t> kind) const {
    const bool sent = App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_share::kShare), SShare{kind}));
    if (sent && !kind) Broadcast(CEV_SHARE_ASKED);
}

// Each state is only reached from the one before, and the last brings a reward.
int CShareClt::RC_ShareMessage(QoPacket& in) {
    CGameUser* user = GetUser();
    uint8_t state = 0;
    if (!in.ReadByte(state) || !user) return kUnreadable;
    const uint8_t before = user->profile.shareState;
    std::vector<SReward> rewards;
    if (before == kShared && state == kShareRewarded) {
        std::string codes;
        std::string counts;
        if ((in << codes << counts).IsError()) return kUnreadable;
        rewards = PairRewards(codes, counts);
    }
    if (before < kShareRewarded && state == before + 1) user->profile.shareState = state;
    if (!rewards.empty()) Broadcast(CEV_REWARDS, &rewards, "SHARE_GET_TITLE");
    Broadcast(CEV_SHARE_ANSWERED);
    return before == kNotShared && state == kShareRewarded ? kUnreadable : kHandled;  // rewards may follow, or not
}

int CShareClt::RC_MisShare(QoPacket& in) {
    uint8_t ignored = 0;
    return in.ReadByte(ignored) ? kHandled : kUnreadable;
}
