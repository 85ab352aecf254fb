/*
 * Measures how long windows take to open for a player whose lists are full. OpenAWindow takes one
 * window and one function that fills what it shows, while OpenTheSlowestWindowAgain applies all of
 * the named fill functions to one account, opens each registered window and reports the slowest.
 * The fill functions either change the user directly or hand a packet to a client system, as if a
 * server had sent it. They run once, before the timing, so the iterations share what they leave
 * behind.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "bench/client/phone.h"
#include "client/systems/mail_client.h"
#include "client/systems/misc_client.h"
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/protocol/lottery.h"
#include "common/systems/activity/activity_system.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/family/family.h"
#include "common/systems/mark/mark_system.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/shop/shop_container.h"
#include "common/systems/tower/user_tower.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "tests/common/full_account.h"

namespace {

// Goal: under 25 ms, with the frame that shows it. "fill" gives the player what makes its list the longest.
void OpenAWindow(benchmark::State& state, EFUNC_TYPE id, void (*fill)(CGameUser& user)) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    // Called without a check, so a window that needs nothing still has to pass a function, if an
    // empty one.
    fill(*GetUser());
    for (auto _ : state) {
        CGameBaseLayer* window = phone.scene->Add(CWindowRegistration::Find(id)->make());
        if (window) window->OpenUI();  // some wait for their server's list
        phone.host.Frames();
        // Only here does a missing window end the benchmark; the lines above just step over it.
        if (!window || ShownTexts(*window).empty()) return state.SkipWithError("it does not open");
        window->CloseUI();
    }
}

// Writes a full mailbox into one packet and reads it from a second, so the mail system takes it in
// through ProcessCmd, as it would a server's message.
void FillMailbox(CGameUser&) {
    SUserMail box;
    box.mails.resize(SUserMail::kMaxMails);
    for (SMail& mail : box.mails) {
        // The id is the mail's place in the vector: 0 for the first, kMaxMails - 1 for the last.
        mail.id = static_cast<uint64_t>(&mail - box.mails.data());
        mail.title = "Mail " + std::to_string(mail.id);
    }
    qo_lib::QoPacket out(qo_lib::QoPacket::kMaxCapacity);
    out.BeginWrite();
    box.Serialize(out);
    qo_lib::QoPacket in;
    in.BeginRead(out.GetData(), out.GetDataSize());
    SysMail_Clt()->ProcessCmd(s2c_mail::kBox, in);
}

// All three chests are there, and the heroes of the day.
void ReachTheRoyalChest(CGameUser& user) {
    user.AddRewardVip(20000);
    qo_lib::QoPacket period;
    // WritePacket returns the packet it has written, which BeginRead then turns to reading for
    // ProcessCmd.
    WritePacket(period, SVipPeriod{1, {101, 102, 103, 104}}).BeginRead();
    MiscSystem()->ProcessCmd(s2c_lottery::kVipPeriod, period);
}

// All pages that the hall can have.
void WorkInMines(CGameUser& user) {
    CUserMiningInfo& mining = user.GetMining();
    for (CGsMiningInfoOne& mine : mining.mines) {
        mine.id = 1;
        // Lies 3600 ahead of the server's time, so that the mines are still at work while the
        // windows are measured.
        mine.endTime = GetServerTime() + 3600;
    }
    mining.plunder.targetId = 1;
}

// Three times the goods that it usually has.
void FillShop(CGameUser& user) {
    for (int i = 0; i < 3; ++i) {
        CShop& shop = *user.GetShops().GetShop(kGeneralShop);
        // Has to be a copy, taken before the refresh changes the entries. If the shop starts empty
        // and a refresh replaces its stock with 8 goods, the three rounds leave 8, 16 and 24.
        const std::vector<SShopInfo> goods = shop.entries;
        user.GetShops().RefreshShop(kGeneralShop);
        shop.entries.insert(shop.entries.end(), goods.begin(), goods.end());
    }
}

// Twenty activities, each with a ranking and twenty rewards of five things.
void AddActivities(CGameUser& user) {
    for (uint64_t id = 1; id <= 20; ++id) {
        SActivityInfo activity;
        activity.id = id;
        activity.pictures = {1, 1, 0, 1};
        activity.hasRanking = activity.isClaimable = activity.showsProgress = true;
        activity.name = activity.title = activity.content = "A week of battles";
        for (int key = 1; key <= 20; ++key) {
            activity.rewards[key] = {0, 1, "A day", {{1, 10}, {2, 10}, {2001, 10}, {3101, 10}, {1010000, 1}}};
        }
        // The user and the shared system each get the activity, under the same id.
        user.GetActivities().AddActivity(id, activity.kind, UINT32_MAX);
        ActivitySystem_Shared()->AddActivity(activity);
    }
}

// The player is the last member that the highest level allows, and the leader's position is claimed.
void JoinFullFamily(CGameUser& user) {
    user.family.id = 1001;
    user.family.record = std::make_shared<FamilyInfo>();
    FamilyInfo& family = *user.family.record;
    family.level = 10;
    // Called for its effect, as the result is not used. Keep it after the level and before the
    // loop, which runs up to maxMembers.
    family.GetFamilyInfo();
    family.emblem = "emblem_1.png";
    for (uint64_t i = 1; i <= family.maxMembers; ++i) {
        const bool isPlayer = i == family.maxMembers;
        // The player comes last and has the real database id; the others count up from 101. The
        // number 100 - i falls from 99, and it would wrap around in its unsigned type if i ever
        // went past 100.
        family.AddMember(SFamilyPerson{isPlayer ? user.GetDbId() : 100 + i, "Member " + std::to_string(i),
                                       "head101.png", static_cast<uint16_t>(100 - i), 5});
        // Stays within 101 to 130: member 1 sends hero 102, member 29 hero 130, and member 30
        // starts again at 101.
        family.members.back()->garrison[0].heroId = static_cast<uint32_t>(100 + i % 30 + 1);
    }
    // 101 is the id that member 1 got above.
    family.deposition = {101, GetServerTime() + 1000};
}

void EngraveBothMarks(CGameUser& user) {
    // The place also serves as the last argument, so the two marks are engraved with different
    // values.
    for (const int place : {kLeftMark, kRightMark}) CGsMarkMgr::Engrave(user, place, static_cast<uint8_t>(place));
}

void FillPond(CGameUser& user) {
    for (size_t i = 0; i < CUserPond::kMaxGotItems; ++i) user.GetPond().AddGetItemData(1001 + static_cast<int>(i), 1);
}

// With the twenty best players against a fallen boss.
void BeatTheWorldBoss(CGameUser&) {
    SWorldBossWait wait{GetServerTime() + 3600, true, false, "Player 1", {}};
    for (uint32_t rank = 1; rank <= 20; ++rank) {
        wait.best.push_back({rank, "Player " + std::to_string(rank), 60, 1'000'000, 0, rank, false});
    }
    qo_lib::QoPacket told(qo_lib::QoPacket::kMaxCapacity);
    WritePacket(told, wait).BeginRead();
    WorldBossSystem()->ProcessCmd(s2c_world_boss::kWaitInfo, told);
}

// Time spent waiting is not counted, and neither is work that other threads do for a window.
double CpuSeconds() {  // of this thread, as other programs may run beside it
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Goal: under 10 ms for the slowest of all windows, with the frame that shows it, when it opens the second time. The
// player has all that there is.
void OpenTheSlowestWindowAgain(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    CGameUser* user = World()->CreateUser();
    SetUser(user);
    FillAccount(*user, CHeroContainer::kMaxHeroes, 2000);
    // The list takes its type from its elements, so each function in it needs the same signature.
    for (const auto fill : {FillMailbox, ReachTheRoyalChest, WorkInMines, FillShop, AddActivities, JoinFullFamily,
                            EngraveBothMarks, FillPond, BeatTheWorldBoss}) {
        fill(*user);
    }
    App()->SetCurStage("gs_game");
    // Lets the client settle, so that what the filling has set off is not charged to the first
    // window.
    phone.host.Frames(10);

    const auto open = [&phone](EFUNC_TYPE id) {
        const double begin = CpuSeconds();
        // This reference keeps the window alive during the frames, so it can still be asked for
        // its parent afterwards, even if it has closed itself.
        engine::Ref<CGameBaseLayer> window(OpenWindow(id));
        if (window && id != kFuncOrvikWait) window->OpenUI();  // the player isn't waiting in a room
        phone.host.Frames();
        // Taken before the window closes, so neither the closing nor the three frames after it are
        // in the result.
        const double taken = CpuSeconds() - begin;
        // A window without a parent has already left the scene and needs no closing.
        if (window && window->Parent()) window->CloseUI();
        phone.host.Frames(3);  // its sheets go
        return taken;
    };
    for (auto _ : state) {
        std::vector<std::pair<double, int>> times;
        for (const EFUNC_TYPE id : CWindowRegistration::Ids()) {
            // If this call only closes a window, the next one is the first real opening and the
            // third, the one that is kept, the second. If it does open one, the third is merely a
            // later opening.
            open(id);  // which may only close one that another window has left open
            open(id);
            times.emplace_back(open(id), id);
        }
        // Sorting through reverse iterators puts the largest first. Pairs compare by their
        // seconds, and by id only when those are equal.
        std::sort(times.rbegin(), times.rend());
        std::string slowest;
        // The label lists the eight slowest, so that the next candidates show too: 0.0123 seconds
        // for window 57 reads "57: 12.3 ms".
        for (int i = 0; i < 8; ++i) slowest += FormatText("%d: %.1f ms  ", times[i].second, times[i].first * 1000);
        state.SetLabel(slowest);
        // The iteration counts as long as its slowest window took, not as long as all of them
        // together.
        state.SetIterationTime(times.front().first);
    }
}
BENCHMARK(OpenTheSlowestWindowAgain)->UseManualTime()->Unit(benchmark::kMillisecond);

BENCHMARK_CAPTURE(OpenAWindow, activities, kFuncActivities, AddActivities)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, calendar, kFuncSignIn, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, seven_days, kFuncSevenDays, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, family, kFuncFamily, JoinFullFamily)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, garrison, kFuncFamilyGarrison, JoinFullFamily)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, mail, kFuncMail, FillMailbox)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, mining, kFuncMining, WorkInMines)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, recharge, kFuncRecharge, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, draws, kFuncLottery, ReachTheRoyalChest)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, golden_hand, kFuncGoldenHand, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, wheel, kFuncRechargeLottery, [](CGameUser& user) {
    user.rechargeReturn.results = {20, 888, 60, 100};
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, shop, kFuncShop, FillShop)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, tower, kFuncTower, [](CGameUser& user) {
    for (int floor = 0; floor < 10; ++floor) user.GetBabel().SetNewFloor();
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, marks, kFuncMarks, EngraveBothMarks)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, engraving, kFuncMarkChange, EngraveBothMarks)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, pond, kFuncPond, FillPond)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, expeditions, kFuncExplore, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, challenge, kFuncChallenge, [](CGameUser&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAWindow, world_boss, kFuncWorldBoss, BeatTheWorldBoss)->Unit(benchmark::kMillisecond);

}  // namespace
