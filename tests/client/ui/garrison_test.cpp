#include "client/systems/family_client.h"
#include "client/ui/line_up/line_up.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr uint64_t kFriend = 77;

// A veteran in a family of two, whose other member offers two heroes.
class GarrisonTest : public OnlineTest {
protected:
    void Enter() {
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        CGameUser& user = *GetUser();
        const auto family = std::make_shared<FamilyInfo>();
        family->id = 1001;
        family->level = 3;
        user.family.record = family;
        family->AddMember(user);
        family->AddMember(SFamilyPerson{kFriend, "Goldenmane the Second", "head103.png", 70, 1});
        Leave(*family->FindMember(user.GetDbId()), 0, 106);
        Leave(*family->FindMember(kFriend), 0, 130);
        Leave(*family->FindMember(kFriend), 1, 101);
    }
    static void Leave(FamilyMemberInfo& member, int place, int npcId) {
        FamilyGarrisonInfo& held = member.garrison[place];
        held.hero.Reset(HeroSystem_Shared()->CreateNpc(npcId));
        held.SetData();
        held.hero.Reset();
    }
};

TEST_F(GarrisonTest, ItsWindowsShowOwnPlacesAndTheFamilysHeroes) {
    for (const bool chinese : {false, true}) {
        if (chinese) UseChinese();
        ASSERT_NO_FATAL_FAILURE(Enter());
        ASSERT_TRUE(OpenWindow(kFuncFamilyGarrison));
        Pass(300);
        KeepPicture(std::string("garrison") + (chinese ? "-zh" : ""));
        ASSERT_TRUE(TapText("UI_FAMILY_GARRISON_NONE_SEND"));
        Pass(300);
        EXPECT_TRUE(FindWindow(kFuncGarrisonHero));
        KeepPicture(std::string("garrison-hero") + (chinese ? "-zh" : ""));
        FindWindow(kFuncGarrisonHero)->CloseUI();
        ASSERT_TRUE(TapText("UI_FAMILY_GARRISON_ALL"));
        Pass(300);
        KeepPicture(std::string("garrison-all") + (chinese ? "-zh" : ""));
        FindWindow(kFuncFamilyGarrison)->CloseUI();
        ASSERT_TRUE(OpenWindow(kFuncFamilyWorship));
        Pass(300);
        KeepPicture(std::string("worship") + (chinese ? "-zh" : ""));
        FindWindow(kFuncFamilyWorship)->CloseUI();
        ASSERT_TRUE(ChooseLineUp({kLineUpGeneral}));
        ASSERT_TRUE(TapText("Lineup_hired"));
        Pass(300);
        KeepPicture(std::string("hires") + (chinese ? "-zh" : ""));
        return;
    }
}

}  // namespace
