/*
 * Tests the world's bookkeeping and its wire formats. CProbeSystem and its subclass write each
 * start, tick and exit to the shared g_calls, from which the order of the calls is read; Restart
 * clears it and builds a new world from a few lines of settings. The other world tests cover how
 * ids are given, taken over and freed, with Read passing object references through a packet. The
 * last ones need no world and check command channels, parameters and addresses.
 */
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/world/ip_address.h"
#include "common/world/wire.h"
#include "tests/common/packet_bytes.h"
#include "tests/common/rules_test.h"
#include "tests/qo_lib/log_capture.h"

using namespace std::string_literals;
using qo_lib::QoPacket;

namespace {

std::string g_calls;

class CProbeSystem : public CGameSystemImp {
    QO_CLASS(CProbeSystem)

public:
    bool Init(const qo_lib::QoIni&) override {
        // Two handlers share number 101 on purpose: the one without arguments is listed first and
        // is the one that must answer.
        static const Command<CProbeSystem> kCommands[] = {
            {Message<>(101), &CProbeSystem::Take, "take"},
            {Message<uint64_t>(101), &CProbeSystem::TakeNumber, "second"},
            {Message<uint64_t>(102), &CProbeSystem::TakeNumber, "number"},
        };
        RegisterCmd(this, kCommands);
        g_calls += "+" + GetName();
        // A system configured under the name "bad" refuses to start, which lets a test see how the
        // world handles that.
        return GetName() != "bad";
    }
    void Tick(uint32_t) override { g_calls += "." + GetName(); }
    void Exit() override { g_calls += "-" + GetName(); }

private:
    void Take() {}
    void TakeNumber(uint64_t) {}
};
QO_DEFINE_CLASS(CProbeSystem, CGameSystemImp, 0)

class CSecondProbeSystem : public CProbeSystem {
    QO_CLASS(CSecondProbeSystem)
};
QO_DEFINE_CLASS(CSecondProbeSystem, CProbeSystem, 0)

class WorldTest : public RulesTest {
protected:
    static bool Restart(const std::string& systems, SIdRange ownIds = kServerIds) {
        g_calls.clear();
        qo_lib::QoIni config;
        // After the leading plus sign comes the text of the settings themselves in place of a
        // path.
        config.LoadFile(("+[game_system]\n" + systems).c_str());
        return CreateWorld(config, ownIds);
    }

    // Writes a reference as class id, object id and two parameters of 0, each a single zero byte,
    // then reads it back. The flag created and the packet's error state are left for the caller to
    // inspect.
    CGameObject* Read(uint16_t classId, uint32_t id, const qo_lib::SRunTimeClass& kind = CGameObject::ClassRecord()) {
        packet.BeginWrite();
        WriteFields(packet, classId, id, uint8_t{0}, uint8_t{0}).BeginRead();
        return World()->ReadObject(packet, created, kind);
    }

