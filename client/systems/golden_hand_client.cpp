#include "client/systems/golden_hand_client.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/ui/framework/prompts.h"
#include "common/data/income_tables.h"
#include "common/model/user/user.h"
#include "common/protocol/golden_hand.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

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
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_golden_hand::kUse), s2c_golden_hand::kUsed);
}

void CGoldHandClt::SendMoreHand() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_golden_hand::kUseSeveral), s2c_golden_hand::kUsedSeveral);
}

int CGoldHandClt::RC_GoldHand(QoPacket& in) {
    uint8_t result = 0;
    if (!in.ReadByte(result) || !GetUser()) return kUnreadable;
    if (result != kGoldHandAllowed) return kHandled;
    const SGoldHand* row = ResFindGoldHand(++GetUser()->goldHand.uses);
    const int gain = std::max(GetUser()->data.money - m_goldBefore, row ? row->gold : 0);  // the gold may be on its way
    ShowTip(FormatText(LanStringFind("UI_GOLDHAND_GETNUM"), gain));
    Broadcast(EVENT_GOLD_HAND);
    return kHandled;
}

int CGoldHandClt::RC_MoreHand(QoPacket& in) {
    SHandUses uses;
    if (!uses.Serialize(in) || !GetUser()) return kUnreadable;
    GetUser()->goldHand.uses += static_cast<uint8_t>(uses.multipliers.size());
    Broadcast(EVENT_GOLD_HAND_MORE, &uses.multipliers);
    return kHandled;
}
