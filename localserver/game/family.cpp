/*
 * Keeps the families of all areas in one map by id, and sends players the state of their own. A
 * player who enters gets a shared pointer to the family in the user's record, and later events
 * such as a new name, level or spent stamina reach the family through it. Changes to a family
 * aren't sent at once to each member: Tick compares what a client was last shown with the present
 * state and sends the members again if they differ. Lookups by area treat families of other areas
 * as absent.
 */
#include "localserver/game/family.h"

#include <algorithm>
#include <utility>

#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/game_host.h"
#include "localserver/game/hires.h"
#include "localserver/game/mail.h"
#include "localserver/realm/false_future.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

constexpr uint64_t kFirstId = 1001;

// Which state of which family a client has.
struct Shown {
    uint64_t familyId = 0;
    uint32_t version = 0;
    size_t paidHeroes = 0;
};

uint32_t SettingOf(const char* key) {
    return GetSpecialSetting("family", key);
}

// Families that accept members come first, and among these the most experienced.
bool IsOfferedBefore(const FamilyInfo* a, const FamilyInfo* b) {
    const auto rank = [](const FamilyInfo& family) {
        // Tuples compare from left to right with the smaller first, hence the negations: of two
        // open families of level 5, the one with 100 experience gives -100 and precedes the one
        // with 40. Experience is widened before the minus so that it becomes truly negative. The
        // id settles ties.
        return std::tuple(!family.CheckCanJoin(), -family.level, -int64_t{family.exp}, family.id);
    };
    return rank(*a) < rank(*b);
}

}  // namespace

Reply FamilyRefusal(EFamilyError code) {
    return Reply(s2c_family::kFound, code);
}

FamilyMemberInfo* FindMemberWithJob(const Player& player, EFamilyJob job) {
    FamilyMemberInfo* self = FindOwnFamilyMember(*player.user);
    // Jobs are compared by rank, so a higher one than asked for will do. The result is null for a
    // player without a family as well as for one whose job is too low.
    return self && self->job >= job ? self : nullptr;
}

// The family's own form lacks what every family has.
bool Families::StoredFamily::Serialize(QoPacket& packet) {
    qo_lib::QoDict record;
    packet << area << family->id << family->name << family->emblem << family->renames;
    // The family goes through a dictionary: it is saved into it before the packet writes it, and
    // loaded from it after the packet has read it. A failure of either is turned into an error of
    // the packet, since that is all the caller gets to see.
    if (packet.IsWritting() && !family->Save(record)) packet.SetError();
    packet << record;
    if (packet.IsReading() && !packet.IsError() && !family->Load(record)) packet.SetError();
    return !packet.IsError();
}

bool Families::Start() {
    m_bannedWords.AddBannedByCsv("banned_name.csv", "Banned");
    Relay(EV_UserChangeName, &Families::ChangeName);
    Relay(EV_UserChangeHead, &Families::ChangeHead);
    Relay(EV_CreLevelUp, &Families::ChangeLevel);
    Relay(EV_UserUseBp, &Families::SpendStamina);
    return true;
}

void Families::Keep(CGameUser& user, CStoredFields& fields) {
    // These times are stored with the player and not with a family, so they last when the
    // membership or the family ends.
    fields.Form("rejoinTimes", [&user](QoPacket& block) { SerializeMap<uint16_t>(block, user.family.rejoinTimes); });
}

std::vector<FamilyInfo*> Families::All(const Area& area) const {
    std::vector<FamilyInfo*> all;
    for (const auto& [id, stored] : m_families) {
        if (stored.area == area.listedAs) all.push_back(stored.family.get());
    }
    return all;
}

FamilyInfo* Families::Find(const Area& area, uint64_t familyId) const {
    const auto found = m_families.find(familyId);
    return found != m_families.end() && found->second.area == area.listedAs ? found->second.family.get() : nullptr;
}

FamilyInfo* Families::FindOf(const Area& area, uint64_t roleId) const {
    for (FamilyInfo* family : All(area)) {
        if (family->FindMember(roleId)) return family;
    }
    return nullptr;
}

EFamilyError Families::CheckNewName(const Area& area, const std::string& name, const FamilyInfo* renamed) const {
    const std::string visible = VisiblePart(name);
    for (const FamilyInfo* family : All(area)) {
        const bool isAlike = family != renamed && VisiblePart(family->name) == visible;
        // The renamed family may take a name that looks like its present one, but not exactly the
        // same. With null for renamed, as for a family yet to be founded, no family is excepted.
        if (isAlike || family->name == name) return kFamilyNameTaken;
    }
    return CheckNameForm(name) == kNameAllowed && IsDecent(name) ? kFamilyOk : kFamilyNameBanned;
}

