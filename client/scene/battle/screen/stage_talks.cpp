/*
 * Each wave has two possible dialogues, and AddTalk picks the one for the moment and lets the
 * script decide its delay and height. Open then waits until the fight isn't paused, pauses it and
 * shows the dialogue. The dialogue's callback lets the fight go on.
 */
#include "client/scene/battle/screen/stage_talks.h"

#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/story/talk_layers.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/systems/campaign/user_battle.h"

using namespace engine;

// For a stage already won, or without a stage or user, the ids stay 0 and AddTalk does nothing.
CStageTalks::CStageTalks(const CMap& map) {
    const bool isNew = map.stage && map.user && !map.user->GetBattle().IsFinishSubBattle(map.stage->id);
    if (isNew) m_talkIds = map.stage->talks;
}

void CStageTalks::AddTalk(int wave, bool isCleared) {
    // The start of wave 1 is place 0 and the end of wave 3 is place 5. Wave 4 gives 6, and wave 0
    // wraps to a huge number, so both count as no dialogue.
    const size_t place = (wave - 1) * 2 + isCleared;
    const uint32_t talkId = place < m_talkIds.size() ? m_talkIds[place] : 0;
    double delay = 0;
    double y = 0;
    const bool isAnswered = talkId != 0 && CallScript("Battle-AddTalk GetTalkTimeAndPos script error: %s",
                                                      "GetTalkTimeAndPos", "i:ff", talkId, &delay, &y);
    if (isAnswered) After(static_cast<float>(delay), [this, talkId, y] { Open(talkId, static_cast<float>(y)); });
}

void CStageTalks::Open(uint32_t talkId, float y) {
    constexpr float kMoment = 0.1f;
    if (!FightScene()) return;
    // Another dialogue may hold the pause, so this one tries again every 0.1 seconds instead of
    // lying over it.
    if (FightScene()->IsPaused()) return After(kMoment, [this, talkId, y] { Open(talkId, y); });

    const Ref<CGameNodeTalkLayer> talk = create<CGameNodeTalkLayer>();
    // This comes before the pause, because a dialogue that fails to load would never call back to
    // end it.
    if (!talk->OverLoadData(talkId, y)) return;
    talk->SetCallBack([] {
        if (FightScene()) FightScene()->SetPaused(false);
    });
    FightScene()->SetPaused(true);
    FightScene()->Add(talk, CGameTalkLayer::kZ);
}
