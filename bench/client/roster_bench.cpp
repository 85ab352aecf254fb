/*
 * Measures the hero roster of a player who has as many heroes as allowed: once as it opens, and
 * once frame by frame as it scrolls. Veteran builds on Phone and fills the account a single time,
 * so none of that work is in the timings. Both benchmarks open the roster through it and give up
 * if there is none.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/client/phone.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/hero/roster/hero_layer.h"
#include "client/ui/hero/roster/hero_list.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "engine/render/canvas.h"

namespace {

// A player with as many heroes as there can be, and a bag of all materials, so that every slot has to be looked at.
struct Veteran : Phone {
    Veteran() {
        // The base has already tried to start the client. After a failure the account stays
        // unfilled, so a benchmark has to check before it goes on.
        if (!started) return;
        SetUser(World()->CreateUser());
        GetUser()->data.level = 60;
        GetUser()->data.money = 1000000;
        for (int i = 0; i < CHeroContainer::kMaxHeroes; ++i) {
            // The three cycles differ in length, so heroes of the same kind still differ from each
            // other: hero 47 gets id 118, level 48 and colorLevel 16, while hero 17, also 118,
            // gets level 18 and colorLevel 2.
            CGameNpc* hero = HeroSystem_Shared()->CreateNpc(101 + i % 30);
            hero->data.level = static_cast<uint16_t>(1 + i % 60);
            hero->data.colorLevel = static_cast<uint8_t>(1 + i % 16);
            GetUser()->GetHeroes()._AddHero(hero);
        }
        for (const CItemBaseClass* item : ItemSystem_Shared()->AllItems()) {
            if (item->countable) GetUser()->GetBags().AddItem(ItemSystem_Shared()->CreateItem(item->id), kItemLogNone);
        }
    }

    CGameHeroLayer* OpenRoster() { return scene->Add(engine::create<CGameHeroLayer>()); }
};

// Goal: under 25 ms, with the frame that shows it.
void OpenTheRoster(benchmark::State& state) {
    Veteran phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    for (auto _ : state) {
        CGameHeroLayer* roster = phone.OpenRoster();
        phone.host.Frames();
        if (!roster || ShownTexts(*roster).empty()) return state.SkipWithError("the roster does not open");
        roster->CloseUI();
    }
}
BENCHMARK(OpenTheRoster)->Unit(benchmark::kMillisecond);

// Goal: under 1 ms without rasterising and under 30 draw calls, at a finger's quickest pace.
void FrameOfTheScrollingRoster(benchmark::State& state) {
    constexpr size_t kMostDrawCalls = 29;
    Veteran phone;
    // The roster is opened only on a started client, so one check of the pointer covers both
    // failures.
    CGameHeroLayer* roster = phone.started ? phone.OpenRoster() : nullptr;
    if (!roster) return state.SkipWithError("the roster does not open");
    CGameHeroList& list = roster->List();
    engine::Engine& engine = phone.host.GetEngine();
    size_t drawCalls = 0;
    for (auto _ : state) {
        // 60 for each step of 0.025 seconds makes 2,400 a second. At offset 0 the list jumps back
        // to its smallest offset and goes on from there.
        list.ScrollTo({0, list.Offset().y < 0 ? list.Offset().y + 60 : list.SmallestOffset().y});
        engine.Step(0.025f);
        drawCalls = std::max(drawCalls, engine.Record().DrawCalls());
    }
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(FrameOfTheScrollingRoster)->Unit(benchmark::kMicrosecond);

}  // namespace
