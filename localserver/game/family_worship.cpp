// Members salute others with a much higher level. One gets stamina, the other gold.

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "localserver/game/family.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// The two rewards are paid at different times. Worship gives the stamina at once, but only raises
// a count for the other member, who turns it into gold later with TakeMoney.
class FamilyWorship : public Feature {
    bool Start() override {
        Serve(c2s_family::kWorship, &FamilyWorship::Worship);
        Serve(c2s_family::kOpenWorship, &FamilyWorship::Open);
        Serve(c2s_family::kTakeWorshipMoney, &FamilyWorship::TakeMoney);
        return true;
    }

    Reply Worship(Player& player, uint64_t memberId) {
        CGameUser& user = *player.user;
        // A player without a family gets the same answer as one who names a stranger.
        FamilyMemberInfo* member = user.family.record ? user.family.record->FindMember(memberId) : nullptr;
        if (!member) return Reply(s2c_family::kWorshipped, kFamilyNoMember);
        if (const EFamilyError error = FamilySystem_Shared()->CheckWorship(user, *member)) {
            return Reply(s2c_family::kWorshipped, error);
        }
        // Held in eight bits, so a setting above 255 would be cut off.
        const uint8_t stamina = GetSpecialSetting("family", "worship_bp");
        user.AddUserBp(stamina);
        ++user.family.worships;
        // Stops at the largest value, as one more would wrap the count to 0 and lose the gold. The
        // one who salutes is rewarded all the same.
        if (member->worshipMoney < UINT16_MAX) ++member->worshipMoney;
        player.Send(s2c_family::kWorshipped, kFamilyOk);
        // Comes after the result, which is why that is sent directly and the method returns no
        // reply.
        Families::ShowOwn(player);
        return Reply::None();
    }

    Reply Open(Player& player) {
        const FamilyMemberInfo* self = FindOwnFamilyMember(*player.user);
        return Reply(s2c_family::kWorship, self ? self->worshipMoney : uint16_t{0}, player.user->family.worships);
    }

    Reply TakeMoney(Player& player) {
        if (FamilyMemberInfo* self = FindOwnFamilyMember(*player.user)) {
            // The count is cleared as it is read, so a second request finds 0 and grants nothing.
            const int32_t gold = std::exchange(self->worshipMoney, uint16_t{0}) * kGoldForAWorship;
            if (gold > 0) (void)Grant(player, {{kRewardGold, gold}});
        }
        return Reply(s2c_family::kWorshipMoney, uint16_t{0});
    }
};

const FeatureEntry g_familyWorship("family_worship", Make<FamilyWorship>);

}  // namespace
}  // namespace localserver
