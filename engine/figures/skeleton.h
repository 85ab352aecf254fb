#pragma once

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

// A hero or a monster: create<Skeleton>("res/npc/knight.json", "res/npc/knight.atlas"), null when either file is
// missing or faulty. The files are read once and shared by all figures made from them.
//
// The figure's feet stand at its position, which is also the origin of its own space. Its size is that of the set-up
// pose. It has one track, which plays one animation at a time. When the track is empty, the figure keeps its last pose.
class Skeleton : public Node {
public:
    enum class EventType {
        kStart,
        kEnd,       // the animation ran out, was cleared, or was replaced (reported before the new one's start)
        kComplete,  // a round is over; an animation that plays once then ends
        kEvent,     // a named moment, such as "hit"
    };
    struct Event {
        const std::string& animation;
        const std::string& name;  // empty except for kEvent
    };

    Skeleton(const std::string& skeletonFile, const std::string& atlasFile);
    bool init() override { return m_puppet != nullptr; }

    // The track number is always 0, and the count is the number of completed rounds. The hook may change the track (the
    // latest call counts) or remove the node. Every start is followed by exactly one end.
    virtual void onAnimationStateEvent(int /*track*/, EventType, const Event&, int /*loopCount*/) {}

    std::vector<std::string> Animations() const;
    std::optional<float> Duration(std::string_view animation) const;  // empty for an unknown animation

    void SetMix(float seconds) { m_mix = seconds; }  // over which one animation fades into the next

    // Both return false for an unknown animation, which changes nothing. Play drops the queue. A queued animation
    // begins when the current round is over, or at once when the track is empty.
    bool Play(std::string_view animation, bool loops = false);
    bool Queue(std::string_view animation, bool loops = false);
    void ClearTrack();
    const std::string& Current() const;  // empty when the track is empty

    // The two speeds multiply. The track's speed belongs to the current animation: the next one starts at 1 again.
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = PlayableSpeed(speed); }
    void SetTrackSpeed(float speed);

    // In the figure's own space, where its children stand. Nothing for an unknown bone.
    std::optional<Vec2> BonePosition(std::string_view bone) const;

protected:
    void animate(float seconds) override;
    void draw(Canvas& canvas, const Paint& paint) const override;
    Rect ownArea() const override;

private:
    struct Entry {
        const std::string* name;  // the rig's own text, so it can be compared by address
        Playhead playhead;
        float speed = 1;
        bool started = false;
    };

    std::optional<Entry> MakeEntry(std::string_view animation, bool loops) const;
    bool SwitchTo(std::optional<Entry> next);
    bool EndRound();
    bool Tell(EventType type, const Entry& entry);

    std::shared_ptr<const Puppet> m_puppet;
    std::optional<Pose> m_pose;
    std::optional<Entry> m_current;
    std::vector<Entry> m_queue;
    bool m_hasPosed = false;
    unsigned m_switches = 0;
    float m_speed = 1;
    float m_mix = 0;
};

// New figures read their files again. Existing figures keep what they have.
void ForgetSkeletons();

}  // namespace engine
