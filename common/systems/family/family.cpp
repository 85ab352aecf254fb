/*
 * Keeps a family's members, applications, level and leadership, and tells the rest of the game
 * about changes through broadcasts. A user's family.record leads to the shared family, and the
 * free functions go from there to the member and to the heroes in garrison. AddMember,
 * RemoveMember, ChangeMember and a completed succession call ReloadMemberPak once the members are
 * up to date. Hand-over and deposition are two successions that run through the same Succeed and
 * CallOff. Methods that broadcast may hold a shared pointer to the family, so that it outlives
 * what the listeners do.
 */
#include "common/systems/family/family.h"

#include <algorithm>

#include "common/data/family_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/family/family_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

FamilyMemberInfo* FindOwnFamilyMember(const CGameUser& user) {
    return user.family.record ? user.family.record->FindMember(user.GetDbId()) : nullptr;
}

FamilyGarrisonInfo* FindGarrison(const CGameUser& user, uint64_t memberId, uint32_t heroId) {
    FamilyMemberInfo* member = user.family.record ? user.family.record->FindMember(memberId) : nullptr;
    return member ? member->FindGarrisonInfo(heroId) : nullptr;
}

CGameNpc* FindHiredHero(const CGameUser& user, const SHire& hire) {
    const FamilyGarrisonInfo* place = FindGarrison(user, hire.memberId, hire.heroId);
    return place && place->hired ? place->hero.Get() : nullptr;
}

CGameNpc* TakeHiredHero(const CGameUser& user, const SHire& hire) {
    CGameNpc* hero = FindHiredHero(user, hire);
    // FindGarrison can't return null here, because FindHiredHero has just found the hero through
    // the same place.
    if (hero) FindGarrison(user, hire.memberId, hire.heroId)->waits = false;
    return hero;
}

void MarkGarrison(const CGameUser& user) {
    // All garrison marks go first, so a hero who has left the garrison, or whose owner has left
    // the family, doesn't keep one. The second loop then marks those who are there now.
    for (CGameNpc* hero : user.GetHeroes().Heroes()) {
        if (hero->stayState == kStayGarrison) hero->stayState = kStayFree;
    }
    const FamilyMemberInfo* self = FindOwnFamilyMember(user);
    if (!self) return;
    for (const FamilyGarrisonInfo& place : self->garrison) {
        CGameNpc* hero = place.IsEmpty() ? nullptr : user.GetHeroes().FindHeroByIndex(place.heroId);
        if (hero) hero->stayState = kStayGarrison;
    }
}

// The list owns the member: without a shared pointer of your own, the result is good only until he
// is removed.
FamilyMemberInfo* FamilyInfo::FindMember(uint64_t memberId) const {
    for (const Member& member : members) {
        if (member->id == memberId) return member.get();
    }
    return nullptr;
}

// More than a lookup: when nobody leads, the first member is appointed. The result is null only
// for a family without members.
FamilyMemberInfo* FamilyInfo::GetLeader() {
    for (const Member& member : members) {
        if (member->job == kFamilyLeader) return member.get();
    }
    if (members.empty()) return nullptr;
    members.front()->job = kFamilyLeader;
    return members.front().get();
}

int FamilyInfo::GetEldersNum() const {
    const auto isElder = [](const Member& member) { return member->job == kFamilyElder; };
    return static_cast<int>(std::count_if(members.begin(), members.end(), isElder));
}

// The first member becomes the leader. A person who is already in the list isn't added twice and
// keeps the old data, but the broadcast still goes out.
void FamilyInfo::AddMember(const SFamilyPerson& person) {
    if (!FindMember(person.id)) {
        const Member member = std::make_shared<FamilyMemberInfo>();
        static_cast<SFamilyPerson&>(*member) = person;
        member->job = members.empty() ? kFamilyLeader : kFamilyMember;
        members.push_back(member);
        memberCount = static_cast<uint16_t>(members.size());
    }
    ReloadMemberPak();
    Broadcast(EV_FamilyAddMember, this, FindMember(person.id));
}

// The user is linked to the family before the broadcast, so its listeners already find the record.
// MarkGarrison comes last because it looks up the member that was just added.
void FamilyInfo::AddMember(CGameUser& user) {
    user.family.id = id;
    user.family.name = name;
    user.family.record = weak_from_this().lock();
    AddMember(SFamilyPerson::Of(user));
    MarkGarrison(user);
}

