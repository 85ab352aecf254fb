/*
 * Keeps a fighter's figure in step with its creature, which is looked up by id on each use. Init
 * must succeed first, as the rest relies on the scene and the creature's info. Tick then places
 * the figure, advances its effects, passes a stored pose end to the current action, runs that
 * action and falls back to walking or idling without one. Animation callbacks feed this path
 * between ticks. Death and freezing colours make the pose functions refuse, so their order matters
 * in Die and Revive. Growth runs in update and the choice of a row in CalcY, both outside Tick.
 */
#include "client/scene/battle/display_npc.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/core/game_client.h"
#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/display_action.h"
#include "client/scene/battle/hp_sprite.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/npc_shaders.h"
#include "client/ui/kit/ui_text.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "engine/host/screen.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr float kPoseMix = 0.2f;
constexpr float kRowSlant = 0.6f;  // so that fighters at the same point of the lane don't hide each other
constexpr float kRowSpeed = 30;    // units a second, up and down while it walks
constexpr float kRowGap = 30;      // between fighters who attack each other
constexpr float kStepBack = 60;
constexpr float kStepBackSpeed = 90;  // while it walks, and so only walks more slowly
constexpr int kMeleeRange = 300;
constexpr float kHpBarGap = 16;  // above the heads of the tall
constexpr int kEffectZ = 100;
constexpr int kBuffNameZ = 11000;
constexpr float kEnlarged = 1.5f;
constexpr float kTopMargin = 60;  // which an enlarged one keeps free, for the counters and its hat
constexpr float kEnlargeSeconds = 0.2f;
constexpr int kFirstEnlargedZ = 3000;  // above the shade of the ultimates and everybody behind it

// Lower on the screen is nearer. Two camp types stand behind or in front of all others.
int GetDepth(const SNpc& info) {
    constexpr int kBehindAll = 99;
    constexpr int kBeforeAll = 98;
    return info.type == kBehindAll ? -1200 : info.type == kBeforeAll ? 2400 : 1200;
}

// "@" before an effect's name puts it behind the figure.
std::string WithoutSign(const std::string& name) {
    return !name.empty() && name.front() == '@' ? name.substr(1) : name;
}

// In a server war the sides are relative to the player's hero. Elsewhere, or without a hero, side
// 1 is the enemy.
bool IsFoe(const CGameNpc& npc) {
    const CGameNpc* hero = npc.IsInServerWar() ? GetOrvikHero() : nullptr;
    return hero ? npc.side != hero->side : npc.side == 1;
}

}  // namespace

CDisplayNpc::CDisplayNpc(const std::string& skeletonFile, const std::string& atlasFile)
    : Skeleton(skeletonFile, atlasFile), m_shaders(std::make_unique<CNpcShaders>(*this)) {
}

// Defined here because the header only declares the classes that the unique_ptr members delete.
CDisplayNpc::~CDisplayNpc() = default;

template <class Test>
void CDisplayNpc::RemoveEffectsThat(Test test) {
    // A partition and not remove_if, which would leave unspecified values at the end, while the
    // nodes there still have to be taken off the figure. The others keep their order.
    const auto first = std::stable_partition(m_effects.begin(), m_effects.end(),
                                             [&test](const SAttachedEffect& effect) { return !test(effect); });
    std::for_each(first, m_effects.end(), [](const SAttachedEffect& effect) { effect.node->Remove(); });
    m_effects.erase(first, m_effects.end());
}

bool CDisplayNpc::Init(CMapScene& scene, CGameNpc& npc, bool boss) {
    // Without creature info nothing is set up, and a figure for which this returns false must not
    // be ticked.
    if (!npc.GetNpcInfo()) return false;
    m_scene = &scene;
    m_creatureId = npc.GetObjId();
    m_info = npc.GetNpcInfo();

    const SClientConfig::Display& display = App()->Config().display;
    const bool arena = npc.GetMap() && npc.GetMap()->type == kMapOrvikArena;
    // The factors multiply: a scale of 0.5 and a bossScale of 1.5 give 0.75 outside the arena.
    m_normalSize = display.scale * (boss ? display.bossScale : 1) * (arena ? display.pvpScale : 1);
    m_size.now = m_size.to = m_normalSize;
    m_facesRight = npc.direction.x >= 0;
    ApplyScale();
    SetMix(kPoseMix);
    CascadeOpacity(true);

    // Height() is in the figure's own unscaled units, as is the position of a child. With a height
    // of 180 the bar moves up to 196 if the configured place is lower.
    const Vec2 hpPos{display.hpPos.x, std::max(display.hpPos.y, Height() + kHpBarGap)};
    m_hpBar = Add(create<CHpSprite>(IsFoe(npc)), At(hpPos).Z(1));
    SetHpBar(npc.data.GetNowHpRate() * 100, true);
    Every(1, &CDisplayNpc::CalcY);
    return true;
}

