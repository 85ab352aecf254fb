// How players enter and leave a family: founders, applicants, and members who leave or are removed.

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/family/family_events.h"
#include "common/world/game_host.h"
#include "localserver/game/family.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// Answers the requests by which players found, look up, join and leave a family, and by which
// elders deal with applicants and remove members. Each handler first runs a check that yields an
// error code, where zero means success, and changes something only after that. Membership itself
// changes through Families::Add and Families::Remove. A joiner is either taken in at once or
// leaves an application with an expiry time, which waits in the family until an elder accepts or
// declines it. Whether a player has a family is read from user.family.record, which is null
// without one.
constexpr int kMostApplications = 20;

class FamilyJoining : public Feature {
    bool Start() override {
        Serve(c2s_family::kOpen, &FamilyJoining::Open);
        Serve(c2s_family::kCreate, &FamilyJoining::Create);
        Serve(c2s_family::kJoin, &FamilyJoining::Join);
        Serve(c2s_family::kFind, &FamilyJoining::Find);
        Serve(c2s_family::kGetApplications, &FamilyJoining::GetApplications);
        Serve(c2s_family::kDealApplication, &FamilyJoining::DealApplication);
        Serve(c2s_family::kKickMember, &FamilyJoining::KickMember);
        Serve(c2s_family::kLeave, &FamilyJoining::Leave);
        return true;
    }

    Families& All() const { return GetRealm().features.Get<Families>(); }

    Reply Open(Player& player) {
        All().Show(player);
        return Reply::None();
    }

    // The price is taken only after CheckCreate has passed. The success answer is sent by hand
    // before Found and Add, so that the client has it before the news that Add gives to the
    // player, and the handler then returns no further reply.
    Reply Create(Player& player, const std::string& name, const std::string& emblem) {
        CGameUser& user = *player.user;
        if (const EFamilyError error = CheckCreate(player, name, emblem)) {
            Broadcast(EV_FamilyCreateFail, &user, int{error});
            return Reply(s2c_family::kCreated, error);
        }
        user.RemoveDiamond(GetSpecialSetting("family", "create_diamond"));
        player.Send(s2c_family::kCreated, kFamilyOk);
        FamilyInfo& family = All().Found(player.area, name, emblem);
        All().Add(family, SFamilyPerson::Of(user));
        Broadcast(EV_FamilyCreate, &user, &family);
        return Reply::None();
    }

    // The first failing check decides the code: an existing family, then the shared rules for
    // founders, then the comparison with the other names of the area, which only the server can
    // make.
    EFamilyError CheckCreate(const Player& player, const std::string& name, const std::string& emblem) const {
        if (player.user->family.record) return kFamilyNotAllowed;
        const EFamilyError error = FamilySystem_Shared()->CheckCreateFamily(*player.user, name, emblem);
        return error ? error : All().CheckNewName(player.area, name);
    }

    Reply Join(Player& player, uint64_t familyId) {
        CGameUser& user = *player.user;
        // Cleared first, because the refusal below sends this field along with whatever error
        // occurs. Without this an old wait would accompany an unrelated refusal.
        user.family.waitSeconds = 0;
        FamilyInfo* family = All().Find(player.area, familyId);
        const EFamilyError error = family ? CheckJoin(user, *family) : kFamilyNotFound;
        if (error) return Reply(s2c_family::kJoined, error, user.family.waitSeconds);

        if (family->joinType == kAdmitsAtOnce) {
            // As in Create, the answer goes out before Add informs the player.
            player.Send(s2c_family::kJoined, kFamilyOk, uint32_t{0});
            All().Add(*family, SFamilyPerson::Of(user));
            return Reply::None();
        }
        // The application lapses three days, or 259200 seconds, after this moment.
        family->AddApply(user).expiryTime = GetServerTime() + kApplicationSeconds;
        return Reply(s2c_family::kJoined, kFamilyApplied, uint32_t{0});
    }

    // Besides the code it leaves the remaining wait in user.family.waitSeconds, which Join then
    // sends. That is why the user is not const here.
    static EFamilyError CheckJoin(CGameUser& user, FamilyInfo& family) {
        if (user.family.record) return kFamilyNotAllowed;
        if (const EFamilyError error = FamilySystem_Shared()->CheckJoinFamily(user, family)) return error;
        const uint32_t wait = GetSpecialSetting("family", "kick_wait_time");
        for (const FamilyKickInfo& kicked : family.kicked) {
            // Added in 64 bits so that a late time plus the wait cannot wrap around. With a
            // removal at 1000, a wait of 600 and the time now 1200, until is 1600 and the player
            // is told 400 seconds. From 1600 on the entry no longer counts.
            const uint64_t until = uint64_t{kicked.time} + wait;
            if (kicked.id != user.GetDbId() || until <= GetServerTime()) continue;
            user.family.waitSeconds = static_cast<uint32_t>(until - GetServerTime());
            return kFamilyKickedLately;
        }
        if (family.joinType == kAdmitsNobody) return kFamilyTakesNobody;
        if (!family.CheckCanJoin()) return kFamilyFull;
        // Done before the search and the count, so that both work on the list as it stands
        // afterwards.
        family.AutoRemoveApply();
        if (family.FindApply(user.GetDbId())) return kFamilyAlreadyApplied;
        // With 19 applications one more is accepted, with 20 it is refused.
        return family.GetApplySize() < kMostApplications ? kFamilyOk : kFamilyManyApplications;
    }

