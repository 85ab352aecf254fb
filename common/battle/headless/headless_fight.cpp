#include "common/battle/headless/headless_fight.h"

#include <algorithm>
#include <utility>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/headless/display_stand_in.h"
#include "common/battle/round/round_fight_system.h"
#include "common/battle/round/round_fighter.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/world/rules_host.h"
#include "common/world/world.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

namespace {

constexpr float kFrontLine = 250;  // from the middle of the map
constexpr float kPlaceGap = 60;
constexpr uint32_t kCorpseTime = 5000;

// An empty place becomes 0 and isn't skipped, so an index still tells the place in the line-up.
std::vector<uint32_t> GetIds(const std::vector<CGameNpc*>& npcs) {
    std::vector<uint32_t> ids;
    for (const CGameNpc* npc : npcs) ids.push_back(npc ? npc->GetObjId() : 0);
    return ids;
}

template <class Visit>
void ForEachNpc(const CMap& map, Visit visit) {
    map.ForEachCreature([&visit](CGameCreature& creature) {
        if (CGameNpc* npc = ObjectCast<CGameNpc>(&creature)) visit(*npc);
    });
}

}  // namespace

CHeadlessFight::CHeadlessFight(CRulesHost& host, const SFightSetup& setup)
    : m_host(host),
      m_heroIds(GetIds(setup.heroes)),
      m_rivalIds(GetIds(setup.rivals)),
      m_inRounds(setup.inRounds),
      m_map(MapSystem_Shared()->CreateMap(setup.mapId)),
      m_mapInstanceId(m_map ? m_map->GetInstanceId() : 0) {
    // The outcome is set at once, so Step returns before it touches the display or the map,
    // neither of which exists.
    if (!m_map) {
        m_result.outcome = SFightResult::kLost;
        return;
    }
    m_map->encounter = setup.encounter;
    m_map->stage = setup.stage;
    m_display = std::make_unique<CDisplayStandIn>(*m_map);
    for (size_t i = 0; setup.encounter && i < setup.encounter->waves.size(); ++i) {
        // Empty waves are left out, so an index into m_waves may differ from the encounter's own:
        // waves of 3, 0 and 2 enemies give two entries, and the second is the encounter's wave 2,
        // counted from 0. The pointers need the encounter to outlive the fight.
        if (!setup.encounter->waves[i].enemies.empty()) m_waves.push_back(&setup.encounter->waves[i]);
    }
    if (!m_rivalIds.empty()) m_waves.push_back(nullptr);

    for (size_t place = 0; place < m_heroIds.size(); ++place) {
        CGameNpc* hero = FindNpc(m_heroIds[place]);
        if (!hero) continue;
        PrepareFighter(*hero, kOwnSide);
        Enter(*hero, place);
    }
    AIMgr()->RestartTimer();
    BeginWave();
}

CHeadlessFight::~CHeadlessFight() {
    // The display refers to the map, so it has to go first.
    m_display.reset();
    if (!World()) return;
    RoundFightSystem_Shared()->DestroyFightRoom(m_room);
    MapSystem_Shared()->DestroyMap(m_mapInstanceId);
    for (const auto* ids : {&m_heroIds, &m_rivalIds}) {
        for (const uint32_t id : *ids) {
            CGameNpc* npc = FindNpc(id);
            if (!npc) continue;
            npc->ClearAI();
            // Rivals are put back on the own side too, with fresh marks and full health, ready for
            // another fight.
            PrepareFighter(*npc, kOwnSide);
        }
    }
    World()->RealDestroyObject();
}

bool CHeadlessFight::Step() {
    if (m_result.outcome != SFightResult::kUndecided) return false;
    m_host.Step(kFrameTime);
    m_result.duration += kFrameTime;
    // The map is looked up again before each use, because the host's step or the display's tick
    // may have destroyed it.
    if (GetMap()) m_display->Tick();
    if (GetMap()) Judge();
    if (!GetMap()) m_result.outcome = SFightResult::kLost;
    return m_result.outcome == SFightResult::kUndecided;
}

CMap* CHeadlessFight::GetMap() const {
    return MapSystem_Shared()->FindMap(m_mapInstanceId);
}

SFightResult CHeadlessFight::Play() {
    while (Step()) {
    }
    return m_result;
}

// Corpses are handled during the count and don't count as living. The enemies are checked first,
// so when both sides fall in the last wave, the fight is won.
void CHeadlessFight::Judge() {
    bool heroesLive = false;
    bool enemiesLive = false;
    ForEachNpc(*m_map, [&](CGameNpc& npc) {
        if (npc.IsDead()) return Bury(npc);
        (npc.side == kOwnSide ? heroesLive : enemiesLive) = true;
    });

    const auto waveCount = static_cast<int>(m_waves.size());
    // With two waves and one cleared, 1 + 1 reaches 2 and the fight is won. Without any waves, the
    // first judgement finds it won if no enemy lives.
    if (!enemiesLive && m_result.wavesCleared + 1 >= waveCount) {
        m_result.outcome = SFightResult::kWon;
        m_result.wavesCleared = waveCount;
        m_result.stars = m_map->stars;
    } else if (!enemiesLive) {
        ++m_result.wavesCleared;
        // If no hero is left at this point, the next wave still begins, and the next judgement
        // finds the heroes beaten.
        RestHeroes();
        BeginWave();
    } else if (!heroesLive) {
        m_result.outcome = SFightResult::kLost;
    } else if (m_room ? m_room->IsOver() : QoTime::IsReached(m_map->endTime, GetLocalMSecond())) {
        m_result.outcome = SFightResult::kTimeIsUp;
    }
}

