#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/figures/playhead.h"
#include "engine/figures/pose.h"
#include "engine/tree/node.h"

namespace engine {

struct Puppet;

// Armatures are known by name while their file is loaded. Loading a file twice has no further effect. A missing or
// faulty file is logged and gives false. Unloading a file doesn't affect armatures that already exist.
bool LoadArmatureFile(const std::string& file);
void UnloadArmatureFile(const std::string& file);
void UnloadArmatures();

// An animated effect or prop: create<Armature>("levelup"), null when no loaded file has that name.
//
// Its size is that of the set-up pose, and its anchor is at first the origin of the bones. When a movement ends or is
// stopped, the armature keeps its last pose.
class Armature : public Node {
public:
    enum class Loop { kAsInFile, kForever, kOnce };
    enum class State { kStopped, kPlaying, kPaused };
    enum class Milestone { kCompleted, kLoopCompleted };

    explicit Armature(std::string_view name);
    static Ref<Armature> FromFile(const std::string& file);  // loads the file first
    bool init() override { return m_puppet != nullptr; }

    // false for an unknown movement, which changes nothing
    bool Play(std::string_view movement, Loop loop = Loop::kAsInFile);
    void Pause();
    void Resume();  // resumes only a paused movement
    void Stop();
    State GetState() const;
    void SetSpeed(float speed) { m_speed = PlayableSpeed(speed); }

    // Each call replaces the former callback, and an empty one removes it. A callback may replace itself, play, stop,
    // or remove the armature.
    void OnMilestone(std::function<void(Milestone)> callback) { m_onMilestone = std::move(callback); }
    void OnFrameEvent(std::function<void(const std::string& name)> callback) { m_onFrameEvent = std::move(callback); }

    // The node that draws a bone, to hide it or give it a material. Null when the bone has none.
    std::vector<std::string> Bones() const;
    Node* Display(std::string_view bone) const;
    // The node replaces the bone's picture and follows the bone; null brings the picture back. False for an unknown
    // bone.
    bool SetDisplay(std::string_view bone, const Ref<Node>& node);

protected:
    ~Armature() override;
    void animate(float seconds) override;

private:
    class BoneDisplay;

    BoneDisplay& DisplayOf(int bone);
    void ShowPose();

    std::shared_ptr<const Puppet> m_puppet;
    std::optional<Pose> m_pose;
    std::vector<Ref<BoneDisplay>> m_displays;  // by bone; null until the bone shows something
    std::optional<Playhead> m_playhead;
    bool m_paused = false;
    unsigned m_plays = 0;
    float m_speed = 1;
    std::function<void(Milestone)> m_onMilestone;
    std::function<void(const std::string&)> m_onFrameEvent;
};

}  // namespace engine
