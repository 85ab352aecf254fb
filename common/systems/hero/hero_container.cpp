/*
 * Keeps a player's heroes as object ids and looks them up in the world at each use, so an id whose
 * hero is gone or has another master yields nothing. AddHero takes a hero through _AddHero and
 * then gives bonuses and sends the event. Reading destroys the old roster and rebuilds it
 * silently, so OnRead has to follow once the whole user is there. SerializeHeroes and
 * SerializeHelp both read and write, depending on the packet's direction, and must keep one field
 * order for both.
 */
#include "common/systems/hero/hero_container.h"

#include <algorithm>
#include <utility>

#include "common/model/creature/npc.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/world/events.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

qo_lib::QoEventDefine EVENT_HERO_ADDED("EVENT_HERO_ADDED", "ppi");
qo_lib::QoEventDefine EVENT_ROSTER_READ("EVENT_ROSTER_READ", "p");

namespace {

constexpr char kRecordKey[] = "hero";
constexpr uint8_t kWithHelpHero = 2;  // the storage version that is written

// The mark on the packet matters as much as the return value: SerializeBlock drops the latter, so
// only the packet carries the failure on from there.
bool Fail(QoPacket& packet) {
    packet.SetError();
    return false;
}

}  // namespace

int SHelpHero::ScriptHelpNpc(uint32_t userObjId, uint32_t battleId) const {
    int advice = kKeep;
    const bool answered = CallScript("Explore::ScriptHelpNpc script error: %s", "ScriptHelpNpc", "iii:i", userObjId,
                                     battleId, npcId, &advice);
    // A failed script call leaves the lent hero as it is, even if advice was changed on the way.
    return answered ? advice : kKeep;
}

CGameNpc* CHeroContainer::Resolve(uint32_t objId) const {
    CGameNpc* hero = FindNpc(objId);
    // The test of the master is what lets ReleaseFighters take a hero out of the roster's sight
    // without touching m_heroIds.
    return hero && hero->master == m_user ? hero : nullptr;
}

CGameNpc* CHeroContainer::GetHero(int index) const {
    // 999 is far above the 128 places of the roster, so the help hero's index cannot collide with
    // a real one.
    if (index == kHelpHeroIndex) return Resolve(m_helpHeroId);
    return index >= 0 && index < GetHeroCount() ? Resolve(m_heroIds[index]) : nullptr;
}

// Empty places are skipped, so a position in the result is not necessarily the hero's roster
// index.
std::vector<CGameNpc*> CHeroContainer::Heroes() const {
    std::vector<CGameNpc*> heroes;
    heroes.reserve(m_heroIds.size());
    for (const uint32_t objId : m_heroIds) {
        if (CGameNpc* hero = Resolve(objId)) heroes.push_back(hero);
    }
    return heroes;
}

template <class Test>
CGameNpc* CHeroContainer::Find(const Test& test, bool withHelpHero, int* index) const {
    // The flag adds one more round for the help hero, after all others. With five heroes, i = 5 is
    // that round, and place becomes 999.
    for (int i = 0; i < GetHeroCount() + withHelpHero; ++i) {
        const int place = i < GetHeroCount() ? i : kHelpHeroIndex;
        CGameNpc* hero = GetHero(place);
        if (!hero || !test(*hero)) continue;
        if (index) *index = place;
        return hero;
    }
    return nullptr;
}

CGameNpc* CHeroContainer::FindHero(uint32_t objId, int* index) const {
    return Find([objId](const CGameNpc& hero) { return hero.GetObjId() == objId; }, true, index);
}

// Leaves out the help hero, so a player can still gain a hero while one with the same npc id is
// lent.
CGameNpc* CHeroContainer::FindHeroByIndex(uint32_t npcId) const {
    return Find([npcId](const CGameNpc& hero) { return hero.GetNpcId() == npcId; }, false);
}

int CHeroContainer::GetHeroNumByColor(int lowest, int bound) const {
    return static_cast<int>(std::count_if(m_heroIds.begin(), m_heroIds.end(), [&](uint32_t objId) {
        const CGameNpc* hero = Resolve(objId);
        return hero && hero->data.colorLevel >= lowest && hero->data.colorLevel < bound;
    }));
}

