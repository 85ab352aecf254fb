/*
 * Plays bone animations by moving a tree of nodes. Loaded files share their puppets with the
 * armatures, which look them up by name. Play sets the playhead and begins a fade. From then on
 * animate moves the playhead from halt to halt, lets the pose follow it, hands the joints to the
 * bone displays and then calls the callback for that halt. Callbacks may change the playback, so
 * its state is checked again before the next step.
 */
#include "engine/figures/armature.h"

#include <algorithm>
#include <cmath>

#include "engine/base/callback.h"
#include "engine/base/lasting.h"
#include "engine/figures/puppet.h"
#include "engine/render/canvas.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

struct ArmatureFile {
    std::string file;
    // Shared ownership lets armatures keep their puppet after the file is unloaded.
    std::shared_ptr<const Puppet> puppet;
};

std::vector<ArmatureFile>& LoadedFiles() {
    return Lasting<std::vector<ArmatureFile>>();
}

auto FindLoaded(const std::string& file) {
    return std::find_if(LoadedFiles().begin(), LoadedFiles().end(),
                        [&file](const ArmatureFile& loaded) { return loaded.file == file; });
}

// When two files define the same name, the one loaded later counts.
std::shared_ptr<const Puppet> FindPuppet(std::string_view name) {
    const auto found = std::find_if(LoadedFiles().rbegin(), LoadedFiles().rend(),
                                    [name](const ArmatureFile& loaded) { return loaded.puppet->rig->name == name; });
    return found == LoadedFiles().rend() ? nullptr : found->puppet;
}

}  // namespace

bool LoadArmatureFile(const std::string& file) {
    if (FindLoaded(file) != LoadedFiles().end()) return true;
    RigsByFile known;
    const std::shared_ptr<const Rig> rig = ReadRig(file, known);
    if (!rig) return false;
    if (rig->sheet.empty()) {
        qo_lib::qoLog().Error("%s: an armature must name its sheet", file.c_str());
        return false;
    }
    const std::shared_ptr<const Puppet> puppet = MakePuppet(rig, rig->sheet);
    // A file that fails isn't entered, so a later call tries to read it again.
    if (puppet) LoadedFiles().push_back({file, puppet});
    return puppet != nullptr;
}

void UnloadArmatureFile(const std::string& file) {
    if (const auto loaded = FindLoaded(file); loaded != LoadedFiles().end()) LoadedFiles().erase(loaded);
}

void UnloadArmatures() {
    LoadedFiles().clear();
}

// Draws the picture of one bone, or holds the node that replaces the picture as its only child.
class Armature::BoneDisplay : public Node {
public:
    BoneDisplay(std::shared_ptr<const Puppet> puppet, int bone) : m_puppet(std::move(puppet)), m_bone(bone) {
        CascadeOpacity(true);
        CascadeColor(true);
    }

    // A node can be moved, turned and scaled, but not sheared. The remaining shear is applied to the picture alone.
    void Follow(const Pose::Joint& joint) {
        const Transform& bone = joint.toFigure;
        const float width = bone.xAxis.Length();
        // A bone scaled to 0 has no direction of its own, and dividing by its width would give
        // not-a-number.
        const Vec2 along = width > 0 ? bone.xAxis * (1 / width) : Vec2{1, 0};
        // Joints count from the origin of the bones, the display from the lower left corner of the
        // box. With a box that starts at x = -20, a bone at 0 gets the position 20.
        SetPosition(bone.origin - m_puppet->box.At(kBottomLeft));
        // atan2 counts counter-clockwise, rotation clockwise, hence the minus: an x axis along {0,
        // -1} gives 90.
        SetRotation(-std::atan2(along.y, along.x) / kRadiansPerDegree);
        // The height is the part of the y axis at right angles to the x axis. It is negative for a
        // mirrored bone.
        SetScale({width, along.x * bone.yAxis.y - along.y * bone.yAxis.x});
        // The part of the y axis that runs along the x axis. It is divided by the width because
        // the node's scale multiplies it again. The axes {2, 0} and {1, 3} give the scale {2, 3}
        // and a shear of 0.5, and 0.5 * 2 restores the 1.
        m_shear = width > 0 ? (along.x * bone.yAxis.x + along.y * bone.yAxis.y) / width : 0;
        SetColor(joint.tint);
        SetOpacity(joint.tint.a);
        m_frame = m_puppet->FrameOf(joint.stance);
    }

protected:
    void draw(Canvas& canvas, const Paint& paint) const override {
        if (!m_frame || ChildCount() > 0 || paint.tint.a == 0) return;
        Paint sheared = paint;
        sheared.toWorld = paint.toWorld * Transform{{1, 0}, {m_shear, 1}, {}};
        sheared.glows = m_puppet->rig->bones[m_bone].glows;
        m_frame->Draw(canvas, sheared, m_puppet->AreaOf(*m_frame, m_bone));
    }

private:
    const std::shared_ptr<const Puppet> m_puppet;
    const int m_bone;
    const Frame* m_frame = nullptr;
    float m_shear = 0;
};