    Reply Find(Player& player, uint64_t familyId) {
        const FamilyInfo* family = All().Find(player.area, familyId);
        if (!family) return Reply(s2c_family::kFound, kFamilyNotFound);
        // The family goes out as a join list of one entry, ahead of the result.
        player.Send(s2c_family::kJoinList, std::vector<FamilyBase>{*family});
        return Reply(s2c_family::kFound, kFamilyOk);
    }

    // Without the right to see them there are none.
    Reply GetApplications(Player& player) {
        std::vector<FamilyApplyInfo> applications;
        if (FindMemberWithJob(player, kFamilyElder)) {
            player.user->family.record->AutoRemoveApply();
            applications = player.user->family.record->applications;
        } else {
            // The refusal is an extra message. The empty list still follows, so the request gets
            // its usual answer in either case.
            player.Send(FamilyRefusal(kFamilyNotAllowed));
        }
        return Reply(s2c_family::kApplications, applications);
    }

    Reply DealApplication(Player& player, uint64_t applicantId, bool accepted) {
        return Reply(s2c_family::kApplicationDealt, Deal(player, applicantId, accepted), applicantId, accepted);
    }

    EFamilyError Deal(const Player& player, uint64_t applicantId, bool accepted) {
        if (!FindMemberWithJob(player, kFamilyElder)) return kFamilyNotAllowed;
        FamilyInfo& family = *player.user->family.record;
        family.AutoRemoveApply();
        const FamilyApplyInfo* found = family.FindApply(applicantId);
        if (!found) return kFamilyApplicationGone;
        // A full family stops an acceptance only. Declining still works, and a refused acceptance
        // leaves the application in place for later.
        if (accepted && family.memberCount >= family.maxMembers) return kFamilyFull;
        // Copied because found points to the entry that RemoveApply takes away, while Add still
        // needs the person.
        const SFamilyPerson applicant = *found;
        family.RemoveApply(applicantId);
        if (accepted) All().Add(family, applicant);
        return kFamilyOk;
    }

    Reply KickMember(Player& player, uint64_t memberId) {
        const EFamilyError error = CheckKick(player, memberId);
        if (error) return Reply(s2c_family::kMemberKicked, error, memberId);
        All().Remove(*player.user->family.record, memberId, false);
        // Somebody who is absent has nothing to be shown. One who is in the game sees at once the
        // state without a family.
        if (Player* removed = GetRealm().players.FindByRole(memberId)) All().Show(*removed);
        return Reply(s2c_family::kMemberKicked, kFamilyOk, memberId);
    }

    // Only somebody with a lower position, and nobody who is about to become the leader.
    static EFamilyError CheckKick(const Player& player, uint64_t memberId) {
        const FamilyMemberInfo* self = FindMemberWithJob(player, kFamilyElder);
        if (!self) return kFamilyNotAllowed;
        const FamilyInfo& family = *player.user->family.record;
        const FamilyMemberInfo* member = family.FindMember(memberId);
        if (!member) return kFamilyNoMember;
        // Compares positions, so an elder can remove neither another elder nor himself, and the
        // leader cannot remove himself.
        if (member->job >= self->job) return kFamilyNotAllowed;
        return IsSuccessor(family, memberId) ? kFamilyHeirStays : kFamilyOk;
    }

    // Covers both ways to become the next leader: chosen by the present one, or by challenging
    // him.
    static bool IsSuccessor(const FamilyInfo& family, uint64_t memberId) {
        return family.handOver.memberId == memberId || family.deposition.memberId == memberId;
    }

    Reply Leave(Player& player) {
        CGameUser& user = *player.user;
        FamilyInfo* family = user.family.record.get();
        if (!family) return FamilyRefusal(kFamilyNotFound);
        const bool isAlone = family->members.size() == 1;  // then the family ends
        // A leader may go only as the last member, since the others would be left without one.
        if (!isAlone && FindMemberWithJob(player, kFamilyLeader)) return FamilyRefusal(kFamilyNotAllowed);
        if (IsSuccessor(*family, player.roleId)) return FamilyRefusal(kFamilyHeirStays);

        auto& waits = user.family.rejoinTimes;
        const uint32_t now = GetServerTime();
        // Drops the waits that are over. Both branches move the iterator on, as erase returns the
        // next entry.
        for (auto wait = waits.begin(); wait != waits.end();) wait = wait->second <= now ? waits.erase(wait) : ++wait;
        const uint32_t wait = GetSpecialSetting("family", "nextjointime");
        // Must come before Remove: when the last member goes the family ends, so its id is read
        // while it surely exists.
        waits[family->id] = now + wait;
        All().Remove(*family, player.roleId, true);
        return Reply(s2c_family::kLeft);
    }
};

const FeatureEntry g_familyJoining("family_joining", Make<FamilyJoining>);

}  // namespace
}  // namespace localserver
