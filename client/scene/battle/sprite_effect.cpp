/*
 * An effect is loaded by name, started by Play and moved on only by Tick, which turns the time
 * passed into frames. It ends through Shutdown, either after its last frame or when called from
 * outside. Shutdown calls the hook OnPoseEnd, which the area effect uses to land its strike if
 * that hasn't happened yet.
 */
#include "client/scene/battle/sprite_effect.h"

#include <utility>

#include "client/core/game_client.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

Ref<const FrameAnimation> LoadEffect(const std::string& name) {
    if (name.empty()) return nullptr;
    const std::string file = "res/effect/" + name + ".plist";
    if (!LoadAnimationFile(file)) return nullptr;
    if (App()) App()->Preloads().addEfectPlist(file);
    return FindAnimation(name + "_effect");
}

}  // namespace

CSpriteEffect::CSpriteEffect(const std::string& name) : m_animation(LoadEffect(name)) {
    // The animation must have at least one frame. When it is null, init returns false and
    // CreateInstance logs the missing effect.
    if (m_animation) SetFrame(m_animation->frames.front());
}

Ref<CSpriteEffect> CSpriteEffect::CreateInstance(const std::string& name) {
    if (name.empty()) return nullptr;
    const Ref<CSpriteEffect> effect = create<CSpriteEffect>(name);
    if (!effect) qo_lib::qoLog().Info("Can not find the effect %s.", name.c_str());
    return effect;
}

void CSpriteEffect::Play(bool loops, float speed, bool flipped) {
    m_loops = loops;
    m_speed = speed;
    if (flipped) SetScale({-Scale().x, Scale().y});
    m_state = EState::kPlaying;
    m_frame = 0;
    m_time = 0;
}

// A long tick skips frames, so that an effect lasts as long on a slow phone.
void CSpriteEffect::Tick(float seconds) {
    if (!IsPlaying()) return;
    const size_t count = m_animation->frames.size();
    SetFrame(m_animation->frames[m_frame]);
    const float delay = m_animation->delay;
    // This avoids dividing by zero; such an effect stays on its frame until Shutdown is called.
    if (delay < 1e-6f) return;
    m_time += seconds * m_speed;
    // With a delay of 0.1, a tick of 0.25 at speed 1 moves two frames and keeps 0.05 for the next
    // tick.
    const auto steps = static_cast<size_t>(m_time / delay);
    m_time -= static_cast<float>(steps) * delay;
    m_frame += steps;
    if (m_frame < count) return;
    if (m_loops) {
        m_frame %= count;
    } else {
        Shutdown();
    }
}

void CSpriteEffect::Shutdown() {
    if (IsShutdown()) return;
    // The state changes before the hook runs, so a Shutdown from within the hook does nothing.
    m_state = EState::kShutDown;
    OnPoseEnd();
}

void CAreaEffect::Tick(float seconds) {
    constexpr float kStrikeTime = 0.5f;
    CSpriteEffect::Tick(seconds);
    m_elapsed += seconds;
    if (m_elapsed > kStrikeTime) _OnPose();
}

void CAreaEffect::_OnPose() {
    // The member is emptied before the call, so the strike can't land twice, even if it leads back
    // here.
    if (const auto strike = std::exchange(m_strike, nullptr)) strike();
}
