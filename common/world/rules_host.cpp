/*
 * Implements a host that runs the shared rules by itself. Start registers the shared systems,
 * reads the settings, then brings up script, tables and world in that order, and the destructor
 * takes them down in reverse. After a successful Start the owner drives everything through Step.
 */
#include "common/world/rules_host.h"

#include "common/battle/skill/skill_system.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/script/game_script.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"
#include "qo_lib/time.h"

namespace {

template <class System>
std::unique_ptr<qo_lib::QoObject> Make() {
    return std::make_unique<System>();
}

// A client only has its own subclasses of these. Where the rules run alone, they run as they are.
void RegisterSharedSystems() {
    const qo_lib::SRunTimeClass& base = CGameSystemImp::ClassRecord();
    // Static, so that the records outlive this call and a second host doesn't construct them
    // again.
    static const qo_lib::SRunTimeClass systems[] = {
        {"CGsSkill", &base, Make<CGsSkill>, 0},
        {"CGameSystemHero", &base, Make<CGameSystemHero>, 0},
        {"CGameSystemExplore", &base, Make<CGameSystemExplore>, 0},
    };
    (void)systems;
}

bool Read(qo_lib::QoIni& settings, const char* file) {
    const bool isRead = settings.Merge(file);
    if (!isRead) qo_lib::qoLog().Error("%s cannot be read", file);
    return isRead;
}

}  // namespace

CRulesHost::~CRulesHost() {
    // The world goes first, while the script still exists and GameHost() still finds this host,
    // which the base destructor withdraws only afterwards.
    DestroyWorld();
    ResourceExit();
    DeleteGameExpr();
    if (m_script) qo_lib::Script().DestroyLuaScript(m_script);
}

bool CRulesHost::Start() {
    RegisterSharedSystems();
    const bool isRead = Read(m_config, "client_game.ini");
    // Drops the client's list of systems, so that it doesn't mix with the one merged from
    // rules.ini below.
    m_config.DelSection("game_system");
    if (!isRead || !Read(m_config, "rules.ini") || !Read(m_special, "game_special.ini") ||
        !CGsCfg::LoadConfig("game_config.lua")) {
        return false;
    }
    m_script = qo_lib::Script().CreateLuaScript();
    return m_script && LoadGameScripts(*m_script, {&m_special}) && ResourceInit("", m_special, "") &&
           CreateWorld(m_config);
}

void CRulesHost::Step(uint32_t elapsedMs) {
    // The clock moves before the timers run: after a first step of 50, OnTimer sees 1050. The
    // world must exist, as it isn't checked here.
    m_clock += elapsedMs;
    CGameObject::UpdateTimerObject(elapsedMs);
    World()->Tick(elapsedMs);
}

uint32_t CRulesHost::GetServerTime() const {
    return qo_lib::QoTime::Second();
}

bool CRulesHost::SendPacket(CGameUser* user, qo_lib::QoPacket& packet, bool) {
    return send && send(user, packet);
}
