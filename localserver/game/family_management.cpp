// The decisions of a family's leader and elders: its emblem, motto and name, its elders, and its next leader.

#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/family/family_events.h"
#include "common/world/game_host.h"
#include "localserver/game/family.h"
#include "qo_lib/ini.h"
#include "qo_lib/util.h"

namespace localserver {
namespace {

// Carries out what a family's leader, elders and members decide about it: its look and name, who
// is an elder, and who leads next. Each handler first checks the player's position with
// FindMemberWithJob, changes the FamilyInfo directly, and mostly calls ReloadMemberPak so that the
// members get the news. A change of leader is not made at once but noted with a due time, in
// handOver when the leader chooses somebody and in deposition when a member challenges him. While
// a deposition is noted, no hand-over can begin.
constexpr int kLongestIntroduction = 50;  // in letters

// The time at which a hand-over or a deposition falls due. Both use the same wait, so with a
// setting of 600 and the time now 1000 it is 1600.
uint32_t SuccessionTime() {
    const uint32_t wait = GetSpecialSetting("family", "kick_leader_wait");
    return GetServerTime() + wait;
}

class FamilyManagement : public Feature {
    bool Start() override {
        Serve(c2s_family::kChangeEmblem, &FamilyManagement::ChangeEmblem);
        Serve(c2s_family::kChangeIntroduction, &FamilyManagement::ChangeIntroduction);
        Serve(c2s_family::kChangeName, &FamilyManagement::ChangeName);
        Serve(c2s_family::kChangeJob, &FamilyManagement::ChangeJob);
        Serve(c2s_family::kChangeLeader, &FamilyManagement::ChangeLeader);
        Serve(c2s_family::kKickLeader, &FamilyManagement::KickLeader);
        Serve(c2s_family::kDecideKickLeader, &FamilyManagement::DecideKickLeader);
        Serve(c2s_family::kCancelKickLeader, &FamilyManagement::CancelKickLeader);
        return true;
    }

    Families& All() const { return GetRealm().features.Get<Families>(); }
    // Requires that the player has a family, as the record is dereferenced unchecked. Callers make
    // sure of it by a successful FindMemberWithJob first.
    static FamilyInfo& FamilyOf(const Player& player) { return *player.user->family.record; }

    Reply ChangeEmblem(Player& player, const std::string& emblem) {
        if (!FindMemberWithJob(player, kFamilyElder)) return FamilyRefusal(kFamilyNotAllowed);
        const std::vector<std::string>& emblems = FamilySystem_Shared()->GetEmblems();
        // The emblem comes from the client as free text, so it has to be one of those that the
        // game lists.
        if (std::find(emblems.begin(), emblems.end(), emblem) == emblems.end()) {
            return FamilyRefusal(kFamilyNoSuchEmblem);
        }
        FamilyOf(player).emblem = emblem;
        FamilyOf(player).ReloadMemberPak();
        return Reply(s2c_family::kEmblemChanged, emblem);
    }

    Reply ChangeIntroduction(Player& player, const std::string& text) {
        if (!FindMemberWithJob(player, kFamilyElder)) return FamilyRefusal(kFamilyNotAllowed);
        int letters = 0;
        // The limit is in letters, not bytes: 50 letters of three bytes each pass with 150 bytes.
        // Text that is not valid UTF-8 is refused with the same code as text that is too long.
        const bool isText = qo_lib::GetUTF8Size(text.data(), static_cast<int>(text.size()), letters);
        if (!isText || letters > kLongestIntroduction) return FamilyRefusal(kFamilyNameLength);
        if (!All().IsDecent(text)) return FamilyRefusal(kFamilyNameBanned);
        FamilyOf(player).introduction = AsWritten(text);
        FamilyOf(player).ReloadMemberPak();
        // Sends back the text as it is kept, which may differ from what the player typed.
        return Reply(s2c_family::kIntroductionChanged, FamilyOf(player).introduction);
    }

    Reply ChangeName(Player& player, const std::string& name) {
        if (const EFamilyError error = Rename(player, name)) return Reply(s2c_family::kNameChanged, error);
        return Reply(s2c_family::kNameChanged, Result<EFamilyError, std::string>{kFamilyOk, name});
    }

    // The first time is free.
    EFamilyError Rename(const Player& player, const std::string& name) const {
        if (!FindMemberWithJob(player, kFamilyElder)) return kFamilyNotAllowed;
        FamilyInfo& family = FamilyOf(player);
        const int fullPrice = GetSpecialSetting("family", "change_name_diamond");
        // Depends on the family's count of renames, not on the player. With a setting of 200, the
        // first change costs 0 and each later one 200, whoever asks.
        const int price = family.renames == 0 ? 0 : fullPrice;
        if (player.user->data.diamonds < price) return kFamilyLacksDiamonds;
        if (const EFamilyError error = FamilySystem_Shared()->CheckFamilyName(name)) return error;
        // The family itself is passed so that its present name does not stand in the way of a
        // similar new one.
        if (const EFamilyError error = All().CheckNewName(player.area, name, &family)) return error;

        // Reached only when every check has passed, so a refused name costs nothing.
        player.user->RemoveDiamond(price);
        family.name = name;
        ++family.renames;
        family.ReloadMemberPak();
        for (const FamilyInfo::Member& member : family.members) {
            Player* other = GetRealm().players.FindByRole(member->id);
            if (!other) continue;
            // Members in the game carry their own copy of the name, which has to follow. For the
            // absent there is no user here to change.
            other->user->family.name = name;
            // The one who asked is left out, since the reply of ChangeName already tells him the
            // name.
            if (other != &player) Families::ShowOwn(*other);
        }
        Broadcast(EV_FamilyChangeName, player.user, name.c_str());
        return kFamilyOk;
    }

