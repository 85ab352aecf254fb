// A family on the wire and in storage.

#include <algorithm>

#include "common/data/family_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/record/stored_fields.h"
#include "common/protocol/family.h"
#include "common/systems/family/family.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

using qo_lib::QoPacket;

namespace {

// The places follow each member without a count of their own, so both ends must be built with the
// same kGarrisonSlots. Made has to come before the loop, which already needs a member behind the
// pointer.
void SerializeMemberList(QoPacket& packet, std::vector<FamilyInfo::Member>& members) {
    SerializeList<uint8_t>(packet, members, [&packet](FamilyInfo::Member& member) {
        Made(member).Serialize(packet);
        for (FamilyGarrisonInfo& slot : member->garrison) slot.Serialize(packet);
    });
}

// A version byte, and the list when the version is known: each element by form(block, element, version).
template <class T, class Form>
void StoreList(CStoredFields& fields, const char* key, uint8_t newest, std::vector<T>& list, Form form) {
    // Writing sends the newest version. Reading overwrites it with the stored one, which the form
    // then uses to skip fields that older records lack. A version of 0 or above the newest ends
    // the block early and leaves the list as it was.
    fields.Form(key, [&](QoPacket& block) {
        uint8_t version = newest;
        block << version;
        if (version < 1 || version > newest) return;
        SerializeList<uint16_t>(block, list, [&](T& element) { form(block, element, version); });
    });
}

}  // namespace

// The same chain writes and reads, so its order is the wire format: a field added or moved here
// must change at both ends together.
bool FamilyBase::Serialize(QoPacket& packet) {
    packet << name << emblem << id << applyLevel << joinType << introduction << memberCount;
    packet << handOver.memberId << handOver.time << level << maxMembers << exp << needExp << renames;
    return !(packet << deposition.memberId << deposition.time << deposerName).IsError();
}

// Reading goes into copies, which replace the family's own values only after the error check. Just
// the FamilyBase part is assigned, so applications and removed players stay as they are.
bool FamilyInfo::SerializeMembers(QoPacket& packet) {
    FamilyBase base = *this;
    std::vector<Member> list = members;
    base.Serialize(packet);
    SerializeMemberList(packet, list);
    if (packet.IsError() || packet.IsWritting()) return !packet.IsError();

    static_cast<FamilyBase&>(*this) = std::move(base);
    // After the swap, list holds the former members, from which KeepUntold takes the heroes.
    members.swap(list);
    // The count follows the list that arrived, even if the base part named another number.
    memberCount = static_cast<uint16_t>(members.size());
    // The bonus isn't part of the form, so it comes from the row of the new level; without a row
    // the former value stays.
    if (const SFamilyUpLevelInfo* row = ResFindFamilyUpLevelInfo(level)) worshipBonus = row->worshipCount;
    KeepUntold(list);
    return true;
}

// A list of members leaves out the heroes that the player has looked at or hired, and the gold from salutes.
void FamilyInfo::KeepUntold(const std::vector<Member>& before) {
    // The former members are about to be dropped, so whatever isn't moved out of them here is lost
    // with them.
    for (const Member& old : before) {
        FamilyMemberInfo* member = FindMember(old->id);
        if (member) member->worshipMoney = old->worshipMoney;
        for (FamilyGarrisonInfo& oldSlot : old->garrison) {
            if (!oldSlot.hero.Get()) continue;
            FamilyGarrisonInfo* slot = member ? member->FindGarrisonInfo(oldSlot.heroId) : nullptr;
            if (!oldSlot.hired) {
                // An equal setTime means that the hero is still on the same stay. One that was
                // recalled and placed again has another time, and its old copy is dropped because
                // its values may be outdated.
                if (slot && slot->setTime == oldSlot.setTime) slot->hero = std::move(oldSlot.hero);
                continue;
            }
            (slot ? slot->hero : m_stillFighting.emplace_back()) = std::move(oldSlot.hero);
            // A hired hero goes back to its place whatever the setTime, together with its hire
            // state. If the member or the place is gone, it moves to m_stillFighting instead.
            if (slot) slot->hired = true;
            if (slot) slot->waits = oldSlot.waits;
        }
    }
    // This also looks at heroes kept by earlier calls, so each one goes at the first update after
    // it has left its map.
    const auto isDone = [](const COwnedNpc& hero) { return !hero.Get() || !hero.Get()->GetMap(); };
    m_stillFighting.erase(std::remove_if(m_stillFighting.begin(), m_stillFighting.end(), isDone),
                          m_stillFighting.end());
}

// Save and Load share this list, so a field can't be stored under one key and read under another.
// Values that can be derived, such as memberCount and deposerName, are left out and restored by
// Load.
void FamilyInfo::StoreFields(CStoredFields& fields) {
    fields("m_sFamilyIntroduction", introduction);
    fields("m_wFamilyApplyLevel", applyLevel);
    fields("m_byJoinType", joinType);
    fields("m_dbNewLeaderID", handOver.memberId);
    fields("m_dChangeTime", handOver.time);
    fields("m_byFamilyLevel", level);
    fields("m_dFamilyExp", exp);
    fields("m_dwLastUpdateDay", m_lastUpdateDay);
    fields("m_dbKickLeaderID", deposition.memberId);
    fields("m_dKickTime", deposition.time);

    StoreList(fields, "member", FamilyMemberInfo::kStoredVersion, members,
              [](QoPacket& block, Member& member, uint8_t version) { Made(member).SerializeStored(block, version); });
    StoreList(fields, "apply", FamilyApplyInfo::kStoredVersion, applications,
              [](QoPacket& block, FamilyApplyInfo& entry, uint8_t version) { entry.SerializeStored(block, version); });
    StoreList(fields, "kick", 1, kicked,
              [](QoPacket& block, FamilyKickInfo& entry, uint8_t) { block << entry.id << entry.time; });
}

bool FamilyInfo::Save(qo_lib::QoDict& record) {
    AutoRemoveApply();
    const uint32_t wait = GetSpecialSetting("family", "kick_wait_time");
    // The sum is widened to 64 bits so that a long wait can't wrap around. With a removal at 1000
    // and a wait of 600, the entry still counts at 1600 and goes at 1601.
    const auto forgiven = [wait](const FamilyKickInfo& entry) { return uint64_t{entry.time} + wait < GetServerTime(); };
    kicked.erase(std::remove_if(kicked.begin(), kicked.end(), forgiven), kicked.end());

    record.Clear();
    CStoredFields fields(record, CStoredFields::kSave, "FamilyInfo::Save");
    StoreFields(fields);
    return !fields.HasFailed();
}

bool FamilyInfo::Load(qo_lib::QoDict& record) {
    CStoredFields fields(record, CStoredFields::kLoad, "FamilyInfo::Load");
    StoreFields(fields);
    // GetFamilyInfo looks up the row of this level, so a missing or zero level has to become 1
    // first.
    level = std::max<uint8_t>(level, 1);
    GetFamilyInfo();
    memberCount = static_cast<uint16_t>(members.size());
    // The fields have been taken over by now, so a family for which this returns false may be
    // partly loaded.
    if (fields.HasFailed()) {
        qo_lib::qoLog().Error("CGsFamilyMgrSvr::InitFamily  load npc error where familyname = %s", name.c_str());
        return false;
    }

    if (deposition.memberId == 0) return true;
    // Only the deposer's id is stored. The name comes from the member list, and if that member is
    // no longer in it, the deposition is called off.
    if (const FamilyMemberInfo* deposer = FindMember(deposition.memberId)) {
        deposerName = deposer->name;
    } else {
        CallOff(deposition);
    }
    return true;
}
