/*
 * Leads a fight through its waves, one Tick at a time, with its state held in flags. A Tick first
 * counts the living, which also reports fallen enemies and clears old corpses. Then it tests for
 * defeat, a cleared wave, the end of the time and the lead-in, in that order, and returns one step
 * for the screen. HoldBack switches the fighters' AI off when a wave is cleared, and LeadIn
 * switches it on again in the next one.
 */
#include "client/scene/battle/screen/fight_course.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/stations.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/battle_events.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/script_config.h"
#include "common/model/creature/action.h"
#include "common/systems/campaign/battle_system.h"
#include "engine/host/screen.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

namespace {

constexpr uint32_t kEndDelay = 2000;
constexpr uint32_t kCorpseTime = 5000;
constexpr float kCorpseFade = 1;
constexpr float kBeyondEdge = 80;
constexpr int16_t kWalkOutSpeed = 150;  // percent

float GetLine(const char* key) {
    return App() ? static_cast<float>(App()->Config().game["pve"][key]) : 0;
}

void RestartClock(CMap& map) {
    map.endTime = GetLocalMSecond() + static_cast<uint32_t>(CGsCfg::PVE_Time);
}

void HoldBack(CGameNpc& npc) {
    npc.marks.mayUseBigSkill = false;
    if (npc.GetAI()) npc.GetAI()->switchedOff = true;
}

void WalkTo(CGameNpc& npc, float x) {
    // It is called at each tick, and a fighter that already walks keeps its order.
    if (npc.Action().GetCurActionType() != ACT_MoveTo) npc.Action().SetMoveTo(static_cast<int16_t>(x));
}

// Gives the hero its recovery after a wave. What was healed rises over the hero as for any other heal.
void Recover(CGameNpc& hero) {
    // WalkOut calls this at each tick, and the mark limits the recovery to one.
    if (std::exchange(hero.marks.healed, true)) return;
    const int32_t hpBefore = hero.data.hp;
    hero.ReceiveHp(hero.data.Value(kAttrHpRecovery), &hero);
    hero.AddFury(hero.data.Value(kAttrMpRecovery));

    SDamageData heal;
    heal.creatureId = hero.GetObjId();
    // A heal is a negative damage: from 300 to 380 hp gives -80. At full hp it is 0.
    heal.value = std::min(hpBefore - hero.data.hp, 0);
    const DamageList heals = {heal};
    Broadcast(EVENT_RELEASE_DAMAGELIST, EReleaseType{}, static_cast<CGameCreature*>(&hero), &heals);
}

// Also creatures that were summoned after the last enemy's death.
void DismissSummoned() {
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) {
        if (npc.creatorId) CMap::Dismiss(npc);
    });
}

}  // namespace

CFightCourse::CFightCourse(CMap& map, int waveCount) : m_waveCount(waveCount) {
    RestartClock(map);
}

int CFightCourse::GetTimeLeft() {
    // The cast to a signed number makes the result negative once the time is over: 500 ms late
    // gives -500.
    return FightMap() ? static_cast<int32_t>(FightMap()->endTime - GetLocalMSecond()) : 0;
}

