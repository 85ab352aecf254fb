/*
 * Keeps the state of one family mine: who defends it, which families claim it and how far each has
 * got. SendDefense stores a snapshot of a member's team, and ResetHeroAlive gives each claim its
 * own list of all defenders. KillDefense shortens that list, and the first claim whose list is
 * empty becomes the winner through CheckWinner. MakeHeroes turns a snapshot back into heroes for a
 * fight. The counts in uint8_t are kept beside the lists and have to be renewed when these change.
 */
#include "common/systems/mining/family_mine.h"

#include <algorithm>

#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/family/family_member.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/mining/family_mine_kind.h"
#include "common/systems/tower/hero_state.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

using qo_lib::QoPacket;

namespace {

uint8_t CountOf(size_t size) {
    // Caps the count instead of cutting off bits: 300 becomes 255, where a plain cast would give
    // 44.
    return static_cast<uint8_t>(std::min<size_t>(size, UINT8_MAX));
}

}  // namespace

// Starts from an empty record, so nothing of an earlier team remains. A place without a hero keeps
// the defaults, with npcId 0 and maxHp 0.
void CFamilyMiningHeroInfo::SetValue(const CGameUser& user, const LineUp& heroes) {
    const SFamilyPerson person = SFamilyPerson::Of(user);
    *this = {};
    memberId = person.id;
    name = person.name;
    level = static_cast<int16_t>(person.level);
    picture = person.head;
    QoPacket block(QoPacket::kMaxBinaryLength);
    block.BeginWrite();
    for (int place = 0; place < kLineUpSize; ++place) {
        CGameNpc* hero = user.GetHeroes().GetHero(heroes[place]);
        // Called for an empty place too, since MakeHeroes reads one optional hero for each place
        // and would otherwise put the later ones in the wrong places.
        WriteOptionalNpc(hero, block);
        if (!hero) continue;
        // Has to come before the values below are read, so that the maximum HP is up to date.
        hero->data.Recompute();
        slots[place] = heroes[place];
        npcIds[place] = static_cast<int32_t>(hero->GetNpcId());
        levels[place] = static_cast<int16_t>(hero->GetLevel());
        colors[place] = hero->data.colorLevel;
        stars[place] = hero->data.starLevel;
        maxHp[place] = hero->data.Value(kAttrMaxHp);
        combat = WrapAdd(combat, hero->GetHeroCombat());
    }
    heroData.assign(block.GetData(), block.GetData() + block.GetDataSize());
}

int CFamilyMiningHeroInfo::GetDefenseHp() const {
    int hp = 0;
    for (const int32_t most : maxHp) hp = WrapAdd(hp, most);
    return hp;
}

bool CFamilyMiningHeroInfo::Serialize(QoPacket& packet) {
    return !(packet << memberId << name << level << picture << combat).IsError();
}

bool CFamilyMiningHeroInfo::SerializeSlots(QoPacket& packet) {
    return SerializeRosterSlots(packet, slots);
}

bool CFamilyMiningHeroInfo::SerializeFriend(QoPacket& packet) {
    for (int place = 0; place < kLineUpSize; ++place) {
        packet << npcIds[place] << levels[place] << colors[place] << stars[place];
    }
    return !packet.IsError();
}

bool CFamilyMiningHeroInfo::SerializeEnemy(QoPacket& packet) {
    SerializeBytes(packet, heroData);
    return !packet.IsError();
}

bool CFamilyMiningHeroInfo::SerializeStored(QoPacket& packet) {
    // The && fixes the order of the parts and stops at the first failure. Stored records depend on
    // this order.
    return Serialize(packet) && SerializeSlots(packet) && SerializeFriend(packet) && !(packet << maxHp).IsError() &&
           SerializeEnemy(packet);
}

// Uses the snapshot when there is one, and otherwise builds the heroes from their ids, levels,
// stars and colours, as for the mine's own guards.
std::array<COwnedNpc, kLineUpSize> CFamilyMiningHeroInfo::MakeHeroes() const {
    std::array<COwnedNpc, kLineUpSize> heroes;
    if (!heroData.empty()) {
        // BeginRead takes a pointer to writable data, which this const method can't give from its
        // own member, so it reads a copy.
        std::vector<char> data = heroData;
        QoPacket block;
        block.BeginRead(data.data(), static_cast<int>(data.size()));
        for (COwnedNpc& hero : heroes) {
            // After a failed read the position in the block is no longer reliable, so the
            // remaining places are left as they are.
            if (!hero.SerializeOptional(block)) break;
        }
        return heroes;
    }
    for (int place = 0; place < kLineUpSize; ++place) {
        CGameNpc* hero = npcIds[place] > 0 ? HeroSystem_Shared()->CreateNpc(npcIds[place]) : nullptr;
        if (!hero) continue;
        // A level below 1 is raised to 1, which also keeps a negative number from becoming a huge
        // one in uint16_t.
        hero->data.level = static_cast<uint16_t>(std::max<int16_t>(levels[place], 1));
        hero->data.starLevel = stars[place];
        hero->data.colorLevel = colors[place];
        hero->CheckSkills();
        hero->Skills().addAllSkillMaxLevel();
        heroes[place].Reset(hero);
    }
    return heroes;
}