    // Works as a switch: an elder becomes a plain member and a plain member an elder. The client
    // does not say which it wants, but learns the new position from the answer.
    Reply ChangeJob(Player& player, uint64_t memberId) {
        const EFamilyError error = CheckChangeJob(player, memberId);
        FamilyMemberInfo* member = error ? nullptr : FamilyOf(player).FindMember(memberId);
        // On a refusal the position in the answer is a mere filler, not the member's real one.
        if (!member) return Reply(s2c_family::kJobChanged, error, memberId, kFamilyMember);
        const EFamilyJob job = member->job == kFamilyElder ? kFamilyMember : kFamilyElder;
        member->job = job;
        FamilyOf(player).ReloadMemberPak();
        return Reply(s2c_family::kJobChanged, kFamilyOk, memberId, job);
    }

    static EFamilyError CheckChangeJob(const Player& player, uint64_t memberId) {
        if (!FindMemberWithJob(player, kFamilyLeader) || memberId == player.roleId) return kFamilyNotAllowed;
        const FamilyInfo& family = FamilyOf(player);
        const FamilyMemberInfo* member = family.FindMember(memberId);
        if (!member) return kFamilyNoMember;
        // The chosen heir keeps his position until the hand-over is done or called off.
        if (family.handOver.memberId == memberId) return kFamilyHeirKeepsJob;
        const int mostElders = GetSpecialSetting("family", "max_elders_num");
        // The limit concerns promotions only. With a limit of 3 and 3 elders, a member is refused,
        // but an elder can still be made a plain member.
        return member->job == kFamilyMember && family.GetEldersNum() >= mostElders ? kFamilyManyElders : kFamilyOk;
    }

    Reply ChangeLeader(Player& player, uint64_t memberId) {
        const EFamilyError error = CheckChangeLeader(player, memberId);
        if (error) return Reply(s2c_family::kLeaderChanging, error, memberId, uint32_t{0});
        FamilyInfo& family = FamilyOf(player);
        // An id of 0 names nobody and withdraws the running hand-over.
        if (memberId == 0) {
            family.CallOff(family.handOver);
        } else {
            // Only notes the heir and the time. The leader keeps his position for now.
            family.handOver = {memberId, SuccessionTime()};
        }
        family.ReloadMemberPak();
        return Reply(s2c_family::kLeaderChanging, kFamilyOk, memberId, family.handOver.time);
    }

    static EFamilyError CheckChangeLeader(const Player& player, uint64_t memberId) {
        if (!FindMemberWithJob(player, kFamilyLeader) || memberId == player.roleId) return kFamilyNotAllowed;
        const FamilyInfo& family = FamilyOf(player);
        // Has to precede the search for the member, which would refuse the withdrawal, and the
        // test for a running hand-over, which is just what is to be withdrawn.
        if (memberId == 0) return kFamilyOk;
        if (!family.FindMember(memberId)) return kFamilyNoMember;
        if (family.deposition.memberId != 0) return kFamilyVoteForbidsHandOver;
        // A running hand-over is not replaced by another. The leader has to withdraw it with an id
        // of 0 first.
        return family.handOver.memberId != 0 ? kFamilyHandOverRuns : kFamilyOk;
    }

    Reply KickLeader(Player& player) {
        // Asking for the lowest position finds the entry of any member, and null means no family.
        // The leader is sorted out next, as he cannot challenge himself.
        const FamilyMemberInfo* self = FindMemberWithJob(player, kFamilyMember);
        if (!self || self->job == kFamilyLeader) return Reply(s2c_family::kLeaderVoteBegun, kFamilyNotAllowed);
        FamilyInfo& family = FamilyOf(player);
        const EFamilyError error = FamilySystem_Shared()->CheckCanKickLeader(family);
        if (error == kFamilyOk) {
            // Whoever begins this is also the one who would succeed the leader.
            family.deposition = {self->id, SuccessionTime()};
            family.deposerName = self->name;
            family.ReloadMemberPak();
        }
        return Reply(s2c_family::kLeaderVoteBegun, error);
    }

    Reply DecideKickLeader(Player& player, bool givesWay) {
        // The position is tested first, because FamilyOf may be called only for somebody with a
        // family.
        const bool isHis = FindMemberWithJob(player, kFamilyLeader) && FamilyOf(player).deposition.memberId != 0;
        if (!isHis) return FamilyRefusal(kFamilyNotAllowed);
        FamilyInfo& family = FamilyOf(player);
        if (givesWay) {
            // Moving the due time to the present lets CheckKickLeader settle the matter now
            // instead of after the wait.
            family.deposition.time = GetServerTime();
            family.CheckKickLeader();
        } else {
            family.CallOff(family.deposition);
            family.ReloadMemberPak();
        }
        return Reply(s2c_family::kLeaderVoteDecided);
    }

    Reply CancelKickLeader(Player& player) {
        FamilyInfo* family = player.user->family.record.get();
        // Only the challenger may withdraw, whatever his position. The null test comes first, for
        // a player without a family.
        if (!family || family->deposition.memberId != player.roleId) return FamilyRefusal(kFamilyNotAllowed);
        family->CallOff(family->deposition);
        family->ReloadMemberPak();
        return Reply(s2c_family::kLeaderVoteCancelled);
    }
};

const FeatureEntry g_familyManagement("family_management", Make<FamilyManagement>);

}  // namespace
}  // namespace localserver
