// The client and the local servers share their records, so only these bytes hold both to what real servers speak.

#include <gtest/gtest.h>

#include "common/model/record/record_io.h"
#include "common/protocol/absence.h"
#include "common/protocol/activity.h"
#include "common/protocol/battle.h"
#include "common/protocol/block_list.h"
#include "common/protocol/camp_war.h"
#include "common/protocol/chat_server.h"
#include "common/protocol/explore.h"
#include "common/protocol/family.h"
#include "common/protocol/friend.h"
#include "common/protocol/game_server.h"
#include "common/protocol/gift_code.h"
#include "common/protocol/golden_hand.h"
#include "common/protocol/group.h"
#include "common/protocol/guide.h"
#include "common/protocol/hero.h"
#include "common/protocol/item.h"
#include "common/protocol/lbs.h"
#include "common/protocol/list_server.h"
#include "common/protocol/lottery.h"
#include "common/protocol/mail.h"
#include "common/protocol/map.h"
#include "common/protocol/mark.h"
#include "common/protocol/mining.h"
#include "common/protocol/orvik.h"
#include "common/protocol/pond.h"
#include "common/protocol/pve_orvik.h"
#include "common/protocol/ranking.h"
#include "common/protocol/recharge.h"
#include "common/protocol/recharge_return.h"
#include "common/protocol/register.h"
#include "common/protocol/seven_days.h"
#include "common/protocol/share.h"
#include "common/protocol/shop.h"
#include "common/protocol/task.h"
#include "common/protocol/tower.h"
#include "common/protocol/world_boss.h"
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_city.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/mail/mail.h"
#include "common/systems/mining/family_mines.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "common/systems/shop/packages.h"
#include "common/systems/shop/shop.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/task/user_task.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "qo_lib/util.h"
#include "tests/common/packet_bytes.h"

namespace {

// A command and its bytes in hexadecimal, with a blank between two fields. The text "a" is 00026100.
using Form = std::pair<std::string, std::string>;

// Compares the bytes of each row with its hexadecimal text, after turning the bytes into
// lower-case digits. The structured binding copies the pair on purpose, since the elements of an
// initializer list are const and the blanks have to be erased from the expected text. A mismatch
// is not fatal, so the later rows are still compared and one run shows each row that differs.
void ExpectForms(std::initializer_list<Form> forms) {
    for (auto [bytes, expected] : forms) {
        // The trace is taken before the blanks are erased, so a failure shows the expected text
        // with its fields still apart, while the compared strings have none.
        SCOPED_TRACE(expected);
        std::string digits;
        // The loop variable is unsigned because a negative char would be widened with its sign:
        // byte ff would print as ffffffff. The width of two keeps the leading zero, so 10 becomes
        // 0a and two digits always make one byte.
        for (const unsigned char byte : bytes) digits += qo_lib::CA("%02x", byte);
        // The blanks serve the reader alone. Rows that join two literals without a blank between
        // them, or write ffffffff01 in one piece, compare in the same way.
        expected.erase(std::remove(expected.begin(), expected.end(), ' '), expected.end());
        EXPECT_EQ(digits, expected);
    }
}

// Sets every field to a value of its own, whatever the result and kind, so the rows that use it
// show which fields the record leaves out. With ELR_OK the kind decides how many texts follow:
// kPlain none, kWithAccount the account, kWithSerial account, serial and alias. Another result
// drops the server, the reserved number and the kind.
std::string LoginAnswer(uint8_t result, SLoginAnswer::Kind kind) {
    SLoginAnswer answer;
    answer.result = result;
    answer.serverId = 3;
    answer.reserved = 4;
    answer.kind = kind;
    answer.account = "a";
    answer.serial = "b";
    answer.alias = "c";
    // These two reach the packet with ELR_BARRED, as 00000005 00026400 right behind the result 0e.
    // With ELR_USER_PASSWORD_WRONG the packet ends after the result, although the fields are
    // filled here too.
    answer.barredUntil = 5;
    answer.barReason = "d";
    return Bytes(l2c::kLoginRet, answer);
}

// Requests and answers are numbered separately: 03e9 is the quick login on the way out and the
// login answer on the way back. The 16 bits before a text count its closing zero byte, so "a" has
// length 2 and ends in 00.
TEST(Protocol, LoginServer) {
    // Both numbers take 16 bits and stand at the end of each login request, as 0001 0002.
    const SServerChoice server{1, 2};
    ExpectForms({
        {Bytes(c2l::kQuickLogin, SQuickLogin{0, "a", "b", server}), "03e9 00 00026100 00026200 0001 0002"},
        {Bytes(c2l::kAccountLogin, SAccountLogin{"a", "b", server}), "03ea 00026100 00026200 0001 0002"},
        {Bytes(c2l::kSdkLogin, SSdkLogin{"a", "b", "c", server}), "03ec 00026100 00026200 00026300 0001 0002"},
        {Bytes(c2l::kRegister, SRegistration{"a", "b", SRegistration::kCheck}), "03ed 00026100 00026200 01"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kPlain), "03e9 00 0003 00000004 00"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kWithSerial), "03e9 00 0003 00000004 01 00026100 00026200 00026300"},
        {LoginAnswer(ELR_OK, SLoginAnswer::kWithAccount), "03e9 00 0003 00000004 02 00026100"},
        {LoginAnswer(ELR_BARRED, SLoginAnswer::kPlain), "03e9 0e 00000005 00026400"},
        {LoginAnswer(ELR_USER_PASSWORD_WRONG, SLoginAnswer::kPlain), "03e9 0c"},
        {Bytes(l2c::kRegisterRet, ELR_USER_NAME_EXIST), "03ed 11"},
        {Bytes(l2c::kRedirect, SRedirect{{1, 2, 3}, {"a", 4}}),
         "03ec 00000001 00000002 0000000000000003 00026100 0004"},
    });
}

// Rows that list several bare commands pack them into one packet just to pin their numbers; they
// are no message of their own. The same number can mean different things in the two directions, as
// 0803 does for kSwitchEnded and kConnectAcross. Renumbering a command breaks its row even where
// client and local server still agree.
TEST(Protocol, GameServer) {
    ExpectForms({
        {Bytes(c2s::kLogin, SGameLogin{{1, 2, 3}, 4}), "07d1 00000001 00000002 0000000000000003 00000004"},
        {Bytes(c2s::kReconnect, SReconnect{1, 2}), "07d6 0000000000000001 00000002"},
        {Bytes(c2s::kJoinAcross, SJoinAcross{1, 2, 3}), "0804 00000001 0000000000000002 00000003"},
        {Bytes(c2s::kSwitchEnded, kSwitchUnreachable), "0803 01"},
        {Bytes(c2s::kSwitchEnded, kSwitchDropped), "0803 02"},
        {Bytes(c2s::kCreateRole, c2s::kQuit), "07d3 07d4"},
        {Bytes(s2c::kConnectAcross, SConnectAcross{1, {"a", 2}}), "0803 00000001 00026100 0002"},
        {Bytes(SWorldEntry{1, 2, true, 3, false}), "00000001 00000002 01 0000000000000003 00"},
        {Bytes(s2c::kCloseReason, s2c::kLoginRet, s2c::kRoleList, s2c::kCreateRoleRet), "0001 07d1 07d2 07d3"},
        {Bytes(s2c::kEnterGame, s2c::kReconnectRet, s2c::kEnterUpdate), "07d4 07d5 07d6"},
        {Bytes(s2c::kWaiting, s2c::kKusoTime), "07e5 0807"},
    });
}

