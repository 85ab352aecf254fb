// The fight that a new player sees before anything else: great heroes against old enemies, with an explanation of how
// fights work. It isn't the player's own fight, and nothing in it counts.

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/scene/battle/stations.h"
#include "client/systems/guide_client.h"
#include "client/ui/campaign/stage_info.h"
#include "client/ui/framework/press.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/story/help_hero.h"
#include "common/battle/battle_events.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/columns.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/services/signals.h"
#include "engine/text/label.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

constexpr int kFighters = 5;
constexpr uint8_t kLevel = 50;

// Only once, whatever is tapped in the meantime, because the map is gone afterwards.
void LeaveFirstFight() {
    // Both the skip button and the tap after the last speech lead here. The check of the map's
    // type makes a second call return before anything is sent again.
    if (!FightMap() || FightMap()->type != kMapFirstFight) return;
    // Entering the world starts this fight while the flag is set, so it is cleared here, before
    // leaving.
    if (GetUser()) GetUser()->guide.needFightShow = false;
    GuideSystem()->SendBronFight();
    MapSystem()->Leave();
    ShowBattleGuide();
}

// Two speakers explain the fight: a moment after it has begun, when a hero can cast an ultimate, and at its end.
class CFirstFightGuide : public Layer {
public:
    // The battle mode adds the guide under this tag and finds it again by the same tag when the
    // fight ends.
    static constexpr int kTag = 6;

    bool init() override;

    void BeginClosing() { Speak(kVictory); }

private:
    // All of them wait for a tap, except the one that an ultimate answers.
    enum EPrompt { kNone, kWelcome, kPromise, kCast, kVictory, kFarewell };

    // Notes that one of the player's own heroes has cast an ultimate. The flag is never reset, so
    // after the first cast the prompt for it doesn't come back.
    struct SEar : qo_lib::QoObject {
        void OnBigSkill(CGameCreature* caster, CSkillInstance*) {
            const auto* npc = ObjectCast<CGameNpc>(caster);
            if (npc && IsOwn(*npc)) hasHeard = true;
        }
        bool hasHeard = false;
    };

    void Watch(float seconds);
    void Speak(EPrompt prompt);
    void GoOn();
    // While kCast is shown, touches must reach the fight, or the player couldn't cast the ultimate
    // that the prompt asks for.
    bool WaitsForTap() const { return m_prompt != kNone && m_prompt != kCast; }

    const SheetHold m_sheet{"res/plist/story.plist"};
    Subscription m_videoEnd;
    bool m_hasVideoEnded = false;
    bool m_hasBegun = false;
    // True until the tap on kPromise. Until then Watch leaves the prompts alone, so kCast can't
    // cut into the opening speeches.
    bool m_isOpening = true;
    SEar m_ear;  // for the first big skill
    EPrompt m_prompt = kNone;
    CHelpHero* m_speaker = nullptr;
};

bool CFirstFightGuide::init() {
    constexpr float kWatchSeconds = 0.1f;
    m_videoEnd = Subscription(kVideoFinished, [this] { m_hasVideoEnded = true; });
    Listen(EVENT_USE_BIG_SKILL, &m_ear, &SEar::OnBigSkill);
    m_speaker = &Put<CHelpHero>(At(0, 0));
    m_speaker->SetVisible(false);

    auto& skip = Put<Sprite>(At(Width() - 100, Height() - 50), "button_49.png");
    auto& caption = skip.Put<Label>(At(skip.Middle()), LanStringFind("BORN_FIGHT_JUMP"), TextStyle(24).Outlined());
    FitWidth(caption, skip.Width() - 20);
    MakeButton(skip, LeaveFirstFight);

    // The listener stands ahead of the windows and swallows the touches it accepts, so a tap on a
    // speech does nothing else. It declines touches on the skip button, which keeps the way out
    // open during each speech.
    TouchListener& listener = ListenToTouches(kAheadOfWindows);
    listener.swallows = true;
    listener.began = [this, &skip](Touch& touch) { return WaitsForTap() && !skip.IsHit(touch.point); };
    listener.ended = [this](Touch&) { GoOn(); };
    Every(kWatchSeconds, &CFirstFightGuide::Watch);
    return true;
}

// Polls ten times a second. It first holds the fight until the video is over, then leaves the
// opening to Speak and GoOn, and after that shows or hides the kCast prompt. Once the fight is
// settled it does nothing, so the closing speeches stay.
void CFirstFightGuide::Watch(float /*seconds*/) {
    constexpr float kOpeningDelay = 1.5f;
    if (!FightScene() || FightMap()->settled) return;
    if (!m_hasBegun) {
        FightScene()->SetPaused(!m_hasVideoEnded);
        // The exchange returns the old value and stores the new one before the right side reads
        // it. The condition therefore holds in just one call, the first after the video's end, and
        // kWelcome is scheduled once.
        if (!std::exchange(m_hasBegun, m_hasVideoEnded) && m_hasBegun)
            After(kOpeningDelay, [this] { Speak(kWelcome); });
        return;
    }
    if (m_isOpening) return;
    bool isReady = false;
    ForEachFighter([&isReady](CGameNpc& npc, CDisplayNpc&) { isReady |= IsOwn(npc) && IsBigSkillReady(npc); });
    if (m_ear.hasHeard) isReady = false;
    // Speaks only on a change: a ready ultimate turns kNone into kCast, and none ready, or one
    // already cast, turns kCast back into kNone. Any other prompt matches neither value and is
    // left as it is.
    if (m_prompt == (isReady ? kNone : kCast)) Speak(isReady ? kCast : kNone);
}

