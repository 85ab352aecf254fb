/*
 * Fills the pop-up of fighters in two ways: with the player's own heroes in a mine, or with the
 * guards of the mine to be raided. ShowMiners leads on to the line-up that changes the heroes, and
 * AttackMine either to the raid line-up, to a message or to the offer of another raid. The mine's
 * id is shared with the line-up code through changedMine.
 */
#include "client/ui/modes/mining/rivals.h"

#include "client/systems/mining_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/kit/user_head.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/rival_popup.h"
#include "common/data/language.h"
#include "common/data/vip_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"

namespace {

// Works out the price from the user's state at the time of the call, and gives none when another
// raid cannot be bought.
std::optional<int64_t> PlunderPrice(const CGameUser& user) {
    if (CGsMiningMgr::CheckCanBuy(user) != kMiningOk) return std::nullopt;
    return CGsMiningMgr::GetNeedBuyGold(user);
}

void OfferPlunder(CGameBaseLayer& hall, const CGameUser& user) {
    // The test relies on kMiningOk being zero, so that any other result ends here with a message.
    if (const EMiningError error = CGsMiningMgr::CheckCanBuy(user)) return Broadcast(CEV_MINING_ERROR, int{error});
    const int price = CGsMiningMgr::GetNeedBuyGold(user);
    const std::string question =
        FormatText(LanStringFind("UI_MINING_BUY_NOTIFY"), price, int{user.GetMining().plundersBought},
                   static_cast<int>(user.GetVipInfo()->miningBuy.size()));
    const auto send = [] { MiningSystem()->Send_BuyTime(); };
    ConfirmSpending(&hall, question, {{ECoin::kDiamonds, price}, PlunderPrice, send});
}

void ShowGuards(CGameBaseLayer& hall, const CUserMiningInfo& mining) {
    const CGsMiningInfoOne& mine = mining.plunder.mine;
    SRival rival;
    rival.picture = mine.ownerPicture;
    rival.level = mine.ownerLevel;
    rival.name = mine.ownerName;
    for (int place = 0; place < kLineUpSize; ++place) {
        // Empty places are skipped, but the state is still taken by place. Guards at places 0 and
        // 2 become two fighters with the states 0 and 2.
        const CGameNpc* guard = mining.GetEnemy(place);
        if (guard) rival.fighters.push_back({CStarLvHead::CreateHead(*guard, false), mining.enemyStates[place]});
    }
    rival.onFight = [] { ChooseLineUp({kLineUpPlunder}); };
    ShowRival(hall, std::move(rival));
}

}  // namespace

void ShowMiners(CGameBaseLayer& hall, uint32_t mineId) {
    const CGameUser* user = GetUser();
    const CGsMiningInfoOne* mine = user ? user->GetMining().GetMining(mineId) : nullptr;
    // The mine may have gone since its page was made.
    if (!mine) return;
    SRival self;
    self.picture = UserHeadFrame(user->profile.headId);
    self.level = user->GetLevel();
    self.name = user->name;
    self.aside = user->family.name;
    self.asideColor = {120, 236, 96};
    for (const int32_t slot : mine->heroSlots) {
        const CGameNpc* hero = user->GetHeroes().GetHero(slot);
        if (hero) self.fighters.push_back({CStarLvHead::CreateHead(*hero, false), std::nullopt});
    }
    self.buttonFrame = "decorate_255.png";
    self.onFight = [mineId] {
        // This has to be set before the line-up opens, because the line-up finds its saved heroes
        // through it.
        MiningSystem()->changedMine = mineId;
        ChooseLineUp({kLineUpMineChange, static_cast<int32_t>(mineId)});
    };
    ShowRival(hall, std::move(self));
}

void AttackMine(CGameBaseLayer& hall) {
    const CGameUser* user = GetUser();
    if (!user) return;
    const EMiningError error = CGsMiningMgr::CheckCanPlunder(*user);
    // This case has to be caught before the general test, or a player without raids would get a
    // message and no offer.
    if (error == kMiningNoPlunderLeft) return OfferPlunder(hall, *user);
    if (error != kMiningOk) return Broadcast(CEV_MINING_ERROR, int{error});
    ShowGuards(hall, user->GetMining());
}
