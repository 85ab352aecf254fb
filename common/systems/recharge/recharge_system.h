#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/systems/recharge/recharge_table.h"
#include "common/world/game_system.h"
#include "qo_lib/event.h"

class CGameUser;

extern qo_lib::QoEventDefine EVENT_RECHARGE;            // user, uint32_t id of the offer
extern qo_lib::QoEventDefine EVENT_CAN_GET_DAYDIAMOND;  // user, uint32_t id of the offer, int days

// A time in which an offer pays more: its id is that of the offer.
struct SActivityRecharge {
    static constexpr float kMaxRate = 5;

    bool Serialize(qo_lib::QoPacket& packet);  // as it is announced

    uint32_t id = 0;
    uint8_t kind = 0;
    float rate = 0;  // of the offer's diamonds, on top of them
    bool finished = false;
    uint32_t finishTime = 0;
    uint32_t startTime = 0;
    uint32_t endTime = 0;
};

// The game system "recharge": what can be bought with real money, and who can buy it, for both ends.
//
// Nothing is bought by a request to our servers. A store takes the money and informs the server, which books it and
// informs the client.
class CGameSysRecharge : public CGameSystemImp {
    QO_CLASS(CGameSysRecharge)

public:
    bool Init(const qo_lib::QoIni& config) override;
    bool LoadResource();

    // In the table's order; the first lists every offer that may be shown.
    const CGameRechargeRes::List& GetAllRecharge() const { return m_offers->GetAll(); }
    const CGameRechargeRes::List& GetMonthRecharge() const { return m_offers->GetMonthCards(); }
    const CGameRechargeRes::List& GetOneRecharge() const { return m_offers->GetOneTimeOffers(); }
    const SRecharge* GetRecharge(uint32_t offerId) const { return m_offers->Find(offerId); }
    const SRecharge* GetRecharge(const std::string& productId) const { return m_offers->FindProduct(productId); }

    bool CanRecharegeMonth(const CGameUser& user) const;  // another card before the current one has ended
    static bool CanRecharegeOne(const CGameUser& user, const SRecharge& offer);
    // For how many days a month card of the oldest form owes its diamonds; none when it owes nothing.
    std::optional<int> CanGetDayDiamond(const CGameUser& user, uint32_t offerId) const;

    void addRechargeActivity(SActivityRecharge activity);              // in place of one with its id
    const SActivityRecharge* HaveRechargeActivity(uint32_t id) const;  // null unless it runs
    void finishRechargeActivity(uint32_t id);
    void removeRechargeActivity(uint32_t id);
    int GetRechargeActivityNum() const { return static_cast<int>(GetAllRechargeActivity().size()); }
    std::vector<SActivityRecharge> GetAllRechargeActivity() const;  // the running ones, by their ids

    static void OnRecharge(CGameUser* user, uint32_t offerId);
    static void OnCanGetDayDiamond(CGameUser* user, uint32_t offerId, int days);

private:
    std::unique_ptr<CGameRechargeRes> m_offers;
    std::map<uint32_t, SActivityRecharge> m_activities;
    uint32_t m_renewalSeconds = 0;  // how long before a card's end the next one may be bought; 0 for always
};

CGameSysRecharge* RechargeSystem_Shared();  // null without a world
