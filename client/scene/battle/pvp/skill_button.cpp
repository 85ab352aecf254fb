/*
 * Makes the buttons that cast the arena hero's skills. A tap goes to CanRelease, which casts once
 * and tells the player why it failed, while a repeating button tries a cast in each frame through
 * Press and ClickAtt as long as it is held. Apart from the touches, a timer runs CheckUseSkill to
 * show whether the skill is ready, in the way that the button's look demands. The button keeps
 * only the skill's id and looks up the hero and the skill each time, since either may be missing.
 */
#include "client/scene/battle/pvp/skill_button.h"

#include <utility>

#include "client/data/file_names.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/ui/framework/marks.h"
#include "client/ui/kit/shader_effect.h"
#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/pictures/progress.h"

using namespace engine;

namespace {

constexpr float kCheckSeconds = 0.1f;
constexpr float kTellSeconds = 2;  // in which quick taps are refused without a word
constexpr float kPressedScale = 0.9f;

// Only the middle of the picture is kept, without its frame.
constexpr char kCircle[] = R"(
    uniform vec2 pos, usesize, allsize;
    void main() {
        float distance = length((v_uv * allsize - pos) / usesize - 0.5);
        gl_FragColor = texture2D(u_texture, v_uv) * v_color * smoothstep(0.45, 0.43, distance);
    })";

Ref<Node> MakeFace(const CSkillInstance& skill) {
    const Ref<Sprite> ground = create<Sprite>("decorate_22.png");
    auto& icon = ground->Put<CShaderSprite>(At(ground->Middle()), skill.GetSkillClass()->icon);
    icon.setShaderGlslStr(kCircle);
    return ground;
}

bool Cast(CGameNpc& hero, CSkillInstance& skill) {
    const auto isInReach = [&](const SGameTarget& target) {
        const SReleaseParam& param = skill.GetSkillClass()->param;
        const int range = hero.Skills().UseSkill_MaxRange(&skill);
        return CReleaseAction::CheckTarget(hero, target, param, range, &hero.Skills().errorText, 0);
    };
    // The server would refuse a target out of reach, and the hero would stand still for nothing.
    CSkillOperator_Clt& skills = *SkillSystem_Shared()->GetOperator();
    SGameTarget target;
    // The order matters: ReturnTarget fills in the target that the other steps examine, and the
    // skill is only used when all checks have passed. The check of the reach is given errorText
    // for its reason, which CanRelease reads afterwards.
    return ReturnTarget(&hero, &skill, target) && skills.CheckUseSkill(&hero, &skill, target, 0, 0) &&
           isInReach(target) && skills.UseSkill(&hero, &skill, target, false);
}

}  // namespace

CGamePvPSkill::CGamePvPSkill(const Ref<Node>& face, const CSkillInstance& skill, ELook look)
    : Node(face->GetSize()),
      m_skillId(skill.id),
      m_look(look),
      m_face(*Add(face, At(Middle()).Anchor(kMiddle))),
      m_shade(m_face.Put<Progress>(At(m_face.Middle()).Z(2), "decorate_103.png", Progress::Fill::kAnticlockwise)) {
    SetAnchor(kMiddle);
    // The shade is fitted to the face, which can be an icon or a whole portrait.
    m_shade.SetScale(Width() / m_shade.Width());
    // Such a button starts dark and stays so until the first check finds the skill ready.
    if (look == ELook::kShades) m_shade.SetPercent(Gauge::kFull);
    if (look != ELook::kPlain) Every(kCheckSeconds, &CGamePvPSkill::CheckUseSkill);

    TouchListener& listener = ListenToTouches();
    listener.swallows = true;
    listener.began = [this](Touch& touch) {
        if (!IsHit(touch.point)) return false;
        // A tap is only taken when the cast succeeds. Otherwise the touch is left to whatever lies
        // behind the button.
        if (!m_repeats) return CanRelease();
        Press(true);
        return true;
    };
    listener.moved = [this](Touch& touch) {
        // Sliding off the button releases it, and sliding back doesn't press it again. That takes
        // a new touch.
        if (!IsHit(touch.point)) Press(false);
    };
    listener.ended = listener.cancelled = [this](Touch&) { Press(false); };
}

Ref<CGamePvPSkill> CGamePvPSkill::CreatePvPSkillIcon(const CSkillInstance& skill, ELook look) {
    return create<CGamePvPSkill>(MakeFace(skill), skill, look);
}

void CGamePvPSkill::Repeat() {
    m_repeats = true;
}

