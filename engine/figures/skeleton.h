#pragma once

#include <map>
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
// Its feet stand at its position, which is also the origin of its own space; its size is that of the set-up pose.
// It has one track that plays one animation at a time. When the track is empty the figure stays as it stands.
class Skeleton : public Node {
public:
    enum class EventType {
        kStart,
        kEnd,       // it ran out, or was replaced (told before the new one's start) or cleared
        kComplete,  // a round is over; one that plays once then ends
        kEvent,     // a named moment, such as "hit"
    };
    struct Event {
        const std::string& animation;
        const std::string& name;  // empty but for kEvent
    };

    Skeleton(const std::string& skeletonFile, const std::string& atlasFile);
    bool init() override { return m_puppet != nullptr; }

    // The track is always 0, and the count that of the completed rounds. The hook may change the track, where the
    // latest call wins, or remove the node. Every start is followed by one end.
    virtual void onAnimationStateEvent(int /*track*/, EventType, const Event&, int /*loopCount*/) {}

    std::vector<std::string> Animations() const;
    std::optional<float> Duration(std::string_view animation) const;  // nothing for an unknown one

    // The seconds over which one animation fades into the next: for all pairs, and for one pair in spite of that.
    void SetMix(float seconds) { m_mix = seconds; }
    void SetMix(std::string_view from, std::string_view to, float seconds);

    // Both are false for an unknown animation, which changes nothing. Play drops what is queued; a queued one
    // begins when the round before it is over, or at once on an empty track.
    bool Play(std::string_view animation, bool loops = false);
    bool Queue(std::string_view animation, bool loops = false);
    void ClearTrack();
    const std::string& Current() const;  // empty when the track is

    // The two multiply. The track's speed belongs to the current animation: the next one starts at 1 again.
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = PlayableSpeed(speed); }
    void SetTrackSpeed(float speed);

    // Nothing for an unknown bone.
    std::optional<Vec2> BonePosition(std::string_view bone) const;  // in its own space, where its children stand
    std::optional<Vec2> BoneInWorld(std::string_view bone) const;

protected:
    void animate(float seconds) override;
    void draw(Canvas& canvas, const Paint& paint) const override;
    Rect ownArea() const override;

private:
    struct Entry {
        const std::string* name;  // the rig's own text, so that it can be compared by its address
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
    const std::string* m_posedBy = nullptr;
    unsigned m_switches = 0;
    float m_speed = 1;
    float m_mix = 0;
    std::map<std::pair<const std::string*, const std::string*>, float> m_mixOfPair;
};

// The next figure reads its files again; those that live keep what they have.
void ForgetSkeletons();

}  // namespace engine
