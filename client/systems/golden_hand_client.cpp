/*
 * Sends golden hand requests and applies the answers. Both kinds of answer raise the local use
 * counter, but the player's money is not changed here. SendGoldHand notes the money before it
 * asks, because RC_GoldHand measures the gain against that note.
 */
#include "client/systems/golden_hand_client.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/ui/framework/prompts.h"
#include "common/data/income_tables.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

qo_lib::QoEventDefine EVENT_GOLD_HAND("EVENT_GOLD_HAND", "");
qo_lib::QoEventDefine EVENT_GOLD_HAND_MORE("EVENT_GOLD_HAND_MORE", "p");

namespace {

const RegisterSystemPart<CGoldHandClt> part(kMiscSystemName);

}  // namespace

CGoldHandClt* GoldHand() {
    return part.Find();
}

void CGoldHandClt::RegisterCmds(CCmdChannel& channel) {
    using Self = CGoldHandClt;
    using namespace s2c_golden_hand;
    static const Command<Self> kCommands[] = {
        {kUsed, &Self::RC_GoldHand, "s2c_misc_gold_hand_back"},
        {kUsedSeveral, &Self::RC_MoreHand, "s2c_misc_more_gold"},
    };
    channel.AddCmds(this, kCommands);
}

void CGoldHandClt::SendGoldHand() {
    if (GetUser()) m_goldBefore = GetUser()->data.money;
    Ask(c2s_golden_hand::kUse);
}

void CGoldHandClt::SendMoreHand() const {
    Ask(c2s_golden_hand::kUseSeveral);
}

void CGoldHandClt::RC_GoldHand(CGameUser& user, EGoldHandResult result) {
    if (result != kGoldHandAllowed) return;
    // The counter is raised before the lookup, so the row is that of the use just made: after two
    // earlier uses, row 3 is read.
    const SGoldHand* row = ResFindGoldHand(++user.goldHand.uses);
    // With 1000 noted, 1000 still held and 500 in the row, the tip shows 500; once the money
    // stands at 2000 it shows 1000. A missing row counts as 0.
    const int gain = std::max(user.data.money - m_goldBefore, row ? row->gold : 0);  // the gold may be on its way
    ShowTip(FormatText(LanStringFind("UI_GOLDHAND_GETNUM"), gain));
    Broadcast(EVENT_GOLD_HAND);
}

void CGoldHandClt::RC_MoreHand(CGameUser& user, const SHandUses& multipliers) {
    user.goldHand.uses += static_cast<uint8_t>(multipliers.size());
    Broadcast(EVENT_GOLD_HAND_MORE, static_cast<const std::vector<uint8_t>*>(&multipliers));
}