bool Families::IsDecent(const std::string& text) const {
    // The byte is taken as unsigned because the bytes of letters beyond ASCII could otherwise be
    // negative and count as control characters.
    const auto isControl = [](unsigned char byte) { return byte < ' '; };
    return std::none_of(text.begin(), text.end(), isControl) && m_bannedWords.CheckName(text);
}

FamilyInfo& Families::Found(const Area& area, const std::string& name, const std::string& emblem) {
    uint64_t& id = m_lastId[0];
    // The first family gets 1001, as max(0 + 1, 1001), and the next one 1002. The counter only
    // rises, so the id of a family that has ended isn't given out again.
    id = std::max(id + 1, kFirstId);
    StoredFamily& stored = m_families[id];
    stored.area = area.listedAs;
    stored.family->id = id;
    stored.family->name = name;
    stored.family->emblem = emblem;
    stored.family->GetFamilyInfo();
    return *stored.family;
}

void Families::Add(FamilyInfo& family, const SFamilyPerson& person) {
    const int16_t area = m_families.at(family.id).area;
    // Whoever joins one family withdraws the applications to all families of the area, this one
    // included.
    for (const auto& [id, other] : m_families) {
        if (other.area == area) other.family->RemoveApply(person.id);
    }
    Player* player = GetRealm().players.FindByRole(person.id);
    // Somebody who isn't here is added from the summary alone. For a player who is, the user
    // itself is handed over and the new state is shown at once.
    if (!player) return family.AddMember(person);
    family.AddMember(*player->user);
    Show(*player);
}

void Families::Remove(FamilyInfo& family, uint64_t memberId, bool left) {
    const FamilyMemberInfo* member = family.FindMember(memberId);
    if (!member) return;
    // Has to come before the removal, as it reads the earnings from the member's entry.
    PayOut(*member);
    // Erasing the map's entry below may drop the last other owner of the family. This one keeps it
    // alive until the end of the method, so that the caller's reference and held->id stay valid
    // here.
    const std::shared_ptr<FamilyInfo> held = family.shared_from_this();
    family.RemoveMember(memberId, left);
    if (held->members.empty()) m_families.erase(held->id);
    if (const Player* player = GetRealm().players.FindByRole(memberId)) MarkGarrison(*player->user);
}

// What the player's heroes and salutes have earned stays after the membership has ended.
void Families::PayOut(const FamilyMemberInfo& member) {
    if (StandIns::HasId(member.id)) return;  // who read no mail
    // Summed in 64 bits, because many salutes and several garrisons could exceed the 32 bits of a
    // reward. The sum is cut to the largest such amount only when the mail is made, and without
    // earnings no mail is sent.
    int64_t gold = int64_t{member.worshipMoney} * kGoldForAWorship;
    for (const FamilyGarrisonInfo& place : member.garrison) {
        if (!place.IsEmpty()) gold += place.GetGarrisonMoney();
    }
    if (gold <= 0) return;
    const auto amount = static_cast<int32_t>(std::min<int64_t>(gold, INT32_MAX));
    GetRealm().features.Get<Mail>().Post(member.id,
                                         {"TOLD_MAIL_FAMILY", "TOLD_MAIL_FAMILY_TEXT", {{kRewardGold, amount}}});
}

void Families::Tick(uint32_t) {
    // The exchange returns the second of the previous call, so this block runs once a second
    // however often Tick is called. The part for the players below runs each time.
    if (const uint32_t now = GetServerTime(); std::exchange(m_lastSecond, now) != now) {
        for (const auto& [id, stored] : m_families) {
            for (FamilyBase::Succession* succession : {&stored.family->handOver, &stored.family->deposition}) {
                EndFalseFuture(succession->time, SettingOf("kick_leader_wait"));
            }
            // These run while the map is being walked through, so none of them may erase a family
            // from it.
            stored.family->CheckChangeLeader();
            stored.family->CheckKickLeader();
            stored.family->Tick();
        }
    }
    for (Player& player : GetRealm().players.All()) {
        FamilyInfo* family = player.phase == Player::kPlaying ? player.user->family.record.get() : nullptr;
        if (!family || !player.IsConnected()) continue;
        // Comes before the comparison, so that a version raised by it is noticed in the same pass.
        family->MemberChangeVipLevel(*player.user);
        const Shown& shown = player.State<Shown>();
        // A client that has been shown nothing yet has family 0 here and so gets the members. The
        // number of waiting hires counts too, because it changes the prices that this one player
        // sees without changing the family.
        const bool isUpToDate = shown.familyId == family->id && shown.version == family->GetMemberPakVersion() &&
                                shown.paidHeroes == GetRealm().features.Get<Hires>().CountWaiting(player.roleId);
        if (!isUpToDate) ShowMembers(player);
    }
}

