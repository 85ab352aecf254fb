#pragma once

#include <functional>
#include <string>

#include "engine/pictures/animations.h"
#include "engine/pictures/sprite.h"

// A frame animation of a battle: "spark" is the animation "spark_effect" of res/effect/spark.plist.
//
// It only moves when it is ticked, so that it stands still while the fight does. The code that ticks it must remove it
// once it has ended.
class CSpriteEffect : public engine::Sprite {
public:
    explicit CSpriteEffect(const std::string& name);
    static engine::Ref<CSpriteEffect> CreateInstance(
        const std::string& name);  // null, and a log line, without its file
    bool init() override { return static_cast<bool>(m_animation); }

    void Play(bool loops, float speed = 1, bool flipped = false);
    virtual void Tick(float seconds);
    void Shutdown();
    bool IsShutdown() const { return m_state == EState::kShutDown; }

protected:
    bool IsPlaying() const { return m_state == EState::kPlaying; }
    virtual void OnPoseEnd() {}

private:
    enum class EState : uint8_t { kNew, kPlaying, kShutDown };

    const engine::Ref<const engine::FrameAnimation> m_animation;
    EState m_state = EState::kNew;
    bool m_loops = false;
    float m_speed = 1;
    float m_time = 0;
    size_t m_frame = 0;
};

// Where a scene effect comes, and what it does. For CMapScene::AddAreaEffect.
struct SAreaEffect {
    std::string name;
    engine::Vec2 place;
    bool below = false;   // under the figures, otherwise over them
    bool stands = false;  // with its foot at the place, otherwise with its middle
    bool flipped = false;
    bool loops = false;
    std::function<void()> strike = {};
};

// An effect at a place of the battlefield. Its hits land half a second after it has begun, or with its end.
class CAreaEffect : public CSpriteEffect {
public:
    CAreaEffect(const std::string& name, std::function<void()> strike)
        : CSpriteEffect(name), m_strike(std::move(strike)) {}

    void Tick(float seconds) override;

protected:
    void OnPoseEnd() override { _OnPose(); }

private:
    void _OnPose();

    std::function<void()> m_strike;  // empty once it has struck
    float m_elapsed = 0;
};