void CDisplayNpc::UnInit() {
    RemoveAction(ACT_None);
    RemoveEffectsThat([](const SAttachedEffect&) { return true; });
}

// The result can be null at any time after the creature has left, so it should be fetched anew and
// not stored.
CGameNpc* CDisplayNpc::GetNpc() const {
    return FindNpc(m_creatureId);
}

Vec2 CDisplayNpc::GetBodyPos(std::string_view bone) const {
    const std::optional<Vec2> local = BonePosition(bone);
    return local ? ToParentSpace().Apply(*local) : Position();
}

// The box stands on the feet and is centred on them. With a clickX of 80 and the figure at 500 it
// reaches from 460 to 540, whatever the figure's current scale.
bool CDisplayNpc::CheckClick(Vec2 point) const {
    const Vec2 place = Position();
    return Rect{place.x - m_info->clickX / 2, place.y, m_info->clickX, m_info->clickY}.Contains(point);
}

void CDisplayNpc::Tick(uint32_t ms) {
    const float seconds = static_cast<float>(ms) / 1000;
    // The actions removed since the last tick are destroyed here, when none of their methods can
    // still be running in this figure.
    m_endedActions.clear();
    UpdatePos(seconds);
    TickEffects(seconds);
    m_shaders->SetTime();
    // A time left of 0 means that no timer runs, so a rate that was set with 0 ms stays until
    // ClearModelRate.
    if (m_modelRateLeft > 0 && (m_modelRateLeft -= static_cast<int32_t>(ms)) <= 0) {
        m_modelRate = 1;
        Grow(m_shrinkSeconds);
    }

    if (!m_endedPose.empty()) {
        // Cleared before the call: OnPoseEnd may start the next pose, and its start event would
        // take a name left here for a broken pose and report the same end again.
        m_endedPose.clear();
        if (m_action) m_action->OnPoseEnd();
    }
    if (m_action) m_action->Tick();
    if (m_action && !m_action->IsActive()) RemoveAction(ACT_None);

    if (!m_dead && !App()->Clocks().IsSkillPaused()) {
        if (!m_action) FollowWalk();
        // This also fills the gap after a pose has been stopped. PlayPose still refuses it while
        // the figure is frozen.
        if (Current().empty()) PlayPose(GetCurActionType() == ACT_MoveTo ? "move" : "idle", true, 1);
    }
    if (m_hpBar) m_hpBar->Tick(ms);
}

// A walk may have begun while it showed a big skill, or have been replaced before it began.
void CDisplayNpc::FollowWalk() {
    const CGameNpc* npc = GetNpc();
    const CAction* action = npc ? npc->Action().GetCurAction() : nullptr;
    if (action && action->type == ACT_MoveTo && action->initialised && action->running) {
        // AddAction needs a real action. A walk has an entry in the table that always makes one,
        // so the result isn't checked here.
        AddAction(CDisplayAction::CreateFor(*action, *m_scene, *this));
    } else {
        StopPose("move");
    }
}

// Place and size.

void CDisplayNpc::UpdatePos(float seconds) {
    const CGameNpc* npc = GetNpc();
    // A dead creature's figure stays where it fell.
    if (!npc || npc->IsDead()) return;
    // Has to come before the position is set, which uses both offsets.
    _CheckOffset(seconds);
    const float y = static_cast<float>(m_scene->GetGroundY()) + m_offsetY;
    SetPosition({npc->position.x + RowLean() + m_offsetX, y});

    static int s_enlargedZ = kFirstEnlargedZ;
    const int z = m_enlarged ? ++s_enlargedZ : GetDepth(*m_info) - static_cast<int>(y);
    if (z != Z()) SetZ(z);
    // The comparison with 0 binds tighter than ==, so this asks whether the figure already faces
    // the way its creature does. A direction of 0 counts as right, as in Init.
    if (m_facesRight == npc->direction.x >= 0) return;
    m_facesRight = !m_facesRight;
    ApplyScale();
}

