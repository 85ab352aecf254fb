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

// Armatures are known by name while their file is loaded. Loading twice is loading once; a file that is missing or
// faulty is logged and gives false. Unloading never hurts an armature that lives.
bool LoadArmatureFile(const std::string& file);
void UnloadArmatureFile(const std::string& file);
void UnloadArmatures();

// An animated effect or prop: create<Armature>("levelup"), null for a name that no loaded file has.
//
// Its size is that of the set-up pose, and its anchor at first the point where the bones have their origin. A
// movement that has ended or was stopped leaves it as it stands.
class Armature : public Node {
public:
    enum class Loop { kAsInFile, kForever, kOnce };
    enum class State { kStopped, kPlaying, kPaused };
    enum class Milestone { kCompleted, kLoopCompleted };

    explicit Armature(std::string_view name);
    static Ref<Armature> FromFile(const std::string& file);  // loads the file first
    bool init() override { return m_puppet != nullptr; }

    bool Play(std::string_view movement, Loop loop = Loop::kAsInFile);  // false for an unknown one: nothing changes
    void Pause();
    void Resume();  // only what is paused
    void Stop();
    State GetState() const;
    void SetSpeed(float speed) { m_speed = PlayableSpeed(speed); }

    // Each in place of the former one; an empty one ends it. A callback may do so itself, play, stop or remove.
    void OnMilestone(std::function<void(Milestone)> callback) { m_onMilestone = std::move(callback); }
    void OnFrameEvent(std::function<void(const std::string& name)> callback) { m_onFrameEvent = std::move(callback); }

    // A bone's display is the node that draws it, to be hidden or given a material; null when it has none.
    std::vector<std::string> Bones() const;
    Node* Display(std::string_view bone) const;
    // The node follows the bone in place of its picture, and null brings that back. False for an unknown bone.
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
    std::vector<Ref<BoneDisplay>> m_displays;  // by bone; null until it shows something
    std::optional<Playhead> m_playhead;
    bool m_paused = false;
    unsigned m_plays = 0;
    float m_speed = 1;
    std::function<void(Milestone)> m_onMilestone;
    std::function<void(const std::string&)> m_onFrameEvent;
};

}  // namespace engine
