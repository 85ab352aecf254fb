/*
 * Checks how Endow furnishes a new user from new_role.ini and the number of the server. It returns
 * nothing when all went well, or else a complaint that names the file and the mistake. The tests
 * call it on fresh users and then ask the game's own rules what such a role may do. Those that
 * need other settings write the file anew before the call, as Endow reads it then.
 */
#include "localserver/people/new_roles.h"

#include <set>

#include "common/battle/skill/skill_container.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "localserver/areas.h"
#include "tests/common/rules_test.h"

namespace localserver {
namespace {

class NewRolesTest : public RulesTest {
protected:
    // Without options, copy takes the files that lie directly in the directory but not its
    // subdirectories, and it throws if one of them exists in the folder already.
    NewRolesTest() { std::filesystem::copy(TOLVARNE_SERVER_FILES, folder.Path()); }
};

TEST_F(NewRolesTest, OnlyOneServerMakesVeterans) {
    for (const Area& area : kAreas) {
        CGameUser& user = *World()->CreateUser();
        EXPECT_EQ(Endow(user, area.serverId), std::nullopt);
        EXPECT_EQ(user.GetLevel(), area.serverId == kVeteransServer ? 60 : 1) << area.name;
    }
}

TEST_F(NewRolesTest, AVeteranCanTakeEveryStepOfGrowthAndHasRoomInHisFrame) {
    CGameUser* user = World()->CreateUser();
    ASSERT_EQ(Endow(*user, kVeteransServer), std::nullopt);
    const CGameSystemHero& rules = *HeroSystem_Shared();

    // Gathers what at least one hero allows at the moment. One hero needn't allow it all, but
    // across the roster each kind of growth has to turn up.
    std::set<std::string> open;
    for (const SCallHero* call : rules.AllCallHeroes()) {
        int slot = 0;
        CGameNpc* hero = user->GetHeroes().FindHeroByIndex(call->id);
        // FindHero also fills in the slot, which GetOneKeyEquip needs further down. A hero who
        // isn't there has no slot, so he only counts as one to summon or one still locked.
        if (!hero || !user->GetHeroes().FindHero(hero->GetObjId(), &slot)) {
            open.insert(rules.CheckCanCallHero(user, call->id) ? "summon" : "locked");
            continue;
        }
        if (hero->GetLevel() < user->GetLevel()) open.insert("feed");
        if (rules.CheckCanAdvanced(user, hero) == kAdvanceOk) open.insert("advance");
        if (rules.CheckCanEvolution(user, hero) == kEvolutionOk) open.insert("evolve");
        if (rules.CheckSkillCanAddLv(user, hero, hero->Skills().GetColorSkill(0)->id)) open.insert("skill");
        if (rules.CheckTalent(user, hero) == kTalentOk) open.insert("talent");
        if (ItemSystem_Shared()->CheckEquipAddExp(user, hero->GetObjId(), 0)) open.insert("enchant");
        std::map<int, SKeyEquip> plan;
        ItemSystem_Shared()->GetOneKeyEquip(user, slot, plan);
        // The plan names a piece for each place that can be filled: one from the bag is put on,
        // and one from another source has to be made first.
        for (const auto& [place, piece] : plan) open.insert(piece.source == SKeyEquip::kFromBag ? "equip" : "make");
    }
    // The sets must be equal, so a step that no hero can take fails the test just as an unexpected
    // one would.
    EXPECT_EQ(open, (std::set<std::string>{"summon", "locked", "feed", "advance", "evolve", "skill", "talent",
                                           "enchant", "equip", "make"}));
    EXPECT_EQ(user->CheckBuyBp(), kBuyBpAllowed);

    qo_lib::QoPacket form(qo_lib::QoPacket::kMaxBinaryLength);
    user->Serialize(form, CGameUser::kFullForm);
    EXPECT_FALSE(form.IsError());
    // The full form may fill only a quarter of the longest packet, which leaves the role room to
    // grow.
    EXPECT_LT(form.GetDataSize(), qo_lib::QoPacket::kMaxBinaryLength / 4);
}

TEST_F(NewRolesTest, ARoleCanBeginInTheMiddleOfTheCampaign) {
    const SSection& chapter = *BattleSystem_Shared()->GetBattleInfo(kDiffGeneral, 1);
    const SNodeInfo& won = *chapter.stages[0];
    WriteFile("new_role.ini", "[role]\nstagesWon = " + std::to_string(won.id));
    CGameUser& user = *World()->CreateUser();
    ASSERT_EQ(Endow(user, 1), std::nullopt);
    EXPECT_EQ(user.GetBattle().nextGeneral, static_cast<uint32_t>(won.nextBattleId));
    EXPECT_TRUE(user.GetBattle().IsFinishSubBattle(won.id));
    EXPECT_FALSE(user.GetBattle().IsFinishSubBattle(won.nextBattleId));
    // Lack of stamina is the only complaint, so the stage after the won one is open as far as the
    // campaign goes.
    EXPECT_EQ(BattleSystem_Shared()->CheckCanFight(&user, won.nextBattleId), kBattleLacksStamina);
}

TEST_F(NewRolesTest, AMistakeInTheFileIsNamed) {
    // Each text holds one mistake, and the complaint must match word for word. Ids are compared as
    // numbers, so 0101 is 101 a second time. A number too large to store gets the same answer as
    // one that isn't whole. A hero's level is bounded by that of the role, which is 1 here, hence
    // "from 1 to 1".
    const std::pair<const char*, const char*> kMistakes[] = {
        {"[hero]\n101 = 1", "there is no section [hero]"},
        {"[role]\ngold = 5", "[role] gold: there is no such key"},
        {"[role]\nmoney = 5,000", "[role] money: write a whole number"},
        {"[role]\nmoney = 9999999999", "[role] money: write a whole number"},
        {"[role]\ntutorialFight = yes", "[role] tutorialFight: write true or false"},
        {"[role]\nlevel = 81", "level is 81, but must be from 1 to 80"},
        {"[role]\nskillPoints = 20", "skillPoints is 20, but must be from 0 to 10"},
        {"[role]\nstagesWon = 9999", "stagesWon is 9999, but the campaign has no such stage"},
        {"[heroes]\n101 = 1 2", "[heroes] 101: write npc id = level, colour, stars, skills, pieces"},
        {"[heroes]\n101 = 1,1,1,1,1,1", "[heroes] 101: write npc id = level, colour, stars, skills, pieces"},
        {"[heroes]\n999 = 1", "hero 999: npc.csv does not know him"},
        {"[heroes]\n101 = 1\n0101 = 1", "hero 101: he is there twice"},
        {"[heroes]\n101 = 2", "hero 101: level is 2, but must be from 1 to 1"},
        {"[heroes]\n107 = 1, 1, 2", "hero 107: stars is 2, but must be from 3 to 5"},
        {"[heroes]\n101 = 1, 2, 1, 1, 6", "hero 101: he cannot wear item 1009 at level 1"},
        {"[items]\n2002-2001 = 1", "[items] 2002-2001: write item id = count, or first-last = count"},
        {"[items]\n1-2000000000 = 1", "[items] 1-2000000000: no bag holds so many"},
        {"[items]\n77 = 1", "item 77: itemtalbe.csv does not know it"},
        {"[items]\n2001 = 10000", "item 2001: the count is 10000, but must be from 1 to 9999"},
    };
    for (const auto& [text, complaint] : kMistakes) {
        WriteFile("new_role.ini", text);
        // Each text gets a new user, so nothing that an earlier call had already given can affect
        // the next one.
        EXPECT_EQ(Endow(*World()->CreateUser(), 1), std::string("new_role.ini: ") + complaint);
    }
}

}  // namespace
}  // namespace localserver
