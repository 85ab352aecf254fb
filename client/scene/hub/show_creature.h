#pragma once

#include <string>

#include "engine/figures/skeleton.h"
#include "qo_lib/lua.h"

// A hero of the player who strolls through the main city. A script decides what the hero does. It finds the hero in its
// global "this", and is called when the hero appears and leaves, in each frame and after each pose.
class CGameShowCreature : public engine::Skeleton, public qo_lib::QoLuaObject<CGameShowCreature> {
public:
    static constexpr const char* kLuaClass = "CGameShowCreature";
    static bool StaticInitScript(qo_lib::QoLuaScript& script);

    using Skeleton::Skeleton;

    void OnCreate(qo_lib::QoLuaScript& script, int showId);
    void OnDestroy();  // the last call of the script for this hero

    // What the script may call.
    int GetShowId() const { return m_showId; }
    bool PlayPose(const char* name, bool loops);  // false for a pose that the hero doesn't have
    std::string GetCurPose() const { return m_pose; }
    void SetShowPosition(int x, int y);  // heroes further down stand in front
    int GetPositionX() const { return static_cast<int>(Position().x); }
    int GetPositionY() const { return static_cast<int>(Position().y); }
    void SetShowScale(double scale);
    void SetDir(int direction);  // below 0: mirrored
    qo_lib::QoLuaTable GetParamTable() const { return m_parameters; }
    void SetParamTable(const qo_lib::QoLuaTable& parameters) { m_parameters = parameters; }

private:
    void onAnimationStateEvent(int track, EventType type, const Event& event, int loopCount) override;
    void update(float seconds) override;
    template <class... Arguments>
    void Tell(const char* function, const char* signature, Arguments... arguments);

    qo_lib::QoLuaScript* m_script = nullptr;  // null once the hero has left
    int m_showId = 0;
    int m_direction = 1;
    std::string m_pose;
    std::string m_endedPose;          // the script hasn't been told about it yet
    qo_lib::QoLuaTable m_parameters;  // where the script keeps its own values for this hero
};
