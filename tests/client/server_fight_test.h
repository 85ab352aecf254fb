/*
 * Fixture for tests of what the client does with the server's commands during a fight. The
 * constructor writes small tables, SetUp enters the game and places both fighters, and the tests
 * then either send whole packets with ServerSays or hand payloads straight to a system through
 * Check. Check relies on State, which writes user, fighters and some global values into one
 * string, so that any difference in them shows as different bytes. Requests of the client are
 * collected with TakeRequests.
 */
#pragma once

#include "client/systems/skill_client.h"
#include "client/systems/sync/sync_system.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "tests/client/online_test.h"

// Counts the sends of an event.
class EventCount : public qo_lib::QoObject {
public:
    explicit EventCount(qo_lib::QoEventDefine& event) { Listen(event, this, &EventCount::Hear); }

    int count = 0;

private:
    void Hear() { ++count; }
};

// The player in the game, with the hero at 300 against a foe at 600 in a fight on the server. Both have 600 of 1000 hit
// points. The test plays the server.
class ServerFightTest : public OnlineTest {
protected:
    static constexpr uint32_t kFoe = 70000;
    static constexpr uint32_t kNobody = 70001;
    static constexpr uint16_t kSpell = 9001;    // winds up for 500 ms, then strikes
    static constexpr uint16_t kChannel = 9003;  // lasts 500 ms
    static constexpr uint16_t kArrow = 9002;

    // A command, and what is true after it and was not before. Without that it changes nothing.
    struct Case {
        int id;
        std::string payload;
        std::function<bool()> done = {};
    };

    ServerFightTest() {
        // The constructor runs before SetUp, so the tables are there when the base class starts
        // and the game is entered.
        serverFolder.Write("new_role.ini", "[role]\n");  // without heroes, because these tables don't contain them
        WriteFile("npc.csv", "ID,Job,MovSpeed,DefaultStartLevel,colorSkillId\n900,3,200,1,9001;9002;9003;9004\n");
        WriteFile("skill.csv",
                  "ID,MaxLevel,IsPassive,ReleaseType,PreTime,LoadingTime,CDTime,PvPCDRate\n"
                  "9001,1,0,2,500,,8000,1\n9002,1,0,1,,,,1\n9003,1,0,3,,500,8000,1\n");
        WriteFile("effect.csv", "ID,LoadingTime\n1,6000\n2,6000\n");
    }

    void SetUp() override {
        // A fatal failure in the base only leaves the base's own SetUp; this stops here too.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
        CMap* map = MapSystem_Shared()->CreateDefaultMap();
        map->type = kMapOrvikArena;
        CGameNpc* hero = HeroSystem_Shared()->CreateNpc(900);
        // The foe gets a fixed id, by which Foe finds it later.
        ASSERT_TRUE(GetUser()->GetHeroes().AddHero(hero) && HeroSystem_Shared()->CreateNpc(900, kFoe));
        GetUser()->SetServerFightHero(hero);
        for (CGameNpc* npc : {hero, &Foe()}) {
            npc->Skills().SetColorSkill(kColorWhite, kSpell);
            npc->Skills().SetColorSkill(kColorGreen, kChannel);
            npc->EnterMap(map, npc == hero ? 300 : 600);
            // Clears all parts of the value, so that the base of 1000 set next is all that counts
            // towards the maximum.
            npc->data[kAttrMaxHp] = SAttrValue();
            npc->data[kAttrMaxHp].base = 1000;
            npc->data[kAttrMoveSpeed].base = 200;
            npc->data.hp = 600;
        }
        // Throws away what was sent on entering, so that a test sees only the requests it causes
        // itself.
        TakeRequests();
    }

    // Hero and Foe dereference without a check, so call them only after SetUp has succeeded and
    // while both creatures exist.
    static CGameNpc& Hero() { return *GetOrvikHero(); }
    static CGameNpc& Foe() { return *ObjectCast<CGameNpc>(World()->FindCreature(kFoe)); }

    static std::string Message(const CGameSystemImp* system, int16_t id, const std::string& payload = {}) {
        return Bytes(kGameSystemMessage, static_cast<int16_t>(system->GetIndex()), id) + payload;
    }
    bool ServerSays(const std::string& packet) { return servers.Send(kRole, packet) && Settle(); }
    std::vector<std::string> TakeRequests() {
        Settle();
        return servers.TakeReceived(kRole);
    }

    // In their order: each cut at every length, then whole.
    static void Check(const CGameSystemImp* system, const std::vector<Case>& cases) {
        for (const Case& command : cases) {
            SCOPED_TRACE(testing::Message() << "command " << command.id << " in line " << &command - cases.data());
            const std::string before = State();
            // A payload of 4 bytes is tried with 0, 1, 2 and 3 bytes; an empty one has no cuts.
            for (size_t length = 0; length < command.payload.size(); ++length) {
                // Nothing may follow the cut payload, or the command would read those bytes in
                // place of the missing ones.
                ASSERT_FALSE(Takes(system, command.id, command.payload.substr(0, length), "")) << length;
                // A command that is cut short must not have applied the part it could read.
                ASSERT_TRUE(State() == before) << length;
                ASSERT_FALSE(command.done && command.done()) << length;
            }
            EXPECT_TRUE(Takes(system, command.id, command.payload));
            EXPECT_TRUE(command.done ? command.done() : State() == before);
        }
    }
    // Whether it reads just the payload, and leaves what follows.
    static bool Takes(const CGameSystemImp* system, int id, const std::string& payload,
                      const std::string& next = "next") {
        std::string bytes = payload + next;
        qo_lib::QoPacket in;
        in.BeginRead(bytes.data(), static_cast<int>(bytes.size()));
        // With "next" behind the payload, exactly 4 bytes must be left: fewer means that the
        // command read too much, more that it read too little.
        return system->ProcessCmd(id, in) && in.GetUnreadSize() == static_cast<int>(next.size());
    }

    template <class Form>
    static std::string Written(Form form) {
        qo_lib::QoPacket out(qo_lib::QoPacket::kMaxCapacity);
        out.BeginWrite();
        form(out);
        // The size is given because the bytes may contain zeros.
        return {out.GetData(), static_cast<size_t>(out.GetDataSize())};
    }
    static std::string UserForm(int32_t mode) {
        return Written([mode](qo_lib::QoPacket& out) { GetUser()->Serialize(out, mode); });
    }

private:
    // A change that isn't written here goes unnoticed by Check. The server time is included, so
    // two states are equal only if that clock stood still between them.
    static std::string State() {
        return Written([](qo_lib::QoPacket& out) {
            CGameUser& user = *GetUser();
            user.Serialize(out, CGameUser::kFullForm);
            user.Serialize(out, CGameUser::kDailyForm);
            WriteFields(out, GetServerTime(), App()->kusoEndTime, App()->GetChatLevel());
            for (CGameNpc* npc : {&Hero(), &Foe()}) {
                npc->SerializeAppearance(out, kSerializeAll);
                npc->Action().Serialize(out);
                npc->Effects().SerializeAppearance(out);
                WriteFields(out, npc->IsDead(), npc->State_ToShort(), npc->Skills().GetCoolDown(kSpell),
                            npc->Skills().FindFly(1) != nullptr);
            }
        });
    }
};
