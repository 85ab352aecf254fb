/*
 * Tests a hero's window and its agreement with the servers. Skill levels are the delicate part: a
 * tap changes the client at once, but the request waits until the page goes, another hero comes,
 * or something else is to be paid. Most tests therefore log in, open a page, act through taps, and
 * finish with ExpectSameOnServers, which compares both ends after the answers are in. Some write
 * to the client's data first, to provoke a refusal by one side. The last test mixes these actions
 * at random with lost connections.
 */
#include "client/ui/hero/detail/role_layer.h"

#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/hero/detail/growth_values.h"
#include "client/ui/hero/detail/lv_up_layer.h"
#include "client/ui/hero/detail/talent_texts.h"
#include "client/ui/hero/detail/talent_up_data_layer.h"
#include "client/ui/hero/equip/equip_layer.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/npc_table.h"
#include "common/data/vip_table.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/whole_form.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"
#include "tests/common/dice.h"

namespace {

using localserver::Gift;

// A veteran who looks at a hero. Their places in the roster: 0 Aldric, 2 Maribel with a talent, 12 Pip, 15 Lark.
class HeroDetailTest : public OnlineTest {
protected:
    static constexpr int kAldric = 0, kMaribel = 2, kPip = 12, kLark = 15;
    static constexpr int kFirstTab = 3;  // the tags on the equipment's page

    bool EnterAsVeteran() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }
    // The window opens on the attributes, so no page is requested for them; a second request for
    // the page in view would close it. The wait lets the slide end, as requests during it are
    // ignored.
    bool Open(int heroIndex, ERoleInfoType page = kRoleAttributes) {
        if (!ShowHeroDetail(heroIndex)) return false;
        if (page != kRoleAttributes) Window()->SetRoleInfo(page);
        Pass(400);
        return true;
    }

    static CGameRoleLayer* Window() { return FindWindow<CGameRoleLayer>(kFuncHero); }
    static CGameNpc& Hero(int index) { return *GetUser()->GetHeroes().GetHero(index); }
    // Row 0 on the skills page raises colour 0 and row 1 raises colour 1, so the default fits
    // RaiseSkill(0).
    static CSkillInstance& Skill(int hero, int color = 0) { return *Hero(hero).Skills().GetColorSkill(color); }
    template <class... Arguments>
    static bool ShowsFormat(const char* key, const Arguments&... arguments) {
        return Shows(FormatText(LanStringFind(key), arguments...));
    }

    void TapPageButton(ERoleInfoType page) {
        Tap(*Window()->Equipment().Find(kFirstTab + page));
        Pass(400);
    }
    // The plus of a skill, counted from the top.
    void RaiseSkill(int row) {
        // A row that isn't there is passed over silently. The random test relies on this, since a
        // window may cover or replace the page between two taps.
        std::vector<const engine::Node*> buttons;
        Collect(*Window(), 53, buttons);
        if (static_cast<size_t>(row) < buttons.size()) Tap(*buttons[row]);
    }

    // Waits for the answers before comparing, since an open request would make the two ends differ
    // for a moment. A failure to settle ends this helper but not the calling test.
    void ExpectSameOnServers() {
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
        EXPECT_TRUE(WholeForm(*GetUser()) == servers.WholeUser(kRole));
        EXPECT_EQ(GetUser()->data.money, Player().money);
    }

private:
    static void Collect(const engine::Node& node, int tag, std::vector<const engine::Node*>& found) {
        // A hidden node is skipped with everything in it, so buttons on a page out of view don't
        // shift the rows. A parent comes before its children, and children in their own order.
        if (!node.IsVisible()) return;
        if (node.Tag() == tag) found.push_back(&node);
        for (const auto& child : node.Children()) Collect(*child, tag, found);
    }
};

TEST_F(HeroDetailTest, PagesComeAndGoOneAtATime) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel));
    EXPECT_TRUE(Shows("HeroProperty_shuxing_8"));
    EXPECT_EQ(g_RolePanelNum, kRoleAttributes);

    Window()->SetRoleInfo(kRoleSkills);
    // The second request falls into the slide of the first and is dropped, so the skills stay.
    Window()->SetRoleInfo(kRoleTalent);  // while the other still slides
    Pass(400);
    EXPECT_TRUE(Shows("HeroSkill_Label_1") && !Shows("HeroProperty_shuxing_8"));
    EXPECT_EQ(g_RolePanelNum, kRoleSkills);

    // The tab of the page in view works as a switch and closes it.
    TapPageButton(kRoleSkills);
    EXPECT_FALSE(Shows("HeroSkill_Label_1"));
    EXPECT_EQ(g_RolePanelNum, kRoleNothing);
}

