/*
 * Creates, copies, reads, writes and destroys hero objects, and loads the hero tables. The network
 * form starts with what WriteObject puts out and may lead back to a hero who already exists; the
 * storage form starts with an npc id and leads to a new one. The save and load events go to the
 * user's hero container, which calls back here for its heroes. Each reader takes the fields in the
 * order in which its writer put them.
 */
#include "common/systems/hero/hero_system.h"

#include "common/data/npc_table.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/lua.h"
#include "qo_lib/packet.h"

using qo_lib::qoLog;
using qo_lib::QoPacket;

QO_DEFINE_ABSTRACT_CLASS(CGameSystemHero, CGameSystemImp)

qo_lib::QoEventDefine EVENT_HERO_ADVANCED("EVENT_HERO_ADVANCED", "pii");
qo_lib::QoEventDefine EVENT_HERO_EVOLUTION("EVENT_HERO_EVOLUTION", "pii");

namespace {

void LogNotCreated(uint32_t npcId) {
    qoLog().Error("CGameSystemHero::CreateNpc [%d] Error", static_cast<int>(npcId));
}

}  // namespace

CGameSystemHero* HeroSystem_Shared() {
    return FindSystem<CGameSystemHero>("hero");
}

bool CGameSystemHero::Init(const qo_lib::QoIni&) {
    Listen(EV_UserSave, this, &CGameSystemHero::OnUserSave);
    Listen(EV_UserLoad, this, &CGameSystemHero::OnUserLoad);
    return LoadResource();
}

void CGameSystemHero::OnUserSave(CGameUser* user, qo_lib::QoDict* record, bool* failed) {
    // The flag is only ever set, not cleared, so a failure noted earlier in the same save stands.
    if (!user->GetHeroes().Save(*record)) *failed = true;
}

void CGameSystemHero::OnUserLoad(CGameUser* user, qo_lib::QoDict* record, bool* failed) {
    if (!user->GetHeroes().Load(*record)) *failed = true;
}

int CGameSystemHero::CountSoulsForDuplicate(uint32_t npcId) {
    constexpr int kFromReward = 4;
    constexpr int kWithoutScript = 5;
    int count = kWithoutScript;
    // The call returns an error text, or null when it worked. Without a script there is no error
    // either, and count keeps its 5.
    const char* error = GameScript() ? GameScript()->Call("GetTransform", "ii:i", kFromReward, npcId, &count) : nullptr;
    if (error) qoLog().Info("GetTransform %s", error);
    return error ? kWithoutScript : count;
}

SReward CGameSystemHero::StonesForDuplicate(uint32_t npcId) const {
    const SCallHero* row = FindCallHero(npcId);
    // A hero without a row in the call table gives an empty reward, and the script is not asked.
    return row ? SReward{static_cast<int32_t>(row->soulId), CountSoulsForDuplicate(npcId)} : SReward();
}

bool CGameSystemHero::LoadResource() {
    // Loading stops at the first table that fails, and Init then fails with it.
    return LoadTable(m_advances, "advanced.csv", ETexts::kNone, "load table [advanced.csv] error!") &&
           LoadTable(m_calls, "call.csv", ETexts::kNone, "load table [call.csv] error!") &&
           LoadTable(m_skillLevels, "skillLevel.csv", ETexts::kTranslated, "load table [skillLevel.csv] error!") &&
           LoadTable(m_evolutions, "evolution.csv", ETexts::kNone, "load table [evolution.csv] error!");
}

const SCallHero* CGameSystemHero::FindCalllHeroWithSoulId(uint32_t soulId) const {
    return FindRowIf(m_calls, [soulId](const SCallHero& call) { return call.soulId == soulId; });
}

CGameNpc* CGameSystemHero::CreateNpc(uint32_t npcId, uint32_t objId) const {
    if (!ResFindNpc(npcId)) return nullptr;
    const CGameObject* made = World()->CreateObject(CGameNpc::ClassRecord().id, objId, npcId, 0);
    if (!made) {
        LogNotCreated(npcId);
        return nullptr;
    }

    // Only the id is kept, because an enter step may destroy the hero. Each step looks it up
    // again, and the result is null if the hero did not survive.
    const uint32_t id = made->GetObjId();
    for (const auto enter :
         {&CGameCreature::OnEnterWorld, &CGameCreature::OnPostEnterWorld, &CGameCreature::OnPostEnterWorldOK}) {
        if (CGameNpc* npc = FindNpc(id)) (npc->*enter)();
    }
    return FindNpc(id);
}

