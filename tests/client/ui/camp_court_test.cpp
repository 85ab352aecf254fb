#include "client/ui/camp_war/posts.h"
#include "client/ui/kit/attribute_lines.h"
#include "common/data/camp_war_tables.h"
#include "common/model/creature/bonuses.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "qo_lib/lua.h"
#include "tests/client/ui/hub_test.h"

namespace {

using CampCourtTest = HubTest;

TEST_F(CampCourtTest, APostAddsToAHeroWhatTheWindowsSay) {
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    for (int post = 1; const SCampWarPostInfo* info = ResFindCampWarPost(post); ++post) {
        std::string added;
        hero.Bonuses().Clear("post");
        const SCreData before = hero.data;
        hero.Bonuses().Set("post", {{}, info->npcValues});
        for (const SAttributeLine& line : kAttributeLines) {
            const int more = hero.data[line.attr].additions - before[line.attr].additions;
            if (more) added += FormatText("%s: %d#", LanStringFind(line.key), more);
        }
        EXPECT_EQ(GetPostValue(post), added) << post;
    }
    EXPECT_EQ(GetPostValueOrNone(1), LanStringFind("CAMP_WAR_TIP_99"));
}

TEST_F(CampCourtTest, APostsLinesStandInOrderWithTheirFractions) {
    ASSERT_TRUE(GameScript()->RunString(
        "function GetCampPostValue() return {MaxHp = 30.5, PhyA = 8, PhyChit = 12.5, DodgeRate = 12, Hit = 0, Odd = 1} "
        "end"));
    EXPECT_EQ(GetPostValue(5), "Critical chance: 12.50%#Dodge chance: 12%#Health: 30.5#Attack: 8#");
}

}  // namespace
