// The draws for gold, for diamonds and for VIP players. draws.csv defines their prizes.

#include "common/protocol/lottery.h"
#include "common/protocol/sync.h"

#include <algorithm>
#include <set>

#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/lottery/draws.h"
#include "common/world/game_host.h"
#include "localserver/game/draw_prizes.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/feature.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

// The prizes of one request: as the client gets them, and as rewards.
class Winnings {
public:
    explicit Winnings(const CGameUser& user) : m_user(user) {}

    // A hero that the player already has, even from the same request, arrives as soul stones.
    void Add(int32_t code, int count) {
        const int32_t npcId = SReward{code}.HeroId();
        const SCallHero* call = npcId ? HeroSystem_Shared()->FindCallHero(npcId) : nullptr;
        const bool owned = call && (m_user.GetHeroes().FindHeroByIndex(npcId) || !m_newHeroes.insert(npcId).second);
        if (owned) count = RandomNumber(GetLottery().transformMin, GetLottery().transformMax);
        m_items.push_back({code, static_cast<uint8_t>(count), owned});
        m_rewards.push_back({owned ? static_cast<int32_t>(call->soulId) : code, count});
    }
    void AddBonus(uint8_t kind) {
        const std::optional<SReward> bonus = BonusOfDraw(kind);
        if (bonus) m_rewards.push_back({bonus->code, bonus->count * static_cast<int>(m_items.size())});
    }

    bool HasHero() const {
        return std::any_of(m_items.begin(), m_items.end(), [](const SLotteryItem& item) { return item.HeroId() != 0; });
    }
    const std::vector<SLotteryItem>& Items() const { return m_items; }
    const std::vector<SReward>& Rewards() const { return m_rewards; }

private:
    const CGameUser& m_user;
    std::set<int32_t> m_newHeroes;
    std::vector<SLotteryItem> m_items;
    std::vector<SReward> m_rewards;
};

class Lottery : public Feature {
    bool Start() override {
        Serve(c2s_lottery::kDraw, &Lottery::Draw);
        Serve(c2s_lottery::kVipDraw, &Lottery::VipDraw);
        const int mistakes = qo_lib::CountMistakes();
        if (!LoadTable(m_prizes, "draws.csv", ETexts::kNone)) return false;
        const bool hasAll = HasPrizesForAll();
        if (!hasAll && qo_lib::CountMistakes() == mistakes) {
            qo_lib::qoLog().Error("draws.csv lacks prizes for a draw, or heroes");
        }
        return hasAll;
    }

    // The player has paid before the prizes are drawn.
    bool HasPrizesForAll() const {
        return TotalWeight(kGoldLottery, false) > 0 && TotalWeight(kDiamondLottery, true) > 0 &&
               TotalWeight(kVipLottery, false) > 0 && PresentPeriod().heroes.back() != 0;
    }

    void OnEnter(Player& player) override {
        EndFalseFuture(player.user->lottery.gold.nextFreeTime, GetLottery().goldWait);
        EndFalseFuture(player.user->lottery.diamond.nextFreeTime, GetLottery().diamondWait);
    }
    void OnWholeUser(Player& player) override { player.Send(s2c_lottery::kVipPeriod, PresentPeriod()); }
    void OnNewDay(Player& player) override { player.Send(s2c_lottery::kVipPeriod, PresentPeriod()); }

    Reply Draw(Player& player, ELotteryKind kind, bool ten) {
        constexpr int kTen = 10;
        CGameUser& user = *player.user;
        uint8_t& freeGoldDraws = user.lottery.freeGoldDraws;
        int fullPrice = 0;
        if (user.CheckLottery(kind, ten, fullPrice) != kLotteryAllowed) {
            return Refuse(player, "MSG_OFFER_CHANGED", Reply(s2c_lottery::kDrawn, SDraw{kind, freeGoldDraws, {}}));
        }

        // The very first draw for diamonds, which is free, brings a hero, and so does each set of ten.
        const bool isFirst = user.lottery.diamond.nextFreeTime == 0;
        const bool bringsHero = kind == kDiamondLottery && (ten || isFirst);
        Winnings winnings(user);
        for (int left = ten ? kTen : 1; left > 0; --left) {
            AddPrize(winnings, kind, left == 1 && bringsHero && !winnings.HasHero());
        }
        winnings.AddBonus(kind);

        const int price = PriceOfDraw(user, kind, ten);
        if (kind == kGoldLottery) {
            user.RemoveMoney(price);
            if (price == 0) --freeGoldDraws;
        } else {
            user.RemoveDiamond(price);
        }
        // The client computes the time of the next free draw with its own clock. If that is late it would offer the
        // draw too early, so it gets the time first.
        player.Send(s2c_sync::kServerTime, GetServerTime());
        if (!ten) MoveFreeDraw(user, kind, freeGoldDraws);
        player.Send(s2c_lottery::kDrawn, SDraw{kind, freeGoldDraws, winnings.Items()});
        HandOut(player, winnings, static_cast<int>(winnings.Items().size()));
        return Reply::None();
    }

