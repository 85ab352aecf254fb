#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/data/res_table.h"

// What an offer is. Tables, month cards and formulas hold these numbers.
enum ERechargeType : uint8_t {
    kOneTimeOffer = 0,
    kMonthCard = 1,
    kPlainOffer = 2,
    kQuarterCard = 3,
    kYearCard = 4,
    kActivityOffer = 5,  // there while a recharge activity with its id runs
    kUnlistedOffer = 6,
};

// A row of recharge.csv: something that is bought with real money.
struct SRecharge {
    bool IsCard() const { return type == kMonthCard || type == kQuarterCard || type == kYearCard; }

    uint16_t id = 0;
    uint16_t price = 0;  // in real money
    int type = kOneTimeOffer;
    int diamonds = 0;  // these count for the VIP level
    int rewardDiamonds = 0;
    uint16_t days = 0;           // of a card
    uint16_t dailyDiamonds = 0;  // what the card's tasks pay
    std::string name;
    std::string icon;
    std::string tag;  // a frame, with a text on it
    std::string tagText;
    std::string description;
    std::string note;
    uint16_t replaceId = 0;
    std::string productId;  // the store's name for it
};

class CGameRechargeRes : public CGameResTable<SRecharge> {
public:
    using List = std::vector<const SRecharge*>;

    const List& GetAll() const { return m_listed; }
    const List& GetMonthCards() const { return m_monthCards; }
    const List& GetOneTimeOffers() const { return m_oneTimeOffers; }
    const SRecharge* FindProduct(const std::string& productId) const;

    void OnPreReload() override;

private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SRecharge& offer, bool reload) override;

    List m_listed;
    List m_monthCards;
    List m_oneTimeOffers;
    std::map<std::string, const SRecharge*> m_products;
};