// Only the steps between those who strike at one foe part it from where the rules have it. It makes up for them as soon
// as it walks or waits without a foe at hand.
void CDisplayNpc::_CheckOffset(float seconds) {
    const auto glide = [seconds](float& offset, float target, float speed) {
        // Moves at most one step and never past the target: from 0 towards 60 at a speed of 90, a
        // tick of 0.1 seconds gives 9.
        offset = std::clamp(target, offset - seconds * speed, offset + seconds * speed);
    };
    const bool walks = GetCurActionType() == ACT_MoveTo;
    // The row changes only during a walk, so a standing fighter doesn't slide up or down.
    if (walks) glide(m_offsetY, m_targetOffsetY, kRowSpeed);
    if (m_offsetX == 0 && m_targetOffsetX == 0) return;
    if (IsAtFoe()) return glide(m_offsetX, m_targetOffsetX, walks ? kStepBackSpeed : kRowSpeed);
    m_targetOffsetX = 0;
    // During a skill or any other action the figure keeps its distance, so that it doesn't slide
    // while it strikes.
    if (!walks && GetCurActionType() != ACT_None) return;
    auto speed = static_cast<float>(m_info->moveSpeed);
    // On a retreat the figure is ahead of its creature. They arrive together, or it would tread on the spot meanwhile.
    CAction* action = GetNpc()->Action().GetCurAction();
    const auto* walk = action ? action->As<CActionMoveTo>() : nullptr;
    const float way = walk && walk->hasTarget ? static_cast<float>(walk->targetX) - GetNpc()->position.x : 0;
    // With an offset of 60 and 120 still to go in the same direction, the offset shrinks at half
    // the speed and reaches 0 as the creature arrives. An offset larger than the way shrinks at
    // full speed.
    if (way * m_offsetX > 0) speed *= std::min(m_offsetX / way, 1.0f);
    glide(m_offsetX, 0, speed);
}

bool CDisplayNpc::IsAtFoe() const {
    const CDisplayNpc* foe = MeleeFoe();
    const CGameNpc* other = foe ? foe->GetNpc() : nullptr;
    // MeleeFoe returns null without a creature, so a foe here proves that GetNpc() isn't null.
    return other && std::abs(other->position.x - GetNpc()->position.x) <= kMeleeRange;
}

float CDisplayNpc::RowLean() const {
    return m_offsetY * kRowSlant;
}

// Null while the user steers the fighter, if its default skill reaches further than kMeleeRange,
// and if the target is missing, dead or without a figure.
const CDisplayNpc* CDisplayNpc::MeleeFoe() const {
    CGameNpc* npc = GetNpc();
    if (npc && npc->GetAI() && npc->GetAI()->IsUserMoving()) return nullptr;
    if (!npc || npc->Skills().UseSkill_MaxRange(npc->Skills().GetDefaultSkill()) > kMeleeRange) return nullptr;
    const CGameCreature* foe = npc->GetCurrTar();
    return foe && !foe->IsDead() ? m_scene->FindCreature(foe->GetObjId()) : nullptr;
}

