/*
 * Reports a share to the server and follows the day's share state from its answers. Both public
 * senders go through Send, which tells them apart by whether a kind is present. RC_ShareMessage
 * updates the profile first and then announces rewards and answer.
 */
#include "client/systems/share_client.h"

#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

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
    const bool sent = Ask(c2s_share::kShare, SShare{kind});
    // Only the share without a kind is announced, and only if the request went out.
    if (sent && !kind) Broadcast(CEV_SHARE_ASKED);
}

// Each state is only reached from the one before, and the last brings a reward.
void CShareClt::RC_ShareMessage(CGameUser& user, SShareProgress&& progress) {
    SShareState told;
    // The state held so far is put in before Read gets the structure.
    told.before = user.profile.shareState;
    if (!progress.Read(told)) return;
    // A state that repeats or skips a step is not stored: from state n only n + 1 is accepted, and
    // nothing once kShareRewarded is reached. CEV_SHARE_ANSWERED goes out either way.
    if (told.before < kShareRewarded && told.state == told.before + 1) user.profile.shareState = told.state;
    const std::vector<SReward> rewards = PairRewards(told.codes, told.counts);
    if (!rewards.empty()) Broadcast(CEV_REWARDS, &rewards, "SHARE_GET_TITLE");
    Broadcast(CEV_SHARE_ANSWERED);
}

void CShareClt::RC_MisShare(uint8_t) {
}