// Checks both directions of the camp war and the city, team and camp records. Field values mostly
// count upwards, so two swapped fields of equal width would show as swapped digits.
TEST(Protocol, CampWar) {
    SCampWarTeam sent;
    // A sent team carries its city in 32 bits, 0000000a, while the team inside a city record
    // carries it in 16 bits, 000a. The two forms can't share one layout.
    sent.cityId = 10;
    sent.side = SCampWarTeam::kToAttack;
    // Five numbers of 32 bits without a count, where -1 is written as ffffffff. Between the side
    // and these heroes the expected bytes hold one more 00000000, a field this test leaves alone.
    sent.heroes = {0, 1, 2, 3, -1};
    // Unlike the heroes, the way has a variable length, so a count of 8 bits goes first: 02
    // 00000001 00000004.
    sent.way = {1, 4};
    {
        using namespace c2s_camp_war;
        // The enclosing block ends the using directive for the client's commands before the one
        // for the server's commands begins, which keeps the two sets of names apart. In the row
        // for SCampCure the first 02 is the means of payment and the second 02 the number of
        // heroes.
        ExpectForms({
            {Bytes(kOpen, kClose, kJoin, kOpenCity, kCloseCity, kWatch), "0065 0066 0067 0068 0069 006a"},
            {Bytes(kUnwatch, kTakeReward, kSendTeam, kCallBackTeam, kOpenCure), "006b 006c 006d 006e 006f"},
            {Bytes(kCure, kOpenDefence, kOpenCapital, kOpenEvents), "0070 0071 0072 0073"},
            {Bytes(kTakeWeekReward, kLeaveCamp, kWorship, kOpenBanquet), "0074 0075 0076 0077"},
            {Bytes(kEat, kDonate, kOpenCourt, kUseSkill), "0078 0079 007a 007b"},
            {Bytes(sent), "0000000a 02 00000000 00000000 00000001 00000002 00000003 ffffffff 02 00000001 00000004"},
            {Bytes(SCampCure{kCureForDiamonds, {101, 102}}), "02 02 00000065 00000066"},
        });
    }

    // The team is held by a shared pointer because the city's attackers take it in that form
    // below. It has to be complete before the city is serialized.
    const auto team = std::make_shared<CampWarFightData>();
    team->ownerId = 1;
    team->ownerName = "a";
    team->head = 2;
    team->camp = 3;
    team->cityId = 10;
    team->serial = 11;
    // The reference leads into the team's own list, so the assignments below fill the hero that
    // teamForm expects behind the count 01.
    CampWarHeroData& hero = Made(team->heroes.emplace_back());
    hero.heroId = 4;
    // Floats travel as their IEEE 754 bits in 32 bits, so 0.5 is 3f000000.
    hero.hpRate = 0.5f;
    hero.power = 5;
    hero.cureUntil = 6;
    hero.state = kCampHeroAttacking;
    hero.level = 7;
    hero.star = 8;
    hero.color = 9;
    // The part of a team that SerializeTeam and SerializeFightInfo have in common: owner, name,
    // head, camp, the count of heroes and the heroes. The serial and the city are missing here,
    // because SerializeTeam alone adds them, as 0000000b 000a, with the serial first.
    const std::string teamForm =
        "0000000000000001 00026100 00000002 03 01 00000004 3f000000 00000005 00000006 02 0007 08 09 ";
    CampWarCityRecord city;
    city.camp = 1;
    city.state = kCityFight;
    city.lastIncomeTime = 2;
    city.lockedForOthersUntil = 3;
    city.lockedForOwnUntil = 4;
    city.nextFightTime = 5;
    // The two sides are interleaved on the wire: the first numbers of both, 6 and 7, then the
    // second numbers, 8 and 9, then the defending teams and the attacking teams, each list with
    // its count. With no defender and one attacker the counts read 00 and 01.
    city.defenders = {6, 8, {}};
    city.attackers = {7, 9, {team}};
    CampWarCampData camp;
    // The camp's numbers rise from 1 to 19 in the order in which they are written, so the expected
    // bytes simply count from 00000001 to 00000013.
    camp.today = {1, 2, 3};
    camp.contributionToday = 4;
    camp.contributionYesterday = 5;
    camp.yesterday = {6, 7, 8};
    camp.resources = 9;
    camp.banquetDay = 10;
    camp.banquetTime = 11;
    camp.spare = 12;
    camp.skillEndTime = 13;
    // The one part of the camp with a count, the 06 after 0000000d. Six end times follow, 14 to
    // 19.
    camp.coolDownEnds = {14, 15, 16, 17, 18, 19};
    using namespace s2c_camp_war;
    // SerializeBase gives the three times of the city, SerializeTeam the next fight with both
    // sides, and SerializeFightInfo both sides without the next fight time 00000005. A field added
    // to one of them has to be weighed for the other two.
    ExpectForms({
        {Bytes(kOwn, kOpened, kJoined, kCityOpened, kWatching, kCamp), "0065 0066 0067 0068 0069 006a"},
        {Bytes(kOwnHeroes, kRewardTaken, kTeamSent, kTeamCalledBack, kCity), "006b 006c 006d 006e 006f"},
        {Bytes(kCityChanged, kFight, kCureOpened, kCured, kDefenceOpened), "0070 0071 0072 0073 0074"},
        {Bytes(kCapitalOpened, kEvents, kRankings, kWeekRewardTaken, kCampLeft), "0075 0076 0077 0078 0079"},
        {Bytes(kWorshipped, kBanquetOpened, kEaten, kDonated), "007a 007b 007c 007d"},
        {Bytes(kCourtOpened, kResources, kSkillUsed, kSkillNoticed), "007e 007f 0080 0081"},
        {Written(FORM(city.SerializeBase)), "01 00000002 00000003 00000004"},
        {Written(FORM(city.SerializeTeam)),
         "01 00000005 00000006 00000007 00000008 00000009 00 01 " + teamForm + "0000000b 000a"},
        {Written(FORM(city.SerializeFightInfo)), "01 00000006 00000007 00000008 00000009 00 01 " + teamForm},
        {Bytes(camp),
         "00000001 00000002 00000003 00000004 00000005 00000006 00000007 00000008 00000009 0000000a 0000000b 0000000c "
         "0000000d 06 0000000e 0000000f 00000010 00000011 00000012 00000013"},
        {Bytes(CampWarBigThing{1, 2, "a"}), "00000001 00000002 00026100"},
        {Bytes(CampWarTop10{1, 2, 3, "a"}), "00000001 00000002 03 00026100"},
    });
}

// Shows how a Result is written: the error in one byte, and the value behind it when the error is
// kTalentOk. With kTalentLacksLevel the packet ends after 07, although the value {1, 2} was handed
// over.
TEST(Protocol, Heroes) {
    // The last two numbers of SHeroAdvance depend on the flag before them: with false the bytes
    // end at 00, with true 04 00000005 follows. In SHeroSkills a count of 8 bits precedes the
    // pairs, each with an id of 32 bits and a level of 8 bits, so skill 1011 at level 5 is
    // 000003f3 05.
    ExpectForms({
        {Bytes(c2s_hero::kCall, uint32_t{101}), "0065 00000065"},
        {Bytes(c2s_hero::kAddSkillLevel, uint32_t{1}, uint32_t{1011}), "0066 00000001 000003f3"},
        {Bytes(c2s_hero::kAdvance, c2s_hero::kEvolve, c2s_hero::kAddHelpHero, c2s_hero::kRemoveHelpHero),
         "0067 0068 006a 006b"},
        {Bytes(c2s_hero::kTalentLevel, uint32_t{1}), "006c 00000001"},
        {Bytes(c2s_hero::kTalentRefresh, uint8_t{2}, uint32_t{1}), "006d 02 00000001"},
        {Bytes(c2s_hero::kSkillLevels, 3, SHeroSkills{{{1011, 5}, {1012, 6}}}),
         "006e 00000003 02 000003f3 05 000003f4 06"},
        {Bytes(s2c_hero::kAdded, s2c_hero::kEvolved, s2c_hero::kCalled), "0065 0068 0069"},
        {Bytes(s2c_hero::kAdvanced, SHeroAdvance{1, 2, 3, false, 4, 5}), "0067 00000001 02 00000003 00"},
        {Bytes(s2c_hero::kAdvanced, SHeroAdvance{1, 2, 3, true, 4, 5}), "0067 00000001 02 00000003 01 04 00000005"},
        {Bytes(s2c_hero::kTalentLevel, Result<ETalentError, STalentLevel>{kTalentOk, {1, 2}}),
         "006c 00 00000001 00000002"},
        {Bytes(s2c_hero::kTalentLevel, Result<ETalentError, STalentLevel>{kTalentLacksLevel, {1, 2}}), "006c 07"},
        {Bytes(s2c_hero::kTalentRefresh, Result<ETalentError, STalentDraw>{kTalentOk, {1, 2, 3}}),
         "006d 00 00000001 02 00000003"},
    });
}

// The draws share the item record but not its form. A gold draw writes the number 4 before the
// count, and a diamond draw leaves it out. Within a diamond draw the potions have no third value
// and the hero has one, whereas a VIP draw writes the third value for both.
TEST(Protocol, DrawsGoldenHandAndWheel) {
    const SLotteryItem potions{2001, 3, 0};
    const SLotteryItem hero{1050000, 1, 1};
    SVipDraw vipDraw;
    // The fill has to come before the hero is put in the last place, or it would overwrite it. The
    // six items are written without a count, so the reader must know their number.
    vipDraw.items.fill(potions);
    vipDraw.items.back() = hero;
    const std::string five = "000007d1 03 00 000007d1 03 00 000007d1 03 00 000007d1 03 00 000007d1 03 00 ";
    // A draw that fails, such as kVipLotteryOutdated, sends its code 04 and none of the items. The
    // spins follow the same rule: kRechargeReturnUsedUp is a bare 01, while an allowed spin adds a
    // count of 16 bits, the prizes and the two closing values. Answers need not carry the number
    // of their request: kVipDraw is 0078 and kVipDrawn 007e.
    ExpectForms({
        {Bytes(c2s_lottery::kDraw, kDiamondLottery, true), "0068 01 01"},
        {Bytes(s2c_lottery::kDrawn, SDraw{kGoldLottery, 4, {potions}}), "0068 00 04 01 000007d1 03"},
        {Bytes(s2c_lottery::kDrawn, SDraw{kDiamondLottery, 4, {potions, hero}}),
         "0068 01 02 000007d1 03 00100590 01 01"},
        {Bytes(c2s_lottery::kVipDraw, uint16_t{7}), "0078 0007"},
        {Bytes(s2c_lottery::kVipDrawn, vipDraw), "007e 00 " + five + "00100590 01 01"},
        {Bytes(s2c_lottery::kVipDrawn, SVipDraw{kVipLotteryOutdated, {}}), "007e 04"},
        {Bytes(s2c_lottery::kVipPeriod, SVipPeriod{7, {101, 102, 103, 104}}),
         "007f 0007 00000065 00000066 00000067 00000068"},
        {Bytes(c2s_golden_hand::kUse, c2s_golden_hand::kUseSeveral), "006a 0071"},
        {Bytes(s2c_golden_hand::kUsed, uint8_t{0}), "006a 00"},
        {Bytes(s2c_golden_hand::kUsedSeveral, SHandUses{{2, 1}}), "0070 02 02 01"},
        {Bytes(c2s_recharge_return::kSpin, kTenSpins), "007e 0a"},
        {Bytes(s2c_recharge_return::kSpun, SSpins{kRechargeReturnAllowed, {{30, 2}}, 5, 1}),
         "0086 00 0001 0000001e 00000002 00000005 01"},
        {Bytes(s2c_recharge_return::kSpun, SSpins{kRechargeReturnUsedUp, {}, 5, 1}), "0086 01"},
    });
}

// The end of the first fight is told as 006f by the client and answered as 0065, so the two
// numbers have to be kept apart. The two flags of SGuideState take one byte each.
TEST(Protocol, Guide) {
    ExpectForms({
        {Bytes(c2s_guide::kSaveStep, uint32_t{18}), "006c 00000012"},
        {Bytes(c2s_guide::kFirstFightDone, c2s_guide::kSkip), "006f 007d"},
        {Bytes(s2c_guide::kFirstFightDone), "0065"},
        {Bytes(s2c_guide::kState, SGuideState{true, false}), "0081 01 00"},
    });
}

