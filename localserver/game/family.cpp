// The families of the realm.

#include "common/protocol/family.h"

#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

class Families : public Feature {
    bool Start() override {
        Serve(c2s_family::kOpen, &Families::Open);
        return true;
    }

    Reply Open(Player& player) {
        const CGameUser& user = *player.user;
        player.Send(s2c_family::kOwn, SOwnFamily{user.family.id, user.family.name, user.family.worships});
        std::vector<FamilyBase> open;
        return Reply(s2c_family::kJoinList, [&open](QoPacket& out) { SerializeList<uint8_t>(out, open); });
    }
};

const FeatureEntry g_families("family", Make<Families>);

}  // namespace
}  // namespace localserver