// A corpse stays for a while, because a skill may revive it.
void CHeadlessFight::Bury(CGameNpc& npc) {
    // A corpse is seen in many frames, but the exchange lets its death count once. The stars stop
    // at one: from three, four fallen heroes give 2, 1, 1, 1.
    if (!std::exchange(npc.marks.deathCounted, true) && IsInLineUp(npc) && m_map->stars > 1) --m_map->stars;
    if (QoTime::Elapsed(npc.GetDeathTime(), GetLocalMSecond()) > kCorpseTime) CMap::Dismiss(npc);
}

// Only living heroes go on to the next wave.
void CHeadlessFight::RestHeroes() {
    ForEachNpc(*m_map, [this](CGameNpc& npc) {
        // Creatures that joined the heroes during the fight leave here as well, since they aren't
        // in the line-up.
        if (npc.IsDead() || !IsInLineUp(npc)) return CMap::Dismiss(npc);
        // Casts and missiles end before the heroes are moved, so nothing from the last wave
        // reaches into the next.
        npc.Skills().EndReleaseAction(kResultCancelled);
        npc.Skills().ClearFly();
        npc.Skills().ResetTime();
        npc.Effects().ClearBattleEffect();
        npc.Action().Interrupt();
        npc.Action().Set(ACT_Clear);
        // Heroes get back only what their recovery attributes allow. PrepareFighter would restore
        // them fully, so it isn't used between waves.
        npc.ReceiveHp(npc.data.Value(kAttrHpRecovery), &npc);
        npc.AddFury(npc.data.Value(kAttrMpRecovery));
        npc.SetPosition(GetStation(npc));
        npc.direction.x = 1;
    });
}

void CHeadlessFight::BeginWave() {
    // Every wave gets the full time limit anew.
    m_map->endTime = GetLocalMSecond() + static_cast<uint32_t>(CGsCfg::PVE_Time);
    if (m_inRounds) {
        RoundFightSystem_Shared()->DestroyFightRoom(m_room);
        m_room = RoundFightSystem_Shared()->GreateFightRoom();
    }
    for (const uint32_t id : m_heroIds) {
        // The heroes are armed for each wave, since a lane fight has just replaced its room. Those
        // who have left the map are passed over.
        if (CGameNpc* hero = FindNpc(id); hero && hero->GetMap() == m_map) Arm(*hero);
    }
    if (m_waves.empty()) return;
    const SMeetEnemy::SWave* wave = m_waves[m_result.wavesCleared];
    for (size_t place = 0; place < (wave ? wave->enemies.size() : m_rivalIds.size()); ++place) {
        CGameNpc* enemy = wave ? CreateEnemy(wave->enemies[place]) : FindNpc(m_rivalIds[place]);
        if (!enemy) continue;
        PrepareFighter(*enemy, kEnemySide, wave ? wave->enemies[place].factor : 1);
        if (wave && m_map->stage) {
            // The position in the encounter picks the stage's actions; wavesCleared would be wrong
            // after a skipped empty wave.
            const size_t group = wave - m_map->encounter->waves.data();
            GameExpr()->ExecuteExprList(m_map->stage->enterActions[group], SExprContent(enemy));
            // The actions may have changed the maximum health, so the enemy is filled up again.
            enemy->data.SetNowHpRate(1);
        }
        // bossIndex counts from 1: a 2 marks the enemy at place 1, and a 0 marks none.
        Enter(*enemy, place, wave && wave->bossIndex == place + 1);
        if (enemy->GetMap()) {
            Arm(*enemy);
        } else {
            CMap::Dismiss(*enemy);
        }
    }
}

void CHeadlessFight::Enter(CGameNpc& npc, size_t place, bool boss) {
    // The slot must be set before GetStation, which computes the position from it.
    npc.formationSlot = static_cast<uint8_t>(place + 1);
    npc.EnterMap(GetMap(), GetStation(npc), 0, 0, boss);
}

// Whatever controlled it before, it now decides by itself.
void CHeadlessFight::Arm(CGameNpc& npc) {
    npc.ClearAI();
    if (m_room) {
        m_room->AddNpc(npc, npc.side).autoBigSkill = true;
    } else {
        npc.SetAI("clever");
    }
}

float CHeadlessFight::GetStation(const CGameNpc& npc) const {
    // Slot 1 stands closest to the middle. On a map 2000 wide, slot 3 is 250 + 2 * 60 = 370 away
    // from it: at 630 on the own side and at 1370 on the enemy's.
    const float back = kFrontLine + kPlaceGap * static_cast<float>(npc.formationSlot - 1);
    return static_cast<float>(m_map->GetWidth()) / 2 + (npc.side == kOwnSide ? -back : back);
}

bool CHeadlessFight::IsInLineUp(const CGameNpc& npc) const {
    return std::find(m_heroIds.begin(), m_heroIds.end(), npc.GetObjId()) != m_heroIds.end();
}
