// A player binds themselves to a friend, by the friend's id.

#include "common/protocol/friend.h"

#include "common/model/user/user.h"
#include "localserver/people/people.h"
#include "localserver/realm/feature.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

// The player that Find showed last, or 0 for none. Bind takes the id from here, not from the
// client.
struct Found {
    uint64_t roleId = 0;
};

// Binding takes two steps: Find looks up a player and remembers the id, then Bind confirms it.
class Friend : public Feature {
    bool Start() override {
        Serve(c2s_friend::kFind, &Friend::Find);
        Serve(c2s_friend::kBind, &Friend::Bind);
        Serve(c2s_friend::kGetName, &Friend::GetName);
        return true;
    }

    // Both steps pass through here, so the rules hold at the moment of binding too: nobody binds
    // to themselves, and a player who is already bound finds no one.
    std::optional<RoleSummary> FindFor(const Player& player, uint64_t roleId) const {
        if (roleId == player.roleId || player.user->profile.boundFriendId != 0) return std::nullopt;
        return GetRealm().people.Find(roleId);
    }

    Reply Find(Player& player, uint64_t roleId) {
        const std::optional<RoleSummary> found = FindFor(player, roleId);
        // A failed search also clears the earlier result, or Bind would take somebody no longer
        // shown.
        player.State<Found>().roleId = found ? roleId : 0;
        if (!found) return Reply(s2c_friend::kFound, SFoundFriend{});
        return Reply(s2c_friend::kFound, SFoundFriend{1, found->id, found->level, found->name});
    }

    Reply Bind(Player& player) {
        // Taking the id clears it, so each Bind needs a new Find before it.
        const std::optional<RoleSummary> found = FindFor(player, std::exchange(player.State<Found>().roleId, 0));
        if (!found) return Reply(s2c_friend::kBound, SBoundFriend{});
        // Only this player's profile changes, not the friend's.
        player.user->profile.boundFriendId = found->id;
        return Reply(s2c_friend::kBound, SBoundFriend{1, found->id, found->name});
    }

    // The friend may have changed the name since.
    Reply GetName(Player& player) {
        const std::optional<RoleSummary> bound = GetRealm().people.Find(player.user->profile.boundFriendId);
        return Reply(s2c_friend::kName, bound ? bound->name : std::string());
    }
};

const FeatureEntry g_friend("friend", Make<Friend>);

}  // namespace
}  // namespace localserver