    QoPacket packet{64};
    bool created = false;
};

TEST_F(WorldTest, SystemsAreNumberedAndRunInTheirOrderAndEndBackwards) {
    LogCapture log;
    // The two middle entries name an unknown class and one that is no system. Both are passed over
    // without using up a number, so b becomes number 2.
    ASSERT_TRUE(Restart("CProbeSystem=a\nCNoSuchClass=x\nCGameObject=y\nCSecondProbeSystem=b"));
    EXPECT_NE(log.Text().find("create game system failed, CGameObject = y"), std::string::npos);

    std::string name = "a";
    EXPECT_EQ(World()->GetGameSystem(name), World()->GetGameSystem(1));
    // The same string is changed in place, so a lookup that went by its address would still find
    // a.
    name[0] = 'b';
    CGameSystemImp& second = *World()->GetGameSystem(name);
    // Three 16-bit numbers, high byte first: 2, 2 and 103, which is 0x67.
    EXPECT_EQ(BytesOf(second.BeginWriteCmd(packet, 103)), "\0\2\0\2\0\x67"s);
    for (const int index : {-1, 0, 3, 40}) EXPECT_FALSE(World()->GetGameSystem(index));

    packet.BeginRead();  // too short for the number
    // The packet has no eight bytes to give, so success shows that Take ran and not TakeNumber.
    EXPECT_TRUE(second.ProcessCmd(101, packet));
    // 102 fails because its number cannot be read, 103 because it has no handler.
    EXPECT_FALSE(second.ProcessCmd(102, packet) || second.ProcessCmd(103, packet));

    World()->Tick(1);
    DestroyWorld();
    EXPECT_EQ(g_calls, "+a+b.a.b-b-a");

    EXPECT_FALSE(Restart("CProbeSystem=bad\nCSecondProbeSystem=b"));
    // A failed Init stops the start: b is not begun, and the failed system gets no Exit.
    EXPECT_EQ(g_calls, "+bad");
}

TEST_F(WorldTest, ANewIdPassesOverThoseThatTheServerHasTaken) {
    const uint32_t first = World()->CreateObject(1001, 0, 0, 0)->GetObjId();
    // An id other than 0 is taken as given, as for an object numbered by the server; if it is in
    // use, the result is null.
    ASSERT_TRUE(World()->CreateObject(1001, first + 1, 0, 0));
    EXPECT_FALSE(World()->CreateObject(1001, first + 1, 0, 0));
    EXPECT_EQ(World()->CreateObject(1001, 0, 0, 0)->GetObjId(), first + 2);
}

TEST_F(WorldTest, NewIdsGoRoundWithinTheirRange) {
    ASSERT_TRUE(Restart("CProbeSystem=a", {50, 52}));
    EXPECT_EQ(World()->CreateObject(1001, 0, 0, 0)->GetObjId(), 50u);
    // Both ends belong to the range. After 52 the count returns to the start, but 50 is held by a
    // living object, so 51 follows. It is free again because NextFreeId creates nothing.
    for (const uint32_t id : {51, 52, 51}) EXPECT_EQ(World()->NextFreeId(), id);
}

TEST_F(WorldTest, ADestroyedObjectStaysToTheEndOfTheTickAndIsThenNobodysPlayer) {
    CGameUser* user = World()->CreateUser();
    const uint32_t id = user->GetObjId();
    user->OnEnterWorld();
    SetUser(user);
    World()->DestroyObject(user);
    // Destroying twice within a tick must do no more than destroying once.
    World()->DestroyObject(user);
    EXPECT_TRUE(World()->FindObject(id));
    EXPECT_FALSE(World()->FindCreature(id));
    World()->Tick(1);
    EXPECT_FALSE(World()->FindObject(id) || World()->FindUserByObjId(id) || GetUser());
}

TEST_F(WorldTest, AUserKeepsItsPlaceUnderAnIdThatAnotherObjectHeld) {
    CGameUser* user = World()->CreateUser();
    const uint32_t oldId = user->GetObjId();
    user->OnEnterWorld();
    World()->CreateObject(1003, 500, 0, 0);
    // The object that held 500 has to give way, and the user's old id is no longer found.
    World()->ChangeObjectId(*user, 500);
    EXPECT_EQ(World()->FindUserByObjId(500), user);
    EXPECT_EQ(World()->FindCreature(500), user);
    EXPECT_FALSE(World()->FindObject(oldId) || World()->FindUserByObjId(oldId));
}

TEST_F(WorldTest, AReferenceFindsMakesOrReplacesItsObjectButNeverOneOfAWrongKind) {
    CGameObject* plain = Read(1001, 7);
    EXPECT_TRUE(plain && created);
    EXPECT_TRUE(Read(1001, 7) == plain && !created);
    // Another class under the same id replaces the object, so it counts as created.
    EXPECT_TRUE(ObjectCast<CGameCreature>(Read(1003, 7)) && created);

    // None of these classes is a user, so each reference is refused and marks the packet as
    // faulty.
    for (const uint16_t classId : {0, 1001, 1002, 1003, 1005, 9999}) {
        EXPECT_FALSE(Read(classId, 7, CGameUser::ClassRecord())) << classId;
        EXPECT_TRUE(packet.IsError());
    }
    EXPECT_FALSE(Read(1002, 7));
    // The refused references have left the creature with id 7 in place.
    EXPECT_TRUE(World()->FindCreature(7));

    World()->CreateObject(1001, 8, 101, 0);
    // The object was made with 101; the 0 in the reference takes its place.
    EXPECT_EQ(Read(1001, 8)->GetParam1(), 0u);
}

TEST(CmdChannel, OfTwoHandlersWithOneNumberTheFirstIsCalledAndTheLogNamesTheOther) {
    LogCapture log;
    CCmdChannel channel;
    channel.AddCmd(
        7, [](QoPacket&) { return kHandled; }, "first");
    channel.AddCmd(
        7, [](QoPacket&) { return kUnreadable; }, "second");
    QoPacket packet(8);
    EXPECT_TRUE(channel.RecvCmd(7, packet));
    EXPECT_NE(log.Text().find("'second' is never called"), std::string::npos);
}

TEST(WorldWire, AParameterTakesAsFewBytesAsItCan) {
    // The first byte tells the form: 0 stands alone, 1 precedes one byte, 2 two bytes and 3 four,
    // high byte first. 255 and 65535 already move to the next wider form.
    const std::pair<uint32_t, std::string> cases[] = {
        {0, "\0"s}, {254, "\1\xfe"s}, {255, "\2\0\xff"s}, {65534, "\2\xff\xfe"s}, {65535, "\3\0\0\xff\xff"s},
    };
    for (const auto& [value, bytes] : cases) {
        QoPacket packet(8);
        packet.BeginWrite();
        CGameWorld::WriteParam(value, packet);
        EXPECT_EQ(BytesOf(packet), bytes);
        packet.BeginRead();
        // Starts at 1 so that the case of 0 cannot pass with the variable untouched.
        uint32_t read = 1;
        CGameWorld::ReadParam(read, packet);
        EXPECT_EQ(read, value);
    }
}

TEST(WorldWire, AnAddressHasFourParts) {
    // Each part keeps its low eight bits, so 257 becomes 1; an address with three parts gives 0.
    EXPECT_EQ(IP2DW("10.0.0.257"), 0x0A000001u);
    EXPECT_EQ(IP2DW("10.0.1"), 0u);
    EXPECT_EQ(DW2IP(3232235777), "192.168.1.1");
}

}  // namespace