void FamilyInfo::RemoveMember(uint64_t memberId, bool left) {
    const auto isHim = [memberId](const Member& member) { return member->id == memberId; };
    const auto found = std::find_if(members.begin(), members.end(), isHim);
    if (found == members.end()) return;
    // This copy keeps the member alive for the broadcast and until the end of the method, even
    // after the list has let go of him.
    const Member member = *found;
    const auto self = weak_from_this().lock();  // the member's user may be the last one that holds this family

    CGameUser* user = World() ? World()->FindUserByDbId(memberId) : nullptr;
    // A user whose record is already another family keeps that link.
    if (user && user->family.record.get() == this) {
        user->family.id = 0;
        user->family.name.clear();
        user->family.record = nullptr;
    }
    if (handOver.memberId == memberId) CallOff(handOver);
    if (deposition.memberId == memberId) CallOff(deposition);
    if (!left) kicked.push_back({memberId, GetServerTime()});

    Broadcast(EV_FamilyBeforeRemoveMember, this, member.get(), left);
    // Searched anew by id, since the iterator from above would be invalid if a listener of the
    // broadcast had changed the list.
    members.erase(std::remove_if(members.begin(), members.end(), isHim), members.end());
    memberCount = static_cast<uint16_t>(members.size());
    GetLeader();  // before the others hear about it
    ReloadMemberPak();
    Broadcast(EV_FamilyRemoveMember, this);
}

void FamilyInfo::Clear() {
    // The old members are moved out first, so that KeepUntold can still receive them after
    // everything else has been reset.
    const std::vector<Member> before = std::exchange(members, {});
    static_cast<FamilyBase&>(*this) = {};
    applications.clear();
    KeepUntold(before);
}

// Takes a fresh picture of the user and lets the change copy what it needs from it. Each such
// change also counts as activity, which puts off the moment when CanKickLeader turns true. Someone
// who isn't a member is ignored.
template <class Change>
void FamilyInfo::ChangeMember(const CGameUser& user, Change change) {
    FamilyMemberInfo* member = FindMember(user.GetDbId());
    if (!member) return;
    change(*member, SFamilyPerson::Of(user));
    member->lastActiveTime = GetServerTime();
    if (deposition.memberId == member->id) deposerName = member->name;
    ReloadMemberPak();
}

void FamilyInfo::MemberChangeName(const CGameUser& user) {
    ChangeMember(user, [](SFamilyPerson& member, const SFamilyPerson& now) { member.name = now.name; });
}

void FamilyInfo::MemberChangeHead(const CGameUser& user) {
    ChangeMember(user, [](SFamilyPerson& member, const SFamilyPerson& now) { member.head = now.head; });
}

void FamilyInfo::MemberChangeLevel(const CGameUser& user) {
    ChangeMember(user, [](SFamilyPerson& member, const SFamilyPerson& now) { member.level = now.level; });
}

void FamilyInfo::MemberChangeVipLevel(const CGameUser& user) {
    const FamilyMemberInfo* known = FindMember(user.GetDbId());
    // An unchanged level stops here and so doesn't count as activity.
    if (known && known->vipLevel == user.GetVipLevel()) return;
    ChangeMember(user, [](SFamilyPerson& member, const SFamilyPerson& now) { member.vipLevel = now.vipLevel; });
}

void FamilyInfo::ReloadMemberData(const CGameUser& user) {
    // The assignment goes through SFamilyPerson, so fields that FamilyMemberInfo adds to it are
    // kept.
    ChangeMember(user, [](SFamilyPerson& member, const SFamilyPerson& now) { member = now; });
}

// Earlier applications of the same user aren't looked for here. The reference may become invalid
// as soon as another application is added or removed.
FamilyApplyInfo& FamilyInfo::AddApply(const CGameUser& user) {
    return applications.emplace_back(FamilyApplyInfo{SFamilyPerson::Of(user)});
}

FamilyApplyInfo* FamilyInfo::FindApply(uint64_t userId) {
    for (FamilyApplyInfo& application : applications) {
        if (application.id == userId) return &application;
    }
    return nullptr;
}

void FamilyInfo::RemoveApply(uint64_t userId) {
    if (const FamilyApplyInfo* found = FindApply(userId))
        applications.erase(applications.begin() + (found - applications.data()));
}

