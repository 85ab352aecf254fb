/*
 * Decides who may buy which offer, and keeps the activities that make an offer pay more. Init has
 * to succeed before the offers are looked up, as the getters use m_offers without a test. The
 * purchase rules compare the user's recharge record with the offer's type or the server time and
 * change nothing. OnRecharge and OnCanGetDayDiamond only broadcast an event for others to act on.
 */
#include "common/systems/recharge/recharge_system.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/protocol/recharge.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CGameSysRecharge, CGameSystemImp, 0)

qo_lib::QoEventDefine EVENT_RECHARGE("EVENT_RECHARGE", "pd");
// One letter stands for each argument of the Broadcast in OnCanGetDayDiamond, so the two must
// change together.
qo_lib::QoEventDefine EVENT_CAN_GET_DAYDIAMOND("EVENT_CAN_GET_DAYDIAMOND", "pdi");

namespace {

constexpr uint32_t kSecondsPerDay = 86400;

}  // namespace

CGameSysRecharge* RechargeSystem_Shared() {
    return FindSystem<CGameSysRecharge>(kRechargeSystemName);
}

bool SActivityRecharge::Serialize(qo_lib::QoPacket& packet) {
    return !(packet << id << kind << rate).IsError();
}

bool CGameSysRecharge::Init(const qo_lib::QoIni&) {
    if (!LoadResource()) return false;
    const int renewalDays = GetSpecialSetting("user", "yuekaday");
    // A negative setting counts as 0, which lifts the limit in CanRecharegeMonth; multiplied as
    // unsigned it would become huge. 3 days give 259200 seconds.
    m_renewalSeconds = std::max(renewalDays, 0) * kSecondsPerDay;
    return true;
}

bool CGameSysRecharge::LoadResource() {
    return LoadTable(m_offers, "recharge.csv", ETexts::kTranslated, "load table [recharge.csv] error!");
}

bool CGameSysRecharge::CanRecharegeMonth(const CGameUser& user) const {
    const uint32_t end = user.GetRecharge().GetMonthRecharge().endTime;
    // The sum is made in 64 bits so that it can't wrap. With 259200 seconds, a card that ends in 2
    // days can be followed by another, but one that ends in 4 days can't yet. Without a card
    // endTime is 0, which passes.
    return m_renewalSeconds == 0 || end <= uint64_t{GetServerTime()} + m_renewalSeconds;
}

bool CGameSysRecharge::CanRecharegeOne(const CGameUser& user, const SRecharge& offer) {
    return offer.type == kOneTimeOffer && !user.GetRecharge().IsRechargeOne(offer.id);
}

std::optional<int> CGameSysRecharge::CanGetDayDiamond(const CGameUser& user, uint32_t offerId) const {
    const SRecharge* offer = GetRecharge(offerId);
    const SMonthRecharge& card = user.GetRecharge().GetMonthRecharge();
    const uint32_t now = GetServerTime();
    // A lastPayTime ahead of the clock must be caught here, or the unsigned subtraction below
    // would wrap.
    if (!offer || offer->type != kMonthCard || now < card.lastPayTime) return std::nullopt;
    // Only full days count: 216000 seconds give 2, and with daysLeft at 1 the result is 1.
    const int days = std::min<int>((now - card.lastPayTime) / kSecondsPerDay, card.daysLeft);
    return days > 0 ? std::optional(days) : std::nullopt;
}

void CGameSysRecharge::addRechargeActivity(SActivityRecharge activity) {
    activity.rate =
        activity.rate >= 0 ? std::min(activity.rate, SActivityRecharge::kMaxRate) : 0;  // also for no number
    // This replaces the whole entry, its finished flag included, so an activity that was finished
    // can run again under its id.
    m_activities[activity.id] = activity;
}

// Goes by the finished flag alone, not by startTime or endTime. The pointer holds until the entry
// is removed.
const SActivityRecharge* CGameSysRecharge::HaveRechargeActivity(uint32_t id) const {
    const auto found = m_activities.find(id);
    return found == m_activities.end() || found->second.finished ? nullptr : &found->second;
}

void CGameSysRecharge::finishRechargeActivity(uint32_t id) {
    const auto found = m_activities.find(id);
    if (found == m_activities.end()) return;
    // The entry stays in the map until removeRechargeActivity. Finishing it again moves
    // finishTime.
    found->second.finished = true;
    found->second.finishTime = GetServerTime();
}

void CGameSysRecharge::removeRechargeActivity(uint32_t id) {
    m_activities.erase(id);
}

std::vector<SActivityRecharge> CGameSysRecharge::GetAllRechargeActivity() const {
    std::vector<SActivityRecharge> running;
    for (const auto& [id, activity] : m_activities) {
        if (!activity.finished) running.push_back(activity);
    }
    return running;
}

void CGameSysRecharge::OnRecharge(CGameUser* user, uint32_t offerId) {
    Broadcast(EVENT_RECHARGE, user, offerId);
}

void CGameSysRecharge::OnCanGetDayDiamond(CGameUser* user, uint32_t offerId, int days) {
    Broadcast(EVENT_CAN_GET_DAYDIAMOND, user, offerId, days);
}
