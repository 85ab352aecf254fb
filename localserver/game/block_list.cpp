// The players whose messages a player doesn't want to read. The client hides them.

#include "common/protocol/block_list.h"

#include "common/data/head_table.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

class BlockList : public Feature {
    bool Start() override {
        Serve(c2s_block_list::kBlock, &BlockList::Block);
        Serve(c2s_block_list::kUnblock, &BlockList::Unblock);
        return true;
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields.Form("players", [&user](QoPacket& block) { SerializeList<int32_t>(block, user.chat.blocked); });
    }

    void OnWholeUser(Player& player) override { player.Send(s2c_block_list::kBlocked, player.user->chat.blocked); }

    // The client shows the change already and awaits no answer. What it says of the other is not believed. The oldest
    // makes room for the newest.
    Reply Block(Player& player, const SUserValues::BlockedPlayer& blocked) {
        constexpr size_t kMostPlayers = 50;
        const std::optional<RoleSummary> other = GetRealm().people.Find(blocked.id);
        if (!other || other->id == player.roleId) return Reply::None();
        player.user->AddChatBlack(other->id, other->name, HeadFrame(other->headId), static_cast<int16_t>(other->level));
        auto& list = player.user->chat.blocked;
        if (list.size() > kMostPlayers) list.erase(list.begin());
        return Reply::None();
    }

    Reply Unblock(Player& player, uint64_t roleId) {
        player.user->RemoveChatBlack(roleId);
        return Reply::None();
    }
};

const FeatureEntry g_blockList("block_list", Make<BlockList>);

}  // namespace
}  // namespace localserver