// Melee fighters move to the row of their foe. Several attackers of the same foe spread over the rows around it, each a
// step behind the one before, who would otherwise hide them.
void CDisplayNpc::CalcY(float /*seconds*/) {
    const CDisplayNpc* foe = App() ? MeleeFoe() : nullptr;
    if (!foe) return;
    const auto [lowestRow, highestRow] =
        std::minmax_element(CGsCfg::CrePosOffsetY.begin(), CGsCfg::CrePosOffsetY.end());
    const float lowest = std::max(foe->m_offsetY - kRowGap, static_cast<float>(*lowestRow));
    const float highest = std::min(foe->m_offsetY + kRowGap, static_cast<float>(*highestRow));
    int below = 0;
    int others = 0;
    for (const CDisplayNpc* other : m_scene->Figures()) {
        // Only living figures with the same foe count, so each attacker works out its own share
        // from the same group.
        if (other == this || other->m_dead || other->MeleeFoe() != foe) continue;
        ++others;
        // The id breaks ties between equal rows. Without it, attackers on one row would all get
        // the same rank and stay on top of each other.
        if (std::pair(other->m_offsetY, other->m_creatureId) < std::pair(m_offsetY, m_creatureId)) ++below;
    }
    const bool isLeft = Position().x < foe->Position().x;
    // Away from the foe on either side. The first attacker keeps its place, and the next two stand
    // 60 and 120 further back.
    if (!GetNpc()->IsInServerWar()) m_targetOffsetX = (isLeft ? -kStepBack : kStepBack) * static_cast<float>(below);
    // A single attacker just moves into the allowed band. Three of them with a band from -30 to 30
    // get -30, 0 and 30.
    m_targetOffsetY = others == 0 ? std::clamp(m_offsetY, lowest, highest)
                                  : Mix(lowest, highest, static_cast<float>(below) / static_cast<float>(others));
}

void CDisplayNpc::ChangeModelRate(float rate, int32_t ms, float growSeconds, float shrinkSeconds) {
    m_modelRate = rate;
    m_modelRateLeft = ms;
    m_shrinkSeconds = shrinkSeconds;
    Grow(growSeconds);
}

void CDisplayNpc::ClearModelRate() {
    if (m_modelRate == 1) return;
    // Lets the timer run out with the next tick, which resets the rate and shrinks the figure in
    // the same way as a normal expiry.
    m_modelRateLeft = 1;
    m_shrinkSeconds = kEnlargeSeconds;
}

void CDisplayNpc::SetEnlarged(bool on) {
    if (std::exchange(m_enlarged, on) != on) Grow(kEnlargeSeconds);
}

void CDisplayNpc::Grow(float seconds) {
    // Starts from the size that is visible now, so a change in the middle of another one doesn't
    // jump.
    m_size.from = m_size.now;
    m_size.to = m_normalSize * m_modelRate;
    if (m_enlarged) {  // a boss has less room to grow
        const float room = ScreenSize().height - kTopMargin - Position().y;
        // The size that just fits the screen, but never less than the normal target and at most
        // 1.5 times it. On a screen 720 high, a figure at 300 has 360 left; with a height of 300
        // that allows 1.2.
        m_size.to = std::clamp(room / Height(), m_size.to, m_size.to * kEnlarged);
    }
    m_size.seconds = seconds;
    m_size.elapsed = 0;
    StartUpdates();
}

void CDisplayNpc::update(float seconds) {
    m_size.elapsed += seconds;
    // A duration of 0 gives 1 at once and never divides by zero.
    const float share = m_size.elapsed < m_size.seconds ? m_size.elapsed / m_size.seconds : 1;
    m_size.now = Mix(m_size.from, m_size.to, share);
    ApplyScale();
    if (share == 1) StopUpdates();
}

void CDisplayNpc::ApplyScale() {
    // The art faces left, so a figure that looks right is mirrored by a negative width.
    SetScale({m_facesRight ? -m_size.now : m_size.now, m_size.now});
}

// Poses.

bool CDisplayNpc::PlayPose(const std::string& name, bool loops, float speed) {
    // A loop that already plays isn't started over, but a pose that plays once is. Callers that
    // need a pose end must look at the result, as a refused pose sends none.
    if (m_dead || IsFrozen() || name.empty() || (loops && IsCurPose(name))) return false;
    if (!Play(name, loops)) return false;
    SetTrackSpeed(speed);
    return true;
}

bool CDisplayNpc::PlayPoseInTime(const std::string& name, int ms, bool loops) {
    // A pose of 1.2 seconds that has to fit into 600 ms runs at 1200 / 600 = 2. A pose of unknown
    // length gets the normal speed.
    const float seconds = Duration(name).value_or(0);
    return ms > 0 && PlayPose(name, loops, seconds > 0 ? seconds * 1000 / static_cast<float>(ms) : 1);
}

void CDisplayNpc::StopPose(const std::string& name) {
    if (IsCurPose(name)) ClearTrack();
}

