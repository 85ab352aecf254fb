// The stand-ins in families: each area has four families of their own, and they take part in those of real players.

#include <algorithm>
#include <string_view>
#include <utility>

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"
#include "localserver/game/family.h"
#include "localserver/realm/false_future.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

constexpr uint32_t kHour = 3600;
constexpr uint32_t kThinksOverAnApplication = 10;
constexpr uint32_t kUntilTheNextApplies = 30;

struct MadeUpFamily {
    const char* name;
    const char* emblem;
    const char* introduction;
    uint8_t level;
    uint8_t joinType;
    std::vector<std::string_view> members;  // the leader first
};

constexpr std::string_view kNeverComes = "Night Owl";

const MadeUpFamily kFamilies[] = {
    {"Hearth",
     "emblem_3.png",
     "TOLD_FAMILY_HEARTH",
     2,
     kAdmitsAtOnce,
     {kNeverComes, "Goldenmane", "Copperpot", "Nutmeg"}},
    {"Willows",
     "emblem_5.png",
     "TOLD_FAMILY_WILLOWS",
     3,
     kAdmitsApplicants,
     {"Lady Rue", "Queen Bee", "Juniper", "Marigold"}},
    {"Thorns", "emblem_8.png", "TOLD_FAMILY_THORNS", 4, kAdmitsNobody, {"Blackthorn", "Frostbeard"}},
    {"Crowns",
     "emblem_1.png",
     "TOLD_FAMILY_CROWNS",
     1,
     kAdmitsApplicants,
     {"Evenfall", "Starling", "Wolfsbane", "Wintermoon", "Ironbark", "Stormcrow", "Emberly", "Grey Heron", "Larkspur",
      "Silver Eel", "Oakenheart", "Saffron"}},
};

// They have no family, and apply to those of real players in this order.
constexpr std::string_view kApplicants[] = {"Red Robin", "Foxfire",     "Tin Kettle", "Mistletoe",
                                            "Cobweb",    "Honeybadger", "Old Boots",  "Bramblefoot"};

bool IsStandIn(const FamilyInfo::Member& member) {
    return StandIns::HasId(member->id);
}

class FamilyStandIns : public Feature {
    // Progress through kApplicants for one family. The count is also the index of the next one to
    // apply, so changing the order of that list changes who comes next for families already under
    // way.
    struct Applicants {
        bool Serialize(QoPacket& packet) { return !(packet << count << nextTime).IsError(); }

        uint8_t count = 0;  // how many have applied so far
        // Zero means that no wait has begun yet. Apply then starts one instead of sending somebody
        // at once.
        uint32_t nextTime = 0;
    };

    bool Start() override {
        Daily(CROSS_DAY_HOUR, &FamilyStandIns::BeginDay);
        return true;
    }

    Families& All() const { return GetRealm().features.Get<Families>(); }

    void OnEnter(Player& player) override {
        // The mark is set in the same step that reads it, so a later player who enters finds 1 and
        // no second set is founded. It is kept under listedAs, which makes areas listed together
        // share one set.
        if (std::exchange(m_founded[player.area.listedAs], uint8_t{1}) != 0) return;
        for (const MadeUpFamily& plan : kFamilies) Found(player.area, plan);
    }

    // The copied user lives only as long as this call, so what is needed of it is returned by
    // value.
    static SFamilyPerson PersonOf(std::string_view name) {
        const UserCopy user = StandIns::Copy(StandIns::FindId(name), 0);
        return SFamilyPerson::Of(*user);
    }

    // The settings come first, then the members, then their garrisons, because the loop for the
    // heroes runs over the members just added.
    void Found(const Area& area, const MadeUpFamily& plan) const {
        FamilyInfo& family = All().Found(area, plan.name, plan.emblem);
        family.introduction = plan.introduction;
        family.joinType = plan.joinType;
        family.level = plan.level;
        family.GetFamilyInfo();
        for (const std::string_view name : plan.members) All().Add(family, PersonOf(name));

        constexpr size_t kWithAGarrison = 4;
        constexpr uint32_t kLongAgo = 30 * 24 * kHour;
        // The smaller number counts: a family of two leaves two heroes, one of twelve leaves four.
        for (size_t i = 0; i < std::min(family.members.size(), kWithAGarrison); ++i) LeaveHero(*family.members[i]);
        if (plan.members.front() == kNeverComes) family.members.front()->lastActiveTime -= kLongAgo;
        // Called after the last change to the members, here as in the hourly and daily work, so
        // that one reload covers them all.
        family.ReloadMemberPak();
    }

    // The garrison gets an NPC of its own, made from the first hero of a temporary copy of the
    // user. SetData has to follow the change of the hero, as it does wherever a place is filled or
    // emptied.
    static void LeaveHero(FamilyMemberInfo& member) {
        const UserCopy user = StandIns::Copy(member.id, 1);
        member.garrison.front().hero.Reset(HeroSystem_Shared()->CreateNpcFromExist(user->GetHeroes().GetHero(0)));
        member.garrison.front().SetData();
    }

