#pragma once

#include <cstdint>

#include "localserver/realm/feature.h"

namespace localserver {

enum class Payment { kBooked, kUnknownOffer, kBoughtBefore, kCardStillRuns };

// What players have paid with real money, as a store would report it.
class Recharge : public Feature {
public:
    // Gives the diamonds, raises the VIP level and informs the client. The diamonds are set when it is booked.
    Payment Book(Player& player, uint32_t offerId, int& diamonds);

private:
    bool Start() override;
    void OnWholeUser(Player& player) override;
};

}  // namespace localserver
