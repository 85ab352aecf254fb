// Servers that say what they should not: the client may show nonsense, but it stays whole and can start over.
// The commands come from the channels of all stages and game systems, so a new one is tried without a line here.

#include "client/scene/battle/map_client.h"
#include "client/stages/start/gate_list.h"
#include "client/systems/family_client.h"
#include "client/systems/family_mines_client.h"
#include "client/systems/mail_client.h"
#include "client/systems/mining_client.h"
#include "client/systems/sync/sync_system.h"
#include "client/systems/tower_client.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/npc.h"
#include "common/protocol/family.h"
#include "common/protocol/map.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "tests/client/online_test.h"
#include "tests/common/dice.h"

namespace {

using qo_lib::QoPacket;
using Samples = std::vector<std::string>;

// Feeds the client damaged, joined and made-up commands and checks that it survives them. Samples
// start as well-formed bytes, partly written from the live player; Damaged and MadeUp spoil them,
// and Deliver reads them straight into the current stage. Frames pass now and then, so that open
// windows meet the nonsense too. Each test ends with ExpectAFreshStart, where the same process has
// to enter the game again as the same role.
constexpr int kTurnsOfCommand = 30;

class DamagedCommandsTest : public OnlineTest, public testing::WithParamInterface<unsigned> {
protected:
    // Reads from a block of just that size, where the sanitizers see every step outside.
    template <class Reader>
    static void Read(const std::string& bytes, Reader reader) {
        std::vector<char> block(bytes.begin(), bytes.end());
        QoPacket in;
        in.BeginRead(block.data(), static_cast<int>(block.size()));
        reader(in);
    }
    static void Deliver(const std::string& bytes) {
        // One string can hold several commands. The stage is looked up anew for each, since a
        // command may have changed it, and reading stops at the first one that is refused or
        // leaves the packet in error.
        Read(bytes, [](QoPacket& in) {
            for (int16_t id = 0; in.ReadShort(id) && App()->GetCurStage()->ProcessCmd(id, in) && !in.IsError();) {
            }
        });
    }

    // Nothing may send the client to another host, so a command with an address is only ever cut.
    static std::string WithoutAddresses(std::string bytes) {
        for (const std::string& id : {Bytes(l2c::kRedirect), Bytes(s2c::kConnectAcross)}) {
            // Overwriting the first byte breaks the match, so the search can go on from the same
            // place. Payload bytes that happen to look like such an id are changed as well, which
            // does no harm to a test of nonsense.
            for (size_t at = 0; (at = bytes.find(id, at)) != std::string::npos;) bytes[at] = 0x55;
        }
        return bytes;
    }
    std::string Damaged(const Samples& samples) {
        const std::string& bytes = dice.Among(samples);
        // About 3 in 100 results are a cut address command, 12 are two samples joined, and the
        // other 85 are one damaged sample. Addresses are taken out after the damage, because the
        // damage could itself have formed such an id.
        if (!dice.OneIn(30)) return WithoutAddresses(dice.OneIn(8) ? bytes + dice.Among(samples) : dice.Damage(bytes));
        const SServerAddress server{localserver::kHost, ports.secondGame};
        return dice.Cut(dice.OneIn(2) ? Bytes(l2c::kRedirect, SRedirect{{}, server})
                                      : Bytes(s2c::kConnectAcross, SConnectAcross{1, server}));
    }

    std::string WholeUser() {
        QoPacket out(QoPacket::kMaxCapacity);
        // The number of the form goes into the packet before the form itself. The string is built
        // with an explicit length because the bytes may contain zeros.
        GetUser()->Serialize(WriteFields(out, uint8_t{CGameUser::kFullForm}), CGameUser::kFullForm);
        return {out.GetData(), static_cast<size_t>(out.GetDataSize())};
    }

    // The first bytes of each command that a stage knows, and of each that a game system knows.
    static Samples HeadsOf(const CGameStage& stage) {
        Samples heads;
        for (const SCmdIdx& command : stage.Channel().Commands())
            heads.push_back(Bytes(static_cast<int16_t>(command.id)));
        return heads;
    }
    static Samples HeadsOfSystems() {
        Samples heads;
        for (int16_t index = 1; index < CGameWorld::kSystemSlots; ++index) {
            const CGameSystemImp* system = World()->GetGameSystem(index);
            if (!system) continue;
            for (const SCmdIdx& command : system->Channel().Commands()) {
                heads.push_back(Bytes(kGameSystemMessage, index, static_cast<int16_t>(command.id)));
            }
        }
        return heads;
    }