CGameNpc* CGameSystemHero::CreateNpcFromExist(CGameNpc* hero) const {
    if (!hero || !hero->GetNpcInfo()) return nullptr;
    const uint32_t npcId = hero->GetNpcId();

    constexpr int kRoomForAHero = 4096;
    QoPacket packet(kRoomForAHero);
    packet.BeginWrite();
    CGameNpc* copy = nullptr;
    // The copy is made by writing the hero in storage form and reading that back, so it is an
    // object of its own. Its bonuses are copied separately below.
    if (WriteNpcDatabase(*hero, packet)) {
        packet.BeginRead();
        copy = CreateNpcFromMemPacketDatabase(packet);
    }
    if (copy) {
        copy->Bonuses().CopyFrom(hero->Bonuses());
    } else {
        LogNotCreated(npcId);
    }
    return copy;
}

CGameNpc* CGameSystemHero::CreateNpcFromMemPacket(QoPacket& in) const {
    if (!in.IsReading()) return nullptr;
    bool created = false;
    // The flag tells a hero made by this call from one who was already in the world, which decides
    // at the end who may be destroyed.
    CGameNpc* npc = ObjectCast<CGameNpc>(World()->ReadObject(in, created, CGameNpc::ClassRecord()));
    if (!npc) return nullptr;

    // A hero off the map takes over the whole form. For one on a map, a temporary hero reads it
    // instead, which also moves the packet past this hero's data; then only level and experience
    // are carried over.
    if (!npc->GetMap()) {
        npc->Serialize(in, kSerializeAll);
    } else if (CGameNpc* form = CreateNpc(npc->GetNpcId())) {
        // New skills and equipment would interrupt the hero's fight, so it only gets what fights bring.
        form->Serialize(in, kSerializeAll);
        npc->data.level = form->data.level;
        npc->data.exp = form->data.exp;
        DestroyNpc(form);
    } else {
        // Without the temporary hero this data cannot be read past, so the rest of the packet is
        // unusable.
        in.SetError();
    }
    if (!in.IsError()) return npc;
    LogNotCreated(npc->GetNpcId());
    // A hero who existed before the call stays in the world even when the form is damaged.
    if (created) DestroyNpc(npc);
    return nullptr;
}

CGameNpc* CGameSystemHero::CreateNpcFromMemPacketDatabase(QoPacket& in) const {
    uint16_t npcId = 0;
    if (!in.IsReading() || !in.ReadWord(npcId)) return nullptr;
    CGameNpc* npc = CreateNpc(npcId);
    if (npc && npc->SerializeDatabase(in) && !in.IsError()) return npc;

    qoLog().Error("CGameSystemHero::CreateNpcFromMemPacketDatabase :: %d", npcId);
    // The hero may be null here, which DestroyNpc accepts.
    DestroyNpc(npc);
    in.SetError();  // what follows in the packet is out of reach
    return nullptr;
}

bool CGameSystemHero::WriteNpc(CGameNpc& npc, QoPacket& out) {
    CGameWorld::WriteObject(npc, out);
    npc.Serialize(out, kSerializeAll);
    return !out.IsError();
}

bool CGameSystemHero::WriteNpcDatabase(CGameNpc& npc, QoPacket& out) {
    // The id takes 16 bits, as CreateNpcFromMemPacketDatabase expects.
    return out.WriteWord(static_cast<uint16_t>(npc.GetNpcId())) && npc.SerializeDatabase(out) && !out.IsError();
}

void CGameSystemHero::DestroyNpc(CGameNpc* npc, bool immediate) {
    if (!npc) return;
    // Cleared first, so no roster resolves the hero any longer, even while the object still
    // exists.
    npc->master = nullptr;
    World()->DestroyObject(npc, immediate);
}