TEST_F(HeroDetailTest, TheArrowsLeadRoundTheRosterAndAHeroWithoutATalentLeavesItsPage) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel, kRoleTalent));
    // The talent page is kept from hero to hero where possible. This hero has no talent, so a
    // message comes up and the window falls back to the attributes.
    Window()->RefreshInfo(kLark);
    EXPECT_TRUE(Shows("TALENT_NO_OPEN"));
    ASSERT_TRUE(TapBox());
    Pass(400);
    EXPECT_TRUE(Shows("HeroProperty_shuxing_8"));
    EXPECT_EQ(g_showHeroGrid, kLark);

    std::set<int> seen;
    // There are as many rounds as heroes, so the walk ends where it began: with 17 heroes, 17
    // steps from place 15 lead back to 15. The pause at the end of a round lets the arrow accept a
    // tap again.
    for (int i = 0; i < GetUser()->GetHeroes().GetHeroCount(); ++i) {
        host.Tap(Window()->Middle() + engine::Vec2{454, 0});
        seen.insert(Window()->ShownHero());
        host.Tap(Window()->Middle() + engine::Vec2{454, 0});  // too soon
        seen.insert(Window()->ShownHero());
        Pass(550);
    }
    EXPECT_EQ(seen.size(), static_cast<size_t>(GetUser()->GetHeroes().GetHeroCount()));
    EXPECT_EQ(Window()->ShownHero(), kLark);
}

TEST_F(HeroDetailTest, SkillLevelsShowAtOnceAndAreSentTogetherWhenThePageGoes) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const int level = Skill(kPip).level;
    const int gold = GetUser()->data.money;
    const int points = GetUser()->skillPoints.points;
    for (int i = 0; i < 3; ++i) RaiseSkill(0);
    RaiseSkill(1);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Skill(kPip).level, level + 3);
    // Player() is the servers' side. Its gold is untouched although the client already shows the
    // new levels and 3 + 1 = 4 points fewer.
    EXPECT_EQ(Player().money, gold) << "nothing has been sent";
    EXPECT_TRUE(Shows(std::to_string(points - 4)));

    // Closing the window is what sends the four levels, and the gold is taken then.
    Window()->CloseUI();
    ExpectSameOnServers();
    EXPECT_EQ(Skill(kPip).level, level + 3);
    EXPECT_LT(GetUser()->data.money, gold);
    EXPECT_EQ(GetUser()->skillPoints.points, points - 4);
}

TEST_F(HeroDetailTest, WhatTheServersRefuseIsTakenBack) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const int level = Skill(kPip).level;
    // The client believes in 40 points, the servers in 20. The 19 levels of the first skill and
    // one of the second use up those 20, so the 21st is refused and only that one is taken back.
    GetUser()->skillPoints.points = 40;  // twice as many as the player has
    for (int i = 0; i < 19; ++i) RaiseSkill(0);
    RaiseSkill(1);
    RaiseSkill(1);
    EXPECT_EQ(Skill(kPip).level, level + 19);
    // Going to another hero sends the pending levels just as closing does.
    Window()->RefreshInfo(kAldric);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Skill(kPip).level, level + 19);
    EXPECT_EQ(Skill(kPip, 1).level, level + 1);
    ExpectSameOnServers();
}

TEST_F(HeroDetailTest, PendingLevelsArePaidBeforeAnythingElse) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kAldric, kRoleSkills));
    const int gold = GetUser()->data.money;
    RaiseSkill(0);
    // The question about the advance is left unanswered, so the gold that is missing afterwards
    // paid for the pending skill level alone.
    ASSERT_TRUE(TapText("HeroEquip_jinjie_1") && Shows("BUTTON_OK") && Settle());
    EXPECT_LT(GetUser()->data.money, gold) << "or the same gold would be spent twice";
    ExpectSameOnServers();
}