    // One of the period's heroes is among the prizes, and comes last.
    Reply VipDraw(Player& player, uint16_t periodSeen) {
        CGameUser& user = *player.user;
        SVipDraw answer;
        answer.error = CheckVipLottery(user);
        const SVipPeriod period = PresentPeriod();
        if (answer.error == kVipLotteryAllowed && periodSeen != period.number) {
            player.Send(s2c_lottery::kVipPeriod, period);
            answer.error = kVipLotteryOutdated;
        }
        if (answer.error != kVipLotteryAllowed) return Reply(s2c_lottery::kVipDrawn, answer);

        Winnings winnings(user);
        while (winnings.Items().size() + 1 < answer.items.size()) AddPrize(winnings, kVipLottery, false);
        const int last = static_cast<int>(period.heroes.size()) - 1;
        winnings.Add(HeroRewardCode(static_cast<int32_t>(period.heroes[RandomNumber(0, last)])), 1);
        winnings.AddBonus(kVipLottery);

        user.RemoveDiamond(CGsCfg::VipLotteryDiamond);
        std::copy(winnings.Items().begin(), winnings.Items().end(), answer.items.begin());
        player.Send(s2c_lottery::kVipDrawn, answer);
        HandOut(player, winnings, 1);
        return Reply::None();
    }

    // After the answer, because its popup checks which heroes the player has.
    static void HandOut(Player& player, const Winnings& winnings, int draws) {
        (void)Grant(player, winnings.Rewards());
        Count(player, Deed::kLottery, 0, draws);
    }

    static bool CanCome(const SPrizes& prizes, uint8_t draw, bool onlyHeroes) {
        return prizes.draw == draw && (prizes.AreHeroes() || !onlyHeroes);
    }

    int TotalWeight(uint8_t draw, bool onlyHeroes) const {
        int total = 0;
        for (const SPrizes* row : m_prizes->Rows()) total += CanCome(*row, draw, onlyHeroes) ? row->weight : 0;
        return total;
    }

    void AddPrize(Winnings& winnings, uint8_t draw, bool mustBeHero) const {
        int lot = RandomNumber(1, TotalWeight(draw, mustBeHero));
        for (const SPrizes* row : m_prizes->Rows()) {
            if (!CanCome(*row, draw, mustBeHero) || (lot -= row->weight) > 0) continue;
            const int32_t code = row->codes[RandomNumber(0, static_cast<int>(row->codes.size()) - 1)];
            return winnings.Add(code, RandomNumber(row->fewest, row->most));
        }
    }

    // The VIP draw's rows with heroes take turns, and so do the heroes of each row from day to day.
    SVipPeriod PresentPeriod() const {
        SVipPeriod period;
        period.number = static_cast<uint16_t>(GetNowDay(CROSS_DAY_HOUR));
        std::vector<const SPrizes*> rows;
        for (const SPrizes* row : m_prizes->Rows()) {
            if (row->draw == kVipLottery && row->AreHeroes()) rows.push_back(row);
        }
        if (rows.empty()) return period;
        const size_t perRow = (period.heroes.size() + rows.size() - 1) / rows.size();
        for (size_t i = 0; i < period.heroes.size(); ++i) {
            const std::vector<int>& codes = rows[i % rows.size()]->codes;
            period.heroes[i] = SReward{codes[(period.number * perRow + i / rows.size()) % codes.size()]}.HeroId();
        }
        return period;
    }

    std::unique_ptr<CPrizeTable> m_prizes;
};

const FeatureEntry g_lottery("lottery", Make<Lottery>);

}  // namespace
}  // namespace localserver
