// The daily sign-in: a reward for each day, and one more for VIP players.

#include "common/protocol/register.h"

#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/register/register_system.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

class Register : public Feature {
    bool Start() override {
        Serve(c2s_register::kGetReward, &Register::GetReward);
        Serve(c2s_register::kGetVipReward, &Register::GetVipReward);
        return true;
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields.Form("record", [&user](QoPacket& block) { CGsRegisterMgr::_SerializeInfo(block, user); });
    }

    void OnWholeUser(Player& player) override { player.Send(Record(player)); }
    void OnNewDay(Player& player) override { player.Send(Record(player)); }

    // Also the answer to a request that is refused: the client sees from it why.
    static Reply Record(Player& player) { return Reply(s2c_register::kInit, *player.user); }

    Reply GetReward(Player& player) {
        CGameUser& user = *player.user;
        if (!CGsRegisterMgr::CheckCanGet(user)) return Record(player);
        const SRegisterInfo* row = RegisterSystem_Shared()->FindShown(user, user.signIn.monthCount);
        user.signIn.lastDay = GetNowDay(CROSS_DAY_HOUR);
        ++user.signIn.monthCount;
        ++user.signIn.vipCalendarDay;
        return Give(player, s2c_register::kGetRewardBack, row ? row->reward : nullptr);
    }

    Reply GetVipReward(Player& player) {
        const SRegisterInfo* row = nullptr;
        if (!RegisterSystem_Shared()->CheckCanGetVip(*player.user, row, true)) return Record(player);
        player.user->signIn.vipRewardTaken = true;
        return Give(player, s2c_register::kGetVipRewardBack, row->vipReward);
    }

    // The client is informed about the claim first, because it only shows a hero as new before the player has it.
    static Reply Give(Player& player, const s2c_register::Message<>& answer, qo_lib::QoExpr* formula) {
        player.Send(Record(player));
        player.Send(answer);
        (void)Grant(player, RewardsOf(player, {formula}));
        return Reply::None();
    }
};

const FeatureEntry g_register("register", Make<Register>);

}  // namespace
}  // namespace localserver