TEST_F(HeroDetailTest, ASecondTapOnATabRaisesNothingOnItsPage) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel));
    TapPageButton(kRoleAttributes);  // this closes the page, and the tabs come to the middle
    const int level = GetTalentLevel(Hero(kMaribel));
    // Taken after the tabs have moved to the middle; measured earlier, the place would miss them.
    // Once the talent page is open, its button for raising lies at this very spot.
    const engine::Node& tab = *Window()->Equipment().Find(kFirstTab + kRoleTalent);
    const engine::Vec2 place = tab.ToWorld(tab.Middle());
    host.Tap(place);
    // The first round's tap comes too soon after the page opened and raises nothing. The second
    // round's tap, another 400 ms later, counts.
    for (const int raised : {0, 1}) {
        Pass(400);
        host.Tap(place);
        ASSERT_TRUE(Settle());
        EXPECT_EQ(GetTalentLevel(Hero(kMaribel)), level + raised);
    }

    // From page to page the tabs are elsewhere, and the first tap counts.
    TapPageButton(kRoleAttributes);
    TapPageButton(kRoleTalent);
    host.Tap(place);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(GetTalentLevel(Hero(kMaribel)), level + 2);
}

TEST_F(HeroDetailTest, PendingLevelsSurviveAReconnect) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const int level = Skill(kPip).level;
    RaiseSkill(0);
    // The raised level has not been sent when the connection goes. It must outlive the fresh data
    // that the reconnect brings, and reach the servers afterwards.
    ASSERT_TRUE(DropConnection());
    ASSERT_TRUE(AwaitReconnect());
    ExpectSameOnServers();
    EXPECT_EQ(Skill(kPip).level, level + 1);
    EXPECT_TRUE(Shows(std::to_string(GetUser()->skillPoints.points)));
    // Raising has to go on working as before, including the sending when the window closes.
    RaiseSkill(0);
    Window()->CloseUI();
    ExpectSameOnServers();
    EXPECT_EQ(Skill(kPip).level, level + 2);
}

TEST_F(HeroDetailTest, AnAnswerThatNobodyAwaitsLeavesWhatIsPending) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const int level = Skill(kPip).level;
    RaiseSkill(0);
    // If the window took this for the answer to its own request, it would forget the pending level
    // and not send it.
    Broadcast(CEV_HERO_SKILLS, int{kPip});  // the previous answer once more
    Window()->CloseUI();
    ExpectSameOnServers();
    EXPECT_EQ(Skill(kPip).level, level + 1);
}

TEST_F(HeroDetailTest, WithoutPointsThePlayerIsOfferedMore) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const int points = GetUser()->skillPoints.points;
    // Uses up the points by turns on two skills, so that the next tap finds none left.
    for (int i = 0; i < points; ++i) RaiseSkill(i % 2);
    const std::vector<int>& prices = GetUser()->GetVipInfo()->skillPointBuy;
    const int diamonds = GetUser()->data.diamonds;
    RaiseSkill(0);
    // The offer names the first price, the 0 purchases made so far and the number of purchases
    // that the player's VIP level allows.
    EXPECT_TRUE(ShowsFormat("UI_BUY_SP_COST", prices[0], 0, prices.size()));
    KeepPicture("hero-skill-points-offer");
    ASSERT_TRUE(Settle());
    // Asking costs nothing yet: the points come only after the confirmation.
    EXPECT_EQ(GetUser()->skillPoints.points, 0);
    ASSERT_TRUE(TapText("BUTTON_OK"));
    ExpectSameOnServers();
    EXPECT_EQ(GetUser()->skillPoints.points, GetUser()->GetMaxSP(true));
    EXPECT_EQ(GetUser()->skillPoints.purchases, 1);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - prices[0]);

    // As many purchases as there are prices means that none is left. With three prices, the next
    // would be number 3 where the last is number 2, so a message has to come instead of an offer.
    GetUser()->skillPoints = {0, GetServerTime(), static_cast<uint8_t>(prices.size())};
    Pass(600);
    KeepPicture("hero-no-skill-points");
    ASSERT_TRUE(TapText("HeroSkill_Label_31"));
    EXPECT_TRUE(Shows("VIP_USED_UP"));
}

