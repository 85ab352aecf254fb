// The wheel that returns diamonds to players who have bought some.

#include "common/protocol/recharge_return.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/recharge_return/wheel.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

// The more a sector is worth, the rarer it is.
int DrawSector(const std::vector<int>& numbers) {
    constexpr int kWhole = 1'000'000;
    std::vector<int> weights;
    int total = 0;
    for (const int number : numbers) total += weights.emplace_back(kWhole / std::max(1, number));
    int lot = RandomNumber(1, total);
    const auto drawn =
        std::find_if(weights.begin(), weights.end(), [&lot](int weight) { return (lot -= weight) <= 0; });
    return static_cast<int>(drawn - weights.begin());
}

class RechargeReturn : public Feature {
    bool Start() override {
        Serve(c2s_recharge_return::kSpin, &RechargeReturn::Spin);
        return true;
    }

    Reply Spin(Player& player, uint8_t wanted) {
        CGameUser& user = *player.user;
        const std::vector<int> numbers = WheelNumbers();
        SSpins answer;
        answer.error = Check(user, wanted);
        if (numbers.empty()) answer.error = kRechargeReturnFailed;
        if (answer.error != kRechargeReturnAllowed) return Reply(s2c_recharge_return::kSpun, answer);

        int diamonds = 0;
        for (int left = std::min({int{wanted}, SpinsLeftToday(user), SpinsLeft(user)}); left > 0; --left) {
            const int sector = DrawSector(numbers);
            answer.results.push_back({numbers[sector], sector});
            diamonds += numbers[sector];
            user.AddRReturnResult(numbers[sector]);
            ++user.rechargeReturn.spins;
            ++user.rechargeReturn.spinsToday;
        }
        answer.spins = user.rechargeReturn.spins;
        answer.spinsToday = user.rechargeReturn.spinsToday;
        player.Send(s2c_recharge_return::kSpun, answer);
        user.AddDiamond(diamonds);
        return Reply::None();
    }

    static ERechargeReturnError Check(const CGameUser& user, uint8_t wanted) {
        if (wanted != kOneSpin && wanted != kTenSpins) return kRechargeReturnFailed;
        if (SpinsLeftToday(user) == 0) return kRechargeReturnUsedUp;
        return SpinsLeft(user) == 0 ? kRechargeReturnNoSpins : kRechargeReturnAllowed;
    }
};

const FeatureEntry g_rechargeReturn("recharge_return", Make<RechargeReturn>);

}  // namespace
}  // namespace localserver