    // The messages whose payload can't be completed by made-up fields.
    static Samples LongMessages() {
        constexpr LineUp kTeam = {0, 1, 2, kNoHero, kNoHero};
        CGameUser& user = *GetUser();
        // Each payload goes through its own handler as it is built and has to be used up to the
        // last byte. So a sample is known to be well formed before it gets damaged. The handlers
        // really act on the client while the samples are made.
        const auto message = [](const CGameSystemImp* system, int16_t id, const std::string& payload) {
            const std::string bytes = Bytes(kGameSystemMessage, static_cast<int16_t>(system->GetIndex()), id) + payload;
            Read(payload,
                 [&](QoPacket& in) { EXPECT_TRUE(system->ProcessCmd(id, in) && in.GetUnreadSize() == 0) << id; });
            return bytes;
        };

        SMail mail;
        mail.id = 5;
        mail.accessory.items.push_back(std::make_unique<CItemInstance>());
        FamilyInfo family;
        family.AddMember(SFamilyPerson::Of(user));
        CUserMiningInfo mining(user);
        mining.plunder.targetId = mining.plunder.mine.id = 7;
        mining.plunder.mine.SetHeroes(user, kTeam);
        CFamilyMines mines;
        EWarPhase phase = kWarFighting;
        mines.mines[0].SendDefense(user, kTeam);
        mines.mines[0].SendApply(3);
        CBabelHeroInfo tower(user);
        tower.floor = 1;
        tower.lineUp = kTeam;
        tower.SetEnemyData();
        user.SetServerFightHero(user.GetHeroes().GetHero(0));
        // One delivery leaves the map, enters it again and then brings the fighter, so an
        // undamaged fighter meets a fresh map whatever the turns before have left.
        const std::string map =
            message(MapSystem(), s2c_map::kLeave, "") +
            message(MapSystem(), s2c_map::kEnter, Bytes(SMapEntry{2, 77, 1, 2, kMapDuel, 3, 400, -1, 1}));
        const std::string fighter = Written([&user](QoPacket& out) {
            CGameWorld::WriteObject(*user.GetHeroes().GetHero(1), out);
            user.GetHeroes().GetHero(1)->SerializeAppearance(out, kSerializeAll);
        });
        return {
            map + message(MapSystem(), s2c_map::kOthersEnter, fighter),
            message(SysMail_Clt(), s2c_mail::kChanged, Bytes(int{kMailAdded}) + Written(FORM(mail.Serialize))),
            message(FamilyMgrSystem(), s2c_family::kMembers, Written(FORM(family.SerializeMembers))),
            message(MiningSystem(), s2c_mining::kPlunder, Written(FORM(mining.SerializeSelfPlunder))),
            message(MiningSystem(), s2c_mining::kFamilyMines, Written(FORM(mines.SerializeFamilyList, phase))),
            message(BabelSystem(), s2c_tower::kHeroes, Written([&tower](QoPacket& out) {
                        // The handler reads both parts from one payload, so they are written back
                        // to back in this order.
                        tower.SerializeHeroDB(out);
                        tower.SerializeHeroIndexDB(out);
                    })),
            message(BabelSystem(), s2c_tower::kEnemies, Written(FORM(tower.SerializeEnemy))),
        };
    }