TEST_F(HeroDetailTest, ATalentIsRaisedAndRefined) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel, kRoleTalent));
    const CGameNpc& hero = Hero(kMaribel);
    // Nine raises lead from level 1 to level 10. Settling after each one means that the next tap
    // starts from a confirmed level.
    for (int level = 1; level < 10; ++level) {
        ASSERT_TRUE(TapText("TALENT_SKILL_UP") && Settle());
        EXPECT_EQ(hero.Skills().GetTalentSkill()->level, level + 1);
    }
    ExpectSameOnServers();

    // The two buttons differ in what they draw: one changes the value and keeps the type, the
    // other must bring a different type.
    const int type = hero.talent.type;
    ASSERT_TRUE(TapText("TALENT_SKILL_SUCCINCT") && TapText("TALENT_UP_VALUE_LABEL"));
    ExpectSameOnServers();
    EXPECT_EQ(hero.talent.type, type);
    EXPECT_TRUE(Shows(FormatText("+%d", hero.talent.value)));
    ASSERT_TRUE(TapText("TALENT_UP_TYPE_LABEL"));
    ExpectSameOnServers();
    EXPECT_NE(hero.talent.type, type);

    // Only the client is made poor, so the message shows that it checks the price itself. The two
    // ends differ from here on, which is why no comparison follows.
    GetUser()->data.diamonds = 10;
    ASSERT_TRUE(TapText("TALENT_UP_TYPE_LABEL"));
    EXPECT_TRUE(Shows("UI_NOR_RMB"));
}

TEST_F(HeroDetailTest, ATalentAtItsBestCostsNothingMore) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel, kRoleTalent));
    for (int level = 1; level < 10; ++level) ASSERT_TRUE(TapText("TALENT_SKILL_UP") && Settle());
    const CGameNpc& hero = Hero(kMaribel);
    // Draws by a direct request, past the window and its buttons. The loop below repeats it until
    // the value can't get better, and settles each time so that it judges the latest result.
    const auto draw = [npcId = hero.GetNpcId()] {
        return HeroSystem()->SendTalentRefresh(npcId, kRefreshTalentValue) == kTalentOk;
    };
    while (!CGameSystemHero::HasBestTalentValue(hero)) ASSERT_TRUE(draw() && Settle());

    const int diamonds = GetUser()->data.diamonds;
    ASSERT_TRUE(TapText("TALENT_SKILL_SUCCINCT"));
    // The outcome of the tap is left unchecked; what matters is that the diamonds stay the same
    // with or without it.
    TapText("TALENT_UP_VALUE_LABEL");
    ASSERT_TRUE(draw() && Settle());  // as a changed client might
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
    ExpectSameOnServers();
}

TEST_F(HeroDetailTest, AnAdvanceIsCelebratedWithWhatItTaught) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kPip, kRoleSkills));
    const engine::Vec2 nextArrow = Window()->Middle() + engine::Vec2{454, 0};
    // The finger is already on the arrow when the advance arrives and lifts after it. That lift
    // must not go through to the arrow.
    host.Press(nextArrow);
    // Waits for the new colour level itself, because the request returns before the servers have
    // answered.
    ASSERT_TRUE(HeroSystem()->OnHeroAdvanced(kPip) && Await([] { return Hero(kPip).data.colorLevel == 4; }));
    host.Lift(nextArrow);
    EXPECT_EQ(Window()->ShownHero(), kPip) << "the popup would tell of another";
    host.Tap(Window()->Middle() + engine::Vec2{400, 270});  // too soon for its cross
    // A tap right after the popup appears may not reach the window behind it and close that.
    ASSERT_TRUE(Window());
    Pass(600);
    EXPECT_TRUE(Shows("UI_ADVANCED_TITLE") && Shows("UI_ADVANCED_SKILL"));
    EXPECT_EQ(App()->Panels().GetOpenPanel(), 6);
    KeepPicture("hero-advanced");
    ExpectSameOnServers();

    // The popup of the advance isn't closed first, so the evolution's title has to show in spite
    // of it.
    ASSERT_TRUE(HeroSystem()->OnHeroEvolution(kPip) && Await([] { return Hero(kPip).data.starLevel == 2; }));
    Pass(600);
    EXPECT_TRUE(Shows("UI_EVOLUTION_TITLE"));
    ExpectSameOnServers();
}

