// Keeps the client's copy of a player's values like the server's, whichever feature changes them.

#include "common/protocol/sync.h"

#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/shop/currencies.h"
#include "common/world/game_host.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

// Holds no state of its own. The served requests are answered with a Reply, while the relayed
// events become messages through player.Send, filled from the user or creature that the event
// hands over.
class Sync : public Feature {
    bool Start() override {
        Serve(c2s_sync::kGetServerTime, &Sync::GetTime);
        Serve(c2s_sync::kKuso, &Sync::GetChallenge);
        Ignore(c2s_sync::kLocation);

        Relay(EV_UserCurrencyChanged, &Sync::Currency);
        Relay(EV_CreExpChanged, &Sync::Exp);
        Relay(EV_CreLevelUp, &Sync::Level);
        Relay(EVENT_NPC_CHARM_CHANGED, &Sync::Charm);
        Relay(EV_UserChangedBp, &Sync::Stamina);
        Relay(EV_UserChangedSP, &Sync::SkillPoints);
        Relay(EV_UserRewardVip, &Sync::VipPoints);
        Relay(EV_UserCrossDay, &Sync::CrossDay);
        Relay(EV_UserKUSO, &Sync::Challenge);
        Relay(EVENT_SYSMSG, &Sync::SystemMessage);
        Relay(EVENT_SHOWIMG, &Sync::Image);
        return true;
    }

    Reply GetTime(Player&) { return Reply(s2c_sync::kServerTime, GetServerTime()); }

    Reply GetChallenge(Player& player) {
        return Reply(s2c_sync::kKusoData, player.ChallengeEndTime(), player.user->kuso);
    }

    // The type is used directly as an index into kCurrencies, so it must be a valid currency. The
    // client gets the amount now held as well as the change. Spending diamonds also counts as a
    // deed, with the sign turned round: a change of -50 counts as 50 spent.
    void Currency(Player& player, CGameUser& user, int32_t type, int32_t change) {
        player.Send(kCurrencies[type].message, kCurrencies[type].HeldBy(user), change);
        if (type == kCostDiamonds && change < 0) Count(player, Deed::kDiamondsSpent, 0, Negate(change));
    }

    // The player's own gain goes out with true and index 0. A hero's gain goes out with false and
    // the index that FindHero fills in. A creature that isn't among the player's heroes sends
    // nothing.
    void Exp(Player& player, CGameCreature& creature, int32_t amount, bool notify) {
        if (!notify) return;
        if (creature.IsUser()) return player.Send(s2c_sync::kExp, SGainedExp{true, 0, amount});
        int index = 0;
        if (player.user->GetHeroes().FindHero(creature.GetObjId(), &index)) {
            player.Send(s2c_sync::kExp, SGainedExp{false, index, amount});
        }
    }

    // Heroes raise the same event, but it is passed on only for the user.
    void Level(Player& player, CGameCreature& creature, bool notify) {
        if (notify && creature.IsUser()) player.Send(s2c_sync::kLevelUp, creature.GetLevel());
    }

    void Charm(Player& player, CGameCreature& creature) {
        // The cast gives null for a creature that isn't an NPC, and then nothing is sent.
        if (const auto* hero = ObjectCast<CGameNpc>(&creature)) {
            player.Send(s2c_sync::kCharm, hero->GetObjId(), hero->charmCount);
        }
    }

    void Stamina(Player& player, CGameUser& user) {
        // The server's time goes along, so that lastAddTime can be set against the same clock.
        player.Send(s2c_sync::kStamina, user.stamina.points, user.stamina.lastAddTime, GetServerTime());
    }

    void SkillPoints(Player& player, CGameUser& user) {
        const auto& skill = user.skillPoints;
        player.Send(s2c_sync::kSkillPoints, skill.points, skill.lastAddTime, skill.purchases);
    }

    void VipPoints(Player& player, CGameUser&, uint32_t points) { player.Send(s2c_sync::kRewardVip, points); }

    void CrossDay(Player& player, CGameUser& user, ECrossDay kind) {
        player.Send(s2c_sync::kCrossDay, kind, SUserOnNewDay{user, kind});
    }

    // Reuses the answer to the client's own request, so that both ways carry the same fields.
    void Challenge(Player& player, CGameUser&) { player.Send(GetChallenge(player)); }

    void SystemMessage(Player& player, CGameUser&, const char* text, uint8_t flags) {
        player.Send(s2c_sync::kSysMsg, text, flags);
    }

    void Image(Player& player, CGameUser&, const char* frame) { player.Send(s2c_sync::kShowImage, frame); }
};

const FeatureEntry g_sync("sync", Make<Sync>);

}  // namespace
}  // namespace localserver
