/*
 * Keeps the figures of heroes left for hire, works out their price and earnings, and converts
 * members, places and applicants to and from two forms. Serialize carries only the figures of a
 * place, whereas SerializeStored keeps the hero itself and lets SetData derive most figures again.
 * The terms of a place are in neither form: the member's constructor takes them from the settings.
 * Stored forms depend on a version, and fields that an old record lacks keep their initial values.
 */
#include "common/systems/family/family_member.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/head_table.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

using qo_lib::QoPacket;

namespace {

// The constructor reads an entry for each place, so a short list is filled up with zeros and a
// long one is cut: two values become six, the last four 0.
std::vector<float> SlotSettings(const char* key) {
    std::vector<float> values = SplitList<float>(GetSpecialSetting("family", key).value, "|");
    values.resize(FamilyMemberInfo::kGarrisonSlots);
    return values;
}

}  // namespace

FamilyGarrisonInfo::EPlaceCheck FamilyGarrisonInfo::CheckCanSetHero(const CGameUser& user) const {
    if (!user.family.record || user.family.record->level < needFamilyLevel) return kFamilyTooLow;
    // The comparison is strict: with needVip 3, GetVipLevel() must return at least 4.
    return user.GetVipLevel() > needVip ? kOpen : kVipTooLow;
}

void FamilyGarrisonInfo::SetData() {
    CGameNpc* npc = hero.Get();
    // A heroId of 0 is what marks the place as empty. The other figures then keep their old
    // values, so check IsEmpty before using them.
    heroId = npc ? npc->GetNpcId() : 0;
    if (!npc) return;

    npc->data.Recompute();
    heroObjId = npc->GetObjId();
    level = npc->GetLevel();
    star = npc->data.starLevel;
    color = npc->data.colorLevel;
    combat = npc->GetHeroCombat();
    // A new stay begins here, with no hires and the present time. SerializeStored therefore has to
    // call this before it reads the stored values.
    hiredCount = 0;
    setTime = GetServerTime();
    const float cost = GetSpecialSetting("family", "garrison_cost");
    price = Truncate(static_cast<float>(combat) * cost);
}

int FamilyGarrisonInfo::GetGarrisonMoney() const {
    const uint32_t basePay = GetSpecialSetting("family", "garrison_low");
    // If the server time is behind setTime, the stay counts as zero hours; the unsigned difference
    // would otherwise wrap to a huge number.
    const double hours = static_cast<double>(std::max(GetServerTime(), setTime) - setTime) / 3600.0;
    // For 2 hours, combat 1000, goldRate 0.5 and basePay 50, the stay earns 1100. Three hires at
    // price 100 and divideRate 0.5 add 150, which makes 1250.
    return Truncate(hours * (combat * goldRate + basePay) + hiredCount * divideRate * price);
}

bool FamilyGarrisonInfo::Serialize(QoPacket& packet) {
    return !(packet << star << color << level << heroId << heroObjId << setTime << combat << hiredCount << price)
                .IsError();
}

bool FamilyGarrisonInfo::SerializeStored(QoPacket& packet, bool withHiredCount) {
    if (!hero.SerializeOptional(packet)) return false;
    // SetData resets the time and the hires, and the lines below then read the stored ones over
    // them. An old record without hiredCount keeps the 0.
    if (packet.IsReading()) SetData();
    if (!hero.Get()) return true;
    packet << setTime;
    if (withHiredCount) packet << hiredCount;
    return !packet.IsError();
}

SFamilyPerson SFamilyPerson::Of(const CGameUser& user) {
    return {user.GetDbId(), user.name, HeadFrame(user.profile.headId), user.GetLevel(), user.GetVipLevel()};
}

FamilyMemberInfo::FamilyMemberInfo() : lastActiveTime(GetServerTime()) {
    const std::vector<float> levels = SlotSettings("garrison_level");
    const std::vector<float> vipLevels = SlotSettings("garrison_vip");
    const std::vector<float> goldRates = SlotSettings("garrison_gold");
    const std::vector<float> divideRates = SlotSettings("garrison_divide");
    for (int slot = 0; slot < kGarrisonSlots; ++slot) {
        garrison[slot].needFamilyLevel = static_cast<uint8_t>(Truncate(levels[slot]));
        garrison[slot].needVip = static_cast<uint8_t>(Truncate(vipLevels[slot]));
        garrison[slot].goldRate = goldRates[slot];
        garrison[slot].divideRate = divideRates[slot];
    }
}

FamilyGarrisonInfo* FamilyMemberInfo::FindGarrisonInfo(uint32_t heroId) {
    for (FamilyGarrisonInfo& slot : garrison) {
        // Without the IsEmpty test, a search for hero 0 would return an empty place.
        if (!slot.IsEmpty() && slot.heroId == heroId) return &slot;
    }
    return nullptr;
}

bool FamilyMemberInfo::Serialize(QoPacket& packet) {
    return !(packet << id << name << head << level << job << contribution << vipLevel << lastActiveTime).IsError();
}

bool FamilyMemberInfo::SerializeStored(QoPacket& packet, uint8_t version) {
    packet << id << name << head << level << worshipMoney << contribution << job;
    if (version >= 2) packet << vipLevel;
    // A member from an older record keeps the time from the constructor, and so counts as active
    // at the moment of loading.
    if (version >= 3) packet << lastActiveTime;

    const size_t slots = SerializeCount<uint8_t>(packet, kGarrisonSlots);
    // Places beyond kGarrisonSlots are still read, into this spare one, so that the packet stands
    // at the right position for the next member.
    FamilyGarrisonInfo surplus;
    for (size_t slot = 0; slot < slots; ++slot) {
        (slot < garrison.size() ? garrison[slot] : surplus).SerializeStored(packet, version >= 4);
    }
    return !packet.IsError();
}

bool FamilyApplyInfo::Serialize(QoPacket& packet) {
    return !(packet << id << head << name << level << handled << vipLevel).IsError();
}

bool FamilyApplyInfo::SerializeStored(QoPacket& packet, uint8_t version) {
    packet << id << head << name << level << handled;
    if (version >= 2) packet << vipLevel;
    // The expiry time comes last in both versions; the wire form leaves it out.
    return !(packet << expiryTime).IsError();
}
