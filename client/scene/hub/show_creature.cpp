/*
 * Connects a strolling figure with the Lua script that steers it. StaticInitScript must have bound
 * the class to a script before OnCreate gives that script to a figure. From then on update reports
 * an ended pose and then the frame, until OnDestroy cuts the connection.
 */
#include "client/scene/hub/show_creature.h"

#include <cmath>
#include <utility>

#include "qo_lib/log.h"
#include "qo_lib/lua_binder.h"

using qo_lib::QoLuaVar;

bool CGameShowCreature::StaticInitScript(qo_lib::QoLuaScript& script) {
    using Self = CGameShowCreature;
    // The script's SetPosition and SetScale lead to the variants that also set the depth and keep
    // the mirroring.
    const qo_lib::QoLuaMethod<Self> methods[] = {
        {"GetShowId", &Self::GetShowId},         {"PlayPose", &Self::PlayPose},
        {"GetCurPose", &Self::GetCurPose},       {"SetPosition", &Self::SetShowPosition},
        {"GetPositionX", &Self::GetPositionX},   {"GetPositionY", &Self::GetPositionY},
        {"SetScale", &Self::SetShowScale},       {"SetDir", &Self::SetDir},
        {"GetParamTable", &Self::GetParamTable}, {"SetParamTable", &Self::SetParamTable},
    };
    return qo_lib::QoLuaClassBinder<Self>::Init(script, methods);
}

template <class... Arguments>
void CGameShowCreature::Tell(const char* function, const char* signature, Arguments... arguments) {
    if (!m_script) return;
    // Several heroes share one script, so "this" is set anew before each call.
    m_script->Set("this", QoLuaVar(this));
    if (const char* error = m_script->Call(function, signature, arguments...)) {
        qo_lib::qoLog().Error("CGameShowCreature %s error : %s", function, error);
    }
}

void CGameShowCreature::OnCreate(qo_lib::QoLuaScript& script, int showId) {
    constexpr float kFadeSeconds = 0.2f;
    m_script = &script;
    m_showId = showId;
    SetMix(kFadeSeconds);
    SetDir(m_direction);
    Tell("OnCreate", "");
    // Updates start last, so the script's OnCreate comes before the first Tick.
    StartUpdates();
}

void CGameShowCreature::OnDestroy() {
    Tell("OnDestroy", "");
    m_script = nullptr;
}

void CGameShowCreature::update(float seconds) {
    // The name is taken out before the script runs. A pose that ends during OnPoseEnd is thus
    // stored for the next frame and not wiped.
    if (!m_endedPose.empty()) Tell("OnPoseEnd", "s", std::exchange(m_endedPose, {}).c_str());
    Tell("Tick", "f", double{seconds});
}

// A pose that is replaced ends before the new one becomes the current one.
void CGameShowCreature::onAnimationStateEvent(int /*track*/, EventType type, const Event&, int /*loopCount*/) {
    // GetCurPose is empty from here until PlayPose succeeds again.
    if (type == EventType::kEnd) m_endedPose = std::exchange(m_pose, {});
}

bool CGameShowCreature::PlayPose(const char* name, bool loops) {
    if (!name || !Play(name, loops)) return false;
    m_pose = name;
    return true;
}

void CGameShowCreature::SetShowPosition(int x, int y) {
    constexpr int kFrontZ = 1000;
    SetPosition({static_cast<float>(x), static_cast<float>(y)});
    // At y 200 the z is 800, at y 350 it is 650, so the lower hero covers the higher one.
    SetZ(kFrontZ - y);
}

void CGameShowCreature::SetShowScale(double scale) {
    SetScale(static_cast<float>(scale));
    // The uniform scale has wiped the mirroring, so the direction is applied again.
    SetDir(m_direction);
}

void CGameShowCreature::SetDir(int direction) {
    m_direction = direction;
    // Taking the size without its sign keeps a repeated call from flipping the figure back.
    const float size = std::abs(Scale().x);
    SetScale({direction < 0 ? -size : size, Scale().y});
}
