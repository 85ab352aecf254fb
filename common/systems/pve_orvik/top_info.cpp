/*
 * Takes a snapshot of a player and their defence, and turns it back into heroes that can fight
 * without the player. SetUser fills the snapshot, the serializing parts carry it, and
 * MakeDefenders and GetFightGroups build the fighters and their groups from it. The defence is
 * kept twice, as full forms in heroes and in short in team; the second serves when the first is
 * empty. A packet's << reads as well as writes, so the order of the fields is the format.
 */
#include "common/systems/pve_orvik/top_info.h"

#include <algorithm>

#include "common/battle/fighters.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/group_table.h"
#include "common/data/head_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mark/mark_bonus.h"
#include "common/systems/mark/mark_system.h"

using qo_lib::QoPacket;

void PveOrvikHeroInfo::SetDate(const CGameNpc& hero) {
    // A hero without a table row gets an empty head and camp 0; level, stars and color still come
    // from the hero itself.
    const SNpc* row = hero.GetNpcInfo();
    head = row ? row->head : "";
    camp = row ? static_cast<uint8_t>(row->campType) : uint8_t{0};
    level = static_cast<int16_t>(hero.GetLevel());
    stars = static_cast<int8_t>(hero.data.starLevel);
    color = static_cast<int8_t>(hero.data.colorLevel);
}

bool PveOrvikFightInfo::Serialize(QoPacket& packet) {
    packet << opponent << head << level << opponentRank << time << side << isWon << rankChange << ownRank;
    SerializeList<uint8_t>(packet, ownHeroes);
    SerializeList<uint8_t>(packet, opponentHeroes);
    return !packet.IsError();
}

void PveOrvikTopInfo::SetUser(CGameUser& user, const LineUp& defence) {
    id = user.GetDbId();
    name = user.name;
    head = HeadFrame(user.profile.headId);
    level = static_cast<int16_t>(user.GetLevel());
    vipLevel = user.GetVipLevel();
    power = GetLineUpCombat(user, defence);
    fightPower = static_cast<float>(power);
    powerText = std::to_string(power);
    team = DescribeTeam(user, defence);
    marks = user.GetMarks();

    std::vector<CGameNpc*> defenders;
    QoPacket forms(QoPacket::kMaxCapacity);
    forms.BeginWrite();
    for (const int32_t slot : defence) {
        CGameNpc* hero = slot == kNoHero ? nullptr : user.GetHeroes().GetHero(slot);
        if (hero) defenders.push_back(hero);
        // Empty slots are written too. MakeDefenders reads one form for each place, so a slot left
        // out would shift the heroes after it.
        WriteOptionalNpc(hero, forms);
    }
    heroes.clear();
    // Forms with an error are dropped whole: heroes stays empty, and MakeDefenders then rebuilds
    // the defence from team.
    if (!forms.IsError()) heroes.assign(forms.GetData(), forms.GetData() + forms.GetDataSize());
    groups = CGsGroupMgr::GetSaveTemp(user.GetGroups(), defenders);
}

PveOrvikTopInfo::Defenders PveOrvikTopInfo::MakeDefenders() const {
    Defenders defenders;
    if (!heroes.empty()) {
        QoPacket forms(QoPacket::kMaxCapacity);
        forms.BeginWrite();
        forms.WriteData(heroes.data(), static_cast<int>(heroes.size()));
        forms.BeginRead();
        for (COwnedNpc& defender : defenders) defender.SerializeOptional(forms);
    } else {
        for (int place = 0; place < kLineUpSize; ++place) {
            const SShownHero& hero = team[place];
            if (hero.npcId <= 0) continue;
            const auto npcId = static_cast<uint16_t>(hero.npcId);
            // The level must fit into a byte and be at least 1. Level 300 becomes 255, where a
            // bare cast would make it 44.
            const auto heroLevel = static_cast<uint8_t>(std::clamp<int>(hero.level, 1, UINT8_MAX));
            CGameNpc* npc = CreateEnemy({npcId, heroLevel, hero.stars, hero.color});
            // Only rebuilt heroes get this; those read from the forms keep the skills they come
            // with.
            if (npc) npc->Skills().addAllSkillMaxLevel();
            defenders[place].Reset(npc);
        }
    }
    // Both ways meet here, so stored and rebuilt heroes get the same bonus. The attributes are
    // worked out in a copy, as this method is const and marks has to stay as it was saved.
    std::array<MarkUserInfo, 2> grown = marks;
    for (MarkUserInfo& mark : grown) {
        if (mark.IsOpen()) CGsMarkMgr::GetMarkAttrAttr(mark);
    }
    for (const COwnedNpc& defender : defenders) {
        if (defender.Get()) defender.Get()->Bonuses().Set(kMarkBonusName, MarkBonus(grown));
    }
    return defenders;
}

std::vector<GroupUserInfo> PveOrvikTopInfo::GetFightGroups() const {
    std::vector<GroupUserInfo> known;
    // Works on a copy of each group, so the saved ones don't change. A group that the table
    // doesn't know is left out: with the saved ids 3 and 9 and a table without 9, only 3 is
    // returned. What a group gives is worked out anew from its id and level.
    for (GroupUserInfo group : groups) {
        const auto& rows = ResGetAllGroup();
        const auto row = std::find_if(rows.begin(), rows.end(), [&](const auto* info) { return info->id == group.id; });
        if (row == rows.end()) continue;
        group.row = *row;
        group.attributeCode = static_cast<uint8_t>(CGsGroupMgr::GetGroupAttrType(group.id));
        group.attributeValue = CGsGroupMgr::GetGroupAttrAttr(group.id, group.level);
        known.push_back(group);
    }
    return known;
}

bool PveOrvikTopInfo::_SerializeBaseDB(QoPacket& packet) {
    packet << id << name << head << level << fightPower << powerText;
    return _SerializeBase(packet);
}

bool PveOrvikTopInfo::_SerializeHeroInfo(QoPacket& packet) {
    SerializeBytes(packet, heroes);
    return !packet.IsError();
}

bool PveOrvikTopInfo::_SerializeMark(QoPacket& packet) {
    // The second mark is not touched when the first one fails.
    return marks[0].SerializeDB(packet) && marks[1].SerializeDB(packet);
}

bool PveOrvikTopInfo::_SerializeFightInfo(QoPacket& packet) {
    SerializeList<uint8_t>(packet, fights);
    return !packet.IsError();
}

bool PveOrvikTopInfo::_SerializeGroup(QoPacket& packet) {
    SerializeList<uint8_t>(packet, groups);
    return !packet.IsError();
}