// A blocked player has the same form in the request and in the list, hence the shared text. The
// list puts a count of 32 bits in front. Unblocking needs the id alone, and it must be a uint64_t,
// since a plain 1 would be written in 32 bits.
TEST(Protocol, BlockList) {
    const SUserValues::BlockedPlayer player{1, "a", "b", 2};
    const std::string bytes = "0000000000000001 00026100 00026200 0002";
    ExpectForms({
        {Bytes(c2s_block_list::kBlock, player), "0072 " + bytes},
        {Bytes(c2s_block_list::kUnblock, uint64_t{1}), "0073 0000000000000001"},
        {Bytes(s2c_block_list::kBlocked, SBlockList{{player}}), "006f 00000001 " + bytes},
    });
}

// The lists of piles, ids and experience items here have counts of 32 bits, wider than the 8 or 16
// bits of many other records, so a shared list type can't be swapped in without looking at the
// bytes.
TEST(Protocol, Items) {
    // SChangedChips has two forms. kRandom writes a count of 16 bits before the chips, 00 0001
    // 00000c1d 00000001, while kDirected goes straight on to its chip, 01 00000c1d 00000001. A
    // reader has to look at the first byte before it knows whether a count follows.
    ExpectForms({
        {Bytes(c2s_item::kUse, SItemUse{2001, 1, 2, -1}), "0065 000007d1 00000001 00000002 ffffffff"},
        {Bytes(c2s_item::kEquip, c2s_item::kSynthesise, c2s_item::kSell), "0066 0067 0068"},
        {Bytes(c2s_item::kSmith, uint8_t{1}, uint8_t{2}, SItemPiles{{{4001, 3}}}),
         "0069 01 02 00000001 00000fa1 00000003"},
        {Bytes(c2s_item::kSmithFully, uint8_t{1}, uint8_t{2}), "006a 01 02"},
        {Bytes(c2s_item::kSellAll, SIdList{{1001, 1002}}), "006b 00000002 000003e9 000003ea"},
        {Bytes(c2s_item::kUseExpItems, SExpItemUse{2001, {{101, 3}}}), "006c 000007d1 00000001 00000065 00000003"},
        {Bytes(c2s_item::kChangeChip, c2s_item::kEquipFully), "006d 006e"},
        {Bytes(s2c_item::kBagItemAdded, s2c_item::kBagItemUpdate, s2c_item::kBagItemRemoved, s2c_item::kEquipped),
         "0065 0066 0067 0068"},
        {Bytes(s2c_item::kSynthesised, s2c_item::kSold), "006a 006b"},
        {Bytes(s2c_item::kSmithed, SSmithing{1, 2, 3, 4, 5}), "006c 01 02 03 0004 00000005"},
        {Bytes(s2c_item::kSmithedFully, s2c_item::kUsed, s2c_item::kShowGained, s2c_item::kExpItemsUsed),
         "006d 006e 006f 0070"},
        {Bytes(s2c_item::kChipsChanged, SChangedChips{SChangedChips::kRandom, {{3101, 1}}}),
         "0071 00 0001 00000c1d 00000001"},
        {Bytes(s2c_item::kChipsChanged, SChangedChips{SChangedChips::kDirected, {{3101, 1}}}),
         "0071 01 00000c1d 00000001"},
        {Bytes(s2c_item::kEquippedFully), "0072"},
    });
}

// A group takes an id of 16 bits, a level of 8 bits and its luck as a float. The three materials
// have fixed places, so the missing one in the middle is sent as 00000000 and not skipped.
TEST(Protocol, Groups) {
    GroupUserInfo group;
    group.id = 1;
    group.level = 2;
    group.luck = 0.5f;
    // The answer to a level-up names the group twice, once as a field of the message and once
    // inside the record, which gives 0001 0001. The id needs U16 or uint16_t in these calls,
    // because a plain 1 would come out as 00000001.
    ExpectForms({
        {Bytes(c2s_group::kGetLuck, uint16_t{1}), "0065 0001"},
        {Bytes(c2s_group::kLevelUp, U16{1}, SGroupMaterials{3101, 0, 3102}), "0066 0001 00000c1d 00000000 00000c1e"},
        {Bytes(s2c_group::kInfo, SGroupList{{group}}), "0065 0001 0001 02 3f000000"},
        {Bytes(s2c_group::kLuck, uint16_t{1}, 0.5f), "0066 0001 3f000000"},
        {Bytes(s2c_group::kLevelledUp, uint8_t{0}, uint16_t{1}, group), "0067 00 0001 0001 02 3f000000"},
    });
}

// Covers the two marks of a player with their three entries each, and the shells of the pond. A
// wash that succeeds sends the last number of each entry, here ffffffff three times, and one that
// fails ends after its code, as in 01 05.
TEST(Protocol, MarksAndPond) {
    MarkUserInfo mark;
    mark.type = 7;
    mark.level = 2;
    mark.washPending = 1;
    // The fourth member goes out before the second and third: {1, 10, 20, 30, -1} becomes 01
    // 0000001e 0000000a 00000014 ffffffff. The cast is there because i + 1 is an int, which a
    // braced list won't narrow to 8 bits.
    for (uint8_t i = 0; i < 3; ++i) mark.entries[i] = {uint8_t(i + 1), 10, 20, 30, -1};
    const std::string net =
        "07 0002 01 01 0000001e 0000000a 00000014 ffffffff 02 0000001e 0000000a 00000014 ffffffff "
        "03 0000001e 0000000a 00000014 ffffffff ";
    // A mark that is not there is still written in full, with a header of 4 bytes and three
    // entries of 17 bytes, 55 zero bytes in all. SMarks has no count, so leaving the empty mark
    // out would shift whatever follows.
    const std::string empty =
        "00 0000 00 00 00000000 00000000 00000000 00000000 00 00000000 00000000 00000000 "
        "00000000 00 00000000 00000000 00000000 00000000";
    // An opened shell ends with a number of 32 bits that the test does not set and that is written
    // as 00000000, so the reader has to expect it.
    ExpectForms({
        {Bytes(c2s_mark::kEngrave, U8{1}, U8{7}), "0065 01 07"},
        {Bytes(c2s_mark::kClear, uint8_t{2}), "0066 02"},
        {Bytes(c2s_mark::kLevelUp, uint8_t{2}), "0067 02"},
        {Bytes(c2s_mark::kWash, U8{1}, kWashForDiamonds), "0068 01 02"},
        {Bytes(c2s_mark::kSettle, U8{1}, kKeepWash), "0069 01 01"},
        {Bytes(s2c_mark::kInfo, SMarks{{mark, {}}}), "0065 " + net + empty},
        {Bytes(s2c_mark::kEngraved, s2c_mark::kCleared, s2c_mark::kLevelledUp), "0066 0067 0068"},
        {Bytes(s2c_mark::kWashed, SMarkWash{kLeftMark, kMarkOk, mark}), "0069 01 00 01 ffffffff ffffffff ffffffff"},
        {Bytes(s2c_mark::kWashed, SMarkWash{kLeftMark, kMarkLacksItems, mark}), "0069 01 05"},
        {Bytes(s2c_mark::kSettled), "006a"},
        {Bytes(c2s_pond::kOpenShell, c2s_pond::kReset, c2s_pond::kBuyReset), "0065 0066 0067"},
        {Bytes(s2c_pond::kShellOpened, SOpenedShell{2, 2001, 3}), "0065 02 000007d1 03 00000000"},
        {Bytes(s2c_pond::kReset, s2c_pond::kResetBought), "0066 0067"},
    });
}

// The gift texts show the length rule on something longer: "1;2" has three characters and a zero
// byte, so it is 0004 313b3200. A first value of 1 in SDayGift ends the message there, though the
// rest of the record is filled.
TEST(Protocol, GiftsForComingBack) {
    ExpectForms({
        {Bytes(c2s_seven_days::kTake), "0079"},
        {Bytes(s2c_seven_days::kTaken, SDayGift{0, 6, 5, true, "1;2", "3;4"}),
         "0080 00 00000006 00000005 01 0004313b3200 0004333b3400"},
        {Bytes(s2c_seven_days::kTaken, SDayGift{1, 6, 5, true, "1", "2"}), "0080 01"},
        {Bytes(c2s_absence::kBuyAgain), "007c"},
        {Bytes(s2c_absence::kCameBack, SLeaveExp{1, 2}), "0084 00000001 00000002"},
        {Bytes(s2c_absence::kLeft, SLeaveExp{1, 2}), "0085 00000001 00000002"},
    });
}

// A friend who isn't found or bound is a single 00, with no id or name behind it. The value of
// SShare is optional as well: an empty one adds no byte, so the packet is just the command 007a,
// and the reader can tell the two apart by the bytes left.
TEST(Protocol, FriendsAndSharing) {
    ExpectForms({
        {Bytes(c2s_friend::kFind, U64{1}), "0075 0000000000000001"},
        {Bytes(c2s_friend::kBind, c2s_friend::kGetName), "0076 0077"},
        {Bytes(s2c_friend::kFound, SFoundFriend{1, 2, 3, "a"}), "007b 01 0000000000000002 00000003 00026100"},
        {Bytes(s2c_friend::kFound, SFoundFriend{}), "007b 00"},
        {Bytes(s2c_friend::kBound, SBoundFriend{1, 2, "a"}), "007c 01 0000000000000002 00026100"},
        {Bytes(s2c_friend::kBound, SBoundFriend{}), "007c 00"},
        {Bytes(s2c_friend::kName, +"a"), "007d 00026100"},
        {Bytes(c2s_share::kShare, SShare{}), "007a"},
        {Bytes(c2s_share::kShare, SShare{uint8_t{3}}), "007a 03"},
        {Bytes(s2c_share::kState, s2c_share::kTold), "0082 0083"},
    });
}

// These commands have no fields here; their numbers are all there is to hold. The answers are
// shifted by one against the requests: kGetReward is 0065 and kGetRewardBack 0066, because 0065 is
// kInit in that direction.
TEST(Protocol, SignIn) {
    ExpectForms({
        {Bytes(c2s_register::kGetReward, c2s_register::kGetVipReward), "0065 0066"},
        {Bytes(s2c_register::kInit, s2c_register::kGetRewardBack, s2c_register::kGetVipRewardBack), "0065 0066 0067"},
    });
}