TEST_F(HeroDetailTest, APieceThatIsPutOnCountsAtOnce) {
    ASSERT_TRUE(EnterAsVeteran() && Open(kLark));
    constexpr int kStaff = 0;  // the hero's magic changes their values
    Hero(kLark).Equipment().loadCanEquipIndex();
    // The same place serves twice, to pick the piece and to say where it goes.
    ASSERT_TRUE(ItemSystem()->SendEquip(Hero(kLark).Equipment().GetEquipIndex(kStaff), kStaff, kLark) && Settle());
    // The combat value is computed anew from the hero, so a text left from before the change would
    // not match.
    EXPECT_TRUE(Shows(std::to_string(Hero(kLark).GetHeroCombat())));
}

TEST_F(HeroDetailTest, GrowthIsWhatALevelAdds) {
    ASSERT_TRUE(StartApp());
    // Asks the script for a hero's values at a level. The format stands for five integers and a
    // number going in, and a table coming out, so the arguments must keep this order and these
    // types.
    const auto values = [](const SNpc& npc, int level) {
        qo_lib::QoLuaTable table;
        CallScript("%s", "GetProValue", "iiiiif:t", int{npc.id}, level, 3, 1, int{npc.job}, 1.0, &table);
        return table;
    };
    for (const SNpc* npc : GetResAllNpc()) {
        HeroGrowth growth;
        ASSERT_TRUE(GetHeroGrowth(npc->id, 3, growth, "%s"));
        const qo_lib::QoLuaTable before = values(*npc, 1);
        const qo_lib::QoLuaTable after = values(*npc, 2);
        // The names stand in the order of the growth's entries, as both are read with the same
        // index.
        const char* kNames[] = {"Lif", "Str", "Dex", "Wit", "Lucky"};
        for (int i = 0; i < 5; ++i) {
            // A level's gain is the value at level 2 less that at level 1: from 12.5 to 14 the
            // growth must say 1.5.
            const double gain = after.at(kNames[i]).ToNumber() - before.at(kNames[i]).ToNumber();
            EXPECT_NEAR(growth[i].value, gain, 0.001) << npc->name << " " << kNames[i];
        }
    }
}

TEST_F(HeroDetailTest, AWindowThatNobodyFillsCloses) {
    // Opened by its id alone, the window is not told of a hero and has to close by itself within
    // the next frames.
    ASSERT_TRUE(EnterAsVeteran() && OpenWindow(kFuncHero));
    Pass(100);
    EXPECT_FALSE(Window());
    // A place outside the roster is refused before a window opens.
    EXPECT_FALSE(ShowHeroDetail(120));
    EXPECT_FALSE(Window());
}

TEST_F(HeroDetailTest, EveryPageLooksWellOnEveryScreen) {
    for (const engine::Size size : kDesignSizes) {
        if (size.width == 1136) UseChinese();
        if (size.width == 960) saveFontID(1);
        UseScreen(size);
        ASSERT_TRUE(EnterAsVeteran() && Open(kMaribel));
        KeepPicture("hero-attributes");
        ASSERT_TRUE(Open(kMaribel, kRoleSkills));
        KeepPicture("hero-skills");
        ASSERT_TRUE(Open(kMaribel, kRoleTalent));
        KeepPicture("hero-talent");
        Window()->SetRoleInfo(kRoleAttributes);
        const auto refining = Window()->Add(engine::create<CGameTalentUpDataLayer>(), 10);
        ASSERT_TRUE(refining->OverLoad(Hero(kMaribel)));
        KeepPicture("hero-refining");
        refining->CloseUI();

        // The popups are made in advance and held here, then added one at a time, so that one
        // doesn't cover another in its picture.
        const std::pair<const char*, engine::Ref<CGameLvUpLayer>> popups[] = {
            {"hero-advance", CGameLvUpLayer::OfAdvance(Hero(kMaribel), 10, 11, 0)},
            {"hero-advance-skill", CGameLvUpLayer::OfAdvance(Hero(kMaribel), 10, 11, 1034)},
            {"hero-evolution", CGameLvUpLayer::OfEvolution(Hero(kMaribel), 4, 5)},
        };
        for (const auto& [name, popup] : popups) {
            ASSERT_TRUE(Hud()->Add(popup, CGameLvUpLayer::kZ));
            KeepPicture(name);
            popup->CloseUI();
        }
        ASSERT_TRUE(Open(kPip));
        KeepPicture("hero-talent-asleep");
        ASSERT_TRUE(Open(kPip, kRoleSkills));
        KeepPicture("hero-skills-locked");
        // The skills are already in view, so this second request closes them and leaves the hero
        // alone.
        ASSERT_TRUE(Open(kPip, kRoleSkills));
        KeepPicture("hero-alone");
        Window()->CloseUI();
        // The copy belongs to this test, which gives it back with DestroyNpc at the end of the
        // round.
        CGameNpc& stranger = *HeroSystem()->CreateNpcFromExist(&Hero(kMaribel));
        CGameRoleLayer* other = ShowOtherHero(stranger);
        ASSERT_TRUE(other);
        for (const auto& [name, page] :
             {std::pair("hero-other-skills", kRoleSkills), {"hero-other-talent", kRoleTalent}}) {
            other->SetRoleInfo(page);
            Pass(400);
            KeepPicture(name);
        }
        CGameSystemHero::DestroyNpc(&stranger);
        ExitApp();
    }
}