CFamilyMiningApplylive* CFamilyMiningInfo::FindApplication(uint64_t familyId) {
    const auto isHis = [familyId](const CFamilyMiningApplylive& entry) { return entry.familyId == familyId; };
    const auto found = std::find_if(applications.begin(), applications.end(), isHis);
    // Family 0 means no family and is never found. The pointer leads into the vector, so it must
    // not be used after a claim is added or the list is replaced.
    return familyId != 0 && found != applications.end() ? &*found : nullptr;
}

const CFamilyMiningApplylive* CFamilyMiningInfo::FindApplication(uint64_t familyId) const {
    return const_cast<CFamilyMiningInfo*>(this)->FindApplication(familyId);
}

void CFamilyMiningInfo::SendApply(uint64_t familyId) {
    // A second claim by the same family is ignored. A new one has no defenders in its list until
    // ResetHeroAlive or SetAlive fills it.
    if (familyId != 0 && !FindApplication(familyId)) applications.push_back({familyId, {}, 0});
}

bool CFamilyMiningInfo::CheckCanFight(uint64_t familyId, uint64_t defenderId) const {
    const CFamilyMiningApplylive* own = FindApplication(familyId);
    return own && std::count(own->alive.begin(), own->alive.end(), defenderId) > 0;
}

void CFamilyMiningInfo::KillDefense(uint64_t familyId, uint64_t defenderId) {
    CFamilyMiningApplylive* own = FindApplication(familyId);
    // A defender already beaten, or not in the list, changes nothing, so a repeated report does
    // not lower the count twice.
    if (!own || !CheckCanFight(familyId, defenderId)) return;
    own->alive.erase(std::remove(own->alive.begin(), own->alive.end(), defenderId), own->alive.end());
    own->aliveCount = CountOf(own->alive.size());
    CheckWinner(*own);
}

void CFamilyMiningInfo::CheckWinner(const CFamilyMiningApplylive& application) {
    // A winner once set stays, even if another family empties its list later. ResetHeroAlive and
    // ReplaceWinner set winnerId to 0 first to allow a new one.
    if (winnerId == 0 && application.alive.empty()) winnerId = application.familyId;
}

// Works from the counts alone, because the lists of other families may be unknown. With 8
// defenders and 2 left the result is 0.75.
float CFamilyMiningInfo::GetFightJindu(uint64_t familyId) const {
    if (applications.empty()) return 0;
    if (defenderCount == 0) return 1;
    const CFamilyMiningApplylive* own = FindApplication(familyId);
    // For a family without a claim this starts at the highest value, and the loop lowers it to the
    // fewest defenders that any claim has left.
    uint8_t left = own ? own->aliveCount : UINT8_MAX;
    for (const CFamilyMiningApplylive& entry : applications) {
        if (!own) left = std::min(left, entry.aliveCount);
    }
    // The two counts can disagree: 5 left of 4 defenders would give -0.25, which becomes 0.
    return std::clamp(1 - static_cast<float>(left) / defenderCount, 0.f, 1.f);
}

const CFamilyMiningHeroInfo* CFamilyMiningInfo::FindDefense(uint64_t memberId) const {
    const auto isHim = [memberId](const CFamilyMiningHeroInfo& defender) { return defender.memberId == memberId; };
    const auto found = std::find_if(defenders.begin(), defenders.end(), isHim);
    return found == defenders.end() ? nullptr : &*found;
}

void CFamilyMiningInfo::SendDefense(const CGameUser& user, const LineUp& heroes) {
    // Only members of the owning family can defend, and a mine held by its own guards takes no
    // teams.
    if (ownerId == 0 || user.family.id != ownerId) return;
    // A member has at most one entry, and a new team overwrites it in place. The claims' lists are
    // not touched here.
    auto* known = const_cast<CFamilyMiningHeroInfo*>(FindDefense(user.GetDbId()));
    (known ? *known : defenders.emplace_back()).SetValue(user, heroes);
    defenderCount = CountOf(defenders.size());
}

