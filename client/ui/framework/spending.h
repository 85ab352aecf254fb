#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/ui/framework/prompts.h"

class CGameUser;

// Every button that spends something must use this, whether diamonds, gold, a mode's coins or items.
//
//     std::optional<int64_t> RefreshPrice(const CGameUser& user);
//
//     const SPurchase refresh{{ECoin::kDiamonds, price}, RefreshPrice, [] { ShopSystem()->SendRefresh(); }};
//     ConfirmSpending(this, FormatText(LanStringFind("SHOP_REFRESH"), price), refresh);
//
// Its request is sent once. No other purchase is sent until the reply or a refusal has arrived, or a reconnect has
// brought the player's real state, whatever the player taps in any scene. A purchase isn't sent either when its price
// has changed since it was shown, or when the player can't pay it. In both cases the player gets a message.
struct SPurchase {
    SPrice shown;  // what the player has read, in the question or on the button; 0 for what is free this time
    // What the server would take now. Nothing when the thing is no longer to be had.
    std::function<std::optional<int64_t>(const CGameUser&)> priceNow;
    // Sends the request with the id of its reply. Where no reply exists, it must take the offer away at once.
    std::function<void()> send;
};

// Without a question. Messages for the player appear on the parent. True when "send" was called.
bool Spend(engine::Node* parent, const SPurchase& purchase);

// Asks first, and spends when the player agrees. Another purchase in the meantime cancels the question. Returns null
// and asks nothing while a purchase is in progress.
CGameTipLayer* ConfirmSpending(engine::Node* parent, const std::string& question, SPurchase purchase,
                               const char* okKey = "BUTTON_OK");