// A task record mixes eleven single numbers with lists that have counts of 16 bits and values of 8
// bits. The lists sit between the second and the third number.
TEST(Protocol, Tasks) {
    SUserTaskInfo task;
    uint32_t value = 0;
    // Numbers the fields 1 to 11 through their addresses, in the order in which they are expected
    // on the wire. The first two come before the lists and the other nine after them. A new field
    // of 32 bits belongs at its wire position in this list, which moves the numbers behind it.
    for (uint32_t* field : {&task.acceptTime, &task.metTime, &task.diamondsRecharged, &task.diamondsSpent,
                            &task.lotteries, &task.pvpFights, &task.towerFloors, &task.goldHandUses, &task.explorations,
                            &task.garrisons, &task.lbsFights}) {
        *field = ++value;
    }
    // These three lists give 0001 0a, 0002 0b 0c and 0001 0d. The 0000 that follows is the count
    // of a fourth list, which stays empty here but still takes its two bytes.
    task.subBattleWins = {10};
    task.petUps = {11, 12};
    task.skillUps = {13};
    // Two lists in one message each bring their own count: {{1, 2}, {3}} is 0002 0001 0002 and
    // then 0001 0003. SFinishedTasks does the same with elements of 32 bits, where 1010000 is
    // 000f6950.
    ExpectForms({
        {Bytes(c2s_task::kAccept, uint16_t{1}), "0065 0001"},
        {Bytes(c2s_task::kReportTimed, STimedTasks{{1, 2}, {3}}), "0066 0002 0001 0002 0001 0003"},
        {Bytes(c2s_task::kFinish, c2s_task::kFast, c2s_task::kOneKeyFinish), "0067 0068 0069"},
        {Bytes(s2c_task::kUpdate, s2c_task::kAccepted, s2c_task::kFinished, s2c_task::kFastFinished),
         "0065 0067 0068 006a"},
        {Bytes(s2c_task::kUpdateOne, uint16_t{1}, task),
         "0066 0001 00000001 00000002 0001 0a 0002 0b 0c 0001 0d 0000 00000003 00000004 00000005 00000006 00000007"
         "00000008 00000009 0000000a 0000000b"},
        {Bytes(s2c_task::kCancelled, std::vector<uint16_t>{1}), "0069 0001 0001"},
        {Bytes(s2c_task::kOneKeyFinished, SFinishedTasks{{1}, {1010000}}), "006b 0001 00000001 0001 000f6950"},
    });
}

// Covers entering, ending and sweeping a stage. Ids and plain numbers take 32 bits, while the
// amounts of dropped items take 8 bits, so item 1001 six times is 000003e9 06.
TEST(Protocol, Campaign) {
    SBattleEntry entry;
    entry.stageId = 1;
    entry.mapType = 2;
    entry.values = {3, 4, 5};
    // Filling the middle wave alone shows that each of the three waves has a count of its own: 00,
    // then 02 with two drops, then 00. The flag follows as 01. An empty wave can't be left out, or
    // the reader would take the next count for it.
    entry.waveDrops[1] = {{1001, 6}, {1002, 7}};
    entry.flag = true;
    // The refused entry hands over the whole record, yet just the code 05 is written. In a sweep
    // each round closes with an additional 00 behind its drops, also the round that has none, and
    // the items of the whole sweep follow with their own count 01.
    ExpectForms({
        {Bytes(c2s_battle::kEnter, 1, 2), "0065 00000001 00000002"},
        {Bytes(c2s_battle::kSaveLineUp, U8{1}, LineUp{3, 7, -1, -1, -1}),
         "0069 01 00000003 00000007 ffffffff ffffffff ffffffff"},
        {Bytes(c2s_battle::kEnd, SBattleEnd{true, 1, 3, false, 16}), "006a 01 00000001 03 00 00000010"},
        {Bytes(c2s_battle::kSweep, 1, U8{10}), "006c 00000001 0a"},
        {Bytes(c2s_battle::kBuyPlays, c2s_battle::kTakeChest, c2s_battle::kSweepExplore), "006d 006e 006f"},
        {Bytes(s2c_battle::kDoubleTime, s2c_battle::kEliteReset), "0065 0068"},
        {Bytes(s2c_battle::kEntered, Result<EBattleError, SBattleEntry>{kBattleLacksLevel, entry}), "0066 05"},
        {Bytes(s2c_battle::kEntered, Result<EBattleError, SBattleEntry>{kBattleOk, entry}),
         "0066 00 00000001 00000002 00000003 00000004 00000005 00 02 000003e9 06 000003ea 07 00 01"},
        {Bytes(s2c_battle::kSwept, SSweep{1, {{2, 3, {{1001, 4}}}, {5, 6, {}}}, {{2001, 7}}}),
         "006c 00000001 02 00000002 00000003 01 000003e9 04 00 00000005 00000006 00 00 01 000007d1 07"},
        {Bytes(s2c_battle::kPlaysBought, s2c_battle::kChestTaken, s2c_battle::kExploreSwept), "006d 006e 006f"},
    });
}

// SExploreChange picks its fields by kind. The test puts 9 into those a kind must not send, so a
// 09 in the bytes would give a wrong choice away: kShared writes 2 and 3, kPlace writes 1, 2 and
// 3, and kSpecial writes 1, 2, 3 and 4.
TEST(Protocol, Exploration) {
    // With kOutdated the answer also brings the current tickets, in contrast to the answer with 0,
    // which stops after 00000003. The tickets are the lock time 4 and three tickets without a
    // count, of which the two left alone are written as zeros.
    SSpecialBought outdated{SSpecialBought::kOutdated, {1, 2, 3}, {}};
    outdated.tickets.lockTime = 4;
    outdated.tickets.tickets[0] = {5, 6, 7, -1};
    // The tabs hold three lists, each with its count but without a number of lists in front: {1,
    // 0} is 02 01 00, the empty one 00, and {1} is 01 01. Success isn't 0 everywhere:
    // kExploreBuyOk is written as 01.
    ExpectForms({
        {Bytes(c2s_explore::kSaveLineUp, LineUp{3, 7, -1, -1, -1}),
         "0065 00000003 00000007 ffffffff ffffffff ffffffff"},
        {Bytes(c2s_explore::kEnterArea, U8{1}, 2), "0066 01 00000002"},
        {Bytes(c2s_explore::kOpen, U8{1}), "0067 01"},
        {Bytes(c2s_explore::kBuySpecial, SSpecialTicket{1, 2, 3}), "0069 01 02 00000003"},
        {Bytes(c2s_explore::kBuyTickets, U8{3}), "006a 03"},
        {Bytes(s2c_explore::kTickets, SExploreChange{SExploreChange::kShared, 9, 9, 2, 9, 3}), "0065 00 02 00000003"},
        {Bytes(s2c_explore::kTickets, SExploreChange{SExploreChange::kPlace, 1, 9, 2, 9, 3}), "0065 01 01 02 00000003"},
        {Bytes(s2c_explore::kTickets, SExploreChange{SExploreChange::kSpecial, 1, 2, 3, 4, 9}), "0065 02 01 02 03 04"},
        {Bytes(s2c_explore::kAreaEntered, kAreaClosed, 2), "0066 01 00000002"},
        {Bytes(s2c_explore::kOpened, SExploreTabs{2, 0, {{{1, 0}, {}, {1}}}}), "0067 02 00 02 01 00 00 01 01"},
        {Bytes(s2c_explore::kSpecialBought, SSpecialBought{0, {1, 2, 3}, {}}), "0069 00 01 02 00000003"},
        {Bytes(s2c_explore::kSpecialBought, outdated),
         "0069 09 01 02 00000003 00000004 05 06 00000007 ffffffff 00 00 00000000 00000000 00 00 00000000 00000000"},
        {Bytes(s2c_explore::kSpecialTickets, s2c_explore::kTicketsBought, kExploreBuyOk, U8{3}), "006a 006b 01 03"},
    });
}

// The same command is sent with and without a card. With one, a byte 03 that the test sets nowhere
// comes first, then the card, including two numbers left at zero between its id and its end time.
TEST(Protocol, Recharges) {
    SMonthRecharge card;
    card.id = 9;
    card.endTime = 4;
    card.extraDays = 5;
    card.kind = kMonthCard;
    ExpectForms({
        {Bytes(s2c_recharge::kRecharge, SRechargeBooked{1, 2, 3}), "0065 00000001 00000002 00000003"},
        {Bytes(s2c_recharge::kRecharge, SRechargeBooked{9, 2, 3}, card),
         "0065 00000009 00000002 00000003 03 00000009 00000000 00000000 00000004 00000005 01"},
        {Bytes(s2c_recharge::kDayDiamonds, SDayDiamonds{1, 2, 3}), "0066 00000001 00000002 00000003"},
        {Bytes(s2c_recharge::kInfo), "0068"},
        {Bytes(s2c_recharge::kActivities, SRechargeActivities{{{1, 2, 0.5f}}}), "006a 0001 00000001 02 3f000000"},
    });
}

// The two texts are part of the answer when the code was accepted. For kCardNotTime the packet
// ends with 06, although both texts were given.
TEST(Protocol, GiftCodes) {
    ExpectForms({
        {Bytes(c2s_gift_code::kUse, +"a"), "006d 00026100"},
        {Bytes(s2c_gift_code::kUsed, SGiftCodeAnswer{kCardOk, "a", "b"}), "006d 00 00026100 00026200"},
        {Bytes(s2c_gift_code::kUsed, SGiftCodeAnswer{kCardNotTime, "a", "b"}), "006d 06"},
    });
}

