// What a new player has seen of the tutorial fight and the guide. Nothing else depends on it, so the servers trust the
// client.

#include "common/protocol/guide.h"

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "localserver/realm/feature.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

class Guide : public Feature {
    bool Start() override {
        Serve(c2s_guide::kSaveStep, &Guide::SaveStep);
        Serve(c2s_guide::kFirstFightDone, &Guide::EndFirstFight);
        Serve(c2s_guide::kSkip, &Guide::Skip);
        return true;
    }

    // No step may begin before the client knows it.
    Reply WithEntry(Player& player) override { return StateOf(player); }

    Reply SaveStep(Player& player, uint32_t step) {
        CGameUser& user = *player.user;
        user.AddGuide(static_cast<int>(step));
        const uint32_t lastForced = GetSpecialSetting("guide", "lastForced");
        if (step != lastForced || !user.guide.needForced) return Reply::None();
        user.guide.needForced = false;
        return StateOf(player);
    }

    Reply EndFirstFight(Player& player) {
        player.user->guide.needFightShow = false;
        return Reply(s2c_guide::kFirstFightDone);
    }

    Reply Skip(Player& player) {
        player.user->guide.needForced = false;
        player.user->guide.jump = true;
        return StateOf(player);
    }

    static Reply StateOf(const Player& player) {
        return Reply(s2c_guide::kState, SGuideState{player.user->guide.needForced, player.user->guide.jump});
    }
};

const FeatureEntry g_guide("guide", Make<Guide>);

}  // namespace
}  // namespace localserver