void CDisplayNpc::onAnimationStateEvent(int /*track*/, EventType type, const Event& event, int /*loopCount*/) {
    if (!App()) return;
    if (type == EventType::kStart) {
        // The action's pose has ended and another starts before a tick could report it. The action
        // is told through its flag instead, since the stored name is cleared next.
        if (!m_endedPose.empty() && m_action) m_action->OnPoseBreak();
        m_endedPose.clear();
    } else if (m_action && m_action->IsOwnPose(event.animation)) {
        if (type == EventType::kEnd) m_endedPose = event.animation;
        if (type == EventType::kEvent) m_action->OnPoseEvent(event.name);
    }
}

void CDisplayNpc::SetHalt(EHalt why, bool on) {
    // Each reason has its own bit. If both hold and the pause ends, 3 & ~1 leaves 2, and the
    // figure still stands.
    m_halts = on ? m_halts | why : m_halts & ~why;
    ApplySpeed();
}

void CDisplayNpc::ApplySpeed() {
    SetSpeed(m_halts || IsFrozen() ? 0 : 1);
}

void CDisplayNpc::AddAction(std::unique_ptr<CDisplayAction> action) {
    // The old action learns the type of the new one, so a walk that follows a walk can keep its
    // pose going.
    RemoveAction(action->GetType());
    m_action = std::move(action);
}

void CDisplayNpc::RemoveAction(int nextType) {
    if (!m_action) return;
    // An end that belongs to the removed action must not reach the next one.
    m_endedPose.clear();
    // Moved before Uninit, so m_action is already empty while Uninit changes poses, and their
    // events go to no action. The object itself stays alive, because this call may come from one
    // of its own methods.
    m_endedActions.push_back(std::move(m_action));
    m_endedActions.back()->Uninit(nextType);
}

void CDisplayNpc::ShutdownAction() {
    if (m_action) m_action->Shutdown();
}

int CDisplayNpc::GetCurActionType() const {
    return m_action ? m_action->GetType() : ACT_None;
}

void CDisplayNpc::Die() {
    if (m_dead) return;
    m_colors.clear();  // a frozen one falls too
    ShowColor(kWhite);
    PlayPose("dead", false, 1);
    // Set after the pose, which PlayPose would refuse for a dead figure.
    m_dead = true;
    SetHpBar(0, false);
}

void CDisplayNpc::Revive() {
    // Comes first, or the pose would be refused and the bar would show 0.
    m_dead = false;
    RemoveEffectsThat([](const SAttachedEffect& effect) { return effect.buffId == 0; });
    PlayPose("win", false, 1);
    UpdateHpBar();
}

// Effects.

bool CDisplayNpc::AddEffect(const std::string& name, bool loops, const std::string& bone, bool replaces, int buffId) {
    const std::string plainName = WithoutSign(name);
    // Happens before the new effect is created, so the old one is gone even if that fails.
    if (replaces) RemoveEffectsThat([&](const SAttachedEffect& effect) { return effect.name == plainName; });
    const Ref<CSpriteEffect> effect = CSpriteEffect::CreateInstance(plainName);
    if (!effect) return false;
    effect->Play(loops, 1, true);
    const int z = plainName == name ? kEffectZ : -kEffectZ;
    // Without that bone the effect sits at half the figure's height.
    Add(effect, At(BonePosition(bone).value_or(Vec2{0, Height() / 2})).Z(z));
    m_effects.push_back({plainName, effect, buffId});
    return true;
}

void CDisplayNpc::ShutdownEffect(const std::string& name) {
    const std::string plainName = WithoutSign(name);
    for (const SAttachedEffect& effect : m_effects) {
        // Only asks the effect to end. The list isn't changed here; TickEffects removes the node
        // once it reports that it has shut down.
        if (effect.name == plainName) effect.node->Shutdown();
    }
}

void CDisplayNpc::TickEffects(float seconds) {
    for (const SAttachedEffect& effect : m_effects) effect.node->Tick(seconds);
    RemoveEffectsThat([](const SAttachedEffect& effect) { return effect.node->IsShutdown(); });
}

