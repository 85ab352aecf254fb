#include "client/scene/battle/points_won.h"

#include "client/core/client_events.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

CPointsWon::CPointsWon(const char* name, const char* currencyKey, int32_t (*read)(const CGameUser&))
    : m_currencyKey(currencyKey), m_read(read), m_reactions(name, [this](CReactions& on) {
          on.Event(EV_HeroEnterMap, [this] { m_before = GetUser() ? m_read(*GetUser()) : 0; });
      }) {
}

std::vector<std::string> CPointsWon::Tell() const {
    const int won = GetUser() ? m_read(*GetUser()) - m_before : 0;
    if (won <= 0) return {};
    return {FormatText(LanStringFind("END_POINTS"), LanStringFind(m_currencyKey), won)};
}
