/*
 * Checks that the HUD follows the player's state and that its buttons, marks, popups and waiting
 * mask behave. State is changed in two ways: through the local server, after which the client is
 * given time to settle, or directly in the client's record, followed by a refresh, a broadcast or
 * a new hub so that the HUD notices. What is then in sight is found by frame name, by text or by
 * the type of a child of the HUD. One fixture enters the game in SetUp; the other leaves that to
 * the test, which has settings to make first.
 */
#include "client/core/client_events.h"
#include "client/core/requests.h"
#include "client/scene/hub/main_city.h"
#include "client/systems/battle_client.h"
#include "client/systems/misc_client.h"
#include "client/systems/seven_days_client.h"
#include "client/systems/sync/sync_system.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/hud/pull_down.h"
#include "client/ui/hud/reply_mask.h"
#include "client/ui/kit/level_up.h"
#include "client/ui/kit/reward_popup.h"
#include "client/ui/story/talk_layers.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/data/task_table.h"
#include "common/data/vip_table.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/game_day.h"
#include "common/protocol/absence.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/task/user_task.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "tests/client/ui/hub_test.h"

namespace {

using engine::Node, engine::Rect, engine::Size, engine::Vec2;
using localserver::Gift;

class HudTest : public HubTest {
protected:
    // Looks at the HUD's direct children and returns the first visible one of type T, or null. A T
    // nested deeper is not found.
    template <class T>
    static T* Shown() {
        for (const auto& child : Hud()->Children()) {
            if (T* found = dynamic_cast<T*>(child.Get()); found && found->IsVisible()) return found;
        }
        return nullptr;
    }
    static bool ShowsLevel() { return Shows(FormatText("Lv %d", GetUser()->GetLevel())); }
    // Needs the menu rolled up: an open one shows another frame on its tab, and Picture would give
    // null.
    static bool MenuHasDot() { return HasRedDot(*Picture("button_11.png")); }