    // Fields that could be meant, often followed by zeros. They are valid for the rest of almost any payload, so the
    // handler continues and acts on them.
    std::string MadeUp(const std::string& head) {
        // There may be no player, since earlier commands can have removed it and the tests destroy
        // it between stages. The object id is then 0.
        const CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().GetHero(0) : nullptr;
        const uint32_t creature = hero && dice.OneIn(2) ? hero->GetObjId() : GetUser() ? GetUser()->GetObjId() : 0;
        // Ids that really exist let a handler find its object and go on from there, while random
        // bytes alone would mostly fail at the lookup.
        const std::string fields[] = {Bytes(creature),      Bytes(hero ? hero->GetNpcId() : 0),
                                      Bytes(dice.Below(4)), Bytes("text"),
                                      dice.Noise(1),        dice.Noise(2),
                                      dice.Noise(4)};
        std::string payload;
        for (int count = dice.Below(8); count > 0; --count) payload += dice.Among(fields);
        if (dice.OneIn(2)) payload += std::string(dice.Below(400), 0);
        // The damage touches the payload alone, so the command still reaches its handler, unless
        // its head is one of those with an address.
        return WithoutAddresses(head + (dice.OneIn(4) ? dice.Damage(payload) : payload));
    }

    void NowAndThenAFrame() {
        if (!dice.OneIn(10)) return;
        // Boxes raised by earlier commands are closed first, so they don't pile up. The time that
        // passes then lets the windows work with what they were told.
        for (CGameTipBox* box : Boxes()) box->CloseTip();
        Pass(50);
    }

    void ExpectAFreshStart() {
        ExitApp();
        ASSERT_TRUE(EnterGame());
        EXPECT_EQ(GetUser()->name, kRole);
    }