// Writes one mail without and with its accessory, then a box that holds more mails than are sent.
// The fields before the accessory are the same in both mails, so they share one expected text.
TEST(Protocol, Mail) {
    SMail mail;
    mail.id = 1;
    mail.senderId = 2;
    mail.receiverId = 3;
    mail.senderName = "a";
    mail.receiverName = "b";
    mail.isRead = true;
    mail.title = "c";
    mail.content = "d";
    mail.limitTime = 4;
    mail.startTime = 5;
    mail.deleteAfterReading = 6;
    const std::string head =
        "0000000000000001 0000000000000002 0000000000000003 00026100 00026200 01 00026300 00026400 00000004 00000005 "
        "00000006 ";
    // Has to be taken before the accessory is filled below. An empty accessory is a single 00; a
    // filled one begins with 01, its four amounts and the count of items.
    const std::string plain = Written(FORM(mail.Serialize));
    mail.accessory.amounts = {7, 8, 9, 10};
    // The list owns the item, which is why its fields are set through items[0] after it was moved
    // in. On the wire a 0006 of 16 bits, which this test does not set, stands before the item's
    // id, object id and count.
    mail.accessory.items.push_back(std::make_unique<CItemInstance>());
    mail.accessory.items[0]->itemId = 2001;
    mail.accessory.items[0]->objId = 11;
    mail.accessory.items[0]->count = 12;
    const std::string full = Written(FORM(mail.Serialize));
    SUserMail box;
    // More than a box sends: the count on the wire is 00000032, that is 50, so ten of these mails
    // stay behind.
    box.mails.resize(60);
    const std::string boxBytes = Written(FORM(box.Serialize));
    // A take without further values ends in 0a, and no index follows. With kOneItem the form is 01
    // and then the index in 32 bits.
    ExpectForms({
        {Bytes(c2s_mail::kDelete, c2s_mail::kRead, c2s_mail::kOneKeyDelete), "0962 0963 0965"},
        {Bytes(c2s_mail::kTake, SMailTake{1}), "0964 0000000000000001 0a"},
        {Bytes(c2s_mail::kTake, SMailTake{1, SMailTake::kOneItem, 2}), "0964 0000000000000001 01 00000002"},
        {Bytes(s2c_mail::kBox, s2c_mail::kChanged, kMailAdded, kMailDeleted, kMailReplaced),
         "0961 0962 00000001 00000002 00000003"},
        {Bytes(s2c_mail::kSent, s2c_mail::kRead, s2c_mail::kOneKeyDeleted), "0963 0964 0965"},
        {plain, head + "00"},
        {full, head + "01 00000007 00000008 00000009 0000000a 01 0006 000007d1 0000000b 0000000c"},
        {boxBytes.substr(0, 4), "00000032"},
    });
    // Reads back into the same box. The count alone would not prove that the remaining mails were
    // left out; ten mails written behind the fifty would stay unread here and make Reads return
    // false.
    EXPECT_TRUE(Reads(boxBytes, FORM(box.Serialize)));  // to the last byte
    // Must come after the reading, which replaces the 60 mails by those in the bytes. The same
    // Serialize writes or reads, depending on how the packet was begun.
    EXPECT_EQ(box.mails.size(), 50u);
}

// The -1 takes one byte here, ff, unlike the heroes of a line-up, where it takes four. The first
// number has 16 bits, and the others in the entry have 32 or 8.
TEST(Protocol, Map) {
    ExpectForms({
        {Bytes(s2c_map::kEnter, SMapEntry{1, 2, 3, 4, 5, 6, 7, -1, 1}),
         "0065 0001 00000002 00000003 00000004 05 00000006 00000007 ff 01"},
        {Bytes(s2c_map::kLeave, s2c_map::kOthersEnter, s2c_map::kOthersLeave), "0066 0067 0068"},
    });
}

// Covers the long record of an activity, the versions by which a client learns what changed, and
// the top of a ranking. Unlike elsewhere, the ids of activities have 64 bits.
TEST(Protocol, Activities) {
    SActivityInfo activity;
    activity.id = 1;
    activity.pictures = {2, 3, 4, 5};
    activity.hasRanking = true;
    activity.version = 6;
    activity.startTime = 7;
    activity.endTime = 8;
    activity.kind = 9;
    activity.isClaimable = true;
    // The six spare numbers are not written together. 10 and 11 go before showsProgress, 12 and 13
    // behind the progress label, and 14 and 15 behind the three spare texts. Moving one of them
    // moves all that follows.
    activity.spareNumbers = {10, 11, 12, 13, 14, 15};
    activity.showsProgress = true;
    activity.name = "a";
    activity.title = "b";
    activity.extraText = "c";
    activity.content = "d";
    activity.progressLabel = "e";
    activity.spareTexts = {"f", "g", "h"};
    // The 16 is a key and not a position: the bytes hold a count of one reward and then 00000010
    // as its key. Its two numbers, its text and its own counted list of items come after it.
    activity.rewards[16] = {17, 18, "i", {{19, 20}}};
    SActivityInfo ranking;
    // Four players, of whom three are sent: the count is 03 and the one with id 4 is missing.
    // Called with nullptr, SerializeTop closes with two numbers that are both zero.
    ranking.top = {{1, "a", 9}, {2, "b", 8}, {3, "c", 7}, {4, "d", 6}};
    SActivityVersions versions;
    versions.versions = {{1, 2}};
    // The progress is set on the record that AddActivity returns. Of the arguments, 3 and 4 appear
    // in the bytes and 2 does not; the progress 5 stands behind the 4.
    versions.records.AddActivity(3, 2, 4).progress = 5;
    // The two types of Rows are the width of the count and of the elements, so two ids become 02
    // and twice 64 bits.
    ExpectForms({
        {Bytes(c2s_activity::kCheck), "0065"},
        {Bytes(c2s_activity::kGetData, Rows<uint8_t, uint64_t>{{1, 2}}), "0066 02 0000000000000001 0000000000000002"},
        {Bytes(c2s_activity::kGetTop, U64{1}), "0067 0000000000000001"},
        {Bytes(c2s_activity::kTakeReward, SActivityClaim{1, 2}), "0068 0000000000000001 00000002"},
        {Bytes(s2c_activity::kInit, SActivityList{{activity}}),
         "0065 01 0000000000000001 02 03 04 05 01 06 00000007 00000008 09 01 0000000a 0000000b 01"
         "00026100 00026200 00026300 00026400 00026500 0000000c 0000000d 00026600 00026700 00026800 0000000e 0000000f"
         "01 00000010 00000011 00000012 00026900 01 00000013 00000014"},
        {Bytes(s2c_activity::kChecked, versions),
         "0066 01 0000000000000001 02 01 0000000000000003 00000000 00000004 00000005 00000000"},
        {Bytes(s2c_activity::kData, s2c_activity::kTop, s2c_activity::kRewardTaken), "0067 0068 0069"},
        {Written(FORM(ranking.SerializeTop, nullptr)),
         "03 0000000000000001 00026100 00000009 0000000000000002 00026200 00000008 0000000000000003 00026300 00000007"
         "00000000 00000000"},
    });
}

// Holds the forms of a player on the ladder, the opponents offered, the ranking and the fight
// reports. Heroes of a line-up have 32 bits, while the heroes shown with a player have ids of 16
// bits, so 101 is 0065.
TEST(Protocol, Ladder) {
    const LineUp heroes = {1, 2, kNoHero, kNoHero, kNoHero};
    const std::string lineUp = "00000001 00000002 ffffffff ffffffff ffffffff";
    PveOrvikTopInfo player;
    player.id = 1;
    player.name = "a";
    player.head = "b";
    player.level = 2;
    // Written as a float, so this 1 is expected as 3f800000 and not as 00000001.
    player.fightPower = 1;
    player.powerText = "c";
    player.power = 3;
    player.rank = 4;
    player.team[0] = {101, 5, 6, 7};
    // A place in the team without a hero is not all zero: its level and the two values after it
    // are 1. Four of them follow the one hero, since the five places have no count.
    const std::string nobody = "0000 0001 01 01";
    const std::string shown =
        "0000000000000001 00026100 00026200 0002 3f800000 00026300 00000003 00000004 0065 0005 06 07" + nobody +
        nobody + nobody + nobody;
    SPveOrvikOpponents found;
    // The opponents have three fixed places, each led by a byte that says whether a player
    // follows. With the middle one filled the bytes are 00, 01 with the player, and 00. The player
    // is copied here, before the fight is added to it below.
    found.opponents[1] = std::make_shared<PveOrvikTopInfo>(player);
    SPveOrvikRanking ranking;
    ranking.hasPlayers = true;
    ranking.players = {player};

    // The report is not written in the order of its members. The time comes right after the
    // opponent's rank, and the own rank of 6 comes after the change of -4, which is fffffffc.
    PveOrvikFightInfo fight;
    fight.opponent = "a";
    fight.head = "b";
    fight.level = 1;
    fight.opponentRank = 2;
    fight.ownRank = 6;
    fight.time = 3;
    fight.side = PveOrvikFightInfo::kDefended;
    fight.isWon = true;
    fight.rankChange = -4;
    // Of the four numbers, three are sent, as 0005 06 07; the 8 does not appear. The 00 behind
    // them is one more count, of a list that stays empty here.
    fight.ownHeroes = {{"c", 5, 6, 7, 8}};
    player.fights = {fight};
    // The ranking is sent as 01 for hasPlayers, then a count of its own, 01, and then the player
    // in the same form as among the opponents.
    ExpectForms({
        {Bytes(c2s_pve_orvik::kEnterHall, c2s_pve_orvik::kSearch, c2s_pve_orvik::kBuyFight), "0065 0066 0067"},
        {Bytes(c2s_pve_orvik::kEndCoolDown, c2s_pve_orvik::kFight, U8{2}, 7, heroes),
         "0068 0069 02 00000007 " + lineUp},
        {Bytes(c2s_pve_orvik::kLeaveFight, c2s_pve_orvik::kGetReports), "006a 006b"},
        {Bytes(c2s_pve_orvik::kSetDefence, heroes, c2s_pve_orvik::kGetRanking), "006c " + lineUp + "006d"},
        {Bytes(s2c_pve_orvik::kInfo, SPveOrvikInfo{1, 2, 3, heroes, heroes}),
         "0065 00000001 00000002 00000003 " + lineUp + lineUp},
        {Bytes(s2c_pve_orvik::kOpponents, found), "0066 00 01 " + shown + "00"},
        {Bytes(s2c_pve_orvik::kHallEntered, U8{1}, s2c_pve_orvik::kFights, SPveOrvikFights{1, 2, 3}),
         "0067 01 0068 01 02 00000003"},
        {Bytes(s2c_pve_orvik::kSearched, s2c_pve_orvik::kFightBought, s2c_pve_orvik::kCoolDownEnded), "0069 006a 006b"},
        {Bytes(s2c_pve_orvik::kFightBegun, s2c_pve_orvik::kResult, s2c_pve_orvik::kFightState), "006c 006d 006e"},
        {Bytes(s2c_pve_orvik::kReports), "006f"},
        {Written(FORM(player._SerializeFightInfo)),
         "01 00026100 00026200 0001 00000002 00000003 01 01 fffffffc 00000006 01 00026300 0005 06 07 00"},
        {Bytes(s2c_pve_orvik::kDefenceSet, s2c_pve_orvik::kRanking, ranking), "0070 0071 01 01 " + shown},
        {Bytes(s2c_pve_orvik::kNewBest, SPveOrvikNewBest{9, 8, 7}), "0072 00000009 00000008 00000007"},
    });
}

