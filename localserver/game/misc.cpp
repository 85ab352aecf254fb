// A player's profile and renaming, the purchase of stamina and skill points, and the commands of a game master.

#include "common/protocol/misc.h"
#include "common/protocol/sync.h"

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/family/family.h"
#include "common/systems/misc/profile_rules.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

// Each request checks the rules first, then takes the price and changes the user, and answers with
// the values that hold afterwards. A refusal therefore also puts right a client that has already
// shown its own guess.
class Misc : public Feature {
    bool Start() override {
        Serve(c2s_misc::kChangeName, &Misc::ChangeName);
        Serve(c2s_misc::kChangeHead, &Misc::ChangeHead);
        Serve(c2s_misc::kBuyBp, &Misc::BuyStamina);
        Serve(c2s_misc::kBuySp, &Misc::BuySkillPoints);
        Serve(c2s_misc::kGmCommand, &Misc::ObeyGameMaster);
        return true;
    }

    void OnEnter(Player& player) override {
        const SServerAddress chat = GetRealm().AddressOf(Server::kChat);
        player.Send(s2c_misc::kChatServerInfo, SChatServerInfo{chat.host, chat.port});
    }

    Reply ChangeName(Player& player, const std::string& name) {
        CGameUser& user = *player.user;
        const bool wasRenamed = user.profile.renamed;
        // Reads the user when it is called, not here: a refusal sends the old name, a success the
        // new one. Only wasRenamed is fixed beforehand, so that the client can tell a first
        // renaming from a later one.
        const auto presentName = [&] {
            return Reply(s2c_misc::kChangeName,
                         SNameChange{wasRenamed, user.profile.renamed, user.name, user.profile.renames});
        };
        Roles& roles = GetRealm().roles;
        if (CheckRename(&user, name) != kNameAllowed || !roles.IsFreeName(name, player.roleId)) {
            return Refuse(player, "UI_CHANGE_ERROR", presentName());
        }

        // The price must be taken before the renaming is recorded, because RenamePrice works from
        // the same user. The event follows last, when listeners already find the new name.
        user.RemoveDiamond(RenamePrice(user));
        user.profile.renamed = 1;
        ++user.profile.renames;
        roles.Rename(user, name);
        Broadcast(EV_UserChangeName, &user);
        return presentName();
    }

    // The client shows its choice at once, so a refusal must also contain the real head.
    Reply ChangeHead(Player& player, const SHeadChoice& choice) {
        CGameUser& user = *player.user;
        if (CheckChangeHead(&user, choice.headId, static_cast<EHeadKind>(choice.kind))) {
            user.profile.headId = choice.headId;
            Broadcast(EV_UserChangeHead, &user);
        }
        return Reply(s2c_misc::kChangeHead, user.profile.headId);
    }

    Reply BuyStamina(Player& player) {
        CGameUser& user = *player.user;
        const EBuyBpResult result = user.CheckBuyBp();
        if (result == kBuyBpAllowed) {
            // Prices are listed by the number of earlier purchases: after two, buyBp[2] is paid
            // and the count becomes 3. The index is not tested here, so this may run only after
            // CheckBuyBp has allowed it.
            user.RemoveDiamond(user.GetVipInfo()->buyBp[user.stamina.purchases++]);
            user.AddUserBp(static_cast<int16_t>(GetBuyBPCount()));
        }
        return Reply(s2c_misc::kBuyBpBack, result);
    }

    Reply BuySkillPoints(Player& player) {
        CGameUser& user = *player.user;
        auto& skill = user.skillPoints;
        const std::optional<int> price = SkillPointPrice(user);
        // Points are sold only when none are left. A missing price means that nothing is for sale,
        // and it is tested before the price is read.
        if (skill.points > 0 || !price || user.data.diamonds < *price) {
            return Refuse(player, "MSG_OFFER_CHANGED",
                          Reply(s2c_sync::kSkillPoints, skill.points, skill.lastAddTime, skill.purchases));
        }
        user.RemoveDiamond(*price);
        // The purchase is counted before AddUserSP, which already sends the points to the client.
        ++skill.purchases;
        user.AddUserSP(user.GetMaxSP(true));
        return Reply::None();  // the new points have been sent already
    }

    // There is nothing here that a game master could command.
    Reply ObeyGameMaster(Player& player, const std::string&) {
        // The text of the command is not looked at. The authority only decides which of the two
        // lines is logged.
        const bool isMaster = player.user->account.authority > 0;
        player.user->SysMsg(isMaster ? "gm cmd unknown" : "authority: Insufficient permissions", kSysMsgLog);
        return Reply::None();
    }
};

const FeatureEntry g_misc("misc", Make<Misc>);

}  // namespace
}  // namespace localserver