    void Tick(uint32_t) override {
        const uint32_t now = GetServerTime();
        // Ticks within the same second end here, so the work below runs at most once for each
        // value of the server time.
        if (std::exchange(m_lastSecond, now) == now) return;
        uint32_t& lastHour = m_lastHour[0];
        // Counts the hour boundaries passed since the last run, not full hours: from 10:59 to
        // 11:00 is one. The very first run has nothing to compare with and gives 0. If the clock
        // was set back, the minimum makes the difference 0, where the unsigned subtraction would
        // otherwise wrap to a huge number.
        const uint32_t hours = lastHour == 0 ? 0 : now / kHour - std::min(lastHour, now / kHour);
        lastHour = now / kHour;
        for (const Area& area : kAreas) {
            if (area.listedAs != area.serverId) continue;  // its players belong to another one
            for (FamilyInfo* family : All().All(area)) {
                if (StandIns::HasId(family->GetLeader()->id)) {
                    DealApplications(*family);
                } else {
                    Apply(area, *family);
                }
                if (hours > 0) HireHeroes(*family, hours);
            }
        }
    }

    void DealApplications(FamilyInfo& family) const {
        family.AutoRemoveApply();
        // An application expires kApplicationSeconds after it was made, so this compares its age
        // without storing when it was made. One made at 1000 is not ripe at 1009, but is at 1010.
        const uint32_t ripe = GetServerTime() + kApplicationSeconds - kThinksOverAnApplication;
        // A copy, so that the loop stays valid if Add changes the family's own list.
        const std::vector<FamilyApplyInfo> applications = family.applications;
        for (const FamilyApplyInfo& application : applications) {
            // CheckCanJoin is asked again for each application, since the one admitted before may
            // have taken the last place.
            if (application.expiryTime <= ripe && family.CheckCanJoin()) All().Add(family, application);
        }
    }

    void Apply(const Area& area, FamilyInfo& family) {
        Applicants& applicants = m_applicants[family.id];
        const uint32_t now = GetServerTime();
        EndFalseFuture(applicants.nextTime, kUntilTheNextApplies);
        // A family seen for the first time at 1000 gets its first applicant at 1030, the next at
        // 1060 and the eighth and last at 1240, if it has room all along.
        if (applicants.nextTime == 0) applicants.nextTime = now + kUntilTheNextApplies;
        if (applicants.count >= std::size(kApplicants) || now < applicants.nextTime || !family.CheckCanJoin()) return;
        // The count goes up before the check below. An applicant who already has a family in the
        // area, or has already applied here, is passed over for good, and the next one still waits
        // the full time.
        const SFamilyPerson person = PersonOf(kApplicants[applicants.count++]);
        applicants.nextTime = now + kUntilTheNextApplies;
        if (All().FindOf(area, person.id) || family.FindApply(person.id)) return;
        family.applications.push_back({person, false, now + kApplicationSeconds});
    }

    // One hero of each real member in an hour.
    static void HireHeroes(FamilyInfo& family, uint32_t hours) {
        if (std::none_of(family.members.begin(), family.members.end(), IsStandIn)) return;
        for (const FamilyInfo::Member& member : family.members) {
            if (IsStandIn(member)) continue;
            for (FamilyGarrisonInfo& place : member->garrison) {
                if (place.IsEmpty()) continue;
                const uint32_t since = (GetServerTime() - std::min(place.setTime, GetServerTime())) / kHour;
                // A hero can't be hired for hours before it was left here. With ten hours to make
                // up and a hero set two and a half hours ago, since is 2 and three hires are
                // added. The extra one lets a hero set within the last hour count too.
                place.hiredCount += std::min(hours, since + 1);
                // Only the first occupied place of each member earns hires.
                break;
            }
        }
        family.ReloadMemberPak();
    }

    void BeginDay() {
        for (const Area& area : kAreas) {
            if (area.listedAs != area.serverId) continue;
            for (FamilyInfo* family : All().All(area)) {
                for (const FamilyInfo::Member& member : family->members) {
                    if (!IsStandIn(member)) {
                        Worship(*family, *member);
                    } else if (member->name != kNeverComes) {
                        member->lastActiveTime = GetServerTime();
                    }
                }
                family->ReloadMemberPak();
            }
        }
    }

    static void Worship(const FamilyInfo& family, FamilyMemberInfo& member) {
        const auto looksUp = [&member](const FamilyInfo::Member& other) {
            return IsStandIn(other) && other->level + CGsFamilyMgr::GetWorshipLevel() <= member.level;
        };
        const bool isWorshipped = std::any_of(family.members.begin(), family.members.end(), looksUp);
        if (isWorshipped && member.worshipMoney < UINT16_MAX) ++member.worshipMoney;
    }

    Stored<uint8_t> m_founded{*this, "founded"};           // by area
    Stored<Applicants> m_applicants{*this, "applicants"};  // by family
    // Only key 0 is used, as one hour serves all areas.
    Stored<uint32_t> m_lastHour{*this, "last hour"};
    uint32_t m_lastSecond = 0;
};

const FeatureEntry g_familyStandIns("family_stand_ins", Make<FamilyStandIns>);

}  // namespace

void ChallengeLeader(FamilyInfo& family) {
    if (FamilySystem_Shared()->CheckCanKickLeader(family) != kFamilyOk) return;
    const auto found = std::find_if(family.members.begin(), family.members.end(), IsStandIn);
    if (found == family.members.end()) return;
    const uint32_t wait = GetSpecialSetting("family", "kick_leader_wait");
    family.deposition = {(*found)->id, GetServerTime() + wait};
    family.deposerName = (*found)->name;
}

}  // namespace localserver
