/*
 * Compares what a touch takes from the user's purses with the numbers on the screen. Touch
 * collects those numbers, the event handlers book losses against them as they happen, and
 * FindFaults settles both purses and empties them. Touch has to run before the cost arrives,
 * because Book looks the amount up at once.
 */
#include "desktop/touring/charges.h"

#include <cctype>
#include <utility>

#include "client/ui/framework/shown_texts.h"
#include "common/data/language.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"

namespace desktop {
namespace {

// "12,000 gold and 7 stones" gives 12000 and 7.
void AddNumbers(const std::string& text, std::set<int64_t>& numbers) {
    const auto isDigit = [&text](size_t at) {
        return at < text.size() && std::isdigit(static_cast<uint8_t>(text[at]));
    };
    for (size_t at = 0; at < text.size(); ++at) {
        if (!isDigit(at)) continue;
        int64_t number = 0;
        // A comma counts as part of a number only when a digit follows: "5, 7" gives 5 and 7, but
        // "5,7" gives 57.
        for (; isDigit(at) || (at < text.size() && text[at] == ',' && isDigit(at + 1)); ++at) {
            // Further digits are dropped once the number reaches INT32_MAX, so a long row of
            // digits cannot overflow int64_t.
            if (text[at] != ',' && number < INT32_MAX) number = 10 * number + (text[at] - '0');
        }
        numbers.insert(number);
    }
}

}  // namespace

Charges::Charges() {
    Listen(EV_CreMoneyChanged, this, &Charges::OnGold);
    Listen(EV_CreDiamondChanged, this, &Charges::OnDiamonds);
}

void Charges::Touch() {
    m_shown.clear();
    if (!engine::RunningScene()) return;
    for (const SShownText& shown : ShownTexts(*engine::RunningScene())) AddNumbers(shown.text, m_shown);
}

std::vector<std::string> Charges::FindFaults() {
    std::vector<std::string> faults;
    for (Purse* purse : {&m_gold, &m_diamonds}) {
        const Purse booked = std::exchange(*purse, Purse{purse->coin});
        // An unused purse passes because isEachShown starts as true. Costs of 30 and 20 under a
        // lone "50" fail piece by piece but pass as their sum.
        if (booked.isEachShown || m_shown.count(booked.taken) || m_shown.count(booked.left)) continue;
        faults.push_back(FormatText("a touch took %'d %s, which the screen had not said", booked.taken, booked.coin));
    }
    return faults;
}

void Charges::OnGold(CGameCreature* payer, int change) {
    if (payer == GetUser()) m_gold.Book(change, payer->data.money, m_shown);
}

void Charges::OnDiamonds(CGameCreature* payer, int change) {
    if (payer == GetUser()) m_diamonds.Book(change, payer->data.diamonds, m_shown);
}

void Charges::Purse::Book(int change, int balance, const std::set<int64_t>& shown) {
    // Gains are ignored: they neither offset the sum taken nor update what is left.
    if (change >= 0) return;
    taken -= change;
    left = balance;
    isEachShown = isEachShown && shown.count(-int64_t{change}) > 0;
}

}  // namespace desktop