CFightCourse::EStep CFightCourse::Tick() {
    if (m_isOver || !FightMap() || !FightScene()) return EStep::kNone;
    const SLiving living = CountLiving();
    // CountLiving runs the callback for fallen enemies, so the map is checked again.
    if (!FightMap()) return EStep::kNone;

    // The fight is decided once, and a later revival doesn't change it. If the last heroes and the
    // last enemies fall in the same tick, it is lost.
    if (!m_endsAt && (!living.heroes || (!living.enemies && IsLastWave()))) {
        m_isLost = !living.heroes;
        m_endsAt = GetLocalMSecond() + kEndDelay;
        ForEachFighter([](CGameNpc& npc, CDisplayNpc&) { npc.Effects().ClearEffect(false); });
    }
    const bool isDue = m_endsAt && QoTime::IsReached(*m_endsAt, GetLocalMSecond());

    if (m_isLost) {
        if (!isDue) return EStep::kNone;
        FightMap()->stars = 0;
        return End();
    }
    // This branch runs at each tick from the clearing until the next wave or the end. It returns
    // in all cases, so the time can't run out here.
    if (m_isCleared) {
        FightScene()->ClearModelRate();
        DismissSummoned();
        if (IsLastWave()) {
            Celebrate();
            return isDue ? End() : EStep::kNone;
        }
        if (!HaveHeroesLeft()) {
            WalkOut();
            return EStep::kNone;
        }
        BeginNextWave();
        return EStep::kNextWave;
    }
    // Reached once a wave, because m_isCleared catches the later ticks. It stands before the test
    // of the time, so a wave cleared at the last moment counts.
    if (!living.enemies) {
        m_isCleared = true;
        ForEachFighter([](CGameNpc& npc, CDisplayNpc&) { HoldBack(npc); });
        return EStep::kWaveCleared;
    }
    if (GetTimeLeft() < 1) {
        m_isTimeUp = true;
        FightMap()->stars = 0;
        return End();
    }
    if (m_areAllIn) return EStep::kNone;
    // The wave begins in the tick in which the first hero crosses its line, even if others are
    // still walking in.
    const bool hadBegun = m_hasBegun;
    LeadIn();
    return m_hasBegun && !hadBegun ? EStep::kWaveBegun : EStep::kNone;
}

CFightCourse::SLiving CFightCourse::CountLiving() {
    SLiving living;
    ForEachFighter([&](CGameNpc& npc, CDisplayNpc& figure) {
        if (!figure.IsDead()) {
            (IsOwn(npc) ? living.heroes : living.enemies) = true;
            return;
        }
        // A corpse is met at each tick until it is gone, but its drop and its star count once.
        if (!std::exchange(npc.marks.deathCounted, true)) {
            if (!IsOwn(npc)) {
                if (onEnemyFallen) onEnemyFallen(npc, figure.Position());
            } else if (npc.GetMaster() && FightMap()->stars > 1) {
                // Own fighters that have a master cost a star each, down to 1: three such deaths
                // take 3 stars to 1.
                --FightMap()->stars;
            }
        }
        const uint32_t id = npc.GetObjId();
        if (QoTime::Elapsed(npc.GetDeathTime(), GetLocalMSecond()) <= kCorpseTime) return;
        // The set keeps the fade from being started again at the next tick.
        if (!m_fadingIds.insert(id).second) return;
        // The action keeps the id and no pointer, since the creature may be gone when the fade
        // ends.
        figure.Run(
            engine::act::Sequence({engine::act::FadeOut(kCorpseFade), engine::act::Call([this, id] { Bury(id); })}));
    });
    return living;
}

// A skill may have revived it meanwhile.
void CFightCourse::Bury(uint32_t creatureId) {
    // Erased first, so that a creature that was revived can fade again after its next death.
    m_fadingIds.erase(creatureId);
    CGameCreature* corpse = FightMap() ? FightMap()->FindCreById(creatureId) : nullptr;
    if (!corpse) return;
    if (corpse->IsDead()) return CMap::Dismiss(*corpse);
    // The fade has made the figure invisible, and a revived one must be seen again.
    if (CDisplayNpc* figure = FightScene()->FindCreature(creatureId)) figure->SetOpacity(255);
}

// Each fighter decides by itself as soon as it has crossed its side's line.
void CFightCourse::LeadIn() {
    const float width = engine::ScreenSize().width;
    const float ownLine = GetLine("selfpos");
    const float enemyLine = width + GetLine("enemypos");
    // Stays true only if no living fighter was still switched off, so the last one's arrival shows
    // one tick later. From then on Tick skips this method.
    m_areAllIn = true;
    ForEachFighter([&](CGameNpc& npc, CDisplayNpc&) {
        if (!npc.GetAI() || !npc.GetAI()->switchedOff || npc.IsDead()) return;
        m_areAllIn = false;
        // With a width of 960 and an enemypos of -100, enemies walk left until they are at 860 or
        // less.
        if (IsOwn(npc) ? npc.position.x < ownLine : npc.position.x > enemyLine) return WalkTo(npc, width / 2);
        npc.GetAI()->switchedOff = false;
        if (IsOwn(npc)) m_hasBegun = npc.marks.mayUseBigSkill = true;
    });
}