// The face alone changes its size, so that a finger at the edge stays on the button.
void CGamePvPSkill::Press(bool on) {
    // The end of a touch calls this for buttons that don't repeat as well, and they have nothing
    // to undo.
    if (!m_repeats) return;
    m_isHeld = on;
    m_face.SetScale(on ? kPressedScale : 1);
    on ? EveryFrame(&CGamePvPSkill::ClickAtt) : StopTimer(&CGamePvPSkill::ClickAtt);
}

bool CGamePvPSkill::IsStriking() const {
    const CGameNpc* hero = m_isHeld ? GetOrvikHero() : nullptr;
    return hero && CanReachFoe(*hero, hero->Skills().UseSkill_MaxRange(hero->Skills().FindSkill(m_skillId)));
}

void CGamePvPSkill::ClickAtt(float /*seconds*/) {
    CGameNpc* hero = GetOrvikHero();
    CSkillInstance* skill = hero ? hero->Skills().FindSkill(m_skillId) : nullptr;
    if (!skill || hero->charmCount) return;
    // While walking, the hero only attacks foes within reach.
    const bool isWalking = hero->Action().GetCurActionType() == ACT_MoveTo;
    // A hero who isn't walking tries in any case, and Cast refuses a target out of reach.
    if (!isWalking || IsStriking()) Cast(*hero, *skill);
}

bool CGamePvPSkill::CanRelease() {
    CGameNpc* hero = GetOrvikHero();
    CSkillInstance* skill = hero ? hero->Skills().FindSkill(m_skillId) : nullptr;
    if (!skill || hero->charmCount) return false;
    // ClickAtt also casts and may leave a text here, which would otherwise be shown as the reason
    // for this failure.
    hero->Skills().errorText.clear();
    if (Cast(*hero, *skill)) return true;
    if (!hero->Skills().errorText.empty() && !HasActions()) {
        GetUser()->SysMsg(hero->Skills().errorText, kSysMsgCenter);
        // The wait serves as a timer: HasActions is true while it runs, and failures in that time
        // stay silent.
        Run(act::Wait(kTellSeconds));
    }
    return false;
}

void CGamePvPSkill::CheckUseSkill(float /*seconds*/) {
    CGameNpc* hero = GetOrvikHero();
    CSkillInstance* skill = hero ? hero->Skills().FindSkill(m_skillId) : nullptr;
    if (!skill) return;
    if (m_look == ELook::kSweeps) return ShowCoolDown(*hero, *skill);
    const bool isReady = GetLocalMSecond() >= skill->coolDownEnd && !hero->IsDead() &&
                         hero->data.fury >= hero->Skills().UseSkill_UseFury(skill);
    // The two looks work in opposite ways: flames appear when the skill is ready, while the shade
    // covers the button when it isn't.
    m_look == ELook::kBurns ? Burn(isReady) : m_shade.SetPercent(isReady ? 0 : Gauge::kFull);
}

void CGamePvPSkill::ShowCoolDown(CGameNpc& hero, CSkillInstance& skill) {
    const uint32_t now = GetLocalMSecond();
    const int32_t length = hero.Skills().UseSkill_CDTime(&skill);
    // The first test keeps the unsigned subtraction from wrapping around, the second prevents a
    // division by zero. With 3000 ms left of 12000, the shade covers 25 percent.
    if (now < skill.coolDownEnd && length > 0) {
        m_shade.SetPercent(100.0f * static_cast<float>(skill.coolDownEnd - now) / static_cast<float>(length));
        m_wasCooling = true;
        return;
    }
    m_shade.SetPercent(0);
    // The flash marks the moment when a cooldown ends. The exchange clears the flag, so it plays
    // once, and not at all for a skill that was ready from the start.
    if (!std::exchange(m_wasCooling, false)) return;
    // The effect is loaded at the first use and played again later. If loading fails, the next
    // cooldown tries once more.
    if (!m_flash) m_flash = Add(Armature::FromFile(GetTeXiaoName("CDshanxian")), At(Middle()).Z(3));
    if (m_flash) m_flash->Play("shanxian", Armature::Loop::kOnce);
}

void CGamePvPSkill::Burn(bool on) {
    if (on && !m_flames) m_flames = AddEffect(*this, GetTeXiaoName("nuqi"), "Animation2", At(Middle()).Z(998));
    // While nothing changes, the check ends here, so the flames aren't resumed or paused again at
    // each call.
    if (!m_flames || on == m_flames->IsVisible()) return;
    m_flames->SetVisible(on);
    on ? m_flames->Resume() : m_flames->Pause();
}