void Families::OnEnter(Player& player) {
    CGameUser& user = *player.user;
    FamilyInfo* family = FindOf(player.area, player.roleId);
    // The user's values are set anew from the families' lists of members, which decide. Somebody
    // who was removed while away thus enters without a family.
    user.family.id = family ? family->id : 0;
    user.family.name = family ? family->name : "";
    user.family.record = family ? family->shared_from_this() : nullptr;
    for (auto& [familyId, time] : user.family.rejoinTimes) EndFalseFuture(time, SettingOf("nextjointime"));
    if (FamilyMemberInfo* self = FindOwnFamilyMember(user)) {
        for (FamilyGarrisonInfo& place : self->garrison) EndFalseFuture(place.setTime, 0);
    }
    if (family && family->GetLeader()->id == player.roleId) ChallengeLeader(*family);
    if (family) family->ReloadMemberData(user);
    MarkGarrison(user);
}

void Families::OnWholeUser(Player& player) {
    ShowOwn(player);
    if (player.user->family.record) ShowMembers(player);
}

void Families::OnNewDay(Player& player) {
    if (FamilyInfo* family = player.user->family.record.get()) family->ReloadMemberData(*player.user);
}

void Families::ChangeName(Player&, CGameUser& user) {
    if (FamilyInfo* family = user.family.record.get()) family->MemberChangeName(user);
}

void Families::ChangeHead(Player&, CGameUser& user) {
    if (FamilyInfo* family = user.family.record.get()) family->MemberChangeHead(user);
}

void Families::ChangeLevel(Player&, CGameCreature& creature, bool) {
    // The event can come from any creature; the cast gives null for those that aren't users.
    const CGameUser* user = ObjectCast<CGameUser>(&creature);
    if (user && user->family.record) user->family.record->MemberChangeLevel(*user);
}

// Spent stamina is experience for the player's family, up to a daily limit, even if the player changes families.
void Families::SpendStamina(Player&, CGameUser& user, int32_t amount) {
    FamilyInfo* family = user.family.record.get();
    FamilyMemberInfo* self = FindOwnFamilyMember(user);
    if (!self) return;
    // With a limit of 100 and 90 already counted, 30 stamina bring 10, and after that nothing
    // more. The difference can even be negative if the player has moved to a family with a lower
    // limit, hence the test for less than 1.
    const int counted = std::min<int>(amount, family->perExp - user.family.staminaSpent);
    if (counted <= 0) return;
    user.family.staminaSpent = static_cast<uint16_t>(user.family.staminaSpent + counted);
    // Stops at 65535 instead of starting again from 0.
    self->contribution = static_cast<uint16_t>(std::min(self->contribution + counted, UINT16_MAX));
    family->AddExp(counted);
    family->ReloadMemberPak();
}

void Families::ShowOwn(Player& player) {
    const SUserValues::Family& own = player.user->family;
    player.Send(s2c_family::kOwn, SOwnFamily{own.id, own.name, own.worships});
}

// A hero that the player has paid for and not used in a fight yet costs nothing. No client can know that after a lost
// connection: the answer to a hire or to the start of a fight may have been lost with it.
void Families::ShowMembers(Player& player) {
    // Callers must have made sure that there is a family.
    FamilyInfo& family = *player.user->family.record;
    const Hires& hires = player.realm.features.Get<Hires>();
    // Noted together with the sending, or Tick would send the same members again and again.
    player.State<Shown>() = {family.id, family.GetMemberPakVersion(), hires.CountWaiting(player.roleId)};
    std::vector<std::pair<FamilyGarrisonInfo*, int32_t>> paid;
    for (const FamilyInfo::Member& member : family.members) {
        for (FamilyGarrisonInfo& place : member->garrison) {
            if (!hires.IsWaiting(player.roleId, member->id, place.heroId)) continue;
            // The price is set to 0 in the family itself, as that is what gets sent, and the old
            // one is kept beside its place. All members share this object, so the prices must be
            // put back right after the message; otherwise the hero would be free for everybody.
            paid.emplace_back(&place, std::exchange(place.price, 0));
        }
    }
    player.Send(s2c_family::kMembers, family);
    for (const auto& [place, price] : paid) place->price = price;
}

void Families::Show(Player& player) {
    ShowOwn(player);
    if (player.user->family.record) {
        ShowMembers(player);
        // Follows the members and closes the answer; a player without a family gets the list of
        // families to join instead.
        return player.Send(s2c_family::kMembersTold);
    }
    std::vector<FamilyInfo*> all = All(player.area);
    std::sort(all.begin(), all.end(), IsOfferedBefore);
    const uint32_t most = SettingOf("join_list_num");
    std::vector<FamilyBase> offered;
    for (const FamilyInfo* family : all) {
        // Copies just the base part of each family, so the list goes out without the members.
        // Sorting has come first, so the limit cuts off the least preferred ones.
        if (offered.size() < most) offered.push_back(*family);
    }
    player.Send(s2c_family::kJoinList, offered);
}

const FeatureEntry g_families("family", Make<Families>);

}  // namespace localserver
