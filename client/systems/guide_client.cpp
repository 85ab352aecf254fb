/*
 * Reports a new player's progress to the server and stores the guide state that comes back. Steps
 * finished or skipped in the guide layer arrive as events, which the reactions turn into requests.
 */
#include "client/systems/guide_client.h"

#include "client/core/reactions.h"
#include "client/core/requests.h"
#include "client/ui/guide/guide_layer.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

qo_lib::QoEventDefine EVENT_CLT_USER_BORN("clt_user_born", "");

namespace {

const RegisterSystemPart<CGuideClt> part(kMiscSystemName);

const RegisterReactions reactions("guide", [](CReactions& on) {
    // The system is looked up when the event comes and not kept, as GuideSystem() is null without
    // a world. These events must therefore come only while a world exists.
    on.Event(CEV_GUIDE_STEP_DONE, [](uint32_t step) { GuideSystem()->SendSaveGuide(step); });
    on.Event(CEV_GUIDE_SKIPPED, [] { GuideSystem()->SendJumpGuide(); });
});

}  // namespace

CGuideClt* GuideSystem() {
    return part.Find();
}

void CGuideClt::RegisterCmds(CCmdChannel& channel) {
    static const Command<CGuideClt> kCommands[] = {
        {s2c_guide::kFirstFightDone, &CGuideClt::RC_Born, "s2c_misc_born"},
        {s2c_guide::kState, &CGuideClt::RC_ForcedGuide, "s2c_misc_forced_guide"},
    };
    channel.AddCmds(this, kCommands);
}

void CGuideClt::SendSaveGuide(uint32_t step) const {
    if (step != 0) Ask(c2s_guide::kSaveStep, step);
}

void CGuideClt::SendBronFight() const {
    Ask(c2s_guide::kFirstFightDone);
}

void CGuideClt::SendJumpGuide() const {
    Ask(c2s_guide::kSkip);
}

void CGuideClt::RC_Born() {
    Broadcast(EVENT_CLT_USER_BORN);
}

// No event follows, so code that depends on these flags has to read them from the user.
void CGuideClt::RC_ForcedGuide(CGameUser& user, const SGuideState& state) {
    user.guide.needForced = state.needForced;
    user.guide.jump = state.skipped;
}