// A player of a ranking is written with or without the team, as hasLineUp tells. Without it the
// heroes and the closing text "b" are both left out.
TEST(Protocol, Rankings) {
    STopDataInfo player{1, "a", 2, 0, 3, {}, "b"};
    // Set on the first player as well, whose flag is 0, so the row for kLevel proves that the flag
    // decides and not whether heroes are there.
    player.heroes[0] = {101, 4, 5, 6};
    STopDataInfo withTeam = player;
    withTeam.hasLineUp = 1;
    const std::string nobody = "0000 0001 01 01";
    // The flag stands before the number 3, not next to the heroes it announces: 01 00000003 and
    // then the five places. In the list of families the number after the name has 8 bits, where a
    // player's has 32.
    ExpectForms({
        {Bytes(c2s_ranking::kGetTop, kTowerRanking), "0074 04"},
        {Bytes(s2c_ranking::kOwnRank, kFamilyRanking, 7), "0071 02 00000007"},
        {Bytes(s2c_ranking::kLevel, STopList{{player}}), "0072 0001 0000000000000001 00026100 00000002 00 00000003"},
        {Bytes(s2c_ranking::kOrvik, STopList{{withTeam}}),
         "0074 0001 0000000000000001 00026100 00000002 01 00000003 0065 0004 05 06" + nobody + nobody + nobody +
             nobody + "00026200"},
        {Bytes(s2c_ranking::kFamily, SFamilyTopList{{{1, "a", 2, 3}}}),
         "0073 0001 0000000000000001 00026100 02 00000003"},
        {Bytes(s2c_ranking::kTotalCombat, s2c_ranking::kBestCombat, s2c_ranking::kTower), "0078 0079 007a"},
    });
}

// Most rows hold two commands with their fields to keep the table short. Member ids are passed as
// U64, since a plain 9 would be written in 32 bits.
TEST(Protocol, Families) {
    const std::string member = "0000000000000009";
    static constexpr EHeroLineUpType kNewMode{100};  // it lies in memory that can't be written
    // Calls WriteMessage with the constant itself. Bytes takes its fields by value and would pass
    // on a writable copy, so it could not show that writing a message leaves its arguments alone.
    // The lambda needs no capture, because the constant is static.
    const auto hireForNewMode = [](qo_lib::QoPacket& out) {
        WriteMessage(out, c2s_family::kHire, U64{9}, uint32_t{101}, kNewMode);
    };
    // The request to hire and its reply order the same values differently: the request sends the
    // hero 00000065 before the mode 00000003, the reply the mode before the hero. The mode takes
    // 32 bits in both, also for the value 100, which is 00000064.
    ExpectForms({
        {Bytes(c2s_family::kOpen, c2s_family::kCreate, "a", "b"), "0065 0066 00026100 00026200"},
        {Bytes(c2s_family::kJoin, U64{9}, c2s_family::kFind, U64{9}), "0067 " + member + "0068 " + member},
        {Bytes(c2s_family::kGetApplications, c2s_family::kDealApplication, U64{9}, true), "0069 006a " + member + "01"},
        {Bytes(c2s_family::kChangeEmblem, "a", c2s_family::kChangeIntroduction, "a"), "006b 00026100 006c 00026100"},
        {Bytes(c2s_family::kSetHero, U8{2}, 3, c2s_family::kCallBackHero, U8{2}), "006d 02 00000003 006e 02"},
        {Bytes(c2s_family::kWorship, U64{9}, c2s_family::kOpenWorship), "006f " + member + "0070"},
        {Bytes(c2s_family::kGetHero, U64{9}, 101), "0071 " + member + "00000065"},
        {Bytes(c2s_family::kKickMember, U64{9}, c2s_family::kLeave), "0072 " + member + "0073"},
        {Bytes(c2s_family::kChangeLeader, U64{9}, c2s_family::kTakeWorshipMoney), "0074 " + member + "0075"},
        {Bytes(c2s_family::kHire, U64{9}, 101, 3), "0076 " + member + "00000065 00000003"},
        {Written(hireForNewMode), "0076 " + member + "00000065 00000064"},
        {Bytes(c2s_family::kChangeName, "a", c2s_family::kChangeJob, U64{9}), "0077 00026100 0078 " + member},
        {Bytes(c2s_family::kKickLeader, c2s_family::kDecideKickLeader, true, c2s_family::kCancelKickLeader),
         "0079 007a 01 007b"},
        {Bytes(s2c_family::kOwn, SOwnFamily{9, "a", 2}), "0065 " + member + "00026100 02"},
        {Bytes(s2c_family::kJoinList, s2c_family::kMembersTold, s2c_family::kCreated), "0066 0067 0068"},
        {Bytes(s2c_family::kJoined, s2c_family::kFound, s2c_family::kApplications), "0069 006a 006b"},
        {Bytes(s2c_family::kApplicationDealt, s2c_family::kEmblemChanged, s2c_family::kIntroductionChanged),
         "006c 006d 006e"},
        {Bytes(s2c_family::kHeroSet, s2c_family::kHeroCalledBack, s2c_family::kWorshipped), "006f 0070 0071"},
        {Bytes(s2c_family::kWorship, s2c_family::kHero, s2c_family::kMemberKicked), "0072 0073 0074"},
        {Bytes(s2c_family::kLeft, s2c_family::kLeaderChanging, s2c_family::kMembers), "0075 0076 0077"},
        {Bytes(s2c_family::kWorshipMoney, s2c_family::kHired, SHireReply{EFamilyError{1}, 9, EHeroLineUpType{3}, 101}),
         "0078 0079 01 " + member + "00000003 00000065"},
        {Bytes(s2c_family::kNameChanged, s2c_family::kJobChanged, s2c_family::kLeaderVoteBegun), "007a 007b 007c"},
        {Bytes(s2c_family::kLeaderVoteDecided, s2c_family::kLeaderVoteCancelled), "007d 007e"},
    });
}

// Covers the packages, the offer at login and the growth plan. The package answers depend on their
// result, so a reader has to take the result first.
TEST(Protocol, ShopOffers) {
    // A closed list sends the 2 behind its result and nothing more. An open one leaves the 2 out
    // and sends 3, 4, a count of 32 bits and the packages.
    const SPackageList closed{SPackageList::kClosed, 2, 3, 4, {}};
    // The fifth value of a package moves before the third: 5, 6, 7, 8, 9, 10 becomes 5, 6, 9, 7,
    // 8, 10 on the wire.
    const SPackageList sale{0, 2, 3, 4, {{5, 6, 7, 8, 9, 10}}};
    // A purchase tells its result in 32 bits, unlike the single byte used by many other answers.
    // When the limit is reached the id still follows, but the last number does not.
    ExpectForms({
        {Bytes(c2s_shop::kPackageInfo, c2s_shop::kBuyPackage, uint32_t{1}, c2s_shop::kRefreshPackage),
         "006c 006d 00000001 006e"},
        {Bytes(c2s_shop::kLoginShop, c2s_shop::kOpenGrowth, c2s_shop::kBuyGrowth), "006f 0071 0072"},
        {Bytes(c2s_shop::kGetGrowth, uint16_t{1}), "0073 0001"},
        {Bytes(s2c_shop::kPackageInfo, closed), "006a 01 00000002"},
        {Bytes(s2c_shop::kRefreshPackage, sale),
         "006c 00 00000003 00000004 00000001 00000005 00000006 00000009 00000007 00000008 0000000a"},
        {Bytes(s2c_shop::kBuyPackage, SPackageBought{kBuyAllowed, 1, 2}), "006b 00000000 00000001 00000002"},
        {Bytes(s2c_shop::kBuyPackage, SPackageBought{kBuyLimitReached, 1, 2}), "006b 0000000a 00000001"},
        {Bytes(s2c_shop::kLoginOffer, CShopContainer::LoginOffer{1, 2, 3, 1}), "006f 00000001 00000002 00000003 01"},
        {Bytes(s2c_shop::kResetLimit, s2c_shop::kLoginShop), "006d 006e"},
        {Bytes(s2c_shop::kOpenGrowth, s2c_shop::kBuyGrowth, s2c_shop::kGetGrowth), "0071 0072 0073"},
    });
}

// The entry follows directly on the two times, with no count between them; two numbers with the
// value 1 stand before the times. Id, item and the 6 have 32 bits, and the last value of an entry
// has 8.
TEST(Protocol, Shops) {
    CShop shop(kTowerShop);
    shop.lastRefreshTime = 3;
    shop.lastResetTime = 4;
    shop.entries = {{5, 2001, 6, 1}};
    ExpectForms({
        {Bytes(c2s_shop::kRefresh, int32_t{2}), "0065 00000002"},
        {Bytes(c2s_shop::kBuy, 2, 5), "0066 00000002 00000005"},
        {Bytes(c2s_shop::kReset, c2s_shop::kDiamondRefresh, c2s_shop::kMerchantGone, c2s_shop::kCheckMerchant),
         "0067 0068 006a 006b"},
        {Bytes(s2c_shop::kRefresh, int32_t{2}, shop),
         "0065 00000002 00000001 00000001 00000003 00000004 00000005 000007d1 00000006 01"},
        {Bytes(s2c_shop::kBuy, 2, 5), "0066 00000002 00000005"},
        {Bytes(s2c_shop::kReset, s2c_shop::kMerchantCome, s2c_shop::kMerchantLeave), "0067 0068 0069"},
    });
}

