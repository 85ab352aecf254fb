// What is said in the city after a won stage.

#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/story/talk_layers.h"
#include "common/script/call_script.h"

namespace {

constexpr int kTalkTag = CGameTalkLayer::kZ;

// One after the other: the king says goodbye before the next chapter's dialogue.
void OpenInTurn(const engine::Ref<CGameTalkLayer>& talk) {
    if (!Hud()) return;
    if (!Hud()->Child(kTalkTag)) {
        Hud()->Add(talk, CGameTalkLayer::kZ, kTalkTag);
    } else {
        Hud()->After(0, [talk] { OpenInTurn(talk); });
    }
}

template <class Talk, class... Subject>
void Show(Subject... subject) {
    const engine::Ref<Talk> talk = engine::create<Talk>();
    if (talk->OverLoad(subject...)) OpenInTurn(talk);
}

void TalkOfNextStage(int stageId) {
    int hasTalk = 0;
    const bool isAnswered =
        CallScript("Explore::IsBattleTalk script error: %s", "IsBattleTalk", "i:i", stageId, &hasTalk);
    if (isAnswered && hasTalk != 0) Show<CGameBattleTalkLayer>(stageId);
}

void TalkOfHelpHero(int npcId, int advice) {
    Show<CGameTalkLayer>(npcId, advice);
}

const RegisterReactions reactions("campaign", [](CReactions& on) {
    on.Event(CEV_STAGE_WON, TalkOfNextStage);
    on.Event(CEV_HELP_HERO, TalkOfHelpHero);
});

}  // namespace
