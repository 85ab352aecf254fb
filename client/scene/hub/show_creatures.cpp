/*
 * Picks random heroes from the campaign's line-up and lets them stroll as figures that share one
 * Lua script. The constructor loads the script, reads from it whether and how many heroes to show,
 * and makes the first set. CreateShowCreature later replaces that set. The script must outlive the
 * figures, because each one calls it once more when it leaves.
 */
#include "client/scene/hub/show_creatures.h"

#include <algorithm>

#include "client/data/file_names.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/script/game_script.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr char kScriptFile[] = "Lua/showcreature.lua";

// Gives a script only if it was created, its file ran and the class was bound. Otherwise a script
// that was created is destroyed again and the result is null.
qo_lib::QoLuaScript* LoadShowScript() {
    qo_lib::QoLuaScript* script = qo_lib::Script().CreateLuaScript();
    if (script && RunScriptFile(*script, kScriptFile) && CGameShowCreature::StaticInitScript(*script)) return script;
    qo_lib::qoLog().Error("load showcreature.lua error");
    if (script) qo_lib::Script().DestroyLuaScript(script);
    return nullptr;
}

std::vector<const CGameNpc*> LinedUpHeroes(const CGameUser& user) {
    std::vector<const CGameNpc*> heroes;
    for (const int32_t slot : user.GetBattle().lineUps[UserBattle::kGeneral]) {
        const CGameNpc* hero = slot == kNoHero ? nullptr : user.GetHeroes().GetHero(slot);
        // MakeFigure reads the NPC info without a check, so heroes without it are left out here.
        if (hero && hero->GetNpcInfo()) heroes.push_back(hero);
    }
    return heroes;
}

Ref<CGameShowCreature> MakeFigure(const CGameNpc& hero) {
    std::string skeleton;
    std::string atlas;
    GetNpcFileNames(hero.GetNpcInfo()->avatar, skeleton, atlas);
    return create<CGameShowCreature>(skeleton, atlas);
}

}  // namespace

CShowCreatures::CShowCreatures(Node& layer) : m_layer(layer), m_script(LoadShowScript()) {
    // Without a script m_count stays 0. CreateShowCreature then returns at once and never reaches
    // its use of *m_script.
    if (m_script && m_script->Get("IsShowCreature").ToBool()) {
        m_count = std::clamp(m_script->Get("ShowCreatureCount").ToInt(), 0, kLineUpSize);
    }
    CreateShowCreature();
}

CShowCreatures::~CShowCreatures() {
    // Has to come before the script is destroyed, since OnDestroy still calls it.
    DestroyShowCreature();
    if (m_script) qo_lib::Script().DestroyLuaScript(m_script);
}

void CShowCreatures::CreateShowCreature() {
    // Returns before the old figures are removed, so without a player they stay.
    if (m_count == 0 || !GetUser()) return;
    DestroyShowCreature();
    std::vector<const CGameNpc*> heroes = LinedUpHeroes(*GetUser());
    m_count = std::min(m_count, static_cast<int>(heroes.size()));
    for (int id = 0; id < m_count; ++id) {
        const auto chosen = heroes.begin() + qo_lib::qoRandom(static_cast<int>(heroes.size()), 0);
        const Ref<CGameShowCreature> figure = MakeFigure(**chosen);
        // Erased so that no hero is chosen twice, and only after the figure is made, because
        // erasing invalidates the iterator.
        heroes.erase(chosen);
        // A figure that fails leaves a gap in the ids: if the second of three fails, the script
        // sees 0 and 2.
        if (!figure) continue;
        m_creatures.push_back(m_layer.Add(figure));
        figure->OnCreate(*m_script, id);
    }
}

void CShowCreatures::DestroyShowCreature() {
    for (const Ref<CGameShowCreature>& creature : m_creatures) {
        // The script hears of the departure while the figure is still in the layer.
        creature->OnDestroy();
        creature->Remove();
    }
    m_creatures.clear();
}