// The model waits for this with the victim's flinch.
void CDisplayNpc::OnAction(uint32_t attackerId, const SReleaseParam* param, const SActionResult& result) {
    if (!param) return;
    // The model gets misses too. Only the look and the sound below depend on a hit.
    if (CGameNpc* npc = GetNpc()) npc->Action().OnAction(attackerId, result);
    if (!result.hit) return;
    const SPhaseLook& look = param->hitLook;
    if (look.link == "ground") {
        m_scene->AddAreaEffect({look.effect, Position(), param->sceneEffectDown, false, !m_facesRight});
    } else {
        AddEffect(look.effect, false, look.link);
    }
    if (!look.music.empty()) App()->Sound().PlayEffectMusic(look.music);
}

void CDisplayNpc::OnBuffer(const CEffectClass& effect) {
    if (!effect.name.empty()) ShowBuffName(effect.name, effect.param.benefit == kBenefitFriendly);
    constexpr std::string_view kColorSign = "color:";
    const std::string& look = effect.graphEffect;
    if (look.compare(0, kColorSign.size(), kColorSign) != 0) {
        // Replaces an effect of the same name, so a renewed buff doesn't pile up copies. The id
        // lets ShutdownBuff find it.
        AddEffect(look, true, effect.graphEffectLink, true, effect.id);
        return;
    }
    std::vector<int> parts;
    qo_lib::SplitString(look.substr(kColorSign.size()), parts, ",", true);
    // Needs red, green and blue; alpha and the freeze mark may be left out. "color:0,128,300"
    // becomes 0, 128, 255 at full opacity without freezing, and "color:100,100,255,200,1" has an
    // alpha of 200 and freezes.
    if (parts.size() < 3) return;
    const auto part = [&parts](size_t i, int other) {
        return static_cast<uint8_t>(std::clamp(i < parts.size() ? parts[i] : other, 0, 255));
    };
    AddColor(effect.id, {part(0, 0), part(1, 0), part(2, 0), part(3, 255)}, part(4, 0) != 0);
}

// On the layer, since a figure that looks to the right is mirrored.
void CDisplayNpc::ShowBuffName(const std::string& name, bool helps) {
    constexpr Color kHelp{51, 255, 153};
    constexpr Color kHarm{255, 128, 96};
    constexpr float kHeight = 60;
    constexpr float kRise = 100;
    Rise(*m_scene, MakeRisingText(name, helps ? kHelp : kHarm, "res/font/font_green.fnt"),
         At(Position() + Vec2{0, kHeight}).Z(kBuffNameZ), {0, kRise});
}

void CDisplayNpc::AddColor(int effectId, Color color, bool freezes) {
    m_colors[effectId] = {color, freezes};
    ShowColor(color);
}

void CDisplayNpc::DelColor(int effectId) {
    // Goes back to the remaining colour with the lowest id, or to white. An id without a colour
    // changes nothing.
    if (m_colors.erase(effectId)) ShowColor(m_colors.empty() ? kWhite : m_colors.begin()->second.color);
}

void CDisplayNpc::ShutdownBuff(int effectId) {
    DelColor(effectId);
    for (const SAttachedEffect& effect : m_effects) {
        if (effect.buffId == effectId) effect.node->Shutdown();
    }
}

void CDisplayNpc::ShowColor(Color color) {
    SetColor(color);
    SetOpacity(color.a);
    // Whether the figure is frozen follows from m_colors, so callers change the map first and then
    // come here to stop it or let it move.
    ApplySpeed();
}

bool CDisplayNpc::IsFrozen() const {
    return std::any_of(m_colors.begin(), m_colors.end(), [](const auto& entry) { return entry.second.freezes; });
}

// Numbers and hit points.

Vec2 CDisplayNpc::NumberPlace() const {
    constexpr float kAboveHead = 30;
    // Height() ignores the scale, so the current size is multiplied in, and the numbers also clear
    // the head of an enlarged figure.
    return Position() + Vec2{0, Height() * m_size.now + kAboveHead};
}

void CDisplayNpc::SetHpBar(float percent, bool keepHidden) {
    if (m_hpBar) m_hpBar->SetPct(percent, keepHidden);
}

void CDisplayNpc::UpdateHpBar() {
    const CGameNpc* npc = GetNpc();
    // If the creature is gone, the bar keeps its last value.
    if (npc) SetHpBar(m_dead ? 0 : npc->data.GetNowHpRate() * 100, false);
}

void CDisplayNpc::HideHpBar() {
    if (m_hpBar) m_hpBar->Hide();
}
