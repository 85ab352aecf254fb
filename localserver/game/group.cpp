// A player's hero bonds: their levels, and the luck after failed attempts to raise them.

#include "common/protocol/group.h"

#include <algorithm>
#include <map>

#include "common/data/group_table.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/bags.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/realm/feature.h"
#include "qo_lib/util.h"

namespace localserver {
namespace {

// Each filled place costs this many stones, so the same stone in two places costs 6.
constexpr int kStonesInAPlace = 3;
constexpr float kFullLuck = 100;

class Group : public Feature {
    bool Start() override {
        Serve(c2s_group::kGetLuck, &Group::GetLuck);
        Serve(c2s_group::kLevelUp, &Group::LevelUp);
        Relay(EV_CreLevelUp, &Group::TellWhenOpened);
        return true;
    }

    // The same form serves for writing and reading. It works on a copy of the list, so a read that
    // fails leaves the user's groups as they were. Only a good read replaces them, and CheckGroup
    // then runs on what was loaded.
    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields.Form("group", [&user](QoPacket& block) {
            uint8_t version = 1;  // there is only one
            SGroupList groups{user.GetGroups()};
            if (!groups.Serialize(block << version) || !block.IsReading()) return;
            user.GetGroups() = std::move(groups);
            GroupSystem_Shared()->CheckGroup(user);
        });
    }

    // They are not part of the user's form.
    void OnWholeUser(Player& player) override { player.Send(s2c_group::kInfo, player.user->GetGroups()); }

    // Creatures other than the user are passed over. Each level-up that passes the check sends the
    // list, not just the first.
    void TellWhenOpened(Player& player, CGameCreature& creature) {
        if (creature.IsUser() && GroupSystem_Shared()->CheckEnter(*player.user) == kGroupOk) OnWholeUser(player);
    }

    Reply GetLuck(Player& player, uint16_t groupId) {
        const GroupUserInfo* group = CGsGroupMgr::FindGroup(*player.user, groupId);
        return Reply(s2c_group::kLuck, groupId, group ? group->luck : 0.f);
    }

    Reply LevelUp(Player& player, uint16_t groupId, const SGroupMaterials& materials) {
        CGameUser& user = *player.user;
        const CGsGroupMgr& groups = *GroupSystem_Shared();
        GroupUserInfo* group = CGsGroupMgr::FindGroup(user, groupId);
        const std::map<uint32_t, int> stones = group ? CountStones(user, *group, materials) : std::map<uint32_t, int>();
        // An unknown group has an empty list of stones, so the first test ends the condition
        // before group is dereferenced. Nothing has been taken yet when the request is refused.
        if (stones.empty() || groups.CheckEnter(user) != kGroupOk || groups.CheckUpLevel(user, *group) != kGroupOk) {
            return Refuse(player, "MSG_NOT_POSSIBLE", Answer(1, groupId, group ? *group : GroupUserInfo()));
        }

        double rate = 0;
        for (const auto& [itemId, count] : stones) {
            user.GetBags().SubItemCount(itemId, count, kItemLogNone);
            // The rate is that of the present level, so it has to be summed up before the level
            // rises. The stones are spent whether or not the attempt succeeds.
            rate += count * CGsGroupMgr::GetGroupSuccessRate(itemId, group->level);
        }
        constexpr int kFinePercent = 10000;
        const double chance = CGsGroupMgr::GetGroupSuccessRatio(rate);
        // Full luck succeeds without a draw. Otherwise the chance, a percentage, is scaled to the
        // range of the draw: a chance of 25 gives 25 * 10000 / 100 = 2500, and a draw below 2500
        // succeeds.
        const bool raised = group->luck >= kFullLuck || qo_lib::qoRandom(kFinePercent, 0) < chance * kFinePercent / 100;
        if (raised) {
            ++group->level;
            group->luck = 0;
            groups.CheckGroup(user);
        } else {
            const auto luck = static_cast<float>(CGsGroupMgr::GetGroupLucky(group->level, rate));
            // The clamp stops luck at exactly 100, which makes the next attempt certain.
            group->luck = std::clamp(group->luck + luck, 0.f, kFullLuck);
        }
        return Answer(raised ? 0 : 1, group->id, *group);
    }

    // Result 0 means raised. A refusal and a failed draw both carry 1, and the group's data shows
    // the luck.
    static Reply Answer(uint8_t result, uint16_t groupId, const GroupUserInfo& group) {
        return Reply(s2c_group::kLevelledUp, result, groupId, group);
    }

    // The stones in the filled places. Empty when a place holds a stone that doesn't belong there, or the player has
    // too few.
    static std::map<uint32_t, int> CountStones(const CGameUser& user, const GroupUserInfo& group,
                                               const SGroupMaterials& materials) {
        std::map<uint32_t, int> stones;
        for (const int32_t itemId : materials) {
            // An item id of 0 is an empty place. The counts add up for each stone, so the bag is
            // checked against the whole need: two places with the same stone ask once for 6
            // pieces, not twice for 3.
            if (itemId != 0) stones[itemId] += kStonesInAPlace;
        }
        const auto suits = [&](const auto& stone) {
            const SCallHero* call = HeroSystem_Shared()->FindCalllHeroWithSoulId(stone.first);
            // A group without a row has no members, so no stone suits it.
            const std::vector<int> members = group.row ? group.row->heroIds : std::vector<int>();
            return call && std::count(members.begin(), members.end(), static_cast<int>(call->id)) > 0 &&
                   user.GetBags().GetItemCount(stone.first) >= stone.second;
        };
        if (!std::all_of(stones.begin(), stones.end(), suits)) stones.clear();
        return stones;
    }
};

const FeatureEntry g_group("group", Make<Group>);

}  // namespace
}  // namespace localserver
