#pragma once

#include <cstdint>
#include <memory>
#include <string>

class CAction;
class CDisplayNpc;
class CMapScene;
struct SReleaseParam;

// How a figure shows its creature's action: the poses, effects and sounds of a walk or of the phases of a skill.
// A launch triggers the hit at the moment when its pose strikes.
//
// Its figure owns it. It keeps nothing of the model's action, which may be gone at any time.
class CDisplayAction {
public:
    // Null for an action that shows nothing, and for a release of something other than a skill.
    static std::unique_ptr<CDisplayAction> CreateFor(const CAction& action, CMapScene& scene, CDisplayNpc& figure);

    virtual ~CDisplayAction() = default;

    void Tick();
    virtual void Shutdown() {}                  // its creature stands still now: the action ends in its own way
    virtual void Uninit(int /*nextType*/) {}    // it makes room for an action of that type
    bool IsActive() const { return m_active; }  // otherwise the figure drops it

    int GetType() const { return m_type; }
    uint8_t GetActionId() const { return m_actionId; }
    virtual const SReleaseParam* GetReleaseParam() const { return nullptr; }

    // It hears only of the poses that it has played itself.
    bool IsOwnPose(const std::string& pose) const { return !m_pose.empty() && pose == m_pose; }
    void OnPoseBreak() { m_poseBroken = true; }  // another has taken its place; the next tick deals with it
    virtual void OnPoseEnd() {}
    virtual void OnPoseEvent(const std::string& /*event*/) {}

protected:
    CDisplayAction(const CAction& action, CMapScene& scene, CDisplayNpc& figure);

    virtual void Begin() = 0;   // with the first tick
    virtual void Continue() {}  // with each later one
    bool Play(const std::string& pose, bool loops);
    bool PlayInTime(const std::string& pose, int ms);
    void End() { m_active = false; }

    CMapScene& m_scene;
    CDisplayNpc& m_figure;

private:
    const int m_type;
    const uint8_t m_actionId;
    bool m_active = true;
    bool m_begun = false;
    bool m_poseBroken = false;
    std::string m_pose;
};