bool CHeroContainer::HaveColorEquip() const {
    return Find([](const CGameNpc& hero) { return hero.HaveColorEquip(); }, false);
}

bool CHeroContainer::HaveJinhua() const {
    const CGameSystemHero* system = HeroSystem_Shared();
    return system && Find([&](CGameNpc& hero) { return system->CheckEvolutionCount(m_user, &hero); }, false);
}

void CHeroContainer::Adopt(CGameNpc& hero) const {
    hero.master = m_user;
    hero.name = m_user->name;
}

bool CHeroContainer::AddHero(CGameNpc* hero, int* index) {
    int place = 0;
    // The last test already changes the roster, so it must stay behind the search for a hero with
    // the same npc id. On refusal, index is not written.
    if (!hero || FindHeroByIndex(hero->GetNpcId()) || !_AddHero(hero, &place)) return false;
    if (index) *index = place;
    OnAddHero(hero, place);
    return true;
}

void CHeroContainer::OnAddHero(CGameNpc* hero, int index) const {
    // The bonuses come before the event, so listeners meet a hero who already has them. A listener
    // may refresh them again, as the group system does.
    CRosterBonus::GiveAll(*m_user, *hero);
    Broadcast(EVENT_HERO_ADDED, m_user, hero, index);
}

void CHeroContainer::RefreshBonuses() const {
    for (int index = 0; index < GetHeroCount(); ++index) {
        if (CGameNpc* hero = GetHero(index)) CRosterBonus::GiveAll(*m_user, *hero);
    }
}

void CHeroContainer::OnRead() const {
    RefreshBonuses();
    Broadcast(EVENT_ROSTER_READ, m_user);
}

bool CHeroContainer::_AddHero(CGameNpc* hero, int* index) {
    // A hero with any master is refused, even with this user as master, so none can be in two
    // rosters or twice in one. Empty places count toward the limit too.
    if (!hero || hero->master || GetHeroCount() >= kMaxHeroes) return false;
    Adopt(*hero);
    if (index) *index = GetHeroCount();
    m_heroIds.push_back(hero->GetObjId());
    return true;
}

void CHeroContainer::SetHelpHero(CGameNpc* hero) {
    CGameNpc* old = GetHero(kHelpHeroIndex);
    // Setting the present help hero again must not destroy it.
    if (old != hero) CGameSystemHero::DestroyNpc(old);
    m_helpHeroId = hero ? hero->GetObjId() : 0;
    if (hero) Adopt(*hero);
}

void CHeroContainer::ClearHero() {
    SetHelpHero(nullptr);
    // The list is emptied before the first hero is destroyed, so code that looks at the roster
    // meanwhile finds no half-cleared list. Resolve passes over heroes without this master, which
    // is how released fighters survive.
    for (const uint32_t objId : std::exchange(m_heroIds, {})) CGameSystemHero::DestroyNpc(Resolve(objId));
}

// Heroes on a map belong to nobody until the form names them again.
std::vector<uint32_t> CHeroContainer::ReleaseFighters() {
    std::vector<uint32_t> fighters;
    // The bound is inclusive because the last round is for the help hero.
    for (int place = 0; place <= GetHeroCount(); ++place) {
        CGameNpc* hero = GetHero(place < GetHeroCount() ? place : kHelpHeroIndex);
        if (!hero || !hero->GetMap()) continue;
        hero->master = nullptr;
        fighters.push_back(hero->GetObjId());
    }
    return fighters;
}

bool CHeroContainer::Serialize(QoPacket& packet) {
    // Must happen before SerializeHeroes, which clears the roster and would destroy the fighters
    // along with it. ReadHero also accepts only heroes without a master.
    const std::vector<uint32_t> fighters = packet.IsReading() ? ReleaseFighters() : std::vector<uint32_t>();
    const bool done = SerializeHeroes(packet, EForm::kNetwork) && SerializeHelp(packet, EForm::kNetwork);
    for (const uint32_t objId : fighters) {
        CGameNpc* hero = FindNpc(objId);
        // A hero who has a master again was named by the form and is back in place.
        if (!hero || hero->master) continue;
        // After a damaged form, the code that repairs the roster can still find them.
        if (done || !_AddHero(hero)) CGameSystemHero::DestroyNpc(hero);
    }
    return done;
}