void FamilyInfo::AutoRemoveApply() {
    // An application is still valid in the second in which it expires.
    const auto expired = [](const FamilyApplyInfo& application) { return application.expiryTime < GetServerTime(); };
    applications.erase(std::remove_if(applications.begin(), applications.end(), expired), applications.end());
}

int FamilyInfo::GetApplySize() const {
    const auto pending = [](const FamilyApplyInfo& application) { return !application.handled; };
    return static_cast<int>(std::count_if(applications.begin(), applications.end(), pending));
}

// With 900 of 1000 points, 250 more give level + 1 and 150 points. One call raises the level at
// most once, and a larger surplus stays in exp. A needExp of 0 means that the family gains no
// more.
void FamilyInfo::AddExp(int amount) {
    if (amount <= 0 || needExp == 0) return;
    const auto self = weak_from_this().lock();
    // The sum stops at the largest value and doesn't wrap around to a small one.
    exp += std::min<uint32_t>(amount, UINT32_MAX - exp);
    if (exp >= needExp) {
        exp -= needExp;
        ++level;
        // Has to follow the new level and precede the broadcast, so that listeners see the limits
        // of the new level.
        GetFamilyInfo();
        Broadcast(EV_FamilyLevelUp, this);
    }
    ReloadMemberPak();
}

void FamilyInfo::GetFamilyInfo() {
    constexpr SFamilyUpLevelInfo kBeyondTheTable = {0, 0, 15, 1000, 0};
    // A level without a row gets the fallback values, so nothing of the previous level's row
    // remains.
    const SFamilyUpLevelInfo* found = ResFindFamilyUpLevelInfo(level);
    const SFamilyUpLevelInfo& row = found ? *found : kBeyondTheTable;
    needExp = row.needExp;
    maxMembers = row.maxMembers;
    perExp = row.perExp;
    worshipBonus = row.worshipCount;
}

bool FamilyInfo::CanKickLeader() {
    const uint32_t absence = GetSpecialSetting("family", "kick_leader_need");
    const FamilyMemberInfo* leader = GetLeader();
    // The 64-bit sum can't wrap around. A leader last active at 1000, with an allowed absence of
    // 500, can be deposed from 1501 on.
    return leader && uint64_t{leader->lastActiveTime} + absence < GetServerTime();
}

void FamilyInfo::CheckChangeLeader() {
    Succeed(handOver);
}

bool FamilyInfo::CheckKickLeader() {
    return Succeed(deposition);
}

// True only when the leadership has passed on. A successor who is no longer a member ends the
// succession, and one whose time hasn't come leaves it pending; both give false.
bool FamilyInfo::Succeed(Succession& succession) {
    if (succession.memberId == 0) return false;
    FamilyMemberInfo* successor = FindMember(succession.memberId);
    if (!successor) {
        CallOff(succession);
    } else if (GetServerTime() < succession.time) {
        return false;
    } else {
        // The old leader steps down before the successor is appointed: if they are the same
        // person, he ends up as leader and not as a plain member.
        GetLeader()->job = kFamilyMember;  // with a member there is always a leader
        successor->job = kFamilyLeader;
        succession.memberId = 0;
    }
    if (deposition.memberId == 0) deposerName.clear();
    ReloadMemberPak();
    return successor != nullptr;
}

void FamilyInfo::CallOff(Succession& succession) {
    // An id of 0 means that nothing is pending; the time becomes that of the cancellation.
    succession = {0, GetServerTime()};
    // The name belongs to the deposition, so calling off a hand-over must not erase it while a
    // deposition is pending.
    if (deposition.memberId == 0) deposerName.clear();
}

void FamilyInfo::Tick() {
    const auto self = weak_from_this().lock();
    if (GetServerTime() > m_nextSaveTime) {
        m_nextSaveTime = GetServerTime() + 300 + RandomNumber(0, 99);  // so that not all families save at once
        Broadcast(EV_FamilySave, this);
    }
    // Past this line the code runs once for each game day, which makes contribution a daily
    // figure.
    if (!HasDayChanged(m_lastUpdateDay, CROSS_DAY_HOUR)) return;
    m_lastUpdateDay = GetNowDay(CROSS_DAY_HOUR);
    for (const Member& member : members) member->contribution = 0;
    ReloadMemberPak();
}
