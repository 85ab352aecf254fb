/*
 * Plays small requests of one player against the local servers: names, heads, purchases, the block
 * list and game master commands. A test enters the game, sends a request, lets enough frames run
 * for the answer, and then reads GetUser(), the client's copy of the player. Many requests skip
 * the client's checks, so that it is the server that must refuse them. What has to last is read
 * once more after the app and the servers have started again.
 */
#include "client/systems/misc_client.h"

#include <set>

#include "client/core/client_events.h"
#include "client/systems/block_list_client.h"
#include "client/systems/sync/system_messages.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/world/events.h"
#include "engine/text/label.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

using localserver::Gift;

class MiscSystemTest : public OnlineTest {
protected:
    // The head of a message from this system: the general number, the system's index, then the id.
    // A test appends a payload of its own to forge an answer.
    static std::string Head(int16_t id) { return Bytes(kGameSystemMessage, I16(MiscSystem()->GetIndex()), id); }
    // Past the client's own checks.
    template <class... Fields>
    bool Request(int16_t id, Fields... fields) {
        // True says that the packet went out and the frames have run, not that the server agreed.
        // The tests must read that from the user.
        return App()->SendPacket(WriteFields(MiscSystem()->BeginWriteCmd(Packet(), id), fields...)) && Settle();
    }
    bool LogInAgain() {
        // The servers start again on the same data folder and the client with a new app, so what
        // is seen afterwards comes from what was stored.
        ExitApp();
        return RestartServers() && EnterGame();
    }
};

TEST_F(MiscSystemTest, NamesAreCheckedByBytesCharactersAndTheFilter) {
    ASSERT_TRUE(StartApp());
    const std::pair<std::string, EChangeNameError> cases[] = {
        {"Al", kNameWrongLength},
        {"Ali", kNameAllowed},
        {"Aé", kNameAllowed},
        {"云", kNameTooFewCharacters},
        {"Ali\xff", kNameTooFewCharacters},
        {"一二三四五六七", kNameAllowed},
        {std::string(22, 'a'), kNameWrongLength},
        {"   ", kNameTooFewCharacters},
        {"\u3000\u3000", kNameTooFewCharacters},
        {"\u00A0\u200B \uFEFF\u3164", kNameTooFewCharacters},
        {"\u3000云 ", kNameAllowed},
        {"aDmin", kNameBanned},
    };
    for (const auto& [name, error] : cases)
        EXPECT_EQ(MiscSystem()->CheckChangeName(nullptr, name, true), error) << name;
    // The name itself is fine, so the error comes from the null user alone, which the last
    // argument allowed above.
    EXPECT_EQ(MiscSystem()->CheckChangeName(nullptr, "Ali", false), kNameNoUser);
}

TEST_F(MiscSystemTest, EveryNameThatCanBeProposedIsAllowedAndFitsTheBox) {
    // The language changes at the end of the first round, before the next StartApp, so the second
    // table is tried by an app that runs in Chinese.
    for (const char* file : {"nametable.csv", "zh_nametable.csv"}) {
        ASSERT_TRUE(StartApp());
        std::unique_ptr<CRoleNameTable> table;
        ASSERT_TRUE(LoadTable(table, file, ETexts::kNone));
        std::set<std::string> names;
        for (const SNameInfo* first : table->Rows()) {
            // Any beginning may meet any ending, so 100 rows would give up to 10,000 names. The
            // set drops those that come out twice.
            for (const SNameInfo* second : table->Rows()) names.insert(first->beginning + second->ending);
        }
        for (const std::string& name : names) {
            int characters = 0;
            qo_lib::GetUTF8Size(name.data(), static_cast<int>(name.size()), characters);
            // The name check limits bytes, which says little about width, so the characters are
            // counted separately.
            EXPECT_LE(characters, 7) << name;
            EXPECT_EQ(MiscSystem()->CheckChangeName(nullptr, name, true), kNameAllowed) << name;
        }
        EXPECT_TRUE(names.count(GetRandomName()));
        ExitApp();
        UseChinese();
    }
}

TEST_F(MiscSystemTest, TheChatServerIsFoundWithoutAsking) {
    ASSERT_TRUE(EnterGame());
    // This is the server's view of the player, so it turns true only when the chat login has
    // reached the server. The test itself sends nothing for it.
    EXPECT_TRUE(Await([this] { return Player().inChat; }));
}

TEST_F(MiscSystemTest, NameHeadAndPurchasesAreKeptByTheServer) {
    ASSERT_TRUE(EnterGame() && servers.Give(kRole, Gift::kDiamonds, 1000) && Settle());
    const int diamonds = GetUser()->data.diamonds;
    const int stamina = GetUser()->stamina.points;
    ASSERT_TRUE(Request(c2s_misc::kChangeName, "Brannoc"));
    // Read after the first rename, because the price depends on the user's state. The diamonds
    // were noted before it, so the sum below also shows that the first rename was free: only the
    // second one and the first stamina purchase are paid.
    const int price = RenamePrice(*GetUser()) + GetUser()->GetVipInfo()->buyBp[0];
    ASSERT_TRUE(Request(c2s_misc::kChangeName, "Corwyn") && Request(c2s_misc::kChangeHead, kHeroHead, 102) &&
                Request(c2s_misc::kBuyBp));

    // The first round checks what the answers made of the user, the second what a new login
    // brings. The user is fetched anew in each round because the login replaces it.
    for (const char* when : {"as answered", "as stored"}) {
        SCOPED_TRACE(when);
        const CGameUser& user = *GetUser();
        EXPECT_EQ(user.name, "Corwyn");
        EXPECT_EQ(user.profile.renames, 2u);
        EXPECT_EQ(user.profile.headId, 102u);
        EXPECT_EQ(user.stamina.purchases, 1);
        EXPECT_EQ(user.stamina.points, stamina + GetBuyBPCount());
        EXPECT_EQ(user.data.diamonds, diamonds - price);
        ASSERT_TRUE(LogInAgain());
    }
    // Renaming has set the old name free, so a role of another account can take it.
    EXPECT_TRUE(servers.AddAccount("successor", "second come") && servers.AddRole("successor", 1, kRole));
}

