// A player's use of skills. It matters only in a fight that the server runs, and these run none.

#include "common/protocol/skill.h"

#include "common/battle/release/game_target.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

class Skill : public Feature {
    bool Start() override {
        Ignore<uint16_t, uint8_t, SGameTarget>(c2s_skill::kUse);
        return true;
    }
};

const FeatureEntry g_skill("skill", Make<Skill>);

}  // namespace
}  // namespace localserver