    Dice dice{GetParam()};
};

TEST_P(DamagedCommandsTest, OnTheWayIntoTheGame) {
    ASSERT_TRUE(EnterGame());
    QoPacket object(64);
    CGameWorld::WriteObject(*GetUser(), object);
    const std::string entry = Bytes(s2c::kEnterGame) + std::string(object.GetData(), object.GetDataSize()) +
                              Bytes(uint64_t{7}) + WholeUser() + Bytes(SWorldEntry{});
    const Samples atStart = {
        Bytes(l2c::kLoginRet, SLoginAnswer{ELR_OK, 1, 0, SLoginAnswer::kWithSerial, "a", "b", "c", 0, ""}),
        Bytes(l2c::kLoginRet,
              SLoginAnswer{ELR_BARRED, 0, 0, SLoginAnswer::kPlain, "", "", "", 5, "<c=ff0000>Cheating %s</c>"}),
        Bytes(l2c::kRegisterRet, ELR_OK)};
    // The entry stands three times among eight samples, so it is picked 3 times in 8 and its long
    // chain of fields gets more of the damage.
    const Samples atRole = {entry,
                            entry,
                            entry,
                            Bytes(s2c::kWaiting, 3),
                            Bytes(s2c::kRoleList, false),
                            Bytes(s2c::kCreateRoleRet, true),
                            Bytes(s2c::kKusoTime, 9),
                            Bytes(s2c::kCloseReason, "closed")};
    const SListedArea area{true, {0, 1, 0, "One", "host", 1, 2, {3, 4}, {"Three", "Four"}}};
    const Samples lists = {
        Bytes(list2c::kAreas, 7, "ID,name,startArea,endArea\n1,North,1,10\n", SAreaList{{area, area}, "host", 1}),
        Bytes(list2c::kRecharge, std::vector<int32_t>{1, 2})};

    for (int turn = 0; turn < 60; ++turn) {
        // An entry that got through in the last turn leaves a player behind, who must go before
        // the start stage begins again.
        if (GetUser()) World()->DestroyObject(GetUser(), true);
        App()->SetCurStage(kStartStage);
        Deliver(Damaged(atStart));
        NowAndThenAFrame();
        App()->SetCurStage(kRoleStage);
        Deliver(Damaged(atRole));
        NowAndThenAFrame();
        // Back to 0, so that a version kept from an earlier turn has no say in how this list is
        // read. Lists are no stage commands, so they go straight to their own reader.
        ServerAreas().groupsVersion = 0;
        Read(Damaged(lists), [](QoPacket& in) { CGetGateList("", 0).OnReceive(nullptr, in); });
    }
    ExpectAFreshStart();
}

TEST_P(DamagedCommandsTest, InTheGame) {
    ASSERT_TRUE(EnterGame() && JoinChat());
    const std::string update = Bytes(s2c::kEnterUpdate, GetUser()->GetObjId()) + WholeUser() + Bytes(GetServerTime());
    const std::string userUpdate =
        Bytes(kGameSystemMessage, static_cast<int16_t>(SystemSync()->GetIndex()), s2c_sync::kUserUpdate) + WholeUser();
    const Samples small = {Bytes(s2c::kReconnectRet, false), Bytes(s2c::kCloseReason, "closed")};
    const Samples heads = HeadsOfSystems();
    const SChatMsgInfo line{"Mira", 7, 3, 9, "Well met", 0, 0, 101, "Owls"};
    const Samples chat = {Bytes(chat2c::kMessages, SChatBatch{kChatWorld, 4, {line, line}}), Bytes(chat2c::kInit, 5),
                          Bytes(chat2c::kNearby, true, SNearbyPlayer{1, 7, "Mira", 101, 1, 2, 3})};

    for (int turn = 0; turn < 600; ++turn) {
        if (dice.OneIn(6)) {
            // Most of a user is the empty bag, so the damage is often put before that.
            const std::string& whole = dice.OneIn(2) ? update : userUpdate;
            // With head at 100 of 1000 bytes, the first 100 are damaged and the other 900 follow
            // untouched. With head at the full size, the damage may fall anywhere.
            const size_t head = dice.OneIn(2) ? whole.size() : dice.Below(whole.size());
            Deliver(Damaged({whole.substr(0, head)}) + whole.substr(head));
        }
        const std::string message = MadeUp(dice.Among(heads));
        // About 2 in 100 turns send a small sample. Of the others a quarter go through Damaged and
        // the rest arrive as they were made up.
        Deliver(dice.OneIn(50) ? Damaged(small) : dice.OneIn(4) ? Damaged({message}) : message);
        // The closing zero is added after the damage, which therefore can't take it away.
        if (dice.OneIn(4)) servers.SendChat(kRole, Damaged(chat) + '\0');
        NowAndThenAFrame();
    }
    ExpectAFreshStart();
}

TEST_P(DamagedCommandsTest, EveryCommandOfEveryStage) {
    ASSERT_TRUE(EnterGame());
    // The player from EnterGame is there for the first stage and is removed before the next one,
    // whose commands then run without a player unless they create one.
    for (const char* name : {kGameStage, kRoleStage, kStartStage}) {
        for (const std::string& head : HeadsOf(*App()->FindStage(name))) {
            for (int turn = 0; turn < kTurnsOfCommand; ++turn) {
                // Set again for each turn, since the command before may have changed the stage.
                App()->SetCurStage(name);
                Deliver(MadeUp(head));
                NowAndThenAFrame();
            }
        }
        if (GetUser()) World()->DestroyObject(GetUser(), true);
    }
    ExpectAFreshStart();
}

TEST_P(DamagedCommandsTest, EveryCommandOfEverySystem) {
    ASSERT_TRUE(EnterGame());
    const Samples heads = HeadsOfSystems();
    ASSERT_FALSE(heads.empty());
    for (const std::string& head : heads) {
        const EFUNC_TYPE window = dice.Among(CWindowRegistration::Ids());  // which may hear of it
        OpenWindow(window);
        for (int turn = 0; turn < kTurnsOfCommand; ++turn) {
            Deliver(MadeUp(head));
            NowAndThenAFrame();
        }
        // The HUD can be gone after such commands. Dropping the window keeps a long run from
        // gathering more and more open ones.
        if (Hud()) Hud()->DropFunction(window);
    }
    ExpectAFreshStart();
}

TEST_P(DamagedCommandsTest, LongMessagesOfTheSystems) {
    ASSERT_TRUE(EnterGame());
    const Samples messages = LongMessages();
    for (int turn = 0; turn < 200; ++turn) {
        if (dice.OneIn(20)) OpenWindow(dice.Among(CWindowRegistration::Ids()));
        // A quarter of the messages arrive undamaged, which puts sound state back for the next
        // damage to act on.
        Deliver(dice.OneIn(4) ? dice.Among(messages) : Damaged(messages));
        NowAndThenAFrame();
    }
    ExpectAFreshStart();
}

// The seed is the parameter and also the end of the test's name, so a failure tells which dice to
// repeat.
INSTANTIATE_TEST_SUITE_P(Seed, DamagedCommandsTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
