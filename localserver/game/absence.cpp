// The experience for a player's absence. The player can buy it once more.

#include "common/protocol/absence.h"

#include "common/model/user/user.h"
#include "common/systems/absence/absence_rules.h"
#include "common/world/game_host.h"
#include "localserver/realm/feature.h"
#include "localserver/realm/stored.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

constexpr uint32_t kShortest = 3600;

struct Return {
    bool isNews = false;  // to the client
};

class Absence : public Feature {
    bool Start() override {
        Serve(c2s_absence::kBuyAgain, &Absence::BuyAgain);
        return true;
    }

    // The servers keep players for a while after the connection has ended, and count that time as absence.
    void OnLeave(Player& player) override { m_lastSeen[player.roleId] = player.lastConnected; }

    // After a shorter one the offer of the last stays.
    void OnEnter(Player& player) override {
        CGameUser& user = *player.user;
        const auto seen = m_lastSeen.find(player.roleId);
        const uint32_t left = seen != m_lastSeen.end() ? seen->second : user.absence.leaveTime;
        m_lastSeen.erase(player.roleId);
        const uint32_t seconds = qo_lib::QoTime::Elapsed(left, GetServerTime());
        const int exp = seconds < kShortest ? 0 : AbsenceExp(user.GetLevel(), seconds);
        if (exp <= 0 || !user.CanAddExp(exp)) return;
        user.absence.seconds = seconds;
        user.absence.exp = static_cast<uint32_t>(exp);
        (void)Grant(player, {{kRewardExp, exp}});
        player.State<Return>().isNews = true;
    }

    void OnWholeUser(Player& player) override {
        const bool isNews = std::exchange(player.State<Return>().isNews, false);
        player.Send(Left(player, isNews ? s2c_absence::kCameBack : s2c_absence::kLeft));
    }

    static Reply Left(const Player& player, const s2c_absence::Message<SLeaveExp>& message = s2c_absence::kLeft) {
        return Reply(message, SLeaveExp{player.user->absence.exp, player.user->absence.seconds});
    }

    Reply BuyAgain(Player& player) {
        CGameUser& user = *player.user;
        const std::optional<int64_t> price = AbsencePrice(user);
        if (!price || user.GetVipLevel() < AbsenceVipNeeded() || user.data.diamonds < *price) {
            return Refuse(player, "MSG_OFFER_CHANGED", Left(player));
        }
        user.RemoveDiamond(static_cast<int>(*price));
        const auto exp = static_cast<int32_t>(std::exchange(user.absence.exp, 0));
        user.absence.seconds = 0;
        player.Send(Left(player));
        (void)Grant(player, {{kRewardExp, exp}});
        return Reply::None();
    }

    Stored<uint32_t> m_lastSeen{*this, "lastSeen"};  // for players who aren't in the game
};

const FeatureEntry g_absence("absence", Make<Absence>);

}  // namespace
}  // namespace localserver
