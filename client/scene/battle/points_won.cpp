/*
 * Notes how much of one currency the player holds whenever the hero enters a map, and tells the
 * gain as the difference to what is held at the time of asking.
 */
#include "client/scene/battle/points_won.h"

#include "client/core/client_events.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

CPointsWon::CPointsWon(const char* name, ECostType currency)
    : m_currency(kCurrencies[currency]), m_reactions(name, [this](CReactions& on) {
          on.Event(EV_HeroEnterMap, [this] { m_before = GetUser() ? m_currency.HeldBy(*GetUser()) : 0; });
      }) {
}

std::vector<std::string> CPointsWon::Tell() const {
    const int won = GetUser() ? m_currency.HeldBy(*GetUser()) - m_before : 0;
    // From 50 to 80 the player is told 30, but an amount that stayed the same or fell gives no
    // line.
    if (won <= 0) return {};
    return {FormatText(LanStringFind("END_POINTS"), LanStringFind(m_currency.nameKey), won)};
}
