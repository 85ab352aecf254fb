#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/ui/framework/prompts.h"

class CGameUser;

// The one way for a button that spends, be it diamonds, gold, a mode's coins or items.
//
//     std::optional<int64_t> RefreshPrice(const CGameUser& user);
//
//     const SPurchase refresh{{ECoin::kDiamonds, price}, RefreshPrice, [] { ShopSystem()->SendRefresh(); }};
//     ConfirmSpending(this, FormatText(LanStringFind("SHOP_REFRESH"), price), refresh);
//
// Its request goes out once. Until the reply or a refusal has come, or else a reconnect has brought the player's true
// state, no purchase is sent, whatever is tapped and on whichever scene. Nor is one whose price is no longer the one
// that he was shown, or that his purse does not hold; of both he is told.
struct SPurchase {
    SPrice shown;  // what the player has read, in the question or on the button; 0 for what is free this time
    // What the server would take now. Nothing when the thing is no longer to be had.
    std::function<std::optional<int64_t>(const CGameUser&)> priceNow;
    // Sends the request with the id of its reply. Where no reply exists, it must take the offer away at once.
    std::function<void()> send;
};

// Without a question. What the player is told goes on the parent. True when "send" was called.
bool Spend(engine::Node* parent, const SPurchase& purchase);

// Asks first, and spends when he agrees. Any other purchase made meanwhile voids the question.
// Null, and nothing is asked, while a purchase is under way.
CGameTipLayer* ConfirmSpending(engine::Node* parent, const std::string& question, SPurchase purchase,
                               const char* okKey = "BUTTON_OK");