void CFamilyMiningInfo::RemoveDefense(uint64_t memberId) {
    const auto isHim = [memberId](const CFamilyMiningHeroInfo& defender) { return defender.memberId == memberId; };
    defenders.erase(std::remove_if(defenders.begin(), defenders.end(), isHim), defenders.end());
    defenderCount = CountOf(defenders.size());
    // A defender who leaves counts as beaten for each claim, which can make a family the winner.
    // If this empties several lists, the earliest claim wins.
    for (const CFamilyMiningApplylive& entry : std::vector(applications)) KillDefense(entry.familyId, memberId);
}

void CFamilyMiningInfo::ResetHeroAlive() {
    winnerId = 0;
    defenderCount = CountOf(defenders.size());
    for (CFamilyMiningApplylive& entry : applications) {
        entry.alive.clear();
        for (const CFamilyMiningHeroInfo& defender : defenders) entry.alive.push_back(defender.memberId);
        entry.aliveCount = CountOf(entry.alive.size());
        // Without defenders each list is empty at once, so the first claim in the list wins
        // immediately.
        CheckWinner(entry);
    }
}

void CFamilyMiningInfo::ReplaceWinner() {
    winnerId = 0;
    for (const CFamilyMiningApplylive& entry : applications) CheckWinner(entry);
}

void CFamilyMiningInfo::SetAlive(uint64_t familyId, std::vector<uint64_t> defenderIds) {
    // Replaces the list only: aliveCount stays as it is and no winner is looked for.
    if (CFamilyMiningApplylive* own = FindApplication(familyId)) own->alive = std::move(defenderIds);
}

void CFamilyMiningInfo::_CreateNpcFamilyMining(const SFamilyMineKind& kind) {
    constexpr int kScriptFloor = 100;
    constexpr int kScriptLevel = 20;
    const int guards = GetSpecialSetting("mining", "familyFightSysDNum");
    ownerId = winnerId = 0;
    name = "MNE_SHOUWEI_NAME";  // a key, which each player sees in their own language
    defenders.clear();
    for (int guard = 1; guard <= guards; ++guard) {
        CFamilyMiningHeroInfo& entry = defenders.emplace_back();
        auto& ids = entry.npcIds;
        // Set beforehand, so that the ids are usable even if the script doesn't supply them.
        ids.fill(1000);
        CallScript("CFamilyMiningInfo::_CreateNpcFamilyMining::GetBabelEnemy error: %s", "GetBabelEnemy", "ii:iiiii",
                   kScriptFloor, kScriptLevel, &ids[0], &ids[1], &ids[2], &ids[3], &ids[4]);
        const SNpc* first = ResFindNpc(ids[0]);
        // Guards are numbered from 1, as 0 is the value of an unset memberId.
        entry.memberId = guard;
        entry.name = name;
        entry.picture = first ? first->head : "head1000.png";
        entry.level = static_cast<int16_t>(kind.level);
        // With colour 3, star 2 and level 10 this is 3 * 2 * 10 * 4 + 3000 = 3240.
        entry.combat = kind.color * kind.star * kind.level * 4 + 3000;
        entry.levels.fill(entry.level);
        entry.colors.fill(static_cast<uint8_t>(kind.color));
        entry.stars.fill(static_cast<uint8_t>(kind.star));
        // Each of the five heroes gets the full number, so GetDefenseHp returns five times
        // kind.hp.
        entry.maxHp.fill(kind.hp);
    }
    defenderCount = CountOf(defenders.size());
}

bool CFamilyMiningInfo::Serialize(QoPacket& packet) {
    // Always written as true. A value that is read ends up in this local and is dropped, but it
    // must stay in the format.
    bool isMade = true;
    return !(packet << ownerId << winnerId << name << isMade).IsError();
}

bool CFamilyMiningInfo::SerializeApplications(QoPacket& packet) {
    // Works on a copy, so a packet that fails halfway leaves the claims unchanged.
    std::vector<CFamilyMiningApplylive> told = applications;
    const size_t count = SerializeCount<int16_t>(packet, told.size());
    packet << defenderCount;
    SerializeElements(packet, told, count,
                      [&packet](CFamilyMiningApplylive& entry) { packet << entry.familyId << entry.aliveCount; });
    if (packet.IsError()) return false;
    for (CFamilyMiningApplylive& entry : told) {
        // The lists are not in the packet. They are fetched by family id and not by position,
        // since the order of the claims may have changed.
        if (const CFamilyMiningApplylive* known = FindApplication(entry.familyId)) entry.alive = known->alive;
    }
    applications = std::move(told);
    return true;
}
