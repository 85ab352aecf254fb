/*
 * Checks that a hero of the player's line-up strolls through the city as a Lua script directs. The
 * fixture writes the script, which sets the creature up in OnCreate, starts a pose and notes in a
 * table of its own which poses have ended. The test then reads the creature and that table back
 * from C++.
 */
#include "client/scene/hub/show_creature.h"

#include "client/scene/hub/main_city.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "tests/client/ui/hub_test.h"

namespace {

class ShowCreatureTest : public HubTest {
protected:
    void SetUp() override {
        // The script must be in place before the hub is built. PlayPose gives false for the pose
        // fly, and the script keeps that result as flew.
        WriteFile("Lua/showcreature.lua", R"(
            IsShowCreature = true
            ShowCreatureCount = 12
            function OnCreate()
                this:SetDir(-1)
                this:SetScale(0.5)
                this:SetPosition(100, 200)
                this:SetParamTable({ flew = this:PlayPose("fly", true), ended = "" })
                this:PlayPose("win", false)
            end
            function Tick(seconds) end
            function OnPoseEnd(pose)
                local own = this:GetParamTable()
                own.ended = own.ended .. pose .. ";"
                this:SetParamTable(own)
                if pose == "win" then this:PlayPose("idle", true) end
            end
            function OnDestroy() gone = this end)");
        HubTest::SetUp();
    }

    // Searches the whole tree below the city. The pointers are good only until the creatures are
    // made again.
    static std::vector<CGameShowCreature*> Strollers() {
        std::vector<CGameShowCreature*> found;
        Collect(*MainCity(), found);
        return found;
    }

private:
    static void Collect(const engine::Node& node, std::vector<CGameShowCreature*>& found) {
        for (const auto& child : node.Children()) {
            if (auto* creature = dynamic_cast<CGameShowCreature*>(child.Get())) found.push_back(creature);
            Collect(*child, found);
        }
    }
};

TEST_F(ShowCreatureTest, HeroesOfTheLineUpDoWhatTheScriptSays) {
    EXPECT_TRUE(Strollers().empty());  // the player hasn't chosen a line-up
    LineUp& lineUp = GetUser()->GetBattle().lineUps[UserBattle::kGeneral];
    // Only 0 belongs to a hero here. The unknown 99 and the empty places must bring nobody, which
    // leaves one creature.
    lineUp = {kNoHero, 0, 99, kNoHero, kNoHero};
    NewHub();
    ASSERT_EQ(Strollers().size(), 1u);

    CGameShowCreature& hero = *Strollers()[0];
    // The direction -1 mirrors the scale 0.5, hence -0.5.
    EXPECT_EQ(hero.Scale().x, -0.5f);
    EXPECT_EQ(hero.Z(), 800);
    EXPECT_EQ(hero.GetCurPose(), "win");
    Pass(5000);
    EXPECT_EQ(hero.GetCurPose(), "idle");
    EXPECT_FALSE(hero.GetParamTable()["flew"].ToBool());
    // Only win has come to an end: fly never began, and idle repeats.
    EXPECT_EQ(hero.GetParamTable()["ended"].ToText(), "win;");

    // Making the creatures again replaces the old one, so there is still one. Time then passes
    // while the script's variable gone refers to the removed hero.
    MainCity()->CreateShowCreature();  // the script still holds the hero who has left
    EXPECT_EQ(Strollers().size(), 1u);
    Pass(100);
}

}  // namespace
