// A fight that the server runs: it puts the player's hero and others on a map, and takes them off again.

#include "client/scene/battle/map_client.h"

#include "client/core/client_events.h"
#include "client/scene/battle/map_scene.h"
#include "common/protocol/map.h"
#include "tests/client/server_fight_test.h"

using namespace s2c_map;

namespace {

class MapClientTest : public ServerFightTest {
protected:
    // The fields that the tests read back are the instance 77, the position 400 and the direction
    // -1.
    static std::string Entry(uint16_t mapId, uint8_t type) {
        return Bytes(SMapEntry{mapId, 77, 1, 2, type, 3, 400, -1, 1});
    }
    static std::string Creature(CGameNpc& npc) {
        // A snapshot of the creature as it is at the call: later changes to it do not reach the
        // bytes. The object comes first and its appearance second.
        return Written([&npc](qo_lib::QoPacket& out) {
            CGameWorld::WriteObject(npc, out);
            npc.SerializeAppearance(out, kSerializeAll);
        });
    }
    // The count goes ahead of the ids in a single byte, so a list can hold 255 at most.
    static std::string Ids(std::initializer_list<uint32_t> ids) {
        std::string bytes = Bytes(static_cast<uint8_t>(ids.size()));
        for (const uint32_t id : ids) bytes += Bytes(id);
        return bytes;
    }
    static CMap* Map() { return MapSystem()->GetCurMap(); }
};

TEST_F(MapClientTest, HeroesComeAndGoAsTheServerSays) {
    const EventCount entries(EV_HeroEnterMap), exits(EV_HeroLeaveMap);
    // Most of these messages must change nothing: leaving without a map, the unknown map 404, an
    // entry into map 3 while on map 2, a second arrival of the foe, and the player's own hero
    // coming or going as if he were somebody else. The single entry event and the checks below
    // show that only the entry into map 2 counted.
    Check(MapSystem(),
          {
              {kLeave, ""},
              {kEnter, Entry(404, kMapDuel)},
              {kEnter, Entry(2, kMapDuel), [&] { return Map() && Hero().GetMap() == Map() && entries.count == 1; }},
              {kEnter, Entry(3, kMapDuel)},
              {kOthersEnter, Creature(Foe()), [] { return Foe().GetMap() == Map(); }},
              {kOthersEnter, Creature(Foe())},
              {kOthersEnter, Creature(Hero())},
              {kOthersLeave, Ids({Hero().GetObjId(), kNobody, GetUser()->GetObjId()})},
          });
    EXPECT_EQ(Map()->GetInstanceId(), 77u);
    EXPECT_EQ(Map()->GetMapId(), 2u);
    EXPECT_EQ(Map()->type, kMapDuel);
    EXPECT_TRUE(MapSystem()->GetCurScene());
    EXPECT_EQ(Hero().position.x, 400);
    EXPECT_EQ(Hero().direction.x, -1);
    EXPECT_EQ(Hero().data.fury, 0);

    // A second creature that belongs to the player. On a duel map the server's message removes the
    // foe but not this one.
    CGameNpc* second = HeroSystem_Shared()->CreateNpc(900);
    second->master = GetUser();
    second->EnterMap(Map(), 100);
    // Kept apart, because the creature no longer exists when the id is looked up after its
    // removal.
    const uint32_t secondId = second->GetObjId();
    EXPECT_TRUE(Takes(MapSystem(), kOthersLeave, Ids({kFoe, secondId})));
    EXPECT_FALSE(FindNpc(kFoe));
    EXPECT_TRUE(FindNpc(secondId));
    // The same message does remove the player's own creature once the map is of this type, so the
    // type decides.
    Map()->type = kMapOrvikArena;
    EXPECT_TRUE(Takes(MapSystem(), kOthersLeave, Ids({secondId})));
    EXPECT_FALSE(FindNpc(secondId));

    EXPECT_TRUE(Takes(MapSystem(), kLeave, ""));
    EXPECT_EQ(exits.count, 1);
    EXPECT_FALSE(Map() || Hero().GetMap() || MapSystem()->GetCurScene());
    // The main screen comes back some time after the message, so it is awaited.
    EXPECT_TRUE(Await([] { return Hud() != nullptr; }));
}

TEST_F(MapClientTest, AFightOfTheClientIsNoneOfTheServersBusiness) {
    CMap* map = MapSystem()->Begin(2, kMapGeneral);
    Foe().EnterMap(map, 500);
    // Made only to write its bytes and then destroyed, so finding its id on the map later would
    // mean that the client had created it from the packet.
    CGameNpc* stranger = HeroSystem_Shared()->CreateNpc(900);
    const std::string creature = Creature(*stranger);
    const uint32_t strangerId = stranger->GetObjId();
    World()->DestroyObject(stranger, true);
    // The bytes say 1 and the living foe has 600, so a packet that was applied by mistake would
    // show in his health.
    Foe().data.hp = 1;
    const std::string foe = Creature(Foe());
    Foe().data.hp = 600;

    // The message is accepted, yet the map must stay the one that the client began; the first
    // check in the loop covers this too.
    EXPECT_TRUE(Takes(MapSystem(), kEnter, Entry(2, kMapOrvikArena)));
    // The state is compared after each message, not just at the end, so that the printed id names
    // the one that broke it.
    for (const auto& [id, payload] : {std::pair<int, std::string>(kOthersEnter, creature),
                                      {kOthersEnter, foe},
                                      {kOthersLeave, Ids({kFoe})},
                                      {kLeave, ""}}) {
        Takes(MapSystem(), id, payload);
        EXPECT_EQ(Map(), map) << id;
        EXPECT_EQ(Foe().GetMap(), map) << id;
        EXPECT_EQ(Foe().data.hp, 600) << id;
        EXPECT_FALSE(map->FindCreById(strangerId)) << id;
    }
}

}  // namespace
