/*
 * Claims one of the first days' gifts and books the server's answer. The request names no day; the
 * answer does, and RC_7DayGet marks that day before it broadcasts the rewards.
 */
#include "client/systems/seven_days_client.h"

#include "client/core/requests.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

qo_lib::QoEventDefine CEV_DAY_GIFT_TAKEN("DayGiftTaken", "pb");

namespace {

const RegisterSystemPart<CSevenDaysClt> part(kMiscSystemName);

}  // namespace

CSevenDaysClt* SevenDaysSystem() {
    return part.Find();
}

void CSevenDaysClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CSevenDaysClt> kCommands[] = {
        {s2c_seven_days::kTaken, &CSevenDaysClt::RC_7DayGet, "s2c_misc_7DayGet_Back"},
    };
    channel.AddCmds(this, kCommands);
}

void CSevenDaysClt::Send7DayGet() const {
    Ask(c2s_seven_days::kTake);
}

void CSevenDaysClt::RC_7DayGet(CGameUser& user, const SDayGift& gift) {
    // The range is tested before the cast, because a day of -1 would become 255 as uint8_t. A
    // refusal ends here too, without an event.
    if (gift.refused != 0 || gift.day < 0 || gift.day >= CGameUser::SevenDays::kCount) return;
    user.Add7Day(static_cast<uint8_t>(gift.day));
    user.sevenDays.lastDay = gift.takenOn;
    const std::vector<SReward> rewards = PairRewards(gift.codes, gift.counts);
    // The rewards are a local vector, so listeners must not keep the pointer.
    Broadcast(CEV_DAY_GIFT_TAKEN, &rewards, gift.asFragments);
}