void CFirstFightGuide::Speak(EPrompt prompt) {
    struct SPrompt {
        const char* textKey;
        bool isFromRight;
    };
    // Indexed by EPrompt, so the rows must keep the order of the enum. The empty first row stands
    // for kNone, which returns before the lookup.
    constexpr SPrompt kPrompts[] = {{},
                                    {"guidetalk_1", false},
                                    {"guidetalk_2", true},
                                    {"guidetalk_5", false},
                                    {"guidetalk_3", true},
                                    {"guidetalk_4", false}};
    if (!FightScene()) return;
    m_prompt = prompt;
    // Only the two opening speeches stop the fight. Any other prompt, kNone included, lets it run
    // on.
    FightScene()->SetPaused(prompt == kWelcome || prompt == kPromise);
    m_speaker->SetVisible(prompt != kNone);
    if (prompt == kNone) return;
    const auto [textKey, isFromRight] = kPrompts[prompt];
    // Above the heroes on the left, whom the speaker introduces. The way out is on the right.
    m_speaker->Place(isFromRight ? At(Width(), Height() / 2 + 130).Anchor(kTopRight)
                                 : At(0, Height()).Anchor(kTopLeft));
    m_speaker->SetHalfIcon(isFromRight ? "guide_05.png" : "guide_01.png");
    m_speaker->SetWord(isFromRight, LanStringFind(textKey));
}

// The taps lead from kWelcome to kPromise and then to kNone, and at the end from kVictory to
// kFarewell and out of the fight. kPromise needs its own case, because the next value in the enum
// is kCast, which must wait for a ready ultimate.
void CFirstFightGuide::GoOn() {
    if (m_prompt == kFarewell) return LeaveFirstFight();
    const bool isLastOfOpening = m_prompt == kPromise;
    if (isLastOfOpening) m_isOpening = false;
    Speak(isLastOfOpening ? kNone : static_cast<EPrompt>(m_prompt + 1));
}

const RegisterBattleMode mode(kMapFirstFight, [](SBattleMode& fight) {
    fight.hasClock = fight.hasPause = false;
    fight.automatic = SBattleMode::kAutomaticNever;
    fight.addWidgets = [](CMap&, Node& screen) {
        screen.Add(create<CFirstFightGuide>(), At(0, 0).Z(200).Tag(CFirstFightGuide::kTag));
    };
    // The guide's closing speeches take the place of a result here, and the tap on the last one
    // leaves the map.
    fight.showEnd = [](CMap&) {
        auto* guide = FightScene() ? FightScene()->Find<CFirstFightGuide>(CFirstFightGuide::kTag) : nullptr;
        if (guide) guide->BeginClosing();
    };
});

// Slots count from 1 and advance only for fighters that were created, so an id that gives none
// leaves no gap. After kFighters of them the remaining ids of the list are passed over.
template <class Add>
void AddFighters(const char* key, uint8_t stars, uint8_t colorLevel, Add add) {
    int slot = 0;
    for (const int npcId : SplitList<int>(App()->Config().game["born"][key].value, ":")) {
        CGameNpc* npc =
            slot < kFighters ? CreateEnemy({static_cast<uint16_t>(npcId), kLevel, stars, colorLevel}) : nullptr;
        if (npc) add(*npc, ++slot);
    }
}

void EnterBornFight() {
    const int mapId = App()->Config().game["bornfight"]["mapid"];
    CMap* map = MapSystem()->Begin(std::max(mapId, 1), kMapFirstFight);
    if (!map) return;
    map->user = GetUser();
    if (!MapSystem()->Show()) return qo_lib::qoLog().Error("born init scene error : mapid = %d", mapId);
    AddFighters("leftNpc", static_cast<uint8_t>(CGsCfg::maxstarlevel), static_cast<uint8_t>(CGsCfg::maxcolorlevel),
                [map](CGameNpc& npc, int slot) {
                    AddHero(*map, npc, slot);
                    npc.AddFury(CGameCreature::kMaxFury / 2);  // or the fight would be over before a head shines
                });
    AddFighters("rightNpc", 1, 2, [map](CGameNpc& npc, int slot) { AddEnemy(*map, npc, slot); });
    Broadcast(EV_HeroEnterMap);
    Broadcast(EV_HeroEnterBattle);
    // The fighters already stand on the map by now. Watch keeps them paused until the video
    // reports its end.
    App()->PlayVideo("res/quor.mp4");
}

const RegisterReactions reactions("first fight", [](CReactions& on) {
    on.Event(EV_UserEnterWorld, [] {
        if (GetUser() && GetUser()->guide.needFightShow) EnterBornFight();
    });
});

}  // namespace
