/*
 * Runs the AIs of a world. Init prepares the script, subscribes to the creatures' events and
 * starts the timer; each tick then updates the AIs that may act, while the event handlers pass
 * news to the AI of the creature concerned. Deletion takes two steps: DeleteAI detaches an AI and
 * leaves a null in its place, and the end of the next tick removes the null and frees the object.
 * Until then the two lists together give the number of living AIs.
 */
#include "common/battle/ai/ai_manager.h"

#include <algorithm>
#include <utility>

#include "common/battle/ai/clever_npc.h"
#include "common/data/resources.h"
#include "common/model/creature/creature.h"
#include "common/model/creature/creature_events.h"
#include "common/script/game_script.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;

QO_DEFINE_CLASS(CAIMgr, CGameSystemImp, 0)

namespace {

constexpr uint32_t kThinkTimer = 1401;
constexpr int kDefaultTickInterval = 500;
constexpr int kDefaultFreezeSeconds = 10;

uint32_t ReadSetting(const qo_lib::QoSection& section, const char* key, int missing, int unit) {
    const qo_lib::QoEntry* entry = section.FindEntry(key);
    const int value = entry ? static_cast<int>(*entry) : missing;
    // Multiplied in 64 bits, so a large number of seconds can't overflow on its way to
    // milliseconds. A negative setting becomes 0.
    return static_cast<uint32_t>(std::max(0, Saturate(int64_t{value} * unit)));
}

template <class... Arguments>
void Tell(const CGameCreature* creature, SMsg::Id id, Arguments... arguments) {
    // The message has three places for arguments, so no more may be passed.
    if (creature && creature->GetAI()) creature->GetAI()->OnMessage({id, sizeof...(arguments), {arguments...}});
}

}  // namespace

CAIMgr* AIMgr() {
    return FindSystem<CAIMgr>("AIManger");
}

// Defined here, where CAIObject is a complete type; the header only declares it, and destroying
// the lists needs its destructor.
CAIMgr::CAIMgr() = default;
CAIMgr::~CAIMgr() = default;

bool CAIMgr::Init(const qo_lib::QoIni& config) {
    if (!InitAIScript()) {
        qoLog().Notice("init ai script error");
        return false;
    }
    Listen(EVENT_CRE_DIE, this, &CAIMgr::OnDie);
    Listen(EVENT_CRE_BEATTACK, this, &CAIMgr::OnBeAttacked);
    Listen(EVENT_CRE_RECVDAMAGE, this, &CAIMgr::OnRecvDamage);

    // The section must exist, even though each key in it has a default.
    const qo_lib::QoSection* settings = config.FindSection("ai");
    if (!settings) {
        qoLog().Error("the configuration has no section [ai]");
        return false;
    }
    m_freezeTime = ReadSetting(*settings, "freezetime", kDefaultFreezeSeconds, 1000);
    m_tickInterval = ReadSetting(*settings, "tickinterval", kDefaultTickInterval, 1);
    RestartTimer();
    return true;
}

bool CAIMgr::InitAIScript() {
    m_script = qo_lib::Script().CreateLuaScript();
    if (!m_script || !GetGameSpecialIni() || !LoadGameScripts(*m_script, {GetGameSpecialIni()})) return false;
    // The creature's functions are registered before the AI files run, so those can already use
    // them while loading.
    CGameCreature::StaticInitScript(*m_script);
    for (const char* file : {"Lua/ai/main.lua", "Lua/ai/gameai.lua"}) {
        if (!RunScriptFile(*m_script, file)) return false;
    }
    return true;
}

void CAIMgr::Exit() {
    StopTimer(kThinkTimer);
    qoLog().Info("AI objects deleted: %d", static_cast<int>(GetAICount()));
    // Each AI clears its creature's pointer to it before the memory is freed; otherwise the
    // creatures would keep dangling pointers. The deleted ones have done so already.
    for (const auto& ai : m_objects) {
        if (ai) ai->Exit();
    }
    m_objects.clear();
    m_deleted.clear();
    qo_lib::Script().DestroyLuaScript(std::exchange(m_script, nullptr));
}

void CAIMgr::RestartTimer() {
    SetTimer(kThinkTimer, m_tickInterval);
}

// By index, because an AI's actions may create and delete others.
void CAIMgr::OnTimer(uint32_t /*id*/) {
    // The size is read anew in each round, so an AI created during the pass is reached in the same
    // pass. The object stays where it is even if the list has to grow.
    for (size_t i = 0; i < m_objects.size(); ++i) {
        if (CAIObject* ai = m_objects[i].get(); ai && ai->IsValid()) ai->Update();
    }
    // Only now, since removing entries earlier would shift the indexes, and an AI that was deleted
    // during its own Update needed its memory until it returned.
    m_objects.erase(std::remove(m_objects.begin(), m_objects.end(), nullptr), m_objects.end());
    m_deleted.clear();
}

// The manager keeps ownership, and the caller gets a plain pointer. The new AI does nothing until
// its OnCreate is called.
CAIObject* CAIMgr::CreateAI(const std::string& kind, CGameNpc& npc) {
    if (kind == "npc") return m_objects.emplace_back(std::make_unique<CAICommonNpc>(kind, npc)).get();
    if (kind == "clever") return m_objects.emplace_back(std::make_unique<CAICleverNpc>(kind, npc)).get();
    return m_objects.emplace_back(std::make_unique<CAINull>(kind, npc)).get();
}

void CAIMgr::DeleteAI(CAIObject* ai) {
    for (auto& own : m_objects) {
        // Null entries are skipped, so a second deletion of the same AI, or one of a null pointer,
        // has no effect.
        if (!own || own.get() != ai) continue;
        own->Exit();
        m_deleted.push_back(std::move(own));
        return;
    }
}

size_t CAIMgr::GetAICount() const {
    // Each deleted AI still has its null in the first list: 5 entries with 2 deleted make 3, and
    // after the next pass it is 3 less 0.
    return m_objects.size() - m_deleted.size();
}

void CAIMgr::OnDie(CGameCreature* dead, CGameCreature* killer) {
    Tell(killer, SMsg::kKill, dead, killer);
}

void CAIMgr::OnBeAttacked(CGameCreature* victim, CGameCreature* attacker) {
    Tell(victim, SMsg::kBeAttacked, attacker, victim);
}

void CAIMgr::OnRecvDamage(CGameCreature* victim, CGameCreature* attacker, int32_t damage) {
    // The attacker goes first, as SMsg lays down, although the event names the victim first. A
    // damage of 0 is still reported, a negative one isn't.
    if (damage >= 0) Tell(victim, SMsg::kBeDamaged, attacker, victim, damage);
}