// Taps on everything that the window offers, while the connection is lost and restored. Afterwards both ends know the
// same player.
class HeroDetailStormTest : public HeroDetailTest, public testing::WithParamInterface<unsigned> {
protected:
    // Something that spends, asks or answers; rather in front than behind.
    void TapSomething() {
        std::vector<const engine::Node*> targets;
        for (const engine::Button* button : ShownNodes<engine::Button>()) targets.push_back(button);
        if (targets.empty()) return;
        // Buttons further back in the list lie in front. Half of the time the choice is among the
        // last two, otherwise among all: with ten buttons, depth 2 gives index 9 or 8.
        const size_t depth = dice.OneIn(2) ? targets.size() : std::min<size_t>(targets.size(), 2);
        Tap(*targets[targets.size() - 1 - dice.Below(depth)]);
    }
    static void CloseAll() {
        const auto shown = ShownNodes<CGameBaseLayer>();
        // The references keep the windows alive until the loop is through.
        const std::vector<engine::Ref<CGameBaseLayer>> windows(shown.begin(), shown.end());  // one may own another
        for (const auto& window : windows) window->CloseUI();
    }
    void Show(int heroIndex) {
        CloseAll();
        // The sum lies between 1 and 3, which are the three pages, so the value for no page isn't
        // drawn.
        Open(heroIndex, static_cast<ERoleInfoType>(1 + dice.Below(3)));
    }

    // Seeded by the test's parameter, so a failing run can be repeated with the same draws.
    Dice dice{GetParam()};
};

TEST_P(HeroDetailStormTest, LeavesBothEndsWithTheSamePlayer) {
    ASSERT_TRUE(EnterAsVeteran());
    for (int step = 0; step < 200; ++step) {
        // A new hero is shown when the window has gone, which a random tap can bring about, and
        // now and then without need.
        if (!Window() || dice.OneIn(12)) Show(dice.Below(17));
        const bool hasSkills = Window() && Shows("HeroSkill_Label_1");
        // Sometimes up to eight quick raises are piled up, so that levels are pending when the
        // next tap or a lost connection comes.
        for (int taps = hasSkills && dice.OneIn(4) ? dice.Below(9) : 0; taps > 0; --taps) RaiseSkill(dice.Below(2));
        TapSomething();
        // A connection that is still being restored is not dropped again.
        if (dice.OneIn(60) && !GameStage().IsReconnecting()) servers.Drop(kRole);
        // Most steps go on without waiting, so requests and answers overlap with further taps.
        if (dice.OneIn(3)) Settle(dice.Below(12));
    }
    // The order counts: the connection must be back before closing the windows sends the last
    // pending levels, and only then can both ends be compared.
    ASSERT_TRUE(AwaitReconnect());
    CloseAll();
    ExpectSameOnServers();
}

INSTANTIATE_TEST_SUITE_P(Seed, HeroDetailStormTest, testing::ValuesIn(Seeds(1)), testing::PrintToStringParamName());

}  // namespace
