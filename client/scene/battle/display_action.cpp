/*
 * Turns a creature's action into what its figure shows: poses, attached and area effects, sound
 * and the moment of the hit. CreateFor picks the class from a table by action type, and the figure
 * then drives the object through Tick, which calls Begin once and Continue afterwards. Pose ends
 * and pose events come back from the figure and move a skill phase on, from the start pose to the
 * main one or from the launch to its strike. The figure drops an action once End has been called,
 * and calls Uninit on whatever it removes.
 */
#include "client/scene/battle/display_action.h"

#include <utility>
#include <vector>

#include "client/core/game_client.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/held_events.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/release/release_action.h"
#include "common/battle/skill/skill.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/npc_table.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"

namespace {

// Null for a release that isn't a skill and for an unknown skill id. The pointer leads into the
// skill class itself, so it is valid as long as that class is.
const SReleaseParam* FindReleaseParam(int releaseKind, uint32_t skillId) {
    const CSkillClass* skill = releaseKind == kReleaseSkill ? SkillSystem_Shared()->GetSkillClass(skillId) : nullptr;
    return skill ? &skill->param : nullptr;
}

class CMoveToAction : public CDisplayAction {
public:
    CMoveToAction(const CAction& action, CMapScene& scene, CDisplayNpc& figure)
        : CDisplayAction(action, scene, figure) {}

    void Shutdown() override { End(); }
    void Uninit(int nextType) override {
        if (nextType != ACT_MoveTo) m_figure.StopPose("move");  // otherwise it walks on without a break
    }

private:
    void Begin() override {
        // Refused when the loop of a previous walk still plays, since Uninit leaves it running for
        // the next walk. That does no harm: the speed check asks for the figure's current pose and
        // not for this action's own one.
        Play("move", true);
        _CheckSpeed();
    }
    void Continue() override { _CheckSpeed(); }

    // Runs on every tick, so a creature that speeds up or slows down keeps its steps in time with
    // the ground. A move speed of 1 with a modelSpeed of 500 plays the pose at 1 * 1000 / 500 = 2.
    // Without the test for the current pose, another pose would get the walk's speed.
    void _CheckSpeed() {
        const CGameNpc* npc = m_figure.GetNpc();
        const SNpc* info = npc ? npc->GetNpcInfo() : nullptr;
        if (!info || info->modelSpeed <= 0 || !m_figure.IsCurPose("move")) return;
        m_figure.SetTrackSpeed(npc->GetMoveSpeed() * 1000 / static_cast<float>(info->modelSpeed));
    }
};

class CPlayPoseAction : public CDisplayAction {
public:
    CPlayPoseAction(const CActionPlayPose& action, CMapScene& scene, CDisplayNpc& figure)
        : CDisplayAction(action, scene, figure), m_wanted(action.pose), m_loops(action.loop) {}

    void Shutdown() override { End(); }
    void OnPoseEnd() override { End(); }

private:
    void Begin() override { Play(m_wanted, m_loops); }

    // A copy, because the model's action may be gone before Begin runs.
    const std::string m_wanted;
    const bool m_loops;
};

// A phase of a skill, with the looks that its row gives it.
class CReleaseDisplay : public CDisplayAction {
public:
    CReleaseDisplay(const CAction& action, const SReleaseParam& param, CMapScene& scene, CDisplayNpc& figure)
        : CDisplayAction(action, scene, figure), m_param(param) {}

    const SReleaseParam* GetReleaseParam() const override { return &m_param; }

protected:
    // The failure text is a format with one %s for the effect's name. The sound plays even if the
    // effect could not be added.
    void ShowEffect(const SPhaseLook& look, bool loops, const char* failure) {
        if (!look.effect.empty() && !m_figure.AddEffect(look.effect, loops, look.link)) {
            qo_lib::qoLog().Error(failure, look.effect.c_str());
        }
        if (!look.music.empty()) App()->Sound().PlayEffectMusic(look.music);
    }