// Mines are named by a plain number of 32 bits, while the kind and the results are U8. Entering a
// fight has the number 0078 as a request and 007c as an answer.
TEST(Protocol, Mining) {
    const LineUp heroes = {3, 4, kNoHero, kNoHero, kNoHero};
    const std::string lineUp = "00000003 00000004 ffffffff ffffffff ffffffff";
    ExpectForms({
        {Bytes(c2s_mining::kEnterHall, c2s_mining::kGetPlunderList, c2s_mining::kSearch), "0065 0066 006a"},
        {Bytes(c2s_mining::kGetPlunderFights, 1), "0067 00000001"},
        {Bytes(c2s_mining::kOpenMine, U8{1}, U8{2}, heroes), "0068 01 02 " + lineUp},
        {Bytes(c2s_mining::kChangeHeroes, 1, heroes), "0069 00000001 " + lineUp},
        {Bytes(c2s_mining::kPlunderFought, c2s_mining::kCollectMine, 1), "006b 006c 00000001"},
        {Bytes(c2s_mining::kCollectPlunder, c2s_mining::kBuyPlunders), "006d 006e"},
        {Bytes(c2s_mining::kEnterFight, heroes), "0078 " + lineUp},
        {Bytes(s2c_mining::kMines, s2c_mining::kHallEntered, s2c_mining::kPlunderList), "0065 0066 0067"},
        {Bytes(s2c_mining::kPlunderFights, 1, s2c_mining::kMineOpened, U8{6}), "0068 00000001 0069 06"},
        {Bytes(s2c_mining::kHeroesChanged, U8{6}, s2c_mining::kFound, true), "006a 06 006b 01"},
        {Bytes(s2c_mining::kPlunder, s2c_mining::kPlunderReward, CSelfPlunderInfo::Reward{1, 2, 3}),
         "006c 006d 01 0002 00000003"},
        {Bytes(s2c_mining::kPlunderFought, U8{0}, s2c_mining::kMineCollected, SMineYield{kMiningOk, 1, 2, 3, 1}),
         "006e 00 006f 00 0001 00000002 00000003 01"},
        {Bytes(s2c_mining::kPlunderCollected, s2c_mining::kPlundersBought, U8{10}), "0070 0071 0a"},
        {Bytes(s2c_mining::kPlundersLeft, I16{1}, I16{2}, s2c_mining::kFightEntered, U8{8}), "0072 0001 0002 007c 08"},
    });
}

// One waiting record is changed step by step to show its three forms: without details, about to
// start, and with the best players.
TEST(Protocol, WorldBoss) {
    SWorldBossWait wait{1, false, true, "a", {}};
    // Turned into bytes at once, because the record is changed afterwards. Without details it ends
    // after the id and 00, and neither the flag nor the name is sent.
    const std::string bare = Bytes(s2c_world_boss::kWaitInfo, wait);
    wait.hasDetails = true;
    const std::string soon = Bytes(wait);
    // Once the fight is no longer about to start, the list of the best players joins the name,
    // with a count of 8 bits. While it is about to start, the list is left out together with its
    // count.
    wait.isAboutToStart = false;
    // The numbers go out as 6, 4 and 3, the last in 16 bits, followed by the flag. The 5 is not
    // sent.
    wait.best = {{2, "b", 3, 4, 5, 6, true}};
    ExpectForms({
        {bare, "0065 00000001 00"},
        {soon, "00000001 01 01 00026100"},
        {Bytes(wait), "00000001 01 00 00026100 01 0000000000000002 00026200 00000006 00000004 0003 01"},
        {Bytes(s2c_world_boss::kFightInfo, SWorldBossFight{1, 2, 3, true, 4, 5, 6, 7, {0, 1, 2, 3, -1}}),
         "0066 00000001 00000002 00000003 01 0004 05 00000006 00000007 00000000 00000001 00000002 00000003 ffffffff"},
        {Bytes(s2c_world_boss::kStartFight, kWorldBossCooling), "0067 02"},
        {Bytes(s2c_world_boss::kRewardState, s2c_world_boss::kSelfTopInfo, s2c_world_boss::kEndFight),
         "0068 0069 006a"},
        {Bytes(c2s_world_boss::kOpen, c2s_world_boss::kStartFight, c2s_world_boss::kEndFight), "0065 0066 0067"},
        {Bytes(c2s_world_boss::kCoolTime, c2s_world_boss::kGetReward), "0068 006a"},
        {Bytes(c2s_world_boss::kUpPower, kPowerForDiamonds), "0069 02"},
    });
}

// A call and its answer share the record SDuelCall. The team is written when its flag is true; a
// refusal ends after the second id, although the team was handed over.
TEST(Protocol, Lbs) {
    const LineUp team = {4, 2, -1, -1, -1};
    SDuelCounts counts;
    // A signed number in one byte, so -1 is ff. The bought fights take one byte as well and the
    // score four.
    counts.freeFights = -1;
    counts.boughtFights = 2;
    counts.score = 3;
    const std::string teamForm = "00000004 00000002 ffffffff ffffffff ffffffff";
    ExpectForms({
        {Bytes(c2s_lbs::kEnterHall, true), "0065 01"},
        {Bytes(c2s_lbs::kBuyNum), "0066"},
        {Bytes(c2s_lbs::kFightAsk, SDuelCall{true, 5, 6, team}), "0067 01 0000000000000005 00000006" + teamForm},
        {Bytes(c2s_lbs::kFightAnswer, SDuelCall{false, 5, 6, team}), "0068 00 0000000000000005 00000006"},
        {Bytes(c2s_lbs::kFightCancel, uint64_t{5}, 6), "0069 0000000000000005 00000006"},
        {Bytes(s2c_lbs::kHallEntered, kLbsOk, true, counts, team), "0065 00 01 ff 02 00000003" + teamForm},
        {Bytes(s2c_lbs::kNumBought, kLbsOk, counts), "0066 00 ff 02 00000003"},
        {Bytes(s2c_lbs::kChallenged, SDuelChallenge{true, 5, "a", 6}), "0067 01 0000000000000005 00026100 00000006"},
        {Bytes(s2c_lbs::kFightAsked, kLbsNoFightLeft), "0068 69"},
        {Bytes(s2c_lbs::kFightAnswered, true), "0069 01"},
        {Bytes(s2c_lbs::kFightRoomState, uint8_t{5}), "006a 05"},
        {Bytes(s2c_lbs::kFightRoomInfo, int8_t{-1}), "006b ff"},
        {Bytes(s2c_lbs::kFightCancelled, uint64_t{5}), "006c 0000000000000005"},
    });
}

// Covers the waiting room with its three seats, the fight room and the invitations. The top list
// is written only when its flag is true; otherwise the packet ends after 00.
TEST(Protocol, Orvik) {
    OrvikWaitRoom room;
    room.id = 1;
    room.ownerSeat = 2;
    room.seatCount = 3;
    room.isStarting = true;
    room.seats[0] = {2, 3, 4, 5, "a", kSeatReady, 6, 7, 8, 9};
    const std::string seat = "0000000000000002 00000003 00000004 0005 00026100 01 00000006 07 08 09 ";
    // An empty seat keeps its full form: the empty text is 000100, a length of one for the zero
    // byte, the state is ff and the last value is 01. A reader that took it for a row of zeros
    // would get both of these wrong.
    const std::string empty = "0000000000000000 00000000 00000000 0000 000100 ff 00000000 00 00 01 ";
    // The ff between the average level and the two values is a field this test leaves at its
    // default, and the level has 16 bits.
    OrvikFightRoom fight;
    fight.averageLevel = 1;
    fight.firstValue = 2;
    fight.secondValue = 3;
    // SOrvikInfo holds a signed byte, so -3 is fd. The choice of mode and number is a record of
    // its own and appears inside the agreement as 01 00000002, right after the flag.
    ExpectForms({
        {Bytes(c2s_orvik::kEnterHall, c2s_orvik::kLeaveWait, c2s_orvik::kChangeState), "0065 0067 006a"},
        {Bytes(c2s_orvik::kEnterWait, SOrvikChoice{kOrvikFive, 3}), "0066 02 00000003"},
        {Bytes(c2s_orvik::kStartFight, true), "0068 01"},
        {Bytes(c2s_orvik::kChangeHero, int32_t{4}), "0069 00000004"},
        {Bytes(c2s_orvik::kLeaveFight, c2s_orvik::kGetTop, c2s_orvik::kBuyNum), "006b 006c 0070"},
        {Bytes(c2s_orvik::kInvitePlayer, uint64_t{1}), "006d 0000000000000001"},
        {Bytes(c2s_orvik::kInviteAgree, SOrvikAgreement{1, true, {kOrvikThree, 2}}), "006e 00000001 01 01 00000002"},
        {Bytes(c2s_orvik::kKickPlayer, uint64_t{1}), "006f 0000000000000001"},
        {Bytes(s2c_orvik::kInit, SOrvikInfo{1, 2, -3, 4, 5, 6}), "0065 00000001 00000002 fd 04 00000005 00000006"},
        {Bytes(s2c_orvik::kEnterHall, kOrvikLacksLevel), "0066 02"},
        {Bytes(s2c_orvik::kWaitInit) + Bytes(room), "0067 00000001 02 03 01 " + seat + empty + empty},
        {Bytes(s2c_orvik::kStartFight, s2c_orvik::kEnterWait, s2c_orvik::kOwnerChange), "0068 0069 006b"},
        {Bytes(s2c_orvik::kMemberChange, int32_t{0}, room.seats[0]), "006a 00000000 " + seat},
        {Bytes(s2c_orvik::kChangeHero, kOrvikOk, int32_t{1}), "006c 00 00000001"},
        {Bytes(s2c_orvik::kFightRoomInfo) + Bytes(fight), "006d 0001 ff 00000002 00000003"},
        {Bytes(s2c_orvik::kFightRoomState, kOrvikTimeUp), "006e 05"},
        {Bytes(s2c_orvik::kGetTop, SOrvikTop{false, {}}), "006f 00"},
        {Bytes(s2c_orvik::kGetTop, SOrvikTop{true, {{"a", 1, 2, 3}}}), "006f 01 01 00026100 00000001 00000002 0003"},
        {Bytes(s2c_orvik::kInvitePlayer, kOrvikInvited), "0070 07"},
        {Bytes(s2c_orvik::kInvited, SOrvikInvitation{1, "a", 3, kOrvikThree, 5}), "0071 00000001 00026100 03 01 0005"},
        {Bytes(s2c_orvik::kInviteAgree, s2c_orvik::kKicked, s2c_orvik::kBuyNum), "0072 0073 0074"},
    });
}

