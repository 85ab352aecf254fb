/*
 * Plays one animation after another on a shared puppet and draws the resulting pose. In each frame
 * animate moves the playhead from halt to halt, lets the pose follow and reports what happened
 * through Tell. The hook may call Play, Queue or ClearTrack in the middle of this, so m_current is
 * replaced only in SwitchTo, which counts the change in m_switches. Tell compares that count, and
 * on false its callers leave the track alone.
 */
#include "engine/figures/skeleton.h"

#include "engine/base/lasting.h"
#include "engine/figures/puppet.h"
#include "engine/render/canvas.h"

namespace engine {
namespace {

const std::string kNoName;

struct SkeletonCache {
    RigsByFile rigs;
    std::map<std::pair<std::string, std::string>, std::shared_ptr<const Puppet>> puppets;
};

// A failure isn't remembered, because an update may bring the files while the game runs.
std::shared_ptr<const Puppet> LoadPuppet(const std::string& skeletonFile, const std::string& atlasFile) {
    auto& cache = Lasting<SkeletonCache>();
    // A reference into the map, so the assignment below fills the cache. After a failure the entry
    // stays null and the next call tries again.
    std::shared_ptr<const Puppet>& puppet = cache.puppets[{skeletonFile, atlasFile}];
    if (puppet) return puppet;
    if (const auto rig = ReadRig(skeletonFile, cache.rigs)) puppet = MakePuppet(rig, atlasFile);
    return puppet;
}

}  // namespace

void ForgetSkeletons() {
    Lasting<SkeletonCache>() = {};
}

Skeleton::Skeleton(const std::string& skeletonFile, const std::string& atlasFile)
    : m_puppet(LoadPuppet(skeletonFile, atlasFile)) {
    if (!m_puppet) return;
    m_pose.emplace(*m_puppet->rig);
    SetSize(m_puppet->box.GetSize());
}

std::vector<std::string> Skeleton::Animations() const {
    std::vector<std::string> names;
    if (!m_puppet) return names;
    for (const auto& [name, animation] : m_puppet->rig->animations) names.push_back(name);
    return names;
}

std::optional<float> Skeleton::Duration(std::string_view animation) const {
    const std::optional<Entry> entry = MakeEntry(animation, false);
    if (!entry) return {};
    return entry->playhead.GetAnimation().seconds;
}

bool Skeleton::Play(std::string_view animation, bool loops) {
    const std::optional<Entry> entry = MakeEntry(animation, loops);
    if (!entry) return LogMissingAnimation(m_puppet.get(), animation);
    // Emptied before the switch, because the hook may queue something during it, and that must
    // stay.
    m_queue.clear();
    SwitchTo(entry);
    return true;
}

bool Skeleton::Queue(std::string_view animation, bool loops) {
    if (!m_current) return Play(animation, loops);
    const std::optional<Entry> entry = MakeEntry(animation, loops);
    if (!entry) return LogMissingAnimation(m_puppet.get(), animation);
    m_queue.push_back(*entry);
    return true;
}

void Skeleton::ClearTrack() {
    m_queue.clear();
    SwitchTo({});
}

const std::string& Skeleton::Current() const {
    return m_current ? *m_current->name : kNoName;
}

void Skeleton::SetTrackSpeed(float speed) {
    if (m_current) m_current->speed = PlayableSpeed(speed);
}

std::optional<Vec2> Skeleton::BonePosition(std::string_view bone) const {
    const int index = m_puppet ? m_puppet->rig->FindBone(bone) : kNoBone;
    if (index == kNoBone) return {};
    return (*m_pose)[index].toFigure.origin;
}

void Skeleton::animate(float seconds) {
    // An animation that a hook starts gets none of this frame's time. Otherwise it could restart itself forever.
    double left = seconds;
    for (bool goesOn = true; goesOn && m_current && IsRunning();) {
        const double speed = m_speed * m_current->speed;
        if (speed == 0) return;
        // Converts to the track's time and back, since the next animation may have another speed.
        // At speed 2, 0.5 seconds become 1; if 0.4 of it is left over, 0.2 seconds remain.
        left *= speed;
        const Playhead::Halt halt = m_current->playhead.Advance(left);
        left /= speed;
        // The pose follows before the hook is told, so BonePosition answers for the moment of the
        // event.
        m_pose->Follow(m_current->playhead);
        if (halt == Playhead::Halt::kTimeIsUp) return;
        goesOn = halt == Playhead::Halt::kEvent ? Tell(EventType::kEvent, *m_current) : EndRound();
    }
}

void Skeleton::draw(Canvas& canvas, const Paint& paint) const {
    Paint part = paint;
    for (const int bone : m_puppet->drawOrder) {
        const Pose::Joint& joint = (*m_pose)[bone];
        const Frame* frame = m_puppet->FrameOf(joint.stance);
        if (!frame || joint.tint.a == 0) continue;
        // Starts from paint each time, not from part, so that one bone's transform doesn't carry
        // over to the next.
        part.toWorld = paint.toWorld * joint.toFigure;
        part.tint = paint.tint * joint.tint;
        part.glows = m_puppet->rig->bones[bone].glows;
        frame->Draw(canvas, part, m_puppet->AreaOf(*frame, bone));
    }
}

Rect Skeleton::ownArea() const {
    return m_puppet ? m_puppet->box : Rect{};
}

std::optional<Skeleton::Entry> Skeleton::MakeEntry(std::string_view animation, bool loops) const {
    if (!m_puppet) return {};
    const auto found = m_puppet->rig->animations.find(animation);
    if (found == m_puppet->rig->animations.end()) return {};
    return Entry{&found->first, Playhead(*found->second, loops)};
}

// The track changes first and the hook is called afterwards, so the hook always finds the track in order. False when
// the hook has changed the track again.
bool Skeleton::SwitchTo(std::optional<Entry> next) {
    // The hook may remove the node, and members are still used after it returns.
    const Ref<Node> alive(this);
    const std::optional<Entry> former = std::exchange(m_current, next);
    ++m_switches;
    SetAnimating(next.has_value());
    if (next) {
        // The first animation has no earlier pose to fade from. After ClearTrack the last pose
        // still counts.
        m_pose->BeginFade(m_hasPosed ? m_mix : 0);
        m_pose->Follow(next->playhead);
        m_hasPosed = true;
    }

    // If the end hook of A plays C while B is taking over, B has not started, so it gets neither a
    // start nor an end.
    if (former && former->started && !Tell(EventType::kEnd, *former)) return false;
    if (!next) return true;
    m_current->started = true;
    return Tell(EventType::kStart, *m_current);
}

// False when the hook has changed the track.
bool Skeleton::EndRound() {
    if (!Tell(EventType::kComplete, *m_current)) return false;
    // Read after the hook, which may have queued something without changing the track. A queued
    // animation also takes over from one that loops.
    if (m_queue.empty()) return m_current->playhead.Loops() || SwitchTo({});
    const Entry next = m_queue.front();
    m_queue.erase(m_queue.begin());
    return SwitchTo(next);
}

// False when the hook has changed the track.
bool Skeleton::Tell(EventType type, const Entry& entry) {
    // A count also notices when the hook starts the same animation again, which comparing names
    // would miss.
    const unsigned switches = m_switches;
    const Event event{*entry.name, type == EventType::kEvent ? entry.playhead.EventName() : kNoName};
    onAnimationStateEvent(0, type, event, entry.playhead.Rounds());
    return switches == m_switches;
}

}  // namespace engine
