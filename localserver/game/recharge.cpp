#include "localserver/game/recharge.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/arithmetic.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/recharge.h"
#include "common/protocol/task.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"

namespace localserver {
namespace {

constexpr uint32_t kSecondsPerDay = 86400;

const Column<SActivityRecharge> kRateColumns[] = {
    {"ID", &SActivityRecharge::id},
    {"kind", &SActivityRecharge::kind},
    {"rate", &SActivityRecharge::rate},
};
using RateTable = CColumnTable<SActivityRecharge, kRateColumns>;

// Until the end of a game day: a card pays on as many days as it names, whatever the hour of the purchase. Its last day
// counts as none left, and pays nothing. Every day pays the amount of the better card, so another card is never a loss.
void Prolong(SMonthRecharge& card, const SRecharge& offer) {
    const SRecharge* running = card.endTime > GetServerTime() ? RechargeSystem_Shared()->GetRecharge(card.id) : nullptr;
    if (!running || running->dailyDiamonds <= offer.dailyDiamonds) {
        card.id = offer.id;
        card.kind = static_cast<uint8_t>(offer.type);
    }
    card.endTime = std::max(card.endTime, GetNextTimeOf(CROSS_DAY_HOUR)) + offer.days * kSecondsPerDay;
}

// Each kind of card has its own daily task, but a day pays only once: what the better card pays. Returns what today's
// claim with the former card has lacked of that.
int SwitchTasks(Player& player, const SMonthRecharge& former, const SMonthRecharge& present) {
    const uint32_t formerTask = CardTaskOf(former.kind);
    const uint32_t presentTask = CardTaskOf(present.kind);
    const SRecharge* formerOffer = RechargeSystem_Shared()->GetRecharge(former.id);
    if (!formerOffer || formerTask == presentTask) return 0;
    CUserTask& tasks = *FindUserTask(*player.user);
    const bool hasClaimed = tasks.GetLimitTaskCurNum(formerTask) > 0;
    tasks.DelTask(formerTask);
    if (hasClaimed) tasks.AddFinishedLimitTask(presentTask);
    player.Send(s2c_task::kUpdate, tasks);
    const int more = RechargeSystem_Shared()->GetRecharge(present.id)->dailyDiamonds - formerOffer->dailyDiamonds;
    return hasClaimed ? std::max(more, 0) : 0;
}

}  // namespace

bool Recharge::Start() {
    std::unique_ptr<RateTable> rates;
    if (!LoadTable(rates, "recharge_rates.csv", ETexts::kNone)) return false;
    for (const SActivityRecharge* rate : rates->Rows()) RechargeSystem_Shared()->addRechargeActivity(*rate);
    return true;
}

void Recharge::OnWholeUser(Player& player) {
    player.Send(s2c_recharge::kActivities, RechargeSystem_Shared()->GetAllRechargeActivity());
}

Payment Recharge::Book(Player& player, uint32_t offerId, int& diamonds) {
    const CGameSysRecharge& rules = *RechargeSystem_Shared();
    CGameUser& user = *player.user;
    const SRecharge* offer = rules.GetRecharge(offerId);
    if (!offer) return Payment::kUnknownOffer;
    if (offer->type == kOneTimeOffer && !rules.CanRecharegeOne(user, *offer)) return Payment::kBoughtBefore;
    if (offer->IsCard() && !rules.CanRecharegeMonth(user)) return Payment::kCardStillRuns;

    user.vip.paid += offer->price;
    user.vip.rechargeDiamonds += offer->diamonds;
    user.UpdateVipInfo();
    const SRechargeBooked booked{offer->id, user.vip.paid, user.vip.rechargeDiamonds};
    CGameUserRecharge& record = user.GetRecharge();
    if (offer->type == kOneTimeOffer) record.addRechargeOne(offer->id);
    std::optional<SMonthRecharge> card;
    int restOfToday = 0;
    if (offer->IsCard()) {
        const SMonthRecharge former = record.GetMonthRecharge();
        Prolong(record.GetMonthRecharge(), *offer);
        card = record.GetMonthRecharge();
        restOfToday = SwitchTasks(player, former, *card);
    }
    player.Send(s2c_recharge::kRecharge, booked, card);

    const SActivityRecharge* bonus = offer->type == kActivityOffer ? rules.HaveRechargeActivity(offer->id) : nullptr;
    diamonds = offer->diamonds + offer->rewardDiamonds + restOfToday;
    if (bonus) diamonds += static_cast<int>(static_cast<float>(offer->diamonds) * bonus->rate);
    (void)Grant(player, {{kRewardDiamonds, diamonds}});
    Count(player, Deed::kDiamondsRecharged, 0, offer->diamonds);
    return Payment::kBooked;
}

const FeatureEntry g_recharge("recharge", Make<Recharge>);

}  // namespace localserver