    // The amount is added to what the player has, so a test that wants an exact total gives the
    // difference. Settle lets the client take in the news before the test looks.
    void Give(Gift gift, int amount, uint32_t id = 0) {
        ASSERT_TRUE(servers.Give(kRole, gift, amount, id));
        Settle();
    }
    // Asks for the server's time and names the reply that answers it. The mask tests use it to
    // have a request under way.
    static void Request() {
        App()->SendPacket(WriteMessage(BeginRequest(kSyncSystemName), c2s_sync::kGetServerTime), s2c_sync::kServerTime);
    }
    void BeAway(uint32_t exp, uint32_t seconds) {
        const auto misc = static_cast<int16_t>(MiscSystem()->GetIndex());
        servers.Send(kRole, Bytes(kGameSystemMessage, misc, s2c_absence::kLeft, exp, seconds));
        Settle();
    }
    // Gives the optional buttons a reason to appear and the numbers their greatest length. The
    // fields are written directly, so the tests build a new hub afterwards to see them.
    void ShowEverything() {
        CGameUser& user = *GetUser();
        user.name = "Wilhelmina Maxwell";
        user.data.level = 79;                                         // at the last one an absence has nothing to offer
        for (int step = 1; step < 1000; ++step) user.AddGuide(step);  // otherwise the guide would cover the hub
        user.data.money = 1999999999;
        user.data.diamonds = 123456;
        user.stamina.points = 999;
        // One second short of 100 hours, or 99:59:59, which fills two digits in each place.
        user.campaign.doubleExpEndTime = GetServerTime() + 100 * 3600 - 1;
        user.absence.exp = 1250;
        // 12 hours, 34 minutes and 56 seconds.
        user.absence.seconds = 45296;
        user.sevenDays.lastDay = 0;
        user.AddRewardVip(10000000);
    }
};

class HudSettingsTest : public HudTest {
protected:
    // Passes over HubTest's SetUp, which would enter the game before the test has made its
    // settings.
    void SetUp() override { OnlineTest::SetUp(); }
};

TEST_F(HudTest, ItFollowsThePlayer) {
    EXPECT_TRUE(Shows(kRole));
    EXPECT_TRUE(ShowsLevel());
    Give(Gift::kMoney, 1234567 - Player().money);
    Give(Gift::kDiamonds, 4321 - Player().diamonds);
    EXPECT_TRUE(Shows("1,234,567"));
    EXPECT_TRUE(Shows("4,321"));

    const auto staminaColour = [] {
        return FindShownText(*Hud(), std::to_string(GetUser()->stamina.points))->GetColor();
    };
    // One point above the full bar turns the number blue. Once SubUserBp has taken that point
    // away, the bar is exactly full and the number white.
    Give(Gift::kStamina, GetUser()->GetFullBp() + 1 - Player().stamina);
    EXPECT_TRUE(Shows(FormatText("/%d", GetUser()->GetFullBp())));
    EXPECT_EQ(staminaColour(), (engine::Color{120, 170, 255}));
    GetUser()->SubUserBp(1);
    EXPECT_EQ(staminaColour(), engine::kWhite);

    ASSERT_EQ(GetUser()->GetVipLevel(), 1);
    EXPECT_FALSE(Picture("font_24.png"));
    // The badge does not simply repeat GetVipLevel: at 1 there is none, and the points still
    // needed bring one that reads 1.
    Give(Gift::kVipPoints, static_cast<int>(GetUser()->UpdateVipInfo()->needRecharge));
    ASSERT_TRUE(Picture("font_24.png"));
    EXPECT_TRUE(FindShownText(*Picture("font_24.png"), "1"));
}

TEST_F(HudTest, TheKingTakesHisLeaveBeforeTheNextChapterSpeaks) {
    Broadcast(CEV_HELP_HERO, 103, int{SHelpHero::kDrop});
    Broadcast(CEV_STAGE_WON, 6);
    for (const char* line : {"story_king_goes_a", "story_king_goes_b", "story_before_6"}) {
        Frame();
        // The line whose turn it is must be shown and the other two must not, so nothing overlaps
        // or comes early. The tap then moves the talk on.
        for (const char* any : {"story_king_goes_a", "story_king_goes_b", "story_before_6"}) {
            EXPECT_EQ(Shows(LanStringFind(any)), std::string(any) == line) << any;
        }
        host.Tap({480, 320});
    }
}

TEST_F(HudTest, ANewHeroComesBeforeTheListOfTheDaysGift) {
    const std::vector<SReward> gift = {{kRewardGold, 500}, {1030000, 1}};
    Broadcast(CEV_DAY_GIFT_TAKEN, &gift, false);
    // Time alone does not bring the list; it waits for the OK that ends the new hero's show.
    Pass(5000);
    EXPECT_FALSE(Shows("Recharge_Get_TITLE"));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_TRUE(Shows("Recharge_Get_TITLE"));
}

TEST_F(HudTest, AWholeNewRecordIsShown) {
    // The mail's dot and the shop's gate hang on this test in opposite ways. Both have to change
    // when the record is read, with no RefreshEntrance from here.
    const auto isRich = [](const CGameUser& user) { return user.data.money == 7654; };
    const RegisterEntrance mail(kFuncMail, [&](SEntrance& entrance) { entrance.isMarked = isRich; });
    const RegisterEntrance shop(kFuncShop, [&](SEntrance& entrance) { entrance.gate.isOpen = std::not_fn(isRich); });
    qo_lib::QoPacket record(qo_lib::QoPacket::kMaxCapacity);
    record.BeginWrite();
    // The record is written from the client's own user, which therefore holds the new values
    // before the message arrives. The wait below is for the HUD to show them.
    GetUser()->data.money = 7654;
    GetUser()->data.diamonds = 3210;
    GetUser()->Serialize(record, CGameUser::kFullForm);
    const auto sync = static_cast<int16_t>(SystemSync()->GetIndex());
    servers.Send(kRole, Bytes(kGameSystemMessage, sync, int16_t{123}, uint8_t{255}) + BytesOf(record));
    EXPECT_TRUE(Await([] { return Shows("7,654") && Shows("3,210"); }));
    EXPECT_TRUE(HasRedDot(*Hud()->PullDown().Child(kFuncMail)));
    EXPECT_FALSE(dynamic_cast<engine::Widget&>(*MainCity()->FindBuilding(kFuncShop)).IsBright());
}

TEST_F(HudTest, EachPictureOpensItsWindowOnEveryScreen) {
    const struct {
        const char* frame;
        EFUNC_TYPE id;
        bool losesGlow = false;
    } kPictures[] = {
        {"decorate_151.png", kFuncUserInfo},
        {"decorate_03.png", kFuncGoldenHand},
        {"decorate_04.png", kFuncRecharge},
        {"button_42.png", kFuncSignIn},
        {"button_qiri.png", kFuncSevenDays},
        {"button_73.png", kFuncChangeChip},
        {"button_43.png", kFuncRecharge, true},
        {"tiantianchou.png", kFuncRechargeLottery, true},
        {"growth_9.png", kFuncGrowthFund},
        {"decorate_242.png", kFuncActivities, true},
        {"font_224.png", kFuncChat},
    };
    ShowEverything();
    for (const Size size : kDesignSizes) {
        UseScreen(size);
        NewHub();
        for (const auto& row : kPictures) {
            SCOPED_TRACE(row.frame);
            // Lives for one turn of the loop, as two rows share kFuncRecharge.
            const RegisterWindow<Blank> window(row.id);
            const Node* picture = Picture(row.frame);
            ASSERT_TRUE(picture);
            const bool glowed = Glows(*picture);
            Tap(*picture);
            ASSERT_TRUE(FindWindow(row.id));
            FindWindow(row.id)->CloseUI();
            // True just for a glow that the visit put out; a picture without a glow and one that
            // still glows both give false. The rows run again on the next size, so a new hub has
            // to light these glows once more.
            EXPECT_EQ(glowed && !Glows(*picture), row.losesGlow);
        }
    }
}

TEST_F(HudTest, TheBarsStayAboveAWindowOfTheWholeScreen) {
    struct Whole : CGameBaseLayer {
        Whole() { CoverUserInfo(); }
    };
    const RegisterWindow<Whole> tasks(kFuncTasks, kBelowBars);
    const RegisterWindow<Blank> recharge(kFuncRecharge);
    OpenWindow(kFuncTasks);
    // The window hides the player's name, yet the recharge button above it can still be tapped.
    // The new window takes the place of the big one, and the name comes back.
    EXPECT_FALSE(Shows(kRole));
    ASSERT_TRUE(TapPicture("decorate_04.png"));
    EXPECT_TRUE(FindWindow(kFuncRecharge));
    EXPECT_FALSE(FindWindow(kFuncTasks));
    EXPECT_TRUE(Shows(kRole));
}

TEST_F(HudTest, OnlyItsPlusOffersStamina) {
    Give(Gift::kDiamonds, 500);
    ASSERT_TRUE(TapPicture("decorate_02.png"));
    EXPECT_FALSE(Shown<CGameTipLayer>());
    ASSERT_TRUE(TapPicture("button_24.png"));
    EXPECT_TRUE(Shown<CGameTipLayer>());
    // The plus must not be left with its pressed picture once the tip is open.
    EXPECT_FALSE(Picture("button_24_s.png"));
}

TEST_F(HudTest, ANewLevelIsCelebratedAndOpensTheExchange) {
    CGsCfg::ChipOpenLevel = 2;
    CGameCreature* user = GetUser();
    // Reaching level 1 from 0 is no rise to celebrate, and it is still below the 2 that the
    // exchange asks for.
    Broadcast(EV_CreLevelUp, user, false, uint16_t{0}, uint16_t{1}, uint16_t{0}, uint16_t{0});
    EXPECT_FALSE(Shown<CGameUserLevelUp>());
    EXPECT_FALSE(Picture("button_73.png"));

    Give(Gift::kExp, 500);
    EXPECT_TRUE(ShowsLevel());
    EXPECT_TRUE(Picture("button_73.png"));
    // The celebration does not come at once with the new level, but a moment later.
    Pass(100);
    ASSERT_TRUE(Shown<CGameUserLevelUp>());
    Shown<CGameUserLevelUp>()->CloseUI();

    // The button is already there, so this shows that the limit is asked for again at the tap,
    // which now ends in a box naming level 99.
    CGsCfg::ChipOpenLevel = 99;
    TapPicture("button_73.png");
    EXPECT_EQ(BoxText(), FormatText(LanStringFind("BUILD_OPEN_LEVEL"), 99));
}

TEST_F(HudTest, TheMaskTakesTouchesFromTheRequestToItsReply) {
    const RegisterWindow<Blank> window(kFuncSignIn);
    // The late reply leaves time to tap the button under the mask. The same button opens its
    // window once the mask has gone, so it was the mask that took the touch.
    servers.AddFault({Step::kSystemMessage, Fault::kDelay, 2000});
    Pass(325);
    Request();
    host.Tap(Picture("button_42.png")->ToWorld({40, 40}));
    EXPECT_FALSE(FindWindow(kFuncSignIn));
    EXPECT_TRUE(Shown<CGameTongXun>());
    KeepPicture("hud-mask");

    ASSERT_TRUE(AwaitOverTime(5, [] { return !Shown<CGameTongXun>(); }));
    TapPicture("button_42.png");
    EXPECT_TRUE(FindWindow(kFuncSignIn));
}

TEST_F(HudTest, NoMaskOutlastsItsChanceOfAnAnswer) {
    const auto wait = [this] {
        // The reference keeps the node alive after the HUD lets go of it, so IsRunning can still
        // be asked.
        const engine::Ref<Node> mask = engine::create<Node>();
        Hud()->SetWaitingNode(mask);
        Frame();
        return mask;
    };
    // A new waiting node drives out the one before it.
    const auto first = wait();
    const auto second = wait();
    EXPECT_FALSE(first->IsRunning());
    EXPECT_TRUE(second->IsRunning());
    // Called by hand as the item system's answer. Null and zeros will do, since the test is about
    // the end of the wait.
    ItemSystem_Shared()->OnEquipSmithing(nullptr, 0, 0);
    EXPECT_FALSE(second->IsRunning());

    const auto forgotten = wait();
    // Goes just past the limit after which a wait without an answer is given up.
    host.Wait(GetOutTime() + 1);
    EXPECT_FALSE(forgotten->IsRunning());

    // The reply is swallowed, so it is the new connection that must clear the mask here, and the
    // new hub in the last part.
    servers.AddFault({Step::kSystemMessage, Fault::kSilence});
    Request();
    const auto lost = wait();
    ASSERT_TRUE(Settle() && DropConnection() && AwaitReconnect());
    EXPECT_FALSE(lost->IsRunning());
    EXPECT_FALSE(Shown<CGameTongXun>());

    servers.AddFault({Step::kSystemMessage, Fault::kSilence});
    Request();
    NewHub();
    EXPECT_FALSE(Shown<CGameTongXun>());
}

TEST_F(HudTest, TheMenusDotTellsOfGearAndTasks) {
    const RegisterEntrance mail(kFuncMail, [](SEntrance&) {});  // a new player has unread ones
    RefreshEntrance(kFuncMail);
    CGameUser& user = *GetUser();
    // With the mail's mark replaced, the bags emptied and the tasks reset, nothing is left to
    // light the dot, so a later change has a single cause.
    for (int grid = 0; user.GetBags().IsGridValid(grid); ++grid) user.GetBags().RemoveItem(grid, kItemLogReward);
    *FindUserTask(user) = {};  // otherwise lunch would be waiting for the player
    RefreshEntrance(kFuncTasks);
    EXPECT_FALSE(MenuHasDot());

    STaskInfo done;
    done.id = 9000;
    FindUserTask(user)->AddTask(done);
    RefreshEntrance(kFuncTasks);
    EXPECT_TRUE(Hud()->RedDots().at(kFuncTasks));
    EXPECT_TRUE(MenuHasDot());
    FindUserTask(user)->DelTask(done.id);
    RefreshEntrance(kFuncTasks);
    EXPECT_FALSE(MenuHasDot());

    CGameCreature* hero = user.GetHeroes().GetHero(0);
    const uint32_t wanted = user.GetHeroes().GetHero(0)->Equipment().GetEquipIndex(0);
    // At level 0 the hero cannot use the piece for his first slot, so its arrival in the bags
    // lights nothing. The old level is kept to be put back.
    const uint16_t level = std::exchange(hero->data.level, uint16_t{0});
    user.GetBags().AddItem(ItemSystem_Shared()->CreateItem(wanted), kItemLogReward);
    EXPECT_FALSE(MenuHasDot());
    hero->data.level = level;
    // Writing the level back tells nobody; the event makes the HUD look again, and now the piece
    // counts.
    Broadcast(EV_CreLevelUp, hero, false, uint16_t{0}, level, uint16_t{0}, uint16_t{0});
    EXPECT_TRUE(Hud()->RedDots().at(kFuncHeroes));
    EXPECT_TRUE(MenuHasDot());
    // The change in the bags is enough to put the dot out, with no refresh from the test.
    user.GetBags().SubItemCount(wanted, 1, kItemLogReward);
    EXPECT_FALSE(MenuHasDot());
}

TEST_F(HudTest, AnEntranceGivesItsGateItsOpenerAndItsDot) {
    bool open = false;
    std::string done;
    const RegisterEntrance entrance(kFuncMail, [&](SEntrance& mail) {
        // The gate pairs a test with what to do on refusal. The flag is captured by reference, so
        // the loop can turn it, and the dot shares the gate's test.
        mail.gate = {[&](CGameUser&) { return open; }, [&](CGameUser&) { done += "refused "; }};
        mail.open = [&](EFUNC_TYPE, EFUNC_TYPE back) { done += std::to_string(back); };
        mail.isMarked = mail.gate.isOpen;
    });
    const Node& button = *Hud()->PullDown().Child(kFuncMail);
    for (const bool now : {false, true}) {
        open = now;
        RefreshEntrance(kFuncMail);
        EXPECT_EQ(HasRedDot(button), now);
        // Shut, the gate adds "refused "; open, the opener adds the entrance to go back to,
        // kFuncTasks, whose number is 103.
        Enter(kFuncMail, kFuncTasks);
    }
    EXPECT_EQ(done, "refused 103");
}

TEST_F(HudTest, EveryEnchantingSounds) {
    for (const int levelRose : {0, 1}) {
        Frame();
        // Earlier sounds are thrown away, so the one effect counted belongs to this enchanting,
        // whether the level rose or not.
        speaker.effects.clear();
        CGameCreature* hero = GetUser()->GetHeroes().GetHero(0);
        Broadcast(EVENT_ITEM_SMITHING, hero, 0, levelRose);
        EXPECT_EQ(speaker.effects.size(), 1u) << levelRose;
    }
}

TEST_F(HudTest, TheDailyGiftsGlowUntilTheyAreTaken) {
    CGameUser& user = *GetUser();
    const Node& signIn = *Picture("button_42.png");
    const Node& week = *Picture("button_qiri.png");
    // Checks on the way that the dot and the glow agree. The gift is due when the last one was
    // taken on an earlier day and the month's count is not full: neither one taken today nor a
    // count of 31 leaves anything due.
    const auto signInIsDue = [&](uint32_t lastDay, uint8_t monthCount) {
        user.signIn.lastDay = lastDay;
        user.signIn.monthCount = monthCount;
        RefreshEntrance(kFuncSignIn);
        EXPECT_EQ(HasRedDot(signIn), Glows(signIn));
        return HasRedDot(signIn);
    };
    EXPECT_TRUE(signInIsDue(0, 0));
    EXPECT_FALSE(signInIsDue(GetNowDay(CROSS_DAY_HOUR), 0));
    EXPECT_FALSE(signInIsDue(0, 31));

    EXPECT_TRUE(Glows(week));
    // Today's gift now counts as taken, so the button stays but loses its glow. After days 0 to 6
    // have been added, the button itself is hidden.
    user.sevenDays.lastDay = user.days.lastReset;
    Hud()->UpData7Day();
    EXPECT_FALSE(Glows(week));
    for (uint8_t day = 0; day < 7; ++day) user.Add7Day(day);
    Hud()->UpData7Day();
    EXPECT_FALSE(week.IsShown());
}

TEST_F(HudTest, DoubleExperienceCountsDownAndGoes) {
    EXPECT_TRUE(Picture("font_expx2_01.png"));  // a new player has it for the first hour
    // Three seconds remain, so after one the text reads 0, 0, 2, and after two more the picture is
    // gone. CreateDoubleTime makes the HUD take up the new end.
    GetUser()->campaign.doubleExpEndTime = GetServerTime() + 3;
    Hud()->CreateDoubleTime();
    Wait(1);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_DOUBLE_LIMIT_TIME"), 0, 0, 2)));
    Wait(2);
    EXPECT_FALSE(Picture("font_expx2_01.png"));
}

TEST_F(HudTest, OfflineExperienceIsForVipsWithDiamonds) {
    constexpr char kButton[] = "font_expx3_01.png";
    const RegisterWindow<Blank> recharge(kFuncRecharge);
    // The chain stops at the first step that fails: the button is tapped and goes, then OK is
    // tapped and the recharge window opens. DropFunction shuts that window, and the button must be
    // back because the experience has not been taken.
    const auto leadsToRecharge = [&](const char* okKey) {
        const bool led = TapPicture(kButton) && !Picture(kButton) && TapText(okKey) && FindWindow(kFuncRecharge);
        Hud()->DropFunction(kFuncRecharge);
        return led && Picture(kButton);
    };
    EXPECT_FALSE(Picture(kButton));
    // 3723 seconds are 1 hour, 2 minutes and 3 seconds, the first three numbers in the tip.
    BeAway(1250, 3723);
    ASSERT_TRUE(TapPicture(kButton));
    EXPECT_EQ(Shown<CGameTipLayer>()->GetText(), FormatText(LanStringFind("UI_LEAVE_TIME_TIP1"), 1, 2, 3, 1250, 3, 3));
    KeepPicture("hud-offline");
    TapText("BUTTON_CANCEL");
    EXPECT_TRUE(leadsToRecharge("UI_GOTO_VIP"));

    Give(Gift::kVipPoints, 10000000);
    EXPECT_TRUE(TapBox());  // the merchant has come, to stay
    GetUser()->data.diamonds = 0;
    EXPECT_TRUE(leadsToRecharge("BUTTON_OK"));

    GetUser()->data.diamonds = 100000;
    // Empties the list of received messages, so that the comparison below sees just what this OK
    // sent: a single message.
    servers.TakeReceived(kRole);
    ASSERT_TRUE(TapPicture(kButton) && TapText("BUTTON_OK") && Settle());
    const auto misc = static_cast<int16_t>(MiscSystem()->GetIndex());
    EXPECT_EQ(servers.TakeReceived(kRole), std::vector{Bytes(kGameSystemMessage, misc, int16_t{124})});
    EXPECT_FALSE(Picture(kButton));

    BeAway(1250, 3723);
    EXPECT_TRUE(Picture(kButton));
    // Starts one level below the last, so that the huge gain reaches it and the offer has to go.
    GetUser()->data.level = static_cast<uint16_t>(GetRoleMaxLevel() - 1);
    GetUser()->AddExp(INT32_MAX, true, true);
    EXPECT_FALSE(Picture(kButton));
}

TEST_F(HudTest, TheChatCornerCountsUntilTheChatIsOpened) {
    ASSERT_TRUE(JoinChat());
    ASSERT_TRUE(App()->Chat()->SendChatMsg(kChatWorld, "Well met"));
    ASSERT_TRUE(Await([] { return App()->Chat()->GetUnreadCount() == 1; }));
    Pass(1050);
    const std::string newest = App()->Chat()->GetPreview();
    EXPECT_TRUE(Shows(newest) && Shows("1"));
    KeepPicture("hud-chat");

    const RegisterWindow<Blank> chat(kFuncChat);
    TapPicture("font_224.png");
    EXPECT_FALSE(Picture("font_224.png"));
    // Blank has no code to bring the chat corner back, so the test does it. The preview and the
    // count must both have gone by then.
    Hud()->SetChatBackPos(false);
    Pass(1050);
    EXPECT_TRUE(Picture("font_224.png"));
    EXPECT_FALSE(Shows(newest) || Shows("1"));
}

TEST_F(HudTest, TheMerchantIsAnnouncedInTheHub) {
    // The merchant comes during a battle, so the news has to be kept and told in the next hub.
    Broadcast(EV_HeroEnterBattle);
    Broadcast(EVENT_SHOP_MAN_COME, GetUser());
    Pass(100);
    EXPECT_EQ(BoxText(), "");
    NewHub();
    // Bare nodes with these tags are enough to hold the box back, in place of a real talk, card
    // reward or level-up. Each is removed before the next, so each is tested alone.
    for (const int tag : {CGameTalkLayer::kZ, CGameCardTypeReward::kZ, CGameUserLevelUp::kZ}) {  // one after another
        engine::Node& shown = Hud()->Put<engine::Node>(engine::At(0, 0).Tag(tag));
        Pass(100);
        EXPECT_EQ(BoxText(), "");
        shown.Remove();
    }
    Pass(100);
    EXPECT_EQ(Boxes().size(), 1u);
    EXPECT_EQ(BoxText(), LanStringFind("UI_MAN_COME"));

    const RegisterWindow<Blank> shop(kFuncMerchant), counter(kFuncBuyItem);
    ASSERT_TRUE(OpenWindow(kFuncMerchant) && OpenWindow(kFuncBuyItem));
    // His leaving closes both his own window and the counter opened after it.
    Broadcast(EVENT_SHOP_MAN_LEAVE, GetUser());
    EXPECT_FALSE(FindWindow(kFuncMerchant) || FindWindow(kFuncBuyItem));
}

// The servers may tell of the new level before the loot.
TEST_F(HudTest, WhatASweepBringsIsShownOneAfterTheOther) {
    const RegisterWindow<Blank> loot(kFuncRaids);
    CGameCreature* user = GetUser();
    // No frame passes between this and the opening of the loot, so the celebration has to wait
    // behind a window that came after its event.
    Broadcast(EV_CreLevelUp, user, false, uint16_t{1}, uint16_t{2}, uint16_t{0}, uint16_t{0});
    OpenWindow(kFuncRaids);
    Broadcast(EVENT_SHOP_MAN_COME, GetUser());
    Pass(500);
    EXPECT_FALSE(Shown<CGameUserLevelUp>());
    EXPECT_EQ(BoxText(), "");

    // Closing one lets the next appear: the loot, then the level, then the merchant.
    FindWindow(kFuncRaids)->CloseUI();
    Pass(500);
    ASSERT_TRUE(Shown<CGameUserLevelUp>());
    EXPECT_EQ(BoxText(), "");

    Shown<CGameUserLevelUp>()->CloseUI();
    Pass(500);
    EXPECT_EQ(BoxText(), LanStringFind("UI_MAN_COME"));
}

TEST_F(HudTest, ANewPlayersHubIsDrawnInFewCalls) {
    EXPECT_FALSE(Picture("openfunc9999.png"));
    for (const Size size : kDesignSizes) {
        UseScreen(size);
        NewHub();
        Pass(1700);
        // Sprites that share a texture can be batched when drawn in succession, so a new order of
        // the parts can raise this number even if nothing is added.
        EXPECT_LT(host.GetEngine().Record().DrawCalls(), 20u);
        KeepPicture("hud");
    }
}

TEST_F(HudSettingsTest, AtItsFullestNothingIsCutOrCovered) {
    // Counts the shares, so that the tap on openfunc8888.png at the end can be checked.
    struct Channel : CPluginsMgr {
        std::string GetChannelId() const override { return "000266"; }
        void GameShare() override { ++shares; }
        int shares = 0;
    };
    SetIni("game_special.ini", "user", "codeversion", "2");
    UseChinese();
    ASSERT_TRUE(EnterGame());
    // Ownership passes on here, so the channel is later reached through PluginsMgr and a cast. It
    // is in place before NewHub builds the buttons measured below.
    SetPluginsMgr(std::make_unique<Channel>());
    ShowEverything();

    for (const Size size : kDesignSizes) {
        UseScreen(size);
        NewHub();
        // The boxes met so far on this screen. A new one is compared with those before it, so 17
        // frames make 136 pairs for each size.
        std::vector<Rect> taken;
        for (const char* frame :
             {"decorate_149.png", "button_42.png", "button_qiri.png", "button_73.png", "button_43.png",
              "tiantianchou.png", "decorate_242.png", "growth_9.png", "button_85.png", "button_11.png", "font_224.png",
              "font_expx2_01.png", "font_expx3_01.png", "decorate_297.png", "decorate_297_s.png", "openfunc9999.png",
              "openfunc8888.png"}) {
            SCOPED_TRACE(frame);
            const Node* picture = Picture(frame);
            ASSERT_TRUE(picture);
            // Shrunk by a tenth so that neighbours that just touch, or a box flush with the
            // screen's edge, do not fail through rounding.
            const Rect box = picture->ToWorldSpace().Apply(Rect::Of(picture->GetSize())).Grown(-0.1f);
            // Two opposite corners inside are enough, since the box and the screen are both
            // upright rectangles.
            EXPECT_TRUE(Rect::Of(size).Contains({box.x, box.y}) && Rect::Of(size).Contains({box.Right(), box.Top()}));
            for (const Rect& other : taken)
                EXPECT_EQ(box.Intersection(other).width * box.Intersection(other).height, 0);
            taken.push_back(box);
        }
        KeepPicture("hud-full");
    }

    TapPicture("openfunc8888.png");
    EXPECT_EQ(static_cast<Channel*>(PluginsMgr())->shares, 1);
    const RegisterWindow<Blank> recharge(kFuncRecharge);
    TapPicture("decorate_297.png");
    EXPECT_TRUE(FindWindow(kFuncRecharge));
}

}  // namespace