    // In the row of the figure. An effect on the ground has its middle there, any other one its foot.
    uint32_t AddSceneEffect(int x, bool loops, std::function<void()> strike) {
        SAreaEffect effect{m_param.sceneEffect, {static_cast<float>(x), m_figure.Position().y}};
        effect.below = m_param.sceneEffectDown;
        effect.stands = !effect.below;
        effect.flipped = m_figure.FacesLeft();
        effect.loops = loops;
        effect.strike = std::move(strike);
        return m_scene.AddAreaEffect(effect);
    }

    // A reference into the skill's data and not into the action, so it outlives the action but not
    // the skill class.
    const SReleaseParam& m_param;
};

// The preparation: a start, and then a pose for as long as it takes.
class CPrePoseAction : public CReleaseDisplay {
public:
    using CReleaseDisplay::CReleaseDisplay;

    void Shutdown() override { End(); }
    // Ends the effect of the main pose, which may otherwise outlast the preparation.
    void Uninit(int /*nextType*/) override { m_figure.ShutdownEffect(m_param.playLook.effect); }
    void OnPoseEnd() override {
        // The flag is cleared before PlayOn, so just the end of the start pose leads on. When the
        // main pose ends, nothing happens here, and the action waits for Shutdown or for its
        // replacement.
        if (std::exchange(m_starts, false)) PlayOn();
    }

protected:
    virtual void PlayOn() {
        Play(m_param.playLook.pose, false);
        ShowEffect(m_param.playLook, false, "Prepose pre effect error: %s.");
    }

private:
    void Begin() override {
        // A skill without a start pose, or a figure that refuses it, goes straight to the main
        // pose. No pose end would come to lead there.
        if (!Play(m_param.startLook.pose, false)) return PlayOn();
        m_starts = true;
        ShowEffect(m_param.startLook, false, "Prepose pre start effect error: %s.");
    }

    bool m_starts = false;
};

// The channel, which loops until the skill ends. Its damage is shown immediately.
class CLeadAction : public CPrePoseAction {
public:
    CLeadAction(const CActionRelease& action, const SReleaseParam& param, CMapScene& scene, CDisplayNpc& figure)
        : CPrePoseAction(action, param, scene, figure), m_targetX(Truncate(action.faceToX)) {}

    void Shutdown() override {
        // The figure goes idle by itself only when no pose is current, and the looping channel
        // pose would never leave that gap.
        m_figure.PlayPose("idle", true, 1);
        End();
    }
    void Uninit(int nextType) override {
        CPrePoseAction::Uninit(nextType);
        // The id is set to 0 as it is handed over, so the same effect can't be removed twice. It
        // is still 0 if the channel was broken off during its start pose.
        m_scene.RemoveAreaEffect(std::exchange(m_areaEffectId, 0));
    }

private:
    void PlayOn() override {
        Play(m_param.playLook.pose, true);
        ShowEffect(m_param.playLook, true, "Lead play effect %s error.");
        m_areaEffectId = AddSceneEffect(m_targetX, true, {});
    }

    const int m_targetX;
    uint32_t m_areaEffectId = 0;
};

// The release itself. Its strike comes with the "hit" event of the pose, or at the end of the pose
// if there was no such event, or immediately if no pose plays.
class CLaunchAction : public CReleaseDisplay {
public:
    CLaunchAction(const CActionRelease& action, const SReleaseParam& param, CMapScene& scene, CDisplayNpc& figure)
        : CReleaseDisplay(action, param, scene, figure),
          m_targetX(Truncate(action.faceToX)),
          m_results(action.results) {}

    void OnPoseEnd() override { Strike(); }
    void OnPoseEvent(const std::string& event) override {
        if (event == "hit") Strike();
    }

private:
    void Begin() override {
        const CGameNpc* npc = m_figure.GetNpc();
        const bool serverWar = npc && npc->IsInServerWar();
        const SPhaseLook& look = serverWar ? m_param.launchLookPvP : m_param.launchLook;
        // False for a time of 0 or less, an empty pose name, or a dead or frozen figure. No pose
        // event would follow then, so the strike has to come from here or the results would be
        // lost.
        const bool plays = PlayInTime(look.pose, serverWar ? m_param.poseTimePvP : m_param.poseTime);
        ShowEffect(look, false, "launch effect error: %s.");
        if (!plays) Strike();
    }

