/*
 * Measures how long an offer window takes to open, for three windows that are found by their
 * function id. The user, the login offer and the packages are set up once, before the timing. Each
 * iteration then makes a new window, runs the host's frames, looks for texts and closes the window
 * again.
 */
#include <benchmark/benchmark.h>

#include "bench/client/phone.h"
#include "client/systems/shop_client.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

namespace {

// Goal: under 25 ms, with the frame that shows it. The packages are more than a sale has room for.
void OpenAnOffer(benchmark::State& state, EFUNC_TYPE id) {
    constexpr uint32_t kPackages = 20;
    constexpr uint32_t kPotion = 2005;
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    GetUser()->GetShops().loginOffer = {kPotion, 3, 20, 0};
    SPackageList list;
    list.state = 0;
    for (uint32_t package = 1; package <= kPackages; ++package) {
        list.packages.push_back({package, 10, 20, kPotion, 3, 2});
    }
    ShopSystem()->SetPackageInfo(list);

    for (auto _ : state) {
        CGameBaseLayer* window = phone.scene->Add(CWindowRegistration::Find(id)->make());
        phone.host.Frames();
        // A window without a single visible text counts as not opened, so an empty one cannot pass
        // as a fast one.
        if (!window || ShownTexts(*window).empty()) return state.SkipWithError("the window does not open");
        window->CloseUI();
    }
}
BENCHMARK_CAPTURE(OpenAnOffer, packages, kFuncPackages)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAnOffer, login_shop, kFuncLoginShop)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenAnOffer, growth_fund, kFuncGrowthFund)->Unit(benchmark::kMillisecond);

}  // namespace