// Nobody may vanish while the player still sees them.
bool CFightCourse::HaveHeroesLeft() const {
    constexpr float kHalfFigure = 45;
    const float edge = engine::ScreenSize().width;
    bool haveLeft = true;
    ForEachFighter([&haveLeft, edge](CGameNpc& npc, CDisplayNpc& figure) {
        if (!IsOwn(npc) || figure.IsDead()) return;
        // The figure can lag behind the position in the data, so a walking figure must also be 45
        // past the edge, at 1005 for a width of 960.
        const bool isSeen = npc.Action().GetCurActionType() == ACT_MoveTo && figure.Position().x <= edge + kHalfFigure;
        if (npc.position.x <= edge || isSeen) haveLeft = false;
    });
    return haveLeft;
}

void CFightCourse::WalkOut() {
    ForEachFighter([](CGameNpc& npc, CDisplayNpc& figure) {
        if (!IsOwn(npc) || npc.IsDead() || figure.IsDead()) return;

        if (npc.GetAI()) npc.GetAI()->GoState("Idle");
        // Just the plain 100 is raised, so a hero with a changed speed keeps it, and the next tick
        // doesn't raise it again.
        if (npc.data[kAttrMoveSpeed].rate == 100) npc.data[kAttrMoveSpeed].rate = kWalkOutSpeed;
        // Skills and effects are reset when the walk starts, not at each tick of it.
        if (npc.Action().GetCurActionType() != ACT_MoveTo && npc.position.x <= engine::ScreenSize().width) {
            npc.Skills().ResetTime();
            HoldBack(npc);
            npc.Effects().ClearBattleEffect();
            WalkTo(npc, engine::ScreenSize().width + kBeyondEdge);
        }
        Recover(npc);
    });
}

void CFightCourse::Celebrate() {
    if (std::exchange(m_hasCelebrated, true)) return;
    FightScene()->ClearPendingFlies();
    ForEachFighter([](CGameNpc& npc, CDisplayNpc& figure) {
        npc.Effects().ClearBattleEffect();
        // Enemies lose their effects and flying skills, and take no pose.
        if (!IsOwn(npc)) return npc.Skills().ClearFly();
        if (npc.IsDead() || figure.IsDead()) return;
        if (npc.GetAI()) npc.GetAI()->GoState("Idle");
        npc.Action().SetPlayPose("win", true);
    });
}

void CFightCourse::BeginNextWave() {
    CMap& map = *FightMap();
    FightScene()->_RemoveBack();
    ++m_wave;
    m_hasBegun = false;
    m_areAllIn = false;
    m_isCleared = false;
    m_fadingIds.clear();
    RestartClock(map);

    map.ForEachCreature([](CGameCreature& creature) {
        CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
        // Corpses, enemies and creatures that aren't fighters all go. The living heroes alone pass
        // into the next wave.
        if (!npc || !IsOwn(*npc) || npc->IsDead()) return CMap::Dismiss(creature);
        ReturnHero(*npc);
        if (CDisplayNpc* figure = FightScene()->FindCreature(npc->GetObjId())) figure->HideHpBar();
    });
    // Waves count from 1 and pictures from 0, so wave 2 takes map[1]. With fewer pictures than
    // waves the last one stays.
    if (map.stage && m_wave <= static_cast<int>(map.stage->map.size())) {
        FightScene()->ChangeMapBackWithFrame(map.stage->map[m_wave - 1]);
    }
    // The new enemies need their figures by the next Tick, because CountLiving sees no others and
    // the wave would count as cleared.
    AddEnemyWave(map, m_wave);
}

CFightCourse::EStep CFightCourse::End() {
    // From now on Tick returns kNone, so kOver is reported once.
    m_isOver = true;
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) {
        HoldBack(npc);
        if (npc.GetAI()) npc.GetAI()->bigSkillFirst = false;
    });
    return EStep::kOver;
}
