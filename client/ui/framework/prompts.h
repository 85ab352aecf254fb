#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/data/language.h"

namespace engine {
class Node;
}
class CGameBaseLayer;
class CGameTipLayer;

// Messages and questions for the player. A question is removed with its parent. So its action may capture the parent if
// that is a window; on the HUD it may only capture ids. Without a parent nothing is asked.

constexpr int kQuestionZ = 999;

void ShowTip(const std::string& text);  // a box with one button, on the HUD; nothing while no hub is shown

// Without an action it has no Cancel button.
//
//     Confirm(this, LanStringFind("UI_QUIT_GAME"), [] { PluginsMgr()->Logout(); });
CGameTipLayer* Confirm(engine::Node* parent, const std::string& text, std::function<void()> onOk = {},
                       const char* okKey = "BUTTON_OK");

enum class ECoin { kGold, kDiamonds, kOther };  // the last: a mode's coins or items, which the feature counts itself
struct SPrice {
    ECoin coin;
    int64_t amount;
};

// Says that there isn't enough of the coin, in the given words or the usual ones. OK leads to where it is sold.
void OfferMore(engine::Node* parent, ECoin coin, const std::string& text = {});
// The same on a window, which OK closes. Use it for a window that would cover the shop, or has nothing more to show.
void OfferMoreAndClose(CGameBaseLayer& window, ECoin coin);

// True when the player has the price. Otherwise the player can buy more. To spend it, see spending.h.
bool CheckPrice(engine::Node* parent, SPrice price);

// A line of a feature's error table: the text for a code.
//
//     const SError kErrors[] = {
//         {2, "MSG_NEED_LEV"},
//         {5, "FAMILYE_FULL", SError::kToast},
//         {7, "FAMILYE_WAIT", SError::kTip, [](const char* text) { return FormatText(text, HoursLeft()); }},
//         {9, "NOT_ENOUGH_MONEY", SError::kOfferGold},
//     };
//     ShowErrorOf(kErrors, code, joinLevel);
struct SError {
    enum EForm { kTip, kToast, kOfferGold, kOfferDiamonds };

    int code;
    const char* key;
    EForm form = kTip;
    std::string (*fill)(const char* text) = nullptr;  // for a text with arguments of its own
};

void ShowErrorText(SError::EForm form, const std::string& text);

// The arguments fill the placeholders of a line that has no filler. False, and nothing is shown, for a code that the
// table lacks.
template <size_t kCount, class... Arguments>
bool ShowErrorOf(const SError (&errors)[kCount], int code, const Arguments&... arguments) {
    for (const SError& error : errors) {
        if (error.code != code) continue;
        const char* text = LanStringFind(error.key);
        ShowErrorText(error.form, error.fill ? error.fill(text) : FormatText(text, arguments...));
        return true;
    }
    return false;
}