Armature::Armature(std::string_view name) : m_puppet(FindPuppet(name)) {
    if (!m_puppet) {
        qo_lib::qoLog().Warning("no loaded file has the armature \"%s\"", std::string(name).c_str());
        return;
    }
    const Rect& box = m_puppet->box;
    SetSize(box.GetSize());
    // Puts the anchor on the origin of the bones: a box from x = -20 with a width of 80 gives
    // 0.25. A box without width or height would divide by zero.
    if (box.width > 0 && box.height > 0) SetAnchor({-box.x / box.width, -box.y / box.height});
    m_pose.emplace(*m_puppet->rig);
    m_displays.resize(m_puppet->rig->bones.size());
    // DisplayOf reads the pose and the list, so both are set up first. Bones that never show a
    // picture get their display when SetDisplay asks for it.
    for (const int bone : m_puppet->drawOrder) DisplayOf(bone);
}

Armature::~Armature() = default;

Ref<Armature> Armature::FromFile(const std::string& file) {
    return LoadArmatureFile(file) ? create<Armature>(FindLoaded(file)->puppet->rig->name) : nullptr;
}

bool Armature::Play(std::string_view movement, Loop loop) {
    if (!m_puppet) return false;
    const auto found = m_puppet->rig->animations.find(movement);
    if (found == m_puppet->rig->animations.end()) return LogMissingAnimation(m_puppet.get(), movement);

    const Animation& animation = *found->second;
    m_playhead.emplace(animation, loop == Loop::kAsInFile ? animation.loops : loop == Loop::kForever);
    // The first movement starts without a fade, as there is no earlier one to fade from.
    m_pose->BeginFade(m_plays > 0 ? animation.blend : 0);
    ++m_plays;
    // Shows the start at once instead of at the next frame. No time has elapsed yet, so a fade
    // begins at the old pose.
    ShowPose();
    Resume();
    return true;
}

void Armature::Pause() {
    m_paused = true;
    SetAnimating(false);
}

void Armature::Resume() {
    m_paused = false;
    // Without a playhead there is nothing to resume, so the armature stays at rest.
    SetAnimating(m_playhead.has_value());
}

// Leaves the pose alone, so the last picture stays visible.
void Armature::Stop() {
    m_playhead.reset();
    SetAnimating(false);
}

Armature::State Armature::GetState() const {
    if (!m_playhead) return State::kStopped;
    return m_paused ? State::kPaused : State::kPlaying;
}

std::vector<std::string> Armature::Bones() const {
    std::vector<std::string> names;
    if (!m_puppet) return names;
    for (const Bone& bone : m_puppet->rig->bones) names.push_back(bone.name);
    return names;
}

Node* Armature::Display(std::string_view bone) const {
    const int index = m_puppet ? m_puppet->rig->FindBone(bone) : kNoBone;
    BoneDisplay* display = index == kNoBone ? nullptr : m_displays[index].Get();
    // The display's child, if there is one, is the node set by SetDisplay.
    return display && display->ChildCount() > 0 ? display->Children().front().Get() : display;
}

bool Armature::SetDisplay(std::string_view bone, const Ref<Node>& node) {
    const int index = m_puppet ? m_puppet->rig->FindBone(bone) : kNoBone;
    if (index == kNoBone) return false;
    // The replaced node's onExit may remove the armature.
    const Ref<Node> display(&DisplayOf(index));
    display->RemoveChildren();
    display->Add(node);
    return true;
}

void Armature::animate(float seconds) {
    // An animation that a callback starts gets none of this frame's time. Otherwise it could restart itself forever.
    const unsigned plays = m_plays;
    double left = static_cast<double>(seconds) * m_speed;
    while (plays == m_plays && GetState() == State::kPlaying && m_speed > 0 && IsRunning()) {
        // Advance subtracts what it used from the time left. With 1.0 s left and an event 0.4 s
        // ahead, it halts at the event and leaves 0.6 s for the next pass.
        const Playhead::Halt halt = m_playhead->Advance(left);
        // Comes before the callbacks, so that they find the bones in the pose of the halt.
        ShowPose();
        if (halt == Playhead::Halt::kTimeIsUp) return;
        if (halt == Playhead::Halt::kEvent) {
            CallCopy(m_onFrameEvent, m_playhead->EventName());
        } else if (m_playhead->Loops()) {
            CallCopy(m_onMilestone, Milestone::kLoopCompleted);
        } else {
            // Stopping after the callback would end a movement that the callback has just started.
            Stop();
            CallCopy(m_onMilestone, Milestone::kCompleted);
        }
    }
}

Armature::BoneDisplay& Armature::DisplayOf(int bone) {
    if (!m_displays[bone]) {
        m_displays[bone] = AddPart(create<BoneDisplay>(m_puppet, bone), m_puppet->rig->bones[bone].z);
        // Puts a display made in the middle of a movement in place without waiting for the next
        // ShowPose.
        m_displays[bone]->Follow((*m_pose)[bone]);
    }
    return *m_displays[bone];
}

void Armature::ShowPose() {
    // Needs a playhead. Play and animate call this while one is set.
    m_pose->Follow(*m_playhead);
    for (size_t bone = 0; bone < m_displays.size(); ++bone) {
        if (m_displays[bone]) m_displays[bone]->Follow((*m_pose)[static_cast<int>(bone)]);
    }
}

}  // namespace engine