bool CHeroContainer::SerializeDatabase(QoPacket& packet) {
    return SerializeHeroes(packet, EForm::kStorage);
}

bool CHeroContainer::SerializeVersion(QoPacket& packet, uint8_t version) {
    if (!SerializeDatabase(packet)) {
        qoLog().Error("[CHeroContainer::Save] Serialize Error!");
        return false;
    }
    // Blocks of other versions end after the heroes. The help fields then keep their values,
    // although a read has already cleared the help hero itself.
    if (version != kWithHelpHero || SerializeHelp(packet, EForm::kStorage)) return true;
    qoLog().Error("[CHeroContainer::Save HelpInfo] Serialize Error!");
    return false;
}

bool CHeroContainer::Save(qo_lib::QoDict& record) {
    return SaveBlock(record, kRecordKey, "CHeroContainer::Save", [this](QoPacket& block) { SerializeBlock(block); });
}

bool CHeroContainer::Load(qo_lib::QoDict& record) {
    return LoadBlock(record, kRecordKey, "CHeroContainer::Load", [this](QoPacket& block) { SerializeBlock(block); });
}

void CHeroContainer::SerializeBlock(QoPacket& block) {
    // Written as it is, but replaced by the stored version when reading, which then decides
    // whether the help part is read.
    uint8_t version = kWithHelpHero;
    block << version;
    SerializeVersion(block, version);
}

// Also null for a creature that already serves somebody else: it must be neither taken nor destroyed.
CGameNpc* CHeroContainer::ReadHero(QoPacket& in, EForm form) {
    const CGameSystemHero* system = HeroSystem_Shared();
    if (!system) return nullptr;
    CGameNpc* hero =
        form == EForm::kNetwork ? system->CreateNpcFromMemPacket(in) : system->CreateNpcFromMemPacketDatabase(in);
    return hero && !hero->master ? hero : nullptr;
}

bool CHeroContainer::WriteHero(CGameNpc& hero, QoPacket& out, EForm form) {
    return form == EForm::kNetwork ? CGameSystemHero::WriteNpc(hero, out)
                                   : CGameSystemHero::WriteNpcDatabase(hero, out);
}

bool CHeroContainer::SerializeHeroes(QoPacket& packet, EForm form) {
    if (packet.IsReading()) ClearHero();
    // Empty after the clearing when reading. When writing, it leaves out empty places, so the
    // count matches the heroes that follow.
    const std::vector<CGameNpc*> heroes = Heroes();
    int16_t count = static_cast<int16_t>(heroes.size());
    packet << count;
    // The count is checked before it drives the loop: 128 passes, while 129 or a negative number
    // marks the packet as damaged.
    if (packet.IsError() || count < 0 || count > kMaxHeroes) return Fail(packet);

    for (int i = 0; i < count; ++i) {
        // ReadHero gives null on failure, and _AddHero refuses null, so a single test covers both.
        const bool done = packet.IsReading() ? _AddHero(ReadHero(packet, form)) : WriteHero(*heroes[i], packet, form);
        if (!done) return Fail(packet);
    }
    return true;
}

bool CHeroContainer::SerializeHelp(QoPacket& packet, EForm form) {
    CGameNpc* hero = GetHero(kHelpHeroIndex);
    bool present = hero != nullptr;
    packet << help.npcId << help.stage << help.lent << present;
    // Without a help hero the part ends with the flag, and that is a success.
    if (packet.IsError() || !present) return !packet.IsError();
    if (packet.IsWritting()) return WriteHero(*hero, packet, form) || Fail(packet);

    hero = ReadHero(packet, form);
    SetHelpHero(hero);
    return hero || Fail(packet);
}