    // A hit can end this action and begin others, so its results are taken out first.
    void Strike() {
        // A pose with several "hit" events, or with one event and then its end, still strikes
        // once.
        if (std::exchange(m_hasStruck, true)) return;
        const uint32_t id = m_figure.GetNpcId();
        // With a missile the results aren't applied here: the held events just learn that this
        // action of this creature has let fly.
        if (m_param.HasMissile()) return m_scene.Held().OnFly(id, GetActionId());

        // Captures the scene, the row and the results but not this object, because the area effect
        // may strike after the action has been destroyed.
        const auto apply = [&scene = m_scene, id, &param = m_param, results = std::move(m_results)] {
            for (const SActionResult& result : results) scene.Held().OnAction(id, param, result);
        };
        // An id of 0 means that there is no area effect to call back, so the results are applied
        // right away. Otherwise the effect does it, and a call here as well would apply them
        // twice.
        if (!AddSceneEffect(m_targetX, false, apply)) apply();
    }

    const int m_targetX;
    std::vector<SActionResult> m_results;
    bool m_hasStruck = false;
};

// The cast is unchecked. It relies on the table to pair each action type with its own model class.
template <class Shown, class Model>
std::unique_ptr<CDisplayAction> MakeRelease(const CAction& action, CMapScene& scene, CDisplayNpc& figure) {
    const auto& release = static_cast<const Model&>(action);
    const SReleaseParam* param = FindReleaseParam(release.kind, release.skillId);
    if (!param) return nullptr;
    return std::make_unique<Shown>(release, *param, scene, figure);
}

template <class Shown, class Model>
std::unique_ptr<CDisplayAction> Make(const CAction& action, CMapScene& scene, CDisplayNpc& figure) {
    return std::make_unique<Shown>(static_cast<const Model&>(action), scene, figure);
}

// By EAction.
constexpr std::unique_ptr<CDisplayAction> (*ms_afnProcessFunction[ACT_Max])(const CAction&, CMapScene&,
                                                                            CDisplayNpc&) = {
    nullptr,
    Make<CMoveToAction, CActionMoveTo>,
    nullptr,
    nullptr,
    Make<CPlayPoseAction, CActionPlayPose>,
    MakeRelease<CPrePoseAction, CActionPrePose>,
    MakeRelease<CLeadAction, CActionLead>,
    MakeRelease<CLaunchAction, CActionLaunch>,
    nullptr,
    nullptr,
};

}  // namespace

// The caller must expect null, both from an empty slot of the table and from a release without a
// skill row.
std::unique_ptr<CDisplayAction> CDisplayAction::CreateFor(const CAction& action, CMapScene& scene,
                                                          CDisplayNpc& figure) {
    const auto make = action.type < ACT_Max ? ms_afnProcessFunction[action.type] : nullptr;
    return make ? make(action, scene, figure) : nullptr;
}

// Type and id are copied here, and subclasses likewise copy what they need from the action, since
// it must not be touched after construction.
CDisplayAction::CDisplayAction(const CAction& action, CMapScene& scene, CDisplayNpc& figure)
    : m_scene(scene), m_figure(figure), m_type(action.type), m_actionId(action.id) {
}

void CDisplayAction::Tick() {
    if (!m_active) return;
    if (!std::exchange(m_begun, true)) return Begin();
    // A pose that was replaced counts as ended, but the action hears of it here and not inside the
    // animation callback. Otherwise it could start a new pose while the figure is still changing
    // to another.
    if (std::exchange(m_poseBroken, false)) OnPoseEnd();
    // OnPoseEnd may have ended the action, and then it must not continue.
    if (m_active) Continue();
}

bool CDisplayAction::Play(const std::string& pose, bool loops) {
    if (!m_figure.PlayPose(pose, loops, 1)) return false;
    // Changes only on success. After a refusal the action still listens to its earlier pose, or to
    // none.
    m_pose = pose;
    return true;
}

bool CDisplayAction::PlayInTime(const std::string& pose, int ms) {
    if (!m_figure.PlayPoseInTime(pose, ms, false)) return false;
    m_pose = pose;
    return true;
}
