/*
 * Turns a tap on advance, equip all or evolve into a checked purchase. Each action finds the hero
 * by object id, asks the game's systems whether the step is possible, and explains the refusals it
 * has a text for. What remains becomes a purchase that carries the price shown, a function that
 * works the price out again, and the request to send. No hero pointer or index is kept between
 * these steps; each callback looks the hero up afresh.
 */
#include "client/ui/hero/equip/hero_growth.h"

#include <optional>

#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
#include "client/ui/hero/equip/one_key_equip.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

namespace {

// False for an unknown id, without a user, and for the hero at the help index, which can be found
// but isn't the player's to improve.
struct SOwnHero {
    explicit SOwnHero(uint32_t id) : npc(GetUser() ? GetUser()->GetHeroes().FindHero(id, &index) : nullptr) {}
    explicit operator bool() const { return npc && index != CHeroContainer::kHelpHeroIndex; }

    // Must stay declared before npc: FindHero writes the index while npc is initialised, and in
    // the other order the -1 would overwrite it.
    int index = -1;
    CGameNpc* npc;
};

using Price = std::optional<int64_t>;

// Nothing unless the hero wears all its equipment and a next step exists, so a price also says
// that advancing still makes sense.
Price AdvancePrice(uint32_t heroId) {
    const SOwnHero hero(heroId);
    if (!hero || !hero.npc->Equipment().CheckAllEquip()) return std::nullopt;
    const SHeroAdvanced* step = HeroSystem()->FindHeroAdvanced(hero.npc->Equipment().GetAdvancedId());
    return step ? Price(step->needGold) : std::nullopt;
}

// Empty pieces mean that there is nothing to equip; gold counts only when there are pieces.
struct SEquipPlan {
    explicit SEquipPlan(uint32_t heroId) {
        const SOwnHero hero(heroId);
        if (hero && !ItemSystem()->GetOneKeyEquip(GetUser(), hero.index, pieces, &gold)) pieces.clear();
    }

    std::map<int, SKeyEquip> pieces;
    int gold = 0;
};

SPurchase ForGold(int64_t price, std::function<Price()> priceNow, std::function<void()> send) {
    return {{ECoin::kGold, price}, [priceNow](const CGameUser&) { return priceNow(); }, std::move(send)};
}

// True when the gold doesn't suffice and the player has been offered more, so the caller must
// stop. A price of 500 passes with exactly 500 gold.
bool OffersGold(CGameBaseLayer& window, int64_t price) {
    if (GetUser()->data.money >= price) return false;
    OfferMore(&window, ECoin::kGold, FormatText(LanStringFind("NOT_ENOUGH_MONEY_NUM"), price));
    return true;
}

}  // namespace

void AskToAdvance(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed) {
    const SOwnHero hero(heroId);
    const Price price = AdvancePrice(heroId);
    if (!hero || !price) return;
    switch (HeroSystem()->CheckCanAdvanced(GetUser(), hero.npc)) {
        case kAdvanceAtLastColor:
            return ShowTip(LanStringFind("MAX_LEVEL"));
        case kAdvanceLacksGold:
            OffersGold(window, *price);
            return;
        case kAdvanceOk:
            break;
        default:
            return;
    }
    // The index is looked up when the request goes out, because the roster may have changed while
    // the player was being asked.
    const auto send = [heroId, onAgreed = std::move(onAgreed)] {
        if (HeroSystem()->OnHeroAdvanced(SOwnHero(heroId).index) && onAgreed) onAgreed();
    };
    ConfirmSpending(&window, FormatText(LanStringFind("UI_ADVANCED_TIP"), *price),
                    ForGold(
                        *price, [heroId] { return AdvancePrice(heroId); }, send));
}

// Unlike in AskToAdvance, onAgreed is called without a test, so it must not be empty.
void AskToEquipAll(CGameBaseLayer& window, uint32_t heroId, std::function<void()> onAgreed) {
    const SEquipPlan plan(heroId);
    if (plan.pieces.empty()) return ShowTip(LanStringFind("NOT_CAN_EQUIP"));
    CGameOneKeyEquip* dialog = window.Add(engine::create<CGameOneKeyEquip>(), CGameOneKeyEquip::kZ);
    if (!dialog) return;
    dialog->setEquip(plan.pieces, plan.gold);

    const auto priceNow = [heroId]() -> Price {
        const SEquipPlan now(heroId);
        return now.pieces.empty() ? std::nullopt : Price(now.gold);
    };
    const auto send = [heroId, onAgreed = std::move(onAgreed)] {
        if (ItemSystem()->SendKeyEquip(SOwnHero(heroId).index)) onAgreed();
    };
    // The dialog's OK comes after the plan was shown; the gold is compared then, and priceNow
    // makes a new plan.
    dialog->onOk = [&window, gold = plan.gold, priceNow, send] {
        if (!OffersGold(window, gold)) Spend(&window, ForGold(gold, priceNow, send));
    };
}

std::optional<int64_t> EvolutionPrice(uint32_t heroId) {
    const SOwnHero hero(heroId);
    const SEvolution* evolution = hero ? HeroSystem()->FindEvolution(hero.npc->GetNpcId()) : nullptr;
    // A hero with one star pays gold[0]. With four prices, five stars give step 4 and no price;
    // zero stars wrap to a huge step and give none either.
    const size_t step = hero ? hero.npc->data.starLevel - size_t{1} : 0;
    return evolution && step < evolution->gold.size() ? Price(evolution->gold[step]) : std::nullopt;
}

void Evolve(CGameBaseLayer& window, uint32_t heroId) {
    const SOwnHero hero(heroId);
    if (!hero) return;
    switch (HeroSystem()->CheckCanEvolution(GetUser(), hero.npc)) {
        case kEvolutionLacksGold:
            return OfferMore(&window, ECoin::kGold);
        case kEvolutionLacksSouls:
            return ShowTip(LanStringFind("UI_EVOLUTION_SOUL"));
        case kEvolutionOk:
            break;
        default:
            return;
    }
    if (const Price price = EvolutionPrice(heroId)) {
        Spend(&window, ForGold(
                           *price, [heroId] { return EvolutionPrice(heroId); },
                           [heroId] { HeroSystem()->OnHeroEvolution(SOwnHero(heroId).index); }));
    }
}