// Covers the family war for the mines. A defender has three forms: a short one in the list of
// defenders, one with the heroes for friends and one with the packed hero data for enemies.
TEST(Protocol, FamilyMines) {
    const LineUp heroes = {3, 4, kNoHero, kNoHero, kNoHero};
    const std::string lineUp = "00000003 00000004 ffffffff ffffffff ffffffff";
    CFamilyMiningHeroInfo defender;
    defender.memberId = 9;
    defender.name = "a";
    defender.level = 8;
    defender.picture = "b";
    defender.combat = 7;
    defender.npcIds[0] = 101;
    defender.heroData = {1};
    CFamilyMines mines;
    mines.mines[0].ownerId = 5;
    mines.mines[0].winnerId = 6;
    mines.mines[0].name = "a";
    // Deliberately not the size of the defender list, which holds one below. The 02 in the
    // expected bytes shows that this field is sent and the list isn't counted.
    mines.mines[0].defenderCount = 2;
    // The count of applications stands before defenderCount, and the applications themselves
    // behind it. Of this one, 6 and 1 are sent and the inner list with 9 is not.
    mines.mines[0].applications = {{6, {9}, 1}};
    const std::string firstMine = "0000000000000005 0000000000000006 00026100 01 0001 02 0000000000000006 01 ";
    const std::string emptyMine = "0000000000000000 0000000000000000 000100 01 0000 00 ";
    const std::string others = "00000000 0001 01 01";
    // Goes first in the list, as 02, ahead of the five mines. The mines have no count, so empty
    // ones are written too.
    EWarPhase phase = kWarFighting;
    mines.mines[0].defenders = {defender};
    ExpectForms({
        {Bytes(c2s_mining::kGetFamilyMines, c2s_mining::kGetDefenders, 1), "006f 0070 00000001"},
        {Bytes(c2s_mining::kApply, 1, c2s_mining::kGetEnemy, 1, U64{9}),
         "0071 00000001 0072 00000001 0000000000000009"},
        {Bytes(c2s_mining::kStartFamilyFight, 1, U64{9}, heroes), "0073 00000001 0000000000000009 " + lineUp},
        {Bytes(c2s_mining::kFamilyFought, true, 1, U64{9}), "0074 01 00000001 0000000000000009"},
        {Bytes(c2s_mining::kSetDefence, 1, heroes), "0075 00000001 " + lineUp},
        {Bytes(c2s_mining::kGetDefence, 1, U64{9}, c2s_mining::kTakeDayReward), "0076 00000001 0000000000000009 0077"},
        {Bytes(s2c_mining::kFamilyMines, s2c_mining::kDefenders, s2c_mining::kApplied), "0073 0074 0075"},
        {Bytes(s2c_mining::kEnemy, s2c_mining::kFamilyFightStarted, s2c_mining::kDefenceSet), "0076 0077 0078"},
        {Bytes(s2c_mining::kDefence, s2c_mining::kDayRewardTaken, s2c_mining::kOwnFamilyWar), "0079 007a 007b"},
        {Written(FORM(mines.SerializeFamilyList, phase)),
         "02 " + firstMine + emptyMine + emptyMine + emptyMine + emptyMine},
        {Written([&mines](qo_lib::QoPacket& out) {
             // Puts a count of 16 bits before the defenders and another before the closing ids.
             // The defender's npcIds and heroData do not appear in this form; SerializeFriend and
             // SerializeEnemy bring them.
             WriteMessage(out, s2c_mining::kDefenders, 1, mines.mines[0].defenders, std::vector<uint64_t>{9});
         }),
         "0074 00000001 0001 0000000000000009 00026100 0008 00026200 00000007 0001 0000000000000009"},
        {Written(FORM(defender.SerializeFriend)), "00000065 0001 01 01 " + others + others + others + others},
        {Written(FORM(defender.SerializeEnemy)), "0001 01"},
    });
}

// Commands for the list server have 8 bits, unlike the 16 bits of the other servers. Here too the
// answer may have another number: kRecharge is 28 in the request and 1f in the answer.
TEST(Protocol, ListServer) {
    // The 99 does not reach the wire; the bytes go from 0002 straight to the first text. The last
    // two lists have counts of 16 bits each.
    const SAreaInfo area{1, 2, 99, "a", "b", 3, SAreaInfo::kHot, {5}, {"c"}};
    ExpectForms({
        {Bytes(c2list::kAreas, SAreaRequest{1, 2, 3}), "11 0001 0002 00000003"},
        {Bytes(SListedArea{true, area}),
         "01 0001 0002 00026100 00026200 00000003 00000004 0001 00000005 0001 00026300"},
        {Bytes(SAreaList{{}, "a", 1}), "0000 00026100 00000001"},
        {Bytes(c2list::kRecharge, c2list::kSdkCheck), "28 2f"},
        {Bytes(list2c::kAreas, list2c::kRecharge, list2c::kSdkCheck), "11 1f 0c"},
    });
}

// Many of these messages begin with a number of 16 bits, and ids of players have 64 bits. An empty
// batch still sends its count, 0000.
TEST(Protocol, ChatServer) {
    // The coordinates are doubles, so 1.0 is 3ff0000000000000 and 2.0 is 4000000000000000. Written
    // as plain 1 and 2 in this table they would be integers of 32 bits.
    ExpectForms({
        {Bytes(c2chat::kMessage, SChatLine{1, kChatPrivate, "a", 2, "b"}),
         "0065 0001 03 00026100 0000000000000002 00026200"},
        {Bytes(c2chat::kChangeChannel, SChannelChange{1, kChatFamily, 3}), "0066 0001 02 00000003"},
        {Bytes(c2chat::kRegister, SChatRegistration{1, 2, "a", 3, 4, "b", 5, 6}),
         "0067 0001 0000000000000002 00026100 0003 0000000000000004 00026200 00000005 06"},
        {Bytes(chat2c::kMessages, SChatBatch{kChatCountry, 1, {}}), "0065 04 00000001 0000"},
        {Bytes(SChatMsgInfo{"a", 1, 2, 3, "b", 4, 5, 6, "c"}),
         "00026100 0000000000000001 0002 00000003 00026200 00000004 0000000000000005 00000006 00026300"},
        {Bytes(c2chat::kPosition, 1.0, 2.0), "006a 3ff0000000000000 4000000000000000"},
        {Bytes(c2chat::kNearby, uint16_t{12}), "006b 000c"},
        {Bytes(chat2c::kInit, chat2c::kNearby), "0066 0067"},
        {Bytes(SNearbyPlayer{1, 2, "a", 3, 1.0, 2.0, 4}),
         "0001 0000000000000002 00026100 00000003 3ff0000000000000 4000000000000000 0004"},
    });
}

// Covers the end of a fight in the tower, the hired hero and the fast climb. A climb that is
// refused sends the code 04 without gold, patches or potions.
TEST(Protocol, Tower) {
    STowerEnd end;
    end.lineUp = {7, kNoHero, kNoHero, kNoHero, kNoHero};
    // At the end of a fight the hero's flag goes before the two numbers, 00 3f000000 00000001. The
    // same three values of an enemy or of the hired hero have the flag last, so the forms can't be
    // exchanged.
    end.heroes[0] = {0.5f, 1, false};
    // Each of the five enemies takes nine bytes, with the flag 01 at the end. An empty place among
    // the own heroes takes five, ffffffff and 01, without the two numbers.
    end.enemies.fill({0, 0, true});
    const std::string dead = "00000000 00000000 01 ";
    STowerClimb climb;
    climb.gold = 1;
    climb.patches = 2;
    // The potions have a count of 8 bits, 01 000007d2 00000003. One more 00 closes the climb, from
    // a part that this test leaves empty.
    climb.potions = {{2002, 3}};
    ExpectForms({
        {Bytes(c2s_tower::kSaveLineUp, end.lineUp), "0065 00000007 ffffffff ffffffff ffffffff ffffffff"},
        {Bytes(c2s_tower::kTakeChest, c2s_tower::kReset, c2s_tower::kClimbFast, c2s_tower::kEnter),
         "0066 0067 006b 006c"},
        {Bytes(c2s_tower::kEnd, end),
         "0068 00000007 00 3f000000 00000001 01 ffffffff01 ffffffff01 ffffffff01 ffffffff01 " + dead + dead + dead +
             dead + dead},
        {Bytes(c2s_tower::kSaveHire, c2s_tower::kSaveHiredHero), "0069 006a"},
        {Bytes(s2c_tower::kHeroes, s2c_tower::kEnemies, s2c_tower::kEnemyStates, s2c_tower::kEnded),
         "0065 0066 0067 0068"},
        {Bytes(s2c_tower::kWasReset, s2c_tower::kHire, s2c_tower::kFastClimbs, s2c_tower::kEntered),
         "0069 006c 006d 006f"},
        {Bytes(s2c_tower::kChestTaken, STowerReward{1, 2, 3, 4}), "006a 00000001 00000002 00000003 00000004"},
        {Bytes(s2c_tower::kHireState, SBabelHeroState{0.5f, 1, false}), "006b 3f000000 00000001 00"},
        {Bytes(s2c_tower::kClimbedFast, Result<BabelError, STowerClimb>{kBabelOk, climb}),
         "006e 00 00000001 00000002 01 000007d2 00000003 00"},
        {Bytes(s2c_tower::kClimbedFast, Result<BabelError, STowerClimb>{kBabelNoClimbLeft, climb}), "006e 04"},
    });
}

}  // namespace