TEST_F(MiscSystemTest, TheServerGrantsNothingAgainstTheRules) {
    // This role exists only to occupy the name that the player asks for below.
    ASSERT_TRUE(servers.AddAccount("namesake", "first come") && servers.AddRole("namesake", 1, "Roland"));
    ASSERT_TRUE(EnterGame());
    const uint32_t head = GetUser()->profile.headId;
    // One name for each reason to refuse: taken, too short, banned, and with a line break.
    for (const char* name : {"Roland", "Al", "admin", "A\nB"}) ASSERT_TRUE(Request(c2s_misc::kChangeName, name));
    EXPECT_EQ(GetUser()->name, kRole);
    EXPECT_FALSE(GetUser()->profile.renamed);

    for (const auto& [kind, id] : {std::pair(kHeroHead, 112), {kSpecialHead, 13}, {kSpecialHead, 99}}) {
        // The client's copy is set to the wanted head first. Only an answer from the server can
        // put the old one back, so the check cannot pass merely because nothing happened.
        GetUser()->profile.headId = id;
        ASSERT_TRUE(Request(c2s_misc::kChangeHead, kind, id));
        EXPECT_EQ(GetUser()->profile.headId, head) << id;
    }

    const size_t allowed = GetUser()->GetVipInfo()->buyBp.size();
    // One request more than allowed: with 3 prices there are 4 requests, and 3 purchases must be
    // counted.
    for (size_t i = 0; i <= allowed; ++i) ASSERT_TRUE(Request(c2s_misc::kBuyBp));
    EXPECT_EQ(GetUser()->stamina.purchases, allowed);
    // A refusal has to be answered as well, or the client would go on waiting for it.
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());

    const int points = GetUser()->skillPoints.points;
    GetUser()->skillPoints = {};  // so that the client asks for more
    // The points were full on the server and emptied only here, so its answer must bring them back
    // without counting a purchase.
    MiscSystem()->SendBuySp();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetUser()->skillPoints.points, points);
    EXPECT_EQ(GetUser()->skillPoints.purchases, 0);
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());

    ASSERT_TRUE(Request(c2s_misc::kChangeName, "Brannoc"));
    // Makes sure that the next refusal is about money. The first rename was free and has
    // succeeded, so "Brannoc" has to stay.
    ASSERT_LT(GetUser()->data.diamonds, RenamePrice(*GetUser()));
    ASSERT_TRUE(Request(c2s_misc::kChangeName, "Corwyn"));
    EXPECT_EQ(GetUser()->name, "Brannoc");
}

TEST_F(MiscSystemTest, OnlyAGameMasterCommandsAndTheServerAsksWhetherHeIsOne) {
    ASSERT_TRUE(EnterGame());
    // The log is written to nodes that are found by these tags, so the test puts up its own.
    auto& panel = engine::RunningScene()->Put<engine::Node>(engine::At(0, 0).Tag(CSystemMessages::kLogPanelTag));
    auto& log = panel.Put<engine::Label>(engine::At(0, 0).Tag(CSystemMessages::kLogLabelTag));
    const auto type = [](const char* command) {
        Broadcast(CEV_GM_COMMAND, command);
        return GetUser() != nullptr;
    };
    const std::string refused = "authority: Insufficient permissions\n";
    ASSERT_TRUE(type("-level 9") && Settle());
    EXPECT_EQ(log.GetText(), refused);
    // Raises only the client's copy. The client now sends the command, and the server, which goes
    // by its own record, still refuses.
    GetUser()->account.authority = 1;
    ASSERT_TRUE(type("") && type("help") && type("-%s") && Settle());
    // The percent sign has to appear as typed, so a command must not serve as a format string.
    EXPECT_EQ(log.GetText(), refused + "gm cmd wrong format\nsend gm cmd: -%s\n" + refused);
}

TEST_F(MiscSystemTest, WhoIsBlockedStaysBlocked) {
    // The low bits of a role's id are left for the server, and the number of the role stands above
    // them.
    constexpr uint64_t kPuddlejump = 1 << localserver::kServerIdBits;
    constexpr uint64_t kLittleMoth = 2 << localserver::kServerIdBits;
    ASSERT_TRUE(EnterGame());
    for (const uint64_t id : {kPuddlejump, kLittleMoth}) BlockList()->Block({id, "Grim", "grim.png", 7});
    BlockList()->Unblock(kPuddlejump);
    // The frames must run before the app ends, so that the requests reach the servers in time.
    ASSERT_TRUE(Settle() && LogInAgain());
    ASSERT_EQ(GetUser()->chat.blocked.size(), 1u);
    EXPECT_EQ(GetUser()->chat.blocked[0].id, kLittleMoth);
}

TEST_F(MiscSystemTest, ACutAnswerChangesNothing) {
    ASSERT_TRUE(EnterGame());
    // The payload stops after the name. The handler has to read the whole answer before it changes
    // the user, or the new name would already be in place here.
    ASSERT_TRUE(servers.Send(kRole, Head(s2c_misc::kChangeName) + Bytes(U8{1}, "Brannoc")) && Settle());
    EXPECT_EQ(GetUser()->name, kRole);
    EXPECT_FALSE(GetUser()->profile.renamed);
}

}  // namespace
