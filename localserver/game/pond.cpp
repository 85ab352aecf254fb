// The wishing pond: what its shells hold, and when the next one may be opened.

#include "common/protocol/pond.h"

#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/pond/pond_system.h"
#include "common/systems/pond/user_pond.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

class Pond : public Feature {
    bool Start() override {
        Serve(c2s_pond::kOpenShell, &Pond::OpenShell);
        Serve(c2s_pond::kReset, &Pond::Reset);
        Serve(c2s_pond::kBuyReset, &Pond::BuyReset);
        return true;
    }

    // Without misses, the next attempt draws a new limit in MoveOn.
    void OnNewDay(Player& player) override { player.user->GetPond().lostCount = 0; }

    Reply OpenShell(Player& player) {
        CGameUser& user = *player.user;
        CUserPond& pond = user.GetPond();
        SShellData shell;
        const bool isOpen = CGsPondMgr::CheckInPond(user.GetLevel());
        if (!isOpen || CGsPondMgr::CheckRes(&user, pond.shellIndex, shell) != kPondOk) return Impossible(player);
        const auto [itemId, count] = CGsPondMgr::GetShellItem(shell.itemType, user.GetLevel(), pond.shellIndex);
        // The count must fit the one byte in which it is recorded and sent. Grant stands last in
        // this condition, so nothing is granted when an earlier test fails, and the price is taken
        // only once Grant has reported nothing.
        if (count < 1 || count > UINT8_MAX || !Grant(player, {{itemId, count}}).empty()) return Impossible(player);

        shell.currency == SShellData::kGold ? user.RemoveMoney(shell.price) : user.RemoveDiamond(shell.price);
        pond.AddEveryDayCount(1);
        pond.AddGetItemData(itemId, static_cast<uint8_t>(count));
        MoveOn(pond, shell);
        // This index is read after MoveOn, so it already names the next shell if the player has
        // moved on.
        return Reply(s2c_pond::kShellOpened, SOpenedShell{pond.shellIndex, itemId, static_cast<uint8_t>(count)});
    }

    // By chance, or surely after as many misses as were drawn at the first attempt on this shell.
    static void MoveOn(CUserPond& pond, const SShellData& shell) {
        constexpr int kSurely = 100;
        // A drawn limit of 2 allows misses at a lostCount of 0 and 1. The third attempt finds 2 >=
        // 2 and moves on whatever the roll.
        if (pond.lostCount == 0) {
            pond.ResetNeedLostCount(static_cast<uint8_t>(RandomNumber(shell.lostMin, shell.lostMax)));
        }
        // The rate is a percentage: at 30, the rolls 1 to 30 of 100 are lucky.
        const bool isLucky = static_cast<float>(RandomNumber(1, kSurely)) <= shell.rate;
        isLucky || pond.lostCount >= pond.needLostCount ? pond.NextShellIdx() : pond.AddLostCount(1);
    }

    Reply Reset(Player& player) {
        CUserPond& pond = player.user->GetPond();
        if (CGsPondMgr::CheckReset(player.user) != kPondOk) return Impossible(player);
        pond.UserResetCount(1);
        pond.ResetShellIdx();
        // The misses belong to the shell that was left, so they must not count towards the first
        // one.
        pond.lostCount = 0;
        return Reply(s2c_pond::kReset, pond.resets);
    }

    // It returns one of the used resets.
    Reply BuyReset(Player& player) {
        CGameUser& user = *player.user;
        CUserPond& pond = user.GetPond();
        // A reset is sold only when none is left and at least one has been used, since otherwise
        // there would be none to give back.
        const bool isDue = CGsPondMgr::ResetsLeft(user) == 0 && pond.resets > 0;
        if (!isDue || CGsPondMgr::CheckBuyCount(&user) != kPondOk) return Impossible(player);
        user.RemoveDiamond(*CGsPondMgr::ResetPrice(user));
        pond.AddBuyCount(1);
        pond.AddResetCount();
        return Reply(s2c_pond::kResetBought, pond.purchases, pond.resets);
    }

    static Reply Impossible(Player& player) { return Refuse(player, "MSG_NOT_POSSIBLE", Reply::None()); }
};

const FeatureEntry g_pond("pond", Make<Pond>);

}  // namespace
}  // namespace localserver
